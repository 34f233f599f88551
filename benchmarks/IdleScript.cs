/*
 * Adds one to Frames on each OnFrame call and does nothing else.
 */
using Kelmo.Engine;

namespace Kelmo.Benchmarks;

internal sealed class IdleScript : ScriptComponent
{
    public float Speed = 1;
    public SceneObject? Target;

    public int Frames { get; private set; }

    protected internal override void OnFrame() => Frames++;
}
