/*
 * Brings a new state to the point where scripts can run, and lets the game's own support scripts
 * take over later. The constructor calls OpenClasses, which loads the runtime functions and base
 * types, and then RunSupportScripts with the embedded scripts. Start repeats that second step with
 * what ReadScript gives. Both end in FindValueClasses, because it reads the globals that those
 * scripts define.
 */
using System.Text;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

public sealed unsafe partial class LuaVmState
{
    static readonly string[] SupportScripts = ["values.lua", "host.lua"];

    /// <summary>
    /// The references are weak, so an entry does not keep its delegate alive, and a key may be
    /// found whose target is gone.
    /// </summary>
    internal Dictionary<(Type, long), WeakReference<LuaBoundDelegate>> Adapters { get; } = [];

    /// <summary>Runs the support scripts again, this time as the game ships them. A second start is harmless.</summary>
    public void Start()
    {
        foreach (var name in SupportScripts)
        {
            if (ReadScript?.Invoke(name) is { } script)
                DoBuffer(script, name);
        }

        // The scripts may have put new tables under the same names, so their numbers are looked up
        // afresh.
        FindValueClasses();
    }

    void OpenClasses()
    {
        var top = lua_gettop(Handle);
        lua_rawgeti(Handle, Registry, host->Handler);
        // Comes first because PushRuntime and BeginRuntimeCall, used by the steps below, need the
        // table that this chunk returns.
        Load(Handle, Embedded("machine.lua"), "machine.lua");
        // Pushed after the chunk, the tools become its single argument; SetTool expects their
        // table on top of the stack.
        host_push_tools(Handle);
        SetTool("readNumber", LuaReader.Numbers);
        SetTool("readVector", LuaReader.Vectors);
        Call(Handle, top, 1);
        runtimeTable = luaL_ref(Handle, Registry);
        lua_settop(Handle, top);

        lua_rawgeti(Handle, Registry, host->Handler);
        Load(Handle, Embedded("files.lua"), "files.lua");
        host_push_entry(Handle, (nint)(delegate*<nint, int>)&FindFile, 0, 0);
        PushRuntime(Handle, "mayOpen");
        Call(Handle, top, 0);
        lua_settop(Handle, top);

        InstallModuleLoader();
        LuaBaseTypes.Register(this);
    }

    void SetTool(string name, nint function)
    {
        LuaStackOps.PushString(Handle, name);
        lua_pushlightuserdata(Handle, function);
        lua_rawset(Handle, -3);
    }

    void RunSupportScripts()
    {
        foreach (var name in SupportScripts)
            DoBuffer(Embedded(name), name);
        FindValueClasses();
    }

    /// <summary>Tells the shim which fields and which metatable each value table has.</summary>
    void FindValueClasses()
    {
        ReadOnlySpan<(LuaValueKind Kind, string Fields)> kinds =
        [
            (LuaValueKind.Vector2, "xy"), (LuaValueKind.Vector3, "xyz"), (LuaValueKind.Vector4, "xyzw"),
            (LuaValueKind.Quaternion, "xyzw"), (LuaValueKind.Colour, "rgba"), (LuaValueKind.Ray, ""),
            (LuaValueKind.Bounds, ""), (LuaValueKind.Plane, ""), (LuaValueKind.RayHit, ""), (LuaValueKind.Touch, ""),
            (LuaValueKind.LayerMask, ""),
        ];
        foreach (var (kind, fields) in kinds)
        {
            // A ref into the host's own memory, so the assignments below reach the shim directly.
            ref var known = ref host->ValueKinds[(int)kind];
            // Vector3 gets a count of 3 and the keys x, y and z; kinds with no fields get 0 and
            // skip SetVector.
            known.Count = fields.Length;
            for (var i = 0; i < fields.Length; i++)
            {
                LuaStackOps.PushString(Handle, fields[i..(i + 1)]);
                known.FieldKeys[i] = References.Add(Handle);
            }

            // The enum name is also the global's name, so renaming a kind means renaming its table
            // in values.lua.
            LuaStackOps.PushString(Handle, kind.ToString());
            lua_rawget(Handle, Globals);
            if (lua_type(Handle, -1) != LuaType.Table)
                throw new LuaScriptError($"values.lua defines no {kind}");
            known.Meta = References.Add(Handle);
            lua_pushnumber(Handle, (int)kind);
            lua_rawgeti(Handle, Registry, known.Meta);
            // Swaps number and table, so that rawseti stores the kind at index 1: Vector3[1]
            // becomes 2. Reordering the enum changes these numbers.
            lua_insert(Handle, -2);
            lua_rawseti(Handle, -2, 1);
            lua_settop(Handle, -2);
            if (fields.Length > 0)
                SetVector(kind.ToString(), fields, known.Meta);
        }
    }

    void SetVector(string name, string fields, int meta)
    {
        var call = BeginRuntimeCall("setVector");
        LuaStackOps.PushString(Handle, name);
        LuaStackOps.PushString(Handle, fields);
        lua_rawgeti(Handle, Registry, meta);
        Call(Handle, call, 0);
        EndCall(Handle, call);
    }

    internal static byte[] Embedded(string name)
    {
        using var stream = typeof(LuaVmState).Assembly.GetManifestResourceStream(name)
            ?? throw new FileNotFoundException("missing support script", name);
        var bytes = new byte[stream.Length];
        // A single Read may return fewer bytes than asked for; this fills the whole array or
        // throws.
        stream.ReadExactly(bytes);
        return bytes;
    }
}
