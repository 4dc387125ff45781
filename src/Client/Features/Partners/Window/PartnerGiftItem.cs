namespace Orrin.Client.Features.Partners;

/// <summary>A talent slot.</summary>
[Layout("PartnerPanel/PoolItems/GiftItem")]
public sealed class PartnerGiftItem : SubPanelLogic
{
    /// <summary>Empty for an empty slot.</summary>
    public string giftID { get; private set; } = "";

    /// <param name="isLocked">The talent stays when the player searches for others.</param>
    /// <param name="canOpen">A higher step of the partner opens the slot.</param>
    /// <param name="onClick">Runs for a slot with a talent. For an empty slot, a notice shows instead.</param>
    internal void Show(string gift, bool isOpen, bool isLocked, bool canOpen, Action? onClick)
    {
        giftID = gift;
        PartnerGiftTpl? row = TemplateManager.GetTemplateData<PartnerGiftData>()?.GetTpl(gift);
        Image icon = Need<Image>("Icon");
        icon.Node.Active = row is not null;
        if (row is not null)
            BindImage(icon, PartnerTexts.IconOfTalent(row));
        (Need("Lock").Active, Need("Locked").Active) = (!isOpen, isLocked);
        Node.GetComponent<Image>()!.Color = row?.Grade > 0 ? s_rareColor : Color.White;
        SetSeletcted(false);
        if (onClick is not null && row is null)
            onClick = () => ShowTipText(isOpen ? "PartnerGiftPlaceFree" : canOpen ? "PartnerGiftPlaceShut" : "PartnerGiftPlaceNever");
        BindButton(Node.GetComponent<Button>(), onClick ?? (static () => { }), ButtonAniType.none);
    }

    public void SetSeletcted(bool isChosen) => Need("Selected").Active = isChosen;

    private static readonly Color s_rareColor = Color.FromBytes(0xE0, 0xA6, 0x5A);
}

/// <summary>A row of talent slots.</summary>
internal sealed class GiftRow(Node template, Node parent)
{
    private readonly NodeCopies _cells = new(template, parent);

    /// <summary>Shows the talents that a partner has.</summary>
    public void Show(IEnumerable<PartnerGiftRecordItem> gifts, Action<PartnerGiftItem>? onClick) =>
        Show([.. gifts.Select(
            static gift => (gift.id, gift.slotState == PartnerGiftSlotType.UnLock, gift.giftState == PartnerGiftStateType.Lock))], onClick);

    public void Show(IReadOnlyList<(string Gift, bool IsOpen, bool IsLocked)> gifts, Action<PartnerGiftItem>? onClick)
    {
        int kinds = TemplateManager.GetTemplateData<PartnerGiftData>()?.Kinds ?? 0;
        _cells.Show(Enumerable.Range(0, Math.Max(PartnerDataView.GiftSlots, gifts.Count)).ToArray(), (node, index) =>
        {
            var cell = node.GetOrAddComponent<PartnerGiftItem>();
            var (gift, isOpen, isLocked) = index < gifts.Count ? gifts[index] : ("", false, false);
            cell.Show(gift, isOpen, isLocked, canOpen: index < kinds, onClick is null ? null : () =>
            {
                Choose(cell);
                onClick(cell);
            });
        });
    }

    /// <summary>Highlights the slot of a talent, if there is one.</summary>
    public void Mark(string gift) => Choose(gift.Length == 0 ? null
        : _cells.All.Select(static node => node.GetComponent<PartnerGiftItem>()!).FirstOrDefault(cell => cell.giftID == gift));

    /// <summary>Highlights one slot, or none.</summary>
    public void Choose(PartnerGiftItem? chosen)
    {
        foreach (Node node in _cells.All)
            node.GetComponent<PartnerGiftItem>()!.SetSeletcted(node.GetComponent<PartnerGiftItem>() == chosen);
    }
}
