using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Chat;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Team;

/// <summary>What teams can set out for: kinds of ventures, some of them with several places.</summary>
public sealed class TeamAims : RoleFeature
{
    private const int NoPlaceOpen = 80;

    private static TplTeamType[] All => TemplateManager.GetTemplateData<TeamTypeData>()?.data ?? [];

    public static TplTeamType? Find(int id) => TemplateManager.GetTemplateData<TeamTypeData>()?.Find(id);

    public static List<int> GetTotalType() => [.. All.Select(static aim => aim.Type).Distinct()];

    /// <summary>
    /// Tells a channel of the chat for what the player's team looks for members. Nobody shall come who may not go there.
    /// </summary>
    public static void CallFor(TplTeamType aim, int lowestLevel, ChatType channel) => ChatModule.AddTeamChat(
        UtilTools.FormatWith(TextManager.GetUIString(aim.Award), TextManager.GetUIString(aim.Name), Math.Max(lowestLevel, aim.LimitLevel))
            + " {0}", channel);

    /// <summary>The zones of a family.</summary>
    public static List<TplTeamType> GetTeamZone(int type) => [.. All.Where(aim => aim.IsTeamZone == 1 && aim.SecretType == type)];

    public static TplTeamType? GetTeamTypeByObjectId(int id) => Array.Find(All, aim => aim.ObjectID == id);

    public static bool IsOpenToday(TplTeamType data) => data.OpenDay.Contains($"{(int)UtilTools.GetLocalDataTime().DayOfWeek}");

    public static bool IsNormalTeamZone(TplTeamType? zone) =>
        zone?.Type is (int)TeamPanel.TeamType.TeamSecret or (int)TeamPanel.TeamType.TeamPartner or (int)TeamPanel.TeamType.TeamMarker;

    /// <summary>Those cost a ticket.</summary>
    public static bool IsEliteTeamZone(TplTeamType? zone) => zone?.Type == (int)TeamPanel.TeamType.TeamBianstone;

    /// <summary>What the role can set out for today.</summary>
    public List<TplTeamType> GetOpenTeamZoneByType(int type) =>
        [.. All.Where(aim => aim.Type == type && IsOpenToday(aim) && aim.LimitLevel <= Role.mLevel
            && !DailyActivities.LacksGuild(TemplateManager.GetTemplateData<ActivityData>()?.Find(aim.ActivityID)))];

    public bool TeamLimitLevel(int type) =>
        Role.mLevel >= GetOpenTeamZoneByType(type).Select(static aim => aim.LimitLevel).DefaultIfEmpty(NoPlaceOpen).Min();

    /// <summary>The zone that suits the role best; null without any.</summary>
    /// <param name="list">By their levels.</param>
    public TplTeamType? GetRecommendData(IReadOnlyList<TplTeamType> list) => list is []
        ? null
        : list.FirstOrDefault(zone => zone.LimitLevel == Role.mLevel && list[^1].LimitLevel > Role.mLevel)
            ?? list.LastOrDefault(zone => zone.LimitLevel <= Role.mLevel) ?? list[0];
}
