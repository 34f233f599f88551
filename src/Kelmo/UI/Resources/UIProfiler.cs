using Kelmo.Engine;

namespace Kelmo;

/// <summary>Names, every frame, what the canvases are about to lay out or to fill anew.</summary>
public class UIProfiler : ScriptComponent
{
    protected override void OnLate()
    {
        Report("layout", Canvas.WaitingLayouts);
        Report("picture", Canvas.WaitingGraphics);
    }

    static void Report(string step, IReadOnlyList<ICanvasElement> waiting)
    {
        foreach (var element in waiting)
        {
            if (element.IsDestroyed())
                continue;
            var canvas = element.Transform.FindComponent<Graphic>().OrNull()?.Canvas;
            EngineLog.Write($"UI {step}: {element.Transform.Name} on {canvas.OrNull()?.Name ?? "no canvas"}");
        }
    }
}
