using System.Reflection;
using Xunit.Sdk;

namespace Kelmo.Engine.Tests;

/// <summary>For tests whose engine or client must not fail in silence; all with <c>[Collection("Engine")]</c> bear it.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class EngineEarAttribute : BeforeAfterTestAttribute
{
    public override void Before(MethodInfo test) => EngineEar.Begin();

    public override void After(MethodInfo test) => EngineEar.End();
}
