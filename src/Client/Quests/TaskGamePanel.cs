using Orrin.Client.Messages;

namespace Orrin.Client.Quests;

/// <summary>A small game within a quest.</summary>
public sealed partial class TaskGamePanel : PanelLogic
{
    /// <summary>Lets the player play the game of a row. Once it is won, the server hears of it.</summary>
    public static void Play(Answer game)
    {
        Unbuilt.Here();
        GameCommand.SendCustom(
            CustomHeader.CLIENT_CUSTOMMSG_ANSWER, 1, (int)Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_TASK, game.answerId,
            string.Join(',', game.answer_a, game.answer_b, game.answer_c, game.answer_d));
    }
}
