using Orrin.Client.Combat;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Scene;
using Orrin.Framework.Objects;

namespace Orrin.Client.MainView;

// What changes with the role and its scene.
public partial class PlayerMainPanel
{
    [NodeName]
    private static readonly string[] s_hiddenInScenes =
    [
        "WelfareTimeDown", "FightTime", "Auction", "BorderAuction", "BossRankPanel", "BordScore", "SecretDataBtn", "BorderBoom",
        "PlunderBattleTab", "AreaBattleTab", "BorderBattleTab", "AsuraTab", "GuildTab", "NightCityTab", "MeleeBattleTab", "CrossBattleTab",
    ];

    [NodeName]
    private static readonly string[] s_shownInScenes =
        ["LeftTopPanel", "LeftCenterPanelTweenNode", "RightTopPanel", "map", "TaskTab", "GroupTab", "FightTime/QuitActivity"];

    /// <summary>What the window follows of its role.</summary>
    private (string Property, BindCallBackDelelage Changed)[] RoleProperties =>
    [
        (ObjPropDefine.PropNationPost, CheckCallHelpState),
        (ObjPropDefine.PropGuildPosition, OnGuildPositionChange),
        (ObjPropDefine.OpenCharge, ShowChargeGos),
        (ObjPropDefine.PropVipLevel, ShowVipLevel),
        (ObjPropDefine.PropRedemptionsFlags, SetReturnBtnState),
        (ObjPropDefine.PropRedemptionsNum, SetReturnBtnState),
    ];

    /// <summary>Back to how it looks in an ordinary scene.</summary>
    public void Reset()
    {
        Node.Active = true;
        foreach (string name in s_hiddenInScenes)
            Need(name).Active = false;
        foreach (string name in s_shownInScenes)
            Need(name).Active = true;
        foreach (string name in (string[])["headbg", "VIPTitle", "NotVIPDisplay", "GroupTab"])
            Need<Button>(name).Usable = true;
        UIManager.SetJoyStickState(true);
        Run(
            () => TeamDpsPanelOpen(false),
            () => SetBottomElemState(true),
            () => OnHideTopBtnClick(true),
            () => SetFunctionState(false),
            ForgetRoleRedPoint,
            () => UIManager.HidePanel(UIManager.GetPanelScript("CampBattleOverPanel")),
            ChooseQuests,
            CloseBattleParts,
            ShowOrdinaryParts,
            SetCameraView);
    }

    /// <summary>A new role stands in the scene: follows it from now on.</summary>
    public void OnRoleEnter()
    {
        if (Role is not { } role)
            return;
        Run(
            MessageHandler.OnLogicLoopupCampInfo,
            MessageHandler.OnLogicLoopupKingSkill1State,
            MessageHandler.OnLogicLoopupKingSkill2State,
            MessageHandler.OnLogicQuestSelfAuction,
            () => OnChangeScene(),
            () => SetFriendRequestBtnState(),
            IniWelfareRedPoint);
        foreach (var (property, changed) in RoleProperties)
            BindPropManager.BindProp(role, property, changed, FirstCall: true);
        role.friendRecord.RegistCallback(UpdateFriendCount);
        role.Get<Skills>().skillCDData.Changed.Add(this, UpdateSkillCD);
        var functions = role.Get<Functions>();
        functions.Changed.Add(this, _ => UpdateFuncActivityPreBtn(functions.nextFa));
        functions.Opened.Add(this, ShowFuncActivitySuccessUIs);
        role.Get<QuestLog>().taskRecordData.Changed.Add(this, OnNewTaskQG);
        role.Get<QuestLog>().taskRecordData.Changed.Add(this, _ => ShowMainTaskTip());
        Run(InitCallHelpPart, ResetActivityBtn, UpdateFunctionPanel, ShowBianStoneExtraPanel);
        foreach (var block in _blocks)
            Run(() => block.OnReady(role));
    }

    /// <summary>Lets go of the role when its scene ends.</summary>
    public void OnSceneExit()
    {
        if (Role is not { } role)
            return;
        foreach (var (property, changed) in RoleProperties)
            BindPropManager.UnBindProp(role, property, changed);
        ServerRedPointManager.RedPointUnRegist(ShowRedPointCallBack);
        role.friendRecord.UnRegistCallback(UpdateFriendCount);
        Run(ClearRightActivityBtn);
        foreach (var block in _blocks)
            Run(block.OnLeave);
    }

    /// <summary>Lists quests and other errands anew.</summary>
    public void RefreshAllInfo()
    {
        if (Role?.Get<QuestLog>().taskRecordData is not { } quests)
            return;
        foreach (var quest in quests.GetAllData().Values.ToArray())
            RefreshTaskInfo(quest);
        foreach (string key in fastTaskInfos.Keys.ToArray())
            if (!key.Contains(activityTipID) && !quests.HasKey(UtilTools.IntParse(key)))
                RemoveTaskInfo(key);
    }

    /// <summary>Shows the way back to those who were away for long, while they have something left to redeem.</summary>
    public void SetReturnBtnState(IGameSceneObject? sceneObj)
    {
        long flags = 0;
        int redeemed = 0;
        sceneObj?.QueryPropInt64(ObjPropDefine.PropRedemptionsFlags, out flags);
        sceneObj?.QueryPropInt(ObjPropDefine.PropRedemptionsNum, out redeemed);
        Need("ReturnMain").Active = flags != 0 && GameConfigManager.GetIntVal("RedemptionsMaxNum") > redeemed;
    }

    private void OnChangeScene(params object?[] args)
    {
        Run(InitRoleInfo, HideAllFunction, DestroyTakePhoto, OnChangeSceneMiniMapUpdate, InitWantedRecord);
        if (Role is { } role)
        {
            role.applyRecord.FriendApplyRecordChange.AppendCalls(SetFriendRequestBtnState);
            role.receiveGiftHistory.onRecordAdd.AppendCalls(SetGiftReceiveBtnState);
            role.levelGiftRecordData.RegistCallback(OnLevelGiftRecordChanged);
        }

        Run(OnChangeSceneTeam, CloseAsuraBattle);
    }

    private void HideAllFunction()
    {
        foreach (var button in npcBtns.Values)
            button.Active = false;
    }

    private void ShowOrdinaryParts()
    {
        if (GameSceneManager.GetSceneMode() is SceneMode.PlunderBattle or SceneMode.Arena or SceneMode.EnemyChallenge || Role?.CheckCloseCamera() == true)
            return;
        Need("SecretPanel").Active = false;
        Need("HangUp").Active = Need("LeftCenterPanel").Active = true;
        Need("Mail").Active = Role?.Get<Functions>().CheckFuncActivity(FuncType.Mail, false) == true;
        Need("Role").Active = HasPartner;
    }
}
