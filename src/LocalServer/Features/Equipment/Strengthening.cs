using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>Strengthens slots for copper and stones. Players who reach certain levels in all slots get additional attributes.</summary>
internal sealed class Strengthening : IFeature
{
    private const string Stone = "Item2010001";

    /// <summary>Requests a single step. Other requests are for up to <see cref="MaxSteps"/> steps.</summary>
    private const int OnceRequest = 0;

    private const int MaxSteps = 5;
    private const double LuckyChance = 0.1;

    public void Register(FeatureTable features)
    {
        features.On(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, Strengthen);
        features.OnEntering(UpdateSuit);
        features.OnChanged(EquStrengthenRecordId, UpdateSuit);
        features.OnChanged(EquStrengthenRecordId, Attributes.Recalculate);
        features.AddAttributes(PacksOf);
    }

    /// <summary>Whether the player wears equipment, and all its slots have the highest level.</summary>
    public static bool IsFinished(Player player)
        => EquipSlot.All(player).ToArray() is { Length: > 0 } slots
            && Array.TrueForAll(slots, slot => player.World.Tables.Get<EquipStrengthenData>().Find(slot.Level + 1) is null);

    private static void Strengthen(Player player, Request request)
    {
        bool isOnce = request.Int() == OnceRequest;
        if (EquipSlot.Find(player, request.Int()) is not { } slot)
            return;
        int first = slot.Level + 1, steps = 0, lucky = 0;
        for (int gained = StrengthenOnce(slot, first); gained > 0;
            gained = isOnce || steps == MaxSteps ? 0 : StrengthenOnce(slot, first + steps))
        {
            steps++;
            lucky += gained - 1;
        }

        if (steps > 0)
            DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_STRENGTHEN_EQUIP);
        if (steps > 0 && isOnce)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STRENTHEN, lucky + 1);
        else if (steps > 0)
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_STRENTHEN, steps, lucky);
    }

    /// <summary>
    /// Raises the slot by one level, or by two with luck. Returns the levels gained: 0 at the limit, or if the player can't pay. Clients
    /// have shown the price of up to five steps, so a lucky step doesn't raise the price of the next ones.
    /// </summary>
    /// <param name="pricedLevel">The level whose price the player pays.</param>
    private static int StrengthenOnce(EquipSlot slot, int pricedLevel)
    {
        TableSource tables = slot.Player.World.Tables;
        var caps = tables.Get<BuildStrLevelConfigData>();
        if (!caps.CanStrenEquip(slot.Info.iLimitLevel, slot.Quality, slot.Level)
            || tables.Get<EquipStrengthenData>().Find(slot.Level + 1) is null
            || tables.Get<EquipStrengthenData>().Find(pricedLevel) is not { } step)
        {
            Refusals.Note(slot.Player, "Equip_Tip7");
            return 0;
        }
        if (Price.Pay(slot.Player, Currency.Copper, step.Money, $"{Stone}:{step.Material}") != Payment.Done)
            return 0;
        bool isLucky = Random.Shared.NextDouble() < LuckyChance && caps.CanStrenEquip(slot.Info.iLimitLevel, slot.Quality, slot.Level + 1);
        int gained = isLucky ? 2 : 1;
        slot.Level += gained;
        return gained;
    }

    private static void UpdateSuit(Player player)
    {
        Record slots = player.Record(EquStrengthenRecordId);
        int lowest = slots.Count == 0 ? 0 : Enumerable.Range(0, slots.Count).Min(row => slots.Get<int>(row, 1));
        player.Set(ObjPropDefine.StrenSuitPkg, player.World.Tables.Get<EquipStrengthenSuitData>().GetAll()
            .Where(suit => suit.StrLowerLvl <= lowest).MaxBy(suit => suit.StrLowerLvl)?.StrActivePkg ?? 0);
    }

    private static IEnumerable<PropPackNew> PacksOf(Player player)
    {
        var packs = player.World.Tables.Get<EquipStrengthenPackData>();
        foreach (EquipSlot slot in EquipSlot.All(player))
        {
            if (packs.StepOf(Bag.IdOf(slot.Piece)) is { } pack)
                yield return pack.Times(slot.Level);
        }
        if (packs.Find(player.Get(ObjPropDefine.StrenSuitPkg, 0)) is { } suit)
            yield return suit;
    }
}
