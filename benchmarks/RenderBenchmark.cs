/*
 * Times drawing on the processor's side for three scenes, then culling and sorting alone. Report
 * builds a scene in the shared Runtime, warms it up, and measures frames that each make a change
 * and then draw. CullAndSort goes without the Runtime's scene: it fills a RenderScene with Point
 * objects, which write themselves into a static DrawList when they are collected.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;
using Matrix4x4 = Kelmo.Engine.Matrix4x4;

namespace Kelmo.Benchmarks;

/// <summary>
/// Our own share of drawing: the device's calls do nothing, so what is measured is culling, sorting, values and the way
/// through the driver's door.
/// </summary>
public static class RenderBenchmark
{
    const int Frames = 300;

    /// <summary>
    /// Filled by Bone while the characters are built and read by TurnBones in each of their frames:
    /// 200 figures with 30 bones make 6,000.
    /// </summary>
    static readonly List<Transform> Bones = [];

    public static void Run()
    {
        EngineLog.PrintsLines = true;
        using var device = new GraphicsDevice(NullOpenGl.FunctionAddress);
        Report("200 skinned characters of 2,000 triangles, all bones turned, target below 1 ms", Characters, TurnBones);
        Report("10,000 objects, 4,000 of them seen, in 50 colours", () => Objects(4000, 10_000), () => { });
        Report("30 picture passes over a camera, ten of them into temporary targets, target below 0.05 ms and 0 bytes", AddPasses,
            () => { });
        CullAndSort();
    }

    /// <summary>
    /// Prints the mean and the best frame and the bytes allocated per frame. The build step comes
    /// after the reset and isn't timed; the change step is part of the timed frame.
    /// </summary>
    static void Report(string what, Action build, Action change)
    {
        Runtime.Reset();
        build();
        // A second of frames lets the runtime compile the busy methods in their improved form
        // before measuring.
        for (var warmUp = Stopwatch.StartNew(); warmUp.ElapsedMilliseconds < 1000;)
            Frame(change);
        // Counts this thread's allocations only; work handed to other threads would not show up.
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        var (best, began) = (double.MaxValue, Stopwatch.GetTimestamp());
        for (var i = 0; i < Frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            Frame(change);
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        var mean = Stopwatch.GetElapsedTime(began).TotalMilliseconds / Frames;
        // The division below is between whole numbers, so up to 299 bytes over the 300 frames are
        // printed as 0.
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Console.WriteLine($"{what}: {mean:F3} ms a frame (best {best:F3}), {allocated / Frames} bytes");
    }

    static void Frame(Action change)
    {
        change();
        Runtime.Current.Rendering.DrawFrame();
    }

    static void TurnBones()
    {
        // An angle from 0 to 0.999 radians taken from the clock, so that the bones are given new
        // rotations as the frames go by.
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, Stopwatch.GetTimestamp() % 1000 / 1000f);
        foreach (var bone in Bones)
            bone.LocalRotation = turn;
    }

    static void Characters()
    {
        AddCamera();
        // 25 * 40 cells of two triangles make the 2,000 named in the report.
        var mesh = new MeshBuilder { Bone = 1 }.AddGrid(25, 40,
            (u, v) => (new Vector3(u, v * 2, 0), Vector3.UnitZ)).Build("figure");
        // One bind pose for each of the 30 bones given to a figure below; the two numbers have to
        // change together.
        mesh.BindPoses = [.. Enumerable.Repeat(Matrix4x4.Identity, 30)];
        var shader = Shader.Find("Standard")!;
        for (var i = 0; i < 200; i++)
        {
            var figure = new SceneObject("figure");
            // Rows of 20 in front of the camera: figure 45 stands at x = -5, z = 7. Mesh and
            // shader are shared, but each figure has a material of its own.
            figure.Transform.Position = new Vector3(i % 20 - 10, 0, i / 20 + 5);
            var skin = (SkinnedMeshRenderer)figure.AddComponent(typeof(SkinnedMeshRenderer));
            skin.SharedMesh = mesh;
            skin.Bones = [.. Enumerable.Range(0, 30).Select(bone => Bone(figure.Transform, bone))];
            skin.SharedMaterial = new Material(shader) { Colour = new Colour(i / 200f, 1, 1) };
        }
    }

    static Transform Bone(Transform parent, int number)
    {
        var bone = new SceneObject($"bone {number}").Transform;
        bone.SetParent(parent, false);
        Bones.Add(bone);
        return bone;
    }

    static void Objects(int seen, int all)
    {
        AddCamera();
        var materials = Enumerable.Range(0, 50)
            .Select(i => new Material(Shader.Find("Standard")!) { Colour = new Colour(i / 50f, 1, 1) }).ToArray();
        for (var i = 0; i < all; i++)
        {
            var box = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
            // The camera is at z = -10. The first boxes start at z = 20 and go away from it, up to
            // 219 for box 3,999; the others begin at -220, behind it, and so have to be culled.
            box.Transform.Position = new Vector3(i % 20 - 10, 0, i < seen ? 20 + i / 20 : -20 - i / 20);
            ((MeshRenderer)box.FindComponent(typeof(MeshRenderer))!).SharedMaterial = materials[i % materials.Length];
        }
    }

    static Camera AddCamera()
    {
        var camera = (Camera)new SceneObject("camera").AddComponent(typeof(Camera));
        camera.Transform.Position = new Vector3(0, 5, -10);
        return camera;
    }

    static void AddPasses()
    {
        var camera = AddCamera();
        // Ten components with three blits each make the 30 passes, and the first blit of each goes
        // into a temporary target.
        for (var i = 0; i < 10; i++)
            camera.SceneObject.AddComponent(typeof(ThreePasses));
    }

    /// <summary>Without what an object's renderer adds: that is the share which grows with the whole scene.</summary>
    static void CullAndSort()
    {
        var scene = new RenderScene();
        var random = new Random(1);
        // The view below is from the origin and z runs from -60 to 139, so part of the points lie
        // outside it and get culled.
        for (var i = 0; i < 10_000; i++)
            scene.Add(new Point(new Vector3(random.Next(-100, 100), 0, random.Next(-60, 140))));
        // A mask of -1 has every bit set, so no point is dropped because of its layer.
        var draw = new CameraDraw(Runtime.Current.Rendering) { CullingMask = -1 };
        var view = Maths.ViewOf(default, Quaternion.Identity);
        var projection = Maths.Perspective(60, 1.7f, 0.3f, 1000);
        draw.SetView(new CameraValues { View = view, Projection = projection, ViewProjection = view * projection },
            view * projection);
        var list = new DrawList(new RadixSort());
        var best = double.MaxValue;
        for (var i = 0; i < 1000; i++)
        {
            Point.Seen = list;
            // Emptied before the clock starts. Without this the entries of all 1,000 rounds would
            // pile up and each sort would take longer than the last.
            list.Clear();
            var start = Stopwatch.GetTimestamp();
            scene.Collect(draw);
            list.Sort();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        Console.WriteLine($"10,000 objects culled, {list.Entries.Length} sorted: {best:F3} ms, target 0.3");
    }

    sealed class Point(Vector3 place) : IDrawn
    {
        /// <summary>
        /// Emit is given no list, so the points find it here; it has to be set before the scene is
        /// collected.
        /// </summary>
        public static DrawList Seen { get; set; } = null!;

        public int Slot => -1;

        public bool HasNewShape => false;

        public bool MovesByItself => false;

        public Bounds Bounds => new(place, Vector3.One);

        public int LayerBits => 1;

        /// <summary>
        /// For floats that aren't negative, the bits read as a whole number rise with the value:
        /// 1.0 is 0x3F800000 and 2.0 is 0x40000000. That lets a distance go into an integer key.
        /// The cast to ulong comes before the shift, as 32 bits moved up by 13 need 45.
        /// </summary>
        public void Emit(CameraDraw draw, int slot) =>
            Seen.Add((ulong)BitConverter.SingleToUInt32Bits(draw.DistanceTo(place)) << 13 | (uint)(slot & 63) << 50, slot);

        public void OnSeen(bool isSeen)
        {
        }
    }

    /// <summary>Down to half the size, changed there, and back, as a blur does.</summary>
    sealed class ThreePasses : ScriptComponent
    {
        /// <summary>
        /// Looked up once, so no frame pays for finding the property by name.
        /// </summary>
        static readonly int Colour = Shader.PropertyId("_Color");

        readonly Material material = new(Shader.Find("Copy")!);
        float strength;

        protected internal override void OnPicture(RenderTexture source, RenderTexture destination)
        {
            var half = RenderTexture.GetTemporary(source.Width / 2, source.Height / 2);
            // The strength goes up with each picture, so the material really gets a new value each
            // time.
            material.SetColour(Colour, new Colour(strength++, 1, 1));
            Graphics.Blit(source, half, material, 0);
            Graphics.Blit(half, source, material);
            Graphics.Blit(source, destination, material, 0);
            // Gives the target back for the next component or frame to use; otherwise each picture
            // would take another one.
            RenderTexture.ReleaseTemporary(half);
        }
    }
}
