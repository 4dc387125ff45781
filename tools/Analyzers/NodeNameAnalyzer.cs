/*
 * Checks node names per compilation, with one callback for calls and one for fields. CheckCall and
 * CheckList pick out the expressions that hold names and pass them to Check, which asks LayoutOf
 * for the layout of the surrounding class, then looks for the node and, for calls, its component.
 * Check reports at most one problem per name, since a missing layout or node makes the later tests
 * impossible. The layouts and resolved classes are made once per compilation and shared by
 * callbacks that can run in parallel.
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Orrin.Analyzers;

/// <summary>
/// Windows find their nodes by name. This rule checks literal names, in arguments and lists marked [NodeName], against the layout of the
/// window. That is the file with the name of the class or of a base class, or the file or part of a file that [Layout] names.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class NodeNameAnalyzer : DiagnosticAnalyzer
{
    private const string BaseClass = "Orrin.Client.Ui.UIBase";
    /// <summary>
    /// Compared with the simple name of an attribute class, so its namespace doesn't matter.
    /// </summary>
    private const string NameAttribute = "NodeNameAttribute";
    private const string LayoutAttribute = "LayoutAttribute";

    private static readonly DiagnosticDescriptor s_missingNode = new(
        "ORR002", "Node missing in the layout", "{0}.xml has no node \"{1}\"", "Correctness",
        DiagnosticSeverity.Warning, isEnabledByDefault: true);

    private static readonly DiagnosticDescriptor s_missingComponent = new(
        "ORR003", "Component missing on the node", "The node \"{1}\" in {0}.xml has no {2}", "Correctness",
        DiagnosticSeverity.Warning, isEnabledByDefault: true);

    private static readonly DiagnosticDescriptor s_missingLayout = new(
        "ORR004",
        "Layout missing for the class",
        "content/Windows/{0}.xml is missing or damaged; if {0} is a part of a window, mark it with [Layout(\"Window/Node\")]",
        "Correctness",
        DiagnosticSeverity.Warning,
        isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [s_missingNode, s_missingComponent, s_missingLayout];

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterCompilationStartAction(start =>
        {
            // A project that can't see the window base class has no windows to check, so no
            // callbacks are registered for it.
            if (start.Compilation.GetTypeByMetadataName(BaseClass) is not { } windowBase)
                return;
            // Both objects cache what they look up. Creating them here keeps results of one
            // compilation out of the next, where layouts or types may have changed.
            var layouts = new WindowLayouts(start.Options.AdditionalFiles);
            var components = new ComponentClasses(start.Compilation);
            start.RegisterSyntaxNodeAction(call => CheckCall(call, windowBase, layouts, components), SyntaxKind.InvocationExpression);
            start.RegisterSyntaxNodeAction(field => CheckList(field, layouts), SyntaxKind.FieldDeclaration);
        });
    }

    private static bool IsNodeName(ISymbol symbol) =>
        symbol.GetAttributes().Any(attribute => attribute.AttributeClass?.Name == NameAttribute);

    private static void CheckCall(
        SyntaxNodeAnalysisContext context, ITypeSymbol windowBase, WindowLayouts layouts, ComponentClasses components)
    {
        var call = (InvocationExpressionSyntax)context.Node;
        // Only calls without a receiver, such as Find("Icon"), go on. The layout is chosen by the
        // class around the call, which would be the wrong one for a call on another window.
        if (call.Expression is not SimpleNameSyntax || context.SemanticModel.GetSymbolInfo(call).Symbol is not IMethodSymbol method)
            return;
        for (int i = 0; i < call.ArgumentList.Arguments.Count; i++)
        {
            var argument = call.ArgumentList.Arguments[i];
            // A named argument is matched by name, since its position says nothing. Otherwise, the
            // index is capped for params lists: with two parameters, the fifth argument has i = 4,
            // and Min(4, 1) = 1 selects the last parameter.
            var parameter = argument.NameColon is { } named
                ? method.Parameters.First(candidate => candidate.Name == named.Name.Identifier.ValueText)
                : method.Parameters[System.Math.Min(i, method.Parameters.Length - 1)];
            if (!IsNodeName(parameter.OriginalDefinition))
                continue;
            // For a method declared in the window base class, the first type argument is the
            // component that the node needs, so Image is required in Find<Image>("Icon"). Without
            // one, or for other methods, the type passed to the attribute's constructor is used.
            // If that is missing too, requiredType is null and the node only has to exist.
            var requiredType = (SymbolEqualityComparer.Default.Equals(method.ContainingType, windowBase)
                    ? method.TypeArguments.FirstOrDefault() : null)
                ?? parameter.OriginalDefinition.GetAttributes()
                    .First(attribute => attribute.AttributeClass?.Name == NameAttribute)
                    .ConstructorArguments.FirstOrDefault().Value as ITypeSymbol;
            foreach (var text in PossibleValues(argument.Expression))
                Check(context, text, requiredType, layouts, components);
        }
    }

    private static void CheckList(SyntaxNodeAnalysisContext context, WindowLayouts layouts)
    {
        var field = (FieldDeclarationSyntax)context.Node;
        // This compares the attribute as written in the source, without asking the semantic model:
        // "NodeName" + "Attribute" equals NameAttribute.
        if (!field.AttributeLists.Any(list => list.Attributes.Any(attribute => attribute.Name.ToString() + "Attribute" == NameAttribute)))
            return;
        // Searching all descendants finds the strings however deeply the initializer nests them. A
        // list says nothing about components, hence the two nulls.
        foreach (var text in field.DescendantNodes().OfType<LiteralExpressionSyntax>()
            .Where(literal => literal.IsKind(SyntaxKind.StringLiteralExpression)))
            Check(context, text, null, layouts, null);
    }

    /// <summary>The possible values of an expression such as <c>isOn ? "a" : "b"</c>.</summary>
    private static IEnumerable<ExpressionSyntax> PossibleValues(ExpressionSyntax text) =>
        text is ConditionalExpressionSyntax choice ? PossibleValues(choice.WhenTrue).Concat(PossibleValues(choice.WhenFalse)) : [text];

    private static void Check(
        SyntaxNodeAnalysisContext context, ExpressionSyntax text, ITypeSymbol? requiredType, WindowLayouts layouts,
        ComponentClasses? components)
    {
        // Constants and constant concatenations are checked like literals. A name known only at
        // run time has no constant value and is passed over.
        if (context.SemanticModel.GetConstantValue(text).Value is not string path
            || context.ContainingSymbol?.ContainingType is not { } window)
            return;
        if (LayoutOf(window, layouts) is not var (file, root))
        {
            // An abstract class may leave the layout to its subclasses, so a missing one is no
            // error there.
            if (!window.IsAbstract)
                context.ReportDiagnostic(Diagnostic.Create(s_missingLayout, text.GetLocation(), window.Name));
        }
        else if (root.FindChild(path) is not { } node)
            context.ReportDiagnostic(Diagnostic.Create(s_missingNode, text.GetLocation(), file, path));
        else if (requiredType != null && components?.Has(node, requiredType) == false)
            context.ReportDiagnostic(Diagnostic.Create(s_missingComponent, text.GetLocation(), file, path, requiredType.Name));
    }

    /// <summary>
    /// Goes from the class up through its base classes and returns the first layout that can be
    /// read, with the name it was found by for the messages. If MailPopup has no layout but its
    /// base class MailPanel does, the result is "MailPanel" and its root.
    /// </summary>
    private static (string File, LayoutNode Root)? LayoutOf(INamedTypeSymbol window, WindowLayouts layouts)
    {
        for (var type = window; type != null; type = type.BaseType)
        {
            // [Layout] takes precedence over the class name, at each level of the inheritance
            // chain separately.
            string file = type.GetAttributes()
                .FirstOrDefault(attribute => attribute.AttributeClass?.Name == LayoutAttribute)
                ?.ConstructorArguments[0].Value as string ?? type.Name;
            if (layouts.Find(file) is { } root)
                return (file, root);
        }

        return null;
    }
}
