namespace Kelmo;

/// <summary>What a pool tells about itself.</summary>
public interface IPoolFigures
{
    string PoolTypeName { get; }

    int TotalObjCount { get; }

    int IdleObjCount { get; }

    int ShrinkPoint { get; }
}
