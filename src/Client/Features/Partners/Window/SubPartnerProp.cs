/*
 * Shows the property page of the chosen partner, also before it has joined, and sends the requests
 * to raise its level or step. Paint fills the upper part, then PaintNext picks between level and
 * step and shows the price, and PaintGifts shows the talents. The click handlers look up the
 * templates and check the purse again rather than rely on what was painted. Talent search and
 * learning open as panels of their own.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;

namespace Orrin.Client.Features.Partners;

/// <summary>The chosen partner's level, attributes and talents, and the price of the next level or step.</summary>
[Layout("PartnerPanel/Root/PanelShow/Right/PropertyPanel")]
public sealed class SubPartnerProp : PartnerPanelLogic
{
    private GiftRow _gifts = null!;
    private PriceRow _price = null!;

    protected override void OnInit()
    {
        _gifts = new(Window.Node.FindChild("PoolItems/GiftItem")!, Need("Down/GiftsParent"));
        _price = Need("Mid/Price").GetOrAddComponent<PriceRow>();
        _price.Init();
        _price.Open();
        BindButton(Need<Button>("Mid/BtnLevelUp"), OnClickLevelUpBtn, coolTime: 0.3f);
        BindButton(Need<Button>("Mid/BtnStepUp"), OnClickStepUpBtn, coolTime: 0.5f);
        BindButton(Need<Button>("Down/BtnBaptize"), () => Window.OpenSubPanel(PartnerPanel.SubPanelType.Baptize));
        BindButton(Need<Button>("Down/BtnLearn"), () => Window.OpenSubPanel(PartnerPanel.SubPanelType.LearnGift));
    }

    public override void Paint()
    {
        // A partner that hasn't joined is shown through a temporary record at level 1 with the
        // score from its template, so the painting below needs no second path. Where the
        // difference matters, the code asks Own instead.
        PartnerDataViewObjectItem partner = Own ?? new() { partnerID = Chosen.id, level = 1, score = Row.PartnerScore };
        Need<Text>("BaseProperty/CurNameText").Content = PartnerTexts.GetPartnerColorNameStr(Chosen.id);
        Need<Text>("BaseProperty/Power/PowerText").Content = $"{partner.score:N0}";
        Need("BaseProperty/Level/LevelText").Active = Own is not null;
        BindTextFormat(Need<Text>("BaseProperty/Level/LevelText"), "CreateRoleLv", partner.level);
        BindText(Need<Text>("BaseProperty/Level/StepText"), Own is null ? "RolePanel_BondState_0" : $"RolePanel_Step_{partner.stepLevel}");
        ShowStars(Need("BaseProperty/Stars"), partner.starLevel);
        PartnerTexts.Write([Need<Text>("Prop/First/Line"), Need<Text>("Prop/Second/Line")],
            Companions.GetSelfPackageByPartnerInfo(partner, PartnerAwakePropAdd.Add));
        PaintNext(partner);
        PaintGifts();
    }

    private void PaintNext(PartnerDataViewObjectItem partner)
    {
        // Both lookups ask for the value one above the current one, and null means that there is
        // none. For a partner that hasn't joined, the level looked up is 2.
        PartnerOrderTpl? step = TemplateManager.GetTemplateData<PartnerOrderData>()?.GetStepsInfoByIDAndStepsLevel(Chosen.id,
            partner.stepLevel + 1);
        PartnerLevelTpl? level = TemplateManager.GetTemplateData<PartnerLevelData>()?.GetLevelInfoByIDAndLevel(Chosen.id,
            partner.level + 1);
        // A step that is due takes precedence over the next level. Using step! relies on
        // CanStepLevelUp being true only when the next step has a template.
        bool isStep = Own is not null && partner.CanStepLevelUp;
        (string item, int count) = isStep ? (step!.consumeItem, step.consumeItemN) : (level?.consumeItem ?? "", level?.consumeItemN ?? 0);

        Text tip = Need<Text>("Mid/LevelTips");
        // The cases run in order: a due step, the last level, no further step, and otherwise the
        // level that the next step needs.
        tip.Content = isStep ? TextManager.GetUIString("RolePanel_CanStepUp")
            : level is null ? TextManager.GetUIString("RolePanel_Error_RoleLevelMax")
            : step is null ? "" : UtilTools.FormatWith(TextManager.GetUIString("PetPanel_LevelTips"), step.needPetLevel);
        (Need("Mid/BtnLevelUp").Active, Need("Mid/BtnStepUp").Active) = (!isStep && level is not null, isStep);
        // Before the partner joins, the button and the price of the next level can be seen, but
        // the button can't be used.
        Need<Button>("Mid/BtnLevelUp").Usable = Own is not null;
        // The price row takes item:count text, so item "x" with count 3 becomes "x:3". At the last
        // level with no step due there is no item, and the text is empty.
        _price.Show(MoneyRecordData.CapitalType.CAPITAL_COPPER, 0, item.Length == 0 ? "" : $"{item}:{count}");
        Need<Text>("Mid/LevelConsumeItemName").Content = item.Length == 0 ? "" : TextManager.GetNameString(item);
        // One hint serves both red points, because at most one of the two buttons is active at a
        // time.
        bool hasHint = PartnerHints.CanLevelUp(Own);
        (Need("Mid/BtnLevelUp/RedPoint").Active, Need("Mid/BtnStepUp/RedPoint").Active) = (hasHint, hasHint);
    }

    private void PaintGifts()
    {
        (Need("Down/BtnBaptize").Active, Need("Down/BtnLearn").Active, Need("Down/LockGiftTips").Active) =
            (Own is not null, Own is not null, Own is null);
        // A partner that has joined shows its own talents. Otherwise those listed for it in the
        // template appear, all passed as open.
        if (Own is not null)
            _gifts.Show(Own.dicGiftRecord.Values, ShowTip);
        else
            _gifts.Show([.. (TemplateManager.GetTemplateData<PartnerGiftMainData>()?.GetPartnerGifts(Chosen.id) ?? [])
                .Select(static gift => (gift, true, false))], ShowTip);
    }

    private void ShowTip(PartnerGiftItem gift) => Window.ShowGiftTips(gift.Node, gift.giftID);

    private void OnClickLevelUpBtn()
    {
        if (Own is not { } partner || ObjectManager.mRole is not { } role)
            return;
        // The level limits come before the purse, so a player who can't level up yet isn't sent to
        // look for items. If the next template has Level 21 and the role is at 20, the click shows
        // a message and sends nothing.
        if (TemplateManager.GetTemplateData<PartnerLevelData>()?.GetLevelInfoByIDAndLevel(Chosen.id, partner.level + 1) is not { } next)
            ShowTipText("RolePanel_Error_RoleLevelMax");
        else if (role.mLevel < next.Level)
            ShowTipText("RolePanel_Error_RoleLevelMin");
        else if (role.Get<Purse>().HaveEnoughItem(next.consumeItem, next.consumeItemN, jumpTo: true))
            Companions.OnLogicRequestPartnerLevelUp(Chosen.id);
    }

    private void OnClickStepUpBtn()
    {
        if (Own is not { } partner)
            return;
        // Checks the template and the purse but not whether the step is due. That rule is kept by
        // PaintNext, which shows this button just while CanStepLevelUp holds.
        if (TemplateManager.GetTemplateData<PartnerOrderData>()?.GetStepsInfoByIDAndStepsLevel(Chosen.id, partner.stepLevel + 1)
            is not { } next)
            ShowTipText("RolePanel_Error_RoleStepMax");
        else if (ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(next.consumeItem, next.consumeItemN, jumpTo: true) == true)
            Companions.OnLogicRequestPartnerStepUp(Chosen.id);
    }
}
