using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// A copy of an effect's template, with those of its parts that play. It plays again and again, as long as nobody changes
/// it for good.
/// </summary>
sealed partial class EffectInstance
{
    const float ShortestLife = 0.01f;

    readonly SceneObject original;
    readonly List<Particles> particles = [];
    readonly List<(Animator Animator, float Speed)> animators = [];
    readonly List<(Animation Animation, AnimationWrapMode Mode)> animations = [];
    readonly List<Renderer> renderers = [];
    readonly List<(MeshFilter Filter, Mesh? Mesh)> meshes = [];
    readonly List<Rigidbody> bodies = [];
    readonly List<NcEffectBehaviour> behaviours = [];
    readonly List<EffectChangeTrans> groundParts = [];

    /// <summary>They wait for the next time that the effect plays.</summary>
    readonly List<SceneObject> ended = [];

    EffectInstance(SceneObject original, SceneObject node, EffectOrigin origin)
    {
        (this.original, Node, Origin) = (original, node, origin);
        EffectTree.Each<Component>(node, Add);
        foreach (var behaviour in behaviours)
            behaviour.OnMade(this);
    }

    public SceneObject Node { get; }

    public EffectOrigin Origin { get; }

    /// <summary>Which details are left out, also in effects that it attaches.</summary>
    public EffectHideLevel HideLevel { get; private set; } = EffectHideLevel.NotHide;

    /// <summary>Some of its parts have left it and are still to be seen.</summary>
    public bool HasPartsAway
    {
        get
        {
            foreach (var behaviour in behaviours)
                if (behaviour != null && behaviour.IsAway)
                    return true;
            return false;
        }
    }

    /// <summary>It is on its own and never plays again: whatever ends is destroyed.</summary>
    public bool IsFree { get; private set; }

    /// <summary>Somebody has told it to throw no more particles.</summary>
    public bool IsQuiet { get; private set; }

    public bool IsPutAway => Node.Transform.Parent == EffectManager.Current.ParkedRoot;

    /// <summary>It has its place, and has not ended.</summary>
    public bool IsPlaying => Node is { OwnActive: true } && Node != null;

    /// <summary>Inactive, until it gets its place.</summary>
    public static EffectInstance Make(SceneObject original, in EffectOrigin origin)
    {
        var node = (SceneObject)EngineObject.Copy(original, EffectManager.Current.ParkedRoot);
        node.SetActive(false);
        return new EffectInstance(original, node, origin);
    }

    public static bool EndsByItself(SceneObject effect) => effect.FindComponent<NcAutoDestruct>() is { m_fLifeTime: > 0 };

    /// <summary>Of the template itself, or of what was prepared of it.</summary>
    public bool ComesFrom(SceneObject template) => Origin.Template == template || original == template;

    /// <summary>It comes from the template, or something has attached it that does.</summary>
    public bool IsPartOf(SceneObject template)
    {
        for (var around = this; around != null; around = around.Origin.Maker)
            if (around.ComesFrom(template))
                return true;
        return false;
    }

    /// <summary>
    /// Where a part comes from; whatever is not part of the effect is its own original. Only good as long as no part has moved.
    /// </summary>
    public SceneObject? FindOriginal(SceneObject? part)
    {
        if (part == null || !part.Transform.IsChildOf(Node.Transform))
            return part;
        return part == Node ? original
            : FindOriginal(part.Transform.Parent!.SceneObject)!.Transform.GetChild(part.Transform.GetSiblingIndex()).SceneObject;
    }

    /// <summary>Before it is shown. Other details than before may be left out.</summary>
    public void HideDetails(EffectHideLevel level)
    {
        HideLevel = level;
        var names = EffectManager.Current;
        if (level > EffectHideLevel.HideMiddleLevel)
        {
            SwitchBelow(names.mHighDetailSuffix, on: true, deep: false);
            SwitchBelow(names.mMiddleDetailSuffix, on: true, deep: false);
        }
        else
        {
            SwitchBelow(names.mHighDetailSuffix, on: false);
            if (level == EffectHideLevel.HideMiddleLevel)
                SwitchBelow(names.mMiddleDetailSuffix, on: false);
        }

        SwitchBelow(names.mMarkedChildSuffix, on: false);
    }

    /// <summary>Switches all parts whose names end so.</summary>
    /// <param name="deep">Not only those directly below the root.</param>
    public void SwitchBelow(string? suffix, bool on, bool deep = true)
    {
        if (!string.IsNullOrEmpty(suffix))
            SwitchBelow(Node.Transform, suffix, on, deep);
    }

    /// <summary>As a copy that another effect has placed.</summary>
    public void Appear(SceneObject owner, float speed, EffectHideLevel level)
    {
        SceneObjectUtil.SetLayerRecursive(Node, owner.Layer, GameDefines.Current.LayerUI2);
        HideDetails(level);
        SetSpeed(speed);
        foreach (var behaviour in behaviours)
            behaviour.OnPlaced(owner);
        Switch(on: true);
        if (Node.Transform.Parent == owner.Transform)
            FollowGround(owner.Transform.Position, isAttached: true);
    }

    /// <summary>Lets it be seen, or no longer.</summary>
    public void Switch(bool on)
    {
        if (on && !Node.OwnActive)
            behaviours.ForEach(static behaviour => behaviour.OrNull()?.OnAppearing());
        Node.SetActive(on);
        if (!on)
            TellHidden();
    }

    public void TellHidden() => behaviours.ForEach(static behaviour => behaviour.OrNull()?.OnHidden());

    /// <summary>Switches everything off that has not left it. What has fades.</summary>
    public void LeaveParts()
    {
        if (Node.FindComponent<NcDetachParent>() is { IsAway: true } away)
            away.Leave();
        else
            Node.SetActive(false);
    }

    /// <summary>From now on it is on its own, and lasts as long as something in it plays.</summary>
    public void SetFree()
    {
        IsFree = true;
        if (!EndsByItself(Node))
            EffectTree.Use<NcAutoDestruct>(Node).m_fLifeTime = Math.Max(Measure(), ShortestLife);
    }

    /// <summary>For good. Parts that have left it fade first.</summary>
    public void End()
    {
        if (Node.FindComponent<NcDetachParent>() is { IsAway: true } away)
        {
            IsFree = true;
            away.Leave();
        }
        else
        {
            EngineObject.DestroyNow(Node);
        }
    }

    /// <summary>
    /// Puts it away and back into the state of its template. False when something else about it was changed: then it cannot
    /// play again.
    /// </summary>
    public bool PutAway()
    {
        Node.Transform.SetParent(EffectManager.Current.ParkedRoot, keepWorld: false);
        foreach (var behaviour in behaviours)
            if (behaviour != null)
                behaviour.OnPutAway();
        if (original == null)
            return false;
        Node.Name = original.Name;
        IsQuiet = false;
        ended.Clear();
        RestoreParts();
        RestoreTree(Node.Transform, original.Transform);
        var isUnchanged = ObjectComparer.IsAsNew(original, Node);
        Node.SetActive(false);
        return isUnchanged;
    }

    /// <summary>A part that was added stands behind those that the effect came with.</summary>
    static void RestoreTree(Transform used, Transform own)
    {
        used.SceneObject.SetActive(own.SceneObject.OwnActive);
        used.SceneObject.Layer = own.SceneObject.Layer;
        used.LocalPosition = own.LocalPosition;
        used.LocalRotation = own.LocalRotation;
        used.LocalScale = own.LocalScale;
        for (var i = Math.Min(used.ChildCount, own.ChildCount) - 1; i >= 0; i--)
            RestoreTree(used.GetChild(i), own.GetChild(i));
    }

    static void SwitchBelow(Transform root, string suffix, bool on, bool deep)
    {
        for (var i = 0; i < root.ChildCount; i++)
        {
            var child = root.GetChild(i);
            if (child.SceneObject.Name.EndsWith(suffix, StringComparison.Ordinal))
                child.SceneObject.SetActive(on);
            if (deep)
                SwitchBelow(child, suffix, on, deep);
        }
    }

    void Add(Component component)
    {
        switch (component)
        {
            case ParticleSystem system:
                particles.Add(new Particles(system, system.Loop, system.Emitting, system.PlaybackSpeed));
                break;
            case Animator animator:
                animators.Add((animator, animator.Speed));
                break;
            case Animation animation:
                animations.Add((animation, animation.WrapMode));
                break;
            case Renderer renderer:
                renderers.Add(renderer);
                break;
            case MeshFilter filter:
                meshes.Add((filter, filter.SharedMesh));
                break;
            case Rigidbody body:
                bodies.Add(body);
                break;
            case NcEffectBehaviour behaviour:
                behaviour.Effect = this;
                behaviours.Add(behaviour);
                break;
            case EffectChangeTrans part:
                groundParts.Add(part);
                break;
        }
    }

    void RestoreParts()
    {
        foreach (var part in particles)
            if (part.System != null)
                (part.System.Loop, part.System.Emitting, part.System.PlaybackSpeed) = (part.Loops, part.Emits, part.Speed);
        foreach (var (animator, speed) in animators)
        {
            if (animator == null)
                continue;
            animator.Speed = speed;
            animator.WriteDefaults();
        }

        foreach (var (animation, mode) in animations)
        {
            if (animation == null)
                continue;
            animation.Stop();
            animation.WrapMode = mode;
            animation.WriteDefaults();
        }

        foreach (var renderer in renderers)
            if (renderer != null)
                renderer.SetPropertyBlock(null);
        foreach (var (filter, mesh) in meshes)
            if (filter != null && !ReferenceEquals(filter.SharedMesh, mesh))
                filter.SharedMesh = mesh;
        foreach (var body in bodies)
            if (body != null)
                (body.Velocity, body.AngularVelocity) = (Vector3.Zero, Vector3.Zero);
    }

    /// <summary>A system with the settings that it came with.</summary>
    readonly record struct Particles(ParticleSystem System, bool Loops, bool Emits, float Speed);
}
