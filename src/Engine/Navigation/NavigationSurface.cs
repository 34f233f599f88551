namespace Kelmo.Engine;

/// <summary>Brings the ground for walkers along with a scene. Of several the last one switched on counts.</summary>
public sealed class NavigationSurface : SwitchableComponent
{
    NavigationMesh? mesh;

    [Stored]
    public NavigationMesh? Mesh
    {
        get => mesh.OrNull();
        set
        {
            if (IsRunning)
                OnDeactivated();
            mesh = value;
            if (IsRunning)
                OnActivated();
        }
    }

    private protected override void OnActivated()
    {
        if (Mesh is { } ground)
            Runtime.Current.Navigation.Enter(ground);
    }

    private protected override void OnDeactivated()
    {
        if (mesh is not null)
            Runtime.Current.Navigation.Leave(mesh);
    }
}
