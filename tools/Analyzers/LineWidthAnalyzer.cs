using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;

namespace Orrin.Analyzers;

/// <summary>
/// Reports lines longer than max_line_length in .editorconfig, except those with a string that would hardly fit on a line of its own.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class LineWidthAnalyzer : DiagnosticAnalyzer
{
    /// <summary>The columns that a string needs besides its own: a step of indentation, a word before it, brackets after it.</summary>
    private const int AdditionalColumns = 16;

    private static readonly DiagnosticDescriptor s_rule = new(
        "ORR006", "Long line", "The line has {0} columns; break it before {1}", "Style",
        DiagnosticSeverity.Warning, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [s_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterSyntaxTreeAction(Check);
    }

    private static void Check(SyntaxTreeAnalysisContext context)
    {
        var options = context.Options.AnalyzerConfigOptionsProvider.GetOptions(context.Tree);
        if (!options.TryGetValue("max_line_length", out string? setting) || !int.TryParse(setting, out int width))
            return;
        SourceText text = context.Tree.GetText(context.CancellationToken);
        foreach (TextLine line in text.Lines)
            if (line.Span.Length > width && !HasLongString(context.Tree.GetRoot(context.CancellationToken), line, width))
                context.ReportDiagnostic(Diagnostic.Create(s_rule, Location.Create(context.Tree, line.Span), line.Span.Length, width));
    }

    private static bool HasLongString(SyntaxNode root, TextLine line, int width)
    {
        int indent = line.ToString().TakeWhile(char.IsWhiteSpace).Count();
        return root.DescendantNodes(line.Span).Any(node => node is InterpolatedStringExpressionSyntax or LiteralExpressionSyntax
            && line.Span.Intersection(node.Span) is { } part && indent + part.Length + AdditionalColumns > width);
    }
}
