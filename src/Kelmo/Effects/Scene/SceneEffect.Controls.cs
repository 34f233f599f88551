using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// What scripts do to the effect. Without one nothing happens.
public partial class SceneEffect
{
    /// <summary>True also while it is loading, and without an effect.</summary>
    public bool IsPlaceholder()
    {
        if (effect == null)
            ClientLog.Warning("There is no effect that could be a placeholder.");
        return effect?.IsPlaceholder ?? true;
    }

    public EffectHideLevel GetHideLevel()
    {
        if (effect == null)
            ClientLog.Warning("Without an effect there are no details to hide.");
        return effect?.HideLevel ?? EffectHideLevel.NotHide;
    }

    public SceneObject? GetNode() => effect?.Node;

    public SceneObject? GetEffectNode() => GetNode();

    public Vector3 GetPosition() => effect?.Position ?? Vector3.Zero;

    /// <summary>For places on the map, whose z axis points the other way.</summary>
    public void SetPositionXYZ(Vector3 position) => SetPositionXYZ(position.X, position.Y, position.Z);

    public void SetPositionXYZ(float x, float y, float z)
    {
        if (effect != null)
            effect.Position = new Vector3(x, y, -z);
    }

    public void SetLocalPosition(Vector3 position)
    {
        if (effect?.Root is { } root)
            root.LocalPosition = position;
    }

    public void SetLocalPosition(float x, float y, float z) => SetLocalPosition(new Vector3(x, y, z));

    /// <summary>Time passes for hidden effects, too. One that hides when it has played plays anew when it is shown.</summary>
    public void SetHidden(bool hidden)
    {
        if (hidden && playMode == SceneEffectPlayMode.PlayOnceHide)
            Stop();
        else
            effect?.SetHidden(hidden);
    }

    public void SetYaw(float degrees) => effect?.SetEulerAngles(new Vector3(0, degrees, 0));

    /// <summary>About its own axis.</summary>
    public void RotateY(float degrees) => effect?.Rotate(Vector3.UnitY, degrees, Space.Self);

    public void Rotate(Vector3 axis, float degrees, Space space) => effect?.Rotate(axis, degrees, space);

    public void LookAt(Vector3 point, bool rootOnly) => effect?.LookAt(point, rootOnly);

    /// <summary>Times its size of now.</summary>
    public void SetScale(float factor) => effect?.Ask(shown =>
    {
        shown.Node.Transform.LocalScale *= factor;
        shown.ScaleParticles(factor);
    });

    /// <summary>Draws a bolt to a point.</summary>
    public void SetLinkTarget(Vector3 point) => effect?.Link(null, point, Vector3.Zero);

    /// <summary>Draws a bolt to something that moves.</summary>
    public void SetLinkTarget(Transform? target, Vector3 offset) => effect?.Link(target, Vector3.Zero, offset);

    /// <param name="segments">Points a metre; 0 keeps the look.</param>
    public void SetLinkTarget(Vector3 point, Colour colour, float width, int segments, float noise) =>
        SetLinkTarget(point, colour, width, width, segments, noise);

    public void SetLinkTarget(Vector3 point, Colour colour, float startWidth, float endWidth, int segments, float noise) =>
        effect?.Link(null, point, Vector3.Zero, new(colour, startWidth, endWidth, segments, noise));

    public void SetLinkTarget(Transform? target, Vector3 offset, Colour colour, float width, int segments, float noise) =>
        SetLinkTarget(target, offset, colour, width, width, segments, noise);

    public void SetLinkTarget(
        Transform? target, Vector3 offset, Colour colour, float startWidth, float endWidth, int segments, float noise) =>
        effect?.Link(target, Vector3.Zero, offset, new(colour, startWidth, endWidth, segments, noise));
}
