/*
 * Wins two minigames by dragging the mouse over the nodes of TaskGamePanel. StartGame opens a game
 * and waits for its window, CenterOf turns a node's place into the screen point that Drag needs,
 * and ExpectEnd waits until the panel is gone, which is the sign of a win.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Ui;

namespace Orrin.Desktop.Tests;

/// <summary>Minigames of quests, played with imprecise movements of the mouse.</summary>
public sealed class QuestGameTests : GameFixture
{
    public QuestGameTests() : base("games")
    {
    }

    [Fact]
    public void TheUmbrellaAndTheBearCanBeWonWithTheMouse()
    {
        _player.EnterWorld();
        _player.WaitFor<PlayerMainPanel>();

        StartGame(TaskGamePanel.GameType.Umbrella);
        _player.Wait(2);
        _player.TakeScreenshot("umbrella");
        var center = CenterOf("UmbrellaFront");
        // The mouse circles the umbrella at a radius of 130. With 200 points at a twelfth of a
        // radian each, that is about 16.6 radians, or a little over two and a half turns.
        _player.Drag(Enumerable.Range(0, 200).Select(step => center + (130 * new Vector2(MathF.Cos(step / 12f), MathF.Sin(step / 12f)))));
        ExpectEnd("umbrella");

        StartGame(TaskGamePanel.GameType.Bear);
        _player.Wait(0.5);
        for (int piece = 4; piece >= 0; piece--)
        {
            // The piece is dropped 20 units beside its target, since 16 and 12 are the legs of
            // that distance. The check after the drag demands that it has snapped exactly into
            // place.
            var (from, to) = (CenterOf($"bear{piece}"), CenterOf($"target{piece}") + new Vector2(16, -12));
            _player.Drag(Enumerable.Range(0, 21).Select(step => Vector2.Lerp(from, to, step / 20f)));
            _player.Wait(0.1);
            Assert.Equal(CenterOf($"target{piece}"), CenterOf($"bear{piece}"));
            _player.TakeScreenshot($"bear-{piece}");
        }
        ExpectEnd("bear");
    }

    private void StartGame(TaskGamePanel.GameType game)
    {
        TaskGamePanel.Play(new() { answerId = 1, gameType = (int)game });
        _player.WaitFor<TaskGamePanel>();
    }

    private void ExpectEnd(string screenshot)
    {
        _player.Wait(1);
        _player.TakeScreenshot($"{screenshot}-won");
        _player.WaitUntil(static () => !UIManager.HasPanel<TaskGamePanel>(), "the end of the game");
    }

    private static Vector2 CenterOf(string node)
    {
        var area = UIManager.GetPanelScript<TaskGamePanel>()!.Node.FindBelow(node)!.Area!;
        return area.ToScreen(area.Rect.Centre);
    }
}
