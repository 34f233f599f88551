/*
 * Loads small Lua scripts of settings and switches through the client's own loader and checks
 * which values come out. Load puts the scripts where the package has them and reads them at once,
 * so a test can load several times and see what carries over from one reading to the next. The
 * values are static and outlive a test, which is why Dispose loads a plain configuration before it
 * lets the script host and the resource world go.
 */
using System.Diagnostics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>
/// Each test installs its own configuration scripts. What they leave out keeps what the class began with.
/// </summary>
public sealed class ClientConfigTests : IDisposable
{
    const string Settings =
        "Settings = { ChannelName = 'shop', VersionServerUrl = 'http://a/v', WebLogUrl = 'http://a/w' }";

    readonly ResourceWorld world = new();
    readonly ScriptHost host = new();

    public void Dispose()
    {
        // The tables are named here so that switches left out of them go off, ScriptSwitch and
        // DirectFileRead among them. Tables that are absent bring their switches back to the
        // defaults.
        Load(Settings, "Switches = { ClientLog = { LogEnabled = 1 }, ResourceIndexManager = { VerifyMd5 = 1 } }");
        (ClientConfig.SceneDownload.Value, ClientConfig.OnDemandDownload.Value) = (false, false);
        GameClock.FixedStep = 0.02f;
        host.State.Dispose();
        world.Dispose();
    }

    [Fact]
    public void Missing_switches_are_off_and_missing_numbers_keep_their_defaults()
    {
        // The table PlatformMsgHandler is there but empty, and that turns its switch off. The
        // numbers checked below belong to tables that are absent or do not name them.
        Load(
            Settings,
            "Switches = { KelmoProxy = { GCDelayTime = 100 }, PlatformMsgHandler = {}, "
                + "ClientLog = { ScriptSwitch = true } }");
        Assert.False(PlatformMsgHandler.ShowsDialogs.Value);
        Assert.True(ClientLog.ScriptSwitch);
        Assert.Equal(
            (120, 1),
            (DownloadManager.Timeout.Value, ComparisonState.UpdateCheckMode.Value));
        Assert.Equal(3600, MemoryPolicy.Delay);
        Assert.Equal(0.2f, GameClock.FixedStep);

        // Without its table a switch keeps what it has before the reading.
        Load(Settings, "Switches = {}");
        // The same switch is on again, because this time its whole table is absent and the default
        // holds.
        Assert.True(PlatformMsgHandler.ShowsDialogs.Value);
        Assert.False(ClientLog.ScriptSwitch);
    }

    /// <summary>One that is missing beside others is off, and so it would be in every game that is packed.</summary>
    [Fact]
    public void The_packers_file_of_switches_names_them_all_and_leaves_on_what_is_on_by_default()
    {
        Load(Settings, File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Defaults/all_switches.lua")));
        // Only names with a dot are looked at, the ones that belong to a table of switches. On
        // failure the message lists the settings that are absent or not as usual.
        Assert.Empty(ISetting.All.Where(static setting => setting.Name.Contains('.') && !IsAsUsual(setting))
            .Select(static setting => setting.Name));

        // A setting that is on by default must be exactly the number 1, which arrives from Lua as
        // a double. Of the others it is enough that they are named.
        static bool IsAsUsual(ISetting setting) => SettingsTable.Of(setting.Name).TryFind(setting.Name, out var value)
            && (setting.Usual is true ? value is 1.0 : value != null);
    }

    [Fact]
    public void A_setting_of_the_wrong_kind_counts_as_missing()
    {
        Load(
            "Settings = { ChannelName = 'one', ClientLabel = 'a', "
                + "VersionServerUrl = 'http://one', BackupVersionServerUrl = '', OnDemandDownload = 1 }",
            "");
        // Without a backup of its own the client uses the main address, and the number 1 counts as
        // true.
        Assert.Equal(("http://one", true), (VersionCheckState.BackupUrl, ClientConfig.OnDemandDownload.Value));
        Load("Settings = { ChannelName = 'two', ClientLabel = 5, VersionServerUrl = 'http://two' }", "");
        // The label 5 is a number where a string is wanted, so it gives null, neither "5" nor the
        // "a" of the reading before.
        Assert.Equal(
            ("two", null, "http://two"),
            (ClientConfig.ChannelName.Value, ClientConfig.ClientLabel.Value, ClientConfig.VersionServerUrl.Value));
        Load("Settings = { ChannelName = 'three', BackupVersionServerUrl = 'http://other' }", "");
        // The address from the second reading does not linger: what a script does not name is null
        // again, while the backup that it does name is used.
        Assert.Equal(
            (null, null, "http://other"),
            (ClientConfig.ClientLabel.Value, ClientConfig.VersionServerUrl.Value, VersionCheckState.BackupUrl));
    }

    /// <summary>
    /// In turn: a syntax error, an endless loop, an error that is no text, a value that is no
    /// table, and a recursion that exhausts the stack.
    /// </summary>
    [Theory]
    [InlineData("Settings = ")]
    [InlineData("while true do end")]
    [InlineData("error({})")]
    [InlineData("Settings = 5")]
    [InlineData("local function f() return f() + 1 end f()")]
    public void Broken_scripts_leave_the_values_as_they_are(string script)
    {
        // The mode is set to 2, since its default is 1 and a fall back to that would otherwise go
        // unseen.
        Load(Settings, "Switches = { ClientConfig = { UpdateCheckMode = 2 } }");
        var clock = Stopwatch.StartNew();
        Load(script, script.Replace("Settings", "Switches"));
        // Shows that the endless loop is cut short and does not hold up the loading.
        Assert.True(clock.Elapsed < Patience.Limit);
        Assert.Equal(("shop", 2), (ClientConfig.ChannelName.Value, ComparisonState.UpdateCheckMode.Value));
        // A good script is still read after a broken one. This also puts the mode back to its
        // default for the tests that follow.
        Load(Settings, "Switches = { ClientConfig = { UpdateCheckMode = 1 } }");
        Assert.Equal(1, ComparisonState.UpdateCheckMode.Value);
    }

    [Fact]
    public void A_client_that_holds_everything_downloads_nothing()
    {
        // The version has to be stored before the loading, which then leaves both downloads off
        // although the script asks for them.
        StoredVersions.Current.SetResourceVersion(9999);
        Load("Settings = { SceneDownload = 1, OnDemandDownload = 1 }", "");
        Assert.False(ClientConfig.SceneDownload.Value || ClientConfig.OnDemandDownload.Value);
    }

    [Fact]
    public void With_direct_reading_the_plain_copy_in_storage_counts()
    {
        ResourceWorld.Put(
            ClientPaths.PersistentPath(PackageLayout.Settings),
            ResourceWorld.Bytes("Settings = { ChannelName = 'stored' }"));
        // The stored copy is already there, but direct reading is off and the package wins. The
        // second call shows that the switch already holds for the settings read in the same
        // loading.
        Load(Settings, "");
        Assert.Equal("shop", ClientConfig.ChannelName.Value);
        Load(Settings, "Switches = { ResourceIndexManager = { DirectFileRead = 1 } }");
        Assert.Equal("stored", ClientConfig.ChannelName.Value);
    }

    /// <summary>
    /// Both files of switches get the same text, so the outcome does not depend on which of them is
    /// read or which comes last.
    /// </summary>
    static void Load(string settings, string switches)
    {
        var package = ClientPaths.StreamingAssetsRoot + "/";
        ResourceWorld.Put(package + PackageLayout.Settings, ResourceWorld.Bytes(settings));
        ResourceWorld.Put(package + PackageLayout.Switches, ResourceWorld.Bytes(switches));
        ResourceWorld.Put(package + PackageLayout.DebugSwitches, ResourceWorld.Bytes(switches));
        SettingsScripts.Load();
    }
}
