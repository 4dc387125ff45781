using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Books;

/// <summary>The seven mystical books, as far as anybody knows them. One that the player can read flies up and opens.</summary>
public sealed class MysticalBookPanel : PanelLogic
{
    private const double SlideSeconds = 1;
    private const float Aside = 900;
    private const float PageAt = 249;
    private const float PagesUp = -8;
    private const int OpenBookSound = 149;
    private const int ClosedBookSound = 119;
    private const int PiecesOfSuit = 8;

    /// <summary>The places of the books from 1 to 7.</summary>
    [NodeName(typeof(Button))]
    private static readonly string[] s_places = ["mu", "shui", "ri", "yue", "jin", "huo", "tu"];

    private readonly Dictionary<Node, float> _rests = [];

    /// <summary>Books that the player hadn't seen before he opened the window.</summary>
    private readonly HashSet<int> _new = [];
    private NodeCopies _items = null!;
    private NodeCopies _attributes = null!;
    private OpenBook _book = null!;

    /// <summary>Leads to where the closed book that shows can be won.</summary>
    private Action? _way;
    private bool _isMoving;

    private enum UnlockedBy
    {
        Task = 0,
        Level = 1,
        Power = 2,
        Meridian = 3,
        Equipment = 4,
    }

    private static MysticalBookActivityData Table => TemplateManager.GetTemplateData<MysticalBookActivityData>()!;

    private static MysticalBooks? Books => ObjectManager.mRole?.Get<MysticalBooks>();

    private static int LevelOf(int book) => Books?.mysticalBookRecordData.GetMysticalBookLevel(book) ?? 0;

    /// <summary>Shows a book opened, or what it asks for as long as the player can't read it.</summary>
    public void Show(int book)
    {
        if (_isMoving || Table.GetTpl($"{book}_1") is not { } first)
            return;
        if (LevelOf(book) == 0)
        {
            ShowClosed(first);
            return;
        }
        _book.ShowBookInfo(book);
        Settle(isOpen: true);
        (Need("SkillInfoPanel").Area!.AnchoredPosition, Need("BaptisePanel").Area!.AnchoredPosition) =
            (new(-PageAt, PagesUp), new(PageAt, PagesUp));
    }

    protected override void OnInit()
    {
        _items = new(Need("MysticalBookItem"), Need("MysticalBookContainer"));
        _attributes = new(Need("attrPrefab"), Need("attrContainer"));
        _book = Node.GetOrAddComponent<OpenBook>();
        _book.Init();
        BindButton(Need<Button>("backBtn"), HideSelf);
        BindButton(Need<Button>("backPanelBtn"), ShowAll);
        BindButton(Need<Button>("closeTipBtn"), () => Need("NotOpenSkillPanel").Active = false);
        BindButton(Need<Button>("NotOpenSkillPanel"), () => Need("NotOpenSkillPanel").Active = false, ButtonAniType.none);
        BindButton(Need<Button>("goBtn"), () => _way?.Invoke());
        foreach (Node block in (Node[])[Need("Viewport/Image"), Need("MysticalBookContainer")])
            _rests[block] = block.Area!.AnchoredPosition.X;
        Need("BigCirle").TweenTurn(new(0, 0, -360), 60).WithEase(Ease.Linear).Loop();
        Need("SmallCirle").TweenTurn(new(0, 0, 360), 10).WithEase(Ease.Linear).Loop();
    }

    protected override void OnRole(CRoleObject role)
    {
        var books = role.Get<MysticalBooks>();
        books.mysticalBookActiveData.Changed.Add(this, Repaint);
        books.mysticalBookRecordData.Changed.Add(this, OnBook);
        books.mysticalBookBaptiseData.mysticalBookChangedCallBack.Add(this, Repaint);
        books.mysticalBookResultBaptiseData.mysticalBookResultChangedCallBack.Add(this, Repaint);
        foreach (string property in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility, ObjPropDefine.PropMeridianLevel])
            role.Changes(property).Add(this, Repaint);

        _new.Clear();
        foreach (int book in Table.MysticalBookActivityDic.Keys
            .Where(book => LevelOf(book) > 0 && !books.mysticalBookRecordData.IsLook(book)))
        {
            _new.Add(book);
            MysticalBooks.Look(book);
        }
        if (_book.BookId > 0 && LevelOf(_book.BookId) == 0)
            Settle(isOpen: false);
        Paint();
    }

    protected override void OnClose(bool forceClose) => _book.Close();

    /// <summary>Out of an open book it leads to the others.</summary>
    protected override Button? FindEscapeButton() => Need("backPanelBtn").Active ? Need<Button>("backPanelBtn") : base.FindEscapeButton();

    /// <summary>The place of a book in the circle.</summary>
    private Button PlaceOf(int book) => Node.FindChild(s_places[book - 1])!.GetComponent<Button>()!;

    private void OnBook(RecordNews<int, MysticalBookItem> news)
    {
        if (news.Key == _book.BookId)
            _book.OnLevel();
        Repaint();
    }

    public override void Paint()
    {
        ShowMysticalBookInfo();
        ShowAllAttr();
        _book.Paint();
    }

    private void ShowMysticalBookInfo()
    {
        for (int book = 1; book <= s_places.Length; book++)
            PaintPlace(book, Table.GetTpl($"{book}_1"));
        TplMysticalBookActivity[] known =
            [.. Table.MysticalBookActivityDic.Keys.Select(static book => Table.GetTpl($"{book}_1")).OfType<TplMysticalBookActivity>()];
        _items.Show(known, PaintItem);
    }

    /// <summary>What is written in all books together.</summary>
    private void ShowAllAttr()
    {
        Dictionary<string, int> total = Books?.mysticalBookBaptiseData.GetMysticalBookAttr() ?? [];
        _attributes.Show(total, static (node, attribute) => node.GetOrAddComponent<MarkAttr>().Show(
            TextManager.GetUIString(attribute.Key), $"+{attribute.Value}"));
        Need<Text>("Power").Content = $"{UtilsProp.CalcBattleAbility(total):N0}";
    }

    private void PaintPlace(int book, TplMysticalBookActivity? first)
    {
        Button place = PlaceOf(book);
        var cover = place.Node.Find("Cover")!.GetComponent<UISprite>()!;
        cover.Node.Active = first is not null;
        place.Node.Find("Glyph")!.Active = first is null;
        bool isOpen = LevelOf(book) > 0;
        BindButton(place, () => Press(book, first), soundIndex: isOpen ? OpenBookSound : ClosedBookSound);
        if (first is null)
            return;
        cover.spriteName = first.BookIcon;
        cover.setSpriteGrey(!isOpen);
    }

    private void PaintItem(Node item, TplMysticalBookActivity first)
    {
        int level = LevelOf(first.BookID);
        var icon = item.Find("MysticalBookIcon")!.GetComponent<UISprite>()!;
        icon.spriteName = first.BookIcon;
        icon.setSpriteGrey(level == 0);
        BindText(item.Find("bookName")!.GetComponent<Text>(), first.BookName);
        item.Find("redPoint")!.Active = Books?.mysticalBookActiveData.IsHaveActive(first.BookID) == true;
        item.Find("isNew")!.Active = level > 0 && _new.Contains(first.BookID);
        item.Find("condition")!.Active = level == 0;
        item.Find("condition")!.GetComponent<Text>()!.Content = ConditionOf(first);
        Node stars = item.Find("Open")!;
        stars.Active = level > 0;
        for (int star = 0; star < stars.ChildCount; star++)
            stars.GetChild(star).GetComponent<UISprite>()!.spriteName = star < level ? "star" : "star-empty";
        BindButton(item.GetComponent<Button>(), () => Press(first.BookID, first), ButtonAniType.none);
    }

    private static string ConditionOf(TplMysticalBookActivity first)
    {
        CRoleObject? role = ObjectManager.mRole;
        return (UnlockedBy)first.ActivityType switch
        {
            UnlockedBy.Level => Of("MYSTICAL_BOOK_ACTIVITY_BY_LEVEL", role?.mLevel ?? 0, first.ActivityValue),
            UnlockedBy.Power => Of("MYSTICAL_BOOK_ACTIVITY_BY_ABILITY", role?.mRoleInfo.power ?? 0, first.ActivityValue),
            UnlockedBy.Meridian =>
                Of("MYSTICAL_BOOK_ACTIVITY_BY_MERIDIAN", (role?.Get<Meridians>().Level ?? 0) / 10, first.ActivityValue / 10),
            UnlockedBy.Equipment => Of("MYSTICAL_BOOK_ACTIVITY_BY_ORANGE_EQUIPMENT", RoleEquipmentInfo.GetOrangeEquipCnt(), PiecesOfSuit),
            _ => TextManager.GetUIString(first.OpenCondition),
        };

        static string Of(string key, long now, int needed) => UtilTools.FormatWith(TextManager.GetUIString(key), $"{now:N0}/{needed:N0}");
    }

    private void Press(int book, TplMysticalBookActivity? first)
    {
        if (_isMoving)
            return;
        if (first is null)
            Tell("MysticalBookLost");
        else if (LevelOf(book) > 0)
            Open(book);
        else
            ShowClosed(first);
    }

    /// <summary>The book flies into the middle, and its pages come together.</summary>
    private void Open(int book)
    {
        _isMoving = true;
        _new.Remove(book);
        _book.ShowBookInfo(book);
        Area flying = PlaceOf(book).Node.Area!;
        Vector2 rest = flying.AnchoredPosition;
        flying.Node.SiblingIndex = flying.Node.Parent!.ChildCount - 1;
        new Sequence(Node).Then(flying.TweenAnchoredPosition(Vector2.Zero, SlideSeconds))
            .With(flying.Node.TweenScale(1.8f, SlideSeconds))
            .Then(() =>
            {
                (flying.AnchoredPosition, flying.Node.LocalScale) = (rest, Vector3.One);
                Settle(isOpen: true);
                Slide(Need("SkillInfoPanel"), -Aside, -PageAt);
                Slide(Need("BaptisePanel"), Aside, PageAt);
            });
        foreach (var (block, at) in _rests)
            Slide(block, at, Math.Sign(at) * Aside);
    }

    private void ShowAll()
    {
        if (_isMoving)
            return;
        _isMoving = true;
        (Need("panelMiddle").Active, Need("subPanelMiddle").Active, Need("backPanelBtn").Active) = (true, false, false);
        Slide(Need("SkillInfoPanel"), -PageAt, -Aside);
        Slide(Need("BaptisePanel"), PageAt, Aside).OnEnd(() =>
        {
            Settle(isOpen: false);
            foreach (var (block, at) in _rests)
                Slide(block, Math.Sign(at) * Aside, at);
        });
    }

    private static Tween Slide(Node block, float from, float to)
    {
        block.Area!.AnchoredPosition = block.Area.AnchoredPosition with { X = from };
        return block.Area.TweenAnchoredX(to, SlideSeconds).WithEase(Ease.ExpoInOut);
    }

    /// <summary>Shows the one view and hides the other.</summary>
    private void Settle(bool isOpen)
    {
        _isMoving = false;
        foreach (Node part in (Node[])[Need("SkillInfoPanel"), Need("BaptisePanel"), Need("subPanelMiddle"), Need("backPanelBtn")])
            part.Active = isOpen;
        foreach (Node part in (Node[])[Need("panelMiddle"), .. _rests.Keys])
            part.Active = !isOpen;
        if (!isOpen)
            _book.Leave();
    }

    private void ShowClosed(TplMysticalBookActivity first)
    {
        Need<UISprite>("tipBookIcon").spriteName = first.BookIcon;
        Need<UISprite>("tipSkillIcon").spriteName = first.SkillIcon;
        BindText(Need<Text>("tipBookName"), first.BookName);
        BindText(Need<Text>("tipSkillName"), first.SkillName);
        BindText(Need<Text>("tipSkillDes"), first.SkillDes);
        BindText(Need<Text>("unLockTipCondition"), first.OpenCondition);
        _way = WayTo(first);
        Need("goBtn").Active = _way is not null;
        Need("NotOpenSkillPanel").Active = true;
    }

    /// <summary>Null where nothing leads there.</summary>
    private static Action? WayTo(TplMysticalBookActivity book) => (UnlockedBy)book.ActivityType switch
    {
        UnlockedBy.Task => () => Tell(book.OpenCondition),
        UnlockedBy.Level => static () => UIManager.CreatePanel<ActivityPanel>(),
        UnlockedBy.Meridian => ShowMeridians,
        UnlockedBy.Equipment => static () => UIManager.CreatePanel<ForgePanel>(),
        _ => null,
    };

    private static void ShowMeridians()
    {
        if (ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(FuncType.Meridian, false) == true)
            UIManager.CreatePanel<SkillUsePanel>();
        else
            Tell("MeridianNotOpen");
    }
}
