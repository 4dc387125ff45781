/*
 * Owns the temporary buttons of the main window and what a click on them does. OnInit registers
 * the nodes by key and binds the actions; CheckPosManager then shows or hides the NPC buttons
 * through npcBtns and records in activeNpcID whose they are. Clicks on most NPC buttons pass
 * through ActOnNearest, and actions that take time go on to StartProgress. OnFrame hides the
 * notifications during a fight, and OnLeave hides the registered buttons and forgets their NPCs.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Friends;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.PkModes;
using Orrin.Client.Features.Prison;
using Orrin.Client.Features.Worship;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Scene;
using Orrin.Framework.Values;

namespace Orrin.Client.Quests;

/// <summary>The temporary buttons of the main window: actions with nearby NPCs and objects, and notifications.</summary>
public sealed class NpcButtons : MainBlock
{
    private const int SceneWithoutBoxes = 609;
    private const int EscortActivityType = 11;

    /// <summary>Notifications that are hidden during a fight.</summary>
    private static readonly string[] s_notifications =
    [
        "FriendRequest", "GiftReceive", "AuctionFav", "GuildApply", "GuildImp", "FrameTip", "BlessTip", "ApplyGuild", "AuctionTip",
        "GuildAuctionTip", "GuildAuctionRequestTip",
        "Card", "FriendChat", "RedPacket", "CampRewardTip",
    ];

    /// <summary>
    /// The state that OnFrame applied last, so that the nodes are touched only when a fight begins
    /// or ends.
    /// </summary>
    private bool _isFighting;

    /// <summary>The nodes of the buttons, by key.</summary>
    public readonly Dictionary<string, Node> npcBtns = [];

    /// <summary>For each button, an NPC nearby to whom it belongs, or null.</summary>
    public readonly Dictionary<string, CheckPos?> activeNpcID = [];

    /// <summary>Shows or hides a button. Unknown keys are ignored.</summary>
    public void SetFastBtnState(string key, bool isShown) => BindActive(npcBtns.GetValueOrDefault(key), isShown);

    /// <summary>Hides a button while a window replaces it, even if an NPC that offers it is near.</summary>
    public void UpdateNpcBtnsTemp(string key, bool isShown) => BindActive(npcBtns.GetValueOrDefault(key).OrNull()?.GetChild(0), isShown);

    /// <summary>Clicks a button. Returns false if the player couldn't click it now.</summary>
    internal bool TryPress(string key)
    {
        // Takes the first button found below the node. An unknown key or a node without a button
        // leaves the list empty and gives false; otherwise the main window decides whether the
        // click is possible.
        var buttons = new List<Button>();
        if (npcBtns.GetValueOrDefault(key).OrNull() is { } node)
            node.GetComponentsBelow(buttons);
        return buttons is [var button, ..] && UIManager.GetPanelScript<PlayerMainPanel>()!.TryClick(button);
    }

    /// <summary>Shows the button that repairs or destroys a building.</summary>
    public void BindDestoryRepairBtn(Action action)
    {
        SetFastBtnState("DestoryRepair", true);
        // The button disappears after the click, so this method has to be called again for the
        // next building.
        BindButton(Need<Button>("DestoryRepairBtn"), () =>
        {
            action();
            SetFastBtnState("DestoryRepair", false);
        });
    }

    protected internal override void OnInit()
    {
        // Buttons that open a window.
        Add("SayGood", "SayGoodBtn", Open("SayGoodPanel"));
        Add("Apprentice", "ApprenticeBtn",
            static () => UIManager.CreatePanel<MAPromptApplyPanel>(static window => window.Show(MAPromptApplyPanel.OpenType.Apply)));
        Add("Master", "MasterBtn",
            static () => UIManager.CreatePanel<MAPromptApplyPanel>(static window => window.Show(MAPromptApplyPanel.OpenType.Apply)));
        Add("MATask", "MATaskBtn",
            static () => UIManager.CreatePanel<MAPromptApplyPanel>(static window => window.Show(MAPromptApplyPanel.OpenType.TaskShare)));
        Add("JailNpc", "JailNpcBtn", static () => UIManager.CreatePanel<JailPanel>());
        Add("GuildApply", "GuildApplyBtn", GuildPanel.ShowApplicants);
        Add("BlessTip", "BlessTip/FuncTipImage/FuncTipBtn", Open("BlessListPanel"));
        // A second key for the same node, so either name switches it. The line must follow the Add
        // that registers "BlessTip".
        npcBtns["Bless"] = npcBtns["BlessTip"];
        Add("AuctionTip", "AuctionTip/Auction/AuctionBtn", Open("AuctionAwardPanel"));

        // Buttons that disappear after a click.
        Add("FriendRequest", "FriendRequestBtn", Once("FriendRequest", () => FriendPanel.Show(FriendPanel.FriendPanelTab.friendApply)));
        Add("GiftReceive", "GiftReceiveBtn", Once("GiftReceive", FriendPanel.ShowGiftHistory));
        Add("AuctionFav", "AuctionFavBtn", Once("AuctionFav", AuctionPanel.ShowFavourites));
        Add("GuildImp", "GuildImp/GuildImp/GuildImpBtn", Once("GuildImp", () => GuildPanel.Show(GuildPanel.SubUIType.Member)));
        // Open only builds the action, and Once wraps it: the click opens the window and then
        // hides the button.
        Add("HelperTip", "HelperTipBtn", Once("HelperTip", Open("HelperPanel")));
        Add("Kidnap", "KidnapBtn", Once("Kidnap", Hostages.RequestKidnapInfo));

        // Buttons for NPCs and objects.
        Add("TaskAccept", "TaskAcceptBtn", () => ActOnNearest("TaskAccept", check => AskForQuest(check.npcID)));
        Add("Treat", "TreatBtn", () => ActOnNearest("Treat", check => UIManager.CreatePanel<TreatPanel>(window => window.Show(check))));
        Add("BossNpc", "BossNpcBtn", () => ActOnNearest("BossNpc", OpenBoss));
        Add("Worship", "WorshipBtn", () => ActOnNearest("Worship",
            check => UIManager.CreatePanel<WorshipPanel>(window => window.Show(ObjectManager.FindObject(check.NPCstrID)))));
        Add("SceneBox", "SceneBoxBtn", () => ActOnNearest("SceneBox", OpenBox));
        Add("Hostage", "HostageBtn", () => ActOnNearest("Hostage", SeizeHostage));
        Add("Prisoner", "PrisonerBtn", () => ActOnNearest("Prisoner", FreePrisoner));
        Add("CallEscort", "CallEscortBtn", CallEscort);
        Add("GuildDrink", "GuildDrink/GuildDrinkmage/GuildDrinkBtn", Drink);

        // These handlers don't need the nearest NPC and so bypass ActOnNearest.
        Add("CrimeNpc", "CrimeNpcBtn", Crimes.Offer);
        Add("GuildBreak", "GuildBreak/GuildBreakImage/GuildBreakBtn", GuildBreakIn.OnClickGuildBreakBtn);
        Add("AsuraCollect", "AsuraCollect/CollectImage/CollectBtn", CollectForAsura);
        Add("AsuraSubmit", "AsuraSubmit/CollectImage/CollectBtn", SubmitForAsura);
        // Only the nodes are registered here, so that they can be shown and hidden by key. The
        // click on "DestoryRepair" is bound in BindDestoryRepairBtn.
        foreach (string plain in (string[])["OfferNpc", "LimitSceneBox", "DestoryRepair"])
            npcBtns[plain] = Need($"FunctionBtns/{plain}");
    }

    protected internal override void OnLeave() => HideAllFunction();

    protected override void OnFrame()
    {
        // Goes on only in the frame in which the state changes; flipping the field is then enough
        // to match it.
        if (_isFighting == UIManager.IsPlayerFighting)
            return;
        _isFighting = !_isFighting;
        // Looks the nodes up by path because some of the names, such as "Card" and "RedPacket",
        // aren't registered in npcBtns. Hide and Unhide are used instead of Active, so this loop
        // doesn't overwrite whether a notification is due.
        foreach (string name in s_notifications)
        {
            if (_isFighting)
                Need($"FunctionBtns/{name}").Hide(this);
            else
                Need($"FunctionBtns/{name}").Unhide(this);
        }
    }

    /// <summary>Asks whether the player accepts an NPC's quest.</summary>
    internal static void AskForQuest(string npcId) => SystemPrompt.ShowMsgBox(
        "", TextManager.GetString($"TaskAcceptTips_{npcId}"), PromptType.Style.CANCEL_OK, _ => QuestLog.OnLogicAcceptTaskByNpc(npcId),
        sureText: "TaskAccept_Yes", cancelText: "TaskAccept_No");

    /// <summary>
    /// Returns an action, so the window is created at the click and not when the button is bound.
    /// </summary>
    private static Action Open(string panel, params object?[] arguments) => () => UIManager.CreatePanel(panel, true, arguments);

    /// <summary>
    /// Wraps an action so that its button is hidden afterwards. When passed to StartProgress, this
    /// happens only once the bar is full, and an interrupted attempt leaves the button there.
    /// </summary>
    private Action Once(string key, Action action) => () =>
    {
        action();
        SetFastBtnState(key, false);
    };

    /// <summary>
    /// The key must also be the name of a node below FunctionBtns, as that node is what gets shown
    /// or hidden. The button itself may lie deeper, so it has a name or path of its own.
    /// </summary>
    private void Add(string key, [NodeName(typeof(Button))] string button, Action action)
    {
        npcBtns[key] = Need($"FunctionBtns/{key}");
        BindButton(Need<Button>(button), action);
    }

    private void HideAllFunction()
    {
        foreach (var button in npcBtns.Values)
            button.Active = false;
        // Without this, a later click could still find an NPC from before.
        activeNpcID.Clear();
    }

    private void ActOnNearest(string key, Action<CheckPos> act)
    {
        // The stored area is the one that was updated last, which needn't be the closest. If the
        // role stands between two boxes, 2 and 4 away, the click must act on the one at 2. The
        // stored area is the fallback, and if there is none either, the click does nothing.
        if ((CheckPosManager.NearestWith(key) ?? activeNpcID.GetValueOrDefault(key)) is { } check)
            act(check);
    }

    private static void OpenBoss(CheckPos check)
    {
        // Two lookups: the NPC's row names the boss, and that name finds the boss's own row. If no
        // boss is found, no window opens.
        if (TemplateManager.GetTemplateData<BossClientData>()
            ?.Find(TemplateManager.GetTemplateData<NpcFuncClientData>()?.Find(check.npcID)?.ResetBossNpc) is { } boss)
            UIManager.CreatePanel<BossSoloPanel>(true, boss);
    }

    private void OpenBox(CheckPos check)
    {
        // The role can't open boxes while it is linked to an escort cart. Otherwise the time comes
        // from a setting for each kind of box: the NPC id 7 reads "SceneBoxTime_7".
        if (Role?.linkNPC != null)
            ShowTipText("OnEscortNotCollect");
        else
            StartProgress("SceneBox", GameConfigManager.GetIntVal($"SceneBoxTime_{check.npcID}"), () => OpenTreasureBox(check.NPCstrID));
    }

    /// <summary>The button stays as long as the box, so that a player whose bag is full can try again.</summary>
    private static void OpenTreasureBox(string npc)
    {
        if (GameSceneManager.sceneID != SceneWithoutBoxes)
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, ObjectID.FromString(npc));
    }

    /// <summary>
    /// The role is read when the bar is full, not at the click, and may be gone by then. The button
    /// is hidden in either case.
    /// </summary>
    private void SeizeHostage(CheckPos check) => StartProgress("Hostage", 3, Once("Hostage", () => Role?.Get<Hostages>().Kidnap(check)));

    /// <summary>Starts the progress bar of a button, for which the role must be on foot.</summary>
    private void StartProgress(string key, float seconds, Action onFull)
    {
        // A role that is mounted gets a tip instead, and neither the bar nor the action starts.
        if (Role is { mReadyRide: true })
        {
            ShowTipText("MountRidingTip");
            return;
        }
        var block = PlayerMainPanel.Get<GatherBlock>()!;
        block.OnFoot(() =>
        {
            // OnFoot decides when this runs. The role may have left the area by then, which hides
            // the button, so its state is checked again before the bar starts.
            if (npcBtns[key].Active)
                block.ShowWaitSlider(seconds, onFull);
        });
    }

    private void CollectForAsura()
    {
        // Needs both the permission to collect and a stored area; if either is missing, the same
        // tip appears. The NPC is fixed at the click, so the request names that one even if
        // another area is entered while the bar fills.
        if (Role?.Get<AsuraBattle>().bCanCollect == true && activeNpcID.GetValueOrDefault("AsuraCollect") is { } check)
            StartProgress("AsuraCollect", 2, Once("AsuraCollect", () => AsuraBattle.OnLogicAsuraCollect(check.NPCstrID)));
        else
            ShowTipText("AsuraCantCollect");
    }

    private static void SubmitForAsura()
    {
        // The flag works the other way round here: a role that may still collect has nothing to
        // submit.
        if (Role?.Get<AsuraBattle>().bCanCollect == true)
            ShowTipText("AsuraCantSubmit");
        else
            AsuraBattle.OnLogicAsuraSubmit();
    }

    private void FreePrisoner(CheckPos check)
    {
        var prisoner = ObjectManager.FindObject(check.NPCstrID);
        if (prisoner != null && prisoner.Nation == Role?.Nation)
            return;
        SetFastBtnState("Prisoner", false);
        if (prisoner != null)
            ShowTipText("PlayerMainPanel_RescueingFailed");
    }

    private static void CallEscort()
    {
        // Finds the guide by activity type and by the nation of the role; without such a row the
        // click does nothing.
        if (TemplateManager.GetTemplateData<ActivityFindPathData>()?.GetAll()
                .FirstOrDefault(static row => row.ActivityType == EscortActivityType && row.Nation == Role?.Nation) is not { } guide)
            return;
        // A guide with a dialogue opens the escort window through the dialogue's callback, one
        // without it opens the window directly.
        if (guide.TalkID.Length > 0)
            DialogControl.StartCommonDialog(guide.TalkID, guide.GuideNPC, "", () => TaskStagePanel.ShowEscort(guide.GuideNPC), auto: false);
        else
            TaskStagePanel.ShowEscort(guide.GuideNPC);
    }

    private static void Drink()
    {
        if (Role is not { } role)
            return;
        // The state of the dinner is checked before the player's own limit, so outside the opening
        // time the player is told when it takes place today. DayOfWeek counts from Sunday as 0.
        if (role.Get<GuildLife>().GetGuildActivityState(GuildActivityMode.Dinner) != GuildActivitysState.DancesOpen)
            GuildLife.ShowNotice("GuildDrinkWait",
                GuildLife.GetActivityDetailTime(GuildActivityMode.Dinner, (int)UtilTools.GetLocalDataTime().DayOfWeek));
        else if (GameConfigManager.GetIntVal("GuildDineMaxStep") - role.IntOf("DailyDrinkTimes", 0) < 1)
            ShowTipText("GuildActivity_Tips_DrinkTimeEnd");
        else
            UIManager.CreatePanel<GuildDrinkPanel>();
    }
}
