/*
 * Turns one declared class into the lists from which its script functions are written, and reports
 * what cannot be bound. The constructor's order matters: Type is set first because matching the
 * members needs it, and Entries before Collect because their names hide members. CheckNames then
 * tests the names in the declaration. Collect goes through the type's own members, those of the
 * shared bases and the extension methods, and hands them to AddConstructor or Add, which fill
 * Constructors, Functions, Variables and Constants. HasNew gives its proper answer only after
 * that.
 */
using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Kelmo.Generators;

/// <summary>A declared class with the members that scripts see, grouped by their names for scripts.</summary>
sealed class BoundClass
{
    /// <summary>
    /// Collect tests the C# name before it looks up options, so a declared name cannot bring these
    /// back.
    /// </summary>
    static readonly HashSet<string> NeverShown = ["ToString", "GetHashCode", "GetEnumerator", "Deconstruct"];

    /// <summary>How C# asks for the one object of a class. Scripts do so by other names, which the declarations give.</summary>
    const string Door = "Current";

    readonly Declaration declaration;
    readonly ILookup<string, Declaration> members;
    readonly SourceProductionContext context;

    public BoundClass(Declaration declaration, IEnumerable<Declaration> memberDeclarations, SourceProductionContext context)
    {
        this.declaration = declaration;
        this.context = context;
        Type = declaration.SecondType;
        // A member declared for an unbound generic such as List<> matches here for List<int> as
        // well as List<string>.
        members = memberDeclarations.Where(member => IsSame(member.FirstType, Type)).ToLookup(member => member.Second);
        // These methods already have the shape of a function for scripts, so they get no forms.
        // Without an Entries argument the list is empty.
        Entries = declaration.Type("Entries")?.GetMembers().OfType<IMethodSymbol>().Where(IsEntry).ToList() ?? [];
        CheckNames();
        Collect();
    }

    public INamedTypeSymbol Type { get; }

    public string Module => declaration.First;

    public string Name => declaration.Text("Name") ?? Type.Name;

    public INamedTypeSymbol? DeclaredBase => declaration.Type("Base");

    /// <summary>Only static members, and nothing that classes have beside them; a declared base makes it a class.</summary>
    public bool IsLibrary => Type.IsStatic && DeclaredBase is null;

    /// <summary>Scripts see the members of one object, the class's <c>Current</c>, as members of the class itself.</summary>
    public bool IsShownStatic => declaration.Flag("Static");

    /// <summary>
    /// With 2, New pushes the default value and runs no constructor. AddConstructor collects only
    /// when the number is 0, so Constructors stays empty here.
    /// </summary>
    public bool IsZeroNew => declaration.Number("New") == 2;

    /// <summary>A function of that name takes the place of the constructors.</summary>
    public bool HasNew => (IsZeroNew || Constructors.Count > 0) && !Functions.Any(function => function.Key == "New");

    /// <summary>Functions with their forms, in the order of declaration.</summary>
    public List<KeyValuePair<string, List<Form>>> Functions { get; } = [];

    public List<Form> Constructors { get; } = [];

    public List<BoundVariable> Variables { get; } = [];

    public List<IFieldSymbol> Constants { get; } = [];

    public List<IMethodSymbol> Entries { get; }

    /// <summary>
    /// An unbound generic fits any construction of the same definition; anything else must be
    /// equal. So List&lt;&gt; fits List&lt;int&gt;, while List&lt;string&gt; does not, although the
    /// definitions are the same.
    /// </summary>
    public static bool IsSame(INamedTypeSymbol declared, INamedTypeSymbol type) =>
        SymbolEqualityComparer.Default.Equals(declared.OriginalDefinition, type.OriginalDefinition)
        && (declared.IsUnboundGenericType || SymbolEqualityComparer.Default.Equals(declared, type));

    /// <summary>
    /// Problems go to the place of the class's declaration; a wrong member declaration is reported
    /// at its own place instead.
    /// </summary>
    public void Report(DiagnosticDescriptor problem, params object[] arguments) =>
        context.ReportDiagnostic(Diagnostic.Create(problem, declaration.Location, arguments));

    /// <summary>
    /// Accepts a method such as static int Find(nint L): the state goes in, the number of results
    /// comes out. Private ones are refused because generated code outside their class could not
    /// name them.
    /// </summary>
    static bool IsEntry(IMethodSymbol method) =>
        method is { IsStatic: true, MethodKind: MethodKind.Ordinary, Parameters.Length: 1 }
        && method.ReturnType.SpecialType == SpecialType.System_Int32
        && method.Parameters[0].Type.SpecialType == SpecialType.System_IntPtr
        && method.DeclaredAccessibility != Accessibility.Private;

    /// <summary>
    /// Each name in the member declarations and in Hide must be a public member or a fitting
    /// extension method. An Include must be a base of the class or hold at least one extension
    /// method for it.
    /// </summary>
    void CheckNames()
    {
        var extensions = Extensions().ToList();
        bool Exists(string name) => IsShown(name) || extensions.Any(method => method.Name == name);
        foreach (var member in members.SelectMany(group => group).Where(member => !Exists(member.Second)))
            context.ReportDiagnostic(Diagnostic.Create(Problem.NoSuchMember, member.Location, Type.Name, member.Second));
        foreach (var hidden in declaration.List<string>("Hide").Where(name => !Exists(name)))
            Report(Problem.NoSuchMember, Type.Name, hidden);
        foreach (var source in declaration.List<INamedTypeSymbol>("Include").Where(source => !IsSharedBase(source) && !ExtensionsOf(source).Any()))
            Report(Problem.NoSuchMember, source.Name, $"for {Type.Name}");
    }

    /// <summary>
    /// Roslyn names an indexer "this[]", while declarations call it "Item". GetMembers gives only
    /// what a type itself declares, so members of bases count only when the base is included.
    /// </summary>
    bool IsShown(string name) => SharedBases().Prepend(Type).SelectMany(type => type.GetMembers(name == "Item" ? "this[]" : name))
        .Any(member => member.DeclaredAccessibility == Accessibility.Public);

    void Collect()
    {
        // A hand-written entry hides members of the same C# name, which would otherwise claim the
        // name a second time.
        var hidden = new HashSet<string>(declaration.List<string>("Hide").Concat(Entries.Select(entry => entry.Name)));
        foreach (var member in Type.GetMembers().Concat(SharedBases().SelectMany(source => source.GetMembers()).Where(IsNotReplaced)).Concat(Extensions()))
        {
            if (member.DeclaredAccessibility != Accessibility.Public || hidden.Contains(member.Name))
                continue;
            if (member is IMethodSymbol { MethodKind: MethodKind.Constructor } constructor)
            {
                // Shared bases bring their constructors along, but those would make an object of
                // the base.
                if (BoundClass.IsSame(constructor.ContainingType, Type))
                    AddConstructor(constructor);
            }
            else if (!member.IsImplicitlyDeclared && !NeverShown.Contains(member.Name))
                Add(member, OptionsOf(member.Name == "this[]" ? "Item" : member.Name));
        }

        // The indexer is written as a pair of pointers to functions, and the one to GetItem is not
        // optional. This waits until the loop has ended, since GetItem may come after the indexer.
        Variables.RemoveAll(variable => variable.IsIndexer && !Functions.Any(function => function.Key == "GetItem"));
        // Forms of one function share a single entry in Functions, so a repeated name means two
        // variables, or a variable and a function.
        var names = Variables.Select(variable => variable.Name).Concat(Functions.Select(function => function.Key));
        foreach (var shared in names.GroupBy(name => name).Where(group => group.Count() > 1))
            Report(Problem.Twice, Type.Name, shared.Key);
    }

    /// <summary>
    /// A property that the class overrides or hides would be added twice and then reported as a
    /// double name. Methods may share a name, as they become forms of one function.
    /// </summary>
    bool IsNotReplaced(ISymbol inherited) => inherited is not IPropertySymbol || Type.GetMembers(inherited.Name).IsEmpty;

    /// <summary>
    /// The first declaration for a name counts. Without one, the options are made from null and the
    /// class's Numbers flag.
    /// </summary>
    MemberOptions OptionsOf(string name) => new(members[name].FirstOrDefault(), declaration.Flag("Numbers"));

    void AddConstructor(IMethodSymbol constructor)
    {
        // The copy constructor of a record is implicit and has a parameter. The implicit
        // constructor without parameters is kept.
        var isCopy = constructor.IsImplicitlyDeclared && constructor.Parameters.Length > 0;
        // This is tested before CanCross, which reports: a class that scripts may not make gets no
        // complaints about its constructors.
        var canMake = declaration.Number("New") == 0 && !Type.IsAbstract && !Crossing.KeepsValues(Type);
        if (canMake && !isCopy && CanCross(constructor))
            Constructors.AddRange(Form.Of(this, constructor, OptionsOf("New")));
    }

    /// <summary>
    /// The order of the cases matters, as a numeric constant is also a field. Accessors, operators
    /// and nested types fit no case and are dropped.
    /// </summary>
    void Add(ISymbol member, MemberOptions options)
    {
        switch (member)
        {
            // IsOpen comes first because CanCross would report the type parameters of a generic
            // method, which is to be passed over silently.
            case IMethodSymbol { MethodKind: MethodKind.Ordinary } method when !IsOpen(method) && CanCross(method):
                AddFunction(options.Name ?? method.Name, method, options);
                if (options.Also is not null)
                    AddFunction(options.Also, method, options);
                break;
            // Constants of other types, such as strings, go on to the case for variables.
            case IFieldSymbol { HasConstantValue: true } constant when IsNumber(constant.Type):
                Constants.Add(constant);
                break;
            // Generated code goes through this property itself. It becomes a variable only when
            // the declaration names it.
            case IPropertySymbol { IsStatic: true, Name: Door } when options.Name is null:
                break;
            // All overloads of an indexer would be called Item, so one variable stands for them.
            case IPropertySymbol { IsIndexer: true } when Variables.Any(variable => variable.IsIndexer):
                break;
            case IPropertySymbol or IFieldSymbol or IEventSymbol:
                AddVariable(new BoundVariable(member, options.Name, IsShownStatic));
                if (options.Also is not null)
                    AddVariable(new BoundVariable(member, options.Also, IsShownStatic));
                break;
        }
    }

    static bool IsOpen(IMethodSymbol method) => method.TypeArguments.Any(argument => argument is ITypeParameterSymbol);

    static bool IsNumber(ITypeSymbol type) =>
        type.SpecialType is >= SpecialType.System_SByte and <= SpecialType.System_Double;

    void AddFunction(string name, IMethodSymbol method, MemberOptions options)
    {
        var positions = Enumerable.Range(0, method.Parameters.Length);
        // The order must hold each position once. For three parameters 2, 0, 1 sorts to 0, 1, 2
        // and passes; 0, 0, 1 is reported and the method left out.
        if (options.Order.Length > 0 && !options.Order.OrderBy(position => position).SequenceEqual(positions))
            Report(Problem.BadOrder, Type.Name, method.Name);
        else if (Functions.FirstOrDefault(function => function.Key == name).Value is { } forms)
            forms.AddRange(Form.Of(this, method, options));
        else
            Functions.Add(new KeyValuePair<string, List<Form>>(name, Form.Of(this, method, options).ToList()));
    }

    void AddVariable(BoundVariable variable)
    {
        if (!Crossing.IsPossible(variable.Type))
            Report(Problem.NoWayAcross, Type.Name, variable.Name, variable.Type.ToDisplayString());
        else
            Variables.Add(variable);
    }

    /// <summary>
    /// Reports the first type that cannot cross, parameters before the result, and gives false so
    /// that the caller leaves the method out.
    /// </summary>
    bool CanCross(IMethodSymbol method)
    {
        // A params parameter takes its elements from separate arguments, so the element type has
        // to cross, not the array.
        var types = method.Parameters.Select(parameter => parameter.IsParams ? Form.ElementOf(parameter) : parameter.Type);
        var stranger = types.Concat([method.ReturnType]).FirstOrDefault(type => !Crossing.IsPossible(type));
        if (stranger is not null)
            Report(Problem.NoWayAcross, Type.Name, method.Name, stranger.ToDisplayString());
        return stranger is null;
    }

    /// <summary>Bases that only spare the bound classes their common members: scripts find these on each class.</summary>
    IEnumerable<INamedTypeSymbol> SharedBases() => declaration.List<INamedTypeSymbol>("Include").Where(IsSharedBase);

    /// <summary>
    /// The walk starts at the base type, so neither the class itself nor an interface counts as a
    /// shared base.
    /// </summary>
    bool IsSharedBase(INamedTypeSymbol source)
    {
        for (var type = Type.BaseType; type is not null; type = type.BaseType)
            if (IsSame(type, source))
                return true;
        return false;
    }

    IEnumerable<IMethodSymbol> Extensions() => declaration.List<INamedTypeSymbol>("Include").SelectMany(ExtensionsOf);

    IEnumerable<IMethodSymbol> ExtensionsOf(INamedTypeSymbol source) => source.GetMembers().OfType<IMethodSymbol>()
        .Where(method => method is { IsExtensionMethod: true, DeclaredAccessibility: Accessibility.Public })
        .Select(ForThisType)
        .OfType<IMethodSymbol>();

    /// <summary>A method for any kind of object becomes one for this type; null when it is not for this type.</summary>
    IMethodSymbol? ForThisType(IMethodSymbol method)
    {
        // With no constraint types, All is true and the method fits any class. With where T : Base
        // it fits when this type is a Base, and Construct puts the type in for T, so that IsOpen
        // lets it through.
        if (method.Parameters[0].Type is ITypeParameterSymbol any)
            return method.TypeParameters.Length == 1 && any.ConstraintTypes.All(IsThis) ? method.Construct(Type) : null;
        return !method.IsGenericMethod && IsThis(method.Parameters[0].Type) ? method : null;
    }

    /// <summary>
    /// Inherits compares names as text, so a parameter written as Base? must lose its mark before
    /// it can match Base.
    /// </summary>
    bool IsThis(ITypeSymbol type) => Type.AllInterfaces.Contains(type, SymbolEqualityComparer.Default)
        || Crossing.Inherits(Type, type.WithNullableAnnotation(NullableAnnotation.None).ToDisplayString());
}
