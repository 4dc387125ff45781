using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Orrin.Analyzers;

/// <summary>
/// A window with a method marked [OpenWith] opens only with a call of that method, or through it: otherwise it would be empty.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class OpeningAnalyzer : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor s_rule = new(
        "ORR005", "Window without what it shows", "{0} opens only with {1}", "Correctness",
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
        var name = call.Expression is MemberAccessExpressionSyntax access ? access.Name : call.Expression as SimpleNameSyntax;
        if (name?.Identifier.ValueText != "CreatePanel")
            return;
        var window = name is GenericNameSyntax generic ? context.SemanticModel.GetTypeInfo(generic.TypeArgumentList.Arguments[0]).Type
            : call.ArgumentList.Arguments.FirstOrDefault()?.Expression is LiteralExpressionSyntax text
                ? context.Compilation.GetSymbolsWithName(text.Token.ValueText, SymbolFilter.Type).FirstOrDefault() as ITypeSymbol : null;
        string[] needed = [.. (window?.GetMembers() ?? [])
            .Where(member => member.GetAttributes().Any(mark => mark.AttributeClass?.Name == "OpenWithAttribute"))
            .Select(member => member.Name)];
        if (needed.Length == 0 || needed.Contains(context.ContainingSymbol?.Name))
            return;
        if (!call.ArgumentList.DescendantNodes().OfType<SimpleNameSyntax>().Any(used => needed.Contains(used.Identifier.ValueText)))
            context.ReportDiagnostic(Diagnostic.Create(s_rule, call.GetLocation(), window!.Name, string.Join(" or ", needed)));
    }
}
