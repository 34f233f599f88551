using System.Net;
using System.Runtime.InteropServices;

namespace Kelmo.Server;

/// <summary>
/// The server that ./run starts beside a game: one for all who play it on this machine, gone with the last of them.
/// </summary>
internal static class LocalServer
{
    const int Attempts = 10;

    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(500);

    /// <summary>Says one line when the game can start, and goes on as long as it is needed.</summary>
    public static int RunFor(int process, string folder)
    {
        var address = AddressOf(folder);
        if (address is not { IsLoopback: true })
        {
            Console.WriteLine($"The game has its own server, {address?.Host}");
            return 0;
        }

        string? trouble = null;
        for (var i = 0; i < Attempts; i++)
        {
            if (SampleServer.TryOpen(folder, address.Port, out trouble) is { } server)
                return Serve(server, process);
            if (Join(address, folder, process) == folder)
            {
                Console.WriteLine("The server runs already");
                return 0;
            }

            // That of another game ends soon after its last player; one that begins at the same moment answers soon.
            Thread.Sleep(Pause);
        }

        Console.Error.WriteLine(
            $"{trouble} End what uses it, or name another port in the file settings.lua in the game's folder; the game's is the next one.");
        return 1;
    }

    static int Serve(SampleServer server, int process)
    {
        using var open = server;
        server.Guests.Add(process);
        Console.WriteLine($"The server is at {server.Web.Url}");
        while (!GuestList.HasEnded(process))
            Thread.Sleep(Pause);
        LeaveTerminal();
        while (!server.Guests.IsEmpty)
            Thread.Sleep(Pause);
        return 0;
    }

    /// <summary>Whoever reads to its end what the first player's terminal shows would wait for all others.</summary>
    static void LeaveTerminal()
    {
        using var nowhere = File.OpenHandle("/dev/null", FileMode.Open, FileAccess.ReadWrite);
        var open = new DirectoryInfo("/proc/self/fd").GetFiles();
        var terminal = Array.Find(open, static file => file.Name == "2")?.LinkTarget;

        // .NET has copies of it.
        foreach (var file in open)
            if (file.LinkTarget == terminal)
                _ = CopyHandle(nowhere, int.Parse(file.Name));
    }

    [DllImport("libc", EntryPoint = "dup2")]
    static extern int CopyHandle(SafeHandle file, int number);

    /// <summary>The folder that is served there; null when something else answers, or nobody.</summary>
    static string? Join(Uri address, string folder, int process)
    {
        using var client = new HttpClient(new SocketsHttpHandler { UseProxy = false }) { Timeout = TimeSpan.FromSeconds(5) };
        var question = $"http://{address.Authority}/guest?process={process}&folder={Uri.EscapeDataString(folder)}";
        try
        {
            using var answer = client.Send(new HttpRequestMessage(HttpMethod.Get, question));
            return answer.StatusCode == HttpStatusCode.OK
                ? new StreamReader(answer.Content.ReadAsStream()).ReadToEnd()
                : null;
        }
        catch (Exception exception) when (exception is HttpRequestException or TaskCanceledException)
        {
            return null;
        }
    }

    /// <summary>Of the version server, as the package names it to the client.</summary>
    static Uri? AddressOf(string folder)
    {
        ClientPaths.StreamingAssetsRoot = Path.Combine(folder, "package");
        ResourceCipherConfig.Current.Load();
        using var scripts = new ScriptHost().State;
        SettingsScripts.LoadSettings();
        return Uri.TryCreate(ClientConfig.VersionServerUrl.Value, UriKind.Absolute, out var address) ? address : null;
    }
}
