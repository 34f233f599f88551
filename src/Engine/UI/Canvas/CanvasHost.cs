namespace Kelmo.Engine;

/// <summary>Members of a canvas for the program itself; scripts do not see them.</summary>
public static class CanvasHost
{
    extension(Canvas)
    {
        /// <summary>What the next update will lay out.</summary>
        public static IReadOnlyList<ICanvasElement> WaitingLayouts => Runtime.Current.Canvases.Layouts;

        /// <summary>What the next update will fill anew.</summary>
        public static IReadOnlyList<ICanvasElement> WaitingGraphics => Runtime.Current.Canvases.Graphics;
    }
}
