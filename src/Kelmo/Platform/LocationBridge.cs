/*
 * Passes location requests on to the host activity and hands the coordinates to one stored
 * callback. A request starts the location, reads both coordinates, calls the function and stops
 * again in one pass, so the function must be set before RequestLocation is called. Setting another
 * function replaces the first.
 */
using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

/// <summary>Where the player is, as the host activity says.</summary>
public class LocationBridge : Singleton<LocationBridge>
{
    LuaFunctionRef? onLocation;

    public bool FixedTrue1() => true;

    public bool FixedTrue2() => true;

    public void SendLocationCommand1() => HostActivity.Current.Call(nameof(SendLocationCommand1));

    public void SendLocationCommand2() => HostActivity.Current.Call(nameof(SendLocationCommand2));

    public Vector2 GetCoordinates() => new(GetCoordinateX(), GetCoordinateY());

    public float GetCoordinateX() => AndroidBridge.GetCoordinateX();

    public float GetCoordinateY() => AndroidBridge.GetCoordinateY();

    public float GetDistance(Vector2 from, Vector2 to) => AndroidBridge.GetDistance(from, to);

    /// <summary>Hears of the coordinates at each request.</summary>
    public void SetLocationCallback(LuaFunctionRef? function) => onLocation = function;

    /// <summary>Whichever function it was.</summary>
    public void ClearLocationCallback(LuaFunctionRef? unused) => onLocation = null;

    public void RequestLocation()
    {
        HostActivity.Current.Call("StartLocation");
        try
        {
            var (x, y) = (GetCoordinateX(), GetCoordinateY());
            if (LuaReference.IsSet(onLocation))
                onLocation!.Call(x, y);
        }
        finally
        {
            // Stands in a finally block so that the host is told to stop even when reading the
            // coordinates or the script function throws.
            HostActivity.Current.Call("StopLocation", false);
        }
    }

    public void RequestLocationNow() => RequestLocation();
}
