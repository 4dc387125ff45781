using Orrin.Client.Combat;
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>The pages of the skill window.</summary>
[RedDot(typeof(RoleRedPointTipper), 0)]
public sealed class SkillRedPointTipper() : RPTTreeNode(Kind.SkillRedPointTipper, FuncType.Skill);

/// <summary>The skills that the role casts.</summary>
[RedDot(typeof(SkillRedPointTipper), 0)]
public sealed class ActiveSkillRedPointTipper() : RPTTreeNode(Kind.ActiveSkillRedPointTipper, FuncType.Skill, addsPower: true)
{
    private const int Skills = 4;

    protected override void OnInit(CRoleObject role)
    {
        for (int place = 0; place < Skills; place++)
            AddChild(new SkillItemRedPointTipper(), place);
    }
}

/// <summary>A skill can be trained, and the money is there.</summary>
public sealed class SkillItemRedPointTipper() : RPTTreeNode(funcType: FuncType.Skill)
{
    private static SkillDataView Learned => Instance.Get<SkillDataView>()!;

    protected override void SetListeners(CRoleObject role)
    {
        Follow(role.Changes(ObjPropDefine.PropLevel));
        Follow(role.Get<Purse>().moneyData.Changed);
        Follow(Learned.skillModifyCallBack);
    }

    protected override bool HasWork(CRoleObject role) => Learned.GetSkillByIndex(Index + 1) is { } skill && skill.level < role.mLevel
        && role.Get<Skills>().GetSkillUpGradeInfo(skill) is { } next && role.Get<Skills>().CanPay(next);
}

/// <summary>The three meridians, and the medicines for them.</summary>
[RedDot(typeof(SkillRedPointTipper), 1)]
public sealed class PassiveSkillRedPointTipper() : RPTTreeNode(Kind.PassiveSkillRedPointTipper, FuncType.Meridian, addsPower: true)
{
    protected override void OnInit(CRoleObject role)
    {
        for (int type = 0; type < Meridians.Types; type++)
            AddChild(new MeridianRedPointTipper(), type);
        AddChild(new UseMeridianItemRedPointTipper(), Meridians.Types);
    }
}

/// <summary>The skills of a meridian, and behind them its acupoints.</summary>
public sealed class MeridianRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    public const int FirstAcupoint = 13;
    private const int Acupoints = 6;

    protected override void OnInit(CRoleObject role)
    {
        for (int place = 0; place < FirstAcupoint; place++)
            AddChild(new PassiveItemRedPointTipper(), place);
        for (int place = 0; place < Acupoints; place++)
            AddChild(new AcupointRedPointTipper(), FirstAcupoint + place);
    }
}

/// <summary>A passive skill can be learned now.</summary>
public sealed class PassiveItemRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    protected override void SetListeners(CRoleObject role)
    {
        Follow(role.Changes(ObjPropDefine.PropLevel));
        Follow(role.Changes(ObjPropDefine.PropSkillPoint));
        Follow(role.Get<Purse>().moneyData.Changed);
        Follow(role.Get<Skills>().passiveSkillRecordData.Changed);
    }

    protected override bool HasWork(CRoleObject role) =>
        role.Get<Meridians>() is var meridians && meridians.GetPassivitySkill(Parent!.Index, Index) is { } skill
        && meridians.WhyNot(skill) == Meridians.Obstacle.None;
}

/// <summary>An acupoint is open and empty, and the bag has a stone for it.</summary>
public sealed class AcupointRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    private static MeridianDataView Stones => Instance.Get<MeridianDataView>()!;

    protected override void SetListeners(CRoleObject role)
    {
        Follow(Stones.meridianItemAdd);
        Follow(Stones.meridianItemRemove);
        FollowItems(static item => item.IsBianStone);
        Follow(role.Changes(ObjPropDefine.PropMeridianLevel));
        Follow(role.Get<Skills>().passiveSkillRecordData.Changed);
    }

    protected override bool HasWork(CRoleObject role)
    {
        Meridians meridians = role.Get<Meridians>();
        return meridians.GetAcupointInfo(Parent!.Index, Index - MeridianRedPointTipper.FirstAcupoint) is { } acupoint
            && !Stones.meridianPosItemDic.ContainsKey(acupoint.pos) && meridians.IsOpen(acupoint)
            && Items.mPackItems.Values.Any(item => item.itemInfo is { IsBianStone: true } info && info.iLimitLevel <= meridians.Level
                && Meridians.Fits(item, acupoint));
    }
}

/// <summary>There is medicine for the meridians in the bag, and it still helps.</summary>
public sealed class UseMeridianItemRedPointTipper() : RPTTreeNode(funcType: FuncType.Meridian)
{
    private static IEnumerable<TplMeridianExpItem> Medicines => TemplateManager.GetTemplateData<MeridianExpItemData>()?.GetAll() ?? [];

    protected override void SetListeners(CRoleObject role)
    {
        Follow(role.Changes(ObjPropDefine.PropVipLevel));
        Follow(role.Changes(ObjPropDefine.PropMeridianLevel));
        Follow(role.Get<Meridians>().useMeridianItem.Changed);
        FollowItems(static item => Medicines.Any(medicine => medicine.ID == item.strID));
    }

    protected override bool HasWork(CRoleObject role) => !role.Get<Meridians>().IsAtLastLevel
        && Medicines.Any(static medicine => Items.GetPackItemCountByItemId(medicine.ID) > 0 && SkillUsePanel.UsesLeft(medicine) > 0);
}
