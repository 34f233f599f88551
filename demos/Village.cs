using System.Numerics;
using Kelmo.Engine;

namespace Kelmo.Demos;

public sealed class Village : Demo
{
    public override string Summary => "a ground and twenty figures in the sun";

    public override void Build() => new SceneObject("Ground").Transform.Position = Vector3.Zero;
}
