/*
 * Shows one mystical book and lets the player turn, open and refine its pages. ShowBookInfo sets
 * the book and its reached level, then Paint redraws everything from the mirrored tables. Refine,
 * Save and Activate only send requests, so their results appear once those tables have changed and
 * Paint or OnBookChanged runs. _level picks the template row, while _page, also counted from 1,
 * picks the description, the page number and the enlarged button. A BookId of 0 means closed and
 * makes Paint return at once.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Books;

/// <summary>
/// The open mystical book. Each of its levels is a page with a text and an attribute. The attributes can be refined, and the player saves
/// the result or not.
/// </summary>
[Layout("MysticalBookPanel")]
public sealed class OpenBook : SubPanelLogic
{
    private const int PageCount = 5;
    private const float ButtonShift = 80;
    private const float SelectedScale = 1.24f;

    private static readonly string[] s_pageNumbers = ["I", "II", "III", "IV", "V"];

    /// <summary>
    /// A null slot means that the page has no glow; SetGlow relies on this. Indexed from 0, unlike
    /// _page.
    /// </summary>
    private readonly Node?[] _glows = new Node?[PageCount];
    private NodeCopies _attributes = null!;
    private NodeCopies _refinedAttributes = null!;
    private NormalItem? _cost;
    /// <summary>
    /// The reached level as last read from the table; OnBookChanged compares with it to detect a
    /// new page.
    /// </summary>
    private int _level;
    private int _page;

    /// <summary>
    /// The numbers must match what IsCanActive returns, since its result is cast straight to this
    /// enum.
    /// </summary>
    private enum PageState
    {
        Locked = 0,
        Ready = 1,
        Open = 2,
    }

    /// <summary>The shown book; 0 for none.</summary>
    public int BookId { get; private set; }

    private static MysticalBooks? Books => ObjectManager.mRole?.Get<MysticalBooks>();

    private static TplMysticalBookActivity? RowOf(int book, int level) =>
        TemplateManager.GetTemplateData<MysticalBookActivityData>()?.GetTpl($"{book}_{level}");

    /// <summary>
    /// Follows the reached level, not the shown page, so turning back to page 1 changes neither the
    /// cost nor the attribute limits.
    /// </summary>
    private TplMysticalBookActivity? Row => RowOf(BookId, _level);

    /// <summary>
    /// Empty rather than null without a role or a result, so callers can test Count directly.
    /// </summary>
    private List<MysticalBookBaptiseRecordItem> UnsavedAttributes =>
        Books?.mysticalBookResultBaptiseData.GetMysticalBookBaptiseData(BookId) ?? [];

    /// <summary>Opens a book at the page that the player has reached.</summary>
    public void ShowBookInfo(int book)
    {
        BookId = book;
        _level = _page = Books?.mysticalBookRecordData.GetMysticalBookLevel(book) ?? 0;
        Paint();
    }

    public void CloseBook()
    {
        // With the id at 0, a later change of the bag no longer draws the closed book.
        BookId = 0;
        NormalItem.Recycle(ref _cost);
        for (int page = 0; page < PageCount; page++)
            SetGlow(page, false);
    }

    /// <summary>If the book has a new page, turns to it and plays an effect.</summary>
    public void OnBookChanged()
    {
        int level = Books?.mysticalBookRecordData.GetMysticalBookLevel(BookId) ?? 0;
        // Only a rise counts. Going from 2 to 3 turns to page 3 and plays the effects on button
        // and attribute row 2, as both are indexed from 0.
        if (level <= _level)
            return;
        _level = _page = level;
        EffectControl.PlayUIEffect("EUI_Mumbojumbo03", PageButtonOf(level - 1));
        EffectControl.PlayUIEffect("EUI_Mumbojumbo04", _attributes.All[level - 1]);
    }

    public override void Paint()
    {
        if (BookId == 0 || Row is not { } row || Books is not { } books)
            return;
        PaintText(row);
        // Asks for PageCount rows, so those without an attribute show as locked; the refined list
        // gets only as many rows as it has attributes.
        float power = PaintAttributes(_attributes, books.mysticalBookBaptiseData.GetMysticalBookBaptiseData(BookId), PageCount, row);
        List<MysticalBookBaptiseRecordItem> unsaved = UnsavedAttributes;
        float refinedPower = PaintAttributes(_refinedAttributes, unsaved, unsaved.Count, row);
        // The texts round up, but the arrows compare the raw sums: 120.2 and 120.4 both read 121,
        // yet the up arrow shows. Equal power also counts as up, and a refined power of 0 hides
        // both arrows.
        Need<Text>("Num").Content = $"{MathF.Ceiling(power)}";
        Need<Text>("NewNum").Content = unsaved.Count > 0 ? $"{MathF.Ceiling(refinedPower)}" : "";
        (Need("powerUp").Active, Need("powerDown").Active) =
            (refinedPower > 0 && refinedPower >= power, refinedPower > 0 && refinedPower < power);
        PaintButtons(unsaved.Count > 0);
        PaintCost(row);
        for (int page = 0; page < PageCount; page++)
            PaintPageButton(page, (PageState)books.mysticalBookActiveData.IsCanActive(BookId, page + 1));

        // The hint is about the level after the higher of the two: if CanActiveMaxLevel gives 3
        // and _level is 2, it looks up level 4. Without such a row it is hidden.
        int maxLevel = Math.Max(books.mysticalBookActiveData.CanActiveMaxLevel(BookId), _level);
        TplMysticalBookActivity? next = RowOf(BookId, maxLevel + 1);
        Need("unLockCondition").Active = next is not null;
        BindTextFormat(Need<Text>("unLockCondition"), "MysticalBookLock", TextManager.GetUIString(next?.OpenCondition));
    }

    protected override void OnInit()
    {
        _attributes = new(Need("mixAttrPrefab"), Need("oldAttrContainer"));
        _refinedAttributes = new(Need("mixAttrPrefab"), Need("newAttrContainer"));
        BindButton(Need<Button>("baptiseBtn"), Refine, coolTime: 0.3f);
        BindButton(Need<Button>("saveBtn"), () => MysticalBooks.Save(BookId));
        for (int page = 0; page < PageCount; page++)
        {
            // A fresh copy for each button. A lambda that used the loop variable would see its
            // final value, and every button would ask for page 6.
            int pageNumber = page + 1;
            PageButtonOf(page).Find("Number")!.GetComponent<Text>()!.Content = s_pageNumbers[page];
            BindButton(PageButtonOf(page).GetComponent<Button>(), () => TurnTo(pageNumber), ButtonAniType.none);
        }
        // The cost shows how many items the player owns, so a change of the bag has to repaint it.
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => Paint());
    }

    protected override void OnClose() => CloseBook();

    private PanelLogic Window => Node.GetComponent<MysticalBookPanel>()!;

    /// <summary>
    /// Takes a page counted from 0, while the node names count from 1: page 0 is bookIcon01.
    /// </summary>
    private Node PageButtonOf(int page) => Node.FindChild($"bookIcon0{page + 1}")!;

    private void PaintText(TplMysticalBookActivity row)
    {
        Need<UISprite>("bookIcon").spriteName = row.BookIcon;
        Need<UISprite>("skillIcon").spriteName = row.SkillIcon;
        BindText(Need<Text>("YinIcon"), row.BookName);
        BindText(Need<Text>("SkillTitle"), row.SkillName + "Title");
        BindText(Need<Text>("skillName"), row.SkillName);
        BindText(Need<Text>("skillDes"), row.SkillDes);
        BindText(Need<Text>("bookDes"), RowOf(BookId, _page)?.BookDes);
        // Needs a _page from 1 to 5; page 2 gives "II" and "V".
        BindTextFormat(Need<Text>("PageNumber"), "MysticalBookPageOf", s_pageNumbers[_page - 1], s_pageNumbers[^1]);
    }

    /// <summary>Returns the power of the attributes.</summary>
    private static float PaintAttributes(
        NodeCopies rows, List<MysticalBookBaptiseRecordItem> attributes, int count, TplMysticalBookActivity row)
    {
        // Summed up inside the lambda, so the result relies on Show having called it for the rows
        // before it returns.
        float power = 0;
        rows.Show(Enumerable.Range(0, count).ToArray(), (node, index) =>
        {
            bool hasAttribute = index < attributes.Count;
            (string name, int value) = hasAttribute ? (attributes[index].attrName, attributes[index].attrValue) : ("", 0);
            int max = hasAttribute ? UtilsProp.GetMaxAttrValue(name, row.PackLibID, index) : 0;
            node.Find("Locked")!.Active = !hasAttribute;
            node.Find("attrValue")!.Active = hasAttribute;
            node.Find("attrValue")!.GetComponent<Text>()!.Content = $"{TextManager.GetString(name)} +{value:N0}";
            // The cast keeps the fraction: 30 of 40 gives 0.75, where integer division would give
            // 0. A maximum of 0 leaves the bar empty instead of dividing by it.
            node.Find("progressSlider")!.GetComponent<Slider>()!.Value = max > 0 ? (float)value / max : 0;
            power += UtilsProp.BaseCalcPower(name, value);
        });
        return power;
    }

    private void PaintButtons(bool hasUnsaved)
    {
        Need("EmptyTips").Active = !hasUnsaved;
        // Has to read the old state before saveBtn is set below. The button thus slides only when
        // the unsaved result appears or goes, not on every Paint.
        if (Need("saveBtn").Active != hasUnsaved)
            Need("baptiseBtn").Area!.TweenAnchoredX(hasUnsaved ? -ButtonShift : 0, 0.2);
        Need("saveBtn").Active = hasUnsaved;
    }

    private void PaintCost(TplMysticalBookActivity row)
    {
        int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(row.itemId);
        NormalItem.ShowPrice(ref _cost, Need("normalItem"), row.itemId, row.itemNum);
        Need<Text>("itemNum").Content = $"{(owned < row.itemNum ? LabelTool.RedString($"{owned}") : $"{owned}")} / {row.itemNum}";
    }

    private void PaintPageButton(int page, PageState state)
    {
        Node button = PageButtonOf(page);
        button.Find("Open")!.Active = state == PageState.Open;
        button.Find("Locked")!.Active = state == PageState.Locked;
        button.LocalScale = new(page + 1 == _page ? SelectedScale : 1);
        button.Find("Number")!.GetComponent<Text>()!.Color = state == PageState.Open ? Color.Black : Color.White;
        SetGlow(page, state == PageState.Ready);
    }

    /// <summary>A page glows while it is ready to be opened.</summary>
    private void SetGlow(int page, bool glows)
    {
        if (!glows)
        {
            CacheObjects.DestoryObject(_glows[page]);
            _glows[page] = null;
            return;
        }
        // Paint comes here again and again, so a glow that exists is kept; otherwise effects would
        // pile up on the button.
        if (_glows[page] != null)
            return;
        Node glow = _glows[page] = new Node("glow", PageButtonOf(page).Find("Glow"));
        UtilTools.InstantiateUIEffect(glow, "EUI_Mumbojumbo02", Vector3.One, Vector3.Zero, Window.UIFlag + 1);
    }

    /// <summary>Opening a page discards unsaved attributes, so it needs a confirmation then.</summary>
    private void TurnTo(int page)
    {
        // Without a role the state falls back to 0, which is Locked.
        switch ((PageState)(Books?.mysticalBookActiveData.IsCanActive(BookId, page) ?? 0))
        {
            case PageState.Open:
                _page = page;
                Paint();
                break;
            case PageState.Locked:
                SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString("MysticalBookLock"),
                    TextManager.GetUIString(RowOf(BookId, page)?.OpenCondition)), true);
                break;
            case PageState.Ready when UnsavedAttributes.Count > 0:
                // Copied because BookId may name another book, or be 0, by the time the box is
                // answered.
                int book = BookId;
                SystemPrompt.ShowMsgBox("", TextManager.GetUIString("MysticalBookLevelUp"), PromptType.Style.CANCEL_OK,
                    _ => MysticalBooks.Activate(book, page));
                break;
            default:
                // Only sends the request. The page turns later, when OnBookChanged finds a higher
                // level.
                MysticalBooks.Activate(BookId, page);
                break;
        }
    }

    private void Refine()
    {
        // Comparing with "!= true" also stops here when there is no role, as the result is then
        // null.
        if (Row is not { } row || ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(row.itemId, row.itemNum, jumpTo: true) != true)
            return;
        MysticalBooks.Refine(BookId);
        // Plays at once, without waiting for the server, and only on the rows of reached levels:
        // the first three at level 3.
        foreach (Node attribute in _attributes.All.Take(_level))
            EffectControl.PlayUIEffect("EUI_StoneFuse01", attribute);
    }
}
