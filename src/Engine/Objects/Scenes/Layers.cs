namespace Kelmo.Engine;

/// <summary>Names of the 32 layers. The program fills the table before anything asks.</summary>
public static class Layers
{
    public const int Count = 32;

    static readonly string[] Names = new string[Count];

    public static string Name(int layer) => Names[layer] ?? "";

    /// <summary>-1 for a name that no layer has.</summary>
    public static int Number(string? name) => string.IsNullOrEmpty(name) ? -1 : Array.IndexOf(Names, name);

    public static void SetName(int layer, string name) => Names[layer] = name;
}
