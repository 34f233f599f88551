using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>Layers and measures of the UI. The screen's size is the one at the first use.</summary>
public static class UIConstants
{
    public const string LayerUI = "UI";
    public const string LayerUI3D = "UI_3D";
    public const int CameraDepth = 100;

    /// <summary>Of cameras that draw models for the UI.</summary>
    public const int ModelCameraDepth = 90;

    public const float CameraNear = 0.01f;
    public const float CameraFar = 50;

    /// <summary>Sorting orders between one UI layer and the next.</summary>
    public const int LayerOrderStep = 100;

    public const int BaseSortingOrder = 0;
    public const int ScreenMatchMode = 1;
    public const float PlaneDistance = 10;
    public const float PixelsPerUnit = 100;

    /// <summary>The render layers that the UI's camera draws, in the order of the UI layers.</summary>
    public static readonly string[] LayerNames =
    [
        "LayerUI0", "LayerUI1", "LayerUI2", "LayerUI3", "LayerUI4", "LayerUI5", "LayerUI6", "LayerUI7", "LayerUI8",
    ];

    public static int UILayer => GameDefines.Current.LayerUI2;

    public static readonly int UICameraMask = LayerNames.Sum(static name => 1 << ProjectLayers.Number(name));

    /// <summary>Of models that are shown inside the UI.</summary>
    public static int UIModelLayer => GameDefines.Current.LayerModelView;

    public static int UIModelCameraMask =>
        1 << UIModelLayer | 1 << UILayer | 1 << GameDefines.Current.LayerEntityEffect;

    /// <summary>Far from everything else in the world.</summary>
    public static readonly Vector2 RootPosition = new(1000);

    public static readonly Vector2 ReferenceResolution = new(1280, 720);
    public static readonly Vector2 ScreenSize = new(Screen.Width, Screen.Height);
    public static readonly float ReferenceAspect = ReferenceResolution.X / ReferenceResolution.Y;
    public static readonly float ScreenAspect = ScreenSize.X / ScreenSize.Y;

    /// <summary>Half the height that the UI's camera sees.</summary>
    public static readonly float CameraOrthoSize = ReferenceResolution.Y * 0.5f / PixelsPerUnit;

    public static readonly float ScreenOrthoSize = ScreenSize.Y * 0.5f / PixelsPerUnit;
}
