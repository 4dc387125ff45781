/*
 * Fills a scrolling list with one row for each exchange offer of a single type and keeps the rows
 * in step with the bag. OnOpen copies a row node per offer into _rows, OnPackageUpdate refreshes
 * those rows, and OnClose closes and forgets them, so an update that arrives while the list is
 * empty refreshes nothing.
 */
using Orrin.Client.Features.Shop;

namespace Orrin.Client.Features.Character;

/// <summary>Exchanges items for others.</summary>
public sealed class ItemChangePanel : PanelLogic
{
    private const int ItemExchange = 2;
    private const string Rows = "Root/Panel/Scroll View/Viewport/Content";

    private readonly List<ExChangeItem> _rows = [];

    protected override void OnInit()
    {
        BindButton(Need<Button>("Root/BG/ClosedBtn"), HideSelf);
        Instance.Get<PackageDataView>()!.Changed.Add(this, OnPackageUpdate);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        foreach (ExchangeTpl exchange in TemplateManager.GetTemplateData<ExchangeData>()?.GetAll()
            .Where(row => row.Type == ItemExchange) ?? [])
        {
            ExChangeItem row = Need($"{Rows}/ExChangeItem").Copy(Need(Rows)).GetOrAddComponent<ExChangeItem>();
            row.Init();
            row.Open(exchange);
            _rows.Add(row);
        }
    }

    protected override void OnClose(bool forceClose)
    {
        _rows.ForEach(static row => row.Close());
        _rows.Clear();
    }

    private void OnPackageUpdate(BagChange news)
    {
        // The id stays null for any other kind of update and for a slot without a known item, and
        // null makes every row refresh.
        string? changed = news.Type == UpdataType.CHANAGE
            ? Instance.Get<PackageDataView>()!.GetPackItemByIndex(news.Index)?.itemInfo?.strID
            : null;
        foreach (ExChangeItem row in _rows)
            row.RefreshItem(changed, all: changed is null);
    }
}
