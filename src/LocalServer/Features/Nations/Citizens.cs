using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Nations;

/// <summary>
/// The nations of the players. Players belong to the first one until they choose. From a certain level on, they are asked. The honour that
/// players earn in a week counts for their nation.
/// </summary>
public sealed class Citizens : IFeature
{
    private const int AnyNation = 3;
    private const int Percent = 100;

    /// <summary>Added to both nations' honour in the shares, so that the first gains of a week don't change them too much.</summary>
    private const int BaseHonour = 2000;
    private const int TravellerHonourPerLevel = 6;

    /// <summary>A player who stays in the scene for this long after the question's window has opened has seen it.</summary>
    private static readonly TimeSpan s_seenAfter = TimeSpan.FromMinutes(1);

    private sealed class Papers
    {
        public bool HasChosen { get; set; }

        /// <summary>The honour in the player's purse at the last count.</summary>
        public long Purse { get; set; }
    }

    private sealed class NationQuestion
    {
        /// <summary>The player has seen the question since the login.</summary>
        public bool WasSeen { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.CurCampValue, player.Traveller is { } row ? row.Level * TravellerHonourPerLevel : 0);
            player.Set(ObjPropDefine.VoteNum, 0);
        });
        features.OnStart(static world => world.EveryDay(TimeOnly.MinValue, () => StartWeek(world)));
        features.OnChanged(DataViewRecordNameDefine.MoneyDataRecordId, CountHonour);
        features.OnChanged(ObjPropDefine.PropLevel, AskForNation);
        features.OnEntering(static player => player.State<NationQuestion>().WasSeen = false);
        features.OnSceneLoaded(static player =>
        {
            if (!player.State<NationQuestion>().WasSeen)
                AskForNation(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_SELECT_CAMP, static (player, _) =>
        {
            if (!CanChoose(player))
                Notices.Show(player, "nation_too_young", player.World.Constant("CampLevel"));
            AskForNation(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, static (player, request) => ChooseNation(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_VALUE, static (player, _) =>
        {
            Send(player, S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_VALUE, [2, .. Shares(nation => nation.Honour + BaseHonour, player.World)
                .SelectMany(static share => (object[])[share.Id, share.Percent])]);

            // The player is looking at the nation's window. The question appears once that is closed.
            AskForNation(player);
        });
        features.On(CustomHeader.CLIENT_CUSTOMSG_NATION, C2S_Nation_SubMsg.C2S_NATION_SUBMSG_CAMP_SELECT, static (player, _) =>
        {
            MarkSeenLater(player);
            Send(player, S2C_Nation_SubMsg.S2C_NATION_SUBMSG_CAMP_SELECT,
                [2, .. Shares(nation => nation.People(player.World).Count(), player.World)
                    .SelectMany(static share => (object[])[share.Id, 1, share.Percent])]);
        });
    }

    /// <summary>Whether a role has chosen its nation. Travellers always have.</summary>
    public static bool HasChosen(Player role) => role.Traveller is not null || role.Notes<Papers>().HasChosen;

    public static void Send(Player player, S2C_Nation_SubMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_NATION, [message, .. values]);

    /// <summary>
    /// Moves a player to another nation. The player loses the office and the candidacy. A foreign guild without other members moves
    /// along; otherwise the player leaves it, and a master must hand it over first. Before the choice, players can join guilds of both
    /// nations.
    /// </summary>
    public static bool Change(Player player, int nation)
    {
        Guild? foreignGuild = GuildBook.Of(player) is { } own && own.Nation != nation ? own : null;
        if (nation == player.Nation && foreignGuild is null)
            return true;

        // In some battles, the nation is the player's side.
        if (player.Scene?.Run is Battle)
        {
            Notices.Show(player, "nation_not_in_battle");
            return false;
        }
        if (foreignGuild is { } guild)
        {
            if (guild.Size == 1)
            {
                guild.Nation = nation;
            }
            else if (guild.Member(player)?.Post == GuildPosition.MASTER)
            {
                Notices.Show(player, "guild_master_stays");
                return false;
            }
            else
            {
                GuildBook.RemoveMember(player.World, guild, player.Uid);
                GuildHall.Leave(player);
            }
        }
        if (nation == player.Nation)
            return true;
        Nation oldNation = Nation.Of(player);
        if (Nation.PostOf(player) is > 0 and var post)
            oldNation.Appoint(player.World, post, null);
        oldNation.Candidates.RemoveAll(candidate => candidate.Uid == player.Uid);
        player.Set(ObjPropDefine.PropNation, nation);
        return true;
    }

    /// <summary>
    /// Resets the honour of both nations and of all players on Monday, or later if the server was off. Players who are offline are
    /// included, since elections compare what all have earned in the same week.
    /// </summary>
    internal static void StartWeek(GameWorld world)
    {
        foreach (Nation nation in Nation.All(world).Where(nation => nation.Week != world.Week))
        {
            (nation.Honour, nation.Week) = (0, world.Week);
            foreach (Player player in world.Roles.Where(role => role.Traveller is null && Nation.Of(role) == nation))
                player.Set(ObjPropDefine.CurCampValue, 0);
        }
    }

    private static (int Id, float Percent)[] Shares(Func<Nation, long> weightOf, GameWorld world)
    {
        long[] weights = [.. Nation.All(world).Select(weightOf)];
        float first = weights.Sum() == 0 ? 0 : MathF.Round((float)Percent * weights[0] / weights.Sum(), 1);
        return [(Nation.First, first), (Nation.Last, weights.Sum() == 0 ? 0 : MathF.Round(Percent - first, 1))];
    }

    /// <summary>Only gains count; spending takes nothing from the nation.</summary>
    private static void CountHonour(Player player)
    {
        Papers papers = player.Notes<Papers>();
        long now = Purse.BalanceOf(player, Currency.Camp), gain = now - papers.Purse;
        papers.Purse = now;
        if (gain <= 0)
            return;
        player.Set(ObjPropDefine.CurCampValue, player.Get(ObjPropDefine.CurCampValue, 0) + (int)gain);
        Nation.Of(player).Honour += gain;
    }

    private static void AskForNation(Player player)
    {
        if (CanChoose(player) && player is { HasLoadedScene: true, Scene.Run: null, IsDead: false } && !Prison.JailTerms.IsJailed(player))
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_SELECT_CAMP);
    }

    /// <summary>
    /// Marks the question as seen after a while. Clients request the shares when its window opens. That may be long after the question was
    /// sent, and the window doesn't stay open in the next scene.
    /// </summary>
    private static void MarkSeenLater(Player player)
    {
        var scene = player.Scene;
        player.World.At(player.World.Now + s_seenAfter, () =>
        {
            if (player.Scene == scene)
                player.State<NationQuestion>().WasSeen = true;
        });
    }

    private static bool CanChoose(Player player) => !HasChosen(player) && player.Level >= player.World.Constant("CampLevel");

    private static void ChooseNation(Player player, int nation)
    {
        if (HasChosen(player))
            SendNation(player);
        if (!CanChoose(player) || nation is < Nation.First or > AnyNation)
            return;
        if (nation == AnyNation)
            nation = Nation.All(player.World).MinBy(option => option.People(player.World).Count())!.Id;
        bool isNew = nation != player.Nation;
        if (!Change(player, nation))
            return;
        player.Notes<Papers>().HasChosen = true;
        Quests.Deeds.UpdateCounters(player);
        Fame.Titles.GiveEarned(player);
        if (!isNew)
            SendNation(player);
        InviteToGuild(player);
        WeekQuests.GiveQuest(player);
        Elections.SendPeriod(player);
        Presents.SendState(player);
    }

    /// <summary>Clients wait for this property, even if it hasn't changed.</summary>
    private static void SendNation(Player player) => player.SendToClient(ServerMessages.Property(player, ObjPropDefine.PropNation));

    /// <summary>Lets a traveller's guild of the same nation invite the player.</summary>
    private static void InviteToGuild(Player player) => player.World.After(TimeSpan.FromSeconds(12), () =>
    {
        if (player.IsOnline && player.Guild.Length == 0
            && GuildBook.All(player.World).FirstOrDefault(guild => guild.Nation == player.Nation
                && guild.Master(player.World) is { Traveller: not null } && GuildBook.GuildRefusal(guild, player) is null) is { } host)
            host.Master(player.World)!.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, CSGuildMsg.CS_GUILD_INVITE_JOIN_GUILD, player.Name);
    });
}
