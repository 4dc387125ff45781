/*
 * Tests activities that open and close at fixed hours. Some tests give a role a level, move the
 * clock, and look at panels, at the states in TimedActivities or at the experience that a monster
 * gives. The others only compare data tables, texts and assets with each other. The timetable
 * holds seconds of the day, which ActivitiesOfTheWeek and TimeOf turn into rows that can be
 * compared with texts and with the hours of city wars. Where a command or message can take effect
 * later, a test waits for its result before it goes on.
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
using Orrin.Client.Tests.Util;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Tests;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Activities;

/// <summary>Activities with fixed hours.</summary>
public sealed class TimedActivityTests() : RoleFixture(TestServerOptions.MondayMorning)
{
    /// <summary>
    /// CardsWith joins titles with a comma and a space in card order, and its result is compared as
    /// plain text, so both must be kept here.
    /// </summary>
    private const string GuildActivities = "Wine and Dancers, Thieves in the Yard";

    /// <summary>The activities that are open at a time, and those that are over.</summary>
    private static readonly (int Level, int Day, string Time, string Now, string Over)[] s_expected =
    [
        (10, 3, "08:05", "", ""),
        (10, 3, "12:05", "", ""),
        (10, 3, "16:05", "", ""),
        (10, 3, "19:15", $"Rong's Evening, {GuildActivities}", ""),
        (10, 3, "20:05", "Rong's Evening", GuildActivities),
        (10, 3, "22:05", "Rong's Evening", GuildActivities),
        (10, 0, "08:05", "", ""),
        (10, 0, "12:05", "", ""),
        (10, 0, "16:05", "Rong's Evening", ""),
        (10, 0, "19:15", $"Rong's Evening, {GuildActivities}", ""),
        (10, 0, "20:05", "Rong's Evening", GuildActivities),
        (10, 0, "22:05", "Rong's Evening", GuildActivities),
        (40, 3, "08:05", "", ""),
        (40, 3, "12:05", "The great beast", ""),
        (40, 3, "16:05", "", "The great beast"),
        (40, 3, "19:15", $"Rong's Evening, {GuildActivities}", "The great beast"),
        (40, 3, "20:05", "Rong's Evening", $"The great beast, {GuildActivities}"),
        (40, 3, "22:05", "Rong's Evening, Asura battle", $"The great beast, {GuildActivities}, The great beast, Battle at the border"),
        (40, 0, "08:05", "", ""),
        (40, 0, "12:05", "The great beast", ""),
        (40, 0, "16:05", "Rong's Evening", "The great beast"),
        (40, 0, "19:15", $"Rong's Evening, {GuildActivities}", "The great beast"),
        (40, 0, "20:05", "Rong's Evening, Melee of the guilds", $"The great beast, {GuildActivities}"),
        (40, 0, "22:05", "Rong's Evening, Asura battle",
            $"The great beast, {GuildActivities}, Melee of the guilds, The great beast, Battle at the border"),
    ];

    /// <summary>The role has no guild, but guild activities are listed anyway.</summary>
    [Fact]
    public void TheListShowsWhichActivitiesAreOpenOrOver()
    {
        MakeRoleReady();
        LoadTexts();
        UIManager.CreatePanel<TimedActivitiesPanel>(true, 0);
        int today = -1;
        Assert.All(s_expected, expected =>
        {
            if (today != expected.Day)
            {
                // The clock returns to the start of the day before the weekday changes, so each
                // group of rows runs from morning to night. A group begins when Day differs from
                // the row before: 3, 0, then 3 and 0 again for level 40.
                Execute("time 00:01");
                Execute($"day {expected.Day}");
            }
            today = expected.Day;
            Execute($"time {expected.Time}");
            // A string such as "0 16:05" covers weekday and minute together. Without this wait,
            // the cards could still be those of the previous row.
            WaitUntil(() => $"{(int)UtilTools.GetLocalDataTime().DayOfWeek} {UtilTools.GetLocalDataTime():HH:mm}"
                == $"{expected.Day} {expected.Time}");
            ChangePlayer(player => player.Set("Level", expected.Level));

            // The server starts a battle each half hour. This test is only about the one in the evening.
            Role.Get<TimedActivities>().Release(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND);
            FinishLoading();
            // Titles are compared with their order and number. On day 0 at level 40, the great
            // beast is over once at 20:05 and twice at 22:05, because two cards have this title.
            // An empty string stands for no card with that button.
            Assert.Equal((expected.Now, expected.Over), (CardsWith("GoToBtn"), CardsWith("EndBtn")));
        });
    }

    /// <summary>
    /// Gives the titles of all shown cards whose button of this name is active, in child order.
    /// Active is checked first, so a hidden card may lack the button. A lookup that gives null
    /// throws instead of passing as an empty list.
    /// </summary>
    private static string CardsWith(string button)
    {
        Node list = NodeOf(nameof(TimedActivitiesPanel))!.FindBelow("Content")!;
        return string.Join(", ", Enumerable.Range(0, list.ChildCount).Select(list.GetChild)
            .Where(card => card.Active && card.Find(button)!.Active)
            .Select(static card => card.Find("Title")!.GetComponent<Text>()!.Content));
    }

    /// <summary>The states are only updated every half minute.</summary>
    [Fact]
    public void TheListCountsFromTheMomentWhenItOpens()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        LoadTexts();
        using var device = new TestDevice();
        device.SetLocalTime("2024-03-05 17:40");
        // It is now 17:40:25, away from the half minute. The activity opens at 18:00, so 19:35 are
        // left, or 1175 seconds.
        device.Advance(25);
        UIManager.CreatePanel<TimedActivitiesPanel>(true, 0);
        FinishLoading();
        Node list = NodeOf(nameof(TimedActivitiesPanel))!.FindBelow("Content")!;
        string states = string.Join('|', Enumerable.Range(0, list.ChildCount)
            .Select(i => list.GetChild(i).Find("State")!.GetComponent<Text>()!.Content));
        // The first countdown in the list must lie between 19:00 and 19:35. One that still counts
        // from 17:40 would show 20:00 and fail. If no card shows a countdown, the match is empty
        // and Parse throws.
        Assert.InRange(TimeSpan.Parse(Regex.Match(states, @"\d\d:\d\d:\d\d").Value), TimeSpan.FromMinutes(19), TimeSpan.FromSeconds(1175));
    }

    [Fact]
    public void TheWeeklyScoreEndsAtTen()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        Execute("day 2");
        // The array is processed in order, so the clock only moves forward, from a minute before
        // the end to a minute after it.
        Assert.Equal([false, true], Array.ConvertAll(["21:59", "22:01"], IsOver));

        bool IsOver(string time)
        {
            SetTime(time);
            ActivityPanel.Show((int)ActivityPanel.ActivityTab.WeeklyScore);
            FinishLoading();
            Node groups = NodeOf(nameof(ActivityPanel))!.FindBelow("WeeklyScoreGroupContainer")!;
            UIManager.HidePanel<ActivityPanel>();
            return groups.GetChild(1).Find("FinishFlag")!.Active;
        }
    }

    /// <summary>There can be up to three battles a day, and the server only reports their beginning.</summary>
    [Fact]
    public void AnAsuraBattleAtNoonLastsAtMostTwentyMinutes()
    {
        ChangePlayer(static player => player.Set("Level", 40));
        MakeRoleReady();
        SetTime("12:10");
        ChangePlayer(static player => player.Send(
            CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, MessageDefine.SCAsuraBattle.SC_ASURA_BATTLE_START));
        WaitUntil(() => Role.Get<AsuraBattle>().SecondsLeft > 0);
        // The start message carries no end, so the client has to find one itself. Counting to the
        // evening would give hours instead of at most 1200 seconds.
        Assert.InRange(Role.Get<AsuraBattle>().SecondsLeft, 1, 20 * 60);
    }

    /// <summary>Players who didn't take part aren't told about the end.</summary>
    [Fact]
    public void AMeleeElsewhereIsOverAtItsEnd()
    {
        ChangePlayer(static player => player.Set("Level", 40));
        MakeRoleReady();
        Execute("day 0");
        SetTime("20:11");
        // The READY state alone turns the melee on at 20:11. No message about an end follows, so
        // the client must turn it off by the clock at 20:12.
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT,
            MessageDefine.MeleeBattleServer.SC_GUILD_CF_CHANGE_STATE, MessageDefine.GuildChaosFightState.GUILD_CHAOS_FIGHT_READY));
        Assert.True(Role.Get<TimedActivities>().IsOn(ActivityKind.DAILY_ACTIVITY_TYPE_MELEE));
        SetTime("20:12");
        Assert.False(Role.Get<TimedActivities>().IsOn(ActivityKind.DAILY_ACTIVITY_TYPE_MELEE));

        // In the next scene, the calendar decides.
        Role.Get<TimedActivities>().Release(ActivityKind.DAILY_ACTIVITY_TYPE_MELEE);
        SetTime("20:13");
        // The melee is still off without the server's state, so the timetable must have it end
        // before 20:13 as well.
        Assert.False(Role.Get<TimedActivities>().IsOn(ActivityKind.DAILY_ACTIVITY_TYPE_MELEE));
    }

    /// <summary>
    /// A target is looked up by its name, Activity28 for the ID 28. Only the types 1 and 2 may lack
    /// one. The title serves as the message on failure.
    /// </summary>
    [Fact]
    public void EachActivityHasALink() => Assert.All(TemplateManager.GetTemplateData<ActivityData>()!.GetAll(), static activity =>
        Assert.True(LinkTarget.Find($"Activity{activity.ID}") is not null || activity.type is 1 or 2, activity.ActivityTitle));

    /// <summary>Only the activities that are always open say so. All others state their hours.</summary>
    [Fact]
    public void EachActivityStatesItsOpeningTime() =>
        Assert.All(TemplateManager.GetTemplateData<DailyActivityData>()!.GetAll(), static daily =>
        {
            Activity activity = TemplateManager.GetTemplateData<ActivityData>()!.Find(daily.ID)!;
            Assert.NotEqual("", activity.OpenTime);
            // This checks both directions: type 0 must have the all-day key, and another type must
            // not have it. The key is compared, so no texts need to be loaded.
            Assert.Equal(daily.ActivityType == 0, activity.OpenTime == "Activity_AllDay");
        });

    /// <summary>
    /// An activity that the calendar lists on one day must be listed on each day on which it takes place. Row 8 is for all days.
    /// </summary>
    [Fact]
    public void TheCalendarMatchesTheActivitiesOfEachDay()
    {
        var calendar = TemplateManager.GetTemplateData<ActivityCalendarData>()!;
        var listed = calendar.GetAll().SelectMany(static row => row.Ids).ToHashSet();
        // The calendar's row 7 is Sunday, which is 0 in the timetable, hence 7 % 7. Distinct is
        // needed because an activity can open twice a day. An ID that stands both in a day's row
        // and in row 8 appears twice on the calendar's side and fails.
        Assert.All(Enumerable.Range(1, 7), day => Assert.Equal(
            TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits(day % 7)!.Units
                .Select(static unit => unit.ActivityID).Where(listed.Contains).Distinct().Order(),
            calendar.Find(day)!.Ids.Concat(calendar.Find(8)!.Ids).Order()));
    }

    [Fact]
    public void TextsStateTheCorrectHoursOfActivities()
    {
        LoadTexts();
        Assert.All(TemplateManager.GetTemplateData<ActivityData>()!.GetAll(), static activity =>
        {
            string texts = string.Join(' ', ((string[])[activity.OpenTime, activity.ActivityDesc, activity.ActivityRule])
                .Select(static key => TextManager.GetUIString(key)));
            // The allowed hours come first, those found in the texts second. Texts without hours
            // pass. An hour such as 19:30 passes only if this activity starts or ends then on at
            // least one day of the week.
            Assert.Subset(
                ActivitiesOfTheWeek().Where(unit => unit.Kind == (ActivityKind)activity.ID)
                    .SelectMany(static unit => (string[])[$"{unit.Start:HH:mm}", $"{unit.End:HH:mm}"]).ToHashSet(),
                Regex.Matches(texts, @"\d\d:\d\d").Select(static hour => hour.Value).ToHashSet());
        });
    }

    /// <summary>
    /// A fixed hour in a text would be wrong once the hour in the table changes. The texts of activities are compared above. In all other
    /// texts, the packer inserts the hour.
    /// </summary>
    [Fact]
    public void NoOtherTextContainsAFixedHour()
    {
        HashSet<string> compared = [.. TemplateManager.GetTemplateData<ActivityData>()!.GetAll()
            .SelectMany(static activity => (string[])[activity.OpenTime, activity.ActivityDesc, activity.ActivityRule])];
        // Lines have the form key=text, and the keys of compared texts are exempt. Because of the
        // word boundaries, 112:30 isn't an hour. Only files directly in the folder are read.
        Assert.DoesNotContain(Directory.EnumerateFiles(Path.Combine(AuthoredTables.Content, "Texts")).SelectMany(File.ReadLines),
            line => Regex.IsMatch(line, @"\b\d\d:\d\d\b") && !compared.Contains(line.Split('=')[0]));
    }

    /// <summary>City wars have their own tables, and two other tables list them for players.</summary>
    [Fact]
    public void CityWarsHaveTheSameHoursInAllTables()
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
        // The query above adds 0 to 6 to a Sunday, so each date falls on its own weekday. For each
        // war the auction must come before the battle in the timetable, since the order is
        // compared too. The auction's unit starts one second before Opens, and an opening at 00:00
        // would wrap to 23:59:59. The filter lets through units of these kinds on every day, so
        // one on a day without such a war fails.
        Assert.Equal(
            wars.SelectMany(static war => ((DayOfWeek, ActivityKind, TimeOnly, TimeOnly)[])[
                (war.Day, war.Auction, war.Hours.Opens.Add(TimeSpan.FromSeconds(-1)), war.Hours.Closes),
                (war.Day, war.War, war.Hours.Begins, war.Hours.Ends)]),
            ActivitiesOfTheWeek().Where(unit => Array.Exists(wars, war => unit.Kind == war.Auction || unit.Kind == war.War)));
        // If there is no guild unit for the weekday, default stands for 00:00 to 00:00, which
        // doesn't match a war with other hours.
        Assert.All(wars, static war => Assert.Equal((war.Hours.Begins, war.Hours.Ends),
            GuildLife.GetActivityUnit(war.Mode, (int)war.Day) is { } unit ? (TimeOf(unit.start), TimeOf(unit.end)) : default));
    }

    /// <summary>
    /// Gives a row for each unit, Sunday first and in table order within a day. An activity that
    /// opens twice a day has two rows.
    /// </summary>
    private static IEnumerable<(DayOfWeek Day, ActivityKind Kind, TimeOnly Start, TimeOnly End)> ActivitiesOfTheWeek() =>
        from day in Enum.GetValues<DayOfWeek>()
        from unit in TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits((int)day)!.Units
        select (day, (ActivityKind)unit.ActivityID, TimeOf(unit.activityStart), TimeOf(unit.activityEnd));

    /// <summary>
    /// The argument counts from midnight: 72000 is 20:00. Negative values and those from 86400 on
    /// make FromTimeSpan throw.
    /// </summary>
    private static TimeOnly TimeOf(long second) => TimeOnly.FromTimeSpan(TimeSpan.FromSeconds(second));

    [Fact]
    public void EveryBattleHasAPictureAndRules()
    {
        LoadTexts();
        Assert.All(
            Enumerable.Range(0, 7)
                .SelectMany(static day => TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits(day)!.Units)
                .Where(static unit => unit.PVP == 1),
            static unit =>
            {
                Assert.True(BundleManager.IsContainAsset($"textures/interface/activity/{unit.IconName}.mat"), unit.IconName);
                // The table only has the key of the text, so the check below needs the texts
                // loaded at the start of the test.
                string rule = TemplateManager.GetTemplateData<ActivityData>()!.Find(unit.ActivityID)!.ActivityRule;
                Assert.False(string.IsNullOrEmpty(TextManager.GetUIString(rule)), $"activity {unit.ActivityID} has no rules");
            });
    }

    [Fact]
    public void ThePanelOfABattleShowsItsRules()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        LoadTexts();
        SetTime("21:00");
        // The hour is the same for both battles and only the argument differs. If their rules
        // differ too, a panel that always showed the same battle would fail.
        foreach (var battle in (ActivityKind[])[ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE,
            ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE])
        {
            UIManager.CreatePanel<ActivityPushPanel>(true, battle);
            FinishLoading();
            string rule = TemplateManager.GetTemplateData<ActivityData>()!.Find((int)battle)!.ActivityRule;
            Assert.Equal(TextManager.GetUIString(rule),
                TextOf(nameof(ActivityPushPanel), "desc"));
            UIManager.HidePanel<ActivityPushPanel>();
        }
    }

    [Fact]
    public void ABattleContinuesAfterMidnight()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        SetTime("23:59");
        var activities = Role.Get<TimedActivities>();
        // The battle is set to open a minute before midnight. What is tested is that the update on
        // the other side doesn't drop it.
        activities.ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE, 300, TAState.Open);
        SetTime("00:00");
        activities.ForceUpdateTimedActivities();
        Assert.Equal(TAState.Open,
            activities.TimedActivitiesForToday.Single(static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE).state);
        Assert.Equal(TAState.Open, activities.curTimedActivityForPVP?.state);
    }

    [Fact]
    public void ActivitiesThatOpenTwiceADayEndSeparately()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        // One role goes through all three times. At 12:10, the server's Close must end the noon
        // opening but not touch the evening's. At 21:10, its Open must apply to the evening only,
        // with noon still closed.
        AssertStates("11:00", TAState.Close, TAState.NotOpen, TAState.NotOpen);
        AssertStates("12:10", TAState.Close, TAState.Close, TAState.NotOpen);
        AssertStates("21:10", TAState.Open, TAState.Close, TAState.Open);

        void AssertStates(string time, TAState serverState, TAState noon, TAState evening)
        {
            SetTime(time);
            var activities = Role.Get<TimedActivities>();
            // Updates by the clock before the server's state is applied, so that this state meets
            // the opening of the current hour.
            activities.ForceUpdateTimedActivities();
            activities.ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, 0, serverState);
            Assert.Equal([noon, evening], activities.TimedActivitiesForToday
                .Where(static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS)
                .Select(static unit => unit.state));
        }
    }

    [Fact]
    public void AnEveningBattleThatIsWonEarlyIsOver()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        var activities = Role.Get<TimedActivities>();
        Execute("open 28");
        // Makes sure that the battle has opened. Without this, the final wait could succeed before
        // anything was on.
        WaitUntil(() => activities.TimedActivitiesForToday.Exists(
            static unit => unit is { type: ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND, isLock: true, state: TAState.Open }));
        Execute("battle next");
        Execute("battle end 1");
        WaitUntil(() => !activities.IsOn(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND));
    }

    [Fact]
    public void ANewServerDoesNotAuctionRaids()
    {
        MakeRoleReady();
        Execute("day 4");
        // The auction must be listed before the message arrives, or the check after it would pass
        // for the wrong reason.
        WaitUntil(IsAnnounced);
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE,
            MessageDefine.S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY, 0, "2099-1-5", "2099-1-8"));
        Assert.False(IsAnnounced());

        static bool IsAnnounced() => Role.Get<TimedActivities>() is var activities
            && activities.TimedActivitiesForToday.Concat(activities.TimedActivitiesForTomorrow).Any(
                static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_PLUNDER_AUCTION);
    }

    [Fact]
    public void MonstersGiveMoreExperienceDuringTheEvent()
    {
        ChangePlayer(static player => player.Set("Level", 30));
        MakeRoleReady();
        Execute("close 62");
        long normalExperience = GainExperience();
        Execute("open 62");
        // Waits until the client knows the buff, with remianTime above 7000 and at most 7200, so
        // that the second kill falls within the event.
        WaitUntil(static () => Buffs().Any(static buff => buff is { buffClient: not null, remianTime: > 7000 and <= 7200 }));
        Assert.Equal(2 * normalExperience, GainExperience());
        Execute("close 62");
        WaitUntil(static () => !Buffs().Any());

        static IEnumerable<EventBuffRecordItem> Buffs() => Role.Get<Welfare>().eventBuffData.GetAllData().Values;
        long GainExperience()
        {
            // The gain is the difference between the readings before and after one kill. Both
            // calls use the same kind of monster and the same player, so the factor of two can be
            // exact.
            long before = ReadPlayer(static player => player.Get(ObjPropDefine.PropPlayerExp, 0L));
            ChangePlayer(static player =>
                ((Monster)player.World.Spawn("beast_boar", player.Scene!, player.Position)).TakeDamage(int.MaxValue, player));
            return ReadPlayer(static player => player.Get(ObjPropDefine.PropPlayerExp, 0L)) - before;
        }
    }

    [Fact]
    public void AnActivityIsAnnouncedOpensAndEnds()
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
            // Only the state is waited for, not the minute. While there is no current activity,
            // null equals none of the states and the wait continues.
            WaitUntil(() => Role.Get<TimedActivities>().curTimedActivity?.state == state);
        }
    }
}
