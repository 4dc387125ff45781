using System.Linq;
using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Ui;

namespace Orrin.Desktop.Tests;

/// <summary>The small games of quests, one after the other, by somebody with a mouse and no steady hand.</summary>
public sealed class QuestGameTests : PlayedGame
{
    public QuestGameTests() : base("games")
    {
    }

    [Fact]
    public void Umbrella_and_bear_are_won_with_the_mouse()
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();

        Begin(TaskGamePanel.GameType.Umbrella);
        _player.Watch(2);
        _player.Photograph("umbrella");
        var middle = MiddleOf("UmbrellaFront");
        _player.Draw(Enumerable.Range(0, 200).Select(step => middle + (130 * new Vector2(MathF.Cos(step / 12f), MathF.Sin(step / 12f)))));
        End("umbrella");

        Begin(TaskGamePanel.GameType.Bear);
        _player.Watch(0.5);
        for (int piece = 4; piece >= 0; piece--)
        {
            var (from, to) = (MiddleOf($"bear{piece}"), MiddleOf($"target{piece}") + new Vector2(16, -12));
            _player.Draw(Enumerable.Range(0, 21).Select(step => Vector2.Lerp(from, to, step / 20f)));
            _player.Watch(0.1);
            Assert.Equal(MiddleOf($"target{piece}"), MiddleOf($"bear{piece}"));
            _player.Photograph($"bear-{piece}");
        }
        End("bear");
    }

    private void Begin(TaskGamePanel.GameType game)
    {
        TaskGamePanel.Play(new() { answerId = 1, gameType = (int)game });
        _player.WaitFor<TaskGamePanel>();
    }

    private void End(string picture)
    {
        _player.Watch(1);
        _player.Photograph($"{picture}-won");
        _player.WaitUntil(static () => !UIManager.HasPanel<TaskGamePanel>(), "the end of the game");
    }

    private static Vector2 MiddleOf(string node)
    {
        var area = UIManager.GetPanelScript<TaskGamePanel>()!.Node.FindBelow(node)!.Area!;
        return area.ToScreen(area.Rect.Centre);
    }
}
