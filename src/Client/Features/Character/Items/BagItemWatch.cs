namespace Orrin.Client.Features.Character;

/// <summary>Closes an item's window once the item has left the bag.</summary>
public sealed class BagItemWatch : Component
{
    private PanelLogic? _window;
    private string _uniqueId = "";
    private bool _mustCheck;

    private static PackageDataView Items => Instance.Get<PackageDataView>()!;

    internal void Watch(PanelLogic window, string uniqueId) => (_window, _uniqueId) = (window, uniqueId);

    protected override void OnCreated() =>
        Items.Changed.Add(this, news => _mustCheck |= news.Type is UpdataType.REMOVE or UpdataType.DELETE);

    /// <summary>A moved item is removed and added again in the same frame.</summary>
    protected override void OnFrame()
    {
        if (!_mustCheck)
            return;
        _mustCheck = false;
        if (_uniqueId.Length > 0 && Items.GetPackItemByUID(_uniqueId) is null)
            UIManager.HidePanel(_window);
    }
}

public static class BagItemWatchExtensions
{
    public static void CloseWhenGone(this PanelLogic window, PackDataViewBaseItem item) =>
        window.Node.GetOrAddComponent<BagItemWatch>().Watch(window, item.uniqueId);
}
