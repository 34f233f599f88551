namespace Kelmo;

/// <summary>
/// What one configuration script of the package says, as it was loaded. Settings are one flat table; switches lie in a table
/// for each subject, and their names have a dot.
/// </summary>
public sealed class SettingsTable(IReadOnlyDictionary<string, IReadOnlyDictionary<string, object?>> subjects)
{
    /// <summary>Nothing was loaded.</summary>
    public SettingsTable()
        : this(new Dictionary<string, IReadOnlyDictionary<string, object?>>())
    {
    }

    /// <summary>The table that holds the settings of such a name, in the client that runs.</summary>
    internal static SettingsTable Of(string name)
    {
        var loaded = ClientParts.Of<Loaded>();
        return name.Contains('.') ? loaded.Switches : loaded.Settings;
    }

    internal static void UseSettings(SettingsTable table) => ClientParts.Of<Loaded>().Settings = table;

    internal static void UseSwitches(SettingsTable table) => ClientParts.Of<Loaded>().Switches = table;

    internal bool Holds(string name) => TryFind(name, out var value) && value != null;

    /// <summary>False where the whole subject is missing; what its table lacks is found as null.</summary>
    internal bool TryFind(string name, out object? value)
    {
        var dot = name.LastIndexOf('.');
        value = null;
        if (!subjects.TryGetValue(dot < 0 ? "" : name[..dot], out var subject))
            return false;
        subject.TryGetValue(name[(dot + 1)..], out value);
        return true;
    }

    sealed class Loaded
    {
        public SettingsTable Settings { get; set; } = new();

        public SettingsTable Switches { get; set; } = new();
    }
}
