using Orrin.Client.Combat;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>The player's skills and buffs: the skills of the career, the learned ones, and those of the role's mark and partner.</summary>
public sealed class Skills : RoleFeature
{
    public readonly PassiveSkillRecordData passiveSkillRecordData = new();
    public readonly SkillCDRecordData skillCDData = new();

    public string MarkSkillID = "";

    /// <summary>The skill of the partner that fights beside the role.</summary>
    public string RoleSkillID = "";

    /// <summary>The id of the building that a king has selected for a skill; -1 for none.</summary>
    public int battleFlag = -1;

    public int SkillPoint => Role.IntOf(ObjPropDefine.PropSkillPoint, 0);

    public override void OnEnter()
    {
        Mirror(Instance.Get<SkillDataView>()!);
        Mirror(Instance.Get<BufferDataView>()!);
        Mirror(passiveSkillRecordData);
        Mirror(skillCDData);
        skillCDData.Changed.Add(this, ShowCooldown);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SKILL_UPGRADE, OnMsgResetPassiveSkill);
    }

    public override void OnReady() => SkillControl.Reset();

    public PassiveSkill? GetPassivitySkill(int id) => Role.currentData?.passiveSkills.FirstOrDefault(skill => skill.id == id);

    public Skill? GetSkillInfo(string id) => Role.currentData?.skills.FirstOrDefault(skill => skill.oldSkillID == id);

    /// <summary>The skill at an index of the career's list, from 0.</summary>
    public Skill? GetSkillInfo(int index) => Role.currentData?.skills.ElementAtOrDefault(index);

    /// <summary>What the skill's next level costs; null if there is none.</summary>
    public SkillLvUpTemplate? GetSkillUpGradeInfo(SkillDataViewObjectItem skill) => UpgradeTo(skill.skillTpl?.index ?? 0, skill.level + 1);

    /// <param name="index">The skill's index in the career's list, from 1.</param>
    internal static SkillLvUpTemplate? UpgradeTo(int index, int level) =>
        TemplateManager.GetTemplateData<SkillLvUpData>()?.Find($"{index}_{level}");

    /// <param name="spent">The cost of other upgrades in the same currency that are paid first.</param>
    public bool CanPay(SkillLvUpTemplate upgrade, long spent = 0) =>
        Role.Get<Purse>().moneyData.SpendableOf((MoneyRecordData.CapitalType)upgrade.capitalType) >= spent + upgrade.capitalAmount;

    /// <summary>Trains a skill by one level.</summary>
    public static void OnLogicSkillUpgrade(string skill) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE,
            MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_UPGRADE_CITTA, skill);

    /// <summary>Trains a skill as far as the money and the role's level allow. The local server trains all skills instead.</summary>
    public static void OnLogicSkillUpgradeMax(string skill) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE,
            MessageDefine.CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI, skill);

    public static void OnLogicPassiveSkillUpgrade(int skill) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PASSIVE_SKILL_UPGRADE, skill);

    /// <summary>Resets the skills of all meridians.</summary>
    public static void OnLogicResetPassiveSkill() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RESET_PASSIVE_SKILL);

    /// <summary>Whether a skill belongs to the role's career.</summary>
    public bool IsMainSkill(string id) => GetSkillInfo(id) != null;

    /// <summary>Whether a skill belongs to the role's career or to all, such as the drink from the gourd and the gestures.</summary>
    public bool IsMainRoleSkill(string id) => id == CRoleObject.HP_SKILL_ID || IsMainSkill(id)
        || TemplateManager.GetTemplateData<ActionAnimationData>()?.GetAll().Any(gesture => gesture.actionName == id) == true;

    private static void ShowCooldown(RecordChange<int, SkillCDRecordItem> news)
    {
        if (news.Mode != RecordMode.REMOVE && news.Item.GetSkillCd() is > 0 and var remaining)
            SkillControl.Keys.FreezeKey(news.Key, remaining);
    }

    private void OnMsgResetPassiveSkill(MessageValues message)
    {
        switch ((MessageDefine.CustomSkillSetupMsg)message.Int())
        {
            case MessageDefine.CustomSkillSetupMsg.ESKILL_PASSIVE_SKILL_RESET_SUC:
                passiveSkillRecordData.resetPassiveSkill.Raise(passiveSkillRecordData);
                break;
            case MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_SKILL_UNLOCKED:
                ShowNewSkill(message.Text());
                break;
        }
    }

    /// <summary>Shows a new skill to the player, after any running cutscene.</summary>
    private void ShowNewSkill(string id)
    {
        if (Instance.Get<SkillDataView>()!.GetSkillById(id) is null || GetSkillInfo(id) is not { } skill)
            return;
        Role.Get<Functions>().Announce(new()
        {
            funcType = FuncActivityPanel.FuncActivityPanelType.SkillPanel,
            skill = skill,
            targetObj = PlayerMainPanel.Get<SkillBar>()?.GetSkillBtnByID(id),
        });
    }
}
