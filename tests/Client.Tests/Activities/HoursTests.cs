/*
 * Checks activities that open and close at fixed hours, against the clock of the local server.
 * Some tests give a role a level, set day and time by command, and look at panels or at the states
 * in TimedActivities. Others start no role and only compare data tables, texts and assets with
 * each other. Commands and messages can take effect later, so the first kind waits for the new
 * time or state before it goes on. Week and HourOf turn the timetable's seconds into times for the
 * comparisons with texts and city wars.
 */
using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Guild;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Quests.Links;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Tests.Tables;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Tests;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Activities;

/// <summary>What goes on at fixed hours, by the clock of the local server.</summary>
public sealed class HoursTests() : RoleFixture(TestServerOptions.MondayMorning)
{
    /// <summary>
    /// Order and separator must match what CardsWith returns, because these two titles become part
    /// of longer expected strings.
    /// </summary>
    private const string Guild = "Wine and Dancers, Thieves in the Yard";

    /// <summary>What can be gone to at an hour, and what is over. All else is still to come, or asks for a higher level.</summary>
    private static readonly (int Level, int Day, string Time, string Now, string Over)[] s_list =
    [
        (10, 3, "08:05", "", ""),
        (10, 3, "12:05", "", ""),
        (10, 3, "16:05", "", ""),
        (10, 3, "19:15", $"Rong's Evening, {Guild}", ""),
        (10, 3, "20:05", "Rong's Evening", Guild),
        (10, 3, "22:05", "Rong's Evening", Guild),
        (10, 0, "08:05", "", ""),
        (10, 0, "12:05", "", ""),
        (10, 0, "16:05", "Rong's Evening", ""),
        (10, 0, "19:15", $"Rong's Evening, {Guild}", ""),
        (10, 0, "20:05", "Rong's Evening", Guild),
        (10, 0, "22:05", "Rong's Evening", Guild),
        (40, 3, "08:05", "", ""),
        (40, 3, "12:05", "The great beast", ""),
        (40, 3, "16:05", "", "The great beast"),
        (40, 3, "19:15", $"Rong's Evening, {Guild}", "The great beast"),
        (40, 3, "20:05", "Rong's Evening", $"The great beast, {Guild}"),
        (40, 3, "22:05", "Rong's Evening, Asura battle", $"The great beast, {Guild}, The great beast, Battle at the border"),
        (40, 0, "08:05", "", ""),
        (40, 0, "12:05", "The great beast", ""),
        (40, 0, "16:05", "Rong's Evening", "The great beast"),
        (40, 0, "19:15", $"Rong's Evening, {Guild}", "The great beast"),
        (40, 0, "20:05", "Rong's Evening, Melee of the guilds", $"The great beast, {Guild}"),
        (40, 0, "22:05", "Rong's Evening, Asura battle",
            $"The great beast, {Guild}, Melee of the guilds, The great beast, Battle at the border"),
    ];

    /// <summary>For somebody without a guild, who sees all the same when guilds meet.</summary>
    [Fact]
    public void EachLineOfTheDayIsTrue()
    {
        MakeRoleReady();
        LoadTexts();
        UIManager.CreatePanel<TimedActivitiesPanel>(true, 0);
        int today = -1;
        // The rows share one role and one clock, and Assert.All goes on after a failed row. Their
        // order matters: the times rise within a day, and a change of day begins a new group.
        // Level 40 starts again at day 3 after day 0, which takes the clock back to morning.
        Assert.All(s_list, line =>
        {
            if (today != line.Day)
            {
                Execute("time 00:01");
                Execute($"day {line.Day}");
            }
            today = line.Day;
            Execute($"time {line.Time}");
            // Weekday and minute are compared as one string, such as "3 12:05" for Wednesday, so
            // the cards aren't read while the client still has the previous row's time.
            WaitUntil(() => $"{(int)UtilTools.GetLocalDataTime().DayOfWeek} {UtilTools.GetLocalDataTime():HH:mm}"
                == $"{line.Day} {line.Time}");
            ChangePlayer(player => player.Set("Level", line.Level));

            // There is one each half hour. The list promises the evening's.
            Role.Get<TimedActivities>().Release(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND);
            FinishLoading();
            // An empty string means that no shown card has that button. At level 40 on day 3, the
            // great beast is over once at 20:05 and twice at 22:05, because two cards carry this
            // title.
            Assert.Equal((line.Now, line.Over), (CardsWith("GoToBtn"), CardsWith("EndBtn")));
        });
    }

    /// <summary>
    /// Joins the titles of the cards whose given button is active, in child order. Hidden cards
    /// drop out before the button is looked up, so only shown cards need to have one. A lookup that
    /// gives null throws and fails the test.
    /// </summary>
    private static string CardsWith(string button)
    {
        Node list = NodeOf(nameof(TimedActivitiesPanel))!.FindBelow("Content")!;
        return string.Join(", ", Enumerable.Range(0, list.ChildCount).Select(list.GetChild)
            .Where(card => card.Active && card.Find(button)!.Active)
            .Select(static card => card.Find("Title")!.GetComponent<Text>()!.Content));
    }

    [Fact]
    public void ThePointsOfTheWeekCountUntilTen()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        Execute("day 2");
        // ConvertAll calls IsOver in array order, so the clock passes ten o'clock going forward
        // and the flag has to change in between.
        Assert.Equal([false, true], Array.ConvertAll(["21:59", "22:01"], IsOver));

        bool IsOver(string time)
        {
            Execute($"time {time}");
            WaitUntil(() => $"{UtilTools.GetLocalDataTime():HH:mm}" == time);
            ActivityPanel.Show((int)ActivityPanel.ActivityTab.WeeklyScore);
            FinishLoading();
            Node groups = NodeOf(nameof(ActivityPanel))!.FindBelow("WeeklyScoreGroupContainer")!;
            // The flag is read after this, so the check relies on the group's own Active flag
            // staying as it was when the panel is hidden.
            UIManager.HidePanel<ActivityPanel>();
            return groups.GetChild(1).Find("FinishFlag")!.Active;
        }
    }

    /// <summary>Other servers fight it up to three times a day, and only say that it begins.</summary>
    [Fact]
    public void AnAsuraBattleAtNoonDoesNotGoOnUntilNight()
    {
        ChangePlayer(static player => player.Set("Level", 40));
        MakeRoleReady();
        Execute("time 12:10");
        WaitUntil(static () => $"{UtilTools.GetLocalDataTime():HH:mm}" == "12:10");
        ChangePlayer(static player => player.Send(
            CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, MessageDefine.SCAsuraBattle.SC_ASURA_BATTLE_START));
        WaitUntil(() => Role.Get<AsuraBattle>().SecondsLeft > 0);
        // If the battle were counted until the evening, hours would be left, far more than these
        // 1200 seconds.
        Assert.InRange(Role.Get<AsuraBattle>().SecondsLeft, 1, 20 * 60);
    }

    /// <summary>
    /// Links are found by name: an activity with ID 28 needs a target called Activity28. The types
    /// 1 and 2 pass without one. The title only names the row that fails.
    /// </summary>
    [Fact]
    public void EachActivityLeadsSomewhere() => Assert.All(TemplateManager.GetTemplateData<ActivityData>()!.GetAll(), static activity =>
        Assert.True(LinkTarget.Find($"Activity{activity.ID}") is not null || activity.type is 1 or 2, activity.ActivityTitle));

    /// <summary>What has its hours says which, and what has none doesn't stand among them.</summary>
    [Fact]
    public void EachActivityNamesItsTime() => Assert.All(TemplateManager.GetTemplateData<DailyActivityData>()!.GetAll(), static daily =>
    {
        Activity activity = TemplateManager.GetTemplateData<ActivityData>()!.Find(daily.ID)!;
        Assert.NotEqual("", activity.OpenTime);
        // Two truth values are compared, so it fails when type 0 has another key as well as when
        // another type has the all-day key. OpenTime is a text key, not an hour.
        Assert.Equal(daily.ActivityType == 0, activity.OpenTime == "Activity_AllDay");
    });

    /// <summary>What it names on one day it names on each that has it; its eighth row counts for all.</summary>
    [Fact]
    public void TheCalendarPromisesWhatTheDayHas()
    {
        var calendar = TemplateManager.GetTemplateData<ActivityCalendarData>()!;
        var named = calendar.GetAll().SelectMany(static row => row.Ids).ToHashSet();
        // Calendar rows run from 1 to 7 while units count Sunday as 0, so row 7 is matched with 7
        // % 7 = 0. Distinct reduces an activity that opens twice a day to one ID. The calendar's
        // side isn't reduced, so an ID both in a day's row and in row 8 fails.
        Assert.All(Enumerable.Range(1, 7), day => Assert.Equal(
            TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits(day % 7)!.Units
                .Select(static unit => unit.ActivityID).Where(named.Contains).Distinct().Order(),
            calendar.Find(day)!.Ids.Concat(calendar.Find(8)!.Ids).Order()));
    }

    [Fact]
    public void TextsNameTheHoursOfTheirActivities()
    {
        LoadTexts();
        Assert.All(TemplateManager.GetTemplateData<ActivityData>()!.GetAll(), static activity =>
        {
            string texts = string.Join(' ', ((string[])[activity.OpenTime, activity.ActivityDesc, activity.ActivityRule])
                .Select(static key => TextManager.GetUIString(key)));
            // The first set holds what is allowed, and the second must lie within it. A text may
            // leave hours out or name none, but an hour such as 19:30 must be a start or end of
            // this activity on some day.
            Assert.Subset(
                Week().Where(unit => unit.Kind == (ActivityKind)activity.ID)
                    .SelectMany(static unit => (string[])[$"{unit.Start:HH:mm}", $"{unit.End:HH:mm}"]).ToHashSet(),
                Regex.Matches(texts, @"\d\d:\d\d").Select(static hour => hour.Value).ToHashSet());
        });
    }

    /// <summary>
    /// A table's new hour would leave it behind. Those of activities are compared above; in all others the packer writes it.
    /// </summary>
    [Fact]
    public void NoOtherTextHasAnHourOfItsOwn()
    {
        HashSet<string> compared = [.. TemplateManager.GetTemplateData<ActivityData>()!.GetAll()
            .SelectMany(static activity => (string[])[activity.OpenTime, activity.ActivityDesc, activity.ActivityRule])];
        // The part before the first equals sign is the key, by which compared texts are let
        // through. The word boundaries keep 112:30 from counting as an hour. EnumerateFiles
        // doesn't go into folders below this one.
        Assert.DoesNotContain(Directory.EnumerateFiles(Path.Combine(AuthoredTables.Content, "Texts")).SelectMany(File.ReadLines),
            line => Regex.IsMatch(line, @"\b\d\d:\d\d\b") && !compared.Contains(line.Split('=')[0]));
    }

    /// <summary>They have tables of their own, by which guilds bid and fight, and two others in which players find them.</summary>
    [Fact]
    public void WarsForCitiesHaveTheSameHoursInAllTables()
    {
        (DayOfWeek Day, ActivityKind Auction, ActivityKind War, GuildActivityMode Mode, WarHours Hours)[] wars =
            [.. from day in Enum.GetValues<DayOfWeek>()
                let kind = GuildWars.Calendar.KindOf(new DateTime(2026, 1, 4 + (int)day))
                where kind != WarKind.None
                select kind == WarKind.Plunder
                    ? (day, ActivityKind.DAILY_ACTIVITY_TYPE_PLUNDER_AUCTION, ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE,
                        GuildActivityMode.Plunder, GuildWars.Calendar.HoursOf(kind))
                    : (day, ActivityKind.DAILY_ACTIVITY_TYPE_AREA_AUCTION, ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE,
                        GuildActivityMode.Occupy, GuildWars.Calendar.HoursOf(kind))];
        // The base date of the query above is a Sunday, so adding 0 to 6 gives the matching
        // weekday. A war gives two rows, the auction first, and the timetable must have the same
        // order. An auction's unit starts a second before Opens; Add wraps around, so 00:00 would
        // become 23:59:59. A unit of these kinds on any other day is one row too many and fails.
        Assert.Equal(
            wars.SelectMany(static war => ((DayOfWeek, ActivityKind, TimeOnly, TimeOnly)[])[
                (war.Day, war.Auction, war.Hours.Opens.Add(TimeSpan.FromSeconds(-1)), war.Hours.Closes),
                (war.Day, war.War, war.Hours.Begins, war.Hours.Ends)]),
            Week().Where(unit => Array.Exists(wars, war => unit.Kind == war.Auction || unit.Kind == war.War)));
        // Without a guild unit for that weekday, the war is compared with 00:00 to 00:00 and fails
        // if it has other hours.
        Assert.All(wars, static war => Assert.Equal((war.Hours.Begins, war.Hours.Ends),
            GuildLife.GetActivityUnit(war.Mode, (int)war.Day) is { } unit ? (HourOf(unit.start), HourOf(unit.end)) : default));
    }

    private static IEnumerable<(DayOfWeek Day, ActivityKind Kind, TimeOnly Start, TimeOnly End)> Week() =>
        from day in Enum.GetValues<DayOfWeek>()
        from unit in TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits((int)day)!.Units
        select (day, (ActivityKind)unit.ActivityID, HourOf(unit.activityStart), HourOf(unit.activityEnd));

    /// <summary>
    /// Takes seconds since midnight, so 43200 gives 12:00. FromTimeSpan throws for negative values
    /// and from 86400 on, so the last possible end is 23:59:59.
    /// </summary>
    private static TimeOnly HourOf(long second) => TimeOnly.FromTimeSpan(TimeSpan.FromSeconds(second));

    [Fact]
    public void EveryBattleOfTheWeekHasAPictureAndRules()
    {
        LoadTexts();
        Assert.All(
            Enumerable.Range(0, 7)
                .SelectMany(static day => TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits(day)!.Units)
                .Where(static unit => unit.PVP == 1),
            static unit =>
            {
                Assert.True(BundleManager.IsContainAsset($"textures/interface/activity/{unit.IconName}.mat"), unit.IconName);
                // This is only a key. What must not be empty is the text behind it, so LoadTexts
                // has to run first.
                string rule = TemplateManager.GetTemplateData<ActivityData>()!.Find(unit.ActivityID)!.ActivityRule;
                Assert.False(string.IsNullOrEmpty(TextManager.GetUIString(rule)), $"activity {unit.ActivityID} has no rules");
            });
    }

    [Fact]
    public void TheBattleThatWasPressedOpens()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        LoadTexts();
        Execute("time 21:00");
        WaitUntil(static () => UtilTools.GetLocalDataTime().Hour == 21);
        // Both panels are opened at the same hour, so a panel that ignored its argument and showed
        // one battle for both would fail, provided their rules differ.
        foreach (var battle in (ActivityKind[])[ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE,
            ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE])
        {
            UIManager.CreatePanel<ActivityPushPanel>(true, battle);
            FinishLoading();
            string rule = TemplateManager.GetTemplateData<ActivityData>()!.Find((int)battle)!.ActivityRule;
            Assert.Equal(TextManager.GetUIString(rule),
                NodeOf(nameof(ActivityPushPanel))!.FindBelow("desc")!.GetComponent<Text>()!.Content);
            UIManager.HidePanel<ActivityPushPanel>();
        }
    }

    [Fact]
    public void ABattleGoesOnOverMidnight()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        Execute("time 23:59");
        WaitUntil(static () => UtilTools.GetLocalDataTime().Hour == 23);
        var activities = Role.Get<TimedActivities>();
        // Puts the battle into the open state just before midnight, so that the update after
        // midnight has a running battle to keep or lose.
        activities.ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE, 300, TAState.Open);
        Execute("time 00:00");
        WaitUntil(static () => UtilTools.GetLocalDataTime().Hour == 0);
        activities.ForceUpdateTimedActivities();
        Assert.Equal(TAState.Open,
            activities.TimedActivitiesForToday.Single(static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE).state);
        Assert.Equal(TAState.Open, activities.curTimedActivityForPVP?.state);
    }

    [Fact]
    public void WhatComesTwiceADayIsOverOnceAtATime()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        // The clock moves forward over one role. News of Close at 12:10 must end the noon opening
        // and leave the evening's to come; news of Open at 21:10 must open the evening's and leave
        // noon closed.
        Tell("11:00", TAState.Close, TAState.NotOpen, TAState.NotOpen);
        Tell("12:10", TAState.Close, TAState.Close, TAState.NotOpen);
        Tell("21:10", TAState.Open, TAState.Close, TAState.Open);

        void Tell(string time, TAState news, TAState noon, TAState evening)
        {
            Execute($"time {time}");
            WaitUntil(() => $"{UtilTools.GetLocalDataTime():HH:mm}" == time);
            var activities = Role.Get<TimedActivities>();
            // The clock's states are brought up to date first, as the news that follows has to
            // land on the opening that fits the hour.
            activities.ForceUpdateTimedActivities();
            activities.ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, 0, news);
            Assert.Equal([noon, evening], activities.TimedActivitiesForToday
                .Where(static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS)
                .Select(static unit => unit.state));
        }
    }

    [Fact]
    public void ABattleOfTheEveningThatIsWonEarlyIsOver()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        var activities = Role.Get<TimedActivities>();
        Execute("open 28");
        // The battle must be seen open before it is ended. Otherwise the last wait could pass at
        // once, because nothing would be on yet.
        WaitUntil(() => activities.TimedActivitiesForToday.Exists(
            static unit => unit is { type: ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND, isLock: true, state: TAState.Open }));
        Execute("battle next");
        Execute("battle end 1");
        WaitUntil(() => !activities.IsOn(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND));
    }

    [Fact]
    public void AYoungServerSellsNoRaidsYet()
    {
        MakeRoleReady();
        Execute("day 4");
        // Shows that the auction is listed at first, or its absence below would prove nothing.
        WaitUntil(IsPromised);
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE,
            MessageDefine.S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY, 0, "2099-1-5", "2099-1-8"));
        Assert.False(IsPromised());

        // Tomorrow counts too, so an auction is promised from the day before. The var pattern only
        // gives a name and is true for anything.
        static bool IsPromised() => Role.Get<TimedActivities>() is var days
            && days.TimedActivitiesForToday.Concat(days.TimedActivitiesForTomorrow).Any(
                static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_PLUNDER_AUCTION);
    }

    [Fact]
    public void MonstersTeachMoreWhileTheBuffsSaySo()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        Execute("close 62");
        long usual = Learn();
        Execute("open 62");
        // The second kill must wait until the client has the buff, with buffClient set and
        // remianTime just below or at 7200.
        WaitUntil(static () => Buffs().Any(static buff => buff is { buffClient: not null, remianTime: > 7000 and <= 7200 }));
        Assert.Equal(2 * usual, Learn());
        Execute("close 62");
        WaitUntil(static () => !Buffs().Any());

        static IEnumerable<EventBuffRecordItem> Buffs() => Role.Get<Welfare>().eventBuffData.GetAllData().Values;
        long Learn()
        {
            // A kill is measured as the difference of two readings. The same kind of monster and
            // the same player make the two gains comparable.
            long before = ReadPlayer(static player => player.Get(ObjPropDefine.PropPlayerExp, 0L));
            ChangePlayer(static player =>
                ((Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position)).TakeDamage(int.MaxValue, player));
            return ReadPlayer(static player => player.Get(ObjPropDefine.PropPlayerExp, 0L)) - before;
        }
    }

    [Fact]
    public void AnActivityIsAnnouncedBeginsAndIsOver()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        Execute("day 2");
        Expect("17:40", TAState.PreOpen);
        Expect("18:01", TAState.Open);
        Expect("23:31", TAState.NotOpen); // tomorrow's

        void Expect(string time, TAState state)
        {
            Execute($"time {time}");
            // Without a current activity the left side is null and equals no state, so the wait
            // goes on until the wanted state appears.
            WaitUntil(() => Role.Get<TimedActivities>().curTimedActivity?.state == state);
        }
    }
}
