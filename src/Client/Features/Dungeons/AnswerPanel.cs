namespace Orrin.Client.Features.Dungeons;

/// <summary>A quiz.</summary>
public sealed partial class AnswerPanel : PanelLogic
{
    /// <param name="time">Seconds for the answer; 0 for as long as one likes.</param>
    public void SetAnswerInfo(int type, int question, int time) => Unbuilt.Here();
}
