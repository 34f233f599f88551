namespace Kelmo.Engine;

/// <summary>Data for shaders that compute. Materials keep it; the shaders there are read textures instead.</summary>
public sealed class GpuBuffer
{
    public string Name { get; set; } = "";

    public override string ToString() => Name;
}
