using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelmo.Engine;

/// <summary>Up to four bones that move one vertex. The weights add up to 1.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 4)]
public struct BoneWeight(ushort bone0, ushort bone1, ushort bone2, ushort bone3, Vector4 weights)
{
    public ushort Bone0 = bone0;
    public ushort Bone1 = bone1;
    public ushort Bone2 = bone2;
    public ushort Bone3 = bone3;
    public Vector4 Weights = weights;

    public BoneWeight(int bone) : this((ushort)bone, 0, 0, 0, Vector4.UnitX)
    {
    }
}
