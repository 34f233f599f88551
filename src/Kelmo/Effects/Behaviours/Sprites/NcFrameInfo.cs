using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>One frame of a sprite: a part of a texture, and where in the whole frame that lies.</summary>
[Stored]
public sealed class NcFrameInfo
{
    public int m_nFrameIndex;
    public bool m_bEmptyFrame;
    public int m_nTexWidth;
    public int m_nTexHeight;

    /// <summary>In parts of the texture, from the bottom left.</summary>
    public Rect m_TextureUvOffset = new(0, 0, 1, 1);

    /// <summary>In parts of the whole frame, from the bottom left.</summary>
    public Rect m_FrameUvOffset = new(0, 0, 1, 1);

    /// <summary>Size of the whole frame in metres.</summary>
    public Vector2 m_FrameScale = Vector2.One;

    /// <summary>For authors alone.</summary>
    public Vector2 m_scaleFactor = Vector2.One;
}
