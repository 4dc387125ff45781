using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Books;

/// <summary>
/// The book that the player reads. Each of its levels is a page with a text and a line of attributes; the lines can be written anew, and
/// the player keeps what he likes better.
/// </summary>
[Layout("MysticalBookPanel")]
public sealed class OpenBook : SubPanelLogic
{
    private const int PageCount = 5;
    private const float ButtonAside = 80;
    private const float ChosenSize = 1.24f;

    private static readonly string[] s_numbers = ["I", "II", "III", "IV", "V"];

    private readonly Node?[] _glows = new Node?[PageCount];
    private NodeCopies _lines = null!;
    private NodeCopies _newLines = null!;
    private NormalItem? _cost;
    private int _level;
    private int _page;

    private enum PageState
    {
        Locked = 0,
        Ready = 1,
        Open = 2,
    }

    /// <summary>The book that shows; 0 while none does.</summary>
    public int BookId { get; private set; }

    private static MysticalBooks? Books => ObjectManager.mRole?.Get<MysticalBooks>();

    private static TplMysticalBookActivity? RowOf(int book, int level) =>
        TemplateManager.GetTemplateData<MysticalBookActivityData>()?.GetTpl($"{book}_{level}");

    private TplMysticalBookActivity? Row => RowOf(BookId, _level);

    private List<MysticalBookBaptiseRecordItem> Found => Books?.mysticalBookResultBaptiseData.GetMysticalBookBaptiseData(BookId) ?? [];

    /// <summary>Opens a book at the page that the player has reached.</summary>
    public void ShowBookInfo(int book)
    {
        BookId = book;
        _level = _page = Books?.mysticalBookRecordData.GetMysticalBookLevel(book) ?? 0;
        Paint();
    }

    /// <summary>The book lies with the others again.</summary>
    public void Leave()
    {
        BookId = 0;
        NormalItem.GiveBack(ref _cost);
        for (int page = 0; page < PageCount; page++)
            SetGlow(page, false);
    }

    /// <summary>The server has changed the book. Only a new page is worth a celebration.</summary>
    public void OnLevel()
    {
        int level = Books?.mysticalBookRecordData.GetMysticalBookLevel(BookId) ?? 0;
        if (level <= _level)
            return;
        _level = _page = level;
        EffectControl.PlayUIEffect("EUI_Mumbojumbo03", SealOf(level - 1));
        EffectControl.PlayUIEffect("EUI_Mumbojumbo04", _lines.All[level - 1]);
    }

    public override void Paint()
    {
        if (BookId == 0 || Row is not { } row || Books is not { } books)
            return;
        PaintText(row);
        float now = PaintLines(_lines, books.mysticalBookBaptiseData.GetMysticalBookBaptiseData(BookId), PageCount, row);
        List<MysticalBookBaptiseRecordItem> found = Found;
        float then = PaintLines(_newLines, found, found.Count, row);
        Need<Text>("Num").Content = $"{MathF.Ceiling(now)}";
        Need<Text>("NewNum").Content = found.Count > 0 ? $"{MathF.Ceiling(then)}" : "";
        (Need("powerUp").Active, Need("powerDown").Active) = (then > 0 && then >= now, then > 0 && then < now);
        PaintButtons(found.Count > 0);
        PaintCost(row);
        for (int page = 0; page < PageCount; page++)
            PaintSeal(page, (PageState)books.mysticalBookActiveData.IsCanActive(BookId, page + 1));

        int ready = Math.Max(books.mysticalBookActiveData.CanActiveMaxLevel(BookId), _level);
        TplMysticalBookActivity? next = RowOf(BookId, ready + 1);
        Need("unLockCondition").Active = next is not null;
        BindTextFormat(Need<Text>("unLockCondition"), "MysticalBookLock", TextManager.GetUIString(next?.OpenCondition));
    }

    protected override void OnInit()
    {
        _lines = new(Need("mixAttrPrefab"), Need("oldAttrContainer"));
        _newLines = new(Need("mixAttrPrefab"), Need("newAttrContainer"));
        BindButton(Need<Button>("baptiseBtn"), WriteAnew, coolTime: 0.3f);
        BindButton(Need<Button>("saveBtn"), () => MysticalBooks.Save(BookId));
        for (int page = 0; page < PageCount; page++)
        {
            int pressed = page + 1;
            SealOf(page).Find("Number")!.GetComponent<Text>()!.Content = s_numbers[page];
            BindButton(SealOf(page).GetComponent<Button>(), () => Turn(pressed), ButtonAniType.none);
        }
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => Paint());
    }

    protected override void OnClose() => Leave();

    private PanelLogic Window => Node.GetComponent<MysticalBookPanel>()!;

    private Node SealOf(int page) => Node.FindChild($"bookIcon0{page + 1}")!;

    private void PaintText(TplMysticalBookActivity row)
    {
        Need<UISprite>("bookIcon").spriteName = row.BookIcon;
        Need<UISprite>("skillIcon").spriteName = row.SkillIcon;
        BindText(Need<Text>("YinIcon"), row.BookName);
        BindText(Need<Text>("SkillTitle"), row.SkillName + "Title");
        BindText(Need<Text>("skillName"), row.SkillName);
        BindText(Need<Text>("skillDes"), row.SkillDes);
        BindText(Need<Text>("bookDes"), RowOf(BookId, _page)?.BookDes);
        BindTextFormat(Need<Text>("PageNumber"), "MysticalBookPageOf", s_numbers[_page - 1], s_numbers[^1]);
    }

    /// <summary>Answers the power of the lines.</summary>
    private static float PaintLines(NodeCopies rows, List<MysticalBookBaptiseRecordItem> lines, int count, TplMysticalBookActivity row)
    {
        float power = 0;
        rows.Show(Enumerable.Range(0, count).ToArray(), (node, index) =>
        {
            bool isWritten = index < lines.Count;
            (string name, int value) = isWritten ? (lines[index].attrName, lines[index].attrValue) : ("", 0);
            int most = isWritten ? UtilsProp.GetMaxAttrValue(name, row.PackLibID, index) : 0;
            node.Find("Locked")!.Active = !isWritten;
            node.Find("attrValue")!.Active = isWritten;
            node.Find("attrValue")!.GetComponent<Text>()!.Content = $"{TextManager.GetString(name)} +{value:N0}";
            node.Find("progressSlider")!.GetComponent<Slider>()!.Value = most > 0 ? (float)value / most : 0;
            power += UtilsProp.BaseCalcPower(name, value);
        });
        return power;
    }

    private void PaintButtons(bool hasFound)
    {
        Need("EmptyTips").Active = !hasFound;
        if (Need("saveBtn").Active != hasFound)
            Need("baptiseBtn").Area!.TweenAnchoredX(hasFound ? -ButtonAside : 0, 0.2);
        Need("saveBtn").Active = hasFound;
    }

    private void PaintCost(TplMysticalBookActivity row)
    {
        int owned = Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(row.itemId);
        NormalItem.ShowPrice(ref _cost, Need("normalItem"), row.itemId, row.itemNum);
        Need<Text>("itemNum").Content = $"{(owned < row.itemNum ? LabelTool.RedString($"{owned}") : $"{owned}")} / {row.itemNum}";
    }

    private void PaintSeal(int page, PageState state)
    {
        Node seal = SealOf(page);
        seal.Find("Open")!.Active = state == PageState.Open;
        seal.Find("Locked")!.Active = state == PageState.Locked;
        seal.LocalScale = new(page + 1 == _page ? ChosenSize : 1);
        seal.Find("Number")!.GetComponent<Text>()!.Color = state == PageState.Open ? Color.Black : Color.White;
        SetGlow(page, state == PageState.Ready);
    }

    /// <summary>A page that can be opened glows until it is.</summary>
    private void SetGlow(int page, bool glows)
    {
        if (!glows)
        {
            CacheObjects.DestoryObject(_glows[page]);
            _glows[page] = null;
            return;
        }
        if (_glows[page] != null)
            return;
        Node place = _glows[page] = new Node("glow", SealOf(page).Find("Glow"));
        UtilTools.InstantiateUIEffect(place, "EUI_Mumbojumbo02", Vector3.One, Vector3.Zero, Window.UIFlag + 1);
    }

    /// <summary>Turns to a page, which may have to be opened first. Lines that weren't kept would be lost with that.</summary>
    private void Turn(int page)
    {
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
            case PageState.Ready when Found.Count > 0:
                int book = BookId;
                SystemPrompt.ShowMsgBox("", TextManager.GetUIString("MysticalBookLevelUp"), PromptType.Style.CANCEL_OK,
                    _ => MysticalBooks.Activate(book, page));
                break;
            default:
                MysticalBooks.Activate(BookId, page);
                break;
        }
    }

    private void WriteAnew()
    {
        if (Row is not { } row || ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(row.itemId, row.itemNum, jumpTo: true) != true)
            return;
        MysticalBooks.Refine(BookId);
        foreach (Node line in _lines.All.Take(_level))
            EffectControl.PlayUIEffect("EUI_StoneFuse01", line);
    }
}
