namespace Kelmo;

/// <summary>
/// Brings the installed resources up to the version that the server announces, behind the loading screen, and then
/// starts the game. One state at a time; all of them live as long as the client. Main thread.
/// </summary>
public sealed class UpdateFlow : Singleton<UpdateFlow>
{
    const string Layer = "update";
    const int MostChanges = 3;

    readonly UpdateErrorState error;
    readonly DownloadState download;
    readonly UnzipState unzip;
    readonly ComparisonState comparison;
    StateMachine? machine;
    bool isRepaired;
    int changes;

    public UpdateFlow() =>
        (error, download, unzip, comparison) = (new(), new(this), new(this), new(this));

    /// <summary>Files were updated, and the game has not come up with them yet.</summary>
    internal bool mFilesUpdated { get; set; }

    /// <summary>The game has taken over.</summary>
    internal bool mHalted { get; set; }

    /// <summary>Enters no state yet.</summary>
    public void Start()
    {
        ClientLog.Info("The update gets ready");
        machine = new StateMachine();
        machine.AddLayer(Layer);
        Add(new UpdateStartState(this));
        Add(new LocalVersionState(this));
        Add(new FileReleaseState(this));
        Add(new VersionCheckState(this));
        Add(comparison);
        Add(download);
        Add(unzip);
        Add(new UpdateFinishState(this));
        Add(error).SetReenterable(true);
    }

    /// <summary>Begins from the top, whatever the state.</summary>
    public void Restart()
    {
        (mHalted, changes) = (false, 0);
        Client.Current.AbandonGameStart();
        Go<UpdateStartState>();
    }

    /// <summary>Once a frame.</summary>
    public void Update(float time)
    {
        if (!mHalted)
            machine?.Update(time);
    }

    /// <summary>
    /// The installed files do not make a game: they are compared with the server's, once a run, and what differs is fetched.
    /// </summary>
    public void Repair()
    {
        if (isRepaired || StorageCheck.FindTrouble() != null)
        {
            Fail(UpdateErrorCode.LS_FILE_RELEASE_FAILED);
            return;
        }

        ClientLog.Warning("The installed files are compared with the server's.");
        isRepaired = true;
        StoredVersions.Current.DistrustStorage();
        Restart();
    }

    /// <summary>
    /// Whoever fails returns at once: the error state has been entered already. Files that cannot be written are the cause of
    /// whatever follows from it.
    /// </summary>
    public void Fail(UpdateErrorCode code)
    {
        if (code is UpdateErrorCode.LS_FILE_DOWNLOAD_ERROR or UpdateErrorCode.LS_FILE_RELEASE_FAILED
            or UpdateErrorCode.LS_EXTRACT_ERROR or UpdateErrorCode.LS_SPACE_NOT_ENOUGH)
            code = StorageCheck.FindTrouble() ?? code;
        if (code is UpdateErrorCode.LS_CONFIG_DIFF_FILE_ERROR or UpdateErrorCode.LS_CONFIG_FILE_ERROR)
            UpdateEvents.Tell(UpdateEvents.Step, "configuration_failed");
        error.SetCode(code);
        Go<UpdateErrorState>();
    }

    /// <summary>
    /// The server's files are others than it has named. A new release may have come meanwhile, but not again and again: false
    /// when a file must be damaged.
    /// </summary>
    public bool TakesForChange() => ++changes <= MostChanges;

    public void GotoLocalVersion() => Go<LocalVersionState>();

    public void GotoFileRelease() => Go<FileReleaseState>();

    public void GotoVersionCheck() => Go<VersionCheckState>();

    /// <summary>Compares what the server's answer names.</summary>
    public void GotoComparison(ServerVersionInfo answer)
    {
        comparison.SetAnswer(answer);
        Go<ComparisonState>();
    }

    /// <summary>Compares everything.</summary>
    public void GotoComparison()
    {
        comparison.SetAnswer(null);
        Go<ComparisonState>();
    }

    /// <param name="next">Goes on when all files are there and the server's list is in force.</param>
    public void GotoDownload(FileList files, Action next)
    {
        download.SetFiles(files, next);
        Go<DownloadState>();
    }

    public void GotoUnzip() => Go<UnzipState>();

    public void GotoFinish() => Go<UpdateFinishState>();

    public void SetArchives(string[] paths) => unzip.Archives = paths;

    public bool HasArchives() => unzip.Archives.Length > 0;

    public bool IsInErrorState() => IsIn(error);

    /// <summary>It downloads, unpacks or says what went wrong.</summary>
    internal bool IsLong => IsIn(download) || IsIn(unzip) || IsInErrorState();

    internal bool WaitsForPlayer => IsInErrorState() && error.MayTryAgain;

    internal bool IsIn(UpdateState state) => CurrentState == state.GetType().Name;

    internal string? CurrentState => machine?.CurrentStateName(Layer);

    MachineState Add(StateListener listener)
    {
        var state = machine!.AddState(listener.GetType().Name, Layer)!;
        state.SetListener(listener);
        return state;
    }

    void Go<T>() where T : UpdateState => machine?.GotoState(typeof(T).Name);
}
