using Orrin.Client.Quests.Talk;
using Orrin.Client.Units;

namespace Orrin.Client.Scene;

/// <summary>
/// What the client itself places in a scene: people of the tables, who are no objects of the server, and the statues of the worshipped.
/// </summary>
public static partial class SpecialCullingManager
{
    /// <summary>The people whom the scene itself has placed, by their ids in the tables.</summary>
    public static Dictionary<string, GameObjectUnit> taskNpcDic { get; } = [];

    /// <summary>Places the people of a scene, once it is loaded.</summary>
    public static void GenerateCurrentSceneDoor(int sceneID)
    {
        if (GameScene.mainScene is not { } scene
            || TemplateManager.GetTemplateData<SceneFuncNpcData>()?.GetSceneFuncNpcList(sceneID) is not { } rows)
            return;
        foreach (var row in rows)
            taskNpcDic[row.id] = scene.CreateSpecStaticUnit(row);
    }

    /// <summary>Forgets the scene's people; the scene itself ends them.</summary>
    public static void RecycleNpcObj() => taskNpcDic.Clear();

    /// <summary>Shows the scene's people, or hides them from a role who lives in another time of the story.</summary>
    public static void ChangeTaskNpcLayer(bool isShow)
    {
        foreach (var unit in taskNpcDic.Values)
            if (unit.ins.OrNull() is { } person)
                person.SetLayerRecursively(
                    !isShow ? GameLayer.Layer_Invisible : IsTalking(person) ? GameLayer.Layer_Dialogue : GameLayer.Layer_Monster);
    }

    private static bool IsTalking(Node person) => UIManager.GetPanelScript<TaskDialoguePanel>()?.npc1.OrNull() == person;
}
