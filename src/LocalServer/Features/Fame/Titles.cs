using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Fame;

/// <summary>
/// Players get titles by the conditions in <see cref="TitleRules"/>, and can show one of them over their head. All titles of a player add
/// attributes.
/// </summary>
public sealed class Titles : IFeature
{
    private const int StateColumn = 1;
    private const int EndColumn = 2;
    private const int NewState = 1;

    /// <summary>Longer than a day, so that a leader's title is renewed at midnight before it expires.</summary>
    private static readonly TimeSpan s_leaderDuration = new(24, 1, 0);

    public void Register(FeatureTable features)
    {
        features.OnEntering(RemoveInvalid);
        features.OnSceneLoaded(GiveEarned);
        features.OnChanged(ObjPropDefine.PropVipLevel, GiveEarned);
        features.OnChanged(ObjPropDefine.PropNation, static player =>
        {
            RemoveInvalid(player);
            GiveEarned(player);
        });
        foreach (string property in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility])
            features.OnChanged(property, player => GiveToNewLeader(player, features.Rankings));
        features.OnStart(world =>
        {
            foreach (Player role in world.Roles.ToArray())
                RestartTimers(role);
            world.EveryDay(new(0, 0), () => GiveToLeaders(world, features.Rankings));
        });
        features.AddAttributes(static player => Owned(player).Rows
            .Select(row => player.World.Tables.Get<TitleListData>().Find((int)row[0]) is { } title
                ? player.World.Tables.Get<TitleBasePackData>().Find(title.packageID)
                : null)
            .OfType<PropPackNew>());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TITLE, C2S_Title_Sub_Msg.MSG2_CS_TITLE_OPERATE_USE,
            static (player, request) => Wear(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TITLE, C2S_Title_Sub_Msg.MSG2_CS_TITLE_OPERATE_REMOVE,
            static (player, request) => TakeOff(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TITLE, C2S_Title_Sub_Msg.MSG2_CS_TITLE_OPERATE_CLEARNEW, static (player, request) =>
        {
            if (Owned(player).Find(0, request.Int()) is >= 0 and var row)
                Owned(player).Set(row, StateColumn, 0);
        });
    }

    /// <summary>Gives a title, for good or for some time. If the player has it already, the new time replaces the old one.</summary>
    public static void Give(Player player, int title, TimeSpan? duration = null)
    {
        long now = player.World.UnixTime, end = duration is { } lasts ? now + (long)lasts.TotalSeconds : 0;
        if (Owned(player).Find(0, title) is >= 0 and var row)
            Owned(player).Set(row, EndColumn, end);
        else
            Owned(player).Add(title, NewState, end, now);
        if (end > 0)
            StartTimer(player, end);
        else if (player.World.Tables.Get<TitleListData>().Find(title) is { } info)
            GuildNews.LogEvent(player, GuildLogMemberEventType.GUILD_LOG_MEMBER_EVENT_GET_TITLE, info.nameText);
        Attributes.Recalculate(player);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TITLE, (int)S2C_Title_Sub_Msg.MSG2_SC_TITLE_NOTE_NEW, title);
    }

    /// <summary>Gives the player all titles whose conditions are met by now, except those for leading a ranking.</summary>
    internal static void GiveEarned(Player player)
    {
        foreach (TitleRule rule in player.World.Rules.Get<TitleRules>().GetAll())
        {
            if (rule.Leads.Length == 0 && Owned(player).Find(0, rule.Id) < 0 && MeetsConditions(player, rule))
                Give(player, rule.Id);
        }
    }

    private static Record Owned(Player player) => player.Record(DataViewRecordNameDefine.TitleRecordName);

    private static bool MeetsConditions(Player player, TitleRule rule) =>
        (rule.Achievement == 0 || Achievements.HasReached(player, rule.Achievement))
            && player.Get(ObjPropDefine.PropVipLevel, 0) >= rule.Vip
            && (rule.Nation == 0 || (player.Nation == rule.Nation && Nations.Citizens.HasChosen(player)));

    private static void GiveToLeaders(GameWorld world, Rankings ranks)
    {
        foreach (TitleRule rule in world.Rules.Get<TitleRules>().GetAll().Where(static rule => rule.Leads.Length > 0))
        {
            if (ranks.RolesIn(world, rule.Leads) is [var best, ..])
                Give(best, rule.Id, s_leaderDuration);
        }
    }

    /// <summary>A new leader of a ranking doesn't have to wait for midnight.</summary>
    private static void GiveToNewLeader(Player player, Rankings ranks)
    {
        foreach (TitleRule rule in player.World.Rules.Get<TitleRules>().GetAll())
        {
            if (rule.Leads.Length > 0 && Owned(player).Find(0, rule.Id) < 0
                && ranks.RolesIn(player.World, rule.Leads) is [var best, ..] && best == player)
                Give(player, rule.Id, s_leaderDuration);
        }
    }

    private static void Wear(Player player, int title)
    {
        if (Owned(player).Find(0, title) < 0)
            return;
        player.Set(ObjPropDefine.PropCurTitle, title);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TITLE, (int)S2C_Title_Sub_Msg.MSG2_SC_TITLE_OPERATE_USE);
    }

    private static void TakeOff(Player player, int title)
    {
        if (player.Get(ObjPropDefine.PropCurTitle, 0) != title)
            return;
        player.Set(ObjPropDefine.PropCurTitle, 0);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TITLE, (int)S2C_Title_Sub_Msg.MSG2_SC_TITLE_OPERATE_REMOVE);
    }

    private static void StartTimer(Player player, long time) =>
        player.World.At(DateTimeOffset.FromUnixTimeSeconds(time), () => RemoveInvalid(player));

    /// <summary>Timers don't survive a restart of the server.</summary>
    private static void RestartTimers(Player player)
    {
        RemoveInvalid(player);
        foreach (object[] title in Owned(player).Rows.Where(static row => (long)row[EndColumn] > 0))
            StartTimer(player, (long)title[EndColumn]);
    }

    /// <summary>Removes expired titles, and those that belong to the other nation.</summary>
    private static void RemoveInvalid(Player player)
    {
        Record owned = Owned(player);
        int had = owned.Count;
        for (int row = had - 1; row >= 0; row--)
        {
            int title = owned.Get<int>(row, 0);
            if ((owned.Get<long>(row, EndColumn) is > 0 and var end && end <= player.World.UnixTime) || IsForeign(player, title))
            {
                TakeOff(player, title);
                owned.RemoveAt(row);
            }
        }
        if (owned.Count < had)
            Attributes.Recalculate(player);
    }

    /// <summary>Whether a title is only for the other nation. Clients don't list it then, so the player couldn't take it off.</summary>
    private static bool IsForeign(Player player, int title) =>
        player.World.Tables.Get<TitleListData>().Find(title) is { nation: not 0 } info && info.nation != player.Nation;
}
