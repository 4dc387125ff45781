/*
 * Decides when the red dots of the partners light: one dot under the role's, and five below it for
 * stars, levels, helpers, card visits and bonds. SetListeners names the changes after which a dot
 * is judged again, and ShouldShow answers from the current state through PartnerHints, so the
 * classes keep no state of their own. The two must be changed together: a condition that reads
 * something no listener covers leaves its dot stale until another listened change comes.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Partners;

/// <summary>The red dot of the partners. Besides the dots below it, a possible visit with a token lights it.</summary>
[RedDot(typeof(RoleRedPointTipper), 1)]
public sealed class PartnerRedPointTipper() : RPTTreeNode(Kind.PartnerRedPointTipper, FuncType.Partner)
{
    /// <summary>
    /// Compared ordinally with the start of an item's id, so the match is exact in case.
    /// </summary>
    private const string TokenPrefix = "Item902";

    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Companions>().partnerRecordDate.Changed);
        // An item without the prefix is passed over; one with it has the dot judged for all
        // partners, not just for the token's owner.
        UpdateOnItems(static item => item.strID.StartsWith(TokenPrefix, StringComparison.Ordinal));
    }

    /// <summary>
    /// One matching partner is enough, and an empty list of records gives false.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Companions>().partnerRecordDate.GetPartnerDataRecordList().Exists(PartnerHints.CanVisit);
}

/// <summary>A partner can join the player, or get another star.</summary>
[RedDot(typeof(PartnerRedPointTipper), 0)]
public sealed class PartnerStarRedPointTipper() : RPTTreeNode(Kind.PartnerStarRedPointTipper, FuncType.Partner, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Companions>().partnerRecordDate.Changed);
        UpdateOn(role.Get<Companions>().onViewAddFunc);
        // Level and copper are listened to besides the partners' own data, since neither changes a
        // friendship record.
        UpdateOn(role.Changes(ObjPropDefine.PropLevel));
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER));
    }

    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Companions>().partnerRecordDate.GetPartnerDataRecordList().Exists(PartnerHints.CanJoinOrGetStar);
}

/// <summary>A partner can rise a level or a step.</summary>
[RedDot(typeof(PartnerRedPointTipper), 1)]
public sealed class PartnerLevelRedPointTipper() : RPTTreeNode(Kind.PartnerLevelRedPointTipper, FuncType.Partner, addsPower: true)
{
    private const string FoodPrefix = "Item901";

    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Companions>().onViewAddFunc);
        // The filter lets just these two properties through, so a change of a partner's star or
        // score doesn't have the levels judged again.
        UpdateOn(role.Get<Companions>().onPropertyChangeFunc, static news => news.Property is "Level" or "StepLevel");
        UpdateOn(role.Changes(ObjPropDefine.PropLevel));
        UpdateOnItems(static item => item.strID.StartsWith(FoodPrefix, StringComparison.Ordinal));
    }

    /// <summary>
    /// Reads the static table of owned partners rather than the records of the role passed in; with
    /// no partner owned, the answer is false.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) => Companions.Owned.Values.Any(PartnerHints.CanLevelUp);
}

/// <summary>A helper slot is free, and a partner can fill it.</summary>
[RedDot(typeof(PartnerRedPointTipper), 2)]
public sealed class PartnerHelpRedPointTipper() : RPTTreeNode(Kind.PartnerHelpRedPointTipper, FuncType.Partner, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Companions>().partnerHelpRecordData.Changed);
        // The battle array matters as well as the helper slots: a partner who enters or leaves it
        // changes who is free to help, though no slot has changed.
        UpdateOn(role.Get<Companions>().partnerArrayRecordData.Changed);
        UpdateOn(role.Get<Companions>().onViewAddFunc);
        UpdateOn(role.Get<Companions>().onPropertyChangeFunc, static news => news.Property == Companions.Work);
    }

    protected override bool ShouldShow(CRoleObject role) => PartnerHints.CanHelp(role.Get<Companions>());
}

/// <summary>The player's card allows another visit today.</summary>
[RedDot(typeof(PartnerRedPointTipper), 3)]
public sealed class PartnerVipVisitRedPointTipper() : RPTTreeNode(Kind.PartnerVipRedPointTipper, FuncType.Partner, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Companions>().partnerRecordDate.Changed);
        // One listener for each property of the card. A further property that the hint comes to
        // depend on has to be added to this list.
        foreach (string property in (ReadOnlySpan<string>)[ObjPropDefine.CardPickedFlag, ObjPropDefine.ForeverCardState,
            ObjPropDefine.MonthCardEndDate, ObjPropDefine.CardVisitNum])
            UpdateOn(role.Changes(property));
    }

    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Companions>().partnerRecordDate.GetPartnerDataRecordList().Exists(PartnerHints.CanVisitByCard);
}

/// <summary>Partners can form a bond.</summary>
[RedDot(typeof(PartnerRedPointTipper), 4)]
public sealed class PartnerBondRedPointTipper() : RPTTreeNode(Kind.PartnerBondRedPointTipper, FuncType.Partner, addsPower: true)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Companions>().partnerBondRecordData.Changed);

    protected override bool ShouldShow(CRoleObject role) => PartnerHints.CanBond(role.Get<Companions>());
}
