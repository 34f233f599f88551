using System.Numerics;

namespace Kelmo;

/// <summary>
/// The settings of one quality level, the same for all until scripts change them. Distances reach the camera when they
/// are applied; everything else counts at once. Times in seconds.
/// </summary>
public sealed class QualityProfile
{
    public float farClipDistance = 120;
    public float groundCullDistance = 45;
    public float otherEntityCullDistance = 35;
    public float monsterCullDistance = 35;
    public float npcCullDistance = 35;
    public float effectCullDistance = 30;
    public float scriptLayerACullDistance = 55;
    public float scriptLayerBCullDistance = 85;
    public float specialCullDistance = 150;
    public float keptLayerCullDistance = 20;
    public float attachmentCullDistance = 20;
    public int scriptLimit = 30;

    /// <summary>With more effects alive than this, ordinary ones are not shown.</summary>
    public short maxEffectCount = 60;

    public float templateExpireInterval = 30;
    public float templateIdleTime = 60;
    public float cacheExpireInterval = 20;
    public float cacheIdleTime = 180;
    public Vector2 scriptVector = new(70, 80);
    public int scriptInt1 = 20;
    public int scriptInt2 = 20;
    public int scriptInt3 = 20;
    public float scriptFloat1 = 0.2f;
    public float scriptFloat2 = -1;
    public int unloadThreshold = 400;
}
