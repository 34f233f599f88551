/*
 * Compiles and links shader sources, and passes values to the programs made of them. Link looks in
 * programs first; otherwise it attaches both stages, puts the new program into use, has Uniforms
 * list its inputs, and stores the result. The field program remembers which one the driver uses,
 * so that repeated calls to Use send nothing. OpenGL gives uniforms to the program in use, so Use
 * must come before SetUniform.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

internal sealed unsafe partial class GraphicsDevice
{
    /// <summary>
    /// Both whole source texts form the key. A pair that failed is not stored, and is compiled
    /// again when next asked for.
    /// </summary>
    readonly Dictionary<(string Vertex, string Fragment), LinkedProgram> programs = [];
    uint program;

    /// <summary>Compiles both sources, or finds what was made of the same ones before.</summary>
    /// <exception cref="ShaderException">The compiler refused; the message is the compiler's own.</exception>
    public LinkedProgram Link(string vertex, string fragment)
    {
        if (programs.TryGetValue((vertex, fragment), out var known))
            return known;
        var id = gl.CreateProgram();
        try
        {
            Attach(id, ShaderType.VertexShader, vertex);
            Attach(id, ShaderType.FragmentShader, fragment);
            gl.LinkProgram(id);
            if (gl.GetProgram(id, ProgramPropertyARB.LinkStatus) == 0)
                throw new ShaderException(gl.GetProgramInfoLog(id).Trim());
        }
        catch (ShaderException)
        {
            // Frees the attached stages as well, since Attach has marked them for deletion. The
            // program was not in use yet, so the field needs no change.
            gl.DeleteProgram(id);
            throw;
        }

        // Uniforms sets the units of shared samplers, which would go to another program if this
        // one were not in use.
        Use(id);
        var linked = new LinkedProgram(id, Uniforms(id));
        programs.Add((vertex, fragment), linked);
        return linked;
    }

    public void Use(LinkedProgram wanted) => Use(wanted.Id);

    public void SetUniform(int location, int value) => gl.Uniform1(location, value);

    /// <summary>
    /// Sends as many components as the kind has; kinds without a case of their own send all four.
    /// </summary>
    public void SetUniform(int location, UniformKind kind, Vector4 value)
    {
        switch (kind)
        {
            case UniformKind.Integer:
                gl.Uniform1(location, Maths.ToInt32(value.X));
                break;
            case UniformKind.Number:
                gl.Uniform1(location, value.X);
                break;
            case UniformKind.Vector2:
                gl.Uniform2(location, value.X, value.Y);
                break;
            case UniformKind.Vector3:
                gl.Uniform3(location, value.X, value.Y, value.Z);
                break;
            default:
                gl.Uniform4(location, value.X, value.Y, value.Z, value.W);
                break;
        }
    }

    public void SetUniform(int location, ReadOnlySpan<float> values)
    {
        fixed (float* data = values)
            gl.Uniform1(location, (uint)values.Length, data);
    }

    public void SetUniform(int location, ReadOnlySpan<Vector4> values)
    {
        // The count is in vectors, not floats: three vectors give 3, though twelve floats are
        // read.
        fixed (Vector4* data = values)
            gl.Uniform4(location, (uint)values.Length, (float*)data);
    }

    public void SetUniform(int location, ReadOnlySpan<Matrix> values)
    {
        // Not transposed: the rows of System.Numerics, which multiplies row vectors, become the
        // shader's columns, so there the same transform is matrix times vector.
        fixed (Matrix* data = values)
            gl.UniformMatrix4(location, (uint)values.Length, false, (float*)data);
    }

    /// <summary>
    /// Null keeps an input of another type out of the list that Uniforms makes.
    /// </summary>
    static UniformKind? Kind(UniformType type) => type switch
    {
        UniformType.Float => UniformKind.Number,
        UniformType.Int or UniformType.Bool => UniformKind.Integer,
        UniformType.FloatVec2 => UniformKind.Vector2,
        UniformType.FloatVec3 => UniformKind.Vector3,
        UniformType.FloatVec4 => UniformKind.Vector4,
        UniformType.FloatMat4 => UniformKind.Matrix,
        UniformType.Sampler2D => UniformKind.Texture,
        UniformType.SamplerCube => UniformKind.Cube,
        _ => null,
    };

    /// <summary>The compiled stage lives as long as its program.</summary>
    void Attach(uint id, ShaderType kind, string source)
    {
        var stage = gl.CreateShader(kind);
        gl.AttachShader(id, stage);
        // Deletion waits while the stage is attached, so a failed compile leaves just the program
        // to delete.
        gl.DeleteShader(stage);
        gl.ShaderSource(stage, source);
        gl.CompileShader(stage);
        if (gl.GetShader(stage, ShaderParameterName.CompileStatus) == 0)
            throw new ShaderException(gl.GetShaderInfoLog(stage).Trim());
    }

    void Use(uint id)
    {
        if (program == id)
            return;
        program = id;
        gl.UseProgram(id);
    }

    void BindBlock(uint id, string name, uint number)
    {
        var block = gl.GetUniformBlockIndex(id, name);
        if (block != uint.MaxValue)
            gl.UniformBlockBinding(id, block, number);
    }

    /// <summary>Fixes the numbers of the shared blocks and lists everything else.</summary>
    List<Uniform> Uniforms(uint id)
    {
        BindBlock(id, "Camera", CameraBlock);
        BindBlock(id, "_LightBlock", LightsBlock);
        var found = new List<Uniform>();
        var count = gl.GetProgram(id, ProgramPropertyARB.ActiveUniforms);
        for (var i = 0; i < count; i++)
        {
            var name = gl.GetActiveUniform(id, (uint)i, out var size, out var type);
            // Members of uniform blocks have no location and get -1, so the check below leaves
            // them out. An array is reported by its first element, with its length in size:
            // Points[0] of 8 is listed as Points.
            var location = gl.GetUniformLocation(id, name);
            // Buffer and shadow samplers read from fixed units, set once here, so they are not
            // listed.
            if (type == UniformType.SamplerBuffer)
                gl.Uniform1(location, ObjectsUnit);
            else if (type == UniformType.Sampler2DShadow)
                gl.Uniform1(location, ShadowsUnit);
            else if (location >= 0 && Kind(type) is { } kind)
                found.Add(new Uniform(name.Replace("[0]", ""), kind, location, size));
        }

        return found;
    }
}
