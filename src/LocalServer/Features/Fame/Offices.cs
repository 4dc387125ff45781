/*
 * Stores a peerage level on each player and lets the player raise it one step at a time by
 * request, for merit and with enough battle ability. The level selects a row of RankClientData,
 * which supplies the attributes, the price of the next step and the wage. Each new day copies the
 * level into PropDailyWageID, and claiming the wage sets that back to 0.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Fame;

/// <summary>The peerage: players with enough merit and power rise rank by rank, and get a daily wage.</summary>
internal sealed class Offices : IFeature
{
    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropPeerageLevel, 0);
            player.Set(ObjPropDefine.PropDailyWageID, 0);
            player.Set(ObjPropDefine.WageRate, 0f);
        });
        // Overwrites the mark instead of adding to it, so an unclaimed wage is lost, and a
        // promotion raises the wage only from the next day.
        features.OnNewDay(static player => player.Set(ObjPropDefine.PropDailyWageID, LevelOf(player)));
        features.AddAttributes(static player =>
            Row(player, LevelOf(player)) is { } rank && player.World.Tables.Get<PeeragePropData>().Find(rank.PropPack) is { } pack
                ? [pack]
                : []);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE, CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_UPGRADE, static (player, _) =>
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_PUBLIC_OFFICE, (int)RaiseRank(player), 0, 0));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_PUBLIC_OFFICE, CSPublicOfficeMsg.C2S_PEERAGE_SUBMSG_RECEIVE_WAGE,
            static (player, _) => PayWage(player));
        features.Rankings.Add(RankDefine.PEERAGE_RANK, LevelOf);
    }

    private static int LevelOf(Player player) => player.Get(ObjPropDefine.PropPeerageLevel, 0);

    private static RankClient? Row(Player player, int level) => player.World.Tables.Get<RankClientData>().Find(level);

    private static SCPublicOfficeMsg RaiseRank(Player player)
    {
        int level = LevelOf(player);
        // The row of the current level holds the price of leaving it: going from 2 to 3 reads row
        // 2, and row 3 only has to exist.
        if (!Functions.IsUnlocked(player, "Peerage") || Row(player, level) is not { } rank || Row(player, level + 1) is null)
            return SCPublicOfficeMsg.SC_PUBLIC_OFFICE_MAX;
        if (player.Get(ObjPropDefine.PropHighestBattleAbility, 0) < rank.HighestBA)
            return SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_2;
        // Comes after the other checks because it takes the merit.
        if (!Purse.Change(player, Currency.Merit, -rank.Contrib))
            return SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_3;
        player.Set(ObjPropDefine.PropPeerageLevel, level + 1);
        Attributes.Recalculate(player);
        return SCPublicOfficeMsg.SC_PUBLIC_OFFICE_UPGRADE_RES_STRING_1;
    }

    private static void PayWage(Player player)
    {
        // The mark is cleared only once the award is given, so a failed claim can be repeated.
        if (Row(player, player.Get(ObjPropDefine.PropDailyWageID, 0)) is { Lv: > 0 } rank
            && Awards.TryGive(player, rank.awardItem.Trim(',')))
            player.Set(ObjPropDefine.PropDailyWageID, 0);
    }
}
