namespace Orrin.Client.Quests;

/// <summary>The talk with an NPC.</summary>
public sealed partial class TaskDialoguePanel : PanelLogic
{
    /// <summary>The first of those who talk.</summary>
    public Node? npc1 => Unbuilt.Here<Node?>(null);
}
