using Orrin.Client.Combat;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features;

/// <summary>
/// The player's skills and buffs: those that a role of his job can learn, those that it has, and those that it has ready beside them.
/// </summary>
public sealed class Skills : RoleFeature
{
    public readonly PassiveSkillRecordData passiveSkillRecordData = new();
    public readonly SkillCDRecordData skillCDData = new();

    /// <summary>The skills of the mark and of the partner that fights; empty without one.</summary>
    public string MarkSkillID = "";
    public string RoleSkillID = "";

    /// <summary>The skill of an official that is about to be used; -1 for none.</summary>
    public int battleFlag = -1;

    public int SkillPoint => Role.IntOf(ObjPropDefine.PropSkillPoint, 0);

    public override void OnEnter()
    {
        Mirror(Instance.Get<SkillDataView>()!);
        Mirror(Instance.Get<BufferDataView>()!);
        Mirror(passiveSkillRecordData);
        Mirror(skillCDData);
        skillCDData.Changed.Add(this, ShowCoolDown);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SKILL_UPGRADE, OnMsgResetPassiveSkill);
    }

    public override void OnReady() => SkillControl.Reset();

    public PassiveSkill? GetPassivitySkill(int id) => Role.currentData?.passiveSkills.FirstOrDefault(skill => skill.id == id);

    public Skill? GetSkillInfo(string id) => Role.currentData?.skills.FirstOrDefault(skill => skill.oldSkillID == id);

    /// <summary>The skill in a place of the job's list, from 0.</summary>
    public Skill? GetSkillInfo(int index) => Role.currentData?.skills.ElementAtOrDefault(index);

    /// <summary>What the skill's next level costs; null at the last one.</summary>
    public SkillLvUpTemplate? GetSkillUpGradeInfo(SkillDataViewObjectItem skill) => StepTo(skill.skillTpl?.index ?? 0, skill.level + 1);

    /// <param name="index">The skill's place in the job's list, from 1.</param>
    internal static SkillLvUpTemplate? StepTo(int index, int level) =>
        TemplateManager.GetTemplateData<SkillLvUpData>()?.Find($"{index}_{level}");

    /// <param name="spent">What else is to be paid in the same currency.</param>
    public bool CanPay(SkillLvUpTemplate step, long spent = 0) =>
        Role.Get<Purse>().moneyData.SpendableOf((MoneyRecordData.CapitalType)step.capitalType) >= spent + step.capitalAmount;

    /// <summary>Trains a skill by one level.</summary>
    public static void OnLogicSkillUpgrade(string skill) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE,
            MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_UPGRADE_CITTA, skill);

    /// <summary>Trains a skill as far as the money goes.</summary>
    public static void OnLogicSkillUpgradeMax(string skill) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SKILL_UPGRADE,
            MessageDefine.CustomSkillSetupMsg.C2S_ESKILL_UPGRADE_MULTI, skill);

    public static void OnLogicPassiveSkillUpgrade(int skill) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PASSIVE_SKILL_UPGRADE, skill);

    /// <summary>Forgets the skills of the meridians.</summary>
    public static void OnLogicResetPassiveSkill() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RESET_PASSIVE_SKILL);

    /// <summary>Whether it is one of the job's own skills.</summary>
    public bool IsMainSkill(string id) => GetSkillInfo(id) != null;

    /// <summary>The same, with what all jobs know: the sip out of the gourd, and gestures.</summary>
    public bool IsMainRoleSkill(string id) => id == CRoleObject.HP_SKILL_ID || IsMainSkill(id)
        || TemplateManager.GetTemplateData<ActionAnimationData>()?.GetAll().Any(gesture => gesture.actionName == id) == true;

    private static void ShowCoolDown(RecordNews<int, SkillCDRecordItem> news)
    {
        if (news.Mode != RecordMode.REMOVE && news.Item.GetSkillCd() is > 0 and var left)
            SkillControl.Keys.FreezeKey(news.Key, left);
    }

    private void OnMsgResetPassiveSkill(MessageValues read)
    {
        switch ((MessageDefine.CustomSkillSetupMsg)read.Int())
        {
            case MessageDefine.CustomSkillSetupMsg.ESKILL_PASSIVE_SKILL_RESET_SUC:
                passiveSkillRecordData.resetPassiveSkill.Raise(passiveSkillRecordData);
                break;
            case MessageDefine.CustomSkillSetupMsg.ESKILL_SETUP_SKILL_UNLOCKED:
                Announce(read.Text());
                break;
        }
    }

    /// <summary>Tells the player of a new skill, once no cutscene plays.</summary>
    private void Announce(string id)
    {
        if (Instance.Get<SkillDataView>()!.GetSkillById(id) is null || GetSkillInfo(id) is not { } skill)
            return;
        Role.Get<Functions>().FuncOpenQueue.Enqueue(new()
        {
            funcType = FuncActivityPanel.FuncActivityPanelType.SkillPanel,
            skill = skill,
            targetObj = PlayerMainPanel.Get<SkillBar>()?.GetSkillBtnByID(id),
        });
        if (UIManager.GetPanelScript<FuncActivityPanel>() == null && !SequenceControl.isTotlePlaying)
            UIManager.CreatePanel<FuncActivityPanel>();
    }
}
