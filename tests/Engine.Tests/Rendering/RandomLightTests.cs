/*
 * Checks that a picture follows from the scene's settings alone, with nothing left over from
 * earlier frames, sizes, keywords or shortages of memory. One Random picks the look and the
 * disturbances before it; a second, seeded from the look, drives See, which sets the scene anew
 * and returns the screen's bytes. The first picture of a look becomes the measure for its later
 * ones. What Disturb changes must therefore be put back by Disturb, be set again by See, or have
 * no bearing on a finished picture.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>Whatever happened before, the same light on the same things gives the same picture.</summary>
[Collection("Engine")]
public sealed class RandomLightTests(EngineThread engine)
{
    const int Looks = 6, Width = 48, Height = 32;

    static readonly string[] Words = ["WARM", "THIN"];

    /// <summary>
    /// The seeds share no looks: See is seeded with look + seed * 6, which gives 6 to 11 for seed 1
    /// and 12 to 17 for seed 2.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_picture_does_not_tell_what_was_before_it(int seed) => engine.Run(() =>
    {
        var random = new Random(seed);
        var yard = new Yard();
        // Indexed by look; an entry stays null until its look is first drawn.
        var pictures = new byte[Looks][];
        for (var round = 0; round < Endurance.Choose(30, 3000); round++)
        {
            var look = random.Next(Looks);
            // Gives 0 to 3 disturbances; with none, the look follows straight after the picture of
            // the round before.
            for (var i = random.Next(4); i > 0; i--)
                yard.Disturb(random);
            // A fresh Random makes the settings depend on the look and not on how many numbers
            // earlier rounds have used up.
            var picture = yard.See(new Random(look + seed * Looks));
            // In a look's first round the picture is compared with itself and passes; the
            // comparison counts from the second on.
            pictures[look] ??= picture;
            Assert.True(picture.AsSpan().SequenceEqual(pictures[look]), $"round {round}, look {look}");
        }

        // Without this the test could pass while proving nothing: a look that was not drawn, or
        // two looks with equal bytes, bring the count below 6. The strings are there because
        // Distinct would compare arrays by reference.
        Assert.Equal(Looks, pictures.Where(static picture => picture != null).Select(Convert.ToBase64String).Distinct().Count());
    });

    sealed class Yard
    {
        readonly Camera eye = Scenery.Camera(), other = Scenery.Camera(Scenery.Target());
        readonly Light sun = Scenery.Add<Light>();
        readonly Light[] lamps = [.. Enumerable.Range(0, 40).Select(static _ => Scenery.Add<Light>())];
        readonly Shader[] shaders = [.. Enumerable.Range(0, 3).Select(ShaderOf)];
        /// <summary>
        /// Filled in the constructor because it needs shaders, which a field initialiser may not
        /// read.
        /// </summary>
        readonly MeshRenderer[] things;

        /// <summary>
        /// The camera named other is disabled, so it draws when Disturb asks it to. Each thing gets
        /// a material of its own, so that a change of shader touches one thing and not its
        /// neighbours.
        /// </summary>
        public Yard()
        {
            (eye.SceneObject.Tag, other.Enabled) = ("MainCamera", false);
            things = [.. Enumerable.Range(0, 6).Select(i =>
            {
                var thing = SceneObject.CreatePrimitive(PrimitiveKind.Cube).FindComponent<MeshRenderer>()!;
                thing.SharedMaterial = new Material(shaders[0]);
                return thing;
            })];
            // The first cube becomes the floor, 100 units wide and 0.1 thick.
            things[0].Transform.LocalScale = new Vector3(100, 0.1f, 100);
        }

        /// <summary>Sets all that the picture depends on.</summary>
        public byte[] See(Random random)
        {
            Runtime.Current.Rendering.ScreenSize = (Width, Height);
            // Gives 1 or 4.
            Quality.AntiAliasing = random.Next(2) * 3 + 1;
            (eye.Orthographic, eye.OrthographicSize) = (random.Next(2) == 0, 5);
            eye.Transform.SetPositionAndRotation(new Vector3(0, 8, -8), Maths.FromEuler(new Vector3(45, 0, 0)));
            sun.ShadowStrength = random.Next(2) * 0.8f;
            sun.Transform.Rotation = Maths.FromEuler(new Vector3(random.Next(30, 80), random.Next(360), 0));
            // Lights 0, 20 or 40 of the lamps; every fourth is a spot, so 20 lit lamps are 5 spots
            // and 15 points.
            var lit = random.Next(3) * 20;
            for (var i = 0; i < lamps.Length; i++)
            {
                (lamps[i].Kind, lamps[i].Enabled) = (i % 4 == 0 ? LightKind.Spot : LightKind.Point, i < lit);
                (lamps[i].Range, lamps[i].Intensity) = (3, random.NextSingle());
                lamps[i].Transform.SetPositionAndRotation(Place(random), Maths.FromEuler(new Vector3(90, 0, 0)));
            }

            foreach (var word in Words)
                Switch(word, random.Next(2) == 0);
            // Starts at 1 because the floor keeps its place and its shader; Disturb spares it for
            // the same reason, as nothing here would put it back.
            for (var i = 1; i < things.Length; i++)
            {
                things[i].Transform.Position = Place(random);
                (things[i].ShadowCasting, things[i].ReceiveShadows) = (random.Next(4), random.Next(4) > 0);
                things[i].SharedMaterial!.Shader = shaders[random.Next(shaders.Length)];
            }

            // Disturb may have left Milliseconds at 0, so one step need not finish the picture.
            // The loop takes at least one step, since the new settings must be drawn even if
            // nothing was pending before.
            do
                Runtime.Current.Step();
            while (!FirstSight.Current.IsComplete);
            return Runtime.Current.Rendering.ReadScreen().Bytes;
        }

        /// <summary>
        /// Does one random thing that could leave traces in the engine. A new case must leave
        /// nothing behind that shows in a finished picture and that See does not set.
        /// </summary>
        public void Disturb(Random random)
        {
            var (device, thing) = (GraphicsDevice.Current!, things[random.Next(1, things.Length)]);
            switch (random.Next(9))
            {
                case 0:
                    var usual = device.MostMemory;
                    // The limit is 0 or just what is in use, so this one step has no room for
                    // more.
                    device.MostMemory = random.Next(2) * device.UsedMemory;
                    Runtime.Current.Step();
                    device.MostMemory = usual;
                    break;
                case 1:
                    // Stays in force until this case comes up again; See copes by stepping until
                    // FirstSight is complete.
                    FirstSight.Current.Milliseconds = random.Next(2) == 0 ? 0 : double.PositiveInfinity;
                    break;
                case 2:
                    // Sides of 8 to 63 pixels, a depth of 0 or 24 bits and 1 to 4 samples: targets
                    // unlike the screen in size and make.
                    other.TargetTexture = new RenderTexture(random.Next(8, 64), random.Next(8, 64), random.Next(2) * 24)
                    {
                        Samples = random.Next(1, 5),
                    };
                    other.Transform.Position = new Vector3(random.Next(-100, 100), 2, -8);
                    other.Render();
                    break;
                case 3:
                    thing.Transform.Position = Place(random);
                    eye.Render();
                    break;
                case 4:
                    // The mask has one bit for each of the six faces; 0 asks for none of them.
                    eye.RenderCubeMap(new CubeMap(16, TextureFormat.Rgba32, false), random.Next(64));
                    break;
                case 5:
                    thing.SharedMaterial!.Shader = shaders[random.Next(shaders.Length)];
                    FirstSight.Render(other);
                    break;
                case 6:
                    Runtime.Current.Rendering.ScreenSize = (random.Next(1, 99), random.Next(1, 99));
                    Runtime.Current.Step();
                    break;
                case 7:
                    Switch(Words[random.Next(Words.Length)], random.Next(2) == 0);
                    sun.ShadowStrength = random.Next(2);
                    Runtime.Current.Step();
                    break;
                default:
                    // Up to 80 units away to either side, so that the frame is drawn around a
                    // quite different place.
                    eye.Transform.Position = Place(random) * 20;
                    Runtime.Current.Rendering.IsLookedAt = random.Next(2) == 0;
                    Runtime.Current.Step();
                    Runtime.Current.Rendering.IsLookedAt = true;
                    break;
            }
        }

        /// <summary>
        /// The upper bounds of Next are exclusive: x and z run from -4 to 4 and y from 1 to 3,
        /// which is above the floor.
        /// </summary>
        static Vector3 Place(Random random) => new(random.Next(-4, 5), random.Next(1, 4), random.Next(-4, 5));

        static void Switch(string word, bool isOn)
        {
            if (isOn)
                Shader.EnableKeyword(word);
            else
                Shader.DisableKeyword(word);
        }

        /// <summary>
        /// The shaders name the same keywords in different order, so a mix-up of variants by
        /// position would show. THIN cuts the even columns out of number 1 alone; WARM takes away
        /// the blue, which is 0, 0.3 or 0.6 by number and so is missing from number 0 anyway.
        /// </summary>
        static Shader ShaderOf(int number) => Shader.Read($$"""
            [shader Test/Yard{{number}}]
            keywords = {{(number == 0 ? "WARM | THIN" : "THIN | WARM")}}
            [pass 0]
            [shared]
            varying vec3 vNormal;
            [vertex]
            void main() { vNormal = ToWorldNormal(aNormal); gl_Position = _ViewProjection * vec4(ToWorld(aPosition), 1); }
            [fragment]
            void main()
            {
            #ifdef THIN
                if ({{number}} == 1 && (int(gl_FragCoord.x) & 1) == 0) discard;
            #endif
                oColour = vec4(Sunlit(normalize(vNormal)) * vec3(1, 0.5, 0.3 * {{number}}), 1);
            #ifdef WARM
                oColour.b = 0;
            #endif
            }
            """, "yard");
    }
}
