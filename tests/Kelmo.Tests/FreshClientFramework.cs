using System.Reflection;
using Kelmo.Engine;
using Xunit.Abstractions;
using Xunit.Sdk;

// There is one client a process, as in the game.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
[assembly: TestFramework("Kelmo.Tests.FreshClientFramework", "Kelmo.Tests")]

namespace Kelmo.Tests;

/// <summary>Every test class begins with a fresh client.</summary>
public sealed class FreshClientFramework(IMessageSink messages) : XunitTestFramework(messages)
{
    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName assembly) =>
        new Executor(assembly, SourceInformationProvider, DiagnosticMessageSink);

    sealed class Executor(AssemblyName assembly, ISourceInformationProvider source, IMessageSink messages)
        : XunitTestFrameworkExecutor(assembly, source, messages)
    {
        protected override async void RunTestCases(
            IEnumerable<IXunitTestCase> cases, IMessageSink results, ITestFrameworkExecutionOptions options)
        {
            using var runner = new Runner(TestAssembly, cases, DiagnosticMessageSink, results, options);
            await runner.RunAsync();
        }
    }

    sealed class Runner(
        ITestAssembly assembly, IEnumerable<IXunitTestCase> cases, IMessageSink messages, IMessageSink results,
        ITestFrameworkExecutionOptions options)
        : XunitTestAssemblyRunner(assembly, cases, messages, results, options)
    {
        protected override Task<RunSummary> RunTestCollectionAsync(
            IMessageBus bus, ITestCollection collection, IEnumerable<IXunitTestCase> cases, CancellationTokenSource stop)
        {
            Runtime.Reset();
            ProjectLayers.Fill();
            _ = new Client();
            return base.RunTestCollectionAsync(bus, collection, cases, stop);
        }
    }
}
