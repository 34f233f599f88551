/*
 * Gives tests of storing and copying a component whose fields cover plain values, references to
 * objects, arrays, nested lists, structs and private fields marked as stored. When it is created
 * it records its speed in a static list, which shows whether fields were filled before that call.
 */
using System.Numerics;

namespace Kelmo.Engine.Tests;

/// <summary>A component with every kind of stored field.</summary>
internal sealed class Settings : ScriptComponent
{
    /// <summary>
    /// Shared by all instances and not emptied here.
    /// </summary>
    public static readonly List<float> Created = [];

    public float Speed;
    public Transform? Target;
    public SceneObject[] Others = [];
    public AnimationCurve Curve = new();
    public List<Stage> Stages = [];
    public Link[] Links = [];

    [NonSerialized]
    public int RunTime;

    [Stored]
    string? note;

    [Stored("secret")]
    int secret;

    public string? Note => note;

    public int Secret => secret;

    public void SetSecret(int value) => secret = value;

    protected internal override void OnCreated() => Created.Add(Speed);
}

[Stored]
internal sealed class Stage
{
    [Stored("title")]
    public string Name = "";
    public SceneObject? Goal;
    public Vector3[] Places = [];
    public List<Stage> Next = [];
}

internal struct Link
{
    public float Weight;
    public SceneObject? End;
}
