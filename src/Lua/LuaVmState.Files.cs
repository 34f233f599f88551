using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    const string Extension = ".lua";

    /// <summary>Gives the bytes of a script by its name, or null. Without one only files on disk are found.</summary>
    public Func<string, byte[]?>? ReadScript { get; set; }

    /// <summary>Where scripts may read and write files: nowhere, unless the host says so.</summary>
    public LuaFolders Folders { get; set; } = LuaFolders.None;

    /// <summary>Runs a script by its file or module name; one that cannot be found runs nothing.</summary>
    public void DoFile(string name)
    {
        var file = FileOf(name);
        if (ReadScript?.Invoke(file) is { } script)
            DoBuffer(script, file);
    }

    /// <summary>Runs a chunk that came from outside in a table of its own, from which it reaches nothing else.</summary>
    public LuaTableRef DoData(ReadOnlySpan<byte> chunk, string name)
    {
        var L = Running;
        var top = lua_gettop(L);
        try
        {
            lua_createtable(L, 0, 0);
            lua_rawgeti(L, Registry, host->Handler);
            Load(L, chunk, name);
            lua_pushvalue(L, top + 1);
            _ = lua_setfenv(L, -2);
            RunLimited(isData: true, () => Call(L, top + 1, 0));
            lua_settop(L, top + 1);
            return new LuaTableRef(this, References.Add(L));
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    static string FileOf(string name)
    {
        if (name.EndsWith(Extension, StringComparison.Ordinal))
            name = name[..^Extension.Length];
        name = name.Replace('.', '/');
        return name + Extension;
    }

    void InstallModuleLoader()
    {
        var top = BeginRuntimeCall("addLoader");
        host_push_entry(Handle, (nint)(delegate*<nint, int>)&LoadModule, 0, 0);
        Call(Handle, top, 0);
        lua_settop(Handle, top);
    }

    /// <summary>The real path of a file for reading or, with a second argument, for writing; or nil and the reason.</summary>
    static int FindFile(nint L)
    {
        var name = LuaStackOps.CheckString(L, 1) ?? "";
        var file = Of(L).Folders.Find(name, LuaStackOps.ToBoolean(L, 2));
        LuaStackOps.PushString(L, file);
        if (file is not null)
            return 1;
        LuaStackOps.PushString(L, $"{name}: scripts have no access");
        return 2;
    }

    /// <summary>Answers the chunk of a required module, or nothing: then the next loader is asked.</summary>
    static int LoadModule(nint L)
    {
        var state = Of(L);
        var name = LuaStackOps.CheckString(L, 1)!;
        if (name == SocketModule || state.ReadScript?.Invoke(FileOf(name)) is not { } script)
            return 0;
        state.Load(L, script, FileOf(name));
        return 1;
    }
}
