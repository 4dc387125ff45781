using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// The spying quests of the nations. Their kind depends on the weekday. Which quest of this kind a player gets depends on the player's
/// level and on a grade of one to five stars. Players can pay to draw another grade before they take the quest.
/// </summary>
internal sealed class Spying : IFeature
{
    private const int MaxStars = 5;
    private const int DrawPrice = 20, BestDrawPrice = 60;

    /// <summary>What clients send to draw the highest grade.</summary>
    private const int BestDraw = 2;

    private sealed class Grade
    {
        public int Stars { get; set; } = 1;
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(UpdateLine);
        features.OnEntering(UpdateLine);
        features.OnNewDay(UpdateLine);
        features.OnChanged(ObjPropDefine.PropNation, UpdateLine);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_REFRESH, static (player, request) =>
        {
            if ((TaskType.Type)request.Int() == TaskType.Type.QUEST_TYPE_SPY)
                DrawGrade(player, isBest: request.Int() == BestDraw);
        });
    }

    /// <summary>
    /// What clients get besides the count: the currency, both prices, and the grade of the current quest, or else of the next one.
    /// </summary>
    public static object[] Describe(Player player) =>
        [Currency.TradeSilver, DrawPrice, BestDrawPrice, Current(player)?.TaskStar ?? player.Notes<Grade>().Stars];

    public static void Take(Player player)
    {
        if (!CanTake(player) || LineOf(player) is not { } line)
        {
            Notices.Show(player, "sys_quest_none");
            return;
        }
        int stars = player.Notes<Grade>().Stars;
        if (line.TaskID.Split(',').Select(id => player.World.Tables.Get<TaskData>().Find(int.Parse(id, CultureInfo.InvariantCulture)))
                .FirstOrDefault(quest => quest?.TaskStar == stars && quest.AcceptLevel <= player.Level && player.Level <= quest.MaxLevel)
            is not { } next)
            return;
        player.Notes<Grade>().Stars = Random.Shared.Next(1, 4);
        Quests.GiveAndLead(player, next.ID);
    }

    /// <summary>The quest that the player has taken and not handed in yet, or null.</summary>
    private static Task? Current(Player player) => Quests.TakenOf(player, TaskType.Type.QUEST_TYPE_SPY);

    private static bool CanTake(Player player) =>
        Quests.DoneOf(player, TaskType.Type.QUEST_TYPE_SPY) < Quests.MaxPerDay && Current(player) is null;

    private static TplSpyTaskInfo? LineOf(Player player) =>
        player.World.Tables.Get<SpyTaskInfoData>().GetSpyTaskInfoByNation(player.Nation)
            .FirstOrDefault(line => line.day.Split(',').Contains($"{(int)player.World.Now.DayOfWeek}"));

    private static void UpdateLine(Player player) => player.Set(ObjPropDefine.SpyType, (int)(LineOf(player)?.criteriaTypeList ?? 0));

    private static void DrawGrade(Player player, bool isBest)
    {
        if (!CanTake(player) || !Purse.Change(player, Currency.TradeSilver, isBest ? -BestDrawPrice : -DrawPrice))
            return;
        player.Notes<Grade>().Stars = isBest ? MaxStars : Random.Shared.Next(1, MaxStars + 1);
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG,
            [TASK_SERVER_SECOND.SERVER_QUEST_SUB_DETAIL_INFO, TaskType.Type.QUEST_TYPE_SPY,
                Quests.DoneOf(player, TaskType.Type.QUEST_TYPE_SPY), Quests.MaxPerDay, .. Describe(player)]);
    }
}
