namespace Orrin.Client.Features.Team;

/// <summary>Asks all members whether they are ready.</summary>
public sealed partial class ChallengReadyPanel : PanelLogic
{
    public void RefreshReadyState(string name, int result) => Unbuilt.Here();
}
