/*
 * Looks at calls named CreatePanel, works out which window type they open, and collects the
 * members of that type marked with OpenWithAttribute. A call is reported unless it stands in a
 * member with one of those names or mentions one in its arguments. Everything happens in Check,
 * which keeps no state between calls.
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Orrin.Analyzers;

/// <summary>
/// A window with a method marked [OpenWith] would be empty without a call of it. So the code that opens the window has to call that method
/// or be inside it.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class OpeningAnalyzer : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor s_rule = new(
        "ORR005", "Window opened without its content", "Opening {0} requires a call of {1}", "Correctness",
        DiagnosticSeverity.Warning, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterSyntaxNodeAction(Check, SyntaxKind.InvocationExpression);
    }

    private static void Check(SyntaxNodeAnalysisContext context)
    {
        var call = (InvocationExpressionSyntax)context.Node;
        // Covers both panels.CreatePanel(...) and a bare CreatePanel(...). Other forms of call
        // leave the name null and end the check.
        var name = call.Expression is MemberAccessExpressionSyntax access ? access.Name : call.Expression as SimpleNameSyntax;
        if (name?.Identifier.ValueText != "CreatePanel")
            return;
        // The window is given as a type argument or as a literal class name, which is looked up
        // among the types declared in source. With anything else, such as a variable, window stays
        // null and the list below is empty.
        var window = name is GenericNameSyntax generic ? context.SemanticModel.GetTypeInfo(generic.TypeArgumentList.Arguments[0]).Type
            : call.ArgumentList.Arguments.FirstOrDefault()?.Expression is LiteralExpressionSyntax text
                ? context.Compilation.GetSymbolsWithName(text.Token.ValueText, SymbolFilter.Type).FirstOrDefault() as ITypeSymbol : null;
        string[] requiredMethods = [.. (window?.GetMembers() ?? [])
            .Where(member => member.GetAttributes().Any(attribute => attribute.AttributeClass?.Name == "OpenWithAttribute"))
            .Select(member => member.Name)];
        // The comparison is by name, so the marked method can open its own window without a
        // report.
        if (requiredMethods.Length == 0 || requiredMethods.Contains(context.ContainingSymbol?.Name))
            return;
        // Naming one required method anywhere in the arguments is enough, as in
        // CreatePanel<MailPanel>(panel => panel.Show(mail)) when Show is marked. Window can't be
        // null here, because the list of methods isn't empty.
        if (!call.ArgumentList.DescendantNodes().OfType<SimpleNameSyntax>()
            .Any(identifier => requiredMethods.Contains(identifier.Identifier.ValueText)))
            context.ReportDiagnostic(Diagnostic.Create(s_rule, call.GetLocation(), window!.Name, string.Join(" or ", requiredMethods)));
    }
}
