namespace Kelmo;

/// <summary>Unpacks the archives that the server has listed.</summary>
internal sealed class UnzipState(UpdateFlow flow) : UpdateState
{
    bool isStarted;
    bool isOver;
    float textTimer;

    public string[] Archives { get; set; } = [];

    public override void OnUpdate(MachineState state, float time)
    {
        if (!isStarted)
            Start();
        textTimer += time;
        if (textTimer <= 1)
            return;
        UILoadPanel.Current.SetStatusText($"{LoadingText.Unpacking} {UnzipWorker.Current.ProgressText}");
        textTimer = 0;
    }

    protected override void Enter()
    {
        UILoadPanel.Current.SetStatusText(LoadingText.Unpacking);
        (isStarted, isOver) = (false, false);
    }

    /// <summary>An update that begins again wants the archives for itself: else they would be gone when it comes here.</summary>
    protected override void Exit()
    {
        if (isStarted && !isOver)
            UnzipWorker.Current.SetCancel(true);
    }

    void Start()
    {
        isStarted = true;
        var archives = Archives;
        UnzipWorker.Current.Enqueue(archives, result =>
        {
            // The update may have begun again meanwhile, and may even be here again with other archives.
            if (flow.IsIn(this) && archives == Archives)
                OnUnzipDone(result);
        });
    }

    void OnUnzipDone(UnzipResult result)
    {
        isOver = true;

        // Files that are wrong in an archive differ from the server's list, and are fetched one by one.
        if (result is not (UnzipResult.Success or UnzipResult.ResMd5Error))
        {
            flow.Fail(UpdateErrorCode.LS_EXTRACT_ERROR);
            return;
        }

        ClientLog.Info("The archives of the update are unpacked.");
        flow.GotoComparison();
    }
}
