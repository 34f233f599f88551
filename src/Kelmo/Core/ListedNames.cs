/*
 * Keeps one flat set of names, built once when the type is first used and only read from then on.
 * It holds bare strings, with no method or owner attached, so a lookup can tell that a name is
 * listed but not which group it stands under.
 */
using System.Collections.Frozen;

namespace Kelmo;

/// <summary>Entries for scripts that came with later builds: a script asks for them before it uses them.</summary>
static class ListedNames
{
    /// <summary>
    /// Ordinal comparison makes case count: "SetLut" is found, "setlut" is not. The group headings
    /// leave no trace in the set, so a name written under two of them becomes one entry without an
    /// error. A frozen set cannot change, so a new name has to go into this array.
    /// </summary>
    public static readonly FrozenSet<string> All = new[]
    {
        // ClientUtil
        "NoOpInt2", "GetLuaObjectCount", "SetUpdateDownloadInFlightLimit", "SetUpdateDownloadPerSecond",
        "SetUpdateDownloadSyncInterval", "SetMaxDownloads", "SetDownloadOption", "GetPosition", "GetFixedCode",
        "GetDownloadAllProgress", "LoadTextureFromFile", "LoadTextureFromBase64", "SetQuitHandler", "SetWetWeather",
        "CaptureScreen", "SaveScreenshot", "DeleteScreenshot", "RequestResourceDownload", "PlayVideo", "PlayVideoFile",
        "SetRayExamineTarget", "RunRayExamine", "ClearRayExamine", "GetUIReferenceResolution",

        // Entities and effects
        "RemovePlayOnceEffect", "StartColorFlash", "SetAlphaByPropertyBlock", "SetRenderQueue", "SetTimedShaderFloat",
        "GetBoneHeight", "SetSkinnedRenderersHidden", "AddRenderQueue", "SetSkinnedShader", "GetBlobShadowNode", "SetSpeed",
        "SetMarkedChildrenActive",

        // The screen
        "SetScreenDistortion4", "StartScreenWaterWave", "DisableScreenWaterWave", "SetMotionBlurOn", "SetMotionBlurSec",
        "SetRapidBlur", "SetScreenFadeOut", "SetBloomExtra", "RemoveEffect", "SetDepthOfField", "SetLut", "SetColourScreen",
        "SetFxaa", "SetScreenWave", "SetUpdateRate", "SetAntiAliasing",

        // Scenes, UI, platform
        "AddResourceToCheck", "GetResourceVersion", "AddLevelDownloadEntry", "SetSorting", "Width", "Height",
        "GetTouchPosition", "LastTouchIndex", "PreloadBundle", "PreloadTemplateGroup", "LoadTexture", "GetCanvas",
        "FixedFalse", "ResStatistics",
    }.ToFrozenSet(StringComparer.Ordinal);
}
