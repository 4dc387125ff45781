/*
 * Fills one skill slot from a skill and the role's level in it, where level 0 means locked and
 * decides the icon, the level text and what a click does.
 */
namespace Orrin.Client.Features;

/// <summary>One of the mount's skills.</summary>
[Layout("MountPanel/Root/Center/Info/Skill/Slots/Skill1")]
public sealed class MountPassiveSkill : SubPanelLogic
{
    /// <summary>
    /// Fully transparent, so the icon of a locked skill is hidden.
    /// </summary>
    private static readonly Color s_lockedColor = Color.White.WithAlpha(0);

    public void Show(MountSkill skill, bool isChosen, Action choose)
    {
        int level = ObjectManager.mRole!.Get<Skills>().passiveSkillRecordData.IsActiveMountSkill(skill.SkillId);
        UISprite icon = Need<UISprite>("SkillIconBG/SkillIcon");
        icon.spriteName = skill.Icon;
        icon.Color = level > 0 ? Color.White : s_lockedColor;
        Need<Text>("SkillLevelText").Content = level > 0 ? UtilTools.FormatWith(TextManager.GetUIString("CreateRoleLv"), level) : "";
        Need<Button>("SkillIconBG").IsChosen = isChosen;
        Need("SkillIconBG/RedPoint").Active = ObjectManager.mRole.Get<Mounts>().CanLearn(skill);
        BindButton(Need<Button>("SkillIconBG"), () =>
        {
            // A locked skill explains itself before it is chosen. The level is the one read by
            // this Show, so the slot must be shown again after an unlock.
            if (level == 0)
                SystemText.ShowNoneSystemText(TextManager.GetUIString(skill.SkillId + "_Des"));
            choose();
        });
    }
}
