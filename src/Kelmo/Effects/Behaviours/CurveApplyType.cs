namespace Kelmo;

/// <summary>What a curve of an effect changes.</summary>
public enum CurveApplyType
{
    NONE = 0,

    /// <summary>Metres from where the object stands.</summary>
    POSITION = 1,

    /// <summary>Degrees from how the object is turned.</summary>
    ROTATION = 2,

    /// <summary>1 doubles the object's size.</summary>
    SCALE = 3,

    /// <summary>From the material's colour to that of the curve.</summary>
    MATERIAL_COLOR = 4,

    /// <summary>How fast a texture scrolls.</summary>
    TEXTUREUV = 5,

    /// <summary>Of all vertices, between the two colours of the curve.</summary>
    MESH_COLOR = 6,
}
