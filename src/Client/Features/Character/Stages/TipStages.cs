namespace Orrin.Client.Features.Character.Stages;

/// <summary>A better piece out of the bag beside the worn one.</summary>
public sealed class EquipTipStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        ShowTip.ShowItemTip(Instance.Get<PackageDataView>()!.mPackItems[1].itemInfo,
            ShowTip.OpenType.Package, 1, setLeft: false, showBG: true);
    }
}

/// <summary>A potion out of the bag.</summary>
public sealed class ItemTipStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        ShowTip.ShowItemTip(Instance.Get<PackageDataView>()!.mPackItems[4].itemInfo,
            ShowTip.OpenType.Package, 4, setLeft: false, showBG: true);
    }
}

/// <summary>A soul, with a long name and what it grants.</summary>
public sealed class SoulTipStage : PanelStage
{
    protected override void Open()
    {
        SampleBag.Enter();
        UIManager.CreatePanel<ItemTipPanel>(tip => tip.RefreshTipPanel(UtilsProp.GetItemInfo("Soul1101", 0)!));
    }
}

/// <summary>What somebody lacks, and where it comes from.</summary>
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
