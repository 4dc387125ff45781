using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Fame;

/// <summary>
/// Titles come by what somebody does and is (<see cref="TitleRules"/>). All that he owns make him stronger; one of
/// them stands over his head.
/// </summary>
public sealed class Titles : IFeature
{
    private const int StateColumn = 1;
    private const int EndColumn = 2;
    private const int New = 1;

    public void Register(FeatureTable features)
    {
        features.OnArriving(End);
        features.OnReady(Look);
        features.OnChange(ObjPropDefine.PropVipLevel, Look);
        features.OnChange(ObjPropDefine.PropNation, static player =>
        {
            End(player);
            Look(player);
        });
        foreach (string news in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility])
            features.OnChange(news, player => Claim(player, features.Ranks));
        features.OnStart(world =>
        {
            foreach (Player role in world.Roles.ToArray())
                Resume(role);
            world.EveryDay(new(0, 0), () => Honour(world, features.Ranks));
        });
        features.OnCount(static player => Owned(player).Rows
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

    /// <summary>Gives a title for good, or until a time has passed. One that he has already lasts so much longer.</summary>
    public static void Give(Player player, int title, TimeSpan? time = null)
    {
        long now = player.World.Seconds, end = time is { } lasts ? now + (long)lasts.TotalSeconds : 0;
        if (Owned(player).Find(0, title) is >= 0 and var row)
            Owned(player).Set(row, EndColumn, end);
        else
            Owned(player).Add(title, New, end, now);
        if (end > 0)
            EndAt(player, end);
        else if (player.World.Tables.Get<TitleListData>().Find(title) is { } about)
            GuildNews.LogEvent(player, GuildLogMemberEventType.GUILD_LOG_MEMBER_EVENT_GET_TITLE, about.nameText);
        Attributes.Count(player);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TITLE, (int)S2C_Title_Sub_Msg.MSG2_SC_TITLE_NOTE_NEW, title);
    }

    /// <summary>Gives him what he has earned meanwhile.</summary>
    internal static void Look(Player player)
    {
        foreach (TitleRule rule in player.World.Rules.Get<TitleRules>().GetAll())
        {
            if (rule.Leads.Length == 0 && Owned(player).Find(0, rule.Id) < 0 && Deserves(player, rule))
                Give(player, rule.Id);
        }
    }

    private static Record Owned(Player player) => player.Record(DataViewRecordNameDefine.TitleRecordName);

    private static bool Deserves(Player player, TitleRule rule) =>
        (rule.Achievement == 0 || Achievements.HasReached(player, rule.Achievement))
            && player.Get(ObjPropDefine.PropVipLevel, 0) >= rule.Vip
            && (rule.Nation == 0 || (player.Nation == rule.Nation && Nations.Citizens.HasChosen(player)));

    private static void Honour(GameWorld world, Ranks ranks)
    {
        foreach (TitleRule rule in world.Rules.Get<TitleRules>().GetAll().Where(static rule => rule.Leads.Length > 0))
        {
            if (ranks.Of(world, rule.Leads) is [var best, ..])
                Give(best, rule.Id, TimeSpan.FromDays(1));
        }
    }

    /// <summary>Who overtakes the first in a list needn't wait for midnight.</summary>
    private static void Claim(Player player, Ranks ranks)
    {
        foreach (TitleRule rule in player.World.Rules.Get<TitleRules>().GetAll())
        {
            if (rule.Leads.Length > 0 && Owned(player).Find(0, rule.Id) < 0
                && ranks.Of(player.World, rule.Leads) is [var best, ..] && best == player)
                Give(player, rule.Id, TimeSpan.FromDays(1));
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

    private static void EndAt(Player player, long time) => player.World.At(DateTimeOffset.FromUnixTimeSeconds(time), () => End(player));

    /// <summary>Appointments end with the server that made them.</summary>
    private static void Resume(Player player)
    {
        End(player);
        foreach (object[] title in Owned(player).Rows.Where(static row => (long)row[EndColumn] > 0))
            EndAt(player, (long)title[EndColumn]);
    }

    /// <summary>Takes back what has had its time, and what only the other nation wears.</summary>
    private static void End(Player player)
    {
        Record owned = Owned(player);
        int had = owned.Count;
        for (int row = had - 1; row >= 0; row--)
        {
            int title = owned.Get<int>(row, 0);
            if ((owned.Get<long>(row, EndColumn) is > 0 and var end && end <= player.World.Seconds) || IsForeign(player, title))
            {
                TakeOff(player, title);
                owned.RemoveAt(row);
            }
        }
        if (owned.Count < had)
            Attributes.Count(player);
    }

    /// <summary>Clients don't list it, so he couldn't take it off.</summary>
    private static bool IsForeign(Player player, int title) =>
        player.World.Tables.Get<TitleListData>().Find(title) is { nation: not 0 } about && about.nation != player.Nation;
}
