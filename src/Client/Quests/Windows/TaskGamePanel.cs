using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Games;

namespace Orrin.Client.Quests;

/// <summary>A minigame of a quest. A player who leaves it can start it again from the quest.</summary>
public sealed class TaskGamePanel : PanelLogic
{
    private const string EndTimer = "GameOverEffect";
    private const double EndSeconds = 2;
    private const int WinSound = 122;
    private const string WinEffect = "EUI_Mission_Complete01";

    private Answer? _data;
    private TaskGame? _game;

    /// <summary>The values of <see cref="Answer.gameType"/>.</summary>
    public enum GameType
    {
        None = 0,
        Umbrella = 1,
        Eraser = 2,
        Bear = 3,
    }

    /// <summary>Starts the minigame of a row. The server is told when the player has won.</summary>
    public static void Play(Answer game)
    {
        if ((GameType)game.gameType is GameType.Umbrella or GameType.Eraser or GameType.Bear)
            UIManager.CreatePanel<TaskGamePanel>(window => window.Begin(game));
        else
            LogSystem.LogError($"Answer {game.answerId} has an unknown game: {game.gameType}");
    }

    protected override void OnInit() => BindButton("CloseBtn", HideSelf);

    protected override void OnClose(bool forceClose)
    {
        // Something else may close the window before the timer fires, such as a change of scene. The player has won all the same.
        if (TimerManager.IsHaveTimer(EndTimer))
            GameSuccess();
        TimerManager.Destroy(EndTimer);
        _game.OrNull()?.Close();
    }

    private void Begin(Answer game)
    {
        if (_data != null)
            return;
        _data = game;
        switch ((GameType)game.gameType)
        {
            case GameType.Umbrella:
                Open<UmbrellaGame>("Umbrella");
                break;
            case GameType.Eraser:
                Open<EraserGame>("Eraser");
                break;
            case GameType.Bear:
                Open<BearGame>("Bear");
                break;
        }
    }

    private void Open<T>(string page) where T : TaskGame, new()
    {
        BindText("Hint", $"TaskGame_{page}");
        var game = Need(page).AddComponent<T>();
        game.Won = () => End(page);
        game.Init();
        game.Open();
        _game = game;
    }

    /// <summary>Closes the window after a moment, in which the result can be seen.</summary>
    private void End(string page)
    {
        Need("CloseBtn").Active = false;
        BindText("Hint", $"TaskGame_{page}_end");
        SoundControl.PlayUIAudio(WinSound);
        UtilTools.InstantiateUIEffect(Need("EUI_Riddle"), WinEffect, Vector3.One, Vector3.Zero, UIFlag + 1);
        TimerManager.AddDelayTimer(EndTimer, EndSeconds, _ => HideSelf());
    }

    private void GameSuccess() => GameCommand.SendCustom(
        CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_TASK, _data!.answerId,
        string.Join(',', _data.answer_a, _data.answer_b, _data.answer_c, _data.answer_d));
}
