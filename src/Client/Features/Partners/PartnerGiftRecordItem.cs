namespace Orrin.Client.Features.Partners;

/// <summary>A talent slot, and the talent in it.</summary>
public sealed class PartnerGiftRecordItem
{
    /// <summary>The talent's id; empty for an empty slot.</summary>
    public string id = "";
    public PartnerGiftStateType giftState;
    public PartnerGiftSlotType slotState;

    public PartnerGiftTpl? GetTpl() => TemplateManager.GetTemplateData<PartnerGiftData>()?.Find(id);
}

/// <summary>A locked talent stays when the player searches for others.</summary>
public enum PartnerGiftStateType
{
    UnLock = 0,
    Lock = 1,
}

public enum PartnerGiftSlotType
{
    Lock = 0,
    UnLock = 1,
}
