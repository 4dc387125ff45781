namespace Orrin.Engine;

public sealed partial class Node
{
    /// <summary>
    /// The node at a slash path of direct children, hidden ones included, or null. Names are compared by exact case; an empty last step is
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
    /// The first node of that name below this one: at each node its direct children first, then each child's own tree in order.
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

    /// <summary>The first component of the class or of one derived from it, or null.</summary>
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

    /// <summary>The first on the node or below it, parents first.</summary>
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

    /// <summary>The nearest on the node or above it.</summary>
    [LiveResult]
    public T? GetComponentAbove<T>() where T : Component
    {
        for (var node = this; node is not null; node = node.Parent)
            if (node.GetComponent<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Adds all of a kind on this node to the list.</summary>
    public void GetComponents<T>(List<T> found) where T : Component
    {
        foreach (var component in _components)
            if (component is T wanted)
                found.Add(wanted);
    }

    /// <summary>Adds all of a kind on this node and below it to the list, parents first.</summary>
    public void GetComponentsBelow<T>(List<T> found, bool includeInactive = false) where T : Component
    {
        if (!includeInactive && !ActiveInTree)
            return;
        GetComponents(found);
        foreach (var child in _children)
            child.GetComponentsBelow(found, includeInactive);
    }

    /// <summary>
    /// Calls the public method of that name on every component of the node that has one, with the argument if it takes one.
    /// Nobody has to answer.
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
