/*
 * Turns text orders from the standard input into clicks, keys, walks and messages in the running
 * game, and prints what came of them. A background thread blocks on the input and hands its lines
 * through a queue to a routine of the game, which starts one order and waits for its end before it
 * takes the next. Short orders are done at once, while longer ones run as routines of their own.
 * They share one answer text, which is reset before an order, changed by those that have something
 * to report, and printed last; this works because orders don't overlap.
 */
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
/// Plays with mouse and keyboard as the lines of the standard input say, and answers each with one line. So several games can meet on a
/// server, and one hand leads them all.
/// </summary>
internal sealed class Obedience : Component
{
    private const string Help =
        "enter [NAME] | click WINDOW NODE | press WINDOW TEXT [NUMBER] | read [WINDOW] | at X Y | type TEXT | key NAME | hold NAME SECONDS | fight SECONDS | drag X Y TO-X TO-Y | walk X Z | open WINDOW | wait SECONDS | pace SECONDS | shot FILE | row FILE COUNT SECONDS | state | dots | lines CHANNEL | say LINE | send MESSAGE VALUE … | quit";

    /// <summary>So many seconds he looks for what he shall click on.</summary>
    private const double Patience = 8;

    /// <summary>So long each order takes at least, until the game shows what came of it.</summary>
    private const double Moment = 0.3;

    /// <summary>
    /// Filled by the reading thread and emptied in the game's routine, so it has to be a concurrent
    /// queue.
    /// </summary>
    private readonly ConcurrentQueue<string> _lines = [];
    private Autopilot _pilot = null!;
    /// <summary>
    /// What Obey prints for the current order. Begin sets it to "ok", so an order that leaves it
    /// alone reports success.
    /// </summary>
    private string _answer = "";

    protected override void OnCreated()
    {
        // The pilot must exist before Obey starts, since the orders use its hand.
        _pilot = new(World);
        // ReadLine blocks until a line comes, which would stop the frames if it ran in the game's
        // routine. As a background thread, it doesn't keep the process alive while it waits.
        new Thread(Read) { IsBackground = true, Name = "Orders" }.Start();
        StartRoutine(Obey());
    }

    /// <summary>Whoever thinks long about his next order is there all the same, and the picture doesn't grow dark.</summary>
    protected override void OnFrame() => GameOrrin.BShield = true;

    private void Read()
    {
        while (Console.In.ReadLine() is { } line)
            _lines.Enqueue(line);
        // ReadLine gives null at the end of the input. The game then quits too, but after the
        // orders still in the queue, since this one is added behind them.
        _lines.Enqueue("quit");
    }

    private IEnumerator<Wait?> Obey()
    {
        while (true)
        {
            string line = "";
            // The condition itself takes the line out of the queue: it fails while the queue is
            // empty, and its first success ends the wait with the line filled in.
            yield return Wait.Until(() => _lines.TryDequeue(out line!));
            // Waits for the whole order, so that two of them can't use the hand or the answer at
            // the same time.
            yield return Begin(line);
            yield return Wait.Seconds(Moment);
            Console.WriteLine($"> {line} = {_answer}");
        }
    }

    /// <summary>A line that can't be obeyed must not be the last one.</summary>
    private Wait? Begin(string line)
    {
        _answer = "ok";
        try
        {
            // The words lose repeated spaces, but the rest keeps them: "type a  b" gives the words
            // type, a and b, and the rest "a  b". Numbers are parsed in Do before a routine
            // starts, so a malformed one throws inside this try and its message becomes the
            // answer.
            return Do(line.Split(' ', StringSplitOptions.RemoveEmptyEntries), line[(line.IndexOf(' ') + 1)..]);
        }
        catch (Exception error)
        {
            _answer = error.Message;
            return null;
        }
    }

    /// <summary>Begins what a line asks for, and answers what there is to wait for.</summary>
    private Wait? Do(string[] words, string rest)
    {
        switch (words)
        {
            case ["enter", .. var name]:
                return StartRoutine(Enter(name.FirstOrDefault()));
            case ["click", var window, var node]:
                return Click(window, node);
            case ["press", var window, ..]:
                // Cuts the window and one space from the rest: "LoginPanel Enter game 2" leaves
                // "Enter game 2", which may contain spaces.
                return Press(window, rest[(window.Length + 1)..]);
            case ["read", .. var windows]:
                // Line breaks inside a text become spaces, so a line break in the answer separates
                // windows. Without names, all shown windows but PlayerHeadPanel are read.
                _answer = string.Join('\n', UIManager.panelMap.Values
                    .Where(panel => panel != null && panel.IsShow()
                        && (windows.Length == 0 ? panel.panelName != nameof(PlayerHeadPanel) : windows.Contains(panel.panelName)))
                    .Select(static panel => $"{panel.panelName}: {string.Join(" | ", TextsOf(panel.Node).Select(static text => text.Content.Replace('\n', ' ')))}"));
                return null;
            case ["at", var x, var y]:
                // The order counts Y from the opposite edge to the hand: with a screen height of
                // 720, Y 100 becomes 620. Drag converts both of its ends in the same way.
                _pilot.Hand.MoveTo(new Vector2(Number(x), Screen.Height - Number(y)));
                _pilot.Hand.Press();
                _pilot.Hand.Release();
                return null;
            case ["type", ..]:
                _pilot.Hand.Type(rest);
                return null;
            // If the name isn't a key, the guard fails and the line ends up in the default case,
            // which answers with the help.
            case ["key", var name] when KeyOf(name) is { } key:
                _pilot.Hand.Strike(key);
                return null;
            case ["hold", var name, var seconds] when KeyOf(name) is { } held:
                return StartRoutine(Hold(held, Number(seconds)));
            case ["fight", var seconds]:
                return StartRoutine(Fight(Number(seconds)));
            case ["drag", var x, var y, var toX, var toY]:
                return StartRoutine(Drag(new(Number(x), Screen.Height - Number(y)), new(Number(toX), Screen.Height - Number(toY))));
            case ["row", var file, var count, var seconds]:
                return StartRoutine(TakeRow(file, (int)Number(count), Number(seconds)));
            case ["open", var window]:
                UIManager.CreatePanel(window);
                return null;
            case ["walk", var x, var z]:
                // Nothing is waited for here, so "ok" doesn't mean that the role has arrived. The
                // order "state" tells its position.
                FindRoadTool.FindPath($"{GameSceneManager.sceneID}", new(Number(x), 0, Number(z)), 1, null, null, 0, false);
                return null;
            case ["wait", var seconds]:
                return Wait.Seconds(Number(seconds));
            case ["pace", var seconds]:
                return StartRoutine(Measure(Number(seconds)));
            case ["shot", var file]:
                return StartRoutine(Save(file));
            // Values that parse as integers are sent as int and the others as string: "5 abc"
            // becomes the number 5 and the text "abc". The header's name must match in case.
            case ["send", var message, .. var values] when Enum.TryParse(message, out CustomHeader header):
                // What no window would ask for: the server must know better.
                GameCommand.SendCustom(header,
                    [.. values.Select(static value => int.TryParse(value, out int number) ? (object)number : value)]);
                return null;
            case ["state"]:
                _answer = Describe();
                return null;
            case ["dots"]:
                _answer = RedPointTiperManager.mainViewTipper is { } root ? string.Join(" | ", WorkBelow(root, "")) : "";
                return null;
            case ["lines", var name] when Enum.TryParse(name, ignoreCase: true, out ChatType channel):
                _answer = string.Join(" | ", ChatModule.GetShowList(channel).Select(static said => $"{said.name}: {said.ShownText}"));
                return null;
            case ["say", ..]:
                // As a player does who writes it behind a slash.
                ChatModule.SendMessage($"/{rest}", specialSend: true);
                return null;
            case ["quit"]:
                World.Quit();
                return null;
            // Also reached by a known order with the wrong number of words, or with a key, header
            // or channel that can't be parsed.
            default:
                _answer = Help;
                return null;
        }
    }

    private Wait Click(string window, string node) => Try(() => _pilot.TryClick(window, node));

    /// <summary>
    /// Clicks on whatever reads so, or else on what has it in its text; a number behind it means one of several, from 1 on.
    /// </summary>
    private Wait Press(string window, string text)
    {
        (string words, int number) = text.Split(' ') is [_, .., var last] && int.TryParse(last, CultureInfo.InvariantCulture, out int given)
            ? (text[..text.LastIndexOf(' ')], given) : (text, 1);
        // The window is searched anew at each attempt, so it may still be opening when the order
        // comes. Exact matches are sorted first, and the sort keeps the layout's order among
        // equals: with "Buy all", "Buy" and "Buy one", "Buy" clicks on the second text and "Buy 2"
        // on the first. A lone "2" is a text to look for, not a number.
        return Try(() =>
        {
            if (UIManager.GetPanelScript(window).OrNull() is not { } panel || !panel.IsShow()
                || TextsOf(panel.Node)
                    .Where(one => one.Content.Contains(words, StringComparison.Ordinal))
                    .OrderByDescending(one => one.Content == words)
                    .ElementAtOrDefault(number - 1).OrNull() is not { } found)
                return false;
            _pilot.Hand.Click(found.Node);
            return true;
        });
    }

    /// <summary>All that can be read in a window, from top to bottom of its layout.</summary>
    private static IEnumerable<Text> TextsOf(Node window)
    {
        var texts = new List<Text>();
        window.GetComponentsBelow(texts);
        // Keeps hidden and empty texts out of the answer to "read" and out of the count in Press.
        return texts.Where(static text => text.Node.ActiveInTree && text.Content.Length > 0);
    }

    /// <summary>The red dots behind which there is something to do, each with the way that leads to it.</summary>
    private static IEnumerable<string> WorkBelow(RPTTreeNode dot, string way)
    {
        foreach (RPTTreeNode child in dot.Children)
        {
            // The way grows by one part per level: a RedPointMailTipper with index 2 below the
            // root gives "/Mail:2".
            string place = $"{way}/{child.GetType().Name.Replace("RedPoint", "").Replace("Tipper", "")}:{child.Index}";
            // A dot that is red just because of those below it isn't listed itself, but the search
            // goes on below it and finds the cause.
            if (child is { ShowRed: true, IsRedItself: true })
                yield return place;
            foreach (string below in WorkBelow(child, place))
                yield return below;
        }
    }

    /// <summary>
    /// Repeats an attempt until it succeeds or Patience runs out. The attempt does the clicking
    /// itself, so it must return true as soon as it has clicked. The wait ends in both cases, and a
    /// failure shows in the answer alone.
    /// </summary>
    private Wait Try(Func<bool> isDone)
    {
        double end = World.Clock.RealTime + Patience;
        return Wait.Until(() =>
        {
            if (isDone())
                return true;
            // Checked after the attempt, so there is one last try when the time is up.
            if (World.Clock.RealTime < end)
                return false;
            _answer = $"there is no such thing: {Describe()}";
            return true;
        });
    }

    private IEnumerator<Wait?> Hold(Key key, float seconds)
    {
        _pilot.Hand.Hold(key);
        yield return Wait.Seconds(seconds);
        _pilot.Hand.LetGo(key);
    }

    /// <summary>Fights by hand against whoever is nearest, until he or the time is over.</summary>
    private IEnumerator<Wait?> Fight(float seconds)
    {
        const float Sight = 25;
        var sword = new Swordsman(_pilot);
        var begun = World.Clock.RealTime;
        CNpcObject? enemy = null;
        while (World.Clock.RealTime < begun + seconds && !SequenceControl.isTotlePlaying && ObjectManager.mRole is { Dead: false } role)
        {
            // Keeps to one enemy as long as it exists, then takes the nearest hostile one within
            // Sight. So one order can go through several enemies, and it ends early when none is
            // left.
            if (HangUpManager.Finding?.Exist(enemy) != true)
                enemy = ObjectManager.CanBeAttackObjects.OfType<CNpcObject>()
                    .Where(one => HangUpManager.Finding?.Exist(one) == true
                        && SkillDetermination.CheckIsEnemy(one) == (int)Data.Protocol.MessageDefine.CampRela.NATION_BATTLE_ENEMY)
                    .Where(one => Vector3.Distance(one.Position, role.Position) < Sight)
                    .MinBy(one => Vector3.Distance(one.Position, role.Position));
            if (enemy == null)
                break;
            sword.Fight(enemy);
            yield return null;
        }

        // Each way out of the loop leads here, whether the time, the role or the enemies gave out.
        sword.Release();
        _answer = FormattableString.Invariant($"{World.Clock.RealTime - begun:0} s, {ObjectManager.mRole?.mHp} health, {(enemy == null ? "nobody is left" : $"{enemy.Name} has {enemy.mHp}")}");
    }

    /// <summary>How long a frame takes, and what the game holds in memory.</summary>
    private IEnumerator<Wait?> Measure(float seconds)
    {
        double begun = World.Clock.RealTime;
        int frames = 0;
        for (; World.Clock.RealTime < begun + seconds; frames++)
            yield return null;
        // 2 seconds with 120 frames give 17 ms. The time is taken before GetTotalMemory(true)
        // collects garbage, so the collection doesn't count as frame time. Shifting by 20 bits
        // turns bytes into units of 1,048,576.
        _answer = FormattableString.Invariant($"{(World.Clock.RealTime - begun) * 1000 / frames:0} ms a frame, {GC.GetTotalMemory(true) >> 20} MB in use, {Environment.WorkingSet >> 20} MB in all");
    }

    private IEnumerator<Wait?> Drag(Vector2 from, Vector2 to)
    {
        const int Steps = 12;
        _pilot.Hand.MoveTo(from);
        _pilot.Hand.Press();
        for (int i = 1; i <= Steps; i++)
        {
            yield return null;
            // One move per frame, so the game sees the pointer travel: from X 100 to 220 it goes
            // in steps of 10. The cast avoids an integer division, which would give 0 until the
            // last step.
            _pilot.Hand.MoveTo(Vector2.Lerp(from, to, i / (float)Steps));
        }

        _pilot.Hand.Release();
    }

    private IEnumerator<Wait?> Save(string file)
    {
        // Replaced by "ok" after the wait, so that a routine which stops before that doesn't leave
        // a success behind.
        _answer = "the picture can't be saved";
        yield return Pictures.SaveNext(file);
        _answer = "ok";
    }

    /// <summary>
    /// Pictures one after the other, each with its number in its name. They are packed meanwhile, and don't hold up the row.
    /// </summary>
    private static IEnumerator<Wait?> TakeRow(string file, int count, float seconds)
    {
        var saved = new List<Wait>();
        for (int i = 0; i < count; i++)
        {
            // The number goes in front of ".png", which the name must therefore contain: a.png
            // becomes a-00.png, a-01.png and so on.
            saved.Add(Pictures.SaveNext(file.Replace(".png", $"-{i:00}.png", StringComparison.Ordinal)));
            yield return Wait.Seconds(seconds);
        }

        // The order ends when the last picture is saved, so its files can be used once the answer
        // is there.
        foreach (var picture in saved)
            yield return picture;
    }

    private IEnumerator<Wait?> Enter(string? name)
    {
        // Who has something to say to the server is in the world already, or between two scenes. Others have gone a part
        // of the way by themselves.
        yield return Wait.Until(static () => IsInWorld || IsPastTitle || Autopilot.Shown<LoginPanel>("LoginInBtn") != null);
        // The name is then ignored, as it is for a role that exists already; it counts for a new
        // role. The answer therefore gives the role's actual name.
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
        // Either window can follow the login, depending on whether a role has to be created or can
        // be chosen.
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
            // Waits for the role as well as for the change of scene, since the steps below need a
            // role that is ready.
            yield return Wait.Until(static () => !GameSceneManager.bInBattleGuideScene() && IsInWorld);
        }
        SequenceControl.StopAllCG(resetCam: false);
        // The next order may act at once, so this one ends when the role's model is there and the
        // main window is either shown or covered.
        yield return Wait.Until(static () => (Autopilot.Shown<PlayerMainPanel>("stick") != null || UIManager.IsWorldCovered)
            && Autopilot.Role.mDynamicUnit!.fbx != null);
        _answer = Autopilot.Role.Name;
    }

    private static bool IsInWorld => ObjectManager.mRole is { IsRoleReady: true };

    private static bool IsPastTitle =>
        Autopilot.Shown<LoginPanel>("GuideLoginBtn") != null || UIManager.HasPanel<CreateRolePanel>()
        || UIManager.HasPanel<ChooseRolePanel>();

    /// <summary>Null for one that there isn't. Digits are keys, not their numbers.</summary>
    private static Key? KeyOf(string name) =>
        Enum.TryParse(char.IsAsciiDigit(name[0]) ? $"D{name}" : name, ignoreCase: true, out Key key) ? key : null;

    /// <summary>
    /// Decimals have a point, whatever the system's language. Anything else that isn't a number
    /// throws, and Begin answers with the error.
    /// </summary>
    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    private static string Describe()
    {
        string windows = string.Join(',',
            UIManager.panelMap.Values.Where(static panel => panel != null && panel.IsShow()).Select(static panel => panel.panelName));
        if (ObjectManager.mRole is not { } role)
            return $"nobody; {windows}";
        // Marks the leader with *, a followState of 1 with > and whoever isn't online with "away":
        // "Ann*,Bo> away".
        string team = string.Join(',', role.Get<Teams>().teamMemberRecordData.GetAllData().Values.Select(static one =>
            $"{one.memName}{(one.IsLeader ? "*" : "")}{(one.followState == 1 ? ">" : "")}{(one.online == 1 ? "" : " away")}"));
        return $"{role.Name} level {role.mLevel} in {GameSceneManager.sceneID} at {role.Position.X:0.0} {role.Position.Z:0.0}; team {role.teamID} [{team}]; follows {CRoleObject.followState}; {windows}";
    }
}
