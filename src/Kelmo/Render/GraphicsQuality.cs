/*
 * Keeps the level in force, the preferred level and a profile of limits for each level.
 * SetQualityLevel stores the level, passes it to the engine and gives the main camera the
 * distances of the matching profile; the getters for limits read that same profile on each call. A
 * new profile or a new main camera changes no distances by itself, so ApplyCameraDistances has to
 * be called again. The preferred level is only stored here, for FrameRateMonitor to read.
 */
using Kelmo.Engine;

namespace Kelmo;

/// <summary>The quality level with its settings, and what the device can do.</summary>
public partial class GraphicsQuality
{
    QualityLevel level;
    QualityLevel preferredLevel;
    /// <summary>
    /// The three profiles are never null, because the setters ignore null, so CurrentProfile needs
    /// no check.
    /// </summary>
    QualityProfile high = new();
    QualityProfile medium = new();
    QualityProfile low = new();

    internal static GraphicsQuality Current => ClientParts.Of<GraphicsQuality>();

    /// <summary>Seconds of real time between two frame calls of the scripts; 0 or less for every frame.</summary>
    public float mMinUpdateInterval;

    /// <summary>Like the other two: without a profile the level keeps the one it has.</summary>
    public QualityProfile? mHighProfile
    {
        get => high;
        set => high = value ?? high;
    }

    public QualityProfile? mMediumProfile
    {
        get => medium;
        set => medium = value ?? medium;
    }

    public QualityProfile? mLowProfile
    {
        get => low;
        set => low = value ?? low;
    }

    /// <summary>Where the frame-rate monitor starts from when it lowers the level.</summary>
    public void SetPreferredQualityLevel(int value)
    {
        preferredLevel = Clamped(value);
        ClientLog.Info("Preferred quality: {0}", preferredLevel);
    }

    /// <summary>The most frame calls of the scripts in a second; 0 or less for one every frame.</summary>
    public void SetUpdateRate(int rate) => mMinUpdateInterval = rate == 0 ? 0 : 1f / rate;

    /// <summary>Takes effect on the main camera of this moment.</summary>
    public void SetQualityLevel(int value)
    {
        // Stored outside the try block, so the getters follow the new level even when the engine
        // calls below fail.
        level = Clamped(value);
        try
        {
            ClientLog.Info("Quality: {0}", level);
            // The engine's number is one higher: levels 0 to 2 become 1 to 3.
            Quality.Level = (int)level + 1;
            ApplyCameraDistances();
            // Overwrites an earlier SetPixelLightCount, so a different count has to be set after
            // the level.
            Quality.PixelLightCount = 2;
        }
        catch (Exception exception)
        {
            ClientLog.Warning("The quality level could not be applied: {0}", exception.Message);
        }
    }

    public void SetPixelLightCount(int count) => Quality.PixelLightCount = count;

    public void ApplyCameraDistances()
    {
        if (Camera.Main is not { } camera)
            return;
        var profile = CurrentProfile();
        camera.FarClip = profile.farClipDistance;
        // A fresh array on each call: layers not set below stay at 0, and nothing carries over
        // from another profile.
        var distances = new float[Layers.Count];
        // If two of these names share a layer number, the later call wins.
        Set(GameDefines.Current.LayerGround, profile.groundCullDistance);
        Set(GameDefines.Current.LayerEffect, profile.effectCullDistance);
        Set(GameDefines.Current.LayerMonster, profile.monsterCullDistance);
        Set(GameDefines.Current.LayerNpc, profile.npcCullDistance);
        Set(GameDefines.Current.LayerOtherEntity, profile.otherEntityCullDistance);
        Set(GameDefines.Current.LayerCull1, profile.scriptLayerACullDistance);
        Set(GameDefines.Current.LayerCull2, profile.scriptLayerBCullDistance);
        Set(GameDefines.Current.LayerEntityEffectFixed, profile.keptLayerCullDistance);
        Set(GameDefines.Current.LayerEntityEffect, profile.attachmentCullDistance);
        // Skipped at 0 as well as below, so that layer 0 does not get the special distance.
        if (GameDefines.Current.LayerDistortionMask > 0)
            Set(GameDefines.Current.LayerDistortionMask, profile.specialCullDistance);
        camera.LayerCullDistances = distances;

        void Set(int layer, float distance)
        {
            // A layer outside the array, such as -1, is passed over instead of throwing.
            if (layer is >= 0 and < Layers.Count)
                distances[layer] = distance;
        }
    }

    public void SetHighProfile(QualityProfile? profile) => mHighProfile = profile;

    public void SetMediumProfile(QualityProfile? profile) => mMediumProfile = profile;

    public void SetLowProfile(QualityProfile? profile) => mLowProfile = profile;

    public QualityProfile CurrentProfile() => level switch
    {
        QualityLevel.High => high,
        QualityLevel.Medium => medium,
        _ => low,
    };

    public QualityLevel GetQualityLevel() => level;

    public QualityLevel GetPreferredLevel() => preferredLevel;

    public short MaxEffectCount() => CurrentProfile().maxEffectCount;

    public int ScriptLimit() => CurrentProfile().scriptLimit;

    public int UnloadUnusedAssetsThreshold() => CurrentProfile().unloadThreshold;

    /// <summary>
    /// Medium and high share tier 2.
    /// </summary>
    public int LevelTier() => level == QualityLevel.Low ? 1 : 2;

    public void SetAntiAliasing(int samples)
    {
        Quality.AntiAliasing = samples;
        ClientLog.Info("Anti-aliasing: {0}", samples);
    }

    /// <summary>
    /// Out-of-range numbers go to the nearest end: -1 becomes 0 and 7 becomes 2.
    /// </summary>
    QualityLevel Clamped(int value) => (QualityLevel)Math.Clamp(value, 0, 2);
}
