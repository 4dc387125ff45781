namespace Orrin.Client.Quests.Games;

/// <summary>A small game on a page of its own. It can't be lost.</summary>
public abstract class TaskGame : SubPanelLogic
{
    private bool _isWon;

    /// <summary>Runs once.</summary>
    public Action? Won { get; set; }

    protected void Win()
    {
        if (_isWon)
            return;
        _isWon = true;
        Won?.Invoke();
    }
}
