namespace Kelmo.Generators;

/// <summary>Compared by text, so that an unchanged class costs nothing while somebody types elsewhere.</summary>
sealed class GeneratedType(string className, int depth, string source) : IEquatable<GeneratedType>
{
    public string ClassName => className;

    /// <summary>How many classes it derives from: bases are registered first.</summary>
    public int Depth => depth;

    public string Source => source;

    public bool Equals(GeneratedType? other) => other != null && other.Source == source && other.Depth == depth;

    public override bool Equals(object? other) => Equals(other as GeneratedType);

    public override int GetHashCode() => source.GetHashCode();
}
