/*
 * Checks how the scene a role enters decides its abilities, the parts of the main window and the
 * prompts it gets. A test sets GameSceneManager.sceneID first, sometimes with a replaced scene
 * table, and then calls MakeRoleReady, because the mode is applied when the role becomes ready. A
 * change of scene is played as OnLeaveScene where needed, a new sceneID, ReplaceRole and
 * MakeRoleReady, in this order. Server messages are sent before or after that step, depending on
 * whether they should meet a loading or a finished client.
 */
using System.Linq;
using Orrin.Client.Features.Activities;
using Orrin.Client.MainView;
using Orrin.Client.Scene;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Util;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Role;

public sealed class SceneModeTests : RoleFixture
{
    private const int JailScene = 450;

    /// <summary>
    /// The scene ID is static and would leak into other tests, so it is remembered here and put
    /// back in Dispose.
    /// </summary>
    private readonly int _sceneBefore = GameSceneManager.sceneID;

    public override void Dispose()
    {
        GameSceneManager.sceneID = _sceneBefore;
        base.Dispose();
    }

    [Theory]
    [InlineData(7, "", true)]
    [InlineData(7, "SecretScene", false)]
    [InlineData(7, "ArenaScene", false)]
    [InlineData(7, "TeamScene", false)]
    [InlineData(7, "EnemyChallenge", false)]
    [InlineData(7, "FrontierTreasuryScene", false)]
    [InlineData(7, "GuildChaosFightScene", false)]
    [InlineData(JailScene, "", false)]
    [InlineData(3001, "BattleGuide", true)]
    [InlineData(3001, "TeamScene", true)] // the first mode that fits counts
    public void TheModeDecidesWhetherTheRoleCanLeap(int id, string script, bool canLeap)
    {
        // Replaces the scene table until the end of the test, so that the row under test is the
        // one the client finds for this ID.
        using var scenes = new TestTable<SceneClientData>(new SceneClient { id = id, script = script, BornPos = "0,0,0" });
        GameSceneManager.sceneID = id;
        // Starts from the opposite value, so the assertion holds only if becoming ready has really
        // set the flag.
        Role.canUseQinggong = !canLeap;
        MakeRoleReady();
        Assert.Equal(canLeap, Role.canUseQinggong);
    }

    [Fact]
    public void TheFirstVisitToTheCityIntroducesTheActivities()
    {
        const string SeenKey = "KeyFirstInMainCityWei";
        // The preference outlives a test, so it is deleted both before, for this to count as the
        // first visit, and after.
        Preferences.Delete(SeenKey);
        GameSceneManager.sceneID = 12;
        ChangePlayer(static player => player.Set(ObjPropDefine.PropLevel, 10));
        ReplaceRole();
        MakeRoleReady();
        Wait(60);
        Assert.Equal((true, 1), (UIManager.HasPanel<ActivityIntroPanel>(), Preferences.GetInt(SeenKey)));
        Preferences.Delete(SeenKey);
    }

    [Fact]
    public void TheTowersDisplayIsOnlyShownInTheTower()
    {
        GameSceneManager.sceneID = GameConfigManager.GetIntVal("TowerScene");
        // Sent before the role is ready: the countdown has to survive until the window exists. The
        // 65,000 milliseconds show as 01:05.
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_WORLD_TOWER,
            S2C_Tower_SubMsg.S2C_TOWER_SUBMSG_CHALLENGE_COUNTDOWN, 12, 65_000));
        MakeRoleReady();
        Assert.Equal((true, "01:05"), (Main("TowerIndex").ActiveInTree, Main("FightTime/CountDown").GetComponent<Text>()!.Content));
        // Switching on the map itself isn't enough to show it in the tower, because a node is only
        // active in the tree if its parents are, too.
        Main("map").Active = true;
        Assert.False(Main("map").ActiveInTree);

        GameSceneManager.OnLeaveScene();
        GameSceneManager.sceneID = 11;
        // A new role in an ordinary scene must get the normal display back: nothing of the tower
        // may remain, and the map is visible again.
        ReplaceRole();
        MakeRoleReady();
        Assert.Equal((false, false, true), (Main("TowerIndex").ActiveInTree, Main("FightTime").ActiveInTree, Main("map").ActiveInTree));

        static Node Main(string path) => NodeOf(nameof(PlayerMainPanel))!.FindChild(path)!;
    }

    /// <summary>The scene doesn't tell which items to list: several dungeons share it, and bring different ones.</summary>
    [Fact]
    public void ADailyDungeonListsAllThatTheRunHasBrought()
    {
        GameSceneManager.sceneID = 523;
        MakeRoleReady();
        PlayerMainPanel window = UIManager.GetPanelScript<PlayerMainPanel>()!;
        window.EnterMode(Role, MainMode.DailyZone);
        // Two different items are recorded, so two lines are expected, whatever their amounts of 8
        // and 3.
        ChangePlayer(static player =>
        {
            player.Record(DataViewRecordNameDefine.SecretDailyDropRecordData).Put("Item2010001", 8);
            player.Record(DataViewRecordNameDefine.SecretDailyDropRecordData).Put("Item3120001", 3);
        });
        var lines = new List<Text>();
        window.Node.FindChild("DropItem")!.GetComponentsBelow(lines);
        Assert.Equal(2, lines.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnlyTheWinnerIsOfferedTheStoneOfDeeds(bool changesRole)
    {
        // The last scene and its result are static and tell the next scene that a challenge was
        // won. Releasing the manager, as for a change of role, has to forget them, or another role
        // would get the offer.
        GameSceneManager.lastSceneId = GameConfigManager.GetIntVal("ChallengeSceneId");
        GameSceneManager.lastResult = 1;
        if (changesRole)
            GameSceneManager.Release();
        GameSceneManager.sceneID = 11;
        ReplaceRole();
        MakeRoleReady();
        Wait(10);
        Assert.Equal(!changesRole, UIManager.HasPanel<SystemPrompt>());
    }

    [Theory]
    [InlineData(7)] // a battle, which delays the invitation
    [InlineData(11)]
    public void APlayerWhoLeavesBeforeTheTreasuryInvitesIsInvitedInTheNextScene(int firstScene)
    {
        using var scenes = new TestTable<SceneClientData>(
            new SceneClient { id = 7, script = "FrontierScene", BornPos = "0,0,0" }, new SceneClient { id = 11, BornPos = "0,0,0" });
        GameSceneManager.sceneID = firstScene;
        MakeRoleReady();
        // The invitation arrives, but the role leaves before any waiting, so it can't have been
        // shown yet. The same message in the next scene must then still lead to the prompt.
        ChangePlayer(Open);

        GameSceneManager.OnLeaveScene();
        GameSceneManager.sceneID = 11;
        ReplaceRole();
        MakeRoleReady();
        ChangePlayer(Open);
        Wait(10);
        Assert.Equal("BorderBattlePanel_BorderOpenTip", TextOf(nameof(SystemPrompt), "content"));

        static void Open(Player player) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY,
            MessageDefine.EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_STATE_PSH,
            MessageDefine.EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED, 0, 2);
    }

    [Fact]
    public void AnInvitationOpensTheTreasuryAtOnce()
    {
        // Gives scene 11 a plain row without a script, so that no special mode holds back the
        // invitation.
        using var scenes = new TestTable<SceneClientData>(new SceneClient { id = 11, BornPos = "0,0,0" });
        GameSceneManager.sceneID = 11;
        MakeRoleReady();
        ChangePlayer(static player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY,
            MessageDefine.EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_STATE_PSH,
            MessageDefine.EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED, 1, 0));
        // The open state alone doesn't show the button; it takes the item in the bag as well.
        Assert.False(IsOffered());
        ChangePlayer(static player => LocalServer.Features.Shared.Bag.Add(player, "Item8020004", 1));
        Assert.True(IsOffered());

        // A player who declines isn't asked again for moving the invitation.
        Wait(10);
        Click(nameof(SystemPrompt), "cancel");
        ChangePlayer(static player =>
        {
            Container bag = BagOf(player);
            // Moving the item to slot 30 changes the bag without changing what the player owns. It
            // is looked up by its ID since its current slot isn't known here.
            bag.Move(bag.Items.First(static item => LocalServer.Features.Shared.Bag.IdOf(item) == "Item8020004").Slot, bag, 30);
        });
        // Gives a second prompt the time to appear, as otherwise its absence would prove nothing.
        // The button has to stay.
        Wait(10);
        Assert.Equal((true, false), (IsOffered(), UIManager.HasPanel<SystemPrompt>()));

        static bool IsOffered() => NodeOf(nameof(PlayerMainPanel))!.FindChild("BorderAuction")!.Active;
    }

    [Fact]
    public void TheButtonToTheFavouritesDisappearsWithTheLastOne()
    {
        MakeRoleReady();
        // The offer starts one tick ahead and runs for 900, so the client has to wait for its
        // start before the button can appear.
        long start = UtilTools.tick + 1;
        Send(1, 7L, "Equip1120001", 60, 1, "", start, start + 900);
        WaitUntil(() => UtilTools.tick > start);
        Wait(1);
        Assert.True(IsShown());
        // The first value is the number of offers; zero without any offer clears the list.
        Send(0);
        Assert.False(IsShown());

        static bool IsShown() => NodeOf(nameof(PlayerMainPanel))!.FindBelow("AuctionFav")!.Active;

        void Send(params object[] offers) => ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION,
            [MessageDefine.SC_AUCTION.SM_SC_AUCTION_PRE_FAVORITE_DATA, .. offers]));
    }

    [Fact]
    public void AChallengeAnnouncedWhileLoadingStillCountsDown()
    {
        using var scenes = new TestTable<SceneClientData>(new SceneClient { id = 7, script = "EnemyChallenge", BornPos = "0,0,0" });
        GameSceneManager.sceneID = 7;
        object[] fighter = [new WideStr("Rook"), 1, "", "", ""];
        // The message comes before the role is ready, with the same fighter on both sides. The
        // client has to keep it and open the countdown afterwards.
        ChangePlayer(player => player.Send(CallbackDefine.SERVER_CUSTOMMSG_REVENGE_ARENA,
            [RevengeArenaS2CMsg.RAS_FIGHT_READY, 8_000, .. fighter, .. fighter]));
        MakeRoleReady();
        Assert.NotNull(NodeOf(nameof(CountDownPanel)));
    }
}
