/*
 * Looks up keys by name in a table built once from KeyCode, ignoring case. Each key is stored
 * under its spaced name, and those in the printable ASCII range also under their character.
 */
using System.Text;

namespace Kelmo.Engine;

/// <summary>Names for keys: those of <see cref="KeyCode"/> in lower case with spaces, or the typed character.</summary>
internal static class KeyNames
{
    static readonly Dictionary<string, KeyCode> Keys = AllNames();

    /// <summary>
    /// The table holds spaced names in lower case, so lowering the argument suffices; an unknown
    /// name throws.
    /// </summary>
    public static KeyCode Find(string name) => Keys.TryGetValue(name.ToLowerInvariant(), out var key)
        ? key
        : throw new ArgumentException($"There is no key \"{name}\"");

    static Dictionary<string, KeyCode> AllNames()
    {
        var names = new Dictionary<string, KeyCode>(StringComparer.Ordinal);
        foreach (var key in Enum.GetValues<KeyCode>())
        {
            names[Spaced(key.ToString())] = key;
            if ((int)key is > ' ' and < 127)
                names[((char)key).ToString()] = key;
        }

        return names;
    }

    static string Spaced(string name)
    {
        var text = new StringBuilder();
        foreach (var letter in name)
        {
            // The length check keeps a leading capital from starting the name with a space:
            // LeftShift becomes "left shift".
            if (char.IsUpper(letter) && text.Length > 0)
                text.Append(' ');
            text.Append(char.ToLowerInvariant(letter));
        }

        return text.ToString();
    }
}
