using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Place and facing. Degrees; a yaw runs from the z axis towards the x axis.
public partial class SceneEntity
{
    internal EntityPlace Place { get; private set; }

    /// <summary>As it was set; the model follows when it is there.</summary>
    public Vector3 GetPosition() => Place.Position;

    public void SetPositionXYZ(float x, float y, float z) => SetPosition(new Vector3(x, y, z));

    public void MoveBy(Vector3 delta) => SetPosition(GetPosition() + delta);

    /// <summary>Of the model, below whatever carries it.</summary>
    public void SetLocalPosition(float x, float y, float z)
    {
        if (IsModelLoaded && Model.Root is { Parent: not null } root)
            root.LocalPosition = new Vector3(x, y, z);
    }

    /// <summary>Turns there over the next frames.</summary>
    public void SetDirection(Vector3 direction) => Place.TurnTo(direction);

    public void SetDirection(float yaw) => Place.TurnTo(yaw);

    /// <summary>Faces it at once.</summary>
    public void SetMoveDirection(Vector3 direction) => Place.Face(direction);

    /// <summary>After its angles were set: turns the model from there to where the entity looks, as a new one does by itself.</summary>
    public void ApplyDirectionYaw() => Place.ApplyYaw();

    public void RotateY(float degrees) => Rotate(Vector3.UnitY, degrees, Space.World);

    public void Rotate(Vector3 axis, float degrees, Space space)
    {
        if (IsModelLoaded)
            Place.TurnedRoot.OrNull()?.Rotate(axis, degrees, space);
    }

    public void SetEulerAngles(Vector3 angles)
    {
        if (!IsModelLoaded || Place.TurnedRoot is not { } root)
            return;
        root.EulerAngles = angles;
        Place.ForgetFacing();
    }

    public void SetLocalEulerAngles(Vector3 angles)
    {
        if (!IsModelLoaded)
            return;
        Model.Root!.LocalEulerAngles = angles;
        Place.ForgetFacing();
    }

    /// <summary>In a frame.</summary>
    public void SetTurnSpeed(float degrees) => Place.SetTurnStep(degrees);

    public Vector3 GetForward() => IsModelLoaded ? Model.Root!.Forward : Vector3.Zero;

    /// <summary>As they will be when the turn is over.</summary>
    public Vector3 GetEulerAngles() => IsModelLoaded ? Place.AnglesOf(Model.Root!) : Vector3.Zero;

    public Vector3 GetUntiltedEulerAngles() => GetEulerAngles();

    /// <summary>Times the size that the model comes with.</summary>
    public void SetScale(float scale) => Place.SetScale(scale);

    internal void SetPosition(Vector3 place) => Place.MoveTo(place);
}
