using Orrin.Client.Features.Character;
using Orrin.Client.Resources;

namespace Orrin.Client.Features;

/// <summary>
/// An acupoint and its stone, and what can be done with it: set a stone or take it out, feed it with others, mix another one in. The stones
/// in the bag that serve for that stand below; each way is a page of its own.
/// </summary>
[Layout("SkillPanel/Root/passive/Side/AcupointPanel")]
public sealed class AcupointPart : SubPanelLogic
{
    private readonly List<PackDataViewBaseItem> _offered = [];
    private StonePage[] _pages = [];
    private List<Action> _tabs = [];
    private NormalItem? _cell;
    private int _tab;

    public Meridian? Acupoint { get; private set; }

    /// <summary>The stone in it, or null.</summary>
    public MeridianItem? Stone =>
        Acupoint is null ? null : Instance.Get<MeridianDataView>()!.meridianPosItemDic.GetValueOrDefault(Acupoint.pos);

    public bool IsClosed => Acupoint is null || !ObjectManager.mRole!.Get<Meridians>().IsOpen(Acupoint);

    /// <summary>Where its stone shows.</summary>
    internal Node Place => Need("mountNormalItemPoint");

    /// <summary>The stones in the bag that serve here, the best first.</summary>
    internal IReadOnlyList<PackDataViewBaseItem> Offered => _offered;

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
        if (!Page.CanOpen(tells: false))
        {
            _tabs[0]();
            return;
        }
        ShowStone();
        Collect();
        Page.Paint();
    }

    /// <summary>Another stone was chosen.</summary>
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
            m_ToggleEnableAction = () => page.CanOpen(tells: true),
            m_ToggleAction = () => Turn(index),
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
        NormalItem.GiveBack(ref _cell);
        LoopScrollManager.Clear(Need<RecyclingList>("BianStoneContainer"));
    }

    private T PageAt<T>([NodeName] string node) where T : StonePage, new()
    {
        T page = Need(node).GetOrAddComponent<T>();
        page.Part = this;
        page.Init();
        return page;
    }

    private void Turn(int tab)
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
        Need<Text>("attributes").Content = stone is null ? "" : Page.WordsOf(stone.ToItem());
        if (stone?.itemInfo is not { } info)
        {
            NormalItem.GiveBack(ref _cell);
            BindTextFormat(Need<Text>("noAttrObj"), "needGem", TextManager.GetNameString(RowOf(Acupoint)?.consumeItem));
            Need<Text>("HaveMountGem").Content = IsClosed ? WhatOpens() : TextManager.GetUIString("HaveNoMountGem") ?? "";
            return;
        }
        NormalItem.Show(ref _cell, Place, new() { itemInfo = info, showTip = true });
        Need<Text>("HaveMountGem").Content = $"{UtilsProp.GetColorName(info)}  Lv.{stone.totalLevel}";
        Need<Slider>("FeedSlider").Value = StoneWords.NeedExp(stone) is { } need ? stone.curExp / (float)need : 1;
        Need<Text>("FeedValue").Content = StoneWords.NeedExp(stone) is { } wanted
            ? $"{stone.curExp} / {wanted}"
            : TextManager.GetUIString("BianStoneMaxLevel") ?? "";
    }

    private string WhatOpens()
    {
        if (RowOf(Acupoint!) is not { } row)
            return "";
        string skill = TextManager.GetNameString(ObjectManager.mRole!.Get<Skills>().GetPassivitySkill(row.prevSkillId)?.name) ?? "";
        return LabelTool.RedString(UtilTools.FormatWith(TextManager.GetUIString("prevLvText"), $"{skill} Lv.{row.prevSkillLv}"));
    }

    private void Collect()
    {
        int before = _offered.Count;
        _offered.Clear();
        _offered.AddRange(Items.mPackItems.Values.Where(static item => item.itemInfo is { IsBianStone: true }).Where(Page.Offers)
            .OrderByDescending(static stone => stone.itemInfo!.iColorLevel).ThenByDescending(Page.PowerOf)
            .ThenByDescending(static stone => stone.level));
        Need<Text>("noHaveBianStone").Content = _offered.Count > 0 ? "" : TextManager.GetUIString(Page.NothingOffered) ?? "";
        RecyclingList list = Need<RecyclingList>("BianStoneContainer");
        if (before == _offered.Count && list.Cells.Count > 0)
            LoopScrollManager.RefreshData(list);
        else
            LoopScrollManager.Start<NormalItem>(list, _offered.Count, PoolManagerUtils.PoolKey.Prefab_NormalItem, Fill);
    }

    private void Fill(NormalItem cell, int index)
    {
        PackDataViewBaseItem stone = _offered[index];
        cell.Open(new NormalItem.NormalItemParam
        {
            itemInfo = stone.itemInfo,
            battleAbility = Page.PowerOf(stone),
            showToggle = Page.IsChosen(stone),
            isChoosedToggle = true,
            btnAction = () =>
            {
                Page.Press(stone);
                RefreshChoice();
            },
        });
    }
}

/// <summary>Something that can be done with an acupoint's stone.</summary>
public abstract class StonePage : SubPanelLogic
{
    internal AcupointPart Part { get; set; } = null!;

    /// <summary>Why the list of stones is empty.</summary>
    public virtual string NothingOffered => "noGemToAmount";

    protected Meridian Acupoint => Part.Acupoint!;

    /// <summary>Where the list of stones begins, below what the page itself shows.</summary>
    public virtual float ListTop => 252;

    /// <summary>What the page tells of the stone in the acupoint.</summary>
    public virtual string WordsOf(PackDataViewBaseItem stone) => StoneWords.Attributes(stone);

    /// <summary>The power of a stone in the bag where it is compared with the one in the acupoint, else 0.</summary>
    public virtual int PowerOf(PackDataViewBaseItem stone) => 0;

    /// <summary>Whether there is anything to do here; the player may be told why not.</summary>
    public virtual bool CanOpen(bool tells)
    {
        if (Part.Stone is not null)
            return true;
        if (tells)
            Tell("MeridianHaveNoBianStone");
        return false;
    }

    /// <summary>The page is chosen.</summary>
    public virtual void Begin() { }

    /// <summary>The player turns to something else: nothing goes on.</summary>
    public virtual void Stop() { }

    /// <summary>Whether a stone in the bag serves here.</summary>
    public abstract bool Offers(PackDataViewBaseItem stone);

    public abstract bool IsChosen(PackDataViewBaseItem stone);

    public abstract void Press(PackDataViewBaseItem stone);
}
