/*
 * Passes calls on to the host under a name: the getters ask and return the answer, the senders
 * only tell. Apart from GetCachedNativeString, which keeps its text, the getters ask anew at each
 * call.
 */
using System.Numerics;

namespace Kelmo;

// What no host knows yet. A name here is a name in calls.log and answers.json.
public static partial class AndroidBridge
{
    /// <summary>
    /// Empty stands for not yet answered, so an empty answer is stored but does not end the asking.
    /// </summary>
    static readonly ClientValue<string> cachedString = new("");

    /// <summary>
    /// The name comes from nameof, so renaming the method also changes what the host is asked.
    /// </summary>
    public static int GetNativeInt1() => Host.Ask(nameof(GetNativeInt1), 0);

    public static int GetNativeInt2() => Host.Ask(nameof(GetNativeInt2), 0);

    public static float GetNativeFloat1() => Host.Ask(nameof(GetNativeFloat1), 0f);

    /// <summary>
    /// 0L makes this a question for a long; Megabytes then turns the answer into the float.
    /// </summary>
    public static float GetNativeMegabytes4() => Megabytes(Host.Ask(nameof(GetNativeMegabytes4), 0L));

    public static string GetNativeString1() => Host.Ask(nameof(GetNativeString1), "");

    public static string GetNativeString2() => Host.Ask(nameof(GetNativeString2), "");

    public static string GetNativeString3() => Host.Ask(nameof(GetNativeString3), "");

    public static string GetNativeString4() => Host.Ask(nameof(GetNativeString4), "");

    /// <summary>Asked for until it is not empty.</summary>
    public static string GetCachedNativeString() => cachedString.Value.Length > 0
        ? cachedString.Value
        : cachedString.Value = Host.Ask(nameof(GetCachedNativeString), "");

    /// <summary>
    /// Two questions, one for each coordinate. Their names are literals, which do not follow when
    /// the method is renamed.
    /// </summary>
    public static Vector2 GetNativePoint1() => new(Host.Ask("GetNativePoint1X", 0f), Host.Ask("GetNativePoint1Y", 0f));

    public static Vector2 GetNativePoint2() => new(Host.Ask("GetNativePoint2X", 0f), Host.Ask("GetNativePoint2Y", 0f));

    public static bool QueryOtherClass(string text) => Host.Ask(nameof(QueryOtherClass), false, text);

    public static void SendNativeText1(string? text) => Host.Tell(nameof(SendNativeText1), text);

    public static void SendNativeText2(string? text) => Host.Tell(nameof(SendNativeText2), text);

    public static void SendNativeText3(string? text) => Host.Tell(nameof(SendNativeText3), text);

    public static void SendNativeText4(string? text) => Host.Tell(nameof(SendNativeText4), text);
}
