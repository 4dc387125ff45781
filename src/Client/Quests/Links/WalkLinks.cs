using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests.Links;

/// <summary>Links that take the role somewhere, or ask the server for something.</summary>
internal static class WalkLinks
{
    private const float Near = 2;

    private static readonly LinkTarget s_nowhere = new("Empty", static _ => { });
    private static readonly LinkTarget s_scene = new("Transfer", static link => MessageHandler.Transfer(link.Number, 0));
    private static readonly LinkTarget s_border = new("Border", static _ => MessageHandler.Transfer(GameConfigManager.GetIntVal("BorderSceneId"), 0));
    private static readonly LinkTarget s_enemies = new("HangUp", static _ => OnHangUpEvent());
    private static readonly LinkTarget s_mount = new("MountPanel", static link => UIManager.PresentMountPanel(link[0], link[1]));
    private static readonly LinkTarget s_daily = new("DailyTask", static _ => QuestLog.OnLogicAcceptTask(TaskType.Type.QUEST_TYPE_DAILY));
    private static readonly LinkTarget s_bounty = new("TeamWanted", static link =>
    {
        UIManager.HideAllPanelAboveNormal(false);
        ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find(link.Number));
    });

    /// <summary>Walks to the nearest place of this scene where automatic play finds enemies, or else to the first one of all.</summary>
    private static void OnHangUpEvent()
    {
        UIManager.HideAllPanelAboveNormal(false);
        if (ObjectManager.mRole is not { } role || TemplateManager.GetTemplateData<HangUpPointData>() is not { } points)
            return;
        var place = points.GetPointsByScene(GameSceneManager.sceneID).MinBy(point => Vector3.Distance(point.PositionVec, role.Position)) ?? points.GetAll().FirstOrDefault();
        if (place != null)
            FindRoadTool.FindPath($"{place.SceneID}", place.PositionVec, Near, null, null, 0, bTransfer: true);
    }
}
