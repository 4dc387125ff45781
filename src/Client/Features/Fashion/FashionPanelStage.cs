/*
 * Puts wardrobe windows into a known state using sample data. Each stage enters a sample role
 * first, then adds the server rows or package items its window reads, and only then creates the
 * window. The rows have to match the column order that the record classes read by index.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;

namespace Orrin.Client.Features.Fashion;

/// <summary>The wardrobe's lists and buttons. With the role in the world: <c>./play --window FashionPanel</c>.</summary>
public sealed class FashionPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddRow(DataViewRecordNameDefine.FashionUnLockRecord, "Fashion001", 1, 0L, 0L);
        // Columns are id, type, buy time and duration in milliseconds. 200,000,000 ms is about
        // 55.6 hours from now, so this fashion is rented, while the 0 above makes Fashion001
        // permanent.
        SampleServer.AddRow(DataViewRecordNameDefine.FashionUnLockRecord, "Fashion002", 1, UtilTools.ServerNowTicks(), 200_000_000L);
        // Slot 1 wears the rented fashion, the same one whose entry is shown below.
        SampleServer.AddRow(DataViewRecordNameDefine.FashionRecord, 1, "Fashion002");
        SampleServer.AddItem<PackageDataView>(0, ("Config", "Item9190003"), ("Amount", 1));
        UIManager.CreatePanel<FashionPanel>(true, (int)FashionType.FASHION_TYPE_CLOTH);
        FinishLoading();
        UIManager.GetPanelScript<FashionPanel>()?.ShowEntry("Fashion002");
    }
}

/// <summary>The total bonus of all fashions and skins.</summary>
public sealed class SubFashionPropStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddRow(DataViewRecordNameDefine.FashionUnLockRecord, "Fashion002", 1, 0L, 0L);
        UIManager.CreatePanel<FashionPanel>(static window => window.OpenSubUI(FashionPanel.SubUIType.Prop));
    }
}

/// <summary>The price of a mount's skin that requires another one.</summary>
public sealed class SubMountSkinUnlockStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        SampleServer.AddItem<PackageDataView>(0, ("Config", "Item8860002"), ("Amount", 1));
        UIManager.CreatePanel<FashionPanel>(static window =>
            window.OpenSubUI(FashionPanel.SubUIType.MountBuy,
                TemplateManager.GetTemplateData<MountSkinUnlockData>()!.GetUnlockSkin("MountSkin005")));
    }
}
