/*
 * Cuts particles off at the edge of a list rectangle and checks the result in drawn pixels, shader
 * names and render queues. Build sets up a flat camera that sees 10 × 10 m, AddParticles spreads
 * still particles over it and Lit counts the pixels they light inside an area.
 * ParticleSystemClipper gives materials a clipped variant of their shader, so the tests also watch
 * what becomes of a material that renderers share.
 */
using System.Numerics;
using Kelmo.Engine;
using Kelmo.Engine.Tests;

namespace Kelmo.Tests;

[Collection("Engine")]
public sealed class ParticleClipTests(EngineThread engine, EntityGame game) : IClassFixture<EntityGame>
{
    const int Side = 200;

    /// <summary>A metre of the world has 20 pixels.</summary>
    const float Scale = Side / 10f;

    [Theory]
    [InlineData("Effect/Add", true)]
    [InlineData("Effect/Alpha", false)]
    [InlineData("Effect/Flow Add", false)]
    [InlineData("Effect/Flow Alpha", true)]
    public void Particles_end_at_the_edge_of_a_list_while_it_moves(string shader, bool isShared) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        var eye = Build();
        var effect = AddParticles("Effect", shader, 200);
        var list = new SceneObject("List", typeof(UiRect));
        // With its pivot at the upper left, the list's position is that corner. Its 400 × 300
        // units at a scale of 0.01 make 4 × 3 m.
        var area = (UiRect)list.Transform;
        (area.Pivot, area.SizeDelta, area.LocalScale) = (new Vector2(0, 1), new Vector2(400, 300), new Vector3(0.01f));
        world.Frames(20);
        // Before anything is cut, light must reach the left edge, which the list never covers.
        // Otherwise the comparison below would prove nothing.
        Assert.True(Lit(eye, new Rect(-5, -5, 2, 10)) > 100);
        var clipper = effect.AddComponent<ParticleSystemClipper>();
        clipper.ClipTo(area, isShared);
        foreach (var place in new[] { new Vector2(-2, 1), new(-3, 3), new(0, 0) })
        {
            area.Position = new Vector3(place, 0);
            world.Frames(1);
            // A Rect starts at its lower edge, so the height of 3 is taken from Y: a list at (-2,
            // 1) covers X from -2 to 2 and Y from -2 to 1. Equal counts for it and for the whole
            // picture mean that nothing is lit outside.
            var inside = new Rect(place.X, place.Y - 3, 4, 3);
            Assert.True(Lit(eye, inside) > 1000);
            Assert.Equal(Lit(eye, inside), Lit(eye, new Rect(-5, -5, 10, 10)));
        }

        clipper.ClipTo(area, isShared, 1);
        world.Frames(1);
        Assert.InRange(Lit(eye, new Rect(0, -3, 4, 3)), 100, Lit(eye, new Rect(-5, -5, 10, 10)));
        Assert.Equal(3000, effect.FindComponent<ParticleRenderer>()!.SharedMaterial!.RenderQueue);
    });

    /// <summary>The queue that somebody gave a material is his.</summary>
    [Theory]
    [InlineData(-1)]
    [InlineData(3100)]
    public void Shared_materials_are_as_before_when_the_last_clipper_is_gone(int queue) => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build();
        var effects = new[] { AddParticles("One", "Effect/Add", 1), AddParticles("Two", "Effect/Add", 1) };
        var material = effects[0].FindComponent<Renderer>()!.SharedMaterial!;
        (effects[1].FindComponent<Renderer>()!.SharedMaterial, material.RenderQueue) = (material, queue);
        // Reading the queue back turns -1 into the number that the shader gives.
        var before = material.RenderQueue;
        var area = (UiRect)new SceneObject("List", typeof(UiRect)).Transform;
        foreach (var effect in effects)
            effect.AddComponent<ParticleSystemClipper>().ClipTo(area, true);
        // A second call of the same clipper must not count as another user, or the plain shader
        // would not return when both are gone.
        effects[0].FindComponent<ParticleSystemClipper>()!.ClipTo(area, true);
        foreach (var (effect, shader) in effects.Zip(["Effect/Add Clipped", "Effect/Add"]))
        {
            EngineObject.DestroyNow(effect);
            Assert.Equal((shader, before), (material.Shader!.Name, material.RenderQueue));
        }

        material.Shader = ShaderRegistry.Current.FindShader("Scene/Prop");
        // A queue of -1 goes on following the shader, here to 2000, while 3100 stays. A clipper
        // that wrote back the number it had read would break the first case.
        Assert.Equal(queue < 0 ? 2000 : queue, material.RenderQueue);
    });

    [Fact]
    public void Scripts_choose_what_is_cut() => engine.Run(() =>
    {
        using var world = new EntityWorld(game);
        Build();
        var effect = AddParticles("Effect", "Effect/Add", 1);
        var (free, odd) = (AddParticles("glow_unclipped", "Effect/Add", 1), AddParticles("Odd", "Scene/Prop", 1));
        free.Transform.SetParent(effect.Transform);
        odd.Transform.SetParent(effect.Transform);
        var later = AddParticles("Later", "Effect/Alpha", 1);
        later.Transform.SetParent(effect.Transform);
        later.SetActive(false);
        _ = new SceneObject("Bare", typeof(ParticleSystem)) { Transform = { Parent = effect.Transform } };
        var clipper = effect.AddComponent<ParticleSystemClipper>();
        _ = new SceneObject("List", typeof(UiRect));
        // ClipTo without an area, without its flag or with one argument too many must raise an
        // error in the script. Calling it again with a border of 0.5 is allowed.
        world.Run("""
            local clipper = Engine.SceneObject.Find('Effect'):FindComponent(ParticleSystemClipper.BoundType())
            local area = Engine.SceneObject.Find('List').Transform
            assert(clipper.m_rectTrans == nil)
            assert(not pcall(clipper.ClipTo, clipper, nil, true))
            assert(not pcall(clipper.ClipTo, clipper, area))
            assert(not pcall(clipper.ClipTo, clipper, area, true, 0, 0))
            clipper:ClipTo(area, true)
            clipper:ClipTo(area, true, 0.5)
            assert(clipper.m_rectTrans == area)
            clipper.m_rectTrans = nil
            """);

        // Nobody has loaded a fallback for the shader that has no variant.
        Assert.Equal(
            ["Effect/Add Clipped", "Effect/Add", "Scene/Prop", "Effect/Alpha Clipped"],
            new[] { effect, free, odd, later }.Select(static part => part.FindComponent<Renderer>()!.SharedMaterial!.Shader!.Name));
        // First a material and then the list vanish under a living clipper, and the frame after
        // each must pass without an exception.
        EngineObject.DestroyNow(odd.FindComponent<Renderer>()!.SharedMaterial, assets: true);
        world.Frames(1);
        EngineObject.DestroyNow(SceneObject.Find("List"));
        world.Frames(1);
    });

    static Camera Build()
    {
        Runtime.Current.Rendering.ScreenSize = (Side, Side);
        var eye = new SceneObject("Eye") { Tag = "MainCamera" }.AddComponent<Camera>();
        (eye.Orthographic, eye.OrthographicSize) = (true, 5);
        (eye.ClearMode, eye.BackgroundColour, eye.Transform.Position) = (ClearMode.Colour, Colour.Black, new Vector3(0, 0, -10));
        return eye;
    }

    static SceneObject AddParticles(string name, string shader, int count)
    {
        var effect = new SceneObject(name, typeof(ParticleRenderer));
        effect.FindComponent<ParticleRenderer>()!.SharedMaterial =
            new Material(ShaderRegistry.Current.FindShader(shader)!);
        // No speed, no emission and a life of 1000 s keep the particles where they were thrown, so
        // that only the clipping changes the picture.
        var particles = effect.AddComponent<ParticleSystem>();
        (particles.StartSpeed, particles.StartLifetime, particles.Radius) = (0, 1000, 5);
        (particles.EmissionRate, particles.StartSize) = (0, 1.5f);
        particles.Emit(count);
        return effect;
    }

    /// <summary>Pixels of an area of the world that are not black.</summary>
    static int Lit(Camera eye, Rect area)
    {
        var picture = new Texture2D(Side, Side);
        picture.ReadPixels(new Rect(0, 0, Side, Side), 0, 0);
        var pixels = picture.GetPixels32();
        // The index becomes a column and a row, then the pixel's centre in metres: 201 is column 1
        // in row 1, and 1.5 / 20 - 5 = -4.925 on both axes.
        return Enumerable.Range(0, pixels.Length).Count(pixel => pixels[pixel].R > 0
            && area.Contains(new Vector2(pixel % Side + 0.5f, pixel / Side + 0.5f) / Scale - new Vector2(5)));
    }
}
