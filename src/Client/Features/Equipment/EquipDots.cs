/*
 * Decides when the red dots for equipment upgrades and for smelting show. The parent dot adds one
 * child per kind of upgrade for each of eight slots, and a child derives its slot from its index
 * alone. SetListeners names the changes that a dot reacts to, and ShouldShow then gives the
 * answer, for slot dots through CanUpgrade. A condition that reads new data therefore needs a
 * matching listener, or the dot goes stale. The smelting dot is separate from the slots and looks
 * only at the bag.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// The red dot for equipment upgrades. Its children are the upgrades of the first slot, then those of the second, and so on.
/// </summary>
[RedDot(typeof(RoleRedPointTipper), 7)]
public sealed class EquipRedPointTipper() : RPTTreeNode(Kind.EquipRedPointTipper, FuncType.Melt)
{
    /// <summary>
    /// Both the step of the loop in OnInit and the divisor in EquipSlotDot.Slot. It has to equal
    /// the number of children added per slot, or indexes collide and dots read the wrong slot.
    /// </summary>
    public const int UpgradesPerSlot = 5;
    private const int Slots = 8;

    protected override void OnInit(CRoleObject role)
    {
        // Runs over 0, 5, 10 up to 35, so the children take the indexes 0 to 39 without gaps.
        for (int first = 0; first < Slots * UpgradesPerSlot; first += UpgradesPerSlot)
        {
            AddChild(new EquipStrengthenRedPointTipper(), first);
            AddChild(new EquipGemMountRedPointTipper(), first + 1);
            AddChild(new EquipCastRedPointTipper(), first + 2);
            AddChild(new EquipEnchantRedPointTipper(), first + 3);
            AddChild(new EquipStarUpgradeRedPointTipper(), first + 4);
        }
    }
}

/// <summary>An available upgrade for the equipment in a slot.</summary>
public abstract class EquipSlotDot(Kind kind, FuncType funcType) : RPTTreeNode(kind, funcType, addsPower: true)
{
    /// <summary>
    /// Slots count from 1, and the integer division drops the kind of upgrade: indexes 0 to 4 give
    /// slot 1, index 7 gives 7 / 5 + 1 = 2, and 39 gives 8.
    /// </summary>
    protected int Slot => (Index / EquipRedPointTipper.UpgradesPerSlot) + 1;

    protected override void SetListeners(CRoleObject role)
    {
        // The worn piece and the slot's upgrades change independently, so both are followed, each
        // only for this slot.
        UpdateOn(Instance.Get<RoleEquipDataView>()!.Changed, slot => slot == Slot);
        UpdateOn(role.Get<Forge>().equipRecordData.Changed, news => news.Key == Slot);
    }

    /// <summary>
    /// An empty slot shows no dot, whatever its upgrades are, so CanUpgrade can rely on a piece
    /// being there.
    /// </summary>
    protected sealed override bool ShouldShow(CRoleObject role) =>
        RoleEquipmentInfo.GetEquipDataByIndex(Slot) is { itemInfo: EquipItemInfo piece } && CanUpgrade(role, piece);

    protected abstract bool CanUpgrade(CRoleObject role, EquipItemInfo piece);
}

/// <summary>The next level is allowed and affordable.</summary>
public sealed class EquipStrengthenRedPointTipper() : EquipSlotDot(Kind.EquipStrengthenRedPointTipper, FuncType.Melt)
{
    protected override void SetListeners(CRoleObject role)
    {
        base.SetListeners(role);
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER));
        UpdateOnItems(static item => item.strID == StrengthenPage.StrengthenStone);
    }

    protected override bool CanUpgrade(CRoleObject role, EquipItemInfo piece)
    {
        // The level belongs to the slot, while its maximum comes from the worn piece. The cost is
        // in the row of the next level: a slot at level 4 reads row 5, and without such a row
        // there is no dot.
        int level = RoleEquipmentInfo.GetEquipBoxLvByIndex(Slot);
        return level < Forge.GetEquipStrenMaxLv(piece.strID, piece.iColorLevel)
            && TemplateManager.GetTemplateData<EquipStrengthenData>()?.Find(level + 1) is { } step
            && role.Get<Purse>().moneyData.MCopper >= step.Money
            && Items.GetPackItemCountByItemId(StrengthenPage.StrengthenStone) >= step.Material;
    }
}

/// <summary>The bag has a gem for an unlocked socket that is empty or has a weaker gem, and the role can pay for it.</summary>
public sealed class EquipGemMountRedPointTipper() : EquipSlotDot(Kind.EquipGemMountRedPointTipper, FuncType.GemMount)
{
    protected override void SetListeners(CRoleObject role)
    {
        base.SetListeners(role);
        UpdateOn(role.Changes(ObjPropDefine.PropLevel));
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER));
        UpdateOnItems(static item => item is JewelItemInfo);
    }

    /// <summary>
    /// One unlocked socket that passes is enough. Only the slot is asked about, not the piece.
    /// </summary>
    protected override bool CanUpgrade(CRoleObject role, EquipItemInfo piece)
        => role.Get<Gems>() is var gems && gems.GetUnLockGemIndex(Slot).Exists(socket => gems.CanUpgradeSocket(Slot, socket));
}

/// <summary>The player has all materials for a better piece.</summary>
public sealed class EquipCastRedPointTipper() : EquipSlotDot(Kind.EquipCastRedPointTipper, FuncType.Cast)
{
    protected override void SetListeners(CRoleObject role)
    {
        base.SetListeners(role);
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_SMELT));
        UpdateOnItems(static item => item is not EquipItemInfo);
    }

    /// <summary>
    /// Without the table the whole chain is null, and the comparison with true turns that into no
    /// dot. One drawing has to pass both tests; an affordable one that isn't better doesn't count.
    /// </summary>
    protected override bool CanUpgrade(CRoleObject role, EquipItemInfo piece) =>
        TemplateManager.GetTemplateData<EquipForgingData>()?.GetDateByPos(role.job, Slot)
            .Exists(drawing => role.Get<Forge>().CheckCastCost(drawing) && CastPage.IsBetter(drawing)) == true;
}

/// <summary>A soul can be inserted, fed or advanced, or its skill can be learned.</summary>
public sealed class EquipEnchantRedPointTipper() : EquipSlotDot(Kind.EquipEnChantRedPointTipper, FuncType.Enchant)
{
    protected override void SetListeners(CRoleObject role)
    {
        base.SetListeners(role);
        UpdateOn(role.Get<Skills>().passiveSkillRecordData.Changed);
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER));
        // The level counts because the first soul for an empty slot has a level limit.
        UpdateOn(role.Changes(ObjPropDefine.PropLevel));
        UpdateOnItems(static item => item is not EquipItemInfo);
    }

    protected override bool CanUpgrade(CRoleObject role, EquipItemInfo piece) => CanLearnSkill(role) || CanUpgradeSoul(role);

    /// <summary>
    /// Without a soul the class is null, and comparing null with a number gives false, so an empty
    /// slot stops there. A skill of 0 or one already learned also gives no dot.
    /// </summary>
    private bool CanLearnSkill(CRoleObject role) => TemplateManager.GetTemplateData<SoulPosCfgData>()?.Find(Slot) is { } rule
        && RoleEquipmentInfo.GetEnchantInfo(Slot)?.iSoulClass >= rule.NeedSoulStep && rule.SkillOf(role.job) is > 0 and var skill
        && !role.Get<Skills>().passiveSkillRecordData.HasKey(skill)
        && TemplateUtilTools.ParseKeyNumber(rule.NeedItem) is var (item, count) && Owns(item, count);

    private bool CanUpgradeSoul(CRoleObject role)
    {
        long copper = role.Get<Purse>().moneyData.MCopper;
        // The order of the cases matters: a soul that can advance is judged by that alone, even if
        // feeding would be affordable. For an empty slot, a missing rule counts as int.MaxValue, a
        // level that no slot exceeds. The advance item has to split into exactly an id and a
        // count, otherwise the answer is false. For feeding, one of the slot's first soul or one
        // common soul is enough, plus the copper.
        return RoleEquipmentInfo.GetEnchantInfo(Slot) switch
        {
            null => RoleEquipmentInfo.GetEquipBoxLvByIndex(Slot)
                >= (TemplateManager.GetTemplateData<SoulPosCfgData>()?.Find(Slot)?.NeedStrLvl ?? int.MaxValue)
                && Forge.GetFirstEnchantInfo(Slot) is { } first && role.mLevel >= first.iLimitLevel && Owns(first.strID, 1)
                && copper >= GameConfigManager.GetIntVal("EnchantCost"),
            { iAdvanceSoul.Length: > 0 } soul => soul.iAdvanceItem.Split(',') is [var item, var count]
                && Owns(item, TemplateUtilTools.IntParse(count)) && copper >= soul.iUpLevelCost,
            { strUpItem.Length: > 0 } => ((EnchantingInfo?[])[Forge.GetFirstEnchantInfo(Slot), Forge.CommonSoul])
                .Any(static food => food is not null && Owns(food.strID, 1)) && copper >= GameConfigManager.GetIntVal("PerfuseCost"),
            _ => false,
        };
    }

    private static bool Owns(string item, int count) => Items.GetPackItemCountByItemId(item) >= count;
}

/// <summary>The piece can get another star.</summary>
public sealed class EquipStarUpgradeRedPointTipper() : EquipSlotDot(Kind.EquipStarUpgradeRedPointTipper, FuncType.StarUpGrade)
{
    protected override void SetListeners(CRoleObject role)
    {
        base.SetListeners(role);
        // The table row names the currency, so this follows all money instead of one kind.
        UpdateOn(role.Get<Purse>().moneyData.Changed);
        UpdateOnItems(static item => item is not EquipItemInfo);
    }

    /// <summary>
    /// Only red pieces qualify. A piece with 2 stars looks for the row of star 3 at its level
    /// limit, and no row means no dot. Each listed item has to be in the bag in full; an empty list
    /// passes, which leaves the money to decide.
    /// </summary>
    protected override bool CanUpgrade(CRoleObject role, EquipItemInfo piece) =>
        piece.iColorLevel == (int)ItemQuality.Red
        && TemplateManager.GetTemplateData<EquipStarUpgradeData>()?.GetStarUpgradeInfo(piece.iLimitLevel, piece.StarLevel + 1) is { } next
        && role.Get<Purse>().moneyData.SpendableOf((CapitalType)next.CapitalType) >= next.CapitalNum
        && AwardManager.ConvertToList(next.Items).TrueForAll(
            static item => Items.GetPackItemCountByItemId(item.itemInfo!.strID) >= item.stackNumber);
}

/// <summary>The bag is nearly full and has much equipment to smelt.</summary>
[RedDot(typeof(BagRedPointTipper), 0)]
public sealed class ForgeRedPointTipper() : RPTTreeNode(Kind.ForgeRedPointTipper, FuncType.Forge, addsPower: true)
{
    private const int MaxFreeSlots = 2;
    private const int MinPieces = 30;

    protected override void SetListeners(CRoleObject role) => UpdateOn(Items.Changed);

    /// <summary>
    /// Both limits are inclusive and both have to be met: 2 free slots with 30 pieces show the dot,
    /// but 3 free slots or 29 pieces don't. Pieces of every quality count.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role)
        => Items.packageViewProp.FreePackBoxCount <= MaxFreeSlots
            && Items.mPackItems.Values.Count(static item => item.itemInfo is EquipItemInfo) >= MinPieces;
}
