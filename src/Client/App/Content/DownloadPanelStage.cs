using Orrin.Client.Resources;

namespace Orrin.Client.App;

/// <summary>Content for the next fifty levels can be downloaded, and the player is on mobile data.</summary>
public sealed class DownloadPanelStage : PanelStage
{
    private const int Levels = 50;

    protected override void Open()
    {
        var list = BundleManager.mResourceVersionList!;
        list.Add(new("coast", "", int.MaxValue, 48 << 20, 0, DLCManager.localDLCLevel + Levels));
        list.dlcLevels.Add(list.maxDLCLevel = DLCManager.localDLCLevel + Levels);
        new Node("downloads").AddComponent<MobileData>().Node.AddComponent<DLCManager>().StartDownload(DLCManager.localDLCLevel);
    }

    /// <summary>Lasts as long as the stage.</summary>
    private sealed class MobileData : Component
    {
        protected override void OnCreated() => PlatformUtils.device = new MeteredDevice();

        protected override void OnDestroyed() => PlatformUtils.device = new();
    }

    private sealed class MeteredDevice : DesktopDevice
    {
        public override NetworkReachability Network => NetworkReachability.ReachableViaCarrierDataNetwork;
    }
}
