using Kelmo.Lua;

namespace Kelmo;

/// <summary>An empty route means that none was found.</summary>
internal sealed record PathResult(PathSegment[] Segments, LuaFunctionRef? Callback);
