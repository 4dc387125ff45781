using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>
/// Who belongs to which nation. Everybody is of the first one until he is asked; whoever hasn't answered is asked again each time he comes.
/// The honour that people earn in a week pulls their nation forward.
/// </summary>
public sealed class Citizens : IFeature
{
    private const int AnyNation = 3;
    private const int Percent = 100;

    /// <summary>What both nations have from the start of a week, so that the first honour doesn't pull everything over.</summary>
    private const int Ground = 2000;
    private const int HonourOfTraveller = 6;

    /// <summary>Whoever stays so long where the question has opened has seen it.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(1);

    private sealed class Papers
    {
        public bool HasChosen { get; set; }

        /// <summary>The honour in his purse when it was last looked at.</summary>
        public long Purse { get; set; }
    }

    private sealed class Question
    {
        /// <summary>He has seen it since he came, and didn't answer.</summary>
        public bool WasSeen { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.CurCampValue, player.Traveller is { } row ? row.Level * HonourOfTraveller : 0);
            player.Set(ObjPropDefine.VoteNum, 0);
        });
        features.OnStart(static world => world.EveryDay(TimeOnly.MinValue, () => BeginWeek(world)));
        features.OnChange(DataViewRecordNameDefine.MoneyDataRecordId, CountHonour);
        features.OnChange(ObjPropDefine.PropLevel, Ask);
        features.OnArriving(static player => player.State<Question>().WasSeen = false);
        features.OnReady(static player =>
        {
            if (!player.State<Question>().WasSeen)
                Ask(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SELECT_CAMP, static (player, _) =>
        {
            if (!MayChoose(player))
                Notices.Tell(player, "nation_too_young", player.World.Constant("CampLevel"));
            Ask(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, static (player, request) => Choose(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_VALUE, static (player, _) =>
        {
            Tell(player, S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_VALUE, [2, .. Shares(nation => nation.Honour + Ground, player.World)
                .SelectMany(static share => (object[])[share.Id, share.Percent])]);

            // He looks at his nation. Once he has closed its window, he can say whether it is the right one.
            Ask(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_SELECT, static (player, _) =>
        {
            NoteOpening(player);
            Tell(player, S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_SELECT,
                [2, .. Shares(nation => nation.People(player.World).Count(), player.World)
                    .SelectMany(static share => (object[])[share.Id, 1, share.Percent])]);
        });
    }

    /// <summary>Travellers have always known where they belong.</summary>
    public static bool HasChosen(Player role) => role.Traveller is not null || role.Notes<Papers>().HasChosen;

    public static void Tell(Player player, S2C_Nation_SubMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION, [about, .. values]);

    /// <summary>
    /// Lets somebody belong to the other nation, with all that follows: no office, no candidacy, no guild. Who leads a guild of others has
    /// to hand it over first; who is alone in his takes it along.
    /// </summary>
    public static bool Change(Player player, int nation)
    {
        if (nation == player.Nation)
            return true;

        // There it says for whom he fights.
        if (player.Scene?.Run is Battle)
        {
            Notices.Tell(player, "nation_not_in_battle");
            return false;
        }
        if (GuildBook.Of(player) is { } guild)
        {
            if (guild.Size == 1)
            {
                guild.Nation = nation;
            }
            else if (guild.Member(player)?.Post == GuildPosition.MASTER)
            {
                Notices.Tell(player, "guild_master_stays");
                return false;
            }
            else
            {
                GuildBook.RemoveMember(player.World, guild, player.Uid);
                GuildHall.RemoveFormerMember(player);
            }
        }
        Nation before = Nation.Of(player);
        if (Nation.PostOf(player) is > 0 and var post)
            before.Appoint(player.World, post, null);
        before.Candidates.RemoveAll(candidate => candidate.Uid == player.Uid);
        player.Set(ObjPropDefine.PropNation, nation);
        return true;
    }

    /// <summary>
    /// From Monday on all honour counts anew, also when nobody has run the server for longer, and for whoever is away: elections compare
    /// what people have earned in the same week.
    /// </summary>
    internal static void BeginWeek(GameWorld world)
    {
        foreach (Nation nation in Nation.All(world).Where(nation => nation.Week != world.Week))
        {
            (nation.Honour, nation.Week) = (0, world.Week);
            foreach (Player player in world.Roles.Where(role => role.Traveller is null && Nation.Of(role) == nation))
                player.Set(ObjPropDefine.CurCampValue, 0);
        }
    }

    private static (int Id, float Percent)[] Shares(Func<Nation, long> weigh, GameWorld world)
    {
        long[] weights = [.. Nation.All(world).Select(weigh)];
        float first = weights.Sum() == 0 ? 0 : MathF.Round((float)Percent * weights[0] / weights.Sum(), 1);
        return [(Nation.First, first), (Nation.Last, weights.Sum() == 0 ? 0 : MathF.Round(Percent - first, 1))];
    }

    /// <summary>Only what comes in counts; spending takes nothing from the nation.</summary>
    private static void CountHonour(Player player)
    {
        Papers papers = player.Notes<Papers>();
        long now = Purse.Of(player, Currency.Camp), gain = now - papers.Purse;
        papers.Purse = now;
        if (gain <= 0)
            return;
        player.Set(ObjPropDefine.CurCampValue, player.Get(ObjPropDefine.CurCampValue, 0) + (int)gain);
        Nation.Of(player).Honour += gain;
    }

    /// <summary>Not in the middle of something else, nor in jail.</summary>
    private static void Ask(Player player)
    {
        if (MayChoose(player) && player is { SeesOthers: true, Scene.Run: null, IsDead: false } && !Prison.Yard.Holds(player))
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP);
    }

    /// <summary>
    /// The window wants to know the shares as it opens. Before that the question may have waited long, for the end of a fight or of other
    /// news, and it doesn't follow him into the next scene.
    /// </summary>
    private static void NoteOpening(Player player)
    {
        var scene = player.Scene;
        player.World.At(player.World.Now + s_patience, () =>
        {
            if (player.Scene == scene)
                player.State<Question>().WasSeen = true;
        });
    }

    private static bool MayChoose(Player player) => !HasChosen(player) && player.Level >= player.World.Constant("CampLevel");

    private static void Choose(Player player, int nation)
    {
        if (HasChosen(player))
            TellNation(player);
        if (!MayChoose(player) || nation is < Nation.First or > AnyNation)
            return;
        if (nation == AnyNation)
            nation = Nation.All(player.World).MinBy(one => one.People(player.World).Count())!.Id;
        bool isNew = nation != player.Nation;
        if (!Change(player, nation))
            return;
        player.Notes<Papers>().HasChosen = true;
        Quests.Deeds.Measure(player);
        Fame.Titles.Look(player);
        if (!isNew)
            TellNation(player);
        Invite(player);
        WeekTasks.Give(player);
        Elections.TellPeriod(player);
        Presents.Tell(player);
    }

    /// <summary>The window waits to hear it, also from him who stays where he was.</summary>
    private static void TellNation(Player player) => player.TellSelf(ServerMessages.Property(player, ObjPropDefine.PropNation));

    /// <summary>A guild of his nation would like to have him.</summary>
    private static void Invite(Player player) => player.World.After(TimeSpan.FromSeconds(12), () =>
    {
        if (player.IsPlayed && player.Guild.Length == 0
            && GuildBook.All(player.World).FirstOrDefault(guild => guild.Nation == player.Nation
                && guild.Master(player.World) is { Traveller: not null } && GuildBook.GuildRefusal(guild, player) is null) is { } host)
            host.Master(player.World)!.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, player.Name);
    });
}
