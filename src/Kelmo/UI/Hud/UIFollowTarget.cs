using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Keeps an element of the UI over something in the world, such as a name over a head, and ends the element when that
/// is gone. An element that is culled has its place in the units of the canvas, below a parent in the middle of the
/// screen.
/// </summary>
public class UIFollowTarget : ScriptComponent
{
    /// <summary>Shorter moves are not worth a new picture.</summary>
    const float ShortestMove = 0.001f;

    /// <summary>The same for an element that is culled, in parts of the screen.</summary>
    const float ShortestStep = 1e-6f;

    static readonly Vector3 nowhere = new(float.NaN);

    readonly FollowMarker marker = new();
    Transform? target;
    Camera? worldCamera;
    Camera? uiCamera;

    /// <summary>Where on the screen an element was put last that is culled.</summary>
    Vector3 place = nowhere;

    /// <summary>How large the canvas was then.</summary>
    Vector3 halfCanvas;

    int range;
    bool isFollowing;
    bool isCulled;
    bool isPaused;
    bool isLost;

    /// <summary>Nothing when one of the two is missing.</summary>
    public static void Follow(Transform? element, Transform? target) => FollowCulled(element, target, false);

    public static void FollowCulled(Transform? element, Transform? target, bool culled) =>
        Begin(element, target, culled);

    /// <param name="halfSize">Above 0, markers show only in this distance of the target, along each axis.</param>
    public static void FollowAsCentre(Transform? element, Transform? target, bool culled, int halfSize)
    {
        if (Begin(element, target, culled) is { } follower)
            follower.range = halfSize;
    }

    /// <summary>For all markers. What is not above 0 stays as it is.</summary>
    /// <param name="growStep">By which a marker that comes back grows in each frame, until it is 1.</param>
    /// <param name="hideMargin">How far beyond the range a marker still shows.</param>
    public static void SetCullParameters(float growStep, float hideMargin)
    {
        var shared = FollowRange.Current;
        if (growStep > 0)
            shared.GrowStep = growStep;
        if (hideMargin > 0)
            shared.HideMargin = hideMargin;
    }

    /// <summary>Ends the element, unless it gets another target in this frame.</summary>
    public void ClearTarget() => target = null;

    /// <summary>The camera that sees the target. Without one, the main camera of each moment.</summary>
    public void SetCamera(Camera? camera) => worldCamera = camera;

    public void SetPaused(bool paused) => isPaused = paused;

    /// <summary>The part of the element that hides out of range.</summary>
    public void SetCulledObject(SceneObject? culled) => marker.Object = culled;

    protected override void OnStart()
    {
        if (isFollowing)
        {
            // Scripts may look for it before the frame is over: it stands where the last picture would have shown it.
            Step(GameClock.FrameCount - 1);
            return;
        }

        ClientLog.Error("{0} follows nobody", Name);
        Enabled = false;
    }

    /// <summary>After whatever moves the target and the cameras.</summary>
    protected override void OnLate() => Step();

    static UIFollowTarget? Begin(Transform? element, Transform? target, bool culled)
    {
        if (element == null || target == null)
            return null;
        var follower = element.SceneObject.FindOrAdd<UIFollowTarget>();
        (follower.target, follower.isCulled, follower.place) = (target, culled, nowhere);
        (follower.isFollowing, follower.isLost, follower.Enabled) = (true, false, true);
        return follower;
    }

    internal void Step() => Step(GameClock.FrameCount);

    void Step(int frame)
    {
        if (isPaused)
            return;
        if (target == null)
        {
            // A frame later, for scripts that give it another one.
            if (isLost)
                Destroy(SceneObject);
            isLost = true;
            return;
        }

        if (uiCamera == null)
            uiCamera = UIRoot.Current.GetCameraObject().OrNull()?.FindComponent<Camera>();
        if ((worldCamera.OrNull() ?? Camera.Main) is not { } eye || uiCamera == null)
            return;
        var view = FollowViews.Current.Of(eye, uiCamera, frame);
        if (isCulled)
            StepOnCanvas(view, target.Position);
        else
            MoveTo(view.ToUi(target.Position));
    }

    void MoveTo(Vector3 position)
    {
        // Whatever is above the element may have moved, too, as with another size of the window.
        if (Vector3.Distance(Transform.Position, position) > ShortestMove)
            Transform.Position = position;
    }

    void StepOnCanvas(FollowView view, Vector3 position)
    {
        var shared = FollowRange.Current;
        if (range > 0)
            (shared.Centre, shared.HalfSize) = (position, range);
        if (!marker.Update(position))
            return;
        var seen = view.ToScreen(position);
        var isSameCanvas = halfCanvas == view.HalfCanvas;
        if (isSameCanvas && (IsBeyond(seen, 1) && IsBeyond(place, 2)
            || Math.Abs(seen.X - place.X) <= ShortestStep && Math.Abs(seen.Y - place.Y) <= ShortestStep))
            return;
        // What is above the element takes a new size only later in this frame, and moves it once more.
        (place, halfCanvas) = (isSameCanvas ? seen : nowhere, view.HalfCanvas);
        Transform.LocalPosition = seen * halfCanvas;
    }

    static bool IsBeyond(Vector3 point, float side) => Math.Abs(point.X) > side || Math.Abs(point.Y) > side;
}
