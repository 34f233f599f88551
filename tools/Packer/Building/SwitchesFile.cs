using System.Text;
using Kelmo.Lua;

namespace Kelmo.Packer;

/// <summary>
/// A game names the switches that it wants otherwise; the client gets all of them, for one that is missing there is off.
/// </summary>
internal static class SwitchesFile
{
    const string Table = "Switches";

    /// <param name="paths">Each lies over the ones before it. Games need not have theirs.</param>
    public static byte[] Build(SourceReader sources, params ReadOnlySpan<string> paths)
    {
        var switches = new SortedDictionary<string, object?>(StringComparer.Ordinal);
        foreach (var path in paths)
            if (sources.Has(path))
                Lay(path, sources.Bytes(path), switches);
        return Encoding.UTF8.GetBytes($"{Table} = {LuaText.Of(switches)}\n");
    }

    static void Lay(string path, byte[] script, SortedDictionary<string, object?> switches)
    {
        using var lua = new LuaVmState();
        try
        {
            Lay(path, lua.DoData(script, path)[Table], switches);
        }
        catch (LuaScriptError error)
        {
            throw ScriptCheck.MistakeOf(path, error.Message);
        }
    }

    static void Lay(string path, object? above, SortedDictionary<string, object?> below)
    {
        if (above is not LuaTableRef table)
            throw new SourceException(path, 0, $"there is no table {Table}");
        foreach (var name in table.FieldNames())
        {
            if (table[name] is not LuaTableRef part)
            {
                below[name] = table[name];
                continue;
            }

            if (below.GetValueOrDefault(name) is not SortedDictionary<string, object?> present)
                below[name] = present = new(StringComparer.Ordinal);
            Lay(path, part, present);
        }
    }
}
