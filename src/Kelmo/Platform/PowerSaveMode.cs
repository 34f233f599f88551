using System.Globalization;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Lowers the frame rate when nobody has touched the screen or a key for long, until somebody does, and tells the host
/// activity. The scripts set it up.
/// </summary>
public class PowerSaveMode
{
    const float CheckInterval = 0.05f;

    int idleChecks;
    int idleLimit = 6000;
    int activityValue;
    int normalRate;
    int savingRate;
    float sinceCheck;

    public bool Enabled { get; set; }

    /// <summary>False while power is saved.</summary>
    public bool NormalMode { get; set; } = true;

    public static PowerSaveMode Current => ClientParts.Of<PowerSaveMode>();

    /// <summary>Frames a second with and without somebody there, and how many checks, 20 a second, nobody must touch.</summary>
    public void Configure(int activityValue, int normalRate, int savingRate, int idleLimit)
    {
        ClientLog.Info("Power is saved from now on when nobody plays");
        (this.activityValue, this.idleLimit) = (activityValue, idleLimit);
        (this.normalRate, this.savingRate) = (normalRate, savingRate);
        Enabled = true;
    }

    /// <summary>Leaves the frame rate as it is.</summary>
    public void Disable() => (Enabled, NormalMode, idleChecks) = (false, true, 0);

    public void ResetIdleCount() => idleChecks = 0;

    /// <summary>Leaves the frame rate as it is until the next touch, which sets the normal one.</summary>
    public void SetSavingState() => (NormalMode, idleChecks) = (false, 0);

    /// <summary>Once a frame.</summary>
    public void Tick()
    {
        if (!Enabled || (sinceCheck += GameClock.FrameTime) < CheckInterval)
            return;
        sinceCheck = 0;
        if (Input.TouchCount > 0 || Input.AnyHeld)
        {
            idleChecks = 0;
            var wasSaving = !NormalMode;
            NormalMode = true;
            if (wasSaving)
                ExitPowerSave();
        }
        else if (!NormalMode)
        {
            idleChecks = 0;
        }
        else if (++idleChecks > idleLimit)
        {
            EnterPowerSave(activityValue);
        }
    }

    /// <summary>The value does not count: the activity gets the one that was configured.</summary>
    public void EnterPowerSave(int value)
    {
        ClientLog.Info("Power is saved");
        Application.TargetFrameRate = savingRate;
        SetSavingState();
        TellActivity(nameof(EnterPowerSave), activityValue.ToString(CultureInfo.InvariantCulture));
    }

    public void ExitPowerSave()
    {
        ClientLog.Info("Power is no longer saved");
        Application.TargetFrameRate = normalRate;
        idleChecks = 0;
        TellActivity(nameof(ExitPowerSave), "");
    }

    static void TellActivity(string happened, string value) => PlatformSdkBridge.Current.CallJava(happened, value, "");
}
