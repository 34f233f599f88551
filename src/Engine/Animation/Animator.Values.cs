/*
 * Keeps the controller's parameters as an array of doubles, whatever their kind, with bools and
 * triggers as 0 or 1. The overloads by name hash the name and then share Read, Write and Approach
 * with those by hash. PlaceOf finds the index, which is the same in values and in the controller's
 * Parameters. An unknown parameter reads as 0, ignores writes and goes to Miss, which may log it.
 */
namespace Kelmo.Engine;

// Parameters, by name or by hash.
public partial class Animator
{
    const uint HashStart = 2166136261;

    /// <summary>
    /// A new array each time, so replacing its elements does not touch the controller's own.
    /// </summary>
    public ParameterInfo[] Parameters => [.. Controller?.Parameters ?? []];

    public int ParameterCount => values.Length;

    public float GetFloat(string name) => (float)Read(HashOf(name), name);

    public float GetFloat(int hash) => (float)Read(hash, null);

    public void SetFloat(string name, float value) => Write(HashOf(name), name, value);

    public void SetFloat(int hash, float value) => Write(hash, null, value);

    public void SetFloat(string name, float value, float dampTime, float deltaTime) =>
        Approach(HashOf(name), name, value, dampTime, deltaTime);

    /// <summary>Nears the value; after the damping time some two thirds of the way are done.</summary>
    public void SetFloat(int hash, float value, float dampTime, float deltaTime) =>
        Approach(hash, null, value, dampTime, deltaTime);

    public bool GetBool(string name) => Read(HashOf(name), name) != 0;

    public bool GetBool(int hash) => Read(hash, null) != 0;

    public void SetBool(string name, bool value) => Write(HashOf(name), name, value ? 1 : 0);

    public void SetBool(int hash, bool value) => Write(hash, null, value ? 1 : 0);

    public int GetInt(string name) => Maths.ToInt32(Read(HashOf(name), name));

    public int GetInt(int hash) => Maths.ToInt32(Read(hash, null));

    public void SetInt(string name, int value) => Write(HashOf(name), name, value);

    public void SetInt(int hash, int value) => Write(hash, null, value);

    /// <summary>
    /// Stays 1 until it is reset or a transition that asks for it is taken.
    /// </summary>
    public void SetTrigger(string name) => Write(HashOf(name), name, 1);

    public void SetTrigger(int hash) => Write(hash, null, 1);

    public void ResetTrigger(string name) => Write(HashOf(name), name, 0);

    public void ResetTrigger(int hash) => Write(hash, null, 0);

    public bool IsCurveDriven(string name) => false;

    public bool IsCurveDriven(int hash) => false;

    public ParameterInfo GetParameter(int index) => (uint)index < (uint)values.Length
        ? controller!.Parameters[index]
        : throw new ArgumentOutOfRangeException(nameof(index), index, $"{Name} has {values.Length} parameters");

    /// <summary>
    /// Gives the same number as HashOf on the joined text, so layer "Base" and state "Run" match
    /// "Base.Run", without building that string.
    /// </summary>
    internal static int HashOf(string layer, string state) =>
        Hash((uint)Hash((uint)Hash(HashStart, layer), "."), state);

    /// <summary>
    /// Relies on the multiplication wrapping around. The result depends on upper and lower case.
    /// </summary>
    static int Hash(uint start, string name)
    {
        foreach (var letter in name)
            start = (start ^ letter) * 16777619;
        return (int)start;
    }

    double Read(int hash, string? name) =>
        PlaceOf(hash) is >= 0 and var place ? values[place] : Miss("parameter", hash, name);

    void Write(int hash, string? name, double value)
    {
        if (PlaceOf(hash) is >= 0 and var place)
            values[place] = value;
        else
            Miss("parameter", hash, name);
    }

    void Approach(int hash, string? name, float value, float dampTime, float deltaTime)
    {
        var present = Read(hash, name);
        // From 0 towards 10 with both times 1, this gives 10 - 10 * e^-1, about 6.32. A damping
        // time of 0 or less sets the value at once.
        Write(hash, name, dampTime > 0 ? value + (present - value) * Math.Exp(-deltaTime / dampTime) : value);
    }

    /// <summary>
    /// The first match wins. The controller is there whenever values has entries, as both are set
    /// together.
    /// </summary>
    int PlaceOf(int hash)
    {
        for (var i = 0; i < values.Length; i++)
            if (controller!.Parameters[i].Hash == hash)
                return i;
        return -1;
    }

    /// <summary>One line for each name that a controller lacks. Without a controller nothing is expected.</summary>
    int Miss(string kind, int hash, string? name)
    {
        // The controller keeps the record, so animators that share it share the one line. With
        // warnings off nothing is recorded, and the line can still come later.
        if (LogWarnings && Controller is { } played && played.Missed.Add(hash))
            EngineLog.Write($"The controller {played.Name} of {Name} has no {kind} {name ?? hash.ToString()}",
                LogKind.Warning);
        return 0;
    }
}
