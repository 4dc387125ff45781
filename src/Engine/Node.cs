namespace Orrin.Engine;

/// <summary>
/// A named place in the tree of the world that carries components and children.
/// This file holds its life: parent, activity, copying and end. Where it stands is in Node.Pose.cs, look-ups are in Node.Find.cs.
/// </summary>
public sealed partial class Node : EngineObject
{
    private readonly List<Node> _children = [];
    private readonly List<Component> _components = [];
    private Node? _parent;
    private bool _active = true;
    private List<object>? _hiders;

    /// <summary>
    /// Makes a node at the top of the current world, or below a parent and on its layer. Below a destroyed one it is destroyed too.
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

    /// <summary>A template: at the top it stands outside the scene, and nothing below it is active.</summary>
    public bool IsDormant { get; }

    public string Tag { get; set; } = "";

    /// <summary>0 to 31; cameras and lights choose by it.</summary>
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

    /// <summary>The node's own flag. Hooks of everything below run inside the assignment.</summary>
    public bool Active
    {
        get => _active;
        set
        {
            _active = value;
            _parent?.NoteChange();
            Refresh();
        }
    }

    /// <summary>Its own flag and those of all above, as long as nobody hides it.</summary>
    public bool ActiveInTree { get; private set; }

    /// <summary>Whether it is active where the one above is.</summary>
    internal bool IsOn => _active && _hiders is not { Count: > 0 };

    /// <summary>Stays when the scene is cleared.</summary>
    public bool KeepsAcrossScenes { get; set; }

    /// <summary>Assigning keeps the placement in the world; <see cref="SetParent"/> can reset it.</summary>
    public Node? Parent
    {
        get => _parent;
        set => SetParent(value);
    }

    public int ChildCount => _children.Count;

    /// <summary>The direct children in order. Changing them during a walk is safe.</summary>
    public NodeChildren Children => new(_children);

    /// <summary>Position among the siblings. Values beyond the ends mean the ends.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings || !siblings.Remove(this))
                return;
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            _parent?.NoteChange();
        }
    }

    internal List<Component> Components => _components;

    /// <summary>Names from the top, for messages.</summary>
    public string Path => _parent is null ? Name : $"{_parent.Path}/{Name}";

    internal override bool HasEnded => IsDestroyed || (_parent is not null && _parent.HasEnded);

    /// <summary>Whether it hangs in the tree, not below a template or something that was destroyed.</summary>
    internal bool IsInScene => !IsDestroyed && (_parent is null ? !IsDormant : _parent.IsInScene);

    /// <summary>Counts whoever has come below it, however deep.</summary>
    internal int Joined { get; private set; }

    private List<Node>? Siblings => _parent?._children ?? (IsDormant ? null : World.Roots);

    /// <summary>Makes a template: a tree that waits outside the scene to be copied.</summary>
    public static Node CreateDormant(string name) => new(name, World.Current, dormant: true);

    private static bool IsGone(Node? node) => !ReferenceEquals(node, null) && node.IsDestroyed;

    public Node GetChild(int index) => _children[index];

    /// <summary>
    /// Keeps it inactive, whatever others do with <see cref="Active"/>, until whoever has hidden it calls <see cref="Unhide"/>.
    /// </summary>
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

    /// <summary>Who goes below a destroyed node goes with it.</summary>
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

        var place = WorldPlacement;
        World.Layout.Hold();
        if (!ReferenceEquals(parent, _parent))
        {
            LeaveSiblings();
            _parent = parent;
            JoinSiblings();
            Area?.Adopt();
        }

        if (keepWorldPlacement)
            WorldPlacement = place;
        else
            ResetLocal();
        World.Layout.Release();
        Refresh();
    }

    /// <summary>Whether the node is the other one or hangs somewhere below it.</summary>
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
    /// A deep copy of the node with everything below it and the stored values of all components, named "X(Clone)".
    /// The whole tree exists before the first hook runs.
    /// </summary>
    public Node Copy(Node? parent = null)
    {
        var copy = NodeCopier.Copy(this);
        copy.Name = Name + "(Clone)";
        copy._parent = parent.OrNull();
        copy.JoinSiblings();
        copy.Area?.Solve();
        copy.Refresh();
        return copy;
    }

    /// <summary>
    /// Takes the node out of the tree: it tests as none at once and its disabled hooks run inside the call. What still hangs below it at
    /// the end of the frame goes with it.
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

    /// <summary>Destroys the node and everything below it inside the call.</summary>
    public void DestroyNow()
    {
        if (!IsDestroyed)
            LeaveSiblings();
        IsDestroyed = true;
        Refresh();
        Free();
    }

    /// <summary>Runs the destroyed hooks of the whole tree.</summary>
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
        NotePart(component, isThere: false);
    }

    /// <summary>An empty node with this one's flags and pose, outside the tree, to be filled by a copy.</summary>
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

    /// <summary>Hangs a component on the node without waking it.</summary>
    internal void Attach(Component component)
    {
        component.Node = this;
        _components.Add(component);
        NotePart(component, isThere: true);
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
        _parent?.NoteChange();
        for (var above = _parent; above is not null; above = above._parent)
            above.Joined++;
    }

    private void LeaveSiblings()
    {
        Siblings?.Remove(this);
        _parent?.NoteChange();
    }

    private void NoteChange()
    {
        if (Area is not null || IsPainted)
            ArrangeWindow();
    }

    /// <summary>
    /// Brings everything below in line with the flags. Hooks may switch, move or destroy nodes, this one included: each step asks anew
    /// what should be, so a nested call leaves nothing to do for the outer one.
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
