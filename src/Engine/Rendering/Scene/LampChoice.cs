using System.Numerics;

namespace Kelmo.Engine;

/// <summary>
/// Finds the lamps that light what a camera sees. One that comes into view, or nearer than another, does so with no light at
/// first: nothing leaps while the camera moves.
/// </summary>
internal sealed class LampChoice
{
    /// <summary>Part of the way from the nearest lamp to the nearest one left out over which the others fade.</summary>
    const float Fading = 0.25f;

    static readonly float EdgeOfCone = MathF.Cos(MathF.PI / 6);

    readonly List<(float Distance, Light Lamp)> seen = [];

    /// <summary>False when no lamp lights anything that the camera sees.</summary>
    public bool Write(ref LightValues values, List<Light> lights, in Frustum frustum, Vector3 eye)
    {
        seen.Clear();
        foreach (var light in lights)
        {
            if (light.Kind == LightKind.Directional || light.Range <= 0 || light.Intensity <= 0)
                continue;
            var place = light.Transform.Position;
            var share = Math.Min(frustum.Depth(place) / light.Range + 1, 1);
            // Of lamps that are equally far the same ones shine, wherever the camera goes: each counts as up to 5 % farther.
            var handicap = 1 + (float)(light.InstanceId() * 0.618034 % 1) * 0.05f;
            if (share > 0)
                seen.Add((Vector3.Distance(place, eye) / share * handicap, light));
        }

        if (seen.Count == 0)
            return false;
        seen.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
        var count = Math.Min(seen.Count, LightValues.MostLamps);
        var (start, end) = (seen[0].Distance, seen.Count > count ? seen[count].Distance : float.PositiveInfinity);
        values.LampCount = new Vector4(count, 0, 0, 0);
        for (var i = 0; i < count; i++)
        {
            var (distance, lamp) = seen[i];
            var strength = (end - distance) / ((end - start) * Fading);
            values.Lamps[i] = new LightValues.Lamp
            {
                Place = new Vector4(lamp.Transform.Position, 1 / (lamp.Range * lamp.Range)),
                // No number when none is left out, or all are equally far.
                Colour = lamp.Colour * (lamp.Intensity * (strength < 1 ? strength : 1)),
                Cone = lamp.Kind == LightKind.Spot ? new Vector4(lamp.Transform.Forward, EdgeOfCone) : -Vector4.UnitW,
            };
        }

        return true;
    }
}
