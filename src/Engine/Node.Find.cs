namespace Orrin.Engine;

public sealed partial class Node
{
    /// <summary>
    /// Finds a node by a path of names such as "Top/Title", or null. Also finds inactive nodes. Case matters, and a slash at the end is
    /// ignored. Allocates nothing.
    /// </summary>
    [LiveResult]
    public Node? Find(ReadOnlySpan<char> path)
    {
        var node = this;
        while (node is not null && path.Length > 0)
        {
            int slash = path.IndexOf('/');
            var step = slash < 0 ? path : path[..slash];
            path = slash < 0 ? default : path[(slash + 1)..];
            node = node.FindChild(step);
        }

        return node;
    }

    /// <summary>
    /// Finds a node by its name anywhere below this one. At each node, its direct children are checked first, then the tree below each of
    /// them.
    /// </summary>
    [LiveResult]
    public Node? FindBelow(ReadOnlySpan<char> name)
    {
        if (FindChild(name) is { } found)
            return found;
        foreach (var child in _children)
            if (child.FindBelow(name) is { } deeper)
                return deeper;
        return null;
    }

    /// <summary>The first component of this class or a derived one, or null.</summary>
    [LiveResult]
    public T? GetComponent<T>() where T : Component
    {
        foreach (var component in _components)
            if (component is T found)
                return found;
        return null;
    }

    [LiveResult]
    public T GetOrAddComponent<T>() where T : Component, new() => GetComponent<T>() ?? AddComponent<T>();

    /// <summary>The first component of this class on this node or below it, parents before children.</summary>
    [LiveResult]
    public T? GetComponentBelow<T>(bool includeInactive = false) where T : Component
    {
        if (!includeInactive && !ActiveInTree)
            return null;
        if (GetComponent<T>() is { } found)
            return found;
        foreach (var child in _children)
            if (child.GetComponentBelow<T>(includeInactive) is { } deeper)
                return deeper;
        return null;
    }

    /// <summary>The first component of this class on this node or above it, the nearest first.</summary>
    [LiveResult]
    public T? GetComponentAbove<T>() where T : Component
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node.GetComponent<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Adds all components of a kind on this node to the list.</summary>
    public void GetComponents<T>(List<T> found) where T : Component
    {
        foreach (var component in _components)
            if (component is T wanted)
                found.Add(wanted);
    }

    /// <summary>Adds all components of a kind on this node and below it to the list, parents first.</summary>
    public void GetComponentsBelow<T>(List<T> found, bool includeInactive = false) where T : Component
    {
        if (!includeInactive && !ActiveInTree)
            return;
        GetComponents(found);
        foreach (var child in _children)
            child.GetComponentsBelow(found, includeInactive);
    }

    /// <summary>
    /// Calls the public method with this name on all components of the node that have one. Passes the argument if the method takes one.
    /// </summary>
    public void Send(string method, object? argument = null)
    {
        using var components = Snapshot<Component>.Of(_components);
        foreach (var component in components.Items)
            if (!component.IsDestroyed)
                Messages.Call(component, method, argument);
    }

    private Node? FindChild(ReadOnlySpan<char> name)
    {
        foreach (var child in _children)
            if (name.SequenceEqual(child.Name))
                return child;
        return null;
    }
}
