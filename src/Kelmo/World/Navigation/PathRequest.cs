/*
 * Carries one route query from the caller to the path worker's thread through its queue.
 */
using System.Numerics;
using Kelmo.Lua;

namespace Kelmo;

internal sealed record PathRequest(Vector2 From, Vector2 To, float Range, LuaFunctionRef? Callback);
