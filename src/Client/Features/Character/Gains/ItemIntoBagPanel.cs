/*
 * Shows a cell for each received item, waits a second, then shrinks the cells while they move to
 * the bag button of the main view, and closes. Show and OnClose both call Clear, so the timer, the
 * tweens and the cells of one showing don't reach into the next.
 */
using Orrin.Client.MainView;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Features.Character;

/// <summary>Shows received items, which then fly into the bag.</summary>
public sealed class ItemIntoBagPanel : PanelLogic
{
    private const string Timer = "ItemDelayIntoBag";
    private const double FlightSeconds = 1.2;

    private readonly List<NormalItem> _cells = [];

    [OpenWith]
    public void Show(List<PackDataViewBaseItem> items)
    {
        Clear();
        foreach (PackDataViewBaseItem item in items)
        {
            NormalItem? cell = UIManager.CreateNormalItem(item.itemInfo, item.StackNumber);
            if (cell == null)
                continue;
            cell.AddTo(Need("itemContainer"));
            _cells.Add(cell);
        }
        TimerManager.AddDelayTimer(Timer, 1, _ => Fly());
    }

    protected override void OnInit() => BindButton(Need<Button>("closeBtn"), HideSelf);

    protected override void OnClose(bool forceClose) => Clear();

    private void Fly()
    {
        var main = UIManager.GetPanelScript<PlayerMainPanel>();
        // Without the main view there is no bag button to fly to.
        if (main == null)
        {
            HideSelf();
            return;
        }

        foreach (NormalItem cell in _cells)
        {
            cell.Node.TweenScale(0.3f, FlightSeconds);
            cell.Node.TweenPosition(main.GetBagBtnTransform().Position, FlightSeconds);
        }
        // This wait belongs to the panel's node, so that Clear can stop it. Otherwise an old
        // flight could close the panel while it shows new items.
        Tween.Wait(FlightSeconds, Node).OnEnd(HideSelf);
    }

    private void Clear()
    {
        TimerManager.Destroy(Timer);
        Tween.Stop(Node);
        // Tweens stop before the cells are recycled, or they would go on moving cells that may be
        // in use elsewhere.
        _cells.ForEach(static cell => Tween.Stop(cell.Node));
        NormalItem.Recycle(_cells);
    }
}
