namespace Kelmo.Tests;

static class HeldAnswers
{
    /// <summary>The server answers when this is set. Those whose path does not end like that are answered at once.</summary>
    public static ManualResetEventSlim Hold(this Kelmo.Server.WebServer server, string path = "")
    {
        var answer = new ManualResetEventSlim();
        server.Fault = request =>
        {
            if (request.Path.EndsWith(path, StringComparison.Ordinal))
                answer.Wait();
            return null;
        };
        return answer;
    }
}
