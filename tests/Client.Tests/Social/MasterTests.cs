/*
 * Covers masters and apprentices: trial awards, the search, lessons, graduation, and the dot of
 * the daily card. Most situations are made by writing rows directly into the server's records,
 * after which the tests read the client's dots, pages and quest log. In the apprentice record,
 * column 13 is the state that decides much of this: 1 for an apprentice who is still learning, 2
 * for one who has graduated.
 */
using System.Linq;
using Orrin.Client.Features.Friends;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Tests.Role;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Tests.Social;

public sealed class MasterTests : RoleFixture
{
    [Fact]
    public void AFinishedTrialHasADotUntilItsAwardIsClaimed()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 31);
            player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Add($"{player.World.Role("Odo Marsh")!.Uid}",
                new WideStr("Odo Marsh"), 30, 1, 1, 1, 2_000, new WideStr(""), 0L, 0, 0, 0, 0L, 2);
            // The second value is the end of the trial, 60 seconds from now, and the third tells
            // whether the award was claimed. Moving the clock by two minutes therefore finishes
            // the trial.
            player.Record(DataViewRecordNameDefine.MasterApprenticeFightReccord).Add(
                new WideStr("Odo Marsh"), player.World.UnixTime + 60, 0);
        });
        MakeRoleReady();
        Assert.False(HasDot(Kind.MATestingRedPointTipper));
        ChangePlayer(static player => player.World.AdvanceTo(player.World.Now.AddMinutes(2)));
        Assert.True(HasDot(Kind.MATestingRedPointTipper) && HasDot(Kind.FriendRedPointTipper) && HasDot(Kind.MailRedPointTipper));
        // Claiming has to clear the dots above as well, not just the trial's own.
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.MasterApprenticeFightReccord).Set(0, 2, 1));
        Assert.False(HasDot(Kind.MATestingRedPointTipper) || HasDot(Kind.FriendRedPointTipper));

        // Without the apprentice there is no award.
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.MasterApprenticeFightReccord).Set(0, 2, 0));
        Assert.True(HasDot(Kind.MATestingRedPointTipper));
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Clear());
        Assert.False(HasDot(Kind.MATestingRedPointTipper));
    }

    [Fact]
    public void TheSearchClosesOnceNoOtherApprenticeIsAllowed()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 40);
            // With this value a single apprentice fills the places, so accepting one must close
            // the page. The test with two apprentices sets 5.
            player.Set(ObjPropDefine.TopTeacherLv, 1);
        });
        MakeRoleReady();
        SubMAPanel.OpenMasterApprentice(SubMAPanel.OperationT.FindApprentice);
        FinishLoading();
        var page = UIManager.GetPanelScript<FriendPanel>()!.Pages!.Get<SubFindMaster>()!;
        Assert.True(page.IsOpened);
        string uid = ReadPlayer(static player => $"{player.World.Role("Sera Wren")!.Uid}");
        Mentoring.OnLogicQueryAddMA((int)SubMAPanel.OperationT.FindApprentice, uid);
        // The page closes by itself after the server has added the bond; nothing here closes it.
        WaitUntil(() => !page.IsOpened);
    }

    [Fact]
    public void TheMenuOfAnApprenticeEndsTheLessonOfThisApprentice()
    {
        string[] names = ["Odo Marsh", "Sera Wren"];
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 40);
            player.Set(ObjPropDefine.TopTeacherLv, 5);
        });
        MakeRoleReady();
        foreach (string name in names)
            Mentoring.OnLogicQueryAddMA(0, ReadPlayer(player => $"{player.World.Role(name)!.Uid}"));
        var bonds = Role.Get<Mentoring>().masterApprenticeReccord;
        // Both bonds must have arrived before their rows are changed below, as rows 0 and 1 don't
        // exist until then.
        WaitUntil(() => bonds.GetValueList().Count == names.Length);
        ChangePlayer(static player =>
        {
            // The lessons are paid for in copper, so the purse is filled first.
            Purse.Change(player, Currency.Copper, 1_000_000);
            foreach (int row in (int[])[0, 1])
                player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Set(row, 13, 1);
        });
        // Starts a lesson with each apprentice in one go, which shows up as two quests with their
        // names as partners.
        Mentoring.OnLogicMAOneKey(copper: true);
        WaitUntil(() => LessonsWith(names).Length == 2);

        // The menu is opened for the second apprentice on purpose: if it acted on the first one in
        // the list, the remaining lesson would be the wrong one.
        MentoringPage.Show<SubMAPopMenu>(menu =>
            menu.ShowBeside(menu.Node, MasterApprenticeItem.MAItemType.Apprentice, bonds.GetMAItem(names[1])!));
        FinishLoading();
        Click(nameof(FriendPanel), "MyShiMenBtn4");
        WaitForServer();
        // Only the lesson with Odo Marsh is left, since the one with Sera Wren was ended.
        Assert.Equal(names[..1], LessonsWith(names));
    }

    [Fact]
    public void AGraduateIsNoLongerChosen()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 40);
            player.Set(ObjPropDefine.TopTeacherLv, 1);
            player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Add($"{player.World.Role("Odo Marsh")!.Uid}",
                new WideStr("Odo Marsh"), 30, 1, 1, 1, 2_000, new WideStr(""), 0L, 0, 0, 0, 0L, 1);
        });
        MakeRoleReady();
        FriendPanel.Show(FriendPanel.FriendPanelTab.apprentice);
        FinishLoading();
        Click(nameof(FriendPanel), "PlayerItem01/Head");
        // The node is kept and checked again after the graduation, so the test sees the same
        // buttons vanish without another click.
        var operations = NodeOf(nameof(FriendPanel))!.FindBelow("ApprenticeOperation")!;
        Assert.True(operations.Active);
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Set(0, 13, 2));
        Assert.False(operations.Active);
    }

    /// <summary>
    /// The choice moves on as pupils graduate: from the first row to the second, and to the
    /// player's own name when no pupil is left.
    /// </summary>
    [Fact]
    public void TheNextPupilIsShownAfterAGraduation()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 31);
            foreach (string name in (string[])["Odo Marsh", "Sera Wren"])
                player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Add($"{player.World.Role(name)!.Uid}",
                    new WideStr(name), 30, 1, 1, 1, 2_000, new WideStr(""), 0L, 0, 0, 0, 0L, 1);
        });
        MakeRoleReady();
        MentoringPage.Show<SubMATaskProcess>();
        FinishLoading();
        var page = UIManager.GetPanelScript<FriendPanel>()!.Pages!.Get<SubMATaskProcess>()!;
        Assert.Equal("Odo Marsh", page.Chosen);
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Set(0, 13, 2));
        Assert.Equal("Sera Wren", page.Chosen);
        ChangePlayer(static player => player.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Set(1, 13, 2));
        Assert.Equal(ObjectManager.mRole!.Name, page.Chosen);
    }

    [Fact]
    public void CardsHaveADotUntilTodaysAwardIsClaimed()
    {
        MakeRoleReady();
        Assert.False(HasDot(Kind.CardRedPointTipper));
        ChangePlayer(static player => player.Set(ObjPropDefine.ForeverCardState, 1));
        Assert.True(HasDot(Kind.CardRedPointTipper) && HasDot(Kind.MallRedPointTipper));
        // The flag has one bit for each card type, so claiming is imitated by setting the bit at
        // this card's position.
        ChangePlayer(static player => player.Set(ObjPropDefine.CardPickedFlag, 1 << (int)MessageDefine.EmCardType.EM_CARD_FORERVER));
        Assert.False(HasDot(Kind.CardRedPointTipper));
    }

    /// <summary>
    /// Other quests may be in the log too, so only those whose partner is one of the given names
    /// are returned, in the order of the log.
    /// </summary>
    private static string[] LessonsWith(string[] names) => [.. Role.Get<QuestLog>().taskRecordData.GetAllData().Values
        .Select(static quest => quest.partnerName).Where(names.Contains)];

    private static bool HasDot(Kind dot)
    {
        // The dots are recalculated on each call, so a test can change the player and ask again at
        // once.
        UpdateRedDots();
        return RedPointTiperManager.GetRedPointTipper(dot)!.ShowRed;
    }
}
