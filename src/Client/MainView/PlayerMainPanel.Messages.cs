using Orrin.Client.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.MainView;

/// <summary>What messages of the server tell the window.</summary>
public partial class PlayerMainPanel
{
    /// <summary>How long a team's zone stays open.</summary>
    public void CheckTeamZoneTime(int sec) => Unbuilt.Here();

    /// <summary>How much damage each member has done.</summary>
    public void RefreshTeamDps(ValueList args, int index) => Unbuilt.Here();

    /// <summary>How long gifts are still sold.</summary>
    public void SetLimitGiftBtnState(int time) => Unbuilt.Here();

    public void SetFastBtnState(string key, bool isShown) => Unbuilt.Here();

    // The tower.
    public void PassTimeCountDown(int leftTime) => Unbuilt.Here();

    public void RefreshTowerIndex(int floor) => Unbuilt.Here();

    public void StartTowerChallenge() => Unbuilt.Here();

    public void SetTowerOverCameraPosition() => Unbuilt.Here();

    // What the player learns to use.
    public void ShowShanbiBtn() => Unbuilt.Here();

    public void ShowYingJiSkill(CGameObject obj) => Unbuilt.Here();
}
