using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Scrolls the texture of its object.</summary>
public sealed class NcUvAnimation : NcEffectAniBehaviour, IScrollingTexture
{
    /// <summary>Textures a second.</summary>
    public float m_fScrollSpeedX = 1;

    public float m_fScrollSpeedY;

    /// <summary>How often the texture repeats.</summary>
    public float m_fTilingX = 1;

    public float m_fTilingY = 1;

    /// <summary>Where it begins.</summary>
    public float m_fOffsetX;

    public float m_fOffsetY;

    /// <summary>Frames of uneven length do not show.</summary>
    public bool m_bUseSmoothDeltaTime;

    /// <summary>A larger object shows more tiles, not larger ones.</summary>
    public bool m_bFixedTileSize;

    /// <summary>Else it ends when one texture has gone by.</summary>
    public bool m_bRepeat = true;

    /// <summary>The object ends with it.</summary>
    public bool m_bAutoDestruct;

    readonly TiledTexture texture = new();

    /// <summary>What curves add to the speed.</summary>
    Vector2 addedSpeed;

    Vector2 scrolled;

    public Vector2 ScrollSpeed
    {
        get => new Vector2(m_fScrollSpeedX, m_fScrollSpeedY) + addedSpeed;
        set => addedSpeed = value - new Vector2(m_fScrollSpeedX, m_fScrollSpeedY);
    }

    internal override void OnMade(EffectInstance effect) => texture.NoteSize(Transform);

    internal override float PlayTime(int level)
    {
        var fastest = Math.Max(Math.Abs(m_fScrollSpeedX), Math.Abs(m_fScrollSpeedY));
        return m_bRepeat || fastest == 0 ? 0 : 1 / fastest;
    }

    protected override void Begin()
    {
        scrolled = Vector2.Zero;
        if (!texture.Take(SceneObject))
            Complain("nothing draws it");
        Show();
    }

    protected override void OnFrame()
    {
        var step = ReadStep();
        if (IsAnimationEnded)
            return;
        if (m_bUseSmoothDeltaTime && step > 0)
            step = GameClock.SmoothFrameTime * Speed;
        scrolled += ScrollSpeed * step;
        var isOver = !m_bRepeat && (Math.Abs(scrolled.X) >= 1 || Math.Abs(scrolled.Y) >= 1);
        scrolled = m_bRepeat
            ? new Vector2(scrolled.X % 1, scrolled.Y % 1)
            : Vector2.Clamp(scrolled, -Vector2.One, Vector2.One);
        Show();
        if (!isOver)
            return;
        EndAnimation();
        if (m_bAutoDestruct)
            EndObject();
    }

    void Show() => texture.Show(
        new Vector2(m_fTilingX, m_fTilingY), new Vector2(m_fOffsetX, m_fOffsetY) + scrolled, m_bFixedTileSize);
}
