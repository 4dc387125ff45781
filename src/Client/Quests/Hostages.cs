/*
 * Runs the player's side of the kidnapping quest: the requests to the server, the offer it sends
 * back, the walk to a victim and the attempt itself. A walk draws a random victim and keeps its
 * index in the preferences, so that later walks lead to the same one until the role arrives.
 * Kidnap checks the conditions in the client and then hands over to QuestLog. Server messages are
 * read value by value, so the order of the reads matters.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Platform;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Quests;

/// <summary>The quest to kidnap an NPC of the other nation for the guild.</summary>
public sealed class Hostages : RoleFeature
{
    private const string SpeedUpTimer = "KidnapSpeedUpCD";
    private const int FirstNation = 1;

    /// <summary>How far before the target the role stops.</summary>
    private const float StopDistance = 2;

    /// <summary>The target of the last walk to kidnap an NPC.</summary>
    public OffLineClientTpl? kidnapTarget { get; private set; }

    /// <summary>Whether the player has kidnappings left for today.</summary>
    public bool MayTakeAnother => GameConfigManager.GetIntVal("MaxKidnapperTimes") >= Role.IntOf(ObjPropDefine.UsedKidnapNum, 0);

    /// <summary>The preference that keeps the target until a walk has led the role there.</summary>
    private string TargetKey => Role.Name + "_kidnapTarget";

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP, OnResceiveKidnapMsg);

    public static void RequestKidnapInfo() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_PANEL);

    /// <summary>
    /// Sent when the player confirms the offer in ShowKidnapOffer.
    /// </summary>
    public static void RequestKidnap() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_ACCEPT);

    public static void RequestKidnapSpeedUp() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_SPEEDUP);

    /// <summary>Tries to kidnap the NPC of a trigger area.</summary>
    public void Kidnap(CheckPos? checkPos)
    {
        // The checks run in order: a role that already has a hostage is told so, one without the
        // quest is offered the way to it, and only then is the NPC looked at. An NPC that isn't
        // found gets the same notice as one of the role's own nation.
        if (checkPos == null)
            return;
        if (Role.bKidnap)
            ShowNotice("KidnapPanel_Tip3");
        else if (Role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_KIDNAP) is not [var quest, ..])
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("KidnapPanel_Tip5"), PromptType.Style.CANCEL_OK,
                _ => Role.Get<DailyActivities>().OnActivityPathFinding(
                    TaskType.SubType.CRITERIA_TYPE_KIDNAP, Role.Nation, null));
        else if (ObjectManager.FindObject(checkPos.NPCstrID) is { } victim && victim.Nation != Role.Nation)
            QuestLog.OnLogicKidnap(quest.taskNo, checkPos.npcID);
        else
            ShowNotice("KidnapPanel_Tip4");
    }

    /// <summary>Walks to the NPC that the player has to kidnap.</summary>
    /// <param name="canTransfer">Whether the role may be transferred to another scene instead of walking there.</param>
    public void OnKidnapTask(Task task, bool canTransfer)
    {
        // Set even when no target is found, so an earlier target doesn't linger.
        kidnapTarget = GetKidnapTarget();
        if (kidnapTarget is not { } target)
            return;
        FindRoadTool.FindPath($"{(int)Expression.Express(target.SceneID)}", target.Pos, 4, () => OnArrived(task),
            null, StopDistance, canTransfer);
    }

    public List<PackDataViewBaseItem> GetCurrentKidnapAward()
    {
        // The reward row is found by name: a PropKidnap of 2 looks up "bangpiao_2". Without such a
        // row the list is empty.
        string level = $"bangpiao_{Role.IntOf(ObjPropDefine.PropKidnap, 0)}";
        return TemplateManager.GetTemplateData<EscortRewardData>()?.Find(level) is { } row
            ? AwardManager.ConvertToList(Role.Get<Gains>().GetReward(row))
            : [];
    }

    /// <summary>The NPC who gives the quest, and to whom the hostage is brought; preferably in the current scene.</summary>
    internal OffLineClientTpl? FindTaskTarget() => TemplateManager.GetTemplateData<OffLineClientData>()?.ItemsForTask
        .Where(target => target.Nation == Role.Nation)
        .OrderByDescending(static target => (int)Expression.Express(target.SceneID) == GameSceneManager.sceneID).FirstOrDefault();

    private static void ShowNotice(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key)!, PromptType.Style.OK);

    private OffLineClientTpl? GetKidnapTarget()
    {
        // Nation 1 draws from the first list, and every other value from the second.
        var targets = Role.Nation == FirstNation
            ? TemplateManager.GetTemplateData<OffLineClientData>()?.ItemsForJH
            : TemplateManager.GetTemplateData<OffLineClientData>()?.ItemsForCT;
        // An empty list has to stop here, since the index drawn below would be outside it.
        if (targets is null or [])
            return null;
        // The preference holds an index into the list, not an id. With 5 targets, 0 to 4 are kept,
        // while -1 or a leftover 5 leads to a new draw, which is stored at once.
        int chosen = Preferences.GetInt(TargetKey, -1);
        if (chosen < 0 || chosen >= targets.Count)
            Preferences.Set(TargetKey, chosen = Random.Shared.Next(targets.Count));
        return targets[chosen];
    }

    private void OnArrived(Task task)
    {
        // Forgets the victim on arrival, even if the quest is already done, so the next walk draws
        // again.
        Preferences.Set(TargetKey, -1);
        // The walk ends StopDistance before the target, so the quest's area is entered explicitly
        // here.
        if (!QuestLog.CheckTaskHadDone(task.ID, showTip: false) && CheckPosManager.GetCheckPos(task.ID) is { } check)
            CheckPosManager.EnterNow(check);
    }

    private void OnResceiveKidnapMsg(MessageValues message)
    {
        // The first value selects the kind of message; other kinds are ignored.
        switch ((S2C_Kidnap_SubMsg)message.Int())
        {
            case S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SHOW_PANEL:
                // Skips one value, then reads the flag and the seconds. Arguments are evaluated as
                // written, so swapping them would swap the values.
                ShowKidnapOffer(isFree: message.Skip().Int() != 0, seconds: message.Int());
                break;
            case S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SPEEDUP_CD:
                TimerManager.AddTimerCount(SpeedUpTimer, message.Int(),
                    static (left, _) => PlayerMainPanel.Get<EscortButtons>()?.SetKidnapSpeedUpBtnCD(left));
                break;
        }
    }

    private static void ShowKidnapOffer(bool isFree, int seconds)
    {
        string title = TextManager.GetUIString("KidnapPanel_Title")!;
        // Only the free offer can send a request. The other box just shows a countdown, and
        // seconds is used only there.
        if (isFree)
            SystemPrompt.ShowMsgBox(title, TextManager.GetUIString("KidnapPanel_Dec"),
                PromptType.Style.CANCEL_OK, static _ => RequestKidnap());
        else
            SystemPrompt.ShowMsgBox(title, TextManager.GetUIString("KidnapPanel_Tip6"), countDownTime: seconds);
    }
}
