namespace Orrin.Client.Features.Character;

/// <summary>Closes a window about something in the bag once that has left it: sold, used up, or taken by the server.</summary>
public sealed class BagItemWatch : Component
{
    private PanelLogic? _window;
    private string _uniqueId = "";
    private bool _isStale;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    internal void Watch(PanelLogic window, string uniqueId) => (_window, _uniqueId) = (window, uniqueId);

    protected override void OnCreated() => Items.Changed.Add(this, news => _isStale |= news.Type is UpdataType.REMOVE or UpdataType.DELETE);

    /// <summary>What moves leaves and comes again in the same frame.</summary>
    protected override void OnFrame()
    {
        if (!_isStale)
            return;
        _isStale = false;
        if (_uniqueId.Length > 0 && Items.GetPackItemByUID(_uniqueId) is null)
            UIManager.HidePanel(_window);
    }
}

/// <summary>The same in a word.</summary>
public static class BagItemWatchExtensions
{
    /// <summary>Closes the window when the item leaves the bag.</summary>
    public static void CloseWithout(this PanelLogic window, PackDataViewBaseItem item) =>
        window.Node.GetOrAddComponent<BagItemWatch>().Watch(window, item.uniqueId);
}
