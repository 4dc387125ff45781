/*
 * Opens quest windows and small games on sample data, so that they can be shown without playing up
 * to them. A stage does its work in Open: it first enters a sample role, bag or set of quests if
 * the window needs one, and then creates the window, so the data is already there when the window
 * opens. The stages that list or point at quests share SampleQuests, which enters the role itself
 * and returns it. Windows that take their content as arguments, such as the games, need no role.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Quests.Guides;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Quests.Stages;

public sealed class TaskAwardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        // Takes the first award in the table that has items, so that the window isn't empty. First
        // throws if no award has any.
        var award = AwardManager.ConvertToList(
            TemplateManager.GetTemplateData<AwardData>()!.GetAll().First(static award => award.ItemList.Length > 0), true);
        TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.taskAward, friend: "Lin Wan");
    }
}

public sealed class TaskTipPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // The text doesn't matter here, so the first row of the table will do. An empty table
        // throws.
        string talk = TemplateManager.GetTemplateData<DialogueData>()!.GetAll().First().No;
        UIManager.CreatePanel<TaskTipPanel>(tip => tip.Play(talk, null, auto: false));
    }
}

public sealed class TaskCompleteEffPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<TaskCompleteEffPanel>(static card => card.Show("card_bell"));
    }
}

public sealed class ChapterOpenPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<ChapterOpenPanel>(static card => card.Show(1));
}

/// <summary>The game with the lantern under the soot.</summary>
public sealed class TaskGamePanelStage : PanelStage
{
    protected override void Open() => TaskGamePanel.Play(new() { answerId = 1, gameType = (int)TaskGamePanel.GameType.Eraser });
}

public sealed class UmbrellaGameStage : PanelStage
{
    protected override void Open() => TaskGamePanel.Play(new() { answerId = 2, gameType = (int)TaskGamePanel.GameType.Umbrella });
}

public sealed class BearGameStage : PanelStage
{
    protected override void Open() => TaskGamePanel.Play(new() { answerId = 3, gameType = (int)TaskGamePanel.GameType.Bear });
}

public sealed class TaskPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleQuests.Enter();
        UIManager.CreatePanel<TaskPanel>();
    }
}

/// <summary>A quest that waits to be handed in.</summary>
public sealed class TaskStagePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleQuests.Enter();
        TaskStagePanel.Show(101, TaskStages.TASK_STAGE_SUBMIT);
    }
}

/// <summary>The announcement of an unlocked function.</summary>
public sealed class FuncActivityPanelStage : PanelStage
{
    protected override void Open()
    {
        var functions = SampleRole.Enter().Get<Functions>();
        // The function is queued before the window is created, since Show isn't called with it and
        // nothing else here names it.
        functions.FuncOpenQueue.Enqueue(new() { fat = functions.GetFATByFuncType(FuncType.Mount) });
        UIManager.CreatePanel<FuncActivityPanel>();
    }
}

/// <summary>A forced step of a guide, about a button.</summary>
public sealed class GuidePanelStage : PanelStage
{
    protected override void Open()
    {
        var role = SampleQuests.Enter();
        UIManager.CreatePanel<TaskPanel>();
        // A window may still be pending after CreatePanel. Loading is finished here and again
        // after the guide is created, because the last statement needs the scripts of both windows
        // and would fail on null.
        FinishLoading();
        GuideStep step = new() { GuideID = 1, Step = 1, Force = 1, PanelName = nameof(TaskPanel), ComponentPath = "GotoBtn",
            Direction = 0, Contant = "Guide_tracker", BtnEffect = "EUI_SkillCD02", NeedAdapt = "1" };
        UIManager.CreatePanel<GuidePanel>(panel => panel.Begin(GuideStepContainer.Of(step, role), step));
        FinishLoading();
        // The target is the same button that ComponentPath names in the step, looked up in the
        // window that was opened first.
        UIManager.GetPanelScript<GuidePanel>()!.SetTarget(UIManager.GetPanelScript<TaskPanel>()!.Node.FindChild("GotoBtn"));
    }
}

/// <summary>A role with quests of several kinds.</summary>
internal static class SampleQuests
{
    /// <summary>
    /// One quest is complete and waits to be handed in (201, with 3 of 3). The others are active
    /// with different progress: 105 has 2 of 4, 202 has 0 of 1 and 203 has 1 of 3.
    /// </summary>
    private static readonly (int Quest, string Progress, string Total, TaskStages Stage)[] s_quests =
        [(105, "2", "4", TaskStages.TASK_STAGE_ACTIVE), (201, "3", "3", TaskStages.TASK_STAGE_SUBMIT),
            (202, "0", "1", TaskStages.TASK_STAGE_ACTIVE), (203, "1", "3", TaskStages.TASK_STAGE_ACTIVE)];

    public static CRoleObject Enter()
    {
        TaskManager.Init(null);
        var role = SampleRole.Enter();
        // The quests share one status, so only the stage tells the complete one from those in
        // progress.
        foreach (var (quest, progress, total, stage) in s_quests)
            SampleServer.AddRow(DataViewRecordNameDefine.TaskRecordId, quest, (int)QuestStatusTypes.QUEST_STATUS_DOING,
                progress, total, (int)stage, 0, "", "");
        return role;
    }
}

public sealed class FuncActivityMapPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter(functions: 0x80_0000_018F);
        UIManager.CreatePanel<FuncActivityMapPanel>();
    }
}
