/*
 * Puts its own loop in place of xUnit's run over test collections. The assembly attribute names
 * the framework, which creates the executor, which starts the runner; that groups the cases by
 * SharedRun.PartOf and runs one group after another, each after a reset of the runtime.
 */
using System.Reflection;
using Kelmo.Engine;
using Xunit.Sdk;
using Xunit.v3;

[assembly: TestFramework(typeof(Kelmo.Tests.FreshClientFramework))]

namespace Kelmo.Tests;

/// <summary>
/// Every test class begins with a fresh client. Programs that share a run take the next class whenever they have time, and
/// begin with the long tests.
/// </summary>
public sealed class FreshClientFramework : XunitTestFramework
{
    protected override ITestFrameworkExecutor CreateExecutor(Assembly assembly) =>
        new Executor(new XunitTestAssembly(assembly, configFilePath: null));

    sealed class Executor(IXunitTestAssembly assembly) : XunitTestFrameworkExecutor(assembly)
    {
        public override async ValueTask RunTestCases(
            IReadOnlyCollection<IXunitTestCase> cases, IMessageSink results, ITestFrameworkExecutionOptions options,
            CancellationToken stop) => await new Runner().Run(TestAssembly, cases, results, options, stop);
    }

    sealed class Runner : XunitTestAssemblyRunner
    {
        protected override async ValueTask<RunSummary> RunTestCollections(
            XunitTestAssemblyRunnerContext run, Exception? failure)
        {
            var summary = new RunSummary();
            // True sorts above false when descending, so long parts lead, and within each kind the
            // part with more cases: long 3, short 40, short 5.
            foreach (var tests in run.TestCases.GroupBy(SharedRun.PartOf)
                .OrderByDescending(static part => part.Key.IsLong).ThenByDescending(static part => part.Count()))
            {
                // Cancellation is asked first, so a cancelled run takes no further parts.
                if (run.CancellationTokenSource.IsCancellationRequested || !SharedRun.Take(tests.Key.Name))
                    continue;
                Runtime.Reset();
                ProjectLayers.Fill();
                _ = new Client();
                // Awaiting here keeps the next reset from happening while this part's tests still
                // run.
                summary.Aggregate(await RunTestCollection(run, tests.First().TestCollection, [.. tests]));
            }

            return summary;
        }
    }
}
