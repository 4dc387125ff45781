/*
 * Tracks how far each role has come towards the achievements and hands out their awards. Game
 * events hooked up in Register and calls of Add lead to UpdateProgress, which compares each goal
 * with CountOf: a value measured on the role or a total from its Diary. There a deed turns from
 * unfinished to claimable; ClaimAwards turns it to finished when a client asks for the award. Both
 * then call UpdateTotals, which derives the figures of the groups and the points from the stored
 * states.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.ACHIEVEMENT_STATE_TYPE;

namespace Orrin.LocalServer.Features.Fame;

/// <summary>
/// Achievements: each counts something up to its goal. <see cref="DeedRules"/> names what a group counts. Features add to a count of their
/// own with <see cref="Add"/>.
/// </summary>
public sealed class Achievements : IFeature
{
    /// <summary>
    /// UpdateProgress and ClaimAwards write the rows as ID, progress, state and time, so the
    /// progress is in column 1 and the state in column 2.
    /// </summary>
    private const int StateColumn = 2;
    private const int PointsPerStar = 10;
    /// <summary>
    /// Kills and days are totals in the Diary, while places have an entry in s_measures.
    /// </summary>
    private const string Kills = "kill", Days = "day", Places = "place";

    /// <summary>Values that are read from a role. All others are counted in its notes.</summary>
    private static readonly Dictionary<string, Func<Player, int>> s_measures = new()
    {
        ["level"] = static role => role.Level,
        ["power"] = static role => role.Get(ObjPropDefine.PropHighestBattleAbility, 0),
        // Guide quests don't count: players don't see the lessons of the first battle as quests.
        ["quest"] = static role => role.Record(TaskCompleteRecordId).Rows
            .Count(row => role.World.Tables.Get<TaskData>().Find((int)row[0]) is { Type: not TaskType.Type.QUEST_TYPE_GUIDE }),
        ["worn"] = static role => role.Container(RoleEquipDataViewId).Items.Count,
        ["mount"] = static role => role.Record("ride_skin_rec").Count,
        ["partner"] = static role => Partner.All(role).Length,
        ["friend"] = static role => role.Record(FriendMemRecordId).Count,
        ["strengthened"] = static role => role.Record(EquStrengthenRecordId).Rows.Sum(static row => (int)row[1]),
        ["floor"] = static role => role.Get(ObjPropDefine.PropHighestFloor, 0) + 1,
        ["tower"] = static role => role.Get(ObjPropDefine.PropHighestFloor, 0),
        ["meridian"] = static role => role.Get(ObjPropDefine.PropMeridianLevel, 0),
        ["partner level"] = static role => Partner.All(role).Select(static partner => partner.Level).DefaultIfEmpty().Max(),
        ["nation"] = static role => Nations.Citizens.HasChosen(role) ? 1 : 0,
        ["guild"] = static role => role.Guild.Length > 0 ? 1 : 0,
        [Places] = static role => role.Notes<Diary>().Places.Count,
    };

    /// <summary>What a role has done so far.</summary>
    private sealed class Diary
    {
        public Dictionary<string, int> Counts { get; set; } = [];
        /// <summary>
        /// Holds each scene once. While it is empty, the role hasn't entered a scene yet, and
        /// UpdateProgress announces nothing.
        /// </summary>
        public List<int> Places { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Initialize);
        features.OnSceneLoaded(CountScene);
        features.OnNewDay(static player => Add(player, Days));
        features.OnMonsterKilled(static (player, _) => Add(player, Kills));
        // Not every measure has a trigger here. Those without one, such as mounts, catch up at the
        // next update from any cause, because UpdateProgress goes through all achievements.
        foreach (string property in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility,
            TaskCompleteRecordId, PartnerRecord, FriendMemRecordId])
            features.OnChanged(property, UpdateProgress);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ACHIEVEMENT, C2S_Achievement_Sub_Msg.MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD,
            static (player, request) =>
                ClaimAwards(player, S2C_Achivement_Sub_Msg.MSG2_SC_ACHIEVEMENT_DST_REQ_AWARD, [request.Int()]));
        // Passes the IDs of all achievements; ClaimAwards skips those that can't be claimed.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ACHIEVEMENT, C2S_Achievement_Sub_Msg.MSG2_CS_ACHIEVEMENT_DST_REQ_AWARD_ALL,
            static (player, _) =>
                ClaimAwards(player, S2C_Achivement_Sub_Msg.MSG2_SC_ACHIEVEMENT_DST_REQ_AWARD_ALL,
                    [.. All(player).Select(static deed => deed.ID)]));
        features.Rankings.Add(RankDefine.ACHIEVEMENT_RANK, static role => role.Get(ObjPropDefine.AchievementDstValue, 0));
    }

    /// <summary>
    /// The counter mustn't have the name of an entry in s_measures: CountOf would return the
    /// measure and ignore the total that is added here.
    /// </summary>
    public static void Add(Player player, string counter, int times = 1)
    {
        Dictionary<string, int> counts = player.Notes<Diary>().Counts;
        counts[counter] = counts.GetValueOrDefault(counter) + times;
        UpdateProgress(player);
        Quests.Deeds.UpdateCounters(player);
    }

    /// <summary>The current value of a measure, or the total of a count.</summary>
    public static int CountOf(Player player, string counter) =>
        s_measures.TryGetValue(counter, out var measure) ? measure(player) : player.Notes<Diary>().Counts.GetValueOrDefault(counter);

    /// <summary>
    /// True both for a claimable award and for one already taken.
    /// </summary>
    internal static bool HasReached(Player player, int deed) => StateOf(player, deed) != ACHIEVEMENT_STATE_TYPE_UNFINISHED;

    private static IEnumerable<AchieveList> All(Player player) => player.World.Tables.Get<AchieveListData>().GetAll();

    private static ACHIEVEMENT_STATE_TYPE StateOf(Player player, int deed) =>
        (ACHIEVEMENT_STATE_TYPE)player.Record(AchievementRecordName).ValueOf(deed, StateColumn, 0);

    private static void Initialize(Player player)
    {
        player.Set(ObjPropDefine.AchievementDstValue, 0);
        player.Set(ObjPropDefine.AchievementDstTotal, 0);
        // Writes the group rows from the start, so a new role already has the size of each group.
        UpdateTotals(player);
    }

    private static void CountScene(Player player)
    {
        List<int> scenes = player.Notes<Diary>().Places;
        // Must come before the first scene is added: with Places still empty, achievements that
        // the role has from the start are stored silently. The second call below then announces
        // what the scene itself brings.
        if (scenes.Count == 0)
            UpdateProgress(player);
        if (player.Scene is { } scene && !scenes.Contains(scene.Number))
            scenes.Add(scene.Number);
        UpdateProgress(player);
    }

    /// <summary>Updates all achievements. Those that a new role has from the start aren't announced.</summary>
    private static void UpdateProgress(Player player)
    {
        Record states = player.Record(AchievementRecordName);
        DeedRules rules = player.World.Rules.Get<DeedRules>();
        var reached = new List<int>();
        foreach (AchieveList deed in All(player))
        {
            // Reached achievements are left alone, so a measure that falls later takes nothing
            // back. A group without a rule makes no progress.
            if (HasReached(player, deed.ID) || rules.Find(deed.achivementType) is not { } rule)
                continue;
            // Capped at the goal: 12 kills count as 10 for a goal of 10, and as 12 for a goal of
            // 100.
            int done = Math.Min(CountOf(player, rule.What), deed.achieveTop);
            bool isReached = done == deed.achieveTop;
            // Saves writing an unchanged row. Since a missing row reads as 0, one without progress
            // isn't created either.
            if (!isReached && done == states.ValueOf(deed.ID, 1, 0))
                continue;
            states.Put(deed.ID, done,
                (int)(isReached ? ACHIEVEMENT_STATE_TYPE_CANGETREWARD : ACHIEVEMENT_STATE_TYPE_UNFINISHED), (int)player.World.UnixTime);
            if (isReached)
                reached.Add(deed.ID);
        }
        // Totals count reached achievements, not partial progress, so they can't have changed
        // here.
        if (reached.Count == 0)
            return;
        // Runs after the loop, so that the totals include everything reached in this update before
        // it is announced.
        UpdateTotals(player);
        foreach (int deed in player.Notes<Diary>().Places.Count > 0 ? reached : [])
        {
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_ACHIEVEMENT,
                (int)S2C_Achivement_Sub_Msg.MSG2_SC_ACHIEVEMENT_DST_NEW_FINSH, 1, deed);
            GuildNews.LogEvent(player, GuildLogMemberEventType.GUILD_LOG_MEMBER_EVENT_UNLOCK_ACHIEVEMENT,
                player.World.Tables.Get<AchieveListData>().Find(deed)!.nameText);
        }
        Titles.GiveEarned(player);
    }

    private static void ClaimAwards(Player player, S2C_Achivement_Sub_Msg answer, int[] deeds)
    {
        var given = new List<object>();
        foreach (int id in deeds)
        {
            // TryGive comes last because it hands out the award. If it fails, the achievement
            // stays claimable, and the loop goes on with the others.
            if (StateOf(player, id) != ACHIEVEMENT_STATE_TYPE_CANGETREWARD
                || player.World.Tables.Get<AchieveListData>().Find(id) is not { } deed
                || !Awards.TryGive(player, deed.reward))
                continue;
            Record states = player.Record(AchievementRecordName);
            // The finished state keeps a repeated request from giving the award again.
            states.Put(id, deed.achieveTop, (int)ACHIEVEMENT_STATE_TYPE_FINISHED, (int)player.World.UnixTime);
            given.Add(id);
        }
        // The points stay the same, but the number of claimable awards in the groups has dropped.
        if (given.Count > 0)
            UpdateTotals(player);
        // The client gets an answer even if nothing was given: a 0 without IDs.
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ACHIEVEMENT, [(int)answer, given.Count > 0 ? 1 : 0, .. given]);
    }

    /// <summary>Updates the totals of groups and main types, and the points.</summary>
    private static void UpdateTotals(Player player)
    {
        Record groups = player.Record(AchievementTypeRecordName);
        var types = player.World.Tables.Get<AchivementTypeData>();
        foreach (var group in All(player).GroupBy(static deed => deed.achivementType))
            Put(group.Key, group);
        // Main types share the record with the groups, so their IDs must differ, or these rows
        // would replace those of the groups. Each group also needs a row in the type table.
        foreach (var main in All(player).GroupBy(deed => types.Find(deed.achivementType)!.mainType))
            Put(main.Key, main);
        // Reached achievements of levels 1 and 3 give 40 points, whether or not their awards have
        // been claimed.
        player.Set(ObjPropDefine.AchievementDstValue,
            All(player).Where(deed => HasReached(player, deed.ID)).Sum(static deed => deed.level * PointsPerStar));
        player.Set(ObjPropDefine.AchievementDstTotal, All(player).Sum(static deed => deed.level * PointsPerStar));

        // A group of five with three reached, one of them unclaimed, is stored as 3, 5, 1.
        void Put(int id, IEnumerable<AchieveList> deeds) => groups.Put(
            id, deeds.Count(deed => HasReached(player, deed.ID)), deeds.Count(),
            deeds.Count(deed => StateOf(player, deed.ID) == ACHIEVEMENT_STATE_TYPE_CANGETREWARD));
    }
}
