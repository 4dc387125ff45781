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

/// <summary>The daily errand to carry somebody off from an enemy nation, and home.</summary>
public sealed class Hostages : RoleFeature
{
    private const string KidnapSpeedUpCD = nameof(KidnapSpeedUpCD);
    private const int FirstNation = 1;

    /// <summary>So far before the traveller the role stops.</summary>
    private const float BeforePerson = 2;

    /// <summary>Where the hostage of the present errand is.</summary>
    public OffLineClientTpl? kidnapTarget { get; private set; }

    /// <summary>The player may carry off another one today.</summary>
    public bool MayTakeAnother => GameConfigManager.GetIntVal("MaxKidnapperTimes") >= Role.IntOf(ObjPropDefine.UsedKidnapNum, 0);

    /// <summary>Which of the places the player was sent to; it stays the same until he has been there.</summary>
    private string Choice => Role.Name + "_kidnapTarget";

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_KIDNAP, OnResceiveKidnapMsg);

    public static void RequestKidnapInfo() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_PANEL);

    public static void RequestKidnap() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_ACCEPT);

    public static void RequestKidnapSpeedUp() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_KIDNAP, C2S_Kidnap_SubMsg.C2S_KIDNAP_SUBMSG_REQUEST_SPEEDUP);

    /// <summary>Carries off whoever stands in that circle.</summary>
    public void Kidnap(CheckPos? checkPos)
    {
        if (checkPos == null)
            return;
        if (Role.bKidnap)
            Tell("KidnapPanel_Tip3");
        else if (Role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_KIDNAP) is not [var errand, ..])
            SystemPrompt.ShowMsgBox("", TextManager.GetUIString("KidnapPanel_Tip5"), PromptType.Style.CANCEL_OK,
                _ => Role.Get<DailyActivities>().OnActivityPathFinding(
                    TaskType.SubType.CRITERIA_TYPE_KIDNAP, Role.Nation, null));
        else if (ObjectManager.FindObject(checkPos.NPCstrID) is { } victim && victim.Nation != Role.Nation)
            QuestLog.OnLogicKidnap(errand.taskNo, checkPos.npcID);
        else
            Tell("KidnapPanel_Tip4");
    }

    /// <summary>Walks to the one whom the player shall carry off.</summary>
    /// <param name="isCarried">Doesn't walk into another scene, but is carried there.</param>
    public void OnKidnapTask(Task task, bool isCarried)
    {
        kidnapTarget = GetKidnapTarget();
        if (kidnapTarget is not { } target)
            return;
        FindRoadTool.FindPath($"{(int)Expression.Express(target.SceneID)}", target.Pos, 4, () => Arrive(task),
            null, BeforePerson, isCarried);
    }

    /// <summary>What the present hostage brings.</summary>
    public List<PackDataViewBaseItem> GetCurrentKidnapAward()
    {
        string level = $"bangpiao_{Role.IntOf(ObjPropDefine.PropKidnap, 0)}";
        return TemplateManager.GetTemplateData<EscortRewardData>()?.Find(level) is { } row
            ? AwardManager.ConvertToList(Role.Get<Gains>().GetReward(row))
            : [];
    }

    /// <summary>Where the errand is given and ends: in this scene, or else elsewhere.</summary>
    internal OffLineClientTpl? FindTaskTarget() => TemplateManager.GetTemplateData<OffLineClientData>()?.ItemsForTask
        .Where(place => place.Nation == Role.Nation)
        .OrderByDescending(static place => (int)Expression.Express(place.SceneID) == GameSceneManager.sceneID).FirstOrDefault();

    private static void Tell(string key) => SystemText.ShowMsgTips(TextManager.GetUIString(key)!, PromptType.Style.OK);

    private OffLineClientTpl? GetKidnapTarget()
    {
        var places = Role.Nation == FirstNation
            ? TemplateManager.GetTemplateData<OffLineClientData>()?.ItemsForJH
            : TemplateManager.GetTemplateData<OffLineClientData>()?.ItemsForCT;
        if (places is null or [])
            return null;
        int chosen = Preferences.GetInt(Choice, -1);
        if (chosen < 0 || chosen >= places.Count)
            Preferences.Set(Choice, chosen = Random.Shared.Next(places.Count));
        return places[chosen];
    }

    private void Arrive(Task task)
    {
        Preferences.Set(Choice, -1);
        if (!QuestLog.CheckTaskHadDone(task.ID, showTip: false) && CheckPosManager.GetCheckPos(task.ID) is { } check)
            CheckPosManager.EnterNow(check);
    }

    private void OnResceiveKidnapMsg(MessageValues read)
    {
        switch ((S2C_Kidnap_SubMsg)read.Int())
        {
            case S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SHOW_PANEL:
                Offer(isFree: read.Skip().Int() != 0, seconds: read.Int());
                break;
            case S2C_Kidnap_SubMsg.S2C_KIDNAP_SUBMSG_SPEEDUP_CD:
                TimerManager.AddTimerCount(KidnapSpeedUpCD, read.Int(),
                    static (left, _) => PlayerMainPanel.Get<EscortButtons>()?.SetKidnapSpeedUpBtnCD(left));
                break;
        }
    }

    private static void Offer(bool isFree, int seconds)
    {
        string title = TextManager.GetUIString("KidnapPanel_Title")!;
        if (isFree)
            SystemPrompt.ShowMsgBox(title, TextManager.GetUIString("KidnapPanel_Dec"),
                PromptType.Style.CANCEL_OK, static _ => RequestKidnap());
        else
            SystemPrompt.ShowMsgBox(title, TextManager.GetUIString("KidnapPanel_Tip6"), countDownTime: seconds);
    }
}
