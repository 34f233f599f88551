namespace Kelmo.Engine;

public enum RotateMode
{
    /// <summary>To the end angles the short way.</summary>
    Shortest = 0,

    /// <summary>Through the angles as given, also several times round.</summary>
    BeyondFullTurn = 1,

    /// <summary>Adds the angles about the world's axes.</summary>
    AddAboutWorldAxes = 2,

    /// <summary>Adds the angles about the object's own axes.</summary>
    AddAboutOwnAxes = 3,
}
