/*
 * Checks what the various renderers, lights, fog and projectors put on the screen by reading
 * single pixels back. A test builds its objects with Scenery, calls Runtime.Current.Step to draw a
 * frame and then compares colours; a change to the scene shows in the pixels after the next step.
 * With Scenery's camera and a target of 32 pixels, a place x lies at pixel 16 + 8 * x, and y
 * likewise from the bottom up, which is where the pixel numbers come from. The bodies go through
 * engine.Run, as they share the engine's static state.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class RendererTests(EngineThread engine)
{
    /// <summary>
    /// Black is also the background of Scenery's camera, so it stands for "nothing drawn here".
    /// </summary>
    static readonly Colour32 Red = new(255, 0, 0), Black = new(0, 0, 0);

    [Fact]
    public void A_skin_follows_its_bones_and_is_seen_where_they_are() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Scenery.Camera(target);
        var (left, right) = (new SceneObject("left").Transform, new SceneObject("right").Transform);
        var builder = new MeshBuilder().AddFace(new Vector3(-10, 0, 0), new Vector3(0.5f, 0, 0), new Vector3(0, 0.5f, 0));
        // Faces added from here on belong to bone 1; the one before stays with bone 0.
        builder.Bone = 1;
        var mesh = builder.AddFace(new Vector3(10, 0, 0), new Vector3(0.5f, 0, 0), new Vector3(0, 0.5f, 0)).Build("skin");
        // The faces are built 10 units to either side, and the bind poses bring them back to the
        // origin of their bones. A face drawn without its bone would thus lie far outside the
        // picture.
        mesh.BindPoses = [Matrix4x4.Translate(new Vector3(10, 0, 0)), Matrix4x4.Translate(new Vector3(-10, 0, 0))];
        var skin = Scenery.Add<SkinnedMeshRenderer>();
        skin.SharedMesh = mesh;
        skin.Bones = [left, right];
        skin.RootBone = left;
        skin.LocalBounds = new Bounds(default, new Vector3(6));
        skin.SharedMaterial = new Material(Shader.Find("Unlit")!) { Colour = Red };

        left.Position = new Vector3(-1, 1, 0);
        right.SetPositionAndRotation(new Vector3(1, 0, 0), Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.PI / 4));
        Runtime.Current.Step();
        // Bone left at (-1, 1) is pixel 16 - 8 = 8 across and 16 + 8 = 24 up.
        Assert.Equal(Red, Scenery.PixelOf(target, 8, 24));
        // Proves the rotation too: row 11 lies 0.56 below the centre, beyond the 0.5 of an upright
        // square but within the 0.71 that its corner reaches when turned by 45 degrees.
        Assert.Equal(Red, Scenery.PixelOf(target, 24, 11));
        Assert.Equal(Black, Scenery.PixelOf(target, 16, 16));
        Assert.Equal(left.Position, skin.Bounds.Centre);

        // LocalBounds go with the root bone. Moving it away hides the whole skin, although the
        // right bone still stands in view.
        left.Position = new Vector3(100, 0, 0);
        Runtime.Current.Step();
        Assert.False(skin.IsVisible);
    });

    /// <summary>
    /// The vertices carry no bone weights here, while bones and bind poses are present. Skinning
    /// them regardless would leave nothing to place them by; the square from -1 to 1 must still
    /// cover the centre.
    /// </summary>
    [Fact]
    public void A_mesh_without_weights_stays_with_its_object_whatever_bones_there_are() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Scenery.Camera(target);
        var skin = Scenery.Add<SkinnedMeshRenderer>();
        skin.SharedMesh = new Mesh
        {
            Vertices = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)],
            Triangles = [0, 1, 2, 2, 3, 0],
            BindPoses = [Matrix4x4.Identity],
        };
        skin.Bones = [new SceneObject("bone").Transform];
        skin.SharedMaterial = new Material(Shader.Find("Unlit")!) { Colour = Red };
        Runtime.Current.Step();
        Assert.Equal(Red, Scenery.PixelOf(target, 16, 16));
    });

    [Fact]
    public void A_trail_shows_where_the_object_was_until_it_fades() => engine.Run(() =>
    {
        // Makes a step last a tenth of a second whatever the real time, so that a trail of one
        // second is gone after ten steps.
        GameClock.CaptureFrameRate = 10;
        var target = Scenery.Target();
        Scenery.Camera(target);
        var trail = Scenery.Add<TrailRenderer>();
        trail.SharedMaterial = new Material(Shader.Find("Unlit")!) { Colour = Red };
        trail.Time = 1;
        trail.Transform.Position = new Vector3(-1.5f, 0, 0);
        Runtime.Current.Step();
        // One jump from -1.5 to 1.5 draws a piece of trail across the centre, where the object
        // itself never stood.
        trail.Transform.Position = new Vector3(1.5f, 0, 0);
        Runtime.Current.Step();
        Assert.Equal(Red, Scenery.PixelOf(target, 16, 16));

        for (var i = 0; i < 10; i++)
            Runtime.Current.Step();
        Assert.Equal(Black, Scenery.PixelOf(target, 16, 16));

        // Clearing comes before the move; otherwise the way back from 1.5 to -1.5 could draw a new
        // piece across the centre.
        trail.Clear();
        trail.Transform.Position = new Vector3(-1.5f, 0, 0);
        Runtime.Current.Step();
        Assert.Equal(Black, Scenery.PixelOf(target, 16, 16));
    });

    [Fact]
    public void A_line_runs_through_its_points_and_faces_any_camera() => engine.Run(() =>
    {
        var (front, side) = (Scenery.Target(), Scenery.Target());
        Scenery.Camera(front);
        // A second view along x, at right angles to the first. A flat ribbon turned to one camera
        // would look too thin or vanish in the other.
        Scenery.Camera(side).Transform.SetPositionAndRotation(new Vector3(-10, 0, 0), Maths.LookRotation(Vector3.UnitX));
        var line = Scenery.Add<LineRenderer>();
        line.SharedMaterial = new Material(Shader.Find("Unlit")!);
        line.Points = [new(-1, -1, -1), new(1, 1, 1)];
        (line.StartWidth, line.EndWidth, line.StartColour, line.EndColour) = (0.5f, 0.5f, Red, Red);
        Runtime.Current.Step();

        // Pixels 10, 16 and 22 lie at about -0.7, 0 and 0.8 units; from the front the line rises
        // from lower left to upper right.
        Assert.Equal([Red, Red, Black], [At(front, 10, 10), At(front, 16, 16), At(front, 22, 10)]);
        // Seen along x, positive z runs to the left, so the same line rises from lower right to
        // upper left.
        Assert.Equal([Black, Red, Red], [At(side, 10, 10), At(side, 16, 16), At(side, 22, 10)]);
        (line.PointCount, line.PointCount) = (1, 2);
        // The count was set to 1 and then to 2: shrinking drops the last point, and growing again
        // adds a zero point instead of bringing the old one back.
        Assert.Equal([new(-1, -1, -1), default], line.Points);

        static Colour32 At(RenderTexture target, int x, int y) => Scenery.PixelOf(target, x, y);
    });

    /// <summary>
    /// Red is 0.25 ambient plus 0.5 sun, or ambient alone when the sun shines from behind. The quad
    /// is 10 units away, so fog ending at 20 mixes half and half: red (0.75 + 0.25) / 2 and blue
    /// (0.25 + 0.75) / 2 are both 0.5. A fogEnd of 0 turns the fog off.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0.75f, 0.25f)]
    [InlineData(180, 0, 0.25f, 0.25f)]
    [InlineData(0, 20, 0.5f, 0.5f)]
    public void Sun_ambient_light_and_fog_colour_what_is_lit(float sunTurn, float fogEnd, float red, float blue) =>
        engine.Run(() =>
        {
            var target = Scenery.Target();
            Scenery.Camera(target);
            Scenery.Quad(Colour.White, default, "Standard");
            var sun = Scenery.Add<Light>();
            sun.Transform.EulerAngles = new Vector3(0, sunTurn, 0);
            sun.Colour = new Colour(0.5f, 0, 0);
            (RenderSettings.AmbientMode, RenderSettings.AmbientLight) = (AmbientMode.Flat, new Colour(0.25f, 0.25f, 0.25f));
            (RenderSettings.Fog, RenderSettings.FogEnd) = (fogEnd > 0, fogEnd);
            RenderSettings.FogColour = new Colour(0.25f, 0.25f, 0.75f);
            Runtime.Current.Step();

            // Turned into a Colour, whose parts run from 0 to 1; the tolerance of 0.01 leaves room
            // for the 1/255 steps of the pixel.
            Colour seen = Scenery.PixelOf(target, 16, 16);
            Assert.Equal(red, seen.R, 0.01f);
            Assert.Equal(blue, seen.B, 0.01f);
        });

    /// <summary>
    /// Each case flattens another axis and then turns the ball so that this axis points at the
    /// camera, which keeps a full disc in view. A scale of zero has no inverse, and normals are
    /// commonly turned by the inverse, hence a case for each axis.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 1, 0, 90)]
    [InlineData(1, 0, 1, 90, 0)]
    [InlineData(1, 1, 0, 0, 0)]
    public void What_is_pressed_flat_is_lit_like_what_is_thin(float x, float y, float z, float tilt, float turn) =>
        engine.Run(() =>
        {
            var target = Scenery.Target();
            Scenery.Camera(target);
            var sun = Scenery.Add<Light>();
            (sun.Transform.EulerAngles, sun.Intensity) = (new Vector3(30, 40, 0), 0.5f);
            var ball = SceneObject.CreatePrimitive(PrimitiveKind.Sphere).Transform;
            ball.EulerAngles = new Vector3(tilt, turn, 0);
            var (thin, flat) = (Look(0.001f), Look(0));
            // Keeps the comparison below from passing on two pictures that are both black or both
            // fully white.
            Assert.All(thin, static colour => Assert.InRange(colour.G, 50, 250));
            Assert.Equal(thin, flat);

            // Max works on each part: with 0.001 the zero axis becomes 0.001 and the others stay
            // 3, with 0 it stays exactly zero.
            Colour32[] Look(float thickness)
            {
                ball.LocalScale = Vector3.Max(new Vector3(x, y, z) * 3, new Vector3(thickness));
                Runtime.Current.Step();
                return [Scenery.PixelOf(target, 16, 16), Scenery.PixelOf(target, 21, 18), Scenery.PixelOf(target, 11, 13)];
            }
        });

    /// <summary>
    /// The same zero scale, but reaching the shader through a bone. The background is black, so any
    /// green at the centre means that the face was drawn and got light.
    /// </summary>
    [Fact]
    public void A_skin_whose_bones_are_pressed_flat_is_not_black() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Scenery.Camera(target);
        var mesh = new MeshBuilder().AddFace(default, Vector3.UnitX, Vector3.UnitY).Build("skin");
        mesh.BindPoses = [Matrix4x4.Identity];
        var skin = Scenery.Add<SkinnedMeshRenderer>();
        (skin.SharedMesh, skin.SharedMaterial) = (mesh, new Material(Shader.Find("Standard")!));
        skin.Bones = [skin.Transform];
        skin.Transform.LocalScale = new Vector3(1, 1, 0);
        Runtime.Current.Step();
        Assert.InRange(Scenery.PixelOf(target, 16, 16).G, 1, 255);
    });

    [Fact]
    public void A_mesh_shows_its_changes() => engine.Run(() =>
    {
        var target = Scenery.Target();
        Scenery.Camera(target);
        var quad = Scenery.Quad(Colour.White);
        // The renderer's object holds the mesh in its MeshFilter; the changes below go to that
        // mesh while the renderer stays as it is.
        var mesh = ((MeshFilter)quad.FindComponent(typeof(MeshFilter))!).Mesh!;
        mesh.Colours = [Red, Red, Red, Red];
        Assert.Equal([Red, Black], Draw());

        var vertices = mesh.Vertices;
        for (var i = 0; i < vertices.Length; i++)
            vertices[i].X += 1;
        // Moved by one unit, the quad covers pixels 20 to 27 instead of 12 to 19, so the two
        // samples change places.
        mesh.Vertices = vertices;
        mesh.RecalculateBounds();
        Assert.Equal([Black, Red], Draw());

        // Clear must drop the vertex colours too: the new triangle comes out in the material's
        // white and not in the old red.
        mesh.Clear();
        mesh.Vertices = [new(-1, -1, 0), new(0, 1, 0), new(1, -1, 0)];
        mesh.Triangles = [0, 1, 2];
        Assert.Equal([new Colour32(255, 255, 255), Black], Draw());

        Colour32[] Draw()
        {
            Runtime.Current.Step();
            return [Scenery.PixelOf(target, 16, 16), Scenery.PixelOf(target, 24, 16)];
        }
    });

    [Fact]
    public void A_projector_marks_what_stands_in_its_box_except_ignored_layers() => engine.Run(() =>
    {
        var target = Scenery.Target();
        var camera = Scenery.Camera(target);
        Scenery.Quad(Red, new Vector3(-1, 0, 0));
        // Layer 3 is the one that the projector ignores below; otherwise this quad mirrors the
        // first.
        Scenery.Quad(Red, new Vector3(1, 0, 0)).SceneObject.Layer = 3;
        // The box reaches 0.25 up and down and, with an aspect of 8, 2 units to either side. It
        // spans both quads but only rows 14 to 17 of their 12 to 19.
        var projector = Scenery.Add<Projector>();
        (projector.Orthographic, projector.OrthographicSize, projector.Aspect) = (true, 0.25f, 8);
        projector.IgnoreLayers = 1 << 3;
        projector.Material = new Material(Shader.Find("Projected")!) { Colour = new Colour(0, 1, 0) };
        projector.Transform.Position = new Vector3(0, 0, -5);
        Runtime.Current.Step();

        Assert.Equal(new Colour32(0, 255, 0), Scenery.PixelOf(target, 8, 16));
        // Row 13 is 0.31 below the centre, on the quad but outside the box.
        Assert.Equal(Red, Scenery.PixelOf(target, 8, 13));
        Assert.Equal(Red, Scenery.PixelOf(target, 24, 16));
        // Between the quads there is no surface to take the mark, so the background stays.
        Assert.Equal(Black, Scenery.PixelOf(target, 16, 16));

        // One distance for each of the 32 layers. Layer 0 now ends 5 units from the camera, and
        // the quad at 10 must go together with its mark.
        camera.LayerCullDistances = [5, .. new float[31]];
        Runtime.Current.Step();
        Assert.Equal(Black, Scenery.PixelOf(target, 8, 16));
    });

    [Fact]
    public void Objects_hear_when_cameras_begin_and_cease_to_see_them() => engine.Run(() =>
    {
        Scenery.Camera(Scenery.Target());
        var quad = Scenery.Quad(Red);
        var witness = (Witness)quad.SceneObject.AddComponent(typeof(Witness));
        Runtime.Current.Step();
        // A second step in which nothing changes; it must add no second "+".
        Runtime.Current.Step();
        quad.Transform.Position = new Vector3(50, 0, 0);
        Runtime.Current.Step();
        quad.Transform.Position = default;
        Runtime.Current.Step();
        // Switching the object off counts as going out of sight and gives the last "-".
        quad.SceneObject.SetActive(false);
        Runtime.Current.Step();
        Assert.Equal("+-+-", witness.Heard);
    });

    /// <summary>
    /// Writes down the calls in order, so that one string shows both their number and their
    /// sequence.
    /// </summary>
    sealed class Witness : ScriptComponent
    {
        public string Heard { get; private set; } = "";

        protected internal override void OnVisible() => Heard += "+";

        protected internal override void OnInvisible() => Heard += "-";
    }
}
