namespace Kelmo;

/// <summary>Finds out whether the client can still write its files.</summary>
internal static class StorageCheck
{
    const int Sample = 1 << 20;

    // How the system says that the disk, or the player's share of it, is full.
    const int NoSpace = 28;
    const int OverQuota = 122;

    /// <summary>Null when there is none.</summary>
    public static UpdateErrorCode? FindTrouble()
    {
        var path = ClientPaths.PersistentPath("storage_check");
        try
        {
            Directory.CreateDirectory(ClientPaths.PersistentPath(""));
            File.WriteAllBytes(path, new byte[Sample]);
            return null;
        }
        catch (IOException exception) when (exception.HResult is NoSpace or OverQuota)
        {
            return UpdateErrorCode.LS_SPACE_NOT_ENOUGH;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return UpdateErrorCode.LS_SD_CARD_UNMOUNT;
        }
        finally
        {
            FileHelper.Delete(path);
        }
    }
}
