using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Shows an entity within a panel. The entity stands far below the scene, where a camera of the view's own draws it into a
/// texture; a raw image shows that. The camera begins within the model, so it has to be placed.
/// </summary>
public sealed class ModelView
{
    const float Sight = 60;

    /// <summary>A game may bring a picture of this name: the darker, the clearer the views that take their shape from it.</summary>
    const string Shape = "model_view";

    readonly int managerId;
    readonly int width;
    readonly int height;
    readonly float fieldOfView;
    readonly Colour background;
    readonly bool isShaped;

    HeldEntity held;
    Vector3 angles;
    string animation = "";
    Camera? camera;
    RenderTexture? texture;
    Material? material;
    UILib.RawImage? image;
    DragLuaListener? dragListener;
    bool isDragged;

    /// <summary>For views that the manager does not know. Parameters as there.</summary>
    /// <param name="position">Nothing else may be within sight.</param>
    public ModelView(
        SceneEntity entity, Vector3 position, int width, int height, float fieldOfView, bool copyModel,
        bool transparentBackground, bool materialKeyword = false)
    {
        ArgumentNullException.ThrowIfNull(entity);
        (managerId, Place, this.fieldOfView, isShaped) = (entity.GetManagerId(), position, fieldOfView, materialKeyword);
        (this.width, this.height) = (Math.Max(width, 1), Math.Max(height, 1));
        background = transparentBackground ? Colour.Clear : Colour.Black;
        Bind(entity);
    }

    /// <summary>Where the entity stands.</summary>
    internal Vector3 Place { get; }

    /// <summary>None when the entity has ended, whoever uses its place now.</summary>
    SceneObject? Model => held.Living?.GetModelNode();

    public Camera? GetCamera() => camera.OrNull();

    /// <summary>That of the image, for handlers of the script's own. From now on nothing behind the image is dragged by it.</summary>
    public DragLuaListener? GetDragListener()
    {
        if (image != null)
            dragListener = DragLuaListener.Get(image);
        return dragListener.OrNull();
    }

    /// <summary>The image takes the size of the view.</summary>
    /// <param name="enableDrag">Lets players turn the entity.</param>
    public void BindRawImage(UILib.RawImage? image, bool enableDrag)
    {
        if (image == null)
        {
            ClientLog.Warning("There is no image that could show the model");
            return;
        }

        this.image = image;
        (image.Texture, image.Material) = (texture, material);
        image.UiRect.SetSize(UiAxis.Horizontal, width);
        image.UiRect.SetSize(UiAxis.Vertical, height);
        if (!enableDrag)
            return;
        dragListener = image.SceneObject.FindOrAdd<DragLuaListener>();
        (dragListener.onBeginDragHandler, dragListener.onDragHandler, dragListener.onEndDragHandler) =
            (OnBeginDrag, OnDrag, OnEndDrag);
    }

    /// <summary>Puts the camera there, counted from the entity's feet.</summary>
    public void SetModelOffset(Vector3 offset)
    {
        if (camera != null && Model is { } model)
            camera.Transform.Position = model.Transform.Position + offset;
    }

    /// <param name="offset">Moves the camera from where it is.</param>
    /// <param name="farClip">Other views begin 60 metres away.</param>
    public void SetCameraTransform(Vector3 offset, Vector3 eulerAngles, float farClip)
    {
        if (camera == null)
            return;
        camera.Transform.Position += offset;
        camera.Transform.LocalEulerAngles = eulerAngles;
        camera.FarClip = farClip;
    }

    /// <summary>While it is off, the image shows what was drawn last.</summary>
    public void SetCameraEnabled(bool enable)
    {
        if (camera != null)
            camera.Enabled = enable;
    }

    /// <summary>False when the entity has no such animation.</summary>
    public bool PlayAnimation(string name, AnimationWrapMode wrapMode)
    {
        if (Model == null)
            return false;
        var entity = held.Living!;
        entity.PlayAnimation(name, wrapMode, CrossFadeMode.Default, 0);
        if (!(entity.GetAnimationLength(name) > 0))
            return false;
        animation = name;
        return true;
    }

    /// <summary>Of the box on the image that touches hit.</summary>
    public void SetHitBox(Vector3 centre, Vector3 size)
    {
        if (image == null)
            ClientLog.Warning("A view has no hit box before it has an image");
        else if (image.FindComponent<BoxCollider>() is { } box)
            (box.Size, box.Centre) = (size, centre);
    }

    /// <summary>
    /// Shows what has become of the entity, turned as it was and with the last animation. False when it is gone.
    /// </summary>
    public bool RebindEntity()
    {
        if (EntityManager.Current.GetEntity(managerId) is not { } entity)
            return false;
        Bind(entity);
        entity.SetEulerAngles(angles);
        if (animation.Length > 0)
            PlayAnimation(animation, AnimationWrapMode.Loop);
        return true;
    }

    public void OnBeginDrag(PointerEvent? pointer) => isDragged = true;

    public void OnEndDrag(PointerEvent? pointer) => isDragged = false;

    /// <summary>One degree for each pixel.</summary>
    public void OnDrag(PointerEvent? pointer)
    {
        if (!isDragged || Model is not { } model)
            return;
        ArgumentNullException.ThrowIfNull(pointer);
        held.Living!.RotateY(-pointer.Delta.X);
        angles = model.Transform.EulerAngles;
    }

    /// <summary>Ends the view. The entity stays where it is.</summary>
    public void Clear()
    {
        held = default;
        if (dragListener != null && dragListener.onDragHandler == OnDrag)
            (dragListener.onBeginDragHandler, dragListener.onDragHandler, dragListener.onEndDragHandler) = (null, null, null);

        // The next figure in the image may be one that nobody turns.
        if (dragListener is { IsNeeded: false })
            EngineObject.DestroyNow(dragListener);
        dragListener = null;
        ReleaseAll();
    }

    /// <summary>Lets go of everything but the entity; <see cref="RebindEntity"/> makes it anew, for an image to be bound.</summary>
    public void ReleaseAll()
    {
        if (image != null && image.Texture == texture)
            (image.Texture, image.Material) = (null, null);
        if (camera != null)
            EngineObject.DestroyNow(camera.SceneObject);
        EngineObject.DestroyNow(texture, assets: true);
        EngineObject.DestroyNow(material, assets: true);
        (image, camera, texture, material) = (null, null, null, null);
    }

    /// <summary>Ends the view if it is one of the manager's.</summary>
    public void Remove() => ModelViewManager.Current.Remove(this);

    void Bind(SceneEntity entity)
    {
        if (entity.GetModelNode() is not { } model)
            return;
        held = new HeldEntity(entity);
        SceneObjectUtil.SetLayerRecursive(model, GameDefines.Current.LayerModelView, GameDefines.Current.LayerEntityEffect);
        entity.SetPosition(Place);
        if (material == null)
            material = MakeMaterial();
        if (material == null)
            return;
        if (texture == null)
            texture = MakeTexture();
        if (camera == null)
            camera = MakeCamera(model.Transform.Position);
    }

    Material? MakeMaterial()
    {
        var made = ScreenShaders.MaterialOf(ScreenShaders.Find(nameof(ModelView)));
        if (isShaped && made != null && BundleAssetHelper.LoadOptionalImage(Shape) is { } shape)
        {
            shape.WrapMode = TextureWrapMode.Clamp;
            made.SetTexture(ShaderRegistry.EffectTexId, shape);
        }

        return made;
    }

    RenderTexture MakeTexture()
    {
        var (columns, rows) = ModelViewTexture.Measure(width, height);
        return new RenderTexture(columns, rows, 24) { Name = "Model view" };
    }

    Camera MakeCamera(Vector3 position)
    {
        var made = new SceneObject("Model view").AddComponent<Camera>();

        // Panels outlive scenes.
        EngineObject.Keep(made.SceneObject);
        (made.Transform.Position, made.Transform.LocalEulerAngles) = (position, new Vector3(0, 180, 0));
        (made.FieldOfView, made.Aspect, made.FarClip) = (fieldOfView, (float)width / height, Sight);
        (made.ClearMode, made.BackgroundColour, made.TargetTexture) = (ClearMode.Colour, background, texture);
        return made;
    }
}
