/*
 * Runs the partner window: it turns opening arguments into a partner, a tab and a page, and keeps
 * the list, pages, hints and model in step with the choice. OnInit builds the pages and tabs,
 * OnOpen only stores what is wanted, and OnRole creates the shared state, subscribes to the role's
 * events and then applies the stored wishes. Each later choice goes through
 * ExcuteChoosePartnerCallBack, which updates the shared state before anything reads it. Hiding
 * ends that state and the model, so OnRole must run again before a partner can be chosen.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Links;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Partners;

/// <summary>The partner window: a list of partners, and the model and a page of the chosen one.</summary>
public sealed class PartnerPanel : PanelLogic
{
    /// <summary>
    /// These values aren't tab indexes: Awake is 5 here but has index 4 in s_tabs. An int argument
    /// therefore means a tab, and a SubPanelType argument a page. PropAdd and None have no entry in
    /// _pages, so OpenSubPanel does nothing for them.
    /// </summary>
    public enum SubPanelType
    {
        Prop = 0,
        Affection = 1,
        Skill = 2,
        Life = 3,
        PropAdd = 4,
        Awake = 5,
        Baptize = 6,
        LearnGift = 7,
        None = 8,
    }

    /// <summary>A link with an item opens the partner who needs it; without an item, its number is that of a tab.</summary>
    public static readonly LinkTarget Links = new(nameof(PartnerPanel),
        static link => UIManager.CreatePanel<PartnerPanel>(true, ArgumentsOf(link)));

    private const int DefaultTab = 1;
    private const float TipGap = 8;

    /// <summary>
    /// The position is the tab number used by links and arguments. It must match the order of the
    /// buttons given to BindTab in OnInit, because ChangeTab uses an index from here in
    /// _tabActions.
    /// </summary>
    private static readonly SubPanelType[] s_tabs =
        [SubPanelType.Prop, SubPanelType.Affection, SubPanelType.Skill, SubPanelType.Life, SubPanelType.Awake];

    private readonly Dictionary<SubPanelType, PartnerPanelLogic> _pages = [];
    /// <summary>
    /// Kept out of _pages because it isn't initialised with the shared state, so OnHide has to add
    /// it to the pages it hides.
    /// </summary>
    private SubPartnerAddProp _improvementPage = null!;
    private List<Action> _tabActions = [];
    private NodeCopies _list = null!;
    private Node _tip = null!;
    /// <summary>
    /// Null while the window is hidden. OnRole makes a new one, and most handlers do nothing
    /// without it.
    /// </summary>
    private PartnerPublicData? _shared;
    private ModelUIFactory.UIModelInfo? _model;
    private string _wantedPartner = "";
    private int _tab;
    private SubPanelType _page;
    /// <summary>
    /// Tells a model callback whether the window was hidden since the load began.
    /// </summary>
    private int _hideCount;
    /// <summary>
    /// The model wanted last, set before it has loaded. If this has text while _model is null, the
    /// first load is still running.
    /// </summary>
    private string _shownModel = "";

    private static Companions? Companions => ObjectManager.mRole?.Get<Companions>();

    /// <summary>The id of the partner that the window shows, or an empty text.</summary>
    public string ChosenPartner => _shared?.CurSelectPartnerData?.id ?? "";

    /// <summary>Shows a page that has a tab.</summary>
    public void ChangeTab(SubPanelType type)
    {
        // A type without a tab gives -1 and is ignored.
        if (Array.IndexOf(s_tabs, type) is >= 0 and var tab)
            _tabActions[tab]();
    }

    /// <summary>Shows a page, with or without a tab.</summary>
    public void OpenSubPanel(SubPanelType type)
    {
        // A page with a tab goes through its tab action, so that the tab is selected too. The
        // others open directly, and only with a chosen partner, since pages read it without a null
        // check.
        if (s_tabs.Contains(type))
            ChangeTab(type);
        else if (_pages.TryGetValue(type, out PartnerPanelLogic? page) && _shared?.CurSelectPartnerData is not null)
            page.Open();
    }

    /// <summary>Shows the found talents that the player hasn't decided about.</summary>
    public void ShowFoundGifts()
    {
        if (Companions?.FoundGifts is not var (partner, _))
            return;
        // The choice comes first because the page paints from the chosen partner as soon as it
        // opens.
        ExcuteChoosePartnerCallBack(partner);
        OpenSubPanel(SubPanelType.Baptize);
    }

    /// <summary>Chooses a partner, if it is in the list.</summary>
    public void ExcuteChoosePartnerCallBack(string partner)
    {
        // Choosing the same partner again ends here, so neither the model nor the sound restarts.
        // A record without a template row is refused because pages and cells rely on that row.
        if (_shared is null || partner == ChosenPartner
            || Companions?.partnerRecordDate.GetPartnerDataRecordItem(partner) is not { } row || row.GetTpl() is null)
            return;
        // This must come before the calls below: they all read the partner from the shared state,
        // not from the parameter.
        _shared.Choose(row);
        Paint();
        ShowModel();
        PlayPartnerSound();
        if (row.GetPartnerVo() is { } own)
            RequestSkills(own);
    }

    /// <summary>Shows the tip of a talent above a node, until the next click or key.</summary>
    public void ShowGiftTips(Node node, string giftID)
    {
        if (TemplateManager.GetTemplateData<PartnerGiftData>()?.GetTpl(giftID) is not { } gift)
            return;
        Node tip = _tip;
        BindImage(tip.FindChild("Icon")!.GetComponent<Image>(), PartnerTexts.IconOfTalent(gift));
        tip.FindChild("Name")!.GetComponent<Text>()!.Content = PartnerTexts.NameOfTalent(giftID);
        tip.FindChild("Desc")!.GetComponent<Text>()!.Content = UtilTools.SkillDesc(giftID + "Desc", giftID);
        tip.Active = true;
        // The last sibling is drawn over the others, so the tip isn't covered by its neighbours.
        tip.SiblingIndex = tip.Parent!.ChildCount - 1;
        // Half of both heights plus the gap separates the two centres. With centred pivots, a node
        // of 60 and a tip of 100 give 80 + 8 = 88, which leaves 8 between the edges.
        tip.Position = node.ToWorldPoint(new(0, ((node.Area!.Height + tip.Area!.Height) / 2) + TipGap, 0));
    }

    public void SetHelpText(string key)
    {
        Need<Text>("SubRoot/CloseHelp/Image/TipText").Content = TextManager.GetUIString(key);
        Node help = Need("SubRoot/CloseHelp");
        help.SiblingIndex = help.Parent!.ChildCount - 1;
        help.Active = true;
    }

    /// <summary>Shows the model again that was hidden for another window.</summary>
    public void SetModelShow() => SetModel(true);

    public void PlaySkillAniamtion()
    {
        // While the skill animation plays, another call is ignored, so the sound doesn't repeat
        // either.
        if (_model is not { } shown || shown.oModel.OrNull()?.GetComponentBelow<Animator>() is not { } animator
            || animator.IsInState(ActionName.AC_Skill1))
            return;
        animator.SetTrigger(ActionName.AC_Skill1);
        PlayPartnerSound();
    }

    protected override void OnInit()
    {
        _tip = Need("SubRoot/GiftDetailPanel");
        _list = new(Need("PoolItems/PartnerItem"), Need("Root/PanelShow/Left/Scroll View/Viewport/Content"));
        // The pages must be added before BindTab below, because TabOf looks up the node of its
        // page at once. They get their data only in OnRole.
        AddPage<SubPartnerProp>(SubPanelType.Prop, Need("Root/PanelShow/Right/PropertyPanel"));
        AddPage<SubPartnerAffection>(SubPanelType.Affection, Need("Root/PanelShow/Right/SearchPanel"));
        AddPage<SubPartnerSkill>(SubPanelType.Skill, Need("Root/PanelShow/Right/SkillPanel"));
        AddPage<SubPartnerLife>(SubPanelType.Life, Need("Root/PanelShow/Right/IntroducePanel"));
        AddPage<SubPartnerAwake>(SubPanelType.Awake, Need("Root/PanelShow/Right/AwakePanel"));
        AddPage<SubPartnerBaptize>(SubPanelType.Baptize, Need("SubRoot/PartnerBaptizePanel"));
        AddPage<SubPartnerLearn>(SubPanelType.LearnGift, Need("SubRoot/PartnerLearnPanel"));
        _improvementPage = Need("SubRoot/PartnerPropPanel").GetOrAddComponent<SubPartnerAddProp>();
        _improvementPage.Init();
        _tabActions = BindTab(
        [
            TabOf(SubPanelType.Prop, Need<Button>("Root/PanelShow/Top/BtnProperty")),
            TabOf(SubPanelType.Affection, Need<Button>("Root/PanelShow/Top/BtnSearch")),
            TabOf(SubPanelType.Skill, Need<Button>("Root/PanelShow/Top/BtnSkill")),
            TabOf(SubPanelType.Life, Need<Button>("Root/PanelShow/Top/BtnIntroduce")),
            TabOf(SubPanelType.Awake, Need<Button>("Root/PanelShow/Top/BtnAwake")),
        ]);
        BindButtons();
    }

    /// <param name="showParams">Nothing, a tab, a partner, a page, or a partner and a tab.</param>
    protected override void OnOpen(params object?[] showParams) => ReadArguments(showParams);

    protected override void OnRefresh(params object?[] showParams)
    {
        // Without arguments of its own, a refresh leaves the partner, tab and page as the player
        // had them.
        if (showParams is [] or [UIManager.PanelCall])
            return;
        ReadArguments(showParams);
        ExcuteChoosePartnerCallBack(_wantedPartner);
        ShowWanted();
    }

    protected override void OnRole(CRoleObject role)
    {
        // Ends the state of an earlier role before the pages are attached to a new one.
        _shared?.Clear();
        _shared = new PartnerPublicData(this, role);
        // Pages subscribe to the choice in Init, so this must precede the first choice below, or
        // they would miss it.
        foreach (PartnerPanelLogic page in _pages.Values)
            page.Init(_shared);
        List<PartnerRecordItem> partners = Sorted();
        // With nothing to choose, the window hides before it subscribes to the role's events.
        if (partners.Count == 0)
        {
            HideSelf();
            return;
        }

        var companions = role.Get<Companions>();
        companions.Improved.Add(this, CreatePartnerShow);
        companions.fightTimeFunc.Add(this, ShowRest);
        companions.partnerStateCD.Add(this, _ => ForEachCell(static cell => cell.StartTimeDown()));
        companions.onPropertyChangeFunc.Add(this, OnPartnerViewChange);
        companions.onViewAddFunc.Add(this, RequestSkills);
        _shared.Changed.Add(this, Repaint);
        ShowMoney();
        // Falls back to the first partner in sort order if the wanted one isn't listed. ShowWanted
        // has to follow, because a tab opens its page only once a partner is chosen.
        ExcuteChoosePartnerCallBack((partners.Find(partner => partner.id == _wantedPartner) ?? partners[0]).id);
        ShowWanted();
    }

    protected override void OnHide()
    {
        // Marks loads that are still running as outdated; their callbacks then destroy what they
        // receive instead of showing it in a hidden window.
        _hideCount++;
        // Both model fields are reset together. If _shownModel kept its text, the next opening
        // would take the same model for one already shown or loading, and the picture would stay
        // empty.
        ModelUIFactory.DestroryUIModel(_model, entire: true);
        (_model, _shownModel) = (null, "");
        Need<RawImage>("Root/RoleShow/ImageRoleShow").Color = Color.Clear;
        foreach (SubPanelLogic page in _pages.Values.Append<SubPanelLogic>(_improvementPage).Where(static page => page.IsOpened))
            page.Hide();
        _shared?.Clear();
        _shared = null;
    }

    protected override void OnClose(bool forceClose) => OnHide();

    protected override void OnFrame()
    {
        if (_tip.Active && World.Input.AnyPressed)
            _tip.Active = false;
    }

    /// <summary>
    /// Turns a link into the arguments that ReadArguments understands. For an item, FilterData
    /// finds the partner and sets the kind: 0 gives the partner alone, which leads to the default
    /// tab, and any other kind adds tab 4, Awake. An item that no partner needs gives no arguments.
    /// </summary>
    private static object[] ArgumentsOf(Link link)
    {
        if (link.ItemId.Length == 0)
            return [link.Number];
        int awake = Array.IndexOf(s_tabs, SubPanelType.Awake), kind = 0;
        string partner = TemplateManager.GetTemplateData<PartnerMainData>()?.FilterData(link.ItemId, ref kind) ?? "";
        return partner.Length == 0 ? [] : kind == 0 ? [partner] : [partner, awake];
    }

    private void ReadArguments(object?[] arguments)
    {
        // A boxed enum doesn't match the int pattern below. So [SubPanelType.Baptize] sets _page
        // here, while the tab comes from GetTabSelect in the last case.
        _page = arguments is [SubPanelType page] ? page : SubPanelType.None;
        (_wantedPartner, _tab) = arguments switch
        {
            [int tab] => ("", tab),
            [string partner] => (partner, DefaultTab),
            [not null and var partner, int tab] => ($"{partner}", tab),
            _ => ("", UIManager.GetTabSelect(panelName)),
        };
        // A link or a caller can pass any number. Only 0 to 4 are tabs, so 7, for example, becomes
        // 1.
        if (_tab < 0 || _tab >= s_tabs.Length)
            _tab = DefaultTab;
    }

    /// <summary>
    /// Opens the tab first and the extra page after it, so that a page without a tab comes on top
    /// of a tab page. If _page has a tab itself, that tab replaces the one in _tab; None opens
    /// nothing.
    /// </summary>
    private void ShowWanted()
    {
        _tabActions[_tab]();
        OpenSubPanel(_page);
    }

    private void AddPage<T>(SubPanelType type, Node node) where T : PartnerPanelLogic, new() => _pages[type] = node.GetOrAddComponent<T>();

    private ToggleTab TabOf(SubPanelType type, Button button) => new()
    {
        m_TabBtn = button,
        m_ActiveObj = button.Node.FindChild("Selected"),
        m_TabPanel = _pages[type].Node,
        m_ToggleAction = () =>
        {
            // Before the first choice there is no partner to paint, and opening the page would
            // read null.
            if (ChosenPartner.Length > 0)
                _pages[type].Open();
        },
    };

    private void BindButtons()
    {
        BindButton(Need<Button>("MainBtnClose"), HideSelf);
        // Both buttons run the same toggle, and Paint shows at most one of them. Only sending a
        // partner to fight plays its voice.
        BindButton(Need<Button>("Root/PanelShow/Left/Down/BtnFight"), () =>
        {
            ToggleFight();
            PlayPartnerSound();
        });
        BindButton(Need<Button>("Root/PanelShow/Left/Down/BtnRest"), ToggleFight);
        BindButton(Need<Button>("Root/PanelShow/Left/Down/BtnHelp"), static () => UIManager.CreatePanel<PartnerSlotPanel>());
        BindButton(Need<Button>("Root/PanelShow/Left/Down/BtnBond"), static () => UIManager.CreatePanel<PartnerBondPrePanel>());
        BindButton(Need<Button>("Root/CoinContainer/Money/btnAddCount"), Purse.GotoPayShopPanel);
        BindButton(Need<Button>("Root/CoinContainer/Coin/btnAddCount"), static () => Exchange(CapitalType.CAPITAL_COPPER));
        BindButton(Need<Button>("Root/CoinContainer/Silver/btnAddCount"), static () => Exchange(CapitalType.CAPITAL_TRADE_SILVER));
        BindButton(Need<Button>("SubRoot/CloseHelp"), () => Need("SubRoot/CloseHelp").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("SubRoot/CloseHelp/Image/CloseBtn"), () => Need("SubRoot/CloseHelp").Active = false);
    }

    private static void Exchange(CapitalType gained) => UIManager.CreatePanel<ExchangePanel>(window => window.Exchange(gained, 0, null));

    /// <summary>
    /// Partners who can join come first, then those who have joined, then the rest, each group by
    /// ascending quality. The sort is stable, so equals keep the order of the records. Records
    /// without a template row are left out, as a cell can't draw them.
    /// </summary>
    private static List<PartnerRecordItem> Sorted() =>
    [
        .. (Companions?.partnerRecordDate.GetPartnerDataRecordList() ?? []).Where(static partner => partner.GetTpl() is not null)
            .OrderBy(static partner =>
                partner.state switch { PartnerState.PET_STATE_CAN_UNLOCK => 0, PartnerState.PET_STATE_ACTIVATED => 1, _ => 2 })
            .ThenBy(static partner => PartnerTexts.QualityOf(partner.id)),
    ];

    /// <summary>
    /// Rebuilds the list and the hints from current data. It does nothing before a partner is
    /// chosen or after the shared state has ended, so early or late change events do no harm.
    /// </summary>
    public override void Paint()
    {
        if (_shared is not { HasEnded: false, CurSelectPartnerData: { } chosen } || Companions is not { } companions)
            return;

        // No partner should move away under the mouse.
        PartnerRecordItem[] order = [.. _list.All
            .Select(static cell => cell.GetComponent<PartnerItem>()!.Partner).OfType<PartnerRecordItem>()
            .Where(static partner => partner.GetTpl() is not null)];
        // The order on screen stays while it has as many partners as the records: with 12 of 12, a
        // partner who has just joined keeps its place. On the first paint, or when a 13th record
        // arrives, the list is sorted anew.
        _list.Show(order.Length > 0 && order.Length == companions.partnerRecordDate.Count ? order : [.. Sorted()], (node, partner) =>
        {
            var cell = node.GetOrAddComponent<PartnerItem>();
            cell.Show(partner, () => ExcuteChoosePartnerCallBack(partner.id));
            cell.SetSelectState(partner == chosen);
        });

        PartnerDataViewObjectItem? own = chosen.GetPartnerVo();
        // For a partner who hasn't joined, own is null and both comparisons are false, so neither
        // button shows.
        Need("Root/PanelShow/Left/Down/BtnFight").Active = own?.fightState == PartnerWorkState.NotInFight;
        Need("Root/PanelShow/Left/Down/BtnRest").Active = own?.fightState == PartnerWorkState.InFight;
        Need("Root/PanelShow/Top/BtnProperty/RedPoint").Active = PartnerHints.CanLevelUp(own);
        Need("Root/PanelShow/Top/BtnSearch/RedPoint").Active = PartnerHints.CanBefriend(chosen);
        Need("Root/PanelShow/Top/BtnAwake/RedPoint").Active = PartnerHints.CanAwaken(own) || PartnerHints.CanUpgradeWeapon(own);
        Need("Root/PanelShow/Left/Down/BtnHelp/RedPoint").Active = PartnerHints.CanHelp(companions);
        Need("Root/PanelShow/Left/Down/BtnBond/RedPoint").Active = PartnerHints.CanBond(companions);
    }

    /// <summary>
    /// Relies on Paint having put a PartnerItem on each cell it filled.
    /// </summary>
    private void ForEachCell(Action<PartnerItem> action)
    {
        foreach (Node cell in _list.All)
            action(cell.GetComponent<PartnerItem>()!);
    }

    private void ShowRest((string PartnerId, int Seconds) rest) => ForEachCell(cell =>
    {
        if (cell.Partner?.id == rest.PartnerId)
            cell.StartFightTimeDown(rest.Seconds);
    });

    /// <summary>
    /// Other properties, and the scores of partners who aren't chosen, bring no message.
    /// </summary>
    private void OnPartnerViewChange((string Property, string PartnerId) news)
    {
        if (news.Property == PartnerDataView.Score && news.PartnerId == ChosenPartner
            && Companions?.GetViewPartnerInfoByID(news.PartnerId) is { } partner)
            SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("PartnerScoreUp"),
                TextManager.GetNameString(partner.GetPetMainTpl()?.partnerName), partner.score));
    }

    /// <summary>Servers may send a partner's skills only on request.</summary>
    private void RequestSkills(PartnerDataViewObjectItem partner)
    {
        // Also runs when a partner joins, so the check limits requests to the one on view. The
        // others are asked for when they are chosen.
        if (partner.partnerID == ChosenPartner)
            Partners.Companions.OnLogicQueryPartnerSkill(partner.partnerID);
    }

    private void ShowMoney()
    {
        Need<Text>("Root/CoinContainer/Money/Text").ShowOwned(CapitalType.CAPITAL_Gold);
        Need<Text>("Root/CoinContainer/Coin/Text").ShowOwned(CapitalType.CAPITAL_COPPER);
        Need<Text>("Root/CoinContainer/Silver/Text").ShowOwned(CapitalType.CAPITAL_TRADE_SILVER);
        Need<Text>("Root/CoinContainer/BindGold/Text").ShowOwned(CapitalType.CAPITAL_BIND_GOLD);
    }

    private void ToggleFight()
    {
        if (_shared?.CurSelectPartnerData?.GetPartnerVo() is { } partner)
            Companions?.ConfirmClearCD(partner);
    }

    private void PlayPartnerSound()
    {
        // Picks one of the NPC's sounds at random; without a row or sounds the partner stays
        // silent.
        if (_shared?.CurSelectPartnerData?.GetTpl() is { } partner
            && TemplateManager.GetTemplateData<NpcSoundsData>()?.Find(partner.npcID) is { soundId: { Length: > 0 } sounds })
            SoundControl.PlayObjectAudio4UI(GameOrrin.mMineCamera, sounds[Random.Shared.Next(sounds.Length)]);
    }

    /// <summary>Presents a partner's improvement.</summary>
    private void CreatePartnerShow((PartnerShowType Type, string PartnerId, string Gift) news)
    {
        if (!IsShow() || Companions?.GetViewPartnerInfoByID(news.PartnerId) is not { } partner)
            return;
        // Joining and awakening get a window of their own, even for a partner who isn't chosen.
        // The model is hidden for it first, and SetModelShow brings it back. Other improvements
        // appear on the improvement page, and only for the chosen partner.
        if (news.Type is PartnerShowType.Active or PartnerShowType.Awake)
        {
            SetModel(false);
            UIManager.CreatePanel<PartnerShowPanel>(show => show.Celebrate(news.Type, partner));
        }
        else if (news.PartnerId == ChosenPartner)
        {
            _improvementPage.Show(news.Type, partner, news.Gift);
        }
    }

    private void SetModel(bool isShown)
    {
        if (_model?.oModel.OrNull() is { } node)
            node.Active = isShown;
    }

    /// <summary>Shows the chosen partner's model. While the first model is loading, the model of another choice waits for it.</summary>
    private void ShowModel()
    {
        PartnerRecordItem chosen = _shared!.CurSelectPartnerData!;
        // Star rows are looked up from 1 on, so a partner who hasn't joined, or has 0 stars, is
        // shown with the model of star 1.
        int star = Math.Max(1, chosen.GetPartnerVo()?.starLevel ?? 1);
        string model = TemplateManager.GetTemplateData<PartnerStarData>()?.GetStarInfoByIDAndStarLevel(chosen.id, star)?.Model ?? "";
        if (model == _shownModel)
            return;
        // Say A is still loading when B is chosen: only _shownModel changes to B, and no second
        // load starts. When A arrives, LoadModel sees the difference and loads B. Once a model
        // exists, a new choice loads at once.
        bool isLoading = _model is null && _shownModel.Length > 0;
        _shownModel = model;
        if (!isLoading)
            LoadModel(model, _hideCount);
    }

    /// <summary>
    /// The caller passes the hide count from when the load was requested, and a follow-up load
    /// hands on the same one.
    /// </summary>
    private void LoadModel(string model, int hideCount)
    {
        RawImage picture = Need<RawImage>("Root/RoleShow/ImageRoleShow");
        var look = new RoleModel { modelId = model + "_ui", path = ResourceDefine.RoleModelPath, needAssemble = false };
        ModelUIFactory.CreateUIModel("RenderTextureModel_rolePanel", picture, picture.Node, look, lastInfo: _model, callback: info =>
        {
            // If the window was hidden meanwhile, even if it is open again, this result belongs to
            // nobody and must be destroyed here.
            if (hideCount != _hideCount)
            {
                ModelUIFactory.DestroryUIModel(info, entire: true);
                return;
            }
            // Stored even when another model is wanted by now, because the next load passes it on
            // as lastInfo. Only the model that is still wanted greets.
            _model = info;
            if (model != _shownModel)
                LoadModel(_shownModel, hideCount);
            else
                info.Greet();
        });
    }
}
