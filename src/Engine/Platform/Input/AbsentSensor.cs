namespace Kelmo.Engine;

/// <summary>Stands for a sensor that desktop machines lack.</summary>
public sealed class AbsentSensor(string name)
{
    public override string ToString() => $"no {name}";
}
