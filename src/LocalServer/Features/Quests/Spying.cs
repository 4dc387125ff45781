using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// Errands of a nation's spies, some each day. The day of the week says what kind they are of, and a grade from one star to five which one
/// it is; who pays draws another grade before he takes it.
/// </summary>
internal sealed class Spying : IFeature
{
    private const int MostStars = 5;
    private const int Price = 20, FastPrice = 60;
    private const int Fast = 2;

    private sealed class Grade
    {
        public int Stars { get; set; } = 1;
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(ChooseLine);
        features.OnArriving(ChooseLine);
        features.OnNewDay(ChooseLine);
        features.OnChange(ObjPropDefine.PropNation, ChooseLine);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_REFRESH, static (player, request) =>
        {
            if ((TaskType.Type)request.Int() == TaskType.Type.QUEST_TYPE_SPY)
                DrawGrade(player, isFast: request.Int() == Fast);
        });
    }

    /// <summary>
    /// What clients hear besides the count: the currency, both prices, and the grade of the errand that is under way,
    /// or else of the next one.
    /// </summary>
    public static object[] Describe(Player player) =>
        [Currency.TradeSilver, Price, FastPrice, Running(player)?.TaskStar ?? player.Notes<Grade>().Stars];

    public static void Take(Player player)
    {
        if (!IsFree(player) || LineOf(player) is not { } line)
        {
            Notices.Tell(player, "sys_quest_none");
            return;
        }
        int stars = player.Notes<Grade>().Stars;
        if (line.TaskID.Split(',').Select(id => player.World.Tables.Get<TaskData>().Find(int.Parse(id, CultureInfo.InvariantCulture)))
                .FirstOrDefault(quest => quest?.TaskStar == stars && quest.AcceptLevel <= player.Level && player.Level <= quest.MaxLevel)
            is not { } errand)
            return;
        player.Notes<Grade>().Stars = Random.Shared.Next(1, 4);
        Quests.Entrust(player, errand.ID);
    }

    private static Task? Running(Player player) =>
        Array.Find(Quests.Running(player), static quest => quest.Type == TaskType.Type.QUEST_TYPE_SPY);

    private static bool IsFree(Player player) =>
        Quests.DoneOf(player, TaskType.Type.QUEST_TYPE_SPY) < Quests.Daily && Running(player) is null;

    private static TplSpyTaskInfo? LineOf(Player player) =>
        player.World.Tables.Get<SpyTaskInfoData>().GetSpyTaskInfoByNation(player.Nation)
            .FirstOrDefault(line => line.day.Split(',').Contains($"{(int)player.World.Now.DayOfWeek}"));

    private static void ChooseLine(Player player) => player.Set(ObjPropDefine.SpyType, (int)(LineOf(player)?.criteriaTypeList ?? 0));

    private static void DrawGrade(Player player, bool isFast)
    {
        if (!IsFree(player) || !Purse.Change(player, Currency.TradeSilver, isFast ? -FastPrice : -Price))
            return;
        player.Notes<Grade>().Stars = isFast ? MostStars : Random.Shared.Next(1, MostStars + 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG,
            [TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO, TaskType.Type.QUEST_TYPE_SPY,
                Quests.DoneOf(player, TaskType.Type.QUEST_TYPE_SPY), Quests.Daily, .. Describe(player)]);
    }
}
