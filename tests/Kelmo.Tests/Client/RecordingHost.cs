using Kelmo.Desktop;

namespace Kelmo.Tests;

/// <summary>Notes what the client asks its host, and answers as the test wants.</summary>
sealed class RecordingHost
{
    public List<string> Calls { get; } = [];

    public Dictionary<string, string> Answers { get; } = new() { ["GetClientUid"] = "player 1", ["DeleteDirectory"] = "0" };

    /// <summary>From now on the client asks here.</summary>
    public void Begin() => IHost.Current = WatchedHost.Of(new IHost.Tool(), Answer);

    string? Answer(string method, object?[] values)
    {
        if (method == nameof(IHost.ReadPackageFile))
            return null;
        Calls.Add(string.Join(' ', [method, .. values]));
        return Answers.GetValueOrDefault(method);
    }
}
