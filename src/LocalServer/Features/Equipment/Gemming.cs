/*
 * Puts gems into the sockets of equipment slots, takes them out, and turns lower gems into higher
 * ones. The tables decide which socket a kind of gem fits and from which player level a socket is
 * open. Each request is checked in full, then for bag room, and Price.Pay comes last, so a refused
 * request takes nothing. A socket stores only the gem's id, from which PacksOf finds the
 * attributes that the gem adds.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine.C2S_JEWEL_SubMsg;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>Inserts gems into slots, removes them, and composes better gems from several.</summary>
internal sealed class Gemming : IFeature
{
    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, C2S_JEWEL_SUBMSG_INLAY, InsertGem);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, C2S_JEWEL_SUBMSG_DISMANTLE, RemoveGem);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, C2S_JEWEL_SUBMSG_COMPOSE, ComposeGems);
        features.AddAttributes(PacksOf);
    }

    /// <summary>Each kind of gem has its own socket. The gem that was there returns to the bag.</summary>
    private static void InsertGem(Player player, Request request)
    {
        // The three values must be read in this order: place in the bag, slot number, socket.
        Item? stack = Bag.ItemAt(player, request.Int());
        EquipSlot? slot = EquipSlot.Find(player, request.Int());
        int socket = request.Int();
        TableSource tables = player.World.Tables;
        if (stack is null || slot is null || tables.Get<JewelData>().Find(Bag.IdOf(stack)) is not { } gem || gem.iLimitLevel > player.Level
            || SocketOf(tables, gem, slot.Number) != socket || !IsOpen(player, slot.Number, socket))
            return;
        // The old id is read before SetGem overwrites it, since that gem has to go back to the
        // bag.
        string old = slot.Gem(socket), spent = $"{gem.strID}:1";
        // Putting in the same gem again is refused, so it costs nothing. Room is needed only if an
        // old gem returns, and the new gem that leaves the bag is counted in. Pay takes the new
        // gem by its id.
        if (old == gem.strID || (old.Length > 0 && !Bag.HasRoomAfter(player, spent, old, 1))
            || Price.Pay(player, Currency.Copper, gem.iMountCost, spent) != Payment.Done)
            return;
        if (old.Length > 0)
            Bag.Add(player, old, 1);
        slot.SetGem(socket, gem.strID);
    }

    /// <summary>
    /// The socket's range is checked before the slot is asked for its gem. A socket whose content
    /// has no row in JewelData ends the request before the price is taken.
    /// </summary>
    private static void RemoveGem(Player player, Request request)
    {
        EquipSlot? slot = EquipSlot.Find(player, request.Int());
        int socket = request.Int();
        if (slot is null || socket is < 1 or > EquipSlot.GemSockets
            || player.World.Tables.Get<JewelData>().Find(slot.Gem(socket)) is not { } gem
            || !Bag.HasRoomAfter(player, "", gem.strID, 1) || Price.Pay(player, Currency.Copper, gem.iExtirpateCost) != Payment.Done)
            return;
        slot.SetGem(socket, "");
        Bag.Add(player, gem.strID, 1);
    }

    /// <summary>Takes lower gems of the same kind whose total value equals that of the new ones.</summary>
    private static void ComposeGems(Player player, Request request)
    {
        JewelItemInfo[] gems = [.. player.World.Tables.Get<JewelData>().GetAll()];
        JewelItemInfo? wanted = ByIndex(request.Int());
        // After the count come the number of materials and then an index and a count for each.
        // That number is limited to the number of known gems, which bounds the reading however
        // large the sent value is. The list is built at once, so the values are read in order.
        int count = request.Int();
        (JewelItemInfo? Gem, int Count)[] materials =
            [.. Enumerable.Range(0, Math.Clamp(request.Int(), 0, gems.Length)).Select(_ => (ByIndex(request.Int()), request.Int()))];
        // Values are compared as long to avoid overflow, and they must match exactly: two new gems
        // worth 9 each need materials worth 18, such as six worth 3. An unknown index gives a null
        // gem, which is refused.
        if (wanted is null || count is < 1 or > Limits.ComposeCount
            || !Array.TrueForAll(materials, part =>
                part is { Gem: { } gem, Count: > 0 and <= Limits.ComposeCount * Limits.ComposeCount }
                && gem.iItemType == wanted.iItemType && gem.iLevel < wanted.iLevel)
            || materials.Sum(part => (long)part.Gem!.PointValue * part.Count) != (long)wanted.PointValue * count)
            return;
        // Grouping merges a gem that was sent more than once, so that Pay checks its total: 2 and
        // then 3 of X become "X:5".
        string price = string.Join(',',
            materials.GroupBy(part => part.Gem!.strID).Select(part => $"{part.Key}:{part.Sum(material => material.Count)}"));
        if (!Bag.HasRoomAfter(player, price, wanted.strID, count)
            || Price.Pay(player, Currency.Copper, (long)wanted.iUpMoney * count, price) != Payment.Done)
            return;
        Bag.Add(player, wanted.strID, count);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_JEWEL_INLAY, 1, wanted.strID, count);

        JewelItemInfo? ByIndex(int index) => Array.Find(gems, gem => gem.Index == index);
    }

    /// <summary>
    /// The two lists of a row belong together by position: with equipment slots 2, 5 and sockets 1,
    /// 3, a gem in slot 5 uses socket 3. A slot that isn't listed has index -1, which gives 0, as
    /// does a missing row.
    /// </summary>
    private static int SocketOf(TableSource tables, JewelItemInfo gem, int slot)
        => tables.Get<JewelUsePosData>().Find(gem.iItemType) is { } row
            ? row.UseJewelPosList.ElementAtOrDefault(row.UseEquipPosList.IndexOf(slot))
            : 0;

    /// <summary>
    /// A socket without a row in GemLockData stays closed at any level.
    /// </summary>
    private static bool IsOpen(Player player, int slot, int socket) => player.World.Tables.Get<GemLockData>().GetAll()
        .Any(row => row.EquipIndex == slot && row.GemIndex == socket && row.UnLockLevel <= player.Level);

    /// <summary>
    /// Sockets count from 1. Gems without a pack for the number in their id add nothing.
    /// </summary>
    private static IEnumerable<PropPackNew> PacksOf(Player player)
    {
        TableSource tables = player.World.Tables;
        return from slot in EquipSlot.All(player)
               from socket in Enumerable.Range(1, EquipSlot.GemSockets)
               where slot.Gem(socket).Length > 0
               select tables.Get<JewelBasePackData>().Find(TemplateUtilTools.NumberIn(slot.Gem(socket))) into pack
               where pack is not null
               select pack;
    }
}
