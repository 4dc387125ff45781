/*
 * Carries out links that need code of their own, such as transfers, walks and activities.
 * LinkTarget gathers these static fields into one dictionary by key; CRoleObject.GoToEvent looks a
 * key up there and calls Lead with the link's parameters. Keys must be unique among all targets,
 * or building that dictionary throws. No target here gives a lock reason, so GoToEvent never stops
 * at one.
 */
using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Scene;

namespace Orrin.Client.Quests.Links;

internal static class WalkLinks
{
    private const float ArrivalDistance = 2;

    /// <summary>
    /// Does nothing, but without it GoToEvent would try to open a window named "Empty".
    /// </summary>
    public static readonly LinkTarget Nowhere = new("Empty", static _ => { });
    public static readonly LinkTarget Scene = new("Transfer", static link => MessageHandler.Transfer(link.Number, 0));
    public static readonly LinkTarget Border = new("Border",
        static _ => MessageHandler.Transfer(GameConfigManager.GetIntVal("BorderSceneId"), 0));
    public static readonly LinkTarget Enemies = new("HangUp", static _ => OnHangUpEvent());

    /// <summary>Walks to the enemies that drop the item.</summary>
    public static readonly LinkTarget Foes = new("Foes", static link =>
    {
        UIManager.HideAllPanelAboveNormal(false);
        Walks.PathFinding(link.Params, ArrivalDistance);
    });

    /// <summary>
    /// Params "3:1" passes 3 and 1; "3" alone passes 3 and 0.
    /// </summary>
    public static readonly LinkTarget Mount = new("MountPanel", static link => UIManager.PresentMountPanel(link[0], link[1]));
    public static readonly LinkTarget Daily = new("DailyTask", static _ => QuestLog.OnLogicAcceptTask(TaskType.Type.QUEST_TYPE_DAILY));
    public static readonly LinkTarget Bounty = new("TeamWanted", static link =>
    {
        UIManager.HideAllPanelAboveNormal(false);
        ObjectManager.mRole?.Get<DailyActivities>().OnClickActivity(TemplateManager.GetTemplateData<ActivityData>()?.Find(link.Number));
    });

    /// <summary>Walks to the nearest place for auto combat in this scene, or else to the first one of all.</summary>
    private static void OnHangUpEvent()
    {
        UIManager.HideAllPanelAboveNormal(false);
        if (ObjectManager.mRole is not { } role || TemplateManager.GetTemplateData<HangUpPointData>() is not { } points)
            return;
        // Without points in this scene, MinBy yields null and the first point of the whole table
        // is taken. That may lie in another scene, so the path is given the point's own SceneID.
        var target = points.GetPointsByScene(GameSceneManager.sceneID).MinBy(point => Vector3.Distance(point.PositionVec, role.Position))
            ?? points.GetAll().FirstOrDefault();
        if (target != null)
            FindRoadTool.FindPath($"{target.SceneID}", target.PositionVec, ArrivalDistance, null, null, 0, bTransfer: true);
    }
}
