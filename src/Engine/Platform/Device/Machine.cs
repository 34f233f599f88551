using System.Globalization;

namespace Kelmo.Engine;

/// <summary>What the operating system's files say of the machine; other systems than Linux leave the gaps.</summary>
internal static class Machine
{
    const string Batteries = "/sys/class/power_supply";

    static readonly Dictionary<string, string> Processor = ReadProcessor();

    public static string? ProcessorType => Processor.GetValueOrDefault("model name");

    public static int ProcessorMegahertz =>
        double.TryParse(Processor.GetValueOrDefault("cpu MHz"), CultureInfo.InvariantCulture, out var value) ? (int)value : 0;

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
        var first = Directory.EnumerateDirectories(Batteries, "BAT*").FirstOrDefault();
        return first == null ? null : Read(Path.Combine(first, file));
    }

    /// <summary>Of the first processor: the others are the same.</summary>
    static Dictionary<string, string> ReadProcessor()
    {
        var values = new Dictionary<string, string>();
        foreach (var line in Read("/proc/cpuinfo")?.Split('\n') ?? [])
            if (line.Split(':', 2, StringSplitOptions.TrimEntries) is [var name, var value])
                values.TryAdd(name, value);
        return values;
    }

    static string? Read(string path)
    {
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
