/*
 * Forwards queries and texts to the static AndroidBridge and hands its answers back unchanged; no
 * result is kept here. Two of the four text senders first log their own name. EmptyCall and
 * FixedFalse do not reach the bridge: one does nothing, the other answers a constant.
 */
using System.Numerics;

namespace Kelmo;

public partial class PlatformInfo
{
    public int GetNativeInt1() => AndroidBridge.GetNativeInt1();

    public int GetNativeInt2() => AndroidBridge.GetNativeInt2();

    public double GetNativeFloat1() => AndroidBridge.GetNativeFloat1();

    public string GetNativeString1() => AndroidBridge.GetNativeString1();

    public string GetNativeString2() => AndroidBridge.GetNativeString2();

    public string GetNativeString3() => AndroidBridge.GetNativeString3();

    public string GetNativeString4() => AndroidBridge.GetNativeString4();

    public string GetCachedNativeString() => AndroidBridge.GetCachedNativeString();

    public Vector2 GetNativePoint1() => AndroidBridge.GetNativePoint1();

    public Vector2 GetNativePoint2() => AndroidBridge.GetNativePoint2();

    public void SendNativeText1(string? text) => AndroidBridge.SendNativeText1(text);

    public void SendNativeText2(string? text)
    {
        // Logged before the bridge is called, so the entry comes ahead of whatever the bridge
        // does; the text itself is left out.
        ClientLog.Info(nameof(SendNativeText2));
        AndroidBridge.SendNativeText2(text);
    }

    public void SendNativeText3(string? text)
    {
        ClientLog.Info(nameof(SendNativeText3));
        AndroidBridge.SendNativeText3(text);
    }

    public void SendNativeText4(string? text) => AndroidBridge.SendNativeText4(text);

    public void EmptyCall()
    {
    }

    public bool FixedFalse() => false;
}
