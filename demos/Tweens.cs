/*
 * Sets up a camera, a sun and a ground, then gives each cube in a grid one endless tween. The
 * tweens are a table of functions from a transform to a tween; Build makes one cube for each
 * entry, so a new entry brings its own cube. Circle supplies the waypoints for the path tween, and
 * Paint colours the ground and the cubes.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Tweens : Demo
{
    const int Columns = 4;
    const float Seconds = 2;

    public override string Summary => "twelve cubes, each playing one tween over and over";

    public override void Build()
    {
        var eye = new SceneObject("Camera", typeof(Camera));
        eye.Transform.Position = new Vector3(0, 7, -11);
        eye.Transform.LookAt(new Vector3(0, 0.5f, 0));
        new SceneObject("Sun", typeof(Light)).Transform.EulerAngles = new Vector3(50, 30, 0);
        var ground = SceneObject.CreatePrimitive(PrimitiveKind.Plane);
        ground.Transform.LocalScale = new Vector3(2);
        Paint(ground, new Colour(0.35f, 0.42f, 0.3f));

        var up = new Vector3(0, 1.5f, 0);
        // Each entry repeats without end. Yoyo plays a tween back to its start; the jump, the path
        // and the full turn go without it because they finish where they began.
        Func<Transform, Tween>[] shortcuts =
        [
            cube => cube.BlendMove(up, Seconds).SetLoops(-1, TweenLoop.Yoyo),
            cube => cube.LocalJump(cube.LocalPosition, 1.5f, 2, Seconds).SetLoops(-1),
            cube => cube.LocalPath(Circle(cube.LocalPosition), Seconds, PathType.Spline).SetLoops(-1).SetEase(Ease.Linear),
            cube => cube.RotateTo(new Vector3(0, 360, 0), Seconds, RotateMode.AddAboutWorldAxes).SetLoops(-1),
            cube => cube.LocalRotateTo(new Vector3(90, 0, 0), Seconds).SetLoops(-1, TweenLoop.Yoyo).SetEase(Ease.OutBounce),
            cube => cube.TurnTo(new Vector3(0, 0.5f, -11), Seconds).SetLoops(-1, TweenLoop.Yoyo),
            cube => cube.ScaleTo(1.6f, Seconds).SetLoops(-1, TweenLoop.Yoyo).SetEase(Ease.InOutElastic),
            cube => cube.ScaleY(0.2f, Seconds).SetLoops(-1, TweenLoop.Yoyo).SetEase(Ease.InOutBack),
            cube => cube.PunchPosition(up, Seconds, 4).SetLoops(-1),
            cube => cube.PunchRotation(new Vector3(0, 0, 60), Seconds, 4).SetLoops(-1),
            cube => cube.ShakePosition(Seconds, 0.4f).SetLoops(-1),
            cube => cube.ShakeScale(Seconds, 0.5f).SetLoops(-1),
        ];
        for (var i = 0; i < shortcuts.Length; i++)
        {
            var cube = SceneObject.CreatePrimitive(PrimitiveKind.Cube).Transform;
            // The index gives column and row: cube 5 is in column 1 of row 1, at x -1.3 and z 0.
            // Row 0 is farthest from the camera, and twelve cubes fill three rows centred on the
            // origin.
            cube.Position = new Vector3((i % Columns - 1.5f) * 2.6f, 0.6f, (1 - i / Columns) * 2.6f);
            Paint(cube.SceneObject, new Colour(0.9f, 0.3f + 0.05f * i, 0.2f + 0.02f * i));
            // Runs after the cube is placed, because the jump and the path read its position when
            // they are created.
            shortcuts[i](cube);
        }
    }

    static void Paint(SceneObject scene, Colour colour) =>
        ((MeshRenderer)scene.FindComponent(typeof(MeshRenderer))!).Material!.Colour = colour;

    /// <summary>
    /// Eight points 45 degrees apart on a circle of radius 0.7 whose centre lies 0.7 to the left of
    /// start. Subtracting 1 from the cosine makes the last point, at 360 degrees, fall on start, so
    /// the loop closes without a jump.
    /// </summary>
    static Vector3[] Circle(Vector3 start) =>
        [.. Enumerable.Range(1, 8).Select(static i => i * MathF.PI / 4)
            .Select(angle => start + 0.7f * new Vector3(MathF.Cos(angle) - 1, 0, MathF.Sin(angle)))];
}
