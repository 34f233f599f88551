/*
 * Checks point and spot lamps by comparing rendered pixels with brightness worked out on the CPU.
 * Wall turns ambient light black and puts up a large lit quad, Lamp adds a point light, and the
 * tests read the wall back through differing cameras, viewports and distances from the origin. One
 * test does this with random halls holding more lamps than LightValues.MostLamps allows, using
 * LightOf as the reference formula. The last test works on the screen and watches lamp light
 * arrive step by step without the lit things vanishing.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class LampTests(EngineThread engine)
{
    const int Side = 64;

    /// <summary>
    /// The cases go from an orthographic view to perspective, then to a viewport on the right half
    /// only, then to the same scene 5000 units out, where float precision is coarser. The expected
    /// brightness is the same in each.
    /// </summary>
    [Theory]
    [InlineData(true, 0, 0)]
    [InlineData(false, 0, 0)]
    [InlineData(false, 0.5f, 0)]
    [InlineData(false, 0.5f, 5000)]
    public void A_lamp_lights_the_same_places_however_one_looks(bool isFlat, float left, float farOut) => engine.Run(() =>
    {
        var middle = new Vector3(farOut, 0, farOut);
        Wall(middle);
        var lamp = Lamp(middle - Vector3.UnitZ);
        lamp.Range = 4;
        var target = Scenery.Target(64);
        var camera = Scenery.Camera(target);
        (camera.Orthographic, camera.ViewportRect, camera.FarClip) = (isFlat, new Rect(left, 0, 1 - left, 1), 5000);
        camera.Transform.Position = middle + new Vector3(2, 1, -6);
        camera.Transform.LookAt(middle);

        Runtime.Current.Step();
        Assert.InRange(BrightnessAt(new Vector3(1, 0, 0)), 134, 142); // sqrt(1/2) of the square of 1 - 2/16
        // The squared distance from the lamp is 25 + 1 = 26, beyond the squared range of 16.
        Assert.Equal(0, BrightnessAt(new Vector3(0, 5, 0)));

        lamp.Kind = LightKind.Spot;
        Runtime.Current.Step();
        // Seen from the lamp this place is 45 degrees off the straight line to the wall, outside
        // the cone.
        Assert.Equal(0, BrightnessAt(new Vector3(1, 0, 0)));
        // Straight ahead at distance 1 the falloff is (1 - 1/16) squared, about 0.879, which is
        // 224 of 255.
        Assert.InRange(BrightnessAt(default), 220, 228);

        lamp.Enabled = false;
        Runtime.Current.Step();
        Assert.Equal(0, BrightnessAt(default));

        // Projects the place to its pixel first, so the same spot on the wall is measured whatever
        // the view.
        int BrightnessAt(Vector3 place)
        {
            var pixel = camera.WorldToScreen(middle + place);
            return Scenery.PixelOf(target, (int)pixel.X, (int)pixel.Y).R;
        }
    });

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void In_a_hall_of_hundreds_of_lamps_all_shine(int seed) => engine.Run(() =>
    {
        var random = new Random(seed);
        var wall = Wall(default);
        // Twenty lamps over the limit let the random count fall on both sides of it.
        var lamps = Enumerable.Range(0, LightValues.MostLamps + 20).Select(static _ => Lamp(default)).ToArray();
        var target = Scenery.Target(Side);
        var camera = Scenery.Camera(target);
        var picture = new Texture2D(Side, Side);
        for (var round = 0; round < Endurance.Choose(20, 2000); round++)
        {
            // Scales the whole hall, from 0.1 to about 32, so lamps, ranges, camera and clip
            // planes keep their proportions.
            var size = MathF.Pow(10, Between(-1, 1.5f));
            var middle = new Vector3(random.Next(3), random.Next(-2, 2), random.Next(3)) * 1000 - Vector3.UnitY * 5;
            wall.Position = middle;
            wall.LocalScale = new Vector3(100 * size);
            var count = random.Next(lamps.Length + 1);
            for (var i = 0; i < lamps.Length; i++)
            {
                (lamps[i].Enabled, lamps[i].Range, lamps[i].Intensity) = (i < count, Between(0.2f, 4) * size, Between(0, 0.5f));
                // Lamps stay on the camera's side of the wall, 0.1 to 2 sizes in front of it.
                lamps[i].Transform.Position = middle + new Vector3(Between(-9, 9), Between(-9, 9), Between(-2, -0.1f)) * size;
            }

            (camera.Orthographic, camera.OrthographicSize) = (random.Next(2) == 0, Between(1, 9) * size);
            (camera.NearClip, camera.FarClip) = (0.1f * size, 100 * size);
            var (left, bottom) = (random.Next(3) * 0.25f, random.Next(3) * 0.25f);
            camera.ViewportRect = new Rect(left, bottom, 1 - left, 1 - bottom);
            camera.Transform.Position = middle + new Vector3(Between(-9, 9), Between(-9, 9), Between(-20, -1)) * size;
            camera.Transform.LookAt(middle + new Vector3(Between(-5, 5), Between(-5, 5), 0) * size);
            Runtime.Current.Step();
            RenderTexture.Active = target;
            picture.ReadPixels(new Rect(0, 0, Side, Side), 0, 0);
            var pixels = picture.GetPixels32();
            for (var i = 0; i < 50; i++)
            {
                // Picks pixels inside the viewport only; with left = 0.25 the columns run from 16
                // to 63.
                var (x, y) = (random.Next((int)(left * Side), Side), random.Next((int)(bottom * Side), Side));
                var ray = camera.ScreenToRay(new Vector3(x + 0.5f, y + 0.5f, 0));
                // The wall is the plane z = middle.Z. Dividing the z distance by the ray's z
                // direction gives the length along the ray at which it meets that plane.
                var depth = middle.Z - ray.Origin.Z;
                var place = ray.Origin + ray.Direction * (depth / ray.Direction.Z);
                // Skips points before the near clip plane, rays that graze the wall, and points
                // near or past its edge at 50 sizes.
                if (depth < 0.1f * size || ray.Direction.Z < 0.1f || Vector3.Distance(place, middle) > 49 * size)
                    continue;
                var light = lamps.Take(count).Sum(lamp => LightOf(lamp, place));
                // Of too many the nearest shine.
                var least = count > LightValues.MostLamps ? -255 : -5;
                // The pixel may differ by 5 from the sum, which is capped at full white. Above the
                // lamp limit some light may be missing, and -255 switches the lower bound off, but
                // too much light still fails.
                Assert.InRange(pixels[y * Side + x].R - Math.Min(light, 1) * 255, least, 5);
            }
        }

        float Between(float least, float most) => least + random.NextSingle() * (most - least);

        // Falloff (1 - d²/range²) squared, times the cosine to the wall's normal, which points to
        // -Z, times intensity. Both factors are clamped at 0, so lamps out of range or behind the
        // wall add nothing.
        static float LightOf(Light lamp, Vector3 place)
        {
            var way = lamp.Transform.Position - place;
            var near = Math.Max(1 - way.LengthSquared() / (lamp.Range * lamp.Range), 0);
            return near * near * Math.Max(-way.Z / way.Length(), 0) * lamp.Intensity;
        }
    });

    [Fact]
    public void What_a_lamp_lights_stays_in_the_picture_until_there_is_time_for_its_light() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        FirstSight.Current.Milliseconds = 0;
        // 0.2 of 255 is 51, between the two thresholds used below: above 40 a quad is visible,
        // above 100 it is lit by the lamp.
        RenderSettings.AmbientSky = RenderSettings.AmbientEquator = RenderSettings.AmbientGround = new Colour(0.2f, 0.2f, 0.2f);
        Scenery.Camera();
        for (var x = -1; x <= 1; x++)
            Scenery.Quad(Colour.White, new Vector3(x, 0, 0)).SharedMaterial = new Material(Shader.Read($$"""
                [shader Test/Lit]
                _Shadow = colour 1 1 1 1
                [pass 0]
                [vertex]
                void main() { gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
                [fragment]
                vec3 Lights() { return Sunlit(vec3(0, 0, -1)) * _Shadow.rgb; } // {{x}}
                void main() { oColour = vec4(Lights(), 1); }
                """, "lit"));
        // The lamp may only come once all three quads stand finished in ambient light; otherwise
        // their first appearance would mix with that of the lamp light.
        while (Step() < 3 || !FirstSight.Current.IsComplete)
        {
        }

        var lamp = Lamp(new Vector3(0, 0, -2));
        var lit = new List<int>();
        do
        {
            // In each frame all three quads must stay visible while the number of lit ones climbs
            // from 0 to 3.
            Assert.Equal(3, Step());
            lit.Add(Count(100));
        }
        while (!FirstSight.Current.IsComplete && lit.Count < 20);
        Assert.Equal([0, 1, 2, 3], lit.Prepend(0).Distinct());

        lamp.Enabled = false;
        // Taking light away needs no waiting. Tuple items are evaluated left to right, so the
        // frame is run before the lit quads are counted.
        Assert.Equal((3, 0), (Step(), Count(100)));

        static int Step()
        {
            Runtime.Current.Step();
            return Count(40);
        }

        static int Count(int least) => Enumerable.Range(1, 3).Count(place => Scenery.PixelOf(null, place * 8, 16).R > least);
    });

    /// <summary>
    /// Ambient light is set to black so that what a pixel shows comes from the lamps alone.
    /// </summary>
    static Transform Wall(Vector3 place)
    {
        RenderSettings.AmbientSky = RenderSettings.AmbientEquator = RenderSettings.AmbientGround = Colour.Black;
        var wall = Scenery.Quad(Colour.White, place, "Standard").Transform;
        wall.LocalScale = new Vector3(100);
        return wall;
    }

    static Light Lamp(Vector3 place)
    {
        var lamp = Scenery.Add<Light>();
        lamp.Kind = LightKind.Point;
        lamp.Transform.Position = place;
        return lamp;
    }
}
