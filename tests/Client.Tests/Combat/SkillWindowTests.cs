/*
 * Tests the skill window and the role's meridians together with a local server. ChangePlayer
 * prepares the player on the server, a click or a call to Meridians starts the action, and
 * WaitUntil waits until the client's views show the answer. Where nothing may happen, the tests
 * wait for a while and then compare the stones in the bag and the logged requests. A change of
 * scene replaces the role, so the helpers fetch its data again at each use.
 */
using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Tests.Role;
using Orrin.Client.Tests.Util;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine.Windows;
using Purse = Orrin.LocalServer.Features.Shared.Purse;

namespace Orrin.Client.Tests.Combat;

public sealed class SkillWindowTests : RoleFixture
{
    private const string Window = nameof(SkillPanel);
    private const int SkillsPerMeridian = 4;

    private static Meridians Meridians => Role.Get<Meridians>();

    /// <summary>
    /// The full name is needed because Purse alone is the server's class here.
    /// </summary>
    private static MoneyRecordData Money => Role.Get<Client.Features.Money.Purse>().moneyData;

    private static int StonesInBag => View<PackageDataView>().mPackItems.Values.Count(item => item.itemInfo!.IsBianStone);

    /// <summary>
    /// Counts the outgoing lines of the packet log with this message number. The log also holds
    /// earlier requests, so a test that repeats an action has to compare with an older count.
    /// </summary>
    private int TrainingRequests =>
        Packets.Count(static line => line.StartsWith("->", StringComparison.Ordinal) && line.Contains("(702)", StringComparison.Ordinal));

    private int FeedRequests =>
        Packets.Count(static line => line.StartsWith("->", StringComparison.Ordinal) && line.Contains("(714)", StringComparison.Ordinal));

    [Fact]
    public void TrainingCostsCopperAndEndsAtTheRolesLevel()
    {
        ChangePlayer(player => player.Set("Level", 3));
        SetCopper(400);
        UIManager.CreatePanel<SkillPanel>();
        FinishLoading();
        Click(Window, "UpGradeBtn");
        WaitUntil(() => LevelOf(1) == 2);

        Wait(1);
        // The skill is at level 2 and the role at 3, so the level would allow another training.
        // The copper left from 400 does not, and the click must not even send a request.
        Click(Window, "UpGradeBtn");
        FinishLoading();
        Assert.Equal(1, TrainingRequests);

        SetCopper(1_000_000);
        UIManager.HideAllPanelAboveNormal(true);
        UIManager.CreatePanel<SkillPanel>();
        FinishLoading();
        Wait(1);
        Click(Window, "OneKeyUpGradeBtn");
        // With enough copper, one click trains several skills, up to the role's level of 3.
        WaitUntil(() => LevelOf(1) == 3 && LevelOf(2) == 3);
    }

    /// <summary>Free gold replaces missing bound gold, in the window and on the server.</summary>
    [Fact]
    public void TrainingCostsTheCurrencyOfItsTable()
    {
        var step = new SkillLvUpTemplate { index = 1, lv = 2, capitalType = (int)Currency.BindGold, capitalAmount = 30 };
        using var steps = new TestTable<SkillLvUpData>(step);
        ChangePlayer(player =>
        {
            player.Set("Level", 2);
            // The server reads its own table, so the price has to be changed there as well, or the
            // two sides would disagree.
            SkillLvUpTemplate serverStep = player.World.Tables.Get<SkillLvUpData>().Find(step.GetKey())!;
            (serverStep.capitalType, serverStep.capitalAmount) = (step.capitalType, step.capitalAmount);
            // Change adds an amount, so the difference brings the balance to exactly 20, whatever
            // it was.
            Purse.Change(player, Currency.BindGold, 20 - Purse.BalanceOf(player, Currency.BindGold));
        });
        long gold = Money.MGold;
        UIManager.CreatePanel<SkillPanel>();
        FinishLoading();
        Assert.Equal("30", TextOf(Window, "SkillCoin"));
        Click(Window, "OneKeyUpGradeBtn");
        WaitUntil(static () => LevelOf(1) == 2);
        FinishLoading();
        // Of the price of 30, 20 come from the bound gold, which is then empty, and the missing 10
        // from the free gold.
        Assert.Equal((gold - 10, 0), (Money.MGold, Money.MBindGold));
    }

    [Fact]
    public void StonesAreSetIntoAcupointsFedMixedAndRemoved()
    {
        ChangePlayer(player => player.Set("Level", 16));
        SetCopper(1_000_000);
        // The second round repeats everything with the new role after a change of scene. The
        // skills are known by then, so Learn returns early.
        for (int scene = 0; scene < 2; scene++)
        {
            for (int type = 0; type < Meridians.Types; type++)
            {
                for (int index = 0; index < SkillsPerMeridian; index++)
                    Learn(Meridians.GetPassivitySkill(type, index)!);
                // Four learned skills open the first two acupoints of a meridian, but not the
                // third.
                Assert.Equal([true, true, false], Meridians.GetMeridianList(type).Take(3).Select(Meridians.IsOpen));
            }

            Meridian acupoint = Meridians.GetAcupointInfo(1, 1)!;
            // Of these three stones, one is set into the acupoint, and Mix uses one and offers
            // another. The eight below are food for one batch of five, with three left over.
            ChangePlayer(player => LocalServer.Features.Shared.Bag.Add(player, "BianStone42", 3));
            ChangePlayer(player => LocalServer.Features.Shared.Bag.Add(player, "BianStone01", 8));
            ChangePlayer(player => player.Set("MeridianLevel", 12));
            ShowAcupoint(acupoint);
            Meridians.SetStone(View<PackageDataView>().GetListByItemId("BianStone42")[0], acupoint.pos);
            WaitUntil(() => Stone(acupoint) is { itemID: "BianStone42" });

            FeedUntilClosed(acupoint);
            Mix(acupoint);
            int before = StonesInBag;
            Meridians.TakeStone(acupoint.pos);
            // Waits for both views, since the stone has to leave the acupoint and come back to the
            // bag.
            WaitUntil(() => Stone(acupoint) is null && StonesInBag == before + 1);
            ChangeScene();
        }
    }

    [Fact]
    public void AStoneOfTheHighestLevelIsNotFed()
    {
        ChangePlayer(static player =>
        {
            player.Set("Level", 16);
            player.Container(DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX)[1]!.Set("Level", 10);
            LocalServer.Features.Shared.Bag.Add(player, "BianStone01", 8);
        });
        Meridian acupoint = Meridians.GetAcupointInfo(0, 0)!;
        // The window must not open before the client knows the new level, or it would offer the
        // feeding.
        WaitUntil(() => Stone(acupoint) is { totalLevel: 10 });
        ShowAcupoint(acupoint);
        Click(Window, "Tab02");
        int before = StonesInBag;
        Click(Window, "OnekeyBtn");
        Wait(1);
        // No stone is gone, no request was sent, and the button still has the text for starting,
        // so no series is running.
        Assert.Equal((before, 0, TextManager.GetUIString("OneKeyForge")),
            (StonesInBag, FeedRequests, NodeOf(Window)!.FindBelow("OnekeyBtn")!.FindBelow("Text")!.GetComponent<Text>()!.Content));
    }

    /// <summary>The player selects it between two batches of the series.</summary>
    [Fact]
    public void ASeriesFeedsAStoneWithASoulOnlyAfterAConfirmation()
    {
        ChangePlayer(static player =>
        {
            player.Set("Level", 16);
            LocalServer.Features.Shared.Bag.Add(player, "BianStone42", 1);
            LocalServer.Features.Shared.Bag.Add(player, "BianStone01", 8);
        });
        Meridian acupoint = Meridians.GetAcupointInfo(0, 0)!;
        WaitUntil(() => Stone(acupoint) is not null);
        ShowAcupoint(acupoint);
        Click(Window, "Tab02");
        int before = StonesInBag;
        Click(Window, "OnekeyBtn");
        // The first batch takes five stones. The series is still running at this moment, and the
        // stone with a soul is selected before its next batch.
        WaitUntil(() => StonesInBag == before - 5);
        NodeOf(Window)!.FindBelow("StoneDevour")!.GetComponent<ForgePage>()!
            .OnStoneClicked(View<PackageDataView>().GetListByItemId("BianStone42")[0]);
        Wait(2);
        WaitForServer();
        // The counts have not moved since the first batch, so the series is held up by the prompt
        // and has sent nothing for the new stone.
        Assert.Equal((before - 5, 1), (StonesInBag, FeedRequests));

        Click(nameof(SystemPrompt), "sure");
        WaitUntil(() => View<PackageDataView>().GetListByItemId("BianStone42").Count == 0);
    }

    [Fact]
    public void AStoneCanBeRemovedIntoABagWithoutGaps()
    {
        ChangePlayer(player => player.Set("Level", 16));
        WaitUntil(() => Meridians.Level > 0 && View<MeridianDataView>().meridianPosItemDic.Count > 0);
        // The condition for this test: there is no free position between the items. Taking out the
        // stone has to work nevertheless.
        Assert.Equal(0, View<PackageDataView>().GetFreeBagPos());
        Meridians.TakeStone(View<MeridianDataView>().meridianPosItemDic.Keys.First());
        WaitUntil(() => View<MeridianDataView>().meridianPosItemDic.Count == 0);
    }

    [Fact]
    public void AnAcupointThatBecomesEmptyGetsItsDotAtOnce()
    {
        ChangePlayer(player => player.Set("Level", 16));
        WaitUntil(() => Meridians.Level > 0 && View<MeridianDataView>().meridianPosItemDic.Count > 0);
        MakeRoleReady();
        Meridian acupoint = Meridians.GetAcupointInfo(0, 0)!;
        ShowAcupoint(acupoint);
        Assert.False(HasDot());
        Meridians.TakeStone(acupoint.pos);
        WaitUntil(() => Stone(acupoint) is null);
        // One update must be enough for the dot, without opening the window again.
        UpdateRedDots();
        Assert.True(HasDot());

        bool HasDot() => NodeOf(Window)!.FindBelow("Acupoint01")!.FindBelow("redPoint")!.Active;
    }

    [Fact]
    public void RemainingDodgesAreKeptAfterAChangeOfScene()
    {
        const string dodge = "12501";
        ChangePlayer(player => player.Set("Level", 16));
        // A separate change, because the skill must already be in the container after the new
        // level; First throws if it is not.
        ChangePlayer(player => player.Container(DataViewRecordNameDefine.SKILLVIEWID).Items
            .First(skill => skill.Get("Config", "") == dodge).Set("StorageNum", 1));
        ChangeScene();
        Assert.Equal(1, View<SkillDataView>().GetSkillById(dodge)!.storageNum);
    }

    private void ChangeScene()
    {
        var before = Role;
        // From scene 12 the player goes to 11, and from elsewhere to 12, so the scene really
        // changes.
        ChangePlayer(player => player.GoTo(player.World.Scene(player.Scene!.Number == 12 ? 11 : 12)!));
        // A new role alone is not enough, as its data arrives later. The bag needs at least one
        // stone, or this wait cannot end.
        WaitUntil(() => Role != before && Meridians.Level > 0 && StonesInBag > 0);
    }

    private static int LevelOf(int skill) => View<SkillDataView>().GetSkillByIndex(skill)?.level ?? 0;

    private static MeridianItem? Stone(Meridian acupoint) => View<MeridianDataView>().meridianPosItemDic.GetValueOrDefault(acupoint.pos);

    private void SetCopper(long amount) => ChangePlayer(player => player.Record("capital_rec").Set(0, 2, amount));

    private void Learn(PassiveSkill skill)
    {
        if (Meridians.LevelOf(skill.id) > 0)
            return;
        // Names the obstacle at once, where the wait below would merely run out of time.
        Assert.Equal(Meridians.Obstacle.None, Meridians.FindObstacle(skill));
        Skills.OnLogicPassiveSkillUpgrade(skill.id);
        WaitUntil(() => Meridians.LevelOf(skill.id) == 1);
    }

    private void ShowAcupoint(Meridian acupoint)
    {
        UIManager.CreatePanel<SkillPanel>(window =>
        {
            window.ShowTab(1);
            window.ShowAcupoint(acupoint);
        });
        FinishLoading();
    }

    /// <summary>Closing the window ends a series of feedings, and keeps the remaining stones.</summary>
    private void FeedUntilClosed(Meridian acupoint)
    {
        FinishLoading();
        Click(Window, "Tab02");
        int before = StonesInBag, oldRequests = FeedRequests;
        Click(Window, "OnekeyBtn");
        WaitUntil(() => StonesInBag == before - 5);
        UIManager.HidePanel(Window);
        // Gives a further batch time to appear. The three remaining stones and the single new
        // request show that none was sent.
        Wait(3);
        Assert.Equal((before - 5, oldRequests + 1), (StonesInBag, FeedRequests));
        Assert.True(Stone(acupoint)!.totalLevel > 0);
    }

    private void Mix(Meridian acupoint)
    {
        // The result is first an offer in TempExtractPakList, separated by commas, and does not
        // count until the player decides.
        Meridians.Mix(acupoint.pos, View<PackageDataView>().GetListByItemId("BianStone42")[0].uniqueId);
        WaitUntil(() => Stone(acupoint)!.TempExtractPakList.Length > 0);
        string[] offer = Stone(acupoint)!.TempExtractPakList.Split(',');

        // Until the player has decided about the result, no other stone can be mixed into this one.
        int stones = StonesInBag;
        Meridians.Mix(acupoint.pos, View<PackageDataView>().GetListByItemId("BianStone42")[0].uniqueId);
        WaitForServer();
        Assert.Equal((stones, string.Join(',', offer)), (StonesInBag, Stone(acupoint)!.TempExtractPakList));
        Meridians.DecideMix(acupoint.pos, keeps: true);
        // The kept packages must be those of the offer, in the same order. While the entry is
        // missing, the empty default keeps the wait going.
        WaitUntil(() => Stone(acupoint)!.packageDic.GetValueOrDefault(1, []).Select(package => $"{package}").SequenceEqual(offer));
    }
}
