using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Where an entity stands, how it is turned and how large it is, from its first day to its last. Degrees; a yaw runs
/// from the z axis towards the x axis.
/// </summary>
sealed class EntityPlace(SceneEntity entity)
{
    const float Turned = 0.001f;
    const float ShortestDirection = 1e-5f;

    float yaw;
    float targetYaw;
    float remainingTurn;
    float turnStep = 15;
    bool followsSlope;
    bool hasFacing;

    /// <summary>As it was set; the model follows when it is there.</summary>
    public Vector3 Position { get; private set; }

    public float Scale { get; private set; } = 1;

    /// <summary>
    /// What turns when the entity does: the one that it rides, unless that leaves turning to its riders.
    /// </summary>
    public Transform? TurnedRoot =>
        entity.Mount is { } mount && !mount.Find<EntityRiding>()!.RidersTurnSeparately ? mount.Model.Root : Root;

    Transform? Root => entity.Model.Root;

    public void MoveTo(Vector3 place)
    {
        if (!float.IsFinite(place.X + place.Y + place.Z))
        {
            entity.Warn($"the place {place} is refused");
            return;
        }

        Position = place;
        if (followsSlope && Root is { } root)
            GroundSlope.Follow(root, place);
        if (entity.Mount is { } mount)
            mount.SetPosition(place);
        else
            entity.Model.Position = place;
        entity.Tell(static part => part.OnMoved());
    }

    /// <summary>Times the size that the model comes with.</summary>
    public void SetScale(float scale)
    {
        if (!(scale > 0 && float.IsFinite(scale)))
        {
            entity.Warn($"a scale of {scale} is refused");
            return;
        }

        Scale = scale;
        ApplyScale();
        entity.Tell(static part => part.OnMoved());
    }

    public void ApplyScale()
    {
        if (Root is { } root)
            root.LocalScale = Scale * entity.Figure.BaseScale;
    }

    public void SetFollowsSlope(bool on)
    {
        if (followsSlope && !on && Root is { } root)
            root.EulerAngles = new Vector3(0, root.EulerAngles.Y, 0);
        followsSlope = on;
    }

    /// <summary>In a frame.</summary>
    public void SetTurnStep(float degrees)
    {
        if (IsAngle(degrees))
            turnStep = degrees;
    }

    /// <summary>Turns there over the next frames.</summary>
    public void TurnTo(Vector3 direction)
    {
        if (FaceDirection(direction))
            remainingTurn = ShortTurn(targetYaw - yaw);
    }

    public void TurnTo(float newYaw)
    {
        if (!IsAngle(newYaw))
            return;
        targetYaw = newYaw;
        remainingTurn = ShortTurn(targetYaw - yaw);
    }

    public void Face(Vector3 direction)
    {
        if (!FaceDirection(direction))
            return;
        Turn(ShortTurn(targetYaw - yaw));
        (yaw, remainingTurn) = (targetYaw, 0);
    }

    /// <summary>Gives a new model the size and the facing of the entity.</summary>
    public void TakeModel()
    {
        ApplyScale();
        hasFacing = false;
        ApplyYaw();
    }

    /// <summary>Turns the model to where the entity looks, once after each time that its angles were set.</summary>
    public void ApplyYaw()
    {
        if (!hasFacing)
            Turn(yaw);
        hasFacing = true;
    }

    /// <summary>From now on the model stands as scripts have put it.</summary>
    public void ForgetFacing() => hasFacing = false;

    public void StandUpright()
    {
        if (Root is { } root)
            root.EulerAngles = new Vector3(0, yaw, 0);
    }

    /// <summary>From now on a rider says where it looks: it turns no further by itself.</summary>
    public void FaceLike(Transform rider)
    {
        remainingTurn = 0;
        Root!.EulerAngles = rider.EulerAngles;
        TakeFacing();
    }

    /// <summary>After a rider has turned the model. A turn of its own goes on from there.</summary>
    public void TakeFacing()
    {
        if (Root is not { } root)
            return;
        yaw = root.EulerAngles.Y;
        targetYaw = yaw + remainingTurn;
    }

    /// <summary>As they will be when the turn is over.</summary>
    public Vector3 AnglesOf(Transform root) => MathF.Abs(remainingTurn) <= Turned
        ? root.EulerAngles
        : Maths.ToEuler(root.Rotation * Maths.FromEuler(new Vector3(0, remainingTurn, 0)));

    /// <summary>Once a frame, while there is a model.</summary>
    public void GoOnTurning()
    {
        if (MathF.Abs(remainingTurn) <= Turned)
            return;
        var isLast = MathF.Abs(remainingTurn) <= turnStep;
        var turn = isLast ? remainingTurn : MathF.CopySign(turnStep, remainingTurn);
        remainingTurn -= turn;
        yaw = isLast ? targetYaw : Wrapped(yaw + turn);
        Turn(turn);
    }

    /// <summary>The same direction by the shorter way, from -180 to just below 180.</summary>
    static float ShortTurn(float degrees) =>
        MathF.IEEERemainder(degrees, 360) is var turn && turn == 180 ? -180 : turn;

    static float Wrapped(float degrees) => degrees > 360 ? degrees - 360 : degrees < 0 ? degrees + 360 : degrees;

    /// <summary>False, after a warning, for what would make the entity turn for ever.</summary>
    bool IsAngle(float degrees)
    {
        if (float.IsFinite(degrees))
            return true;
        entity.Warn($"an angle of {degrees} is refused");
        return false;
    }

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
}
