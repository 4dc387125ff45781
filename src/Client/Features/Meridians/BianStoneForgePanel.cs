/*
 * Shows the acupoints as a grid of copied nodes beside an embedded AcupointPart, which opens on
 * the feeding page for an acupoint that holds a stone. Opening the window picks the first stone in
 * the data view. Changes to the stones in that view repaint the grid first, then the part if it is
 * open.
 */
namespace Orrin.Client.Features;

/// <summary>All acupoints, with the details of the selected one and its stone.</summary>
public sealed class BianStoneForgePanel : PanelLogic
{
    private const int FeedTab = 1;

    private NodeCopies _acupoints = null!;
    private AcupointPart _part = null!;

    private static MeridianDataView Stones => Instance.Get<MeridianDataView>()!;

    protected override void OnInit()
    {
        BindButton(Need<Button>("ClosedBtn"), HideSelf);
        BindButton(Need<Button>("btnHelp"),
            static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("StoneForgeHelp")));
        _acupoints = new(Need("bianstonePrefab"), Need("Acupoints"));
        _part = Need("AcupointPanel").GetOrAddComponent<AcupointPart>();
        _part.Init();
        Stones.meridianItemAdd.Add(this, Repaint);
        Stones.meridianItemChanged.Add(this, Repaint);
        Stones.meridianItemRemove.Add(this, Repaint);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        ShowStones();
        if (Stones.meridianPosItemDic.Values.FirstOrDefault() is { } first
            && ObjectManager.mRole?.Get<Meridians>().GetAcupointInfo(first.pos) is { } acupoint)
            Choose(acupoint);
        else
            _part.Hide();
        // Read after the choice above, because Choose opens the part and the other branch hides
        // it.
        Need("Nothing").Active = !_part.IsOpened;
    }

    protected override void OnHide() => _part.Hide();

    protected override void OnClose(bool forceClose) => _part.Hide();

    private void Choose(Meridian acupoint)
    {
        if (!Stones.meridianPosItemDic.ContainsKey(acupoint.pos))
        {
            ShowTipText(ObjectManager.mRole!.Get<Meridians>().IsOpen(acupoint) ? "MeridianHaveNoBianStone" : "AcupointNotOpen");
            return;
        }
        // The stone check above matters here: the feeding page refuses to open for an acupoint
        // without a stone.
        _part.Show(acupoint, FeedTab);
        foreach (AcupointItem item in _acupoints.All.Select(static node => node.GetComponent<AcupointItem>()!))
            item.IsChosen = item.Acupoint == acupoint;
    }

    public override void Paint()
    {
        ShowStones();
        if (_part.IsOpened)
            _part.Paint();
    }

    private void ShowStones()
    {
        if (ObjectManager.mRole?.Get<Meridians>() is not { } meridians)
            return;
        // Joins the acupoints of types 0 to Types - 1 into one list. This runs on each repaint, so
        // a node may already have its AcupointItem; the handler is assigned again with it.
        _acupoints.Show([.. Enumerable.Range(0, Meridians.Types).SelectMany(meridians.GetMeridianList)], (node, acupoint) =>
        {
            var item = node.GetOrAddComponent<AcupointItem>();
            item.Init();
            item.Clicked = Choose;
            item.Open(acupoint.type, acupoint.index);
        });
    }
}
