/*
 * Answers requests to see guilds, and changes a guild's texts. Register also maintains properties
 * of the role itself: it sets them up for new roles, clamps stored times on entry, zeroes the
 * daily counters on a new day, and notes when a member leaves. The Tell methods each build flat
 * messages in which only the order of values tells them apart. The Change methods store a text
 * only after it has passed its checks, and answer in either case.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildBook;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>What players see of their own and other guilds: numbers, texts, profiles and the log.</summary>
internal sealed class GuildHouse : IFeature
{
    /// <summary>
    /// TellNumbers sends these in this order with three values each, so the five entries make 15
    /// values.
    /// </summary>
    private static readonly GuildNumType[] s_numbers =
    [
        GuildNumType.GUILD_NUM_CAPITAL, GuildNumType.GUILD_NUM_ANDINGDU, GuildNumType.GUILD_NUM_FANRONGDU,
        GuildNumType.GUILD_NUM_XINGDONGLI, GuildNumType.GUILD_NUM_JIANKANDU,
    ];

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static role =>
        {
            SyncGuild(role);
            foreach (string count in DailyCounters)
                role.Set(count, 0);
            // Written as long values, the type with which the entering step below reads them.
            role.Set(ObjPropDefine.QuitGuildDate, 0L);
            role.Set(ObjPropDefine.OneKeyJoinTime, 0L);
        });
        features.OnEntering(static role =>
        {
            SyncGuild(role);
            foreach (string time in (ReadOnlySpan<string>)[ObjPropDefine.QuitGuildDate, ObjPropDefine.OneKeyJoinTime])
                role.Set(time, role.World.ClampTime(role.Get(time, 0L)));
        });
        features.OnNewDay(static role =>
        {
            // Only the counters start again. The times of quitting and joining must outlast the
            // day.
            foreach (string count in DailyCounters)
                role.Set(count, 0);
        });
        features.OnLeaving(static role =>
        {
            // GuildPeople.SecondsAway measures absence from this time, and so decides whether a
            // vote against the master may start.
            if (Of(role)?.Member(role) is { } member)
                member.Seen = role.World.UnixTime;
        });

        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_GUILD_INFO, static (player, _) => TellOverview(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_GET_GUILD_SYSMBOL, static (player, request) =>
        {
            // An unknown name gets no answer here, unlike in TellProfile, which shows a notice.
            if (Find(player.World, request.Text()) is { } guild)
                Send(player, SCGuildMsg.SC_GUILD_GUILD_SYSMBOL, guild.Icon, new WideStr(guild.ShortName));
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_GET_OTHER_GUILD_INFO,
            static (player, request) => TellProfile(player, request.Text()));
        // From here on, handlers receive the player's guild. Those above don't, so they look one
        // up themselves.
        On(features, CSGuildMsg.CS_GUILD_GET_GUILD_NUM, static (player, guild, _) => TellNumbers(player, guild));
        On(features, CSGuildMsg.CS_GUILD_LOG, static (player, guild, request) => TellLog(player, guild, request.Int()));
        On(features, CSGuildMsg.CS_GUILD_NOTICE, ChangeNotice, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_DECLARATION, ChangeDeclaration, GuildPosition.VICE_MASTER);
        On(features, CSGuildMsg.CS_GUILD_CHANGE_SHORT_NAME, ChangeShortName, GuildPosition.VICE_MASTER);
    }

    /// <summary>
    /// A counter added here is zeroed both for new roles and on each new day.
    /// </summary>
    private static string[] DailyCounters => [ObjPropDefine.GuildDonateTimes, ObjPropDefine.PropGuildWelfare, ObjPropDefine.DailyDrinkTimes,
        ObjPropDefine.UsedKidnapNum, ObjPropDefine.GuildBossTimes];

    /// <summary>Each number comes with its type and its limit.</summary>
    internal static void TellNumbers(Player player, Guild? guild) => Send(
        player, SCGuildMsg.SC_GUILD_GUILD_NUM_INFO,
        [.. s_numbers.SelectMany(number => (object[])[number, guild?.Of(number) ?? 0, guild?.MaxOf(player.World, number) ?? 0])]);

    /// <summary>
    /// The list pattern accepts exactly one UTF-16 unit. "A" passes, while "", "AB" and " " fail,
    /// and so does a character that needs a surrogate pair, because its length is two.
    /// </summary>
    internal static bool IsShortName(string name) =>
        name is [var letter] && !char.IsSurrogate(letter) && !char.IsWhiteSpace(letter) && !char.IsControl(letter);

    /// <summary>Players without a guild get empty values.</summary>
    private static void TellOverview(Player player)
    {
        GameWorld world = player.World;
        Guild? guild = Of(player);
        // With an empty guild, the message keeps its number of values. Capacity and rank are taken
        // from the real guild instead, and are 0 without one.
        Guild shown = guild ?? new Guild();
        Send(player, SCGuildMsg.SC_GUILD_GUILD_INFO,
            new WideStr(shown.Name), new WideStr(shown.MasterName(world)), shown.Level, shown.Size, guild?.Capacity ?? 0,
            new WideStr(shown.Notice), shown.Members.Sum(static member => member.Contribution), shown.Applicants.Count,
            player.Get(ObjPropDefine.PropGuildPosition, 0), guild is null ? 0 : RankOf(world, guild), new WideStr(shown.Declaration),
            shown.Power(world), 0, shown.PeaceUntil, shown.Expelled);
        TellNumbers(player, guild);
        GuildBuildings.TellBuildings(player, shown);
        // Officers get this even when nobody waits, with false as the value.
        if (guild?.Member(player) is { IsOfficer: true })
            Send(player, SCGuildMsg.SC_GUILD_NEW_APPLY, guild.Applicants.Count > 0);
    }

    private static void TellProfile(Player player, string name)
    {
        GameWorld world = player.World;
        if (Find(world, name) is not { } guild)
        {
            Notices.Show(player, "guild_gone");
            return;
        }
        // There can be two deputies, but the profile has room for one name, so the first one found
        // is shown.
        string deputy = guild.Roles(world).FirstOrDefault(role => guild.Member(role)!.Post == GuildPosition.VICE_MASTER)?.Name ?? "";
        // The number of buildings precedes their pairs of key and level, since a reader couldn't
        // tell otherwise where the pairs end. The rank is one lower than in TellOverview: 1 goes
        // out as 0.
        Send(player, SCGuildMsg.SC_GUILD_OTHER_GUILD_INFO,
        [
            new WideStr(guild.Name), guild.Nation, guild.Of(GuildNumType.GUILD_NUM_FANRONGDU), guild.Of(GuildNumType.GUILD_NUM_CAPITAL),
            guild.Size, new WideStr(guild.MasterName(world)), new WideStr(deputy), new WideStr(guild.Declaration), guild.Capacity,
            GuildWars.CityWars.CityOf(player.World, guild), .. GuildWars.GuildFlags.PointsOf(player.World, guild), guild.Buildings.Count,
            .. guild.Buildings.SelectMany(static building => (object[])[building.Key, building.Value.Level]), guild.Power(world),
            RankOf(world, guild) - 1, guild.Of(GuildNumType.GUILD_NUM_XINGDONGLI), guild.Of(GuildNumType.GUILD_NUM_JIANKANDU),
        ]);
    }

    private static void TellLog(Player player, Guild guild, int kind)
    {
        // A negative kind selects the whole log, any other only entries of exactly that type.
        GuildEntry[] entries = [.. guild.Log.Where(entry => kind < 0 || (int)entry.Type == kind)];
        // The count comes first, then three values for each entry, so two entries make seven
        // values.
        Send(player, SCGuildMsg.SC_GUILD_LOG,
            [entries.Length, .. entries.SelectMany(static entry => (object[])[entry.Type, entry.Time, new WideStr(entry.Content)])]);
    }

    private static void ChangeNotice(Player player, Guild guild, Request request)
    {
        string text = request.Text();
        // An empty text is refused with the same notice as one that is too long. The answer
        // carries the stored notice, so after a refusal the client receives the old text.
        bool isValid = text.Length is > 0 and <= Limits.GuildNoticeLength;
        if (isValid)
            guild.Notice = text;
        else
            Notices.Show(player, "guild_text_too_long", Limits.GuildNoticeLength);
        Send(player, SCGuildMsg.SC_GUILD_NOTICE_RESULT, isValid, new WideStr(guild.Notice));
    }

    private static void ChangeDeclaration(Player player, Guild guild, Request request)
    {
        string text = request.Text();
        bool isValid = text.Length is > 0 and <= Limits.GuildDeclarationLength;
        if (!isValid)
            Notices.Show(player, "guild_text_too_long", Limits.GuildDeclarationLength);
        // The order of the operands matters: an invalid text costs nothing, and a valid one is
        // stored only if the payment succeeds.
        bool isDone = isValid && Purse.Change(player, Currency.Gold, -player.World.Constant("GuildDeclarationCost"));
        if (isDone)
        {
            guild.Declaration = text;
            guild.SendToMembers(player.World, SCGuildMsg.SC_GUILD_DECLARATION_BROADCAST, new WideStr(player.Name));
        }
        Send(player, SCGuildMsg.SC_GUILD_DECLARATION_RESULT, isDone, new WideStr(guild.Declaration));
    }

    private static void ChangeShortName(Player player, Guild guild, Request request)
    {
        string name = request.Text();
        bool isValid = IsShortName(name);
        if (isValid)
        {
            guild.ShortName = name;
            // The name belongs to the whole guild, so all its roles are synchronized, not just the
            // one who changed it.
            foreach (Player role in guild.Roles(player.World))
                SyncGuild(role);
        }
        Send(player, SCGuildMsg.SS_GUILD_CHANGE_GUILD_SYSMBOL, isValid);
    }
}
