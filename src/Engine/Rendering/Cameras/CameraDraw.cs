using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>
/// Everything that drawing one camera changes. Nested draws each have their own, so nothing needs to be put back.
/// </summary>
internal sealed partial class CameraDraw(RenderSystem system)
{
    CameraValues values;
    LightValues lightValues;
    LightParts seenLights;

    public GraphicsDevice Device => system.Device;

    /// <summary>None while screen canvases are drawn.</summary>
    public Camera? Camera { get; private set; }

    /// <summary>What the camera draws into instead of its output, for the passes.</summary>
    public RenderTexture? Picture { get; set; }

    /// <summary>Scripts that take the finished picture.</summary>
    public List<ScriptComponent> Passes { get; } = [];

    /// <summary>What "no target" means to callbacks.</summary>
    public DrawTarget Default { get; private set; }

    /// <summary>The camera's part of that.</summary>
    public PixelArea DefaultPart { get; private set; }

    public DrawTarget Target { get; set; }

    public PixelArea Viewport { get; set; }

    public int CullingMask { get; set; }

    public Frustum Frustum { get; private set; }

    /// <summary>For each layer, how far it is seen; 0 goes to the far plane.</summary>
    public float[]? LayerDistances { get; set; }

    public bool LayersAreSpheres { get; set; }

    public bool InvertsCulling { get; set; }

    /// <summary>What else than the sun falls on what it sees.</summary>
    public LightParts Lights { get; set; }

    /// <summary>Only what casts shadows counts, and nobody sees it.</summary>
    public bool IsCasting => Lights == LightParts.Casting;

    /// <summary>What takes long may wait for the next frame.</summary>
    public bool IsRepeated { get; set; }

    /// <summary>Slot in the <see cref="RenderScene"/> of what hands over its draws; -1 for what only falls on it.</summary>
    public int Source { get; set; }

    /// <summary>While set, everything that is added shows the projector's material instead of its own.</summary>
    public Projector? Projector { get; set; }

    public Shader? Replacement { get; set; }

    /// <summary>Empty: the replacement draws everything.</summary>
    public string ReplacementTag { get; set; } = "";

    /// <summary>False until the camera's matrices are known.</summary>
    public bool HasView { get; private set; }

    public ref readonly CameraValues Values => ref values;

    public Vector3 Position { get; private set; }

    /// <summary>Direction of view.</summary>
    public Vector3 Forward { get; private set; }

    public void SetView(in CameraValues wanted, in Matrix cullingMatrix)
    {
        values = wanted;
        HasView = true;
        Position = new Vector3(wanted.Position.X, wanted.Position.Y, wanted.Position.Z);
        Forward = -new Vector3(wanted.View.M13, wanted.View.M23, wanted.View.M33);
        Frustum = new Frustum(cullingMatrix);
    }

    /// <summary>After the view: which lights may fall on what the camera sees.</summary>
    public void FindLights()
    {
        if (system.Light.WriteLamps(ref lightValues, values))
            Lights |= LightParts.Lamps;
        if (system.Shadows.FallAround(Position))
            Lights |= LightParts.Shadows;
    }

    /// <summary>When everything has been added: shadows that fall on none of it are not even drawn.</summary>
    public void WriteLights()
    {
        if (seenLights == LightParts.None)
            return;
        var pixelToEye = LightValues.PixelToEyeOf(values, Viewport);
        lightValues.PixelToWorld = pixelToEye * Matrix.CreateTranslation(Position);
        if ((seenLights & LightParts.Lamps) != 0)
            lightValues.FindReach(values, Viewport);
        if ((seenLights & LightParts.Shadows) != 0)
            system.Shadows.Write(ref lightValues, pixelToEye, Position);
    }

    /// <param name="output">Where the camera's picture belongs.</param>
    public void Begin(Camera? camera, DrawTarget output)
    {
        Camera = camera;
        SetDefault(output, output.Area);
        HasView = false;
        CullingMask = -1;
        (InvertsCulling, IsRepeated) = (false, false);
        (Lights, seenLights, lightValues) = (LightParts.None, LightParts.None, default);
    }

    public void SetDefault(in DrawTarget target, PixelArea part) => (Default, DefaultPart) = (target, part);

    /// <summary>Lets go of everything that was drawn.</summary>
    public void End()
    {
        if (Picture != null)
            system.Temporaries.Return(Picture);
        (Camera, Picture) = (null, null);
        Passes.Clear();
        (Default, Target, Replacement, LayerDistances) = (default, default, null, null);
        ClearItems();
    }
}
