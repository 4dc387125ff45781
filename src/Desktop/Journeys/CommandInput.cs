using System.Collections.Concurrent;
using System.Globalization;
using System.Linq;
using System.Numerics;
using System.Threading;
using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Team;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// Reads commands from the standard input, carries them out, and prints the answers. So a single script can control several games on one
/// server.
/// </summary>
internal sealed class CommandInput : Component
{
    private const string Help =
        "enter [NAME] | click WINDOW NODE | clicktext WINDOW TEXT [NUMBER] | clickat X Y | read [WINDOW] | type TEXT | key NAME | hold NAME SECONDS | fight SECONDS | drag X Y TO-X TO-Y | walk X Z | open WINDOW | wait SECONDS | measure SECONDS | shot FILE | shots FILE COUNT SECONDS | state | dots | chat CHANNEL | say LINE | send MESSAGE VALUE … | quit";

    /// <summary>How long a click waits for its target to appear.</summary>
    private const double ClickTimeoutSeconds = 8;

    /// <summary>How long a command to the server waits for an answer.</summary>
    private const double SayTimeoutSeconds = 2;

    /// <summary>The pause after each command, so that the game can show its effect.</summary>
    private const double PauseSeconds = 0.3;

    private readonly ConcurrentQueue<string> _lines = [];
    private Autopilot _pilot = null!;
    private string _answer = "";

    protected override void OnCreated()
    {
        _pilot = new(World);
        new Thread(Read) { IsBackground = true, Name = "Commands" }.Start();
        StartRoutine(RunCommands());
    }

    /// <summary>The screen must not darken while no command comes.</summary>
    protected override void OnFrame() => GameOrrin.BShield = true;

    private void Read()
    {
        while (Console.In.ReadLine() is { } line)
            _lines.Enqueue(line);
        _lines.Enqueue("quit");
    }

    private IEnumerator<Wait?> RunCommands()
    {
        while (true)
        {
            string line = "";
            yield return Wait.Until(() => _lines.TryDequeue(out line!));
            yield return Start(line);
            yield return Wait.Seconds(PauseSeconds);
            Console.WriteLine($"> {line} = {_answer}");
        }
    }

    /// <summary>Starts a command. If that fails, the error is the answer, and more commands can follow.</summary>
    private Wait? Start(string line)
    {
        _answer = "ok";
        try
        {
            return Execute(line.Split(' ', StringSplitOptions.RemoveEmptyEntries), line[(line.IndexOf(' ') + 1)..]);
        }
        catch (Exception error)
        {
            _answer = error.Message;
            return null;
        }
    }

    /// <summary>Starts a command, and returns what to wait for.</summary>
    private Wait? Execute(string[] words, string rest)
    {
        switch (words)
        {
            case ["enter", .. var name]:
                return StartRoutine(Enter(name.FirstOrDefault()));
            case ["click", var window, var node]:
                return Click(window, node);
            case ["clicktext", var window, ..]:
                return ClickText(window, rest[(window.Length + 1)..]);
            case ["read", .. var windows]:
                _answer = string.Join('\n', UIManager.panelMap.Values
                    .Where(panel => panel != null && panel.IsShow()
                        && (windows.Length == 0 ? panel.panelName != nameof(PlayerHeadPanel) : windows.Contains(panel.panelName)))
                    .Select(static panel => $"{panel.panelName}: {string.Join(" | ", TextsOf(panel.Node).Select(static text => text.Content.Replace('\n', ' ')))}"));
                return null;
            case ["clickat", var x, var y]:
                _pilot.Hand.MoveTo(new Vector2(Number(x), Screen.Height - Number(y)));
                _pilot.Hand.Press();
                _pilot.Hand.Release();
                return null;
            case ["type", ..]:
                _pilot.Hand.Type(rest);
                return null;
            case ["key", var name] when KeyOf(name) is { } key:
                _pilot.Hand.PressKey(key);
                return null;
            case ["hold", var name, var seconds] when KeyOf(name) is { } held:
                return StartRoutine(Hold(held, Number(seconds)));
            case ["fight", var seconds]:
                return StartRoutine(Fight(Number(seconds)));
            case ["drag", var x, var y, var toX, var toY]:
                return StartRoutine(Drag(new(Number(x), Screen.Height - Number(y)), new(Number(toX), Screen.Height - Number(toY))));
            case ["shots", var file, var count, var seconds]:
                return StartRoutine(SaveSeries(file, (int)Number(count), Number(seconds)));
            case ["open", var window]:
                UIManager.CreatePanel(window);
                return null;
            case ["walk", var x, var z]:
                FindRoadTool.FindPath($"{GameSceneManager.sceneID}", new(Number(x), 0, Number(z)), 1, null, null, 0, false);
                return null;
            case ["wait", var seconds]:
                return Wait.Seconds(Number(seconds));
            case ["measure", var seconds]:
                return StartRoutine(Measure(Number(seconds)));
            case ["shot", var file]:
                return StartRoutine(Save(file));
            case ["send", var message, .. var values] when Enum.TryParse(message, out CustomHeader header):
                // Can also send what no window would, to see whether the server refuses it.
                GameCommand.SendCustom(header,
                    [.. values.Select(static value => int.TryParse(value, out int number) ? (object)number : value)]);
                return null;
            case ["state"]:
                _answer = Describe();
                return null;
            case ["dots"]:
                _answer = RedPointTiperManager.mainViewTipper is { } root ? string.Join(" | ", ActiveDotsBelow(root, "")) : "";
                return null;
            case ["chat", var name] when Enum.TryParse(name, ignoreCase: true, out ChatType channel):
                _answer = string.Join(" | ", ChatModule.GetShowList(channel).Select(static said => $"{said.name}: {said.ShownText}"));
                return null;
            case ["say", ..]:
                return Say(rest);
            case ["quit"]:
                World.Quit();
                return null;
            default:
                _answer = Help;
                return null;
        }
    }

    /// <summary>Sends a command to the server, whose answer is the next line of the system in the chat.</summary>
    private Wait Say(string command)
    {
        var lines = ChatModule.GetShowList(ChatType.System);
        ChatInfo? last = lines.LastOrDefault();
        double end = World.Clock.RealTime + SayTimeoutSeconds;

        // The slash makes the line a command, as in the chat.
        ChatModule.SendMessage($"/{command}", specialSend: true);
        return Wait.Until(() =>
        {
            if (lines.LastOrDefault() is not { } line || line == last)
                return World.Clock.RealTime >= end;
            _answer = line.ShownText;
            return true;
        });
    }

    private Wait Click(string window, string node) => Retry(() => _pilot.TryClick(window, node));

    /// <summary>
    /// Clicks on the text that reads exactly like this, or else on one that contains it. A number at the end chooses one of several, from 1
    /// on.
    /// </summary>
    private Wait ClickText(string window, string text)
    {
        (string words, int number) = text.Split(' ') is [_, .., var last] && int.TryParse(last, CultureInfo.InvariantCulture, out int given)
            ? (text[..text.LastIndexOf(' ')], given) : (text, 1);
        return Retry(() =>
        {
            if (UIManager.GetPanelScript(window).OrNull() is not { } panel || !panel.IsShow()
                || TextsOf(panel.Node)
                    .Where(candidate => candidate.Content.Contains(words, StringComparison.Ordinal))
                    .OrderByDescending(candidate => candidate.Content == words)
                    .ElementAtOrDefault(number - 1).OrNull() is not { } found)
                return false;
            _pilot.Hand.Click(found.Node);
            return true;
        });
    }

    /// <summary>The visible texts of a window, in the order of its layout.</summary>
    private static IEnumerable<Text> TextsOf(Node window)
    {
        var texts = new List<Text>();
        window.GetComponentsBelow(texts);
        return texts.Where(static text => text.Node.ActiveInTree && text.Content.Length > 0);
    }

    /// <summary>The paths to the visible red dots, except those that are only shown because of a dot below them.</summary>
    private static IEnumerable<string> ActiveDotsBelow(RPTTreeNode dot, string path)
    {
        foreach (RPTTreeNode child in dot.Children)
        {
            string childPath = $"{path}/{child.GetType().Name.Replace("RedPoint", "").Replace("Tipper", "")}:{child.Index}";
            if (child is { ShowRed: true, IsRedItself: true })
                yield return childPath;
            foreach (string below in ActiveDotsBelow(child, childPath))
                yield return below;
        }
    }

    private Wait Retry(Func<bool> attempt)
    {
        double end = World.Clock.RealTime + ClickTimeoutSeconds;
        return Wait.Until(() =>
        {
            if (attempt())
                return true;
            if (World.Clock.RealTime < end)
                return false;
            _answer = $"nothing to click on: {Describe()}";
            return true;
        });
    }

    private IEnumerator<Wait?> Hold(Key key, float seconds)
    {
        _pilot.Hand.HoldKey(key);
        yield return Wait.Seconds(seconds);
        _pilot.Hand.ReleaseKey(key);
    }

    /// <summary>
    /// Fights the nearest enemies without auto combat, until none is left nearby, the role dies, a cutscene starts, or the time is over.
    /// </summary>
    private IEnumerator<Wait?> Fight(float seconds)
    {
        const float MaxDistance = 25;
        var fighter = new KeyboardFighter(_pilot);
        var start = World.Clock.RealTime;
        CNpcObject? enemy = null;
        while (World.Clock.RealTime < start + seconds && !SequenceControl.isTotlePlaying && ObjectManager.mRole is { Dead: false } role)
        {
            if (HangUpManager.Finding?.Exist(enemy) != true)
                enemy = ObjectManager.CanBeAttackObjects.OfType<CNpcObject>()
                    .Where(npc => HangUpManager.Finding?.Exist(npc) == true
                        && SkillDetermination.CheckIsEnemy(npc) == (int)Data.Protocol.MessageDefine.CampRela.NATION_BATTLE_ENEMY)
                    .Where(npc => Vector3.Distance(npc.Position, role.Position) < MaxDistance)
                    .MinBy(npc => Vector3.Distance(npc.Position, role.Position));
            if (enemy == null)
                break;
            fighter.Fight(enemy);
            yield return null;
        }

        fighter.Release();
        _answer = FormattableString.Invariant($"{World.Clock.RealTime - start:0} s, {ObjectManager.mRole?.mHp} health, {(enemy == null ? "no enemy left" : $"{enemy.mNpcInfo?.ID} has {enemy.mHp}")}");
    }

    /// <summary>Measures the duration of a frame and the memory of the game.</summary>
    private IEnumerator<Wait?> Measure(float seconds)
    {
        double start = World.Clock.RealTime;
        int frames = 0;
        for (; World.Clock.RealTime < start + seconds; frames++)
            yield return null;
        _answer = FormattableString.Invariant($"{(World.Clock.RealTime - start) * 1000 / frames:0} ms a frame, {GC.GetTotalMemory(true) >> 20} MB in use, {Environment.WorkingSet >> 20} MB in all");
    }

    private IEnumerator<Wait?> Drag(Vector2 from, Vector2 to)
    {
        const int Steps = 12;
        _pilot.Hand.MoveTo(from);
        _pilot.Hand.Press();
        for (int i = 1; i <= Steps; i++)
        {
            yield return null;
            _pilot.Hand.MoveTo(Vector2.Lerp(from, to, i / (float)Steps));
        }

        _pilot.Hand.Release();
    }

    private IEnumerator<Wait?> Save(string file)
    {
        _answer = "the picture can't be saved";
        yield return Pictures.SaveNext(file);
        _answer = "ok";
    }

    /// <summary>
    /// Saves several pictures in a row, with their numbers in the file names. Compressing one delays the next ones only with --offscreen.
    /// </summary>
    private IEnumerator<Wait?> SaveSeries(string file, int count, float seconds)
    {
        _answer = "the pictures can't be saved";
        var saved = new List<Wait>();
        for (int i = 0; i < count; i++)
        {
            saved.Add(Pictures.SaveNext(file.Replace(".png", $"-{i:00}.png", StringComparison.Ordinal)));
            yield return Wait.Seconds(seconds);
        }

        foreach (var picture in saved)
            yield return picture;
        _answer = "ok";
    }

    private IEnumerator<Wait?> Enter(string? name)
    {
        // With arguments such as --say, the role is already in the world, or between two scenes. Without them, earlier commands may have
        // passed the title screen.
        yield return Wait.Until(static () => IsInWorld || IsPastTitle || Autopilot.Shown<LoginPanel>("LoginInBtn") != null);
        if (IsInWorld)
        {
            _answer = Autopilot.Role.Name;
            yield break;
        }

        if (!IsPastTitle)
            yield return _pilot.Click<LoginPanel>("LoginInBtn");
        yield return Wait.Until(static () => IsPastTitle);
        if (Autopilot.Shown<LoginPanel>("GuideLoginBtn") != null)
            yield return _pilot.Click<LoginPanel>("GuideLoginBtn");
        yield return Wait.Until(static () => Autopilot.Shown<CreateRolePanel>("BtnCreateRole") != null
            || Autopilot.Shown<ChooseRolePanel>("EnterGameBtn") != null);
        if (Autopilot.Shown<CreateRolePanel>("Name") is { } field)
        {
            if (name != null)
                field.GetComponent<InputField>()!.Text = name;
            yield return _pilot.Click<CreateRolePanel>("BtnCreateRole");
        }
        else
        {
            yield return Wait.Seconds(1.5);
            yield return _pilot.Click<ChooseRolePanel>("EnterGameBtn");
        }

        yield return Wait.Until(static () => IsInWorld);
        if (GameSceneManager.bInBattleGuideScene())
        {
            FirstBattle.SkipBattleGuide();
            yield return Wait.Until(static () => !GameSceneManager.bInBattleGuideScene() && IsInWorld);
        }
        SequenceControl.StopAllCG(resetCam: false);
        yield return Wait.Until(static () => (Autopilot.Shown<PlayerMainPanel>("stick") != null || UIManager.IsWorldCovered)
            && Autopilot.Role.mDynamicUnit!.fbx != null);
        _answer = Autopilot.Role.Name;
    }

    private static bool IsInWorld => ObjectManager.mRole is { IsRoleReady: true };

    private static bool IsPastTitle =>
        Autopilot.Shown<LoginPanel>("GuideLoginBtn") != null || UIManager.HasPanel<CreateRolePanel>()
        || UIManager.HasPanel<ChooseRolePanel>();

    /// <summary>The key of a name, or null. A digit stands for its key, not for a number of the enumeration.</summary>
    private static Key? KeyOf(string name) =>
        Enum.TryParse(char.IsAsciiDigit(name[0]) ? $"D{name}" : name, ignoreCase: true, out Key key) ? key : null;

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    private static string Describe()
    {
        string windows = string.Join(',',
            UIManager.panelMap.Values.Where(static panel => panel != null && panel.IsShow()).Select(static panel => panel.panelName));
        if (ObjectManager.mRole is not { } role)
            return $"no role; {windows}";
        string team = string.Join(',', role.Get<Teams>().teamMemberRecordData.GetAllData().Values.Select(static member =>
            $"{member.memName}{(member.IsLeader ? "*" : "")}{(member.followState == 1 ? ">" : "")}{(member.online == 1 ? "" : " away")}"));
        return $"{role.Name} level {role.mLevel} in {GameSceneManager.sceneID} at {role.Position.X:0.0} {role.Position.Z:0.0}; team {role.teamID} [{team}]; follows {CRoleObject.followState}; {windows}";
    }
}
