/*
 * Plays the first battle up to a skip or a lost connection and checks where the player ends up and
 * which parts of the main window show. The constructor restarts the game without cutscenes and
 * waits until the battle scene and its window are there. Both tests keep the previous role,
 * because the new one is recognised by being another object.
 */
using System.Linq;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;

namespace Orrin.Desktop.Tests;

/// <summary>Skipping and reconnecting in the first battle.</summary>
public sealed class FirstBattleTests : GameFixture
{
    private const int ValleyScene = 11;

    public FirstBattleTests() : base("battle")
    {
        _services.StopGame();
        _services.StartGame(new() { ShowsCutscenes = false });
        _player.EnterWorld();
        _player.WaitUntil(static () => GameSceneManager.bInBattleGuideScene() && IsShown("pg"), "the battle");
    }

    [Fact]
    public void SkippingItLeadsToTheValleyWithAllThatNewRolesHave()
    {
        var previous = ObjectManager.mRole;
        _player.Click<PlayerMainPanel>("SkipBattle");
        _player.Click<SystemPrompt>("sure");
        _player.WaitForRole(previous);
        Assert.Equal(ValleyScene, GameSceneManager.sceneID);
        _player.WaitUntil(static () => IsShown("skill06") && IsShown("skill01") && IsShown("map") && IsShown("MainTask")
            && !IsShown("SkipBattle"),
            "the whole window");
        _player.WaitUntil(static () => UIManager.GetPanelScript<GuidePanel>() is { } hint && hint.IsShow(), "the first guide");
        _player.TakeScreenshot("skipped");
    }

    [Fact]
    public void ContinuesAfterALostConnection()
    {
        // The player alone makes one entity, so more than one means that the fight has begun.
        _player.WaitUntil(() => _services.Game.Read(static world => world.Players.Single().Scene!.Entities.Count) > 1, "the bandits");
        var previous = ObjectManager.mRole;
        _services.Game.CloseConnections();
        _player.WaitForRole(previous);
        Assert.True(GameSceneManager.bInBattleGuideScene());
        // The reduced window of the battle must return, without the skill and the map that
        // skipping unlocks.
        _player.WaitUntil(static () => IsShown("pg") && IsShown("SkipBattle") && !IsShown("skill01") && !IsShown("map"),
            "the battle again");
        _player.TakeScreenshot("back");
    }

    /// <summary>
    /// False if the window or the node is missing or hidden, or if a parent of the node is
    /// inactive.
    /// </summary>
    private static bool IsShown(string node) => UIManager.GetPanelScript<PlayerMainPanel>() is { } window && window.IsShow()
        && window.Node.FindChild(node).OrNull() is { ActiveInTree: true };
}
