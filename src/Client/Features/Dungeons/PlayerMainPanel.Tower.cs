/*
 * The main window's entry points for a tower climb; each one passes straight to Unbuilt.Here.
 */
namespace Orrin.Client.MainView;

// The tower, floor by floor.
public partial class PlayerMainPanel
{
    public void PassTimeCountDown(int leftTime) => Unbuilt.Here();

    public void RefreshTowerIndex(int floor) => Unbuilt.Here();

    public void StartTowerChallenge() => Unbuilt.Here();

    public void SetTowerOverCameraPosition() => Unbuilt.Here();
}
