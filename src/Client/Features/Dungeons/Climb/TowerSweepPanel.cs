/*
 * Reveals the awards of a sweep floor by floor. ShowSweepAward resets the panel and starts the
 * ShowFloors routine, which waits, then has Add copy a row, fill it and scroll to it. The rows are
 * kept in a list so that a new sweep or closing can remove them.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The awards of swept floors, shown one after the other.</summary>
public sealed class TowerSweepPanel : PanelLogic
{
    private const double FloorIntervalSeconds = 0.2;
    private const string ExperienceItem = "Exp";

    private readonly List<Node> _rows = [];

    /// <param name="ratio">The factor for experience. Only factors above 1 count.</param>
    [OpenWith]
    public void ShowSweepAward(int first, int last, float ratio)
    {
        // Stopping comes first, or an earlier sweep still running would go on adding its floors to
        // the cleared list.
        StopRoutines();
        Clear();
        StartRoutine(ShowFloors(first, last, ratio));
    }

    protected override void OnInit() => BindButton("closeBtn", HideSelf);

    protected override void OnClose(bool forceClose) => Clear();

    private IEnumerator<Wait?> ShowFloors(int first, int last, float ratio)
    {
        // Both ends count, and the first floor without a template ends the list. Floors 3 to 5
        // give three rows, after about 0.2, 0.4 and 0.6 seconds.
        for (int floor = first; floor <= last && TemplateManager.GetTemplateData<PolishTowerData>()?.Find(floor) is { } row; floor++)
        {
            yield return Wait.Seconds(FloorIntervalSeconds);
            Add(row, ratio);
        }
    }

    private void Add(TplPolishTower floor, float ratio)
    {
        Node row = Need("Row").Copy(Need<ScrollView>("Rows").Content!);
        _rows.Add(row);
        row.Active = true;
        BindTextFormat(row.FindBelow("Floor")!.GetComponent<Text>(), "TowerIndex", floor.ID);
        var award = Tower.GetAwards(floor, TowerRewardTypes.TOWER_REWARD_TYPE_SWEEP);
        // The factor must be set before the cells are shown below. At 1 or less, the items keep
        // the ratio they came with.
        foreach (var item in award.Where(item => ratio > 1 && item.itemInfo?.strID == ExperienceItem))
            item.ratio = ratio;
        AwardCells.Show(row.FindBelow("Items")!, award);
        Need<ScrollView>("Rows").Reveal(row);
    }

    private void Clear()
    {
        foreach (Node row in _rows)
        {
            AwardCells.Recycle(row.FindBelow("Items")!);
            row.Destroy();
        }
        _rows.Clear();
    }
}
