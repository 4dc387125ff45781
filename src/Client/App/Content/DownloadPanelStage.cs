using Orrin.Client.Resources;
using Orrin.Client.Ui;
using Orrin.Engine;

namespace Orrin.Client.App;

/// <summary>Content for players from level 50 on waits in the asset store.</summary>
public sealed class DownloadPanelStage : PanelStage
{
    private const int Level = 50;

    protected override void Open()
    {
        var list = BundleManager.mResourceVersionList!;
        list.Add(new("coast", "", int.MaxValue, 48 << 20, 0, Level));
        list.dlcLevels.Add(Level);
        list.maxDLCLevel = Level;
        new Node("downloads").AddComponent<DLCManager>();
    }
}
