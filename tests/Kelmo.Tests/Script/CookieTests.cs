/*
 * Checks how the Lua table Cookies is guarded, saved to files and loaded again. Scripts fill the
 * table and call the global manager, which NewRun creates in each new Lua state. Restart throws
 * that state away, so whatever a later script finds must have come from the files. The client's
 * root is static and points to a temporary folder for the length of a test.
 */
using System.Text;
using Kelmo.Engine;
using Kelmo.Engine.Tests;
using Kelmo.Lua;

namespace Kelmo.Tests;

public sealed class CookieTests : IDisposable
{
    readonly TemporaryFolder folder = new();
    /// <summary>
    /// Read before the constructor's body replaces the root, so that Dispose can put it back.
    /// </summary>
    readonly string lastRoot = ClientPaths.PersistentRoot;
    ScriptHost host;

    public CookieTests()
    {
        ClientPaths.PersistentRoot = folder.Root;
        host = NewRun();
    }

    string FileOf(string name) => folder[$"cookies/{name}.cookie"];

    public void Dispose()
    {
        host.State.Dispose();
        ClientPaths.PersistentRoot = lastRoot;
        folder.Dispose();
    }

    static ScriptHost NewRun()
    {
        var host = new ScriptHost();
        LuaBindingRegistrar.RegisterAll(host.State);
        host.RunScript("manager = CookieManagerSpace.CookieManager.New()");
        return host;
    }

    /// <summary>
    /// Replaces the Lua state but keeps the folder, as a new start of the client would.
    /// </summary>
    void Restart()
    {
        host.State.Dispose();
        host = NewRun();
    }

    [Fact]
    public void The_next_run_finds_exactly_the_same_values()
    {
        // Holds the values that text loses most easily: infinities, the smallest double, 1 beside
        // '1', and every byte both as value and as key. The function same looks from both sides,
        // so surplus keys are noticed too.
        const string values = """
            local bytes = {}
            for code = 0, 255 do bytes[#bytes + 1] = string.char(code) end
            expected = {
              [1] = 'one', [2.5] = 0.1, [-1 / 0] = 1 / 0, [1e300] = -1 / 0, ['1'] = 'text', ['nan'] = 2 ^ 53 + 2,
              all = table.concat(bytes), [table.concat(bytes)] = true, ['a"]=b'] = '\\"\n]=', [''] = '',
              small = 5e-324, third = 1 / 3, off = false, deep = { { { 'x' } }, empty = {} },
            }
            function same(a, b)
              if type(a) ~= 'table' or type(b) ~= 'table' then return a == b and type(a) == type(b) end
              for key, value in pairs(a) do if not same(value, b[key]) then return false end end
              for key in pairs(b) do if a[key] == nil then return false end end
              return true
            end
            """;
        // NaN never equals itself and -0 equals 0, so same cannot judge these two; they are
        // checked on their own after loading.
        host.RunScript($"""
            {values}
            expected.minus, expected.none = -0, 0 / 0
            Cookies.Bag = expected
            manager:SaveCookie('Bag', 'Bag', nil)
            """);
        Restart();
        // Loading finds the file whatever the case of the name and merges into the table: kept,
        // which was never saved, survives. The loaded table is still guarded, so assigning a
        // function to it has no effect.
        host.RunScript($$"""
            {{values}}
            Cookies.Bag = { kept = { 'old' } }
            assert(manager:LoadCookie('BAG', nil))
            local bag = Cookies.Bag
            assert(bag.none ~= bag.none and 1 / bag.minus == -1 / 0 and bag.kept[1] == 'old')
            bag.none, bag.minus, bag.kept = nil, nil, nil
            assert(same(expected, bag))
            bag.extra = print
            assert(bag.extra == nil)
            """);
    }

    /// <summary>
    /// Refused values raise no error; the assignment just leaves nothing behind. The limit counts
    /// the tables inside a value and not the value itself: nested(51) is refused and nested(50)
    /// enters.
    /// </summary>
    [Fact]
    public void What_cannot_be_kept_does_not_enter()
    {
        host.RunScript("""
            local function nested(count)
              local value = {}
              for i = 1, count do value[i] = {} end
              return value
            end
            Cookies.call, Cookies[{}], Cookies[0 / 0], Cookies[true] = print, 1, 1, 1
            Cookies.inner = { { print } }
            Cookies.object = Engine.SceneObject.New('x')
            Cookies.many = nested(51)
            local loop = {}
            loop.again = loop
            Cookies.loop = loop
            assert(next(Cookies) == nil)
            Cookies.many = nested(50)
            Cookies.many.call = print
            assert(#Cookies.many == 50 and Cookies.many.call == nil)
            """);
    }

    /// <summary>
    /// The first script assigns 201 tables in one go, so game never comes into being and the save
    /// finds nothing. The second adds them singly, each within the limit, and causes no further
    /// warning.
    /// </summary>
    [Fact]
    public void More_tables_than_one_value_takes_are_refused_aloud_and_kept_one_by_one()
    {
        host.RunScript("""
            local items = {}
            for i = 1, 200 do items[i] = { i } end
            Cookies.game = { items = items }
            manager:SaveCookie('game', 'game', '')
            """);
        host.RunScript("""
            Cookies.game = nil
            Cookies.game = { items = {} }
            for i = 1, 200 do Cookies.game.items[i] = { i } end
            manager:SaveCookie('game', 'game', '')
            """);
        Assert.Equal(["Not kept as a cookie: more than 50 tables in one value", "There is no table game among the cookies."],
            EngineEar.Lines.Where(static line => line.Kind == LogKind.Warning).Select(static line => line.Text));
        Restart();
        Assert.Equal(200, host.RunScript<double>("manager:LoadCookie('game', '') return Cookies.game.items[200][1]"));
    }

    /// <summary>
    /// Only a is saved, without its function. The others contain themselves, have a table as key,
    /// are no table or do not exist. In f, each of 1000 values would be written with its key of
    /// 400,000 characters, some 400 MB of text.
    /// </summary>
    [Fact]
    public void Saves_leave_out_functions_and_refuse_what_has_no_end()
    {
        host.RunScript("""
            Cookies.a = { list = { 1 } }
            Cookies.a.list[2] = print
            manager:SaveCookie('a', 'a.list', '')
            Cookies.b = { 1 }
            Cookies.b[1] = Cookies.b
            Cookies.c = { inner = {} }
            Cookies.c.inner[{}] = 1
            Cookies.d = 5
            manager:SaveCookie('b', 'b', '')
            manager:SaveCookie('c', 'c', '')
            manager:SaveCookie('d', 'd', '')
            manager:SaveCookie('d', 'd.deeper', '')
            manager:SaveCookie('e', 'missing.deeper', '')
            local many = {}
            for i = 1, 1000 do many[i] = i end
            Cookies.f = { [('long'):rep(1e5)] = many }
            manager:SaveCookie('f', 'f', '')
            """);
        Assert.Equal([FileOf("a")], Directory.GetFiles(folder["cookies"]));
        Restart();
        Assert.Equal(1, host.RunScript<double>("manager:LoadCookie('a', '') return #Cookies.a.list"));
    }

    /// <summary>
    /// File names are in lower case, so Bag and bag share bag.cookie, and loading it brings back
    /// both. The number 7 returns as a number, and the name that climbs out gets no file.
    /// </summary>
    [Fact]
    public void Each_table_has_its_own_file()
    {
        host.RunScript("""
            Cookies.Bag, Cookies.bag, Cookies[7], Cookies['x.y'], Cookies['../up'] = { 1 }, { 2 }, { 3 }, { 4 }, { 5 }
            manager:SaveAllCookies(manager:GetCookiePath() .. 'player')
            """);
        var files = Directory.GetFiles(folder["cookies/player"]).Select(Path.GetFileName);
        Assert.Equal(["7.cookie", "bag.cookie", "x.y.cookie"], files.Order());
        Restart();
        host.RunScript("""
            for _, name in ipairs { 'bag', '7', 'x.y' } do manager:LoadCookie(name, 'cookies/player') end
            assert(Cookies.Bag[1] == 1 and Cookies.bag[1] == 2 and Cookies[7][1] == 3 and Cookies['x.y'][1] == 4)
            """);
    }

    /// <summary>
    /// Either the name or the directory leads out of the client's folder. Not even the cookies
    /// folder may appear, and /tmp needs its own check because it lies outside the root.
    /// </summary>
    [Theory]
    [InlineData("../bag", "")]
    [InlineData("bag", "/tmp")]
    [InlineData("bag", "..")]
    [InlineData("..", "")]
    public void Nothing_is_written_outside_the_clients_folders(string name, string directory)
    {
        host.RunScript($"Cookies.bag = {{ 1 }} manager:SaveCookie('{name}', 'bag', '{directory}')");
        Assert.Empty(Directory.GetFileSystemEntries(folder.Root));
        Assert.False(File.Exists("/tmp/bag.cookie"));
    }

    [Fact]
    public void Texts_that_do_not_shrink_are_saved()
    {
        host.RunScript("""
            local bytes = {}
            for i = 1, 5000 do bytes[i] = string.char(math.random(32, 255)) end
            Cookies.noise = { table.concat(bytes) }
            manager:SaveCookie('noise', 'noise', nil)
            """);
        // Compares hashes and not the texts, because random bytes from 128 up need not be valid
        // UTF-8 and could change on their way into a C# string.
        const string digest = "return ClientUtil.Md5OfBytes(Cookies.noise[1])";
        var saved = host.RunScript<string>(digest);
        Restart();
        host.RunScript("manager:LoadCookie('noise', '')");
        Assert.Equal(saved, host.RunScript<string>(digest));
    }

    /// <summary>
    /// Byte 4 is the version, and the length of what follows the 12 bytes of header starts at byte
    /// 8. For "cut and told so", a file of 112 bytes loses 4 and states 112 - 16 = 96, so header
    /// and size agree again. The entries made with Pack have a sound header around text that must
    /// be refused for what it says.
    /// </summary>
    public static TheoryData<string, Func<byte[], byte[]>> DamagedFiles => new()
    {
        { "empty", _ => [] },
        { "no cookie", file => [0, .. file[1..]] },
        { "another version", file => [.. file[..4], 2, .. file[5..]] },
        { "a false length", file => [.. file[..8], 1, .. file[9..]] },
        { "cut", file => file[..^1] },
        { "cut and told so", file => [.. file[..8], (byte)(file.Length - 16), .. file[9..^4]] },
        { "altered", file => [.. file[..20], (byte)~file[20], .. file[21..]] },
        { "code", _ => Pack("ran = true") },
        { "a call", _ => Pack("Cookies[\"a\"]=print(1)") },
        { "another table", _ => Pack("Cookies[\"a\"]=Cookies or {}") },
        { "no key", _ => Pack("Cookies[0/0]=1") },
        { "an endless text", _ => Pack("Cookies[\"a") },
        { "bytecode", _ => Pack("\u001bLJ") },
    };

    [Theory]
    [MemberData(nameof(DamagedFiles))]
    public void Damaged_files_are_set_aside(string what, Func<byte[], byte[]> damage)
    {
        host.RunScript("Cookies.bag = { gold = 1, 'x', 'y' } manager:SaveCookie('bag', 'bag', '')");
        var damaged = damage(File.ReadAllBytes(FileOf("bag")));
        File.WriteAllBytes(FileOf("bag"), damaged);
        // An earlier damaged file must not stop the new one from taking its place.
        File.WriteAllText(FileOf("bag") + ".damaged", "an earlier one");
        // Loading still returns true, but the table is empty afterwards, without the values from
        // memory. That ran is unset shows that the text was not executed.
        host.RunScript("Cookies.bag.gold = 2 assert(manager:LoadCookie('Bag', '') and next(Cookies.bag) == nil and not ran)");
        Assert.False(File.Exists(FileOf("bag")), what);
        Assert.Equal(damaged, File.ReadAllBytes(FileOf("bag") + ".damaged"));
    }

    /// <summary>
    /// Each round starts a client that counts on from the last save, kills it at a random moment
    /// and loads what is left. All 2000 values must be equal, since a half-written save would mix
    /// two counts.
    /// </summary>
    [Fact]
    public void A_save_that_is_killed_leaves_the_one_before()
    {
        var kills = Endurance.Choose(4, 100);
        var random = new Random(1);
        double last = 0;
        for (var i = 0; i < kills; i++)
        {
            // For a missing file this gives a fixed early date and does not throw, so the first
            // round works too.
            var before = File.GetLastWriteTimeUtc(FileOf("run"));
            using (var client = ChildProcess.Start("cookies", folder.Root))
            {
                // Waits for at least one save in this round; without it, the count need not have
                // grown.
                Assert.True(Patience.Until(() => File.GetLastWriteTimeUtc(FileOf("run")) != before));
                Thread.Sleep(random.Next(20));
                client.Kill();
                client.WaitForExit();
            }

            var count = host.RunScript<double>("""
                manager:LoadCookie('run', '')
                local count = Cookies.run[1]
                for i = 1, 2000 do assert(Cookies.run[i] == count) end
                return count
                """);
            Assert.True(count > last, $"{count} after {last}");
            last = count;
        }
    }

    /// <summary>
    /// Four letters, the version and three zeros make 8 bytes, and 4 more hold the length, hence
    /// the 12. The text is ASCII, so its characters count as bytes.
    /// </summary>
    [Fact]
    public void A_file_is_a_header_and_the_texts_own_length()
    {
        host.RunScript("Cookies.bag = { 1 } manager:SaveCookie('Bag', 'bag', '')");
        var file = File.ReadAllBytes(FileOf("bag"));
        Assert.Equal("KOOC\u0001\0\0\0"u8, file.AsSpan(0, 8));
        var text = Encoding.UTF8.GetString(CookieFile.Unpack(file));
        Assert.Equal(text.Length + 12, file.Length);
        // The "or {}" lines create a table only where there is none, in keeping with loads that
        // merge.
        Assert.Equal("Cookies=Cookies or {}\nCookies[\"bag\"]=Cookies[\"bag\"] or {}\nCookies[\"bag\"][1]=1", text.TrimEnd('\n'));
    }

    /// <summary>
    /// Assigning the present state back is accepted, while nil raises an error.
    /// </summary>
    [Fact]
    public void Only_the_running_machine_can_be_set() => host.RunScript("""
        local Manager = CookieManagerSpace.CookieManager
        Manager.luaState = Manager.luaState
        assert(not pcall(function() Manager.luaState = nil end))
        """);

    /// <summary>
    /// Wraps any text in a valid cookie file, so that only the text can be the reason for a
    /// refusal.
    /// </summary>
    static byte[] Pack(string text)
    {
        var stream = new MemoryStream();
        stream.Write(Encoding.UTF8.GetBytes(text));
        return CookieFile.Pack(stream);
    }
}
