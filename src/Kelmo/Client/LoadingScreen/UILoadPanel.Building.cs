/*
 * Builds the loading screen and looks after its pictures. Build clears away the former panel, runs
 * the texts, loads a template, binds its widgets to fields and hangs the panel into the UI; Init
 * must follow to make it visible. A template comes from the current resources, else from the
 * package, else from PlainLoadPanel, so panelRoot is set once LoadTemplate returns. Pictures pass
 * through Show, which records them in textures for ReleaseAssets to destroy. While the bar is
 * still moving, OnFrame calls CycleBackground to change the background.
 */
using Kelmo.Engine;
using UILib;
using Button = UILib.Button;
using RawImage = UILib.RawImage;
using Slider = UILib.Slider;

namespace Kelmo;

public sealed partial class UILoadPanel
{
    /// <summary>File names, with commas between them.</summary>
    internal static readonly Setting<string> Backgrounds = new("ClientConfig.LoadingBackgrounds", "bg0.png");

    const int Layer = 2;
    const string FrontLayer = "UI9";
    const int FrontOrder = 10_000;
    const string PanelBundle = "loading";
    const string TextureBundle = "loading_tex";
    const string FirstBackground = "bg0.png";
    const string Background = "backgroundImg";
    const string Side = "sideImg";
    const float BackgroundSeconds = 7;

    /// <summary>
    /// The pictures that Show has put on an image and that this panel must destroy. One that a
    /// template brought along by itself is not in here.
    /// </summary>
    readonly List<Texture> textures = [];
    SceneObject? panelRoot;
    Canvas? ownCanvas;
    Bundle? panelBundle;
    Bundle? textureBundle;
    RawImage? backgroundImg;
    Slider? progressSlider;
    Text? hintTxt;
    Text? progressTxt;
    Text? statusTxt;
    SceneObject? tipNode;
    Text? tipTxt;
    string[]? backgrounds;
    int backgroundIndex;
    float backgroundTime;

    /// <summary>Leaves the screen hidden. One that was built before goes.</summary>
    public void Build()
    {
        UpdateEvents.Tell(UpdateEvents.PanelBuilt);
        if (panelRoot != null)
            DestroyNow(panelRoot);
        // Comes after the panel is destroyed, because its images still use these textures and
        // bundles. It also sets panelRoot to null.
        ReleaseAssets();
        // Must run before AttachToRoot, which already reads a text for the repair offer.
        RunTexts();
        LoadTemplate();
        BindWidgets();
        AttachToRoot();
        IsBuilt = true;
    }

    protected override void OnCreated() => backgroundTime = GameClock.UnscaledTime;

    static void RunTexts()
    {
        try
        {
            // A failure in reading or in running leads to the package's texts; if those fail too,
            // the defaults in LoadingText remain. Texts never stop the build.
            Run(ResourceIndexManager.Current.ReadText(PackageLayout.LoadingText));
        }
        catch (Exception exception)
        {
            ClientLog.Info("The package's texts of the loading screen are taken: {0}", exception.Message);
            RunPackagedTexts();
        }

        static void RunPackagedTexts()
        {
            try
            {
                if (FileHelper.ReadPackageBytes(PackageLayout.LoadingText) is { } text)
                    Run(ResourceCipherConfig.Current.DecodeText(text));
            }
            catch (Exception exception)
            {
                ClientLog.Error("The loading screen has its own texts: {0}", exception.Message);
            }
        }

        // Throws without a script host; both callers catch that, and the build goes on.
        static void Run(string text) =>
            ScriptHost.Current!.State.RunBriefly(() => ScriptHost.Current.RunScript(text));
    }

    static string FileOf(string bundle) => PackageLayout.Bundle("ui/" + bundle);

    static Texture2D? LoadPicture(string name)
    {
        var picture = TextureFiles.Load($"{PackageLayout.ResourceRoot}/loading/{name}");
        if (picture != null)
            picture.WrapMode = TextureWrapMode.Clamp;
        return picture;
    }

    /// <summary>
    /// One that cannot be used must not keep the player from the update that mends it: the package's stands in, then a plain
    /// one.
    /// </summary>
    void LoadTemplate()
    {
        // The package is tried only when the first attempt fails, and a failed attempt has
        // released all it opened. LoadUIBundle takes the bare bundle name, while OpenPackaged
        // needs the path that FileOf makes of it.
        if (TryLoadTemplate(UIResManager.Current.LoadUIBundle)
            || TryLoadTemplate(static name => BundleFile.OpenPackaged(FileOf(name))))
            return;
        ClientLog.Error("No loading screen can be used: there is a plain one.");
        panelRoot = PlainLoadPanel.Make();
    }

    bool TryLoadTemplate(Func<string, Bundle?> open)
    {
        try
        {
            // Each bundle goes into its field at once, so that ReleaseAssets can unload it even if
            // the next step throws.
            panelBundle = open(PanelBundle);
            textureBundle = open(TextureBundle);
            if (panelBundle?.Load<SceneObject>(PanelBundle) is { } template)
                panelRoot = (SceneObject)Copy(template);
            // A template that loads but lacks a needed widget counts as a failure, just like an
            // exception.
            if (CanTellAndAsk())
            {
                FillReferences();
                return true;
            }
        }
        catch (Exception exception)
        {
            ClientLog.Error("The loading screen fails: {0}", exception);
        }

        if (panelRoot != null)
            DestroyNow(panelRoot);
        ReleaseAssets();
        return false;
    }

    /// <summary>
    /// SetDialog uses these dialog parts without a null check, so a template without them would
    /// fail at the first question. The status text is required too, as errors are told there. Bar,
    /// hint, tip and percentage may be missing: the code that uses them checks for null.
    /// </summary>
    bool CanTellAndAsk() => Find<Text>(nameof(statusTxt)) != null && FindChild(nameof(dialogNode)) != null
        && Find<Text>(nameof(dialogTxt)) != null && Find<Button>(nameof(confirmBtn)) != null
        && Find<Button>(nameof(cancelBtn)) != null;

    void FillReferences()
    {
        foreach (var reference in panelRoot!.ComponentsBelow<TextureReference>(true))
        {
            // The background gets its picture in BindWidgets, from a file and not from the bundle.
            if (reference.rawImage is not { } image || image.Name is Side or Background)
                continue;
            // A texture that the bundle does not have leaves the image as it is.
            if (textureBundle?.Load<Texture>(reference.textureName ?? "") is { } texture)
                Show(image, texture);
        }

        foreach (var reference in panelRoot!.ComponentsBelow<DynamicFontReference>(true))
        {
            if (reference.text != null)
                reference.text.Font = UIResManager.Current.GetFont(reference.fontName ?? "").OrNull()
                    ?? UIResManager.Current.FindDefaultFont();
        }
    }

    void BindWidgets()
    {
        backgroundImg = Find<RawImage>(Background);
        if (backgroundImg != null && LoadPicture(FirstBackground) is { } picture)
            Show(backgroundImg, picture);
        // From here on nameof ties most fields to the template: the field's name is the name of
        // the object looked for. Renaming a field means renaming the object in each template and
        // in PlainLoadPanel.
        progressSlider = Find<Slider>(nameof(progressSlider));
        hintTxt = Find<Text>(nameof(hintTxt));
        progressTxt = Find<Text>(nameof(progressTxt));
        statusTxt = Find<Text>(nameof(statusTxt));
        tipNode = FindChild(nameof(tipNode));
        tipTxt = Find<Text>(nameof(tipTxt));
        dialogNode = FindChild(nameof(dialogNode));
        dialogTxt = Find<Text>(nameof(dialogTxt));
        confirmBtn = Find<Button>(nameof(confirmBtn));
        cancelBtn = Find<Button>(nameof(cancelBtn));
        confirmBtnTxt = confirmBtn.OrNull()?.FindComponentBelow<Text>(true);
        cancelBtnTxt = cancelBtn.OrNull()?.FindComponentBelow<Text>(true);
        clearCacheTxt = Find<Text>(nameof(clearCacheTxt));
        ShowProgressWidgets();
        if (ClientConfig.IsMarkedServerUrl())
            HideProgressWidgets(true);
    }

    void AttachToRoot()
    {
        Transform.SetParent(UIRoot.Current.GetLayerObject(Layer)!.Transform, false);
        UIRectTransformUtil.ResetToZero(SceneObject.AddComponent<UiRect>());

        // Takes the clicks that are not for the screen, once it is shown: the game behind it must not hear them.
        SceneObject.FindOrAdd<EmptyGraphic>();
        SceneObject.Layer = UIConstants.UILayer;
        ownCanvas = SceneObject.FindOrAdd<Canvas>();
        ownCanvas.ExtraChannels = CanvasChannels.None;
        // Init turns this on together with panelRoot; until then the hidden screen must not catch
        // clicks.
        SceneObject.FindOrAdd<CanvasRaycaster>().Enabled = false;
        StandInPlace();
        panelRoot!.Transform.SetParent(Transform, false);
        panelRoot.SetActive(false);
        SetClearCacheVisible(false);
        if (clearCacheTxt == null)
            return;
        clearCacheTxt.Text = LoadingText.ClearCache;
        ClickListener.Get(clearCacheTxt).onClick = _ => OnClearCacheClicked();
    }

    /// <summary>During an update before all that the game still shows; later its panels come before the screen.</summary>
    void StandInPlace()
    {
        // LeaveToUpdate may come before Build. Then there is no canvas yet, but belongsToUpdate is
        // kept and AttachToRoot calls this again.
        if (ownCanvas == null)
            return;
        ownCanvas.OverrideSorting = belongsToUpdate;
        (ownCanvas.SortingLayerName, ownCanvas.SortingOrder) = (FrontLayer, FrontOrder);
    }

    void CycleBackground()
    {
        // The setting is read once per panel, at the first call. Names are not trimmed, so no
        // blanks may stand around the commas.
        if (backgrounds == null)
        {
            ClientLog.Info("Pictures of the loading screen: {0}", Backgrounds.Value);
            backgrounds = Backgrounds.Value.Split(',');
        }

        if (backgrounds.Length < 2 || GameClock.UnscaledTime - backgroundTime < BackgroundSeconds)
            return;
        backgroundTime = GameClock.UnscaledTime;
        // With three names the index runs 1, 2, 0, 1. The first entry is thus shown only after the
        // last; until the first change FirstBackground is seen.
        backgroundIndex = (backgroundIndex + 1) % backgrounds.Length;
        var name = backgrounds[backgroundIndex];
        ClientLog.Info("Picture {0} of the loading screen: {1}", backgroundIndex, name);
        if (backgroundImg != null && LoadPicture(name) is { } picture)
            Show(backgroundImg, picture);
    }

    /// <summary>The picture of before goes.</summary>
    void Show(RawImage image, Texture texture)
    {
        // Taken off the list before it is destroyed, so that ReleaseAssets does not destroy it a
        // second time. A picture that is not on the list is left alone.
        if (image.Texture is { } former && textures.Remove(former))
            DestroyNow(former, assets: true);
        image.Texture = texture;
        textures.Add(texture);
    }

    void ReleaseAssets()
    {
        // Callers destroy the panel first: here panelRoot is only forgotten.
        foreach (var texture in textures)
            DestroyNow(texture, assets: true);
        textures.Clear();
        panelBundle?.Unload(true);
        textureBundle?.Unload(true);
        (panelRoot, panelBundle, textureBundle, askAgain) = (null, null, null, null);
        // A repair question may be open while the panel goes. Nobody can answer it any more, so
        // the client must be set going here or it would stay paused.
        ResumeAfterRepairQuestion();
    }

    SceneObject? FindChild(string name) => SceneObjectUtil.FindDescendant(panelRoot, name);

    T? Find<T>(string name) where T : Component => FindChild(name).OrNull()?.FindComponent<T>();
}
