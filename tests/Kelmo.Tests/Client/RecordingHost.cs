namespace Kelmo.Tests;

/// <summary>A host activity that notes what the client asks, and answers as the test wants.</summary>
sealed class RecordingHost : HostActivity
{
    public List<string> Calls { get; } = [];

    public Dictionary<string, object> Answers { get; } = new()
    {
        ["IsExternalStorageMounted"] = true,
        ["GetFreeStorageBytes"] = long.MaxValue,
        ["GetClientUid"] = "player 1",
        ["CallJava"] = "",
        ["DeleteDirectory"] = 0,
    };

    public override object? Call(string method, params ReadOnlySpan<object?> arguments)
    {
        if (method == "ReadPackageFile")
            return base.Call(method, arguments);
        Calls.Add(string.Join(' ', [method, .. arguments.ToArray()]));
        return Answers.GetValueOrDefault(method);
    }
}
