namespace Kelmo;

/// <summary>From where a sprite can be seen.</summary>
public enum SpriteMeshType
{
    BuiltIn_Plane = 0,
    BuiltIn_TwosidePlane = 1,
}
