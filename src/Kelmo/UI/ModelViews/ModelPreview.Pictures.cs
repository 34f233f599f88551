using System.Numerics;
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo;

// Pictures behind the models.
public sealed partial class ModelPreview
{
    [NonSerialized] public List<UILib.RawImage>? rawImages = [];

    /// <summary>The downloaded files that pictures show.</summary>
    readonly Dictionary<UILib.RawImage, string> files = [];

    List<UILib.RawImage> Pictures => rawImages ?? throw new InvalidOperationException("the preview has no pictures any more");

    /// <param name="position">From the middle of the screen.</param>
    public UILib.RawImage CreateRawImage(Texture2D? texture, Vector3 size, Vector3 position)
    {
        var pictures = Pictures;
        var picture = new SceneObject("Picture", typeof(UiRect)) { Layer = UIConstants.UILayer };
        picture.Transform.SetParent(Rig.Canvas.Transform, false);
        picture.Transform.LocalPosition = position;
        var image = picture.AddComponent<UILib.RawImage>();
        image.Texture = texture;
        image.UiRect.SetSize(UiAxis.Horizontal, size.X);
        image.UiRect.SetSize(UiAxis.Vertical, size.Y);
        pictures.Add(image);
        return image;
    }

    /// <summary>A texture of the UI. Nothing is seen until it has come.</summary>
    /// <param name="onLoaded">Called once, when the picture shows it.</param>
    public UILib.RawImage CreateRawImageByName(
        string bundle, string asset, Vector3 size, Vector3 position, LuaFunctionRef? onLoaded)
    {
        ClientLog.Info("A preview shows {0} of {1}", asset, bundle);
        var image = CreateRawImage(null, size, position);
        UIResManager.Current.RequestTexture(null, image, bundle, asset, null, null, request =>
        {
            if (request.Target == null)
            {
                onLoaded?.Dispose();
                return;
            }

            image.Texture = request.asset as Texture;
            onLoaded.RunOnce();
        });
        return image;
    }

    /// <summary>A picture file of the package or one that is still to be downloaded. Nothing is seen until it has come.</summary>
    /// <param name="fileName">Without folder and ending.</param>
    public UILib.RawImage CreateDownloadedRawImage(string fileName, Vector3 size, Vector3 position)
    {
        var image = CreateRawImage(null, size, position);
        UIResManager.Current.LoadDownloadedTexture(image, PackageLayout.Image(fileName), request =>
        {
            if (image != null && rawImages?.Contains(image) == true)
                (image.Texture, files[image]) = (request.Texture, request.Path);
            else
                UIResManager.Current.ReleaseTextureRef(request.Path);
        });
        return image;
    }

    public void RemoveRawImage(UILib.RawImage? image)
    {
        if (image != null && Pictures.Remove(image))
            Destroy(image);
    }

    public void ClearRawImages()
    {
        foreach (var image in Pictures)
            Destroy(image);
        Pictures.Clear();
    }

    void Destroy(UILib.RawImage image)
    {
        if (image != null)
            DestroyNow(image.SceneObject);
        if (files.Remove(image!, out var file))
            UIResManager.Current.ReleaseTextureRef(file);
    }
}
