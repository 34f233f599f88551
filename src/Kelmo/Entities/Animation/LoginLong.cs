using Kelmo.Engine;

namespace Kelmo;

/// <summary>Plays the default clip of the animation on its object at once and again every 20 seconds.</summary>
public sealed class LoginLong : ScriptComponent
{
    const float Interval = 20;

    public void PlayAnimation() => SceneObject.FindComponent<Animation>().OrNull()?.Play();

    protected override void OnStart() => CallRepeatedly(nameof(PlayAnimation), 0, Interval);
}
