/*
 * Keeps a player's things in containers with numbered slots and answers the client's requests
 * about them. Register ties each request to a handler, which reads its arguments from the Request
 * in a fixed order. Other features use Add, Give and TakeKind, which share the private Add and
 * Take with the handlers. Slots count from 1 and 0 means that none is free; "LockedSize" holds
 * back the last slots of a container. Money for sales and unlocking goes through Purse.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features;

/// <summary>The player's bag and the temporary one: things can be moved, used, sold and arranged there.</summary>
internal sealed class Bag : IFeature
{
    private const int Capacity = 100;
    /// <summary>
    /// Of 100 slots the last 60 begin locked, so a new role can fill slots 1 to 40.
    /// </summary>
    private const int Locked = 60;

    private static readonly (string Id, int Count)[] Start =
    [
        ("Item1010001", 20), ("Item1010002", 5), ("Item2010001", 60), ("Item6010001", 1), ("Item3110001", 30), ("Jewel20101", 6), ("Jewel20201", 3),
        ("Soul1101", 2), ("Item8040001", 10),
    ];

    /// <summary>
    /// The handlers depend on the header and the sub-message together, since both headers share one
    /// enum of sub-messages.
    /// </summary>
    public void Register(FeatureTable features)
    {
        features.OnNewRole(Fill);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, Move);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE, (player, _) => Arrange(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, Use);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_SELL, Sell);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_UNLOCK, Unlock);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, TakeOut);
    }

    /// <summary>Puts something into the bag, on a stack of its kind if there is one; false when the bag is full.</summary>
    public static bool Add(Player player, string id, int count, int quality = 0) 
    {
        // The features are told of a gain only after the thing is in the bag; a refused one isn't
        // announced.
        if (!Add(Of(player), id, count, quality))
            return false;
        player.World.Features.Gained(player, id, count);
        return true;
    }

    /// <summary>The same for what the player has earned: what doesn't fit waits in the temporary bag.</summary>
    public static void Give(Player player, string id, int count, int quality = 0)
    {
        // The second call is the private overload for a container, so what goes to the temporary
        // bag isn't announced as gained.
        if (!Add(player, id, count, quality))
            Add(player.Container(VIEWPORT_ITEM_TEMPBOX), id, count, quality);
    }

    /// <summary>Whether there is such a thing.</summary>
    public static bool Knows(Player player, string id) => Row(player, id) is not null;

    /// <summary>Takes so many of a kind out of the bag, or nothing if there are fewer.</summary>
    public static bool TakeKind(Player player, string id, int count)
        => Of(player).Items.FirstOrDefault(item => item.Get(ObjPropDefine.PropConfig, "") == id) is { } stack && Take(player, stack.Get("UniqueID", ""), count) is not null;

    /// <summary>The properties of a single item.</summary>
    public static (string Property, object Value)[] Describe(string id, int count, int quality) =>
    [
        (ObjPropDefine.PropConfig, id), ("Amount", count), ("ColorLevel", quality), ("BindStatus", 0), ("UniqueID", Guid.NewGuid().ToString("N")),
        ("AddPackage", 0), ("ModifyAddPackage", ""), ("AddPackageModify", ""), ("SpecialPackage", ""), ("EquipStarLevel", 0),
    ];

    private static Container Of(Player player) => player.Container(VIEWPORT_ITEM_BOX, Capacity);

    /// <summary>
    /// Both containers get their sizes before anything is added, because FreeSlot subtracts
    /// "LockedSize" from the capacity. The things are added without telling the features, so the
    /// first equipment of a role doesn't count as a gain.
    /// </summary>
    private static void Fill(Player player)
    {
        Container bag = Of(player);
        bag.Set("Capacity", Capacity);
        bag.Set("LockedSize", Locked);
        foreach ((string id, int count) in Start)
            Add(bag, id, count, Row(player, id)?.iColorLevel ?? 0);

        // The first row of the table sets the size of the temporary bag, so the table must have at
        // least one row.
        Container rest = player.Container(VIEWPORT_ITEM_TEMPBOX, player.World.Tables.Get<TempBagData>().GetAll()[0].numMax);
        rest.Set("Capacity", rest.Capacity);
        rest.Set("LockedSize", 0);
        Add(rest, "Item2020001", 10, 1);
    }

    private static bool Add(Container bag, string id, int count, int quality)
    {
        // An existing stack grows even when no slot is free, and it keeps its own quality whatever
        // is passed. Ids that begin with "Equip" don't stack, so each addition takes a slot of its
        // own.
        if (bag.Items.FirstOrDefault(item => item.Get(ObjPropDefine.PropConfig, "") == id) is { } stack && !id.StartsWith("Equip", StringComparison.Ordinal))
        {
            stack.Set("Amount", stack.Get("Amount", 0) + count);
            return true;
        }
        int slot = FreeSlot(bag);
        if (slot > 0)
            bag.Put(slot, Describe(id, count, quality));
        return slot > 0;
    }

    /// <summary>
    /// With a capacity of 100 and 60 locked, slot 40 is accepted but 41 becomes 0.
    /// </summary>
    private static int FreeSlot(Container bag) => bag.FreeSlot() is var slot && slot <= bag.Capacity - bag.Get("LockedSize", 0) ? slot : 0;

    private static ItemInfo? Row(Player player, string id)
    {
        TableSource tables = player.World.Tables;
        // The first table that knows the id wins. The cast gives the last operand the common base
        // type, which the chain of different row types needs.
        return tables.Get<ItemClientData>().Find(id) ?? tables.Get<JewelData>().Find(id) ?? tables.Get<EnchantingData>().Find(id)
            ?? (ItemInfo?)tables.Get<EquipClientData>().GetEquipItemInfo(id);
    }

    private static void Move(Player player, Request request)
    {
        // The arguments must be read in this order: source container, slot, target container,
        // wanted slot. A wanted slot of 0 or less leaves the choice to FreeSlot.
        Container source = player.Container(request.Int());
        int slot = request.Int();
        Container target = player.Container(request.Int());
        int wanted = request.Int();
        int free = wanted > 0 ? wanted : FreeSlot(target);
        // && binds more tightly than ||, so Fits is asked only when the target is the worn
        // equipment. It comes after the pattern because it needs the item found there.
        if (free == 0 || source[slot] is not { } item || target.View == RoleEquipDataViewId && !WornEquipment.Fits(player, item, free))
            return;
        source.Move(slot, target, free);
        // Dress runs after the move, for putting on and taking off alike, so that it sees the
        // equipment as it is now.
        if (source.View == RoleEquipDataViewId || target.View == RoleEquipDataViewId)
            WornEquipment.Dress(player);
    }

    /// <summary>Closes the gaps, with things of one kind side by side.</summary>
    private static void Arrange(Player player)
    {
        Container bag = Of(player);
        // The order is copied into an array first, because the moves below change the slots of the
        // bag being listed.
        Item[] order = [.. bag.Items.OrderBy(item => item.Get(ObjPropDefine.PropConfig, ""), StringComparer.Ordinal)];
        // The slot is read from the item at each step, since an earlier move may have changed it.
        // With B in slot 3 and A in slot 5, A goes from 5 to 1 and then B from 3 to 2.
        for (int place = 1; place <= order.Length; place++)
            bag.Move(order[place - 1].Slot, bag, place);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_ARRANGE);
    }

    private static void Use(Player player, Request request)
    {
        // The text is read before the number, as C# evaluates arguments from left to right. The
        // client gets an answer in either case, with the success as its last value.
        bool isUsed = Take(player, request.Text(), request.Int()) != null;
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_USE_ITEM, 0, 0, isUsed);
    }

    private static void Sell(Player player, Request request)
    {
        string uniqueId = request.Text();
        int count = request.Int();
        // Money is paid only if Take succeeded. The cast makes the product a long, so a big stack
        // at a high price doesn't overflow an int; a kind without a row brings 0.
        if (Take(player, uniqueId, count) is { } id)
            Purse.Change(player, Currency.Copper, (long)count * (Row(player, id)?.iSellPrice ?? 0));
    }

    /// <summary>Takes some of a stack out of the bag and tells its kind; null when there aren't so many.</summary>
    private static string? Take(Player player, string uniqueId, int count)
    {
        Container bag = Of(player);
        Item? item = bag.Items.FirstOrDefault(item => item.Get("UniqueID", "") == uniqueId);
        // From a stack of 20, taking 5 leaves 15, taking 20 removes it, and taking 21 gives -1 and
        // is refused. The test for count <= 0 matters as well: a negative count would enlarge the
        // stack.
        int left = (item?.Get("Amount", 0) ?? 0) - count;
        if (item is null || count <= 0 || left < 0)
            return null;
        if (left == 0)
            bag.Remove(item.Slot);
        else
            item.Set("Amount", left);
        // The kind is read after a possible removal, so Remove must leave the item's properties
        // readable.
        return item.Get(ObjPropDefine.PropConfig, "");
    }

    private static void Unlock(Player player, Request request)
    {
        Container bag = Of(player);
        int locked = bag.Get("LockedSize", 0);
        // The request names how many slots shall be open. With 100 slots and 60 locked, 50 leaves
        // 50 locked and charges for 10. Clamping to the present number prevents locking slots
        // again: 30 gives 70, which becomes 60 and costs nothing.
        int wanted = Math.Clamp(bag.Capacity - request.Int(), 0, locked);
        // The price is passed as a negative change, and the slots open only if Purse accepts it.
        if (Purse.Change(player, Currency.Gold, -(locked - wanted) * player.World.Constant("BagUnlockCost")))
            bag.Set("LockedSize", wanted);
    }

    /// <summary>Brings things from the temporary bag into the bag, as many as it holds.</summary>
    private static void TakeOut(Player player, Request request)
    {
        Container rest = player.Container(VIEWPORT_ITEM_TEMPBOX);
        Container bag = Of(player);
        int moved = 0;
        // The request holds a list of slots without a count, so reading goes on until nothing is
        // left. Each pass must read one number, even for a slot that is skipped, or the loop
        // wouldn't end.
        while (request.Left > 0)
        {
            int slot = request.Int();
            // The free slot is sought anew for each thing, because the previous move filled one.
            // The pattern gives free a value only when it is above 0.
            if (rest[slot] is null || FreeSlot(bag) is not (> 0 and var free))
                continue;
            rest.Move(slot, bag, free);
            moved++;
        }
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TOOL_BOX, PackageUpdateType.TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX,
            moved > 0 ? EmToolBoxResult.EM_TOOL_BOX_RESULT_SUCCEED : EmToolBoxResult.EM_TOOL_BOX_RESULT_NO_SPACE, moved);
    }
}
