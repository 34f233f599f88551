using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Leaves a splash on the water when a trigger is touched. It sits on who may go into the water.</summary>
public sealed class RippleCreator : ScriptComponent
{
    const float SplashSeconds = 2;

    public SceneObject? SplashEffect;

    protected override void OnTriggerEnter(Collider other)
    {
        ClientLog.Warning("{0} touches {1}", SceneObject.Name, other.SceneObject.Name);
        var place = Transform.Position;
        if (SplashEffect == null || WaterSurface.HeightAt(place.X, place.Z) is not { } water)
            return;
        ClientLog.Warning("{0} makes a splash", SceneObject.Name);
        var splash = (SceneObject)EngineObject.Copy(SplashEffect);
        splash.Transform.SetPositionAndRotation(place with { Y = water }, Quaternion.Identity);
        splash.SetActive(true);
        EngineObject.Destroy(splash, SplashSeconds);
    }
}
