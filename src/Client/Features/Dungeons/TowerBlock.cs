using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The floor of the tower on which the role fights.</summary>
public sealed class TowerBlock : MainBlock
{
    protected internal override void OnReady(CRoleObject role) => ExitTowerScene();

    public void PassTimeCountDown(int leftTime) => Unbuilt.Here();

    public void RefreshTowerIndex(int floor) => Unbuilt.Here();

    public void StartTowerChallenge() => Unbuilt.Here();

    public void SetTowerOverCameraPosition() => Unbuilt.Here();

    public void EnterTowerScene() => Unbuilt.Here();

    public void ExitTowerScene() => Unbuilt.Here();
}
