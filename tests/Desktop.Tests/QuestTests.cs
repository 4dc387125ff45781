/*
 * Plays the main quests in order until the log's main task is no longer a main one. DoQuest
 * presses the tracker, then waits for a dialogue or for progress, and Helps runs within that wait
 * to do whatever the step asks for. Dialogues go to Listen, which skips through them. Quest state
 * is read from the client, while Helps also changes the server's world, to keep the hero alive and
 * wear down his enemies.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Ui;
using Orrin.Engine.Windows;
using Orrin.LocalServer.World;

namespace Orrin.Desktop.Tests;

/// <summary>The first hour, played through by somebody who only presses the first entry of the tracker and reads what he is told.</summary>
public sealed class QuestTests : IDisposable
{
    private readonly Services _services = new();
    private readonly Player _player;

    public QuestTests()
    {
        _player = new(_services.Profile, "quests");
        _player.Press<LoginPanel>("LoginInBtn");
        _player.Press<LoginPanel>("GuideLoginBtn");
        _player.Press<CreateRolePanel>("BtnCreateRole");
        _player.WaitUntil(() => ObjectManager.mRole is { IsRoleReady: true } && UIManager.GetPanelScript<PlayerMainPanel>() != null, "his role");
    }

    public void Dispose()
    {
        _player.Dispose();
        _services.Dispose();
    }

    [Fact]
    public void The_story_leads_from_the_ford_to_the_temple()
    {
        _player.Watch(2);
        // With FROM set, the console command "quest" with its value runs first, so a later part
        // can be played alone. Unset or empty, the story starts at its beginning.
        if (Environment.GetEnvironmentVariable("FROM") is { Length: > 0 } from)
        {
            Console.WriteLine(new Orrin.LocalServer.Developer.DeveloperConsole(_services.Game).Execute("quest " + from));
            _player.Watch(1);
        }
        while (Log.taskRecordData.GetMainTask().IsMain)
            DoQuest();
    }

    /// <summary>
    /// The log is looked up at each use, because a change of scene brings a new role and a stored
    /// log would belong to the old one.
    /// </summary>
    private static QuestLog Log => ObjectManager.mRole!.Get<QuestLog>();

    private static TaskRecordItem Main => Log.taskRecordData.GetMainTask();

    private static bool Talks => UIManager.GetPanelScript<TaskDialoguePanel>()?.IsShow() == true;

    /// <summary>Presses the tracker's first entry until the next quest waits there.</summary>
    private void DoQuest()
    {
        int quest = Main.taskNo;
        while (Main.taskNo == quest)
        {
            // These values are taken before the press, so that HasChanged notices even an
            // immediate effect. If progress goes from 2 to 3 within a stage, the wait ends and the
            // tracker is pressed again.
            var (stage, progress) = (Main.taskStage, Main.curProgress);
            _player.Press<PlayerMainPanel>("MainTask");
            // The order matters: Helps acts only if nobody talks and nothing has changed yet. It
            // returns false, so it can't end the wait itself, and it is repeated at each check.
            _player.WaitUntil(() => Talks || HasChanged() || Helps(), $"a step of quest {quest} at stage {stage}");
            if (Talks)
                Listen($"{quest}-{stage}");

            bool HasChanged() => Main.taskNo != quest || Main.taskStage != stage || Main.curProgress != progress;
        }
    }

    /// <summary>Presses the button for what is to be done here, and strikes whoever the quest is about.</summary>
    private bool Helps()
    {
        if (PlayerMainPanel.Get<GatherBlock>() is { IsBusy: false } block && block.Node.FindBelow("CollectBtn")?.GetComponent<Button>() is { IsLive: true } button)
            button.Clicked.Raise(button.Node);
        if (UIManager.GetPanelScript<TaskStagePanel>() is { } offer && offer.IsShow())
            Answer(offer);
        if (UIManager.GetPanelScript<TaskGamePanel>() is { } game && game.IsShow())
            RubTheGlass();
        // The hero is healed before the blows, at each check. An enemy loses a twentieth of its
        // full health each time, so about twenty checks defeat it. ToArray ends the search before
        // the first blow, so that a death can't disturb it.
        _services.Game.Change(world =>
        {
            var hero = world.Players.Single();
            hero.Heal(hero.MaxHP);
            foreach (Monster enemy in hero.Scene!.Bodies.OfType<Monster>().Where(enemy => enemy.CanBeStruck && enemy.Place.DistanceTo(hero.Place) < 12).ToArray())
                enemy.Hurt(enemy.MaxHP / 20, hero);
        });
        return false;
    }

    /// <summary>Takes the quest, or hands it in.</summary>
    private static void Answer(TaskStagePanel offer)
    {
        // Both buttons are looked up in the same window, and only a live one is clicked.
        foreach (string answer in (string[])["AcceptBtn", "CompleteBtn"])
            if (offer.Node.FindBelow(answer)!.GetComponent<Button>() is { IsLive: true } button)
                button.Clicked.Raise(button.Node);
    }

    /// <summary>
    /// The mouse sweeps the glass in 24 lines between x 480 and 800, each 17 lower in y than the
    /// last, from 560 down to 169.
    /// </summary>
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
