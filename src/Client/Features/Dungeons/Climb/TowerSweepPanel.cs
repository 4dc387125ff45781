using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Dungeons;

/// <summary>What came of floors that were passed without a climb, one after the other.</summary>
public sealed class TowerSweepPanel : PanelLogic
{
    private const double BetweenFloors = 0.2;
    private const string Experience = "Exp";

    private readonly List<Node> _rows = [];

    /// <param name="ratio">How much more experience there is.</param>
    [OpenWith]
    public void ShowSweepAward(int first, int last, float ratio)
    {
        StopRoutines();
        Clear();
        StartRoutine(ShowFloors(first, last, ratio));
    }

    protected override void OnInit() => BindButton("closeBtn", HideSelf);

    protected override void OnClose(bool forceClose) => Clear();

    private IEnumerator<Wait?> ShowFloors(int first, int last, float ratio)
    {
        for (int floor = first; floor <= last && TemplateManager.GetTemplateData<PolishTowerData>()?.Find(floor) is { } row; floor++)
        {
            yield return Wait.Seconds(BetweenFloors);
            Add(row, ratio);
        }
    }

    private void Add(TplPolishTower floor, float ratio)
    {
        Node row = Need("Row").Copy(Need<ScrollView>("Rows").Content!);
        _rows.Add(row);
        row.Active = true;
        BindTextFormat(row.FindBelow("Floor")!.GetComponent<Text>(), "TowerIndex", floor.ID);
        var award = Tower.AwardOf(floor, TowerRewardTypes.TOWER_REWARD_TYPE_SWEEP);
        foreach (var item in award.Where(item => ratio > 1 && item.itemInfo?.strID == Experience))
            item.ratio = ratio;
        AwardCells.Show(row.FindBelow("Items")!, award);
        Need<ScrollView>("Rows").Reveal(row);
    }

    private void Clear()
    {
        foreach (Node row in _rows)
        {
            AwardCells.TakeBack(row.FindBelow("Items")!);
            row.Destroy();
        }
        _rows.Clear();
    }
}
