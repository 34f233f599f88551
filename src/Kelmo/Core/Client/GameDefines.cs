using System.Text;

namespace Kelmo;

/// <summary>
/// Values that host and scripts share; scripts may change every public one. Layers are looked up by their own names
/// when the class is first used. The builders are for scripts and the main thread: code that may run elsewhere keeps
/// its own.
/// </summary>
public class GameDefines
{
    internal static GameDefines Current => ClientParts.Of<GameDefines>();

    public int LayerUI9 = ProjectLayers.Number();
    public int LayerUI0 = ProjectLayers.Number();
    public int LayerUI1 = ProjectLayers.Number();

    /// <summary>
    /// Screen effects lie here; models and effects that change their layer leave what is on it alone.
    /// </summary>
    public int LayerUI2 = ProjectLayers.Number();

    public int LayerUI3 = ProjectLayers.Number();
    public int LayerUI4 = ProjectLayers.Number();
    public int LayerUI6 = ProjectLayers.Number();
    public int LayerUI5 = ProjectLayers.Number();
    public int LayerUI7 = ProjectLayers.Number();
    public int LayerUI8 = ProjectLayers.Number();

    /// <summary>What height, slope and touches are measured against.</summary>
    public int LayerGround = ProjectLayers.Number();

    public int LayerMainRole = ProjectLayers.Number();
    public int LayerOtherRole = ProjectLayers.Number();
    public int LayerMonster = ProjectLayers.Number();
    public int LayerNpc = ProjectLayers.Number();
    public int LayerOtherEntity = ProjectLayers.Number();
    public int LayerModelView = ProjectLayers.Number();
    public int LayerEffect = ProjectLayers.Number();

    /// <summary>
    /// Effects on entities. Objects here keep their layer when the model around them changes its own.
    /// </summary>
    public int LayerEntityEffect = ProjectLayers.Number();

    public int LayerScript1 = ProjectLayers.Number();

    /// <summary>None until scripts choose one.</summary>
    public int LayerDistortionMask = -1;

    public int LayerScript2 = ProjectLayers.Number();
    public int LayerScript3 = ProjectLayers.Number();

    /// <summary>For scripts, with a cull distance of its own.</summary>
    public int LayerCull1 = ProjectLayers.Number();

    public int LayerCull2 = ProjectLayers.Number();
    public int LayerWater = ProjectLayers.Number();

    /// <summary>Effects on entities that ask for it; they keep it through every change of the model's layer.</summary>
    public int LayerEntityEffectFixed = ProjectLayers.Number();

    /// <summary>Seconds after which a model template without users goes.</summary>
    public float TemplateIdleExpiry = 60;

    /// <summary>Seconds by which unused templates age at a scene change.</summary>
    public float TemplateSceneChangeAge = 10;

    public float ModelCacheSceneChangeAge = 5;

    /// <summary>
    /// Seconds after which a cached model without users goes; the keep times below are added at a scene change.
    /// </summary>
    public float ModelCacheIdleTime = 60;

    public float ModelKeepTimeMainRole = 120;
    public float ModelKeepTimeOtherRole = 90;
    public float ModelKeepTimePet = 40;
    public float ModelKeepTimeMount = 60;
    public float ModelKeepTimeWing = 60;

    /// <summary>From this many users on, a template is reported at a scene change.</summary>
    public int HeavyTemplateUserCount = 3;

    public float ScriptFloat1 = 30;
    public float ScriptFloat2 = 5;
    public float ScriptFloat3 = 900;
    public int ScriptInt1 = 50;
    public int ScriptInt2 = 25;
    public int ScriptInt3 = 8;
    public float ScriptFloat4 = 1200;
    public float ScriptFloat5 = 600;

    /// <summary>The most cached effects that one pass lets go.</summary>
    public int EffectCacheReleaseStep = 4;

    /// <summary>Seconds for which a panel's bundle stays after its last use.</summary>
    public int UIBundleHoldTime = 60;

    public StringBuilder? SharedTextBuilder = new(400);
    public StringBuilder? LogTextBuilder = new(400);
    public StringBuilder? DownloadListTextBuilder = new(400);

    public int HeightLevel1 = -200;
    public int HeightStep = 20;
    public int HeightLevel2 = -180;
    public int HeightLevel3 = -160;
    public int HeightLevel4 = -140;
    public int HeightLevel5 = -120;

    /// <summary>Half a step above it, ground projectors are parked.</summary>
    public int HeightLevel6 = -100;

    public int HeightLevel7 = -80;
    public int HeightLevel8 = -60;
    public int HeightLevel9 = -40;

    /// <summary>Finished load batches that are completed in one frame.</summary>
    public int BatchCompletionsPerFrame = 1;

    public int ScriptInt4 = 3;
    public bool ScriptFlag1;
    public int ScriptInt5 = 3000;
    public bool ScriptFlag2 = true;
    public int ScriptInt6 = 129;
    public bool ScriptFlag3 = true;
    public bool ScriptFlag4 = true;
    public bool ScriptFlag5 = true;
    public bool ScriptFlag6 = true;
    public bool ScriptFlag7;
    public bool ScriptFlag8;

    /// <summary>Bones whose skinned children belong to what the entity carries, not to its model.</summary>
    public string[]? AttachNodeNames = ["bind_head", "bind_chest", "bind_hand_l", "bind_hand_r", "bind_foot"];

    public int ScriptInt7 = 10;

    /// <summary>While on, the pictures on the ground below entities are parked out of sight.</summary>
    public bool GroundProjectorsOff;

    /// <summary>While on, scripts give each new entity a text that is kept with it.</summary>
    public bool TrackEntityCreation;

    public bool ScriptFlag9 = true;

    /// <summary>Drops and flakes, which cameras of their own draw over the scene.</summary>
    internal int LayerWeather = ProjectLayers.Number();

    /// <summary>Where the camera that draws plane shadows stands among the cameras.</summary>
    internal int PlaneShadowCameraDepth = 1;
}
