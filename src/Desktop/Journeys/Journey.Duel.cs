using System.Linq;
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Objects;
using Orrin.Client.Scene;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// A role of the sixth level meets the bandits' chief alone, several times in each of three ways: it stands still, it fights by itself, and it reads his
/// blows. It says how each fight ends, from which his health and his blows are set.
/// </summary>
public sealed partial class Journey
{
    private const int Hollow = 501;
    private const int Rounds = 3;
    private const float Yard = 96;

    /// <summary>So long a player takes to see what is coming.</summary>
    private const double Reaction = 0.35;

    /// <summary>What the chief does before a blow, when that lands, and how far one has to go until then: away from him, or aside.</summary>
    private static readonly Dictionary<string, (double Time, bool IsAround, float Reach)> s_answers = new()
    {
        ["skill1"] = (1.7, true, 4.4f),
        ["skill2"] = (1.5, false, 1.6f),
        ["skill3"] = (1.7, false, 2.1f),
    };

    /// <summary>Who strikes longer than that after a blow is still at it when the next one is announced: strokes can't be broken off.</summary>
    private const double Window = 0.9;

    /// <summary>In this one he stands open.</summary>
    private const string Gasps = "skill4";

    private readonly HashSet<Key> _held = [];
    private Scene? _arena;
    private int _filmed;
    private float _least;
    private double _nextPicture;
    private double _nextDodge;

    private Step[] Duel =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("valley", CreateRole),
        new("arena", EnterArena),
        new("five", MeetFive),
        .. Enumerable.Range(1, Rounds).SelectMany(round => (Step[])
        [
            new($"read{round}", () => Meet(ReadBlows)),
            new($"alone{round}", () => Meet(FightAlone)),
            new($"still{round}", () => Meet(StandStill)),
        ]),
        new("film0", () => Meet(ReadBlows)),
    ];

    private IEnumerator<Wait?> EnterArena()
    {
        _server.Change(world =>
        {
            var player = world.Players.Single();
            player.Set(Data.Protocol.ObjPropDefine.PropLevel, 6);
            player.GoTo(_arena = world.Open(Hollow)!);
        });
        yield return Until(static () => GameSceneManager.sceneID == Hollow && GameSceneManager.mbSceneLoaded && Role is { IsRoleReady: true }, "the Hollow");
        yield return Wait.Seconds(2);
        Console.WriteLine($"power {AskPlayer(static player => $"{player.Get(Data.Protocol.ObjPropDefine.PropBattleAbility, 0)}, {player.MaxHP} health, {player.Might}")}");
    }

    /// <summary>Five bandits at once, whom it fights by hand; the pictures tell who strikes.</summary>
    private IEnumerator<Wait?> MeetFive()
    {
        yield return StartRoutine(Prepare());
        _server.Change(world =>
        {
            for (int i = 0; i < 5; i++)
                world.Summon(Bandit, _arena!, new Place((i - 2) * 2, 0, Yard + 7 + (i % 2), MathF.PI));
        });
        yield return Until(static () => Nearest(Bandit) != null, "a bandit");
        _filmed = 0;
        for (double end = World.Clock.RealTime + 14; World.Clock.RealTime < end && !Role.Dead && Nearest(Bandit) is { } enemy;)
        {
            Film(40);
            Attack(enemy);
            yield return null;
        }

        Release();
    }

    private IEnumerator<Wait?> Prepare()
    {
        if (Role.Dead)
            yield return StartRoutine(RiseAgain());
        _server.Change(world =>
        {
            var player = world.Players.Single();
            foreach (var old in _arena!.Bodies.OfType<Monster>().ToArray())
                _arena.Remove(old);
            player.Record(Data.Protocol.DataViewRecordNameDefine.CoolDownId).Clear();
            player.Stand(new Place(0, 0, Yard, 0));
            player.Heal(player.MaxHP);
        });
        new DeveloperConsole(_server).Execute($"give {Potion} 3");
        yield return Until(() => Vector2.Distance(Autopilot.Place, new(0, Yard)) < 1, "the place");
        yield return Wait.Seconds(6);
    }

    /// <summary>A picture each half second, until there are enough. They cost so much time that no fight counts in which they are taken.</summary>
    private void Film(int most)
    {
        if (_filmed >= most || World.Clock.RealTime < _nextPicture)
            return;
        _nextPicture = World.Clock.RealTime + 0.5;
        Photograph($"{_step}-{++_filmed:00}");
    }

    /// <param name="strikes">Otherwise it only keeps near.</param>
    /// <param name="usesSkills">They take longer than a stroke.</param>
    private void Attack(CNpcObject enemy, bool strikes = true, bool usesSkills = true)
    {
        var way = new Vector2(enemy.Position.X, enemy.Position.Z) - Autopilot.Place;
        bool isNear = way.Length() <= StrikingDistance;
        Steer(isNear ? default : Vector2.Normalize(way));
        Keep(Key.F, isNear && strikes);
        if (isNear && usesSkills && s_skills.FirstOrDefault(static skill => IsReady(skill.Place)) is { Key: not default(Key) } ready)
            Hand.Strike(ready.Key);
    }

    private IEnumerator<Wait?> Meet(Func<CNpcObject, IEnumerator<Wait?>> fight)
    {
        yield return StartRoutine(Prepare());
        (_filmed, _least) = (0, 1);
        _server.Change(world => world.Summon(Chief, _arena!, new Place(0, 0, Yard + 5, MathF.PI)));
        yield return Until(static () => Nearest(Chief) != null, "the chief");
        int potions = CountPotions();
        double begun = World.Clock.RealTime;
        var chief = Nearest(Chief)!;
        yield return StartRoutine(fight(chief));
        Release();
        if (HangUpManager.Hangup)
            Hand.Strike(Key.Z);
        string result = Role.Dead ? "lost" : chief.Dead ? "won" : "undecided";
        Console.WriteLine(FormattableString.Invariant($"{_step}: {result} after {World.Clock.RealTime - begun:0} s, {Health:P0} left, his {(chief.Dead ? 0 : _least):P0}, {potions - CountPotions()} potions"));
    }

    private IEnumerator<Wait?> StandStill(CNpcObject chief)
    {
        for (double end = World.Clock.RealTime + 90; World.Clock.RealTime < end && !IsDecided(chief);)
        {
            Film(_step.EndsWith('0') ? 30 : 0);
            yield return Wait.Seconds(0.1);
        }
    }

    private IEnumerator<Wait?> FightAlone(CNpcObject chief)
    {
        Hand.Strike(Key.Z);
        yield return StartRoutine(StandStill(chief));
    }

    /// <summary>Strikes after each blow, and leaves where the next one will land as soon as he has seen it. He drinks nothing.</summary>
    private IEnumerator<Wait?> ReadBlows(CNpcObject chief)
    {
        string shown = "";
        double seen = 0, landed = 0;
        for (double end = World.Clock.RealTime + 150; World.Clock.RealTime < end && !IsDecided(chief);)
        {
            Film(_step.EndsWith('0') ? 80 : 0);
            string now = s_answers.Keys.FirstOrDefault(chief.IsPlayingAnimState) ?? "";
            if (now != shown)
                (shown, seen) = (now, World.Clock.RealTime);
            bool isWarned = shown.Length > 0 && chief.frameEvt!.CurrentHitIndex < 0;
            if (shown.Length > 0 && !isWarned)
                landed = World.Clock.RealTime;
            if (isWarned && World.Clock.RealTime > seen + Reaction)
                Leave(chief, s_answers[shown], World.Clock.RealTime - seen);
            else
                Attack(chief, World.Clock.RealTime < landed + Window || chief.IsPlayingAnimState(Gasps), World.Clock.RealTime < landed + 0.3 || chief.IsPlayingAnimState(Gasps));
            yield return null;
        }
    }

    /// <summary>Runs out of the marked ground. Who is too late dodges in the last moment.</summary>
    private void Leave(CNpcObject chief, (double Time, bool IsAround, float Reach) blow, double passed)
    {
        Keep(Key.F, false);
        var apart = Autopilot.Place - new Vector2(chief.Position.X, chief.Position.Z);
        var side = new Vector2(chief.Forward.Z, -chief.Forward.X);
        var way = blow.IsAround ? apart : side * (Vector2.Dot(side, apart) < 0 ? -1 : 1);
        bool isOut = (blow.IsAround ? apart.Length() : MathF.Abs(Vector2.Dot(side, apart))) > blow.Reach;
        Steer(isOut || way == Vector2.Zero ? default : Vector2.Normalize(way));
        if (isOut || passed < blow.Time - 0.4 || World.Clock.RealTime < _nextDodge)
            return;
        _nextDodge = World.Clock.RealTime + 1;
        Hand.Strike(Key.Q);
    }

    /// <summary>He is well again as soon as he has won.</summary>
    private bool IsDecided(CNpcObject chief)
    {
        if (!Role.Dead)
            _least = Math.Min(_least, (float)chief.mHp / Math.Max(chief.mMaxHP, 1));
        return Role.Dead || chief.Dead;
    }

    private void Release()
    {
        foreach (Key key in _held.ToArray())
            Keep(key, false);
    }

    private void Keep(Key key, bool isDown)
    {
        if (isDown && _held.Add(key))
            Hand.Hold(key);
        else if (!isDown && _held.Remove(key))
            Hand.LetGo(key);
    }

    /// <summary>Holds those keys that lead nearest to a direction.</summary>
    private void Steer(Vector2 way)
    {
        const float Enough = 0.38f;
        var (x, y) = MathF.SinCos(Camera.Rotation * MathF.PI / 180);
        float right = (way.X * y) - (way.Y * x), ahead = (way.X * x) + (way.Y * y);
        Keep(Key.D, right > Enough);
        Keep(Key.A, right < -Enough);
        Keep(Key.W, ahead > Enough);
        Keep(Key.S, ahead < -Enough);
    }
}
