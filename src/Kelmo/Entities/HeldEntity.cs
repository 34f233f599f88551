using Kelmo.Engine;

namespace Kelmo;

/// <summary>An entity that somebody follows for long. When it has ended, whoever has its place now is not it.</summary>
readonly struct HeldEntity(SceneEntity? entity)
{
    readonly int managerId = entity?.GetManagerId() ?? 0;

    public SceneEntity? Living => entity != null && entity.GetManagerId() == managerId ? entity : null;

    /// <summary>None until there is a model.</summary>
    public Transform? Root => Living?.GetModelTransform().OrNull();
}
