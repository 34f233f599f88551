/*
 * Advances the layers of a controller and writes the pose they make to the bones. A step runs
 * Move, Show and TellEvents in that order: time and transitions first, then the bones, then the
 * events. AnimationSystem calls Step while the component is active, where culling may skip some of
 * it; Advance takes the same path without culling. Setting the controller rebuilds layers and
 * values together. The rig is made when a pose is first written and dropped by Unbind, which puts
 * the bones back to rest before that.
 */
namespace Kelmo.Engine;

/// <summary>Plays the states of a controller on the bones below its object.</summary>
public partial class Animator : SwitchableComponent, IAnimated
{
    const int AnyLayer = -1;

    readonly List<Renderer> renderers = [];
    readonly Pose pose = new();
    Controller? controller;
    LayerPlayer[] layers = [];
    /// <summary>
    /// One value for each parameter of the controller, at the same index.
    /// </summary>
    double[] values = [];
    PoseRig? rig;
    /// <summary>
    /// A rest pose handed in from outside. It counts only until there is a rig, which then has its
    /// own.
    /// </summary>
    BonePose[] known = [];
    float speed = 1;
    /// <summary>
    /// Lets the next step pose the bones even if culling would skip it. Activation, a reset and a
    /// started state set it; Show clears it.
    /// </summary>
    bool mustShow = true;

    [Stored]
    public AnimatorUpdate UpdateMode { get; set; }

    /// <summary>Factor on the time of all states.</summary>
    [Stored]
    public float Speed
    {
        get => speed;
        set => speed = Finite(value, nameof(value));
    }

    [Stored]
    public AnimatorCulling CullingMode { get; set; }

    [Stored]
    public Controller? Controller
    {
        get => controller.OrNull();
        set
        {
            // Setting the same controller again must not restart its states or lose parameter
            // values.
            if (ReferenceEquals(controller, value))
                return;
            // Must come before the field changes, as it may need the old controller to build the
            // rig that restores the bones.
            Unbind();
            controller = value;
            layers = value.OrNull() == null ? []
                : Array.ConvertAll(value!.Layers, static layer => new LayerPlayer(layer));
            values = new double[value.OrNull()?.Parameters.Length ?? 0];
            Reset();
        }
    }

    public bool LogWarnings { get; set; } = true;

    [Stored]
    public bool FireEvents { get; set; } = true;

    /// <summary>Else an object that was inactive begins again with the first states and values.</summary>
    [Stored]
    public bool KeepStateOnDisable { get; set; }

    public bool IsInitialised => rig != null;

    /// <summary>How the bones stood before anything moved them. A copy of a moving object needs it.</summary>
    [Stored(Varies = true)]
    internal BonePose[] RestPose
    {
        get => rig?.Rest.Bones ?? known;
        set => known = value;
    }

    /// <summary>
    /// An unknown mode counts as Frame; otherwise no pass of AnimationSystem would match it and the
    /// animator would stand still.
    /// </summary>
    AnimatorUpdate IAnimated.Clock =>
        UpdateMode is AnimatorUpdate.FixedStep or AnimatorUpdate.Unscaled ? UpdateMode : AnimatorUpdate.Frame;

    /// <summary>The number by which states and parameters can be named. May be negative.</summary>
    public static int HashOf(string name) => Hash(HashStart, name);

    public void CrossFadeSeconds(string state, float duration, int layer = AnyLayer, float offsetSeconds = 0,
        float transitionTime = 0) =>
        FadeSeconds(HashOf(state), state, duration, layer, offsetSeconds, transitionTime);

    public void CrossFadeSeconds(int state, float duration, int layer = AnyLayer, float offsetSeconds = 0,
        float transitionTime = 0) =>
        FadeSeconds(state, null, duration, layer, offsetSeconds, transitionTime);

    /// <summary>Puts back what clips have changed, until the next step.</summary>
    public void WriteDefaults() => rig?.Write(rig.Rest);

    /// <param name="duration">In lengths of the state that plays now.</param>
    /// <param name="layer">Without one, the first that has the state.</param>
    /// <param name="offset">Where the state begins, in its lengths.</param>
    /// <param name="transitionTime">How much of the fade is over at once, from 0 to 1.</param>
    public void CrossFade(string state, float duration, int layer = AnyLayer, float offset = 0,
        float transitionTime = 0) =>
        Fade(HashOf(state), state, duration, layer, offset, transitionTime);

    public void CrossFade(int state, float duration, int layer = AnyLayer, float offset = 0,
        float transitionTime = 0) =>
        Fade(state, null, duration, layer, offset, transitionTime);

    public void PlaySeconds(string state, int layer = AnyLayer, float seconds = 0) =>
        StartSeconds(HashOf(state), state, layer, seconds);

    public void PlaySeconds(int state, int layer = AnyLayer, float seconds = 0) =>
        StartSeconds(state, null, layer, seconds);

    /// <param name="normalisedTime">Where the state begins, in its lengths.</param>
    public void Play(string state, int layer = AnyLayer, float normalisedTime = 0) =>
        Start(HashOf(state), state, layer, normalisedTime);

    public void Play(int state, int layer = AnyLayer, float normalisedTime = 0) =>
        Start(state, null, layer, normalisedTime);

    /// <summary>Moves on and poses the object at once, seen or not.</summary>
    public void Advance(float deltaTime)
    {
        Move(Finite(deltaTime, nameof(deltaTime)));
        Show();
        TellEvents();
    }

    /// <summary>Looks for the bones again, after parts of the object have come or gone.</summary>
    public void Rebind()
    {
        Unbind();
        Reset();
    }

    /// <summary>Nothing: clips do not carry their object through the world.</summary>
    public void ApplyRootMotionNow()
    {
    }

    /// <summary>
    /// A loop parameter overrules the clip's own setting. If the controller lacks that parameter
    /// the state does not repeat, and no warning is logged.
    /// </summary>
    internal bool Repeats(ControllerState state) => state.LoopParameter == null
        ? state.Clip is { IsLooping: true }
        : PlaceOf(state.LoopHash) is >= 0 and var place && values[place] != 0;

    void IAnimated.Step(double seconds)
    {
        if (layers.Length == 0)
            return;
        // IsSeen comes last because it may walk the whole tree below the object. Unseen under
        // Bones, time and events go on and only the writing of bones is left out; under Everything
        // the step ends here.
        var isShown = mustShow || CullingMode is not (AnimatorCulling.Bones or AnimatorCulling.Everything) || IsSeen();
        if (!isShown && CullingMode == AnimatorCulling.Everything)
            return;
        Move(seconds);
        if (isShown)
            Show();
        TellEvents();
    }

    private protected override void OnActivated()
    {
        mustShow = true;
        Runtime.Current.Animations.Add(this);
    }

    private protected override void OnDeactivated() => Runtime.Current.Animations.Remove(this);

    private protected override void OnObjectDeactivated()
    {
        // Happens when the object goes inactive. Only states and values go back; the bones keep
        // their pose until the next Show.
        if (!KeepStateOnDisable)
            Reset();
    }

    /// <summary>
    /// Stops NaN and infinities before they spread into times and poses. Zero and negative numbers
    /// pass, so a Speed of -1 is accepted.
    /// </summary>
    static float Finite(float value, string name) => float.IsFinite(value)
        ? value
        : throw new ArgumentOutOfRangeException(name, value, "an animator takes only finite numbers");

    void FadeSeconds(int state, string? name, float seconds, int layer, float offset, float fraction)
    {
        // FadeTo wants its duration in seconds but the offset in lengths of the new state: 0.5
        // seconds into a state of 2 seconds becomes 0.25. The numbers are checked only once the
        // state is found.
        if (Find(state, name, layer) is { } found)
            found.Player.FadeTo(found.State, Finite(seconds, nameof(seconds)),
                Finite(offset, nameof(offset)) / found.State.Length, Finite(fraction, nameof(fraction)));
    }

    void Fade(int state, string? name, float duration, int layer, float offset, float fraction)
    {
        // Here the duration counts in lengths of the current state, so 0.25 of a state of 2
        // seconds is a fade of 0.5 seconds. The offset is already in lengths.
        if (Find(state, name, layer) is { } found)
            found.Player.FadeTo(found.State, Finite(duration, nameof(duration)) * found.Player.Current.State!.Length,
                Finite(offset, nameof(offset)), Finite(fraction, nameof(fraction)));
    }

    void StartSeconds(int state, string? name, int layer, float seconds)
    {
        // Three seconds into a state of 2 seconds is passed on as 1.5.
        if (Find(state, name, layer) is { } found)
            Start(found, Finite(seconds, nameof(seconds)) / found.State.Length);
    }

    void Start(int state, string? name, int layer, float time)
    {
        if (Find(state, name, layer) is { } found)
            Start(found, Finite(time, nameof(time)));
    }

    void Start((LayerPlayer Player, ControllerState State) found, double time)
    {
        found.Player.Play(found.State, time);
        mustShow = true;
    }

    /// <summary>Back to the first states and values.</summary>
    void Reset()
    {
        mustShow = true;
        foreach (var layer in layers)
            layer.Reset();
        for (var i = 0; i < values.Length; i++)
            values[i] = controller!.Parameters[i].Start;
    }

    void Move(double seconds)
    {
        seconds *= speed;
        foreach (var layer in layers)
        {
            // Each layer looks for a transition right after it has moved. A trigger that a lower
            // layer uses up is therefore already 0 for the layers above it in the same step.
            layer.Advance(seconds, this);
            TakeTransition(layer);
        }
    }

    void Show()
    {
        if (Controller is not { } played)
            return;
        mustShow = false;
        var target = Bind(played);
        // Every pose starts from rest, so a bone that no layer moves any more returns to its place
        // and nothing adds up from frame to frame.
        pose.CopyFrom(target.Rest);
        for (var i = 0; i < layers.Length; i++)
            layers[i].Show(pose, isLowest: i == 0);
        target.Write(pose);
    }

    void TellEvents()
    {
        // The field is read anew in each round, so the index stays within range even if a listener
        // sets another controller.
        for (var i = 0; i < layers.Length; i++)
            layers[i].TellEvents(this);
    }

    void TakeTransition(LayerPlayer player)
    {
        // A running fade is never cut short by a transition; calls from scripts go to FadeTo
        // directly.
        if (player.IsFading)
            return;
        var from = player.Current.State!;
        foreach (var way in player.Layer.Transitions)
        {
            // A way without From starts at any state but its own target, so that it does not
            // restart itself. It also waits until the current time has reached After.
            if ((way.From == null ? way.To == from.Name : way.From != from.Name) || player.Current.Time < way.After
                || !IsOpen(way))
                continue;
            // Only triggers go back to 0, and only those this way asks for. Other parameters keep
            // their values and may open further ways.
            foreach (var condition in way.Conditions)
                if (PlaceOf(condition.Hash) is >= 0 and var place
                    && controller!.Parameters[place].Kind == ParameterKind.Trigger)
                    values[place] = 0;
            if (player.Layer.Find(HashOf(way.To)) is { } to)
                player.FadeTo(to, way.Duration, 0, 0);
            // The first open way in the controller's order ends the search, so at most one is
            // taken per layer and step.
            return;
        }
    }

    /// <summary>
    /// All conditions must hold. A way without conditions is open, and one that names an unknown
    /// parameter stays closed.
    /// </summary>
    bool IsOpen(ControllerTransition way)
    {
        foreach (var condition in way.Conditions)
            if (PlaceOf(condition.Hash) is not (>= 0 and var place) || !condition.Holds(values[place]))
                return false;
        return true;
    }

    /// <summary>The clips' work is undone, so that the next rig learns how things really stand.</summary>
    void Unbind()
    {
        // Without an owner there are no bones to restore, and a rest pose set beforehand is kept
        // for the first rig.
        if (controller == null || Owner is null)
            return;
        // A rest pose from outside means that the bones may already have been moved, so a rig is
        // needed to write it back. Without one and without a rig, WriteDefaults does nothing.
        if (known.Length > 0)
            Bind(controller);
        WriteDefaults();
        known = [];
        rig = null;
    }

    PoseRig Bind(Controller played)
    {
        // The rig is reused, but the layers are prepared at each call, all of them before
        // Complete.
        rig ??= new PoseRig(SceneObject, played.Layout, known);
        foreach (var layer in layers)
            layer.Prepare(rig.Layout);
        rig.Complete();
        return rig;
    }

    bool IsSeen()
    {
        // Without a graphics device visibility cannot be judged, so the animator counts as seen.
        if (GraphicsDevice.Current == null || IsAnyVisible())
            return true;

        // Parts may have come since.
        renderers.Clear();
        // The tree is walked only when no known renderer is visible, which means at each such
        // check while the object stays hidden.
        Collect(SceneObject.Node);
        return IsAnyVisible();
    }

    bool IsAnyVisible()
    {
        foreach (var renderer in renderers)
            if (renderer.IsVisible)
                return true;
        return false;
    }

    /// <summary>
    /// Goes depth first through the object itself and everything below it.
    /// </summary>
    void Collect(Node node)
    {
        foreach (var part in node.Owner.Parts)
            if (part is Renderer renderer)
                renderers.Add(renderer);
        foreach (var child in node.Children)
            Collect(child);
    }
}
