using Orrin.Engine.Windows.Pointers;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>
/// The behaviour at the root of every window, part of a window and row. Binding texts, buttons and pictures is in UIBase.Binding.cs.
/// </summary>
public abstract partial class UIBase : PointerTarget
{
    private const string Spares = "Missing";

    /// <summary>The pages in this window or page, if there are any: see <see cref="PageAttribute"/>. To be set in OnInit.</summary>
    [NotStored]
    public Pages? Pages { get; protected set; }

    /// <summary>
    /// The node that the layout has at a path, or anywhere below by that name. When it has none, the log says so and a hidden spare takes
    /// its place: the rest of the window works on.
    /// </summary>
    protected Node Need([NodeName] string path)
    {
        if (Node.FindChild(path) is { } found)
            return found;
        Faults.Report($"cannot find child {path} in window {Node.Name}");
        var spares = Node.Find(Spares) ?? new Node(Spares, Node) { Active = false };
        var spare = new Node(path, spares);
        spare.AddComponent<Area>();
        return spare;
    }

    /// <summary>The component of the node that <see cref="Need(string)"/> finds; a missing one is logged and added.</summary>
    protected T Need<T>([NodeName] string path) where T : Component, new()
    {
        var node = Need(path);
        if (node.GetComponent<T>() is { } found)
            return found;
        if (node.Parent.OrNull()?.Name != Spares)
            Faults.Report($"child {path} in window {Node.Name} has no {typeof(T).Name}");
        return node.AddComponent<T>();
    }
}
