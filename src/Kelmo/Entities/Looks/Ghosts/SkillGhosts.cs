using Kelmo.Engine;

namespace Kelmo;

/// <summary>A row of copies before an entity, each at a later moment of its animation. They fade together.</summary>
sealed class SkillGhosts : PassingLook
{
    GhostGroup? ghosts;
    float alpha;
    float lifeTime;
    float fadeTime;
    float interval;
    float elapsed;

    /// <param name="newInterval">Seconds from one copy to the next.</param>
    /// <param name="distance">From one copy to the next, in metres.</param>
    public void Start(float newAlpha, int count, float seconds, float fadeSeconds, float newInterval, float distance)
    {
        Stop();
        (alpha, lifeTime, fadeTime, interval, elapsed) = (newAlpha, seconds, fadeSeconds, newInterval, 0);
        if (count is < 1 or > GhostGroup.Most)
            Entity.Warn($"it gets no row of {count} copies");
        else if (Entity.Figure.CopyModel() is { } puppet)
            Lay(puppet, count, distance);
    }

    public override void OnModelLeaves()
    {
        base.OnModelLeaves();
        TakeOff();
    }

    protected override bool GoOn()
    {
        elapsed += GameClock.FrameTime;
        if (!(elapsed < lifeTime))
            return false;
        for (var i = 0; i < ghosts!.Shown.Count; i++)
            ghosts.Shown[i].Show(!Entity.IsHidden && !(elapsed < interval * i));
        var left = lifeTime - elapsed;
        ghosts.SetAlpha(left < fadeTime ? alpha * left / fadeTime : alpha);
        return true;
    }

    protected override void TakeOff()
    {
        ghosts?.End();
        ghosts = null;
    }

    /// <summary>All at once, to be shown one after the other.</summary>
    /// <param name="puppet">Takes the poses, and ends.</param>
    void Lay(SceneObject puppet, int count, float distance)
    {
        var name = Entity.GetCurrentAnimationName();
        var model = new ModelObject();
        model.SetNode(puppet);
        if (name.Length > 0 && model.Animator is { } animator)
        {
            ghosts = new GhostGroup(Model, static material =>
                material.Shader = ShaderRegistry.Current.GetReplacementShader(material.Shader));
            var (posed, root) = (ghosts.Shape.Of(model), Model.Root!);
            (puppet.Transform.Rotation, puppet.Transform.LocalScale) = (root.Rotation, root.LossyScale);
            for (var i = 1; i <= count; i++)
            {
                puppet.Transform.Position = root.Position + root.Forward * distance * i;
                animator.Play(name, normalisedTime: (float)i / (count + 2));
                animator.Advance(0);
                ghosts.Add(posed).Show(false);
            }

            Begin();
        }

        EngineObject.DestroyNow(puppet);
    }
}
