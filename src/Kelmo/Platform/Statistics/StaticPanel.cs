/*
 * Measures the frame rate every half second and draws the latest rates as a red curve over a grey
 * grid. Show puts a panel on the main camera unless it has one, and Hide destroys the one last
 * added. In between, OnFrame adds rates to a shared list and OnAfterRender turns that list into
 * lines.
 */
using System.Diagnostics;
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo;

/// <summary>A graph of the frame rate over the picture of the main camera. The next scene's goes on where it ended.</summary>
sealed class StaticPanel : ScriptComponent
{
    const double MeasureSeconds = 0.5;
    const int MostRates = 16;
    const float Left = 0.2f, Right = 0.8f, Step = 20;

    static readonly ClientValue<List<float>> rates = new(static () => []);
    static readonly ClientValue<StaticPanel?> current = new(default(StaticPanel?));
    static readonly Colour Grid = new(0.5f, 0.5f, 0.5f, 1);
    static readonly Colour Curve = new(1, 0, 0, 1);

    /// <summary>
    /// One axis, four grid lines and the 15 segments between 16 rates: 20 at most.
    /// </summary>
    readonly Line[] lines = new Line[5 + MostRates - 1];
    readonly Material material = new(Shader.Find("Lines")!);
    long measuredAt = Stopwatch.GetTimestamp();
    int frames;

    internal static void Show()
    {
        if (Camera.Main is { } camera && camera.SceneObject.FindComponent<StaticPanel>() == null)
            current.Value = camera.SceneObject.AddComponent<StaticPanel>();
    }

    internal static void Hide()
    {
        DestroyNow(current.Value);
        current.Value = null;
    }

    protected override void OnFrame()
    {
        frames++;
        var seconds = Stopwatch.GetElapsedTime(measuredAt).TotalSeconds;
        if (seconds < MeasureSeconds)
            return;
        rates.Value.Add((float)(frames / seconds));
        if (rates.Value.Count > MostRates)
            rates.Value.RemoveAt(0);
        (frames, measuredAt) = (0, Stopwatch.GetTimestamp());
    }

    protected override void OnAfterRender()
    {
        if (!StatHelper.Current.enableFpsPanel || !material.ActivatePass(0))
            return;
        // HeightOf puts 0 at 0.2 and 70 at 0.9 of the screen's height; the grid lines for 15 to 60
        // lie from 0.35 to 0.8.
        lines[0] = new Line(new Vector3(Left, HeightOf(0), 0), new Vector3(Left, HeightOf(70), 0), Grid);
        for (var i = 1; i < 5; i++)
            lines[i] = new Line(new Vector3(Left, HeightOf(i * 15), 0), new Vector3(Right, HeightOf(i * 15), 0), Grid);
        var count = 5;
        var shown = rates.Value;
        for (var i = 1; i < shown.Count; i++)
            lines[count++] = new Line(Point(i - 1), Point(i), Curve);
        // Slots past the count may be unset, so they are left out; with fewer than two rates only
        // the grid is drawn.
        Graphics.DrawLinesNow(lines.AsSpan(0, count));

        // The newest rate stays at x = 2/3 and older ones lie 20 pixels apart to its left: on a
        // screen 1000 wide, the oldest of 16 is at 0.667 - 15 * 0.02 = 0.367.
        Vector3 Point(int index) =>
            new(2 / 3f - (shown.Count - 1 - index) * Step / Screen.Width, HeightOf(shown[index]), 0);
    }

    protected override void OnDestroyed() => DestroyNow(material, assets: true);

    /// <summary>As a part of the screen.</summary>
    static float HeightOf(float framesPerSecond) => (framesPerSecond + 20) / 100;
}
