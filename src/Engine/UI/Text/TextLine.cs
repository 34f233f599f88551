namespace Kelmo.Engine;

/// <summary>One line of a laid-out text: its characters, its width and its upper edge, in canvas units.</summary>
/// <param name="Size">Of its largest character, in pixels.</param>
internal readonly record struct TextLine(
    int Start, int End, float Left, float Top, float Width, float Height, int Size);
