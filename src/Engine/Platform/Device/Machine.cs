/*
 * Gathers processor, memory, model and battery facts from the text files under /proc and /sys.
 * Read turns an absent or unreadable file into null, Values splits "name: value" lines into a
 * dictionary, and the properties turn gaps into null, 0, -1 or Unknown, except that memory falls
 * back on the runtime's figure. The processor file is read once, when the type is initialised; the
 * others are read again at each access.
 */
using System.Globalization;

namespace Kelmo.Engine;

/// <summary>What the operating system's files say of the machine; other systems than Linux leave the gaps.</summary>
internal static class Machine
{
    const string Batteries = "/sys/class/power_supply";

    static readonly Dictionary<string, string> Processor = Values("/proc/cpuinfo");

    public static string? ProcessorType => Processor.GetValueOrDefault("model name");

    /// <summary>
    /// The fraction is cut off: "2899.951" gives 2899. A missing entry fails to parse and gives 0.
    /// </summary>
    public static int ProcessorMegahertz =>
        double.TryParse(Processor.GetValueOrDefault("cpu MHz"), CultureInfo.InvariantCulture, out var value) ? (int)value : 0;

    /// <summary>What the runtime says is what this program may take.</summary>
    public static int MemoryMegabytes => Values("/proc/meminfo").TryGetValue("MemTotal", out var size)
        && int.TryParse(size.Split(' ')[0], CultureInfo.InvariantCulture, out var kilobytes)
            ? kilobytes >> 10
            : (int)(GC.GetGCMemoryInfo(GCKind.Any).TotalAvailableMemoryBytes >> 20);

    public static string? Model => Read("/sys/class/dmi/id/product_name");

    /// <summary>0 to 1; -1 without a battery.</summary>
    public static float BatteryLevel => int.TryParse(Battery("capacity"), out var percent) ? percent / 100f : -1;

    public static BatteryStatus BatteryStatus => Battery("status") switch
    {
        "Charging" => BatteryStatus.Charging,
        "Discharging" => BatteryStatus.Discharging,
        "Not charging" => BatteryStatus.NotCharging,
        "Full" => BatteryStatus.Full,
        _ => BatteryStatus.Unknown,
    };

    static string? Battery(string file)
    {
        if (!Directory.Exists(Batteries))
            return null;
        // Only the first directory found counts, so a second battery goes unreported.
        var first = Directory.EnumerateDirectories(Batteries, "BAT*").FirstOrDefault();
        return first == null ? null : Read(Path.Combine(first, file));
    }

    /// <summary>The first of a name: all processors are the same.</summary>
    static Dictionary<string, string> Values(string path)
    {
        var values = new Dictionary<string, string>();
        // "MemTotal: 16384 kB" becomes MemTotal with "16384 kB". The limit of 2 leaves further
        // colons in the value, and lines without a colon are dropped.
        foreach (var line in Read(path)?.Split('\n') ?? [])
            if (line.Split(':', 2, StringSplitOptions.TrimEntries) is [var name, var value])
                values.TryAdd(name, value);
        return values;
    }

    static string? Read(string path)
    {
        // The file can vanish or refuse reading after the check for its existence, so the
        // exceptions count as absence too.
        try
        {
            return File.Exists(path) ? File.ReadAllText(path).Trim() : null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }
}
