namespace Kelmo;

/// <summary>Calls of the host activity whose meaning only host and scripts know.</summary>
public class ActivityCallBridge
{
    public void CallActivity1() => IHost.Current.Tell(nameof(CallActivity1));

    public void CallActivity2(int number1, int number2, string? text1, string? text2, int number3 = 0) =>
        IHost.Current.Tell(nameof(CallActivity2), number1, number2, text1, text2, number3);

    public void CallActivity3(int number) => IHost.Current.Tell(nameof(CallActivity3), number);

    public void CallActivity4() => IHost.Current.Tell(nameof(CallActivity4));
}
