/*
 * Shows the role's model in the window and plays the animations of skills on it. The model is
 * requested on opening and arrives later in OnLoaded. PlaySkill may come earlier; it then keeps
 * the skill's id, and OnLoaded plays it once the animator is ready.
 */
using Orrin.Client.Combat;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Features;

/// <summary>A preview of skills: the role's model in the window plays their animations.</summary>
[Layout("SkillPanel/Root/initiative/Stage/ImageRoleShow")]
public sealed class SkillPreview : SubPanelLogic
{
    private ModelUIFactory.UIModelInfo? _model;
    private string _pendingSkill = "";

    /// <summary>Plays a skill's animation as soon as the model has loaded.</summary>
    public void PlaySkill(string skillId)
    {
        // Only the latest request made before loading is kept; with a model present, nothing stays
        // pending.
        _pendingSkill = _model is null ? skillId : "";
        if (_model?.oModel.OrNull() is not { } model
            || PlayEffectContorl.GetEffectInfo(SkillControl.GetSkillInfo(skillId)?.Effect ?? "") is not { } effect)
            return;
        // An AnimHash of 0 means none is given, so the hash comes from the condition's name.
        int animation = effect.AnimHash != 0 ? effect.AnimHash : Animator.Hash(effect.AnimCondition);
        model.GetOrAddComponent<AnimatorProxy>().PlayAnim(animation, ParameterKind.Trigger, ObjectManager.mRole);
    }

    protected override void OnOpen(params object?[] args)
    {
        if (ObjectManager.mRole is not { } role)
            return;
        ModelUIFactory.CreateUIModel("RenderTextureModel_skillPanel", Need<RawImage>("ModelTexture"), Node, RoleModel.Of(role),
            lastInfo: _model, callback: OnLoaded);
    }

    protected override void OnHide() => ModelUIFactory.DestroyAndClear(ref _model);

    private void OnLoaded(ModelUIFactory.UIModelInfo info)
    {
        // Stored before the check below, because OnHide destroys the model through this field if
        // the window was hidden while loading.
        _model = info;
        if (!Node.ActiveInTree)
        {
            OnHide();
            return;
        }
        if (info.ShowEffects() is not { } animator)
            return;
        animator.Node.GetOrAddComponent<FarSkillAttack>();
        if (_pendingSkill.Length > 0)
            animator.WhenInitialized(() => PlaySkill(_pendingSkill));
    }
}
