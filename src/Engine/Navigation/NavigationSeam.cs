namespace Kelmo.Engine;

/// <summary>
/// Where one can step from a piece to another: a stretch of the line on which the first ends and the second begins.
/// Both are numbers of pieces; z grows from the first to the second.
/// </summary>
public readonly record struct NavigationSeam(int First, int Second, float Left, float Right);
