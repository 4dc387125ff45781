/*
 * Decides from a node's attributes and class names whether a component of the wanted type is on
 * it. Has tries the cheap tests first and then resolves class names to types through Find, which
 * combines types declared in the compiled source with those in the engine's namespaces. The
 * resolved types are kept per name, so an instance fits just the compilation it was made for.
 */
using System.Collections.Concurrent;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Orrin.Analyzers;

/// <summary>Finds out whether an element of a layout gets a component. LayoutElement.cs adds the components.</summary>
internal sealed class ComponentClasses(Compilation compilation)
{
    /// <summary>The components that attributes add.</summary>
    private static readonly Dictionary<string, string> s_addedComponents = new()
    {
        ["style"] = "Image", ["opacity"] = "OpacityGroup", ["clip"] = "ClipArea", ["share"] = "Sizing", ["ignored"] = "Sizing",
    };

    /// <summary>
    /// Concurrent because analyzer callbacks that run in parallel share this instance.
    /// </summary>
    private readonly ConcurrentDictionary<string, INamedTypeSymbol[]> _byName = [];

    /// <summary>
    /// Area counts as present on every node. A class derived from PointerTarget also satisfies a
    /// demand for Image.
    /// </summary>
    public bool Has(LayoutNode node, ITypeSymbol wanted) =>
        wanted.Name == "Area"
        || node.Attributes.Any(attribute => s_addedComponents.TryGetValue(attribute, out string? component) && component == wanted.Name)
        || node.Classes.Any(name => _byName.GetOrAdd(name, Find)
            .Any(type => Is(type, wanted) || (wanted.Name == "Image" && IsNamed(type, "PointerTarget"))));

    private static bool Is(ITypeSymbol? type, ITypeSymbol wanted) =>
        type != null && (SymbolEqualityComparer.Default.Equals(type, wanted) || Is(type.BaseType, wanted));

    private static bool IsNamed(ITypeSymbol? type, string name) => type != null && (type.Name == name || IsNamed(type.BaseType, name));

    /// <summary>
    /// One name can match several types, and Has accepts any of them. Node yields none, so it adds
    /// nothing beyond its attributes.
    /// </summary>
    private INamedTypeSymbol[] Find(string name) =>
        name == "Node" ? []
        : name == "Window" ? Find("Canvas")
        : [.. compilation.GetSymbolsWithName(name, SymbolFilter.Type).OfType<INamedTypeSymbol>(), .. InEngine(name)];

    private IEnumerable<INamedTypeSymbol> InEngine(string name) =>
        compilation.GetTypeByMetadataName("Orrin.Engine.Component") is { } baseClass ? Below(baseClass.ContainingNamespace, name) : [];

    private static IEnumerable<INamedTypeSymbol> Below(INamespaceSymbol scope, string name) =>
        scope.GetTypeMembers(name).Concat(scope.GetNamespaceMembers().SelectMany(inner => Below(inner, name)));
}
