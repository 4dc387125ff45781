/*
 * Lets a new role fight its way through boars, wolves, bandits and a chief, and prints time,
 * health, potions and deaths after each place. FightAt moves the role by a developer command and
 * then repeats one decision: revive, rest, engage the nearest enemy or wait. Engage handles a
 * single enemy for a limited time and returns, so that the decision is made afresh. The deaths are
 * counted across all steps.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.LocalServer.Developer;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>A new role reaches level 5 only by fighting, with the player's keys. The journey prints how long the fights take.</summary>
public sealed partial class Journey
{
    private const string Wolf = "beast_wolf";
    private const string Bandit = "bandit";
    private const string Chief = KeyboardFighter.Chief;
    /// <summary>
    /// Engage drinks below 45 % health, in the midst of a fight. The higher limit of 80 % applies
    /// between fights, where FightAt only waits.
    /// </summary>
    private const float DrinkBelowHealthShare = 0.45f;
    private const float RestBelowHealthShare = 0.8f;

    private int _deaths;

    private Step[] Levels =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("valley", CreateRole),
        new("boars", () => FightAt(s_boarMeadow, Boar, static () => Role.mLevel >= 2)),
        new("wolves", () => FightAt(new(-14, 6), Wolf, static () => Role.mLevel >= 3)),
        new("bandits", () => FightAt(new(-60, -4), Bandit, static () => Role.mLevel >= 4)),
        new("chief", () => FightAt(new(-82, -6), Chief, static () => Nearest(Chief) == null)),
        new("five", () => FightAt(new(-72, -4), Bandit, static () => Role.mLevel >= 5)),
    ];

    /// <summary>
    /// The divisor is at least 1, so a maximum of zero can't cause a division by zero. 90 of 200
    /// points give 0.45, which is just not low enough for a potion.
    /// </summary>
    private static float Health => (float)Role.mHp / Math.Max(Role.mMaxHP, 1);

    /// <summary>
    /// Enemies without a model are left out, as are dead ones. The result is null if nobody of that
    /// kind remains, which the chief's step takes as its victory.
    /// </summary>
    private static CNpcObject? Nearest(string kind) => ObjectManager.mObjects.Values.OfType<CNpcObject>()
        .Where(npc => npc.mNpcInfo?.ID == kind && !npc.Dead && npc.mFBX != null)
        .MinBy(static npc => Vector3.Distance(npc.Position, Role.Position));

    /// <summary>Transfers the role to a position, and fights there until a condition is met.</summary>
    private IEnumerator<Wait?> FightAt(Vector2 position, string kind, Func<bool> isDone)
    {
        // The invariant format keeps a decimal point in the coordinates on every system.
        new DeveloperConsole(_server).Execute(FormattableString.Invariant($"go 11 {position.X} {position.Y}"));
        yield return Until(() => Vector2.Distance(Autopilot.MapPosition, position) < 3, "the place");
        // An enemy must have been seen first. Otherwise the chief's step would be done before he
        // appeared.
        yield return Until(() => Nearest(kind) != null, kind);
        if (Role.isOnMount)
            Hand.PressKey(Key.R);
        double begun = World.Clock.RealTime;
        while (!isDone())
        {
            // The order matters: a dead role can do nothing else, and rest is possible only out of
            // combat. An attacked role therefore fights on even below 80 %.
            if (Role.Dead)
                yield return StartRoutine(Revive());
            else if (Role.fightState == 0 && Health < RestBelowHealthShare)
                yield return Wait.Seconds(1);
            else if (Nearest(kind) is { } enemy)
                yield return StartRoutine(Engage(enemy));
            else
                yield return Wait.Seconds(0.5);
        }

        Console.WriteLine($"{_step}: level {Role.mLevel} after {World.Clock.RealTime - begun:0} s, {Health:P0} health, {CountPotions()} potions, fallen {_deaths} times");
    }

    private IEnumerator<Wait?> Engage(CNpcObject enemy)
    {
        yield return _pilot.Approach(enemy, KeyboardFighter.AttackDistance);
        Hand.HoldKey(Key.F);
        // Gives up after 8 seconds, or when the enemy is more than 4 beyond the attack distance,
        // so an enemy out of reach can't hold up the journey.
        for (double end = World.Clock.Time + 8; World.Clock.Time < end && !Role.Dead && !enemy.Dead
            && Vector3.Distance(enemy.Position, Role.Position) < KeyboardFighter.AttackDistance + 4;)
        {
            // A potion goes before a skill. If neither is due, the held F key goes on striking.
            if (Health < DrinkBelowHealthShare)
                Hand.PressKey(Key.D5);
            else if (KeyboardFighter.ReadySkill is { } ready)
                Hand.PressKey(ready);
            yield return Wait.Seconds(0.7);
        }

        // Released however the loop ended, so the key isn't still down while the role rests or
        // revives.
        Hand.ReleaseKey(Key.F);
        yield return Wait.Seconds(0.2);
    }

    private IEnumerator<Wait?> Revive()
    {
        _deaths++;
        yield return _pilot.Click<DeadPromptPanel>("Buttons/Choice0");
        yield return Until(static () => !Role.Dead, "the role to rise");
    }
}
