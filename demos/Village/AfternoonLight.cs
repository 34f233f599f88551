using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>A picture pass over everything the camera drew: warm light, cool shadows, dark corners.</summary>
public sealed class AfternoonLight : ScriptComponent
{
    Material? material;

    protected override void OnCreated() =>
        material = new Material(ShaderHost.ReadEmbedded(typeof(AfternoonLight).Assembly, "Afternoon.shader"));

    protected override void OnPicture(RenderTexture source, RenderTexture destination) =>
        Graphics.Blit(source, destination, material!, 0);
}
