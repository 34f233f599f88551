/*
 * Keeps a text and three flags that callers set and read back, and answers most other calls with a
 * constant or an empty body. GetNativeMegabytes alone goes on to the host, through AndroidBridge.
 */
namespace Kelmo;

public partial class ClientUtil
{
    static readonly ClientValue<string> sharedText = new("");

    public static string SharedText
    {
        get => sharedText.Value;
        set => sharedText.Value = value;
    }

    static readonly ClientValue<bool> sharedFlag1 = new(false);

    public static bool SharedFlag1
    {
        get => sharedFlag1.Value;
        set => sharedFlag1.Value = value;
    }

    static readonly ClientValue<bool> sharedFlag2 = new(false);

    public static bool SharedFlag2
    {
        get => sharedFlag2.Value;
        set => sharedFlag2.Value = value;
    }

    static readonly ClientValue<bool> sharedFlag3 = new(false);

    public static bool SharedFlag3
    {
        get => sharedFlag3.Value;
        set => sharedFlag3.Value = value;
    }

    /// <summary>
    /// Nothing is kept here, so each call asks the host again.
    /// </summary>
    public static float GetNativeMegabytes() => AndroidBridge.GetNativeMegabytes4();

    /// <summary>
    /// Does not look at the translator; GetLuaObjectCount is the one that reads its count.
    /// </summary>
    public static int SnapshotLuaObjects() => 0;

    /// <summary>True for everything.</summary>
    public static bool CheckObject(object? value) => true;

    public static void CallHostHook()
    {
    }

    public static void ApplyConfigSwitch(bool value)
    {
    }

    public static void NoOp()
    {
    }

    public static void NoOp2()
    {
    }

    public static void NoOpInt2(int first, int second)
    {
    }
}
