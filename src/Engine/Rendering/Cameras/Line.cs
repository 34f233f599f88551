/*
 * Describes a coloured segment between two points, compared by value.
 */
using System.Numerics;

namespace Kelmo.Engine;

public readonly record struct Line(Vector3 From, Vector3 To, Colour Colour);
