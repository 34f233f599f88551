/*
 * Compiles small C# sources in memory, then runs either BindingGenerator or
 * DestroyedObjectAnalyzer over them and checks the diagnostics. Both tests go through Compile,
 * which insists that the source has no errors of its own, so that what is found afterwards comes
 * from the generator or analyzer. Nothing is written to disk or executed.
 */
using Kelmo.Engine;
using Kelmo.Generators;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Kelmo.Lua.Tests;

/// <summary>What the compiler says about declarations that cannot be carried out, and about unsafe null tests.</summary>
public sealed class CompilerTests
{
    /// <summary>
    /// The runtime lists its assemblies in one string, divided by the path separator. Only names
    /// that start with "System." are taken from it, so the engine and Lua assemblies have to be
    /// appended by their own locations.
    /// </summary>
    static readonly MetadataReference[] References = [.. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!)
        .Split(Path.PathSeparator)
        .Where(path => Path.GetFileName(path).StartsWith("System.", StringComparison.Ordinal))
        .Append(typeof(EngineObject).Assembly.Location)
        .Append(typeof(LuaVmState).Assembly.Location)
        .Select(path => MetadataReference.CreateFromFile(path))];

    const string Usings = "using System; using Kelmo.Engine; using Kelmo.Lua;\n";

    /// <summary>
    /// Each case adds one faulty declaration to the same two classes. Secret exists but is private,
    /// so it counts as no public member, and the order { 0, 0 } names the first parameter twice and
    /// the second never.
    /// </summary>
    [Theory]
    [InlineData("[assembly: LuaMember(typeof(Thing), \"Missing\")]", "Thing declares no public member Missing")]
    [InlineData("[assembly: LuaMember(typeof(Thing), \"Secret\")]", "Thing declares no public member Secret")]
    [InlineData("[assembly: LuaMember(typeof(Rect), \"Set\")]", "Rect has members declared but no LuaClass")]
    [InlineData("[assembly: LuaMember(typeof(Thing), \"Run\", Name = \"Speed\")]", "Thing has two members named Speed for scripts")]
    [InlineData("[assembly: LuaMember(typeof(Thing), \"Run\", Order = new[] { 0, 0 })]", "Thing.Run: the order does not name each parameter once")]
    [InlineData("[assembly: LuaClass(\"\", typeof(Odd))]", "Odd.Take: scripts cannot pass or receive System.Span<int>")]
    [InlineData("[assembly: LuaClass(\"\", typeof(Odd), Hide = new[] { \"Take\", \"Gone\" })]", "Odd declares no public member Gone")]
    [InlineData("[assembly: LuaClass(\"\", typeof(Odd), Include = new[] { typeof(Math) }, Hide = new[] { \"Take\" })]", "Math declares no public member for Odd")]
    public void A_declaration_that_fits_nothing_is_an_error_that_names_it(string declaration, string message)
    {
        // Thing is declared correctly in every case, so the one problem reported must stem from
        // the added declaration. Odd has no LuaClass unless the case adds it.
        var compilation = Compile($$"""
            {{Usings}}
            [assembly: LuaClass("", typeof(Thing))]
            {{declaration}}
            public class Thing { public int Speed { get; set; } public void Run(int a, int b) { } int Secret => 1; }
            public class Odd { public void Take(Span<int> numbers) { } }
            """);
        CSharpGeneratorDriver.Create(new BindingGenerator()).RunGeneratorsAndUpdateCompilation(compilation, out _, out var problems);
        // Single also fails when one mistake leads to several reports.
        var problem = Assert.Single(problems);
        Assert.Equal(DiagnosticSeverity.Error, problem.Severity);
        Assert.Equal(message, problem.GetMessage());
        // The error must point into the source text, so that a developer is led to the
        // declaration.
        Assert.True(problem.Location.IsInSource);
    }

    /// <summary>
    /// SceneObject is tested with patterns, with ?. and ?? and with ==. The operators that bypass
    /// an overloaded == are flagged; == itself, OrNull, a type test and a null test on a string are
    /// not.
    /// </summary>
    [Theory]
    [InlineData("target is null", true)]
    [InlineData("target is not null", true)]
    [InlineData("target?.Name == \"\"", true)]
    [InlineData("(target ?? other) == null", true)]
    [InlineData("target == null", false)]
    [InlineData("target.OrNull()?.Name == \"\"", false)]
    [InlineData("target is Camera", false)]
    [InlineData("text is null", false)]
    public async Task Null_tests_that_destroyed_objects_pass_are_flagged(string test, bool isFlagged)
    {
        var compilation = Compile($$"""
            {{Usings}}
            public class Camera : Component { }
            public class User { public bool Test(SceneObject target, SceneObject other, string text) => {{test}}; }
            """);
        var analysis = compilation.WithAnalyzers([new DestroyedObjectAnalyzer()]);
        // Looks for KENG001 alone, so other diagnostics neither satisfy nor break a case.
        Assert.Equal(isFlagged, (await analysis.GetAnalyzerDiagnosticsAsync()).Any(found => found.Id == "KENG001"));
    }

    static CSharpCompilation Compile(string source)
    {
        var compilation = CSharpCompilation.Create(
            "Sample",
            [CSharpSyntaxTree.ParseText(source)],
            References,
            new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true));
        // Warnings are let through; an error here means that the test source or the references are
        // broken, not the code under test.
        Assert.DoesNotContain(compilation.GetDiagnostics(), found => found.Severity == DiagnosticSeverity.Error);
        return compilation;
    }
}
