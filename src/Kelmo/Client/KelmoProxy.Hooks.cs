/*
 * Points the delegates of ClientHooks at methods of this class, BundleAssetHelper and ClientUtil;
 * it has to run before the first call through that table, which would otherwise be dropped without
 * an error.
 */
namespace Kelmo;

public sealed partial class KelmoProxy
{
    static void RegisterClientHooks()
    {
        ClientHooks.mCollectGarbage = CollectGarbage;
        ClientHooks.mRequestCleanup = RequestCleanup;
        ClientHooks.mStartRoutine = StartRoutine;
        ClientHooks.mStopRoutine = StopRoutine;
        ClientHooks.mLoadTexture = BundleAssetHelper.LoadImageTexture;
        ClientHooks.mLoadNodeFromBundle = BundleAssetHelper.LoadObjectAsset;
        ClientHooks.mResourceUrl = ClientUtil.ResourceUrl;
        ClientHooks.mPersistentPath = ClientUtil.PersistentPath;
    }
}
