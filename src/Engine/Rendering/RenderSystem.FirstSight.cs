/*
 * Draws each material with its mesh once into a tiny target, so that shader programs are made
 * ready before a camera needs them. DrawUnseen works through two queues within a time budget and
 * lets FindUnseen refill them when both are empty. Pairs met in the last search are remembered in
 * known, so only new ones are queued. DrawOnce draws a pair through a view fitted to its mesh,
 * while picture passes go through Blit.
 */
using System.Diagnostics;
using System.Numerics;
using Matrix = System.Numerics.Matrix4x4;

namespace Kelmo.Engine;

/// <summary>Draws what no camera has seen yet; see <see cref="FirstSight"/>.</summary>
internal sealed partial class RenderSystem
{
    /// <summary>
    /// What a driver compiles depends on formats and vertex layouts, for some also on whether sides are powers of two: those
    /// of a screen are not.
    /// </summary>
    static readonly RenderTextureDescriptor UnseenTarget = new() { Width = 6, Height = 6, DepthBits = 24 };

    readonly Queue<(Material Material, Mesh? Mesh, int Part)> unseen = [];
    readonly Queue<(Shader Shader, int Pass)> unseenPasses = [];
    readonly List<Material> worn = [];
    HashSet<(int Material, int Mesh)> known = [];
    StreamMesh? quad;

    /// <summary>False as long as there was something to draw.</summary>
    public bool DrawUnseen(double milliseconds)
    {
        var start = Stopwatch.GetTimestamp();
        if (unseen.Count + unseenPasses.Count == 0)
            FindUnseen();
        // Only a search that finds nothing gives true. A call that empties the queues still gives
        // false, and the next one searches again.
        if (unseen.Count + unseenPasses.Count == 0)
            return true;
        var before = active;
        var (target, source) = (Temporaries.Take(UnseenTarget), Temporaries.Take(UnseenTarget));
        // At least one thing is drawn, even with a budget of zero, so repeated calls get on.
        do
        {
            if (unseen.TryDequeue(out var thing))
                Guard.Run((this, target, thing), static next => next.Item1.DrawOnce(next.thing, next.target));
            else if (unseenPasses.TryDequeue(out var pass) && pass.Shader != null)
                Blit(target, source, new Material(pass.Shader), pass.Shader.Passes[pass.Pass].Number);
        }
        while (unseen.Count + unseenPasses.Count > 0 && Stopwatch.GetElapsedTime(start).TotalMilliseconds < milliseconds);
        Temporaries.Return(target);
        Temporaries.Return(source);
        // Blit changes the active target, which the caller must find as it was.
        active = before;
        return false;
    }

    /// <summary>Every material with every mesh that wears it, templates and hidden objects included, and picture passes.</summary>
    void FindUnseen()
    {
        var found = new HashSet<(int, int)>();
        foreach (var renderer in Runtime.Current.Objects.All<Renderer>())
        {
            renderer.GetSharedMaterials(worn);
            for (var part = 0; part < worn.Count; part++)
                Find(worn[part], renderer.DrawnMesh, part);
        }

        if (Light.Skybox is { } sky)
            Find(sky, FullScreen, 0);
        worn.Clear();
        // Must come after the searches above, which still compare with the old set. Pairs that are
        // gone are forgotten and would be queued again if they came back.
        known = found;
        foreach (var shader in Runtime.Current.Objects.All<Shader>())
            for (var pass = 0; pass < shader.Passes.Length; pass++)
                if (shader.Passes[pass].State is { Depth: CompareMode.Always, WritesDepth: false } && !shader.HasProgram(pass))
                    unseenPasses.Enqueue((shader, pass));

        void Find(Material? material, Mesh? mesh, int part)
        {
            if (material == null || material.PassCount == 0)
                return;
            // Renderers without a mesh share the number 0, so one material is queued once for all
            // of them.
            var pair = (material.InstanceId(), mesh?.InstanceId() ?? 0);
            if (found.Add(pair) && !known.Contains(pair))
                unseen.Enqueue((material, mesh, part));
        }
    }

    void DrawOnce((Material Material, Mesh? Mesh, int Part) thing, RenderTexture target)
    {
        // The material or mesh may have been destroyed while it waited in the queue.
        if (thing.Material == null || GeometryOf(thing.Mesh, thing.Part) is not { IndexCount: > 0 } geometry)
            return;
        var draw = Push(null, new DrawTarget(target));
        try
        {
            var bounds = thing.Mesh?.Bounds ?? new Bounds(default, Vector3.One);
            // Half the diagonal reaches every corner: extents of 0.5 each way give about 0.87. The
            // lower limit keeps the projection from dividing by zero for a mesh without size.
            var reach = MathF.Max(bounds.Extents.Length(), 1e-3f);
            var values = BaseValues(target.Area);
            values.View = Maths.ViewOf(bounds.Centre, Quaternion.Identity);
            values.Projection = Maths.Orthographic(-reach, reach, -reach, reach, -reach, reach);
            values.ViewProjection = values.View * values.Projection;
            values.Position = Vector4.UnitW;
            draw.SetView(values, values.ViewProjection);
            var item = new DrawItem { Geometry = geometry, Material = thing.Material, Object = draw.AddObject(Matrix.Identity) };
            draw.Add(ref item, 0, 0);
            Bind(draw.Default, target.Area, ClearParts.None);
            Device.SetCamera(draw.Values);
            draw.Submit(null);
        }
        finally
        {
            Pop();
        }
    }

    /// <summary>Particles, lines and trails have no mesh, but all the same layout.</summary>
    Geometry? GeometryOf(Mesh? mesh, int part)
    {
        // A renderer may wear more materials than its mesh has parts: with two parts, material 2
        // draws part 1. A destroyed mesh gives nothing and does not fall back to the quad.
        if (mesh is not null)
            return mesh.IsAlive ? mesh.Ready(Device)?.Part(Math.Min(part, mesh.PartCount - 1)) : null;
        if (quad == null)
        {
            quad = new StreamMesh();
            foreach (var corner in FullScreen.Positions)
                quad.Vertices.Add(new StreamVertex { Position = corner });
            quad.AddQuad();
            // The list was filled without Clear, so the change must be marked by hand.
            quad.MarkChanged();
        }

        return quad.All(Device);
    }
}
