using System.Runtime.InteropServices;
using System.Text;
using static Kelmo.Lua.LuaApi;

namespace Kelmo.Lua;

/// <summary>One Lua machine with its class tables. Only one thread at a time may be inside it.</summary>
public sealed unsafe partial class LuaVmState : IDisposable
{
    const long DefaultMemoryLimit = 1L << 30;
    const int MaxNesting = 150;

    internal static readonly Lock Gate = new();
    static LuaVmState?[] states = new LuaVmState?[4];

    readonly LuaHost* host;
    readonly nint handle;
    int nesting;
    int thread;

    public LuaVmState(long memoryLimit = DefaultMemoryLimit)
    {
        nint L;
        lock (Gate)
        {
            var id = Array.IndexOf(states, null);
            if (id < 0)
                Array.Resize(ref states, (id = states.Length) * 2);
            host = host_open(&L, id, (nuint)memoryLimit, LuaDispatcher.Door, (nint)(delegate*<nint, int>)&Relieve);
            if (host == null)
                throw new OutOfMemoryException("no room for a Lua state");
            states[id] = this;
        }

        handle = L;
        HostMemory.Watch();
        References = new LuaReferenceTable(this);
        References.Open(L);
        Translator = new LuaObjectTranslator(this, host);
        Room = new LuaRoom(this, host);
        Pace = new LuaPace(Translator);
        luaL_openlibs(L);
        OpenClasses();
        RunSupportScripts();
    }

    /// <summary>Receives the runtime's own warnings.</summary>
    public Action<string>? Warning { get; set; }

    /// <summary>The main thread of the machine. Throws once that is closed: its memory is gone.</summary>
    public nint Handle
    {
        get
        {
            ObjectDisposedException.ThrowIf(IsClosed, this);
            return handle;
        }
    }

    public LuaObjectTranslator Translator { get; }

    public bool IsClosed { get; private set; }

    public long UsedMemory => IsClosed ? 0 : (long)host->Used;

    /// <summary>The thread of Lua that is running: a call on any other one would disturb a coroutine.</summary>
    public nint Running
    {
        get
        {
            ObjectDisposedException.ThrowIf(IsClosed, this);
            LuaReader.RefuseScripts();
            return host->Running != 0 ? host->Running : Handle;
        }
    }

    /// <summary>What a script that the host called ended in last.</summary>
    internal LuaScriptError? LastError { get; set; }

    internal LuaReferenceTable References { get; }

    internal LuaRoom Room { get; }

    internal LuaPace Pace { get; }

    internal LuaHost* Host => host;

    /// <summary>The state that a thread of Lua belongs to.</summary>
    public static LuaVmState Of(nint L) => states[host_of(L)->Id]!;

    internal static LuaVmState ById(int id) => states[id]!;

    public void Dispose()
    {
        if (IsClosed)
            return;
        if (nesting > 0)
            throw new InvalidOperationException("a Lua state cannot be closed by its own script");
        IsClosed = true;
        var id = host->Id;
        Translator.Clear();
        host_close(host, handle);
        lock (Gate)
            states[id] = null;
    }

    /// <summary>Runs a chunk of source text; one given by name is found in error messages under it.</summary>
    public void DoBuffer(ReadOnlySpan<byte> chunk, string name)
    {
        var L = Running;
        var top = lua_gettop(L);
        try
        {
            RunChunk(L, chunk, name, 0);
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    public T? DoBuffer<T>(ReadOnlySpan<byte> chunk, string name)
    {
        var L = Running;
        var top = lua_gettop(L);
        try
        {
            RunChunk(L, chunk, name, 1);
            return LuaConvert<T>.Read(L, -1);
        }
        finally
        {
            lua_settop(L, top);
        }
    }

    public void DoString(string text, string name = "chunk") => DoBuffer(Encoding.UTF8.GetBytes(text), name);

    public T? DoString<T>(string text, string name = "chunk") => DoBuffer<T>(Encoding.UTF8.GetBytes(text), name);

    /// <summary>Puts the function on the stack, arguments follow. Answers the height that <see cref="EndCall"/> restores.</summary>
    internal int BeginCall(nint L, int function)
    {
        if (IsClosed)
            throw new LuaScriptError("the Lua state is closed");
        if (nesting > 0 && thread != Environment.CurrentManagedThreadId)
            throw new InvalidOperationException("a script is running on another thread");
        return host_begin_call(host, L, function);
    }

    /// <summary>Runs what stands above <paramref name="top"/>; the results take its place.</summary>
    internal void Call(nint L, int top, int results)
    {
        if (nesting >= MaxNesting)
        {
            lua_settop(L, top);
            throw new LuaScriptError("stack overflow: scripts and host call each other without end");
        }

        thread = Environment.CurrentManagedThreadId;
        nesting++;
        var status = host_pcall(host, L, lua_gettop(L) - top - 2, results, top + 1);
        nesting--;
        if (status == 0)
            return;
        LastError = TakeError(L);
        lua_settop(L, top);
        throw LastError;
    }

    internal static void EndCall(nint L, int top) => lua_settop(L, top);

    /// <summary>Leaves the chunk's results on the stack.</summary>
    void RunChunk(nint L, ReadOnlySpan<byte> chunk, string name, int results)
    {
        var top = lua_gettop(L);
        lua_rawgeti(L, Registry, host->Handler);
        Load(L, chunk, name);
        Call(L, top, results);
    }

    /// <summary>Pushes the chunk as a function. Precompiled code is refused: the machine does not check it.</summary>
    internal void Load(nint L, ReadOnlySpan<byte> chunk, string name)
    {
        if (chunk.StartsWith("\uFEFF"u8))
            chunk = chunk[3..];
        int status;
        fixed (byte* code = chunk)
        fixed (byte* chunkName = Encoding.UTF8.GetBytes($"@{name}\0"))
        fixed (byte* mode = "t\0"u8)
            status = luaL_loadbufferx(L, code, (nuint)chunk.Length, chunkName, mode);
        if (status == 0)
            return;
        var text = LuaStackOps.ToText(L, -1) ?? "the chunk cannot be loaded";
        lua_settop(L, -2);
        throw new LuaScriptError(text, null, null);
    }

    LuaScriptError TakeError(nint L)
    {
        lua_rawgeti(L, Registry, host->Trace);
        var traceback = lua_type(L, -1) == LuaType.String ? LuaStackOps.ToText(L, -1) : null;
        lua_settop(L, -2);
        lua_pushboolean(L, 0);
        lua_rawseti(L, Registry, host->Trace);
        if (lua_type(L, -1) is LuaType.String or LuaType.Number)
            return new LuaScriptError(LuaStackOps.ToText(L, -1)!, traceback, null);
        if (lua_type(L, -1) == LuaType.Nil)
            return new LuaScriptError("nil", traceback, null);
        var kind = lua_type(L, -1).ToString().ToLowerInvariant();
        return new LuaScriptError($"the error is a {kind} value", traceback, new LuaReference(this, References.Add(L)));
    }
}
