using Orrin.Client.Features;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Shop;
using Orrin.Client.Quests;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.MainView;

// Connects the window with each new role, and resets it for each scene.
public partial class PlayerMainPanel
{
    [NodeName]
    private static readonly string[] s_hiddenByReset =
        ["WelfareTimeDown", "FightTime", "Auction", "BorderAuction", "BossRankPanel", "BordScore", "SecretDataBtn", "BorderBoom"];

    [NodeName]
    private static readonly string[] s_shownByReset =
        ["LeftTopPanel", "LeftCenterPanelTweenNode", "RightTopPanel", "map", "TaskTab", "GroupTab", "FightTime/QuitActivity"];

    private (string Property, Action Changed)[] RoleProperties =>
    [
        (ObjPropDefine.PropRedemptionsFlags, SetReturnBtnState),
        (ObjPropDefine.PropRedemptionsNum, SetReturnBtnState),
        (ObjPropDefine.PropGuildName, ShowGuildReminder),
        (ObjPropDefine.CardPickedFlag, ShowCardReminder),
        (ObjPropDefine.MonthCardEndDate, ShowCardReminder),
        (ObjPropDefine.ForeverCardState, ShowCardReminder),
    ];

    /// <summary>Returns the window to its normal state.</summary>
    public void Reset()
    {
        Run(ExitMode);
        Node.Active = true;
        foreach (string name in s_hiddenByReset)
            Need(name).Active = false;
        foreach (string name in s_shownByReset)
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

    /// <summary>Called when a new role is ready in a scene.</summary>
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
        functions.Changed.Add(this, _ => Run(() => UpdateFuncActivityPreBtn(functions.nextFa), ShowGuildReminder));
        functions.Opened.Add(this, ShowFuncActivitySuccessUIs);
        Run(UpdateFunctionPanel);
        foreach (var block in _blocks)
            Run(() => block.OnReady(role));
    }

    /// <summary>Called at the end of a role's stay in a scene.</summary>
    public void OnSceneExit()
    {
        Run(ExitMode);
        foreach (var block in _blocks)
            Run(block.OnLeave);
    }

    /// <summary>Shows the button for the awards of missed activities while the player can still claim some.</summary>
    public void SetReturnBtnState() => Need("ReturnMain").Active = Role is { } role && role.LongOf(ObjPropDefine.PropRedemptionsFlags) != 0
        && GameConfigManager.GetIntVal("RedemptionsMaxNum") > role.IntOf(ObjPropDefine.PropRedemptionsNum, 0);

    /// <summary>Reminds players without a guild to look for one, if they could join.</summary>
    private void ShowGuildReminder() =>
        Need("ApplyGuild").Active = Role is { } role && !role.IsJionGuild()
            && role.Get<Functions>().CheckFuncActivity(FuncType.Guild, false);

    /// <summary>Shows the reminder while the awards of the player's cards can be taken.</summary>
    private void ShowCardReminder() => RefreshCardState(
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
