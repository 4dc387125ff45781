namespace Orrin.Client.Features.Partners;

/// <summary>A place for a talent.</summary>
[Layout("PartnerPanel/PoolItems/GiftItem")]
public sealed class PartnerGiftItem : SubPanelLogic
{
    /// <summary>Empty for an empty place.</summary>
    public string giftID { get; private set; } = "";

    /// <param name="isOpen">Something can be learned here.</param>
    /// <param name="isLocked">The talent stays when others are sought.</param>
    /// <param name="canOpen">A step of the partner opens it, if it isn't open yet.</param>
    /// <param name="press">Runs for a place with a talent. Others tell how they get one.</param>
    internal void Show(string gift, bool isOpen, bool isLocked, bool canOpen, Action? press)
    {
        giftID = gift;
        PartnerGiftTpl? row = TemplateManager.GetTemplateData<PartnerGiftData>()?.GetTpl(gift);
        Image icon = Need<Image>("Icon");
        icon.Node.Active = row is not null;
        if (row is not null)
            BindImage(icon, PartnerTexts.IconOfTalent(row));
        (Need("Lock").Active, Need("Locked").Active) = (!isOpen, isLocked);
        Node.GetComponent<Image>()!.Color = row?.Grade > 0 ? s_rare : Color.White;
        SetSeletcted(false);
        BindButton(Node.GetComponent<Button>(), press is null ? static () => { }
            : row is not null ? press
            : () => Tell(isOpen ? "PartnerGiftPlaceFree" : canOpen ? "PartnerGiftPlaceShut" : "PartnerGiftPlaceNever"),
            ButtonAniType.none);
    }

    public void SetSeletcted(bool isChosen) => Need("Selected").Active = isChosen;

    private static readonly Color s_rare = Color.FromBytes(0xE0, 0xA6, 0x5A);
}

/// <summary>A set of such places: at least as many as a partner has.</summary>
internal sealed class GiftRow(Node template, Node parent)
{
    private readonly NodeCopies _cells = new(template, parent);

    /// <summary>Shows a partner's talents as they are.</summary>
    public void Show(IEnumerable<PartnerGiftRecordItem> gifts, Action<PartnerGiftItem>? press) =>
        Show([.. gifts.Select(
            static gift => (gift.id, gift.slotState == PartnerGiftSlotType.UnLock, gift.giftState == PartnerGiftStateType.Lock))], press);

    public void Show(IReadOnlyList<(string Gift, bool IsOpen, bool IsLocked)> gifts, Action<PartnerGiftItem>? press)
    {
        int kinds = TemplateManager.GetTemplateData<PartnerGiftData>()?.Kinds ?? 0;
        _cells.Show(Enumerable.Range(0, Math.Max(PartnerDataView.GiftSlots, gifts.Count)).ToArray(), (node, place) =>
        {
            var cell = node.GetOrAddComponent<PartnerGiftItem>();
            var (gift, isOpen, isLocked) = place < gifts.Count ? gifts[place] : ("", false, false);
            cell.Show(gift, isOpen, isLocked, canOpen: place < kinds, press is null ? null : () =>
            {
                Choose(cell);
                press(cell);
            });
        });
    }

    /// <summary>Marks the place of a talent, if there is one.</summary>
    public void Mark(string gift) => Choose(gift.Length == 0 ? null
        : _cells.All.Select(static node => node.GetComponent<PartnerGiftItem>()!).FirstOrDefault(cell => cell.giftID == gift));

    /// <summary>Marks one, or none.</summary>
    public void Choose(PartnerGiftItem? chosen)
    {
        foreach (Node node in _cells.All)
            node.GetComponent<PartnerGiftItem>()!.SetSeletcted(node.GetComponent<PartnerGiftItem>() == chosen);
    }
}
