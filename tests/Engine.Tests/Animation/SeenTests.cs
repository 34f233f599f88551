/*
 * Checks what needs a camera's view: how much an Animator saves while its object is out of sight,
 * and where particles show in a picture. The test bodies run through the shared engine thread and
 * set the capture frame rate, which fixes how much time a step takes.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>What depends on a camera that looks.</summary>
[Collection("Engine")]
public sealed class SeenTests(EngineThread engine)
{
    [Theory]
    [InlineData(AnimatorCulling.Nothing, 0.5f, 0.5f)]
    [InlineData(AnimatorCulling.Bones, 0.1f, 0.5f)]
    [InlineData(AnimatorCulling.Everything, 0.1f, 0.1f)]
    public void An_unseen_character_saves_what_its_culling_mode_says(AnimatorCulling mode, float height, float time) =>
        engine.Run(() =>
    {
        GameClock.CaptureFrameRate = 10;
        var camera = Scenery.Camera();
        // The camera looks away for five frames of a tenth of a second. Nothing poses up to 0.5,
        // Bones keeps the first frame's pose while time goes on, and Everything stops time as
        // well.
        camera.Transform.EulerAngles = new Vector3(0, 180, 0);
        var puppet = Puppet.Add(Puppet.Controller());
        puppet.CullingMode = mode;
        puppet.Play("walk");
        Runtime.Current.Step();
        Scenery.Quad(Colour.White).Transform.SetParent(puppet.Transform);

        // Posed once, so that nobody ever appears in the pose of his model file.
        for (var i = 0; i < 4; i++)
            Runtime.Current.Step();
        Assert.Equal(height, Puppet.Left(puppet), 1e-4f);
        Assert.Equal(time, puppet.CurrentState(0).NormalisedTime, 1e-4f);

        camera.Transform.EulerAngles = default;
        // Walk's height equals its time, so once in view the two must agree again within two
        // frames.
        Runtime.Current.Step();
        Runtime.Current.Step();
        Assert.Equal(puppet.CurrentState(0).NormalisedTime, Puppet.Left(puppet), 1e-4f);
    });

    [Fact]
    public void Particles_face_the_camera_in_their_own_colour_and_size() => engine.Run(() =>
    {
        var target = Scenery.Target();
        var camera = Scenery.Camera(target);
        camera.Transform.RotateAround(Vector3.Zero, Vector3.UnitY, 60);
        var owner = new SceneObject("particles", typeof(ParticleRenderer));
        owner.Transform.Position = new Vector3(0, 0.5f, 0);
        owner.FindComponent<ParticleRenderer>()!.SharedMaterial = new Material(Shader.Find("Unlit Transparent")!);
        var system = owner.AddComponent<ParticleSystem>();
        (system.EmissionRate, system.StartSpeed, system.StartLifetime, system.StartSize) = (0, 0, 2, 1);
        (system.StartColour, system.SizeOverLife) = (new Colour(1, 0, 0), AnimationCurve.Linear(0, 1, 1, 3));
        system.Emit(1);

        // One unit wide and high at first: eight pixels, above the middle of the picture.
        GameClock.CaptureFrameRate = 1;
        Runtime.Current.Step();
        // The step of one second has aged the particle; full life brings back size 1.
        system.Particles[0].Remaining = 2;
        camera.Render();
        Assert.Equal((255, 0), (Red(12, 20), Red(10, 20)));
        Assert.Equal((255, 0), (Red(16, 17), Red(16, 15)));
        // Half of the life is gone, so the curve from 1 to 3 gives size 2: sixteen pixels, which
        // now cover column 10.
        system.Particles[0].Remaining = 1;
        camera.Render();
        Assert.Equal((255, 0), (Red(10, 20), Red(7, 20)));

        int Red(int x, int y) => Scenery.PixelOf(target, x, y).R;
    });
}
