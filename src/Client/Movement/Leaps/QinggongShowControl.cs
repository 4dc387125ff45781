using Orrin.Engine;

namespace Orrin.Client.Movement.Leaps;

/// <summary>Lets the role fly from one place to another, leap by leap, as a table tells.</summary>
public sealed class QinggongShowControl : Component
{
    public enum QingGongMode
    {
        CloudIsle = 0,
        Guide = 1,
        None = 2,
    }

    /// <summary>Asks the player for the next leap, by its number.</summary>
    public Action<int>? CanChangeStageCallback;

    public void SetDatas(string id, QingGongMode mode) => Unbuilt.Here();

    public void SetMode(QingGongMode mode) => Unbuilt.Here();

    public void Showtime(Action? completeCallback) => Unbuilt.Here();

    /// <summary>Begins a leap, or ends the show after the last one.</summary>
    public void GotoNextStage(int stage) => Unbuilt.Here();

    public void Clear() => Unbuilt.Here();
}
