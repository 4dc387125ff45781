using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Shop;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Partners;

/// <summary>Which improvements of a partner the window hints at. Not all prices are checked.</summary>
public static class PartnerHints
{
    /// <summary>Doesn't include the weapon: servers may only send the state of the chosen partner's weapon.</summary>
    public static bool HasAny(PartnerRecordItem partner) => CanBefriend(partner) || CanLevelUp(partner.GetPartnerVo());

    /// <summary>A visit or a star is possible, or the partner can join.</summary>
    public static bool CanBefriend(PartnerRecordItem partner) => CanVisit(partner) || CanVisitByCard(partner) || CanJoinOrGetStar(partner);

    /// <summary>The next level or step is possible.</summary>
    public static bool CanLevelUp(PartnerDataViewObjectItem? partner)
    {
        if (partner is null)
            return false;
        if (partner.CanStepLevelUp)
            return TemplateManager.GetTemplateData<PartnerOrderData>()?.GetStepsInfoByIDAndStepsLevel(partner.partnerID,
                partner.stepLevel + 1) is { } step && Has(step.consumeItem, step.consumeItemN);
        return ObjectManager.mRole?.mLevel > partner.level
            && TemplateManager.GetTemplateData<PartnerLevelData>()
                ?.GetLevelInfoByIDAndLevel(partner.partnerID, partner.level + 1) is { } level && Has(level.consumeItem, level.consumeItemN);
    }

    public static bool CanVisit(PartnerRecordItem partner) =>
        partner.curFriendShip < partner.nextFriendShip && partner.GetTpl() is { } row && Has(row.activeItemID, 1);

    /// <summary>Players without a card can pay for this visit, too, but only owners of a card get the hint.</summary>
    public static bool CanVisitByCard(PartnerRecordItem partner) =>
        partner.curFriendShip < partner.nextFriendShip && Companions.CardVisitsLeft > 0
            && ObjectManager.mRole?.Get<Payments>() is { } payments
            && (payments.GetCardState(EmCardType.EM_CARD_MONTH) != CardState.NoBuy
                || payments.GetCardState(EmCardType.EM_CARD_FORERVER) != CardState.NoBuy);

    /// <summary>The friendship is complete: the partner can join, if the player's level and copper suffice, or get the next star.</summary>
    public static bool CanJoinOrGetStar(PartnerRecordItem partner) => partner.state switch
    {
        PartnerState.PET_STATE_CAN_UNLOCK => ObjectManager.mRole is { } role && partner.GetTpl() is { } row
            && role.mLevel >= row.ActLevel && role.Get<Purse>().moneyData.MCopper >= row.ActCopper,
        PartnerState.PET_STATE_ACTIVATED =>
            partner.nextFriendShip > 0 && partner.curFriendShip >= partner.nextFriendShip && partner.GetPartnerVo() is { } own
                && TemplateManager.GetTemplateData<PartnerStarData>()
                    ?.GetStarInfoByIDAndStarLevel(own.partnerID, own.starLevel + 1) is not null,
        _ => false,
    };

    public static bool CanAwaken(PartnerDataViewObjectItem? partner) =>
        partner?.GetPetMainTpl() is { awakeItemIDs: { } items, awakeItemCounts: { } counts } row
            && Skills.GetPartnerSkillLevel(row.AwakenWeapon) < 1 && HasAll(items, counts);

    /// <summary>The awakened weapon can be upgraded.</summary>
    public static bool CanUpgradeWeapon(PartnerDataViewObjectItem? partner) =>
        partner?.GetPetMainTpl() is { } row && Skills.GetPartnerSkillLevel(row.AwakenWeapon) is > 0 and var level
            && TemplateManager.GetTemplateData<PartnerSkillData>()?.GetSkillUpInfoByIDAndLevel(row.AwakenWeapon, level + 1) is { } next
            && partner.stepLevel >= next.needStepLevel && HasAll(next.upgradeItemID, next.upgradeItemCount);

    /// <summary>A helper slot is free, and a partner can fill it.</summary>
    public static bool CanHelp(Companions companions) =>
        companions.partnerHelpRecordData.GetPartnerCanHelp(out int count) && companions.partnerRecordDate.GetCanHelpPartner(count);

    public static bool CanBond(Companions companions) =>
        companions.partnerBondRecordData.GetData().Values.Any(static bond => bond.BondState == BondState.BOND_STATE_CAN_ACTIVE
            && TemplateManager.GetTemplateData<PartnerBondData>()?.GetBondInfoByBondID(bond.BondID) is not null);

    private static PartnerSkillDataView Skills => Instance.Get<PartnerSkillDataView>()!;

    private static bool HasAll(string[] items, int[] counts) => items.Zip(counts).All(static price => Has(price.First, price.Second));

    private static bool Has(string item, int count) => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(item) >= count;
}
