using System.Globalization;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Keeps tables of the scripts across runs: writes entries of their global table Cookies to files and reads them back. A
/// save that is cut short leaves the last file as it was. Files lie below persistent storage or the temporary folder.
/// </summary>
sealed class CookieStore
{
    const string CommonKey = "common";
    const string Folder = "cookies/";
    const string Extension = ".cookie";
    const string DamagedExtension = ".damaged";
    const string Variable = "Cookies";

    static readonly char[] keySeparators = ['.', '/'];

    readonly LuaVmState state;
    readonly CookieGuard guard;

    /// <summary>Puts an empty table in place of the scripts' cookies.</summary>
    public CookieStore(LuaVmState state)
    {
        this.state = state;
        guard = new CookieGuard(state);
        var L = state.Running;
        LuaStackOps.PushTable(L);
        guard.Protect(L);
        using var cookies = LuaStackOps.CheckLuaTable(L, -1);
        LuaStackOps.Drop(L, 1);
        state.SetGlobal(Variable, cookies);
    }

    public string DefaultPath { get; } = ClientPaths.PersistentPath(Folder);

    /// <summary>Writes the table that the keys lead to, one inside the other; without keys the common one.</summary>
    public bool Save(string name, string? keys, string? directory)
    {
        if (FileOf(name, directory) is not { } file)
            return false;
        keys = string.IsNullOrEmpty(keys) ? CommonKey : keys;
        return WithCookies(L =>
        {
            var writer = new CookieWriter(L);
            foreach (var key in keys.Split(keySeparators, StringSplitOptions.RemoveEmptyEntries))
            {
                if (!writer.Enter(key))
                    return false;
            }

            if (LuaStackOps.TypeAt(L, -1) == LuaType.Table)
                return writer.WriteEntries() && Write(file, writer);
            ClientLog.TellAuthor("There is no table {0} among the cookies.", keys);
            return false;
        });
    }

    /// <summary>Writes each table to a file named after its key. Keys that differ only in case share one.</summary>
    public void SaveAll(string? directory) => WithCookies(L =>
    {
        var files = new Dictionary<string, CookieWriter?>();
        var cookies = LuaStackOps.Count(L);
        LuaStackOps.PushNil(L);
        for (; LuaStackOps.Next(L, cookies); LuaStackOps.Drop(L, LuaStackOps.Count(L) - cookies - 1))
        {
            if (LuaStackOps.TypeAt(L, -1) != LuaType.Table || FileOf(KeyText(L, -2), directory) is not { } file)
                continue;
            if (!files.TryGetValue(file, out var writer))
                files.Add(file, writer = new CookieWriter(L));
            if (writer?.WriteEntry() == false)
                files[file] = null;
        }

        foreach (var (file, writer) in files)
        {
            if (writer is not null)
                Write(file, writer);
        }

        return true;
    });

    /// <summary>Adds what the file holds to the scripts' cookies. A damaged file is set aside.</summary>
    public bool Load(string name, string? directory)
    {
        if (FileOf(name, directory) is not { } file || !File.Exists(file))
            return false;
        try
        {
            var text = CookieFile.Unpack(StoredFile.Read(file));
            return WithCookies(L =>
            {
                new CookieReader(L, guard).Read(text);
                return true;
            });
        }
        catch (InvalidDataException exception)
        {
            ClientLog.Error("The cookies in {0} cannot be read: {1}", file, exception.Message);
            File.Move(file, file + DamagedExtension, overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            ClientLog.Error("The cookies cannot be read: {0}", exception.Message);
        }

        return false;
    }

    /// <summary>Without a readable file there is an empty table under the name in lower case.</summary>
    public void LoadOrCreate(string name, string? directory)
    {
        if (Load(name, directory))
            return;
        WithCookies(L =>
        {
            LuaStackOps.PushString(L, name.ToLowerInvariant());
            LuaStackOps.PushTable(L);
            guard.Protect(L);
            LuaStackOps.SetRaw(L, -3);
            return true;
        });
    }

    static bool Write(string file, CookieWriter writer)
    {
        var bytes = CookieFile.Pack(writer.Text);
        if (FileHelper.WriteBytes(bytes, file) || FileHelper.WriteBytes(bytes, file))
            return true;
        ClientLog.Error("The cookies {0} are not saved.", file);
        return false;
    }

    /// <summary>The work finds the cookie table on top of the stack, and may leave there what it likes.</summary>
    bool WithCookies(Func<nint, bool> work)
    {
        using var cookies = state.GetTable(Variable);
        var L = state.Running;
        var top = LuaStackOps.Count(L);
        try
        {
            LuaStackOps.Reserve(L, 8);
            LuaStackOps.PushLuaReference(L, cookies);
            return cookies is not null && work(L);
        }
        catch (LuaScriptError error)
        {
            ClientLog.Error("The cookies are nested too deeply: {0}", error.Text);
            return false;
        }
        finally
        {
            LuaStackOps.Drop(L, LuaStackOps.Count(L) - top);
        }
    }

    static string KeyText(nint L, int key) => LuaStackOps.TypeAt(L, key) == LuaType.Number
        ? LuaStackOps.ToNumber(L, key).ToString(CultureInfo.InvariantCulture)
        : LuaStackOps.ToText(L, key) ?? "";

    /// <summary>None, after a line in the log, for a place where no cookies may lie.</summary>
    string? FileOf(string name, string? directory)
    {
        var folder = string.IsNullOrEmpty(directory)
            ? DefaultPath
            : Path.GetFullPath(directory.Replace('\\', '/'), ClientPaths.PersistentPath(""));
        if (PathGuard.IsFileName(name)
            && (IsBelow(ClientPaths.PersistentRoot, folder) || IsBelow(ClientPaths.TempCacheRoot, folder)))
            return Path.Combine(folder, name.ToLowerInvariant() + Extension);
        ClientLog.Error("Cookies cannot lie in {0} under the name {1}.", folder, name);
        return null;
    }

    static bool IsBelow(string root, string folder) =>
        root.Length > 0 && !Path.GetRelativePath(root, folder).StartsWith("..", StringComparison.Ordinal);
}
