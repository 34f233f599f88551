/*
 * Callback shapes without and with a value; one taking object also serves string.
 */
namespace Kelmo.Engine;

public delegate void TweenCallback();

public delegate void TweenCallback<in T>(T value);
