using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>
/// Draws its material once more over every solid surface in its box, like a lantern slide: marks and soft shadows on
/// uneven ground. Shaders find the place on the slide with <c>_Projector</c>: x and y from 0 to 1, z along the way.
/// </summary>
public class Projector : SwitchableComponent
{
    [Stored]
    public bool Orthographic { get; set; }

    /// <summary>Half the height of an orthographic projector's box.</summary>
    [Stored]
    public float OrthographicSize { get; set; } = 10;

    [Stored]
    public float FieldOfView { get; set; } = 60;

    [Stored]
    public float Aspect { get; set; } = 1;

    [Stored]
    public float NearClip { get; set; } = 0.1f;

    [Stored]
    public float FarClip { get; set; } = 100;

    /// <summary>One bit for each layer that stays clean.</summary>
    [Stored]
    public int IgnoreLayers { get; set; }

    [Stored]
    public Material? Material { get; set; }

    internal PropertyBlock Values { get; } = new();

    internal void Project(CameraDraw draw, RenderScene scene)
    {
        if (Material == null)
            return;
        var (width, height) = (OrthographicSize * Aspect, OrthographicSize);
        var projection = Orthographic
            ? Maths.Orthographic(-width, width, -height, height, NearClip, FarClip)
            : Maths.Perspective(FieldOfView, Aspect, NearClip, FarClip);
        var slide = Maths.ViewOf(Transform.Position, Transform.Rotation) * projection;
        var toFraction = Matrix.CreateScale(0.5f) * Matrix.CreateTranslation(new Vector3(0.5f));
        Values.SetMatrix("_Projector", slide * toFraction);
        draw.Projector = this;
        scene.CollectAgain(draw, new Frustum(slide), ~IgnoreLayers);
        draw.Projector = null;
    }

    private protected override void OnActivated() => Runtime.Current.Rendering.Projectors.Add(this);

    private protected override void OnDeactivated() => Runtime.Current.Rendering.Projectors.Remove(this);
}
