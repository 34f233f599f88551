using System.Text.Json.Nodes;

namespace Kelmo.Desktop;

/// <summary>
/// Makes the host visible from outside: calls.log lists all calls, answers.json has answers that go before the host's
/// own, and each line sent to the socket "control" is a message to the client: a method, a blank, its text.
/// </summary>
internal sealed class HostFolder : IDisposable
{
    readonly Dictionary<string, string?> answers = [];
    readonly CallLog log;
    readonly ControlSocket control;

    public HostFolder(string path)
    {
        Directory.CreateDirectory(path);
        var file = Path.Combine(path, "answers.json");
        if (File.Exists(file))
            answers = JsonNode.Parse(File.ReadAllText(file))!.AsObject()
                .ToDictionary(static answer => answer.Key, static answer => answer.Value?.ToString());
        log = new CallLog(Path.Combine(path, "calls.log"));
        control = new ControlSocket(Path.Combine(path, "control"), PlatformMsgHandler.Send);
    }

    public IHost Watch(IHost host) => WatchedHost.Of(host, Answer);

    public void Dispose()
    {
        control.Dispose();
        log.Dispose();
    }

    string? Answer(string method, object?[] values)
    {
        log.Write(method, values);
        var answer = answers.GetValueOrDefault(method);

        // For runs without a display: the file that the player would pick.
        if (answer != null && method is nameof(IHost.PickImage1) or nameof(IHost.PickImage2))
            DesktopActivity.SendPicture(answer);
        return answer;
    }
}
