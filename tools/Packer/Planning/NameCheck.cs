using System.Text;
using System.Text.RegularExpressions;
using Kelmo.Lua;

namespace Kelmo.Packer;

/// <summary>
/// Names in a game's settings, switches and texts that nobody reads: neither the client, nor a script of the game.
/// </summary>
internal sealed partial class NameCheck
{
    readonly SourceFolder folder;
    readonly Lazy<HashSet<string>> wordsOfScripts;

    public NameCheck(SourceFolder folder)
    {
        this.folder = folder;
        wordsOfScripts = new(() => folder.Paths.Where(ScriptArchive.IsScript)
            .SelectMany(path => Words().Matches(Text(path)).Select(static word => word.Value)).ToHashSet());
    }

    public IEnumerable<string> Warnings
    {
        get
        {
            var names = ISetting.All.Select(static setting => setting.Name).ToLookup(static name => name.Contains('.'));
            string[] settings = [.. names[false]], switches = [.. names[true]];
            string[] texts = [.. typeof(LoadingText).GetProperties().Select(static text => text.Name)];
            return
            [
                .. In("settings.lua", "Settings", settings), .. In("loading_text.lua", LoadingText.Table, texts),
                .. In("switches.lua", "Switches", switches), .. In("switches_debug.lua", "Switches", switches),
            ];
        }
    }

    List<string> In(string path, string table, string[] known)
    {
        if (!folder.Has(path))
            return [];
        using var lua = new LuaVmState();
        try
        {
            return lua.DoData(folder.Read(path).Bytes, path)[table] is LuaTableRef values
                ? [.. Unknown(values, "", known).Order(StringComparer.Ordinal).Select(name => Warning(path, name, known))] : [];
        }
        catch (LuaScriptError)
        {
            // Whoever packs the file says what is wrong; or it only needs more than an empty table to run in.
            return [];
        }
    }

    /// <summary>A table of which the client knows nothing is named as a whole.</summary>
    IEnumerable<string> Unknown(LuaTableRef table, string subject, string[] known)
    {
        foreach (var field in table.FieldNames())
        {
            var name = subject + field;
            var isSubject = Array.Exists(known, other => other.StartsWith(name + '.', StringComparison.Ordinal));
            if (isSubject && table[field] is LuaTableRef part)
                foreach (var unknown in Unknown(part, name + '.', known))
                    yield return unknown;
            else if (!known.Contains(name) && !wordsOfScripts.Value.Contains(field))
                yield return name;
        }
    }

    string Warning(string path, string name, string[] known)
    {
        var nearest = known.MinBy(Difference)!;
        var hint = Difference(nearest) * 4 <= name.Length ? $"; there is {nearest}" : "";
        var field = name.Split('.')[^1];
        var line = Array.FindIndex(Text(path).Split('\n'), line => line.Contains(field, StringComparison.Ordinal));
        return new SourceException(path, line + 1, $"nobody reads {name}{hint}").Message;

        // A switch may only lack the table of its subject.
        int Difference(string other) => other.EndsWith('.' + name, StringComparison.Ordinal) ? 0 : Distance(name, other);
    }

    string Text(string path) => Encoding.UTF8.GetString(folder.Read(path).Bytes);

    /// <summary>How many letters must change, come or go to make one name of the other.</summary>
    static int Distance(string one, string other)
    {
        int[] above = [.. Enumerable.Range(0, other.Length + 1)];
        for (var i = 0; i < one.Length; i++)
        {
            var row = new int[above.Length];
            row[0] = i + 1;
            for (var j = 0; j < other.Length; j++)
            {
                var isSame = char.ToUpperInvariant(one[i]) == char.ToUpperInvariant(other[j]);
                row[j + 1] = Math.Min(above[j] + (isSame ? 0 : 1), Math.Min(row[j], above[j + 1]) + 1);
            }

            above = row;
        }

        return above[^1];
    }

    [GeneratedRegex(@"\w+")]
    private static partial Regex Words();
}
