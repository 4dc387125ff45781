/*
 * Lists the steps of a journey in which the role fights by itself, and holds those from the meadow
 * onwards. A step is an iterator that acts through simulated keys and clicks or by changing the
 * server's world, then yields waits until the client shows the effect. The order matters:
 * FightBoars switches on auto combat and stores _startPosition, which later steps need, and
 * ReviveHere answers the question that Die leaves open. AskPlayer reads the server's player, while
 * Copper and CountPotions read what the client knows.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>
/// Auto combat with the boars of the west bank. Then the player takes over, and the role dies and revives in both possible places.
/// </summary>
public sealed partial class Journey
{
    private const double LongFightSeconds = 600;
    private const double ShortFightSeconds = 20;
    private const int GivenPotions = 30;
    /// <summary>
    /// The id equals Tea in the bag steps, so both names count the same items.
    /// </summary>
    private const string Potion = "Item1010001";

    private static readonly Vector2 s_boarMeadow = new(20, 36);

    private Vector2 _startPosition;

    private Step[] Alone(double seconds) =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("valley", CreateRole),
        new("meadow", GoToBoars),
        new("hunt", () => FightBoars(seconds)),
        new("potion", DrinkAutomatically),
        new("hand", TakeOver),
        new("back", ReturnToStart),
        new("death", Die),
        new("here", ReviveHere),
        new("start", ReviveAtStart),
    ];

    private IEnumerator<Wait?> GoToBoars()
    {
        new DeveloperConsole(_server).Execute($"give {Potion} {GivenPotions}");
        _server.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, 5));
        // Gives the notices time to begin; without it, the wait below could find none pending and
        // pass at once.
        yield return Wait.Seconds(1);

        // The role stays away from the boars until the notices for the new level are over. Otherwise they would attack meanwhile.
        yield return Until(static () => !Moments.IsPending, "the new level");
        _server.Change(static world =>
        {
            var player = world.Players.Single();
            player.SetPosition(player.Position with { X = s_boarMeadow.X, Z = s_boarMeadow.Y });
        });
        yield return Until(() => Vector2.Distance(Autopilot.MapPosition, s_boarMeadow) < 2, "the meadow");
        yield return Wait.Seconds(2);
    }

    /// <summary>Fights give experience, and their loot gives copper.</summary>
    private IEnumerator<Wait?> FightBoars(double seconds)
    {
        _startPosition = Autopilot.MapPosition;
        // Both are taken before the fight, so the waits at the end pass at once if it already
        // brought a gain.
        var (exp, copper) = (AskPlayer(TotalExperience), Copper);
        yield return Until(static () => Shown<PlayerMainPanel>("hangUpBtn") != null, "the buttons");
        Hand.PressKey(Key.Z);
        yield return Until(static () => HangUpManager.Hangup, "the role to play by itself");
        double end = World.Clock.Time + seconds, lastReport = World.Clock.Time;
        while (World.Clock.Time < end)
        {
            yield return Wait.Seconds(5);
            // A dead role passes this check, so that the next one reports the death with its own
            // message.
            Expect(HangUpManager.Hangup || Role.Dead, "the role to go on");
            Expect(!Role.Dead, "the role to stay alive");
            if (World.Clock.Time < lastReport + 60)
                continue;
            lastReport = World.Clock.Time;
            Console.WriteLine($"{end - lastReport:0} s left: {AskPlayer(static player => $"level {player.Level}, {player.Get(ObjPropDefine.PropPlayerExp, 0L)} experience, {player.HP} health")}, {Copper - copper} copper gained, {CountPotions()} potions");
        }

        yield return Until(() => AskPlayer(TotalExperience) > exp, "a boar to fall");
        yield return Until(() => Copper > copper, "what it left to be picked up");
    }

    private IEnumerator<Wait?> DrinkAutomatically()
    {
        // Holds the highest count seen so far. From 30, a pickup raises it to 31 and 31 < 31
        // fails; a drink then gives 30 < 31 and ends the wait. A fixed 30 would miss that drink.
        int potions = CountPotions();
        // Leaves 40% of the health, for example 400 of 1000. No key is pressed here, so auto
        // combat must still be on from the hunt.
        _server.Change(static world => world.Players.Single().Set(ObjPropDefine.PropHP, world.Players.Single().MaxHP * 2 / 5));
        // The role may pick up other potions meanwhile.
        yield return Until(() => CountPotions() < (potions = Math.Max(potions, CountPotions())), "the role to drink");
    }

    /// <summary>The player's input takes precedence over auto combat.</summary>
    private IEnumerator<Wait?> TakeOver()
    {
        Hand.HoldKey(Key.W);
        // The run is measured only after input has control and no skill is playing, so that auto
        // combat's own moves don't count.
        yield return Until(
            static () => Role.mRoleControl!.controlMode == RoleControl.ControlMode.Input && !Role.IsPlaySkill, "the role to obey");
        var start = Autopilot.MapPosition;
        yield return Until(() => Vector2.Distance(start, Autopilot.MapPosition) > 5 && !Role.IsPlaySkill,
            "the role to run where the player leads it");
        Hand.ReleaseKey(Key.W);
    }

    /// <summary>
    /// Nothing here steers the role once the key is released; it has to walk back to _startPosition
    /// by itself.
    /// </summary>
    private IEnumerator<Wait?> ReturnToStart()
    {
        double cleared = 0;
        yield return Until(
            () =>
            {
                if (World.Clock.Time > cleared + 3)
                {
                    cleared = World.Clock.Time;
                    _server.Change(static world =>
                    {
                        // The array is a snapshot, so that a change of Entities by a death can't
                        // break the loop. This repeats whenever more than 3 seconds have passed,
                        // as new monsters could hold the role up.
                        foreach (var monster in world.Players.Single().Scene!.Entities.OfType<Monster>()
                            .Where(static monster => monster.CanBeAttacked).ToArray())
                            monster.TakeDamage(monster.MaxHP, null);
                    });
                }

                // Standing still is required too, so merely passing the place doesn't count.
                return Vector2.Distance(Autopilot.MapPosition, _startPosition) < 3.5f && !Role.mDynamicUnit!.moving;
            },
            "the role at home");
    }

    /// <summary>
    /// Ends with the panel still open; the next step or the caller has to choose.
    /// </summary>
    private IEnumerator<Wait?> Die()
    {
        _server.Change(static world => world.Players.Single().TakeDamage(world.Players.Single().MaxHP, null));
        yield return Until(static () => Shown<DeadPromptPanel>("Buttons") != null, "the question where to rise");
        Expect(!HangUpManager.Hangup, "a dead role to rest");
        yield return Wait.Seconds(1.5);
    }

    private IEnumerator<Wait?> ReviveHere()
    {
        var position = Autopilot.MapPosition;
        yield return _pilot.Click<DeadPromptPanel>("Buttons/Choice0");
        yield return Until(static () => !Role.Dead && UIManager.GetPanelScript<DeadPromptPanel>() == null, "the role to rise");
        Expect(Vector2.Distance(Autopilot.MapPosition, position) < 1, "the role where it lay");
    }

    private IEnumerator<Wait?> ReviveAtStart()
    {
        // Taken before the death. The role must fall more than 20 away from the revival point, or
        // the wait below can't succeed.
        var position = Autopilot.MapPosition;
        yield return Wait.Seconds(1.5);
        yield return StartRoutine(Die());
        yield return _pilot.Click<DeadPromptPanel>("Buttons/Choice1");
        yield return Until(
            () => !Role.Dead && Vector2.Distance(Autopilot.MapPosition, position) > 20, "the role at the start of the valley");
        yield return Wait.Seconds(1);
    }

    /// <summary>
    /// Joins level and experience into one number that still grows if the experience restarts at a
    /// new level: level 5 with 900 gives 5,000,900, level 6 with 10 gives 6,000,010. The order
    /// holds while the experience stays below a million.
    /// </summary>
    private static long TotalExperience(Player player) => player.Level * 1_000_000L + player.Get(ObjPropDefine.PropPlayerExp, 0L);

    private static long Copper => Role.Get<Purse>().moneyData.GetMoneyValueByType(MoneyRecordData.CapitalType.CAPITAL_COPPER);

    private static int CountPotions() => Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(Potion);

    /// <summary>
    /// Single throws unless the world holds exactly one player.
    /// </summary>
    private T AskPlayer<T>(Func<Player, T> question) => _server.Read(world => question(world.Players.Single()));
}
