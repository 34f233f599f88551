using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// What scripts do to the effect. Without one nothing happens.
public partial class EntityEffect
{
    public SceneObject? GetNode() => effect?.Node;

    /// <summary>An effect that has not started yet goes on waiting when it is shown again.</summary>
    public void SetHidden(bool hidden) => effect?.SetHidden(hidden);

    public void Rotate(Vector3 axis, float degrees, Space space)
    {
        TurnBack();
        effect?.Rotate(axis, degrees, space);
        HoldRotation();
    }

    /// <summary>About its own axis.</summary>
    public void RotateY(float degrees) => Rotate(Vector3.UnitY, degrees, Space.Self);

    public void SetYaw(float degrees)
    {
        effect?.SetEulerAngles(new Vector3(0, degrees, 0));
        HoldRotation();
    }

    public void LookAt(Vector3 point, bool rootOnly) => effect?.LookAt(point, rootOnly);

    /// <summary>Of particles, times their size of now; of the whole effect only where it was left behind.</summary>
    public void SetScale(float scale) => effect?.Ask(shown =>
    {
        if (place.mMode is EffectAttachMode.Spawn or EffectAttachMode.SpawnNoPerspective or EffectAttachMode.SpawnNoRotation)
            shown.Node.Transform.LocalScale = new Vector3(scale);
        shown.ScaleParticles(scale);
    });

    /// <summary>Draws a bolt to a point.</summary>
    public void SetLinkTarget(Vector3 point) => effect?.Link(null, point, Vector3.Zero);

    /// <summary>Draws a bolt to something that moves.</summary>
    public void SetLinkTarget(Transform? target, Vector3 offset) => effect?.Link(target, Vector3.Zero, offset);

    /// <param name="segments">Points a metre; 0 keeps the look.</param>
    public void SetLinkTarget(Vector3 point, Colour colour, float width, int segments, float noise) =>
        effect?.Link(null, point, Vector3.Zero, new(colour, width, width, segments, noise));

    public void SetLinkTarget(Transform? target, Vector3 offset, Colour colour, float width, int segments, float noise) =>
        effect?.Link(target, Vector3.Zero, offset, new(colour, width, width, segments, noise));

    void HoldRotation()
    {
        if (place.mMode == EffectAttachMode.UserBoneNoRotation && effect?.Root is { } root)
            fixedRotation = root.EulerAngles;
    }
}
