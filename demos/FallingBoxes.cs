/*
 * Stacks 28 boxes into a stepped wall, lets them drop into place and throws a heavier box at them
 * again and again. Build makes the ground and the wall; the components then act by themselves.
 * SleepTint on each box of the wall shows whether its body sleeps, and Thrower on the camera makes
 * the boxes that hit it. Block makes the ground and both sorts of box.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class FallingBoxes : Demo
{
    /// <summary>
    /// Also the number of boxes in the lowest row; each row above has one fewer, up to a single
    /// box.
    /// </summary>
    const int Rows = 7;

    public override string Summary => "a wall of boxes that falls into place, sleeps, and is hit by a heavy one";

    public override void Build()
    {
        var eye = new SceneObject("Camera", typeof(Camera));
        eye.Transform.Position = new Vector3(3, 4, -10);
        eye.Transform.LookAt(new Vector3(0, 2.5f, 0));
        new SceneObject("Sun", typeof(Light)).Transform.EulerAngles = new Vector3(50, 30, 0);
        Block(new Vector3(0, -0.5f, 0), new Vector3(24, 1, 24), new Colour(0.35f, 0.42f, 0.3f));
        for (var row = 0; row < Rows; row++)
        {
            for (var i = 0; i < Rows - row; i++)
            {
                // Centres each row: the lowest has x from -3.15 to 3.15. Boxes of size 1 start
                // with gaps of 0.1 to the ground and 0.3 between rows, so they have a little way
                // to fall.
                var place = new Vector3((i - (Rows - row - 1) / 2f) * 1.05f, 0.6f + row * 1.3f, 0);
                var box = Block(place, Vector3.One, new Colour(0.9f, 0.35f + 0.08f * row, 0.2f + 0.04f * i));
                box.AddComponent<Rigidbody>().Interpolation = BodyInterpolation.Interpolate;
                box.AddComponent<SleepTint>();
            }
        }

        eye.AddComponent<Thrower>();
    }

    static SceneObject Block(Vector3 position, Vector3 size, Colour colour)
    {
        var block = SceneObject.CreatePrimitive(PrimitiveKind.Cube);
        (block.Transform.Position, block.Transform.LocalScale) = (position, size);
        // Gives the block a shape to hit but no body, so the ground stays where it is; callers add
        // a Rigidbody to what should fall.
        block.AddComponent<BoxCollider>();
        ((MeshRenderer)block.FindComponent(typeof(MeshRenderer))!).Material!.Colour = colour;
        return block;
    }

    /// <summary>Grey while the body sleeps.</summary>
    sealed class SleepTint : ScriptComponent
    {
        Colour awake;
        Material material = null!;
        Rigidbody body = null!;

        protected override void OnStart()
        {
            body = (Rigidbody)FindComponent(typeof(Rigidbody))!;
            material = ((MeshRenderer)FindComponent(typeof(MeshRenderer))!).Material!;
            // Block has already coloured the box, so this is the colour to return to when the body
            // wakes.
            awake = material.Colour;
        }

        protected override void OnFrame() =>
            material.Colour = body.IsSleeping() ? new Colour(0.55f, 0.57f, 0.6f) : awake;
    }

    /// <summary>Throws a box at the wall every eight seconds.</summary>
    sealed class Thrower : ScriptComponent
    {
        /// <summary>
        /// The first throw comes after eight seconds, which leaves the wall time to settle.
        /// </summary>
        protected override void OnStart() => CallRepeatedly(nameof(Throw), 8, 8);

        void Throw()
        {
            var box = Block(new Vector3(-1, 3, -10), Vector3.One * 0.8f, new Colour(0.2f, 0.3f, 0.5f));
            // At 14 a second along z, the box covers the 10 to the wall in about 0.7 seconds.
            var body = box.AddComponent<Rigidbody>();
            (body.Mass, body.Velocity, body.Interpolation) = (6, new Vector3(1, 3, 14), BodyInterpolation.Interpolate);
            // With a throw every 8 seconds and a life of 20, at most three thrown boxes exist at
            // once.
            Destroy(box, 20);
        }
    }
}
