using Orrin.Engine.Drawing.Effects;

namespace Orrin.Client.Util;

/// <summary>
/// Look-ups and settings in a tree of nodes. Windows find everything they show with these, so a look-up allocates nothing. Hidden nodes are
/// found too, and names count by exact case.
/// </summary>
public static class Extensions
{
    /// <summary>
    /// The node of a name or slash path: each level is searched whole before its children's own, so the nearest to the top of a branch
    /// wins. The search starts at <paramref name="root"/> if one is given.
    /// </summary>
    [LiveResult]
    public static Node? FindChild(this Node? node, string name, Node? root = null)
    {
        Node? start = root.OrNull() ?? node.OrNull();
        if (start == null)
            return null;
        return name.Contains('/') ? FindPath(start, name) : start.FindBelow(name);
    }

    /// <summary>The component of the node that <see cref="FindChild(Node, string, Node)"/> finds; a node without it is logged.</summary>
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
    /// The first node of that name, the start itself included, branch by branch. With <paramref name="isPath"/> the name is a path of
    /// direct children, and a missing one is logged.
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

    /// <summary>The first node whose name contains the text, the start itself included, branch by branch.</summary>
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

    /// <summary>The first node with the tag, the start itself included, branch by branch.</summary>
    [LiveResult]
    public static Node? FindTag(this Node node, string tag) => First(node, tag, static (node, tag) => node.Tag == tag);

    /// <summary>
    /// Hangs a node below another, at its place there or, without <paramref name="clearPRS"/>, where it stands in the world.
    /// </summary>
    public static void AttachTo(this Node node, Node? parent, bool clearPRS = true) =>
        node.SetParent(parent, keepWorldPlacement: !clearPRS);

    /// <summary>Resets position, rotation and scale below the parent.</summary>
    public static void ClearPRS(this Node node) => node.ResetLocal();

    /// <summary>
    /// Sets the layer of the node and everything below it. With <paramref name="ignorEffect"/>, trees that are tagged "Effect" or begin
    /// with particles keep theirs.
    /// </summary>
    public static void SetLayerRecursively(this Node node, int layer, bool ignorEffect = false)
    {
        if (ignorEffect && (node.Tag == "Effect" || node.GetComponent<ParticleSystem>() != null))
            return;
        node.Layer = layer;
        foreach (Node child in node.Children)
            child.SetLayerRecursively(layer, ignorEffect);
    }

    /// <summary>Tags the node and everything below it, except the single nodes that have the excluded tag.</summary>
    public static void SetTagRecusively(this Node node, string tag, string? exclude = null)
    {
        if (string.IsNullOrEmpty(exclude) || node.Tag != exclude)
            node.Tag = tag;
        foreach (Node child in node.Children)
            child.SetTagRecusively(tag, exclude);
    }

    /// <summary>Sets the node's own flag, whatever hides it from above.</summary>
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
    private static Node? First(Node node, string text, Func<Node, string, bool> fits)
    {
        if (fits(node, text))
            return node;
        foreach (Node child in node.Children)
        {
            if (First(child, text, fits) is { } found)
                return found;
        }
        return null;
    }
}
