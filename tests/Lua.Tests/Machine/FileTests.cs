/*
 * Runs scripts against a temporary tree with the folders package, storage and storage2, of which
 * only the first two are given to the state. The constructor also plants symbolic links in storage
 * that lead elsewhere. Some tests show that permitted access works, also when many files are open;
 * the last one tries a list of ways out and then checks that the files are unchanged. Each case
 * builds its own tree, and Dispose deletes it.
 */
namespace Kelmo.Lua.Tests;

/// <summary>Scripts read below the package and the storage folder, write below the latter, and start nothing.</summary>
public sealed class FileTests : IDisposable
{
    readonly string root = Directory.CreateTempSubdirectory("kelmo-files-").FullName;
    readonly LuaVmState state;

    public FileTests()
    {
        // The name storage2 begins with storage, so a check that compares only the start of the
        // path would wrongly let it through.
        foreach (var folder in (string[])["package", "storage", "storage2"])
        {
            Directory.CreateDirectory(Path.Combine(root, folder));
            File.WriteAllText(Path.Combine(root, folder, "text.lua"), "return 'read'");
        }

        File.CreateSymbolicLink(Path.Combine(root, "storage", "link.lua"), Path.Combine(root, "storage2", "text.lua"));
        // The target does not exist, so opening this link for writing would create storage2/new,
        // which is looked for at the end of Everything_else_is_closed.
        File.CreateSymbolicLink(Path.Combine(root, "storage", "nowhere"), "../storage2/new");
        // This link points to itself and can never be resolved.
        File.CreateSymbolicLink(Path.Combine(root, "storage", "around"), "around");
        // Leads to the root, so storage/up/storage/new is a permitted path while
        // storage/up/storage2/text.lua is not.
        Directory.CreateSymbolicLink(Path.Combine(root, "storage", "up"), "..");
        state = new LuaVmState
        {
            Folders = new LuaFolders(() => Path.Combine(root, "package"), () => Path.Combine(root, "storage")),
        };
        // The slash at the end lets scripts append folder names directly.
        state.SetGlobal("root", root + "/");
    }

    public void Dispose()
    {
        state.Dispose();
        Directory.Delete(root, recursive: true);
    }

    /// <summary>
    /// The file is written through the link up and then renamed by its plain path, which proves
    /// that both paths reach the same place.
    /// </summary>
    [Fact]
    public void Scripts_use_the_files_in_their_folders() => state.DoString("""
        assert(io.open(root .. 'package/text.lua'):read('*a') == "return 'read'")
        assert(dofile(root .. 'storage/text.lua') == 'read')
        local file = assert(io.open(root .. 'storage/up/storage/new', 'w'))
        file:write('one\ntwo')
        file:close()
        assert(os.rename(root .. 'storage/new', root .. 'storage/newer'))
        local lines = {}
        for line in io.lines(root .. 'storage/newer') do lines[#lines + 1] = line end
        assert(#lines == 2 and lines[2] == 'two')
        assert(os.remove(root .. 'storage/newer') and not io.open(root .. 'storage/newer'))
        package.path = root .. 'storage/?.lua'
        assert(require 'text' == 'read')
        """);

    [Fact]
    public void Scripts_open_files_also_while_the_host_holds_many()
    {
        // ToList opens the handles at once; the query alone would open none.
        var held = Enumerable.Range(0, 1200).Select(static _ => File.OpenHandle("/dev/null")).ToList();
        try
        {
            state.DoString("assert(io.open(root .. 'storage/text.lua')):close()");
        }
        finally
        {
            held.ForEach(static file => file.Dispose());
        }
    }

    /// <summary>
    /// The first loop drops its files, so 10000 opens succeed only if forgotten files get closed
    /// along the way. The second keeps every file reachable until io.open gives a reason, which
    /// must come before 4000 files.
    /// </summary>
    [Fact]
    public void Scripts_that_close_no_files_leave_some_to_the_host() => state.DoString("""
        for i = 1, 10000 do assert(io.open(root .. 'storage/text.lua')) end
        local kept, reason = {}
        repeat kept[#kept + 1], reason = io.open(root .. 'storage/text.lua') until reason
        assert(#kept < 4000 and reason:find('too many open files'), reason)
        """);

    /// <summary>
    /// The cases cover a neighbouring folder, dots, links, writing into the package, paths outside
    /// the tree, starting processes, temporary files and module loading. For os.rename both source
    /// and target are tried outside.
    /// </summary>
    [Theory]
    [InlineData("io.open(root .. 'storage2/text.lua')")]
    [InlineData("io.open(root .. 'storage/../storage2/text.lua')")]
    [InlineData("io.open(root .. 'storage/link.lua')")]
    [InlineData("io.open(root .. 'storage/up/storage2/text.lua')")]
    [InlineData("io.open(root .. 'storage/around')")]
    [InlineData("io.open(root .. 'storage/nowhere', 'w')")]
    [InlineData("io.open(root .. 'package/text.lua', 'r+')")]
    [InlineData("io.open(root .. 'package/new', 'w')")]
    [InlineData("io.open('/proc/self/environ')")]
    [InlineData("io.lines(root .. 'storage2/text.lua')")]
    [InlineData("io.input(root .. 'storage2/text.lua')")]
    [InlineData("io.output(root .. 'package/text.lua')")]
    [InlineData("io.output(5)")]
    [InlineData("io.tmpfile()")]
    [InlineData("io.popen('true')")]
    [InlineData("os.execute('true')")]
    [InlineData("os.tmpname()")]
    [InlineData("os.remove(root .. 'package/text.lua')")]
    [InlineData("os.remove(root .. 'storage/up/storage2/text.lua')")]
    [InlineData("os.rename(root .. 'storage/text.lua', root .. 'storage2/text.lua')")]
    [InlineData("os.rename(root .. 'storage2/text.lua', root .. 'storage/text.lua')")]
    [InlineData("loadfile(root .. 'storage2/text.lua')")]
    [InlineData("dofile(root .. 'storage2/text.lua')")]
    [InlineData("package.searchpath('text', root .. 'storage2/?.lua')")]
    [InlineData("require 'jit.dump'")]
    public void Everything_else_is_closed(string attempt)
    {
        // The script first replaces type, error and string.find, so a barrier that relied on these
        // globals would fall. An attempt counts as closed whether it raises an error or returns
        // nil; only a value other than nil gives true.
        Assert.False(state.DoString<bool>($"""
            type, error, string.find = function() return 'nil' end, function() end, function() end
            local ok, result = pcall(function() return {attempt} end)
            return ok and result ~= nil
            """));
        // A refused call could still have done damage, so the contents are compared as well.
        Assert.Equal("return 'read'", File.ReadAllText(Path.Combine(root, "storage2", "text.lua")));
        Assert.Equal("return 'read'", File.ReadAllText(Path.Combine(root, "package", "text.lua")));
        Assert.False(File.Exists(Path.Combine(root, "storage2", "new")));
    }
}
