using Kelmo.Engine;

namespace Kelmo;

/// <summary>Adds the shadows of <see cref="CharacterPlaneShadow"/> to the scene before all other passes.</summary>
sealed class PlaneShadowPass : PicturePass
{
    internal override int Order => 0;

    internal override bool Apply(RenderTexture source, RenderTexture destination)
    {
        if (ClientParts.Find<CharacterPlaneShadow>().OrNull() is { } shadow)
            shadow.Draw(SceneObject.FindComponent<Camera>()!, source, Stack.Depth!);
        return false;
    }
}
