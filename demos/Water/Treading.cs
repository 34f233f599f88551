/*
 * Each frame rounds its own position, with z negated, to a cell of the shared grass scatter, sets
 * the targets of the 3 by 3 cells round it to 1, and then updates the scatter.
 */
using Kelmo.Engine;

namespace Kelmo.Demos;

/// <summary>Stirs the grass where it goes.</summary>
public sealed class Treading : ScriptComponent
{
    protected override void OnFrame()
    {
        var grass = CellQuadScatter.Current;
        var (x, z) = ((int)MathF.Round(Transform.Position.X), (int)MathF.Round(-Transform.Position.Z));
        // At (5.4, 0, 2.2) the middle cell is (5, -2), so x runs from 4 to 6 and z from -3 to -1.
        for (var cell = 0; cell < 9; cell++)
            grass.SetCellTarget(x + cell % 3 - 1, z + cell / 3 - 1, 1);
        grass.Update();
    }
}
