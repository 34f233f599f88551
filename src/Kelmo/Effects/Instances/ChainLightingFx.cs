using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Lets the line below its object flicker like a bolt, to a point or to something that moves.</summary>
public class ChainLightingFx : ScriptComponent
{
    const int MostPoints = 15, LeastPoints = 2;
    const float Nearest = 1e-5f;

    /// <summary>In the world.</summary>
    public Vector3 targetPos;

    /// <summary>When there is one, the end follows it.</summary>
    public Transform? targetTrans;

    public Vector3 offsetPos;
    public float startBoltWidth = 0.15f;
    public float endBoltWidth = 0.15f;

    /// <summary>How far points stray on each axis, in metres.</summary>
    public float noise = 0.1f;

    /// <summary>Points a metre.</summary>
    public int segmentFactor = 5;

    public Colour color = new(0, 0, 1, 1);

    LineRenderer? line;

    internal void SetTarget(Vector3 point, Transform? target, Vector3 offset)
    {
        (targetPos, targetTrans, offsetPos) = (point, target, offset);
        Follow();
    }

    internal void SetStyle(in LinkStyle style)
    {
        (color, startBoltWidth, endBoltWidth) = (style.Colour, style.StartWidth, style.EndWidth);
        (segmentFactor, noise) = (style.Segments, style.Noise);
        ApplyStyle();
    }

    /// <summary>Each time, since the line may have been that of an attached effect.</summary>
    protected override void OnEnabled()
    {
        line = this.FindComponentBelow<LineRenderer>(inactive: true);
        if (line == null)
            return;
        (line.ReceiveShadows, line.InWorldSpace) = (false, true);
        ApplyStyle();
    }

    protected override void OnStart()
    {
        if (line == null)
            ClientLog.Warning("The bolt of {0} has no line.", Name);
    }

    /// <summary>Late, when both ends have moved.</summary>
    protected override void OnLate()
    {
        if (line == null)
            return;
        Follow();
        var start = Transform.Position;
        var way = targetPos - start;
        var distance = way.Length();
        if (distance > Nearest)
            Transform.LookAt(targetPos);
        var last = CountPoints(distance) - 1;
        line.PointCount = last + 1;
        line.SetPoint(0, start);
        for (var i = 1; i < last; i++)
            line.SetPoint(i, start + way * i / last + new Vector3(Stray(), Stray(), Stray()));
        line.SetPoint(last, targetPos);
    }

    /// <summary>A target that is gone has left its last place.</summary>
    void Follow()
    {
        if (targetTrans != null)
            targetPos = targetTrans.Position + offsetPos;
    }

    int CountPoints(float distance) =>
        Math.Clamp((int)MathF.Round(distance * segmentFactor, MidpointRounding.ToEven), LeastPoints, MostPoints);

    float Stray() => (Random.Shared.NextSingle() * 2 - 1) * noise;

    void ApplyStyle()
    {
        if (line == null)
            return;
        (line.StartWidth, line.EndWidth) = (startBoltWidth, endBoltWidth);
        (line.StartColour, line.EndColour) = (color, color);
    }
}
