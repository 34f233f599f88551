namespace Kelmo;

/// <summary>Small pictures that lie scattered on the ground.</summary>
public class CellQuadScatter : Singleton<CellQuadScatter>
{
    /// <summary>Once a frame.</summary>
    internal void Update()
    {
    }

    internal void Dispose()
    {
    }
}
