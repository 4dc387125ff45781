using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Teams;

/// <summary>Timed fights, alone or with the team: a quest leads the player to a place, where bandits must be beaten in time.</summary>
internal sealed class Offers : IFeature
{
    private const int TimeLimitSeconds = 180;
    private const int Succeeded = 1;
    private const float SpawnDistance = 14;

    /// <summary>The quest that leads to the bandits.</summary>
    private const int TravelQuest = 501;

    private static readonly TimeSpan s_nextOfferDelay = TimeSpan.FromSeconds(10);

    // The record of what the role gains while offline has a single row, with these columns.
    private const int LevelColumn = 0;
    private const int RateColumn = 2;
    private const int ModeColumn = 3;
    private const int LogoutColumn = 4;

    /// <summary>For each level of the highest offer that the player has completed.</summary>
    private const long HourlyExperiencePerLevel = 120;

    private const double MaxOfflineHours = 12;

    /// <summary>What the role gains while offline.</summary>
    private enum Mode
    {
        Experience = 0,
        Equipment = 1,
        Stones = 2,
    }

    private sealed class OfferState
    {
        /// <summary>The offer to which the player is travelling; 0 for none.</summary>
        public int Next { get; set; }

        public Fight? Fight { get; set; }
    }

    /// <summary>A running fight, and the players who are still in it.</summary>
    private sealed record Fight(IntimacyOfferTpl Row, DateTimeOffset Start, List<Player> Players)
    {
        public List<Entity> Bandits { get; } = [];
    }

    /// <summary>The offers that have given an award, and the day of the last one.</summary>
    private sealed class Earnings
    {
        public HashSet<int> Errands { get; set; } = [];
        public int Day { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(player =>
        {
            player.Set(ObjPropDefine.IntimacyOfferLevel, 0);
            player.Set(ObjPropDefine.IntimacyOfferContinue, 0);
            player.Set(ObjPropDefine.TeamOfferID, 0);
        });
        features.OnEntering(static player =>
        {
            player.Set(ObjPropDefine.TeamOfferID, 0);
            player.State<OfferState>().Next = 0;
            Quests.Quests.Remove(player, TravelQuest);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_LAUNCH,
            static (player, request) => StartTravel(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_GROUP,
            static (player, _) => StartFight(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_LEAVE,
            static (player, _) => End(player));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_CONTINUE,
            static (player, request) => player.Set(ObjPropDefine.IntimacyOfferContinue, request.Int() == 1));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_OFFLINETYPE, ChooseMode);
        features.OnSceneLoaded(GiveOfflineGains);
        features.OnLeaving(static player =>
        {
            End(player);
            // If the player leaves before the scene is loaded, the earlier logout still counts.
            if (OfflineRecord(player) is { Count: > 0 } offline && offline.Get<double>(0, LogoutColumn) == 0)
                offline.Set(0, LogoutColumn, Now(player));
        });
        features.OnMonsterKilled(CountKill);
    }

    private static double Now(Player player) => player.World.UnixTime;

    private static Record OfflineRecord(Player player) => player.Record(DataViewRecordNameDefine.IntimacyOfferOffLineRecordName);

    private static void ChooseMode(Player player, Request request)
    {
        int mode = request.Int();
        if (OfflineRecord(player) is { Count: > 0 } offline && Enum.IsDefined((Mode)mode))
            offline.Set(0, ModeColumn, mode);
    }

    /// <summary>Gives what the role has gained while offline.</summary>
    private static void GiveOfflineGains(Player player)
    {
        if (OfflineRecord(player) is not { Count: > 0 } offline || offline.Get<double>(0, LogoutColumn) is not (> 0 and var logout))
            return;
        offline.Set(0, LogoutColumn, 0d);
        double hours = Math.Clamp((Now(player) - logout) / 3600, 0, MaxOfflineHours);
        var mode = (Mode)offline.Get<int>(0, ModeColumn);
        if (mode == Mode.Experience)
            Fights.Experience.Gain(player, (long)(offline.Get<long>(0, RateColumn) * hours));
        else if (hours >= 1)
            Bag.Give(player, mode == Mode.Stones ? "Item2010001" : $"Equip{player.Career}105001", mode == Mode.Stones ? (int)hours : 1);
    }

    /// <summary>The highest offer that the player has completed sets the experience that the role gains while offline.</summary>
    private static void UpdateOfflineRate(Player player, int level)
    {
        Record offline = OfflineRecord(player);
        if (offline.Count == 0)
            offline.Add(level, 0, HourlyExperiencePerLevel * level, (int)Mode.Experience, 0d);
        else if (offline.Get<int>(0, LevelColumn) < level)
        {
            offline.Set(0, LevelColumn, level);
            offline.Set(0, RateColumn, HourlyExperiencePerLevel * level);
        }
    }

    private static void StartTravel(Player player, int level)
    {
        OfferState state = player.State<OfferState>();
        if (player.IsDead || state.Fight is not null || level > player.Get(ObjPropDefine.IntimacyOfferLevel, 0) + 1
            || player.World.Tables.Get<IntimacyOfferData>().Find(level) is null)
            return;
        state.Next = level;
        Quests.Quests.GiveAndLead(player, TravelQuest);
    }

    /// <summary>Starts the fight, with the members of the team who are near and in no such fight.</summary>
    private static void StartFight(Player player)
    {
        OfferState state = player.State<OfferState>();
        if (player.IsDead || state.Fight is not null || player.World.Tables.Get<IntimacyOfferData>().Find(state.Next) is not { } row
            || !Quests.Quests.IsAt(player, player.World.Tables.Get<TaskData>().Find(TravelQuest)!.NpcList))
            return;
        state.Next = 0;
        Position position = player.Position;
        var fight = new Fight(row, player.World.Now,
            [player, .. Teams.Beside(player, position).Where(static member => member.State<OfferState>().Fight is null)]);
        for (int i = 0; i <= row.Level; i++)
        {
            var bandit = (Monster)player.World.Spawn("bandit", player.Scene!, position with
            {
                X = position.X + MathF.Sin(position.Facing + (i - row.Level / 2f) * 0.4f) * SpawnDistance,
                Z = position.Z + MathF.Cos(position.Facing + (i - row.Level / 2f) * 0.4f) * SpawnDistance,
            });
            bandit.SetLevel(row.MonsterLevel);
            fight.Bandits.Add(bandit);
        }
        foreach (Player member in fight.Players)
        {
            member.State<OfferState>().Fight = fight;
            member.Set(ObjPropDefine.TeamOfferID, row.ID);
            member.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER,
                S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_COUNTDOWN, TimeLimitSeconds * 1000, row.ID);
        }
        player.World.After(TimeSpan.FromSeconds(TimeLimitSeconds), () =>
        {
            foreach (Player member in fight.Players.ToArray())
            {
                member.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER, S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_RESULT, 0);
                End(member);
            }
        });
    }

    /// <summary>Counts a bandit in the fight that it belongs to, no matter which player has killed it.</summary>
    private static void CountKill(Player killer, Monster monster)
    {
        if (killer.World.Players
            .Select(static player => player.State<OfferState>().Fight)
            .FirstOrDefault(fight => fight?.Bandits.Remove(monster) == true) is not { Bandits.Count: 0 } fight)
            return;
        Player first = fight.Players[0];

        // Travellers help without being in the list of the fight.
        Player[] helpers = [.. (Teams.Of(first)?.Players ?? []).Where(member => member.Scene == first.Scene)];
        Affection.AddSharedPoints(helpers, Affection.ErrandPoints);
        Plans.CountTogether(helpers, static plan => plan.Errands++);
        foreach (Player player in fight.Players.ToArray())
            Succeed(player, fight);
        first.World.After(s_nextOfferDelay, () =>
        {
            // Starts the next offer only if the player hasn't chosen another one in the meantime. No path leads to it from a dungeon.
            if (first.Scene is { Run: null } && first.State<OfferState>() is { Next: 0, Fight: null }
                && first.Get(ObjPropDefine.IntimacyOfferContinue, 0) == 1)
                StartTravel(first, fight.Row.ID + 1);
        });
    }

    private static void Succeed(Player player, Fight fight)
    {
        IntimacyOfferTpl row = fight.Row;

        // Only new offers and the first one of a day give an award. All of them give experience.
        Earnings earnings = player.Notes<Earnings>();
        string awards = earnings.Errands.Add(row.ID) || earnings.Day != player.World.Today ? row.Award : "";
        earnings.Day = player.World.Today;
        Awards.Give(player, awards, "letter_award");
        Fights.Experience.Gain(player, row.Experience);
        player.Set(ObjPropDefine.IntimacyOfferLevel, Math.Max(row.ID, player.Get(ObjPropDefine.IntimacyOfferLevel, 0)));
        UpdateOfflineRate(player, row.ID);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_OFFER);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER,
            S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_RESULT, Succeeded,
            (int)(player.World.Now - fight.Start).TotalSeconds, (long)row.Experience, awards);
        End(player);
    }

    /// <summary>Ends the fight for a player. Clients request this whenever they enter a scene, mostly without a fight.</summary>
    private static void End(Player player)
    {
        OfferState state = player.State<OfferState>();
        if (state.Fight is not { } fight)
            return;
        state.Fight = null;
        fight.Players.Remove(player);
        Quests.Quests.Remove(player, TravelQuest);
        if (fight.Players.Count == 0)
            foreach (Entity bandit in fight.Bandits)
                bandit.Scene?.Remove(bandit);
        player.Set(ObjPropDefine.TeamOfferID, 0);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_TEAMOFFER, S2CIntimacyOfferSubMsg.S2C_INTIMACYOFFER_SUB_MSG_END);
    }
}
