using Orrin.Client.Combat;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Features;

/// <summary>The role in a window, who shows what a skill looks like. It strikes nobody.</summary>
[Layout("SkillPanel/Root/initiative/Stage/ImageRoleShow")]
public sealed class SkillPreview : SubPanelLogic
{
    private ModelUIFactory.UIModelInfo? _model;
    private string _wanted = "";

    /// <summary>Does a skill's movement, as soon as the role is there.</summary>
    public void Strike(string skillId)
    {
        _wanted = _model is null ? skillId : "";
        if (_model?.oModel.OrNull() is not { } body
            || PlayEffectContorl.GetEffectInfo(SkillControl.GetSkillInfo(skillId)?.Effect ?? "") is not { } effect)
            return;
        int movement = effect.AnimHash != 0 ? effect.AnimHash : Animator.Hash(effect.AnimCondition);
        body.GetOrAddComponent<AnimatorProxy>().PlayAnim(movement, ParameterKind.Trigger, ObjectManager.mRole);
    }

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        ModelUIFactory.CreateUIModel("RenderTextureModel_skillPanel", Need<RawImage>("ModelTexture"), Node, RoleModel.Of(role),
            lastInfo: _model, callback: OnLoaded);
    }

    protected override void OnHide() => ModelUIFactory.GiveBack(ref _model);

    private void OnLoaded(ModelUIFactory.UIModelInfo info)
    {
        _model = info;
        if (!Node.ActiveInTree)
        {
            OnHide();
            return;
        }
        if (info.ShowEffects() is not { } animator)
            return;
        animator.Node.GetOrAddComponent<FarSkillAttack>();
        if (_wanted.Length > 0)
            animator.WhenInitialized(() => Strike(_wanted));
    }
}
