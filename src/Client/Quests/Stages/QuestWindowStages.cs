using Orrin.Client.Features.Character;
using Orrin.Client.Features.Character.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Quests.Stages;

public sealed class TaskAwardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        var award = AwardManager.ConvertToList(TemplateManager.GetTemplateData<AwardData>()!.GetAll().First(static award => award.ItemList.Length > 0), true);
        TaskAwardPanel.Show(award, TaskAwardPanel.AwardType.taskAward, friend: "Lin Wan");
    }
}

public sealed class TaskTipPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        string talk = TemplateManager.GetTemplateData<DialogueData>()!.GetAll().First().No;
        UIManager.CreatePanel<TaskTipPanel>(tip => tip.Play(talk, null, auto: false));
    }
}

public sealed class TaskCompleteEffPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<TaskCompleteEffPanel>(static card => card.Show("EUI_Mission_Complete01"));
    }
}

public sealed class ChapterOpenPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<ChapterOpenPanel>(static card => card.Show(1));
}

/// <summary>The lantern in the soot.</summary>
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
