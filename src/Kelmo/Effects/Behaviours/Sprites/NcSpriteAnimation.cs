using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Shows one picture after the other.</summary>
public sealed partial class NcSpriteAnimation : NcEffectAniBehaviour, IShowsSprite
{
    /// <summary>What a rate that makes no sense is replaced by.</summary>
    const float UsualRate = 10;

    /// <summary>Sprites that follow one another within one frame of the game.</summary>
    const int MostAtOnce = 8;

    /// <summary>Of a frame: sums of frame times end a little before the time that is meant.</summary>
    const float Rounding = 0.001f;

    public SpriteTextureType m_TextureType;
    public SpritePlayMode m_PlayMode;

    /// <summary>Seconds in which nothing is seen yet.</summary>
    public float m_fDelayTime;

    /// <summary>The tile, or the place in the list, of the first frame.</summary>
    public int m_nStartFrame;

    /// <summary>0 is as many as there are.</summary>
    public int m_nFrameCount;

    /// <summary>The one that <see cref="SpritePlayMode.SELECT"/> shows.</summary>
    public int m_nSelectFrame;

    public bool m_bLoop = true;

    /// <summary>The frames before are seen once. This and the next two count in the usual order only.</summary>
    public int m_nLoopStartFrame;

    /// <summary>How many frames repeat; 0 is up to the last one.</summary>
    public int m_nLoopFrameCount;

    /// <summary>0 is without end; else the frames after the loop follow, and the end.</summary>
    public int m_nLoopingCount;

    /// <summary>Begins somewhere in the first second, so that copies differ.</summary>
    public bool m_bLoopRandom;

    /// <summary>The object ends with its pictures.</summary>
    public bool m_bAutoDestruct;

    /// <summary>Frames a second.</summary>
    public float m_fFps = UsualRate;

    public int m_nTilingX = 2;
    public int m_nTilingY = 2;

    /// <summary>Holds the factory, unless that is on this object.</summary>
    public SceneObject? m_NcSpriteFactoryPrefab;

    public NcFrameInfo[] m_NcSpriteFrameInfos = [];

    /// <summary>A factor on the size of frames.</summary>
    public float m_fUvScale = 1;

    /// <summary>The sprite of the factory.</summary>
    public int m_nSpriteFactoryIndex;

    public SpriteMeshType m_MeshType;
    public SpriteAlignType m_AlignType = SpriteAlignType.CENTER;

    /// <summary>How much of each frame is seen, from the left.</summary>
    public float m_fShowRate = 1;

    /// <summary>The visible part of each frame lies in the middle, not where it was in the frame.</summary>
    public bool m_bTrimCenterAlign;

    /// <summary>For authors alone, like the next two.</summary>
    public bool m_bBuildSpriteObj;

    public bool m_bNeedRebuildAlphaChannel;
    public AnimationCurve m_curveAlphaWeight = new();

    Renderer? renderer;
    NcSpriteFactory? factory;
    SpriteTimes times;
    float start;
    int step;
    int shown;

    internal override float PlayTime(int level) => m_PlayMode is SpritePlayMode.RANDOM or SpritePlayMode.SELECT
        ? 0
        : Math.Max(m_fDelayTime, 0) + (m_TextureType == SpriteTextureType.SpriteFactory
            ? FindFactory().OrNull()?.TimeFrom(SpriteIndex, this, level) ?? 0
            : OwnTimes().Seconds);

    /// <summary>From the factory on the same object.</summary>
    void IShowsSprite.ShowSprite(NcSpriteNode sprite, bool restarts)
    {
        if (renderer == null)
            return;
        if (restarts)
            Restart(IsAnimationEnded ? ReadClock() : start + (step + 1) / times.Rate);
        times = TimesOf(sprite);
        frames = sprite.m_FrameInfos;
        ResetAnimation();
    }

    protected override void Begin()
    {
        renderer = SceneObject.FindComponent<Renderer>();
        if (renderer == null)
        {
            Complain("nothing draws it");
            return;
        }

        Amount(m_fDelayTime, nameof(m_fDelayTime));
        ChooseFrames();
        TakePlane();
        Restart(Math.Max(m_fDelayTime, 0) - (m_bLoopRandom ? Random.Shared.NextSingle() : 0));
        if (m_fDelayTime > 0)
            HideRenderer();
        else
            Play(0);
    }

    protected override void OnFrame()
    {
        var time = ReadClock();
        if (renderer == null || time < m_fDelayTime || IsAnimationEnded)
            return;
        ShowRenderer();
        Play(time);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        view.GiveBack();
    }

    void Restart(float time) => (start, step, shown) = (time, -1, -1);

    void Play(float time)
    {
        var isDone = false;
        for (var i = 0; !isDone && i < MostAtOnce; i++)
            isDone = Advance(time);
    }

    /// <summary>False when another sprite has taken over, which is to go on from there.</summary>
    bool Advance(float time)
    {
        if (m_PlayMode is SpritePlayMode.RANDOM or SpritePlayMode.SELECT)
        {
            if (shown < 0)
                Show(m_PlayMode == SpritePlayMode.SELECT ? m_nSelectFrame : Random.Shared.Next(Math.Max(times.Frames - 1, 1)));
            return true;
        }

        var next = (int)((time - start) * times.Rate + Rounding);
        var isOver = times.Ends && next >= times.Total;
        next = isOver ? times.Total - 1 : next;
        for (; step < next; step++)
        {
            if (factory == null)
                continue;
            var round = times.Round(step + 1);
            if (step >= 0 && round > times.Round(step) && TakesOver(round))
                return false;
            factory.OnFrameChanged(SpriteIndex, times.Frame(step + 1), round);
        }

        Show(times.Frame(step));
        if (!isOver)
            return true;
        if (factory != null && TakesOver(1))
            return false;
        EndAnimation();
        if (m_bAutoDestruct)
            EndObject();
        return true;
    }

    /// <summary>The next sprite of the factory has begun.</summary>
    bool TakesOver(int round) => factory!.OnAnimationLastFrame(SpriteIndex, round);

    SpriteTimes OwnTimes() => Times(m_PlayMode, m_nFrameCount > 0 ? m_nFrameCount : m_TextureType == SpriteTextureType.TileTexture
        ? m_nTilingX * m_nTilingY : m_NcSpriteFrameInfos.Length - m_nStartFrame,
        m_fFps, m_bLoop, m_nLoopStartFrame, m_nLoopFrameCount, m_nLoopingCount);

    internal SpriteTimes TimesOf(NcSpriteNode sprite) => Times(m_PlayMode,
        sprite.m_nFrameCount > 0 ? Math.Min(sprite.m_nFrameCount, sprite.m_FrameInfos.Length) : sprite.m_FrameInfos.Length,
        sprite.m_fFps, sprite.m_bLoop, sprite.m_nLoopStartFrame, sprite.m_nLoopFrameCount, sprite.m_nLoopingCount);

    /// <summary>Settings that make no sense leave the first frame.</summary>
    SpriteTimes Times(SpritePlayMode mode, int count, float rate, bool loops, int loopStart, int loopFrames, int loopCount)
    {
        if (!(rate > 0) || !float.IsFinite(rate) || count <= 0)
        {
            Complain($"{count} frames at {rate} a second");
            (count, rate) = (1, UsualRate);
        }

        loopStart = Math.Clamp(loopStart, 0, count - 1);
        return new SpriteTimes(mode, count, rate, loops, loopStart, loopFrames > 0 ? loopFrames : count - loopStart,
            Math.Max(loopCount, 0));
    }
}
