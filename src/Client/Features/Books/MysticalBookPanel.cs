/*
 * Shows the mystical books in two views: an overview with the circle of books, a list and the
 * attribute totals, and an open book whose contents come from the OpenBook component. Show
 * switches to a book at once, while a click goes through OnBookClicked to Open, which animates the
 * change; ShowOverview animates the way back. These paths end in SwitchView, which sets the
 * visible parts. _isMoving is set when an animated change starts and cleared by SwitchView, and
 * requests in between are ignored. Changes to the role's books or to the properties used in unlock
 * conditions cause a repaint.
 */
using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Books;

/// <summary>The seven mystical books, of which some aren't in the game yet. A click on an unlocked one opens it.</summary>
public sealed class MysticalBookPanel : PanelLogic
{
    private const double SlideSeconds = 1;
    /// <summary>
    /// How far from the middle a page or overview block is moved to count as slid out, on either
    /// side. PageX is where an open page rests.
    /// </summary>
    private const float HiddenX = 900;
    private const float PageX = 249;
    private const float PageY = -8;
    private const int OpenBookSound = 149;
    private const int LockedBookSound = 119;
    private const int OrangeItemsNeeded = 8;

    /// <summary>The buttons of books 1 to 7.</summary>
    [NodeName(typeof(Button))]
    private static readonly string[] s_bookButtons = ["mu", "shui", "ri", "yue", "jin", "huo", "tu"];

    /// <summary>
    /// The resting X of each overview block, read once in OnInit before a slide can move it. Open
    /// and ShowOverview take both the resting place and the side to leave by from here.
    /// </summary>
    private readonly Dictionary<Node, float> _overviewPositions = [];

    /// <summary>Books that the player sees for the first time.</summary>
    private readonly HashSet<int> _newBooks = [];
    private NodeCopies _items = null!;
    private NodeCopies _attributes = null!;
    private OpenBook _book = null!;

    /// <summary>The action of the button that helps to unlock the shown book; null hides the button.</summary>
    private Action? _unlockGuide;
    private bool _isMoving;

    /// <summary>
    /// ActivityType from the template is cast straight to this enum, so the numbers must match the
    /// table's data.
    /// </summary>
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

    /// <summary>
    /// Gives 0 without a role, which the callers treat like a locked book.
    /// </summary>
    private static int LevelOf(int book) => Books?.mysticalBookRecordData.GetMysticalBookLevel(book) ?? 0;

    /// <summary>Opens a book, or shows the unlock condition of a locked one.</summary>
    public void Show(int book)
    {
        // A book without a first level in the template, with a key such as "2_1", is ignored, and
        // so is a call during an animated change.
        if (_isMoving || Table.GetTpl($"{book}_1") is not { } firstLevel)
            return;
        if (LevelOf(book) == 0)
        {
            ShowLocked(firstLevel);
            return;
        }
        _book.ShowBookInfo(book);
        // Nothing slides in here, so the pages must also be put at -249 and 249 by hand. An
        // earlier return to the overview leaves them at -900 and 900.
        SwitchView(isOpen: true);
        (Need("SkillInfoPanel").Area!.AnchoredPosition, Need("BaptisePanel").Area!.AnchoredPosition) =
            (new(-PageX, PageY), new(PageX, PageY));
    }

    protected override void OnInit()
    {
        _items = new(Need("MysticalBookItem"), Need("MysticalBookContainer"));
        _attributes = new(Need("attrPrefab"), Need("attrContainer"));
        _book = Node.GetOrAddComponent<OpenBook>();
        _book.Init();
        BindButton(Need<Button>("backBtn"), HideSelf);
        BindButton(Need<Button>("backPanelBtn"), ShowOverview);
        BindButton(Need<Button>("closeTipBtn"), () => Need("NotOpenSkillPanel").Active = false);
        BindButton(Need<Button>("NotOpenSkillPanel"), () => Need("NotOpenSkillPanel").Active = false, ButtonAniType.none);
        // Bound once; the handler reads _unlockGuide at the click, so ShowLocked only has to
        // replace the field.
        BindButton(Need<Button>("goBtn"), () => _unlockGuide?.Invoke());
        foreach (Node block in (Node[])[Need("Viewport/Image"), Need("MysticalBookContainer")])
            _overviewPositions[block] = block.Area!.AnchoredPosition.X;
        Need("BigCirle").TweenTurn(new(0, 0, -360), 60).WithEase(Ease.Linear).Loop();
        Need("SmallCirle").TweenTurn(new(0, 0, 360), 10).WithEase(Ease.Linear).Loop();
    }

    protected override void OnRole(CRoleObject role)
    {
        var books = role.Get<MysticalBooks>();
        books.mysticalBookActiveData.Changed.Add(this, Repaint);
        books.mysticalBookRecordData.Changed.Add(this, OnBookChanged);
        books.mysticalBookBaptiseData.mysticalBookChangedCallBack.Add(this, Repaint);
        books.mysticalBookResultBaptiseData.mysticalBookResultChangedCallBack.Add(this, Repaint);
        // ConditionOf shows these values as progress towards unlocking a book, so they have to
        // cause a repaint too.
        foreach (string property in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropBattleAbility, ObjPropDefine.PropMeridianLevel])
            role.Changes(property).Add(this, Repaint);

        // The books are marked as seen right here, so IsLook can't tell later which ones were new.
        // The set remembers them for the "isNew" tag until the book is opened with a click or this
        // method runs again.
        _newBooks.Clear();
        foreach (int book in Table.MysticalBookActivityDic.Keys
            .Where(book => LevelOf(book) > 0 && !books.mysticalBookRecordData.IsLook(book)))
        {
            _newBooks.Add(book);
            MysticalBooks.MarkAsSeen(book);
        }
        // The book left open may be locked for this role, in which case its pages must not stay
        // visible.
        if (_book.BookId > 0 && LevelOf(_book.BookId) == 0)
            SwitchView(isOpen: false);
        Paint();
    }

    protected override void OnClose(bool forceClose) => _book.Close();

    /// <summary>Escape leads from an open book back to the overview.</summary>
    protected override Button? FindEscapeButton() => Need("backPanelBtn").Active ? Need<Button>("backPanelBtn") : base.FindEscapeButton();

    /// <summary>The button of a book in the circle.</summary>
    private Button ButtonOf(int book) => Node.FindChild(s_bookButtons[book - 1])!.GetComponent<Button>()!;

    /// <summary>
    /// The open book hears of its own change before the repaint, and changes to other books only
    /// repaint the window.
    /// </summary>
    private void OnBookChanged(RecordChange<int, MysticalBookItem> news)
    {
        if (news.Key == _book.BookId)
            _book.OnBookChanged();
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
        for (int book = 1; book <= s_bookButtons.Length; book++)
            PaintButton(book, Table.GetTpl($"{book}_1"));
        // The list leaves out books without a first level, while the loop above paints a button
        // for all seven.
        TplMysticalBookActivity[] known =
            [.. Table.MysticalBookActivityDic.Keys.Select(static book => Table.GetTpl($"{book}_1")).OfType<TplMysticalBookActivity>()];
        _items.Show(known, PaintItem);
    }

    /// <summary>Shows the sums of the books' random attributes, and their power.</summary>
    private void ShowAllAttr()
    {
        Dictionary<string, int> total = Books?.mysticalBookBaptiseData.GetMysticalBookAttr() ?? [];
        _attributes.Show(total, static (node, attribute) => node.GetOrAddComponent<MarkAttr>().Show(
            TextManager.GetUIString(attribute.Key), $"+{attribute.Value}"));
        Need<Text>("Power").Content = $"{UtilsProp.CalcBattleAbility(total):N0}";
    }

    private void PaintButton(int book, TplMysticalBookActivity? firstLevel)
    {
        Button button = ButtonOf(book);
        var cover = button.Node.Find("Cover")!.GetComponent<UISprite>()!;
        cover.Node.Active = firstLevel is not null;
        button.Node.Find("Glyph")!.Active = firstLevel is null;
        bool isOpen = LevelOf(book) > 0;
        // Bound before the null check, so that a book without a template still answers a click,
        // with the MysticalBookLost tip.
        BindButton(button, () => OnBookClicked(book, firstLevel), soundIndex: isOpen ? OpenBookSound : LockedBookSound);
        if (firstLevel is null)
            return;
        cover.spriteName = firstLevel.BookIcon;
        cover.setSpriteGrey(!isOpen);
    }

    private void PaintItem(Node item, TplMysticalBookActivity firstLevel)
    {
        int level = LevelOf(firstLevel.BookID);
        var icon = item.Find("MysticalBookIcon")!.GetComponent<UISprite>()!;
        icon.spriteName = firstLevel.BookIcon;
        icon.setSpriteGrey(level == 0);
        BindText(item.Find("bookName")!.GetComponent<Text>(), firstLevel.BookName);
        item.Find("redPoint")!.Active = Books?.mysticalBookActiveData.IsHaveActive(firstLevel.BookID) == true;
        item.Find("isNew")!.Active = level > 0 && _newBooks.Contains(firstLevel.BookID);
        item.Find("condition")!.Active = level == 0;
        item.Find("condition")!.GetComponent<Text>()!.Content = ConditionOf(firstLevel);
        Node stars = item.Find("Open")!;
        stars.Active = level > 0;
        // Stars count from 0, so level 3 fills the children 0, 1 and 2 and leaves the rest empty.
        for (int star = 0; star < stars.ChildCount; star++)
            stars.GetChild(star).GetComponent<UISprite>()!.spriteName = star < level ? "star" : "star-empty";
        BindButton(item.GetComponent<Button>(), () => OnBookClicked(firstLevel.BookID, firstLevel), ButtonAniType.none);
    }

    private static string ConditionOf(TplMysticalBookActivity firstLevel)
    {
        CRoleObject? role = ObjectManager.mRole;
        // Meridian levels are shown in steps of ten with the remainder cut off: level 37 with 50
        // needed reads "3/5". Equipment is measured against OrangeItemsNeeded and not against
        // ActivityValue. Task and unlisted types have no progress and show the template's fixed
        // text.
        return (UnlockedBy)firstLevel.ActivityType switch
        {
            UnlockedBy.Level => Progress("MYSTICAL_BOOK_ACTIVITY_BY_LEVEL", role?.mLevel ?? 0, firstLevel.ActivityValue),
            UnlockedBy.Power => Progress("MYSTICAL_BOOK_ACTIVITY_BY_ABILITY", role?.mRoleInfo.power ?? 0, firstLevel.ActivityValue),
            UnlockedBy.Meridian =>
                Progress("MYSTICAL_BOOK_ACTIVITY_BY_MERIDIAN", (role?.Get<Meridians>().Level ?? 0) / 10, firstLevel.ActivityValue / 10),
            UnlockedBy.Equipment =>
                Progress("MYSTICAL_BOOK_ACTIVITY_BY_ORANGE_EQUIPMENT", RoleEquipmentInfo.GetOrangeEquipCnt(), OrangeItemsNeeded),
            _ => TextManager.GetUIString(firstLevel.OpenCondition),
        };

        static string Progress(string key, long current, int needed) =>
            UtilTools.FormatWith(TextManager.GetUIString(key), $"{current:N0}/{needed:N0}");
    }

    private void OnBookClicked(int book, TplMysticalBookActivity? firstLevel)
    {
        // A second Open during the animation would take the cover's place halfway as its start and
        // later put it back there.
        if (_isMoving)
            return;
        if (firstLevel is null)
            ShowTipText("MysticalBookLost");
        else if (LevelOf(book) > 0)
            Open(book);
        else
            ShowLocked(firstLevel);
    }

    /// <summary>Moves the book to the middle and then slides its two pages in.</summary>
    private void Open(int book)
    {
        _isMoving = true;
        _newBooks.Remove(book);
        _book.ShowBookInfo(book);
        Area cover = ButtonOf(book).Node.Area!;
        // Remembered because the cover itself travels to the middle. When the views switch, it
        // returns to this place and to normal size, so the circle is complete the next time it's
        // shown.
        Vector2 start = cover.AnchoredPosition;
        cover.Node.SiblingIndex = cover.Node.Parent!.ChildCount - 1;
        new Sequence(Node).Then(cover.TweenAnchoredPosition(Vector2.Zero, SlideSeconds))
            .With(cover.Node.TweenScale(1.8f, SlideSeconds))
            .Then(() =>
            {
                (cover.AnchoredPosition, cover.Node.LocalScale) = (start, Vector3.One);
                // Comes before the slides because it makes the two pages active. It also clears
                // _isMoving, so the pages are still sliding in when requests are accepted again.
                SwitchView(isOpen: true);
                Slide(Need("SkillInfoPanel"), -HiddenX, -PageX);
                Slide(Need("BaptisePanel"), HiddenX, PageX);
            });
        // Runs alongside the cover's move. The sign of the resting X picks the side: a block at
        // -300 leaves to -900, one at 300 to 900, and one at 0 stays.
        foreach (var (block, x) in _overviewPositions)
            Slide(block, x, Math.Sign(x) * HiddenX);
    }

    private void ShowOverview()
    {
        if (_isMoving)
            return;
        // The middle returns and the back button goes at once, but the pages stay active until
        // they have slid out.
        _isMoving = true;
        (Need("panelMiddle").Active, Need("subPanelMiddle").Active, Need("backPanelBtn").Active) = (true, false, false);
        Slide(Need("SkillInfoPanel"), -PageX, -HiddenX);
        // Both pages take the same time, so the end of one slide is enough to continue.
        Slide(Need("BaptisePanel"), PageX, HiddenX).OnEnd(() =>
        {
            // The overview blocks were hidden while the book was open, so they are made active
            // before they slide back in.
            SwitchView(isOpen: false);
            foreach (var (block, x) in _overviewPositions)
                Slide(block, Math.Sign(x) * HiddenX, x);
        });
    }

    private static Tween Slide(Node block, float from, float to)
    {
        // Jumps to the starting X without touching Y, so the slide doesn't depend on where an
        // earlier one left the block. The tween is returned so that a caller can add a step at its
        // end.
        block.Area!.AnchoredPosition = block.Area.AnchoredPosition with { X = from };
        return block.Area.TweenAnchoredX(to, SlideSeconds).WithEase(Ease.ExpoInOut);
    }

    /// <summary>
    /// The only place that clears _isMoving, so each animated change has to end here; otherwise the
    /// books would stop reacting to clicks.
    /// </summary>
    private void SwitchView(bool isOpen)
    {
        _isMoving = false;
        foreach (Node part in (Node[])[Need("SkillInfoPanel"), Need("BaptisePanel"), Need("subPanelMiddle"), Need("backPanelBtn")])
            part.Active = isOpen;
        foreach (Node part in (Node[])[Need("panelMiddle"), .. _overviewPositions.Keys])
            part.Active = !isOpen;
        if (!isOpen)
            _book.CloseBook();
    }

    private void ShowLocked(TplMysticalBookActivity firstLevel)
    {
        Need<UISprite>("tipBookIcon").spriteName = firstLevel.BookIcon;
        Need<UISprite>("tipSkillIcon").spriteName = firstLevel.SkillIcon;
        BindText(Need<Text>("tipBookName"), firstLevel.BookName);
        BindText(Need<Text>("tipSkillName"), firstLevel.SkillName);
        BindText(Need<Text>("tipSkillDes"), firstLevel.SkillDes);
        BindText(Need<Text>("unLockTipCondition"), firstLevel.OpenCondition);
        _unlockGuide = UnlockGuideOf(firstLevel);
        // Books unlocked by power have no guide, so their tip appears without this button.
        Need("goBtn").Active = _unlockGuide is not null;
        Need("NotOpenSkillPanel").Active = true;
    }

    /// <summary>
    /// Returns an action that opens a window or shows a hint, to help the player unlock a book. Null if there is no help.
    /// </summary>
    private static Action? UnlockGuideOf(TplMysticalBookActivity book) => (UnlockedBy)book.ActivityType switch
    {
        UnlockedBy.Task => () => ShowTipText(book.OpenCondition),
        UnlockedBy.Level => static () => UIManager.CreatePanel<ActivityPanel>(),
        UnlockedBy.Meridian => ShowMeridians,
        UnlockedBy.Equipment => static () => UIManager.CreatePanel<ForgePanel>(),
        _ => null,
    };

    private static void ShowMeridians()
    {
        // The comparison with true also covers a missing role, which leads to the hint instead of
        // the window.
        if (ObjectManager.mRole?.Get<Functions>().CheckFuncActivity(FuncType.Meridian, false) == true)
            UIManager.CreatePanel<SkillUsePanel>();
        else
            ShowTipText("MeridianNotOpen");
    }
}
