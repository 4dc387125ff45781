/*
 * Connects the main window's buttons with the windows they open, and loads and shows the role's
 * gestures. BindButtons goes through three tables for the simple cases and then binds the buttons
 * that need a condition or more than one step. BindFunction adds the shared cooldown and sound,
 * while direct calls of BindButton leave both at their defaults. The gesture panel is loaded on
 * the first request; ShowInteractivePanel and the load callback share _gesturePanel,
 * _isLoadingGestures and _wantsGestures to agree on whether it should open.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Shop;
using Orrin.Client.Features.Social;
using Orrin.Client.Features.Team;
using Orrin.Client.Quests;
using Orrin.Client.Resources;

namespace Orrin.Client.MainView;

// Buttons of the main window that open other windows, and the role's gestures.
public partial class PlayerMainPanel
{
    private const int FunctionSound = 119;
    private const float FunctionCooldownSeconds = 0.5f;

    /// <summary>Buttons that only open a window.</summary>
    private static readonly (string Button, string Panel)[] s_windowButtons =
    [
        ("auction", "AuctionPanel"),
        ("task", "TaskPanel"),
        ("skill", "SkillPanel"),
        ("forge", "ForgePanel"),
        ("partner", "PartnerPanel"),
        ("rankBtn", "RankPanel"),
        ("friends", "FriendPanel"),
        ("system", "PlayerSettingPanel"),
        ("enemyChallenge", "EnemyChallengePanel"),
        ("guild", "GuildPanel"),
        ("CampBattleInfo", "CampPanel"),
        ("CampInfo", "CampPanel"),
        ("mark", "MarkerPanel"),
        ("mysticalBook", "MysticalBookPanel"),
        ("shopping", "ShopPanel"),
        ("TeamZone", "TeamSecretPanel"),
        ("daily", "DailyZonePanel"),
        ("mapBtn", "MapPanel"),
        ("activity", "ActivityPanel"),
        ("cumulatecharge", "CumulativeChargePanel"),
        ("firstcharge", "FirstPayPanel"),
        ("Mall", "PayShoppingPanel"),
    ];

    /// <summary>Buttons that only open a window, with the usual sound and without a cooldown.</summary>
    private static readonly (string Button, string Panel)[] s_plainWindowButtons =
    [
        ("FunctionPanel/Mid/Yourself/AchievementPanel", "AchievementPanel"),
        ("exchange", "ItemChangePanel"),
        ("BagTip/BagTip/btnBagTip", "BagExpansionPanel"),
        ("wonderfulBtn", "WelfarePanel"),
        ("ReturnMain", "ActivityReturnPanel"),
        ("zhouhuodongBtn", "ActivityCalenderPanel"),
        ("Button_Group", "TeamPanel"),
        ("LimitGift", "TimeLimitGiftPanel"),
        ("DeathGift", "DeathGiftPanel"),
        ("NewYearActivity", "NewYearActivityPanel"),
        ("CrossBattle", "CrossBattleActivityPanel"),
        ("ChargePayBack", "ChargePayBackPanel"),
    ];

    /// <summary>Buttons that open a certain page of a window.</summary>
    private static readonly (string Button, Action Open)[] s_pageButtons =
    [
        ("Mail", FriendPanel.ShowMail),
        ("Card/RedPacketBtn", static () => PayShoppingPanel.Show(ShopPanelTab.Months)),
        ("NotVIPDisplay", static () => PayShoppingPanel.Show(ShopPanelTab.VIP)),
    ];

    /// <summary>The button for getting on the escort cart.</summary>
    public Node climbEscortBtn => Need("ClimbEscortBtn");

    /// <summary>
    /// Null until the first successful load; afterwards the same panel is hidden and opened again.
    /// </summary>
    private InteractiveActionPanel? _gesturePanel;
    private bool _isLoadingGestures;
    /// <summary>
    /// The latest accepted request. It can change while the panel is loading, and the load callback
    /// follows it rather than the request that started the load.
    /// </summary>
    private bool _wantsGestures;

    /// <summary>Shows or hides the role's gestures.</summary>
    public void ShowInteractivePanel(bool val)
    {
        // Only showing is refused in a fight. Hiding has to work at any time, because photo mode
        // calls it before a capture and on closing.
        if (val && Role is { fightState: > 0 })
        {
            ShowFailureText("CantInteractiveInFight");
            return;
        }

        _wantsGestures = val;
        if (_gesturePanel == null)
        {
            // Hiding needs no panel, so it never starts a load. If the player asks, cancels and
            // asks again during one load, only the flag changes and the panel still opens once.
            if (val && !_isLoadingGestures)
                LoadInteractivePanel();
            return;
        }

        // Has to be read before Hide. The joystick is given back only if the gestures were really
        // open, so a hide request without open gestures doesn't touch the role's control.
        bool wasShown = _gesturePanel.IsOpened;
        _gesturePanel.Hide();
        if (val)
            _gesturePanel.Open();
        else if (wasShown && Role is { } role)
            role.JoyControl = true;
    }

    /// <summary>
    /// The upgrades are a part of the character window, so the callback switches to them once that
    /// window exists.
    /// </summary>
    public void ShowMeltPanel() => UIManager.CreatePanel<CharacterMainPanel>(static window => window.ShowUpgrades());

    public void ShowSkillPanel() => UIManager.CreatePanel<SkillPanel>();

    public void ShowForgePanel() => UIManager.CreatePanel<ForgePanel>();

    public void ShowMountPanel() => UIManager.PresentMountPanel(0, 0);

    /// <summary>Shows the reminder about the player's cards if any of the flags is true.</summary>
    public void RefreshCardState(params IEnumerable<bool> flags) => Need("Card").Active = flags.Contains(true);

    /// <summary>
    /// A team ID of 0 means no team. A role without a team, or no role at all, leads to the list of
    /// teams instead of the own team.
    /// </summary>
    private static void OpenTeam() => UIManager.CreatePanel(Role is { teamID: not 0 } ? "MyTeamPanel" : "TeamPanel");

    /// <summary>
    /// Opens the team window only after the player has confirmed the question.
    /// </summary>
    private static void SuggestTeam() => SystemPrompt.ShowMsgBox(
        strContent: TextManager.GetUIString("TeamHint"), style: PromptType.Style.CANCEL_OK,
        funOk: static _ => UIManager.CreatePanel<TeamPanel>());

    private void BindButtons()
    {
        // The button names are paths below this window's node. A button that needs nothing but a
        // window can simply be added to a table; one with a condition is bound separately below.
        foreach (var (button, panel) in s_windowButtons)
            BindFunction(button, () => UIManager.CreatePanel(panel));
        foreach (var (button, panel) in s_plainWindowButtons)
            BindButton(Need<Button>(button), () => UIManager.CreatePanel(panel));
        foreach (var (button, open) in s_pageButtons)
            BindFunction(button, open);
        BindFunction("headbg", () =>
        {
            // The quest window would cover the drawer.
            UIManager.GetPanelScript<TaskStagePanel>().OrNull()?.SlideOut();
            // The drawer's contents are updated before its state is switched, so it doesn't open
            // with old contents. The same button opens and closes it, as the new state is the
            // opposite of showingFunction.
            UpdateFunctionPanel();
            SetFunctionState(!showingFunction);
        });
        BindFunction("mount", ShowMountPanel);
        BindFunction("FunctionPanel/Mid/People/Team", OpenTeam);
        BindButton(Need<Button>("FunctionPanel/Mid/Yourself/fashion"), () =>
        {
            // The role is looked up at the click and not when the button is bound, so a later
            // change of role is respected. Without a role, nothing opens.
            if (Role?.Get<Wardrobe>().CanOpenFashionPanel() == true)
                UIManager.CreatePanel<FashionPanel>();
        });
        // Without a role, the click has no effect.
        BindFunction("ClimbEscortBtn", () => Role?.Get<Escorts>().EscortClimb(true));
        BindButton(Need<Button>("interactive"), () => ShowInteractivePanel(true));
        BindButton(Need<Button>("TeamTip/TeamTipImage/TeamTipBtn"), SuggestTeam);
        Run(InitCarrierButton);
    }

    /// <summary>The button has a cooldown, because a window needs a moment to load.</summary>
    private void BindFunction(string button, Action open) =>
        BindButton(Need<Button>(button), open, coolTime: FunctionCooldownSeconds, soundIndex: FunctionSound);

    private void LoadInteractivePanel()
    {
        // Set before the request, so that ShowInteractivePanel doesn't start a second load while
        // this one is running.
        _isLoadingGestures = true;
        ResourceManagerEx.LoadRes(ResourceDefine.UIPath, nameof(InteractiveActionPanel), loaded =>
        {
            _isLoadingGestures = false;
            // The window is gone, or the gestures were hidden again during loading, for example
            // because photo mode took a picture. _gesturePanel stays null, so the next request
            // loads again.
            if (Node == null || !_wantsGestures)
                return;
            // If no node could be created, the player gets a message. _gesturePanel stays null
            // here too, so a later click tries again.
            if (CacheObjects.Instantiate(loaded[0]) is not { } node)
            {
                UIManager.ShowUnopenedTip();
                return;
            }

            node.AttachTo(Node);
            node.Area!.Stretch();
            // The field is assigned only when the node is in place. From then on,
            // ShowInteractivePanel uses the panel directly and doesn't load.
            _gesturePanel = node.AddComponent<InteractiveActionPanel>();
            _gesturePanel.Init();
            _gesturePanel.Open();
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }
}
