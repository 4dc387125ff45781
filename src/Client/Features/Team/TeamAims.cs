using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Chat;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team;

/// <summary>The targets of teams: activities, some of them with several zones.</summary>
public sealed class TeamAims : RoleFeature
{
    private const int LevelWithoutTarget = 80;

    private static TplTeamType[] All => TemplateManager.GetTemplateData<TeamTypeData>()?.data ?? [];

    public static TplTeamType? Find(int id) => TemplateManager.GetTemplateData<TeamTypeData>()?.Find(id);

    public static List<int> GetTotalType() => [.. All.Select(static target => target.Type).Distinct()];

    /// <summary>Posts in a chat channel that the player's team looks for members. The level limit is at least that of the target.</summary>
    public static void Recruit(TplTeamType target, int minLevel, ChatType channel) => ChatModule.AddTeamChat(
        UtilTools.FormatWith(TextManager.GetUIString(target.Award), TextManager.GetUIString(target.Name),
            Math.Max(minLevel, target.LimitLevel))
            + " {0}", channel);

    /// <summary>The zones on a tab of the zone window.</summary>
    public static List<TplTeamType> GetTeamZone(int type) => [.. All.Where(target => target.IsTeamZone == 1 && target.SecretType == type)];

    public static TplTeamType? GetTeamTypeByObjectId(int id) => Array.Find(All, target => target.ObjectID == id);

    public static bool IsOpenToday(TplTeamType data) => data.OpenDay.Contains($"{(int)UtilTools.GetLocalDataTime().DayOfWeek}");

    public static bool IsNormalTeamZone(TplTeamType? zone) =>
        zone?.Type is (int)TeamPanel.TeamType.TeamSecret or (int)TeamPanel.TeamType.TeamPartner or (int)TeamPanel.TeamType.TeamMarker;

    /// <summary>Elite zones cost a ticket.</summary>
    public static bool IsEliteTeamZone(TplTeamType? zone) => zone?.Type == (int)TeamPanel.TeamType.TeamBianstone;

    /// <summary>The targets that are open to the role today.</summary>
    public List<TplTeamType> GetOpenTeamZoneByType(int type) =>
        [.. All.Where(target => target.Type == type && IsOpenToday(target) && target.LimitLevel <= Role.mLevel
            && !DailyActivities.LacksGuild(TemplateManager.GetTemplateData<ActivityData>()?.Find(target.ActivityID)))];

    public bool TeamLimitLevel(int type) =>
        Role.mLevel >= GetOpenTeamZoneByType(type).Select(static target => target.LimitLevel).DefaultIfEmpty(LevelWithoutTarget).Min();

    /// <summary>The zone that suits the role best; null without any.</summary>
    /// <param name="list">Sorted by level.</param>
    public TplTeamType? GetRecommendData(IReadOnlyList<TplTeamType> list) => list is []
        ? null
        : list.FirstOrDefault(zone => zone.LimitLevel == Role.mLevel && list[^1].LimitLevel > Role.mLevel)
            ?? list.LastOrDefault(zone => zone.LimitLevel <= Role.mLevel) ?? list[0];
}
