/*
 * Holds the errors for script declarations, built by one helper so that they share title, category
 * and severity and differ only in id and message.
 */
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>Compile errors for declarations that cannot be carried out.</summary>
static class Problem
{
    public static readonly DiagnosticDescriptor NoSuchMember = Error("KLUA001", "{0} declares no public member {1}");
    public static readonly DiagnosticDescriptor NotBound = Error("KLUA002", "{0} has members declared but no LuaClass");
    public static readonly DiagnosticDescriptor NoWayAcross = Error("KLUA003", "{0}.{1}: scripts cannot pass or receive {2}");
    public static readonly DiagnosticDescriptor Twice = Error("KLUA004", "{0} has two members named {1} for scripts");
    public static readonly DiagnosticDescriptor BadOrder = Error("KLUA005", "{0}.{1}: the order does not name each parameter once");
    public static readonly DiagnosticDescriptor Again = Error("KLUA006", "{0} is declared a second time");

    /// <summary>
    /// The numbered gaps are filled by position when a diagnostic is created, so whoever reports
    /// one must pass its arguments in that order: NoWayAcross takes three, Again only one.
    /// </summary>
    static DiagnosticDescriptor Error(string id, string message) =>
        new(id, "Script declaration", message, "Kelmo.Scripts", DiagnosticSeverity.Error, isEnabledByDefault: true);
}
