using Kelmo.Engine;

namespace Kelmo;

/// <summary>Changes the whole picture of the camera beside it; several work in the order in which they were added.</summary>
public abstract class CameraEffect : ScreenEffect
{
    protected sealed override void OnPicture(RenderTexture source, RenderTexture destination) => Apply(source, destination);
}
