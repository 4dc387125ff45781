namespace Orrin.Client.Features.Partners;

/// <summary>A gift that a partner has, or can have.</summary>
public sealed class PartnerGiftRecordItem
{
    public string id = "";
    public int giftState;
    public PartnerGiftSlotType slotState;

    public PartnerGiftTpl? GetTpl() => TemplateManager.GetTemplateData<PartnerGiftData>()?.Find(id);
}

public enum PartnerGiftSlotType
{
    Lock = 0,
    UnLock = 1,
}
