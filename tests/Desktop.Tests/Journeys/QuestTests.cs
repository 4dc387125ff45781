/*
 * Plays the story's quests by clicking the tracker, as a player would, and reads the progress from
 * the client's quest log. DoQuest repeats one round until the main quest's number changes: let a
 * cutscene end, note the state, click, wait for a change and read any dialogue. ActAndHelp is
 * called from within the conditions of those waits, so it gathers, answers offers and weakens
 * monsters at each poll without ending the wait. Main and Log look the role up anew, because a
 * change of scene replaces it.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Features.Team.Zones;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.World;

namespace Orrin.Desktop.Tests.Journeys;

/// <summary>The first hour of the story, and side quests.</summary>
public sealed class QuestTests : GameFixture
{
    /// <summary>
    /// Raised by SkipCutscene and compared at the end of the story. The test framework makes a new
    /// object for each test, so it starts at zero.
    /// </summary>
    private int _skippedCutscenes;

    public QuestTests() : base("quests")
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();
    }

    [Fact]
    public void TheStoryLeadsFromTheFordToTheTemple()
    {
        _player.Wait(2);
        _player.TakeScreenshot("tracker");
        StartFrom();
        while (Main.taskNo != HollowQuest)
        {
            DoQuest();

            // The next quest may appear a moment after the last one has disappeared.
            _player.Wait(0.5);
        }
        // Only numbers below 1000 count towards the 11, so completed quests with higher numbers
        // don't disturb the result.
        Assert.Equal(11, Log.taskCompleteRecordData.GetAllData().Keys.Count(static quest => quest < 1000));

        // This quest leads to a dungeon.
        ClickTracker();
        _player.WaitUntil(static () => IsInDialogue, "the abbot's news");
        ReadDialogue("hollow");
        _player.WaitUntil(() => ActAndHelp() || Main.taskStage == TaskStages.TASK_STAGE_ACTIVE, "the quest to be taken");
        _player.Wait(1);
        _player.TakeScreenshot("hollow-tracker");

        // Accepting the quest may already have opened the window.
        if (UIManager.GetPanelScript<TeamSecretPanel>()?.IsShow() != true)
            _player.Click<PlayerMainPanel>("MainTask");
        _player.WaitFor<TeamSecretPanel>();
        _player.Wait(1);
        _player.TakeScreenshot("hollow-window");
        Assert.Equal(1, _skippedCutscenes);
    }

    [Fact]
    public void NpcsHaveSideQuestsAndOneHasANewOneEachDay()
    {
        JumpTo("106");
        GoTo(112, 93);

        // Hua's main quest comes before her side quest.
        _player.WaitUntil(() => ButtonOf("TaskAcceptBtn") != null, "Hua's offer");
        new Hand(World.Current).PressKey(Key.E);
        _player.WaitUntil(static () => IsInDialogue, "the tea for the garrison");
        ReadDialogue("story-first");
        // Closes the offer of the main quest without accepting it, so that the side quest can be
        // taken next.
        _player.Click<TaskStagePanel>("AMCloseBtn");
        Accept();
        _player.WaitUntil(() => Log.taskRecordData.HasKey(LeavesQuest), "the quest");
        _player.Wait(1);
        _player.TakeScreenshot("two-quests");
        while (Log.taskRecordData.HasKey(LeavesQuest))
        {
            // Noted before the click, so that the wait below can notice a new stage. HasKey is
            // asked before GetTaskById there, since the quest may vanish from the record when it
            // is handed in.
            var stage = Log.taskRecordData.GetTaskById(LeavesQuest).taskStage;
            PlayerMainPanel.Get<QuestTracker>()!.fastTaskInfos[$"{LeavesQuest}"].OnClick();
            _player.WaitUntil(() => IsInDialogue || !Log.taskRecordData.HasKey(LeavesQuest) || ActAndHelp()
                || Log.taskRecordData.GetTaskById(LeavesQuest).taskStage != stage, $"the leaves at {stage}");
            if (IsInDialogue)
                ReadDialogue($"{LeavesQuest}-{stage}");
            _player.Wait(0.5);
        }

        // On the next day, she has another quest.
        Assert.Null(ButtonOf("TaskAcceptBtn"));
        _services.Game.Change(static world => world.AdvanceTo(world.Now.AddDays(1)));
        Accept();
        // The pattern demands exactly one daily quest, with another number than yesterday's.
        _player.WaitUntil(() => Log.taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_DAILY) is [{ taskNo: not LeavesQuest }],
            "another errand");

        void Accept()
        {
            _player.WaitUntil(() => ButtonOf("TaskAcceptBtn") != null, "Hua's offer");
            _player.TakeScreenshot("offer");
            ButtonOf("TaskAcceptBtn")!.Clicked.Raise(ButtonOf("TaskAcceptBtn")!.Node);
            _player.Click<SystemPrompt>("sure");
        }
    }

    private const int LeavesQuest = 203;

    private const int HollowQuest = 112;

    /// <summary>
    /// Gives null for a button that is missing and for one that isn't live, so callers can treat
    /// both as not offered. The main window itself must exist.
    /// </summary>
    private static Button? ButtonOf(string name) =>
        UIManager.GetPanelScript<PlayerMainPanel>()!.Node.FindBelow(name)?.GetComponent<Button>() is { IsLive: true } button
            ? button
            : null;

    private void JumpTo(string quest)
    {
        new DeveloperConsole(_services.Game).Execute("quest " + quest);
        _player.WaitUntil(() => $"{Main.taskNo}" == quest, "that quest");
    }

    private void GoTo(float x, float z)
    {
        // GoTo on the server makes a new role even within the same scene, and the wait needs the
        // old one to recognise it.
        var before = ObjectManager.mRole;
        _services.Game.Change(world =>
        {
            var hero = world.Players.Single();
            hero.GoTo(hero.Scene!, new Position(x, 0, z, 0));
        });
        _player.WaitForRole(before);
    }

    /// <summary>For authors of quests: with FROM=106, the test starts with this quest.</summary>
    private void StartFrom()
    {
        // An unset and an empty variable both mean that the story starts at its beginning.
        if (Environment.GetEnvironmentVariable("FROM") is not { Length: > 0 } from)
            return;
        new DeveloperConsole(_services.Game).Execute("level 7");
        JumpTo(from);
    }

    /// <summary>Waits during a change of scene, when there is no role.</summary>
    private QuestLog Log
    {
        get
        {
            // This getter may wait, even when it is read within a condition of WaitUntil. Callers
            // get a log only once there is a role.
            if (ObjectManager.mRole == null)
                _player.WaitForRole(previous: null);
            return ObjectManager.mRole!.Get<QuestLog>();
        }
    }

    private TaskRecordItem Main => Log.taskRecordData.GetMainTask();

    private static bool IsInDialogue => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true;

    /// <summary>The next dialogue may start by itself.</summary>
    private void ClickTracker()
    {
        _player.WaitUntil(static () => IsInDialogue || UIManager.GetPanelScript<PlayerMainPanel>() is { Node.Active: true }, "the tracker");
        if (!IsInDialogue)
            _player.Click<PlayerMainPanel>("MainTask");
    }

    /// <summary>Clicks the main quest in the tracker until that quest is over.</summary>
    private void DoQuest()
    {
        int quest = Main.taskNo;
        while (Main.taskNo == quest)
        {
            // SkipCutscene is reached only while a cutscene runs and no dialogue is open. It
            // returns true once it has skipped, which ends the wait.
            _player.WaitUntil(() => IsInDialogue || !SequenceControl.isTotlePlaying || SkipCutscene(), "the cutscene's end");
            // Noted before the click, because a quick answer could otherwise pass unseen. If
            // progress goes from "0" to "1", HasChanged ends the wait, and the loop clicks the
            // tracker again for the rest.
            var (stage, progress) = (Main.taskStage, Main.curProgress);
            ClickTracker();
            if (stage == TaskStages.TASK_STAGE_ACTIVE && progress == "0" && !IsInDialogue)
            {
                _player.Wait(4);
                _player.TakeScreenshot($"{quest}-doing");
            }

            // A cutscene may start now. The tracker is clicked again after it.
            _player.WaitUntil(() => IsInDialogue || HasChanged() || SequenceControl.isTotlePlaying || ActAndHelp(),
                $"a step of quest {quest} at stage {stage}");
            if (IsInDialogue)
                ReadDialogue($"{quest}-{stage}");

            bool HasChanged() => Main.taskNo != quest || Main.taskStage != stage || Main.curProgress != progress;
        }
    }

    /// <summary>Does what the quest asks for, and helps the role against monsters. Always false, for use in conditions.</summary>
    private bool ActAndHelp()
    {
        // A block that is busy is left alone, so a gathering under way isn't started a second
        // time.
        if (PlayerMainPanel.Get<GatherBlock>() is { IsBusy: false } block
            && block.Node.FindBelow("CollectBtn")?.GetComponent<Button>() is { IsLive: true } button)
            button.Clicked.Raise(button.Node);
        if (UIManager.GetPanelScript<TaskStagePanel>() is { } offer && offer.IsShow())
            AnswerOffer(offer);
        if (UIManager.GetPanelScript<TaskGamePanel>() is { } game && game.IsShow())
            RubGlass();
        // Each call heals the role fully and takes a twentieth of its full health from each
        // monster that fights within 12 units. One with 1000 loses 50 a call and falls after about
        // 20. ToArray copies the list first, as a monster's death may change the scene's entities
        // during the loop.
        _services.Game.Change(world =>
        {
            var hero = world.Players.Single();
            hero.Heal(hero.MaxHP);
            foreach (Monster enemy in hero.Scene!.Entities.OfType<Monster>()
                .Where(enemy => enemy.Get(ObjPropDefine.PropFightState, 0) != 0 && enemy.Position.DistanceTo(hero.Position) < 12).ToArray())
                enemy.TakeDamage(enemy.MaxHP / 20, hero);
        });
        return false;
    }

    private bool SkipCutscene()
    {
        // One click starts the quick-time event, which then ends by itself.
        if (UIManager.GetPanelScript<QTEPanel>() is { } qteWindow && qteWindow.IsShow()
            && qteWindow.Node.FindBelow("Button")?.GetComponent<Button>() is { IsLive: true } button)
            button.Clicked.Raise(button.Node);
        // Also false when there is no player yet, so the caller polls again until the cutscene has
        // passed 4.
        if (SequenceControl.Player is not { Moment: > 4 })
            return false;
        _player.TakeScreenshot("cutscene");
        _player.Click<CGPanel>("SkipBtn");
        _skippedCutscenes++;
        return true;
    }

    /// <summary>Accepts the quest, or hands it in.</summary>
    private static void AnswerOffer(TaskStagePanel offer)
    {
        // Only the button that is live is pressed, so one method serves for both ends of a quest.
        // Both buttons must exist in the window.
        foreach (string answer in (string[])["AcceptBtn", "CompleteBtn"])
            if (offer.Node.FindBelow(answer)!.GetComponent<Button>() is { IsLive: true } button)
                button.Clicked.Raise(button.Node);
    }

    /// <summary>
    /// Draws 24 lines from x 480 to 800, each 17 below the last in y, from 560 down to 560 - 23 *
    /// 17 = 169. The way back to the left is drawn too, so the zigzag covers the area closely.
    /// </summary>
    private void RubGlass() => _player.Drag(
        Enumerable.Range(0, 24).SelectMany(static line => new Vector2[] { new(480, 560 - (line * 17)), new(800, 560 - (line * 17)) }));

    private void ReadDialogue(string screenshot)
    {
        _player.Wait(1.5);
        _player.TakeScreenshot(screenshot);
        // One click needn't end the dialogue. The short wait lets the window react before it is
        // asked again, so that no click goes to a window that is closing.
        while (IsInDialogue)
        {
            _player.Click<TaskDialoguePanel>("SkipBtn");
            _player.Wait(0.2);
        }
    }
}
