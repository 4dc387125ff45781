using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Messages;

// How the role is carried to another scene.
public static partial class MessageHandler
{
    /// <summary>The answers of <see cref="Transfer"/>.</summary>
    public const int NoSuchScene = 0;
    public const int TransferBegun = 1;
    public const int TransferRefused = 2;

    private const string Refusal = "CarriedRefusal";
    private const float TransferSeconds = 2;

    /// <summary>The server carries the role off at once, or only tells why not. So long after the question that is certain.</summary>
    private const float AnswerSeconds = 3;

    /// <summary>Asks to be carried to a scene, once the bar for it is full. Tells the player why not.</summary>
    /// <param name="taskID">The quest for which the player goes there; 0 for none.</param>
    public static int Transfer(int targetScene, int taskID)
    {
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(targetScene) is not { } scene || ObjectManager.mRole is not { } role)
            return NoSuchScene;
        if (WhyNotCarried(role, scene.LowLevel) is { } reason)
        {
            SystemText.ShowNoneSystemText(reason, isSystem: true);
            return TransferRefused;
        }

        if (taskID != 0)
        {
            QuestLog.OnLogicTaskTransfer(targetScene, taskID);
            return TransferBegun;
        }

        if (!MayLeaveFor(targetScene))
        {
            if (!CRoleObject.followState)
                SystemText.ShowNoneSystemText(TextManager.GetUIString("LeaveGuildStation")!, isSystem: true);
            return TransferRefused;
        }
        if (IsGuildHome(targetScene))
        {
            ShowTransferBar(GuildLife.OnLogicEnterGuildStation);
            return TransferBegun;
        }
        CarryTo(targetScene);
        return TransferBegun;
    }

    /// <summary>No road leads into a guild's home or into the night cities, nor out of these: one has to be carried.</summary>
    internal static bool IsOnlyCarried(int targetScene) =>
        (GameSceneManager.bInNightCity() || IsNightCity(targetScene) || IsGuildHome(targetScene)) && MayLeaveFor(targetScene);

    /// <summary>Guilds' homes, dungeons and the like have a way out of their own. But hunts for the guild begin in its home.</summary>
    private static bool MayLeaveFor(int targetScene) => GameSceneManager.sceneID < GameConfigManager.GetIntVal("MaxNormalScene")
        || GameSceneManager.bInNightCity() || (GameSceneManager.GetSceneMode() == SceneMode.GuildStation && IsNightCity(targetScene));

    private static bool IsGuildHome(int scene) =>
        GameSceneManager.GetSceneType(TemplateManager.GetTemplateData<SceneClientData>()?.Find(scene)?.script ?? "")
        == SceneMode.GuildStation;

    private static bool IsNightCity(int scene) => TemplateManager.GetTemplateData<NightCityPointData>()?.GetScenePointList(scene).Count > 0;

    /// <summary>Fills the bar, and then asks the server.</summary>
    internal static void CarryTo(int scene)
    {
        UIManager.HidePanel(UIManager.GetPanelScript<MapPanel>());
        ShowTransferBar(
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MAP, (int)MapPanel.MsgReqType.CS_REQUEST_MAP_SWITCH_SCENE, scene));
    }

    /// <summary>What keeps the role from being carried anywhere, in words.</summary>
    internal static string? WhyNotCarried(CRoleObject role, int lowLevel) =>
        role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true ? TextManager.GetUIString("QingGongCanNotTransfer")
        : role.mLevel < lowLevel ? UtilTools.FormatWith(TextManager.GetSysString("sys_info_tool_box_027"), lowLevel)
        : role.fightState == 1 && role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER).Count == 0
            ? TextManager.GetSysString("sys_info_map_string4")
        : null;

    private static void ShowTransferBar(Action ask)
    {
        TimerManager.Destroy(Refusal);
        PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(() => Carry(ask), PlayerMainPanel.TransformIconType.TRANSFORM,
            TransferSeconds, FindRoadTool.BreakCarried);
    }

    private static void Carry(Action ask)
    {
        ask();
        var role = ObjectManager.mRole;
        TimerManager.AddDelayTimer(Refusal, AnswerSeconds, _ =>
        {
            if (ObjectManager.mRole == role)
                FindRoadTool.BreakCarried();
        });
    }
}
