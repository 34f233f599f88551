using System.Runtime.CompilerServices;

namespace Kelmo.Engine;

/// <summary>What a clip does to a number of some component.</summary>
/// <param name="property">For instance "Intensity", or "Colour.A".</param>
internal class ValueTrack(string path, Type component, string property, AnimationCurve curve)
{
    public string Path => path;

    public Type Component => component;

    public string Property => property;

    public long HeldBytes => curve.Length * Unsafe.SizeOf<Keyframe>();

    public virtual float Length => curve.Length > 0 ? curve[curve.Length - 1].Time : 0;

    public virtual float Sample(float time) => curve.Evaluate(time);

    public bool IsSame(string otherPath, Type otherComponent, string otherProperty) =>
        path == otherPath && component == otherComponent
            && property.Equals(otherProperty, StringComparison.OrdinalIgnoreCase);
}
