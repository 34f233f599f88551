namespace Kelmo.Engine;

/// <summary>One draw: the same for meshes, skins, canvases, particles, lines and trails.</summary>
internal struct DrawItem
{
    public Geometry Geometry;

    /// <summary>None draws in a colour that nobody can miss.</summary>
    public Material? Material;

    public PropertyBlock? Block;

    /// <summary>What <see cref="CameraDraw.AddObject(in System.Numerics.Matrix4x4)"/> gave.</summary>
    public int Object;

    /// <summary>None uses that of the shader's pass.</summary>
    public StencilState? Stencil;

    /// <summary>None uses that of the material. The draws of a canvas share one, so that they keep their order.</summary>
    public int? Queue;

    /// <summary>What <see cref="CameraDraw.AddClip"/> gave; 0 clips nothing.</summary>
    public short Clip;

    /// <summary>What does not fall on it.</summary>
    public LightParts WithoutLights;

    /// <summary>Casts shadows from its back, too.</summary>
    public bool IsOpen;

    /// <summary>Place of the shader's pass, set when the item is added.</summary>
    internal byte Pass;

    internal bool IsMirrored;

    /// <summary>What <see cref="CameraDraw.Source"/> was.</summary>
    internal int Source;
    internal Shader Shader;
    internal ShaderProgram Program;
}
