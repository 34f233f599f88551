using System.Globalization;
using System.Text;
using Kelmo.Lua;

namespace Kelmo.Packer;

/// <summary>Says where a script is no Lua, before a player's log does.</summary>
internal sealed class ScriptCheck(SourceReader sources) : IDisposable
{
    const string Question = "return select(2, loadstring(source, '@')) or ''";

    readonly Lazy<LuaVmState> lua = new(static () => new LuaVmState());

    public byte[] Read(string path)
    {
        var bytes = sources.Bytes(path);
        lua.Value.SetGlobal("source", Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF'));
        if (lua.Value.DoString<string>(Question) is { Length: > 0 } answer)
            sources.Warn(MistakeOf(path, answer));
        return bytes;
    }

    /// <param name="message">Lua's own: a name, a colon, the line and another colon stand in front.</param>
    public static SourceException MistakeOf(string path, string message) =>
        message.Split(':', 3) is [_, var line, var fault] && int.TryParse(line, CultureInfo.InvariantCulture, out var number)
            ? new(path, number, fault.Trim())
            : new(path, 0, message);

    public void Dispose()
    {
        if (lua.IsValueCreated)
            lua.Value.Dispose();
    }
}
