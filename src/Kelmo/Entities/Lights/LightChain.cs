using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lights along the bones of a model, which are lit one after the other and joined by lines.</summary>
sealed class LightChain : EntityPart
{
    const char Separator = '#';

    /// <summary>Seconds from one light to the next at the start.</summary>
    const float Delay = 0.1f;

    readonly EffectSpawnParams wish = new();
    readonly List<LightStep> steps = [];
    LightEffects effects;
    BoneLines? lines;
    float lineWidth;
    int count;

    /// <summary>The next to be lit. All before it are.</summary>
    int current;

    /// <summary>The next step that gets a line to the one before; 0 until there are lines.</summary>
    int joined;

    /// <param name="bones">Their names; a step whose bone is missing stays dark.</param>
    /// <param name="stepCount">Later ones are never the next to be lit.</param>
    public void Start(string? bones, in LightEffects newEffects, float width, int startStep, int stepCount)
    {
        End();
        if (string.IsNullOrEmpty(bones) || !newEffects.IsComplete || startStep == -1 || stepCount == 0)
        {
            Entity.Warn("a chain of lights needs bones, five effects, a first step and a number of steps");
            return;
        }

        (effects, lineWidth, count, current) = (newEffects, width, stepCount, startStep);
        foreach (var name in bones.Split(Separator))
            steps.Add(new LightStep { Bone = Model.FindBone(name) });
        if (steps.TrueForAll(static step => step.Bone == null))
        {
            Entity.Warn($"it has none of the bones {bones} for a chain of lights");
            End();
            return;
        }

        lines = new SceneObject("Lines of a chain").AddComponent<BoneLines>();
        lines.Transform.SetParent(ObjectParkingRoots.Current.EntityModelRoot);
        for (var i = 0; i < steps.Count; i++)
        {
            var state = i < current ? LightState.Lit : i == current ? LightState.Next : LightState.Dark;
            Change(steps[i], state, i * Delay);
            if (i > 0)
                steps[i].Link = Add(steps[i], effects.Link, EffectKind.StaticFx);
        }
    }

    /// <summary>Lights everything before the step. There is no way back.</summary>
    public void GoTo(int step)
    {
        if (step < current)
            Entity.Warn($"its chain of lights is at {current} and does not go back to {step}");
        if (step <= current)
            return;
        for (var i = 0; i < Math.Min(step, steps.Count); i++)
        {
            if (steps[i].State == LightState.Lit)
                continue;
            Add(steps[i], effects.Activate, EffectKind.PlayOnceFx);
            Change(steps[i], LightState.Lit);
        }

        if (step >= 0 && step < Math.Min(count, steps.Count))
            Change(steps[step], LightState.Next);
        current = step;
    }

    public void End()
    {
        foreach (var step in steps)
        {
            Entity.RemoveStaticEffect(step.Light);
            Entity.RemoveStaticEffect(step.Link);
        }

        steps.Clear();
        joined = 0;
        if (lines != null)
            EngineObject.DestroyNow(lines.SceneObject);
        lines = null;
    }

    /// <summary>Lines appear when all are loaded, each when the chain has come so far.</summary>
    public override void OnFrame()
    {
        if (steps.Count == 0)
            return;
        if (joined == 0 && steps.TrueForAll(static step => step.Link is not { IsLoaded: false }))
            PrepareLines();
        for (; joined > 0 && joined < steps.Count && joined <= current; joined++)
            if (steps[joined] is { Line: { } line, Bone: { } bone } && steps[joined - 1].Bone is { } before)
                lines!.Join(line, bone, before);
    }

    public override void OnModelLeaves() => End();

    void PrepareLines()
    {
        joined = 1;
        foreach (var step in steps)
        {
            if (step.Link == null)
                continue;
            step.Line = step.Link.GetNode().OrNull()?.FindComponentBelow<LineRenderer>(inactive: true);
            if (step.Line == null)
                Entity.Warn($"the effect {effects.Link} has no line to join lights");
            else
                (step.Line.InWorldSpace, step.Line.PointCount, step.Line.StartWidth, step.Line.EndWidth) =
                    (true, 0, lineWidth, lineWidth);
        }
    }

    void Change(LightStep step, LightState state, float delay = 0)
    {
        Entity.RemoveStaticEffect(step.Light);
        step.State = state;
        step.Light = Add(step, effects.Of(state), EffectKind.StaticFx, delay);
    }

    EntityEffect? Add(LightStep step, string? effect, EffectKind kind, float delay = 0)
    {
        if (step.Bone == null)
            return null;
        wish.Reset();
        (wish.mEffectName, wish.mKind, wish.mDelay, wish.mIgnoreBudget) = (effect, kind, delay, true);
        wish.mAttachInfo.Set(EffectAttachMode.UserBone, step.Bone.Name, Vector3.Zero);
        return Entity.AddEffect(wish);
    }
}
