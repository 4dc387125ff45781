using Orrin.Client.Role.Stages;

namespace Orrin.Client.Quests.Talk;

/// <summary>The first dialogue of the game, with the player's possible answers.</summary>
public sealed class TaskDialoguePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<TaskDialoguePanel>(static window => window.Play(new() { talkId = "task_101_give" }));
        FinishLoading();
        UIManager.GetPanelScript<TaskDialoguePanel>()!.Continue();
    }
}

/// <summary>The introduction of an important NPC before a dialogue.</summary>
public sealed class IntroductionStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<TaskDialoguePanel>(static window => window.Play(new() { talkId = "task_110_talk", npcId = "npc_abbot" }));
    }
}
