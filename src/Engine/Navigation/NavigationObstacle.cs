using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// A box that ways lead around. It lies along the world's axes, where its object stood when it was switched on or
/// resized.
/// </summary>
public sealed class NavigationObstacle : SwitchableComponent
{
    Vector3 size;
    NavigationBox? box;

    [Stored]
    public Vector3 Size
    {
        get => size;
        set
        {
            size = value;
            if (!IsRunning)
                return;
            OnDeactivated();
            OnActivated();
        }
    }

    private protected override void OnActivated()
    {
        box = NavigationBox.Around(Transform.Position, size);
        if (box is { } added)
            Runtime.Current.Navigation.Add(added);
    }

    private protected override void OnDeactivated()
    {
        if (box is { } added)
            Runtime.Current.Navigation.Remove(added);
        box = null;
    }
}
