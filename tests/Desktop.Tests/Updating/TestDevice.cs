using Orrin.Client.App;

namespace Orrin.Desktop.Tests.Updating;

/// <summary>A device whose network and free space the test sets, and whose browser only records its pages.</summary>
internal sealed class TestDevice : DesktopDevice
{
    public NetworkReachability NetworkKind { get; set; } = NetworkReachability.ReachableViaLocalAreaNetwork;

    public long FreeSpace { get; set; } = long.MaxValue;

    public List<string> OpenedPages { get; } = [];

    public override NetworkReachability Network => NetworkKind;

    public override long FreeStorage => FreeSpace;

    public override bool Browse(Uri page)
    {
        OpenedPages.Add(page.AbsoluteUri);
        return true;
    }
}
