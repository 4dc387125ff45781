using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildSkillState;

namespace Orrin.Client.Features.Guild;

/// <summary>What the academy teaches, and up to which level. The officers let it study for the next one.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.SKill, IsOver = true, At = "SubPanels/SkillPanel")]
public sealed class SubGuildSkillPanel : GuildPage
{
    private const int UnknownLevel = 10;

    private GuildSkillUnit[] _skills = [];
    private int _chosen;

    private static int Academy => Guild.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN);

    protected override void OnInit()
    {
        BindClosing();
        PoolRows<GuildSkillItem>(Need("GuildSkillItem"));
        BindButton("btnFunc", Study);
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildSkillListCallBack.Add(this, ShowSkills);
        guild.guildSkillLevelUpCallback.Add(this, ShowSkills);
        guild.guildNumInfoCallBack.Add(this, _ => ShowChosen());
        role.Get<Skills>().passiveSkillRecordData.guildSkillUpgrade.Add(this, _ => Choose(_chosen));
        Need("Right").Active = _skills.Length > 0;
        GuildLife.OnLogicRequestGuildSkills();
    }

    protected override void OnHide()
    {
        (_skills, _chosen) = ([], 0);
        LoopScrollManager.Clear(Need<RecyclingList>("Skills"));
    }

    private static GuildSkillLevelTpl? Step(GuildSkillUnit skill, int level) =>
        TemplateManager.GetTemplateData<GuildSkillLevelData>()?.GetGuildSkillLevelTpl(skill.skillID, level);

    private static string Effect(GuildSkillLevelTpl row) => UtilTools.SkillDesc(row.Desc, $"{row.SkillID}_{row.Level}");

    private void ShowSkills(GuildLife guild)
    {
        if (!IsOpened)
            return;
        _skills = [.. (TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetAll() ?? [])
            .Select(row => guild.GetGuildSkillInfo(row.SkillID) ?? new()
            {
                skillID = row.SkillID, skillLevel = TemplateManager.GetTemplateData<GuildSkillConfigData>()?.GetTpl(row.SkillID)?.InitLevel
                    ?? UnknownLevel,
            })];
        if (!Array.Exists(_skills, skill => skill.skillID == _chosen))
            _chosen = _skills.FirstOrDefault()?.skillID ?? 0;
        StartRows<GuildSkillItem>(Need<RecyclingList>("Skills"), _skills.Length, (row, index) =>
            row.Show(_skills[index], _skills[index].skillID == _chosen, Choose));
        ShowChosen();
    }

    private void Choose(int skill)
    {
        _chosen = skill;
        LoopScrollManager.RefreshData(Need<RecyclingList>("Skills"));
        ShowChosen();
    }

    private void ShowChosen()
    {
        if (!IsOpened || Array.Find(_skills, skill => skill.skillID == _chosen) is not { GetTpl: { } about } skill)
            return;
        Need("Right").Active = true;
        if (Step(skill, skill.skillLevel) is not { } now)
        {
            LogSystem.Log("curLevelTpl is Null");
            return;
        }
        var next = Step(skill, skill.skillLevel + 1);
        Need<UISprite>("skillIcon").spriteName = about.Icon;
        Need<Text>("textName").Content = TextManager.GetNameString($"{skill.skillID}_Name") ?? "";
        Need<Text>("textLevel").Content = $"Lv.{skill.skillLevel}";
        Need<Text>("textCurDesc").Content = Effect(now);
        Need<Text>("textNextLevel").Content = next is null
            ? TextManager.GetUIString("RolePanel_TipMax") ?? ""
            : $"Lv.{skill.skillLevel + 1}";
        Need<Text>("textNextDesc").Content = next is null ? "" : Effect(next);
        ShowNeeds(skill, about, hasNext: next != null);
        ShowStudy(skill, about, hasNext: next != null);
    }

    private void ShowNeeds(GuildSkillUnit skill, GuildSkillInfoTpl about, bool hasNext)
    {
        bool isTaught = Academy >= about.UnLockGuildLevel;
        var study = TemplateManager.GetTemplateData<GuildSkillStudyData>()?.GetTpl(about.SkillType, skill.skillLevel + 1);
        int cost = TemplateManager.GetTemplateData<GuildSkillConfigData>()?.GetTpl(skill.skillID)?.StartStudyCost ?? 0;
        string nothing = TextManager.GetUIString("GuildEmpty") ?? "";
        Need("Consume1").Active = Need("Consume2").Active = isTaught || !hasNext;
        Need("Consume3").Active = hasNext && !isTaught;
        Need<Text>("textConsume1").Content = hasNext && study != null
            ? UtilTools.BuildConsumeStringRed(Guild.guildInfo.guildCapital, cost)
            : nothing;
        Need<Text>("textConsume2").Content = hasNext && study != null
            ? UtilTools.FormatWith(TextManager.GetUIString("CityLevelText"), UtilTools.BuildConsumeStringRed(Academy, study.ShuYuanLevel))
            : nothing;
        Need<Text>("textConsume3").Content = LabelTool.RedString(
            UtilTools.FormatWith(TextManager.GetUIString("CityLevelText"), about.UnLockGuildLevel));
    }

    /// <summary>Idle, at it, or put aside.</summary>
    private void ShowStudy(GuildSkillUnit skill, GuildSkillInfoTpl about, bool hasNext)
    {
        var studies = TemplateManager.GetTemplateData<GuildSkillStudyData>();
        int needed = studies?.GetExp(about.SkillType, skill.skillLevel) ?? 0;
        bool isTaught = Academy >= about.UnLockGuildLevel, isIdle = skill.state == GUILD_PUB_SKILL_STUDY_STATE_CAN_STUDY;
        Need("btnFunc").Active = hasNext && isTaught && studies?.GetTpl(about.SkillType, skill.skillLevel + 1)?.ShuYuanLevel <= Academy;
        Need("Progress").Active = hasNext && isTaught && !isIdle && needed > 0;
        Need<Slider>("imagePrograss").Value = needed > 0 ? (float)skill.skillExp / needed : 0;
        BindTextFormat(Need<Text>("textPrograss"), "GuildSkillMinutes", skill.skillExp, needed);
        BindText("textState", !hasNext ? "RolePanel_TipMax" : isIdle || !isTaught ? "GuildCurSkill1" : "GuildCurSkill");
        BindText("textFunc", skill.state switch
        {
            GUILD_PUB_SKILL_STUDY_STATE_STUDYING => "GuildCancelBuild",
            GUILD_PUB_SKILL_STUDY_STATE_STOP => "GuildSkillContinue",
            _ => "GuildSkillLearn",
        });
    }

    private void Study()
    {
        if (Array.Find(_skills, skill => skill.skillID == _chosen) is not { } skill)
            return;
        if (Guild.IsOfficer)
            GuildLife.OnLogicOperateGuildSkill(skill.skillID, stops: skill.state == GUILD_PUB_SKILL_STUDY_STATE_STUDYING);
        else
            GuildLife.Tell("GuildPositionLow");
    }
}

/// <summary>A skill in the list.</summary>
[Layout("SubGuildSkillPanel/GuildSkillItem")]
public sealed class GuildSkillItem : SubPanelLogic
{
    public void Show(GuildSkillUnit skill, bool isChosen, Action<int> choose)
    {
        Open();
        if (skill.GetTpl is not { } about)
            return;
        bool isTaught =
            ObjectManager.mRole?.Get<GuildLife>().LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN) >= about.UnLockGuildLevel;
        Need<UISprite>("imageIcon").spriteName = about.Icon;
        Need<Text>("textSkillName").Content = TextManager.GetNameString($"{skill.skillID}_Name") ?? "";
        Need<Text>("textSkillLevel").Content = $"Lv.{skill.skillLevel}";
        BindText("textDesc", about.SkillDesc);
        ShowPrice(skill.skillID);
        Need("lockGo").Active = !isTaught;
        Need("selectGo").Active = isChosen;
        BindButton(Node.GetComponent<Button>()!, () => choose(skill.skillID), ButtonAniType.none, isClear: true);
        BindButton(Need<Button>("btnLearn"), () =>
        {
            if (isTaught)
                GuildLife.OnLogicUpgradeGuildSkills(skill.skillID);
            else
                GuildLife.Tell("GuildSkillLearnTip", about.UnLockGuildLevel);
        }, coolTime: 0.5f);
    }

    /// <summary>What the player pays for his own next level.</summary>
    private void ShowPrice(int skill)
    {
        var steps = TemplateManager.GetTemplateData<GuildSkillLevelData>();
        int level = ObjectManager.mRole?.Get<Skills>().passiveSkillRecordData.IsActiveGuildSkill($"{skill}") ?? 0;
        if (steps?.GetGuildSkillLevelTpl(skill, level) is not { } now || steps.GetGuildSkillLevelTpl(skill, level + 1) is null)
        {
            Need<Text>("textPrice").Content = "";
            return;
        }
        string price = UtilTools.FormatWith(
            TextManager.GetUIString("GuildSkillPrice"), level + 1, $"{now.Consume1:N0}", $"{now.Consume:N0}");
        if (now.ConsumeItem.Split(':') is [var id, var count] && UtilsProp.GetItemInfo(id, 0) is { } thing)
            price += $", {UtilsProp.GetColorName(thing)} ×{count}";
        Need<Text>("textPrice").Content = price;
    }
}
