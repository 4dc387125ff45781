using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows.Layouts;

/// <summary>A mistake in a layout file, for its author.</summary>
public readonly record struct LayoutFault(string File, int Line, string Message)
{
    public override string ToString() => $"{File}({Line}): {Message}";
}

/// <summary>
/// The content of a window's XML file. Mistakes don't stop the reading: what can't be understood is left out, or is shown as a conspicuous
/// box.
/// </summary>
public sealed class WindowLayout
{
    internal WindowLayout(NodeDraft root, IReadOnlyList<LayoutFault> faults)
    {
        Root = root;
        Faults = faults;
    }

    public NodeDraft Root { get; }

    public IReadOnlyList<LayoutFault> Faults { get; }

    /// <summary>Reads a layout and the files that it includes.</summary>
    /// <param name="file">The path of the file. If its root element has no name, the window is named after the file.</param>
    /// <param name="readFile">Returns the text of a file, or null if there is none.</param>
    public static WindowLayout Read(string file, Func<string, string?> readFile) => new LayoutReader(readFile).Read(file);

    /// <summary>Creates the nodes directly, without a bundle.</summary>
    public Node Open(Node? parent = null, IStoredReferences? assets = null)
    {
        var template = StoredTemplate.Read(StoredTemplate.Write(Root), Root.Name, assets);
        var window = template.Copy(parent);
        window.Name = Root.Name;
        template.DestroyNow();
        return window;
    }
}
