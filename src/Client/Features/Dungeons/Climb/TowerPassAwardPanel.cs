using Orrin.Client.Features.Character;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Dungeons;

/// <summary>What the first players of the server earn on some floors, and how many places are left.</summary>
public sealed class TowerPassAwardPanel : PanelLogic
{
    private const int NotEarned = 0, Waits = 1, Taken = 2;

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
        tower.Counted.Add(this, ShowAward);
        ShowAward(tower);
    }

    protected override void OnClose(bool forceClose) => Clear();

    private void Clear()
    {
        foreach (Node row in _rows)
        {
            AwardCells.TakeBack(row.FindBelow("Items")!);
            row.Destroy();
        }
        _rows.Clear();
    }

    private void ShowAward(Tower tower)
    {
        Clear();
        foreach (var place in TemplateManager.GetTemplateData<ServerPassData>()?.GetAll() ?? [])
            Add(tower, place);
    }

    private void Add(Tower tower, TplServerPass place)
    {
        Node row = Need("Row").Copy(Need("Rows"));
        _rows.Add(row);
        row.Active = true;
        int state = tower.towerPassRecordData.GetFloorState(place.TowerFloor);
        int left = Math.Max(0, place.LimitPeople - tower.TowerPass.GetValueOrDefault(place.TowerFloor, place.LimitPeople));
        BindTextFormat(row.FindBelow("Floor")!.GetComponent<Text>(), "TowerIndex", place.TowerFloor);
        BindTextFormat(row.FindBelow("Places")!.GetComponent<Text>(), "TowerPlaces", $"{left}/{place.LimitPeople}");
        row.FindBelow("NotYet")!.Active = state == NotEarned;
        row.FindBelow("Taken")!.Active = state == Taken;
        row.FindBelow("Receive")!.Active = state == Waits;
        BindButton(row.FindBelow("Receive")!.GetComponent<Button>(),
            () => Tower.Ask(C2S_Tower_SubMsg.C2S_TOWER_SUBMSG_RECEIVE_PASS_REWARD, place.TowerFloor));
        if (TemplateManager.GetTemplateData<PolishTowerData>()?.Find(place.TowerFloor) is { } floor)
            AwardCells.Show(row.FindBelow("Items")!, Tower.AwardOf(floor, TowerRewardTypes.TOWER_REWARD_TYPE_SERVER_FIRST));
    }
}
