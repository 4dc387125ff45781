using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>The cart that the role guards, alone or with its team. Escorts.Messages.cs handles the server's messages.</summary>
public sealed partial class Escorts : RoleFeature
{
    private const string ReadyToClimbEscortTimer = "ReadyToClimbEscort";
    private const string ScanTimer = "EscortScanCD";
    private const string SpeedUpTimer = "EscortSpeedUpCD";
    private const string CallTimer = "EscortCallCD";
    private const string LiberateTimer = "LiberateTimeDelay";

    /// <summary>Up to this distance the role counts as beside its cart.</summary>
    private const float MaxDistanceBesideCart = 20;
    private const float GetOnDistance = 4;
    private const int Orange = (int)EscortColors.ESCORT_COLOR_ORANGE;

    public readonly GroupEscortTeamMemberRecord groupEscortTeamMemberRecordData = new();

    /// <summary>The row of the cart; 0 while the role guards none.</summary>
    public int EscortID;

    public Escort? Cart => EscortID == 0 ? null : Find(EscortID);

    /// <summary>The cart's model. Cutscenes show it even if the cart is lost.</summary>
    public string lastVan = "";

    /// <summary>The last cart whose prisoner was freed.</summary>
    public CGameObject? EscortNpc;

    /// <summary>The scene in which a cart last waited for the role; 0 for none. Kept during the ride, and sometimes after it.</summary>
    public int escortNPCScene { get; private set; }

    public Vector3 escortNPCPos { get; private set; }

    internal bool IsBesideCart => EscortID != 0 && escortNPCScene == GameSceneManager.sceneID
        && MathUtils.Distance2DLessEqual(Role.Position, escortNPCPos, MaxDistanceBesideCart);

    /// <summary>The role walks to its cart automatically, and gets on there.</summary>
    public bool followConvoy { get; set; }

    /// <summary>The number of the escort's quest; 0 while it isn't known.</summary>
    public int currentEscortTaskId { get; private set; }

    /// <summary>The seconds left to answer the prisoner. No longer counted once the question is shown.</summary>
    public int liberateTime { get; private set; }

    public int leftEscortChance { get; private set; }

    /// <summary>Helpers who don't want to come along. The leader decides about one after the other.</summary>
    public List<string> refuseName { get; } = [];

    /// <summary>Raised with the number of escorts left, and the carts that the player can have.</summary>
    public Listeners<EscortChoice> escortCountCallBack { get; } = new();

    /// <summary>Raised when robbers attack the cart, with the seconds left to beat them; 0 when the attack is over.</summary>
    public Listeners<int> Attacked { get; } = new();

    /// <summary>Raised with the carts that a search has found.</summary>
    public Listeners<List<EscortScanInfo>> Found { get; } = new();

    /// <summary>Raised each second until the player can search again, with the seconds left; 0 at the end.</summary>
    public Listeners<int> ScanCooldown { get; } = new();

    public override void OnEnter()
    {
        Mirror(groupEscortTeamMemberRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, OnEscortServerMsgReceive);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ANSWER, OnShowAnswerPandel);
        Observe(ObjPropDefine.PropEscortID, OnPropEscortIDChange);
        Observe(ObjPropDefine.PropEscortState, OnPropEscortStateChange);
    }

    public override void OnReady() => ReadyToClimbEscort();

    public override void OnLeave()
    {
        foreach (string timer in (string[])[ReadyToClimbEscortTimer, ScanTimer, LiberateTimer])
            TimerManager.Destroy(timer);
    }

    public static Escort? Find(int id) => TemplateManager.GetTemplateData<EscortData>()?.Find(id);

    public static void SendRequest(C2S_Escort_Sub_Msg request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, [(int)request, .. values]);

    /// <summary>Asks how many escorts are left today, and which carts there are.</summary>
    public static void RequestChoice() => SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_REQ_ESCORT, "");

    /// <summary>Asks where a cart is.</summary>
    public static void RequestEscortPos(ObjectID cart) => SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_SHOW_ESCORT, cart);

    /// <summary>The items of an award at the role's level. A missing award is logged.</summary>
    /// <param name="coins">Escort coins. Their number depends on neither level nor ratio.</param>
    public List<PackDataViewBaseItem> AwardOf(string reward, float ratio = 1, int coins = 0)
    {
        if (TemplateManager.GetTemplateData<EscortRewardData>()?.Find(reward) is not { } row)
        {
            LogSystem.LogError($"Do not find ID:{reward}in EscortRewardData");
            return [];
        }
        string[] entries = [$"{CoinItemId}:{coins}", .. Role.Get<Gains>().GetReward(row).Split(',')];
        return AwardManager.ConvertToList(string.Join(',', entries[(coins > 0 ? 0 : 1)..]), ratio,
            [.. entries[(coins > 0 ? 0 : 1)..].Select(entry => entry.Contains(CoinItemId) || entry.Contains(ChestItemId) ? 1 : ratio)]);
    }

    /// <summary>The award for the cart that has arrived, but hasn't been handed over yet.</summary>
    public List<PackDataViewBaseItem> GetCurrentEscortAward()
    {
        if (Find(Role.IntOf(ObjPropDefine.UnSubmitEscort, 0)) is not { } cart)
            return [];
        string reward = (cart.EscortColor, (CGameObject.EscortWork)Role.IntOf(ObjPropDefine.EscortWork, 0)) switch
        {
            (not Orange, _) or (_, CGameObject.EscortWork.ESCORT_WORK_MAIN) => cart.SucceedReward,
            (_, CGameObject.EscortWork.ESCORT_WORK_HELPER) => cart.HelpReward,
            _ => "",
        };
        return reward.Length == 0 ? [] : AwardOf(reward, Role.FloatOf(ObjPropDefine.RewardInccRate) + 1);
    }

    /// <summary>Updates the role's cart, and its buttons in the main window.</summary>
    public void OnPropEscortIDChange()
    {
        EscortID = Role.IntOf(ObjPropDefine.PropEscortID, 0);
        bool isEscorting = EscortID != 0;
        if (Cart is { } cart && TemplateManager.GetTemplateData<NpcClientData>()?.GetTemplate(cart.EscortNpc) is { } npc)
            lastVan = npc.Resource;

        if (Role.mPlayerMainPanel != null)
            ShowEscort(Role.mPlayerMainPanel, isEscorting);
        if (!isEscorting)
            return;
        UIManager.HidePanel<EscortPanel>();
        UIManager.HidePanel<GroupEscortPanel>();
    }

    /// <summary>Walks to the cart and gets on.</summary>
    /// <param name="showPrompt">Allows a transfer to the cart's scene instead of a walk. The player isn't asked.</param>
    public void OnFindEscortNPCClick(bool showPrompt)
    {
        if (escortNPCScene == 0 || Role.mReadyRide)
            return;
        if (IsBesideCart)
        {
            FindRoadBase.rideHorse = false;

            // Removes what is left of a mount that the role doesn't ride.
            if (!Role.isOnMount)
                Role.Get<Mounts>().DownMount(false, false);
        }
        FindRoadTool.FindPath($"{escortNPCScene}", escortNPCPos, GetOnDistance, static () =>
        {
            StopHere();
            SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_ON);
        }, null, 0, showPrompt);
        followConvoy = true;
    }

    /// <summary>Gets on the escorted cart, walking there first, or off it.</summary>
    public void EscortClimb(bool isOn)
    {
        if (isOn)
        {
            OnFindEscortNPCClick(true);
            return;
        }
        FindRoadTool.BreakAutoMove();
        Role.BreakFollowConvoy();
        followConvoy = false;
        SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_GET_OFF);
        StopHere();
    }

    /// <summary>Drives on towards the destination.</summary>
    public void OnTaskClick()
    {
        if (TemplateManager.GetTemplateData<TaskData>()?.Find(currentEscortTaskId) is { } quest)
            Role.Get<QuestRoad>().StartTask(TaskManager.LinkOf(quest, TaskStages.TASK_STAGE_ACTIVE), quest.ID,
                TaskStages.TASK_STAGE_ACTIVE, crossPathFind: false);
    }

    /// <summary>Drives on after an interruption, if the role is on the cart.</summary>
    public void continue_to_escort()
    {
        if (Role.linkNPC != null && EscortID != 0)
            OnTaskClick();
    }

    /// <summary>Requests the number of escorts done today and their maximum. Calls back with this answer and all later ones.</summary>
    public void CountFor(IListener owner, Action<int, int> callback)
    {
        escortCountCallBack.Add(owner, choice => callback(choice.Total - choice.Left, choice.Total));
        RequestChoice();
    }

    /// <summary>Answers the prisoner.</summary>
    public void LiberateConfirm(bool isLiberate)
    {
        s_plea?.End();
        SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_EVENT_RESPOND, isLiberate ? 0 : 1, Plea);
        if (!isLiberate)
            continue_to_escort();
    }

    public void AddRefuseName(string name)
    {
        refuseName.Add(name);
        if (refuseName.Count == 1)
            ShowRefuseSystemPrompt(name);
    }

    public void RemoveRefuseName(string name)
    {
        if (refuseName.Remove(name) && refuseName is [var next, ..])
            ShowRefuseSystemPrompt(next);
    }

    private void ShowRefuseSystemPrompt(string name) => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(TextManager.GetString("GroupEscortPanel_RefuseEscort"), Text.Escape(name)), PromptType.Style.CANCEL_OK,
        _ =>
        {
            Team.Following.Send(Team.TeamPanel.SubMessageId.KickOffMember, WideStr.Make(name));
            RemoveRefuseName(name);
        }, funCancel: _ => RemoveRefuseName(name), bSpaceCancel: false);

    private static void StopHere()
    {
        if (ObjectManager.mRole?.mVisualTrans.OrNull() is { } model)
            GameCommand.RequstStop(model.Position.X, model.Position.Y, model.Position.Z, MathUtils.Rad3Deg(model.EulerAngles.Y));
    }

    private static void ShowEscort(PlayerMainPanel window, bool isEscorting)
    {
        PlayerMainPanel.Get<QuestTracker>()?.RefreshAllInfo();
        if (window.climbEscortBtn != null)
            window.climbEscortBtn.Active = isEscorting && ObjectManager.mRole is { isOnEscort: false } role
                && role.Get<Escorts>().escortNPCScene != 0;
        if (isEscorting)
            PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("CallEscort", false);
    }

    private void OnPropEscortStateChange()
    {
        if (Role.IntOf(ObjPropDefine.PropEscortState, 0) == (int)EscortStates.ESCORT_STATE_FREE
            && ObjectManager.FindObject(Role.IdOf("EscortNpc").ToString()) is { } npc)
            EscortNpc = npc;
    }

    /// <summary>If the server has set AutoGetOn, a helper gets on the cart again after entering its scene.</summary>
    private void ReadyToClimbEscort()
    {
        if (Role.IsEscortMumber())
            TimerManager.AddTimerRepeat(ReadyToClimbEscortTimer, 0.5, _ => CheckEscortID());
    }

    private void CheckEscortID()
    {
        if (Role.mDataObject is not null
            && (Role.IntOf(ObjPropDefine.PropEscortID, 0) == 0 || Role.IntOf("AutoGetOn", 0) != 1 || CheckAndFindEscort()))
            TimerManager.Destroy(ReadyToClimbEscortTimer);
    }

    private bool CheckAndFindEscort()
    {
        if (escortNPCScene == 0)
            return false;
        if (escortNPCScene == GameSceneManager.sceneID)
            OnFindEscortNPCClick(false);
        SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CANCE_AUTO_GETON);
        return true;
    }
}

/// <summary>The escorts that the player can do today.</summary>
/// <param name="Helps">How often helping others still brings the full award.</param>
public sealed record EscortChoice(int Left, int Total, int Helps, int HelpTotal, List<int> Rows);
