/*
 * Plays teams through the local server: invitations, changes of the leader, ready checks, dungeons
 * and shared quests. The second client, Lan, handles her messages while StepUntil updates her, so
 * tests pass her along as long as she is connected, and null otherwise. ChangePlayer and
 * ReadPlayer work on the server's side, whereas Role, Team and UIManager show what has reached the
 * role's client. As messages take frames to travel between the two, tests wait for the effect of a
 * request before they send one that depends on it.
 */
using System.Linq;
using Orrin.Client.Features;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Team;
using Orrin.Client.Features.Team.Offers;
using Orrin.Client.Features.Team.Zones;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Windows;
using Orrin.Framework.Values;
using Orrin.LocalServer.Tests;
using Orrin.LocalServer.World;

namespace Orrin.Client.Tests.Chat;

/// <summary>Teams of two clients on a local server, or with a traveller.</summary>
public sealed class TeamTests : TeamFixture
{
    public TeamTests()
    {
        LoadTexts();
        ChatModule.ClearShowList();
        MakeRoleReady();
    }

    [Fact]
    public void TwoPlayersChatAndFormATeam()
    {
        using GameClient lan = ConnectPlayer("Lan");
        string received = "";
        int invitations = 0;
        // The text is the third value of a speech message, after the channel and another number.
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_SPEECH, (_, values, _) => received = values.GetWideStr(2));
        // Other team messages arrive as well, so only invitations are counted.
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_TEAM,
            (_, values, _) => invitations += values.GetInt32(0) == (int)TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_REQ_ADD_TEAM ? 1 : 0);

        ChatModule.AddUrl(UrlAddWay.SendToServer, UrlType.Item, "", ChatModule.GetItemUrl("Item1010003"), "Tea", "#6BDE44", ChatType.Scene);
        StepUntil(lan, () => received.StartsWith("<url=2,Item1010003"));

        // An answer without a request changes nothing.
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, 1, new WideStr("Wei"), 1);
        TeamPanel.InviteFriendCreateTeam("Lan");
        StepUntil(lan, () => invitations == 1);
        // Neither the answer without a request nor the open invitation has created a team. That
        // takes Lan's consent.
        Assert.Equal(0, Role.teamID);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER,
            (int)TeamPanel.RequestType.InviteTeam, new WideStr("Wei"), 1);
        // The team's number and its list of members are separate data, so both are awaited.
        StepUntil(lan, () => Role.teamID != 0 && Team.GetAllData().Count == 2);
        Assert.Equal("Wei", Team.GetTeamLeader()?.memName);

        SendTeamRequest(TeamPanel.SubMessageId.ChangeLeader, WideStr.Make("Lan"));
        StepUntil(lan, () => Team.GetTeamLeader()?.memName == "Lan");
        SendTeamRequest(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_SET_TEAM_FOLLOW, 1);
        StepUntil(lan, () => Team.QueryMemByName("Wei")?.followState == 1);

        // She leaves by losing her connection. The using statement disposes her once more at the
        // end, so Dispose must bear a second call.
        lan.Dispose();
        // The lead falls back to Wei, but Lan stays in the team as a member who is offline. She
        // can't be updated any longer, hence null.
        StepUntil(null, () => Team.GetTeamLeader()?.memName == "Wei" && Team.QueryMemByName("Lan")?.online == 0);
        SendTeamRequest(TeamPanel.SubMessageId.LeaveTeam);
        StepUntil(null, () => Role.teamID == 0 && Team.GetAllData().Count == 0);
    }

    [Fact]
    public void ATeamWithATravellerClearsADungeon()
    {
        ChangePlayer(player => player.Set(ObjPropDefine.PropLevel, 10));
        TeamPanel.InviteFriendCreateTeam("Quill");
        // Quill has no client here: the traveller joins without an answer sent by the test.
        StepUntil(null, () => Team.GetAllData().Count == 2);

        // The list of teams doesn't open for members of a team.
        var faults = new List<string>();
        // Faults are collected just while the panel is being opened. The handler is removed
        // afterwards, because the event is static and outlives the test.
        Faults.Reported += faults.Add;
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        Faults.Reported -= faults.Add;
        Assert.Empty(faults);
        Assert.False(UIManager.HasPanel<TeamPanel>());

        Role.Get<TeamZones>().ShowMsgBoxUseTickt(TeamAims.Find(11), leader: true);
        StepUntil(null, () => UIManager.HasPanel<ChallengReadyPanel>());
        // The test answers nothing here. The window appears, and the dungeon then starts although
        // the leader hasn't clicked.
        StepUntil(null, () => GameScene == 501);

        // Killing the chief on the server ends the dungeon. The damage is far more than needed, so
        // one blow is enough.
        ChangePlayer(player => player.Scene!.Entities.OfType<Monster>().First(monster => monster.Row.Id == "bandit_chief")
            .TakeDamage(1_000_000, player));
        StepUntil(null, () => UIManager.HasPanel<TeamZoneOverPanel>());
        Assert.True(Role.Get<Teams>().teamSecretClearRecord.IsTeamSecretClear(501));
        // The panel exists before its frame for a victory is shown, and the button in it can be
        // clicked only after that.
        StepUntil(null, () => NodeOf(nameof(TeamZoneOverPanel))!.FindBelow("WinFrame")!.Active);
        Click(nameof(TeamZoneOverPanel), "BtnQuitWin");
        // This 11 is the number of the scene outside. The 11 given to TeamAims.Find above is the
        // number of an aim, which leads to scene 501.
        StepUntil(null, () => GameScene == 11);
    }

    [Fact]
    public void TheLeaderCanCallTheTeamAgainAfterAWindowWasClosed()
    {
        TeamPanel.InviteFriendCreateTeam("Quill");
        StepUntil(null, () => Team.GetAllData().Count == 2);
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        // The role was ready before this panel existed, so the panel is told by hand that the role
        // has entered.
        UIManager.GetPanelScript<PlayerMainPanel>()!.OnRoleEnter();
        Node call = NodeOf(nameof(PlayerMainPanel))!.FindBelow("SummonBtn")!;
        UISprite banner = call.Find("Free")!.GetComponent<UISprite>()!;

        call.GetComponent<Button>()!.Clicked.Raise(call);
        // A banner that is partly transparent shows that the call was made and the button's pause
        // is running.
        StepUntil(null, () => banner.Color.A < 1);
        UIManager.CreatePanel<GroupEscortPanel>();
        StepUntil(null, static () => NodeOf(nameof(GroupEscortPanel)) is { ActiveInTree: true });
        Click(nameof(GroupEscortPanel), "CloseBtn");
        // The banner must become fully opaque again. If closing another window stopped its
        // animation, the value would stay below 1 and this wait would fail.
        StepUntil(null, () => banner.Color.A == 1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AMemberWhoLeavesDoesNotBlockTheReadyCheck(bool staysConnected)
    {
        using GameClient lan = ConnectPlayer("Lan");
        // The change runs on the server and sets the level of both players, since the dungeon is
        // entered by the whole team.
        ChangePlayer(static player => player.World.Players.ToList().ForEach(static member => member.Set(ObjPropDefine.PropLevel, 10)));
        InviteToTeam(lan);

        // The dungeon waits for the member's answer, but the member leaves.
        Role.Get<TeamZones>().ShowMsgBoxUseTickt(TeamAims.Find(11), leader: true);
        StepUntil(lan, () => UIManager.HasPanel<ChallengReadyPanel>());
        // There are two ways to leave: by a request while connected, or by losing the connection.
        // Either must end the wait for Lan's answer.
        if (staysConnected)
            lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_TEAM, (int)TeamPanel.SubMessageId.LeaveTeam);
        else
            lan.Dispose();
        StepUntil(staysConnected ? lan : null, () => GameScene == 501);
    }

    /// <summary>The ready check also waits while the role is still in the previous dungeon.</summary>
    [Fact]
    public void TheReadyCheckWaitsForTheEndOfAFight()
    {
        using GameClient lan = ConnectPlayer("Lan");
        ChangePlayer(static player => player.World.Players.ToList().ForEach(static member => member.Set(ObjPropDefine.PropLevel, 10)));
        bool isAsked = false;
        // Lan gets the question too. Once it has reached her, a missing window on the role's side
        // is due to the fight and not to a message still under way.
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, (_, _, _) => isAsked = true);
        InviteToTeam(lan, becomesLeader: true);

        // Set on the client alone: the fight delays the window, not the server's question.
        Role.fightState = 1;
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, 11, 1);
        StepUntil(lan, () => isAsked);
        FinishLoading();
        Assert.False(UIManager.HasPanel<ChallengReadyPanel>());
        Role.fightState = 0;
        StepUntil(lan, () => UIManager.HasPanel<ChallengReadyPanel>());
        // Lan asked as the leader, so the role is the member whose answer the dungeon waits for.
        Click(nameof(ChallengReadyPanel), "ChallengeBtn");
        StepUntil(lan, () => GameScene == 501);

        int before = GameSceneManager.sceneID;
        // Pretends that the client is still in the dungeon, so that the check started next has to
        // wait. The number is static and is therefore restored at the end.
        GameSceneManager.sceneID = 501;
        Role.Get<TeamZones>().StartReadyCheck(11);
        FinishLoading();
        Assert.False(UIManager.HasPanel<ChallengReadyPanel>());
        GameSceneManager.sceneID = 11;
        // Replacing the role and making it ready again is what a change of scene does. The waiting
        // check must outlive the old role.
        ReplaceRole();
        MakeRoleReady();
        StepUntil(lan, () => UIManager.HasPanel<ChallengReadyPanel>());

        // A change of scene doesn't answer the ready check: it is shown again.
        ReplaceRole();
        // The window goes with the old role, while the unanswered check is kept for the new one.
        Assert.False(UIManager.HasPanel<ChallengReadyPanel>());
        MakeRoleReady();
        StepUntil(lan, () => UIManager.HasPanel<ChallengReadyPanel>());
        GameSceneManager.sceneID = before;
    }

    [Fact]
    public void AMemberWhoBecomesTheLeaderCanStillAnswerTheReadyCheck()
    {
        using GameClient lan = ConnectPlayer("Lan");
        ChangePlayer(static player => player.World.Players.ToList().ForEach(static member => member.Set(ObjPropDefine.PropLevel, 10)));
        InviteToTeam(lan, becomesLeader: true);

        // The fight delays the question until after the change.
        Role.fightState = 1;
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, 11, 1);
        // The question has to arrive while the role is still a member. It is held back during the
        // fight, so the lead can be passed on before the window opens.
        StepUntil(lan, static () => TeamZones.Ready.Count > 0);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_TEAM, (int)TeamPanel.SubMessageId.ChangeLeader, WideStr.Make(Role.Name));
        StepUntil(lan, () => Team.GetTeamLeader()?.memName == Role.Name);
        Role.fightState = 0;
        StepUntil(lan, static () => UIManager.HasPanel<ChallengReadyPanel>());
        Click(nameof(ChallengReadyPanel), "ChallengeBtn");
        StepUntil(lan, () => GameScene == 501);
    }

    [Fact]
    public void EachTeamHasItsOwnRunOfADungeon()
    {
        using GameClient lan = ConnectPlayer("Lan");
        ReadPlayer(static player =>
        {
            foreach (Player other in player.World.Players)
                other.Set(ObjPropDefine.PropLevel, 10);
            return true;
        });
        // No team was formed here, so each player enters alone, the role first and Lan after it.
        Role.Get<TeamZones>().ShowMsgBoxUseTickt(TeamAims.Find(11), leader: true);
        StepUntil(lan, () => GameScene == 501);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, 11, 1);
        StepUntil(lan, () => ReadPlayer(static player => player.World.Players.All(static other => other.Scene?.Number == 501)));
        // Both players are in a scene numbered 501, yet the role's scene holds one player and one
        // chief. So the two runs are separate scenes that share a number.
        Assert.True(ReadPlayer(static player => player.Scene!.Players.Count == 1
            && player.Scene.Entities.OfType<Monster>().Count(static monster => monster.Row.Id == "bandit_chief") == 1));
    }

    [Fact]
    public void DeadPlayersCannotEnterADungeon()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            // The player is both target and source of the damage, which kills without needing a
            // monster.
            player.TakeDamage(1_000_000, player);
        });
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, 11);

        // Once the server has handled this request, it has also handled the first one.
        IntimacyOffers.OnLogicIntimacyOfferContinue(true);
        StepUntil(null, () => ReadPlayer(static player => player.Get(ObjPropDefine.IntimacyOfferContinue, 0)) == 1);
        // The player is still dead and outside the dungeon, so the request was refused.
        Assert.Equal((11, true), ReadPlayer(static player => (player.Scene!.Number, player.IsDead)));
    }

    [Fact]
    public void AnIntimacyQuestStartsAtItsPositionAndFriendsMayHelp()
    {
        // The number of a quest. It has nothing to do with the dungeon's scene 501 in other tests.
        const int CaravanQuest = 501;
        using GameClient lan = ConnectPlayer("Lan");
        InviteToTeam(lan);

        // The quest can't start where the player accepts it.
        IntimacyOffers offers = Role.Get<IntimacyOffers>();
        IntimacyOffers.OnLogicIntimacyOfferRequest(1);
        StepUntil(lan, () => Role.Get<QuestLog>().taskRecordData.HasKey(CaravanQuest));
        // A first try away from the quest's position, which must leave TeamOfferID at 0.
        QuestLog.TeamOfferSwitchGroup();
        ChangePlayer(player => player.SetPosition(player.Position with { X = 34, Z = 92 }));
        Assert.Equal(0, Role.IntOf(ObjPropDefine.TeamOfferID, 0));
        // The same call succeeds at the right position: the id becomes 1, the offer requested
        // above.
        QuestLog.TeamOfferSwitchGroup();
        StepUntil(lan, () => Role.IntOf(ObjPropDefine.TeamOfferID, 0) == 1);

        ChangePlayer(static player =>
        {
            Player friend = player.World.Players.Single(static other => other.Name == "Lan");
            // The bandits within 16 units are copied to an array first, because killing them may
            // change the scene's entities during the loop.
            foreach (Monster bandit in player.Scene!.Entities.OfType<Monster>()
                .Where(monster => monster.Row.Id == "bandit" && monster.Position.DistanceTo(player.Position) < 16).ToArray())
                bandit.TakeDamage(1_000_000, friend);
        });
        StepUntil(lan, () => offers.IntimacyOfferLevel == 1 && offers.OffLineLevel == 1);
        StepUntil(lan, () => !Role.Get<QuestLog>().taskRecordData.HasKey(CaravanQuest));
    }

    /// <summary>
    /// The scene's number on the server, or 0 while the player is in none. GameSceneManager.sceneID
    /// is the client's own value and can differ from it.
    /// </summary>
    private int GameScene => ReadPlayer(player => player.Scene?.Number ?? 0);
}
