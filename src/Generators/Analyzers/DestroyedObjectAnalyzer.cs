/*
 * Warns at compile time where an engine object is tested for null by language constructs that
 * bypass its overloaded operators. For each registered operation, Tested picks out the value under
 * test, and Check reports it if its static type is an engine object and it does not come straight
 * from OrNull().
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Kelmo.Generators;

/// <summary>Finds null tests that a destroyed engine object slips through: only its own operators know that it is gone.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class DestroyedObjectAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor Slip = new(
        "KENG001",
        "Destroyed objects slip through",
        "A destroyed {0} passes this test: compare with == null, or ask OrNull() first",
        "Kelmo.Engine",
        DiagnosticSeverity.Warning,
        isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [Slip];

    public override void Initialize(AnalysisContext context)
    {
        // Callbacks may run in parallel, so they are static and share nothing but the constant
        // descriptor.
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterOperationAction(
            static analysis => Check(analysis, Tested(analysis.Operation)),
            OperationKind.IsPattern,
            OperationKind.Coalesce,
            OperationKind.CoalesceAssignment,
            OperationKind.ConditionalAccess);
    }

    /// <summary>
    /// Null means that there is nothing to check, as for a pattern that does not compare with null.
    /// </summary>
    static IOperation? Tested(IOperation operation) => operation switch
    {
        IIsPatternOperation test when IsNull(test.Pattern) => test.Value,
        ICoalesceOperation choice => choice.Value,
        ICoalesceAssignmentOperation choice => choice.Target,
        IConditionalAccessOperation access => access.Operation,
        _ => null,
    };

    /// <summary>
    /// Sees through negation: "x is not null" unwraps to the constant null and counts like "x is
    /// null".
    /// </summary>
    static bool IsNull(IPatternOperation pattern) => pattern switch
    {
        INegatedPatternOperation negated => IsNull(negated.Pattern),
        IConstantPatternOperation constant => constant.Value.ConstantValue is { HasValue: true, Value: null },
        _ => false,
    };

    static void Check(OperationAnalysisContext context, IOperation? value)
    {
        // The compiler may wrap the value in conversions, which would hide both its declared type
        // and a call of OrNull().
        while (value is IConversionOperation { IsImplicit: true } conversion)
            value = conversion.Operand;
        if (value?.Type is { } type && value is not IInvocationOperation { TargetMethod.Name: "OrNull" } && IsEngineObject(type))
            context.ReportDiagnostic(Diagnostic.Create(Slip, value.Syntax.GetLocation(), type.Name));
    }

    /// <summary>
    /// A type parameter counts through its constraints, also indirectly: with T : U and U : an
    /// engine type, T is one.
    /// </summary>
    static bool IsEngineObject(ITypeSymbol type) => type is ITypeParameterSymbol parameter
        ? parameter.ConstraintTypes.Any(IsEngineObject)
        : Crossing.IsEngineObject(type);
}
