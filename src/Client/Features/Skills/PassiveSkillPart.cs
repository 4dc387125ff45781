/*
 * Shows one passive skill of a meridian in a side panel and starts the learning of its next level.
 * Show stores the skill, then opens and paints the panel; Paint and the button's handler both read
 * that stored skill and do nothing while there is none. Paint compares the role with the
 * requirements itself, only to colour the unmet ones red. Whether a click may learn the level is
 * decided by Meridians.FindObstacle, and Upgrade answers each obstacle in its own way.
 */
using Orrin.Client.Features.Equipment;
using Orrin.Client.Features.Money;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Obstacle = Orrin.Client.Features.Meridians.Obstacle;

namespace Orrin.Client.Features;

/// <summary>
/// The details of a meridian's passive skill: its effect, the requirements of its next level, and the button to learn it.
/// </summary>
[Layout("SkillPanel/Root/passive/Side/JingMaiDes")]
public sealed class PassiveSkillPart : SubPanelLogic
{
    /// <summary>
    /// Null until the first Show; later calls replace it.
    /// </summary>
    private PassiveSkill? _skill;

    private static Meridians Meridians => ObjectManager.mRole!.Get<Meridians>();

    public void Show(PassiveSkill skill)
    {
        // Stored before painting, because Paint returns at once without a skill.
        _skill = skill;
        Open();
        Paint();
    }

    public override void Paint()
    {
        if (_skill is null)
            return;
        // Level 0 means not learned. The description then uses level 1, so that its key names a
        // real level.
        int level = Meridians.LevelOf(_skill.id), shownLevel = Math.Max(1, level);
        // Null at the last level, which switches the panel to its MaxLevel node and skips the
        // requirements.
        PassiveSkillLvUpTemplate? next = level < _skill.maxLv ? Meridians.NextLevel(_skill) : null;
        Need<UISprite>("Icon").spriteName = _skill.spriteName;
        Need<Text>("passivePanelSkill").Content = Meridians.GetMaiName(_skill.type);
        Need<Text>("passivePanelSkillName").Content = TextManager.GetNameString(_skill.name) ?? "";
        Need<Text>("passivePanelSkillLv").Content = level > 0
            ? $"Lv.{level} / {_skill.maxLv}"
            : TextManager.GetUIString("SkillPanel_NotActive") ?? "";
        // The keys join id and level: skill 1001 at level 3 of 5 passes "1001_3" and "1001_4".
        // Unlearned, it passes "1001_1" with no second key; at level 5, "1001_5" alone.
        Need<Text>("passivePanelCurLvDes").Content = UtilTools.SkillDesc(_skill.des, $"{_skill.id}_{shownLevel}",
            level > 0 && next is not null ? $"{_skill.id}_{level + 1}" : "", open: level > 0);
        (Need("MaxLevel").Active, Need("UnMaxLevelContainer").Active) = (next is null, next is not null);
        if (next is null)
            return;

        // A preSkillId of 0 means that no other skill has to be learned first.
        Need<Text>("passivePanelprevLv").Content = next.preSkillId == 0 ? TextManager.GetUIString("null") ?? ""
            : RedUnlessMet($"{NameOf(next.preSkillId)} Lv.{next.preSkillLv}", Meridians.LevelOf(next.preSkillId) >= next.preSkillLv);
        Need<Text>("RoleLevel").Content = RedUnlessMet($"{next.roleLimitLv}", ObjectManager.mRole!.mLevel >= next.roleLimitLv);
        Need<Text>("passivePanelcostSkillPoint").Content = RedUnlessMet($"{next.costSkillPoint}",
            ObjectManager.mRole!.Get<Skills>().SkillPoint >= next.costSkillPoint);
        Need<Text>("passivePanelcostCoin").Content = PriceRow.TextOf((CapitalType)next.capitalType, next.capitalAmount);
        BindText(Need<Text>("passivePanelupGradeBtn/Text"), level > 0 ? "LevelUp" : "LevelUp02");
    }

    protected override void OnInit() => BindButton(Need<Button>("passivePanelupGradeBtn"), Upgrade, coolTime: 0.3f);

    private static string RedUnlessMet(string text, bool isMet) => isMet ? text : LabelTool.RedString(text);

    private static string NameOf(int skill) =>
        TextManager.GetNameString(ObjectManager.mRole!.Get<Skills>().GetPassivitySkill(skill)?.name) ?? "";

    /// <summary>Learns the next level, or shows what the player lacks for it.</summary>
    private void Upgrade()
    {
        if (_skill is null)
            return;
        // Asked again at the click, so the answer rests on the role's present state and not on
        // what was last painted.
        Obstacle obstacle = Meridians.FindObstacle(_skill);
        switch (obstacle)
        {
            case Obstacle.None:
                Skills.OnLogicPassiveSkillUpgrade(_skill.id);
                break;
            case Obstacle.SkillPoints:
                SystemPrompt.ShowMsgBox(strContent: TextManager.GetUIString("SkillPanel_MixFail01"), style: PromptType.Style.CANCEL_OK,
                    funOk: static _ => OfferMedicine(), sureText: TextManager.GetUIString("SkillPanel_PromtLevel") ?? "");
                break;
            case Obstacle.Copper:
                // Relies on FindObstacle reporting Copper only while there is a next level.
                PassiveSkillLvUpTemplate next = Meridians.NextLevel(_skill)!;
                ObjectManager.mRole!.Get<Purse>().HaveEnoughMoney(
                    (CapitalType)next.capitalType, next.capitalAmount, jumpTo: true, showTip: true);
                break;
            case Obstacle.RoleLevel or Obstacle.PrecedingSkill or Obstacle.Gold:
                // The obstacle's number is part of the text key, so renumbering the enum would
                // pick other messages.
                SystemText.ShowMsgTips(TextManager.GetSysString($"sys_info_ps_upgrade_failed{(int)obstacle}"), PromptType.Style.FAILED);
                break;
        }
    }

    private static void OfferMedicine()
    {
        // At the last level more medicine can't be used, so a tip replaces the window.
        if (Meridians.IsAtLastLevel)
            ShowTipText("MeridianLevelMax");
        else
            UIManager.CreatePanel<SkillUsePanel>();
    }
}
