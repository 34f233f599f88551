using System.Collections;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Services of the host for code that should not know who provides them. The client driver fills the table once; what
/// is not filled does nothing and answers null.
/// </summary>
public static class ClientHooks
{
    const string DefaultPlatform = "default";

    public static Action? mCollectGarbage;
    public static Action<int>? mRequestCleanup;
    public static Func<IEnumerator, Routine>? mStartRoutine;
    public static Action<Routine>? mStopRoutine;
    public static Func<string, bool, string, Texture2D?>? mLoadTexture;
    public static Func<string, SceneObject?>? mLoadNodeFromBundle;
    public static Func<string, string>? mResourceUrl;
    public static Func<string, string>? mPersistentPath;

    /// <summary>Set by builds for a particular platform.</summary>
    public static string mPlatformTag = "";

    public static void CollectGarbage() => mCollectGarbage?.Invoke();

    public static void RequestCleanup(int weight) => mRequestCleanup?.Invoke(weight);

    public static Routine? StartRoutine(IEnumerator steps) => mStartRoutine?.Invoke(steps);

    public static void StopRoutine(Routine routine) => mStopRoutine?.Invoke(routine);

    /// <summary>A picture with alpha, or the default one.</summary>
    public static Texture2D? LoadTexture(string name) => mLoadTexture?.Invoke(name, true, PackageLayout.DefaultImage);

    public static SceneObject? LoadNodeFromBundle(string path) => mLoadNodeFromBundle?.Invoke(path);

    public static string? ResourceUrl(string path) => mResourceUrl?.Invoke(path);

    public static string? PersistentPath(string path) => mPersistentPath?.Invoke(path);

    public static string GetPlatformTag() => mPlatformTag.Length > 0 ? mPlatformTag : DefaultPlatform;
}
