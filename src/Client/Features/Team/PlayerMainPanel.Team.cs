namespace Orrin.Client.MainView;

// The members of the team and what damage they do.
public partial class PlayerMainPanel
{
    public void TeamDpsPanelOpen(bool open) => Unbuilt.Here();

    private void InitTeamComponent() => Unbuilt.Here();

    private void OnChangeSceneTeam() => Unbuilt.Here();

    private void ClearTeamProp() => Unbuilt.Here();
}
