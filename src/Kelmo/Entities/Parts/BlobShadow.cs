using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The disc that lies on the ground below an entity. It is as thin as the entity.</summary>
sealed class BlobShadow : EntityPart
{
    /// <summary>How far above the ground.</summary>
    const float Lift = 0.1f;

    ModelTemplate? template;
    SceneObject? disc;
    RendererLook? look;
    bool isShown;

    /// <summary>None leaves the disc as large as it was made.</summary>
    float? size;

    /// <summary>Of the ground below.</summary>
    Vector3 up = Vector3.UnitY;

    /// <summary>From the feet of whoever stands there.</summary>
    Vector3 offset;

    /// <summary>How the carrier was turned when the disc was laid.</summary>
    Quaternion turned;

    /// <summary>Also while it is not shown.</summary>
    public SceneObject? Disc => disc.OrNull();

    /// <summary>Whatever stands on the ground: a rider does not.</summary>
    Transform? Carrier => (Entity.Mount ?? Entity).Model.Root;

    float GroundLift => Entity.Place.Scale < 2 ? Lift : Lift / Entity.Place.Scale;

    public void Show(bool show)
    {
        isShown = show;
        if (show && disc == null)
            Make();
        Refresh();
        if (show)
            Lay();
    }

    /// <summary>Beside the size of the entity. The disc may come later.</summary>
    public void SetScale(float scale)
    {
        if (scale > 0)
            size = scale;
        Resize();
    }

    /// <summary>The entity may be somebody else now.</summary>
    public override void OnModelShown()
    {
        if (disc != null && Entity.GetMonoVisible() == null)
            Report();
    }

    /// <summary>Whoever falls, or turns on a slope, would take it along into the ground.</summary>
    public override void OnLate()
    {
        if (isShown && disc != null && Carrier is { } carrier && carrier.Rotation != turned)
            Put(carrier);
    }

    /// <summary>It stays on the ground when the entity jumps.</summary>
    public override void OnMoved()
    {
        if (isShown)
            Lie(heightWithoutGround: 0);
    }

    public override void OnMounted() => Lay();

    public override void OnHidden(bool hidden) => Refresh();

    public override void OnThinned(float alpha)
    {
        if (look is { Colour: { } colour })
            look.SetTint(alpha < 1 ? colour with { A = colour.A * alpha } : null);
    }

    public override void OnEnd()
    {
        if (disc == null)
            return;
        look?.Restore();
        disc.SetActive(false);
        TemplateFactoryManager.Current.CacheInstance(template!, disc);
    }

    void Make()
    {
        var factory = TemplateFactoryManager.Current;
        template = factory.DefaultTemplate();
        if (template == null)
            return;
        disc = factory.Take(template, Entity.GetPosition());
        disc.Name = $"shadow of {Entity.GetGameId()}";
        disc.Layer = Model.Layer;
        Resize();
        if (disc.FindComponentBelow<Renderer>() is { } renderer)
            look = new RendererLook(renderer);
        if (Entity.Find<EntityLooks>() is { } looks)
            OnThinned(looks.Alpha);
        Report();
    }

    void Resize()
    {
        if (disc != null && size is { } scale)
            disc.Transform.LocalScale = new Vector3(scale);
    }

    /// <summary>The shadow of most characters tells whether they are seen.</summary>
    void Report()
    {
        if (Entity.GetKind() is EntityKind.OtherRole or EntityKind.Monster)
            Entity.Use<ScreenReporter>().Watch(disc);
    }

    void Refresh()
    {
        if (disc != null)
            disc.SetActive(isShown && !Entity.IsHidden);
    }

    void Lay()
    {
        if (disc == null)
            return;
        disc.Transform.SetParent(Carrier, keepWorld: false);
        Lie(GroundLift);
    }

    void Lie(float heightWithoutGround)
    {
        if (disc == null || Carrier is not { } carrier)
            return;
        var place = Entity.GetPosition();
        var hasGround = Ground.Find(place, out var ground);
        place.Y = hasGround ? ground.Point.Y + GroundLift : place.Y + heightWithoutGround;
        offset = place - carrier.Position;
        up = hasGround ? ground.Normal : Vector3.UnitY;
        Put(carrier);
    }

    /// <summary>As steep as the ground, and turned like the carrier, however that leans.</summary>
    void Put(Transform carrier)
    {
        turned = carrier.Rotation;
        var lying = disc!.Transform;
        lying.Position = carrier.Position + offset;
        lying.Up = up;
        lying.Rotation *= Maths.SafeNormalize(new Quaternion(0, turned.Y, 0, turned.W));
    }
}
