/*
 * Tests the bond between master and apprentice from both sides, with travellers of the server's
 * world as partners. Requests go out through SendMaster, while Change and commands move the clock,
 * fill the purse or edit records to reach states that would take days of play. The results are
 * read from the bond record, the task record and the player's properties. Within a test the order
 * counts: a bond is formed first, lessons and fights build on it, and graduation or separation
 * ends it. Where a traveller has to answer, the tests wait for the effect instead of checking at
 * once.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine.CSMasterAprtcMsg;

namespace Orrin.LocalServer.Tests;

/// <summary>Masters and apprentices: the player and travellers.</summary>
public sealed class MasterTests : ServerFixture
{
    /// <summary>
    /// The first of three consecutive quests, 1220021 to 1220023, that IsLearning accepts as a
    /// lesson.
    /// </summary>
    private const int VisitQuest = 1220021;

    [Fact]
    public void ApprenticesTakeLessonsAndGraduate()
    {
        Execute("level 12");
        FindMaster("Elia Frost");
        // PropMasterAprtc is 1 for an apprentice and 2 for a master. The bond's state is 0 during
        // the trial, 1 after it and 2 after graduation.
        Assert.Equal((1, "Elia Frost", 0), Read(static player =>
            (player.Get(ObjPropDefine.PropMasterAprtc, 0), player.Get(ObjPropDefine.PropMasterName, ""), BondState(player, "Elia Frost"))));

        // Five lessons a day. Each ends with its quest, and gives its awards once.
        for (int i = 1; i <= 5; i++)
        {
            SendMaster(CS_MASTERAPRTC_APPLY_TASK, VisitQuest);
            WaitUntil(() => Read(IsLearning));
            long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
            Change(FinishQuest);
            // FinishQuest only sets the stage. The server then has to count the lesson, pay 300
            // copper and remove the quest: with 1,000 copper before the third lesson, this expects
            // (3, 1300, false).
            Assert.Equal((i, copper + 300, false), Read(static player =>
                (player.Get(ObjPropDefine.MasterAprtcFinishTaskTimes, 0), Purse.BalanceOf(player, Currency.Copper), IsLearning(player))));
        }
        // Collects from here on, so the notice checked below can't stem from the five lessons
        // before.
        List<string> notices = ReceiveNotices();
        SendMaster(CS_MASTERAPRTC_APPLY_TASK, VisitQuest);
        Assert.Equal((false, "lesson_enough"), (Read(IsLearning), notices.LastOrDefault()));

        // The trial period ends after a day.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        Assert.Equal(1, Read(static player => BondState(player, "Elia Frost")));

        // The master comes when called.
        Execute("go 12");
        EnterScene();
        // Without this check, the wait below would prove nothing if the master were already here.
        Assert.False(Read(IsMasterInScene));
        Send(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, (int)CallTypeDefine.CALL_TYPE_MASTERAPRTC);
        WaitUntil(() => Read(IsMasterInScene));

        // Apprentices can't graduate before their plan is complete.
        SendMaster(CS_APRTC_APPLAY_FINISH_PLAN, "Wei");
        SendMaster(CS_GET_APRTC_PLAN, "Wei");
        SendMaster(CS_GET_FINISH_APRTC_AWARD);
        // Still at stage 1, so none of the three requests above moved the plan on.
        Assert.Equal(1, Read(static player => player.Notes<Plans.Plan>().Stage));

        // This power makes the player lead a ranking. That gives a title, which recalculates the power, so the first try may fail.
        for (int i = 0; i < 6; i++)
        {
            Change(static player =>
            {
                player.Set(ObjPropDefine.PropBattleAbility, 9_000);
                // Raises the counts in the same step as the power, so that the claim that follows
                // finds both.
                Plans.Count(player, static plan => (plan.Lessons, plan.Zones, plan.Errands) = (9, 9, 9));
            });
            SendMaster(CS_GET_FINISH_APRTC_AWARD);
        }
        // Rounds beyond those needed do no harm, as the plan must stand at 5 after all six.
        Assert.Equal(5, Read(static player => player.Notes<Plans.Plan>().Stage));
        Execute("level 30");
        SendMaster(CS_APRTC_APPLAY_FINISH_PLAN, "Wei");
        // This request was refused further up. Now the plan is complete and the player has level
        // 30, but the master's answer may take a while.
        WaitUntil(() => Read(static player => BondState(player, "Elia Frost") == 2));
        // A graduate is no longer an apprentice but keeps the master's name. A separation clears
        // the name, too.
        Assert.Equal((0, "Elia Frost", 1), Read(static player => (player.Get(ObjPropDefine.PropMasterAprtc, 0),
            player.Get(ObjPropDefine.PropMasterName, ""), player.Get(ObjPropDefine.TopTeacherLv, 0))));
    }

    [Fact]
    public void MastersTeachWithinTheirRankAndTestGraduates()
    {
        Execute("level 31");
        Execute("ask \"Odo Marsh\" teach");
        // The 1 makes the player the master. FindMaster sends 0 in its place to become the
        // apprentice.
        SendMaster(CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, UidOf("Odo Marsh"), 1, 0);
        SendMaster(CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, UidOf("Sera Wren"), 0);
        Assert.Equal((2, 0, false),
            Read(static player => (player.Get(ObjPropDefine.PropMasterAprtc, 0), BondState(player, "Odo Marsh"),
                HasBond(player, "Sera Wren"))));

        // Masters must pay for a lesson. During it, they have a quest of their own.
        long copper = Read(static player => Purse.BalanceOf(player, Currency.Copper));
        // Sets the purse to exactly 10 copper by adding the difference. With 250 copper, the
        // change is -240.
        Change(static player => Purse.Change(player, Currency.Copper, 10 - Purse.BalanceOf(player, Currency.Copper)));
        SendMaster(CS_MASTERAPRTC_RELEASE_TASK, UidOf("Odo Marsh"), 0);
        Assert.False(Read(IsLearning));
        Change(static player => Purse.Change(player, Currency.Copper, 2_000));
        // The lesson costs 2,000 copper, which takes the purse from 2,010 back to 10. The repeated
        // request must not charge again.
        SendMaster(CS_MASTERAPRTC_RELEASE_TASK, UidOf("Odo Marsh"), 0);
        SendMaster(CS_MASTERAPRTC_RELEASE_TASK, UidOf("Odo Marsh"), 0);
        Assert.Equal((10L, true),
            Read(static player => (Purse.BalanceOf(player, Currency.Copper), player.Record(TaskRecordId).Find(0, 1220031) >= 0)));

        // A graduate is tested once a day.
        Change(static player => Masters.Graduate(player, player.World.Role("Odo Marsh")!));
        SendMaster(CS_MASTERAPRTC_FITHT_PRENCTICE, "Odo Marsh");
        SendMaster(CS_MASTERAPRTC_GET_FIGHT_AWARD, "Odo Marsh");
        // Claimed right after the fight began, the award isn't paid yet.
        Assert.Equal(10, Read(static player => Purse.BalanceOf(player, Currency.Copper)));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(31)));
        SendMaster(CS_MASTERAPRTC_GET_FIGHT_AWARD, "Odo Marsh");
        SendMaster(CS_MASTERAPRTC_GET_FIGHT_AWARD, "Odo Marsh");
        // After 31 minutes the fight pays 800 copper, and only for the first of the two claims: 10
        // + 800 = 810.
        Assert.Equal(810, Read(static player => Purse.BalanceOf(player, Currency.Copper)));

        // Unclaimed awards are paid when the bond ends.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        SendMaster(CS_MASTERAPRTC_FITHT_PRENCTICE, "Odo Marsh");
        Change(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(31)));
        SendMaster(CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, UidOf("Odo Marsh"));
        // The second fight was never claimed, yet the separation pays it: 810 + 800 = 1,610. Its
        // row goes, too.
        Assert.Equal((1_610L, 0),
            Read(static player => (Purse.BalanceOf(player, Currency.Copper), player.Record(MasterApprenticeFightReccord).Count)));
    }

    /// <summary>The master finds the apprentice's lesson by this name.</summary>
    [Fact]
    public void TheMastersQuestFollowsTheNameOfTheApprentice()
    {
        Execute("level 31");
        Execute("ask \"Odo Marsh\" teach");
        SendMaster(CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, UidOf("Odo Marsh"), 1, 0);
        Change(static player => Purse.Change(player, Currency.Copper, 2_000));
        SendMaster(CS_MASTERAPRTC_RELEASE_TASK, UidOf("Odo Marsh"), 0);
        Change(static player => player.World.Rename(player.World.Role("Odo Marsh")!, "Odo Reed"));
        // Column 6 of the master's quest holds the apprentice's name, which has to change along
        // with the role's.
        Assert.Equal("Odo Reed", Read(static player => player.Record(TaskRecordId).ValueOf(1220031, 6, "")));
    }

    [Fact]
    public void SeparationEndsTheBondOfBothAndTheLesson()
    {
        Execute("level 12");
        // Nobody waits for this answer. The player's record must be empty at the end, so this
        // request mustn't leave a bond either.
        SendMaster(CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, UidOf("Quill"), 1);
        FindMaster("Joss Harrow");
        SendMaster(CS_MASTERAPRTC_APPLY_TASK, VisitQuest);
        WaitUntil(() => Read(IsLearning));
        SendMaster(CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, UidOf("Joss Harrow"));
        // Both records are checked, because the separation has to remove the row of the former
        // master as well.
        Assert.Equal((0, "", false, 0, 0), Read(static player =>
            (player.Get(ObjPropDefine.PropMasterAprtc, 0), player.Get(ObjPropDefine.PropMasterName, ""), IsLearning(player),
                player.Record(MasterApprenticeReccord).Count, player.World.Role("Joss Harrow")!.Record(MasterApprenticeReccord).Count)));
    }

    [Fact]
    public void AMasterWhoAnsweredTooLateCanBeAskedAgain()
    {
        Execute("level 12");

        // Both masters are asked in the same step, and so answer in the same step.
        Change(static player =>
        {
            foreach (string master in (string[])["Joss Harrow", "Elia Frost"])
                player.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC,
                    $"{player.World.Role(master)!.Uid}", 1);
        });
        // The first master asked is also the first to answer, and gets the bond. The other's
        // answer then comes too late.
        WaitUntil(() => Read(static player => HasBond(player, "Joss Harrow")));
        SendMaster(CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, UidOf("Joss Harrow"));
        // The late answer mustn't turn into a bond once the first one is gone.
        Assert.Equal((false, false), Read(static player => (HasBond(player, "Joss Harrow"), HasBond(player, "Elia Frost"))));
        SendMaster(CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, UidOf("Elia Frost"), 1);
        WaitUntil(() => Read(static player => HasBond(player, "Elia Frost")));
    }

    /// <summary>
    /// Finds the row by the name in column 1 and reads the state from column 13. There must be a
    /// bond with this name, as Find gives a negative row otherwise.
    /// </summary>
    private static int BondState(Player player, string name) =>
        player.Record(MasterApprenticeReccord).Get<int>(player.Record(MasterApprenticeReccord).Find(1, name), 13);

    private static bool HasBond(Player player, string name) => player.Record(MasterApprenticeReccord).Find(1, name) >= 0;

    private static bool IsMasterInScene(Player player) => player.World.Role("Elia Frost")!.Scene == player.Scene;

    /// <summary>
    /// Looks only for the row, whatever the quest's stage.
    /// </summary>
    private static bool IsLearning(Player player) =>
        Enumerable.Range(VisitQuest, 3).Any(quest => player.Record(TaskRecordId).Find(0, quest) >= 0);

    /// <summary>
    /// Needs VisitQuest in the task record, so wait for IsLearning before calling this.
    /// </summary>
    private static void FinishQuest(Player player)
        => player.Record(TaskRecordId).Set(player.Record(TaskRecordId).Find(0, VisitQuest), 4, (int)TaskStages.TASK_STAGE_FREE_SUBMIT);

    /// <summary>
    /// The command has to come first, because the message only confirms what it started.
    /// </summary>
    private void FindMaster(string master)
    {
        Execute($"ask \"{master}\" teach");
        SendMaster(CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, UidOf(master), 0, 0);
    }

    private string UidOf(string name) => Read(player => $"{player.World.Role(name)!.Uid}");

    private void SendMaster(MessageDefine.CSMasterAprtcMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, [(int)message, .. values]);
}
