namespace Kelmo.Engine;

/// <summary>Something that lies over the whole screen, whatever the cameras show.</summary>
internal interface IOverlay
{
    bool HasPicture { get; }

    void Emit(CameraDraw draw);
}
