using System.Diagnostics;
using Kelmo.Engine;

namespace Kelmo.Tests;

/// <summary>The update flow behind a real loading screen, in the test's process.</summary>
sealed class UpdateWorld : IDisposable
{
    readonly ScriptHost scripts = new();

    public UpdateWorld(string mainScript = "")
    {
        Game = new GameWorld(mainScript);
        Host.Begin();
        (ClientPaths.PersistentRoot, ClientPaths.StreamingAssetsRoot) = (Game.Storage, Game.Package);
        IsHurried = false;
        UIRoot.Current.Init();
        HttpWorkerPool.ReleaseInstance();
        HttpWorkerPool.Current.StartWorkers();
        Begin();
    }

    public GameWorld Game { get; }

    /// <summary>
    /// Every frame then counts as a second, so that long waits pass quickly; servers stay as slow as they are.
    /// </summary>
    public bool IsHurried
    {
        set => Runtime.Current.Clock.CaptureFrameRate = value ? 1 : 250;
    }

    public RecordingHost Host { get; } = new();

    public UILoadPanel Panel => UILoadPanel.Current;

    public UpdateFlow Flow => UpdateFlow.Current;

    public ResourceIndexManager Index => ResourceIndexManager.Current;

    public string Status => TextOf("statusTxt");

    /// <summary>The next run of the client.</summary>
    public void Begin()
    {
        ClientParts.Find<ResourceIndexManager>()?.Shutdown();
        ResourceIndexManager.ReleaseInstance();
        DownloadManager.ReleaseInstance();
        ServerFileList.ReleaseInstance();
        UpdateDownloadManager.ReleaseInstance();
        UnzipWorker.ReleaseInstance();
        UpdateFlow.ReleaseInstance();
        PlatformMsgHandler.privacyConfirm = false;
        SettingsScripts.Load();
        Index.Init();
        SettingsScripts.StopDownloadsOfFullClient();
        Panel.Build();
        Flow.Start();
        Flow.Restart();
    }

    public void Step()
    {
        Runtime.Current.Step();
        Client.UpdateManagers();
        Thread.Sleep(1);
    }

    /// <summary>So many frames and no more: what is asked in them is answered at leisure.</summary>
    public void Pass(int seconds)
    {
        IsHurried = true;
        for (var i = 0; i < seconds; i++)
            Step();
        IsHurried = false;
    }

    public void RunUntil(Func<bool> isSo)
    {
        var patience = new Patience();
        while (!isSo())
        {
            if (patience.IsOver)
                Assert.Fail($"It never came; state {Flow.CurrentState}, status \"{Status}\"");
            Step();
        }
    }

    /// <summary>Until the game takes over, or an error stays; gives what the screen says then.</summary>
    /// <param name="again">In the next run of the client.</param>
    public string RunToEnd(bool again = false)
    {
        if (again)
            Begin();
        RunUntil(() => Flow.mHalted || Flow.IsInErrorState());
        return Status;
    }

    public string TextOf(string widget) =>
        Panel.SceneObject.ComponentsBelow<UILib.Text>(true).First(text => text.Name == widget).Text;

    public void Dispose()
    {
        HttpWorkerPool.Current.StopWorkers();
        HttpWorkerPool.ReleaseInstance();
        UpdateFlow.ReleaseInstance();
        Panel.Close();
        Index.Shutdown();
        ResourceIndexManager.ReleaseInstance();
        DownloadManager.ReleaseInstance();
        ServerFileList.ReleaseInstance();
        IHost.Current = new IHost.Tool();
        Runtime.Current.Clock.CaptureFrameRate = 0;
        GameClock.FixedStep = 0.02f;
        Game.Dispose();
        scripts.State.Dispose();
    }
}
