using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Tests;

public sealed class DeviceTests : IDisposable
{
    readonly RecordingHost host = new();

    public DeviceTests() => host.Begin();

    public void Dispose()
    {
        IHost.Current = new IHost.Tool();
        PowerSaveMode.Current.Disable();
        Application.TargetFrameRate = -1;
    }

    [Fact]
    public void An_untouched_client_slows_down_and_wakes_at_the_first_touch()
    {
        GameClock.CaptureFrameRate = 20;
        var power = PowerSaveMode.Current;
        power.Configure(7, 60, 10, 5);
        Run(5);
        Assert.Equal((true, -1), (power.NormalMode, Application.TargetFrameRate));
        Run(1);
        Assert.Equal((false, 10), (power.NormalMode, Application.TargetFrameRate));
        Assert.True(FrameRateMonitor.IsSlowOnPurpose);
        Run(20);
        Runtime.Current.Input.Add(InputEvent.OfTouch(1, TouchPhase.Began, new Vector2(5, 5)));
        Run(2);
        Runtime.Current.Input.Add(InputEvent.OfTouch(1, TouchPhase.Ended, new Vector2(5, 5)));
        Run(2);
        Assert.Equal((true, 60), (power.NormalMode, Application.TargetFrameRate));
        Assert.False(FrameRateMonitor.IsSlowOnPurpose);
        Assert.Equal(["CallJava EnterPowerSave 7 ", "CallJava ExitPowerSave  "], host.Calls);

        // Who walks with the keys is there, too.
        Runtime.Current.Input.Add(InputEvent.OfKey(KeyCode.W, isDown: true));
        Run(20);
        Assert.True(power.NormalMode);
        Runtime.Current.Input.Add(InputEvent.OfKey(KeyCode.W, isDown: false));

        Run(8);
        power.Disable();
        Run(20);
        Assert.Equal((true, 10), (power.NormalMode, Application.TargetFrameRate));

        void Run(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                Runtime.Current.Step();
                power.Tick();
            }
        }
    }

    [Fact]
    public void Quality_falls_when_fifteen_seconds_were_slow_and_rises_again()
    {
        var monitor = new FrameRateMonitor();
        monitor.SetThresholds(40, 25);
        GraphicsQuality.Current.SetPreferredQualityLevel((int)QualityLevel.High);
        GraphicsQuality.Current.SetQualityLevel((int)QualityLevel.High);
        var now = 0f;
        Assert.Equal((0, QualityLevel.High), Play(seconds: 20, rate: 50));
        Assert.Equal((0, QualityLevel.High), Play(seconds: 20, rate: 30, isSlowOnPurpose: true));
        Assert.Equal((0, QualityLevel.High), Play(seconds: 8, rate: 30));
        Assert.Equal((1, QualityLevel.Medium), Play(seconds: 15, rate: 30));
        Assert.Equal((2, QualityLevel.Medium), Play(seconds: 30, rate: 10));
        Assert.Equal((0, QualityLevel.High), Play(seconds: 40, rate: 60));
        GraphicsQuality.Current.SetPreferredQualityLevel((int)QualityLevel.Medium);
        Assert.Equal((2, QualityLevel.Low), Play(seconds: 40, rate: 10));

        (int, QualityLevel) Play(int seconds, int rate, bool isSlowOnPurpose = false)
        {
            for (var i = 0; i < seconds * rate; i++)
                monitor.Tick(now += 1f / rate, isSlowOnPurpose);
            return (monitor.GetBand(), GraphicsQuality.Current.GetQualityLevel());
        }
    }

    [Fact]
    public void Limits_that_come_late_count_for_a_steady_rate_too()
    {
        var monitor = new FrameRateMonitor();
        var now = 0f;
        Play();
        Assert.Equal(0, monitor.GetBand());
        monitor.SetThresholds(40, 25);
        Play();
        Assert.Equal(2, monitor.GetBand());

        void Play()
        {
            for (var i = 0; i < 20 * 20; i++)
                monitor.Tick(now += 1f / 20, isSlowOnPurpose: false);
        }
    }

    [Fact]
    public void One_long_frame_does_not_make_a_fast_machine_slow()
    {
        var monitor = new FrameRateMonitor();
        monitor.SetThresholds(40, 25);
        monitor.Tick(60, isSlowOnPurpose: false);
        for (var frame = 1; frame <= 60 * 30; frame++)
        {
            monitor.Tick(60 + frame / 60f, isSlowOnPurpose: false);
            Assert.Equal(0, monitor.GetBand());
        }
    }

    [Fact]
    public void Frames_say_nothing_of_the_machine_while_programs_are_compiled_or_others_cover_the_window()
    {
        var sight = Runtime.Current.Rendering.FirstSight;
        sight.Milliseconds = 0;
        sight.Add(0);
        Assert.False(sight.Allows());
        sight.EndFrame();
        Assert.True(FrameRateMonitor.IsSlowOnPurpose);
        sight.EndFrame();
        Assert.False(FrameRateMonitor.IsSlowOnPurpose);

        Runtime.Current.Program.SetFocus(false);
        Runtime.Current.Step();
        Assert.True(FrameRateMonitor.IsSlowOnPurpose);
        Runtime.Current.Program.SetFocus(true);
        Runtime.Current.Step();
        Assert.False(FrameRateMonitor.IsSlowOnPurpose);
    }

    [Fact]
    public void A_layout_shows_what_fits_the_screen()
    {
        var rect = (UiRect)new SceneObject("rect", typeof(UiRect)).Transform;
        var adapter = new OrientationRectTransformAdapter { target = rect };
        adapter.Capture(rect, isPortrait: false);
        adapter.CopyLandscapeToPortrait();
        Assert.True(adapter.IsSame());
        (rect.SizeDelta, rect.AnchorMin, rect.LocalScale) = (new Vector2(10, 20), new Vector2(0.1f, 0.2f), new Vector3(2));
        (rect.AnchoredPosition, rect.LocalRotation) = (new Vector2(3, 4), Quaternion.CreateFromAxisAngle(Vector3.UnitZ, 1));
        adapter.Capture(rect, isPortrait: true);
        Assert.False(adapter.IsSame());

        var behaviour = new SceneObject("panel").AddComponent<OrientationAdaptBehaviour>();
        behaviour.rectTransformAdapters.Add(adapter);
        ScreenOrientationManager.Current.RemoveAdapter(behaviour);
        ScreenOrientationManager.Current.AddAdapter(behaviour);
        Assert.Equal((Vector3.One, Quaternion.Identity), (rect.LocalScale, rect.LocalRotation));
        behaviour.OnOrientationChanged(isPortrait: true);
        Assert.Equal(new Vector2(10, 20), rect.SizeDelta);
        Assert.Equal(new Vector2(3, 4), rect.AnchoredPosition);
        EngineObject.DestroyNow(behaviour.SceneObject);
        EngineObject.DestroyNow(rect.SceneObject);
    }
}
