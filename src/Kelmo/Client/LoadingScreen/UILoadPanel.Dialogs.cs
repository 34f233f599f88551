/*
 * Asks the player questions through the one dialog of the loading screen. The public and internal
 * methods choose a text and pass it to SetDialog, which fills the dialog and hands the answer to
 * the callback. It also keeps the open question in askAgain, so that the repair question can
 * interrupt another one and bring it back afterwards.
 */
using System.Numerics;
using Kelmo.Engine;
using UILib;
using Button = UILib.Button;

namespace Kelmo;

public sealed partial class UILoadPanel
{
    /// <summary>
    /// A float, so that the division in AskForDownload keeps its fraction: 13,107,200 bytes are
    /// shown as 12.5 MB.
    /// </summary>
    const float BytesPerMegabyte = 1 << 20;

    static readonly Vector3 MiddleOfDialog = new(0, -80, 0);

    SceneObject? dialogNode;
    Text? dialogTxt;
    Button? confirmBtn;
    Button? cancelBtn;
    Vector3? confirmPlace;

    /// <summary>Shows the open question again; null when there is none.</summary>
    Action? askAgain;

    /// <summary>
    /// True exactly while this panel holds the client paused for the repair question.
    /// </summary>
    bool isRepairAsked;

    internal bool IsAsking => askAgain != null;

    /// <summary>The host shows it, in a way of its own.</summary>
    public void ShowAppUpdateDialog(bool isForced)
    {
        UpdateEvents.Tell(UpdateEvents.AppUpdate);
        AndroidBridge.ShowAppUpdateDialog(
            LoadingText.AppUpdateTitle, isForced ? LoadingText.AppUpdateForced : LoadingText.AppUpdateOptional,
            LoadingText.AppUpdateConfirm, LoadingText.AppUpdateCancel, ServerAnswer.Current.AppUpdateArg);
    }

    /// <summary>Size in bytes.</summary>
    public void ShowDownloadConfirm(bool isShown, int size, Action<bool>? callback) =>
        AskForDownload(isShown, size, callback);

    public void ShowNotice(bool isShown, Action<bool>? callback) =>
        SetDialog(isShown, LoadingText.RestartNotice, callback, hasChoice: false);

    public void ShowClearCacheConfirm(bool isShown, Action<bool>? callback) =>
        SetDialog(isShown, LoadingText.ClearCacheQuestion, callback);

    internal void AskForPrivacy(bool isShown, Action<bool>? callback) =>
        SetDialog(isShown, LoadingText.PrivacyQuestion, callback);

    internal void AskForDownload(bool isShown, long size, Action<bool>? callback) => SetDialog(
        isShown, $"{LoadingText.DownloadSize} {size / BytesPerMegabyte:F1} {LoadingText.DownloadSizeEnd}", callback);

    /// <summary>One dialog serves for all questions: the last one counts.</summary>
    void SetDialog(bool isShown, string text, Action<bool>? callback, bool hasChoice = true)
    {
        // Hiding the dialog forgets the question without calling its callback.
        askAgain = isShown ? () => SetDialog(true, text, callback, hasChoice) : null;
        // Remembered before the button is first moved: after a notice it stands in the middle, and
        // its place beside the cancel button could no longer be read from it.
        confirmPlace ??= confirmBtn!.Transform.LocalPosition;
        dialogNode!.SetActive(isShown);
        dialogTxt!.Text = text;
        cancelBtn!.SceneObject.SetActive(hasChoice);
        confirmBtn!.Transform.LocalPosition = hasChoice ? confirmPlace.Value : MiddleOfDialog;
        if (confirmBtnTxt != null)
            confirmBtnTxt.Text = LoadingText.Confirm;
        if (cancelBtnTxt != null)
            cancelBtnTxt.Text = LoadingText.Cancel;
        ButtonListener.Get(confirmBtn).onClick = _ => Answer(true);
        ButtonListener.Get(cancelBtn).onClick = _ => Answer(false);

        void Answer(bool isConfirmed)
        {
            dialogNode.SetActive(false);
            // Cleared before the callback runs, because the callback may ask the next question;
            // clearing afterwards would forget that one.
            askAgain = null;
            callback?.Invoke(isConfirmed);
        }
    }

    /// <summary>
    /// The client stands still until the player has answered. A question that was open then comes back: the update
    /// waits for its answer.
    /// </summary>
    void OnClearCacheClicked()
    {
        // A second click would take the repair question itself for the interrupted one.
        if (isRepairAsked)
            return;
        ClientLog.Info("The player may want to fetch everything anew.");
        // Has to be read before ShowClearCacheConfirm, which overwrites askAgain with its own
        // question.
        var interrupted = askAgain;
        isRepairAsked = true;
        Client.Current.Pause();
        ShowClearCacheConfirm(true, isConfirmed =>
        {
            ResumeAfterRepairQuestion();
            ClientLog.Info("Everything is fetched anew: {0}", isConfirmed);
            if (isConfirmed)
                ClearCacheAndRestart();
            else
                interrupted?.Invoke();
        });
    }

    void ResumeAfterRepairQuestion()
    {
        // Resumes only what OnClearCacheClicked has paused; ReleaseAssets calls this without
        // knowing whether a question was open.
        if (isRepairAsked)
            Client.Current.Resume();
        isRepairAsked = false;
    }
}
