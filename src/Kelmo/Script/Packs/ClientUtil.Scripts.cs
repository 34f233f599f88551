namespace Kelmo;

public partial class ClientUtil
{
    const string ScriptExtension = ".lua";

    /// <summary>The place of a script in the open packs, the extension added when it is missing; empty when none has it.</summary>
    public static string LuaFileExists(string path)
    {
        var file = ScriptFileSystem.Separator + path;
        if (!path.EndsWith(ScriptExtension, StringComparison.Ordinal))
            file += ScriptExtension;
        return ScriptFileSystem.CurrentInstance.Exists(file) ? file : "";
    }
}
