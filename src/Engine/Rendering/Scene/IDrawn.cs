namespace Kelmo.Engine;

/// <summary>Something that cameras see: a renderer, a canvas.</summary>
internal interface IDrawn
{
    /// <summary>Its place in the <see cref="RenderScene"/>, -1 while it is not drawn.</summary>
    int Slot { get; }

    /// <summary>Its mesh has other bounds than when <see cref="Bounds"/> was last read.</summary>
    bool HasNewShape { get; }

    /// <summary>Bounds that follow more than the object's own place are asked for before every culling.</summary>
    bool MovesByItself { get; }

    /// <summary>In the world.</summary>
    Bounds Bounds { get; }

    /// <summary>One bit for each layer that it has something on: cameras that see none of them pass it by.</summary>
    int LayerBits { get; }

    /// <summary>Hands over what is to be drawn. Called once for every camera that sees the bounds.</summary>
    void Emit(CameraDraw draw, int slot);

    /// <summary>Some camera sees it now, or none does any more.</summary>
    void OnSeen(bool isSeen);
}
