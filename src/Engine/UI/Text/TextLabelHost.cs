namespace Kelmo.Engine;

/// <summary>Members of a text for the program itself; scripts do not see them.</summary>
public static class TextLabelHost
{
    extension(TextLabel label)
    {
        /// <summary>
        /// For each character, how many of those before it in its line take room, as the text was drawn last. Tags take
        /// none.
        /// </summary>
        public void CountInLines(List<int> into) => label.CachedGenerator.CountInLines(into);
    }
}
