/*
 * Runs a frame: sorts the cameras, draws each into its target or the shared screen, then puts the
 * overlays on top. Each camera being drawn takes a CameraDraw from a stack, so a callback may draw
 * another camera inside the first; Current is the top of that stack. A camera with picture passes
 * draws into a temporary picture, which RunPasses sends from pass to pass until it reaches the
 * output. The field active, which the immediate drawing shares, follows the target at each stage
 * and is restored after a camera is drawn.
 */
using System.Numerics;

namespace Kelmo.Engine;

internal sealed partial class RenderSystem
{
    readonly List<Camera> cameras = [];
    readonly List<Camera> drawing = [];
    readonly List<CameraDraw> draws = [];
    readonly Action drawSky;
    RenderTexture? screen;
    int depth;

    /// <summary>
    /// One delegate serves all cameras, so handing the sky to Submit allocates nothing.
    /// </summary>
    public RenderSystem() => drawSky = DrawSky;

    public Action<Camera>? BeforeCull { get; set; }

    public Action<Camera>? BeforeRender { get; set; }

    public Action<Camera>? AfterRender { get; set; }

    /// <summary>Size of the window in pixels.</summary>
    public (int Width, int Height) ScreenSize { get; set; } = (1280, 720);

    /// <summary>
    /// What the window will show. "No target" never means the window itself: reading and chaining work alike
    /// everywhere.
    /// </summary>
    public RenderTexture Screen
    {
        get
        {
            // A side of zero, as of a window without area, becomes one pixel.
            var (width, height) = (Math.Max(ScreenSize.Width, 1), Math.Max(ScreenSize.Height, 1));
            if (screen == null)
                screen = new RenderTexture(width, height, 24) { Name = "Screen" };
            if (screen.Width == width && screen.Height == height)
                return screen;
            // The same object is resized, so references to the screen stay good. Idle temporaries
            // are dropped because many would have the old size.
            screen.Descriptor = screen.Descriptor with { Width = width, Height = height };
            Temporaries.FreeAllIdle();
            return screen;
        }
    }

    /// <summary>When nobody looks at the next frame all is done but to fill the screen's pixels, which takes longest.</summary>
    public bool IsLookedAt { get; set; } = true;

    /// <summary>Switched-on cameras, oldest first.</summary>
    public List<Camera> Cameras => cameras;

    /// <summary>The innermost camera that is being drawn.</summary>
    public CameraDraw? Current => depth > 0 ? draws[depth - 1] : null;

    public void Add(Camera camera) => cameras.Add(camera);

    public void Remove(Camera camera) => cameras.Remove(camera);

    /// <summary>Draws the cameras, lowest depth first. One that is made meanwhile joins the next frame.</summary>
    public void DrawFrame()
    {
        // Also when nothing is drawn: what has moved would be remembered for ever.
        Scene.Refresh();
        if (GraphicsDevice.Current == null)
            return;
        Arrivals.Continue(Device, FirstSight.Milliseconds);
        foreach (var trail in Trails)
            trail.Advance(Runtime.Current.Clock.GameTime);
        Screen.Samples = AntiAliasing;
        Shadows.Forget();
        Screen.Discard();
        active = new DrawTarget(Screen);
        // A sorted copy is walked, because callbacks may add or remove cameras meanwhile; one
        // switched off by then is skipped below.
        drawing.Clear();
        foreach (var camera in cameras)
            InsertByDepth(camera);
        foreach (var camera in drawing)
        {
            if (!camera.IsRunning)
                continue;
            // A camera with its own target fills pixels even when nobody looks, as its picture may
            // be used later.
            Device.FillsPixels = IsLookedAt || camera.Target != null;
            Guard.Run(camera, static next => Runtime.Current.Rendering.Draw(next, isRepeated: next.Target == null));
        }

        drawing.Clear();
        Device.FillsPixels = IsLookedAt;
        if (Overlays.Count > 0)
            Guard.Run(this, static system => system.DrawOverlays());
        Device.FillsPixels = true;
        FirstSight.EndFrame();
        Scene.ReportSeen();
        Temporaries.FreeIdle();
        Device.FreeReleased();
    }

    /// <summary>Draws one camera now, also within another's callbacks.</summary>
    /// <param name="isRepeated">The next frame shows the same again: what takes long may wait for it.</param>
    public void Draw(Camera camera, bool isRepeated = false)
    {
        // The output is chosen before Push, while Current is still the outer camera: a nested
        // camera without a target draws into the outer one's default target.
        var (outerActive, output) = (active, camera.Target ?? DefaultTarget);
        var draw = Push(camera, output);
        draw.IsRepeated = isRepeated;
        try
        {
            Draw(draw, camera, output, output.Part(camera.ViewportRect));
        }
        finally
        {
            Pop();
            active = outerActive;
        }
    }

    /// <summary>
    /// Draws are reused by level: the first nested camera takes draws[1], which is made once and
    /// stays in the list after Pop. Each Push needs its Pop, or Current would stay on a finished
    /// camera.
    /// </summary>
    CameraDraw Push(Camera? camera, DrawTarget output)
    {
        if (depth == draws.Count)
            draws.Add(new CameraDraw(this));
        var draw = draws[depth++];
        draw.Begin(camera, output);
        return draw;
    }

    void Pop() => draws[--depth].End();

    void DrawOverlays()
    {
        const float depthRange = 10_000;
        var draw = Push(null, new DrawTarget(Screen));
        try
        {
            var values = BaseValues(Screen.Area);
            values.View = Maths.ViewOf(default, Quaternion.Identity);
            // One unit is one pixel, counted from the bottom left.
            values.Projection = Maths.Orthographic(0, Screen.Width, 0, Screen.Height, -depthRange, depthRange);
            values.ViewProjection = values.View * values.Projection;
            // A W other than zero marks a view without perspective, which Ribbon reads to choose
            // its direction.
            values.Position = Vector4.UnitW;
            draw.SetView(values, values.ViewProjection);
            // Depth and stencil are named as covered because the next line clears them; the
            // colours of the cameras stay.
            Bind(draw.Default, Screen.Area, ClearParts.Depth | ClearParts.Stencil);
            Device.Clear(Screen.Area, ClearParts.Depth | ClearParts.Stencil, default);
            foreach (var overlay in Overlays)
                overlay.Emit(draw, -1);
            draw.Submit(null);
        }
        finally
        {
            Pop();
        }
    }

    /// <summary>
    /// Walks from the back past all that must come later. With depths 0 and 5 in the list, a newer
    /// camera of depth 0 passes the 5, stops at the older 0 and lands between them.
    /// </summary>
    void InsertByDepth(Camera camera)
    {
        var place = drawing.Count;
        while (place > 0 && Comes(camera, drawing[place - 1]))
            place--;
        drawing.Insert(place, camera);
    }

    static bool Comes(Camera camera, Camera before) => camera.Depth != before.Depth
        ? camera.Depth < before.Depth
        : camera.InstanceId() < before.InstanceId();

    void Draw(CameraDraw draw, Camera camera, DrawTarget output, PixelArea area)
    {
        if (area.IsEmpty)
            return;
        var owner = camera.SceneObject;
        CameraCallbacks.FindPicturePasses(owner, draw.Passes);
        // Without passes, or without colour in the output, the camera draws straight into its
        // output.
        var picture = draw.Picture = draw.Passes.Count > 0 && output.HasColour ? TakePicture(camera, output, area) : null;
        draw.SetDefault(picture == null ? output : new DrawTarget(picture), picture?.Area ?? area);
        active = draw.Default;

        Guard.Tell(BeforeCull, camera);
        Guard.Tell(BeforeRender, camera);
        CameraCallbacks.BeforeRender(owner);
        // The callbacks above may have destroyed the camera.
        if (!camera.IsAlive)
            return;
        // A callback may also have given the camera another target. The content then goes there,
        // into the part its viewport names, and not into the picture.
        var isRedirected = camera.Target is { } wanted && wanted != output;
        draw.Target = isRedirected ? camera.Target!.Value : draw.Default;
        draw.Viewport = picture != null && !isRedirected ? picture.Area : draw.Target.Part(camera.ViewportRect);
        DrawContent(draw, camera);

        active = draw.Target;
        CameraCallbacks.AfterRender(owner);
        Guard.Tell(AfterRender, camera);
        if (picture == null)
            return;
        // RunPasses returns the picture to the temporaries, so the draw must let go of it first.
        draw.Picture = null;
        RunPasses(draw, picture, output, area);
    }

    void DrawContent(CameraDraw draw, Camera camera)
    {
        // Callbacks may have moved things since the frame began.
        Scene.Refresh();
        camera.Describe(draw, BaseValues(draw.Viewport));
        draw.FindLights();
        draw.InvertsCulling = InvertsCulling;
        var parts = camera.ClearMode switch
        {
            ClearMode.Depth => ClearParts.Depth | ClearParts.Stencil,
            ClearMode.Nothing => ClearParts.None,
            _ => ClearParts.All,
        };
        Scene.Collect(draw);
        foreach (var projector in Projectors)
            projector.Project(draw, Scene);
        draw.WriteLights();
        // Clearing a part of the target leaves the rest, so the parts count as covered only when
        // the viewport is the whole target.
        Bind(
            draw.Target, draw.Viewport, draw.Viewport == draw.Target.Area ? parts : ClearParts.None, camera.AllowMultisample);
        if (parts != ClearParts.None)
            Device.Clear(draw.Viewport, parts, camera.BackgroundColour);

        var hasSky = camera.ClearMode is not (ClearMode.Colour or ClearMode.Depth or ClearMode.Nothing) && Light.Skybox != null;
        draw.Submit(hasSky ? drawSky : null);
    }

    /// <summary>What a camera with picture passes draws into instead of its output.</summary>
    RenderTexture TakePicture(Camera camera, in DrawTarget output, PixelArea area)
    {
        var picture = Temporaries.Take(new RenderTextureDescriptor
        {
            Width = area.Width,
            Height = area.Height,
            DepthBits = 24,
            Format = output.Colour!.Descriptor.Format,
            Samples = output.Colour.Samples,
        });
        // These modes keep the colours that are already there, so the picture must start with
        // them.
        if (camera.ClearMode is ClearMode.Depth or ClearMode.Nothing)
            Copy(output, area, new DrawTarget(picture), picture.Area);
        return picture;
    }

    /// <summary>
    /// Each pass reads what the one before it wrote. With two running passes over a whole output,
    /// the picture goes to a temporary and from there to the output. Over a part of it or a cube's
    /// face, the second pass writes a temporary too, and the copy at the end brings it over.
    /// </summary>
    void RunPasses(CameraDraw draw, RenderTexture picture, in DrawTarget output, PixelArea area)
    {
        var source = picture;
        // With no running pass this is -1, the loop is skipped and the picture is copied as it is.
        var last = draw.Passes.FindLastIndex(static pass => pass.IsRunning);
        for (var i = 0; i <= last; i++)
        {
            if (!draw.Passes[i].IsRunning)
                continue;
            var isDirect = i == last && area == output.Area && output.Face < 0;
            var destination = isDirect ? output.Colour! : Temporaries.Take(source.Descriptor with { DepthBits = 0 });
            // A pass that drew nothing would break the chain, so its source is handed on
            // unchanged.
            if (!RunPass(draw, draw.Passes[i], source, destination))
                Copy(new DrawTarget(source), source.Area, new DrawTarget(destination), destination.Area);
            Temporaries.Return(source);
            if (isDirect)
                return;
            source = destination;
        }

        Copy(new DrawTarget(source), source.Area, output, area);
        Temporaries.Return(source);
    }

    /// <summary>False when the pass drew nothing.</summary>
    bool RunPass(CameraDraw draw, ScriptComponent pass, RenderTexture source, RenderTexture destination)
    {
        // Whether something was drawn shows in the target's count, so a pass that threw after
        // drawing still counts as having drawn.
        var drawn = destination.DrawCount;
        // "No target" now means the destination for whatever the pass draws.
        draw.SetDefault(new DrawTarget(destination), destination.Area);
        active = draw.Default;
        try
        {
            pass.OnPicture(source, destination);
        }
        catch (Exception exception)
        {
            EngineLog.Write(exception, pass);
        }

        return destination.DrawCount != drawn;
    }
}
