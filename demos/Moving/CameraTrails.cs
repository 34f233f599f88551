/*
 * Shows two ways to leave a trail behind a running figure, side by side. Runner moves the
 * swordsman in a circle with pauses; the left camera blurs its picture while he runs, and the
 * right one looks straight down and draws ghosts.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class CameraTrails : Demo
{
    public override string Summary => "a swordsman whose trail stays on the picture while he runs, from the side and from above";

    public override void Build()
    {
        var material = Stage.Build(new Vector3(0, 2.6f, -8), new Vector3(0, 0.9f, 0));
        var hero = Swordsman.Add(material).SceneObject;
        hero.Layer = ClientParts.Of<GameDefines>().LayerMainRole;
        var runner = hero.AddComponent<Runner>();

        var side = Camera.Main!;
        EngineObject.Destroy(side.SceneObject.FindComponent<AfternoonLight>());
        side.ViewportRect = new Rect(0, 0, 0.5f, 1);
        var blur = side.SceneObject.AddComponent<MotionBlur>();
        blur.motionBlurAmount = 0.85f;
        // The blur asks the runner itself, so it follows the same clock as his pauses.
        blur.AddMovingListener(() => runner.IsRunning);

        var above = new SceneObject("From above").AddComponent<Camera>();
        above.Transform.Position = new Vector3(0, 11, 0);
        above.Transform.EulerAngles = new Vector3(90, 0, 0);
        (above.FieldOfView, above.ViewportRect) = (40, new Rect(0.5f, 0, 0.5f, 1));
        var ghost = above.SceneObject.AddComponent<MotionGhost>();
        ghost.Setup(new SceneEntity(), new Colour(0.6f, 0.85f, 1, 0.8f), 0.12f, 0.96f, 1);
        ghost.Begin();
    }

    /// <summary>Runs round the place, and rests now and then.</summary>
    public sealed class Runner : ScriptComponent
    {
        const float Away = 2.2f, Speed = 150;

        float angle;

        /// <summary>
        /// True for the first three of every five seconds: at 13.5 seconds the remainder is 3.5, so
        /// he rests.
        /// </summary>
        public bool IsRunning => GameClock.Time % 5 < 3;

        protected override void OnFrame()
        {
            // The angle stands still during a rest, so he goes on from where he stopped. A run of
            // three seconds covers 450 degrees, one and a quarter rounds.
            if (IsRunning)
                angle += Speed * GameClock.FrameTime;
            this.FindComponent<Animator>()!.SetFloat("speed", IsRunning ? 1 : 0);
            var (sine, cosine) = MathF.SinCos(angle * Maths.DegreesToRadians);
            Transform.Position = new Vector3(cosine, 0, sine) * Away;
            // This is the direction in which the position moves as the angle grows, so he always
            // looks along the circle.
            Transform.Forward = new Vector3(-sine, 0, cosine);
        }
    }
}
