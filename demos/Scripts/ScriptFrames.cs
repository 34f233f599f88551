/*
 * Hands the frame's length in seconds to the script function in Update, and does nothing while
 * that is null.
 */
using Kelmo.Engine;
using Kelmo.Lua;

namespace Kelmo.Demos;

/// <summary>Calls a script every frame.</summary>
public sealed class ScriptFrames : ScriptComponent
{
    internal LuaFunctionRef? Update { get; set; }

    protected override void OnFrame() => Update?.Call((double)GameClock.FrameTime);
}
