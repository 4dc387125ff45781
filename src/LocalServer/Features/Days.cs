/*
 * Keeps three records per role: activities, chests and first-week aims. Begin fills them for a new
 * role, and their column order must match the constants below. Done counts an activity, adds its
 * points and makes chests ready; Open gives a ready chest's award when the client claims it.
 * Forget resets activities, points and chests on a new day but leaves the first-week aims alone.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>What a role does each day: its activities, the points that they bring, and the chests that those open. Also the aims of its first week.</summary>
public sealed class Days : IFeature
{
    private const int TimesADay = 3;

    // Columns of the activities, and of the chests.
    private const int Times = 1;
    private const int Most = 2;
    private const int Worth = 4;
    private const int Lid = 1;

    private const int Claim = 1;

    private enum Chest
    {
        Closed,
        Ready,
        Taken,
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(Begin);
        features.OnNewDay(Forget);
        // The second number, the points that name the chest, is read only when the first one is a
        // claim.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_DAILY_ACTIVITY, static (player, request) =>
        {
            if (request.Int() == Claim)
                Open(player, request.Int());
        });
    }

    /// <summary>Somebody has done an activity, and has its points. Oftener than the day allows, it brings nothing more.</summary>
    public static void Done(Player player, ActivityKind activity, int times = 1)
    {
        Record activities = player.Record(ActivityRecordName);
        if (activities.Find(0, (int)activity) is not (>= 0 and var row))
            return;
        // The count is capped at the day's limit, and only the part that fits earns points. With 2
        // of 3 done, 5 more times gives 3, so one time is paid.
        int before = activities.Get<int>(row, Times), now = Math.Min(before + times, activities.Get<int>(row, Most));
        if (now <= before)
            return;
        activities.Set(row, Times, now);
        int points = player.Get(ObjPropDefine.DailyActivityValue, 0) + ((now - before) * activities.Get<int>(row, Worth));
        player.Set(ObjPropDefine.DailyActivityValue, points);
        // Only closed lids change, so a chest already taken does not become ready again when more
        // points come in.
        SetLids(player, (needed, lid) => lid == Chest.Closed && needed <= points ? Chest.Ready : lid);
    }

    private static void Begin(Player player)
    {
        TableSource tables = player.World.Tables;
        player.Set(ObjPropDefine.DailyActivityValue, 0);
        // The values fill the columns in order: the id in 0, then Times, Most, an unused-here 0,
        // Worth in column 4, and so on.
        foreach (TplDailyActivity activity in tables.Get<DailyActivityData>().GetAll())
            player.Record(ActivityRecordName).Add(activity.ID, 0, TimesADay, 0, activity.ActivityValue, activity.LimitLv, 0);
        foreach (ActivityDegree chest in tables.Get<ActivityDegreeData>().GetAll())
            player.Record(ActivityDegreeRecordName).Add(chest.ActivityValue, (int)Chest.Closed);
        foreach (TplSevenDay aim in tables.Get<SevenDayData>().GetAll())
            player.Record(SevenDayRecord).Add(aim.IndexDay, aim.Type, 0, 0);
    }

    private static void Forget(Player player)
    {
        Record activities = player.Record(ActivityRecordName);
        for (int row = 0; row < activities.Count; row++)
            activities.Set(row, Times, 0);
        player.Set(ObjPropDefine.DailyActivityValue, 0);
        SetLids(player, static (_, _) => Chest.Closed);
    }

    /// <summary>
    /// Passes each chest's needed points and present lid to the function and stores the lid that it
    /// returns.
    /// </summary>
    private static void SetLids(Player player, Func<int, Chest, Chest> choose)
    {
        Record chests = player.Record(ActivityDegreeRecordName);
        for (int row = 0; row < chests.Count; row++)
            chests.Set(row, Lid, (int)choose(chests.Get<int>(row, 0), (Chest)chests.Get<int>(row, Lid)));
    }

    private static void Open(Player player, int points)
    {
        Record chests = player.Record(ActivityDegreeRecordName);
        // The award is tried last, after the lid and both table rows are checked. If it can't be
        // given, the chest stays ready and can be claimed again.
        if (chests.Of(points, Lid, 0) != (int)Chest.Ready
            || player.World.Tables.Get<ActivityDegreeData>().Find(points) is not { } chest
            || player.World.Tables.Get<AwardData>().Find(chest.Award) is not { } award || !Awards.TryGive(player, award))
            return;
        chests.Put(points, (int)Chest.Taken);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DAILY_ACTIVITY, Claim, points);
    }
}
