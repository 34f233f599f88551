using System.Numerics;
using Kelmo.Benchmarks;
using Kelmo.Lua;

[assembly: LuaClass("", typeof(LuaProbe))]

namespace Kelmo.Benchmarks;

/// <summary>What the scripts of the comparison read and call, on every runtime the same.</summary>
public sealed class LuaProbe
{
    public double Size { get; set; } = 1;

    public Vector3 Position { get; set; }

    public LuaProbe? Other { get; set; }

    public double Add(double left, double right) => left + right;
}
