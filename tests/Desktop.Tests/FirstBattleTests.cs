using System.Linq;
using Orrin.Client.MainView;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;

namespace Orrin.Desktop.Tests;

/// <summary>Ways out of the first battle, other than to win it. How that goes is a journey.</summary>
public sealed class FirstBattleTests : PlayedGame
{
    private const int Valley = 11;

    public FirstBattleTests() : base("battle")
    {
        _services.StopGame();
        _services.StartGame(new() { ShowsCutscenes = false });
        _player.EnterWorld();
        _player.WaitUntil(static () => GameSceneManager.bInBattleGuideScene() && Shows("pg"), "the battle");
    }

    [Fact]
    public void Whoever_skips_it_stands_in_the_valley_with_all_that_new_roles_have()
    {
        var before = ObjectManager.mRole;
        _player.Press<PlayerMainPanel>("SkipBattle");
        _player.Press<SystemPrompt>("sure");
        _player.WaitForRole(before);
        Assert.Equal(Valley, GameSceneManager.sceneID);
        _player.WaitUntil(static () => Shows("skill06") && Shows("skill01") && Shows("map") && Shows("MainTask") && !Shows("SkipBattle"),
            "the whole window");
        _player.WaitUntil(static () => UIManager.GetPanelScript<GuidePanel>() is { } hint && hint.IsShow(), "the first guide");
        _player.Photograph("skipped");
    }

    [Fact]
    public void Whoever_loses_the_connection_comes_back_into_it()
    {
        _player.WaitUntil(() => _services.Game.Read(static world => world.Players.Single().Scene!.Entities.Count) > 1, "the bandits");
        var before = ObjectManager.mRole;
        _services.Game.CloseConnections();
        _player.WaitForRole(before);
        Assert.True(GameSceneManager.bInBattleGuideScene());
        _player.WaitUntil(static () => Shows("pg") && Shows("SkipBattle") && !Shows("skill01") && !Shows("map"), "the battle again");
        _player.Photograph("back");
    }

    private static bool Shows(string node) => UIManager.GetPanelScript<PlayerMainPanel>() is { } window && window.IsShow()
        && window.Node.FindChild(node).OrNull() is { ActiveInTree: true };
}
