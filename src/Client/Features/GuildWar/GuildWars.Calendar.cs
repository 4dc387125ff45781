using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Guild;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.GuildWar;

// When guilds bid and fight, and how a member gets into his guild's war. All of it is asked of the calendar.
public sealed partial class GuildWars
{
    /// <summary>The auctions in the calendar of activities lead to the map of the war.</summary>
    public static readonly LinkTarget Cities = new("Activity51", static _ => EnterBattleAuction());
    public static readonly LinkTarget Raids = new("Activity52", static _ => EnterBattleAuction());

    private const string OwnWarCall = "CampBattle_CampStartTip2";

    private static readonly WarCalendar s_none = new(new(), new());

    public static WarCalendar Calendar =>
        WarCalendar.Of(TemplateManager.GetTemplateData<CityAuctionData>(), TemplateManager.GetTemplateData<GuildPlunderData>()) ?? s_none;

    private static bool HasCalendar => Calendar != s_none;

    private static DateTime Now => UtilTools.GetLocalDataTime();

    /// <summary>What is auctioned today: see <see cref="WarKind"/>.</summary>
    public int auctionTypeToday => HasCalendar ? (int)Calendar.KindOf(Now) : (int)WarKind.None;

    /// <summary>1 while today's auction runs.</summary>
    public int auctionstate => IsInCityAuctionTime() || IsInPlunderAuctionTime() ? 1 : 0;

    public int warTypeToday => auctionTypeToday;

    /// <summary>0 while today's war runs, or is about to, since its guilds are known.</summary>
    public int warstate =>
        warTypeToday != (int)WarKind.None && auctionstate == 0 && m_dictPlunderTodayData.Values.Any(static war => war.result_plunder == 0)
            ? 0
            : 1;

    public static bool IsBetweenWeekTimes(string startTime, string endTime) => WarCalendar.IsBetweenWeekTimes(startTime, endTime, Now);

    public static bool IsBeforeDayTime(string endTime) => WarCalendar.SecondOfWeek(Now) < WarCalendar.WeekTime(endTime);

    public static bool IsBetweenTimes(string startTime, string endTime) => WarCalendar.IsBetweenTimes(startTime, endTime, Now);

    public static bool isInWeedDays(int weekday, string weekDayString) => WarCalendar.IsInWeekDays((DayOfWeek)weekday, weekDayString);

    public bool IsInCityAuctionTime() => HasCalendar && Calendar.IsAnyAuction(Now);

    public bool IsInCityAuctionTimeByCityId(int cityId) => HasCalendar && Calendar.IsAuction(OrderOf(cityId), Now);

    public bool IsBeforeCityAuctionTimeByCityId(int cityId) =>
        HasCalendar && Calendar.AuctionOf(OrderOf(cityId)) is { Start.Length: > 0 } hours && IsBeforeDayTime(hours.Start);

    public bool IsOccupyTime() => HasCalendar && Calendar.IsAnyWar(Now);

    public bool IsOccupyTimeByCityId(int cityId) => HasCalendar && Calendar.IsWar(OrderOf(cityId), Now);

    public bool IsOccupyAuctionWeekTimes() => HasCalendar && Calendar.IsOccupyWeek(Now);

    public bool IsPlunderWeekTimes() =>
        HasCalendar && IsBetweenWeekTimes(Calendar.Plunder.PlunderStartTimeInWeek, Calendar.Plunder.PlunderEndTimeInWeek);

    public bool IsInPlunderAuctionTime() => HasCalendar && Calendar.IsPlunderAuction(Now);

    public bool IsPlunderTime() => HasCalendar && (Calendar.IsPlunder(1, Now) || Calendar.IsPlunder(2, Now));

    /// <summary>
    /// Whether it is the half of the evening in which cities of that nation are plundered. When that begins, the clock
    /// here may be a second behind.
    /// </summary>
    public static bool IsHalfOf(int nation) => Calendar.IsPlunder(nation, Now.AddSeconds(2));

    /// <summary>On a young server nobody fights for cities yet, whatever the calendar promises.</summary>
    public bool IsPushActivityOpen(ActivityKind kind, DateTime when) => when >= kind switch
    {
        ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE or ActivityKind.DAILY_ACTIVITY_TYPE_AREA_AUCTION => cityAutionOpenTime,
        ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE or ActivityKind.DAILY_ACTIVITY_TYPE_PLUNDER_AUCTION => plunderOpenTime,
        _ => DateTime.MinValue,
    };

    public bool isHaveAuctionRequired() => m_listPlayerAuctionRequestData.Count > 0;

    /// <summary>Tells the player why not.</summary>
    public bool CanEnterPlunderAuctionTime()
    {
        if (!IsInPlunderAuctionTime())
            Tip(HasCalendar && isInWeedDays((int)Now.DayOfWeek, Calendar.Plunder.AuctionOpenWeekDays)
                ? "PlunderNotInAuctionTimeTip"
                : "PlunderAuctionNoDateTip", Calendar.Plunder.AuctionStartTime, Calendar.Plunder.AuctionEndTime);
        return IsInPlunderAuctionTime();
    }

    /// <summary>Whether the raid goes on in which the player has a part: cities of each nation have their own hours.</summary>
    public bool CanEnterPlunderMapNow(bool isAttack)
    {
        if (!Role.IsJionGuild())
            Tip("PlunderNoInGuild");
        else if (!HasCalendar || !isInWeedDays((int)Now.DayOfWeek, Calendar.Plunder.PlunderOpenWeekDays))
            Tip("PlunderNoDateTip");
        else
            return IsHourOf(isAttack);
        return false;
    }

    private bool IsHourOf(bool isAttack) => HasCalendar && Calendar.IsPlunder(Role.Nation == 1 == isAttack ? 2 : 1, Now);

    public static string GetPlunderStartTime(int cityId) => Calendar.PlunderOf(RowOf(cityId)?.Nation ?? 1).Start;

    public static string GetOccupyStartTime(int cityId) =>
        HourOf(RowOf(cityId)?.IsChief == 1 ? Calendar.Cities.occupyStartTime_3 : Calendar.Cities.occupyStartTime_1);

    public static string GetOccupyAuctionStartTime(bool isMain) =>
        HourOf(isMain ? Calendar.Cities.auctionStartTime_3 : Calendar.Cities.auctionStartTime_1);

    public static string GetPlunderAuctionStartTime() => Calendar.Plunder.AuctionStartTime;

    public CCityPlunderHistoryData? GetCityWarTodayByID(int cityId) =>
        warTypeToday == (int)WarKind.None ? null : m_dictPlunderTodayData.GetValueOrDefault(cityId);

    /// <summary>Asks for today's wars.</summary>
    public void RequireUpdateWarList()
    {
        if (IsPlunderWeekTimes())
            OnLogicPlunderWarList();
        else
            RequireUpdateOccupyWarList();
    }

    /// <summary>The player wants to fight for his guild's city.</summary>
    public void RequestEnterOccupy()
    {
        if (!IsOccupyTime())
            Tip("PlunderNotInPlunderTime");
        else if (!Role.IsJionGuild())
            Tip("PlunderNoInGuild");
        else
            TryEnterOccupy(false, FindOccupation()?.cityId ?? 0);
    }

    /// <summary>The same from the calendar of activities. A battle without a war of the player's guild is open to everybody.</summary>
    public void RequestOccupyWar()
    {
        if (FindOccupation() is { } war)
            EnterOccupy(false, war.cityId);
        else
            Role.Get<AreaBattle>().Join();
    }

    public void TryEnterOccupy(bool isAttack, int cityId)
    {
        if (IsOccupyTimeByCityId(cityId))
            AskToJoin(OwnWarCall, Role.Get<AreaBattle>().Join);
        else
            Tip("PlunderNotInPlunderTime");
    }

    public void EnterOccupy(bool isAttack, int cityId)
    {
        if (IsOccupyTimeByCityId(cityId))
            TryEnterOccupy(isAttack, cityId);
        else
            EnterBattleAuction();
    }

    /// <summary>The player wants to plunder for his guild, or to defend it.</summary>
    public void RequestEnterPlunder()
    {
        if (!IsPlunderTime())
            Tip("PlunderNotInPlunderTime");
        else if (!Role.IsJionGuild())
            Tip("PlunderNoInGuild");
        else if (FindRaid() is { } war)
            TryEnterPlunder(war.guildPlunder == Role.GuildName, war.cityId);
        else
            Tip("PlunderNotInPlunderTime");
    }

    public void TryEnterPlunder(bool isAttack, int cityId)
    {
        if (CanEnterPlunderMapNow(isAttack))
            AskToJoin(OwnWarCall, Role.Get<PlunderBattle>().Join);
        else
            Tip("PlunderNotInPlunderTime");
    }

    /// <summary>The same from the calendar of activities, see <see cref="RequestOccupyWar"/>.</summary>
    public void RequestPlunderWar()
    {
        if (FindRaid() is { } war)
            EnterPlunder(war.guildPlunder == Role.GuildName, war.cityId);
        else
            Role.Get<PlunderBattle>().Join();
    }

    public void EnterPlunder(bool isAttack, int cityId)
    {
        if (CanEnterPlunderMapNow(isAttack))
            AskToJoin(OwnWarCall, Role.Get<PlunderBattle>().Join);
        else
            EnterBattleAuction();
    }

    /// <summary>Opens the map of the war, where guilds bid.</summary>
    public static void EnterBattleAuction()
    {
        UIManager.HidePanel<ActivityPushPanel>();
        GuildPanel.Show(GuildPanel.SubUIType.WarMap);
    }

    internal static PlunderRegionBound? RowOf(int cityId) => TemplateManager.GetTemplateData<PlunderRegionBoundData>()?.Find(cityId);

    internal static GuildCityAuction? PricesOf(int cityId) => TemplateManager.GetTemplateData<GuildCityAuctionData>()?.Find(cityId);

    internal static string NameOf(int cityId) => TextManager.GetString(RowOf(cityId)?.Name) ?? "";

    internal static void Tip(string key, params object?[] values) =>
        SystemText.ShowNoneSystemText(UtilTools.FormatWith(TextManager.GetUIString(key), values));

    /// <summary>Tables give the day first.</summary>
    internal static string HourOf(string time) => time.Split(':') is [_, var hour, var minute, ..] ? $"{hour}:{minute}" : time;

    private static int OrderOf(int cityId) => PricesOf(cityId)?.auctionOrder ?? 0;

    private static void AskToJoin(string question, Action join) =>
        SystemPrompt.ShowMsgBox("UI_Tips", TextManager.GetString(question), PromptType.Style.CANCEL_OK, _ => join());

    /// <summary>How the player is called to a battle of today: his guild's own war is more to him than any other.</summary>
    /// <param name="others">The key of the words for everybody else.</param>
    public string CallFor(string others) =>
        (IsPlunderWeekTimes() ? FindRaid() is { } raid && IsHalfOf(RowOf(raid.cityId)?.Nation ?? 0) : FindOccupation() is not null)
            ? OwnWarCall
            : others;

    /// <summary>Today's wars of the player's guild that can still be fought.</summary>
    private IEnumerable<CCityPlunderHistoryData> OwnWars => m_dictPlunderTodayData.Values
        .Where(war => war is { canPlunder: 1, result_plunder: 0, guildPlunder.Length: > 0, guildPlundered.Length: > 0 }
            && (war.guildPlunder == Role.GuildName || war.guildPlundered == Role.GuildName));

    private CCityPlunderHistoryData? FindOccupation() => OwnWars.LastOrDefault();

    /// <summary>Whoever defends one city and raids another has a part in both, each in its own hour.</summary>
    private CCityPlunderHistoryData? FindRaid() => OwnWars.OrderBy(war => IsHourOf(war.guildPlunder == Role.GuildName)).LastOrDefault();
}
