/*
 * Forms the tree of red dots for the skill window, with one branch for active skills and one for
 * meridians. The branches create their children in OnInit and give each an index; the leaves have
 * no other data and find their skill, meridian or acupoint from that index and their parent's. A
 * leaf names in SetListeners the changes that make it check again, and ShouldShow gives the
 * answer. The two belong together: a new condition in ShouldShow also needs a listener for the
 * data it reads, or the dot goes stale.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>The parent of the dots at the tabs of the skill window.</summary>
[RedDot(typeof(RoleRedPointTipper), 0)]
public sealed class SkillRedPointTipper() : RPTTreeNode(Kind.SkillRedPointTipper, FuncType.Skill);

/// <summary>The parent of the dots of the active skills.</summary>
[RedDot(typeof(SkillRedPointTipper), 0)]
public sealed class ActiveSkillRedPointTipper() : RPTTreeNode(Kind.ActiveSkillRedPointTipper, FuncType.Skill, addsPower: true)
{
    /// <summary>
    /// Children 0 to 3 stand for the skills with index 1 to 4.
    /// </summary>
    private const int SkillCount = 4;

    protected override void OnInit(CRoleObject role)
    {
        for (int index = 0; index < SkillCount; index++)
            AddChild(new SkillItemRedPointTipper(), index);
    }
}

/// <summary>An active skill can be trained, and the player has the money for it.</summary>
public sealed class SkillItemRedPointTipper() : RPTTreeNode(funcType: FuncType.Skill)
{
    private static SkillDataView LearnedSkills => Instance.Get<SkillDataView>()!;

    protected override void SetListeners(CRoleObject role)
    {
        // The role's level is watched because it caps the level of a skill, the purse because
        // training costs money.
        UpdateOn(role.Changes(ObjPropDefine.PropLevel));
        UpdateOn(role.Get<Purse>().moneyData.Changed);
        UpdateOn(LearnedSkills.skillModifyCallBack);
    }

    /// <summary>
    /// Index counts from 0 but GetSkillByIndex from 1, hence the + 1. A skill must be below the
    /// role's level: at role level 30, a skill of level 29 can show the dot and one of level 30
    /// can't. A skill that isn't learned, or has no row for its next level, shows none.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        LearnedSkills.GetSkillByIndex(Index + 1) is { } skill && skill.level < role.mLevel
        && role.Get<Skills>().GetSkillUpGradeInfo(skill) is { } next && role.Get<Skills>().CanPay(next);
}

/// <summary>The parent of the dots of the three meridians and their medicines.</summary>
[RedDot(typeof(SkillRedPointTipper), 1)]
public sealed class PassiveSkillRedPointTipper() : RPTTreeNode(Kind.PassiveSkillRedPointTipper, FuncType.Meridian, addsPower: true)
{
    protected override void OnInit(CRoleObject role)
    {
        for (int type = 0; type < Meridians.Types; type++)
            AddChild(new MeridianRedPointTipper(), type);
        // Takes the first index after the meridians, so it can't collide with one of them.
        AddChild(new UseMeridianItemRedPointTipper(), Meridians.Types);
    }
}

/// <summary>The parent of the dots of a meridian's skills, followed by those of its acupoints.</summary>
public sealed class MeridianRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    /// <summary>
    /// Splits the children's indexes: 0 to 12 are skills, 13 to 18 acupoints.
    /// AcupointRedPointTipper subtracts it again, so both classes must use the same value.
    /// </summary>
    public const int FirstAcupointIndex = 13;
    private const int AcupointCount = 6;

    protected override void OnInit(CRoleObject role)
    {
        for (int index = 0; index < FirstAcupointIndex; index++)
            AddChild(new PassiveItemRedPointTipper(), index);
        for (int index = 0; index < AcupointCount; index++)
            AddChild(new AcupointRedPointTipper(), FirstAcupointIndex + index);
    }
}

/// <summary>The next level of a passive skill can be learned now.</summary>
public sealed class PassiveItemRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Changes(ObjPropDefine.PropLevel));
        UpdateOn(role.Changes(ObjPropDefine.PropSkillPoint));
        UpdateOn(role.Get<Purse>().moneyData.Changed);
        // Learning one skill can meet the requirement of another, so a change to any record
        // counts.
        UpdateOn(role.Get<Skills>().passiveSkillRecordData.Changed);
    }

    /// <summary>
    /// The parent's index is the meridian, the own index the skill's place in it. FindObstacle also
    /// decides what the learn button does, so dot and button follow the same rule.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Meridians>() is var meridians && meridians.GetPassivitySkill(Parent!.Index, Index) is { } skill
        && meridians.FindObstacle(skill) == Meridians.Obstacle.None;
}

/// <summary>An acupoint is open and empty, and the bag has a stone for it.</summary>
public sealed class AcupointRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    private static MeridianDataView Stones => Instance.Get<MeridianDataView>()!;

    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(Stones.meridianItemAdd);
        UpdateOn(Stones.meridianItemRemove);
        // The filter keeps other items in the bag from causing a check.
        UpdateOnItems(static item => item.IsBianStone);
        UpdateOn(role.Changes(ObjPropDefine.PropMeridianLevel));
        UpdateOn(role.Get<Skills>().passiveSkillRecordData.Changed);
    }

    protected override bool ShouldShow(CRoleObject role)
    {
        Meridians meridians = role.Get<Meridians>();
        // Index 15 under a meridian means its acupoint 2. The stone in place is looked up by the
        // acupoint's pos, not by this index. The bag is searched last, only for an open and empty
        // acupoint, and a stone counts only if its level limit is within the meridians' level and
        // it fits.
        return meridians.GetAcupointInfo(Parent!.Index, Index - MeridianRedPointTipper.FirstAcupointIndex) is { } acupoint
            && !Stones.meridianPosItemDic.ContainsKey(acupoint.pos) && meridians.IsOpen(acupoint)
            && Items.mPackItems.Values.Any(item => item.itemInfo is { IsBianStone: true } info && info.iLimitLevel <= meridians.Level
                && Meridians.Fits(item, acupoint));
    }
}

/// <summary>The bag holds medicine for the meridians, and the player may still use some.</summary>
public sealed class UseMeridianItemRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    /// <summary>
    /// Empty while the templates are missing, which leaves the dot off.
    /// </summary>
    private static IEnumerable<TplMeridianExpItem> Medicines => TemplateManager.GetTemplateData<MeridianExpItemData>()?.GetAll() ?? [];

    protected override void SetListeners(CRoleObject role)
    {
        // The VIP level matters because it sets how often a limited medicine may be used.
        UpdateOn(role.Changes(ObjPropDefine.PropVipLevel));
        UpdateOn(role.Changes(ObjPropDefine.PropMeridianLevel));
        UpdateOn(role.Get<Meridians>().useMeridianItem.Changed);
        UpdateOnItems(static item => Medicines.Any(medicine => medicine.ID == item.strID));
    }

    /// <summary>
    /// One and the same medicine must be both owned and usable. Three pieces of one without uses
    /// left, beside another that has uses but isn't in the bag, show no dot.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) => !role.Get<Meridians>().IsAtLastLevel
        && Medicines.Any(static medicine => Items.GetPackItemCountByItemId(medicine.ID) > 0 && SkillUsePanel.RemainingUses(medicine) > 0);
}
