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
        Load(Settings, "Switches = { ClientLog = { LogEnabled = 1 }, ResourceIndexManager = { VerifyMd5 = 1 } }");
        (ClientConfig.mSceneDownload, ClientConfig.mOnDemandDownload) = (false, false);
        GameClock.FixedStep = 0.02f;
        host.State.Dispose();
        world.Dispose();
    }

    [Fact]
    public void Missing_switches_are_off_and_missing_numbers_keep_their_defaults()
    {
        Load(
            Settings,
            "Switches = { KelmoProxy = { GCDelayTime = 100 }, PlatformMsgHandler = {}, "
                + "ClientLog = { ScriptSwitch = true } }");
        Assert.False(PlatformMsgHandler.is_pop_window);
        Assert.True(ClientLog.ScriptSwitch);
        Assert.Equal(
            (8_192_000, 120, "bg0.png"),
            (ClientConfig.mWorkerStackSize, ResourceIndexManager.mDownloadTimeout, ClientConfig.mLoadingBackgrounds));
        Assert.Equal(3600, KelmoProxy.mGCDelayTime);
        Assert.Equal(0.2f, GameClock.FixedStep);

        // Without its table a switch keeps what it has before the reading.
        Load(Settings, "Switches = {}");
        Assert.True(PlatformMsgHandler.is_pop_window);
        Assert.False(ClientLog.ScriptSwitch);
    }

    [Fact]
    public void Settings_are_read_up_to_the_first_of_the_wrong_kind()
    {
        Load(
            "Settings = { ChannelName = 'one', ClientLabel = 'a', "
                + "VersionServerUrl = 'http://one', BackupVersionServerUrl = '', OnDemandDownload = 1 }",
            "");
        Assert.Equal(("http://one", true), (ClientConfig.mBackupVersionServerUrl, ClientConfig.mOnDemandDownload));
        Load("Settings = { ChannelName = 'two', ClientLabel = 5, VersionServerUrl = 'http://two' }", "");
        Assert.Equal(
            ("two", "a", "http://one"),
            (ClientConfig.mChannelName, ClientConfig.mClientLabel, ClientConfig.mVersionServerUrl));
        Load("Settings = { ChannelName = 'three', BackupVersionServerUrl = 'http://other' }", "");
        Assert.Equal(
            (null, null, "http://other"),
            (ClientConfig.mClientLabel, ClientConfig.mVersionServerUrl, ClientConfig.mBackupVersionServerUrl));
    }

    [Theory]
    [InlineData("Settings = ")]
    [InlineData("while true do end")]
    [InlineData("error({})")]
    [InlineData("Settings = 5")]
    [InlineData("local function f() return f() + 1 end f()")]
    public void Broken_scripts_leave_the_values_as_they_are(string script)
    {
        Load(Settings, "Switches = { ClientConfig = { UpdateCheckMode = 2 } }");
        var clock = Stopwatch.StartNew();
        Load(script, script.Replace("Settings", "Switches"));
        Assert.True(clock.Elapsed < TimeSpan.FromSeconds(30));
        Assert.Equal(("shop", 2), (ClientConfig.mChannelName, ClientConfig.mUpdateCheckMode));
        Load(Settings, "Switches = { ClientConfig = { UpdateCheckMode = 1 } }");
        Assert.Equal(1, ClientConfig.mUpdateCheckMode);
    }

    [Fact]
    public void A_client_that_holds_everything_downloads_nothing()
    {
        ClientConfig.SetResourceVersion(9999);
        Load("Settings = { SceneDownload = 1, OnDemandDownload = 1 }", "");
        Assert.False(ClientConfig.mSceneDownload || ClientConfig.mOnDemandDownload);
    }

    [Fact]
    public void With_direct_reading_the_plain_copy_in_storage_counts()
    {
        ResourceWorld.Put(
            ClientUtil.PersistentPath(PackageLayout.Settings),
            ResourceWorld.Bytes("Settings = { ChannelName = 'stored' }"));
        Load(Settings, "");
        Assert.Equal("shop", ClientConfig.mChannelName);
        Load(Settings, "Switches = { ResourceIndexManager = { DirectFileRead = 1 } }");
        Assert.Equal("stored", ClientConfig.mChannelName);
    }

    static void Load(string settings, string switches)
    {
        var package = ClientUtil.StreamingAssetsRoot + "/";
        ResourceWorld.Put(package + PackageLayout.Settings, ResourceWorld.Bytes(settings));
        ResourceWorld.Put(package + PackageLayout.Switches, ResourceWorld.Bytes(switches));
        ResourceWorld.Put(package + PackageLayout.DebugSwitches, ResourceWorld.Bytes(switches));
        ClientConfig.Load();
    }
}
