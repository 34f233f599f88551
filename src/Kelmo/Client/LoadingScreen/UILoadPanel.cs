using System.Collections;
using Kelmo.Engine;
using UILib;

namespace Kelmo;

/// <summary>
/// The loading screen, from the start to the first panel of the game. Its bar moves towards a target in small steps,
/// never back; its dialogs answer once. What is set before the screen is built is lost.
/// </summary>
public sealed partial class UILoadPanel : ScriptComponent
{
    internal const string ShownText = "loading";

    const string ObjectName = "LoadingPanel";
    const string Music = "loading";
    const float StepSeconds = 0.05f;
    const float LargeStep = 0.05f;
    const float SmallStep = 0.01f;

    float progressTarget;
    float stepTimer;
    bool showsPercent = true;

    /// <summary>
    /// The update that it shows still runs, or has failed: it is not for scripts to close. Those of the release before may
    /// still be about to.
    /// </summary>
    bool belongsToUpdate;

    public Text? confirmBtnTxt;
    public Text? cancelBtnTxt;

    /// <summary>A click on it offers to fetch everything anew.</summary>
    public Text? clearCacheTxt;

    /// <summary>A new one after the last was closed.</summary>
    public static UILoadPanel Current
    {
        get
        {
            if (ClientParts.Find<UILoadPanel>() == null)
                ClientParts.Set(new SceneObject(ObjectName).AddComponent<UILoadPanel>());
            return ClientParts.Find<UILoadPanel>()!;
        }
    }

    /// <summary>There is one, and nobody has closed it.</summary>
    internal static bool IsOpen => ClientParts.Find<UILoadPanel>() != null;

    /// <summary>The bar has reached its end; it stands still until this is false again.</summary>
    public bool IsProgressComplete { get; set; }

    public bool IsBuilt { get; set; }

    /// <summary>Deletes everything that was downloaded and starts the client again.</summary>
    public static void ClearCacheAndRestart()
    {
        ResourceIndexManager.Current.DeleteDownloads();
        AndroidBridge.RestartApplication();
    }

    public void Init()
    {
        panelRoot!.SetActive(true);
        SceneObject.FindComponent<CanvasRaycaster>()!.Enabled = true;
        if (!ReviewModeSettings.IsInReview && !ClientConfig.IsMarkedServerUrl())
            PlayMusic();
        SetLoadingShown(true);
        SetStatusText(LoadingText.Start);
        SetHintText(LoadingText.Hint);
    }

    /// <summary>Tells the host, which may show a screen of its own meanwhile.</summary>
    public void SetLoadingShown(bool isShown)
    {
        if (isShown)
            AndroidBridge.NotifyLoadingShown(ShownText);
        else
            AndroidBridge.NotifyLoadingHidden();
    }

    /// <summary>For scripts, once the game can be seen.</summary>
    public void Release()
    {
        if (belongsToUpdate)
            ClientLog.Info("A script would close the loading screen of a running update.");
        else
            Close();
    }

    internal void Close()
    {
        DestroyNow(SceneObject);
        ReleaseAssets();
    }

    internal void LeaveToUpdate()
    {
        belongsToUpdate = true;
        StandInPlace();
    }

    /// <summary>They begin now, and close the screen when the game can be seen.</summary>
    internal static void LeaveToScripts()
    {
        if (ClientParts.Find<UILoadPanel>().OrNull() is not { } panel)
            return;
        panel.belongsToUpdate = false;
        ClientRoutines.Start(panel.StepBack());
    }

    public void SetStatusText(string? text)
    {
        if (statusTxt != null)
            statusTxt.Text = text ?? "";
    }

    /// <summary>Takes the place of the percentage from now on.</summary>
    public void SetDetailText(string? text)
    {
        if (progressTxt == null)
            return;
        showsPercent = false;
        progressTxt.Text = text ?? "";
    }

    public void ResetProgress()
    {
        if (progressSlider != null)
        {
            progressSlider.Value = SmallStep;
            progressTarget = 0;
            IsProgressComplete = false;
            ClientLog.Info("The loading bar starts again.");
        }

        SetHintText(LoadingText.Hint);
    }

    /// <summary>0 to 1, at once.</summary>
    public void SetProgress(float value)
    {
        if (progressSlider == null)
            return;
        progressSlider.Value = value;
        ShowPercent();
    }

    /// <summary>0 to 1. Anything above never moves the bar.</summary>
    public void SetProgressTarget(float value)
    {
        if (progressSlider != null)
            progressTarget = value;
    }

    /// <summary>A text of the package's table; one that is missing there stays as it is.</summary>
    public void GetText(string key, ref string? text) => FindText(key, ref text);

    public void SetInfoText(string? text)
    {
        if (tipTxt != null)
            tipTxt.Text = text ?? "";
    }

    public void HideTip()
    {
        if (tipNode != null)
            tipNode.SetActive(false);
    }

    /// <summary>The game has failed behind the screen and may never close it.</summary>
    internal static void ShowScriptError()
    {
        if (ClientParts.Find<UILoadPanel>().OrNull() is not { } panel)
            return;
        panel.SetStatusText(LoadingText.OfError(UpdateErrorCode.LS_SCRIPT_ERROR));
        panel.SetHintText(LoadingText.AdviceFor(UpdateErrorCode.LS_SCRIPT_ERROR));
    }

    internal void SetHintText(string text)
    {
        if (hintTxt != null)
            hintTxt.Text = text;
    }

    internal static void FindText(string key, ref string? text)
    {
        using var texts = ScriptHost.Current?.State.GetTable(LoadingText.Table);
        if (texts?[key]?.ToString() is { } found)
            text = found;
        else
            ClientLog.Info("The loading screen's {0} has its default text.", key);
    }

    internal void ShowProgressWidgets() => SetProgressWidgets(true);

    internal void HideProgressWidgets(bool hides)
    {
        if (hides)
            SetProgressWidgets(false);
    }

    internal void SetProgressBarVisible(bool isVisible) => SetVisible(progressSlider, isVisible);

    internal void SetProgressTextVisible(bool isVisible) => SetVisible(progressTxt, isVisible);

    internal void SetHintTextVisible(bool isVisible) => SetVisible(hintTxt, isVisible);

    internal void SetStatusTextVisible(bool isVisible) => SetVisible(statusTxt, isVisible);

    internal void SetClearCacheVisible(bool isVisible) => SetVisible(clearCacheTxt, isVisible);

    /// <summary>A game without such music starts in silence.</summary>
    internal void PlayMusic()
    {
        var path = PackageLayout.Bundle($"sound/{Music}");
        if (ResourceIndexManager.Current.GetLocation(path) != ResourceLocationKind.RESOURCE_NOT_FOUND)
            SoundManager.Current.PlayMusic(Music, true);
    }

    protected override void OnFrame()
    {
        if (progressSlider == null || IsProgressComplete)
            return;
        stepTimer += GameClock.FrameTime;
        var value = progressSlider.Value;
        if (value < progressTarget && progressTarget <= 1 && stepTimer > StepSeconds)
        {
            progressSlider.Value = NextValue(value);
            stepTimer = 0;
            if (showsPercent)
                ShowPercent();
        }

        CycleBackground();
        if (progressSlider.Value < 1)
            return;
        ClientLog.Info("The loading bar is full.");
        IsProgressComplete = true;
    }

    /// <summary>An error goes away when the player comes back to the window: then the update begins again.</summary>
    protected override void OnFocus(bool hasFocus)
    {
        if (!hasFocus || !UpdateFlow.Current.WaitsForPlayer)
            return;
        ClientLog.Info("The player is back: the update begins again.");
        ResetProgress();

        // One that is closed is opened at the beginning of the update.
        if (ResourceIndexManager.Current.IsOpen)
            ResourceIndexManager.Current.Init();
        UpdateFlow.Current.Restart();
    }

    /// <summary>A frame later: by then the panels of the game before are gone.</summary>
    IEnumerator StepBack()
    {
        yield return null;
        if (this != null)
            StandInPlace();
    }

    static void SetVisible(Component? widget, bool isVisible)
    {
        if (widget != null)
            widget.SceneObject.SetActive(isVisible);
    }

    float NextValue(float value) => progressTarget > value + LargeStep ? value + LargeStep
        : progressTarget > value + SmallStep ? value + SmallStep
        : progressTarget;

    void SetProgressWidgets(bool isVisible)
    {
        SetProgressTextVisible(isVisible);
        SetStatusTextVisible(isVisible);
        SetHintTextVisible(isVisible);
        SetProgressBarVisible(isVisible);
    }

    void ShowPercent()
    {
        if (progressTxt != null)
            progressTxt.Text = $"{progressSlider!.Value * 100:F0} %";
    }
}
