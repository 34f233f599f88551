using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>One sprite of a factory: its frames, and what is seen and heard in some of them.</summary>
[Stored]
public sealed class NcSpriteNode
{
    public bool m_bIncludedAtlas = true;
    public string m_TextureGUID = "";
    public string m_TextureName = "";
    public float m_fMaxTextureAlpha = 1;
    public string m_SpriteName = "";
    public int m_nSkipFrame;
    public NcFrameInfo[] m_FrameInfos = [];
    public int m_nTilingX = 1;
    public int m_nTilingY = 1;
    public int m_nStartFrame;

    /// <summary>0 is as many as there are.</summary>
    public int m_nFrameCount;

    public bool m_bLoop;
    public int m_nLoopStartFrame;
    public int m_nLoopFrameCount;
    public int m_nLoopingCount;
    public float m_fFps = 20;
    public float m_fTime;

    /// <summary>Follows this one; below 0 none does.</summary>
    public int m_nNextSpriteIndex = -1;

    public int m_nTestMode;
    public float m_fTestSpeed = 1;
    public bool m_bEffectInstantiate = true;

    /// <summary>Appears in a frame of this sprite.</summary>
    public SceneObject? m_EffectPrefab;

    /// <summary>The sprite that the effect shows, when it has a factory; below 0 its own.</summary>
    public int m_nSpriteFactoryIndex = -1;

    public int m_nEffectFrame;

    /// <summary>Not again when the sprite repeats.</summary>
    public bool m_bEffectOnlyFirst = true;

    /// <summary>The effect stays where it appeared.</summary>
    public bool m_bEffectDetach = true;

    public float m_fEffectSpeed = 1;
    public float m_fEffectScale = 1;
    public Vector3 m_EffectPos;

    /// <summary>Degrees.</summary>
    public Vector3 m_EffectRot;

    /// <summary>Heard from a frame of this sprite on.</summary>
    public AudioClip? m_AudioClip;

    public int m_nSoundFrame;
    public bool m_bSoundOnlyFirst = true;
    public bool m_bSoundLoop;
    public float m_fSoundVolume = 1;
    public float m_fSoundPitch = 1;
}
