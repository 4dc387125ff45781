namespace Orrin.Client.Login;

public partial class Game
{
    /// <summary>What counts in windows. The game's step ticks it.</summary>
    public TimerCounter PerTimerCounter { get; } = new();
}
