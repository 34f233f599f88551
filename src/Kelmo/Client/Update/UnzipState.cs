namespace Kelmo;

/// <summary>Unpacks the archives that the server has listed.</summary>
internal sealed class UnzipState(UpdateFlow flow) : UpdateState
{
    bool isStarted;
    float textTimer;

    public string[] Archives { get; set; } = [];

    public override void OnUpdate(MachineState state, float time)
    {
        if (!isStarted)
            UnzipWorker.CurrentInstance.Enqueue(Archives, OnUnzipDone);
        isStarted = true;
        textTimer += time;
        if (textTimer <= 1)
            return;
        UILoadPanel.Instance.SetStatusText($"{LoadingText.Unpacking} {UnzipWorker.CurrentInstance.ProgressText}");
        textTimer = 0;
    }

    protected override void Enter()
    {
        UILoadPanel.Instance.SetStatusText(LoadingText.Unpacking);
        isStarted = false;
    }

    void OnUnzipDone(UnzipResult result)
    {
        // The update may have begun again meanwhile.
        if (!flow.IsIn(this))
            return;
        if (result != UnzipResult.Success)
        {
            flow.Fail(UpdateErrorCode.LS_EXTRACT_ERROR);
            return;
        }

        ClientLog.Info("The archives of the update are unpacked.");
        UILoadPanel.Instance.SetProgressTarget(1);
        flow.GotoFinish();
    }
}
