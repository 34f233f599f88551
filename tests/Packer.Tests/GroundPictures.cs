using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using Kelmo.Engine;

namespace Kelmo.Packer.Tests;

[Collection("Runtime")]
public sealed class GroundPictures
{
    [Theory]
    [InlineData("village")]
    [InlineData("glade")]
    public void Debug(string scene)
    {
        var root = Path.Combine(Source(), "../../game");
        var folder = new SourceFolder(Path.Combine(AppContext.BaseDirectory, "Defaults"), root);
        for (var i = 0; i < 2; i++)
        {
            var clock = Stopwatch.StartNew();
            var path = $"scene/{scene}.json";
            var bytes = new BundleBuilder("scene/" + scene, new SourceReader(folder)).Build([path]);
            Console.WriteLine($"{scene}: {clock.ElapsedMilliseconds} ms, {bytes.Length} bytes");
            var bundle = Bundle.Open(bytes)!;
            var mesh = (NavigationMesh)bundle.Load(scene, typeof(NavigationMesh))!;
            Console.WriteLine($"{mesh.Pieces.Length} pieces, {mesh.Seams.Length} seams, {mesh.Graph.IslandCount} islands, {mesh.ToArray().Length} bytes");
            File.WriteAllBytes($"/tmp/room-mesh/{scene}.png", Draw(mesh));
            File.WriteAllBytes($"/tmp/room-mesh/{scene}.mesh", mesh.ToArray());
            bundle.Unload(true);
        }
    }

    static byte[] Draw(NavigationMesh mesh)
    {
        const int scale = 20;
        var picture = new Picture(64 * scale, 64 * scale, TextureFormat.Rgba32);
        var random = new Random(1);
        foreach (var area in mesh.Graph.Areas)
        {
            var colour = new Colour(0.3f + 0.5f * random.NextSingle(), 0.3f + 0.5f * random.NextSingle(), 0.3f + 0.5f * random.NextSingle());
            for (var y = (int)(area.Top * -scale); y >= area.Bottom * -scale; y--)
                for (var x = 0; x < 64 * scale; x++)
                    if (y < 64 * scale && y >= 0 && PlanOutline.Contains(area.Corners, new Vector2(x + 0.5f, -y - 0.5f) / scale, 0))
                        picture[x, 64 * scale - 1 - y] = colour;
        }

        return Engine.PictureFile.EncodePng(picture);
    }

    static string Source([CallerFilePath] string path = "") => Path.GetDirectoryName(path)!;
}
