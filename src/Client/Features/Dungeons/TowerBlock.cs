/*
 * Arranges the main window for the tower: Enter hides what isn't needed there and sets up the way
 * out, and ShowFloor adds the floor and its countdown whenever Tower raises FloorStarted.
 */
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The main window in the tower, with the floor and the remaining time.</summary>
public sealed class TowerBlock() : ModeBlock(MainMode.Tower)
{
    private const int LeaveTower = 4;

    protected internal override void Enter(CRoleObject role, MainMode mode)
    {
        Hide(Need("map"), Need("LeftCenterPanel"));
        HideRightButtons();
        HideNotices();
        Node.GetComponent<WayOut>()!.Begin(this, leave: Leave, question: "ExitTower");
        var tower = role.Get<Tower>();
        // The countdown message may have come before this mode was entered, so the present floor
        // is shown first and later ones through the listener.
        ShowFloor(tower);
        tower.FloorStarted.Add(this, ShowFloor);
    }

    private void ShowFloor(Tower tower)
    {
        if (tower.Floor == 0)
            return;
        Show(Need("TowerIndex"));
        BindTextFormat(Need<Text>("TowerIndex"), "TowerIndex", tower.Floor);
        Node.GetComponent<WayOut>()!.Begin(this, tower.SecondsLeft);
    }

    /// <summary>
    /// WayOut gets this as its leave action.
    /// </summary>
    private static void Leave()
    {
        UIManager.ResetSnapShotPanel(nameof(PolishTowerPanel), [], force: true);
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_WORLD_TOWER, LeaveTower);
    }
}
