/*
 * Drives one busy scene through 30 warm-up frames and then requires that ten more frames allocate
 * nothing. Warm-up and measurement share the local frame function, so what is measured has already
 * run before. Each frame moves a bodiless collider, shoots a body at the field, casts a ray and a
 * sphere, and steps.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

public sealed class PhysicsAllocationTests : PhysicsWorld
{
    [Fact]
    public void Rays_moved_colliders_moving_bodies_and_sounds_leave_no_garbage()
    {
        Field(40, static (_, _) => 0);
        var gate = Box(new Vector3(0, 1, 0), new Vector3(9));
        gate.IsTrigger = true;
        var walker = Box(new Vector3(0, 0.5f, 8));
        // Centres stand 1.5 m apart from -7 to 6.5, so some boxes lie inside the nine metre gate.
        for (var i = 0; i < 10; i++)
            Falling(new Vector3(i * 1.5f - 7, 0.6f, 0)).SleepThreshold = 0;
        var shot = Falling(new Vector3(0, 1, -9), new Vector3(0.1f));
        var source = new SceneObject("source").AddComponent<AudioSource>();
        (source.Clip, source.Loop) = (AudioClip.Create("quiet", 8000, 1, 8000), true);
        source.Play();

        void Frame()
        {
            walker.Transform.Position += new Vector3(0.01f, 0, 0);
            shot.Velocity = new Vector3(0, -50, 0);
            Assert.True(Physics.RayCast(new Vector3(3, 9, 9), -Vector3.UnitY));
            Assert.True(Physics.SphereCast(new Vector3(3, 9, 9), 0.5f, -Vector3.UnitY, out _));
            Step();
        }

        for (var i = 0; i < 30; i++)
            Frame();
        Assert.Equal(0, Allocations.OfTenFrames(Frame));
    }
}
