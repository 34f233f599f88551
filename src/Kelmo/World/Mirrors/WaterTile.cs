using Kelmo.Engine;

namespace Kelmo;

/// <summary>A surface that shows a mirrored scene.</summary>
public sealed class WaterTile : ScriptComponent
{
    /// <summary>At first the one on this object.</summary>
    public PlanarReflection? reflection;

    /// <summary>At first the main camera.</summary>
    public Camera? mainCamera;

    protected override void OnStart()
    {
        if (reflection == null)
            reflection = this.FindComponent<PlanarReflection>();
        if (mainCamera == null)
            mainCamera = Camera.Main;
    }

    protected override void OnLate()
    {
        if (reflection != null && mainCamera != null)
            reflection.RenderFor(mainCamera);
    }
}
