using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// The shadow of one entity: a camera at the light's place draws its shape, about thirty times a second, and a projector
/// throws that on the ground.
/// </summary>
public sealed class CharacterShadow : ScriptComponent
{
    const float Interval = 1f / 30;
    const int SmallestPicture = 4, LargestPicture = 4096;

    static readonly int Shape = Shader.PropertyId("_Shape");
    static readonly int Look = Shader.PropertyId("_Look");

    /// <summary>Kept for scripts.</summary>
    public float m_targetForward;

    Camera? eye;
    Projector? projector;
    Material? material;
    RenderTexture? picture;
    HeldEntity held;
    Vector3 offset;
    Colour colour = new(0.5f, 0.5f, 0.5f);
    Vector2 look = new(-0.01f, 0.005f);
    float size = 2;
    float farClip = 10;
    float aspect = 1;
    int width = 512;
    int cullingMask;
    int receivers = -1;
    float next;

    /// <summary>Layers whose shape is drawn. -1 until the shadow has begun, like the receivers.</summary>
    public int CullingMask
    {
        get => eye == null ? -1 : cullingMask;
        set => cullingMask = value;
    }

    /// <summary>Layers on which the shadow falls, whatever the name says.</summary>
    public int IgnoreLayers
    {
        get => projector == null ? -1 : receivers;
        set => receivers = value;
    }

    public static CharacterShadow Current => ClientParts.Component<CharacterShadow>();

    /// <param name="textureWidth">Of the shape, in pixels.</param>
    /// <param name="shift">Moves the shadow up or down on its slide; the slide's height is 1.</param>
    /// <param name="softness">Of the edges, in the same measure.</param>
    /// <param name="range">Metres around the entity; below 0.1 its size decides.</param>
    public void EnableShadow(
        SceneEntity entity, float farClip = 10, int textureWidth = 512, float shift = 0, float softness = 0, float range = 0)
    {
        ArgumentNullException.ThrowIfNull(entity);
        (held, Enabled, this.farClip, look) = (new HeldEntity(entity), true, farClip, new Vector2(shift, softness));
        size = range < 0.1f ? Math.Max(5, entity.GetHeight() * 1.1f) : range;
        (width, aspect) = (textureWidth, Math.Max(entity.GetAspect(), 0.6f));
        if (entity.GetModelTransform() != null)
            entity.SetBlobShadow(false);
        ShadowGround.Prepare();
    }

    /// <summary>Nothing happens without an entity.</summary>
    /// <param name="offset">Of the light from the entity's middle.</param>
    public void SetOffsetAndColor(Vector3 offset, Colour colour)
    {
        if (held.Living != null)
            (this.offset, this.colour) = (offset, colour);
    }

    /// <summary>The disc instead.</summary>
    public void UseBlobShadow(SceneEntity? entity)
    {
        if (entity == null)
            return;
        (held, Enabled) = (new HeldEntity(entity), false);
        entity.SetBlobShadow(true);
    }

    /// <summary>The disc goes, too.</summary>
    public void DisableShadow()
    {
        Enabled = false;
        if (held.Root != null)
            held.Living!.SetBlobShadow(false);
    }

    protected override void OnStart()
    {
        var slide = new SceneObject("Character shadow", typeof(Camera), typeof(Projector));
        slide.Transform.SetParent(Transform, false);
        eye = slide.FindComponent<Camera>()!;
        (eye.Enabled, eye.Orthographic, eye.NearClip) = (false, true, 0.1f);
        (eye.ClearMode, eye.BackgroundColour) = (ClearMode.Colour, Colour.Clear);
        eye.SetReplacementShader(ScreenShaders.WhiteShape, "");
        projector = slide.FindComponent<Projector>()!;
        material = new Material(ScreenShaders.Find(nameof(CharacterShadow)));
        (projector.Orthographic, projector.NearClip, projector.Material) = (true, 0.1f, material);
    }

    protected override void OnLate()
    {
        if (eye == null || projector == null)
            return;
        projector.Enabled = held.Root != null;
        if (held.Root is not { } root)
            return;
        Place(root.Position, eye, projector);
        if (GameClock.Time < next)
            return;
        next = Math.Max(next + Interval, GameClock.Time);
        Draw(eye);
    }

    protected override void OnDisabled()
    {
        if (projector != null)
            projector.Enabled = false;
        EngineObject.DestroyNow(picture, assets: true);
        (picture, next) = (null, 0);
    }

    protected override void OnDestroyed() => EngineObject.DestroyNow(material, assets: true);

    void Place(Vector3 feet, Camera eye, Projector projector)
    {
        var middle = feet + new Vector3(0, held.Living!.GetHeight() * 0.5f, 0);
        eye.Transform.Position = middle + offset;
        eye.Transform.LookAt(middle);
        (eye.OrthographicSize, eye.FarClip, eye.Aspect, eye.CullingMask) = (size, farClip, aspect, cullingMask);
        (projector.OrthographicSize, projector.FarClip, projector.Aspect) = (size, farClip, aspect);
        projector.IgnoreLayers = ~receivers;
        var material = projector.Material!;
        material.SetColour(ShaderRegistry.ColorId, colour);
        material.SetVector(Look, new Vector4(look, 0, 0));
    }

    void Draw(Camera eye)
    {
        var pixels = Math.Clamp(width, SmallestPicture, LargestPicture);
        var height = Math.Clamp((int)(pixels / aspect), SmallestPicture, LargestPicture);
        if (picture == null)
            picture = new RenderTexture(pixels, height, 0, RenderFormat.Rgb565) { Name = "Character shadow" };
        picture.Descriptor = picture.Descriptor with { Width = pixels, Height = height };
        eye.TargetTexture = picture;
        eye.Render();
        material!.SetTexture(Shape, picture);
    }
}
