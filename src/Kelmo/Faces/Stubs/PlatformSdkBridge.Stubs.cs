/*
 * Turns each report into one Tell on the current host: the method's own name first, then its
 * arguments in declared order. The names are part of what the host receives, so renaming a method
 * changes the message. Nothing is stored, and callers learn nothing of the outcome.
 */
namespace Kelmo;

// Reports of a game to a host that understands them.
public partial class PlatformSdkBridge
{
    public static void EmptyStatic()
    {
    }

    /// <summary>
    /// A constant true, not a tag; the host is not asked.
    /// </summary>
    public bool GetPlatformTag() => true;

    public void CallSdkAction() => IHost.Current.Tell(nameof(CallSdkAction));

    public void SendSdkText(string? text) => IHost.Current.Tell(nameof(SendSdkText), text);

    public void SendSdkIntText(int number, string? text) => IHost.Current.Tell(nameof(SendSdkIntText), number, text);

    /// <summary>
    /// The values travel by position without their parameter names: value comes eleventh, between
    /// text5 and text6, so moving one shifts what the host reads.
    /// </summary>
    public void SendSdkRecordA(
        string? text1, int number1, int number2, int number3, int number4, int number5, string? text2, string? text3,
        string? text4, string? text5, float value, string? text6, string? text7, string? text8, string? text9,
        string? text10) =>
        IHost.Current.Tell(
            nameof(SendSdkRecordA), text1, number1, number2, number3, number4, number5, text2, text3, text4, text5,
            value, text6, text7, text8, text9, text10);

    public void SendSdkRecordB(
        int number1, int number2, int number3, string? text1, string? text2, string? text3, string? text4, int number4,
        string? text5) =>
        IHost.Current.Tell(
            nameof(SendSdkRecordB), number1, number2, number3, text1, text2, text3, text4, number4, text5);
}
