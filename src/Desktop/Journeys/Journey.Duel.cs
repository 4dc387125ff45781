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
/// A role of the sixth level meets the bandits' chief alone, several times in each of three ways: it stands still, it fights by itself, and
/// it reads his blows. It says how each fight ends, from which his health and his blows are set.
/// </summary>
public sealed partial class Journey
{
    private const int Hollow = 501;
    private const int Rounds = 3;
    private const float Yard = 96;

    private Swordsman _sword = null!;
    private Scene? _arena;
    private int _filmed;
    private float _least;
    private double _nextPicture;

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
        _sword = new(_pilot);
        _server.Change(world =>
        {
            var player = world.Players.Single();
            player.Set(Data.Protocol.ObjPropDefine.PropLevel, 6);
            player.GoTo(_arena = world.OpenCopy(Hollow)!);
        });
        yield return Until(
            static () => GameSceneManager.sceneID == Hollow && GameSceneManager.mbSceneLoaded && Role is { IsRoleReady: true },
            "the Hollow");
        yield return Wait.Seconds(2);
        Console.WriteLine($"power {AskPlayer(static player =>
            $"{player.Get(Data.Protocol.ObjPropDefine.PropBattleAbility, 0)}, {player.MaxHP} health, {player.Stats}")}");
    }

    /// <summary>Five bandits at once, whom it fights by hand; the pictures tell who strikes.</summary>
    private IEnumerator<Wait?> MeetFive()
    {
        yield return StartRoutine(Prepare());
        _server.Change(world =>
        {
            for (int i = 0; i < 5; i++)
                world.Spawn(Bandit, _arena!, new Position((i - 2) * 2, 0, Yard + 7 + (i % 2), MathF.PI));
        });
        yield return Until(static () => Nearest(Bandit) != null, "a bandit");
        _filmed = 0;
        for (double end = World.Clock.RealTime + 14; World.Clock.RealTime < end && !Role.Dead && Nearest(Bandit) is { } enemy;)
        {
            Film(40);
            _sword.Attack(enemy);
            yield return null;
        }

        _sword.Release();
    }

    private IEnumerator<Wait?> Prepare()
    {
        if (Role.Dead)
            yield return StartRoutine(RiseAgain());
        _server.Change(world =>
        {
            var player = world.Players.Single();
            foreach (var old in _arena!.Entities.OfType<Monster>().ToArray())
                _arena.Remove(old);
            player.Record(Data.Protocol.DataViewRecordNameDefine.CoolDownId).Clear();
            player.SetPosition(new Position(0, 0, Yard, 0));
            player.Heal(player.MaxHP);
        });
        new DeveloperConsole(_server).Execute($"give {Potion} 3");
        yield return Until(() => Vector2.Distance(Autopilot.Place, new(0, Yard)) < 1, "the place");
        yield return Wait.Seconds(6);
    }

    /// <summary>
    /// A picture each half second, until there are enough. They cost so much time that no fight counts in which they are taken.
    /// </summary>
    private void Film(int most)
    {
        if (_filmed >= most || World.Clock.RealTime < _nextPicture)
            return;
        _nextPicture = World.Clock.RealTime + 0.5;
        Photograph($"{_step}-{++_filmed:00}");
    }

    private IEnumerator<Wait?> Meet(Func<CNpcObject, IEnumerator<Wait?>> fight)
    {
        yield return StartRoutine(Prepare());
        (_filmed, _least) = (0, 1);
        _server.Change(world => world.Spawn(Chief, _arena!, new Position(0, 0, Yard + 5, MathF.PI)));
        yield return Until(static () => Nearest(Chief) != null, "the chief");
        int potions = CountPotions();
        double begun = World.Clock.RealTime;
        var chief = Nearest(Chief)!;
        yield return StartRoutine(fight(chief));
        _sword.Release();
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

    /// <summary>He drinks nothing.</summary>
    private IEnumerator<Wait?> ReadBlows(CNpcObject chief)
    {
        for (double end = World.Clock.RealTime + 150; World.Clock.RealTime < end && !IsDecided(chief);)
        {
            Film(_step.EndsWith('0') ? 80 : 0);
            _sword.Answer(chief);
            yield return null;
        }
    }

    private IEnumerator<Wait?> FightAlone(CNpcObject chief)
    {
        Hand.Strike(Key.Z);
        yield return StartRoutine(StandStill(chief));
    }

    /// <summary>He is well again as soon as he has won.</summary>
    private bool IsDecided(CNpcObject chief)
    {
        if (!Role.Dead)
            _least = Math.Min(_least, (float)chief.mHp / Math.Max(chief.mMaxHP, 1));
        return Role.Dead || chief.Dead;
    }
}
