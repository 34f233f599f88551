/*
 * Draws, copies, clears and reads right away on the active target, for scripts, picture passes and
 * the final screen. A draw first calls Prepare, which binds the target and sets camera and world,
 * then Apply, which sets program and state, and only then Draw. DrawNow takes its material and
 * pass from the last Activate, whereas Blit brings its own and leaves its destination active. Copy
 * moves colour between targets without a material. All drawing paths go through Bind or Copy,
 * which also clear old contents that nothing will cover.
 */
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Draws at once, outside the sorted lists.</summary>
internal sealed partial class RenderSystem
{
    readonly PropertyBlock blitValues = new();
    readonly StreamMesh lines = new();
    DrawTarget active;
    Material? activeMaterial;
    int activePass;
    Mesh? fullScreen;
    Material? copyMaterial;

    /// <summary>None stands for the camera's own picture, or the screen.</summary>
    public RenderTexture? Active
    {
        // Compares with the default of this moment, so the same target may read as null inside one
        // camera and as itself outside it.
        get => active == DefaultTarget ? null : active.Main;
        set => active = value == null ? DefaultTarget : new DrawTarget(value);
    }

    /// <summary>Whose eyes stand in while no camera is being drawn.</summary>
    public Camera? Chosen
    {
        get => field.OrNull();
        set;
    }

    /// <summary>
    /// Changes with the camera stack: inside a picture pass it is that pass's destination.
    /// </summary>
    DrawTarget DefaultTarget => Current?.Default ?? new DrawTarget(Screen);

    /// <summary>Covers a whole target. Positions are those of the corners, coordinates run from 0 to 1.</summary>
    Mesh FullScreen => fullScreen ??= new Mesh
    {
        Name = "FullScreen",
        Vertices = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
        Triangles = [0, 1, 2, 2, 3, 0],
    };

    Material CopyMaterial => copyMaterial ??= new Material(Shaders.Own("Copy")).ForAll();

    public void SetActive(RenderBuffer colour, RenderBuffer depthBuffer) =>
        active = colour.Owner == null && depthBuffer.Owner == null
            ? DefaultTarget
            : new DrawTarget(colour.Owner, depthBuffer.Owner);

    /// <summary>False when the material has no pass of that number that works.</summary>
    public bool Activate(Material material, int pass)
    {
        (activeMaterial, activePass) = (material, material.Shader.OrNull()?.IndexOf(pass) ?? -1);
        // A missing pass is kept as -1, which Apply refuses, so a later DrawNow draws nothing
        // instead of using an older pass.
        return activePass >= 0;
    }

    /// <summary>Draws every part of a mesh with the pass that is active.</summary>
    public void DrawNow(Mesh mesh, in Matrix world)
    {
        if (mesh.Ready(Device) is not { } upload)
            return;
        Prepare(ClearParts.None, world);
        if (!Apply(activeMaterial, activePass, null, isFullScreen: false))
            return;
        for (var part = 0; part < mesh.PartCount; part++)
            Draw(upload.Part(part));
    }

    /// <summary>Lines over the active target, whose sides run from 0 to 1, with the pass that is active.</summary>
    public void DrawNow(ReadOnlySpan<Line> drawn)
    {
        lines.Clear();
        foreach (ref readonly var line in drawn)
        {
            Colour32 colour = line.Colour;
            // Each line takes two new vertices, so the second one has the indices 2 and 3.
            lines.Indices.Add(lines.Vertices.Count);
            lines.Indices.Add(lines.Vertices.Count + 1);
            lines.Vertices.Add(new StreamVertex { Position = line.From, Colour = colour });
            lines.Vertices.Add(new StreamVertex { Position = line.To, Colour = colour });
        }

        Prepare(ClearParts.None, Matrix.Identity, Maths.Orthographic(0, 1, 0, 1, -1, 100));
        // The stream mesh gives triangles by default, so the topology is changed on the copy of
        // its geometry.
        if (Apply(activeMaterial, activePass, null, isFullScreen: false))
            Draw(lines.All(Device) with { Topology = Topology.Lines });
    }

    /// <summary>Triangles over the finished screen, in pixels from the bottom left.</summary>
    public void DrawOverScreen(StreamMesh drawn, Material material)
    {
        // The screen stays the active target afterwards.
        active = new DrawTarget(Screen);
        Prepare(ClearParts.None, Matrix.Identity, Maths.Orthographic(0, Screen.Width, 0, Screen.Height, -1, 100));
        if (Apply(material, 0, null, isFullScreen: true))
            Draw(drawn.All(Device));
    }

    /// <summary>Takes a picture through a material. Without a pass number, every pass is drawn in turn.</summary>
    public void Blit(RenderTexture? destination, Texture? source, Material material, int passNumber)
    {
        active = destination == null ? DefaultTarget : new DrawTarget(destination);
        // Checked after null has been resolved, so a source that is the camera's own picture is
        // caught too.
        CheckApart(source, active.Colour);
        blitValues.Clear();
        if (source != null)
            blitValues.SetTexture(PropertyIds.MainTexture, source);
        var shader = material.Shader.OrNull();
        var count = shader?.Passes.Length ?? 0;
        // Old colours need no clearing if the pass fills the whole target. A stencil could leave
        // pixels out, so it rules this out. A negative index, as for a number that is not found,
        // falls back to the first pass.
        var covers = count > 0 && material.Stencil == null && shader!.Passes[Math.Max(shader.IndexOf(passNumber), 0)].Covers;
        Prepare(covers ? ClearParts.Colour : ClearParts.None, Matrix.Identity);
        var upload = FullScreen.Ready(Device)!;
        var isDrawn = false;
        for (var pass = 0; pass < count; pass++)
        {
            // A negative number lets all passes through; one whose program is missing is skipped.
            if (passNumber >= 0 && shader!.Passes[pass].Number != passNumber
                || !Apply(material, pass, blitValues, isFullScreen: true))
                continue;
            Draw(upload.Part(0));
            isDrawn = true;
        }

        // Lets go of the source, which may be a temporary.
        blitValues.Clear();
        if (isDrawn)
            return;
        LogOnce($"Material {material.Name} has no pass {passNumber} that works");
        // The broken colour makes the failure visible in the target instead of leaving old
        // contents there.
        Device.Clear(active.Area, ClearParts.Colour, DefaultTextures.BrokenColour);
    }

    /// <summary>Without a source the destination becomes clear.</summary>
    public void Blit(RenderTexture? destination, Texture? source)
    {
        active = destination == null ? DefaultTarget : new DrawTarget(destination);
        // Two pictures with colour are copied directly; other textures need the copy material.
        // With no destination inside a camera, only that camera's part is filled, so others
        // sharing the target keep theirs.
        if (source == null)
            ClearActive(ClearParts.Colour, Colour.Clear);
        else if (source is RenderTexture { HasColour: true } picture && active.Colour is { HasColour: true } target)
            Copy(
                new DrawTarget(picture), picture.Area, active,
                destination == null && Current is { } draw ? draw.DefaultPart : target.Area);
        else
            Blit(active.Colour, source, CopyMaterial, 0);
    }

    public void CopyActive(RenderTexture destination) =>
        Copy(active, active.Area, new DrawTarget(destination), destination.Area);

    public void ClearActive(ClearParts parts, Colour colour)
    {
        // The parts are named as covered because the next line clears them over the whole area.
        Bind(active, active.Area, parts);
        Device.Clear(active.Area, parts, colour);
    }

    /// <summary>Pixels of the active target; what lies outside it is left out.</summary>
    public Picture ReadActive(PixelArea area, TextureFormat format)
    {
        // With a target 100 wide, X = -10 and Width = 50 give left 0 and right 40. An area wholly
        // outside gives a width of zero, since right is never below left. The sum is taken as long
        // so that large values do not overflow.
        var (left, bottom) = (Math.Clamp(area.X, 0, active.Area.Width), Math.Clamp(area.Y, 0, active.Area.Height));
        var right = (int)Math.Clamp((long)area.X + area.Width, left, active.Area.Width);
        var top = (int)Math.Clamp((long)area.Y + area.Height, bottom, active.Area.Height);
        var picture = new Picture(right - left, top - bottom, format);
        var shown = active.Main.Ready(Device);
        // A target without colour is bound as depth alone.
        Device.SetTarget(active.HasColour ? shown : null, active.FaceOrFirst, active.HasColour ? null : shown);
        Device.ReadPixels(new PixelArea(left, bottom, picture.Width, picture.Height), Formats.Of(format), picture.Bytes);
        return picture;
    }

    /// <summary>The whole screen, without its transparency.</summary>
    public Picture ReadScreen()
    {
        active = new DrawTarget(Screen);
        return ReadActive(Screen.Area, TextureFormat.Rgb24);
    }

    /// <summary>Copies the finished screen to the window.</summary>
    public void Present((int Width, int Height) window)
    {
        // Otherwise the cameras filled no pixels of the screen, and there is nothing new to show.
        if (IsLookedAt)
            Device.CopyToWindow(Screen.Ready(Device), Screen.Area, window.Width, window.Height);
    }

    /// <summary>
    /// Reading a texture while drawing into it has no defined result.
    /// </summary>
    static void CheckApart(Texture? source, RenderTexture? destination)
    {
        if (source is not null && ReferenceEquals(source, destination))
            throw new ArgumentException($"{source.Name} cannot be drawn into itself");
    }

    /// <summary>Colour alone, stretched to fit.</summary>
    void Copy(in DrawTarget from, PixelArea source, in DrawTarget to, PixelArea destination)
    {
        // Both targets must have colour; callers check this first.
        var (shown, drawn) = (from.Colour!, to.Colour!);
        CheckApart(shown, drawn);
        var picture = shown.Ready(Device);
        // Only a copy over the whole target covers its old colours. Otherwise what Attach reports
        // as old is cleared before the copy, so that the rest does not show leftovers.
        var (target, _) = drawn.Attach(
            Device, ClearParts.Colour, destination == to.Area ? ClearParts.Colour : ClearParts.None, intoSamples: false,
            out var old);
        if (old != ClearParts.None)
            Device.ClearTexture(target, drawn.IsCube, null, drawn.Area, old);
        // Stretching blends neighbouring pixels unless the source asks for point filtering.
        Device.CopyColour(
            picture, from.FaceOrFirst, source, target!, to.FaceOrFirst, destination, shown.FilterMode != FilterMode.Point);
    }

    /// <summary>Makes the target current; clears what nobody drew and the next drawing does not cover.</summary>
    /// <param name="isSmooth">Takes the samples of the target, if it has any.</param>
    void Bind(in DrawTarget target, PixelArea viewport, ClearParts covered, bool isSmooth = false)
    {
        const ClearParts depthParts = ClearParts.Depth | ClearParts.Stencil;
        isSmooth = isSmooth && target.TakesSamples(Device);
        GpuHandle? colour = null, depthHandle = null;
        ClearParts old = ClearParts.None, oldDepth = ClearParts.None;
        // One texture that holds both colour and depth is attached once for all parts; separate
        // ones are attached each for its own part, and their old parts are gathered apart.
        if (ReferenceEquals(target.Colour, target.Depth))
        {
            (colour, depthHandle) = target.Main.Attach(Device, ClearParts.All, covered, isSmooth, out old);
        }
        else
        {
            if (target.Colour != null)
                (colour, _) = target.Colour.Attach(Device, ClearParts.Colour, covered, isSmooth, out old);
            if (target.Depth != null)
                (_, depthHandle) = target.Depth.Attach(Device, depthParts, covered, isSmooth, out oldDepth);
        }

        Device.SetTarget(colour, isSmooth ? GraphicsDevice.ManySamples : target.FaceOrFirst, depthHandle);
        // The whole target is cleared, not just the viewport, because nothing else will clear what
        // lies outside.
        if ((old | oldDepth) != ClearParts.None)
            Device.Clear(target.Area, old | oldDepth, default);
        Device.SetViewport(viewport);
    }

    /// <summary>
    /// Binds the active target and sets the camera values: those of the camera being drawn if it
    /// has a view, else plain ones, which the chosen camera may fill in. A given projection
    /// replaces view and projection alike.
    /// </summary>
    void Prepare(ClearParts covered, in Matrix world, Matrix? projection = null)
    {
        Bind(active, active.Area, covered);
        var values = Current is { HasView: true } draw ? draw.Values : BaseValues(active.Area);
        if (Current == null && Chosen is { Owner: not null } seer)
            seer.Write(ref values);
        if (projection is { } flat)
            (values.View, values.Projection, values.ViewProjection) = (Matrix.Identity, flat, flat);
        // The active target may differ in size from the camera's viewport, so its own size is put
        // in.
        values.Size = SizeOf(active.Area);
        Device.SetCamera(values);
        Device.SetObjects(
        [
            new Vector4(world.M11, world.M21, world.M31, world.M41),
            new Vector4(world.M12, world.M22, world.M32, world.M42),
            new Vector4(world.M13, world.M23, world.M33, world.M43),
            new Vector4(-1, 0, 0, 0),
        ]);
    }

    /// <param name="isFullScreen">Covers every pixel, whatever depth the target holds.</param>
    bool Apply(Material? material, int pass, PropertyBlock? block, bool isFullScreen)
    {
        var shader = material == null ? null : material.Shader.OrNull();
        // The cast turns -1 into a huge number, so one comparison refuses both ends. Nothing has
        // been set on the device when this gives false.
        if (shader == null || (uint)pass >= (uint)shader.Passes.Length
            || shader.Program(this, pass, material!.Data.Variant(shader, Keywords)) is not { } program)
            return false;
        program.Apply(this, material.Data.Values, block?.Values);
        program.SetDraw(Device, 0, CameraDraw.NoClip);
        var state = shader.Passes[pass].State;
        // Neither winding nor depth may drop a pixel of a full-screen draw.
        if (isFullScreen)
            state = state with { Cull = CullMode.Off, Depth = CompareMode.Always, WritesDepth = false };
        Device.SetState(state, InvertsCulling);
        // The material's own stencil goes before that of the pass.
        Device.SetStencil(material.Stencil ?? shader.Passes[pass].Stencil);
        return true;
    }

    /// <summary>Everything but the camera itself.</summary>
    CameraValues BaseValues(PixelArea area)
    {
        var clock = Runtime.Current.Clock;
        var values = new CameraValues
        {
            View = Matrix.Identity,
            Projection = Matrix.Identity,
            ViewProjection = Matrix.Identity,
            Size = SizeOf(area),
            Time = new Vector4((float)clock.GameTime, (float)clock.UnscaledTime, (float)clock.FrameTime, clock.FrameCount),
        };
        Light.Write(ref values);
        return values;
    }

    /// <summary>
    /// A target of 200 by 100 gives (200, 100, 0.005, 0.01), so shaders can step by pixels without
    /// dividing.
    /// </summary>
    static Vector4 SizeOf(PixelArea area) => new(area.Width, area.Height, 1f / area.Width, 1f / area.Height);

    void DrawSky()
    {
        // Called by Submit while a camera is drawn, so target and camera are already set. The
        // sky's own depth state is kept, so it need not cover what is there.
        if (Apply(Light.Skybox, 0, null, isFullScreen: false))
            Draw(FullScreen.Ready(Device)!.Part(0));
    }

    /// <summary>
    /// Uses whatever target, program and state were set last, so it must follow a successful Apply.
    /// </summary>
    void Draw(in Geometry geometry) =>
        Device.Draw(geometry.Store.Array, geometry.Topology, geometry.FirstIndex, geometry.IndexCount, 1);
}
