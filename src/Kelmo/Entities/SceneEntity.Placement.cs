using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Place and facing. Degrees; a yaw runs from the z axis towards the x axis.
public partial class SceneEntity
{
    const float UsualTurnStep = 15;
    const float Turned = 0.001f;
    const float ShortestDirection = 1e-5f;

    Vector3 position;
    float yaw;
    float targetYaw;
    float remainingTurn;
    float turnStep = UsualTurnStep;
    float scale = 1;

    /// <summary>
    /// What turns when the entity does: the one that it rides, unless that leaves turning to its riders.
    /// </summary>
    Transform? TurnedRoot => isRiding && !carrier!.ridersTurnSeparately ? carrier.model.Root : model.Root;

    /// <summary>As it was set; the model follows when it is there.</summary>
    public Vector3 GetPosition() => position;

    public void SetPositionXYZ(float x, float y, float z) => SetPosition(new Vector3(x, y, z));

    public void MoveBy(Vector3 delta) => SetPosition(position + delta);

    /// <summary>Of the model, below whatever carries it.</summary>
    public void SetLocalPosition(float x, float y, float z)
    {
        if (IsModelLoaded && model.Root is { Parent: not null } root)
            root.LocalPosition = new Vector3(x, y, z);
    }

    /// <summary>Turns there over the next frames.</summary>
    public void SetDirection(Vector3 direction)
    {
        if (FaceDirection(direction))
            remainingTurn = ShortTurn(targetYaw - yaw);
    }

    public void SetDirection(float yaw)
    {
        if (!IsAngle(yaw))
            return;
        targetYaw = yaw;
        remainingTurn = ShortTurn(targetYaw - this.yaw);
    }

    /// <summary>Faces it at once.</summary>
    public void SetMoveDirection(Vector3 direction)
    {
        if (!IsModelLoaded || !FaceDirection(direction))
            return;
        Turn(ShortTurn(targetYaw - yaw));
        (yaw, remainingTurn) = (targetYaw, 0);
    }

    /// <summary>Gives a new model the facing of the entity.</summary>
    public void ApplyDirectionYaw() => Turn(yaw);

    public void RotateY(float degrees) => Rotate(Vector3.UnitY, degrees, Space.World);

    public void Rotate(Vector3 axis, float degrees, Space space)
    {
        if (IsModelLoaded)
            TurnedRoot.OrNull()?.Rotate(axis, degrees, space);
    }

    public void SetEulerAngles(Vector3 angles)
    {
        if (IsModelLoaded && TurnedRoot is { } root)
            root.EulerAngles = angles;
    }

    public void SetLocalEulerAngles(Vector3 angles)
    {
        if (IsModelLoaded)
            model.Root!.LocalEulerAngles = angles;
    }

    /// <summary>In a frame.</summary>
    public void SetTurnSpeed(float degrees)
    {
        if (IsAngle(degrees))
            turnStep = degrees;
    }

    public Vector3 GetForward() => IsModelLoaded ? model.Root!.Forward : Vector3.Zero;

    /// <summary>As they will be when the turn is over.</summary>
    public Vector3 GetEulerAngles()
    {
        if (!IsModelLoaded)
            return Vector3.Zero;
        var root = model.Root!;
        return MathF.Abs(remainingTurn) <= Turned
            ? root.EulerAngles
            : Maths.ToEuler(root.Rotation * Maths.FromEuler(new Vector3(0, remainingTurn, 0)));
    }

    public Vector3 GetUntiltedEulerAngles() => GetEulerAngles();

    /// <summary>Times the size that the model comes with.</summary>
    public void SetScale(float scale)
    {
        if (!(scale > 0 && float.IsFinite(scale)))
        {
            Warn($"a scale of {scale} is refused");
            return;
        }

        this.scale = scale;
        ApplyScale();
        PutShadowOnGround();
    }

    internal void SetPosition(Vector3 place)
    {
        if (!float.IsFinite(place.X + place.Y + place.Z))
        {
            Warn($"the place {place} is refused");
            return;
        }

        position = place;
        FollowSlope();
        if (isRiding)
        {
            carrier!.SetPosition(place);
        }
        else
        {
            model.Position = place;
            PutShadowOnGround();
        }

        PlaceProjector();
    }

    /// <summary>False, after a warning, for what would make the entity turn for ever.</summary>
    bool IsAngle(float degrees)
    {
        if (float.IsFinite(degrees))
            return true;
        Warn($"an angle of {degrees} is refused");
        return false;
    }

    /// <summary>The same direction by the shorter way, from -180 to just below 180.</summary>
    static float ShortTurn(float degrees) =>
        MathF.IEEERemainder(degrees, 360) is var turn && turn == 180 ? -180 : turn;

    static float Wrapped(float degrees) => degrees > 360 ? degrees - 360 : degrees < 0 ? degrees + 360 : degrees;

    /// <summary>Only the horizontal part counts; without one nothing changes.</summary>
    bool FaceDirection(Vector3 direction)
    {
        if (!(new Vector2(direction.X, direction.Z).Length() > ShortestDirection))
            return false;
        targetYaw = MathF.Atan2(direction.X, direction.Z) * Maths.RadiansToDegrees;
        if (targetYaw < 0)
            targetYaw += 360;
        return true;
    }

    void Turn(float degrees) => TurnedRoot.OrNull()?.Rotate(Vector3.UnitY, degrees, Space.Self);

    /// <summary>After a rider has turned the model. A turn of its own goes on from there.</summary>
    void TakeFacing()
    {
        if (model.Root is not { } root)
            return;
        yaw = root.EulerAngles.Y;
        targetYaw = yaw + remainingTurn;
    }

    void UpdateTurn()
    {
        if (MathF.Abs(remainingTurn) <= Turned)
            return;
        var isLast = MathF.Abs(remainingTurn) <= turnStep;
        var turn = isLast ? remainingTurn : MathF.CopySign(turnStep, remainingTurn);
        remainingTurn -= turn;
        yaw = isLast ? targetYaw : Wrapped(yaw + turn);
        Turn(turn);
    }

    void ApplyScale()
    {
        if (model.Root is { } root)
            root.LocalScale = scale * baseScale;
    }

    void ResetPlacement()
    {
        (position, yaw, targetYaw, remainingTurn) = (Vector3.Zero, 0, 0, 0);
        (turnStep, scale, followsSlope) = (UsualTurnStep, 1, false);
    }
}
