namespace Kelmo.Packer;

/// <summary>What goes into the package as it is, after a look at whether the client can read it.</summary>
internal static class CopiedFile
{
    public static byte[] Read(string path, SourceReader sources)
    {
        if (path.EndsWith(".lua", StringComparison.Ordinal))
        {
            using var check = new ScriptCheck(sources);
            return check.Read(path);
        }

        if (path.Split('/')[0] is not ("image" or "loading"))
            return sources.Bytes(path);
        try
        {
            PictureFile.Pixels(sources, path);
        }
        catch (SourceException exception)
        {
            // The client has another picture for one that it cannot read.
            sources.Warn(exception);
        }

        return sources.Bytes(path);
    }
}
