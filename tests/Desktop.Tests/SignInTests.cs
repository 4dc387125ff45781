/*
 * Drives the sign-in from the login window into the world, and interrupts it by stopped, silent,
 * full or refusing servers. Each test begins with Launch, which creates the servers and then the
 * player, and both fields stay null until then. Input goes through Hand, and the helpers wait for
 * windows before they act. A typical step provokes a failure, checks its text with ExpectMessage
 * and then calls ContinueIntoWorld, which confirms windows until the role is in the world.
 */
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

/// <summary>From the login window into the world, with mouse and keys, and what can go wrong on the way.</summary>
public sealed class SignInTests : IDisposable
{
    private const string Password = "plum-blossom";

    private Services _services = null!;
    private Player _player = null!;

    private static Game Game => Instance.Get<Game>()!;

    private static LoginStageLoader Stage => Instance.Get<LoginStageLoader>()!;

    /// <summary>
    /// Each use makes a new Hand. A gesture of several steps, such as press, move and release,
    /// therefore keeps one in a variable.
    /// </summary>
    private static Hand Hand => new(World.Current);

    /// <summary>
    /// A ready role alone isn't enough, because the role may outlast its connection. The game's
    /// state must also say that it is being played.
    /// </summary>
    private static bool IsInWorld => ObjectManager.mRole is { IsRoleReady: true } && Game.GameState == EmGameState.EM_GAME_STATE_GAMING;

    public void Dispose()
    {
        _player.Dispose();
        _services.Dispose();
    }

    /// <summary>
    /// Nine steps stop a server at ever later points: first the web server, then the game server
    /// from the list up to the world. After each, the player must see a message and get into the
    /// world once the server is back.
    /// </summary>
    [Fact]
    public void SignInContinuesAfterAnyServerWasStopped()
    {
        Launch("vanishing", web => web with { UsesWebSignIn = true });
        Register("wei");
        ContinueIntoWorld();
        Assert.NotNull(PlayerInfoData.GetAreaList());

        StartSignIn(_services.StopWeb);
        ExpectMessage("1-web", "ConnectFail");
        _services.StartWeb();
        RestartGame();
        ContinueIntoWorld();

        StartSignIn(_services.StopGame);
        ExpectMessage("2-list", "ConnectFail");
        _services.StartGame();
        ContinueIntoWorld();

        // On a busy machine, a state may be over between two frames.
        StartSignIn();
        StopServerWhen("3-connect", () => Game.GameState >= EmGameState.EM_GAME_STATE_CONNECTING);
        StartSignIn();
        StopServerWhen("4-handshake", () => Game.GameState >= EmGameState.EM_GAME_STATE_LOGINING);
        // A capacity of 0 sends the login into the queue. StopServerWhen later starts the server
        // with default options, so the following logins aren't held up.
        StartSignIn(() => RestartGame(new() { Capacity = 0 }));
        StopServerWhen("5-queue", IsShown<LineUpPanel>);
        StartSignIn();
        StopServerWhen("6-choice", IsShown<ChooseRolePanel>);
        // The restarted server is expected to have no role for the account, so the sign-in leads
        // to the creation of a role instead of the choice.
        StartSignIn(() => RestartGame());
        StopServerWhen("7-creation", IsShown<CreateRolePanel>);
        StartSignIn();

        // Enter already works before the role's model is shown.
        _player.WaitUntil(static () => ChooseRolePanel.GetCurrentChooseRole() != null && !IsShown<LoadingPanel>(), "the role's name");
        PressKey(Key.Enter);
        // The loader of the login stage is gone once the way into the world has begun, which marks
        // a point between the choice and the finished world.
        StopServerWhen("8-entering", () => Instance.Get<LoginStageLoader>() == null);
        // The condition holds at once, because the step before has just ended in the world. The
        // server is thus lost during play.
        StopServerWhen("9-world", () => true);

        // The preparation runs when the login window is already there, but before the click. A
        // server stopped by it is therefore missing from the first request on.
        void StartSignIn(Action? prepare = null)
        {
            Game.TerminateGame();
            _player.WaitFor<LoginPanel>();
            prepare?.Invoke();
            _player.Click<LoginPanel>("LoginInBtn");
        }

        // The server has to be back before ContinueIntoWorld, which would otherwise confirm one
        // failure after another until it times out. Three texts are accepted, because the loss may
        // be noticed in different states.
        void StopServerWhen(string step, Func<bool> condition)
        {
            _player.WaitUntil(condition, step);
            _services.StopGame();
            ExpectMessage(step, "ConnectFail", "ConnectFailedEnd", "LoginError");
            _services.StartGame();
            ContinueIntoWorld();
        }
    }

    [Fact]
    public void SignInContinuesAfterAServerDidNotAnswer()
    {
        Launch("silent");
        Register("wei");
        _player.WaitFor<CreateRolePanel>();
        _player.Wait(2);
        ExpectTimeout("1-creation");

        Game.TerminateGame();
        _player.WaitFor<LoginPanel>();
        ExpectTimeout("2-login");

        Game.TerminateGame();
        _player.WaitFor<LoginPanel>();
        PressKey(Key.Enter);
        WaitForRoleOnStage();
        ExpectTimeout("3-choice");

        // No key is pressed here: in the world, the client has to notice the silence by itself.
        _services.SuspendGame(() => ExpectMessage("4-world", "ConnectFail", "ConnectFailedEnd"));
        ContinueIntoWorld();

        void ExpectTimeout(string step)
        {
            // The server stays silent until this action ends, so the waiting window and the
            // message must both appear within it. Continuing comes afterwards, since it needs
            // answers.
            _services.SuspendGame(() =>
            {
                PressKey(Key.Enter);
                _player.WaitFor<UILoadingPanel>();
                _player.TakeScreenshot($"{step}-waits");
                ExpectMessage(step, "ConnectFail", "ConnectTimeOut");
            });
            ContinueIntoWorld();
        }
    }

    /// <summary>
    /// An ordinary question below the loading window can't be answered, so the message about a lost connection must not wait for its
    /// answer.
    /// </summary>
    [Fact]
    public void TheGameContinuesAfterTheServerWasLostWhileLoading()
    {
        Launch("loading");
        Register("wei");
        ContinueIntoWorld();
        _services.Game.Change(world =>
        {
            var player = world.Players.Single();
            Bag.Add(player, "Equip1101001", 1);
            player.GoTo(world.Scene(13)!);
        });
        _player.WaitUntil(IsShown<LoadingPanel>, "the loading window");
        // The second round first waits for a connection, and no key is pressed in between. The
        // client must therefore connect again by itself after the first loss.
        for (int loss = 0; loss < 2; loss++)
        {
            _player.WaitUntil(() => Game.GetCore().GetMainNet()!.IsConnected(), "a connection");
            // The condition closes the connections anew at each check, until the client has
            // noticed.
            _player.WaitUntil(() =>
            {
                // The server may not know of the connection yet.
                _services.Game.CloseConnections();
                return !Game.GetCore().GetMainNet()!.IsConnected();
            }, "its loss");
        }
        ContinueIntoWorld();

        UIManager.ShowLoadingPanel(true);
        SystemPrompt.ShowMsgBox(strContent: "Shall we?", style: PromptType.Style.CANCEL_OK);
        _player.WaitFor<SystemPrompt>();
        // No connection is closed here. The state set by hand is what the message has to follow,
        // although a question and the loading window are already open.
        Game.GameState = EmGameState.EM_GAME_STATE_NONE;
        // The ordinary question is a SystemPrompt too, so waiting for that window alone would end
        // at once, with the wrong text.
        _player.WaitUntil(() => SystemPrompt.IsAskingLasting, "the message about the lost connection");
        ExpectMessage("left", "ConnectFailedEnd");
        ContinueIntoWorld();

        // The loading window must not cover the queue of a full server.
        UIManager.ShowLoadingPanel(true);
        _player.WaitFor<LoadingPanel>();
        new DeveloperConsole(_services.Game).Execute("SERVER_QUEUE 0 250 0");
        _player.WaitFor<LineUpPanel>();
        _player.Wait(0.5);
        _player.TakeScreenshot("queue");
        Assert.False(IsShown<LoadingPanel>());
    }

    /// <summary>
    /// Each refusal is provoked in turn: a wrong password, an odd or taken name, a login from
    /// elsewhere, a full queue. The order matters, because later steps use accounts and roles made
    /// by earlier ones.
    /// </summary>
    [Fact]
    public void EachRefusalShowsAMessageAndCanBeContinued()
    {
        Launch("refused");
        // This login by another client ties the account to its password, so that the next attempt,
        // with a different one, is refused.
        SignInElsewhere("wei", Password).Dispose();
        SignIn("wei", "peach-blossom");
        ExpectMessage("1-password", "UserOrPwdErr");
        PressKey(Key.Enter);

        SignIn("wei", Password);
        _player.WaitFor<SystemPrompt>();
        _player.Wait(0.5);
        _player.TakeScreenshot("2-nobody-yet");
        PressKey(Key.Enter);
        _player.WaitFor<CreateRolePanel>();
        CreateRole("Wei;Lan");
        ExpectMessage("2-odd-name", "TipCreateRoleFailed");
        PressKey(Key.Enter);
        CreateRole("Lan");
        _player.WaitUntil(() => IsInWorld, "the role");

        // The other client signs in with the same account and pushes the player out. Its
        // connection stays open until the message has been checked.
        using (SignInElsewhere("wei", Password))
            ExpectMessage("3-elsewhere", "LoginAnother");
        PressKey(Key.Enter);

        Register("mei");
        _player.WaitFor<CreateRolePanel>();
        // The first account already has a role named "Lan" on this server, so the second account
        // can't use the name.
        CreateRole("Lan");
        ExpectMessage("4-taken-name", "TipRepeatName");
        PressKey(Key.Escape);
        PressKey(Key.Escape);
        _player.WaitFor<LoginPanel>();

        // With no place in the world and none in the queue, the login is refused outright instead
        // of waiting.
        RestartGame(new() { Capacity = 0, MaxQueueLength = 0 });
        PressKey(Key.Enter);
        ExpectMessage("5-full-queue", "TipServerQueueFull");
        PressKey(Key.Enter);
        _player.WaitFor<LoginPanel>();

        RestartGame(new() { Capacity = 1 });
        // The other client takes the only place, so the player has to queue. He leaves the queue,
        // which must close its window, and then joins it again.
        using (SignInElsewhere("first", Password))
        {
            PressKey(Key.Enter);
            _player.WaitFor<LineUpPanel>();
            _player.TakeScreenshot("6-queue");
            PressKey(Key.Escape);
            _player.WaitFor<SystemPrompt>();
            PressKey(Key.Enter);
            _player.WaitFor<LoginPanel>();
            Assert.False(IsShown<LineUpPanel>());
            PressKey(Key.Enter);
            _player.WaitFor<LineUpPanel>();
            Assert.True(IsShown<UILoadingPanel>());
        }

        // The end of the block above closed the other client's connection. Its place is free now,
        // and the queue must let the player in without another key.
        _player.WaitFor<CreateRolePanel>();
    }

    [Fact]
    public void RolesCanBeRotatedAndASecondOneCanBeCreated()
    {
        Launch("roles");
        Register("wei");
        _player.WaitFor<CreateRolePanel>();
        _player.Wait(2);
        _player.TakeScreenshot("1-vanguard");
        var camera = World.Current.FindByTag("MainCamera")!;
        Assert.True(SoundControl.Isplaying(camera, "login_music_01"));
        CreateRole("Wei");
        _player.WaitUntil(() => IsInWorld, "the role");
        Assert.False(SoundControl.Isplaying(camera, "login_music_01"));

        Game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!.ExitRole();
        WaitForRoleOnStage();
        Click<ChooseRolePanel>("Role2/CreateRole");
        Click<CreateRolePanel>("xiaowei/UnChoosed");
        Click<CreateRolePanel>("Female");
        _player.WaitFor<CreateRolePanel>();
        _player.Wait(2);
        _player.TakeScreenshot("2-recluse");

        var model = UIManager.GetPanelScript<CreateRolePanel>()!.Node.GetComponentBelow<SpinWithMouse>()!.Target!;
        // Direction and distance are noted before the click and the drag, as the later checks
        // compare against them.
        var (facing, distance) = (model.Forward, Vector3.Distance(camera.Position, model.Position));
        Click<CreateRolePanel>("MainRole");
        _player.Wait(2);
        _player.TakeScreenshot("3-close");
        Assert.True(Vector3.Distance(camera.Position, model.Position) < distance - 1);
        var hand = Hand;
        hand.MoveTo(new Vector2(600, 400));
        hand.Press();
        hand.MoveBy(120, 0);
        _player.Wait(1);
        hand.Release();
        // For directions of length 1, a product below 0.9 means a turn of more than about 26
        // degrees.
        Assert.True(Vector3.Dot(facing, model.Forward) < 0.9f);

        CreateRole("Lan");
        _player.WaitUntil(() => IsInWorld, "the second role");
        Game.TerminateGame();
        Click<LoginPanel>("LoginInBtn");
        WaitForRoleOnStage();
        _player.Wait(2);
        _player.TakeScreenshot("4-choice");
        // The role created last is expected to be preselected. Without a current role, the default
        // tuple is compared and the check fails.
        Assert.Equal(("Lan", 2, 2),
            ChooseRolePanel.GetCurrentChooseRole() is { } last ? (last.RoleName, last.RoleWork, last.RoleSex) : default);
        // Choosing the first role and arriving as "Wei" shows that the click counts, not the
        // preselection.
        Click<ChooseRolePanel>("Role1/Role");
        ContinueIntoWorld();
        Assert.Equal("Wei", ObjectManager.mRole!.Name);
    }

    /// <summary>
    /// Collects log lines and stored files during a sign-in, a reconnection, an order and the entry
    /// to a battle elsewhere, then searches them for the password, the token and the ticket.
    /// </summary>
    [Fact]
    public void NoSecretsAreLoggedOrStored()
    {
        Launch("secrets", web => web with { UsesWebSignIn = true });
        string ticket = "";
        var log = new List<string>();
        // These settings are static and shared by the tests of the process, so they are kept here
        // and restored even if a step fails.
        var previousSettings = (LogSystem.Output, LogSystem.mDebugLevel, PacketLog.IsOn, Config.useLoginLog);
        (LogSystem.Output, LogSystem.mDebugLevel, PacketLog.IsOn, Config.useLoginLog) =
            ((_, line) => log.Add(line), EnumLogLevel.Log, true, true);
        try
        {
            Register("wei");
            ContinueIntoWorld();
            var role = ObjectManager.mRole;
            // The loss forces a second login, so its messages are in the log as well. The new role
            // object proves that it took place.
            _services.Game.CloseConnections();
            _player.WaitUntil(() => !IsInWorld, "the loss");
            ContinueIntoWorld();
            Assert.NotSame(role, ObjectManager.mRole);

            PayProducts.OnLogicPayOrder("orrin.gold.60", MessageDefine.PayType.DEVELOP);
            foreach (string line in (string[])["level 60", "open 53"])
                new DeveloperConsole(_services.Game).Execute(line);
            // The listener takes the ticket from the server's message, as the search below needs
            // its exact text.
            Game.GetCore().SetMainCustomListener(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, (_, args, _) => ticket = args.GetString(2));
            CrossBattle.OnLogicJoinCrossBattle();
            _player.WaitUntil(() => ticket.Length > 0, "the ticket for a battle elsewhere");
        }
        finally
        {
            (LogSystem.Output, LogSystem.mDebugLevel, PacketLog.IsOn, Config.useLoginLog) = previousSettings;
        }

        string written = string.Join('\n',
            log.Concat(Directory.EnumerateFiles(Folders.UserData, "*", SearchOption.AllDirectories).Select(File.ReadAllText)));
        // These entries must be present, because without a log of the login the absence of secrets
        // would prove nothing. The check for BATTLE_WAR does the same for the ticket.
        Assert.Contains("LoginType", written);
        Assert.Contains("\"UserName\"", written);
        Assert.DoesNotContain(Password, written);
        Assert.DoesNotContain(PayManager.mToken, written);
        Assert.Contains("BATTLE_WAR", written);
        Assert.DoesNotContain(ticket, written);
    }

    [Fact]
    public void APlatformsPlayerReadsTheNewsChoosesAQualityAndCanDeleteTheAccount()
    {
        Launch("platform", web => web with { PlatformSignsIn = true, UsesWebSignIn = true });
        SystemSetting.First = true;
        // The quality is a setting of the whole process, so the earlier value is put back once the
        // choice of Low has been checked.
        var previousQuality = SystemSetting.ImageQuality;
        _player.Wait(3);
        _player.TakeScreenshot("1-choices");
        Click<LoginPanel>("Btn01");
        _player.WaitFor<NoticePanelU>();
        PressKey(Key.Enter);
        _player.WaitFor<QualitySelectPanel>();
        _player.Wait(1);
        _player.TakeScreenshot("2-picture");
        Click<QualitySelectPanel>("Low");
        Assert.Equal((GameQuality.LOW, false), (SystemSetting.ImageQuality, SystemSetting.First));
        _player.TakeScreenshot("3-plain");
        SystemSetting.ImageQuality = previousQuality;
        ContinueIntoWorld();

        Game.TerminateGame();
        _player.WaitFor<NoticePanelU>();
        PressKey(Key.Escape);
        // The word must match in case: "delete" leads to a message and keeps the account, and
        // "DELETE" empties the user's token.
        DeleteAccount("delete");
        ExpectMessage("4-kept", "입력 이 일치 하지 않 음");
        PressKey(Key.Enter);
        DeleteAccount("DELETE");
        _player.WaitUntil(() => PlatformUtils.currentSDKUser.token.Length == 0, "the deletion of the account");

        void DeleteAccount(string confirmation)
        {
            Click<LoginPanel>("DeleteBtn");
            _player.WaitFor<SystemPrompt>();
            for (int question = 0; question < 2; question++)
            {
                PressKey(Key.Enter);
                _player.Wait(0.4); // the next question can't be answered at once
            }
            FillFields(confirmation);
        }
    }

    /// <summary>
    /// Asks the same as Player.WaitFor, but at once and without waiting. A window that doesn't
    /// exist counts as not shown.
    /// </summary>
    private static bool IsShown<T>()
        where T : PanelLogic => UIManager.GetPanelScript<T>() is { } panel && panel.IsShow() && panel.Node.Active;

    /// <summary>
    /// The servers come first, because the player needs the address in their profile.
    /// </summary>
    private void Launch(string folder, Func<WebOptions, WebOptions>? changeOptions = null)
    {
        _services = new(changeOptions);
        _player = new(_services.Profile, folder);
        _player.WaitFor<LoginPanel>();
    }

    private void WaitForRoleOnStage() =>
        _player.WaitUntil(() => ChooseRolePanel.GetCurrentChooseRole() != null && !Stage.IsLoadingModel && !IsShown<LoadingPanel>(),
            "the role on the stage");

    /// <summary>
    /// The server returns at the same ports, so the client can find it again. Without options, it
    /// gets the defaults of StartGame, which also ends an earlier limit on capacity.
    /// </summary>
    private void RestartGame(ServerOptions? options = null)
    {
        _services.StopGame();
        _services.StartGame(options);
    }

    /// <summary>Confirms each window until the role is in the world.</summary>
    private void ContinueIntoWorld() => _player.WaitUntil(() =>
    {
        bool canContinue = !IsShown<UILoadingPanel>() && !IsShown<LoadingPanel>();
        // A prompt is confirmed even during loading, since it may be what holds the loading up.
        // The other windows get Enter only when no loading window is shown. This repeats at each
        // check, so login, choice and creation are passed in whatever order they come.
        if (IsShown<SystemPrompt>() || (canContinue && (IsShown<LoginPanel>() || IsShown<ChooseRolePanel>() || IsShown<CreateRolePanel>())))
            PressKey(Key.Enter);
        // A prompt that is still open delays the end even in the world, so callers start without
        // one.
        return IsInWorld && !IsShown<SystemPrompt>();
    }, "the role");

    /// <summary>Waits for a message, which must be one of these.</summary>
    private void ExpectMessage(string screenshot, params string[] texts)
    {
        _player.WaitFor<SystemPrompt>();
        _player.Wait(0.5);
        _player.TakeScreenshot(screenshot);
        string shown = UIManager.GetPanelScript<SystemPrompt>()!.Node.FindChild("content")!.GetComponent<Text>()!.Content;
        Assert.Contains(shown, texts.Select(TextManager.GetString));
        // A text that is missing from the table could appear as its bare key, and this check
        // refuses that.
        Assert.DoesNotContain(shown, texts);
    }

    private void Register(string account)
    {
        Click<LoginPanel>("AccuntBtn");
        Click<LoginPanel>("MainPanel/RegisterBtn");
        FillFields(account, Password, Password);
    }

    private void SignIn(string account, string password)
    {
        Click<LoginPanel>("AccuntBtn");
        Click<LoginPanel>("MainPanel/AccLoginInBtn");
        // The click puts the focus on the first field, where FillFields begins to type.
        Click<LoginPanel>("AccuntPanel/UserName");
        FillFields(account, password);
    }

    private void CreateRole(string role)
    {
        _player.Wait(2);
        Click<CreateRolePanel>("Step1/Name");
        FillFields(role);
    }

    /// <summary>Types into the focused field and the following ones, and ends with Enter.</summary>
    private void FillFields(params string[] texts)
    {
        foreach (var (i, text) in texts.Index())
        {
            // Selecting the old content first lets the new text replace it instead of being added
            // to it.
            Hand.PressKey(Key.A, KeyModifiers.Control);
            Hand.Type(text);
            // Tab leads to the next field and Enter confirms the last. Three texts thus end with
            // Tab, Tab and Enter.
            PressKey(i < texts.Length - 1 ? Key.Tab : Key.Enter);
        }
    }

    /// <summary>
    /// Uses the mouse, unlike Player.Click, which raises the button's event directly. The short
    /// waits let the game take in the window before the click and the click before the next step.
    /// </summary>
    private void Click<T>(string node) where T : PanelLogic
    {
        _player.WaitFor<T>();
        _player.Wait(0.1);
        Hand.Click(UIManager.GetPanelScript<T>()!.Node.FindChild(node)!);
        _player.Wait(0.1);
    }

    /// <summary>
    /// The game runs on for a moment after the key, so that a following check or key meets its
    /// effect.
    /// </summary>
    private void PressKey(Key key)
    {
        Hand.PressKey(key);
        _player.Wait(0.1);
    }

    /// <summary>Signs in with another client. Returns its connection once the server has received the login.</summary>
    private TcpClient SignInElsewhere(string account, string password)
    {
        var message = new StoreArchive(256);
        message.WriteInt8((int)GlobalClineMsgId.CLIENT_LOGIN);
        new MessageClientLogin { Version = 768, Verify = new byte[16], Account = account, Password = password }.Store(message);
        // The archive may be larger than its content, so only the bytes up to the offset are sent.
        var bytes = message.GetData().AsSpan(0, message.GetOffset());
        var frame = new byte[Framing.FramedLength(bytes)];
        Framing.Write(bytes, frame);

        var client = new TcpClient();
        client.Connect(_services.Game.GameAddress);
        var stream = client.GetStream();
        var greeting = new byte[8];
        // The greeting of 8 bytes is read before the login is sent, so that it can't be mistaken
        // for the answer. A connection that ends earlier throws here.
        stream.ReadExactly(greeting);
        stream.Write(frame);
        // Blocks until the server sends a byte or closes the connection. The caller owns the
        // client, and disposing it ends the login.
        stream.ReadByte();
        return client;
    }
}
