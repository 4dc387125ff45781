using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features;

/// <summary>What a new role has still before it: the day's activities, the chests for their points, and the aims of its first week.</summary>
internal sealed class Activities : IFeature
{
    private const int TimesADay = 3;

    public void Register(FeatureTable features) => features.OnNewRole(Begin);

    private static void Begin(Player player)
    {
        TableSource tables = player.World.Tables;
        foreach (TplDailyActivity activity in tables.Get<DailyActivityData>().GetAll())
            player.Record(ActivityRecordName).Add(activity.ID, 0, TimesADay, 0, activity.ActivityValue, activity.LimitLv, 0);
        foreach (ActivityDegree chest in tables.Get<ActivityDegreeData>().GetAll())
            player.Record(ActivityDegreeRecordName).Add(chest.ActivityValue, 0);
        foreach (TplSevenDay aim in tables.Get<SevenDayData>().GetAll())
            player.Record(SevenDayRecord).Add(aim.IndexDay, aim.Type, 0, 0);
    }
}
