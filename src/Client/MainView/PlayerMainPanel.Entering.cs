using Orrin.Client.Features;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Shop;
using Orrin.Client.Quests;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.MainView;

// What changes with the role and its scene.
public partial class PlayerMainPanel
{
    [NodeName]
    private static readonly string[] s_hiddenInScenes =
        ["WelfareTimeDown", "FightTime", "Auction", "BorderAuction", "BossRankPanel", "BordScore", "SecretDataBtn", "BorderBoom"];

    [NodeName]
    private static readonly string[] s_shownInScenes =
        ["LeftTopPanel", "LeftCenterPanelTweenNode", "RightTopPanel", "map", "TaskTab", "GroupTab", "FightTime/QuitActivity"];

    /// <summary>What the window follows of its role.</summary>
    private (string Property, Action Changed)[] RoleProperties =>
    [
        (ObjPropDefine.PropRedemptionsFlags, SetReturnBtnState),
        (ObjPropDefine.PropRedemptionsNum, SetReturnBtnState),
        (ObjPropDefine.PropGuildName, ShowGuildlessness),
        (ObjPropDefine.CardPickedFlag, ShowCards),
        (ObjPropDefine.MonthCardEndDate, ShowCards),
        (ObjPropDefine.ForeverCardState, ShowCards),
    ];

    /// <summary>Back to how it looks in an ordinary scene.</summary>
    public void Reset()
    {
        Run(ExitMode);
        Node.Active = true;
        foreach (string name in s_hiddenInScenes)
            Need(name).Active = false;
        foreach (string name in s_shownInScenes)
            Need(name).Active = true;
        foreach (string name in (string[])["headbg", "VIPTitle", "NotVIPDisplay", "GroupTab"])
            Need<Button>(name).Usable = true;
        UIManager.SetJoyStickState(true);
        Run(
            () => SetBottomElemState(true),
            () => SetFunctionState(false),
            UIManager.HidePanel<CampBattleOverPanel>,
            ChooseQuests,
            ShowOrdinaryParts,
            SetCameraView);
    }

    /// <summary>A new role stands in the scene: follows it from now on.</summary>
    public void OnRoleEnter()
    {
        if (Role is not { } role)
            return;
        Run(
            Camps.OnLogicLoopupCampInfo,
            Camps.OnLogicLoopupKingSkill1State,
            Camps.OnLogicLoopupKingSkill2State,
            Camps.OnLogicQuestSelfAuction,
            OnChangeScene);
        foreach (var (property, changed) in RoleProperties)
        {
            changed();
            role.Changes(property).Add(this, _ => changed());
        }

        var functions = role.Get<Functions>();
        functions.Changed.Add(this, _ => Run(() => UpdateFuncActivityPreBtn(functions.nextFa), ShowGuildlessness));
        functions.Opened.Add(this, ShowFuncActivitySuccessUIs);
        Run(UpdateFunctionPanel);
        foreach (var block in _blocks)
            Run(() => block.OnReady(role));
    }

    /// <summary>Lets go of the role when its scene ends.</summary>
    public void OnSceneExit()
    {
        Run(ExitMode);
        foreach (var block in _blocks)
            Run(block.OnLeave);
    }

    /// <summary>Shows the way back to those who were away for long, while they have something left to redeem.</summary>
    public void SetReturnBtnState() => Need("ReturnMain").Active = Role is { } role && role.LongOf(ObjPropDefine.PropRedemptionsFlags) != 0
        && GameConfigManager.GetIntVal("RedemptionsMaxNum") > role.IntOf(ObjPropDefine.PropRedemptionsNum, 0);

    /// <summary>Who could be in a guild and isn't is asked to look for one.</summary>
    private void ShowGuildlessness() =>
        Need("ApplyGuild").Active = Role is { } role && !role.IsJionGuild()
            && role.Get<Functions>().CheckFuncActivity(FuncType.Guild, false);

    /// <summary>Today's presents of the player's cards wait.</summary>
    private void ShowCards() => RefreshCardState(
        new[] { EmCardType.EM_CARD_MONTH, EmCardType.EM_CARD_FORERVER }
            .Select(static card => Role?.Get<Payments>().GetCardState(card) == CardState.NoGet));

    private void OnChangeScene() => Run(OnChangeSceneMiniMapUpdate);

    private void ShowOrdinaryParts()
    {
        if (Role?.Get<SecretScenes>().CheckCloseCamera() == true)
            return;
        Need("SecretPanel").Active = false;
        Need("HangUp").Active = Need("LeftCenterPanel").Active = true;
        Need("Mail").Active = Role?.Get<Functions>().CheckFuncActivity(FuncType.Mail, false) == true;
        Need("Role").Active = HasPartner;
    }
}
