/*
 * Silences warnings about unassigned, unused or could-be-readonly fields when the field carries
 * the Stored attribute. For each reported diagnostic it finds the declaration at that place,
 * resolves its symbol and checks the mark; everything else stays reported.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Kelmo.Generators;

/// <summary>Stored fields are assigned by generated code that the compiler does not count.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class StoredFieldSuppressor : DiagnosticSuppressor
{
    static readonly SuppressionDescriptor[] Rules =
    [
        new("KelmoStored1", "CS0649", "content fills the field"),
        new("KelmoStored2", "CS0169", "content fills the field"),
        new("KelmoStored3", "IDE0044", "content fills the field"),
        new("KelmoStored4", "IDE0051", "content fills the field"),
    ];

    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions { get; } = [.. Rules];

    /// <summary>
    /// The compiler hands over only diagnostics whose ids are among the supported suppressions,
    /// which are built from Rules, so the search for the matching rule finds one.
    /// </summary>
    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var diagnostic in context.ReportedDiagnostics)
        {
            // A diagnostic without a source tree has no node to look up.
            if (diagnostic.Location.SourceTree is not { } tree)
                continue;
            var node = tree.GetRoot(context.CancellationToken).FindNode(diagnostic.Location.SourceSpan);
            var field = context.GetSemanticModel(tree).GetDeclaredSymbol(node, context.CancellationToken);
            // The node may declare something other than a field, or nothing, in which case the
            // symbol is null and the diagnostic is left alone.
            if (field is IFieldSymbol && KnownTypes.HasMark(field, KnownTypes.Engine + "StoredAttribute"))
                context.ReportSuppression(Suppression.Create(Rules.First(rule => rule.SuppressedDiagnosticId == diagnostic.Id), diagnostic));
        }
    }
}
