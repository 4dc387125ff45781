using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Framework.Values;

namespace Orrin.Client.Features.Team;

/// <summary>The members of the team and what damage they do.</summary>
public sealed class TeamBlock : MainBlock
{
    protected internal override void OnInit() => InitTeamComponent();

    protected internal override void OnReady(CRoleObject role)
    {
        TeamDpsPanelOpen(false);
        OnChangeSceneTeam();
    }

    protected internal override void OnLeave() => ClearTeamProp();

    /// <summary>Follows the leader of the team, or no more.</summary>
    public void SetFollowState(bool follows) => Unbuilt.Here();

    /// <summary>How long a team's zone stays open.</summary>
    public void CheckTeamZoneTime(int sec) => Unbuilt.Here();

    /// <summary>How much damage each member has done.</summary>
    public void RefreshTeamDps(ValueList args, int index) => Unbuilt.Here();

    public void TeamDpsPanelOpen(bool open) => Unbuilt.Here();

    private void InitTeamComponent() => Unbuilt.Here();

    private void OnChangeSceneTeam() => Unbuilt.Here();

    private void ClearTeamProp() => Unbuilt.Here();
}
