using System.Globalization;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Photographs the scene without its panels: to show it first, then, if the player likes it, to keep it as a file. There is
/// one photograph at a time, and everything that shows it shows the latest.
/// </summary>
public class ScreenshotHelper : Singleton<ScreenshotHelper>
{
    const int LongestSide = 4096;

    /// <summary>Names count the seconds from here on the player's own clock.</summary>
    static readonly DateTime Origin = new(1970, 1, 1, 8, 0, 0);

    Texture2D? photograph;

    internal static string Folder => ClientPaths.PersistentPath("screenshots");

    /// <summary>By the main camera unless another is given. Sides in pixels.</summary>
    internal void Capture(RawImage? image, Camera? camera, int width, int height)
    {
        if (image == null || (camera.OrNull() ?? Camera.Main) is not { } eye)
            return;
        Take(eye, Math.Clamp(width, 1, LongestSide), Math.Clamp(height, 1, LongestSide));
        image.Texture = photograph;
    }

    /// <returns>The name of the file, without its folder; empty when nothing was photographed.</returns>
    internal string Save()
    {
        if (photograph == null)
            return "";
        var seconds = (long)(DateTime.Now - Origin).TotalSeconds;
        var name = string.Create(CultureInfo.InvariantCulture, $"{photograph.Width}_{photograph.Height}_{seconds}.png");
        Directory.CreateDirectory(Folder);
        File.WriteAllBytes(Path.Combine(Folder, name), photograph.EncodePng());
        return name;
    }

    /// <summary>Takes only names as <see cref="Save"/> gives them.</summary>
    internal static void Delete(string? name)
    {
        if (!PathGuard.IsFileName(name))
            ClientLog.Info("\"{0}\" is no screenshot", name);
        else if (Directory.Exists(Folder))
            File.Delete(Path.Combine(Folder, name!));
    }

    /// <summary>Whether it has the same proportions: otherwise everybody would look thin or fat.</summary>
    static bool Fits(RenderTexture shown, int width, int height) =>
        MathF.Abs((float)shown.Width / shown.Height * height / width - 1) < 0.01f;

    void Take(Camera eye, int width, int height)
    {
        var picture = RenderTexture.GetTemporary(width, height, 24, samples: Quality.AntiAliasing);
        if (eye.SceneObject.FindComponent<PostRenderEffect>() is { LastFrame: { } shown } && Fits(shown, width, height))
        {
            Graphics.Blit(shown, picture);
        }
        else
        {
            var usual = eye.TargetTexture;
            eye.TargetTexture = picture;
            eye.Render();
            eye.TargetTexture = usual;
        }

        if (photograph == null)
            photograph = new Texture2D(width, height, TextureFormat.Rgb24, mipChain: false) { Name = "Screenshot" };
        photograph.Resize(width, height);
        var active = RenderTexture.Active;
        RenderTexture.Active = picture;
        photograph.ReadPixels(new Rect(0, 0, width, height), 0, 0);
        RenderTexture.Active = active;
        photograph.Apply();
        RenderTexture.ReleaseTemporary(picture);
    }
}
