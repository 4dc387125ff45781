using Orrin.Client.Features.Character;
using Orrin.Client.Resources;

namespace Orrin.Client.Features;

/// <summary>
/// The details of an acupoint with its stone. Each action has its own page: setting or removing the stone, feeding it with others, and
/// mixing another one in. The list below shows the stones in the bag that are suitable for the action.
/// </summary>
[Layout("SkillPanel/Root/passive/Side/AcupointPanel")]
public sealed class AcupointPart : SubPanelLogic
{
    private readonly List<PackDataViewBaseItem> _suitableStones = [];
    private StonePage[] _pages = [];
    private List<Action> _tabs = [];
    private NormalItem? _cell;
    private int _tab;

    public Meridian? Acupoint { get; private set; }

    /// <summary>The stone in the acupoint, or null.</summary>
    public MeridianItem? Stone =>
        Acupoint is null ? null : Instance.Get<MeridianDataView>()!.meridianPosItemDic.GetValueOrDefault(Acupoint.pos);

    public bool IsClosed => Acupoint is null || !ObjectManager.mRole!.Get<Meridians>().IsOpen(Acupoint);

    internal Node StoneNode => Need("mountNormalItemPoint");

    /// <summary>The stones in the bag that are suitable for the page, the best first.</summary>
    internal IReadOnlyList<PackDataViewBaseItem> SuitableStones => _suitableStones;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    private static AcupointTemplate? RowOf(Meridian acupoint) => TemplateManager.GetTemplateData<AcupointData>()?.Find(acupoint.ID);

    private StonePage Page => _pages[_tab];

    /// <param name="tab">0 sets stones, 1 feeds, 2 mixes.</param>
    public void Show(Meridian acupoint, int tab = 0)
    {
        Page.Stop();
        Acupoint = acupoint;
        if (!IsOpened)
            Open();
        _tabs[tab]();
    }

    public override void Paint()
    {
        if (Acupoint is null)
            return;
        if (!Page.CanOpen(showsReason: false))
        {
            _tabs[0]();
            return;
        }
        ShowStone();
        CollectStones();
        Page.Paint();
    }

    /// <summary>Call it after the selection of stones has changed.</summary>
    public void RefreshChoice()
    {
        LoopScrollManager.RefreshData(Need<RecyclingList>("BianStoneContainer"));
        Page.Paint();
    }

    protected override void OnInit()
    {
        _pages = [PageAt<MountPage>("AcupointDes"), PageAt<ForgePage>("StoneDevour"), PageAt<MixPage>("StoneFuse")];
        _tabs = BindTab([.. _pages.Select((page, index) => new ToggleTab
        {
            m_TabBtn = Node.FindChild($"Tab0{index + 1}")!.GetComponent<Button>(),
            m_TabPanel = page.Node,
            m_ToggleEnableAction = () => page.CanOpen(showsReason: true),
            m_ToggleAction = () => ShowPage(index),
        })]);
        BindButton(Need<Button>("mountLinkBtn"), () =>
        {
            if (RowOf(Acupoint!) is { } row)
                UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(row.consumeItem, 0)!, withTip: true));
        });
        Items.Changed.Add(this, Repaint);
    }

    protected override void OnHide()
    {
        Page.Stop();
        NormalItem.Recycle(ref _cell);
        LoopScrollManager.Clear(Need<RecyclingList>("BianStoneContainer"));
    }

    private T PageAt<T>([NodeName] string node) where T : StonePage, new()
    {
        T page = Need(node).GetOrAddComponent<T>();
        page.Part = this;
        page.Init();
        return page;
    }

    private void ShowPage(int tab)
    {
        Page.Stop();
        _tab = tab;
        RecyclingList list = Need<RecyclingList>("BianStoneContainer");
        LoopScrollManager.Clear(list);
        list.Node.Area!.Stretch(left: 14, bottom: 54, right: 8, top: Page.ListTop);
        Page.Begin();
        Paint();
    }

    private void ShowStone()
    {
        MeridianItem? stone = Stone;
        Need<Text>("mountPreSkill").Content = TextManager.GetNameString(Acupoint!.name) ?? "";
        (Need("noAttrObj").Active, Need("mountLinkBtn").Active, Need("FeedSlider").Active) =
            (stone is null, stone is null, stone is not null);
        Need<Text>("attributes").Content = stone is null ? "" : Page.DescriptionOf(stone.ToItem());
        if (stone?.itemInfo is not { } info)
        {
            NormalItem.Recycle(ref _cell);
            BindTextFormat(Need<Text>("noAttrObj"), "needGem", TextManager.GetNameString(RowOf(Acupoint)?.consumeItem));
            Need<Text>("HaveMountGem").Content = IsClosed ? UnlockCondition() : TextManager.GetUIString("HaveNoMountGem") ?? "";
            return;
        }
        NormalItem.Show(ref _cell, StoneNode, new() { itemInfo = info, showTip = true });
        Need<Text>("HaveMountGem").Content = $"{UtilsProp.GetColorName(info)}  Lv.{stone.totalLevel}";
        Need<Slider>("FeedSlider").Value = StoneWords.NeedExp(stone) is { } need ? stone.curExp / (float)need : 1;
        Need<Text>("FeedValue").Content = StoneWords.NeedExp(stone) is { } neededExp
            ? $"{stone.curExp} / {neededExp}"
            : TextManager.GetUIString("BianStoneMaxLevel") ?? "";
    }

    private string UnlockCondition()
    {
        if (RowOf(Acupoint!) is not { } row)
            return "";
        string skill = TextManager.GetNameString(ObjectManager.mRole!.Get<Skills>().GetPassivitySkill(row.prevSkillId)?.name) ?? "";
        return LabelTool.RedString(UtilTools.FormatWith(TextManager.GetUIString("prevLvText"), $"{skill} Lv.{row.prevSkillLv}"));
    }

    private void CollectStones()
    {
        int oldCount = _suitableStones.Count;
        _suitableStones.Clear();
        _suitableStones.AddRange(Items.mPackItems.Values.Where(static item => item.itemInfo is { IsBianStone: true }).Where(Page.IsSuitable)
            .OrderByDescending(static stone => stone.itemInfo!.iColorLevel).ThenByDescending(Page.PowerOf)
            .ThenByDescending(static stone => stone.level));
        Need<Text>("noHaveBianStone").Content = _suitableStones.Count > 0 ? "" : TextManager.GetUIString(Page.EmptyListText) ?? "";
        RecyclingList list = Need<RecyclingList>("BianStoneContainer");
        if (oldCount == _suitableStones.Count && list.Cells.Count > 0)
            LoopScrollManager.RefreshData(list);
        else
            LoopScrollManager.Start<NormalItem>(list, _suitableStones.Count, PoolManagerUtils.PoolKey.Prefab_NormalItem, Fill);
    }

    private void Fill(NormalItem cell, int index)
    {
        PackDataViewBaseItem stone = _suitableStones[index];
        cell.Open(new NormalItem.NormalItemParam
        {
            itemInfo = stone.itemInfo,
            battleAbility = Page.PowerOf(stone),
            showToggle = Page.IsChosen(stone),
            isChoosedToggle = true,
            btnAction = () =>
            {
                Page.OnStoneClicked(stone);
                RefreshChoice();
            },
        });
    }
}

/// <summary>An action on an acupoint's stone.</summary>
public abstract class StonePage : SubPanelLogic
{
    internal AcupointPart Part { get; set; } = null!;

    /// <summary>The key of the text for an empty list of stones.</summary>
    public virtual string EmptyListText => "noGemToAmount";

    protected Meridian Acupoint => Part.Acupoint!;

    /// <summary>The top of the list of stones, below the page's own content.</summary>
    public virtual float ListTop => 252;

    /// <summary>The description of the stone in the acupoint.</summary>
    public virtual string DescriptionOf(PackDataViewBaseItem stone) => StoneWords.Attributes(stone);

    /// <summary>The power to show on a stone in the bag; 0 for none.</summary>
    public virtual int PowerOf(PackDataViewBaseItem stone) => 0;

    /// <summary>Whether the page can be used now.</summary>
    public virtual bool CanOpen(bool showsReason)
    {
        if (Part.Stone is not null)
            return true;
        if (showsReason)
            ShowTipText("MeridianHaveNoBianStone");
        return false;
    }

    /// <summary>Called when the page opens, also for another acupoint.</summary>
    public virtual void Begin() { }

    /// <summary>Called when the player leaves the page or the acupoint.</summary>
    public virtual void Stop() { }

    /// <summary>Whether a stone in the bag is suitable for the action.</summary>
    public abstract bool IsSuitable(PackDataViewBaseItem stone);

    public abstract bool IsChosen(PackDataViewBaseItem stone);

    public abstract void OnStoneClicked(PackDataViewBaseItem stone);
}
