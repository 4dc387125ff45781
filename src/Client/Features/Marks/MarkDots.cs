/*
 * Decides when the red dots for the player's mark are lit. The parent node has two children: child
 * 0 stands for refining and stars, and child 1 holds one node for each skin. The nodes that decide
 * for themselves name in SetListeners the events after which they are checked again, and
 * ShouldShow then judges from the current state. A new condition in ShouldShow therefore needs a
 * matching listener, or its dot goes stale.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>The parent of the dots for the player's mark.</summary>
[RedDot(typeof(RoleRedPointTipper), 5)]
public sealed class MarkRedPointTipper() : RPTTreeNode(Kind.MarkRedPointTipper, FuncType.Marker);

/// <summary>The mark can be refined, or raised to its next star.</summary>
[RedDot(typeof(MarkRedPointTipper), 0)]
public sealed class MarkGrowRedPointTipper() : RPTTreeNode(Kind.MarkGrowRedPointTipper, FuncType.Marker, addsPower: true)
{
    /// <summary>
    /// A mark that the player doesn't have yet counts as none, so that no dot is lit for it.
    /// </summary>
    private static Mark? OwnMark => Marks.OwnMark is { isHave: true } mark ? mark : null;

    private static MarkLevelUp? LevelUpRow(Mark mark, int level) =>
        TemplateManager.GetTemplateData<MarkLevelUpData>()?.GetMarkLevelUp(mark.id, level);

    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Changes(ObjPropDefine.PropActiveMarker));
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER));
        UpdateOn(Instance.Get<MarkDataView>()!.markModifyCallBack);
        // The mark and its row are looked up for each item event, so the filter keeps up with the
        // level.
        UpdateOnItems(static item => OwnMark is { } mark && LevelUpRow(mark, mark.level) is { } step
            && (item.strID == step.batiseItemID || item.strID == step.lvUpId));
    }

    protected override bool ShouldShow(CRoleObject role)
    {
        if (OwnMark is not { } mark || LevelUpRow(mark, mark.level) is not { } step
            || TemplateManager.GetTemplateData<MarkPropGrowData>()?.GetMarkPropById(mark.id) is not { } growth)
            return false;
        // While the mark can't break, the price of one refining counts. After that it is the price
        // of the next star, but only if a row for the next level exists, so the dot stays off at
        // the top.
        return !growth.CanBreak(mark.level) ? Has(step.onceCost, step.batiseItemID, step.batisNum)
            : LevelUpRow(mark, mark.level + 1) is not null && Has(step.lvUpCoin, step.lvUpId, step.lvUpNum);

        bool Has(int copper, string item, int count) =>
            role.Get<Purse>().moneyData.MCopper >= copper && Items.GetPackItemCountByItemId(item) >= count;
    }
}

/// <summary>The parent of the dots for the mark's skins.</summary>
[RedDot(typeof(MarkRedPointTipper), 1)]
public sealed class MarkApperanceRedPointTipper() : RPTTreeNode(Kind.MarkAppearanceTipper, FuncType.Marker, addsPower: true)
{
    protected override void OnInit(CRoleObject role)
    {
        // The index is the skin's place in the list. MarkerPanel finds the icon by it, so both
        // must keep the same order.
        foreach (var (index, skin) in (TemplateManager.GetTemplateData<MarkApperanceData>()
            ?.GetMarkApperanceList(UtilTools.GetMarkIcon(role.job)) ?? []).Index())
            AddChild(new MarkApperanceItemRedPoint(skin), index);
    }
}

/// <summary>A skin can be unlocked now.</summary>
public sealed class MarkApperanceItemRedPoint(TplMarkApperance skin) : RPTTreeNode(funcType: FuncType.Marker)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Marks>().markAppearanceRecordData.AddMarkAppearanceCallBack);
        UpdateOn(Instance.Get<MarkDataView>()!.markLvUpCallBack);
        // A prefix is enough here: a wrong match costs only one more check, since ShouldShow
        // counts the parsed item.
        UpdateOnItems(item => skin.ItemCost.StartsWith(item.strID, StringComparison.Ordinal));
    }

    /// <summary>
    /// A skin lights its dot only if it names a needed skin, a price and a level; the price is
    /// parsed after it is known not to be empty.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Marks>() is var marks && !marks.Owns(skin.SkinID)
        && skin is { NeedSkinID.Length: > 0, ItemCost.Length: > 0, NeedMarkLv: not 0 }
        && TemplateUtilTools.ParseKeyNumber(skin.ItemCost) is var (item, count) && Items.GetPackItemCountByItemId(item) >= count
        && role.markLevel >= skin.NeedMarkLv && marks.Owns(skin.NeedSkinID);
}
