namespace Kelmo.Engine;

/// <summary>The byte before every stored value. Fixed by the bundle format.</summary>
internal enum ValueKind : byte
{
    None = 0,
    False = 1,
    True = 2,
    Int = 3,
    Long = 4,
    Float = 5,
    Double = 6,

    /// <summary>Index into the names.</summary>
    Text = 7,

    /// <summary>Count, then the numbers without kind bytes: vectors, colours and plain lists of numbers.</summary>
    Ints = 8,
    Floats = 9,

    /// <summary>Size in bytes, count, values.</summary>
    List = 10,

    /// <summary>Size in bytes, count, then pairs of a name's index and a value.</summary>
    Record = 11,

    /// <summary>Index of a scene object of the same template.</summary>
    SceneObject = 12,

    /// <summary>Index of a component of the same template.</summary>
    Component = 13,

    /// <summary>Index into the references of the same asset.</summary>
    Asset = 14,
}
