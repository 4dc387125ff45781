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

/// <summary>The first hour, played through by somebody who only presses the first entry of the tracker and reads what he is told.</summary>
public sealed class QuestTests : PlayedGame
{
    private int _cutscenes;

    public QuestTests() : base("quests")
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();
    }

    [Fact]
    public void The_story_leads_from_the_ford_to_the_temple()
    {
        _player.Watch(2);
        _player.Photograph("tracker");
        StartFrom();
        while (Main.taskNo != Hollow)
        {
            DoQuest();

            // The next quest comes a moment after the last one has gone.
            _player.Watch(0.5);
        }
        Assert.Equal(11, Log.taskCompleteRecordData.GetAllData().Keys.Count(static quest => quest < 1000));

        // It ends with somewhere to go.
        PressTracker();
        _player.WaitUntil(static () => Talks, "the abbot's news");
        Listen("hollow");
        _player.WaitUntil(() => Helps() || Main.taskStage == TaskStages.TASK_STAGE_ACTIVE, "the quest to be taken");
        _player.Watch(1);
        _player.Photograph("hollow-tracker");

        // Taking the quest may have led on already.
        if (UIManager.GetPanelScript<TeamSecretPanel>()?.IsShow() != true)
            _player.Press<PlayerMainPanel>("MainTask");
        _player.WaitFor<TeamSecretPanel>();
        _player.Watch(1);
        _player.Photograph("hollow-window");
        Assert.Equal(1, _cutscenes);
    }

    [Fact]
    public void People_beside_the_road_have_quests_and_one_comes_again()
    {
        Jump("106");
        GoTo(112, 93);

        // The story that waits at her comes before her favour.
        _player.WaitUntil(() => ButtonOf("TaskAcceptBtn") != null, "Hua's offer");
        new Hand(World.Current).PressKey(Key.E);
        _player.WaitUntil(static () => Talks, "the tea for the garrison");
        Listen("story-first");
        _player.Press<TaskStagePanel>("AMCloseBtn");
        Accept();
        _player.WaitUntil(() => Log.taskRecordData.HasKey(Leaves), "the quest");
        _player.Watch(1);
        _player.Photograph("two-quests");
        while (Log.taskRecordData.HasKey(Leaves))
        {
            var stage = Log.taskRecordData.GetTaskById(Leaves).taskStage;
            PlayerMainPanel.Get<QuestTracker>()!.fastTaskInfos[$"{Leaves}"].OnClick();
            _player.WaitUntil(() => Talks || !Log.taskRecordData.HasKey(Leaves) || Helps()
                || Log.taskRecordData.GetTaskById(Leaves).taskStage != stage, $"the leaves at {stage}");
            if (Talks)
                Listen($"{Leaves}-{stage}");
            _player.Watch(0.5);
        }

        // The next day she knows of something else.
        Assert.Null(ButtonOf("TaskAcceptBtn"));
        _services.Game.Change(static world => world.AdvanceTo(world.Now.AddDays(1)));
        Accept();
        _player.WaitUntil(() => Log.taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_DAILY) is [{ taskNo: not Leaves }],
            "another errand");

        void Accept()
        {
            _player.WaitUntil(() => ButtonOf("TaskAcceptBtn") != null, "Hua's offer");
            _player.Photograph("offer");
            ButtonOf("TaskAcceptBtn")!.Clicked.Raise(ButtonOf("TaskAcceptBtn")!.Node);
            _player.Press<SystemPrompt>("sure");
        }
    }

    private const int Leaves = 203;

    private const int Hollow = 112;

    private static Button? ButtonOf(string name) =>
        UIManager.GetPanelScript<PlayerMainPanel>()!.Node.FindBelow(name)?.GetComponent<Button>() is { IsLive: true } button
            ? button
            : null;

    private void Jump(string quest)
    {
        new DeveloperConsole(_services.Game).Execute("quest " + quest);
        _player.WaitUntil(() => $"{Main.taskNo}" == quest, "that quest");
    }

    private void GoTo(float x, float z)
    {
        var before = ObjectManager.mRole;
        _services.Game.Change(world =>
        {
            var hero = world.Players.Single();
            hero.GoTo(hero.Scene!, new Position(x, 0, z, 0));
        });
        _player.WaitForRole(before);
    }

    /// <summary>While the story is written: FROM=106 begins there.</summary>
    private void StartFrom()
    {
        if (Environment.GetEnvironmentVariable("FROM") is not { Length: > 0 } from)
            return;
        new DeveloperConsole(_services.Game).Execute("level 7");
        Jump(from);
    }

    /// <summary>Waits at a door: between two scenes there is no role.</summary>
    private QuestLog Log
    {
        get
        {
            if (ObjectManager.mRole == null)
                _player.WaitForRole(last: null);
            return ObjectManager.mRole!.Get<QuestLog>();
        }
    }

    private TaskRecordItem Main => Log.taskRecordData.GetMainTask();

    private static bool Talks => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true;

    /// <summary>The story may lead on by itself, into the next talk.</summary>
    private void PressTracker()
    {
        _player.WaitUntil(static () => Talks || UIManager.GetPanelScript<PlayerMainPanel>() is { Node.Active: true }, "the tracker");
        if (!Talks)
            _player.Press<PlayerMainPanel>("MainTask");
    }

    /// <summary>Presses the tracker's first entry until the next quest waits there.</summary>
    private void DoQuest()
    {
        int quest = Main.taskNo;
        while (Main.taskNo == quest)
        {
            _player.WaitUntil(() => Talks || !SequenceControl.isTotlePlaying || SkipCutscene(), "the cutscene's end");
            var (stage, progress) = (Main.taskStage, Main.curProgress);
            PressTracker();
            if (stage == TaskStages.TASK_STAGE_ACTIVE && progress == "0" && !Talks)
            {
                _player.Watch(4);
                _player.Photograph($"{quest}-doing");
            }

            // A cutscene may begin only now, and ends the way: he presses again after it.
            _player.WaitUntil(() => Talks || HasChanged() || SequenceControl.isTotlePlaying || Helps(),
                $"a step of quest {quest} at stage {stage}");
            if (Talks)
                Listen($"{quest}-{stage}");

            bool HasChanged() => Main.taskNo != quest || Main.taskStage != stage || Main.curProgress != progress;
        }
    }

    /// <summary>
    /// Presses the button for what is to be done here, and helps against whoever fights him; whoever doesn't would
    /// stand in his way for good.
    /// </summary>
    private bool Helps()
    {
        if (PlayerMainPanel.Get<GatherBlock>() is { IsBusy: false } block
            && block.Node.FindBelow("CollectBtn")?.GetComponent<Button>() is { IsLive: true } button)
            button.Clicked.Raise(button.Node);
        if (UIManager.GetPanelScript<TaskStagePanel>() is { } offer && offer.IsShow())
            Answer(offer);
        if (UIManager.GetPanelScript<TaskGamePanel>() is { } game && game.IsShow())
            RubTheGlass();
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
        // One press begins the trial of strength, which then ends by itself.
        if (UIManager.GetPanelScript<QTEPanel>() is { } trial && trial.IsShow()
            && trial.Node.FindBelow("Button")?.GetComponent<Button>() is { IsLive: true } push)
            push.Clicked.Raise(push.Node);
        if (SequenceControl.Player is not { Moment: > 4 })
            return false;
        _player.Photograph("cutscene");
        _player.Press<CGPanel>("SkipBtn");
        _cutscenes++;
        return true;
    }

    /// <summary>Takes the quest, or hands it in.</summary>
    private static void Answer(TaskStagePanel offer)
    {
        foreach (string answer in (string[])["AcceptBtn", "CompleteBtn"])
            if (offer.Node.FindBelow(answer)!.GetComponent<Button>() is { IsLive: true } button)
                button.Clicked.Raise(button.Node);
    }

    private void RubTheGlass() => _player.Draw(
        Enumerable.Range(0, 24).SelectMany(static line => new Vector2[] { new(480, 560 - (line * 17)), new(800, 560 - (line * 17)) }));

    private void Listen(string picture)
    {
        _player.Watch(1.5);
        _player.Photograph(picture);
        while (Talks)
        {
            _player.Press<TaskDialoguePanel>("SkipBtn");
            _player.Watch(0.2);
        }
    }
}
