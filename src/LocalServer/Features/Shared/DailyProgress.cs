using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Features.Welfare;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>The daily activities of a role, the points that they give, and the chests that these points open.</summary>
[SavedAs("Days")]
public sealed class DailyProgress : IFeature
{
    // Columns of the records of activities and of chests.
    private const int CountColumn = 1;
    private const int LimitColumn = 2;
    private const int PointsColumn = 4;
    private const int ChestStateColumn = 1;

    private const int OpenChestMessage = 1;

    /// <summary>
    /// Activities that improve something, such as skills. If nothing is left to improve when a day starts, they count as done on that day.
    /// </summary>
    private static readonly (ActivityKind Activity, Func<Player, bool> IsFinished)[] s_finished =
    [
        (ActivityKind.DAILY_ACTIVITY_TYPE_FEED_RIDE, MountTraining.IsAtMaximum),
        (ActivityKind.DAILY_ACTIVITY_TYPE_STRENGTHEN_EQUIP, Equipment.Strengthening.IsFinished),
        (ActivityKind.DAILY_ACTIVITY_TYPE_PET_VISIT, Partners.Partners.HasAllAtMaximum),
        (ActivityKind.DAILY_ACTIVITY_TYPE_UPGRADE_SKILL, Skills.AreAtMaximum),
    ];

    /// <summary>The last day on which an activity was counted for the player.</summary>
    private sealed class LastDay
    {
        public int Number { get; set; }
    }

    private enum Chest
    {
        Closed,
        Ready,
        Taken,
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(AddRecords);
        features.OnNewDay(StartNewDay);
        features.OnMonsterKilled(static (player, _) => CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_KILL_ENEMY),
            includesHelpers: true);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, static (player, request) =>
        {
            if (request.Int() == OpenChestMessage)
                OpenChest(player, request.Int());
        });
    }

    /// <summary>
    /// Counts an activity of a player and gives its points, up to the limit of the day. Achievements count it, too, under a name such as
    /// "activity 13".
    /// </summary>
    public static void CountActivity(Player player, ActivityKind activity, int times = 1)
    {
        Achievements.Add(player, $"activity {(int)activity}", times);
        CountPoints(player, activity, times);
    }

    /// <summary>The level that an activity requires; 0 if it has no row.</summary>
    public static int RequiredLevel(GameWorld world, ActivityKind activity) =>
        world.Tables.Get<ActivityData>().Find((int)activity)?.LimitLevel ?? 0;

    private static void CountPoints(Player player, ActivityKind activity, int times)
    {
        Record activities = player.Record(ActivityRecordName);
        if (activities.Find(0, (int)activity) is not (>= 0 and var row))
            return;
        int oldCount = activities.Get<int>(row, CountColumn), newCount = Math.Min(oldCount + times, activities.Get<int>(row, LimitColumn));
        if (newCount <= oldCount)
            return;
        activities.Set(row, CountColumn, newCount);
        player.Notes<LastDay>().Number = player.World.Today;
        int earned = (newCount - oldCount) * activities.Get<int>(row, PointsColumn),
            points = player.Get(ObjPropDefine.DailyActivityValue, 0) + earned;
        player.Set(ObjPropDefine.DailyActivityValue, points);
        WeeklyScores.Add(player, earned);
        SetChestStates(player, (needed, state) => state == Chest.Closed && needed <= points ? Chest.Ready : state);
    }

    private static void AddRecords(Player player)
    {
        TableSource tables = player.World.Tables;
        player.Set(ObjPropDefine.DailyActivityValue, 0);
        ResetActivities(player);
        foreach (ActivityDegree chest in tables.Get<ActivityDegreeData>().GetAll())
            player.Record(ActivityDegreeRecordName).Add(chest.ActivityValue, (int)Chest.Closed);
    }

    private static void ResetActivities(Player player)
    {
        foreach (TplDailyActivity activity in player.World.Tables.Get<DailyActivityData>().GetAll())
            player.Record(ActivityRecordName).Put(activity.ID, 0, activity.Times, 0, activity.ActivityValue, activity.LimitLv, 0);
    }

    private static void StartNewDay(Player player)
    {
        // After a day without any activity, the record may still hold the counts of an earlier day.
        bool wasActive = player.Notes<LastDay>().Number == player.World.Today - 1;
        Redemptions.RecordMissed(player, activity => player.World.Tables.Get<ActivityData>().Find(activity)?.LimitLevel <= player.Level
            && (!wasActive || player.Record(ActivityRecordName).ValueOf(activity, CountColumn, 0) == 0));
        ResetActivities(player);
        player.Set(ObjPropDefine.DailyActivityValue, 0);

        // Chests that the player has earned but not opened are sent as a letter.
        Letters.SendUncollected(player, "letter_day", player.Record(ActivityDegreeRecordName).Rows
            .Where(static chest => (int)chest[ChestStateColumn] == (int)Chest.Ready)
            .Select(chest => AwardOf(player, (int)chest[0])).OfType<Award>().Select(Awards.ToList));
        SetChestStates(player, static (_, _) => Chest.Closed);
        foreach ((ActivityKind activity, _) in s_finished
            .Where(entry => RequiredLevel(player.World, entry.Activity) <= player.Level && entry.IsFinished(player)))
            CountPoints(player, activity, player.Record(ActivityRecordName).ValueOf((int)activity, LimitColumn, 0));
    }

    private static void SetChestStates(Player player, Func<int, Chest, Chest> getState)
    {
        Record chests = player.Record(ActivityDegreeRecordName);
        for (int row = 0; row < chests.Count; row++)
            chests.Set(row, ChestStateColumn, (int)getState(chests.Get<int>(row, 0), (Chest)chests.Get<int>(row, ChestStateColumn)));
    }

    private static Award? AwardOf(Player player, int points) =>
        player.World.Tables.Get<ActivityDegreeData>().Find(points) is { } chest
            ? player.World.Tables.Get<AwardData>().Find(chest.Award)
            : null;

    private static void OpenChest(Player player, int points)
    {
        Record chests = player.Record(ActivityDegreeRecordName);
        if (chests.ValueOf(points, ChestStateColumn, 0) != (int)Chest.Ready || AwardOf(player, points) is not { } award
            || !Awards.TryGive(player, award))
            return;
        chests.Put(points, (int)Chest.Taken);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DAILY_ACTIVITY, OpenChestMessage, points);
    }
}
