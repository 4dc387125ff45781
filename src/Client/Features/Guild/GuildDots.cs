/*
 * Decides when the red dots about the guild appear. Each class is a node below the parent that its
 * RedDot attribute names; the dot for skills hangs below the skills' dot, the others belong to the
 * guild's. SetListeners names the changes after which a dot is worked out again, and ShouldShow
 * gives the answer from the current data. The two must match: a condition in ShouldShow without a
 * listener for its data would leave the dot out of date.
 */
using Orrin.Client.App;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Guild;

/// <summary>The parent of the dots for the guild's window.</summary>
[RedDot(typeof(RoleRedPointTipper), 6)]
public sealed class GuildRedPointTipper() : RPTTreeNode(Kind.GuildRedPointTipper, FuncType.Guild);

/// <summary>The day's donation is still to be made.</summary>
[RedDot(typeof(GuildRedPointTipper), 0)]
public sealed class GuildNDRedPointTipper() : RPTTreeNode(Kind.GuildNDRedPointTipper, FuncType.Guild, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        // The guild's name is watched because IsJionGuild derives membership from it.
        UpdateOn(role.Changes(ObjPropDefine.PropGuildName));
        UpdateOn(role.Changes(ObjPropDefine.GuildDonateTimes));
    }

    /// <summary>
    /// The property counts donations, so 0 means none yet. A missing property also reads as 0 and
    /// shows the dot.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) => role.IsJionGuild() && role.IntOf(ObjPropDefine.GuildDonateTimes, 0) == 0;
}

/// <summary>Today's gift can be collected.</summary>
[RedDot(typeof(GuildRedPointTipper), 1)]
public sealed class GuildWelfareRedPointTipper() : RPTTreeNode(Kind.GuildWelfareRedPointTipper, FuncType.Guild, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Changes(ObjPropDefine.PropGuildName));
        UpdateOn(role.Changes(ObjPropDefine.PropGuildWelfare));
    }

    /// <summary>
    /// As with donations, 0 or a missing value means that the gift hasn't been collected.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) => role.IsJionGuild() && role.IntOf(ObjPropDefine.PropGuildWelfare, 0) == 0;
}

/// <summary>Officers have open applications to decide on. The master also gets a button for them in the main window.</summary>
[RedDot(typeof(GuildRedPointTipper), 2)]
public sealed class GuildApplyRedPointTipper() : RPTTreeNode(funcType: FuncType.Guild)
{
    /// <summary>
    /// The last news about applicants, kept here because ShouldShow has no role property to read it
    /// from.
    /// </summary>
    private bool _hasApplicants;

    protected override void SetListeners(CRoleObject role)
    {
        role.Get<GuildLife>().guildRedPointApplyCallBack.Add(this, OnApplicants);
        // Leaving the guild makes its applications irrelevant, so this acts as if the server had
        // reported none. Joining one changes nothing until news arrives.
        role.Changes(ObjPropDefine.PropGuildName).Add(this, _ =>
        {
            if (!role.IsJionGuild())
                OnApplicants(0);
        });
    }

    protected override bool ShouldShow(CRoleObject role) => _hasApplicants;

    /// <summary>
    /// Only 1 means open applications. The dot follows this alone, while the button in the main
    /// window also requires the role to be the guild's master at this moment.
    /// </summary>
    private void OnApplicants(int state)
    {
        _hasApplicants = state == 1;
        PlayerMainPanel.Get<NpcButtons>()?.SetFastBtnState("GuildApply",
            _hasApplicants && ObjectManager.mRole?.miGuildPosition == (int)GuildPosition.MASTER);
        // The flag is a plain field that no listener watches, so the dot must be told.
        ForceRefresh();
    }
}

/// <summary>The guild's shop has a higher level than when the player last saw it.</summary>
[RedDot(typeof(GuildRedPointTipper), 3)]
public sealed class GuildBuildRedPointTipper() : RPTTreeNode(Kind.GuildBuildRedPointTipper, FuncType.Guild, addsPower: true)
{
    private static int LevelOf(CRoleObject role) => role.Get<GuildLife>().LevelOf(GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN);

    /// <summary>Call this when the player sees the shop.</summary>
    public static void MarkSeen(CRoleObject role)
    {
        // Saving must come before the refresh, which compares with the saved level. With 3 saved
        // and the shop at 4 the dot shows; after saving, 4 < 4 is false and it goes. The level is
        // saved under the role's name, so each role has its own.
        Config.SaveGuildShopLevel(role.Name, LevelOf(role));
        RedPointTiperManager.GetRedPointTipper(Kind.GuildBuildRedPointTipper)?.ForceRefresh();
    }

    protected override void SetListeners(CRoleObject role)
    {
        // Upgrades of other buildings can't change the result and are filtered out.
        UpdateOn(role.Get<GuildLife>().guildBuildLevelUpCallback,
            static building => building == GuildBuildingType.BUILD_BUILDING_TYPE_SHANG_DIAN);
        UpdateOn(role.Get<GuildLife>().guildBuildInfoCallBack);
    }

    protected override bool ShouldShow(CRoleObject role) => Config.GetGuildShopLevel(role.Name) < LevelOf(role);
}

/// <summary>The player can learn one of the guild's skills now.</summary>
[RedDot(typeof(SkillRedPointTipper), 2)]
public sealed class GuildSkillRedPointTipper() : RPTTreeNode(Kind.GuildSkillRedPointTipper, FuncType.Guild, addsPower: true)
{
    /// <summary>Whether the player can learn the skill's next level.</summary>
    public static bool CanLearn(CRoleObject role, int skill)
    {
        var guild = role.Get<GuildLife>();
        // The level that the player has, as opposed to the level that the guild has reached for
        // this skill.
        int learned = role.Get<Skills>().passiveSkillRecordData.IsActiveGuildSkill($"{skill}");
        var levels = TemplateManager.GetTemplateData<GuildSkillLevelData>();
        // The guild must be ahead of the player; without information about the skill the
        // comparison with null is false. At level 3 a row for level 4 must exist, but the price
        // stands in the row for level 3. ConsumeItem is empty or has the form item:count, so "a:5"
        // needs five of item "a", and any other form counts as not affordable. Consume is paid in
        // guild contribution, Consume1 in copper.
        return role.IsJionGuild() && guild.CheckSkillUnLock(skill) && guild.GetGuildSkillInfo(skill)?.skillLevel > learned
            && levels?.GetGuildSkillLevelTpl(skill, learned + 1) is not null && levels.GetGuildSkillLevelTpl(skill, learned) is { } step
            && (step.ConsumeItem.Length == 0
                || (step.ConsumeItem.Split(':') is [var item, var count]
                    && Items.GetPackItemCountByItemId(item) >= UtilTools.IntParse(count)))
            && role.Get<Purse>().moneyData.MGuildContribute >= step.Consume && role.Get<Purse>().moneyData.MCopper >= step.Consume1;
    }

    protected override void SetListeners(CRoleObject role)
    {
        // Each listener below covers a condition of CanLearn: the guild's buildings and skills,
        // both currencies, the player's own skills and the items in the pack.
        var guild = role.Get<GuildLife>();
        UpdateOn(guild.guildBuildInfoCallBack);
        UpdateOn(guild.guildBuildLevelUpCallback, static building => building == GuildBuildingType.BUILD_BUILDING_TYPE_SHU_YUAN);
        UpdateOn(guild.guildSkillListCallBack);
        UpdateOn(guild.guildSkillLevelUpCallback);
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_GUILD_CURRENCY));
        UpdateOn(role.Get<Purse>().moneyData.Amounts(CapitalType.CAPITAL_COPPER));
        UpdateOn(role.Get<Skills>().passiveSkillRecordData.guildSkillUpgrade);
        // ConsumeItem begins with the item's id, hence the comparison with its start. A match only
        // causes a new check; CanLearn then decides.
        UpdateOnItems(static item => (TemplateManager.GetTemplateData<GuildSkillLevelData>()?.GetAll() ?? [])
            .Any(step => step.ConsumeItem.StartsWith(item.strID, StringComparison.Ordinal)));
    }

    /// <summary>
    /// One skill that can be learned is enough, and the search stops there. Without the skill table
    /// there is no dot.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) =>
        (TemplateManager.GetTemplateData<GuildSkillInfoData>()?.GetAll() ?? []).Any(row => CanLearn(role, row.SkillID));
}
