using System.Text;

namespace Kelmo;

/// <summary>
/// Values that host and scripts share; scripts may change every public one. Layers are looked up by their own names
/// when the class is first used. The builders are for scripts and the main thread: code that may run elsewhere keeps
/// its own.
/// </summary>
public class GameDefines
{
    public static int LayerUI9 = ProjectLayers.Number();
    public static int LayerUI0 = ProjectLayers.Number();
    public static int LayerUI1 = ProjectLayers.Number();

    /// <summary>
    /// Screen effects lie here; models and effects that change their layer leave what is on it alone.
    /// </summary>
    public static int LayerUI2 = ProjectLayers.Number();

    public static int LayerUI3 = ProjectLayers.Number();
    public static int LayerUI4 = ProjectLayers.Number();
    public static int LayerUI6 = ProjectLayers.Number();
    public static int LayerUI5 = ProjectLayers.Number();
    public static int LayerUI7 = ProjectLayers.Number();
    public static int LayerUI8 = ProjectLayers.Number();

    /// <summary>What height, slope and touches are measured against.</summary>
    public static int LayerGround = ProjectLayers.Number();

    public static int LayerMainRole = ProjectLayers.Number();
    public static int LayerOtherRole = ProjectLayers.Number();
    public static int LayerMonster = ProjectLayers.Number();
    public static int LayerNpc = ProjectLayers.Number();
    public static int LayerOtherEntity = ProjectLayers.Number();
    public static int LayerModelView = ProjectLayers.Number();
    public static int LayerEffect = ProjectLayers.Number();

    /// <summary>
    /// Effects on entities. Objects here keep their layer when the model around them changes its own.
    /// </summary>
    public static int LayerEntityEffect = ProjectLayers.Number();

    public static int LayerScript1 = ProjectLayers.Number();

    /// <summary>None until scripts choose one.</summary>
    public static int LayerDistortionMask = -1;

    public static int LayerScript2 = ProjectLayers.Number();
    public static int LayerScript3 = ProjectLayers.Number();

    /// <summary>For scripts, with a cull distance of its own.</summary>
    public static int LayerCull1 = ProjectLayers.Number();

    public static int LayerCull2 = ProjectLayers.Number();
    public static int LayerWater = ProjectLayers.Number();

    /// <summary>Effects on entities that ask for it; they keep it through every change of the model's layer.</summary>
    public static int LayerEntityEffectFixed = ProjectLayers.Number();

    /// <summary>Seconds after which a model template without users goes.</summary>
    public static float TemplateIdleExpiry = 60;

    /// <summary>Seconds by which unused templates age at a scene change.</summary>
    public static float TemplateSceneChangeAge = 10;

    public static float ModelCacheSceneChangeAge = 5;

    /// <summary>
    /// Seconds after which a cached model without users goes; the keep times below are added at a scene change.
    /// </summary>
    public static float ModelCacheIdleTime = 60;

    public static float ModelKeepTimeMainRole = 120;
    public static float ModelKeepTimeOtherRole = 90;
    public static float ModelKeepTimePet = 40;
    public static float ModelKeepTimeMount = 60;
    public static float ModelKeepTimeWing = 60;

    /// <summary>From this many users on, a template is reported at a scene change.</summary>
    public static int HeavyTemplateUserCount = 3;

    public static float ScriptFloat1 = 30;
    public static float ScriptFloat2 = 5;
    public static float ScriptFloat3 = 900;
    public static int ScriptInt1 = 50;
    public static int ScriptInt2 = 25;
    public static int ScriptInt3 = 8;
    public static float ScriptFloat4 = 1200;
    public static float ScriptFloat5 = 600;

    /// <summary>The most cached effects that one pass lets go.</summary>
    public static int EffectCacheReleaseStep = 4;

    /// <summary>Seconds for which a panel's bundle stays after its last use.</summary>
    public static int UIBundleHoldTime = 60;

    public static StringBuilder? SharedTextBuilder = new(400);
    public static StringBuilder? LogTextBuilder = new(400);
    public static StringBuilder? DownloadListTextBuilder = new(400);

    public static int HeightLevel1 = -200;
    public static int HeightStep = 20;
    public static int HeightLevel2 = -180;
    public static int HeightLevel3 = -160;
    public static int HeightLevel4 = -140;
    public static int HeightLevel5 = -120;

    /// <summary>Half a step above it, ground projectors are parked.</summary>
    public static int HeightLevel6 = -100;

    public static int HeightLevel7 = -80;
    public static int HeightLevel8 = -60;
    public static int HeightLevel9 = -40;

    /// <summary>Finished load batches that are completed in one frame.</summary>
    public static int BatchCompletionsPerFrame = 1;

    public static int ScriptInt4 = 3;
    public static bool ScriptFlag1;
    public static int ScriptInt5 = 3000;
    public static bool ScriptFlag2 = true;
    public static int ScriptInt6 = 129;
    public static bool ScriptFlag3 = true;
    public static bool ScriptFlag4 = true;
    public static bool ScriptFlag5 = true;
    public static bool ScriptFlag6 = true;
    public static bool ScriptFlag7;
    public static bool ScriptFlag8;

    /// <summary>Bones whose skinned children belong to what the entity carries, not to its model.</summary>
    public static string[]? AttachNodeNames = ["bind_head", "bind_chest", "bind_hand_l", "bind_hand_r", "bind_foot"];

    public static int ScriptInt7 = 10;

    /// <summary>While on, the pictures on the ground below entities are parked out of sight.</summary>
    public static bool GroundProjectorsOff;

    /// <summary>While on, scripts give each new entity a text that is kept with it.</summary>
    public static bool TrackEntityCreation;

    public static bool ScriptFlag9 = true;

    /// <summary>Where the camera that draws plane shadows stands among the cameras.</summary>
    internal static int PlaneShadowCameraDepth = 1;
}
