using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Gives scripts the touches that no control of the UI takes, and finds the ground under them. The layer lies behind all
/// panels from the first call of <see cref="Instance()"/> on.
/// </summary>
public class SceneTouchLayer : Singleton<SceneTouchLayer>
{
    const float Reach = 3000;
    const float SearchStep = 0.05f;
    const int SearchSteps = 201;

    /// <summary>How much wider than the canvas it is, which a window of any shape may stretch.</summary>
    static readonly Vector2 Margin = new(160, 0);

    static readonly ClientValue<SceneObject?> layer = new(default(SceneObject?));

    bool isGroundHit;

    /// <summary>Like the next two it gets the place on the screen.</summary>
    public LuaFunctionRef? onClickFunc { get; set; }

    public LuaFunctionRef? onPressFunc { get; set; }

    public LuaFunctionRef? onReleaseFunc { get; set; }

    /// <summary>Gets the place, a zero vector and the event.</summary>
    public LuaFunctionRef? onDragFunc { get; set; }

    /// <summary>Gets the place and the event, as the next one does.</summary>
    public LuaFunctionRef? onBeginDragFunc { get; set; }

    public LuaFunctionRef? onEndDragFunc { get; set; }

    /// <summary>For scripts alone: never called.</summary>
    public LuaFunctionRef? extraFunc { get; set; }

    public static new SceneTouchLayer Instance()
    {
        if (layer.Value == null)
            layer.Value = BuildLayer();
        return Current;
    }

    /// <summary>The ground under a point of the screen; zero when there is none, which <see cref="IsGroundHit"/> tells.</summary>
    public Vector3 RaycastGround(Vector3 screenPoint)
    {
        if (Camera.Main is not { } camera)
            return Vector3.Zero;
        isGroundHit = FindGround(camera, screenPoint, out var point);
        return point;
    }

    /// <summary>
    /// The first place that can be walked on, on the way over the screen from a point to where a place in the world is seen,
    /// and on beyond it; zero when there is none.
    /// </summary>
    public Vector3 FindWalkablePointToward(Vector3 worldPoint, Vector3 screenPoint)
    {
        isGroundHit = false;
        if (Camera.Main is not { } camera)
            return Vector3.Zero;
        var step = (screenPoint - camera.WorldToScreen(worldPoint)) * SearchStep;
        step.Z = 0;
        for (var i = 0; i < SearchSteps; i++)
        {
            screenPoint -= step;
            if (FindGround(camera, screenPoint, out var point)
                && !NavigationManager.Current.IsCellBlocked((int)point.X, -(int)point.Z))
                return point;
        }

        return Vector3.Zero;
    }

    /// <summary>Of the last <see cref="RaycastGround"/> that had a camera.</summary>
    public bool IsGroundHit() => isGroundHit;

    public Vector3 GetAcceleration() => Input.Acceleration;

    /// <summary>Once a frame.</summary>
    internal void HandleBackKey(float time)
    {
        if (Input.WasKeyReleased(KeyCode.Escape))
            IHost.Current.Tell("PressBackKey");
    }

    static bool FindGround(Camera camera, Vector3 screenPoint, out Vector3 point)
    {
        var isHit = Physics.RayCast(camera.ScreenToRay(screenPoint), out var hit, Reach, 1 << GameDefines.Current.LayerGround);
        point = hit.Point;
        return isHit;
    }

    /// <summary>Touches go to the functions of whichever instance is the present one.</summary>
    static SceneObject BuildLayer()
    {
        var root = UIRoot.Current.GetLayerObject(0).OrNull() ?? throw new InvalidOperationException("The UI is not built yet.");
        var built = new SceneObject(nameof(SceneTouchLayer), typeof(UiRect));
        built.Transform.SetParent(root.Transform, false);
        built.AddComponent<UILib.EmptyGraphic>();
        var rect = (UiRect)built.Transform;
        UIUtil.Stretch(rect);
        rect.SizeDelta = Margin;
        UIUtil.SetLayerRecursive(built, GameDefines.Current.LayerUI0);
        var events = EventListener.Get(built);
        events.onClick = touch => Current.onClickFunc.Run(touch!.Position);
        events.onClickDown = touch => Current.onPressFunc.Run(touch!.Position);
        events.onClickUp = touch => Current.onReleaseFunc.Run(touch!.Position);
        events.onBeginDrag = touch => Current.onBeginDragFunc.Run(touch!.Position, touch);
        events.onEndDrag = touch => Current.onEndDragFunc.Run(touch!.Position, touch);
        events.onDrag = touch =>
        {
            if (LuaReference.IsSet(Current.onDragFunc))
                Current.onDragFunc!.Call(touch!.Position, Vector2.Zero, touch);
        };
        return built;
    }
}
