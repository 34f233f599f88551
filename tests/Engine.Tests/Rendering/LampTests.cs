using System.Numerics;

namespace Kelmo.Engine.Tests;

[Collection("Engine")]
public sealed class LampTests(EngineThread engine)
{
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
        Assert.Equal(0, BrightnessAt(new Vector3(0, 5, 0)));

        lamp.Kind = LightKind.Spot;
        Runtime.Current.Step();
        Assert.Equal(0, BrightnessAt(new Vector3(1, 0, 0)));
        Assert.InRange(BrightnessAt(default), 220, 228);

        lamp.Enabled = false;
        Runtime.Current.Step();
        Assert.Equal(0, BrightnessAt(default));

        int BrightnessAt(Vector3 place)
        {
            var pixel = camera.WorldToScreen(middle + place);
            return Scenery.PixelOf(target, (int)pixel.X, (int)pixel.Y).R;
        }
    });

    [Theory]
    [InlineData(12)]
    [InlineData(20)]
    public void A_cellar_of_many_lamps_is_nearly_as_bright_from_afar(int lamps) => engine.Run(() =>
    {
        Wall(default);
        for (var i = 0; i < lamps; i++)
            Lamp(new Vector3(i % 5 - 2, i / 5 - 1.5f, -1)).Intensity = 0.1f;
        var target = Scenery.Target();
        var camera = Scenery.Camera(target);
        var near = BrightnessFrom(2, isFlat: false);
        Assert.InRange(near, 130, 230);
        foreach (var (distance, isFlat) in new[] { (30, false), (70, false), (70, true) })
            Assert.InRange(BrightnessFrom(distance, isFlat), near * 4 / 5, near + 2);

        int BrightnessFrom(float distance, bool isFlat)
        {
            (camera.Orthographic, camera.FieldOfView) = (isFlat, AngleOf(2, distance));
            camera.Transform.Position = new Vector3(0, 0, -distance);
            Runtime.Current.Step();
            return Scenery.PixelOf(target, 16, 16).R;
        }
    });

    [Theory]
    [InlineData(6, false)]
    [InlineData(30, false)]
    [InlineData(70, false)]
    [InlineData(70, true)]
    public void In_a_street_of_many_lamps_no_light_leaps_while_one_walks_and_turns(float distance, bool isFlat) => engine.Run(() =>
    {
        Wall(default);
        for (var i = -20; i <= 20; i++)
            Lamp(new Vector3(i, i % 3, -1)).Intensity = 0.2f;
        var target = Scenery.Target();
        var camera = Scenery.Camera(target);
        (camera.Orthographic, camera.OrthographicSize) = (isFlat, 4);
        camera.FieldOfView = AngleOf(4, distance);
        var (before, largest) = (0, 0);
        for (var step = 0; step < 200; step++)
        {
            camera.Transform.Position = new Vector3(step * 0.02f, 0, -distance);
            camera.Transform.Rotation = Quaternion.CreateFromYawPitchRoll(step * 0.024f / distance, 0, 0);
            Runtime.Current.Step();
            var brightness = 0;
            for (var pixel = 0; pixel < 64; pixel++)
                brightness += Scenery.PixelOf(target, pixel % 8 * 4, pixel / 8 * 4).R;
            largest = Math.Max(largest, step == 0 ? 0 : Math.Abs(brightness - before));
            before = brightness;
        }

        Assert.InRange(before, 1000, 64 * 255);
        Assert.InRange(largest, 1, before / 20);
    });

    [Fact]
    public void Lamps_around_a_square_do_not_take_turns_when_one_crosses_its_middle() => engine.Run(() =>
    {
        const int count = 20, radius = 10;
        Wall(default);
        var places = Enumerable.Range(0, count).Select(static i => MathF.SinCos(i * MathF.Tau / count))
            .Select(static at => new Vector3(at.Cos, at.Sin, 0) * radius).ToArray();
        foreach (var place in places)
            Lamp(place - Vector3.UnitZ).Range = 2;
        var target = Scenery.Target(64);
        var camera = Scenery.Camera(target);
        camera.OrthographicSize = radius + 2;
        var (before, after) = (BrightnessFrom(-0.05f), BrightnessFrom(0.05f));
        Assert.InRange(before.Count(static brightness => brightness > 50), count / 2, count);
        Assert.All(before.Zip(after), static pair => Assert.InRange(pair.Second - pair.First, -50, 50));

        int[] BrightnessFrom(float x)
        {
            camera.Transform.Position = new Vector3(x, 0, -30);
            Runtime.Current.Step();
            return [.. places.Select(place => camera.WorldToScreen(place))
                .Select(at => (int)Scenery.PixelOf(target, (int)at.X, (int)at.Y).R)];
        }
    });

    [Fact]
    public void What_a_lamp_lights_stays_in_the_picture_until_there_is_time_for_its_light() => engine.Run(() =>
    {
        Runtime.Current.Rendering.ScreenSize = (32, 32);
        FirstSight.Current.Milliseconds = 0;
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
        while (Step() < 3 || !FirstSight.Current.IsComplete)
        {
        }

        var lamp = Lamp(new Vector3(0, 0, -2));
        var lit = new List<int>();
        do
        {
            Assert.Equal(3, Step());
            lit.Add(Count(100));
        }
        while (!FirstSight.Current.IsComplete && lit.Count < 20);
        Assert.Equal([0, 1, 2, 3], lit.Prepend(0).Distinct());

        lamp.Enabled = false;
        Assert.Equal((3, 0), (Step(), Count(100)));

        static int Step()
        {
            Runtime.Current.Step();
            return Count(40);
        }

        static int Count(int least) => Enumerable.Range(1, 3).Count(place => Scenery.PixelOf(null, place * 8, 16).R > least);
    });

    static void Wall(Vector3 place)
    {
        RenderSettings.AmbientSky = RenderSettings.AmbientEquator = RenderSettings.AmbientGround = Colour.Black;
        Scenery.Quad(Colour.White, place, "Standard").Transform.LocalScale = new Vector3(100);
    }

    /// <summary>Shows so many metres up and down from there.</summary>
    static float AngleOf(float size, float distance) => 2 * MathF.Atan(size / distance) / Maths.DegreesToRadians;

    static Light Lamp(Vector3 place)
    {
        var lamp = Scenery.Add<Light>();
        lamp.Kind = LightKind.Point;
        lamp.Transform.Position = place;
        return lamp;
    }
}
