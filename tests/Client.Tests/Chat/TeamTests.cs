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

/// <summary>Two clients on one local server, and travellers who come along.</summary>
public sealed class TeamTests : ServedTeam
{
    public TeamTests()
    {
        LoadTexts();
        ChatModule.ClearShowList();
        MakeRoleReady();
    }

    [Fact]
    public void TwoPlayersTalkAndGoTogether()
    {
        using GameClient lan = ConnectPlayer("Lan");
        string heard = "";
        int asked = 0;
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_SPEECH, (_, said, _) => heard = said.GetWideStr(2));
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_TEAM,
            (_, news, _) => asked += news.GetInt32(0) == (int)TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_TEAM_REQ_ADD_TEAM ? 1 : 0);

        ChatModule.AddUrl(UrlAddWay.SendToServer, UrlType.Item, "", ChatModule.GetItemUrl("Item1010003"), "Tea", "#6BDE44", ChatType.Scene);
        Await(lan, () => heard.StartsWith("<url=2,Item1010003"));

        // An answer to what nobody asked changes nothing.
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER, 1, new WideStr("Wei"), 1);
        TeamPanel.InviteFriendCreateTeam("Lan");
        Await(lan, () => asked == 1);
        Assert.Equal(0, Role.teamID);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_REQUEST_ANSWER,
            (int)TeamPanel.RequestType.InviteTeam, new WideStr("Wei"), 1);
        Await(lan, () => Role.teamID != 0 && Team.GetAllData().Count == 2);
        Assert.Equal("Wei", Team.GetTeamLeader()?.memName);

        Ask(TeamPanel.SubMessageId.ChangeLeader, WideStr.Make("Lan"));
        Await(lan, () => Team.GetTeamLeader()?.memName == "Lan");
        Ask(TeamPanel.SubMessageId.CLIENT_CUSTOMMSG_SET_TEAM_FOLLOW, 1);
        Await(lan, () => Team.QueryMemByName("Wei")?.followState == 1);

        lan.Dispose();
        Await(null, () => Team.GetTeamLeader()?.memName == "Wei" && Team.QueryMemByName("Lan")?.online == 0);
        Ask(TeamPanel.SubMessageId.LeaveTeam);
        Await(null, () => Role.teamID == 0 && Team.GetAllData().Count == 0);
    }

    [Fact]
    public void ATravellerComesAlongAndTheZoneIsCleared()
    {
        ChangePlayer(player => player.Set(ObjPropDefine.PropLevel, 10));
        TeamPanel.InviteFriendCreateTeam("Quill");
        Await(null, () => Team.GetAllData().Count == 2);

        // Who has a team finds no list of others.
        var faults = new List<string>();
        Faults.Reported += faults.Add;
        UIManager.CreatePanel<TeamPanel>();
        FinishLoading();
        Faults.Reported -= faults.Add;
        Assert.Empty(faults);
        Assert.False(UIManager.HasPanel<TeamPanel>());

        Role.Get<TeamZones>().ShowMsgBoxUseTickt(TeamAims.Find(11), leader: true);
        Await(null, () => UIManager.HasPanel<ChallengReadyPanel>());
        Await(null, () => GameScene == 501);

        ChangePlayer(player => player.Scene!.Entities.OfType<Monster>().First(monster => monster.Row.Id == "bandit_chief")
            .TakeDamage(1_000_000, player));
        Await(null, () => UIManager.HasPanel<TeamZoneOverPanel>());
        Assert.True(Role.Get<Teams>().teamSecretClearRecord.IsTeamSecretClear(501));
        Await(null, () => NodeOf(nameof(TeamZoneOverPanel))!.FindBelow("WinFrame")!.Active);
        Click(nameof(TeamZoneOverPanel), "BtnQuitWin");
        Await(null, () => GameScene == 11);
    }

    [Fact]
    public void TheLeaderCanCallAgainWhateverWindowHeHasClosed()
    {
        TeamPanel.InviteFriendCreateTeam("Quill");
        Await(null, () => Team.GetAllData().Count == 2);
        UIManager.CreatePanel<PlayerMainPanel>();
        FinishLoading();
        UIManager.GetPanelScript<PlayerMainPanel>()!.OnRoleEnter();
        Node call = NodeOf(nameof(PlayerMainPanel))!.FindBelow("SummonBtn")!;
        UISprite banner = call.Find("Free")!.GetComponent<UISprite>()!;

        call.GetComponent<Button>()!.Clicked.Raise(call);
        Await(null, () => banner.Color.A < 1);
        UIManager.CreatePanel<GroupEscortPanel>();
        Await(null, static () => NodeOf(nameof(GroupEscortPanel)) is { ActiveInTree: true });
        Click(nameof(GroupEscortPanel), "CloseBtn");
        Await(null, () => banner.Color.A == 1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoVanishesHoldsNobodyUp(bool staysInTheGame)
    {
        using GameClient lan = ConnectPlayer("Lan");
        ChangePlayer(static player => player.World.Players.ToList().ForEach(static one => one.Set(ObjPropDefine.PropLevel, 10)));
        TakeAlong(lan);

        // The zone waits for his answer, and he is gone.
        Role.Get<TeamZones>().ShowMsgBoxUseTickt(TeamAims.Find(11), leader: true);
        Await(lan, () => UIManager.HasPanel<ChallengReadyPanel>());
        if (staysInTheGame)
            lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_TEAM, (int)TeamPanel.SubMessageId.LeaveTeam);
        else
            lan.Dispose();
        Await(staysInTheGame ? lan : null, () => GameScene == 501);
    }

    /// <summary>So is whoever is still in the zone before.</summary>
    [Fact]
    public void WhoFightsIsAskedAfterwardsWhetherHeIsReady()
    {
        using GameClient lan = ConnectPlayer("Lan");
        ChangePlayer(static player => player.World.Players.ToList().ForEach(static one => one.Set(ObjPropDefine.PropLevel, 10)));
        bool isAsked = false;
        lan.Core.SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_TEAM_SCENE, (_, _, _) => isAsked = true);
        TakeAlong(lan, leads: true);

        Role.fightState = 1;
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, 11, 1);
        Await(lan, () => isAsked);
        FinishLoading();
        Assert.False(UIManager.HasPanel<ChallengReadyPanel>());
        Role.fightState = 0;
        Await(lan, () => UIManager.HasPanel<ChallengReadyPanel>());
        Click(nameof(ChallengReadyPanel), "ChallengeBtn");
        Await(lan, () => GameScene == 501);

        int before = GameSceneManager.sceneID;
        GameSceneManager.sceneID = 501;
        Role.Get<TeamZones>().StartReadyCheck(11);
        FinishLoading();
        Assert.False(UIManager.HasPanel<ChallengReadyPanel>());
        GameSceneManager.sceneID = 11;
        ReplaceRole();
        MakeRoleReady();
        Await(lan, () => UIManager.HasPanel<ChallengReadyPanel>());

        // Nor has he answered when he goes through a door.
        ReplaceRole();
        Assert.False(UIManager.HasPanel<ChallengReadyPanel>());
        MakeRoleReady();
        Await(lan, () => UIManager.HasPanel<ChallengReadyPanel>());
        GameSceneManager.sceneID = before;
    }

    [Fact]
    public void EachTeamHasAZoneOfItsOwn()
    {
        using GameClient lan = ConnectPlayer("Lan");
        ReadPlayer(static player =>
        {
            foreach (Player one in player.World.Players)
                one.Set(ObjPropDefine.PropLevel, 10);
            return true;
        });
        Role.Get<TeamZones>().ShowMsgBoxUseTickt(TeamAims.Find(11), leader: true);
        Await(lan, () => GameScene == 501);
        lan.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, (int)TeamWorkMsg.TEAM_ACTIVITY_IN, 11, 1);
        Await(lan, () => ReadPlayer(static player => player.World.Players.All(static one => one.Scene?.Number == 501)));
        Assert.True(ReadPlayer(static player => player.Scene!.Players.Count == 1
            && player.Scene.Entities.OfType<Monster>().Count(static one => one.Row.Id == "bandit_chief") == 1));
    }

    [Fact]
    public void AZoneDoesNotBringTheDeadBackToLife()
    {
        ChangePlayer(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 10);
            player.TakeDamage(1_000_000, player);
        });
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, 11);

        // When this has come back, the server has heard the other, too.
        IntimacyOffers.OnLogicIntimacyOfferContinue(true);
        Await(null, () => ReadPlayer(static player => player.Get(ObjPropDefine.IntimacyOfferContinue, 0)) == 1);
        Assert.Equal((11, true), ReadPlayer(static player => (player.Scene!.Number, player.IsDead)));
    }

    [Fact]
    public void AnErrandBeginsAtItsPlaceAndFriendsMayHelp()
    {
        const int WayThere = 501;
        using GameClient lan = ConnectPlayer("Lan");
        TakeAlong(lan);

        // Nobody waits where the player sets out.
        IntimacyOffers offers = Role.Get<IntimacyOffers>();
        IntimacyOffers.OnLogicIntimacyOfferRequest(1);
        Await(lan, () => Role.Get<QuestLog>().taskRecordData.HasKey(WayThere));
        QuestLog.TeamOfferSwitchGroup();
        ChangePlayer(player => player.SetPosition(player.Position with { X = 34, Z = 92 }));
        Assert.Equal(0, Role.IntOf(ObjPropDefine.TeamOfferID, 0));
        QuestLog.TeamOfferSwitchGroup();
        Await(lan, () => Role.IntOf(ObjPropDefine.TeamOfferID, 0) == 1);

        ChangePlayer(static player =>
        {
            Player friend = player.World.Players.Single(static one => one.Name == "Lan");
            foreach (Monster bandit in player.Scene!.Entities.OfType<Monster>()
                .Where(one => one.Row.Id == "bandit" && one.Position.DistanceTo(player.Position) < 16).ToArray())
                bandit.TakeDamage(1_000_000, friend);
        });
        Await(lan, () => offers.IntimacyOfferLevel == 1 && offers.OffLineLevel == 1);
        Await(lan, () => !Role.Get<QuestLog>().taskRecordData.HasKey(WayThere));
    }

    private int GameScene => ReadPlayer(player => player.Scene?.Number ?? 0);
}
