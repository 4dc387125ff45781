using System.IO;
using System.Linq;
using System.Net.Sockets;
using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Features;
using Orrin.Client.Features.Battles;
using Orrin.Client.Login;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Framework.Net.Log;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Net.Transport;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;
using Orrin.LocalServer;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Web;

namespace Orrin.Desktop.Tests;

/// <summary>From the login window to a role in the world, with mouse and keys, and with all that can come between.</summary>
public sealed class SignInTests : IDisposable
{
    private const string Password = "plum-blossom";

    private Services _services = null!;
    private Player _player = null!;

    private static Game Game => Instance.Get<Game>()!;

    private static LoginStageLoader Stage => Instance.Get<LoginStageLoader>()!;

    private static Hand Hand => new(World.Current);

    private static bool IsInWorld => ObjectManager.mRole is { IsRoleReady: true } && Game.GameState == EmGameState.EM_GAME_STATE_GAMING;

    public void Dispose()
    {
        _player.Dispose();
        _services.Dispose();
    }

    [Fact]
    public void Wherever_a_server_vanishes_the_player_gets_on_when_it_is_back()
    {
        Launch("vanishing", web => web with { UsesWebSignIn = true });
        Register("wei");
        GetOn();
        Assert.NotNull(PlayerInfoData.GetAreaList());

        Begin(_services.StopWeb);
        Complain("1-web", "ConnectFail");
        _services.StartWeb();
        RestartGame();
        GetOn();

        Begin(_services.StopGame);
        Complain("2-list", "ConnectFail");
        _services.StartGame();
        GetOn();

        // On a busy machine, each of these may be over between two pictures.
        Begin();
        VanishWhen("3-connect", () => Game.GameState >= EmGameState.EM_GAME_STATE_CONNECTING);
        Begin();
        VanishWhen("4-handshake", () => Game.GameState >= EmGameState.EM_GAME_STATE_LOGINING);
        Begin(() => RestartGame(new() { Capacity = 0 }));
        VanishWhen("5-queue", Shows<LineUpPanel>);
        Begin();
        VanishWhen("6-choice", Shows<ChooseRolePanel>);
        Begin(() => RestartGame());
        VanishWhen("7-creation", Shows<CreateRolePanel>);
        Begin();

        // Whoever is in a hurry presses before his role stands there.
        _player.WaitUntil(static () => ChooseRolePanel.GetCurrentChooseRole() != null && !Shows<LoadingPanel>(), "his role's name");
        Strike(Key.Enter);
        VanishWhen("8-entering", () => Instance.Get<LoginStageLoader>() == null);
        VanishWhen("9-world", () => true);

        void Begin(Action? before = null)
        {
            Game.TerminateGame();
            _player.WaitFor<LoginPanel>();
            before?.Invoke();
            _player.Press<LoginPanel>("LoginInBtn");
        }

        void VanishWhen(string step, Func<bool> isThere)
        {
            _player.WaitUntil(isThere, step);
            _services.StopGame();
            Complain(step, "ConnectFail", "ConnectFailedEnd", "LoginError");
            _services.StartGame();
            GetOn();
        }
    }

    [Fact]
    public void Wherever_a_server_falls_silent_the_player_reads_it_and_gets_on_when_it_speaks_again()
    {
        Launch("silent");
        Register("wei");
        _player.WaitFor<CreateRolePanel>();
        _player.Watch(2);
        WaitInVain("1-creation");

        Game.TerminateGame();
        _player.WaitFor<LoginPanel>();
        WaitInVain("2-login");

        Game.TerminateGame();
        _player.WaitFor<LoginPanel>();
        Strike(Key.Enter);
        WaitForStage();
        WaitInVain("3-choice");

        _services.FallSilent(() => Complain("4-world", "ConnectFail", "ConnectFailedEnd"));
        GetOn();

        void WaitInVain(string step)
        {
            _services.FallSilent(() =>
            {
                Strike(Key.Enter);
                _player.WaitFor<UILoadingPanel>();
                _player.Photograph($"{step}-waits");
                Complain(step, "ConnectFail", "ConnectTimeOut");
            });
            GetOn();
        }
    }

    /// <summary>
    /// Below the loading window nobody can answer an ordinary question, and the news of a lost connection must not wait for that.
    /// </summary>
    [Fact]
    public void A_scene_that_loses_its_server_while_it_loads_leaves_nobody_behind()
    {
        Launch("loading");
        Register("wei");
        GetOn();
        _services.Game.Change(world =>
        {
            var player = world.Players.Single();
            Bag.Add(player, "Equip1101001", 1);
            player.GoTo(world.Scene(13)!);
        });
        _player.WaitUntil(Shows<LoadingPanel>, "the way to the mountain");
        for (int losses = 0; losses < 2; losses++)
        {
            _player.WaitUntil(() => Game.GetCore().GetMainNet()!.IsConnected(), "a connection");
            _player.WaitUntil(() =>
            {
                // The server may not know of the connection yet.
                _services.Game.CloseConnections();
                return !Game.GetCore().GetMainNet()!.IsConnected();
            }, "its loss");
        }
        GetOn();

        UIManager.ShowLoadingPanel(true);
        SystemPrompt.ShowMsgBox(strContent: "Shall we?", style: PromptType.Style.CANCEL_OK);
        _player.WaitFor<SystemPrompt>();
        Game.GameState = EmGameState.EM_GAME_STATE_NONE;
        _player.WaitUntil(() => SystemPrompt.IsAskingLasting, "the news that nobody is there any more");
        Complain("left", "ConnectFailedEnd");
        GetOn();

        // Neither his place before a full server nor the way out of its queue may be covered.
        UIManager.ShowLoadingPanel(true);
        _player.WaitFor<LoadingPanel>();
        new DeveloperConsole(_services.Game).Execute("SERVER_QUEUE 0 250 0");
        _player.WaitFor<LineUpPanel>();
        _player.Watch(0.5);
        _player.Photograph("queue");
        Assert.False(Shows<LoadingPanel>());
    }

    [Fact]
    public void Each_refusal_is_a_sentence_and_has_a_way_on()
    {
        Launch("refused");
        SignInElsewhere("wei", Password).Dispose();
        SignIn("wei", "peach-blossom");
        Complain("1-password", "UserOrPwdErr");
        Strike(Key.Enter);

        SignIn("wei", Password);
        _player.WaitFor<SystemPrompt>();
        _player.Watch(0.5);
        _player.Photograph("2-nobody-yet");
        Strike(Key.Enter);
        _player.WaitFor<CreateRolePanel>();
        Name("Wei;Lan");
        Complain("2-odd-name", "TipCreateRoleFailed");
        Strike(Key.Enter);
        Name("Lan");
        _player.WaitUntil(() => IsInWorld, "his role");

        using (SignInElsewhere("wei", Password))
            Complain("3-elsewhere", "LoginAnother");
        Strike(Key.Enter);

        Register("mei");
        _player.WaitFor<CreateRolePanel>();
        Name("Lan");
        Complain("4-taken-name", "TipRepeatName");
        Strike(Key.Escape);
        Strike(Key.Escape);
        _player.WaitFor<LoginPanel>();

        RestartGame(new() { Capacity = 0, MaxQueueLength = 0 });
        Strike(Key.Enter);
        Complain("5-full-queue", "TipServerQueueFull");
        Strike(Key.Enter);
        _player.WaitFor<LoginPanel>();

        RestartGame(new() { Capacity = 1 });
        using (SignInElsewhere("first", Password))
        {
            Strike(Key.Enter);
            _player.WaitFor<LineUpPanel>();
            _player.Photograph("6-queue");
            Strike(Key.Escape);
            _player.WaitFor<SystemPrompt>();
            Strike(Key.Enter);
            _player.WaitFor<LoginPanel>();
            Assert.False(Shows<LineUpPanel>());
            Strike(Key.Enter);
            _player.WaitFor<LineUpPanel>();
            Assert.True(Shows<UILoadingPanel>());
        }

        _player.WaitFor<CreateRolePanel>();
    }

    [Fact]
    public void Roles_are_turned_and_looked_at_and_a_second_one_stands_beside_the_first()
    {
        Launch("roles");
        Register("wei");
        _player.WaitFor<CreateRolePanel>();
        _player.Watch(2);
        _player.Photograph("1-vanguard");
        var eye = World.Current.FindByTag("MainCamera")!;
        Assert.True(SoundControl.Isplaying(eye, "login_music_01"));
        Name("Wei");
        _player.WaitUntil(() => IsInWorld, "his role");
        Assert.False(SoundControl.Isplaying(eye, "login_music_01"));

        Game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!.ExitRole();
        WaitForStage();
        Click<ChooseRolePanel>("Role2/CreateRole");
        Click<CreateRolePanel>("xiaowei/UnChoosed");
        Click<CreateRolePanel>("Female");
        _player.WaitFor<CreateRolePanel>();
        _player.Watch(2);
        _player.Photograph("2-recluse");

        var model = UIManager.GetPanelScript<CreateRolePanel>()!.Node.GetComponentBelow<SpinWithMouse>()!.Target!;
        var (facing, distance) = (model.Forward, Vector3.Distance(eye.Position, model.Position));
        Click<CreateRolePanel>("MainRole");
        _player.Watch(2);
        _player.Photograph("3-close");
        Assert.True(Vector3.Distance(eye.Position, model.Position) < distance - 1);
        var hand = Hand;
        hand.MoveTo(new Vector2(600, 400));
        hand.Press();
        hand.MoveBy(120, 0);
        _player.Watch(1);
        hand.Release();
        Assert.True(Vector3.Dot(facing, model.Forward) < 0.9f);

        Name("Lan");
        _player.WaitUntil(() => IsInWorld, "her role");
        Game.TerminateGame();
        Click<LoginPanel>("LoginInBtn");
        WaitForStage();
        _player.Watch(2);
        _player.Photograph("4-choice");
        Assert.Equal(("Lan", 2, 2),
            ChooseRolePanel.GetCurrentChooseRole() is { } last ? (last.RoleName, last.RoleWork, last.RoleSex) : default);
        Click<ChooseRolePanel>("Role1/Role");
        GetOn();
        Assert.Equal("Wei", ObjectManager.mRole!.Name);
    }

    [Fact]
    public void No_secret_is_logged_or_stored()
    {
        Launch("secrets", web => web with { UsesWebSignIn = true });
        string ticket = "";
        var log = new List<string>();
        var before = (LogSystem.Output, LogSystem.mDebugLevel, PacketLog.IsOn, Config.useLoginLog);
        (LogSystem.Output, LogSystem.mDebugLevel, PacketLog.IsOn, Config.useLoginLog) =
            ((_, line) => log.Add(line), EnumLogLevel.Log, true, true);
        try
        {
            Register("wei");
            GetOn();
            var role = ObjectManager.mRole;
            _services.Game.CloseConnections();
            _player.WaitUntil(() => !IsInWorld, "the loss");
            GetOn();
            Assert.NotSame(role, ObjectManager.mRole);

            PayProducts.OnLogicPayOrder("orrin.gold.60", MessageDefine.PayType.DEVELOP);
            foreach (string line in (string[])["level 60", "open 53"])
                new DeveloperConsole(_services.Game).Execute(line);
            Game.GetCore().SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, (_, told, _) => ticket = told.GetString(2));
            CrossBattle.OnLogicJoinCrossBattle();
            _player.WaitUntil(() => ticket.Length > 0, "the way to a battle elsewhere");
        }
        finally
        {
            (LogSystem.Output, LogSystem.mDebugLevel, PacketLog.IsOn, Config.useLoginLog) = before;
        }

        string kept = string.Join('\n',
            log.Concat(Directory.EnumerateFiles(Folders.UserData, "*", SearchOption.AllDirectories).Select(File.ReadAllText)));
        Assert.Contains("LoginType", kept);
        Assert.Contains("\"UserName\"", kept);
        Assert.DoesNotContain(Password, kept);
        Assert.DoesNotContain(PayManager.mToken, kept);
        Assert.Contains("BATTLE_WAR", kept);
        Assert.DoesNotContain(ticket, kept);
    }

    [Fact]
    public void A_player_whom_the_platform_signs_in_reads_the_news_chooses_his_picture_and_may_delete_his_account()
    {
        Launch("platform", web => web with { PlatformSignsIn = true, UsesWebSignIn = true });
        SystemSetting.First = true;
        var before = SystemSetting.ImageQuality;
        _player.Watch(3);
        _player.Photograph("1-choices");
        Click<LoginPanel>("Btn01");
        _player.WaitFor<NoticePanelU>();
        Strike(Key.Enter);
        _player.WaitFor<QualitySelectPanel>();
        _player.Watch(1);
        _player.Photograph("2-picture");
        Click<QualitySelectPanel>("Low");
        Assert.Equal((GameQuality.LOW, false), (SystemSetting.ImageQuality, SystemSetting.First));
        _player.Photograph("3-plain");
        SystemSetting.ImageQuality = before;
        GetOn();

        Game.TerminateGame();
        _player.WaitFor<NoticePanelU>();
        Strike(Key.Escape);
        DeleteAccount("delete");
        Complain("4-kept", "입력 이 일치 하지 않 음");
        Strike(Key.Enter);
        DeleteAccount("DELETE");
        _player.WaitUntil(() => PlatformUtils.currentSDKUser.token.Length == 0, "the end of his account");

        void DeleteAccount(string word)
        {
            Click<LoginPanel>("DeleteBtn");
            _player.WaitFor<SystemPrompt>();
            for (int question = 0; question < 2; question++)
            {
                Strike(Key.Enter);
                _player.Watch(0.4); // Nobody reads faster.
            }
            Fill(word);
        }
    }

    private static bool Shows<T>()
        where T : PanelLogic => UIManager.GetPanelScript<T>() is { } panel && panel.IsShow() && panel.Node.Active;

    private void Launch(string album, Func<WebOptions, WebOptions>? change = null)
    {
        _services = new(change);
        _player = new(_services.Profile, album);
        _player.WaitFor<LoginPanel>();
    }

    private void WaitForStage() =>
        _player.WaitUntil(() => ChooseRolePanel.GetCurrentChooseRole() != null && !Stage.IsLoadingModel && !Shows<LoadingPanel>(),
            "his role on the stage");

    private void RestartGame(ServerOptions? options = null)
    {
        _services.StopGame();
        _services.StartGame(options);
    }

    /// <summary>Does what each window suggests, until a role stands in the world.</summary>
    private void GetOn() => _player.WaitUntil(() =>
    {
        bool mayAsk = !Shows<UILoadingPanel>() && !Shows<LoadingPanel>();
        if (Shows<SystemPrompt>() || (mayAsk && (Shows<LoginPanel>() || Shows<ChooseRolePanel>() || Shows<CreateRolePanel>())))
            Strike(Key.Enter);
        return IsInWorld && !Shows<SystemPrompt>();
    }, "his role");

    /// <summary>Waits for a message, which must be one of these.</summary>
    private void Complain(string picture, params string[] texts)
    {
        _player.WaitFor<SystemPrompt>();
        _player.Watch(0.5);
        _player.Photograph(picture);
        string shown = UIManager.GetPanelScript<SystemPrompt>()!.Node.FindChild("content")!.GetComponent<Text>()!.Content;
        Assert.Contains(shown, texts.Select(TextManager.GetString));
        Assert.DoesNotContain(shown, texts);
    }

    private void Register(string account)
    {
        Click<LoginPanel>("AccuntBtn");
        Click<LoginPanel>("MainPanel/RegisterBtn");
        Fill(account, Password, Password);
    }

    private void SignIn(string account, string password)
    {
        Click<LoginPanel>("AccuntBtn");
        Click<LoginPanel>("MainPanel/AccLoginInBtn");
        Click<LoginPanel>("AccuntPanel/UserName");
        Fill(account, password);
    }

    private void Name(string role)
    {
        _player.Watch(2);
        Click<CreateRolePanel>("Step1/Name");
        Fill(role);
    }

    /// <summary>Types into the field that has the keyboard and those after it, and ends with Enter.</summary>
    private void Fill(params string[] texts)
    {
        foreach (var (i, text) in texts.Index())
        {
            Hand.PressKey(Key.A, KeyModifiers.Control);
            Hand.Type(text);
            Strike(i < texts.Length - 1 ? Key.Tab : Key.Enter);
        }
    }

    private void Click<T>(string node) where T : PanelLogic
    {
        _player.WaitFor<T>();
        _player.Watch(0.1);
        Hand.Click(UIManager.GetPanelScript<T>()!.Node.FindChild(node)!);
        _player.Watch(0.1);
    }

    private void Strike(Key key)
    {
        Hand.PressKey(key);
        _player.Watch(0.1);
    }

    /// <summary>Another machine's connection, once the server has taken its login.</summary>
    private TcpClient SignInElsewhere(string account, string password)
    {
        var message = new StoreArchive(256);
        message.WriteInt8((int)GlobalClineMsgId.CLIENT_LOGIN);
        new MessageClientLogin { Version = 768, Verify = new byte[16], Account = account, Password = password }.Store(message);
        var bytes = message.GetData().AsSpan(0, message.GetOffset());
        var frame = new byte[Framing.FramedLength(bytes)];
        Framing.Write(bytes, frame);

        var client = new TcpClient();
        client.Connect(_services.Game.GameAddress);
        var stream = client.GetStream();
        var greeting = new byte[8];
        stream.ReadExactly(greeting);
        stream.Write(frame);
        stream.ReadByte();
        return client;
    }
}
