using Kelmo.Engine;

namespace Kelmo;

public partial class ClientUtil
{
    /// <summary>Shows a film of the package in the raw image of an object for as long as the object lives.</summary>
    /// <returns>True, whether there is such a film or not: it is opened in the background.</returns>
    public static bool PlayVideo(SceneObject target, string path, bool withSound = false, bool loop = true)
    {
        ArgumentNullException.ThrowIfNull(target);
        var url = StreamingAssetsPath(path);
        var video = target.AddComponent<VideoBehaviour>();
        (video.videoUrl, video.audioSound, video.loopPlay) = (url, withSound, loop);
        return true;
    }
}
