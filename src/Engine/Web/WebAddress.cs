namespace Kelmo.Engine;

/// <summary>Addresses that lead to files of this machine.</summary>
internal static class WebAddress
{
    const string LocalFile = "file://";

    /// <summary>
    /// Null for an address of the network. Callers put a path behind the prefix as it is, escape it first, or leave the
    /// prefix out.
    /// </summary>
    public static string? LocalPath(string address)
    {
        if (!address.StartsWith(LocalFile, StringComparison.OrdinalIgnoreCase))
            return address.Contains("://", StringComparison.Ordinal) ? null : address;
        var path = address[LocalFile.Length..];
        return File.Exists(path) ? path : Uri.UnescapeDataString(path);
    }
}
