/*
 * Lists the guild's skills and shows the chosen one with its effect, its next level and what the
 * study of that level needs. Opening registers the callbacks and requests the skills; ShowSkills
 * merges the guild's entries with the templates, keeps or replaces the choice and draws both
 * sides. A click on a row comes back through Choose, which redraws the list and the details. Two
 * kinds of progress meet here: the page's button starts or stops the guild's study, while the
 * button in a row raises the player's own level.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.GuildSkillState;

namespace Orrin.Client.Features.Guild;

/// <summary>The skills of the academy, and up to which level members can learn them. Officers start the study of the next level.</summary>
[Page(typeof(GuildPanel), GuildPanel.SubUIType.SKill, IsBox = true, NodePath = "SubPanels/SkillPanel")]
public sealed class SubGuildSkillPanel : GuildPage
{
    /// <summary>
    /// The level of a skill for which neither the guild nor the config table gives one.
    /// </summary>
    private const int DefaultLevel = 10;

    private GuildSkillUnit[] _skills = [];
    /// <summary>
    /// A skill id rather than a position in _skills, so it survives a refill. 0 while there are no
    /// skills.
    /// </summary>
    private int _chosen;

    private static int AcademyLevel => Guild.LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN);

    protected override void OnInit()
    {
        BindClosing();
        CreateRowPool<GuildSkillItem>(Need("GuildSkillItem"));
        BindButton("btnFunc", Study);
    }

    protected override void OnRole(CRoleObject role)
    {
        var guild = role.Get<GuildLife>();
        guild.guildSkillListCallBack.Add(this, ShowSkills);
        guild.guildSkillLevelUpCallback.Add(this, ShowSkills);
        guild.guildNumInfoCallBack.Add(this, _ => ShowChosen());
        // The rows show the price of the player's next level, so learning a skill has to refresh
        // the list as well as the details.
        role.Get<Skills>().passiveSkillRecordData.guildSkillUpgrade.Add(this, _ => Choose(_chosen));
        Need("Right").Active = _skills.Length > 0;
        GuildLife.OnLogicRequestGuildSkills();
    }

    protected override void OnHide()
    {
        (_skills, _chosen) = ([], 0);
        LoopScrollManager.Clear(Need<RecyclingList>("Skills"));
    }

    private static GuildSkillLevelTpl? LevelRow(GuildSkillUnit skill, int level) =>
        TemplateManager.GetTemplateData<GuildSkillLevelData>()?.GetGuildSkillLevelTpl(skill.skillID, level);

    private static string Effect(GuildSkillLevelTpl row) => UtilTools.SkillDesc(row.Desc, $"{row.SkillID}_{row.Level}");

    private void ShowSkills(GuildLife guild)
    {
        if (!IsOpened)
            return;
        // The templates decide which skills appear and in what order. A skill that the guild has
        // no entry for gets a new unit at its InitLevel.
        _skills = [.. (TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetAll() ?? [])
            .Select(row => guild.GetGuildSkillInfo(row.SkillID) ?? new()
            {
                skillID = row.SkillID, skillLevel = TemplateManager.GetTemplateData<GuildSkillConfigData>()?.GetTpl(row.SkillID)?.InitLevel
                    ?? DefaultLevel,
            })];
        if (!Array.Exists(_skills, skill => skill.skillID == _chosen))
            _chosen = _skills.FirstOrDefault()?.skillID ?? 0;
        ShowRowsFromStart<GuildSkillItem>(Need<RecyclingList>("Skills"), _skills.Length, (row, index) =>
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
        if (!IsOpened || Array.Find(_skills, skill => skill.skillID == _chosen) is not { GetTpl: { } info } skill)
            return;
        Need("Right").Active = true;
        if (LevelRow(skill, skill.skillLevel) is not { } current)
        {
            LogSystem.Log("curLevelTpl is Null");
            return;
        }
        var next = LevelRow(skill, skill.skillLevel + 1);
        Need<UISprite>("skillIcon").spriteName = info.Icon;
        Need<Text>("textName").Content = TextManager.GetNameString($"{skill.skillID}_Name") ?? "";
        Need<Text>("textLevel").Content = $"Lv.{skill.skillLevel}";
        Need<Text>("textCurDesc").Content = Effect(current);
        Need<Text>("textNextLevel").Content = next is null
            ? TextManager.GetUIString("RolePanel_TipMax") ?? ""
            : $"Lv.{skill.skillLevel + 1}";
        Need<Text>("textNextDesc").Content = next is null ? "" : Effect(next);
        ShowNeeds(skill, info, hasNext: next != null);
        ShowStudy(skill, info, hasNext: next != null);
    }

    private void ShowNeeds(GuildSkillUnit skill, GuildSkillInfoTpl info, bool hasNext)
    {
        bool isUnlocked = AcademyLevel >= info.UnLockGuildLevel;
        // The study table is read at the level to be reached: a skill at level 12 looks up 13.
        var study = TemplateManager.GetTemplateData<GuildSkillStudyData>()?.GetTpl(info.SkillType, skill.skillLevel + 1);
        int cost = TemplateManager.GetTemplateData<GuildSkillConfigData>()?.GetTpl(skill.skillID)?.StartStudyCost ?? 0;
        string nothing = TextManager.GetUIString("GuildEmpty") ?? "";
        // A locked skill with a next level shows only the academy level that unlocks it. An
        // unlocked one shows the capital and the academy level for its study. At the highest level
        // those two lines stay, but say that nothing is needed.
        Need("Consume1").Active = Need("Consume2").Active = isUnlocked || !hasNext;
        Need("Consume3").Active = hasNext && !isUnlocked;
        Need<Text>("textConsume1").Content = hasNext && study != null
            ? UtilTools.BuildConsumeStringRed(Guild.guildInfo.guildCapital, cost)
            : nothing;
        Need<Text>("textConsume2").Content = hasNext && study != null
            ? UtilTools.FormatWith(
                TextManager.GetUIString("CityLevelText"), UtilTools.BuildConsumeStringRed(AcademyLevel, study.ShuYuanLevel))
            : nothing;
        Need<Text>("textConsume3").Content = LabelTool.RedString(
            UtilTools.FormatWith(TextManager.GetUIString("CityLevelText"), info.UnLockGuildLevel));
    }

    private void ShowStudy(GuildSkillUnit skill, GuildSkillInfoTpl info, bool hasNext)
    {
        var studies = TemplateManager.GetTemplateData<GuildSkillStudyData>();
        int needed = studies?.GetExp(info.SkillType, skill.skillLevel) ?? 0;
        bool isUnlocked = AcademyLevel >= info.UnLockGuildLevel, isIdle = skill.state == GUILD_PUB_SKILL_STUDY_STATE_CAN_STUDY;
        // A missing study row gives a null level, and a comparison with null is false, so the
        // button is hidden then too.
        Need("btnFunc").Active = hasNext && isUnlocked
            && studies?.GetTpl(info.SkillType, skill.skillLevel + 1)?.ShuYuanLevel <= AcademyLevel;
        // Visible once a study has begun, so also while it is stopped.
        Need("Progress").Active = hasNext && isUnlocked && !isIdle && needed > 0;
        // The cast makes this a fraction: 30 of 120 gives 0.25, where whole numbers would give 0.
        // If no experience is needed, the bar stays at 0 instead of dividing by zero.
        Need<Slider>("imagePrograss").Value = needed > 0 ? (float)skill.skillExp / needed : 0;
        BindTextFormat(Need<Text>("textPrograss"), "GuildSkillMinutes", skill.skillExp, needed);
        BindText("textState", !hasNext ? "RolePanel_TipMax" : isIdle || !isUnlocked ? "GuildCurSkill1" : "GuildCurSkill");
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
        // Only a running study is stopped; in any other state the same request starts or continues
        // it.
        if (Guild.IsOfficer)
            GuildLife.OnLogicOperateGuildSkill(skill.skillID, stops: skill.state == GUILD_PUB_SKILL_STUDY_STATE_STUDYING);
        else
            GuildLife.ShowNotice("GuildPositionLow");
    }
}

/// <summary>
/// One row of the skill list. It shows the guild's level of the skill, but its learn button and its
/// price concern the player's own level.
/// </summary>
[Layout("SubGuildSkillPanel/GuildSkillItem")]
public sealed class GuildSkillItem : SubPanelLogic
{
    public void Show(GuildSkillUnit skill, bool isChosen, Action<int> choose)
    {
        Open();
        if (skill.GetTpl is not { } info)
            return;
        // Without a role the left side is null and the comparison false, so the skill counts as
        // locked. The learn button keeps this result until the row is shown again.
        bool isUnlocked =
            ObjectManager.mRole?.Get<GuildLife>().LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN) >= info.UnLockGuildLevel;
        Need<UISprite>("imageIcon").spriteName = info.Icon;
        Need<Text>("textSkillName").Content = TextManager.GetNameString($"{skill.skillID}_Name") ?? "";
        Need<Text>("textSkillLevel").Content = $"Lv.{skill.skillLevel}";
        BindText("textDesc", info.SkillDesc);
        ShowPrice(skill.skillID);
        Need("lockGo").Active = !isUnlocked;
        Need("selectGo").Active = isChosen;
        BindButton(Node.GetComponent<Button>()!, () => choose(skill.skillID), ButtonAniType.none, isClear: true);
        BindButton(Need<Button>("btnLearn"), () =>
        {
            if (isUnlocked)
                GuildLife.OnLogicUpgradeGuildSkills(skill.skillID);
            else
                GuildLife.ShowNotice("GuildSkillLearnTip", info.UnLockGuildLevel);
        }, coolTime: 0.5f);
    }

    /// <summary>The price of the player's own next level.</summary>
    private void ShowPrice(int skill)
    {
        var levels = TemplateManager.GetTemplateData<GuildSkillLevelData>();
        int level = ObjectManager.mRole?.Get<Skills>().passiveSkillRecordData.IsActiveGuildSkill($"{skill}") ?? 0;
        // The price is blank if the player's level has no row or is the last one.
        if (levels?.GetGuildSkillLevelTpl(skill, level) is not { } current || levels.GetGuildSkillLevelTpl(skill, level + 1) is null)
        {
            Need<Text>("textPrice").Content = "";
            return;
        }
        // The row of the current level holds the cost of leaving it: at level 3 the text names
        // level 4 with the amounts of row 3.
        string price = UtilTools.FormatWith(
            TextManager.GetUIString("GuildSkillPrice"), level + 1, $"{current.Consume1:N0}", $"{current.Consume:N0}");
        // The item is added only if the text splits into exactly an id and a count, as in
        // "1001:5", and the item is known.
        if (current.ConsumeItem.Split(':') is [var id, var count] && UtilsProp.GetItemInfo(id, 0) is { } item)
            price += $", {UtilsProp.GetColorName(item)} ×{count}";
        Need<Text>("textPrice").Content = price;
    }
}
