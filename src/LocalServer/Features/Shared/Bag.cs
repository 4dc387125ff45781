using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>The player's bag, and the temporary bag for items that don't fit into it and for prizes.</summary>
public sealed class Bag : IFeature
{
    private const int Capacity = 100;
    private const int InitialLockedSlots = 60;

    /// <summary>The text for a player without enough room.</summary>
    internal const string FullText = "sys_bag_full";

    private static readonly int[] s_movableContainers = [RoleEquipDataViewId, VIEWPORT_ITEM_BOX];

    private static readonly (string Id, int Count)[] s_startItems =
    [
        ("Item1010001", 20), ("Item1010002", 5), ("Item2010001", 60), ("Item6010001", 1), ("Item3110001", 30), ("Jewel20101", 6),
        ("Jewel20201", 3),
        ("Soul1101", 2), ("Item8040001", 10), ("Item2020001", 10),
    ];

    public void Register(FeatureTable features)
    {
        features.OnNewRole(GiveStartItems);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, Move);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE, (player, _) => Arrange(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_SELL, Sell);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_UNLOCK, Unlock);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, TakeFromTemporaryBag);
        features.OnCommand("fill", "fill Equip1101001 fills the bag and the temporary bag with this item",
            static (player, words) =>
            {
                foreach (Container bag in (Container[])[Of(player), player.Container(VIEWPORT_ITEM_TEMPBOX)])
                {
                    while (Add(player, bag, words[0], 1, 0))
                    {
                    }
                }
                return $"Both bags of {player.Name} are full.";
            });
    }

    /// <summary>Adds items to the bag. Adds none and returns false if they don't all fit.</summary>
    public static bool Add(Player player, string id, int count, int quality = 0)
    {
        if (!Add(player, Of(player), id, count, quality))
            return false;
        player.World.Features.ItemGained(player, id, count);
        return true;
    }

    /// <summary>
    /// Gives items to a player. If they don't all fit into the bag, they go into the temporary bag, or else are sent as a letter. Money
    /// goes into the purse.
    /// </summary>
    public static void Give(Player player, string id, int count, int quality = 0)
    {
        if (Purse.CurrencyNamed(id) is { } currency)
            Purse.Gain(player, count, currency);
        else if (count > 0 && !Add(player, id, count, quality) && !Add(player, player.Container(VIEWPORT_ITEM_TEMPBOX), id, count, quality))
            Letters.Send(player, "letter_award", awards: $"{id}:{count}");
    }

    /// <summary>Gives everything in a list such as "Item1010001:5,CapitalCopper:300".</summary>
    public static void Give(Player player, string items)
    {
        foreach (var (id, count) in TemplateUtilTools.FormatKeyNumber(items, [','], [':']))
            Give(player, id, count);
    }

    /// <summary>As <see cref="Give(Player, string)"/>, for prizes of a draw: items go into the temporary bag first.</summary>
    public static void GiveToTemporaryBag(Player player, string items)
    {
        foreach (var (id, count) in TemplateUtilTools.FormatKeyNumber(items, [','], [':']))
        {
            if (Purse.CurrencyNamed(id) is not null || !Add(player, player.Container(VIEWPORT_ITEM_TEMPBOX), id, count, 0))
                Give(player, id, count);
        }
    }

    /// <summary>The number of free slots in both bags.</summary>
    public static int FreeSlotCount(Player player) => CountFreeSlots(Of(player)) + CountFreeSlots(player.Container(VIEWPORT_ITEM_TEMPBOX));

    /// <summary>Whether everything in a list fits into the two bags. Check this before taking a price or counting a turn.</summary>
    /// <param name="spent">A list of the items that leave the bag at the same time and make room.</param>
    /// <param name="notice">The text for a player without enough room; null shows none.</param>
    public static bool CanGive(Player player, string items, string spent = "", string? notice = FullText)
    {
        Container bag = Of(player), temporaryBag = player.Container(VIEWPORT_ITEM_TEMPBOX);
        int freeSlots = CountFreeSlots(bag) + CountFreedSlots(player, spent), freeInTemporaryBag = CountFreeSlots(temporaryBag);
        foreach (var (id, count) in TemplateUtilTools.FormatKeyNumber(items, [','], [':']))
        {
            if (Purse.CurrencyNamed(id) is not null || FindRow(player, id) is not { } row)
                continue;
            if (CountSlotsFor(bag, row, count) is var neededSlots && neededSlots <= freeSlots)
                freeSlots -= neededSlots;
            else
                freeInTemporaryBag -= CountSlotsFor(temporaryBag, row, count);
        }
        if (freeInTemporaryBag < 0 && notice is not null)
            Notices.Show(player, notice);
        return freeInTemporaryBag >= 0;
    }

    /// <summary>Whether this many items fit into the bag.</summary>
    public static bool HasRoom(Player player, string id, int count) => FindRow(player, id) is { } row && HasRoom(Of(player), row, count);

    /// <summary>
    /// Whether new items fit into the bag if other items there are used up for them. If there isn't enough room, the player is told.
    /// </summary>
    /// <param name="spent">The used items, as "id:count,id:count".</param>
    public static bool HasRoomAfter(Player player, string spent, string id, int count) =>
        HasRoomAfter(player, CountFreedSlots(player, spent), id, count);

    /// <inheritdoc cref="HasRoomAfter(Player, string, string, int)"/>
    /// <param name="freedSlots">The number of slots that the used items leave empty.</param>
    public static bool HasRoomAfter(Player player, int freedSlots, string id, int count)
    {
        if (FindRow(player, id) is { } row && CountSlotsFor(Of(player), row, count) <= CountFreeSlots(Of(player)) + freedSlots)
            return true;
        Notices.Show(player, FullText);
        return false;
    }

    /// <summary>The item in a slot of the bag, or null.</summary>
    public static Item? ItemAt(Player player, int slot) => Of(player)[slot];

    /// <summary>Takes items of a kind out of the bag, or nothing if there are too few.</summary>
    public static bool TakeItems(Player player, string id, int count)
    {
        if (count <= 0 || CountOf(player, id) < count)
        {
            Refusals.NoteMissingItem(player, id);
            return false;
        }
        foreach ((Item stack, int taken) in Choose(player, id, count).ToArray())
            TakeFromStack(stack, taken);
        return true;
    }

    /// <summary>
    /// The stacks from which to take this many items of a kind, and how many from each. If there are fewer, all of them.
    /// </summary>
    /// <param name="isBound">Chooses only bound or only unbound items; null chooses both.</param>
    public static IEnumerable<(Item Stack, int Count)> Choose(Player player, string id, int count, bool? isBound = null)
    {
        foreach (Item stack in Of(player).Items
            .Where(item => IdOf(item) == id && (isBound is null || item.Get("BindStatus", 0) != 0 == isBound)))
        {
            int taken = Math.Min(count, AmountOf(stack));
            if (taken > 0)
                yield return (stack, taken);
            count -= taken;
        }
    }

    /// <summary>The number of items of a kind in the bag.</summary>
    public static int CountOf(Player player, string id) => Of(player).Items.Where(item => IdOf(item) == id).Sum(AmountOf);

    /// <summary>The item in the bag with this unique id, or null.</summary>
    public static Item? Find(Player player, string uniqueId) =>
        Of(player).Items.FirstOrDefault(item => item.Get("UniqueID", "") == uniqueId);

    /// <summary>Takes this many items off a stack. It must have them.</summary>
    public static void TakeFromStack(Item stack, int count)
    {
        if (AmountOf(stack) == count)
            stack.Container!.Remove(stack.Slot);
        else
            stack.Set("Amount", AmountOf(stack) - count);
    }

    public static string IdOf(Item item) => item.Get(ObjPropDefine.PropConfig, "");

    public static int AmountOf(Item item) => item.Get("Amount", 0);

    /// <summary>The row of an item in its table, or null.</summary>
    public static ItemInfo? FindRow(Player player, string id)
    {
        TableSource tables = player.World.Tables;
        return tables.Get<ItemClientData>().Find(id) ?? tables.Get<JewelData>().Find(id) ?? tables.Get<EnchantingData>().Find(id)
            ?? tables.Get<BianstoneData>().Find(id) ?? (ItemInfo?)tables.Get<EquipClientData>().GetEquipItemInfo(id);
    }

    public static (string Property, object Value)[] NewItemProperties(string id, int count, int quality) =>
    [
        (ObjPropDefine.PropConfig, id), ("Amount", count), ("ColorLevel", quality), ("BindStatus", 0),
        ("UniqueID", $"{Random.Shared.NextInt64():x16}{Random.Shared.NextInt64():x16}"),
        ("AddPackage", 0), ("ModifyAddPackage", ""), ("AddPackageModify", ""), ("SpecialPackage", ""), ("EquipStarLevel", 0),
    ];

    private static Container Of(Player player) => player.Container(VIEWPORT_ITEM_BOX, Capacity);

    private static void GiveStartItems(Player player)
    {
        Container bag = Of(player);
        bag.Set("Capacity", Capacity);
        bag.Set("LockedSize", InitialLockedSlots);
        foreach ((string id, int count) in s_startItems)
            Add(player, bag, id, count, 0);

        Container temporaryBag = player.Container(VIEWPORT_ITEM_TEMPBOX, player.World.Tables.Get<TempBagData>().GetAll()[0].numMax);
        temporaryBag.Set("Capacity", temporaryBag.Capacity);
        temporaryBag.Set("LockedSize", 0);
    }

    /// <summary>Adds nothing if not everything fits.</summary>
    /// <param name="quality">Only for equipment. Other items have the quality of their row.</param>
    private static bool Add(Player player, Container bag, string id, int count, int quality)
    {
        if (count <= 0 || FindRow(player, id) is not { } row || !HasRoom(bag, row, count))
            return false;
        if (row is EquipItemInfo piece)
        {
            for (; count > 0; count--)
                bag.Put(FreeSlot(bag), PieceAttributes.NewPieceProperties(player, piece, quality));
            return true;
        }
        int maxAmount = MaxAmountOf(row);
        foreach (Item stack in StacksWithRoom(bag, row))
        {
            int added = Math.Min(count, maxAmount - AmountOf(stack));
            if (added > 0)
                stack.Set("Amount", AmountOf(stack) + added);
            count -= added;
        }
        for (; count > 0; count -= maxAmount)
            bag.Put(FreeSlot(bag), NewItemProperties(id, Math.Min(count, maxAmount), row.iColorLevel));
        return true;
    }

    /// <summary>The number of slots that become free when these items are taken.</summary>
    private static int CountFreedSlots(Player player, string spent) => TemplateUtilTools.FormatKeyNumber(spent, [','], [':'])
        .Sum(entry => Choose(player, entry.Key, entry.Value).Count(static chosen => chosen.Count == AmountOf(chosen.Stack)));

    private static bool HasRoom(Container bag, ItemInfo row, int count) => CountSlotsFor(bag, row, count) <= CountFreeSlots(bag);

    /// <summary>The number of free slots that these items need, after they have filled the stacks with room.</summary>
    private static int CountSlotsFor(Container bag, ItemInfo row, int count)
    {
        int maxAmount = MaxAmountOf(row), freeAmount = StacksWithRoom(bag, row).Sum(stack => maxAmount - AmountOf(stack));
        return (int)((Math.Max(0L, (long)count - freeAmount) + maxAmount - 1) / maxAmount);
    }

    private static int MaxAmountOf(ItemInfo row) => Math.Max(1, row.iMaxAmount);

    private static Item[] StacksWithRoom(Container bag, ItemInfo row)
        => [.. bag.Items.Where(item => IdOf(item) == row.strID && item.Get("BindStatus", 0) == 0 && AmountOf(item) < MaxAmountOf(row))];

    private static int CountUnlockedSlots(Container bag) => bag.Capacity - bag.Get("LockedSize", 0);

    private static int CountFreeSlots(Container bag) => CountUnlockedSlots(bag) - bag.Items.Count;

    private static int FreeSlot(Container bag) => bag.FreeSlot() is var slot && slot <= CountUnlockedSlots(bag) ? slot : 0;

    /// <summary>
    /// Moves an item within the bag or the worn equipment, or between them. An item in the target slot comes back in exchange. If it can't,
    /// nothing is moved.
    /// </summary>
    private static void Move(Player player, Request request)
    {
        var (from, slot, to, wantedSlot) = (request.Int(), request.Int(), request.Int(), request.Int());
        if (!s_movableContainers.Contains(from) || !s_movableContainers.Contains(to))
            return;
        Container source = player.Container(from), target = player.Container(to);
        int targetSlot = wantedSlot > 0 ? wantedSlot : FreeSlot(target);
        if (targetSlot == 0 && to == VIEWPORT_ITEM_BOX)
            Notices.Show(player, FullText);
        if (targetSlot < 1 || targetSlot > CountUnlockedSlots(target) || source[slot] is not { } item || target[targetSlot] == item)
            return;
        Item? displaced = target[targetSlot];
        if (to == RoleEquipDataViewId && !WornEquipment.Fits(player, item, targetSlot)
            || displaced is not null && from == RoleEquipDataViewId && !WornEquipment.Fits(player, displaced, slot))
            return;

        source.Move(slot, target, targetSlot);
        foreach ((int container, int changedSlot) in ((int, int)[])[(from, slot), (to, targetSlot)])
            if (container == RoleEquipDataViewId)
                Equipment.Refining.ForgetLocks(player, changedSlot);
        if (from == to)
            return;
        foreach (Item worn in player.Container(RoleEquipDataViewId).Items
            .Where(worn => worn.Get("ColorLevel", 0) >= (int)ItemQuality.Orange))
            worn.Set("BindStatus", 1);
        WornEquipment.UpdateLook(player);
    }

    /// <summary>Joins stacks and closes gaps. Equipment comes first, then the rest, each sorted by type, quality and level.</summary>
    private static void Arrange(Player player)
    {
        Container bag = Of(player);
        foreach (var kind in bag.Items.GroupBy(item => (IdOf(item), item.Get("BindStatus", 0))).ToArray())
            MergeStacks([.. kind], FindRow(player, kind.Key.Item1)?.iMaxAmount ?? 1);
        Item[] order =
        [
            .. from item in bag.Items
               let row = FindRow(player, IdOf(item))
               orderby row?.IsEquip == true ? 0 : 1, row?.iItemType, -item.Get("ColorLevel", 0), -(row?.iLimitLevel ?? 0), IdOf(item)
               select item,
        ];
        for (int slot = 1; slot <= order.Length; slot++)
            bag.Move(order[slot - 1].Slot, bag, slot);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE);
    }

    private static void MergeStacks(Item[] stacks, int maxAmount)
    {
        int target = 0;
        for (int source = stacks.Length - 1; source > target && maxAmount > 1;)
        {
            int moved = Math.Min(maxAmount - AmountOf(stacks[target]), AmountOf(stacks[source]));
            if (moved > 0)
            {
                stacks[target].Set("Amount", AmountOf(stacks[target]) + moved);
                bool isEmpty = AmountOf(stacks[source]) == moved;
                TakeFromStack(stacks[source], moved);
                source -= isEmpty ? 1 : 0;
            }
            else
            {
                target++;
            }
        }
    }

    /// <summary>Sells items for the price in their table.</summary>
    private static void Sell(Player player, Request request)
    {
        var (uniqueId, count) = (request.Text(), request.Int());
        if (Find(player, uniqueId) is not { } item || count <= 0 || count > AmountOf(item)
            || FindRow(player, IdOf(item)) is not { iSellPrice: > 0 } row)
            return;
        TakeFromStack(item, count);
        Purse.Gain(player, (long)count * row.iSellPrice);
    }

    private static void Unlock(Player player, Request request)
    {
        Container bag = Of(player);
        int locked = bag.Get("LockedSize", 0), newLocked = Math.Clamp(bag.Capacity - request.Int(), 0, locked);
        if (newLocked < locked && Purse.PayGold(player, (long)(locked - newLocked) * player.World.Constant("BagUnlockCost")))
            bag.Set("LockedSize", newLocked);
    }

    /// <summary>Moves items from the temporary bag into the bag, as many as fit.</summary>
    private static void TakeFromTemporaryBag(Player player, Request request)
    {
        Container temporaryBag = player.Container(VIEWPORT_ITEM_TEMPBOX);
        Container bag = Of(player);
        int moved = 0;
        while (request.RemainingCount > 0)
        {
            int slot = request.Int();
            if (temporaryBag[slot] is not { } item)
                continue;
            if (FindRow(player, IdOf(item)) is { iMaxAmount: > 1 } && item.Get("BindStatus", 0) == 0
                && Add(player, bag, IdOf(item), AmountOf(item), 0))
                temporaryBag.Remove(slot);
            else if (FreeSlot(bag) is > 0 and var freeSlot)
                temporaryBag.Move(slot, bag, freeSlot);
            else
                continue;
            player.World.Features.ItemGained(player, IdOf(item), AmountOf(item));
            moved++;
        }
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX,
            moved > 0 ? EmToolBoxResult.EM_TOOL_BOX_RESULT_SUCCEED : EmToolBoxResult.EM_TOOL_BOX_RESULT_NO_SPACE, moved);
    }
}
