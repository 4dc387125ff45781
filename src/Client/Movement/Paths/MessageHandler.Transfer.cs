using Orrin.Client.Features.Guild;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Messages;

// Transfers of the role to another scene.
public static partial class MessageHandler
{
    /// <summary>The answers of <see cref="Transfer"/>.</summary>
    public const int NoSuchScene = 0;
    public const int TransferBegun = 1;
    public const int TransferRefused = 2;

    private const string AnswerTimer = "CarriedRefusal";
    private const float TransferBarSeconds = 2;

    /// <summary>
    /// The server transfers the role at once, or only says why not. After this time without a transfer, it has been refused.
    /// </summary>
    private const float AnswerSeconds = 3;

    /// <summary>Requests the transfer that the player has chosen last. Called when the bar is full.</summary>
    private static Action? s_request;

    /// <summary>Starts a transfer to a scene, or refuses it.</summary>
    /// <param name="taskID">The quest for which the player goes there; 0 for none.</param>
    public static int Transfer(int targetScene, int taskID)
    {
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(targetScene) is not { } scene || ObjectManager.mRole is not { } role)
            return NoSuchScene;
        if (TransferObstacle(role, scene.LowLevel) is { } reason)
        {
            SystemText.ShowNoneSystemText(reason, isSystem: true);
            return TransferRefused;
        }

        if (taskID != 0)
        {
            QuestLog.OnLogicTaskTransfer(targetScene, taskID);
            return TransferBegun;
        }

        if (!CanLeaveFor(targetScene))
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
        TransferTo(targetScene);
        return TransferBegun;
    }

    /// <summary>Whether only a transfer takes the role there: no road leads into a guild's home, nor into or out of a night city.</summary>
    internal static bool NeedsTransfer(int targetScene) =>
        (GameSceneManager.bInNightCity() || IsNightCity(targetScene) || IsGuildHome(targetScene)) && CanLeaveFor(targetScene);

    /// <summary>
    /// Guild homes, dungeons and similar scenes have their own exits. Only the night cities can be reached from a guild's home, for guild
    /// hunts.
    /// </summary>
    private static bool CanLeaveFor(int targetScene) => GameSceneManager.sceneID < GameConfigManager.GetIntVal("MaxNormalScene")
        || GameSceneManager.bInNightCity() || (GameSceneManager.GetSceneMode() == SceneMode.GuildStation && IsNightCity(targetScene));

    private static bool IsGuildHome(int scene) =>
        GameSceneManager.GetSceneType(TemplateManager.GetTemplateData<SceneClientData>()?.Find(scene)?.script ?? "")
        == SceneMode.GuildStation;

    private static bool IsNightCity(int scene) => TemplateManager.GetTemplateData<SceneClientData>()?.IsNightCity(scene) == true;

    /// <summary>Shows the progress bar, then sends the request.</summary>
    internal static void TransferTo(int scene)
    {
        UIManager.HidePanel(UIManager.GetPanelScript<MapPanel>());
        ShowTransferBar(
            () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MAP, (int)MapPanel.MsgReqType.CS_REQUEST_MAP_SWITCH_SCENE, scene));
    }

    /// <summary>The text that says that a leap, the role's level or a fight prevents a transfer; null if none does.</summary>
    internal static string? TransferObstacle(CRoleObject role, int lowLevel) =>
        role.mDynamicUnit?.yMoveControl?.CheckQingGonging() == true ? TextManager.GetUIString("QingGongCanNotTransfer")
        : role.mLevel < lowLevel ? UtilTools.FormatWith(TextManager.GetSysString("sys_info_tool_box_027"), lowLevel)
        : role.fightState == 1 && role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_OFFER).Count == 0
            ? TextManager.GetSysString("sys_info_map_string4")
        : null;

    private static void ShowTransferBar(Action ask)
    {
        TimerManager.Destroy(AnswerTimer);
        s_request = ask;
        PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(RequestTransfer, PlayerMainPanel.TransformIconType.TRANSFORM,
            TransferBarSeconds, FindRoadTool.CancelTransfer);
    }

    private static void RequestTransfer()
    {
        s_request?.Invoke();
        var role = ObjectManager.mRole;
        TimerManager.AddDelayTimer(AnswerTimer, AnswerSeconds, _ =>
        {
            if (ObjectManager.mRole != role)
                return;
            // A fight has begun meanwhile, such as by a poison that takes effect.
            if (role is { fightState: 1 })
                FindRoadTool.WalkInsteadOfTransfer();
            else
                FindRoadTool.CancelTransfer();
        });
    }
}
