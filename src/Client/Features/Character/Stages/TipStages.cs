namespace Orrin.Client.Features.Character.Stages;

/// <summary>The tip of a piece of equipment in the bag, compared with the worn one.</summary>
public sealed class EquipTipStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        ShowTip.ShowItemTip(Instance.Get<PackageDataView>()!.mPackItems[1].itemInfo,
            ShowTip.OpenType.Package, 1, setLeft: false, showBG: true);
    }
}

/// <summary>The tip of a potion in the bag.</summary>
public sealed class ItemTipStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        ShowTip.ShowItemTip(Instance.Get<PackageDataView>()!.mPackItems[4].itemInfo,
            ShowTip.OpenType.Package, 4, setLeft: false, showBG: true);
    }
}

/// <summary>The tip of a soul with a long name and its attributes.</summary>
public sealed class SoulTipStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo("Soul1101", 0)!));
    }
}

/// <summary>The tip of an item that the player needs, with its sources.</summary>
public sealed class ItemSourceStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo("Item2010001", 0)!, withTip: true));
    }
}

public sealed class MUsePanelStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<MUsePanel>(window => window.SellItem(Instance.Get<PackageDataView>()!.mPackItems[4]));
    }
}
