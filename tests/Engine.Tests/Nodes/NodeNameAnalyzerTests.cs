/*
 * Runs NodeNameAnalyzer on a small class held in a string, with XML layouts passed as additional
 * files. The class MailPanel belongs to MailPanel.xml, which includes a second layout under the
 * name Person. The analyzer must follow that include to know which node paths exist, and report
 * the others.
 */
using System.Collections.Immutable;
using System.Linq;
using System.Threading;
using System.Threading.Tasks;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;
using Orrin.Analyzers;

namespace Orrin.Engine.Tests.Nodes;

public class NodeNameAnalyzerTests
{
    /// <summary>
    /// The include is written with a forward slash, while the second case has backslashes and mixed
    /// separators in the file paths. Both must lead to the same file.
    /// </summary>
    [Theory]
    [InlineData("/obj/content/Windows/", '/')]
    [InlineData(@"C:\obj\content/Windows/", '\\')]
    public async Task FindsNodesInIncludedFilesOnAllSystems(string folder, char separator)
    {
        // Declares its own attribute and base class, so the core library is the only reference it
        // needs. Face exists; Hat goes through an inherited method and Coat through the class's
        // own.
        const string Code = """
            namespace Orrin.Client.Ui;
            class NodeNameAttribute : System.Attribute { }
            class UIBase { protected void Need([NodeName] string name) { } }
            class MailPanel : UIBase
            {
                void M() { Need("Person/Face"); Need("Person/Hat"); Hide("Person/Coat"); }
                void Hide([NodeName] string name) { }
            }
            """;
        var compilation = CSharpCompilation.Create(
            "sample",
            [CSharpSyntaxTree.ParseText(Code)],
            [MetadataReference.CreateFromFile(typeof(object).Assembly.Location)],
            new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary));
        var layouts = ImmutableArray.Create<AdditionalText>(
            new Layout(folder + "MailPanel.xml", """<Window><Include file="Common/Person.xml" name="Person" /></Window>"""),
            new Layout($"{folder}Common{separator}Person.xml", """<Node><Image name="Face" /></Node>"""));

        var diagnostics = await compilation
            .WithAnalyzers(ImmutableArray.Create<DiagnosticAnalyzer>(new NodeNameAnalyzer()), new AnalyzerOptions(layouts))
            .GetAnalyzerDiagnosticsAsync();
        // Sorted, so the test does not depend on the order in which the analyzer reports.
        Assert.Equal(["MailPanel.xml has no node \"Person/Coat\"", "MailPanel.xml has no node \"Person/Hat\""],
            diagnostics.Select(diagnostic => diagnostic.GetMessage()).Order());
    }

    /// <summary>
    /// A layout file that exists only in memory.
    /// </summary>
    private sealed class Layout(string path, string content) : AdditionalText
    {
        public override string Path => path;

        public override SourceText GetText(CancellationToken cancellationToken = default) => SourceText.From(content);
    }
}
