using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>
/// Moves, turns and scales the parent of its object along curves, and fades the <see cref="UIMeshText"/> beside it,
/// also while the game is paused. A <see cref="HUDTextControl"/> keeps all of them going.
/// </summary>
public class HUDText : ScriptComponent
{
    /// <summary>For scripts alone.</summary>
    public string animationName = "";

    /// <summary>For scripts alone.</summary>
    public float animationStartTime;

    [Stored("duration")]
    float duration = 3;

    [Stored("curves")]
    HudCurves curves;

    LuaFunctionRef? onEnd;
    Transform? target;
    UIMeshText? text;
    HudPose start;
    float startTime;
    float lastTime;
    bool wasAttached;
    bool isOver;

    /// <summary>Begins with the parent where it is now.</summary>
    /// <param name="function">Called once, when the last picture has been seen.</param>
    public static HUDText Attach(
        SceneObject? target, float duration, AnimationCurve? x, AnimationCurve? y, AnimationCurve? z,
        AnimationCurve? scale, AnimationCurve? xAngle, AnimationCurve? yAngle, AnimationCurve? zAngle,
        AnimationCurve? alpha, LuaFunctionRef? function)
    {
        ArgumentNullException.ThrowIfNull(target);
        var curves = new HudCurves
        {
            X = x, Y = y, Z = z, Scale = scale, XAngle = xAngle, YAngle = yAngle, ZAngle = zAngle, Alpha = alpha,
        };
        if (curves.NeedTarget && target.Transform.Parent == null)
            throw new ArgumentException($"{target.Name} has no parent to move", nameof(target));
        var hud = target.FindOrAdd<HUDText>();
        hud.onEnd?.Dispose();
        (hud.duration, hud.curves, hud.onEnd, hud.wasAttached) = (duration, curves, function, true);
        hud.TakePose();
        hud.Begin();
        return hud;
    }

    /// <summary>Leaves depth and angles alone.</summary>
    public static HUDText AttachSimple(
        SceneObject? target, float duration, AnimationCurve? x, AnimationCurve? y, AnimationCurve? scale,
        AnimationCurve? alpha, LuaFunctionRef? function) =>
        Attach(target, duration, x, y, null, scale, null, null, null, alpha, function);

    public static void UpdateAll() => HudTexts.Current.Tick();

    /// <summary>Once more, from where the parent was at first.</summary>
    public void Replay()
    {
        if (target != null)
            (target.LocalPosition, target.LocalScale) = (start.Position, start.Scale);
        if (text != null)
            text.SetAlpha(1);
        Begin();
    }

    /// <summary>Nobody is told.</summary>
    public void Stop() => isOver = true;

    internal void Tick()
    {
        if (isOver)
            return;
        var now = GameClock.UnscaledTime;
        if (now - startTime > duration && lastTime - startTime > duration)
        {
            // First over, then told: the function may begin anew.
            isOver = true;
            onEnd.Run();
            return;
        }

        lastTime = now;
        Show(now - startTime);
    }

    protected override void OnEnabled() => HudTexts.Current.Add(this);

    /// <summary>Content may bring curves along.</summary>
    protected override void OnStart()
    {
        if (wasAttached)
            return;
        TakePose();
        Begin();
    }

    protected override void OnDisabled() => HudTexts.Current.Remove(this);

    protected override void OnEnded() => onEnd?.Dispose();

    void TakePose()
    {
        (target, text) = (Transform.Parent, SceneObject.FindComponent<UIMeshText>());
        if (target != null)
            start = new HudPose(target.LocalPosition, target.LocalScale, target.LocalEulerAngles);
    }

    void Begin()
    {
        (startTime, isOver) = (GameClock.UnscaledTime, false);
        Tick();
    }

    void Show(float time)
    {
        if (target != null)
            curves.Show(time, start, target);
        if (curves.Alpha != null && text != null)
            text.SetAlpha(Math.Max(0, curves.Alpha.Evaluate(time)));
    }
}
