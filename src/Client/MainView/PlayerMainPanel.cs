using Orrin.Client.Features;
using Orrin.Client.Features.Activities;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Resources;
using Orrin.Client.Role;

namespace Orrin.Client.MainView;

/// <summary>
/// The main window, which is open while the role is in a scene: role, map, quests, chat, skills and the buttons of functions. Its blocks
/// have their own classes, and most layouts are in content/Windows/MainPanel. The window stays when the scene changes, see
/// PlayerMainPanel.Entering.cs.
/// </summary>
public sealed partial class PlayerMainPanel : PanelLogic
{
    /// <summary>Windows that are loaded with the main window, but not all in the same frame, so that the game doesn't stutter.</summary>
    private static readonly string[] s_companions = ["PlayerHeadPanel", "HurtTextPanel", nameof(SystemText)];

    /// <summary>Not used.</summary>
    public static int targetID { get; set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    private MainBlock[] _blocks = [];

    /// <summary>A block of the main window; null while there is no window.</summary>
    [LiveResult]
    public static T? Get<T>() where T : MainBlock => UIManager.GetPanelScript<PlayerMainPanel>()?.Node.GetComponent<T>();

    /// <summary>Shows or hides everything except the joystick. Not used.</summary>
    public void SetRootState(bool active)
    {
        Need("RootNode").Active = active;
        Get<RoadSign>()?.FindRoadCallBack(active && FindRoadTool.isAutoMoving);
        Get<RoadSign>()?.TopLblCallBack(active && HangUpManager.Hangup, false);
    }

    /// <summary>Whether the main window is visible, even if a battle shows only a part of it.</summary>
    internal bool IsInSight => Need("RootNode").ActiveInTree;

    public void SetLeftTopElemState(bool active) => Need("LeftTopPanel").Active = active;

    /// <summary>The bag's button, to which new items fly.</summary>
    public Node GetBagBtnTransform() => Need("bag");

    public override void Open(params object?[] showParams)
    {
        base.Open(showParams);
        for (int i = 0; i < s_companions.Length; i++)
        {
            string companion = s_companions[i];
            AsyncTrigger.CreateFrameTrigger(i + 1, _ => UIManager.CreatePanel(companion));
        }

        Get<QuestTracker>()?.RefreshAllInfo();
        if (Role is not { } role)
            return;
        role.mPlayerMainPanel = this;
        role.Get<Escorts>().OnPropEscortIDChange();
    }

    /// <summary>If no other window needs Enter, it opens the chat.</summary>
    protected override Button? FindEnterButton() => Need<Button>("BtnWrite");

    protected override void OnInit()
    {
        UIManager.m_joystick = Need("AnalogJoystick");
        Role?.mPlayerMainPanel = this;
        Run(
            InitLeftBtnFunc,
            InitFuncActivityPanel,
            InitDevice,
            InitMiniMap,
            BindButtons,
            ShowChargeButtons);
        _blocks = Array.ConvertAll(MainBlock.Types, type => (MainBlock)Node.AddComponent(type));
        foreach (var block in _blocks)
            Run(block.OnInit);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        UIManager.InitBackgroundPanel();
        UIManager.InitMoneyTitlePanel();
    }

    protected override void OnClose(bool forceClose)
    {
        UIManager.m_joystick = null;
        Run(
            ClearRedPoints,
            CloseMiniMap,
            StopDevice,
            ExitMode,
            DestroyPools);
    }

    protected override void OnFrame()
    {
        UpdateQingGongSlider();
        m_minimapController?.Update();
        UpdateDrawer();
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
        Need("cumulatecharge/EUI_Gifts03").Active = role.Get<Welfare>().dynamicActivityRecordData.ShowCumulatePay();
        role.Get<Payments>().OnPlayerTotalPayReal();
    }
}
