namespace Kelmo.Engine;

public sealed partial class Font
{
    /// <summary>A font from the bytes of its file. The standard font draws what it lacks.</summary>
    internal static Font FromFile(byte[] file, string name) => new([name], StandardSize)
    {
        source = new GlyphSource([.. new[] { FontFace.Read(file), FontLibrary.Standard }.OfType<FontFace>()]),
    };
}
