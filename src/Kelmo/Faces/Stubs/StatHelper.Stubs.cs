/*
 * Holds five flags for each instance, false until set; setters store them and getters read them
 * back. Setting switch B or C is also logged, while the script flags change silently. The spare
 * switch, the sample marks and the empty report accept calls and keep nothing.
 */
namespace Kelmo;

public partial class StatHelper
{
    bool switchB, switchC, scriptFlagA, scriptFlagB, scriptFlagC;

    public void SetSwitchB(bool value)
    {
        // Logs each call, also one that sets the value already held.
        ClientLog.Info("Switch B: {0}", value);
        switchB = value;
    }

    public bool GetSwitchB() => switchB;

    public void SetSwitchC(bool value)
    {
        ClientLog.Info("Switch C: {0}", value);
        switchC = value;
    }

    public bool GetSwitchC() => switchC;

    public void SetScriptFlagA(bool value) => scriptFlagA = value;

    public bool GetScriptFlagA() => scriptFlagA;

    public void SetScriptFlagB(bool value) => scriptFlagB = value;

    public bool GetScriptFlagB() => scriptFlagB;

    public void SetScriptFlagC(bool value) => scriptFlagC = value;

    public bool GetScriptFlagC() => scriptFlagC;

    public void SetSpareSwitch(bool value)
    {
    }

    /// <summary>Marks the begin of work for profilers; none listens here.</summary>
    public void BeginSample(string? name)
    {
    }

    /// <summary>
    /// Does nothing, so a call without a matching BeginSample has no effect either.
    /// </summary>
    public void EndSample()
    {
    }

    public void EmptyReport()
    {
    }
}
