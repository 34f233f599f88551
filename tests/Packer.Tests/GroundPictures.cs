/*
 * Renders each scene from straight above into an offscreen window, once bare and once with its
 * navigation mesh laid over it as a coloured veil. The second picture is saved as a PNG, and the
 * share of pixels that differ between the two tells how much of the view can be walked on. Bundles
 * are built in memory from the sample game's sources, with no packed game needed.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo.Packer.Tests;

/// <summary>
/// The scenes of the sample game from above, with the ground that people walk on. The pictures stay, to be looked at.
/// </summary>
[Collection("Runtime")]
public sealed class GroundPictures
{
    const int Size = 1280;

    static readonly string Pictures = Path.Combine(AppContext.BaseDirectory, "ground");

    readonly SourceFolder sources = new(
        Path.Combine(AppContext.BaseDirectory, "Defaults"), Path.Combine(Here(), "../../game"));

    [Theory]
    [InlineData("village")]
    [InlineData("glade")]
    public void A_scene_shows_where_people_walk(string scene)
    {
        using var window = new Window("Ground", Size, Size, isOffscreen: true);
        // Takes its functions from the window, so the window has to exist first; the using
        // declarations dispose the two in reverse order.
        using var device = new GraphicsDevice(Window.FunctionAddress);
        Runtime.Reset();
        Runtime.Current.Rendering.ScreenSize = (Size, Size);
        // The order counts: the first entry is used for the shader below, the last for the scene.
        Bundle[] bundles = [.. ((string[])["shaders", "common", "props", "scene/" + scene]).Select(Open)];
        var land = (SceneObject)EngineObject.Copy(bundles[^1].Load<SceneObject>(scene)!);
        // The scene's own cameras go, so that eye alone decides what is seen.
        foreach (var camera in land.ComponentsBelow(typeof(Camera), true))
            EngineObject.DestroyNow(camera);

        var eye = new SceneObject("eye").AddComponent<Camera>();
        (eye.Orthographic, eye.OrthographicSize, eye.FarClip) = (true, 33, 200);
        eye.Transform.Position = new Vector3(32, 100, -32);
        eye.Transform.Rotation = Maths.FromEuler(new Vector3(90, 0, 0));
        RenderSettings.Fog = false;
        Runtime.Current.Step();
        var bare = Runtime.Current.Rendering.ReadScreen();

        var veil = new SceneObject("veil");
        // The mesh has the same name as the scene object in the bundle; the type asked for tells
        // them apart.
        veil.AddComponent<MeshFilter>().SharedMesh = Veil(bundles[^1].Load<NavigationMesh>(scene)!);
        veil.AddComponent<MeshRenderer>().SharedMaterial = new Material(bundles[0].Load<Shader>("effect_alpha")!);
        Runtime.Current.Step();
        var picture = Runtime.Current.Rendering.ReadScreen();
        Directory.CreateDirectory(Pictures);
        // Saved before the assertion, so the picture is there to look at when the test fails.
        File.WriteAllBytes(Path.Combine(Pictures, scene + ".png"), Engine.PictureFile.EncodePng(picture));

        // Index i runs through the picture row by row: the remainder is the column, the quotient
        // the row. Of 1638400 pixels, between half and 95 percent must have changed.
        var changed = Enumerable.Range(0, Size * Size).Count(i => picture[i % Size, i / Size] != bare[i % Size, i / Size]);
        Assert.InRange((float)changed / (Size * Size), 0.5f, 0.95f);
        Runtime.Reset();
    }

    /// <summary>Each piece in a colour of its own, a little above the ground.</summary>
    static Mesh Veil(NavigationMesh ground)
    {
        // The fixed seed gives the pieces the same colours in each run.
        var random = new Random(1);
        var (points, colours, triangles) = (new List<Vector3>(), new List<Colour>(), new List<int>());
        foreach (var piece in ground.Pieces)
        {
            var (first, colour) = (points.Count, new Colour(random.NextSingle(), random.NextSingle() * 0.5f, 1, 0.45f));
            foreach (var corner in piece.Corners)
            {
                // Corners are flat, their Y being z in the scene. All are put at height 60,
                // between the camera at 100 and the land, whatever the height of the ground.
                points.Add(new Vector3(corner.X, 60, corner.Y));
                colours.Add(colour);
            }

            // A fan around the first corner, which fills convex pieces. Four corners from index 4
            // on give the triangles 4, 5, 6 and 4, 6, 7.
            for (var i = first + 1; i + 1 < points.Count; i++)
                triangles.AddRange([first, i, i + 1]);
        }

        return new Mesh { Vertices = [.. points], Colours = [.. colours], Triangles = [.. triangles] };
    }

    /// <summary>
    /// Takes only those sources that the plan assigns to this bundle, and opens the result without
    /// writing it to disk.
    /// </summary>
    Bundle Open(string name) => Bundle.Open(new BundleBuilder(name, new SourceReader(sources)).Build(
        [.. sources.Paths.Where(path => BundlePlan.BundleOf(path) == name)]))!;

    static string Here([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;
}
