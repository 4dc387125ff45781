using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine.CSMasterAprtcMsg;

namespace Orrin.LocalServer.Tests;

/// <summary>From the first request to the last trial, with travellers on the other side.</summary>
public sealed class MasterTests : ServerFixture
{
    private const int Visit = 1220021;

    [Fact]
    public void AnApprenticeLearnsAndGraduates()
    {
        Execute("level 12");
        Learn("Elia Frost");
        Assert.Equal((1, "Elia Frost", 0), Read(static player =>
            (player.Get(ObjPropDefine.PropMasterAprtc, 0), player.Get(ObjPropDefine.PropMasterName, ""), Bond(player, "Elia Frost"))));

        // Five lessons a day: each ends when its errand is done, and brings something once.
        for (int i = 1; i <= 5; i++)
        {
            Ask(CS_MASTERAPRTC_APPLY_TASK, Visit);
            WaitUntil(() => Read(IsLearning));
            long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
            Change(FinishErrand);
            Assert.Equal((i, copper + 300, false), Read(static player =>
                (player.Get(ObjPropDefine.MasterAprtcFinishTaskTimes, 0), Purse.BalanceOf(player, Currency.Copper), IsLearning(player))));
        }
        List<string> notices = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO);
        Ask(CS_MASTERAPRTC_APPLY_TASK, Visit);
        Assert.Equal((false, "lesson_enough"), (Read(IsLearning), notices.LastOrDefault()));

        // The trial is over after a day, and nobody graduates before his plan is done.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        Assert.Equal(1, Read(static player => Bond(player, "Elia Frost")));

        // He doesn't have to go to her when he needs her.
        Execute("go 12");
        EnterScene();
        Assert.False(Read(IsMasterHere));
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, (int)CallTypeDefine.CALL_TYPE_MASTERAPRTC);
        WaitUntil(() => Read(IsMasterHere));
        Ask(CS_APRTC_APPLAY_FINISH_PLAN, "Wei");
        Ask(CS_GET_APRTC_PLAN, "Wei");
        Ask(CS_GET_FINISH_APRTC_AWARD);
        Assert.Equal(1, Read(static player => player.Notes<Plans.Plan>().Stage));

        // With the first step to power comes a title, which counts it anew.
        for (int i = 0; i < 6; i++)
        {
            Change(static player =>
            {
                player.Set(ObjPropDefine.PropBattleAbility, 9_000);
                Plans.Count(player, static plan => (plan.Lessons, plan.Zones, plan.Errands) = (9, 9, 9));
            });
            Ask(CS_GET_FINISH_APRTC_AWARD);
        }
        Assert.Equal(5, Read(static player => player.Notes<Plans.Plan>().Stage));
        Execute("level 30");
        Ask(CS_APRTC_APPLAY_FINISH_PLAN, "Wei");
        WaitUntil(() => Read(static player => Bond(player, "Elia Frost") == 2));
        Assert.Equal((0, "Elia Frost", 1), Read(static player => (player.Get(ObjPropDefine.PropMasterAprtc, 0),
            player.Get(ObjPropDefine.PropMasterName, ""), player.Get(ObjPropDefine.TopTeacherLv, 0))));
    }

    [Fact]
    public void AMasterTeachesWithinHisRankAndTestsHisGraduates()
    {
        Execute("level 31");
        Execute("ask \"Odo Marsh\" teach");
        Ask(CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, Id("Odo Marsh"), 1, 0);
        Ask(CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, Id("Sera Wren"), 0);
        Assert.Equal((2, 0, false),
            Read(static player => (player.Get(ObjPropDefine.PropMasterAprtc, 0), Bond(player, "Odo Marsh"), Has(player, "Sera Wren"))));

        // Who can't pay doesn't teach; who does has an errand of his own, until the apprentice is back.
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        Change(static player => Purse.Change(player, Currency.Copper, 10 - Purse.BalanceOf(player, Currency.Copper)));
        Ask(CS_MASTERAPRTC_RELEASE_TASK, Id("Odo Marsh"), 0);
        Assert.False(Read(IsLearning));
        Change(static player => Purse.Change(player, Currency.Copper, 2_000));
        Ask(CS_MASTERAPRTC_RELEASE_TASK, Id("Odo Marsh"), 0);
        Ask(CS_MASTERAPRTC_RELEASE_TASK, Id("Odo Marsh"), 0);
        Assert.Equal((10L, true),
            Read(static player => (Purse.BalanceOf(player, Currency.Copper), player.Record(TaskRecordId).Find(0, 1220031) >= 0)));

        // A graduate is tested once a day.
        Change(static player => Masters.Graduate(player, player.World.Role("Odo Marsh")!));
        Ask(CS_MASTERAPRTC_FITHT_PRENCTICE, "Odo Marsh");
        Ask(CS_MASTERAPRTC_GET_FIGHT_AWARD, "Odo Marsh");
        Assert.Equal(10, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(31)));
        Ask(CS_MASTERAPRTC_GET_FIGHT_AWARD, "Odo Marsh");
        Ask(CS_MASTERAPRTC_GET_FIGHT_AWARD, "Odo Marsh");
        Assert.Equal(810, Read(static player => Purse.BalanceOf(player, Currency.Copper)));

        // What has been earned isn't lost when the two part.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        Ask(CS_MASTERAPRTC_FITHT_PRENCTICE, "Odo Marsh");
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(31)));
        Ask(CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, Id("Odo Marsh"));
        Assert.Equal((1_610L, 0),
            Read(static player => (Purse.BalanceOf(player, Currency.Copper), player.Record(MasterApprenticeFightReccord).Count)));
    }

    [Fact]
    public void TwoPartOnBothSidesAndTheirLessonEnds()
    {
        Execute("level 12");
        Ask(CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, Id("Quill"), 1);
        Learn("Joss Harrow");
        Ask(CS_MASTERAPRTC_APPLY_TASK, Visit);
        WaitUntil(() => Read(IsLearning));
        Ask(CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, Id("Joss Harrow"));
        Assert.Equal((0, "", false, 0, 0), Read(static player =>
            (player.Get(ObjPropDefine.PropMasterAprtc, 0), player.Get(ObjPropDefine.PropMasterName, ""), IsLearning(player),
                player.Record(MasterApprenticeReccord).Count, player.World.Role("Joss Harrow")!.Record(MasterApprenticeReccord).Count)));
    }

    [Fact]
    public void AMasterWhoCameTooLateIsAskedAgain()
    {
        Execute("level 12");

        // Asked in one moment, both answer in one, too.
        Change(static player =>
        {
            foreach (string master in (string[])["Joss Harrow", "Elia Frost"])
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC,
                    $"{player.World.Role(master)!.Uid}", 1);
        });
        WaitUntil(() => Read(static player => Has(player, "Joss Harrow")));
        Ask(CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, Id("Joss Harrow"));
        Assert.Equal((false, false), Read(static player => (Has(player, "Joss Harrow"), Has(player, "Elia Frost"))));
        Ask(CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, Id("Elia Frost"), 1);
        WaitUntil(() => Read(static player => Has(player, "Elia Frost")));
    }

    private static int Bond(Player player, string name) =>
        player.Record(MasterApprenticeReccord).Get<int>(player.Record(MasterApprenticeReccord).Find(1, name), 13);

    private static bool Has(Player player, string name) => player.Record(MasterApprenticeReccord).Find(1, name) >= 0;

    private static bool IsMasterHere(Player player) => player.World.Role("Elia Frost")!.Scene == player.Scene;

    private static bool IsLearning(Player player) =>
        Enumerable.Range(Visit, 3).Any(errand => player.Record(TaskRecordId).Find(0, errand) >= 0);

    private static void FinishErrand(Player player)
        => player.Record(TaskRecordId).Set(player.Record(TaskRecordId).Find(0, Visit), 4, (int)TaskStages.TASK_STAGE_FREE_SUBMIT);

    private void Learn(string master)
    {
        Execute($"ask \"{master}\" teach");
        Ask(CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, Id(master), 0, 0);
    }

    private string Id(string name) => Read(player => $"{player.World.Role(name)!.Uid}");

    private void Ask(MessageDefine.CSMasterAprtcMsg about, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, [(int)about, .. values]);
}
