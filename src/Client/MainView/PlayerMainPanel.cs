using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.MainView;

/// <summary>
/// What is always on the screen while the role stands in a scene: role, map, quests, chat, skills and the buttons of all functions. Each block has a
/// file of its own, and one in content/Windows/MainPanel. The window outlives the scenes; PlayerMainPanel.Entering.cs says what changes with them.
/// </summary>
public sealed partial class PlayerMainPanel : PanelLogic
{
    /// <summary>Come with the main window, one in each frame, so that none is felt.</summary>
    private static readonly string[] s_companions = ["PlayerHeadPanel", "HurtTextPanel", nameof(SystemText)];

    /// <summary>The aim that the player chose last in the window of teams.</summary>
    public static int targetID { get; set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>Shows or hides all but the joystick, while a map or a camera takes the whole screen.</summary>
    public void SetRootState(bool active)
    {
        Need("RootNode").Active = active;
        FindRoadCallBack(active && FindRoadTool.isAutoMoving);
        TopLblCallBack(active && HangUpManager.Hangup, false);
    }

    public void SetLeftTopElemState(bool active) => Need("LeftTopPanel").Active = active;

    /// <summary>The place to which new things fly.</summary>
    public Node GetBagBtnTransform() => Need("bag");

    public override void Open(params object?[] showParams)
    {
        base.Open(showParams);
        for (int i = 0; i < s_companions.Length; i++)
        {
            string companion = s_companions[i];
            AsyncTrigger.CreateFrameTrigger(i + 1, _ => UIManager.CreatePanel(companion));
        }

        RefreshAllInfo();
        if (Role is not { } role)
            return;
        role.mPlayerMainPanel = this;
        role.OnPropEscortIDChange();
        SetSelectedPkMode(GameConfigManager.GetStrVal($"PKMode{role.pkModel}"));
    }

    protected override void OnInit()
    {
        UIManager.m_joystick = Need("AnalogJoystick");
        Role?.mPlayerMainPanel = this;
        GameSceneManager.mSceneChanged.AppendCalls(LetSkillGo);
        Run(
            InitCallHelp,
            InitBossRank,
            InitWorldBossPart,
            InitLeftBtnFunc,
            InitSkillUI,
            InitFollowPanel,
            InitTaskUI,
            InitActivityBtn,
            InitSecretPanel,
            InitSelectPlayerUI,
            InitBorderPanel,
            InitNightCity,
            InitWantedUI,
            InitFuncActivityPanel,
            InitGuildWarHelp,
            InitNPCBtns,
            InitPowerTip,
            InitCharacter,
            InitChat,
            InitTeamComponent,
            InitMiniMap,
            IniWelfareRedPoint,
            InitPracticeBoss,
            InitGuildPanel,
            BindButtons,
            ShowChargeButtons);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        UIManager.InitBackgroundPanel();
        UIManager.InitMoneyTitlePanel();
    }

    protected override void OnClose(bool forceClose)
    {
        UIManager.m_joystick = null;
        GameSceneManager.mSceneChanged.RemoveCalls(LetSkillGo);
        Run(
            ClearMainViewRedPoint,
            CloseCharacterPanel,
            ClearChatPart,
            CloseWorldBossPart,
            ClearRightActivityBtn,
            CloseMiniMap,
            UnInitRoleInfo,
            ClearTeamProp,
            UnRegistCallBack,
            StopDevice,
            CloseBattleParts,
            DestroyPools);
    }

    protected override void OnEnabled()
    {
        BindActive(Node.FindBelow("EUI_Mission_Complete02"), false);
        Run(ShowChatLines);
    }

    /// <summary>A press that was held when the window went ends nowhere.</summary>
    protected override void OnDisabled() => SetPressState(false);

    /// <summary>The skills outlive a window that ends with its world, unclosed.</summary>
    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        ForgetSkills();
    }

    protected override void OnFrame()
    {
        TaskUpdate();
        UpdateQingGongSlider();
        SkillUpdate();
        m_minimapController?.Update();
        UpdateBattleMap();
        FoldFunctions();
    }

    private void UnRegistCallBack()
    {
        ForgetSkills();
        Role?.levelGiftRecordData.UnRegistCallback(OnLevelGiftRecordChanged);
    }

    private static void DestroyPools()
    {
        foreach (string pool in s_pools)
            PoolManagerUtils.DestoryPools(pool);
    }

    private void ShowChargeButtons()
    {
        if (Role is not { } role)
            return;
        Need("cumulatecharge/EUI_Gifts03").Active = role.dynamicActivityRecordData.ShowCumulatePay();
        role.OnPlayerTotalPayReal();
    }
}
