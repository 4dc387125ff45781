/*
 * Stages fights in a separate copy of a scene and prints how each one against the chief ended.
 * EnterArena must run first, as it creates _fighter and _arena for the other steps. FightChief is
 * the frame of a duel: it calls Prepare for an equal start, spawns the chief, runs the fighting
 * style it was given, then stops the role's input and prints the result. The styles share
 * IsDecided, which ends them and tracks _lowestHealth, and the last character of the step's name
 * decides whether they save pictures.
 */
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
/// A level 6 role fights the bandits' chief several times in each of three ways: it stands still, uses auto combat, or reacts to his
/// attacks. The results are printed, for balancing his health and his attacks.
/// </summary>
public sealed partial class Journey
{
    private const int HollowScene = 501;
    /// <summary>
    /// Three rounds give nine duels, read1 to still3. From 10 on, names such as read10 would end in
    /// 0 and switch on the pictures.
    /// </summary>
    private const int Rounds = 3;
    private const float ArenaZ = 96;

    private KeyboardFighter _fighter = null!;
    private Scene? _arena;
    private int _pictureCount;
    /// <summary>
    /// A fraction from 1 down to 0, reset for each duel.
    /// </summary>
    private float _lowestHealth;
    private double _nextPicture;

    private Step[] Duel =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("valley", CreateRole),
        new("arena", EnterArena),
        new("five", FightFive),
        .. Enumerable.Range(1, Rounds).SelectMany(round => (Step[])
        [
            new($"read{round}", () => FightChief(ReactToAttacks)),
            new($"alone{round}", () => FightChief(UseAutoCombat)),
            new($"still{round}", () => FightChief(StandStill)),
        ]),
        new("chief0", () => FightChief(ReactToAttacks)),
    ];

    private IEnumerator<Wait?> EnterArena()
    {
        _fighter = new(_pilot);
        _server.Change(world =>
        {
            var player = world.Players.Single();
            player.Set(Data.Protocol.ObjPropDefine.PropLevel, 6);
            player.GoTo(_arena = world.OpenCopy(HollowScene)!);
        });
        // The scene number alone isn't enough: the scene must also be loaded and the role ready
        // before later steps use them.
        yield return Until(
            static () => GameSceneManager.sceneID == HollowScene && GameSceneManager.mbSceneLoaded && Role is { IsRoleReady: true },
            "the Hollow");
        yield return Wait.Seconds(2);
        Console.WriteLine($"power {AskPlayer(static player =>
            $"{player.Get(Data.Protocol.ObjPropDefine.PropBattleAbility, 0)}, {player.MaxHP} health, {player.Stats}")}");
    }

    /// <summary>Fights five bandits at once, without auto combat. The pictures show who attacks.</summary>
    private IEnumerator<Wait?> FightFive()
    {
        yield return StartRoutine(Prepare());
        _server.Change(world =>
        {
            // Places them at x = -4, -2, 0, 2 and 4, with z alternating between 103 and 104, in
            // front of the role's place at z = 96.
            for (int i = 0; i < 5; i++)
                world.Spawn(Bandit, _arena!, new Position((i - 2) * 2, 0, ArenaZ + 7 + (i % 2), MathF.PI));
        });
        yield return Until(static () => Nearest(Bandit) != null, "a bandit");
        _pictureCount = 0;
        // The nearest bandit is looked up again in each pass, so the target changes when one
        // falls. The loop ends after 14 seconds, at the role's death or when no bandit is left;
        // the outcome isn't checked.
        for (double end = World.Clock.RealTime + 14; World.Clock.RealTime < end && !Role.Dead && Nearest(Bandit) is { } enemy;)
        {
            SaveFightPicture(40);
            _fighter.Attack(enemy);
            yield return null;
        }

        _fighter.Release();
    }

    /// <summary>
    /// Gives each fight the same start: a living role with full health, no cooldowns, a fixed place
    /// and no monsters from the last fight.
    /// </summary>
    private IEnumerator<Wait?> Prepare()
    {
        if (Role.Dead)
            yield return StartRoutine(Revive());
        _server.Change(world =>
        {
            var player = world.Players.Single();
            // The copy is needed because Remove changes the collection that is being read.
            foreach (var old in _arena!.Entities.OfType<Monster>().ToArray())
                _arena.Remove(old);
            player.Record(Data.Protocol.DataViewRecordNameDefine.CoolDownId).Clear();
            player.SetPosition(new Position(0, 0, ArenaZ, 0));
            player.Heal(player.MaxHP);
        });
        // Unused potions add up over the fights, which is why FightChief compares with a count of
        // its own.
        new DeveloperConsole(_server).Execute($"give {Potion} 3");
        yield return Until(() => Vector2.Distance(Autopilot.MapPosition, new(0, ArenaZ)) < 1, "the place");
        yield return Wait.Seconds(6);
    }

    /// <summary>
    /// Saves a picture every half second, up to a number. This takes so much time that the result of such a fight doesn't count.
    /// </summary>
    private void SaveFightPicture(int maxCount)
    {
        // A maximum of 0 returns here at once, which is how the styles turn pictures off.
        if (_pictureCount >= maxCount || World.Clock.RealTime < _nextPicture)
            return;
        _nextPicture = World.Clock.RealTime + 0.5;
        SavePicture($"{_step}-{++_pictureCount:00}");
    }

    private IEnumerator<Wait?> FightChief(Func<CNpcObject, IEnumerator<Wait?>> fight)
    {
        yield return StartRoutine(Prepare());
        (_pictureCount, _lowestHealth) = (0, 1);
        _server.Change(world => world.Spawn(Chief, _arena!, new Position(0, 0, ArenaZ + 5, MathF.PI)));
        yield return Until(static () => Nearest(Chief) != null, "the chief");
        // Counted after Prepare, so the potions given there don't distort the number used.
        int potions = CountPotions();
        double begun = World.Clock.RealTime;
        var chief = Nearest(Chief)!;
        yield return StartRoutine(fight(chief));
        _fighter.Release();
        // Z toggles auto combat, so it is pressed only while that is on; otherwise this would
        // start it for the next fight.
        if (HangUpManager.Hangup)
            Hand.PressKey(Key.Z);
        // The role's death is tested first, so if both have died the duel counts as lost.
        // Undecided means that the time ran out.
        string result = Role.Dead ? "lost" : chief.Dead ? "won" : "undecided";
        Console.WriteLine(FormattableString.Invariant($"{_step}: {result} after {World.Clock.RealTime - begun:0} s, {Health:P0} left, his {(chief.Dead ? 0 : _lowestHealth):P0}, {potions - CountPotions()} potions"));
    }

    /// <summary>
    /// Only waits and sends no input, so UseAutoCombat can use it as its loop too. It gives up
    /// after 90 seconds.
    /// </summary>
    private IEnumerator<Wait?> StandStill(CNpcObject chief)
    {
        for (double end = World.Clock.RealTime + 90; World.Clock.RealTime < end && !IsDecided(chief);)
        {
            SaveFightPicture(_step.EndsWith('0') ? 30 : 0);
            yield return Wait.Seconds(0.1);
        }
    }

    /// <summary>The role uses no potions.</summary>
    private IEnumerator<Wait?> ReactToAttacks(CNpcObject chief)
    {
        // Runs once per frame, not every 0.1 seconds as in StandStill, so that the fighter can
        // answer an attack promptly.
        for (double end = World.Clock.RealTime + 150; World.Clock.RealTime < end && !IsDecided(chief);)
        {
            SaveFightPicture(_step.EndsWith('0') ? 80 : 0);
            _fighter.FightChief(chief);
            yield return null;
        }
    }

    private IEnumerator<Wait?> UseAutoCombat(CNpcObject chief)
    {
        // Relies on auto combat being off, as the key would otherwise stop it.
        Hand.PressKey(Key.Z);
        yield return StartRoutine(StandStill(chief));
    }

    /// <summary>Also keeps the chief's lowest health, since he recovers as soon as he has won.</summary>
    private bool IsDecided(CNpcObject chief)
    {
        // With 300 of 1200 health the fraction is 0.25, and it stays so when he heals. The divisor
        // is at least 1, so a maximum of 0 can't yield NaN, which Math.Min would then keep.
        if (!Role.Dead)
            _lowestHealth = Math.Min(_lowestHealth, (float)chief.mHp / Math.Max(chief.mMaxHP, 1));
        return Role.Dead || chief.Dead;
    }
}
