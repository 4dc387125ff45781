using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>
/// Base class of windows, parts of windows and rows. UIBase.Binding.cs connects buttons and texts with code.
/// </summary>
public abstract partial class UIBase : PointerTarget
{
    private const string PlaceholderParent = "Missing";

    /// <summary>The pages inside this window or page, if there are any. Set this in OnInit. See <see cref="PageAttribute"/>.</summary>
    [NotStored]
    public Pages? Pages { get; protected set; }

    /// <summary>
    /// Finds a node of the layout by its path or, at any depth, by its name. If there is none, this is logged, and a hidden node is
    /// returned so that the rest of the window still works.
    /// </summary>
    protected Node Need([NodeName] string path)
    {
        if (Node.FindChild(path) is { } found)
            return found;
        Faults.Report($"cannot find child {path} in window {Node.Name}");
        var placeholders = Node.Find(PlaceholderParent) ?? new Node(PlaceholderParent, Node) { Active = false };
        var placeholder = new Node(path, placeholders);
        placeholder.AddComponent<Area>();
        return placeholder;
    }

    /// <summary>
    /// Finds a node as <see cref="Need(string)"/> does, and returns its component. A missing component is logged and added.
    /// </summary>
    protected T Need<T>([NodeName] string path) where T : Component, new()
    {
        var node = Need(path);
        if (node.GetComponent<T>() is { } found)
            return found;
        if (node.Parent.OrNull()?.Name != PlaceholderParent)
            Faults.Report($"child {path} in window {Node.Name} has no {typeof(T).Name}");
        return node.AddComponent<T>();
    }
}
