/*
 * Supplies types whose members differ in shape, and whose return values show which overload ran
 * and which arguments arrived. The LuaClass, LuaMember and LuaDelegate attributes refer to these
 * types and members, so a changed name or signature also changes what scripts see.
 */
using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Lua.Tests;

public enum Mood
{
    Calm,
    Merry,
    Angry,
}

public delegate string SampleHandler(int number, Mood mood);

/// <summary>One member for each way a member can be unusual.</summary>
public class Sample
{
    readonly List<Sample> children = [];

    public Sample()
    {
    }

    /// <summary>
    /// Leaving out size gives 2, whereas the parameterless constructor leaves Size at 0.
    /// </summary>
    public Sample(string name, float size = 2) => (Name, Size) = (name, size);

    public event Action<bool>? Changed;

    public static int Total { get; set; }

    public string? Name { get; set; }

    public float Size { get; set; }

    public Mood Mood { get; set; }

    public byte Small { get; set; }

    public long Big { get; set; } = long.MaxValue;

    public int[] Numbers { get; set; } = [1, 2, 3];

    public Vector3? Target { get; set; }

    public Vector3 Place { get; set; }

    public Colour Tint { get; set; }

    public SampleHandler? Handler { get; set; }

    public LuaFunctionRef? Function { get; set; }

    /// <summary>
    /// Function must be set first, and its first result must be a double, since the cast converts
    /// no other number type.
    /// </summary>
    public double Answer => (double)Function!.Call([])[0]!;

    public Sample? Parent { get; private set; }

    public int Hidden => 1;

    public void RaiseChanged(bool value) => Changed?.Invoke(value);

    public string? CallHandler(int number) => Handler?.Invoke(number, Mood.Angry);

    public int[] Double(int[] numbers) => [.. numbers.Select(number => number * 2)];

    /// <summary>
    /// The position is set before the comparison, so it holds the name's length even when the
    /// result is false.
    /// </summary>
    public bool Find(string name, out int position)
    {
        position = name.Length;
        return name == Name;
    }

    public void Grow(ref float size, int times) => size *= times;

    /// <summary>
    /// The text tells the overloads apart: Mood.Merry gives "mood Merry", and a size of 2 gives
    /// "size 2".
    /// </summary>
    public string Pick(string text, Mood mood) => $"mood {mood}";

    public string Pick(string text, float size) => $"size {size}";

    public string Choose(string text) => $"text {text}";

    public string Choose(double number) => $"number {number}";

    public string Choose(Sample? other) => $"sample {other?.Name}";

    public string Choose(Vector3 vector) => $"vector {vector.X}";

    public string Join(string separator, params object?[] values) => string.Join(separator, values);

    /// <summary>
    /// Declared with Order = [1, 0]; "a" and 5 give "a5" only if each value reaches its own
    /// parameter.
    /// </summary>
    public string Reorder(string first, int second) => $"{first}{second}";

    public int CountAll() => children.Count;

    /// <summary>
    /// Scripts know both this and CountAll as Count; with three children, a limit of 2 gives 2.
    /// </summary>
    public int CountSome(int limit) => Math.Min(children.Count, limit);

    public Sample AddChild(string name)
    {
        var child = new Sample(name) { Parent = this };
        children.Add(child);
        return child;
    }

    public IEnumerable<Sample> Children() => children;

    /// <summary>
    /// Hands out the list itself, so a caller that changes it changes the sample.
    /// </summary>
    public List<Sample> ChildList() => children;

    public void Fail(string message) => throw new InvalidOperationException(message);

    public override string ToString() => $"Sample {Name}";
}

public static class SampleExtensions
{
    public static string Greet(this Sample? sample, string greeting = "Hello") => $"{greeting}, {sample?.Name ?? "nobody"}";

    /// <summary>
    /// Returning T keeps the caller's own type, and a null sample comes back as null.
    /// </summary>
    public static T Resize<T>(this T sample, float size) where T : Sample?
    {
        sample?.Size = size;
        return sample;
    }
}

public static class SampleLibrary
{
    public const int Limit = 7;

    /// <summary>
    /// Static, so a changed factor affects later calls to Add from any state in the process.
    /// </summary>
    public static double Factor { get; set; } = 1;

    public static double Add(double left, double right) => (left + right) * Factor;
}
