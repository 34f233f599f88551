using System.Text.Json;

namespace Kelmo;

/// <summary>
/// The keys that client, packer and server share, from the settings file keys.json that the build embeds. They hide
/// what they mask from a casual look and protect nothing.
/// </summary>
public static class FixedKeys
{
    static readonly Values values = Load();

    /// <summary>Masks the decoding configuration and the other fixed texts of the package.</summary>
    public static uint PackageText => values.PackageText;

    /// <summary>Scrambles the files of the script tables' store.</summary>
    public static uint TableStore => values.TableStore;

    /// <summary>The 16 bytes under which game messages are encrypted.</summary>
    public static ReadOnlySpan<byte> Message => values.MessageBytes;

    /// <summary>The client's id at an outside crash service.</summary>
    public static string CrashReportApp => values.CrashReportApp;

    static Values Load()
    {
        using var file = typeof(FixedKeys).Assembly.GetManifestResourceStream("keys.json")!;
        return JsonSerializer.Deserialize<Values>(file, JsonSerializerOptions.Web)!;
    }

    sealed record Values(uint PackageText, uint TableStore, string Message, string CrashReportApp)
    {
        public byte[] MessageBytes { get; } = Convert.FromHexString(Message);
    }
}
