using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>
/// Gives its object a material of its own whose texture runs through tiles, is cut out by a mask and bent by a flow.
/// </summary>
public sealed class EffectMaterialScript : NcEffectBehaviour
{
    static readonly int[] queues = [3000, 3001, 3002, 4001];
    static readonly int maskId = Shader.PropertyId("_Mask");
    static readonly int flowId = Shader.PropertyId("_Flow");
    static readonly int placeId = Shader.PropertyId("_Place");
    static readonly int maskPlaceId = Shader.PropertyId("_MaskPlace");
    static readonly int turnsId = Shader.PropertyId("_Turns");
    static readonly int tileId = Shader.PropertyId("_Tile");
    static readonly int driftId = Shader.PropertyId("_Drift");

    /// <summary>In the place of the usual ones.</summary>
    public Shader? AlphaBlendShader;

    public Shader? AdditiveShader;

    /// <summary>To begin with, instead of one made of a shader.</summary>
    public Material? material;

    public MaterialBlend blend;
    public MaterialLayer layer = MaterialLayer.Middle;
    public SequenceType seqType;

    /// <summary>For authors alone.</summary>
    public bool savematfile = true;

    public Colour color = Colour.White;
    public float brightness = 1;

    public Texture? mainTex;
    public float uoffset;
    public float voffset;
    public float uscale = 1;
    public float vscale = 1;

    /// <summary>Degrees, like the other rotations.</summary>
    public float uvrotate;

    /// <summary>Where it is dark or transparent, nothing is seen.</summary>
    public Texture? maskTex;

    public float maskuoffset;
    public float maskvoffset;
    public float maskuscale = 1;
    public float maskvscale = 1;
    public float maskuvrotate;

    /// <summary>Its red and green move the texture sideways and up.</summary>
    public Texture? flowTex;

    /// <summary>How fast it scrolls, in textures a second.</summary>
    public float flowuspeed;

    public float flowvspeed;

    /// <summary>Seconds before the flow begins, and how long it lasts.</summary>
    public float flowDelayTime;

    public float flowStopTime = 999;

    /// <summary>Added to the colours of the flow: half a colour then moves nothing.</summary>
    public float flowOffset = -0.5f;

    public float flowRotate;
    public float flowStrengthValue = 0.1f;

    /// <summary>Of the strength, while the flow lasts.</summary>
    public AnimationCurve flowStrengthCurve = new();

    public int tileCol = 1;
    public int tileRow = 1;

    /// <summary>Seconds for each tile; or the number of the only one.</summary>
    public float seqValue;

    /// <summary>Seconds in which nothing is seen yet.</summary>
    public float delay;

    /// <summary>Nothing is seen after the last tile.</summary>
    public bool once;

    readonly RendererWait wait = new();
    Renderer? renderer;
    Material[] authored = [];
    Material? own;
    float lastStep;
    int tile;
    int columns;
    int rows;

    internal override float PlayTime(int level) => once && seqType == SequenceType.TimeSequence
        ? Math.Max(delay, 0) + Math.Max(tileCol * tileRow, 1) * Math.Max(seqValue, 0)
        : 0;

    /// <summary>Whoever colours the object finds its own material there, in whatever order they begin.</summary>
    internal override void OnAppearing() => PutOn();

    internal override void OnPutAway()
    {
        if (renderer == null || own == null)
            return;
        if (authored.Length > 0)
            renderer.SharedMaterial = authored[0];
        else
            renderer.SharedMaterials = authored;
    }

    protected override void Begin()
    {
        PutOn();
        tile = 0;
        lastStep = Amount(delay, nameof(delay));
        (columns, rows) = (Math.Max(tileCol, 1), Math.Max(tileRow, 1));
        if (tileCol < 1 || tileRow < 1)
            Complain("its texture has no tiles");
        if (renderer == null)
            Complain("nothing draws it");
        if (own != null)
            Show(own, 0);
    }

    protected override void OnFrame()
    {
        var time = ReadClock();
        if (own != null)
            Show(own, time);
    }

    protected override void OnDisabled() => wait.End();

    /// <summary>Also when it was never active.</summary>
    protected override void OnEnded() => DestroyNow(own, assets: true);

    void PutOn()
    {
        renderer = SceneObject.FindComponent<Renderer>();
        if (renderer == null)
            return;
        if (own == null)
        {
            authored = renderer.SharedMaterials;
            own = MakeMaterial();
        }

        if (own != null)
            renderer.SharedMaterial = own;
    }

    /// <summary>Null when there is nothing to make it of.</summary>
    Material? MakeMaterial()
    {
        var made = material.OrNull() is { } model ? new Material(model) : null;
        if (made == null && FindShader() is { } shader)
            made = new Material(shader);
        if (made == null)
        {
            Complain("it has no shader");
            return null;
        }

        if (mainTex != null)
            made.SetTexture(ShaderRegistry.BlitSourceId, mainTex);
        if (maskTex != null)
            made.SetTexture(maskId, maskTex);
        if (flowTex != null)
            made.SetTexture(flowId, flowTex);
        made.SetVector(placeId, new Vector4(uoffset, voffset, uscale, vscale));
        made.SetVector(maskPlaceId, new Vector4(maskuoffset, maskvoffset, maskuscale, maskvscale));
        made.SetVector(turnsId, new Vector4(uvrotate, maskuvrotate, flowRotate, 0));
        made.SetColour(ShaderRegistry.ColorId, color);
        made.SetFloat(ShaderRegistry.BrightnessId, brightness);
        if ((uint)layer < (uint)queues.Length)
            made.RenderQueue = queues[(int)layer];
        return made;
    }

    Shader? FindShader()
    {
        var (given, name) = blend == MaterialBlend.Additive
            ? (AdditiveShader, "Effect/Flow Add")
            : (AlphaBlendShader, "Effect/Flow Alpha");
        return given.OrNull() ?? ShaderRegistry.Current.FindShader(name);
    }

    void Show(Material shown, float time)
    {
        var isSeen = time >= delay || !(delay > 0);
        if (isSeen)
            ChooseTile(time);
        if (once && tile >= columns * rows)
            isSeen = false;
        var window = TextureWindow.Tile(tile, columns, rows);
        shown.SetVector(tileId, new Vector4(window.Z, window.W, window.X, window.Y));
        if (isSeen)
            wait.End();
        else
            wait.Begin(SceneObject);
        shown.SetVector(driftId, Drift(time - flowDelayTime));
    }

    void ChooseTile(float time)
    {
        var count = columns * rows;
        if (seqType == SequenceType.FixedFrame)
        {
            tile = float.IsFinite(seqValue) ? Math.Abs((int)seqValue % count) : 0;
            return;
        }

        // Without a time of their own, tiles change with the frames of the game.
        var steps = seqValue > 0 ? (int)((time - lastStep) / seqValue) : time > lastStep ? 1 : 0;
        if (steps <= 0)
            return;
        lastStep = seqValue > 0 ? lastStep + steps * seqValue : time;
        if (seqType == SequenceType.TimeRandom)
            tile = Random.Shared.Next(count);
        else
            tile = once ? Math.Min(tile + steps, count) : (tile + steps) % count;
    }

    /// <param name="time">Since the flow began.</param>
    Vector4 Drift(float time)
    {
        if (flowTex == null || time < 0)
            return default;
        time = Math.Min(time, flowStopTime);
        var strength = flowStrengthCurve.Evaluate(time / flowStopTime) * flowStrengthValue;
        return new Vector4(flowuspeed * time, flowvspeed * time, float.IsFinite(strength) ? strength : 0, flowOffset);
    }
}
