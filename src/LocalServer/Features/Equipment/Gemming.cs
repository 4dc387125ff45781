using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine.C2S_JEWEL_SubMsg;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>Gems are set into slots and taken out again, and several make a better one.</summary>
internal sealed class Gemming : IFeature
{
    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, C2S_JEWEL_SUBMSG_INLAY, SetIn);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, C2S_JEWEL_SUBMSG_DISMANTLE, TakeOut);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, C2S_JEWEL_SUBMSG_COMPOSE, Compose);
        features.OnCount(PacksOf);
    }

    /// <summary>Each kind of gem has its place in a slot. The gem that is there comes back into the bag.</summary>
    private static void SetIn(Player player, Request request)
    {
        Item? stack = Bag.At(player, request.Int());
        EquipSlot? slot = EquipSlot.Find(player, request.Int());
        int place = request.Int();
        TableSource tables = player.World.Tables;
        if (stack is null || slot is null || tables.Get<JewelData>().Find(Bag.IdOf(stack)) is not { } gem || gem.iLimitLevel > player.Level
            || PlaceOf(tables, gem, slot.Number) != place || !IsOpen(player, slot.Number, place))
            return;
        string old = slot.Gem(place), spent = $"{gem.strID}:1";
        if (old == gem.strID || (old.Length > 0 && !Bag.HasRoomAfter(player, spent, old, 1))
            || Price.Pay(player, Currency.Copper, gem.iMountCost, spent) != Payment.Done)
            return;
        if (old.Length > 0)
            Bag.Add(player, old, 1);
        slot.SetGem(place, gem.strID);
    }

    private static void TakeOut(Player player, Request request)
    {
        EquipSlot? slot = EquipSlot.Find(player, request.Int());
        int place = request.Int();
        if (slot is null || place is < 1 or > EquipSlot.Gems || player.World.Tables.Get<JewelData>().Find(slot.Gem(place)) is not { } gem
            || !Bag.HasRoomAfter(player, "", gem.strID, 1) || Price.Pay(player, Currency.Copper, gem.iExtirpateCost) != Payment.Done)
            return;
        slot.SetGem(place, "");
        Bag.Add(player, gem.strID, 1);
    }

    /// <summary>Takes gems of the kind that together are worth what comes out.</summary>
    private static void Compose(Player player, Request request)
    {
        JewelItemInfo[] gems = [.. player.World.Tables.Get<JewelData>().GetAll()];
        JewelItemInfo? wanted = ByIndex(request.Int());
        int count = request.Int();
        (JewelItemInfo? Gem, int Count)[] given =
            [.. Enumerable.Range(0, Math.Clamp(request.Int(), 0, gems.Length)).Select(_ => (ByIndex(request.Int()), request.Int()))];
        if (wanted is null || count is < 1 or > Limits.ComposedAtOnce
            || !Array.TrueForAll(given, part => part is { Gem: { } gem, Count: > 0 and <= Limits.ComposedAtOnce * Limits.ComposedAtOnce }
                && gem.iItemType == wanted.iItemType && gem.iLevel < wanted.iLevel)
            || given.Sum(part => (long)part.Gem!.PointValue * part.Count) != (long)wanted.PointValue * count)
            return;
        string price = string.Join(',',
            given.GroupBy(part => part.Gem!.strID).Select(part => $"{part.Key}:{part.Sum(some => some.Count)}"));
        if (!Bag.HasRoomAfter(player, price, wanted.strID, count)
            || Price.Pay(player, Currency.Copper, (long)wanted.iUpMoney * count, price) != Payment.Done)
            return;
        Bag.Add(player, wanted.strID, count);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_JEWEL_INLAY, 1, wanted.strID, count);

        JewelItemInfo? ByIndex(int index) => Array.Find(gems, gem => gem.Index == index);
    }

    private static int PlaceOf(TableSource tables, JewelItemInfo gem, int slot)
        => tables.Get<JewelUsePosData>().Find(gem.iItemType) is { } row
            ? row.UseJewelPosList.ElementAtOrDefault(row.UseEquipPosList.IndexOf(slot))
            : 0;

    private static bool IsOpen(Player player, int slot, int place) => player.World.Tables.Get<GemLockData>().GetAll()
        .Any(row => row.EquipIndex == slot && row.GemIndex == place && row.UnLockLevel <= player.Level);

    private static IEnumerable<PropPackNew> PacksOf(Player player)
    {
        TableSource tables = player.World.Tables;
        return from slot in EquipSlot.All(player)
               from place in Enumerable.Range(1, EquipSlot.Gems)
               where slot.Gem(place).Length > 0
               select tables.Get<JewelBasePackData>().Find(TemplateUtilTools.NumberIn(slot.Gem(place))) into pack
               where pack is not null
               select pack;
    }
}
