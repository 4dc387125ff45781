using Orrin.Client.App;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>A device whose network and disk a test decides, and whose browser only notes its pages.</summary>
internal sealed class PlayedDevice : DesktopDevice
{
    public NetworkReachability Kind { get; set; } = NetworkReachability.ReachableViaLocalAreaNetwork;

    public long Room { get; set; } = long.MaxValue;

    public List<string> Pages { get; } = [];

    public override NetworkReachability Network => Kind;

    public override long FreeStorage => Room;

    public override bool Browse(Uri page)
    {
        Pages.Add(page.AbsoluteUri);
        return true;
    }
}
