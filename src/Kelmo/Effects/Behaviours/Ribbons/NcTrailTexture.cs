using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A ribbon with a texture where its object has been. The renderer of the object says what it is made of.</summary>
public sealed class NcTrailTexture : NcEffectBehaviour
{
    const int MostSubdivisions = 32;

    static readonly PropertyBlock scratch = new();

    /// <summary>Seconds before the ribbon begins.</summary>
    public float m_fDelayTime;

    /// <summary>Seconds in which it grows; 0 is without end.</summary>
    public float m_fEmitTime;

    /// <summary>It goes on growing for one lifetime more.</summary>
    public bool m_bSmoothHide = true;

    /// <summary>Seconds that each piece of it stays.</summary>
    public float m_fLifeTime = 0.7f;

    /// <summary>From the object's place to the other edge.</summary>
    public BillboardAxis m_TipAxis = BillboardAxis.AXIS_BACK;

    /// <summary>Width in metres, of an object in its own size.</summary>
    public float m_fTipSize = 1;

    /// <summary>The object is in the middle of the ribbon, not at its edge.</summary>
    public bool m_bCenterAlign;

    public bool m_UvFlipHorizontal;
    public bool m_UvFlipVirtical;

    /// <summary>Points that are fainter at the object.</summary>
    public int m_nFadeHeadCount = 2;

    /// <summary>Points that are fainter at the other end.</summary>
    public int m_nFadeTailCount = 2;

    /// <summary>From the object to the end.</summary>
    public Colour[] m_Colors = [];

    /// <summary>Factors on the width, likewise.</summary>
    public float[] m_SizeRates = [];

    /// <summary>Curves lead from point to point, not lines.</summary>
    public bool m_bInterpolation;

    /// <summary>Only so many points from the object on.</summary>
    public int m_nMaxSmoothCount = 10;

    /// <summary>Into how many pieces the way between two points is cut.</summary>
    public int m_nSubdivisions = 4;

    /// <summary>Metres: nearer to the last point there is no new one.</summary>
    public float m_fMinVertexDistance = 0.2f;

    /// <summary>Further away there always is.</summary>
    public float m_fMaxVertexDistance = 10;

    /// <summary>Degrees: between these distances there is one when the way bends more.</summary>
    public float m_fMaxAngle = 3;

    /// <summary>The object ends with its ribbon.</summary>
    public bool m_bAutoDestruct;

    readonly RibbonPath path = new();
    Renderer? renderer;
    RibbonMesh? ribbon;
    float lifetime;
    float width;

    float EndTime => m_fEmitTime > 0
        ? Math.Max(m_fDelayTime, 0) + m_fEmitTime + (m_bSmoothHide ? lifetime : 0)
        : float.PositiveInfinity;

    internal override float PlayTime(int level) => m_fEmitTime > 0
        ? Math.Max(m_fDelayTime, 0) + m_fEmitTime + Math.Max(m_fLifeTime, 0) * (m_bSmoothHide ? 2 : 1)
        : 0;

    protected override void Begin()
    {
        path.Clear();
        (path.LeastDistance, path.MostDistance, path.MostAngle) = (m_fMinVertexDistance, m_fMaxVertexDistance, m_fMaxAngle);
        (lifetime, width) = (Amount(m_fLifeTime, nameof(m_fLifeTime)), Amount(m_fTipSize, nameof(m_fTipSize)));
        renderer = SceneObject.FindComponent<Renderer>();
        if (renderer == null || renderer.SharedMaterial == null)
            Complain("it has no material");
    }

    /// <summary>Late, when whatever carries the object has moved; not in the frame in which it begins.</summary>
    protected override void OnLate()
    {
        var time = ReadClock();
        if (time <= Math.Max(m_fDelayTime, 0) || renderer == null)
            return;
        var grows = time < EndTime;
        if (grows)
            path.MoveTo(new RibbonPoint(time, Transform.Position, Transform.PointToWorld(Axis(m_TipAxis))));
        else
            path.Interrupt();
        path.Shorten(time - lifetime);
        Draw(time);
        if (!grows && path.Count == 0 && m_bAutoDestruct)
            EndObject();
    }

    protected override void OnDisabled()
    {
        if (ribbon != null && ribbon.Renderer != null)
            ribbon.Renderer.Enabled = false;
    }

    protected override void OnDestroyed() => ribbon?.End();

    static Vector3 Axis(BillboardAxis axis) => axis switch
    {
        BillboardAxis.AXIS_BACK => -Vector3.UnitZ,
        BillboardAxis.AXIS_RIGHT => Vector3.UnitX,
        BillboardAxis.AXIS_LEFT => -Vector3.UnitX,
        BillboardAxis.AXIS_UP => Vector3.UnitY,
        BillboardAxis.AXIS_DOWN => -Vector3.UnitY,
        _ => Vector3.UnitZ,
    };

    void Draw(float time)
    {
        if (ribbon == null || ribbon.Renderer == null)
        {
            if (path.Count < 2 || renderer!.SharedMaterial is not { } material)
                return;
            ribbon?.End();
            ribbon = new RibbonMesh(SceneObject, material);
        }

        ribbon.Clear();
        for (var i = 0; i < path.Count; i++)
        {
            AddRow(path[i], i, time);
            var isJoined = i + 1 < path.Count && !path[i + 1].IsLast;
            if (!isJoined)
                ribbon.Interrupt();
            var pieces = isJoined && m_bInterpolation && i + 1 < m_nMaxSmoothCount ? Math.Min(m_nSubdivisions, MostSubdivisions) : 1;
            for (var piece = 1; piece < pieces; piece++)
                AddRow(path.Between(i, (float)piece / pieces), i + (float)piece / pieces, time);
        }

        ribbon.Show();

        // Others may colour the object, move its texture or put it on a panel, and give back what they changed.
        ribbon.Renderer.SceneObject.Layer = SceneObject.Layer;
        (ribbon.Renderer.SortingLayerId, ribbon.Renderer.SortingOrder) = (renderer!.SortingLayerId, renderer.SortingOrder);
        renderer.GetPropertyBlock(scratch);
        ribbon.Renderer.SetPropertyBlock(scratch);
    }

    /// <param name="index">Counted from the object.</param>
    void AddRow(in RibbonPoint point, float index, float time)
    {
        var age = lifetime > 0 ? Math.Clamp((time - point.Time) / lifetime, 0, 1) : 0;
        var across = (point.Tip - point.Base) * (width * SizeAt(age));
        var start = m_bCenterAlign ? point.Base - across / 2 : point.Base;
        var colour = ColourAt(age);
        colour.A *= Fade(index, m_nFadeHeadCount) * Fade(path.Count - 1 - index, m_nFadeTailCount);
        var u = m_UvFlipHorizontal ? 1 - age : age;
        var (v, endV) = m_UvFlipVirtical ? (1, 0) : (0, 1);
        ribbon!.Add(start, start + across, new Vector2(u, v), new Vector2(u, endV), colour);
    }

    static float Fade(float index, int count) => index < count ? (index + 1) / (count + 1) : 1;

    float SizeAt(float age)
    {
        if (m_SizeRates.Length == 0)
            return 1;
        var (index, part) = Find(age, m_SizeRates.Length);
        return float.Lerp(m_SizeRates[index], m_SizeRates[Math.Min(index + 1, m_SizeRates.Length - 1)], part);
    }

    Colour ColourAt(float age)
    {
        if (m_Colors.Length == 0)
            return Colour.White;
        var (index, part) = Find(age, m_Colors.Length);
        return Colour.Lerp(m_Colors[index], m_Colors[Math.Min(index + 1, m_Colors.Length - 1)], part);
    }

    static (int Index, float Part) Find(float age, int count)
    {
        var place = age * (count - 1);
        return ((int)place, place - (int)place);
    }
}
