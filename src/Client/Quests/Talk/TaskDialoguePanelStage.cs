using Orrin.Client.Role.Stages;

namespace Orrin.Client.Quests.Talk;

/// <summary>The first talk of the game, with what the player can answer.</summary>
public sealed class TaskDialoguePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<TaskDialoguePanel>(static window => window.Play(new() { talkId = "task_101_give" }));
        Settle();
        UIManager.GetPanelScript<TaskDialoguePanel>()!.GoOn();
    }
}

/// <summary>Somebody of note is presented before he speaks.</summary>
public sealed class IntroductionStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        UIManager.CreatePanel<TaskDialoguePanel>(static window => window.Play(new() { talkId = "task_110_talk", npcId = "npc_abbot" }));
    }
}
