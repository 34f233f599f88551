/*
 * Checks when Manager drops cached assets after their panels have closed, and that resident panels
 * and pinned assets outlive that.
 */
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>Apart from other tests of panels: what somebody keeps stays as long as the client.</summary>
public sealed class KeptAssetTests : PanelWorld
{
    [Fact]
    public void Assets_go_ten_seconds_after_their_last_use_unless_somebody_keeps_them()
    {
        Install();
        Run("panel = open('shop', 4) kept = open('plain', 4, { isResident = true })");
        WaitFor("plain:loaded");
        Resources.RunUntil(() => Step() && Get<bool>("panel.panel and panel.panel.isLoaded"));
        // Closing happens between the two readings. So before + 9 is surely less than ten seconds
        // after the last use, and after + 11 surely more, however long the script takes.
        var before = GameClock.RealTime;
        Run("close(panel) close(kept)");
        var after = GameClock.RealTime;
        Manager.Expire(before + 9);
        Assert.Contains("atlas/icons", Manager.CachedKeys);
        // Pinned before the limit, it stays without a panel that uses it.
        Run("UI.UIResManager.Instance:PinAsset('digits')");
        Manager.Expire(after + 11);
        Assert.Equal(["digits", "test/plain"], Manager.CachedKeys.Order());
    }
}
