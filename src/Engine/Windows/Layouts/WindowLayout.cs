using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows.Layouts;

/// <summary>Something in a layout file that its author should mend.</summary>
public readonly record struct LayoutFault(string File, int Line, string Message)
{
    public override string ToString() => $"{File}({Line}): {Message}";
}

/// <summary>
/// A window as its XML file describes it. Faults don't stop the reading: what can't be understood is left out, or shows as a box that
/// nobody overlooks.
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
    /// <param name="file">Its path, which also names the window.</param>
    /// <param name="readFile">Gives the text of a file, or null when there is none.</param>
    public static WindowLayout Read(string file, Func<string, string?> readFile) => new LayoutReader(readFile).Read(file);

    /// <summary>Makes the nodes without packing them first.</summary>
    public Node Open(Node? parent = null, IStoredReferences? assets = null)
    {
        var template = StoredTemplate.Read(StoredTemplate.Write(Root), Root.Name, assets);
        var window = template.Copy(parent);
        window.Name = Root.Name;
        template.DestroyNow();
        return window;
    }
}
