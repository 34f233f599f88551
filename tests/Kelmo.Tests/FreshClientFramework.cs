using System.Reflection;
using Kelmo.Engine;
using Xunit.Abstractions;
using Xunit.Sdk;

// There is one client a process, as in the game.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
[assembly: TestFramework("Kelmo.Tests.FreshClientFramework", "Kelmo.Tests")]

namespace Kelmo.Tests;

/// <summary>
/// Every test class begins with a fresh client. Hosts that share a run take the next class whenever they have time, and
/// begin with the long tests.
/// </summary>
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
        protected override async Task<RunSummary> RunTestCollectionsAsync(IMessageBus bus, CancellationTokenSource stop)
        {
            var summary = new RunSummary();
            foreach (var tests in TestCases.GroupBy(SharedRun.PartOf)
                .OrderByDescending(static part => part.Key.IsLong).ThenByDescending(static part => part.Count()))
            {
                if (stop.IsCancellationRequested || !SharedRun.Take(tests.Key.Name))
                    continue;
                Runtime.Reset();
                ProjectLayers.Fill();
                _ = new Client();
                var collection = tests.First().TestMethod.TestClass.TestCollection;
                summary.Aggregate(await RunTestCollectionAsync(bus, collection, tests, stop));
            }

            return summary;
        }
    }
}
