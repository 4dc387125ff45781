using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using static Orrin.Data.Protocol.MessageDefine.TASK_CLIENT_SECOND;

namespace Orrin.Client.Quests;

/// <summary>Requests to the server about quests. Most are answered by changes of their rows.</summary>
public sealed partial class QuestLog
{
    private const float TransferSeconds = 2;
    private const string DelayerClearsSubmitTaskID = nameof(DelayerClearsSubmitTaskID);
    private const double AnswerTimeoutSeconds = 3;

    private static int s_submitTaskID;

    public static void OnLogicAcceptTask(TaskType.Type taskType) => SendQuest(CLIENT_QUEST_SUB_ACCEPT, (int)taskType);

    public static void OnLogicAcceptTaskByNpc(string npcId) => SendQuest(CLIENT_QUEST_ACCEPT_BYNPC, npcId);

    public static void OnLogicAcceptFixedTask(int taskId) => SendQuest(CLIENT_QUEST_SUB_ACCEPT_FIXED_TASK, taskId);

    /// <summary>Starts a quest that is still locked, mostly at its NPC.</summary>
    public static void OnLogicActiveTask(int taskId) => SendQuest(CLIENT_QUEST_SUB_ACTIVE, taskId);

    public static void OnLogicSubmitTask(int taskId) => SendQuest(CLIENT_QUEST_SUB_SUBMIT, taskId);

    public static void OnLogicGiveupTask(int taskId) => SendQuest(CLIENT_QUEST_SUB_GIVEUP, taskId);

    public static void OnLogicRefreshTask(TaskType.Type type, int refreshType, int camp, int taskId) =>
        SendQuest(CLIENT_QUEST_SUB_REFRESH, (int)type, refreshType, camp, taskId);

    public static void OnLogicRefreshBorderTask(int taskId, int refreshType) =>
        SendQuest(CLIENT_QUEST_SUB_REFRESH_FIXED_TASK, taskId, refreshType);

    public static void OnLogicChapterEnd(int taskId) => SendQuest(CLIENT_QUEST_SUB_CHAPTER_END, taskId);

    /// <summary>Asks the server to move the role to the quest's phase of the story.</summary>
    public static void OnLogicSwitchGroup(int taskId) => SendQuest(CLIENT_QUEST_SUB_SWITCH_GROUP, taskId);

    public static void OnLogicSwitchScene(int taskId) => SendQuest(CLIENT_QUEST_SUB_SWITCH_SCENE, taskId);

    public static void OnLogicSelectCamp(int taskId) => SendQuest(CLIENT_QUEST_SUB_SELECT_CAMP, taskId);

    /// <summary>Reports that a quest's cutscene is over.</summary>
    public static void OnLogicCGDone(int taskId) => SendQuest(CLIENT_QUEST_SUB_CG_DONE, taskId);

    public static void OnLogicRequestPlayCG(int taskId) => SendQuest(CLIENT_QUEST_SUB_REQUEST_PLAY_CG, taskId);

    public static void OnLogicStartAnswer(int taskId) => SendQuest(CLIENT_QUEST_SUB_START_ANSWER, taskId);

    /// <summary>Requests how many quests of a kind the player has done today, or this week for weekly ones, and the limit.</summary>
    public static void OnLogicRequestDetialInfo(TaskType.Type taskType) => SendQuest(CLIENT_QUEST_SUB_DETAIL_INFO_REQ, (int)taskType);

    public static void OnLogicRequestTransform(int taskId) => SendQuest(CLIENT_QUEST_SUB_TRANSFORM_REQ, taskId);

    public static void OnLogicDestoryTaskComplete(int taskId) => Report(taskId, CLIENT_QUEST_SUB_DESTORY, taskId);

    public static void OnLogicTaskDialogEnd(int taskId, string npcId) => Report(taskId, CLIENT_QUEST_SUB_DIALOGEND, taskId, npcId);

    public static void OnLogicTaskGatherItem(int taskId, string itemId) => Report(taskId, CLIENT_QUEST_SUB_GATHERITEM, itemId);

    /// <summary>Reports that the role has used a quest's object, such as a bell.</summary>
    public static void OnLogicTaskGatherItem(string itemId, int taskId) => SendQuest(CLIENT_QUEST_SUB_USEITEM, itemId, taskId);

    public static void OnLogicStealInfo(int taskId, string npcId) => Report(taskId, CLIENT_QUEST_SUB_STEAL_INFO, taskId, npcId);

    public static void OnLogicTigerEscortEvent(int taskId, string npcId) =>
        Report(taskId, CLIENT_QUEST_SUB_TIGER_ESCORT_EVENT, taskId, npcId);

    public static void OnLogicKidnap(int taskId, string npcId) => Report(taskId, CLIENT_QUEST_SUB_KIDNAP, taskId, npcId);

    /// <param name="state">1 when an automatic walk or auto combat begins, 0 when it ends or pauses. On a cart, 1 isn't sent.</param>
    public static void OnLogicSetAutoWalkState(int state)
    {
        if (state != 1 || ObjectManager.mRole?.linkNPC == null)
            SendQuest(CLIENT_QUEST_SUB_AUTO_WALK, state);
    }

    public static void TeamOfferSwitchGroup() => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_TEAMOFFER, MessageDefine.C2SIntimacyOfferSubMsg.C2S_TEAMOFFER_SUB_MSG_ENTRY_GROUP);

    /// <summary>Asks the player whether to be transferred to a quest's scene.</summary>
    public static void OnLogicTaskTransfer(int targetScene, int taskID)
    {
        string name = MapConfigManager.GetSceneNameInText(targetScene);
        SystemPrompt.ShowMsgBox("UI_Tips", UtilTools.FormatWith(TextManager.GetUIString("confirmTransfer"), name),
            PromptType.Style.CANCEL_OK, _ =>
                PlayerMainPanel.Get<TransferBar>()?.ShowTransferSlider(() => OnLogicSwitchScene(taskID),
                    PlayerMainPanel.TransformIconType.TRANSFORM, TransferSeconds));
    }

    /// <summary>Whether a step of the quest has just been reported, and the server has yet to answer.</summary>
    public static bool CheckTaskHadDone(int taskID, bool showTip)
    {
        bool isDone = taskID == s_submitTaskID;
        if (isDone && showTip)
            SystemText.ShowMsgTips(TextManager.GetUIString("TaskHasSubmitPleaseWait"), PromptType.Style.OK);
        return isDone;
    }

    public static void SetLastSubmitTask(int taskID)
    {
        s_submitTaskID = taskID;
        TimerManager.Destroy(DelayerClearsSubmitTaskID);
        TimerManager.AddDelayTimer(DelayerClearsSubmitTaskID, AnswerTimeoutSeconds, static _ => s_submitTaskID = 0);
    }

    /// <summary>Called when the server has answered.</summary>
    internal static void ForgetLastSubmitTask(int taskID)
    {
        if (s_submitTaskID == taskID)
            s_submitTaskID = 0;
    }

    private static void SendQuest(MessageDefine.TASK_CLIENT_SECOND request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, [request, .. values]);

    private static void Report(int taskId, MessageDefine.TASK_CLIENT_SECOND request, params object[] values)
    {
        SendQuest(request, values);
        SetLastSubmitTask(taskId);
    }
}
