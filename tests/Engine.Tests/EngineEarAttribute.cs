using System.Reflection;
using Xunit.Sdk;
using Xunit.v3;

// There is one log, and one client as in the game.
[assembly: Parallelization(Mode = ParallelMode.None)]
[assembly: Kelmo.Engine.Tests.EngineEar]

namespace Kelmo.Engine.Tests;

/// <summary>No engine and no client fails in silence.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class EngineEarAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo method, IXunitTest test) => EngineEar.Begin();

    public override void After(MethodInfo method, IXunitTest test) => EngineEar.End();
}
