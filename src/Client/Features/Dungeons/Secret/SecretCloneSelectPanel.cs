/*
 * Shows a tab for each chapter and, under the unfolded one, a cell for each of its dungeons.
 * OnRole attaches the listeners, draws the coins and tabs, and opens the latest chapter if none is
 * open. SelectTab creates the cells and CloseChapter destroys them, while FillChapter just writes
 * the present records into those that exist. A change in the records thus redraws tabs and cells
 * through ShowTabs without folding anything.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The dungeons of the chapters. At most one chapter is unfolded.</summary>
public sealed class SecretCloneSelectPanel : PanelLogic
{
    private readonly Dictionary<int, SecretTabItem> _tabs = [];
    /// <summary>
    /// The cells of the unfolded chapter, in the order of its dungeons; empty while all chapters
    /// are closed.
    /// </summary>
    private readonly List<SecretCloneItem> _curCloneitems = [];
    private SecretScenes _scenes = null!;
    /// <summary>
    /// The unfolded chapter, or 0 for none; chapter numbers must therefore be above 0.
    /// </summary>
    private int _chapter;

    protected override void OnInit()
    {
        BindButton("ClosedBtn", HideSelf);
        BindButton("BtnBuy", BuyCoin, coolTime: 0.5f);
        Need<ScrollView>("TabScrollView").Moved.Add(this, _ =>
            ScrollHints.Show(Need<ScrollView>("TabScrollView"), Need("LeftArrow"), Need("RightArrow")));
    }

    protected override void OnRole(CRoleObject role)
    {
        _scenes = role.Get<SecretScenes>();
        _scenes.cloneSceneRecordData.Changed.Add(this, _ => ShowTabs());
        foreach (string property in (string[])[ObjPropDefine.CloneCoin,
            ObjPropDefine.CloneCoinRestoreTime, ObjPropDefine.CloneCoinBuyTimes])
            role.Changes(property).Add(this, _ => ShowCoins(role));
        ShowCoins(role);
        ShowTabs();
        // Takes the last chapter in the list with an open dungeon. FindLast returns 0 if there is
        // none, which the pattern rejects.
        if (_chapter == 0 && SecretScenes.m_secretCloneChapters.FindLast(IsOpen) is > 0 and var latest)
            SelectTab(latest);
    }

    protected override void OnClose(bool forceClose) => CloseChapter();

    /// <summary>
    /// One open dungeon is enough to open the whole chapter.
    /// </summary>
    private bool IsOpen(int chapter) =>
        SecretScenes.GetSecretListByChaper(chapter).Exists(row => _scenes.cloneSceneRecordData.HasKey(row.ID));

    private void ShowTabs()
    {
        foreach (int chapter in SecretScenes.m_secretCloneChapters)
        {
            // Tabs are created on the first pass and reused on later ones.
            if (!_tabs.TryGetValue(chapter, out var tab))
                _tabs.Add(chapter, tab = AddTab());
            var dungeons = SecretScenes.GetSecretListByChaper(chapter);
            bool hasAward = dungeons.Exists(row => _scenes.cloneSceneRecordData.GetValue(row.ID) is { HasFirstAward: true });
            // A closed chapter gets no click action. Its hint comes from its first dungeon, so a
            // chapter must have at least one.
            tab.Show(chapter, hasAward, IsOpen(chapter) ? () => SelectTab(chapter) : null,
                SecretCloneItem.Condition(dungeons[0], _scenes, "SecretCloneSelectPanel_Lock"));
        }
        FillChapter();
    }

    private SecretTabItem AddTab()
    {
        Node node = Need("SecretTabItem").Copy(Need("Content"));
        node.GetOrAddComponent<Sizing>().PreferredWidth = SecretTabItem.ClosedWidth;
        return node.GetOrAddComponent<SecretTabItem>();
    }

    /// <summary>Opens a chapter and closes the previous one. If the chapter is open already, it is only closed.</summary>
    private void SelectTab(int chapter)
    {
        // Has to be kept, because CloseChapter sets _chapter to 0 and a second click on the same
        // tab would no longer be noticed.
        int previous = _chapter;
        CloseChapter();
        if (chapter == previous)
            return;
        _chapter = chapter;
        var dungeons = SecretScenes.GetSecretListByChaper(chapter);
        // Only creates the empty cells; FillChapter writes to them below, after _chapter has been
        // set.
        foreach (var _ in dungeons)
        {
            Node cell = Need("SecretCloneItem").Copy(_tabs[chapter].Items);
            _curCloneitems.Add(cell.GetOrAddComponent<SecretCloneItem>());
        }
        // Scrolling waits for the end of the animation, when the tab has reached its full width.
        _tabs[chapter].TweenWidth(dungeons.Count).OnEnd(() => Reveal(_tabs[chapter]));
        FillChapter();
    }

    /// <summary>Scrolls to a chapter, or to the beginning of one that is too wide.</summary>
    private void Reveal(SecretTabItem tab)
    {
        // The order matters: the second call has the last word, so the beginning stays in view if
        // the whole tab doesn't fit.
        Need<ScrollView>("TabScrollView").Reveal(tab.Node);
        Need<ScrollView>("TabScrollView").Reveal(tab.Node.Find("Enter")!);
    }

    private void CloseChapter()
    {
        if (_chapter != 0 && _tabs.GetValueOrDefault(_chapter).OrNull() is { } tab)
            tab.TweenWidth(0);
        foreach (var cell in _curCloneitems)
            cell.Node.Destroy();
        _curCloneitems.Clear();
        _chapter = 0;
    }

    /// <summary>
    /// Does nothing visible while no chapter is open, since there are no cells and Take then yields
    /// no rows.
    /// </summary>
    private void FillChapter()
    {
        foreach (var (index, row) in SecretScenes.GetSecretListByChaper(_chapter).Take(_curCloneitems.Count).Index())
            _curCloneitems[index].Show(row, _scenes.cloneSceneRecordData.GetValue(row.ID), _scenes);
    }

    private void ShowCoins(CRoleObject role)
    {
        // The limit is a configured base plus a bonus for the VIP level: 100 and 20 would give
        // 120. Without the VIP table, the bonus is 0.
        int limit = GameConfigManager.GetIntVal("JunLinMax")
            + (TemplateManager.GetTemplateData<VipRightData>()?.GetVipMaxTimes("secret_coin_uplimit", role.VipLevel) ?? 0);
        BindTextFormat(Need<Text>("lab_JunLin"), "SecretCloneSelectPanel_JunLinIntro", $"{_scenes.Coins}/{limit}");
        BindTextFormat(Need<Text>("BtnBuy/Label"), "SecretCloneSelectPanel_Buy", _scenes.CoinPrice);
        // The next coin is due one configured interval after the stored restore time.
        long next = role.LongOf(ObjPropDefine.CloneCoinRestoreTime) + GameConfigManager.GetIntVal("SecretJunLinTimeDown");
        var text = Need<Text>("lab_JunLinTimeDown");
        // The countdown makes sense only below the limit and while the due time is still ahead.
        text.Node.Active = _scenes.Coins < limit && next > UtilTools.tick;
        if (text.Node.Active)
            CountDown.Until(text, next, static left => UtilTools.FormatWith(
                TextManager.GetUIString("SecretCloneSelectPanel_JunLinIntroTime"), UtilTools.TimeFormatWithoutHour(left)));
    }

    private void BuyCoin()
    {
        // The comparison with true also covers a missing role, for which nothing is requested.
        if (ObjectManager.mRole?.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold, _scenes.CoinPrice, jumpTo: true,
            SecretScenes.OnLogicRequestSecretBuyCoin, showTip: true) == true)
            SecretScenes.OnLogicRequestSecretBuyCoin();
    }
}
