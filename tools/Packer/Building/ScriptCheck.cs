using System.Globalization;
using System.Text;
using Kelmo.Lua;

namespace Kelmo.Packer;

/// <summary>Says where a script is no Lua, before a player's log does.</summary>
internal static class ScriptCheck
{
    const string Question = "return select(2, loadstring(source, '@')) or ''";

    const string MainScript = "scripts/main.lua";

    public static void Run(SourceFolder folder)
    {
        if (!folder.Has(MainScript))
            Warnings.Add(new SourceValue(MainScript, 0), "a game begins with this script, and it is not there");
        using var lua = new LuaVmState();
        foreach (var path in folder.Paths.Where(static path => path.EndsWith(".lua", StringComparison.Ordinal)))
        {
            lua.SetGlobal("source", Encoding.UTF8.GetString(File.ReadAllBytes(folder.Find(path)!.FullName)).TrimStart('\uFEFF'));
            // The answer begins with a colon, the line and another colon.
            if (lua.DoString<string>(Question) is { Length: > 0 } answer && answer.Split(':', 3) is [_, var line, var fault])
                Warnings.Add(new SourceValue(path, int.Parse(line, CultureInfo.InvariantCulture)), fault.Trim());
        }
    }
}
