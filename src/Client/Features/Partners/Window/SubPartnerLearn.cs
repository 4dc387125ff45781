/*
 * Lets the player pick a talent to lock or unlock, or a book to learn from, and sends the matching
 * request to Companions. Paint draws the talents and the lock price, then calls PaintBooks for the
 * books of the chosen grade. The fields _gift, _book and _grade hold what is chosen; the click
 * handlers change them, and the painting and the two action buttons read them. The book cells come
 * from a pool and go back to it before each rebuild and when the panel hides.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Partners;

/// <summary>Teaches the chosen partner talents from books, and locks talents.</summary>
[Layout("PartnerPanel/SubRoot/PartnerLearnPanel")]
public sealed class SubPartnerLearn : PartnerPanelLogic
{
    private readonly List<NormalItem> _books = [];
    private GiftRow _gifts = null!;
    /// <summary>
    /// At most one of _gift and _book is non-empty, since choosing a talent clears the book and
    /// choosing a book clears the talent. Empty means that nothing is chosen.
    /// </summary>
    private string _gift = "";
    private string _book = "";
    private int _grade;

    private PartnerGiftRecordItem? Gift =>
        _gift.Length == 0 ? null : Instance.Get<PartnerDataView>()!.GetPartnerGiftByID(Chosen.id, _gift);

    private int LockCount => Own?.dicGiftRecord.Values.Count(static gift => gift.giftState == PartnerGiftStateType.Lock) ?? 0;

    private static int MaxLocks => GameConfigManager.GetIntVal("PartnerGiftMaxLockCount");

    /// <summary>
    /// The price of one more lock depends on how many talents are locked already, and the last
    /// entry serves for all higher counts. With prices 10, 20 and 50, one lock gives 20 and four
    /// locks give 50. Without prices it is 0.
    /// </summary>
    private int Price =>
        TemplateManager.GetTemplateData<PartnerGiftMainData>()?.GetTpl(Chosen.id)?.lockCapitalsArr is { Length: > 0 } prices
            ? TemplateUtilTools.IntParse(prices[Math.Min(LockCount, prices.Length - 1)]) : 0;

    protected override void OnInit()
    {
        _gifts = new(Window.Node.FindChild("PoolItems/GiftItem")!, Need("Root/Left/GiftItems"));
        BindButton(Node.GetComponent<Button>(), Hide, ButtonAniType.none);
        // The empty action keeps a click inside Root from counting as a click on the panel's own
        // node, which would hide the panel.
        BindButton(Need<Button>("Root"), static () => { }, ButtonAniType.none);
        BindButton(Need<Button>("Root/CloseBtn"), Hide, ButtonAniType.none);
        BindButton(Need<Button>("Root/BtnHelp"), () => Window.SetHelpText("PartnerHelpString4"));
        BindButton(Need<Button>("Root/Left/BtnLock"), OnClickLockBtn, ButtonAniType.none, coolTime: 0.5f);
        BindButton(Need<Button>("Root/Right/Tabs/BtnLow"), () => OnClickTab(0));
        BindButton(Need<Button>("Root/Right/Tabs/BtnHigh"), () => OnClickTab(1));
        BindButton(Need<Button>("Root/Right/BtnLearn"), OnClickLearnBtn, ButtonAniType.none, coolTime: 0.5f);
    }

    protected override void OnOpen(params object?[] args)
    {
        (_gift, _book, _grade) = ("", "", 0);
        // The choices are reset before the base class opens the panel, so painting during the
        // opening can't show those of the last visit.
        base.OnOpen(args);
    }

    protected override void OnHide() => NormalItem.Recycle(_books);

    /// <summary>
    /// Both choices belong to the partner chosen before. The book tab stays as it was.
    /// </summary>
    protected override void OnChoose() => (_gift, _book) = ("", "");

    public override void Paint()
    {
        if (Own is not { } partner)
        {
            Hide();
            return;
        }

        // A click on a talent repaints first, so that the mark and the text of the lock button
        // follow the new choice, and then opens the tip at the cell.
        _gifts.Show(partner.dicGiftRecord.Values, cell =>
        {
            (_gift, _book) = (cell.giftID, "");
            Paint();
            Window.ShowGiftTips(cell.Node, cell.giftID);
        });
        _gifts.Mark(_gift);
        Need<Text>("Root/Left/Tip").Content = UtilTools.FormatWith(TextManager.GetUIString("PartnerGiftsLocked"), LockCount, MaxLocks);
        // Once the limit is reached, the price of a further lock is hidden. With a limit of 3 it
        // shows at 0, 1 and 2 locks.
        Need("Root/Left/Consume").Active = LockCount < MaxLocks;
        Need<Text>("Root/Left/Consume/Text").Content = $"{Price}";
        BindText(Need<Text>("Root/Left/BtnLock/Text"),
            Gift?.giftState == PartnerGiftStateType.Lock ? "PetPanel_BtnLockCancel" : "PetPanel_BtnLock");
        PaintBooks();
    }

    private void PaintBooks()
    {
        // The old cells go back before new ones are loaded. The checks of _books.Count below rely
        // on the list being empty after this.
        NormalItem.Recycle(_books);
        Need<Button>("Root/Right/Tabs/BtnLow").IsChosen = _grade == 0;
        Need<Button>("Root/Right/Tabs/BtnHigh").IsChosen = _grade == 1;
        Node mark = Need("Root/Right/BookSelect");
        mark.Active = false;
        // Several talents can come from the same book, so Distinct keeps it from getting several
        // cells.
        foreach (string book in (TemplateManager.GetTemplateData<PartnerGiftData>()?.GetGiftsByGrade(_grade) ?? [])
            .Select(static gift => gift.Book).Distinct())
        {
            int count = CountOf(book);
            var cell = UIManager.LoadCommonUIs<NormalItem>(Resources.PoolManagerUtils.PoolKey.Prefab_NormalItem);
            if (cell == null)
                return;
            // A book that the player has none of still gets a cell, but with a link and no click
            // action, so it can't become the chosen book.
            cell.Open(new NormalItem.NormalItemParam
            {
                itemInfo = UtilsProp.GetItemInfo(book, 0),
                num = count,
                showLink = count == 0,
                btnAction = count == 0 ? null : () => OnClickBookItem(cell.Node, book)
            });
            cell.Node.AttachTo(Need("Root/Right/Content"));
            _books.Add(cell);
            // The mark was hidden above and returns just for a chosen book that the player still
            // has.
            if (book == _book && count > 0)
                Mark(cell.Node);
        }
        Need("Root/Right/EmptyTip").Active = _books.Count == 0;
        BindText(Need<Text>("Root/Right/BtnLearn/Text"), _books.Count == 0 ? "MountPanel_Get" : "PartnerGiftLearn");
    }

    private void Mark(Node book)
    {
        Node mark = Need("Root/Right/BookSelect");
        mark.Active = true;
        mark.Area!.Size = book.Area!.Size;
        mark.Position = book.Position;
        // Puts the mark last among its parent's children.
        mark.SiblingIndex = mark.Parent!.ChildCount - 1;
    }

    private void OnClickTab(int grade)
    {
        (_grade, _book) = (grade, "");
        Paint();
    }

    /// <summary>
    /// Doesn't call Paint, because that would recycle the clicked cell, at which the mark and the
    /// tip are placed. The mark on the talents is cleared directly instead.
    /// </summary>
    private void OnClickBookItem(Node cell, string book)
    {
        (_book, _gift) = (book, "");
        _gifts.Choose(null);
        Mark(cell);
        if (TemplateManager.GetTemplateData<PartnerGiftData>()?.GetTplByBookID(book) is { } gift)
            Window.ShowGiftTips(cell, gift.GiftID);
    }

    private void OnClickLockBtn()
    {
        if (Gift is not { } gift)
        {
            ShowTipText("PartnerLockGiftTipNull");
            return;
        }
        // The button toggles the lock. Partner, talent and price are copied, so a later answer
        // acts on what the question named even if the choice has changed by then.
        bool isLocking = gift.giftState != PartnerGiftStateType.Lock;
        (string partner, string id, int price) = (Chosen.id, gift.id, Price);
        // The limit and the price concern locking; unlocking goes straight to the question.
        if (isLocking && LockCount >= MaxLocks)
            ShowTipText("PartnerLockGiftTipCountMax");
        else if (!isLocking
            || ObjectManager.mRole?.Get<Purse>()
                .HaveEnoughMoney(CapitalType.CAPITAL_BIND_GOLD, price, jumpTo: true, ConfirmLock, showTip: true) == true)
            ConfirmLock();

        // The request goes out when the player confirms, with 1 to lock and 0 to unlock.
        void ConfirmLock() => SystemPrompt.ShowMsgBox(
            TextManager.GetUIString(isLocking ? "PartnerLockGiftTip" : "PartnerLearnGiftTip"),
            isLocking
                ? UtilTools.FormatWith(TextManager.GetUIString("PartnerLearnGiftTipContenet"), price, PartnerTexts.NameOfTalent(id))
                : UtilTools.FormatWith(TextManager.GetUIString("PartnerLearnGiftTipContenet1"), PartnerTexts.NameOfTalent(id)),
            PromptType.Style.CANCEL_OK, _ => Companions.OnLogicRequestPartnerGiftEngrave(partner, id, isLocking ? 1 : 0));
    }

    private void OnClickLearnBtn()
    {
        // Without books there is nothing to learn, so the button shows the item tip of a
        // configured book. PaintBooks changes the button's text to match.
        if (_books.Count == 0)
        {
            string book = GameConfigManager.GetStrVal("PartnerGiftBookNoramlItem");
            UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo(book, 0)!, withTip: true));
            return;
        }
        if (_book.Length == 0)
        {
            ShowTipText("PartnerLearnGiftTipNull");
            return;
        }
        // The book must stand for exactly two talents. With any other number the click does
        // nothing.
        if (TemplateManager.GetTemplateData<PartnerGiftData>()?.GetGiftsByBookID(_book) is not [var gift, var twin])
            return;

        PartnerDataView partners = Instance.Get<PartnerDataView>()!;
        (string partner, string chosen) = (Chosen.id, _book);
        // The book's first talent is checked before the second. If the partner has the first,
        // learning is refused; if it has just the second, the player must confirm.
        if (partners.GetPartnerGiftByID(partner, gift) is not null)
            SystemText.ShowNoneSystemText(TextManager.GetSysString("sysinfo_str_pet_022"), true);
        else if (partners.GetPartnerGiftByID(partner, twin) is not null)
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("PartnerLearnGiftTip"), UtilTools.FormatWith(
                TextManager.GetUIString("PartnerGiftCapWarning"), PartnerTexts.NameOfTalent(gift), PartnerTexts.NameOfTalent(twin)),
                PromptType.Style.CANCEL_OK, _ => Learn());
        else
            Learn();

        // Uses the copies made before the question. Clearing _book means that learning again takes
        // a new choice.
        void Learn()
        {
            Companions.OnLogicRequestPartnerLearnGift(partner, chosen);
            _book = "";
            Repaint();
        }
    }
}
