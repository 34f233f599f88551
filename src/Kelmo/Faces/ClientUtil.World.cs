using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// What is seen in the world and on the screen.
public partial class ClientUtil
{
    /// <summary>Where the entity stands for itself, whatever its model does.</summary>
    public static void GetEntityPosition(SceneEntity? entity, out float x, out float y, out float z) =>
        Split(entity?.GetPosition() ?? default, out x, out y, out z);

    /// <summary>For scenes that are entered from now on; switched off, it also dries the present one.</summary>
    public static void SetWetWeather(bool wet) => WetWeather.IsOn = wet;

    /// <summary>Lets an object show the mirrored main role; off, no object does.</summary>
    /// <param name="pixels">On each side of the mirrored picture; 0 leaves it as it is.</param>
    public static void SetPlaneReflection(bool on, int pixels, string? objectName)
    {
        var reflection = PlaneReflection.GetOrCreate();
        if (on)
        {
            reflection.RegisterMaterial(objectName);
            reflection.SetTextureSize(pixels);
        }

        reflection.Enabled = on;
    }

    /// <summary>Shows a film of the package in the raw image of an object, until the next one there or its end.</summary>
    /// <returns>True, whether there is such a film or not: it is opened in the background.</returns>
    public static bool PlayVideo(SceneObject target, string path, bool withSound = false, bool loop = true)
    {
        ArgumentNullException.ThrowIfNull(target);
        var url = StreamingAssetsPath(path);
        var video = target.AddComponent<VideoBehaviour>();
        (video.videoUrl, video.audioSound, video.loopPlay) = (url, withSound, loop);
        return true;
    }

    public static Vector2 GetUIReferenceResolution() => UIConstants.ReferenceResolution;
}
