using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Reddot;

/// <summary>
/// A red dot. It shows if the player can do something at its button (<see cref="ShouldShow"/>), or if a dot below it shows. Most derived
/// classes set their parent with <see cref="RedDotAttribute"/>. They listen in <see cref="SetListeners"/> to everything that can change the
/// result. Such a change only marks the dot, and <see cref="RedPointTiperManager"/> updates a few marked dots in each frame.
/// </summary>
/// <param name="kind">The kind by which windows find the dot.</param>
/// <param name="funcType">The dot is hidden while this function is locked.</param>
/// <param name="addsPower">Whether <see cref="RedPointTiperManager.powerTipDic"/> may contain the kind.</param>
public abstract class RPTTreeNode(Kind kind = Kind.None, FuncType funcType = FuncType.None, bool addsPower = false) : IListener
{
    private RPTTreeNode?[] _children = [];
    private Action<int, bool>? _showChild;
    private Action<bool>? _show;

    /// <summary>Whether the dot has been removed. Its listeners then end.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>The dot's index below its parent.</summary>
    public int Index { get; private set; }

    /// <summary>Whether the dot shows for a reason of its own, and not only because of the dots below it.</summary>
    public bool IsRedItself { get; private set; }

    /// <summary>The function to which the dot leads.</summary>
    public FuncType Function => funcType;

    public RPTTreeNode? Parent { get; private set; }

    public Kind RedPointType => addsPower ? kind : Kind.None;

    /// <summary>Whether the dot is marked for an update.</summary>
    public bool NeedsUpdate { get; internal set; }

    public IEnumerable<RPTTreeNode> Children => _children.OfType<RPTTreeNode>();

    /// <summary>Whether the dot shows. Setting it always tells the window and the parent.</summary>
    public bool ShowRed
    {
        get;
        set
        {
            field = value;
            RedPointTiperManager.SetPowerTip(RedPointType);
            Parent?.OnEffectByChild(this);
            _show?.Invoke(value);
        }
    }

    /// <summary>The number by which windows distinguish dots of the same kind.</summary>
    protected virtual int KindIndex => Index;

    protected static PackageDataView Items => Instance.Get<PackageDataView>()!;

    /// <summary>Starts the dot and all dots below it.</summary>
    public void Init(RPTTreeNode? parent, int index)
    {
        (Parent, Index) = (parent, index);
        foreach (var (type, childIndex) in RedDotAttribute.ChildrenOf(GetType()))
            AddChild((RPTTreeNode)Activator.CreateInstance(type)!, childIndex);
        RedPointTiperManager.RegistRedPointTipper(kind, this, KindIndex);
        if (ObjectManager.mRole is not { } role)
            return;
        OnInit(role);
        UpdateOn(role.Get<Functions>().Changed);
        SetListeners(role);
        ForceRefresh();
    }

    /// <summary>Removes the dot and all dots below it.</summary>
    public void Release()
    {
        (HasEnded, Parent, _showChild, _show) = (true, null, null, null);
        RedPointTiperManager.UnRegistRedPointTipper(kind, KindIndex);
        foreach (RPTTreeNode child in Children)
            child.Release();
    }

    /// <summary>The dot at an index below this one, or null.</summary>
    public T? GetChild<T>(int childIndex) where T : RPTTreeNode => _children.ElementAtOrDefault(childIndex) as T;

    /// <summary>Marks the dot for an update. Further calls before the update do nothing.</summary>
    public void ForceRefresh()
    {
        if (!NeedsUpdate && !HasEnded)
            RedPointTiperManager.AddTask(this);
    }

    /// <param name="showChild">Called with the index and state of each dot directly below this one, now and after each change. Null
    /// ends the calls.</param>
    public void SetPanelAction(Action<int, bool>? showChild)
    {
        _showChild = showChild;
        ForceRefreshAllChild();
    }

    /// <param name="show">Called with the state of this dot, now and after each change. Null ends the calls.</param>
    public void SetMinePanelAction(Action<bool>? show)
    {
        _show = show;
        show?.Invoke(ShowRed);
    }

    /// <summary>Tells the window the state of all dots directly below this one.</summary>
    public void ForceRefreshAllChild()
    {
        foreach (RPTTreeNode? child in _children)
        {
            if (child != null)
                _showChild?.Invoke(child.Index, child.ShowRed);
        }
    }

    internal void Evaluate()
    {
        bool isOpen = ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(funcType, false) == true;
        IsRedItself = isOpen && ShouldShow(ObjectManager.mRole!);
        ShowRed = IsRedItself || (isOpen && Array.Exists(_children, static child => child is { ShowRed: true }));
    }

    /// <summary>Adds dots below this one that have no <see cref="RedDotAttribute"/>.</summary>
    protected virtual void OnInit(CRoleObject role) { }

    /// <summary>
    /// Listen here to everything that <see cref="ShouldShow"/> reads, with <c>UpdateOn</c>. The listeners are removed together with the
    /// dot.
    /// </summary>
    protected virtual void SetListeners(CRoleObject role) { }

    /// <summary>Whether the player can do something here.</summary>
    protected virtual bool ShouldShow(CRoleObject role) => false;

    protected virtual void OnEffectByChild(RPTTreeNode child)
    {
        _showChild?.Invoke(child.Index, child.ShowRed);
        ForceRefresh();
    }

    /// <summary>Adds a dot at an index below this one. If there is one already, it is removed.</summary>
    protected void AddChild(RPTTreeNode child, int childIndex)
    {
        if (childIndex < 0)
        {
            LogSystem.LogError($"{GetType().Name} has no place {childIndex} for {child.GetType().Name}");
            return;
        }
        if (childIndex >= _children.Length)
            Array.Resize(ref _children, childIndex + 1);
        _children[childIndex]?.Release();
        _children[childIndex] = child;
        child.Init(this, childIndex);
    }

    protected void UpdateOn<T>(Listeners<T> changes) => changes.Add(this, OnChange);

    protected void UpdateOn<T>(Listeners<T> changes, Func<T, bool> isRelevant) => changes.Add(this, value =>
    {
        if (!NeedsUpdate && isRelevant(value))
            ForceRefresh();
    });

    /// <summary>Updates the dot when relevant items in the bag change.</summary>
    protected void UpdateOnItems(Func<ItemInfo, bool> isRelevant) =>
        UpdateOn(RedPointTiperManager.ChangedItems, items => items.Any(isRelevant));

    private void OnChange<T>(T change) => ForceRefresh();
}
