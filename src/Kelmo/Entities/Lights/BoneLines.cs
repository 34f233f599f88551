/*
 * Join stores a line with its two bones, and each late update copies the bones' positions into the
 * line's two points.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Keeps lines between bones that move.</summary>
public sealed class BoneLines : ScriptComponent
{
    readonly List<(LineRenderer Line, Transform From, Transform To)> lines = [];

    internal void Join(LineRenderer line, Transform from, Transform to)
    {
        line.PointCount = 2;
        lines.Add((line, from, to));
    }

    /// <summary>Late, when all bones have their place.</summary>
    protected override void OnLate()
    {
        foreach (var (line, from, to) in lines)
        {
            // Entries are never removed, so one whose line or bone was destroyed is skipped.
            if (line == null || from == null || to == null)
                continue;
            line.SetPoint(0, from.Position);
            line.SetPoint(1, to.Position);
        }
    }
}
