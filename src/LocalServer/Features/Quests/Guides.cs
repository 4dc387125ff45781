using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// Shows new players how things are done: each guide once, and one after the other. The client shows a guide from its first step on.
/// </summary>
internal sealed class Guides : IFeature
{
    private const int Step = 1;
    private const int Waits = 0;

    /// <summary>What a client can say of a guide. It calls it Guide.GuideMsg.</summary>
    private enum Message
    {
        Leave = 0,
        Next = 1,
        Restart = 2,
    }

    public void Register(FeatureTable features)
    {
        // Old roles, too, count as new to a feature that they don't know.
        features.OnNewRole(static player =>
        {
            if (player.Record(TaskCompleteRecordId).Count == 0)
                Welcome(player);
        });

        // What has happened before is no occasion any more.
        features.OnArriving(static player =>
        {
            player.State<Seen>().Guides.UnionWith(Due(player));
            EndNeedless(player);
        });
        foreach (string news in (string[])[ObjPropDefine.PropFunctionState, ObjPropDefine.PropLevel, TaskRecordId, TaskCompleteRecordId])
            features.OnChange(news, static player =>
            {
                EndNeedless(player);
                BeginDue(player);
            });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Message.Leave, (player, request) => End(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Message.Next, (player, request) => GoOn(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Message.Restart, (player, request) => Restart(player, request.Int()));
    }

    /// <summary>Takes all guides back.</summary>
    public static void Clear(Player player) => Rows(player).Clear();

    private sealed class Seen
    {
        public HashSet<int> Guides { get; } = [];
    }

    private static Record Rows(Player player) => player.Record(GuideRecordId);

    private static int[] Due(Player player)
    {
        long open = player.Get(ObjPropDefine.PropFunctionState, 0L);
        return
        [
            .. player.World.Rules.Get<GuideRules>().GetAll()
                .Where(rule =>
                    ((rule.Function > 0 && (open >> rule.Function & 1) != 0) || HasDone(player, rule.After) || IsDoing(player, rule.Quest))
                        && !IsNeedless(player, rule))
                .Select(rule => rule.Id),
        ];
    }

    private static bool IsDoing(Player player, int quest) => player.Record(TaskRecordId) is var quests
        && quests.Find(0, quest) is >= 0 and int row && quests.Get<int>(row, 4) == (int)TaskStages.TASK_STAGE_ACTIVE;

    private static bool HasDone(Player player, int quest) => quest > 0 && player.Record(TaskCompleteRecordId).Find(0, quest) >= 0;

    private static bool IsNeedless(Player player, GuideRule rule) =>
        IsDoing(player, rule.Until) || HasDone(player, rule.Until) || (rule.UpTo > 0 && player.Level > rule.UpTo)
            || (rule.OnlyWithin && !IsDoing(player, rule.Quest));

    /// <summary>The player has found out by himself.</summary>
    private static void EndNeedless(Player player)
    {
        foreach (GuideRule rule in player.World.Rules.Get<GuideRules>().GetAll()
            .Where(rule => Rows(player).Find(0, rule.Id) >= 0 && IsNeedless(player, rule)).ToArray())
            End(player, rule.Id);
    }

    /// <summary>Begins what a new role is shown in the valley.</summary>
    public static void Welcome(Player player)
    {
        Clear(player);
        foreach (GuideRule rule in player.World.Rules.Get<GuideRules>().GetAll()
            .Where(static rule => rule is { Function: 0, Quest: 0, After: 0 }))
        {
            Begin(player, rule.Id);
            PassLearnt(player, rule.Id);
        }
    }

    /// <summary>The first step is for those who haven't learnt it elsewhere.</summary>
    private static void PassLearnt(Player player, int guide)
    {
        if (player.World.Rules.Get<GuideRules>().GetAll().Any(rule => rule.Id == guide && HasDone(player, rule.Learnt)))
            GoOn(player, guide);
    }

    private static void BeginDue(Player player)
    {
        foreach (int guide in Due(player).Where(player.State<Seen>().Guides.Add))
            Begin(player, guide);
    }

    private static void Begin(Player player, int guide)
    {
        if (Rows(player).Find(0, guide) < 0)
            Rows(player).Add(guide, Rows(player).Count == 0 ? 1 : Waits);
    }

    private static void GoOn(Player player, int guide)
    {
        int row = Rows(player).Find(0, guide);
        if (row < 0)
            return;
        int next = Rows(player).Get<int>(row, Step) + 1;
        if (player.World.Tables.Get<GuideData>().GetAll().Any(step => step.GuideID == guide && step.Step == next))
            Rows(player).Set(row, Step, next);
        else
            End(player, guide);
    }

    private static void End(Player player, int guide)
    {
        if (Rows(player).Find(0, guide) is >= 0 and int row)
            Rows(player).RemoveAt(row);
        if (Rows(player).Count > 0 && Rows(player).Get<int>(0, Step) == Waits)
            Rows(player).Set(0, Step, 1);
    }

    private static void Restart(Player player, int guide)
    {
        if (Rows(player).Find(0, guide) is not (>= 0 and int row))
            return;
        Rows(player).Set(row, Step, 1);
        PassLearnt(player, guide);
    }
}
