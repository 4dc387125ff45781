/*
 * Examines each operator, pattern and switch that could test for null and reports it if the tested
 * operand is an engine object not known to be alive or truly null. Check extracts the operand from
 * the syntax, IsEngineObject judges its static type, and IsSafe looks for an exempt form of the
 * expression, using IsLive for methods and properties. No state is kept between callbacks, so they
 * can run in parallel.
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Orrin.Analyzers;

/// <summary>
/// A destroyed engine object compares equal to null, but C#'s null operators and patterns skip that comparison. This rule forbids them on
/// engine objects, except on what is known to be alive or truly null, such as the results of OrNull() and of members marked [LiveResult].
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class NullTestAnalyzer : DiagnosticAnalyzer
{
    private const string BaseClass = "Orrin.Engine.EngineObject";
    private const string InterfaceAttribute = "EngineInterfaceAttribute";
    private const string MemberAttribute = "LiveResultAttribute";

    private static readonly DiagnosticDescriptor s_rule = new(
        "ORR001",
        "Null test that misses destroyed objects",
        "'{0}' doesn't treat a destroyed {1} as null: compare with == null, or call OrNull() first",
        "Correctness",
        DiagnosticSeverity.Warning,
        isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        // Each kind registered here needs an arm in the switch of Check; without one, its operand
        // would be null and the node would be ignored.
        context.RegisterSyntaxNodeAction(
            Check,
            SyntaxKind.ConditionalAccessExpression,
            SyntaxKind.CoalesceExpression,
            SyntaxKind.CoalesceAssignmentExpression,
            SyntaxKind.IsPatternExpression,
            SyntaxKind.IsExpression,
            SyntaxKind.SwitchExpression,
            SyntaxKind.SwitchStatement);
    }

    private static void Check(SyntaxNodeAnalysisContext context)
    {
        // Two kinds share the binary arm, where the token tells them apart: "??" for a coalescing
        // expression and "is" for a plain type test.
        var (operand, operation) = context.Node switch
        {
            ConditionalAccessExpressionSyntax access => (access.Expression, "?."),
            AssignmentExpressionSyntax assignment => (assignment.Left, "??="),
            BinaryExpressionSyntax binary => (binary.Left, binary.OperatorToken.Text),
            IsPatternExpressionSyntax pattern => (pattern.Expression, "is"),
            SwitchExpressionSyntax choice => (choice.GoverningExpression, "switch"),
            SwitchStatementSyntax choice => (choice.Expression, "switch"),
            _ => (null, ""),
        };
        if (operand == null || context.SemanticModel.GetTypeInfo(operand).Type is not { } type || !IsEngineObject(type))
            return;
        if (IsSafe(operand, context.SemanticModel))
            return;
        context.ReportDiagnostic(Diagnostic.Create(s_rule, context.Node.GetLocation(), operation, type.Name));
    }

    /// <summary>
    /// Works on the static type, since the analyzer can't know the object at run time.
    /// </summary>
    private static bool IsEngineObject(ITypeSymbol type)
    {
        // A type parameter has no useful base type of its own, so its constraints decide: T counts
        // if it is declared with "where T : EngineObject".
        if (type is ITypeParameterSymbol parameter)
            return parameter.ConstraintTypes.Any(IsEngineObject);
        // Interfaces have no base class to follow, so they count only when they carry the
        // attribute.
        if (type.TypeKind == TypeKind.Interface)
            return type.GetAttributes().Any(attribute => attribute.AttributeClass?.Name == InterfaceAttribute);
        for (ITypeSymbol? level = type; level != null; level = level.BaseType)
            if (level.ToDisplayString() == BaseClass)
                return true;
        return false;
    }

    /// <summary>
    /// The attribute is read from the original definition, so a member of a constructed generic
    /// type is recognized by its declaration.
    /// </summary>
    private static bool IsLive(ISymbol member) =>
        member.Name == "OrNull"
        || member.OriginalDefinition.GetAttributes().Any(attribute => attribute.AttributeClass?.Name == MemberAttribute);

    private static bool IsSafe(ExpressionSyntax operand, SemanticModel model)
    {
        // Parentheses have to go first, because they would hide the forms tested below.
        while (operand is ParenthesizedExpressionSyntax inner)
            operand = inner.Expression;
        // The value of a?.OrNull() comes from its last part, so that part is judged. The "?." on a
        // is a node of its own and gets its own check.
        if (operand is ConditionalAccessExpressionSyntax chain)
            operand = chain.WhenNotNull;
        // The "or" belongs to the pattern, so IsLive has to hold for methods and properties alike.
        // The symbol of a local variable or field is neither, so such an operand isn't exempt,
        // whatever was assigned to it.
        return operand is ThisExpressionSyntax
            || (model.GetSymbolInfo(operand).Symbol is IMethodSymbol or IPropertySymbol && IsLive(model.GetSymbolInfo(operand).Symbol!));
    }
}
