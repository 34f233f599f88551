namespace Kelmo.Engine;

public abstract partial class EngineObject
{
    /// <summary>A deep copy with everything below it. For a component its whole object is copied.</summary>
    public static EngineObject Copy(EngineObject original) => Copy(original, null, false);

    public static EngineObject Copy(EngineObject original, Transform? parent) => Copy(original, parent, false);

    /// <param name="keepWorld">The copy stands where the original stands, not in its place under the new parent.</param>
    public static EngineObject Copy(EngineObject original, Transform? parent, bool keepWorld)
    {
        if (original == null)
            throw new ArgumentNullException(nameof(original), "there is nothing to copy");
        var source = original as SceneObject ?? (original as Component)?.SceneObject;
        if (source is null)
            return original.Duplicate();

        parent = parent.OrNull();
        parent?.CheckTakes(source.Transform);
        var map = new CopyMap();
        var copy = ObjectCopier.Copy(source, map);
        if (keepWorld)
        {
            copy.Transform.SetPositionAndRotation(source.Transform.Position, source.Transform.Rotation);
            copy.Transform.LocalScale = source.Transform.LossyScale;
        }

        if (parent == null)
            copy.Node.MoveTo(Runtime.Current.Scenes.Active);
        else
            copy.Transform.SetParent(parent, keepWorld);
        copy.RefreshActive();
        return map.Follow(original)!;
    }

    /// <summary>A copy of an asset, for those that can be copied.</summary>
    private protected virtual EngineObject Duplicate() =>
        throw new NotSupportedException($"{this} cannot be copied");
}
