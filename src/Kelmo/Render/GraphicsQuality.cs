using Kelmo.Engine;

namespace Kelmo;

/// <summary>The quality level with its settings, and what the device can do.</summary>
public partial class GraphicsQuality
{
    static QualityLevel level;
    static QualityLevel preferredLevel;
    static QualityProfile high = new();
    static QualityProfile medium = new();
    static QualityProfile low = new();

    /// <summary>Seconds of real time between two frame calls of the scripts; 0 or less for every frame.</summary>
    public static float mMinUpdateInterval;

    /// <summary>Like the other two: without a profile the level keeps the one it has.</summary>
    public static QualityProfile? mHighProfile
    {
        get => high;
        set => high = value ?? high;
    }

    public static QualityProfile? mMediumProfile
    {
        get => medium;
        set => medium = value ?? medium;
    }

    public static QualityProfile? mLowProfile
    {
        get => low;
        set => low = value ?? low;
    }

    /// <summary>Where the frame-rate monitor starts from when it lowers the level.</summary>
    public static void SetPreferredQualityLevel(int value)
    {
        preferredLevel = Clamped(value);
        ClientLog.Info("Preferred quality: {0}", preferredLevel);
    }

    /// <summary>The most frame calls of the scripts in a second; 0 or less for one every frame.</summary>
    public static void SetUpdateRate(int rate) => mMinUpdateInterval = rate == 0 ? 0 : 1f / rate;

    /// <summary>Takes effect on the main camera of this moment.</summary>
    public static void SetQualityLevel(int value)
    {
        level = Clamped(value);
        try
        {
            ClientLog.Info("Quality: {0}", level);
            Quality.Level = (int)level + 1;
            ApplyCameraDistances();
            KelmoProxy.SetUnloadThreshold(UnloadUnusedAssetsThreshold());
            Quality.PixelLightCount = 2;
        }
        catch (Exception exception)
        {
            ClientLog.Warning("The quality level could not be applied: {0}", exception.Message);
        }
    }

    public static void SetPixelLightCount(int count) => Quality.PixelLightCount = count;

    public static void ApplyCameraDistances()
    {
        if (Camera.Main is not { } camera)
            return;
        var profile = CurrentProfile();
        camera.FarClip = profile.farClipDistance;
        var distances = new float[Layers.Count];
        Set(GameDefines.LayerGround, profile.groundCullDistance);
        Set(GameDefines.LayerEffect, profile.effectCullDistance);
        Set(GameDefines.LayerMonster, profile.monsterCullDistance);
        Set(GameDefines.LayerNpc, profile.npcCullDistance);
        Set(GameDefines.LayerOtherEntity, profile.otherEntityCullDistance);
        Set(GameDefines.LayerCull1, profile.scriptLayerACullDistance);
        Set(GameDefines.LayerCull2, profile.scriptLayerBCullDistance);
        Set(GameDefines.LayerEntityEffectFixed, profile.keptLayerCullDistance);
        Set(GameDefines.LayerEntityEffect, profile.attachmentCullDistance);
        if (GameDefines.LayerDistortionMask > 0)
            Set(GameDefines.LayerDistortionMask, profile.specialCullDistance);
        camera.LayerCullDistances = distances;

        void Set(int layer, float distance)
        {
            if (layer is >= 0 and < Layers.Count)
                distances[layer] = distance;
        }
    }

    public static void SetHighProfile(QualityProfile? profile) => mHighProfile = profile;

    public static void SetMediumProfile(QualityProfile? profile) => mMediumProfile = profile;

    public static void SetLowProfile(QualityProfile? profile) => mLowProfile = profile;

    public static QualityProfile CurrentProfile() => level switch
    {
        QualityLevel.High => high,
        QualityLevel.Medium => medium,
        _ => low,
    };

    public static QualityLevel GetQualityLevel() => level;

    public static QualityLevel GetPreferredLevel() => preferredLevel;

    public static short MaxEffectCount() => CurrentProfile().maxEffectCount;

    public static int ScriptLimit() => CurrentProfile().scriptLimit;

    public static int UnloadUnusedAssetsThreshold() => CurrentProfile().unloadThreshold;

    public static int LevelTier() => level == QualityLevel.Low ? 1 : 2;

    public static void SetAntiAliasing(int samples)
    {
        Quality.AntiAliasing = samples;
        ClientLog.Info("Anti-aliasing: {0}", samples);
    }

    static QualityLevel Clamped(int value) => (QualityLevel)Math.Clamp(value, 0, 2);
}
