namespace Kelmo.Engine;

/// <summary>Something that keeps values for shaders: a material, or a block over it.</summary>
public interface IPropertyHolder
{
    internal PropertyValues Values { get; }
}
