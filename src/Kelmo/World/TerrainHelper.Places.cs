using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

// Where the ground is, and where the files of scenes lie: paths below the resource root.
public sealed partial class TerrainHelper
{
    const float NoGround = -1;

    /// <summary>The file of a scene's bundle.</summary>
    public string FormatSceneBundlePath(string scene) => FormatScenePathA(SceneBundle(scene));

    /// <summary>The file of any bundle, such as one that a scene depends on.</summary>
    public string FormatScenePathA(string bundle) => bundle + PackageLayout.BundleExtension;

    /// <summary>The file of a scene's configurations.</summary>
    public string FormatConfigBundlePath(string scene) => FormatScenePathA(ConfigBundle(scene));

    /// <summary>The file of a scene's music.</summary>
    public string FormatScenePathB(string scene) => FormatScenePathA("sound/" + scene);

    /// <summary>The file of a bundle that a scene has beside its own.</summary>
    public string FormatScenePath2(string scene, string part) => FormatScenePathA($"{SceneBundle(scene)}_{part}");

    /// <summary>Names of bundles, what is needed before what needs it.</summary>
    public string[] GetSceneDependencies(string scene) => SceneBundleLoader.Current.GetDependencies(scene);

    /// <summary>Names of bundles.</summary>
    public string[] GetEffectDependencies(string effect) => EffectManager.Current.GetBundleDependencies(effect);

    /// <summary>-1 where there is none.</summary>
    public float GetGroundHeight(float x, float z) => Ground.Find(x, z, out var ground) ? ground.Point.Y : NoGround;

    /// <summary>Zero where there is none.</summary>
    internal Vector3 GetGroundNormal(float x, float z) => Ground.Find(x, z, out var ground) ? ground.Normal : Vector3.Zero;

    internal static string SceneBundle(string scene) => "scene/" + scene;

    internal static string ConfigBundle(string scene) => $"{SceneBundle(scene)}_config";
}
