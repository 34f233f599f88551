/*
 * Holds the fixed tree that LuaBindingRegistrar walks to decide which bindings are registered,
 * where and in what order. Each node gives a module name, its classes, its delegate constructors
 * and its nested modules. In a node the classes come first, then the delegates, then the nested
 * modules, each in the order written, so a class listed by a parent is registered before the
 * module of the same name is opened. The names are only text matched against the declared
 * bindings: the tree itself refers to no type, and the compiler does not notice a misspelt entry.
 */
namespace Kelmo;

/// <summary>
/// The modules that scripts see and the order in which they are filled. A class or delegate listed here joins when it is
/// declared; a module named like a class adds to that class.
/// </summary>
static class LuaModuleTree
{
    /// <summary>
    /// Names are split at spaces, so each string piece that is continued must end in one: without
    /// it, NetClient and ClientLog would merge into a single name that matches neither, and both
    /// would be skipped. Matching is exact, letter case included, and uses the whole path: GetFloat
    /// below Core is looked up as Tweening.Tweens.Core with GetFloat. Outline stands under both
    /// Engine.UI and UILib, which makes two separate lookups, each needing its own declaration. A
    /// node with only a name, such as Scrollbar, registers nothing itself, but its module is still
    /// opened and closed.
    /// </summary>
    internal static readonly LuaModule Root = new(
        "",
        "MessageCodec GameDefines WwwTransfer PowerSaveMode UIMeshText PlanarReflection ClientUtil NetClient "
        + "ClientLog PlatformInfo SceneEntity EntityManager EffectAttachInfo GraphicsQuality ModelRotateHelp "
        + "MonoHelper MonoVisible SceneMaterialJitter HttpFormRequest EffectSpawnParams EntityEffect "
        + "SceneEffectPool EffectManager SceneEffect SceneEffectParams KeyedStringDescriptor TerrainHelper "
        + "SceneCacheControl ShaderRegistry GlobalWindManager CharacterShadow BundleAssetHelper ResStatistics "
        + "SceneTouchLayer ModelViewManager ModelView ModelPreview ModelDragRotate CameraEffectControl "
        + "NavigationManager NavMeshNavigator AoiManager RainManager SnowManager ScreenEffectBase "
        + "CharacterPlaneShadow MotionBlurScreenEffect ParticleSystemClipper HUDTextControl ActivityCallBridge "
        + "ImagePickerBridge LocationBridge VoiceRecorder VoiceChatService FrameRateMonitor StatHelper "
        + "PlatformSdkBridge PatchHelper UILoadPanel SoundManager CellQuadScatter HUDText BundleBatchHelper "
        + "AStarPoint PathSegment InspectorField ObjectInspector KeepAliveSender UIFollowTarget ScreenEffectManager "
        + "TimedBlurPass NetClientSingleton PlatformInfoSingleton EntityManagerSingleton "
        + "SceneMaterialJitterSingleton SceneEffectPoolSingleton EffectManagerSingleton SceneCacheControlSingleton "
        + "ShaderRegistrySingleton SceneTouchLayerSingleton ModelViewManagerSingleton NavigationManagerSingleton "
        + "NavMeshNavigatorSingleton AoiManagerSingleton ImageEffectBase ImagePickerBridgeSingleton "
        + "LocationBridgeSingleton VoiceRecorderSingleton CookieManagerSingleton FrameRateMonitorSingleton "
        + "PlatformSdkBridgeSingleton PatchHelperSingleton SoundManagerSingleton CellQuadScatterSingleton "
        + "KeepAliveSenderSingleton",
        "",
        new(
            "Engine",
            "EngineObject SceneObject Time SystemInfo Component SwitchableComponent Transform Resources TextAsset "
            + "ScriptComponent Application Keyframe AnimationCurve RenderSettings Physics Rigidbody Rect Camera "
            + "Animation Animator AnimationClip Renderer RenderTexture MeshRenderer Font Screen Resolution Input "
            + "Shader Material Collider BoxCollider Texture Texture2D Matrix4x4 UiRect UiRectUtility Canvas UiGroup "
            + "Motion",
            "",
            new(
                "UI",
                "Outline PositionAsUV1 Shadow Image RawImage Text Button Dropdown InputField Scrollbar ScrollRect "
                + "Selectable Slider Toggle ToggleGroup AspectRatioFitter ContentSizeFitter GridLayoutGroup "
                + "HorizontalLayoutGroup LayoutElement VerticalLayoutGroup Mask RectMask2D CanvasScaler "
                + "CanvasRaycaster UiMeshEffect MaskableGraphic Graphic LayoutGroup LinearLayoutGroup",
                "",
                new("Image"),
                new("Dropdown", "DropdownOption DropdownOptionList"),
                new("InputField", "", "InputValidation"),
                new("Scrollbar"),
                new("ScrollRect"),
                new("Selectable"),
                new("Slider"),
                new("Toggle"),
                new("AspectRatioFitter"),
                new("ContentSizeFitter"),
                new("GridLayoutGroup"),
                new("CanvasScaler"),
                new("CanvasRaycaster")),
            new(
                "Pointing",
                "UiEvent PointerEvent UiRaycastHit UiComponent UiRaycaster UiEventBase EventTrigger",
                "",
                new LuaModule("PointerEvent")),
            new("Camera", "", "CameraCallback"),
            new("Texture2D"),
            new("UiRect", "", "PropertiesDrivenCallback"),
            new("Application", "", "AdvertisingIdCallback LowMemoryCallback LogCallback"),
            new("Callbacks", "", "Callback BoolCallback"),
            new("Font", "", "TextureRebuiltCallback"),
            new("Canvas", "", "WillRenderCallback")),
        new("CookieManagerSpace", "CookieManager"),
        new(
            "StatManager",
            "StatManager",
            "",
            new LuaModule("StatManager")),
        new(
            "UILib",
            "Outline PositionAsUV1 Shadow Image RawImage Text Button Dropdown InputField Scrollbar ScrollRect "
            + "Selectable Slider Toggle ToggleGroup AspectRatioFitter ContentSizeFitter GridLayoutGroup "
            + "HorizontalLayoutGroup LayoutElement VerticalLayoutGroup Mask RectMask2D TextLink ToggleViewGovern "
            + "UISequenceFrame ImageMirror RawImageBorder GraphicColorGradientEffect GraphicFlipEffect "
            + "GraphicMirrorEffect TextColorGradientEffect TextSpaceColorGradientEffect TextSpaceEffect "
            + "TextBoldEffect ColorGraphic EmptyGraphic PolygonGraphic",
            "",
            new("ImageMirror"),
            new("GraphicColorGradientEffect"),
            new("GraphicFlipEffect"),
            new("GraphicMirrorEffect")),
        new(
            "UI",
            "UIRoot UIPanel UIResManager UIUtil UISceneObjectUtil UITransformUtil UIRectTransformUtil "
            + "UIComponentUtil UIColorUtil UIDepth PenetrateClickEventer PenetratePointerEventer "
            + "PenetrateDragEventer PenetrateEventer PenetrateScrollRectEventer ButtonLuaListener ClickLuaListener "
            + "DragLuaListener EventLuaListener ToggleLuaListener InputFieldLuaListener DropdownLuaListener "
            + "UIVirtualList UIRichText TextOutline UIClipper PostUIGrayMaterial PostUIDiscolorMaterial "
            + "PostUIFrostedGlassMaterial PostUIDissolveMaterial PostUILinearDodgeMaterial BasePostUIMaterial "
            + "BasePostMaterial",
            "",
            new("UIDepth"),
            new("UIVirtualList", "", "OnBoolDelegate OnViodDelegate"),
            new("UIRichText", "RichTextElement RichTextPoolEntry"),
            new("DragLuaListener", "", "PointerEventDataDelegate")),
        new(
            "Tweening",
            "",
            "",
            new LuaModule(
                "Tweens",
                "TweenManager Tween TweenSequence Tweener VirtualTween TweenEase TweenParams TweenShortcuts "
                + "TweenUIShortcuts",
                "TweenCallback TweenIntCallback TweenFloatCallback EaseFunction",
                new(
                    "Core",
                    "TweenItemBase",
                    "GetFloat SetFloat GetDouble SetDouble GetInt SetInt GetUInt SetUInt GetLong SetLong GetULong "
                    + "SetULong GetString SetString GetVector2 SetVector2 GetVector3 SetVector3 GetVector4 "
                    + "SetVector4 GetQuaternion SetQuaternion GetColour SetColour GetRect SetRect GetRectOffset "
                    + "SetRectOffset"),
                new("TweenUIShortcuts", "TweenUIUtils"))),
        new("SceneEntity"),
        new("EffectAttachInfo"),
        new("GraphicsQuality", "QualityProfile"),
        new("EntityEffect", "", "mSuccessCallBack"),
        new("EffectManager", "EffectTextureRef"),
        new("SceneEffect", "", "mSuccessCallBack"),
        new("TerrainHelper"),
        new("FrameRateMonitor"),
        new("SoundManager"),
        new("Delegates", "", "BoolAction BoolFunction Action FontAction RequestAction LogFilter"),
        new("MonoHelper", "", "gameObjectDelegate"),
        new("DesktopHostBridge", "", "HttpDelegate"),
        new("ShaderRegistry", "", "AllShaderFindComplete ShaderFindComplete"),
        new("AoiManager", "", "aoiDelegate"));
}
