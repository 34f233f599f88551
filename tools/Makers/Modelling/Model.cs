namespace Kelmo.Makers;

/// <summary>What becomes one glTF file. The material's name stands for a material description of the game.</summary>
internal sealed record Model(string Name, string Material, Shape[] Shapes, Rig? Rig = null, Clip[]? Clips = null);
