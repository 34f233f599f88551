namespace Kelmo;

/// <summary>Which entity appears on which map.</summary>
public struct EntitySpawnData
{
    public int mId;
    public ushort mMapID;

    public void Reset() => this = default;
}
