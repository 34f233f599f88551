/*
 * Counts frames and draws figures, timer results and errors over the picture. OnFrame counts each
 * frame, lets the error reports send the next one and, while the overlay is on, calls Measure once
 * half a second has passed. Measure stores the frame rate, the particle count and the mesh
 * geometry. OnGui draws those stored values, but asks StatManager anew for memory and object
 * counts each time. An error window appears even with the overlay off.
 */
using System.Diagnostics;
using Kelmo.Engine;

namespace Kelmo;

// What is measured, and what is drawn over the picture.
public partial class StatHelper
{
    const double MeasureSeconds = 0.5;
    const float SlowFrame = 30;
    const int BrightSize = 15, UsualSize = 13, RowHeight = 15;

    /// <summary>Of the screen for which the error window was laid out.</summary>
    const float LayoutWidth = 480, LayoutHeight = 854;

    static readonly Colour Usual = new(0.8f, 0.85f, 0.9f, 1);
    static readonly ClientValue<int> particleCount = new(0);

    /// <summary>
    /// Start of the span that the frame counter covers. Both must be reset together, or the next
    /// rate would divide the frames of one span by the time of another.
    /// </summary>
    long measuredAt = Stopwatch.GetTimestamp();
    int frames;
    float framesPerSecond;

    /// <summary>Live particles at the last measure.</summary>
    public static int mPSCnt
    {
        get => particleCount.Value;
        set => particleCount.Value = value;
    }

    /// <summary>Of the last half second with the overlay on.</summary>
    public float GetFps() => framesPerSecond;

    protected override void OnFrame()
    {
        frames++;
        ErrorReports.Current.SendNext();
        if (start_count && count_frame == count_Fps)
        {
            ClientLog.Info("The scripts have counted to {0}.", count_frame);
            count_Fps = 0;
        }

        if (m_enable_gui && Stopwatch.GetElapsedTime(measuredAt).TotalSeconds is >= MeasureSeconds and var seconds)
            Measure(seconds);
    }

    protected override void OnGui()
    {
        if (ErrorReports.Current.Shown is { } error)
            ShowError(error);
        if (!m_enable_gui)
            return;
        if (m_display_stats_performance)
            ShowPerformance(StatManager.Current);
        else if (showsMemory)
            Row(335, $"Memory: {MemoryText()}");
        // Goes below the last performance row at 405, or else below the memory row at 335.
        if (showsMemory)
            Row(m_display_stats_performance ? 420 : 350, $"Particles: {mPSCnt}");
        if (m_enable_gui_detail)
            ShowTimers();
    }

    /// <summary>
    /// OnFrame counts before it calls this, so there is at least one frame and the rate is above
    /// zero when it is turned into milliseconds.
    /// </summary>
    void Measure(double seconds)
    {
        framesPerSecond = (float)(frames / seconds);
        (frames, measuredAt) = (0, Stopwatch.GetTimestamp());
        mPSCnt = StatManager.Current.GetParticleCount();
        // 14 frames in 0.5 s are 28 a second or 35.7 ms each, which is logged; 60 a second are
        // 16.7 ms and are not.
        if (warnsOfSlowFrames && 1000 / framesPerSecond is > SlowFrame and var milliseconds)
            ClientLog.Info("Slow frames: {0:F1} ms", milliseconds);
        // This walks all mesh filters and skinned renderers, so it runs once a measure and not
        // with each drawing; ShowPerformance reads the stored Geometry.
        if (m_display_stats_performance)
            StatManager.Current.CountMeshGeometry();
    }

    void ShowPerformance(StatManager figures)
    {
        BrightRow(270, $"Frames a second: {framesPerSecond:F1}");
        Row(285, $"Memory: {MemoryText()}");
        BrightRow(300, $"Scene objects: {figures.GetSceneObjectCount()}");
        Row(315, $"Textures: {figures.GetTextureMemory():F1} MB");
        Row(330, $"Meshes: {figures.GetMeshMemory():F1} MB");
        BrightRow(345, $"Animations: {figures.GetAnimationClipMemory():F1} MB");
        BrightRow(360, $"Triangles: {figures.Geometry.Triangles}");
        BrightRow(375, $"Skinned triangles: {figures.Geometry.SkinnedTriangles}");
        BrightRow(390, $"Vertices: {figures.Geometry.Vertices}");
        BrightRow(405, $"Meshes: {figures.GetMeshCount()}");
    }

    void ShowTimers()
    {
        var y = 115;
        foreach (var (name, milliseconds) in timerResults)
        {
            Row(y, $"{name}: {milliseconds:F2} ms", 500);
            y += RowHeight;
        }
    }

    void ShowError(string error)
    {
        var (scaleX, scaleY) = (Screen.Width / LayoutWidth, Screen.Height / LayoutHeight);
        // Offsets grow with the screen: at 960 by 1708 both scales are 2, so the window begins at
        // 480 - 200 = 280 and 854 - 150 = 704.
        var (x, y) = (Screen.Width / 2 - 100 * scaleX, Screen.Height / 2 - 75 * scaleY);
        ScreenGui.Window(new Rect(x, y, 300 * scaleX, 528 * scaleY), "Error");
        ScreenGui.Label(
            new Rect(x, y + 20 * scaleY, 300 * scaleX, 528 * scaleY), error, Colour.White, UsualSize);
        if (ScreenGui.Button(new Rect(x + 226 * scaleX, y + 420 * scaleY, 38 * scaleX, 35 * scaleY), "OK"))
            ErrorReports.Current.Dismiss();
    }

    static string MemoryText() =>
        PlatformInfo.Current.GetMemoryUsage() is > 0 and var usage ? $"{usage:N0}" : "not measured";

    static void Row(int y, string text, int width = 200) =>
        ScreenGui.Label(new Rect(0, y, width, 200), text, Usual, UsualSize);

    static void BrightRow(int y, string text) =>
        ScreenGui.Label(new Rect(0, y, 200, 200), text, Colour.White, BrightSize);
}
