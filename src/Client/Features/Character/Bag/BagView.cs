/*
 * Mirrors one of the server's bags on the client. The view callbacks first write the size or the
 * item and then raise Changed, so listeners can read the new state; REMOVE_BEFORE is the exception
 * and comes while the item is still present. FetchPackData turns a server object into an entry of
 * mPackItems, on which the look-ups, counts and HasRoomFor work. Look-ups hand out the stored
 * entries themselves, not copies. Subclasses supply the view id and can extend Clear for state of
 * their own.
 */
using Orrin.Client.Records;
using Orrin.Framework.Objects;

namespace Orrin.Client.Features.Character;

/// <summary>A bag of the player: its items by slot, from 1. Look-ups search the slots in this order.</summary>
public abstract class BagView(int viewId) : DataViewListener(viewId)
{
    /// <summary>Raised when the bag or an item in it changes. The bag outlives the role.</summary>
    public Listeners<BagChange> Changed { get; } = new();

    public readonly SortedDictionary<int, PackDataViewBaseItem> mPackItems = [];

    /// <summary>
    /// Created on first use, because an initializer could not pass this bag to it.
    /// </summary>
    public PackageDataViewItem packageViewProp => field ??= new PackageDataViewItem(this);

    public PackDataViewBaseItem? GetPackItemByIndex(int iIndex) => mPackItems.GetValueOrDefault(iIndex);

    public PackDataViewBaseItem? GetPackItemByUID(string uid) => mPackItems.Values.FirstOrDefault(item => item.uniqueId == uid);

    /// <summary>The first free slot before the last item. 0 if there is none, which leaves the choice to the server.</summary>
    public int GetFreeBagPos() => Enumerable.Range(1, Math.Clamp(packageViewProp.Unlocked, 0, mPackItems.Count))
        .FirstOrDefault(slot => !mPackItems.ContainsKey(slot));

    public int GetPackItemCountByItemId(string itemid) => CountOf(GetListByItemId(itemid));

    public int GetBindPackItemCountByItemId(string itemid) => CountOf(GetListByItemId(itemid).Where(item => item.bLock));

    public int GetUnBindPackItemCountByItemId(string itemid) => CountOf(GetListByItemId(itemid).Where(item => !item.bLock));

    /// <summary>Whether the unbound stacks and the free slots have room for this many more of an item.</summary>
    public bool HasRoomFor(ItemInfo item, int count)
    {
        // A maximum below 1 counts as one item per slot.
        int maxStack = Math.Max(1, item.iMaxAmount);
        long roomOnStacks = GetListByItemId(item.strID)
            .Where(static stack => !stack.bLock)
            .Sum(stack => Math.Max(0L, maxStack - stack.StackNumber));
        // For a maximum of 99, unbound stacks of 90 and 99 and one free slot, the room is 9 + 0 +
        // 99 = 108, so 108 more fit and 109 don't. The sum is a long so that large stacks can't
        // overflow it. A negative free count, as before the bag is known, adds nothing.
        return roomOnStacks + (Math.Max(0L, packageViewProp.FreePackBoxCount) * maxStack) >= count;
    }

    /// <summary>The stacks of one item.</summary>
    public List<PackDataViewBaseItem> GetListByItemId(string itemId) =>
        [.. mPackItems.Values.Where(item => item.itemInfo!.strID == itemId)];

    /// <inheritdoc cref="GetListByItemId"/>
    public List<PackDataViewBaseItem> GetCertainKindOfItemsByItemID(string itemID) => GetListByItemId(itemID);

    /// <summary>The items of an <see cref="ItemInfoType"/> by their unique ids.</summary>
    public DictionaryEx<string, PackDataViewBaseItem> GetCertainKindOfItems(ItemInfoType type)
        => ByUniqueId(mPackItems.Values.Where(item => item.itemInfo!.itemType == (int)type));

    public int GetKindOfItemsCount(ItemInfoType type) => CountOf(GetCertainKindOfItems(type).Values);

    /// <summary>The number of items in these stacks, at most <see cref="int.MaxValue"/>.</summary>
    public static int CountOf(IEnumerable<PackDataViewBaseItem> stacks) =>
        int.CreateSaturating(stacks.Sum(static item => (long)item.StackNumber));

    /// <summary>
    /// A capacity of -1 marks the bag as unknown, which FastUse.IsBagNearlyFull checks before it
    /// compares the free slots. Subscriptions to Changed stay.
    /// </summary>
    public virtual void Clear()
    {
        (packageViewProp.mCapactity, packageViewProp.mLockedGrid) = (-1, 0);
        mPackItems.Clear();
    }

    public override void on_create_view(IGameView view)
    {
        Clear();
        ReadSize(view);
        RaiseChanged(UpdataType.CREATE);
    }

    public override void on_delete_view()
    {
        Clear();
        RaiseChanged(UpdataType.DELETE);
    }

    public override void on_view_property(IGameView view)
    {
        ReadSize(view);
        RaiseChanged(UpdataType.PROPERTY);
    }

    public override void on_view_addObject(IGameObject obj, int index)
    {
        FetchPackData(obj, index);
        RaiseChanged(UpdataType.ADD, index);
    }

    public override void on_view_removeObject(IGameObject obj, int index)
    {
        if (!mPackItems.ContainsKey(index))
            return;
        // Raised before the removal so that listeners can still find the item by its slot; FastUse
        // withdraws its offer here. The later REMOVE is the one at which the free slots are
        // already counted without the item.
        RaiseChanged(UpdataType.REMOVE_BEFORE, index);
        mPackItems.Remove(index);
        RaiseChanged(UpdataType.REMOVE, index);
    }

    protected override void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
        FetchPackData(obj, index);
        RaiseChanged(UpdataType.CHANAGE, index, strName);
    }

    protected override void on_view_object_table_new_row(IGameObject obj, int index, GameTable table, int nRow)
    {
        // An item's random attributes arrive as rows of their own table, so the item is read
        // again; rows of other tables don't affect it.
        if (table.GetName() != RandomAttributes.Table)
            return;
        FetchPackData(obj, index);
        RaiseChanged(UpdataType.ADD, index);
    }

    protected static DictionaryEx<string, PackDataViewBaseItem> ByUniqueId(IEnumerable<PackDataViewBaseItem> items)
    {
        var map = new DictionaryEx<string, PackDataViewBaseItem>();
        // If two items share a unique id, the one in the lower slot is kept.
        foreach (PackDataViewBaseItem item in items)
            map.TryAdd(item.uniqueId, item);
        return map;
    }

    private void ReadSize(IGameView view)
        => (packageViewProp.mCapactity, packageViewProp.mLockedGrid) = (view.Int("Capacity"), view.Int("LockedSize"));

    private void FetchPackData(IGameObject obj, int index)
    {
        // An unknown item id leaves the slot as it was. The callers still raise their event, so a
        // listener must expect GetPackItemByIndex to return null.
        if (ContainerItems.ReadItemInfo(obj) is not { } itemInfo)
            return;

        // An existing entry is updated in place, so offers that already refer to it see the new
        // values and can still be matched by reference.
        PackDataViewBaseItem item = mPackItems.GetValueOrDefault(index) ?? new PackDataViewBaseItem();
        item.index = index;
        item.uniqueId = itemInfo.uniqueId;
        item.stackNumber = obj.Int("Amount");
        item.itemInfo = itemInfo;
        item.bLock = obj.Int("BindStatus") == 1;
        item.bTrade = !item.bLock && Bag.CheckTradable(itemInfo.strID, itemInfo.iColorLevel, itemInfo.IsEquip);
        item.level = obj.Int("Level");
        item.bianStoneExp = obj.Int("SaveExp");
        item.packageDic = RandomAttributes.Read(obj);
        // Comes last because the stone's power is calculated from the entry itself, which needs
        // the values set above.
        item.battleAbility = itemInfo is EquipItemInfo equip ? UtilsProp.GetSelfEquipBattleAbility(equip)
            : itemInfo.IsBianStone ? UtilsProp.GetPackageBianStonePower(item) : 0;
        mPackItems[index] = item;
    }

    private void RaiseChanged(UpdataType type, int index = 0, string name = "") => Changed.Raise(new(type, index, name));
}
