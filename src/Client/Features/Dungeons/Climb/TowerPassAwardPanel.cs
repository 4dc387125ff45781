/*
 * Lists the server-first awards of the tower, one row for each template, with the places left and
 * the state of the player's claim. OnRole subscribes to the claim record and to the passed floors,
 * then draws once. Either change runs ShowAward, which drops the rows and builds them again, so no
 * row is ever updated in place.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The awards for the first players of the server to pass certain floors, and how many are left.</summary>
public sealed class TowerPassAwardPanel : PanelLogic
{
    private const int NotEarned = 0, Ready = 1, Taken = 2;

    private readonly List<Node> _rows = [];

    protected override void OnInit()
    {
        BindButton("closeBtn", HideSelf);
        BindButton("bgCloseBtn", HideSelf);
    }

    protected override void OnRole(CRoleObject role)
    {
        var tower = role.Get<Tower>();
        tower.towerPassRecordData.Changed.Add(this, _ => ShowAward(tower));
        tower.PassedFloorsChanged.Add(this, ShowAward);
        ShowAward(tower);
    }

    protected override void OnClose(bool forceClose) => Clear();

    private void Clear()
    {
        foreach (Node row in _rows)
        {
            // The cells go back to AwardCells while they still hang below the row; Destroy comes
            // after.
            AwardCells.Recycle(row.FindBelow("Items")!);
            row.Destroy();
        }
        _rows.Clear();
    }

    private void ShowAward(Tower tower)
    {
        Clear();
        foreach (var award in TemplateManager.GetTemplateData<ServerPassData>()?.GetAll() ?? [])
            Add(tower, award);
    }

    private void Add(Tower tower, TplServerPass award)
    {
        Node row = Need("Row").Copy(Need("Rows"));
        _rows.Add(row);
        row.Active = true;
        int state = tower.towerPassRecordData.GetFloorState(award.TowerFloor);
        // A floor without a count falls back to the limit, so no places are left. With a limit of
        // 10, a count of 3 gives "7/10", and a count of 12 is held at "0/10".
        int remaining = Math.Max(0, award.LimitPeople - tower.TowerPass.GetValueOrDefault(award.TowerFloor, award.LimitPeople));
        BindTextFormat(row.FindBelow("Floor")!.GetComponent<Text>(), "TowerIndex", award.TowerFloor);
        BindTextFormat(row.FindBelow("Places")!.GetComponent<Text>(), "TowerPlaces", $"{remaining}/{award.LimitPeople}");
        // At most one of the three nodes is active; a state other than 0, 1 or 2 hides them all.
        row.FindBelow("NotYet")!.Active = state == NotEarned;
        row.FindBelow("Taken")!.Active = state == Taken;
        row.FindBelow("Receive")!.Active = state == Ready;
        // A press only sends the request. The row changes when a listener set in OnRole rebuilds
        // the list.
        BindButton(row.FindBelow("Receive")!.GetComponent<Button>(),
            () => Tower.SendRequest(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_PASS_REWARD, award.TowerFloor));
        if (TemplateManager.GetTemplateData<PolishTowerData>()?.Find(award.TowerFloor) is { } floor)
            AwardCells.Show(row.FindBelow("Items")!, Tower.GetAwards(floor, TowerRewardTypes.TOWER_REWARD_TYPE_SERVER_FIRST));
    }
}
