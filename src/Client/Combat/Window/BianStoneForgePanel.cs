/*
 * Lists the player's acupoints as points of light and shows the chosen one in a side part. OnInit
 * prepares the part and listens for changes to stones, and OnOpen builds the nodes and chooses the
 * acupoint of the first stone. Later changes rebuild the nodes and redraw the part. Each node is
 * named after its acupoint's position, by which Choose finds the light to mark.
 */
using Orrin.Client.Features.Growth;
using Orrin.Client.Resources;

namespace Orrin.Client.Combat;

/// <summary>All stones in the player's acupoints, and what can be done with the one that he chooses: the way from the bag to feed them.</summary>
public sealed class BianStoneForgePanel : PanelLogic
{
    private const int Feeding = 1;

    private readonly List<Node> _nodes = [];
    private AcupointPart _part = null!;

    private static MeridianDataView Stones => Instance.Get<MeridianDataView>()!;

    protected override void OnInit()
    {
        BindButton(Need<Button>("ClosedBtn"), HideSelf);
        BindButton(Need<Button>("btnHelp"), static () => UIManager.CreatePanel<HelpPromotePanel>(static help => help.ShowHelp("StoneForgeHelp")));
        _part = Need("AcupointPanel").GetOrAddComponent<AcupointPart>();
        _part.Init();
        // Hiding the panel doesn't end these subscriptions, so OnStoneChanged has to check whether
        // it is shown.
        Stones.meridianItemAdd.Add(this, OnStoneChanged);
        Stones.meridianItemChanged.Add(this, OnStoneChanged);
        Stones.meridianItemRemove.Add(this, OnStoneChanged);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        ShowStones();
        // The nodes are built before this, because Choose marks one of their lights. With no stone
        // or no role the part is hidden, and the "Nothing" node takes its place.
        if (Stones.meridianPosItemDic.Values.FirstOrDefault() is { } first && ObjectManager.mRole?.Get<Meridians>().GetAcupointInfo(first.pos) is { } acupoint)
            Choose(acupoint);
        else
            _part.Hide();
        Need("Nothing").Active = !_part.IsOpened;
    }

    protected override void OnHide()
    {
        _part.Hide();
        Clear();
    }

    protected override void OnClose(bool forceClose) => OnHide();

    private void Choose(Meridian acupoint)
    {
        // An acupoint without a stone has nothing to feed. The player gets one of two messages,
        // depending on whether it is open, and the earlier choice stays.
        if (!Stones.meridianPosItemDic.ContainsKey(acupoint.pos))
        {
            Tell(ObjectManager.mRole!.Get<Meridians>().IsOpen(acupoint) ? "MeridianHaveNoBianStone" : "AcupointNotOpen");
            return;
        }
        _part.Show(acupoint, Feeding);
        foreach (Node node in _nodes)
            node.FindChild("light")!.GetComponent<LightPoint>()!.IsChosen = node.Name == $"{acupoint.pos}";
    }

    private void OnStoneChanged(MeridianItem stone)
    {
        // Changes can be skipped while hidden, since OnOpen builds the list anew.
        if (!IsShow())
            return;
        ShowStones();
        if (_part.IsOpened)
            _part.Redraw();
    }

    private void ShowStones()
    {
        Clear();
        for (int type = 0; type < Meridians.Types && ObjectManager.mRole is { } role; type++)
        {
            foreach (Meridian acupoint in role.Get<Meridians>().GetMeridianList(type))
                AddAcupoint(acupoint, role.Get<Meridians>().IsOpen(acupoint));
        }
    }

    private void AddAcupoint(Meridian acupoint, bool isOpen)
    {
        Node node = Need("bianstonePrefab").Copy(Need("Acupoints"));
        (node.Name, node.Active) = ($"{acupoint.pos}", true);
        _nodes.Add(node);
        MeridianItem? stone = Stones.meridianPosItemDic.GetValueOrDefault(acupoint.pos);
        LightPoint light = node.FindChild("light")!.GetComponent<LightPoint>()!;
        // A stone decides first: with one the light is Open. Without one it is Ready at an open
        // acupoint and Closed at the others.
        light.State = stone is not null ? LightPoint.PointState.Open : isOpen ? LightPoint.PointState.Ready : LightPoint.PointState.Closed;
        // A rebuild makes new copies, so the mark of the chosen acupoint has to be set again from
        // the part.
        light.IsChosen = _part.IsOpened && _part.Acupoint == acupoint;
        node.FindChild("GemIcon")!.Active = stone is not null;
        if (stone?.itemInfo is { } info)
            BindImage(node.FindChild("GemIcon")!.GetComponent<Image>(), ResourceDefine.IconItemPath + info.strPhoto);
        node.FindChild("bianLv")!.GetComponent<Text>()!.Content = stone is { totalLevel: > 0 } ? $"Lv.{stone.totalLevel}" : "";
        BindButton(node.FindChild("acupoint")!.GetComponent<Button>(), () => Choose(acupoint));
    }

    /// <summary>
    /// Destroys the copies and forgets them together, so that Choose doesn't search destroyed nodes
    /// and a rebuild doesn't list acupoints twice.
    /// </summary>
    private void Clear()
    {
        _nodes.ForEach(static node => node.Destroy());
        _nodes.Clear();
    }
}
