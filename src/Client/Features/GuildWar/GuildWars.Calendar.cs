using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Guild;
using Orrin.Client.Quests.Links;

namespace Orrin.Client.Features.GuildWar;

// The times of auctions and wars, which come from the calendar, and the ways into a war.
public sealed partial class GuildWars
{
    /// <summary>The auctions' links in the calendar of activities open the war map.</summary>
    public static readonly LinkTarget Cities = new("Activity51", static _ => EnterBattleAuction());
    public static readonly LinkTarget Raids = new("Activity52", static _ => EnterBattleAuction());

    private const string OwnWarCall = "CampBattle_CampStartTip2";

    private static readonly WarCalendar s_emptyCalendar = new(new(), new());

    public static WarCalendar Calendar =>
        WarCalendar.Of(TemplateManager.GetTemplateData<CityAuctionData>(), TemplateManager.GetTemplateData<GuildPlunderData>())
        ?? s_emptyCalendar;

    private static bool HasCalendar => Calendar != s_emptyCalendar;

    private static DateTime Now => UtilTools.GetLocalDataTime();

    /// <summary>What is auctioned today: see <see cref="WarKind"/>.</summary>
    public int auctionTypeToday => HasCalendar ? (int)Calendar.KindOf(Now) : (int)WarKind.None;

    /// <summary>1 while today's auction runs.</summary>
    public int auctionstate => IsInCityAuctionTime() || IsInPlunderAuctionTime() ? 1 : 0;

    public int warTypeToday => auctionTypeToday;

    /// <summary>0 while one of today's wars is undecided and no auction is running.</summary>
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
    /// Whether the cities of that nation can be plundered now. Each nation's cities have their own hours. The client's clock may be a
    /// second late.
    /// </summary>
    public static bool IsRaidTimeOf(int nation) => Calendar.IsPlunder(nation, Now.AddSeconds(2));

    /// <summary>Whether the first day of such a war, raid or auction has come. Other activities are always open.</summary>
    public bool IsPushActivityOpen(ActivityKind kind, DateTime when) => when >= kind switch
    {
        ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE or ActivityKind.DAILY_ACTIVITY_TYPE_AREA_AUCTION => cityAutionOpenTime,
        ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE or ActivityKind.DAILY_ACTIVITY_TYPE_PLUNDER_AUCTION => plunderOpenTime,
        _ => DateTime.MinValue,
    };

    public bool isHaveAuctionRequired() => m_listPlayerAuctionRequestData.Count > 0;

    /// <summary>Whether an auction for raids is running. If not, a notice says why.</summary>
    public bool CanEnterPlunderAuctionTime()
    {
        if (!IsInPlunderAuctionTime())
            Tip(HasCalendar && isInWeedDays((int)Now.DayOfWeek, Calendar.Plunder.AuctionOpenWeekDays)
                ? "PlunderNotInAuctionTimeTip"
                : "PlunderAuctionNoDateTip", Calendar.Plunder.AuctionStartTime, Calendar.Plunder.AuctionEndTime);
        return IsInPlunderAuctionTime();
    }

    /// <summary>
    /// Whether raids are possible now. Shows a notice if the player has no guild, or if today has no raids.
    /// </summary>
    /// <param name="isAttack">True for raids by the player's nation, false for those on its cities.</param>
    public bool CanEnterPlunderMapNow(bool isAttack)
    {
        if (!Role.IsJionGuild())
            Tip("PlunderNoInGuild");
        else if (!HasCalendar || !isInWeedDays((int)Now.DayOfWeek, Calendar.Plunder.PlunderOpenWeekDays))
            Tip("PlunderNoDateTip");
        else
            return IsRaidTime(isAttack);
        return false;
    }

    private bool IsRaidTime(bool isAttack) => HasCalendar && Calendar.IsPlunder(Role.Nation == 1 == isAttack ? 2 : 1, Now);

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

    /// <summary>Lets the player join the war for a city in which the own guild attacks or defends.</summary>
    public void RequestEnterOccupy()
    {
        if (!IsOccupyTime())
            Tip("PlunderNotInPlunderTime");
        else if (!Role.IsJionGuild())
            Tip("PlunderNoInGuild");
        else
            TryEnterOccupy(false, FindOccupation()?.cityId ?? 0);
    }

    /// <summary>Players whose guild has no war join the battle that is open to all.</summary>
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
            ConfirmJoin(OwnWarCall, Role.Get<AreaBattle>().Join);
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

    /// <summary>Lets the player join the raid in which the own guild attacks or defends.</summary>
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
            ConfirmJoin(OwnWarCall, Role.Get<PlunderBattle>().Join);
        else
            Tip("PlunderNotInPlunderTime");
    }

    /// <inheritdoc cref="RequestOccupyWar"/>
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
            ConfirmJoin(OwnWarCall, Role.Get<PlunderBattle>().Join);
        else
            EnterBattleAuction();
    }

    /// <summary>Opens the war map, on which guilds bid.</summary>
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

    /// <summary>Some times in the tables begin with the day, which this removes.</summary>
    internal static string HourOf(string time) => time.Split(':') is [_, var hour, var minute, ..] ? $"{hour}:{minute}" : time;

    private static int OrderOf(int cityId) => PricesOf(cityId)?.auctionOrder ?? 0;

    private static void ConfirmJoin(string question, Action join) =>
        SystemPrompt.ShowMsgBox("UI_Tips", TextManager.GetString(question), PromptType.Style.CANCEL_OK, _ => join());

    /// <summary>The text key of the question whether to join today's battle. A war of the player's own guild has its own text.</summary>
    /// <param name="others">The key for players whose guild isn't involved.</param>
    public string CallFor(string others) =>
        (IsPlunderWeekTimes() ? FindRaid() is { } raid && IsRaidTimeOf(RowOf(raid.cityId)?.Nation ?? 0) : FindOccupation() is not null)
            ? OwnWarCall
            : others;

    /// <summary>Today's wars of the player's guild that can still be fought.</summary>
    private IEnumerable<CCityPlunderHistoryData> OwnWars => m_dictPlunderTodayData.Values
        .Where(war => war is { canPlunder: 1, result_plunder: 0, guildPlunder.Length: > 0, guildPlundered.Length: > 0 }
            && (war.guildPlunder == Role.GuildName || war.guildPlundered == Role.GuildName));

    private CCityPlunderHistoryData? FindOccupation() => OwnWars.LastOrDefault();

    /// <summary>A guild can defend one city and raid another at different hours. This prefers the war of the current hour.</summary>
    private CCityPlunderHistoryData? FindRaid() => OwnWars.OrderBy(war => IsRaidTime(war.guildPlunder == Role.GuildName)).LastOrDefault();
}
