using Orrin.Client.Quests.Talk;
using Orrin.Client.Units;

namespace Orrin.Client.Scene;

/// <summary>
/// What the client itself places in a scene: NPCs from the tables, and the statues of worshipped players.
/// </summary>
public static partial class SpecialCullingManager
{
    /// <summary>The placed NPCs by their ids in the tables.</summary>
    public static Dictionary<string, GameObjectUnit> taskNpcDic { get; } = [];

    /// <summary>Places the NPCs of a scene, once it is loaded.</summary>
    public static void GenerateCurrentSceneDoor(int sceneID)
    {
        if (GameScene.mainScene is not { } scene
            || TemplateManager.GetTemplateData<SceneFuncNpcData>()?.GetSceneFuncNpcList(sceneID) is not { } rows)
            return;
        foreach (var row in rows)
            taskNpcDic[row.id] = scene.CreateSpecStaticUnit(row);
    }

    /// <summary>Clears the list of NPCs; the scene destroys them.</summary>
    public static void RecycleNpcObj() => taskNpcDic.Clear();

    /// <summary>Shows the placed NPCs, or hides them from a role that is in another phase of the story.</summary>
    public static void ChangeTaskNpcLayer(bool isShow)
    {
        foreach (var unit in taskNpcDic.Values)
            if (unit.ins.OrNull() is { } npc)
                npc.SetLayerRecursively(
                    !isShow ? GameLayer.Layer_Invisible : IsTalking(npc) ? GameLayer.Layer_Dialogue : GameLayer.Layer_Monster);
    }

    private static bool IsTalking(Node npc) => UIManager.GetPanelScript<TaskDialoguePanel>()?.npc1.OrNull() == npc;
}
