/*
 * Lets scripts call a voice chat that refuses to work: IsEnabled answers false, and the methods
 * with a status result return the same negative code. Initialize stores two script callbacks and
 * Release clears them; the remaining setters and actions drop what they are given.
 */
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Scripts ask here whether players can talk live. They cannot.</summary>
public class VoiceChatService : Singleton<VoiceChatService>
{
    /// <summary>
    /// Differs from NotSupported, the code that the methods here return.
    /// </summary>
    public const int ResultCode1 = -9001;
    public const int ResultCode2 = -9002;
    const int NotSupported = -9003;

    /// <summary>
    /// Held statically, so the callbacks can be read and set without going through the singleton's
    /// instance.
    /// </summary>
    static readonly ClientValue<LuaFunctionRef?> callback1 = new(default(LuaFunctionRef?));
    static readonly ClientValue<LuaFunctionRef?> callback2 = new(default(LuaFunctionRef?));

    /// <summary>Both are kept for the scripts and never called.</summary>
    public static LuaFunctionRef? Callback1
    {
        get => callback1.Value;
        set => callback1.Value = value;
    }

    public static LuaFunctionRef? Callback2
    {
        get => callback2.Value;
        set => callback2.Value = value;
    }

    public bool IsEnabled() => false;

    /// <summary>
    /// Stores both functions although it reports failure, so they stay held until Release or
    /// another assignment. A second call replaces the pair, and a null clears its slot. The texts
    /// are not read.
    /// </summary>
    public int Initialize(string? text1, string? text2, LuaFunctionRef? function1, LuaFunctionRef? function2)
    {
        ClientLog.Info("Live voices are not supported.");
        (Callback1, Callback2) = (function1, function2);
        return NotSupported;
    }

    /// <summary>
    /// Works without an earlier Initialize too, since it merely sets both slots to null.
    /// </summary>
    public void Release() => (Callback1, Callback2) = (null, null);

    public int StubText1(string? text) => NotSupported;

    public int StubText2(string? text) => NotSupported;

    public int StubText3(string? text) => NotSupported;

    public int StubTextPair1(string? text1, string? text2) => NotSupported;

    public int StubTextPair2(string? text1, string? text2) => NotSupported;

    public int StubStatus() => NotSupported;

    public void StubAction()
    {
    }

    public void StubSetInt1(int number)
    {
    }

    public void StubSetInt2(int number)
    {
    }

    public void StubSetFlag1(bool isOn)
    {
    }

    public void StubSetFlag2(bool isOn)
    {
    }
}
