namespace Kelmo;

/// <summary>
/// One side of an entity, with data of its own. It is made when it is first used and ends with the model; the next one
/// finds nothing of it, so it only takes back what it has done to others.
/// </summary>
abstract class EntityPart
{
    protected SceneEntity Entity { get; private set; } = null!;

    protected ModelObject Model => Entity.Model;

    /// <summary>Once a frame, whether there is a model or not.</summary>
    public virtual void OnFrame()
    {
    }

    /// <summary>Late in each frame: nothing moves any more before it is drawn.</summary>
    public virtual void OnLate()
    {
    }

    /// <summary>There is a model: the first one, or another in its place.</summary>
    public virtual void OnModelShown()
    {
    }

    /// <summary>The model goes, to the next entity or for ever. It must look as it came.</summary>
    public virtual void OnModelLeaves()
    {
    }

    /// <summary>The entity has another place or size.</summary>
    public virtual void OnMoved()
    {
    }

    /// <summary>It mounts another entity, or stands on its own feet again.</summary>
    public virtual void OnMounted()
    {
    }

    public virtual void OnHidden(bool hidden)
    {
    }

    /// <param name="alpha">From 0, not to be seen, to 1.</param>
    public virtual void OnThinned(float alpha)
    {
    }

    /// <summary>The last call, after the model's end.</summary>
    public virtual void OnEnd()
    {
    }

    internal void Join(SceneEntity entity) => Entity = entity;
}
