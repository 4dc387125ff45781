using Orrin.Client.App;
using Orrin.Framework.Objects;

namespace Orrin.Client.Login;

/// <summary>The login window with two areas of servers in different states.</summary>
public class LoginPanelStage : PanelStage
{
    protected override void Open()
    {
        Config.SetServerList("""
            [
              { "group": 1, "name": "The valley", "servers": [
                { "id": "1", "name": "Willow Valley", "ip": "127.0.0.1", "port": 7000, "state": 1, "recommend": true, "new": true, "charged": false },
                { "id": "2", "name": "Stone Bridge", "ip": "127.0.0.1", "port": 7001, "state": 2, "recommend": false, "new": false, "charged": false },
                { "id": "3", "name": "Bamboo Mountain", "ip": "127.0.0.1", "port": 7002, "state": 3, "recommend": false, "new": false, "charged": false },
                { "id": "4", "name": "The Old Ferry", "ip": "127.0.0.1", "port": 7003, "state": 0, "recommend": false, "new": false, "charged": false } ] },
              { "group": 2, "name": "The coast", "servers": [
                { "id": "5", "name": "Salt Harbour", "ip": "127.0.0.1", "port": 7004, "state": -1, "recommend": false, "new": false, "charged": false } ] }
            ]
            """);
        Servers.ReadLocalServerList();
        Config.IsLocalLogin = true;
        UIManager.CreatePanel<LoginPanel>();
    }

    /// <summary>Presses a button as soon as the window is open.</summary>
    protected static void Press(string button)
    {
        FinishLoading();
        if (UIManager.GetPanelScript<LoginPanel>().OrNull()?.GetButton(button) is { } found)
            found.Clicked.Raise(found.Node);
    }

    private static ServerStateManager Servers => ServerStateManager.GetInstance();
}

public sealed class LoginAccountsStage : LoginPanelStage
{
    protected override void Open()
    {
        base.Open();
        Press("AccuntBtn");
    }
}

public sealed class LoginServersStage : LoginPanelStage
{
    protected override void Open()
    {
        base.Open();
        Press("ServerListBtn");
    }
}

public sealed class NoticePanelUStage : PanelStage
{
    protected override void Open()
    {
        NoticeDataManager.SetNotice("""
            [{ "id": 1, "title": "The bridge is open", "content": "The masons have gone, and the stone bridge carries carts again.\n\nOld Wei asks whoever finds a hat in the river to bring it to the tea house. There is a reward, and a story." }]
            """);
        UIManager.CreatePanel<NoticePanelU>(static notice => notice.UpdateContext(NoticePanelU.NoticeStyle.NOTICE, null, null));
    }
}

/// <summary>The terms and the privacy policy that come with the game.</summary>
public sealed class AgreementStage : PanelStage
{
    protected override void Open()
    {
        NoticeDataManager.SetProtocol(System.IO.File.ReadAllText(Config.GetStreamedUrl("Config/Protocol.xml")));
        UIManager.CreatePanel<NoticePanelU>(static notice =>
        {
            notice.UpdateContext(NoticePanelU.NoticeStyle.PROTOCOL, null, null);
            notice.TurnTo(1);
        });
    }
}

public sealed class LineUpPanelStage : PanelStage
{
    protected override void Open()
    {
        Config.mCurServerInfo = new() { Name = "Willow Valley" };
        UIManager.CreatePanel<LineUpPanel>(static line => line.RefreshQuene(128));
    }
}

/// <summary>Two roles and two free slots, without the scene behind them.</summary>
public sealed class ChooseRolePanelStage : PanelStage
{
    protected override void Open()
    {
        ((GameCore)Instance.Get<Game>()!.GetCore()).OnServerRoleList(
        [
            new() { RoleIndex = 0, Name = "Lanxiyun", Para = "Sex,2;Job,2;Level,35;Nation,1" },
            new() { RoleIndex = 2, Name = "Weidahu", Para = "Sex,1;Job,1;Level,8;Nation,1" },
        ]);
        UIManager.CreatePanel<ChooseRolePanel>();
    }
}

public sealed class CreateRolePanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<CreateRolePanel>();
}

/// <summary>A new role in its scene: in snow, and then among green leaves.</summary>
public sealed class LoginWeatherStage : PanelStage
{
    protected override void BuildWorld()
    {
        FirstScene.CreateCameras();
        World.Current.FindByTag("UICamera")!.Parent!.DestroyNow();
    }

    protected override void Open()
    {
        var scene = new Node("LoginStageLoader").AddComponent<LoginStageLoader>();
        scene.curStage = LoginStageLoader.LoginStage.CreateRole;
        scene.StartRoutine(Change(scene));
    }

    private static IEnumerator<Wait?> Change(LoginStageLoader scene)
    {
        // The role's model loads after the scene, and ends the weather.
        yield return Wait.Until(() => scene.IsLoaded);
        yield return Wait.Seconds(3);
        while (true)
        {
            scene.ToWhiteImmediately();
            scene.LoadSceneEffects(snow: true);
            yield return Wait.Seconds(12);
            scene.ToGreenImmediately();
            scene.LoadSceneEffects(snow: false);
            yield return Wait.Seconds(12);
        }
    }
}
