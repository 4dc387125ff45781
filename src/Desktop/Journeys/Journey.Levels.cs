using System.Linq;
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Objects;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.LocalServer.Developer;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// A new role comes to its fifth level by fighting alone, with the keys that players have. It says how long each level takes.
/// </summary>
public sealed partial class Journey
{
    private const string Wolf = "beast_wolf";
    private const string Bandit = "bandit";
    private const string Chief = Swordsman.Chief;
    private const float Wounded = 0.45f;
    private const float Rested = 0.8f;

    private int _falls;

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

    private static float Health => (float)Role.mHp / Math.Max(Role.mMaxHP, 1);

    private static CNpcObject? Nearest(string kind) => ObjectManager.mObjects.Values.OfType<CNpcObject>()
        .Where(one => one.mNpcInfo?.ID == kind && !one.Dead && one.mFBX != null)
        .MinBy(static one => Vector3.Distance(one.Position, Role.Position));

    /// <summary>The way there is no part of it.</summary>
    private IEnumerator<Wait?> FightAt(Vector2 place, string kind, Func<bool> isDone)
    {
        new DeveloperConsole(_server).Execute(FormattableString.Invariant($"go 11 {place.X} {place.Y}"));
        yield return Until(() => Vector2.Distance(Autopilot.Place, place) < 3, "the place");
        yield return Until(() => Nearest(kind) != null, kind);
        if (Role.isOnMount)
            Hand.Strike(Key.R);
        double begun = World.Clock.RealTime;
        while (!isDone())
        {
            if (Role.Dead)
                yield return StartRoutine(RiseAgain());
            else if (Role.fightState == 0 && Health < Rested)
                yield return Wait.Seconds(1);
            else if (Nearest(kind) is { } enemy)
                yield return StartRoutine(Engage(enemy));
            else
                yield return Wait.Seconds(0.5);
        }

        Console.WriteLine($"{_step}: level {Role.mLevel} after {World.Clock.RealTime - begun:0} s, {Health:P0} health, {CountPotions()} potions, fallen {_falls} times");
    }

    private IEnumerator<Wait?> Engage(CNpcObject enemy)
    {
        yield return _pilot.Approach(enemy, Swordsman.StrikingDistance);
        Hand.Hold(Key.F);
        for (double end = World.Clock.Time + 8; World.Clock.Time < end && !Role.Dead && !enemy.Dead
            && Vector3.Distance(enemy.Position, Role.Position) < Swordsman.StrikingDistance + 4;)
        {
            if (Health < Wounded)
                Hand.Strike(Key.D5);
            else if (Swordsman.ReadySkill is { } ready)
                Hand.Strike(ready);
            yield return Wait.Seconds(0.7);
        }

        Hand.LetGo(Key.F);
        yield return Wait.Seconds(0.2);
    }

    private IEnumerator<Wait?> RiseAgain()
    {
        _falls++;
        yield return _pilot.Click<DeadPromptPanel>("Buttons/Choice0");
        yield return Until(static () => !Role.Dead, "the role to rise");
    }
}
