namespace Orrin.Client.Quests.Games;

/// <summary>A minigame on its own page. It can't be lost.</summary>
public abstract class TaskGame : SubPanelLogic
{
    private bool _isWon;

    /// <summary>Called once, when the player has won.</summary>
    public Action? Won { get; set; }

    protected void Win()
    {
        if (_isWon)
            return;
        _isWon = true;
        Won?.Invoke();
    }
}
