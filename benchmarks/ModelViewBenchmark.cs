/*
 * Measures drawing with no model view, with one open, with its camera switched off, and with a
 * preview in its place, and also the opening and closing of a view. Run builds one entity and one
 * image that the cases share, so each view is removed before the next is opened. Measure reports
 * plain frame times, so the cost of a view is its figure less that of "no view".
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Demos;
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

/// <summary>Our own share of what it costs to show entities in panels; pixels are not drawn.</summary>
internal static class ModelViewBenchmark
{
    const int Frames = 2000, Openings = 200;

    public static void Run()
    {
        using (new GraphicsDevice(NullOpenGl.FunctionAddress))
        {
            Runtime.Reset();
            _ = new Client();
            _ = new SceneObject("Camera", typeof(Camera)) { Tag = "MainCamera" };
            var entity = Cast.Swordsman();
            var image = new SceneObject("Image").AddComponent<UILib.RawImage>();
            Measure("no view");
            var view = Open(entity, image);
            Measure("one view, target below 0.1 ms more");
            view.SetCameraEnabled(false);
            Measure("switched off, target nothing");
            view.Remove();
            // Each of the 200 rounds includes a drawn frame, so the figure holds that frame's cost
            // besides opening and closing.
            AnimationBenchmark.Measure("opened, drawn once and closed, target below 1 ms", Openings, () =>
            {
                var next = Open(entity, image);
                Runtime.Current.Rendering.DrawFrame();
                next.Remove();
            });
            AddPreview(entity);
            Measure("a preview with shadow and glow");
        }

        Runtime.Reset();
    }

    static void Measure(string name)
    {
        // The compiler improves what runs often, after a while.
        for (var warmUp = Stopwatch.StartNew(); warmUp.ElapsedMilliseconds < 1000;)
            Runtime.Current.Rendering.DrawFrame();
        // Times DrawFrame alone; the engine's Step is not part of it.
        AnimationBenchmark.Measure(name, Frames, Runtime.Current.Rendering.DrawFrame);
    }

    static void AddPreview(SceneEntity entity)
    {
        var preview = new SceneObject("Preview").AddComponent<ModelPreview>();
        preview.SetCameraParams(
            false, 0.1f, 50, 90, new Vector3(0, 1, 5), new Vector3(0, 180, 0), 30, 0, default, new Vector3(400, 600, 0));
        preview.SetCameraBloomEnabled(true);
        preview.AddModel(entity);
        // Set after AddModel, so that the position counts from the place where the preview has put
        // the entity.
        entity.SetLocalPosition(0, 0, 0);
    }

    /// <summary>
    /// The entity itself is shown and not a copy, so the figures contain no cloning of the model.
    /// </summary>
    static ModelView Open(SceneEntity entity, UILib.RawImage image)
    {
        var view = ModelViewManager.Current.Create(entity, 300, 500, 30, copyModel: false)!;
        view.BindRawImage(image, enableDrag: true);
        view.SetModelOffset(new Vector3(0, 1, 4));
        view.GetCamera()!.Transform.LocalEulerAngles = new Vector3(0, 180, 0);
        return view;
    }
}
