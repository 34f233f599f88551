using Kelmo.Engine;

namespace Kelmo;

/// <summary>A surface that shows a mirrored scene.</summary>
public sealed class WaterTile : ScriptComponent
{
    /// <summary>At first the one on this object.</summary>
    public PlanarReflection? reflection;

    /// <summary>Without one, the main camera of each moment.</summary>
    public Camera? mainCamera;

    protected override void OnStart()
    {
        if (reflection == null)
            reflection = this.FindComponent<PlanarReflection>();
    }

    /// <summary>The camera may come later than the scene, and go before it.</summary>
    protected override void OnLate()
    {
        if (reflection != null && (mainCamera.OrNull() ?? Camera.Main) is { } eye)
            reflection.RenderFor(eye);
    }
}
