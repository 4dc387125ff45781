using System.Linq;
using Orrin.Client.Features.Activities;
using Orrin.Client.Resources;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine.Windows;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Activities;

/// <summary>What goes on at fixed hours, by the clock of the local server.</summary>
public sealed class HoursTests : ServedRole
{
    [Fact]
    public void TheCalendarPromisesWhatTheDayHas() => Assert.All(TemplateManager.GetTemplateData<ActivityCalendarData>()!.GetAll(), static day => Assert.Subset(
        TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits(day.ID % 7)!.Units.Select(static unit => unit.ActivityID).ToHashSet(), day.Ids.ToHashSet()));

    [Fact]
    public void EveryBattleOfTheWeekHasAPicture() => Assert.All(
        Enumerable.Range(0, 7).SelectMany(static day => TemplateManager.GetTemplateData<ActivityTimeDownData>()!.GetActivityUnits(day)!.Units).Where(static unit => unit.PVP == 1),
        static unit => Assert.True(BundleManager.IsContainAsset($"textures/interface/activity/{unit.IconName}.mat"), unit.IconName));

    [Fact]
    public void TheBattleThatWasPressedOpens()
    {
        Serve(static player => player.Set("Level", 30));
        BecomeReady();
        LoadTexts();
        foreach (var battle in (ActivityKind[])[ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE, ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE])
        {
            UIManager.CreatePanel<ActivityPushPanel>(true, battle);
            Settle();
            string rule = TemplateManager.GetTemplateData<ActivityData>()!.Find((int)battle)!.ActivityRule;
            Assert.Equal(TextManager.GetUIString(rule), NodeOf(nameof(ActivityPushPanel))!.FindBelow("desc")!.GetComponent<Text>()!.Content);
            UIManager.HidePanel<ActivityPushPanel>();
        }
    }

    [Fact]
    public void ABattleGoesOnOverMidnight()
    {
        Serve(static player => player.Set("Level", 30));
        BecomeReady();
        Execute("time 23:59");
        Until(static () => UtilTools.GetLocalDataTime().Hour == 23);
        var activities = Role.Get<TimedActivities>();
        activities.ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE, 300, TAState.Open);
        Execute("time 00:00");
        Until(static () => UtilTools.GetLocalDataTime().Hour == 0);
        activities.ForceUpdateTimedActivities();
        Assert.Equal(TAState.Open, activities.TimedActivitiesForToday.Single(static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE).state);
        Assert.Equal(TAState.Open, activities.curTimedActivityForPVP?.state);
    }

    [Fact]
    public void WhatComesTwiceADayIsOverOnceAtATime()
    {
        Serve(static player => player.Set("Level", 30));
        BecomeReady();
        Tell("11:00", TAState.Close, TAState.NotOpen, TAState.NotOpen);
        Tell("12:10", TAState.Close, TAState.Close, TAState.NotOpen);
        Tell("21:10", TAState.Open, TAState.Close, TAState.Open);

        void Tell(string time, TAState news, TAState noon, TAState evening)
        {
            Execute($"time {time}");
            Until(() => $"{UtilTools.GetLocalDataTime():HH:mm}" == time);
            var activities = Role.Get<TimedActivities>();
            activities.ForceUpdateTimedActivities();
            activities.ForceUpdateTimedActivity(ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS, 0, news);
            Assert.Equal([noon, evening], activities.TimedActivitiesForToday.Where(static unit => unit.type == ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS).Select(static unit => unit.state));
        }
    }

    [Fact]
    public void MonstersTeachMoreWhileTheBuffsSaySo()
    {
        Serve(static player => player.Set("Level", 30));
        BecomeReady();
        Execute("close 62");
        long usual = Learn();
        Execute("open 62");
        Until(static () => Buffs().Any(static buff => buff is { buffClient: not null, remianTime: > 7000 and <= 7200 }));
        Assert.Equal(2 * usual, Learn());
        Execute("close 62");
        Until(static () => !Buffs().Any());

        static IEnumerable<EventBuffRecordItem> Buffs() => Role.Get<Welfare>().eventBuffData.GetAllData().Values;
        long Learn()
        {
            long before = Ask(static player => player.Get(ObjPropDefine.PropPlayerExp, 0L));
            Serve(static player => ((Monster)player.World.Summon("beast_boar", player.Scene!, player.Place)).Hurt(int.MaxValue, player));
            return Ask(static player => player.Get(ObjPropDefine.PropPlayerExp, 0L)) - before;
        }
    }

    [Fact]
    public void AnActivityIsAnnouncedBeginsAndIsOver()
    {
        Serve(static player => player.Set("Level", 30));
        BecomeReady();
        Execute("day 2");
        Expect("17:40", TAState.PreOpen);
        Expect("18:01", TAState.Open);
        Expect("23:31", TAState.NotOpen); // tomorrow's

        void Expect(string time, TAState state)
        {
            Execute($"time {time}");
            Until(() => Role.Get<TimedActivities>().curTimedActivity?.state == state);
        }
    }
}
