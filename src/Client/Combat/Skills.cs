using Orrin.Client.Messages;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Combat;

/// <summary>The player's skills and buffs: those that a role of his job can learn, those that it has, and those that it has ready beside them.</summary>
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

    public bool IsMainRoleSkill(string id) => id == CRoleObject.HP_SKILL_ID || GetSkillInfo(id) != null;

    private static void ShowCoolDown(RecordNews<int, SkillCDRecordItem> news)
    {
        if (news.Mode != RecordMode.REMOVE && news.Item.GetSkillCd() is > 0 and var left)
            SkillControl.Keys.FreezeKey(news.Key, left);
    }

    private void OnMsgResetPassiveSkill(MessageValues read) => Unbuilt.Here();
}
