namespace Orrin.Client.Features.Team;

/// <summary>Whom the team could invite.</summary>
public sealed partial class TeamInviteListPanel : PanelLogic
{
    public void ShowRecommandList(List<MemeberInfo> found) => Unbuilt.Here();
}
