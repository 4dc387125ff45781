/*
 * Shows a short comparison of attributes and power, which hides itself after two seconds or at a
 * click. Show fills it at once, and OnPartnerChange corrects the power when the score arrives.
 * Both work on the partner whose id Show has stored.
 */
namespace Orrin.Client.Features.Partners;

/// <summary>Shows for a moment the effect of a new star, a new step or a better weapon.</summary>
[Layout("PartnerPanel/SubRoot/PartnerPropPanel")]
public sealed class SubPartnerAddProp : SubPanelLogic
{
    private const string SUBPARTNERADDPROPDEALY = "SubPartnerAddPropDealy";
    private const double ShownSeconds = 2;

    private string _partner = "";

    /// <summary>Compares the attributes before and after. The server sends the new power later.</summary>
    /// <param name="gift">The id of a new talent, or an empty text.</param>
    internal void Show(PartnerShowType type, PartnerDataViewObjectItem partner, string gift)
    {
        _partner = partner.partnerID;
        Open();
        PartnerTexts.RefreshPropertyTextList(type, partner,
            [Need<Text>("Prop/LastProp/PropertyText1"), Need<Text>("Prop/LastProp/PropertyText2")],
            [Need<Text>("Prop/CurProp/PropertyText1"), Need<Text>("Prop/CurProp/PropertyText2")]);
        // Both texts start with the present score. When the news arrives, they become lastScore
        // and score, for example 412 and 412 first, then 412 and 450.
        ShowPower(partner.score, partner.score);
        ObjectManager.mRole?.Get<Companions>().onPropertyChangeFunc.Add(this, OnPartnerChange);

        PartnerGiftTpl? talent = TemplateManager.GetTemplateData<PartnerGiftData>()?.GetTpl(gift);
        // An id for which no template is found hides the whole part for the talent.
        Need("Gifts").Active = talent is not null;
        if (talent is not null)
        {
            BindImage(Need<Image>("Gifts/Image"), PartnerTexts.IconOfTalent(talent));
            Need<Text>("Gifts/GiftInfo").Content = UtilTools.FormatWith(
                TextManager.GetUIString("PartnerFoundGift"), PartnerTexts.NameOfTalent(gift));
        }
        TimerManager.AddDelayTimer(SUBPARTNERADDPROPDEALY, ShownSeconds, _ => Hide());
    }

    protected override void OnInit() => BindButton(Need<Button>("ClosedBtn"), Hide);

    /// <summary>
    /// A click may hide the panel before the time is up. Without this, the old timer could still
    /// fire and cut short a later display.
    /// </summary>
    protected override void OnHide() => TimerManager.Destroy(SUBPARTNERADDPROPDEALY);

    private void OnPartnerChange((string Property, string PartnerId) news)
    {
        // The listener isn't removed on hiding, so news for a hidden panel or another partner is
        // ignored here.
        if (IsOpened && news == (PartnerDataView.Score, _partner)
            && ObjectManager.mRole?.Get<Companions>().GetViewPartnerInfoByID(_partner) is { } partner)
            ShowPower(partner.lastScore, partner.score);
    }

    private void ShowPower(int before, int now) =>
        (Need<Text>("Power/PowerText").Content, Need<Text>("Power/NewPowerText").Content) = ($"{before:N0}", $"{now:N0}");
}
