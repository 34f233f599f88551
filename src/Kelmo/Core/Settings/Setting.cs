using System.Globalization;

namespace Kelmo;

/// <summary>
/// A value that the game's package may choose, declared once, where it is used. Each client begins with the default; each
/// loading of the settings begins with it again.
/// </summary>
/// <param name="name">
/// As the package's authors write it: "ChannelName" in the settings, "ClientLog.LogEnabled" in the switches.
/// </param>
public sealed class Setting<T>(string name, T usual) : ISetting
{
    readonly ClientValue<(SettingsTable? Source, T Value)> state = new((null, usual));

    string ISetting.Name => name;

    object? ISetting.Usual => usual;

    public T Value
    {
        get
        {
            var table = SettingsTable.Of(name);
            if (state.Value.Source != table)
                state.Value = (table, Read(table));
            return state.Value.Value;
        }

        set => state.Value = (SettingsTable.Of(name), value);
    }

    /// <summary>The package says something, whatever it is.</summary>
    internal bool IsGiven => SettingsTable.Of(name).Holds(name);

    public static implicit operator T(Setting<T> setting) => setting.Value;

    T Read(SettingsTable table)
    {
        if (!table.TryFind(name, out var given))
            return usual;
        try
        {
            return (T)Convert(given);
        }
        catch (Exception exception) when (exception is FormatException or InvalidCastException or OverflowException)
        {
            ClientLog.Warning("{0} stays {1}: {2}", name, usual, exception.Message);
            return usual;
        }
    }

    /// <summary>
    /// A missing flag is off; a missing number or text is the default. In the switches 0 stands for a missing number.
    /// </summary>
    object Convert(object? given) => usual switch
    {
        bool => ToInteger(given) == 1,
        int number => given != null && (ToInteger(given) != 0 || !name.Contains('.')) ? ToInteger(given) : number,
        double number => given == null ? number : System.Convert.ToDouble(given, CultureInfo.InvariantCulture),
        _ => given switch
        {
            null => usual!,
            string => given,
            _ => throw new InvalidCastException("that is no text"),
        },
    };

    static int ToInteger(object? given) => System.Convert.ToInt32(given, CultureInfo.InvariantCulture);
}
