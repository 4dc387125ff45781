/*
 * Plays a new role's first battle with mouse and keyboard, until the role stands in the valley
 * with the whole main window. The steps in Evening depend on their order: one step ends on a sign
 * in the window or the story, and the next one takes that sign as its starting point. Fighting
 * happens inside the conditions given to Until, so each check both directs the KeyboardFighter and
 * looks for the end of the lesson.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Platform;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>The first battle, from its cutscene to the morning after it, as a new player plays it.</summary>
public sealed partial class Journey
{
    private Step[] Evening =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("story", HearStory),
        new("strokes", () => FightFor("skill01"), "4100015"),
        new("skill", () => FightFor("skill03")),
        new("skills", () => FightFor("shanbi", isTaught: true)),
        new("dodge", DodgeBlow),
        new("captain", BeatCaptain),
        new("thunder", SeeThunder),
        new("potion", DrinkTea),
        new("flight", FlyAway),
        new("morning", WakeUp),
    ];

    /// <summary>
    /// A button counts only while the main panel really shows it, so the buttons that the battle
    /// reveals one by one serve as its progress marks.
    /// </summary>
    private static bool IsShown(string skill) => Shown<PlayerMainPanel>(skill) != null;

    private IEnumerator<Wait?> HearStory()
    {
        yield return _pilot.Click<CreateRolePanel>("BtnCreateRole");
        // The role must be ready as well, because the cutscene's flag alone doesn't tell that
        // there is a role to play.
        yield return Until(() => ObjectManager.mRole is { IsRoleReady: true } && SequenceControl.isTotlePlaying, "the cutscene");
        yield return Wait.Seconds(10);
        yield return SavePicture("cutscene");
        // The stroke's button has to be visible too, since the check that follows looks for
        // missing buttons and would also pass on a window that isn't there yet.
        yield return Until(() => !SequenceControl.isTotlePlaying && IsShown("pg"), "the battle");
        Expect(
            GameSceneManager.bInBattleGuideScene() && !IsShown("skill01") && !IsShown("skill06") && Shown<PlayerMainPanel>("map") == null,
            "nothing but the stroke");
        yield return Wait.Seconds(3);
    }

    /// <summary>Fights until the next lesson has begun.</summary>
    private IEnumerator<Wait?> FightFor(string skill, bool isTaught = false)
    {
        // The condition has a side effect: each check turns the fighter to the nearest living
        // enemy, or lets go of the keys if there is none. With isTaught, a visible button isn't
        // enough; the captain's attack must also be held back, which DodgeBlow relies on.
        var fighter = new KeyboardFighter(_pilot);
        yield return Until(
            () =>
            {
                if (ObjectManager.CanBeAttackObjects.OfType<CNpcObject>()
                    .Where(static npc => !npc.Dead)
                    .MinBy(static npc => Vector3.Distance(npc.Position, Role.Position)) is { } enemy)
                    fighter.Fight(enemy);
                else
                    fighter.Release();
                return IsShown(skill) && (!isTaught || Role.Get<FirstBattle>().CancelWarningSkillStopAction != null);
            },
            skill);
        // The condition can come true in the middle of a stroke, so the keys are released here and
        // not only when no enemy is left.
        fighter.Release();
        yield return Wait.Seconds(1);
    }

    /// <summary>The captain delays his attack, so that the player can dodge it.</summary>
    private IEnumerator<Wait?> DodgeBlow()
    {
        yield return Wait.Seconds(2);
        Expect(Role.Get<FirstBattle>().CancelWarningSkillStopAction != null, "the captain to wait");
        Hand.PressKey(Key.Q);
        // The pending action becoming null is the proof that the dodge was accepted.
        yield return Until(() => Role.Get<FirstBattle>().CancelWarningSkillStopAction == null, "his blow to land");
    }

    private IEnumerator<Wait?> BeatCaptain()
    {
        var fighter = new KeyboardFighter(_pilot);
        // The captain's death isn't awaited. Only the cutscene that follows ends the fight.
        yield return Until(
            () =>
            {
                if (ObjectManager.CanBeAttackObjects.OfType<CNpcObject>().FirstOrDefault(static npc => !npc.Dead) is { } captain)
                    fighter.FightChief(captain);
                return SequenceControl.isTotlePlaying;
            },
            "the cutscene of the tiger");
        fighter.Release();
    }

    private static IEnumerator<Wait?> SeeThunder()
    {
        yield return Wait.Seconds(5);
    }

    private IEnumerator<Wait?> DrinkTea()
    {
        yield return Until(() => IsShown("skill06"), "the potion");
        yield return Wait.Seconds(0.7);
        Hand.PressKey(Key.D5);
        yield return Until(() => IsShown("QingGongShow"), "the way out");
    }

    private IEnumerator<Wait?> FlyAway()
    {
        // Waiting for the prompt to vanish keeps one prompt from being counted as two leaps.
        for (int leap = 0; leap < 3; leap++)
        {
            yield return Until(() => IsShown("QingGongShow"), "the next leap");
            yield return Wait.Seconds(0.3);
            Hand.PressKey(Key.Space);
            yield return Until(() => !IsShown("QingGongShow"), "the leap");
        }
    }

    /// <summary>The buttons that the battle has hidden are visible again, and the one that skips the battle is gone.</summary>
    private IEnumerator<Wait?> WakeUp()
    {
        yield return Until(
            () =>
            {
                // The prompt may come back after the third leap, so the key is pressed whenever it
                // shows until the valley is reached.
                if (IsShown("QingGongShow"))
                    Hand.PressKey(Key.Space);
                return GameSceneManager.sceneID == ValleyScene && ObjectManager.mRole is { IsRoleReady: true };
            },
            "the valley");
        SequenceControl.StopAllCG(resetCam: false);
        yield return Until(() => IsShown("skill06") && IsShown("skill05") && IsShown("map") && IsShown("MainTask") && !IsShown("SkipBattle")
            && !UIManager.IsWorldCovered, "the whole window");
        yield return Wait.Seconds(3);
    }
}
