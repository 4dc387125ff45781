using Orrin.Client.Features.Character;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Reddot;

/// <summary>
/// A red dot. It shines when there is something to do behind it (<see cref="HasWork"/>), or behind one that stands below it. A class for a
/// dot says where it stands with <see cref="RedDotAttribute"/>, and joins in <see cref="SetListeners"/> whatever may change its mind. That
/// only asks for a look; <see cref="RedPointTiperManager"/> looks at a few dots in each frame.
/// </summary>
/// <param name="kind">Under which windows find it.</param>
/// <param name="funcType">While this function of the game is closed, the dot is dark.</param>
/// <param name="addsPower">What it points at would make the role stronger.</param>
public abstract class RPTTreeNode(Kind kind = Kind.None, FuncType funcType = FuncType.None, bool addsPower = false) : IListener
{
    private RPTTreeNode?[] _children = [];
    private Action<int, bool>? _showChild;
    private Action<bool>? _show;

    /// <summary>The tree has gone, and with it all that the dot listened to.</summary>
    public bool HasEnded { get; private set; }

    /// <summary>Its place below its parent.</summary>
    public int Index { get; private set; }

    /// <summary>Something is to do behind this dot itself.</summary>
    public bool IsRedItself { get; private set; }

    /// <summary>The function of the game to which it points.</summary>
    public FuncType Function => funcType;

    public RPTTreeNode? Parent { get; private set; }

    public Kind RedPointType => addsPower ? kind : Kind.None;

    /// <summary>It will be looked at soon.</summary>
    public bool IsWaiting { get; internal set; }

    public IEnumerable<RPTTreeNode> Children => _children.OfType<RPTTreeNode>();

    /// <summary>Whether it shines. Setting it tells the window and the parent, also when it stays the same.</summary>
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

    /// <summary>The number by which windows tell apart dots of one kind.</summary>
    protected virtual int PowerId => Index;

    protected static PackageDataView Items => Instance.Get<PackageDataView>()!;

    /// <summary>Builds the dot and all below it.</summary>
    public void Init(RPTTreeNode? parent, int index)
    {
        (Parent, Index) = (parent, index);
        foreach (var (type, place) in RedDotAttribute.Below(GetType()))
            AddChild((RPTTreeNode)Activator.CreateInstance(type)!, place);
        RedPointTiperManager.RegistRedPointTipper(kind, this, PowerId);
        if (ObjectManager.mRole is not { } role)
            return;
        OnInit(role);
        Follow(role.Get<Functions>().Changed);
        SetListeners(role);
        ForceRefresh();
    }

    /// <summary>Ends the dot and all below it.</summary>
    public void Release()
    {
        (HasEnded, Parent, _showChild, _show) = (true, null, null, null);
        RedPointTiperManager.UnRegistRedPointTipper(kind, PowerId);
        foreach (RPTTreeNode child in Children)
            child.Release();
    }

    /// <summary>The dot in a place below this one, if it is there.</summary>
    public T? GetChild<T>(int place) where T : RPTTreeNode => _children.ElementAtOrDefault(place) as T;

    /// <summary>Asks for a look, soon. Asking often costs no more than asking once.</summary>
    public void ForceRefresh()
    {
        if (!IsWaiting && !HasEnded)
            RedPointTiperManager.AddTask(this);
    }

    /// <param name="showChild">A window's way to show the dots below this one by their places; null ends it.</param>
    public void SetPanelAction(Action<int, bool>? showChild)
    {
        _showChild = showChild;
        ForceRefreshAllChild();
    }

    /// <param name="show">A window's way to show this dot; null ends it.</param>
    public void SetMinePanelAction(Action<bool>? show)
    {
        _show = show;
        show?.Invoke(ShowRed);
    }

    /// <summary>Tells the window of all dots below this one.</summary>
    public void ForceRefreshAllChild()
    {
        foreach (RPTTreeNode? child in _children)
        {
            if (child != null)
                _showChild?.Invoke(child.Index, child.ShowRed);
        }
    }

    /// <summary>Looks whether there is something to do now.</summary>
    internal void Evaluate()
    {
        bool isOpen = ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(funcType, false) == true;
        IsRedItself = isOpen && HasWork(ObjectManager.mRole!);
        ShowRed = IsRedItself || (isOpen && Array.Exists(_children, static child => child is { ShowRed: true }));
    }

    /// <summary>Adds dots that aren't always there.</summary>
    protected virtual void OnInit(CRoleObject role) { }

    /// <summary>Joins all that <see cref="HasWork"/> reads, with <c>Follow</c>. The dot leaves it by itself.</summary>
    protected virtual void SetListeners(CRoleObject role) { }

    /// <summary>Whether the player can do something here.</summary>
    protected virtual bool HasWork(CRoleObject role) => false;

    protected virtual void OnEffectByChild(RPTTreeNode child)
    {
        _showChild?.Invoke(child.Index, child.ShowRed);
        ForceRefresh();
    }

    /// <summary>Puts a new dot into a place; one that stood there goes.</summary>
    protected void AddChild(RPTTreeNode child, int place)
    {
        if (place < 0)
        {
            LogSystem.LogError($"{GetType().Name} has no place {place} for {child.GetType().Name}");
            return;
        }
        if (place >= _children.Length)
            Array.Resize(ref _children, place + 1);
        _children[place]?.Release();
        _children[place] = child;
        child.Init(this, place);
    }

    /// <summary>Looks again at any such news.</summary>
    protected void Follow<T>(Listeners<T> news) => news.Add(this, LookAgain);

    /// <summary>Looks again at news that concern the dot.</summary>
    protected void Follow<T>(Listeners<T> news, Func<T, bool> concerns) => news.Add(this, value =>
    {
        if (!IsWaiting && concerns(value))
            ForceRefresh();
    });

    /// <summary>Looks again when such items come into the bag, change or go.</summary>
    protected void FollowItems(Func<ItemInfo, bool> concerns) => Follow(RedPointTiperManager.ChangedItems, items => items.Any(concerns));

    private void LookAgain<T>(T news) => ForceRefresh();
}
