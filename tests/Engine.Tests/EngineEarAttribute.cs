/*
 * Hooks into each test of the assembly through the assembly-level attribute, so that unannounced
 * exceptions in the log fail a test that never mentions EngineEar.
 */
using System.Reflection;
using Xunit.Sdk;
using Xunit.v3;

[assembly: Kelmo.Engine.Tests.EngineEar]

namespace Kelmo.Engine.Tests;

/// <summary>No engine and no client fails in silence.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed class EngineEarAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo method, IXunitTest test) => EngineEar.Begin();

    public override void After(MethodInfo method, IXunitTest test) => EngineEar.End();
}
