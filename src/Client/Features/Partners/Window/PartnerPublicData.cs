/*
 * Keeps the chosen partner for the pages of the partner window and merges many sources of change
 * into one signal. The constructor subscribes to companions, skills, packages, copper and some
 * properties of the role, and these lead to RaiseChanged, which hands the chosen partner to the
 * listeners of Changed. Choose replaces the partner and raises OnChoosePartner as well. Clear ends
 * the use of the object through HasEnded.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Partners;

/// <summary>What the pages of the partner window share while it is open.</summary>
public sealed class PartnerPublicData : IListener
{
    internal PartnerPublicData(PartnerPanel window, CRoleObject role)
    {
        PartnerPanel = window;
        var companions = role.Get<Companions>();
        companions.onPropertyChangeFunc.Add(this, news =>
        {
            // News about a partner who isn't chosen counts only for Work and WorkCD. With Pet001
            // chosen, a new score of Pet002 raises nothing, but a new Work of Pet002 does.
            if (news.PartnerId == CurSelectPartnerData?.id || news.Property is Companions.Work or Companions.WorkCD)
                RaiseChanged();
        });
        companions.onViewAddFunc.Add(this, _ => RaiseChanged());
        companions.partnerRecordDate.Changed.Add(this, _ => RaiseChanged());
        companions.partnerBondRecordData.Changed.Add(this, _ => RaiseChanged());
        companions.partnerHelpRecordData.Changed.Add(this, _ => RaiseChanged());
        companions.partnerArrayRecordData.Changed.Add(this, _ => RaiseChanged());
        companions.GiftSearchChanged.Add(this, _ => RaiseChanged());
        companions.partnerGiftRecordAdd.Add(this, OnGiftChanged);
        companions.partnerGiftRecordRemove.Add(this, OnGiftChanged);
        companions.partnerGiftRecordChange.Add(this, OnGiftChanged);
        Instance.Get<PartnerSkillDataView>()!.onSkillInfoChangedFunc.Add(this, _ => RaiseChanged());
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ => RaiseChanged());
        role.Get<Purse>().moneyData.Amounts(MoneyRecordData.CapitalType.CAPITAL_COPPER).Add(this, _ => RaiseChanged());
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.JoustNum, ObjPropDefine.CardVisitNum,
            ObjPropDefine.PetSkillPoint, ObjPropDefine.PropLevel])
            role.Changes(property).Add(this, _ => RaiseChanged());
    }

    public PartnerPanel PartnerPanel { get; }

    /// <summary>Null before the first is chosen.</summary>
    public PartnerRecordItem? CurSelectPartnerData { get; private set; }

    public Listeners<PartnerRecordItem> OnChoosePartner { get; } = new();

    /// <summary>Raised when something has changed that pages may show.</summary>
    public Listeners<PartnerRecordItem> Changed { get; } = new();

    /// <summary>The window has closed, or there is another role.</summary>
    public bool HasEnded { get; private set; }

    internal void Choose(PartnerRecordItem partner)
    {
        // Set before either event, so that a listener who reads CurSelectPartnerData already finds
        // the new partner.
        CurSelectPartnerData = partner;
        OnChoosePartner.Raise(partner);
        RaiseChanged();
    }

    /// <summary>
    /// Only sets the flag. The subscriptions aren't removed here and nothing sets the flag back, so
    /// another role needs another instance.
    /// </summary>
    internal void Clear() => HasEnded = true;

    private void RaiseChanged()
    {
        // Before the first choice there is no partner to pass on, so the news is dropped.
        if (CurSelectPartnerData is { } chosen)
            Changed.Raise(chosen);
    }

    private void OnGiftChanged((string PartnerId, int Row) gift)
    {
        if (gift.PartnerId == CurSelectPartnerData?.id)
            RaiseChanged();
    }
}
