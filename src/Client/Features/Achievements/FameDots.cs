/*
 * Decides when the dots for achievements, titles, rank and the nation's weekly quest are shown.
 * The classes form a tree through their RedDot attributes, and those with a condition pair
 * SetListeners, which names the data to watch, with ShouldShow, which computes the answer from the
 * role's current data. The two must stay in step: a value that ShouldShow reads without a matching
 * listener can change and leave the dot as it was.
 */
using Orrin.Client.Features.Money;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Achievements;

/// <summary>The dot for achievements, titles and rank.</summary>
[RedDot(typeof(RoleRedPointTipper), 11)]
public sealed class AchievementRedPointTipper() : RPTTreeNode(Kind.AchievementRedPointTipper, FuncType.Achievement);

/// <summary>Shown while awards for achievements can be taken.</summary>
[RedDot(typeof(AchievementRedPointTipper), 0)]
public sealed class AchieveTabRedPointTipper() : RPTTreeNode(Kind.AchieveTabRedPointTipper, FuncType.Achievement, addsPower: true)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Merits>().achivementTypeRecordData.Changed);

    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<Merits>().achivementTypeRecordData.GetAllData().Values.Any(static group => group.redPointNum > 0);
}

/// <summary>Shown while a title is new.</summary>
[RedDot(typeof(AchievementRedPointTipper), 1)]
public sealed class TitleRedPointTipper() : RPTTreeNode(Kind.TitleRedPointTipper, FuncType.Achievement, addsPower: true)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Merits>().titleRecordData.Changed);
        // The nation selects the list of titles in ShouldShow, so the result can change even if no
        // title row does.
        UpdateOn(role.Changes(ObjPropDefine.PropNation));
    }

    /// <summary>Ignores titles that the window doesn't list.</summary>
    protected override bool ShouldShow(CRoleObject role)
    {
        // A title that isn't owned yields null here and fails the pattern, as does an owned one
        // with another state. Without the title table the chain gives null, and the comparison
        // with true turns that into false.
        var owned = role.Get<Merits>().titleRecordData.GetAllData();
        return TemplateManager.GetTemplateData<TitleListData>()?.GetTitleListByNation(role.Nation)
            .Exists(title => owned.GetValueOrDefault(title.ID) is { stateTitle: 1 }) == true;
    }
}

[RedDot(typeof(AchievementRedPointTipper), 2)]
public sealed class PeerageRedPointTipper() : RPTTreeNode(Kind.PeerageRedPointTipper, FuncType.Peerage, addsPower: true);

/// <summary>Shown while the player can get the next rank.</summary>
[RedDot(typeof(PeerageRedPointTipper), 0)]
public sealed class RoleRankRedPointTipper() : RPTTreeNode(Kind.PeerageRankPointTipper, FuncType.Peerage)
{
    protected override void SetListeners(CRoleObject role)
    {
        UpdateOn(role.Get<Purse>().moneyData.Amounts(MoneyRecordData.CapitalType.CAPITAL_PUBLIC_OFFICE));
        UpdateOn(role.Changes(ObjPropDefine.PropPeerageLevel));
        UpdateOn(role.Changes(ObjPropDefine.PropHighestBattleAbility));
    }

    protected override bool ShouldShow(CRoleObject role)
    {
        // The row of the current level holds the requirements for leaving it; the row above only
        // has to exist. At level 5, row 5 supplies Contrib and HighestBA, and row 6 proves that
        // there is a next rank. Meeting a requirement exactly is enough.
        // PeeragePage.RequestPromotion tests the same conditions, so change both together.
        int level = role.IntOf(ObjPropDefine.PropPeerageLevel, 0);
        return Peerage.GetRankClientByLv(level) is { } rank && Peerage.GetRankClientByLv(level + 1) is not null
            && role.Get<Purse>().moneyData.MArmyContrib >= rank.Contrib && role.maxPower >= rank.HighestBA;
    }
}

/// <summary>Shown while the wage of the day can be taken.</summary>
[RedDot(typeof(PeerageRedPointTipper), 1)]
public sealed class RankDailyWagePiontTipper() : RPTTreeNode(Kind.PeerageWagePointTipper, FuncType.Peerage)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Changes(ObjPropDefine.PropDailyWageID));

    /// <summary>
    /// The property is nonzero while a wage is waiting and becomes 0 once it has been paid.
    /// </summary>
    protected override bool ShouldShow(CRoleObject role) => role.IntOf(ObjPropDefine.PropDailyWageID, 0) != 0;
}

/// <summary>The dot for the player's nation.</summary>
[RedDot(typeof(RoleRedPointTipper), 8)]
public sealed class RankRedPointTipper() : RPTTreeNode(Kind.RankRedPointTipper, FuncType.CampInfo);

/// <summary>Shown while the nation's weekly quest can be handed in.</summary>
[RedDot(typeof(RankRedPointTipper), 0)]
public sealed class WeekTaskRedPointTipper() : RPTTreeNode
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<QuestLog>().taskRecordData.Changed);

    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_WEEK_CAMP).Exists(
            static quest => quest.curProgress == quest.totalProgress);
}
