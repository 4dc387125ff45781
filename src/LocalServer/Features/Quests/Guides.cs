/*
 * Keeps a record of the guides a player has open, one row per guide with its step, and moves it on
 * as the player progresses. Register ties this to events: a new role, an entry, a change of level,
 * functions or quests, and messages from clients. DueGuides and IsObsolete test the rules to
 * decide which guides start or end, and Start, ShowNextStep and End edit the rows. The entry
 * handler has to fill Seen before later changes are handled, or guides that were due long ago
 * would start again.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// Guides for new players. They are shown one after the other: those that wait are at step 0, which clients don't show.
/// </summary>
internal sealed class Guides : IFeature
{
    /// <summary>
    /// Column 0 holds the guide's id, which Find looks up. Steps that are shown count from 1.
    /// </summary>
    private const int StepColumn = 1;
    private const int WaitingStep = 0;

    /// <summary>The messages that clients send about a guide. In their code, the type is Guide.GuideMsg.</summary>
    private enum Message
    {
        Leave = 0,
        Next = 1,
        Restart = 2,
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            if (player.Record(TaskCompleteRecordId).Count == 0)
                StartFirstGuides(player);
        });

        // Guides whose conditions are met at login aren't started any more.
        features.OnEntering(static player =>
        {
            player.State<Seen>().Guides.UnionWith(DueGuides(player));
            EndObsolete(player);
        });
        // The rules' conditions read just these four values, so a condition on anything else needs
        // its source added here.
        foreach (string name in (string[])[ObjPropDefine.PropFunctionState, ObjPropDefine.PropLevel, TaskRecordId, TaskCompleteRecordId])
            features.OnChanged(name, static player =>
            {
                // Ending first can empty the record, so that a guide that is now due starts at
                // step 1 at once.
                EndObsolete(player);
                StartDueGuides(player);
            });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Message.Leave, (player, request) => End(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Message.Next, (player, request) => ShowNextStep(player, request.Int()));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_GUIDE, Message.Restart, (player, request) => Restart(player, request.Int()));
    }

    /// <summary>Ends all guides.</summary>
    public static void Clear(Player player) => Rows(player).Clear();

    /// <summary>
    /// Ids of guides that were due at entry or have become due since. They stay here after the
    /// guide ends, so a condition that still holds doesn't start it again.
    /// </summary>
    private sealed class Seen
    {
        public HashSet<int> Guides { get; } = [];
    }

    private static Record Rows(Player player) => player.Record(GuideRecordId);

    private static int[] DueGuides(Player player)
    {
        // One bit per function: Function 3 tests bit 3, so a state of 8 meets it. Function 0 means
        // no such condition.
        long open = player.Get(ObjPropDefine.PropFunctionState, 0L);
        return
        [
            .. player.World.Rules.Get<GuideRules>().GetAll()
                .Where(rule =>
                    ((rule.Function > 0 && (open >> rule.Function & 1) != 0) || HasDone(player, rule.After) || IsDoing(player, rule.Quest))
                        && !IsObsolete(player, rule))
                .Select(rule => rule.Id),
        ];
    }

    /// <summary>
    /// Column 4 is the quest's stage. A quest in the record at any other stage doesn't count.
    /// </summary>
    private static bool IsDoing(Player player, int quest) => player.Record(TaskRecordId) is var quests
        && quests.Find(0, quest) is >= 0 and int row && quests.Get<int>(row, 4) == (int)TaskStages.TASK_STAGE_ACTIVE;

    private static bool HasDone(Player player, int quest) => quest > 0 && player.Record(TaskCompleteRecordId).Find(0, quest) >= 0;

    /// <summary>
    /// Until counts while that quest is active and once it is done. With UpTo 10, level 10 still
    /// keeps the guide and level 11 ends it.
    /// </summary>
    private static bool IsObsolete(Player player, GuideRule rule) =>
        IsDoing(player, rule.Until) || HasDone(player, rule.Until) || (rule.UpTo > 0 && player.Level > rule.UpTo)
            || (rule.OnlyWithin && !IsDoing(player, rule.Quest));

    private static void EndObsolete(Player player)
    {
        // The array is complete before End changes the rows that the filter reads.
        foreach (GuideRule rule in player.World.Rules.Get<GuideRules>().GetAll()
            .Where(rule => Rows(player).Find(0, rule.Id) >= 0 && IsObsolete(player, rule)).ToArray())
            End(player, rule.Id);
    }

    /// <summary>Ends all guides, and starts those for new roles.</summary>
    public static void StartFirstGuides(Player player)
    {
        // Older guides would otherwise keep their rows, and the new ones would wait behind them.
        Clear(player);
        foreach (GuideRule rule in player.World.Rules.Get<GuideRules>().GetAll()
            .Where(static rule => rule is { Function: 0, Quest: 0, After: 0 }))
        {
            Start(player, rule.Id);
            SkipLearntStep(player, rule.Id);
        }
    }

    /// <summary>Skips the first step if the player has learnt it elsewhere.</summary>
    private static void SkipLearntStep(Player player, int guide)
    {
        if (player.World.Rules.Get<GuideRules>().GetAll().Any(rule => rule.Id == guide && HasDone(player, rule.Learnt)))
            ShowNextStep(player, guide);
    }

    private static void StartDueGuides(Player player)
    {
        // Add returns true only for an id that wasn't in the set, so this both filters and
        // remembers.
        foreach (int guide in DueGuides(player).Where(player.State<Seen>().Guides.Add))
            Start(player, guide);
    }

    private static void Start(Player player, int guide)
    {
        if (Rows(player).Find(0, guide) < 0)
            Rows(player).Add(guide, Rows(player).Count == 0 ? 1 : WaitingStep);
    }

    private static void ShowNextStep(Player player, int guide)
    {
        int row = Rows(player).Find(0, guide);
        if (row < 0)
            return;
        // Steps must follow without gaps: after step 2 the guide goes on only if the table has a
        // step 3, otherwise it ends.
        int next = Rows(player).Get<int>(row, StepColumn) + 1;
        if (player.World.Tables.Get<GuideData>().GetAll().Any(step => step.GuideID == guide && step.Step == next))
            Rows(player).Set(row, StepColumn, next);
        else
            End(player, guide);
    }

    private static void End(Player player, int guide)
    {
        if (Rows(player).Find(0, guide) is >= 0 and int row)
            Rows(player).RemoveAt(row);
        // With rows (7, step 2) and (9, step 0), ending 7 leaves 9 first and shows its step 1.
        // Ending 9 leaves 7 at step 2.
        if (Rows(player).Count > 0 && Rows(player).Get<int>(0, StepColumn) == WaitingStep)
            Rows(player).Set(0, StepColumn, 1);
    }

    private static void Restart(Player player, int guide)
    {
        if (Rows(player).Find(0, guide) is not (>= 0 and int row))
            return;
        Rows(player).Set(row, StepColumn, 1);
        SkipLearntStep(player, guide);
    }
}
