namespace Kelmo;

public enum AnimCallbackMode
{
    AnimCBNone = 0,
    AnimCBOnce = 1,

    /// <summary>Stays, and is called once each time the clip is played.</summary>
    AnimCBLoop = 2,
}
