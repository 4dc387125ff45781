using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Util;

/// <summary>
/// Finds and changes nodes in a tree. Windows find their nodes with these methods, so a search for a single node doesn't allocate memory.
/// Inactive nodes are found too. Names are case-sensitive.
/// </summary>
public static class Extensions
{
    /// <summary>
    /// Finds a node by its name, or by a path with slashes. For a name, the direct children are searched first, and then the nodes below
    /// each of them. The search starts at <paramref name="root"/> if one is given.
    /// </summary>
    [LiveResult]
    public static Node? FindChild(this Node? node, string name, Node? root = null)
    {
        Node? start = root.OrNull() ?? node.OrNull();
        if (start == null)
            return null;
        return name.Contains('/') ? FindPath(start, name) : start.FindBelow(name);
    }

    /// <summary>
    /// Finds a node as <see cref="FindChild(Node, string, Node)"/> does, and returns its component. A missing component is logged.
    /// </summary>
    [LiveResult]
    public static T? FindChild<T>(this Node? node, string name, Node? root = null) where T : Component
    {
        if (FindChild(node, name, root) is not { } found)
            return null;
        T? component = found.GetComponent<T>();
        if (component == null)
            LogSystem.LogWarning(found.Name, " is not has ", typeof(T).Name, " component");
        return component;
    }

    /// <summary>
    /// Finds the first node with a name in depth-first order, including the start itself. With <paramref name="isPath"/>, the name is a
    /// path from the start, and a missing node is logged.
    /// </summary>
    [LiveResult]
    public static Node? FindRecursively(this Node node, string name, bool isPath = false)
    {
        if (!isPath)
            return First(node, name, static (node, name) => node.Name == name);

        Node? found = node.Find(name);
        if (found == null)
            LogSystem.LogError("Path:", name, "is not found in", node.Name);
        return found;
    }

    /// <summary>Finds the first node whose name contains the text, in depth-first order, including the start itself.</summary>
    [LiveResult]
    public static Node? FindRecursivelyLike(this Node node, string name) =>
        First(node, name, static (node, name) => node.Name.Contains(name, StringComparison.Ordinal));

    /// <summary>The direct children whose names contain the text.</summary>
    public static List<Node> FindChildsLike(this Node node, string name)
    {
        var found = new List<Node>();
        foreach (Node child in node.Children)
        {
            if (child.Name.Contains(name, StringComparison.Ordinal))
                found.Add(child);
        }
        return found;
    }

    /// <summary>Finds the first node with the tag in depth-first order, including the start itself.</summary>
    [LiveResult]
    public static Node? FindTag(this Node node, string tag) => First(node, tag, static (node, tag) => node.Tag == tag);

    /// <summary>
    /// Moves a node below another one and resets its local position, rotation and scale. Without <paramref name="clearPRS"/>, the node
    /// keeps its placement in the world.
    /// </summary>
    public static void AttachTo(this Node node, Node? parent, bool clearPRS = true) =>
        node.SetParent(parent, keepWorldPlacement: !clearPRS);

    /// <summary>Resets the local position, rotation and scale.</summary>
    public static void ClearPRS(this Node node) => node.ResetLocal();

    /// <summary>
    /// Sets the layer of the node and everything below it. With <paramref name="ignorEffect"/>, nodes with the tag "Effect" or with
    /// particles keep their layer, and so does everything below them.
    /// </summary>
    public static void SetLayerRecursively(this Node node, int layer, bool ignorEffect = false)
    {
        if (ignorEffect && (node.Tag == "Effect" || node.GetComponent<ParticleSystem>() != null))
            return;
        node.Layer = layer;
        foreach (Node child in node.Children)
            child.SetLayerRecursively(layer, ignorEffect);
    }

    /// <summary>Tags the node and everything below it. Nodes that have the excluded tag keep it.</summary>
    public static void SetTagRecusively(this Node node, string tag, string? exclude = null)
    {
        if (string.IsNullOrEmpty(exclude) || node.Tag != exclude)
            node.Tag = tag;
        foreach (Node child in node.Children)
            child.SetTagRecusively(tag, exclude);
    }

    /// <summary>Activates or deactivates the node itself. It stays invisible while a parent is inactive.</summary>
    public static void SetActiveSelf(this Node node, bool real) => node.Active = real;

    /// <summary>Shows an image of an atlas grey, or in its colours again.</summary>
    public static void Grey(this Image image, bool val = true) => image.Color = image.Color.WithAlpha(val ? 0 : 1);

    [LiveResult]
    private static Node? FindPath(Node node, string path)
    {
        if (node.Find(path) is { } found)
            return found;
        foreach (Node child in node.Children)
        {
            if (FindPath(child, path) is { } deeper)
                return deeper;
        }
        return null;
    }

    [LiveResult]
    private static Node? First(Node node, string text, Func<Node, string, bool> matches)
    {
        if (matches(node, text))
            return node;
        foreach (Node child in node.Children)
        {
            if (First(child, text, matches) is { } found)
                return found;
        }
        return null;
    }
}
