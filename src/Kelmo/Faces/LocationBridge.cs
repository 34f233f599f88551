/*
 * Asks the host activity by name for the player's coordinates and hands them to one script
 * function. RequestLocation runs the whole course before it returns: start, read, call, stop.
 */
using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Where the player is, as the host activity says.</summary>
public partial class LocationBridge : Singleton<LocationBridge>
{
    /// <summary>
    /// There is one place only: a function set later replaces the earlier one.
    /// </summary>
    LuaFunctionRef? onLocation;

    public Vector2 GetCoordinates() => new(GetCoordinateX(), GetCoordinateY());

    public float GetCoordinateX() => IHost.Current.Ask(nameof(GetCoordinateX), 0f);

    public float GetCoordinateY() => IHost.Current.Ask(nameof(GetCoordinateY), 0f);

    public float GetDistance(Vector2 from, Vector2 to) =>
        IHost.Current.Ask(nameof(GetDistance), 0f, from.X, from.Y, to.X, to.Y);

    /// <summary>Hears of the coordinates at each request.</summary>
    public void SetLocationCallback(LuaFunctionRef? function) => onLocation = function;

    /// <summary>Whichever function it was.</summary>
    public void ClearLocationCallback(LuaFunctionRef? unused) => onLocation = null;

    public void RequestLocation()
    {
        IHost.Current.Tell("StartLocation");
        try
        {
            // The host is asked for both even when no function is set.
            var (x, y) = (GetCoordinateX(), GetCoordinateY());
            if (LuaReference.IsSet(onLocation))
                onLocation!.Call(x, y);
        }
        finally
        {
            // Stands in finally so that the host is told to stop even when the script function
            // throws.
            IHost.Current.Tell("StopLocation", false);
        }
    }

    public void RequestLocationNow() => RequestLocation();
}
