using Kelmo.Engine;

namespace Kelmo;

/// <summary>A loaded asset of the UI, and how many use it.</summary>
sealed class UICachedAsset(string key, string bundlePath, EngineObject asset) : UIKept
{
    public string Key => key;

    public string BundlePath => bundlePath;

    public EngineObject Asset { get; set; } = asset;

    /// <summary>Bundles that a template refers to.</summary>
    public string[] Needs { get; set; } = [];

    /// <summary>Scripts got a template itself, and may make copies of it at any time.</summary>
    public bool IsHandedOut { get; set; }
}
