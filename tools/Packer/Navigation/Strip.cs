namespace Kelmo.Packer;

/// <summary>Runs below each other, each joined only with the one above and the one below.</summary>
internal sealed class Strip(int top)
{
    public int Top => top;

    public int Bottom => top + Runs.Count;

    public List<Run> Runs { get; } = [];

    /// <summary>Numbers of the pieces it became.</summary>
    public int FirstPiece { get; set; }

    public int LastPiece { get; set; }
}
