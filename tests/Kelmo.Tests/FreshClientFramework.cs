using System.Reflection;
using Kelmo.Engine;
using Xunit.Abstractions;
using Xunit.Sdk;

// The client's folders, log and message buffers are one a process, as in the game.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
[assembly: TestFramework("Kelmo.Tests.FreshClientFramework", "Kelmo.Tests")]

namespace Kelmo.Tests;

/// <summary>The client is one a process, and its managers are static: every test class begins with a fresh one.</summary>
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
        readonly List<(FieldInfo Field, object? Value)> start = StaticFields()
            .Select(field => (field, field.GetValue(null)))
            .ToList();

        protected override Task<RunSummary> RunTestCollectionAsync(
            IMessageBus bus, ITestCollection collection, IEnumerable<IXunitTestCase> cases, CancellationTokenSource stop)
        {
            Runtime.Reset();
            ProjectLayers.Fill();
            foreach (var (field, value) in start)
                field.SetValue(null, value);
            return base.RunTestCollectionAsync(bus, collection, cases, stop);
        }

        static IEnumerable<FieldInfo> StaticFields() =>
            from type in typeof(ClientUtil).Assembly.GetTypes().SelectMany(WithBases).Distinct()
            where !type.ContainsGenericParameters && !type.Name.StartsWith("<>", StringComparison.Ordinal)
            from field in type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
            where !field.IsInitOnly && !field.IsLiteral && !field.FieldType.IsPointer
            select field;

        static IEnumerable<Type> WithBases(Type type)
        {
            for (var next = type; next?.Assembly == type.Assembly; next = next.BaseType)
                yield return next;
        }
    }
}
