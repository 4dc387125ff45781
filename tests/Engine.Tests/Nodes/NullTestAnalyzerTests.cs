/*
 * Runs NullTestAnalyzer on one statement at a time and checks whether it reports anything.
 * Operators such as ?., ?? and "is null" look only at the reference and so miss destroyed nodes,
 * which the == operator of the engine recognises.
 */
using System.Collections.Immutable;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;
using Orrin.Analyzers;

namespace Orrin.Engine.Tests.Nodes;

public class NullTestAnalyzerTests
{
    /// <summary>
    /// The cases without a report are the engine's own ==, a value passed through OrNull, the
    /// results of Find and GetComponent, and a string, which is no engine object.
    /// </summary>
    [Theory]
    [InlineData("held?.Destroy()", true)]
    [InlineData("_ = held ?? other", true)]
    [InlineData("held ??= other", true)]
    [InlineData("_ = held is null", true)]
    [InlineData("_ = held is { Active: true }", true)]
    [InlineData("_ = held switch { null => 1, _ => 2 }", true)]
    [InlineData("_ = held == null", false)]
    [InlineData("held.OrNull()?.Destroy()", false)]
    [InlineData("_ = other.Find(\"x\")?.GetComponent<Component>() ?? null", false)]
    [InlineData("_ = \"text\"?.Length", false)]
    public async Task FindsNullChecksThatIgnoreDestroyedObjects(string statement, bool found)
    {
        string code = $"using Orrin.Engine; class C {{ void M(Node held, Node other) {{ {statement}; }} }}";
        // The engine assembly refers to System.Runtime, so that file is needed next to the core
        // library for the sample to compile.
        string runtime = Path.GetDirectoryName(typeof(object).Assembly.Location)!;
        var compilation = CSharpCompilation.Create(
            "sample",
            [CSharpSyntaxTree.ParseText(code)],
            [MetadataReference.CreateFromFile(typeof(object).Assembly.Location),
             MetadataReference.CreateFromFile(Path.Combine(runtime, "System.Runtime.dll")),
             MetadataReference.CreateFromFile(typeof(Node).Assembly.Location)],
            new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary));
        // A sample with compile errors could yield no report for the wrong reason and let the
        // false cases pass.
        Assert.Empty(compilation.GetDiagnostics().Where(diagnostic => diagnostic.Severity == DiagnosticSeverity.Error));

        var diagnostics = await compilation
            .WithAnalyzers(ImmutableArray.Create<DiagnosticAnalyzer>(new NullTestAnalyzer()))
            .GetAnalyzerDiagnosticsAsync();
        Assert.Equal(found, diagnostics.Any());
    }
}
