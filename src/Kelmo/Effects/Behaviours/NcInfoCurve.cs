using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>What one curve does to its object.</summary>
[Stored]
public sealed class NcInfoCurve
{
    public bool m_bEnabled = true;

    /// <summary>A clip of that name is not played: the curve takes its place.</summary>
    public string m_CurveName = "";

    /// <summary>Over the time of the animation, from 0 to 1.</summary>
    public AnimationCurve m_AniCurve = new();

    public CurveApplyType m_ApplyType = CurveApplyType.POSITION;

    /// <summary>
    /// For x, y, z and w whether the curve acts on them. For places and rotations the fourth means the axes of the world, for
    /// colours alpha.
    /// </summary>
    public bool[] m_bApplyOption = [false, false, false, true];

    /// <summary>Colours everything below the object too.</summary>
    public bool m_bRecursively;

    /// <summary>A factor on the curve's values, except for colours.</summary>
    public float m_fValueScale = 1;

    public Vector4 m_FromColor = Vector4.One;
    public Vector4 m_ToColor = Vector4.One;

    /// <summary>For authors alone, like the next one.</summary>
    public int m_nTag;

    public int m_nSortGroup;
}
