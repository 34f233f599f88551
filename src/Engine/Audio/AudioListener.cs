namespace Kelmo.Engine;

/// <summary>
/// The ears: sounds in the world are heard from this object. The one that was switched on last counts.
/// </summary>
public sealed class AudioListener : SwitchableComponent
{
    /// <summary>Sounds are heard from the main camera instead, while there is one.</summary>
    public bool FollowsMainCamera { get; set; }

    internal Transform Ears => FollowsMainCamera && Camera.Main is { } camera ? camera.Transform : Transform;

    private protected override void OnActivated() => Runtime.Current.Audio.Listeners.Add(this);

    private protected override void OnDeactivated() => Runtime.Current.Audio.Listeners.Remove(this);
}
