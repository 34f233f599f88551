/*
 * Takes one spell of rain or snow from loading its bundle to clearing it away. Begin starts the
 * load, OnLoaded builds the drops and the ground from the pieces that the derived class takes out
 * of the bundle, and OnFrame moves them on. After RunOut the layers in the air fall to the bottom
 * without beginning anew, and then End clears up. The state field decides what each of these calls
 * does. A derived class has to call MakeCamera by the end of OnBegun, or the weather ends before
 * anything falls.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// What rain and snow have in common. The drops fall far away from the scene, and a camera of their own draws them over the
/// main one's picture; what they leave on the ground lies in the scene. Weather that is stopped runs out.
/// </summary>
public abstract class FallingWeather : ScriptComponent
{
    readonly string bundle;
    readonly Vector3 home;
    readonly FallLayers drops;
    readonly GroundLayer ground;
    readonly GustCurve gusts;
    State state;
    LoadBatch? loading;
    Camera? eye;
    /// <summary>
    /// Looked up once, when the bundle has loaded; the weather ends if it goes.
    /// </summary>
    Transform? mainCamera;
    Vector3 lastPlace;
    /// <summary>
    /// False until the first layer reaches the bottom. Until then the layers are kept in front of
    /// the camera and the ground is not shown.
    /// </summary>
    bool hasLanded;
    LuaFunctionRef? onGust;

    /// <param name="home">Where the drops' camera stands.</param>
    private protected FallingWeather(string bundle, Vector3 home, FallLayers drops, GroundLayer ground, GustCurve gusts) =>
        (this.bundle, this.home, this.drops, this.ground, this.gusts) = (bundle, home, drops, ground, gusts);

    enum State
    {
        None,
        Loading,
        Falling,
        RunningOut,
    }

    /// <summary>
    /// While drops fall, a new speed counts from the next frame, but a new count only when layers
    /// are next built.
    /// </summary>
    private protected void SetDrops(int count, float speed) => drops.Set(count, speed);

    private protected void SetGround(bool enabled, int count) => ground.Set(enabled, count);

    private protected void SetGusts(bool enabled, float floor, float peak, float calm, float hold) =>
        (gusts.Enabled, gusts.Floor, gusts.Peak, gusts.Calm, gusts.Hold) = (enabled, floor, peak, calm, hold);

    /// <summary>
    /// The function belongs to this object from here on, and End disposes it.
    /// </summary>
    private protected void SetGustFunction(LuaFunctionRef? function) => onGust = function;

    private protected void MakeCamera(float fieldOfView, float near, float far, float height, Vector3 angles)
    {
        // A second call keeps the first camera and ignores the new values, until End has removed
        // it.
        if (eye != null)
            return;
        eye = new SceneObject(Name + " camera").AddComponent<Camera>();
        eye.Transform.SetParent(Transform, false);
        (eye.Transform.Position, eye.Transform.EulerAngles) = (home + new Vector3(0, height, 0), angles);
        (eye.ClearMode, eye.Depth, eye.CullingMask) = (ClearMode.Depth, 1, 1 << GameDefines.Current.LayerWeather);
        (eye.FieldOfView, eye.NearClip, eye.FarClip) = (fieldOfView, near, far);
        (eye.OcclusionCulling, eye.AllowHdr, eye.AllowMultisample) = (false, false, false);
    }

    /// <summary>Does nothing until earlier weather of the kind is over.</summary>
    private protected void Begin()
    {
        ClientLog.Info("{0}: asked to begin", Name);
        // A call while earlier weather loads, falls or runs out is dropped, not kept for later.
        if (state != State.None)
            return;
        (state, hasLanded) = (State.Loading, false);
        gusts.Reset();
        loading = BatchManager.Current.CreateBatch(OnLoaded);
        loading.Name = Name;
        BatchManager.Current.AddToBatch(
            loading, ClientPaths.ResourceUrl(bundle + PackageLayout.BundleExtension), DownloadPriority.DownloadPRI_Common);
        loading.Seal();
    }

    private protected void RunOut()
    {
        ClientLog.Info("{0}: asked to end", Name);
        // While still loading there is nothing in the air to wait for, so the weather ends at
        // once.
        if (state is State.Falling or State.RunningOut)
            state = State.RunningOut;
        else
            End();
    }

    /// <summary>At once, and with the functions of scripts: each rain and each snow gets new ones.</summary>
    private protected void End()
    {
        LoadBatch.Release(loading);
        drops.Clear();
        ground.Clear();
        EngineObject.DestroyNow(eye.OrNull()?.SceneObject);
        onGust?.Dispose();
        (state, loading, eye, onGust) = (State.None, null, null, null);
        // Comes last, when the state is None again and the fields are cleared.
        OnOver();
    }

    private protected abstract (WeatherPieces Drops, WeatherPieces Ground) TakePieces(WWWLoader bundle);

    private protected virtual void OnBegun(WWWLoader bundle, Transform mainCamera)
    {
    }

    private protected virtual void WhileFalling()
    {
    }

    private protected virtual void WhileRunningOut()
    {
    }

    /// <summary>
    /// Also called when nothing has fallen, as when RunOut comes during loading.
    /// </summary>
    private protected virtual void OnOver()
    {
    }

    protected override void OnFrame()
    {
        if (state is State.None or State.Loading)
            return;
        if (eye == null || mainCamera == null)
        {
            End();
            return;
        }

        // Follows only the main camera's sideways moves, since layers begin and end at fixed
        // heights: from (10, 2, 5) to (11, 3, 5) shifts it by (1, 0, 0).
        eye.Transform.Position += (mainCamera.Position - lastPlace) with { Y = 0 };
        lastPlace = mainCamera.Position;
        if (state == State.Falling)
        {
            // The drops move in every frame, also once hasLanded is true, as this operator always
            // evaluates its right side.
            hasLanded |= drops.Fall(eye.Transform.Position, gusts.Drift, isAhead: !hasLanded);
            ground.Step(lastPlace, isShown: hasLanded);
            WhileFalling();
            if (gusts.Step())
                onGust.Run();
        }
        else if (drops.RunOut(gusts.Drift))
        {
            ground.RunOut();
            WhileRunningOut();
        }
        else
        {
            End();
        }
    }

    protected override void OnDestroyed() => End();

    void OnLoaded(LoadBatch batch)
    {
        loading = null;
        if (!LoadBatch.CheckSucceeded(batch))
        {
            state = State.None;
            return;
        }

        // The batch holds only the bundle that Begin added.
        var bundle = batch.Handles[0].Loader;
        mainCamera = Camera.Main.OrNull()?.Transform;
        if (mainCamera != null)
            OnBegun(bundle, mainCamera);
        if (mainCamera == null || eye == null)
        {
            End();
            return;
        }

        var pieces = TakePieces(bundle);
        drops.Build(pieces.Drops, Transform, eye.Transform.Position);
        ground.Build(pieces.Ground, Transform);
        (state, lastPlace) = (State.Falling, mainCamera.Position);
    }
}
