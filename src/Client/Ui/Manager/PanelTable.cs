/*
 * Maps the name of a window to the layer it shows in and to flags for what happens around it. Find
 * returns the whole rule, Is tests flags through Find, and Set adds or replaces a rule while the
 * program runs. The lists for delays and for the guide stand beside the rules and use the same
 * names, but nothing here checks one against the other, so a renamed window has to be changed in
 * each of them. The table only holds data: it opens, closes and hides nothing itself. Its state is
 * static, so a change is seen by all later lookups.
 */
using static Orrin.Client.Ui.PanelTraits;
using static Orrin.Client.Ui.UILayer;

namespace Orrin.Client.Ui;

/// <summary>What happens around a window when it opens and closes.</summary>
[Flags]
public enum PanelTraits
{
    /// <summary>
    /// Each trait below is a single bit, so that a window can combine them with |: Navigates |
    /// StaysHidden is 1 + 2 = 3. A new trait needs the next unused power of two, 2048; a value such
    /// as 3 would count as two existing traits. None has no bits, so PanelTable.Is returns false
    /// when asked for it, even for a window without traits. UILayer has a None too, and both enums
    /// are imported with using static, so the bare name would be ambiguous and the table writes
    /// UILayer.None in full.
    /// </summary>
    None = 0,

    /// <summary>When it closes, the window that it covered opens again.</summary>
    Navigates = 1,

    /// <summary>It is only hidden when it closes, so that it opens faster the next time.</summary>
    StaysHidden = 2,
    /// <summary>
    /// This trait concerns the main window alone, and HidesMainCamera the world behind it, so a
    /// window that wants both must name both. ChatPanel and MapPanel have only this one,
    /// IntimacyOfferPanel has only HidesMainCamera, and TaskPanel has the two together, which adds
    /// 4 + 8 = 12 to its value. KeepsMainPanel isn't its opposite: that one is about what other
    /// windows do while its owner is open, and FashionPanel has both. GoesWithMainPanel ties a
    /// window to the main window instead of hiding it, and no entry below combines it with this
    /// trait.
    /// </summary>
    HidesMainPanel = 4,

    /// <summary>The world isn't drawn behind it. A still picture takes its place.</summary>
    HidesMainCamera = 8,

    /// <summary>It needs the bar with the player's money.</summary>
    NeedsMoneyTitle = 16,

    /// <summary>It doesn't hide the joystick.</summary>
    KeepsJoystick = 32,

    /// <summary>It waits until no other window with this trait is open.</summary>
    Queues = 64,

    /// <summary>It only shows together with the main window.</summary>
    GoesWithMainPanel = 128,

    /// <summary>It shows the player's money itself, so the bar isn't needed.</summary>
    ShowsMoney = 256,

    /// <summary>It covers most of the screen, so pages below it aren't drawn.</summary>
    CoversPages = 512,

    /// <summary>While it is open, other windows leave the main window as it is.</summary>
    KeepsMainPanel = 1024,
}

/// <param name="Layer">Null shows the window below the main window, and the guide doesn't close it.</param>
public sealed record PanelRule(UILayer? Layer, PanelTraits Traits = PanelTraits.None);

/// <summary>The rules of windows, by name. A window without an entry shows below the main window and has no traits.</summary>
public static class PanelTable
{
    /// <summary>
    /// Keys are compared exactly, including case, so a misspelt name raises no error and its window
    /// just counts as having no entry. The index syntax assigns rather than adds: if a name is
    /// written twice, the later rule silently replaces the earlier one. Entries are grouped by
    /// layer for reading only, as lookups don't depend on their order. A rule without a second
    /// argument has no traits. NeedsMoneyTitle and ShowsMoney exclude each other in meaning, and no
    /// entry has both. UILayer.System is written in full because bare System would mean the
    /// namespace.
    /// </summary>
    private static readonly Dictionary<string, PanelRule> s_rules = new()
    {
        ["PlayerHeadPanel"] = new(UILayer.None),
        ["HurtTextPanel"] = new(UILayer.None),
        ["BackgroundPanel"] = new(UILayer.None, KeepsJoystick),

        ["DownloadPanel"] = new(Bottom, KeepsJoystick),
        ["PlayerMainPanel"] = new(Bottom),
        ["FastUsePanel"] = new(Bottom),

        ["LoginPanel"] = new(Normal, Navigates | KeepsJoystick),
        ["CharacterMainPanel"] = new(Normal, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | ShowsMoney),
        ["ChatPanel"] = new(Normal, Navigates | HidesMainPanel),
        ["OfflineHangUpPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera | Queues),
        ["MapPanel"] = new(Normal, Navigates | HidesMainPanel),
        ["MarkerPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["PartnerPanel"] = new(Normal, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | ShowsMoney),
        ["SecretCloneSelectPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["SecretCloneOverPanel"] = new(Normal, Navigates),
        ["PartnerFightPanel"] = new(Normal, Navigates),
        ["SkillPanel"] = new(Normal, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | ShowsMoney),
        ["TaskPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["PlayerSettingPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera),
        ["CampSelectionPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["TreatPanel"] = new(Normal, Navigates | HidesMainPanel),
        ["SevenDayAwardPanel"] = new(Normal, Navigates),
        ["SayGoodPanel"] = new(Normal, Navigates),
        ["GuildPanel"] = new(Normal, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["FriendPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["ArenaOverPanel"] = new(Normal, Navigates | HidesMainPanel),
        ["ActivityPanel"] = new(Normal, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["CampChoosePanel"] = new(Normal, Navigates),
        ["GuildFightPanel"] = new(Normal, Navigates),
        ["FirstPayPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera),
        ["PayPanel"] = new(Normal, Navigates),
        ["WorshipPanel"] = new(Normal, Navigates | HidesMainPanel),
        ["TeamZoneOverPanel"] = new(Normal, Navigates | HidesMainPanel),
        ["VIPRightPanel"] = new(Normal, Navigates),
        ["BossPopPanel"] = new(Normal, Navigates),
        ["CycleAwardPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera),
        ["MysticalBookPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["FashionPanel"] = new(Normal, Navigates | StaysHidden | HidesMainPanel | ShowsMoney | KeepsMainPanel),
        ["HelperPanel"] = new(Normal, Navigates),
        ["FuncActivityMapPanel"] = new(Normal, Navigates | HidesMainPanel | HidesMainCamera),
        ["IntimacyOfferPanel"] = new(Normal, Navigates | HidesMainCamera),
        ["GuildBossOverPanel"] = new(Normal, HidesMainPanel),
        ["ActivityReturnPanel"] = new(Normal),
        ["CrossBattleActivityPanel"] = new(Normal),

        ["FastAddFriendPanel"] = new(Top),
        ["KeysPanel"] = new(Top),
        ["BorderHelpPanel"] = new(Top, HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["ChatChannelSetPanel"] = new(Top),
        ["DeadPromptPanel"] = new(Top, NeedsMoneyTitle),
        ["MountPanel"] = new(Top, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["TempPackagePanel"] = new(Top),
        ["SecretCountDownPanel"] = new(Top),
        ["SecretSweepPanel"] = new(Top),
        ["EnemyChallengePanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["CountDownPanel"] = new(Top, KeepsJoystick),
        ["EnemyChallengeOverPanel"] = new(Top),
        ["ForgePanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["PartnerSlotPanel"] = new(Top),
        ["GroupEscortPanel"] = new(Top),
        ["GroupEscortRewardPanel"] = new(Top),
        ["SecretCloneEnterPanel"] = new(Top),
        ["SecretCloneFirstAwardPanel"] = new(Top),
        ["EscortAwardPanel"] = new(Top),
        ["CampPanel"] = new(Top, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["WantedPanel"] = new(Top, HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["CampBattleOverPanel"] = new(Top),
        ["CrossBattleOverPanel"] = new(Top),
        ["PartnerShowPanel"] = new(Top),
        ["RankPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["FightPowerPanel"] = new(Top, Navigates),
        ["ThirdRolePanel"] = new(Top),
        ["RouletteLevelUpPanel"] = new(Top),
        ["EscortPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["GuildInfoPanel"] = new(Top),
        ["WantedPublishPanel"] = new(Top),
        ["GuildListPanel"] = new(Top),
        ["AnswerPanel"] = new(Top),
        ["TaskStagePanel"] = new(Top, GoesWithMainPanel),
        ["SystemBtnList"] = new(Top),
        ["SpyPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["GuildDrinkPanel"] = new(Top, KeepsJoystick),
        ["EscortLevelUpPanel"] = new(Top),
        ["WorldBossSettlementPanel"] = new(Top),
        ["ShopPanel"] = new(Top, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["GoldMallPanel"] = new(Top, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["CGShowPanel"] = new(Top, KeepsJoystick),
        ["ActivityDestinePanel"] = new(Top),
        ["DailyZonePanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["ArenaPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["RankRewardPanel"] = new(Top),
        ["ArenaFightResultPanel"] = new(Top),
        ["GuildDancerPanel"] = new(Top),
        ["BossSoloPanel"] = new(Top),
        ["TeamPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["TeamRequestPanel"] = new(Top, KeepsJoystick),
        ["ChapterOpenPanel"] = new(Top),
        ["TeamInviteListPanel"] = new(Top),
        ["BorderAwardPanel"] = new(Top),
        ["BorderRankPanel"] = new(Top),
        ["AreaBossPanel"] = new(Top),
        ["MeridianPropPanel"] = new(Top),
        ["ComposePanel"] = new(Top, NeedsMoneyTitle | CoversPages),
        ["MyTeamPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera),
        ["RedPacketPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["WantedHelpListPanel"] = new(Top),
        ["MAPromptApplyPanel"] = new(Top),
        ["TeamSecretPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["OfficialSkillSelectPanel"] = new(Top),
        ["AuctionPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["SkillUsePanel"] = new(Top),
        ["ChallengReadyPanel"] = new(Top),
        ["TeamWantedResultPanel"] = new(Top, Navigates),
        ["PolishTowerPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["PolishTowerOverPanel"] = new(Top),
        ["TowerPassAwardPanel"] = new(Top),
        ["TowerSweepPanel"] = new(Top),
        ["TaskCompleteEffPanel"] = new(Top, HidesMainPanel),
        ["MerdianSoulPanel"] = new(Top),
        ["TaskGamePanel"] = new(Top, HidesMainPanel | HidesMainCamera),
        ["RequestSwornPanel"] = new(Top),
        ["SwornAppellation"] = new(Top),
        ["TakePhotoPanel"] = new(Top),
        ["CumulativeChargePanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["FastShopPanel"] = new(Top),
        ["CardsTipPanel"] = new(Top),
        ["MoneyTitlePanel"] = new(Top),
        ["TeamNearByPanel"] = new(Top),
        ["PlunderHistoryPanel"] = new(Top),
        ["OccupyHistoryPanel"] = new(Top),
        ["AuctionRequestPanel"] = new(Top),
        ["AuctionPlunderPanel"] = new(Top),
        ["AchievementPanel"] = new(Top, Navigates | HidesMainPanel | HidesMainCamera),
        ["AuctionCityOccupyPanel"] = new(Top),
        ["PurchasePromptPanel"] = new(Top, NeedsMoneyTitle),
        ["ThirdPartnerPanel"] = new(Top),
        ["BagExpansionPanel"] = new(Top),
        ["LuckyRewardPanel"] = new(Top),
        ["WelfarePanel"] = new(Top, StaysHidden | HidesMainPanel | HidesMainCamera | NeedsMoneyTitle),
        ["WorldLevelTipPanel"] = new(Top),
        ["BorderAuctionPanel"] = new(Top, NeedsMoneyTitle),
        ["AuctionDropPanel"] = new(Top),
        ["AuctionAwardPanel"] = new(Top),
        ["BianStoneForgePanel"] = new(Top),
        ["ActivityPushPanel"] = new(Top),
        ["PKModeSelectPanel"] = new(Top),
        ["InteractiveActionPanel"] = new(Top),
        ["ActivityCalenderPanel"] = new(Top),
        ["TimedActivitiesPanel"] = new(Top),
        ["TaskAwardPanel"] = new(Top),
        ["CampRewardPanel"] = new(Top),
        ["CampAuthorityPanel"] = new(Top),
        ["CampAppointmentPanel"] = new(Top),
        ["PartnerBondPanel"] = new(Top),
        ["TimeLimitGiftPanel"] = new(Top, NeedsMoneyTitle),
        ["GuildFightCallPanel"] = new(Top),
        ["GuildFightOverPanel"] = new(Top),
        ["NightCitySelectPanel"] = new(Top),
        ["NightCityTransformPanel"] = new(Top),
        ["NightCitySelectItemPanel"] = new(Top),
        ["PointInfoPanel"] = new(Top),
        ["GamblePanel"] = new(Top, NeedsMoneyTitle),
        ["JailPanel"] = new(Top),
        ["BlessPanel"] = new(Top),
        ["BlessListPanel"] = new(Top),
        ["PartnerBondPrePanel"] = new(Top),
        ["ChargePayBackPanel"] = new(Top),
        ["MarkUnlockPanel"] = new(Top),
        ["BianstoneMixPanel"] = new(Top),
        ["PowerTipPanel"] = new(Top, Navigates),
        ["JailPunishPanel"] = new(Top),
        ["DeathGiftPanel"] = new(Top),
        ["PayShoppingPanel"] = new(Top, Navigates | StaysHidden | HidesMainPanel | HidesMainCamera | ShowsMoney),
        ["MeleeOverPanel"] = new(Top),
        ["GuildTeachPanel"] = new(Top),
        ["BossPanel"] = new(Top, HidesMainPanel | HidesMainCamera),
        ["ActivityIntroPanel"] = new(Top, HidesMainPanel | HidesMainCamera | Queues),
        ["IntimacyOfferLevelPanel"] = new(Top),
        ["IntimacyOfferOffLinePanel"] = new(Top),
        ["LevelGiftPanel"] = new(Top, NeedsMoneyTitle),
        ["GuildBossPanel"] = new(Top, HidesMainPanel),
        ["ChangeNamePanel"] = new(Top),
        ["NewYearActivityPanel"] = new(Top),
        ["ItemChangePanel"] = new(Top),

        ["GuidePanel"] = new(Guide),

        ["ItemPickPanel"] = new(SystemLockJoy, KeepsJoystick),
        ["UILoadingPanel"] = new(SystemLockJoy),

        ["ItemTipPanel"] = new(SystemTip),
        ["EquipTipPanel"] = new(SystemTip),
        ["SystemTips"] = new(SystemTip),
        ["FuncActivityPanel"] = new(SystemTip, KeepsJoystick),
        ["MomentPanel"] = new(SystemTip, KeepsJoystick),
        ["BianstoneTipPanel"] = new(SystemTip),
        ["QualitySelectPanel"] = new(SystemTip),
        ["TeamSecretSelectPanel"] = new(SystemTip),

        ["TaskDialoguePanel"] = new(UILayer.System, HidesMainPanel),
        ["SystemPrompt"] = new(UILayer.System),
        ["SystemHintPrompt"] = new(UILayer.System),
        ["SystemText"] = new(UILayer.System),
        ["InspectorPanel"] = new(UILayer.System),
        ["SystemInputPrompt"] = new(UILayer.System),
        ["CountDownPrompt"] = new(UILayer.System),
        ["CGPanel"] = new(UILayer.System, HidesMainPanel),
        ["NoticePanelU"] = new(UILayer.System),
        ["MUsePanel"] = new(UILayer.System),
        ["QTEPanel"] = new(UILayer.System),
        ["ItemIntoBagPanel"] = new(UILayer.System),
        ["HelpPromotePanel"] = new(UILayer.System),
        ["TaskTipPanel"] = new(UILayer.System),
        ["LineUpPanel"] = new(UILayer.System),
        ["ExchangePanel"] = new(UILayer.System),
        ["ScanQRCodePanel"] = new(UILayer.System),
        ["PayTypePanel"] = new(UILayer.System),

        ["GuildTeachInvitePanel"] = new(UpperSystem),
        ["NumInputPanel"] = new(UpperSystem),

        ["FadeInOutPanel"] = new(Loading, StaysHidden),
        ["LoadingPanel"] = new(Loading),

        ["SkillBlackEffect"] = new(null, StaysHidden | HidesMainPanel),
    };

    /// <summary>Windows that can delay others, each with a list of exceptions.</summary>
    public static Dictionary<string, List<string>> delayPopDic { get; } = new()
    {
        ["TaskDialoguePanel"] = [],
        ["TaskCompleteEffPanel"] = [],
        ["TaskGamePanel"] = [],
        ["CGPanel"] = ["TaskDialoguePanel", "TaskCompleteEffPanel", "FadeInOutPanel", "TreatPanel", "WorshipPanel",
            "CGShowPanel", "FuncActivityPanel", "QTEPanel"],
    };

    /// <summary>Windows that the guide neither closes nor delays. Its steps can add more.</summary>
    public static List<string> guideNotClose { get; } =
    [
        "PlayerMainPanel", "PlayerHeadPanel", "HurtTextPanel", "GuidePanel", "QTEPanel", "TaskTipPanel", "DownloadPanel", "BackgroundPanel",
        "MoneyTitlePanel",
    ];

    /// <summary>
    /// Two kinds of null must be kept apart here. An unknown name gives no rule at all, while
    /// SkillBlackEffect gives a rule whose Layer is null but whose traits, StaysHidden and
    /// HidesMainPanel, still count. Callers that read the layer must therefore allow for both. A
    /// null name throws, as dictionaries don't take null keys. The returned rule is the instance in
    /// the table, not a copy. Its properties can't be set after creation, and Set puts another
    /// instance in its place, so a caller that holds on to a rule doesn't see a later change.
    /// </summary>
    public static PanelRule? Find(string panelName) => s_rules.GetValueOrDefault(panelName);

    /// <summary>For windows that only exist in stages and tests.</summary>
    public static void Set(string panelName, PanelRule rule) => s_rules[panelName] = rule;

    /// <summary>
    /// True if the window has at least one of the given traits, not necessarily all of them.
    /// ChatPanel has Navigates | HidesMainPanel, which is 1 + 4 = 5. Asked for HidesMainPanel |
    /// HidesMainCamera, which is 12, it gives 5 &amp; 12 = 4, so the answer is true although the
    /// camera trait is missing. To require several traits, ask for each in its own call. A window
    /// without an entry gives false for any trait, so a false answer doesn't tell whether the name
    /// is known; Find does.
    /// </summary>
    public static bool Is(string panelName, PanelTraits traits) => Find(panelName) is { } rule && (rule.Traits & traits) != 0;
}
