namespace Orrin.Engine;

/// <summary>
/// A named node in the tree of the world, with components and children. This file handles parents, activation, copying and destruction.
/// Node.Pose.cs handles position, rotation and scale, and Node.Find.cs searches.
/// </summary>
public sealed partial class Node : EngineObject
{
    private readonly List<Node> _children = [];
    private readonly List<Component> _components = [];
    private Node? _parent;
    private bool _active = true;
    private List<object>? _hiders;

    /// <summary>
    /// Makes a node at the top of the current world, or below a parent, whose layer it takes over. If the parent has been destroyed, the
    /// new node is destroyed at once.
    /// </summary>
    public Node(string name, Node? parent = null) : this(name, World.Current, dormant: false)
    {
        _parent = parent.OrNull();
        Layer = _parent?.Layer ?? 0;
        JoinSiblings();
        if (IsGone(parent))
            Destroy();
        else
            Refresh();
    }

    private Node(string name, World world, bool dormant) : base(name)
    {
        World = world;
        IsDormant = dormant;
    }

    public World World { get; }

    /// <summary>Whether the node is the top of a template. Neither it nor what is below it is part of the scene.</summary>
    public bool IsDormant { get; }

    public string Tag { get; set; } = "";

    /// <summary>From 0 to 31. Cameras can be limited to some layers.</summary>
    public int Layer
    {
        get;
        set
        {
            field = value;
            if (IsPainted)
                RedrawWindow();
        }
    }

    /// <summary>Whether the node itself is switched on. Setting it calls the hooks of the affected components before it returns.</summary>
    public bool Active
    {
        get => _active;
        set
        {
            _active = value;
            _parent?.OnChildrenChanged();
            Refresh();
        }
    }

    /// <summary>Whether the node is part of the scene, and it and all nodes above it are switched on and not hidden.</summary>
    public bool ActiveInTree { get; private set; }

    /// <summary>Whether the node itself is switched on and not hidden, whatever the nodes above it are.</summary>
    internal bool IsOn => _active && _hiders is not { Count: > 0 };

    /// <summary>Whether a top node stays when the scene is cleared.</summary>
    public bool KeepsAcrossScenes { get; set; }

    /// <summary>Setting it keeps the node's position in the world. <see cref="SetParent"/> can reset it instead.</summary>
    public Node? Parent
    {
        get => _parent;
        set => SetParent(value);
    }

    public int ChildCount => _children.Count;

    /// <summary>The direct children in order. The current one may be removed during the enumeration.</summary>
    public NodeChildren Children => new(_children);

    /// <summary>The index among the siblings. A new index is clamped to the valid range.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings || !siblings.Remove(this))
                return;
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            _parent?.OnChildrenChanged();
        }
    }

    internal List<Component> Components => _components;

    /// <summary>The names of all nodes from the top down to this one, for log messages.</summary>
    public string Path => _parent is null ? Name : $"{_parent.Path}/{Name}";

    internal override bool HasEnded => IsDestroyed || (_parent is not null && _parent.HasEnded);

    /// <summary>Whether the node is part of the scene: neither in a template nor below a destroyed node.</summary>
    internal bool IsInScene => !IsDestroyed && (_parent is null ? !IsDormant : _parent.IsInScene);

    /// <summary>Goes up when a node is added below this one, or moves away from there, at any depth.</summary>
    internal int HierarchyVersion { get; private set; }

    private List<Node>? Siblings => _parent?._children ?? (IsDormant ? null : World.Roots);

    /// <summary>Makes the top of a template: a tree outside the scene, which is only there to be copied.</summary>
    public static Node CreateDormant(string name) => new(name, World.Current, dormant: true);

    private static bool IsGone(Node? node) => !ReferenceEquals(node, null) && node.IsDestroyed;

    public Node GetChild(int index) => _children[index];

    /// <summary>Hides the node until all who hide it have called <see cref="Unhide"/>, whatever <see cref="Active"/> is.</summary>
    public void Hide(object owner)
    {
        if (_hiders?.Contains(owner) != true)
            (_hiders ??= []).Add(owner);
        Active = _active;
    }

    public void Unhide(object owner)
    {
        if (_hiders?.Remove(owner) == true)
            Active = _active;
    }

    /// <summary>Moves the node below another parent. If that one has been destroyed, the node is destroyed as well.</summary>
    public void SetParent(Node? parent, bool keepWorldPlacement = true)
    {
        if (IsGone(parent))
        {
            Destroy();
            return;
        }
        parent = parent.OrNull();
        if (parent is not null && parent.IsBelow(this))
            throw new InvalidOperationException($"{Path} can't go below {parent.Path}");
        if (IsDestroyed)
            return;

        var placement = WorldPlacement;
        World.Layout.Hold();
        if (!ReferenceEquals(parent, _parent))
        {
            LeaveSiblings();
            RaiseHierarchyVersions();
            _parent = parent;
            JoinSiblings();
            Area?.UpdateOrigin();
        }

        if (keepWorldPlacement)
            WorldPlacement = placement;
        else
            ResetLocal();
        World.Layout.Release();
        Refresh();
    }

    /// <summary>Whether this is the given node, or is somewhere below it.</summary>
    public bool IsBelow(Node other)
    {
        for (var node = this; node is not null; node = node.Parent)
            if (ReferenceEquals(node, other))
                return true;
        return false;
    }

    [LiveResult]
    public T AddComponent<T>(bool enabled = true) where T : Component, new() => Add(new T(), enabled);

    [LiveResult]
    public Component AddComponent(Type type, bool enabled = true) => Add((Component)Activator.CreateInstance(type)!, enabled);

    /// <summary>
    /// Copies the node, its components with their stored values, and everything below it. The copy is called "X(Clone)". No hook runs
    /// before the whole copy exists. If the parent has been destroyed, the copy is destroyed at once.
    /// </summary>
    public Node Copy(Node? parent = null)
    {
        var copy = NodeCopier.Copy(this);
        copy.Name = Name + "(Clone)";
        copy._parent = parent.OrNull();
        copy.JoinSiblings();
        copy.Area?.Solve();
        if (IsGone(parent))
            copy.Destroy();
        else
            copy.Refresh();
        return copy;
    }

    /// <summary>
    /// Takes the node out of the tree. It equals null from now on, and its OnDisabled hooks run inside this call. At the end of the frame,
    /// everything that is still below it is destroyed too.
    /// </summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        LeaveSiblings();
        IsDestroyed = true;
        Refresh();
        StopRoutines();
        World.FreeLater(this);
    }

    private void StopRoutines()
    {
        foreach (var component in _components)
            component.StopRoutines();
        foreach (var child in _children)
            child.StopRoutines();
    }

    /// <summary>Destroys the node and everything below it before this call returns.</summary>
    public void DestroyNow()
    {
        if (!IsDestroyed)
            LeaveSiblings();
        IsDestroyed = true;
        Refresh();
        Free();
    }

    /// <summary>Runs the OnDestroyed hooks of the node and everything below it.</summary>
    internal void Free()
    {
        IsDestroyed = true;
        while (_components.Count > 0)
        {
            var component = _components[^1];
            _components.RemoveAt(_components.Count - 1);
            component.End();
        }

        while (_children.Count > 0)
        {
            var child = _children[^1];
            _children.RemoveAt(_children.Count - 1);
            child.Free();
        }
    }

    internal void Remove(Component component)
    {
        _components.Remove(component);
        CacheComponent(component, isAttached: false);
    }

    /// <summary>Makes an empty node with the same name, tag, layer, pose and active flag.</summary>
    internal Node CopyBare(Node? parent)
    {
        var copy = new Node(Name, World, dormant: false)
        {
            _active = _active,
            Tag = Tag,
            Layer = Layer,
            _position = _position,
            _rotation = _rotation,
            _scale = _scale,
        };
        copy._parent = parent;
        parent?._children.Add(copy);
        return copy;
    }

    /// <summary>Adds a component without calling any hook.</summary>
    internal void Attach(Component component)
    {
        component.Node = this;
        _components.Add(component);
        CacheComponent(component, isAttached: true);
    }

    private T Add<T>(T component, bool enabled) where T : Component
    {
        component.SetEnabledSilently(enabled);
        Attach(component);
        component.Refresh();
        return component;
    }

    private void JoinSiblings()
    {
        Siblings?.Add(this);
        _parent?.OnChildrenChanged();
        RaiseHierarchyVersions();
    }

    private void RaiseHierarchyVersions()
    {
        for (var above = _parent; above is not null; above = above._parent)
            above.HierarchyVersion++;
    }

    private void LeaveSiblings()
    {
        Siblings?.Remove(this);
        _parent?.OnChildrenChanged();
    }

    private void OnChildrenChanged()
    {
        if (Area is not null || IsPainted)
            ArrangeWindow();
    }

    /// <summary>
    /// Updates <see cref="ActiveInTree"/> of this node and everything below it, and calls the hooks of the components. These hooks may
    /// activate, move or destroy nodes, even this one. So each step looks at the current flags, and a nested call may do the work of the
    /// outer one.
    /// </summary>
    private void Refresh()
    {
        bool active = IsOn && !IsDestroyed && (_parent?.ActiveInTree ?? !IsDormant);
        if (active == ActiveInTree)
            return;
        ActiveInTree = active;

        using (var components = Snapshot<Component>.Of(_components))
            foreach (var component in components.Items)
                component.Refresh();
        using var children = Snapshot<Node>.Of(_children);
        foreach (var child in children.Items)
            child.Refresh();
    }
}
