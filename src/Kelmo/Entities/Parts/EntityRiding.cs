using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Who carries whom. Riders sit on a carrier and steer it; things are held by its bones and only follow.
/// </summary>
sealed class EntityRiding : EntityPart
{
    /// <summary>Stands a rider upright on a seat, whose z axis points up and x axis back.</summary>
    static readonly Quaternion Upright = Maths.FromEuler(new Vector3(0, -90, -90));

    readonly List<EntityRiding> carried = [];
    EntityRiding? carrier;
    Transform? formerParent;

    /// <summary>Entities that ride on this one turn themselves, not it.</summary>
    public bool RidersTurnSeparately { get; set; }

    public void Ride(SceneEntity target, Transform seat, Vector3 offset)
    {
        var root = Model.Root!;
        BindTo(target);
        Entity.Mount = target;
        target.Place.FaceLike(root);
        Model.AttachTo(seat, offset);
        root.LocalRotation = Upright;
        Entity.SetPosition(Entity.GetPosition());
        target.Model.SetLayerSkippingMarked(Model.Layer);
        Entity.Tell(static part => part.OnMounted());
    }

    /// <summary>The entity is not to be placed until <see cref="StandAlone"/>.</summary>
    public void HangOn(SceneEntity target, Transform bone, Vector3 offset)
    {
        BindTo(target);
        Model.AttachKeepRotation(bone, offset);
        Model.SetLayerExcept(target.Model.Layer, GameDefines.Current.LayerEntityEffect);
    }

    /// <summary>Ends a ride, or being held. The model goes back to where it was before.</summary>
    public void StandAlone()
    {
        var mount = Entity.Mount;
        var parent = formerParent.OrNull() ?? ObjectParkingRoots.Current.EntityModelRoot;
        mount?.Place.TakeFacing();
        carrier?.carried.Remove(this);
        (carrier, formerParent, Entity.Mount) = (null, null, null);
        if (Model.Root is not { } root)
            return;
        root.SetParent(parent);
        Entity.Place.ApplyScale();
        if (mount != null)
            Entity.Place.StandUpright();
        Entity.Tell(static part => part.OnMounted());
        Entity.SetPosition(Entity.GetPosition());
    }

    public bool IsCarriedBy(SceneEntity other)
    {
        for (var riding = this; riding != null; riding = riding.carrier)
            if (riding.Entity == other)
                return true;
        return false;
    }

    public override void OnModelLeaves()
    {
        while (carried.Count > 0)
            carried[^1].StandAlone();
        if (carrier != null)
            StandAlone();
    }

    void BindTo(SceneEntity target)
    {
        if (carrier == null)
            formerParent = Model.Root!.Parent;
        carrier?.carried.Remove(this);
        carrier = target.Use<EntityRiding>();
        carrier.carried.Add(this);
        target.Model.CarryOthers();
    }
}
