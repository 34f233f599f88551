/*
 * Checks that a camera can render its surroundings into the six faces of a cube, and that the cube
 * then unrolls into a flat picture the right way round. Most tests start from Surrounded, which
 * puts one coloured box on each side of the camera, and compare a face or direction with the entry
 * of Around that has the same index. Test bodies run through engine.Run, and the shared xunit
 * collection keeps these classes from running in parallel, which matters because they change
 * engine-wide state.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class CubeMapTests(EngineThread engine)
{
    /// <summary>
    /// The index is the face number: +X, -X, +Y, -Y, +Z, -Z. Tests look up Around[face], so
    /// reordering the entries breaks them. The colours differ from each other and from the black
    /// background and the white marker box.
    /// </summary>
    static readonly (Vector3 Direction, Colour Colour)[] Around =
    [
        (Vector3.UnitX, new(1, 0, 0)), (-Vector3.UnitX, new(0, 1, 0)), (Vector3.UnitY, new(0, 0, 1)),
        (-Vector3.UnitY, new(1, 1, 0)), (Vector3.UnitZ, new(0, 1, 1)), (-Vector3.UnitZ, new(1, 0, 1)),
    ];

    [Fact]
    public void Each_face_shows_what_lies_on_its_side() => engine.Run(() =>
    {
        var camera = Surrounded();
        var cube = new CubeMap(8, TextureFormat.Rgba32, false);
        Assert.True(camera.RenderCubeMap(cube));
        // Index 8 * 4 + 4 is row 4, column 4 of an 8 by 8 face, next to its centre, where the box
        // fills the view.
        for (var face = 0; face < CubeMap.FaceCount; face++)
            Assert.Equal(Around[face].Colour, cube.GetPixels(face)[8 * 4 + 4]);
        // Looking along six sides must leave neither a turned transform nor a changed projection
        // behind, so the projection is compared with that of a fresh camera of equal aspect.
        Assert.Equal(new Vector3(0, 0, 1), camera.Transform.Forward);
        Assert.Equal(camera.ProjectionMatrix, new Camera { Aspect = camera.Aspect }.ProjectionMatrix);
    });

    [Fact]
    public void A_cube_unrolls_with_forward_in_the_middle_and_up_above() => engine.Run(() =>
    {
        var camera = Surrounded();
        // This marker sits right of and above the middle, so a mirrored or upside-down picture is
        // noticed, which the six centred boxes alone would not show for the front.
        Box(new Vector3(1.5f, 1.5f, 4), Colour.White, 1);
        var cube = new RenderTexture(32, 32, 24) { Dimension = TextureDimension.Cube };
        // A render texture that was not declared a cube is refused with false.
        Assert.False(camera.RenderCubeMap(new RenderTexture(32, 32, 24)));
        Assert.True(camera.RenderCubeMap(cube));

        var flat = new RenderTexture(64, 32, 0);
        cube.ToEquirectangular(flat);
        // The 64 columns span 360 degrees: 32 is forward, 48 is 90 degrees right, 16 is 90 degrees
        // left, and column 1 lies by the seam, almost straight behind. Row 31 looks almost
        // straight up.
        Assert.Equal(Around[4].Colour, (Colour)Scenery.PixelOf(flat, 32, 16));
        Assert.Equal(Around[0].Colour, (Colour)Scenery.PixelOf(flat, 48, 16));
        Assert.Equal(Around[1].Colour, (Colour)Scenery.PixelOf(flat, 16, 16));
        Assert.Equal(Around[5].Colour, (Colour)Scenery.PixelOf(flat, 1, 16));
        Assert.Equal(Around[2].Colour, (Colour)Scenery.PixelOf(flat, 32, 31));
        // Pixel centre 35.5 of 64 is about 20 degrees right and 19.5 of 32 about 20 degrees up.
        // That direction meets z = 3.5 near (1.25, 1.33), within the marker's span of 1 to 2.
        Assert.Equal(Colour.White, (Colour)Scenery.PixelOf(flat, 35, 19));
    });

    [Fact]
    public void Picture_passes_go_to_the_face_that_is_drawn() => engine.Run(() =>
    {
        var camera = Surrounded();
        camera.SceneObject.AddComponent(typeof(PlainPass));
        var cube = new RenderTexture(16, 16, 24) { Dimension = TextureDimension.Cube };
        Assert.True(camera.RenderCubeMap(cube));
        var flat = new RenderTexture(64, 32, 0);
        cube.ToEquirectangular(flat);
        Assert.Equal(Around[4].Colour, (Colour)Scenery.PixelOf(flat, 32, 16));
        Assert.Equal(Around[0].Colour, (Colour)Scenery.PixelOf(flat, 48, 16));
    });

    [Fact]
    public void Faces_that_are_not_asked_for_stay_as_they_were() => engine.Run(() =>
    {
        var cube = new CubeMap(4, TextureFormat.Rgba32, false);
        // The mask has one bit per face, so 1 << 3 asks for -Y alone; face 2 must keep its initial
        // zeros.
        Assert.True(Surrounded().RenderCubeMap(cube, 1 << 3));
        Assert.Equal(default, cube.GetPixels(2)[10]);
        Assert.Equal(Around[3].Colour, cube.GetPixels(3)[10]);
    });

    [Fact]
    public void A_cube_of_alpha_leaves_the_colours_of_flat_textures_alone() => engine.Run(() =>
    {
        var flat = new Texture2D(1, 1);
        flat.SetPixel(0, 0, new Colour(0, 0, 1));
        flat.Apply();
        // The flat texture is made ready before the alpha cube, so a setting meant for the cube
        // that lands on the flat texture would spoil the blue read below.
        _ = flat.Ready(GraphicsDevice.Current!);
        _ = new CubeMap(1, TextureFormat.Alpha8, false).Ready(GraphicsDevice.Current!);

        var target = Scenery.Target(2);
        Graphics.Blit(flat, target);
        Assert.Equal(new Colour32(0, 0, 255), Scenery.PixelOf(target, 0, 0));
    });

    /// <summary>
    /// Copies the picture unchanged, so a wrong colour can only come from where the pass reads or
    /// writes.
    /// </summary>
    sealed class PlainPass : ScriptComponent
    {
        protected internal override void OnPicture(RenderTexture source, RenderTexture destination) =>
            Graphics.Blit(source, destination);
    }

    static Camera Surrounded()
    {
        // At distance 6 and size 5 each box spans 3.5 to 8.5 along its axis and leaves the camera
        // itself free.
        foreach (var (direction, colour) in Around)
            Box(direction * 6, colour, 5);
        var camera = Scenery.Add<Camera>("Camera");
        camera.TargetTexture = Scenery.Target();
        camera.BackgroundColour = Colour.Black;
        return camera;
    }

    static void Box(Vector3 position, Colour colour, float size)
    {
        var box = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        box.Transform.Position = position;
        box.Transform.LocalScale = new Vector3(size);
        ((MeshRenderer)box.FindComponent(typeof(MeshRenderer))!).SharedMaterial =
            new Material(Shader.Find("Unlit")!) { Colour = colour };
    }
}
