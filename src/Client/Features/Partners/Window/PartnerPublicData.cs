using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>What the pages of the partner window share while it is open: the chosen partner, and the news that concern him.</summary>
public sealed class PartnerPublicData : IListener
{
    internal PartnerPublicData(PartnerPanel window, CRoleObject role)
    {
        PartnerPanel = window;
        var companions = role.Get<Companions>();
        companions.onPropertyChangeFunc.Add(this, news =>
        {
            if (news.PartnerId == CurSelectPartnerData?.id || news.Property is Companions.Work or Companions.WorkCD)
                Tell();
        });
        companions.onViewAddFunc.Add(this, _ => Tell());
        companions.partnerRecordDate.Changed.Add(this, _ => Tell());
        companions.partnerBondRecordData.Changed.Add(this, _ => Tell());
        companions.partnerHelpRecordData.Changed.Add(this, _ => Tell());
        companions.partnerArrayRecordData.Changed.Add(this, _ => Tell());
        companions.GiftsSought.Add(this, _ => Tell());
        companions.partnerGiftRecordAdd.Add(this, TellOfGift);
        companions.partnerGiftRecordRemove.Add(this, TellOfGift);
        companions.partnerGiftRecordChange.Add(this, TellOfGift);
        Instance.Get<PartnerSkillDataView>()!.onSkillInfoChangedFunc.Add(this, _ => Tell());
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => Tell());
        role.Get<Purse>().moneyData.Amounts(MoneyRecordData.CapitalType.CAPITAL_COPPER).Add(this, _ => Tell());
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.JoustNum, ObjPropDefine.CardVisitNum,
            ObjPropDefine.PetSkillPoint, ObjPropDefine.PropLevel])
            role.Changes(property).Add(this, _ => Tell());
    }

    public PartnerPanel PartnerPanel { get; }

    /// <summary>Null before the first is chosen.</summary>
    public PartnerRecordItem? CurSelectPartnerData { get; private set; }

    /// <summary>Another partner was chosen.</summary>
    public Listeners<PartnerRecordItem> OnChoosePartner { get; } = new();

    /// <summary>Something has changed that pages may show.</summary>
    public Listeners<PartnerRecordItem> Changed { get; } = new();

    /// <summary>The window has closed, or there is another role.</summary>
    public bool HasEnded { get; private set; }

    internal void Choose(PartnerRecordItem partner)
    {
        CurSelectPartnerData = partner;
        OnChoosePartner.Raise(partner);
        Tell();
    }

    internal void Clear() => HasEnded = true;

    private void Tell()
    {
        if (CurSelectPartnerData is { } chosen)
            Changed.Raise(chosen);
    }

    private void TellOfGift((string PartnerId, int Row) gift)
    {
        if (gift.PartnerId == CurSelectPartnerData?.id)
            Tell();
    }
}
