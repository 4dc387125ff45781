/*
 * Shows one exchange as cells for its prices and awards. Opening the row creates the cells and
 * then calls RefreshItem, which updates the counts and enables the button only if every price is
 * covered. A click sends the ID of the exchange, and closing the row gives the cells back.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Shop;

/// <summary>
/// A row that shows an exchange: what it costs and what the player gets. A click on a missing item shows where to get it.
/// </summary>
[Layout("ItemChangePanel/Root/Panel/Scroll View/Viewport/Content/ExChangeItem")]
public sealed class ExChangeItem : SubPanelLogic
{
    private readonly List<NormalItem> _prices = [];
    private readonly List<NormalItem> _awards = [];
    /// <summary>
    /// The click reads this field when it happens, so it sends the exchange that was opened last.
    /// </summary>
    private ExchangeTpl _exchange = new();

    /// <summary>Updates how much the player has.</summary>
    /// <param name="itemId">Only updates this item, unless <paramref name="all"/> is true.</param>
    public void RefreshItem(string? itemId, bool all)
    {
        foreach (NormalItem price in _prices.Where(price => all || price.param.itemInfo?.strID == itemId))
        {
            price.SetNeedCount();
            price.RefreshLink(HasEnough(price));
        }
        // Checks all prices, even if only one item was updated. With 3 of one item and 2 of
        // another needed, owning 5 and 1 keeps the button disabled. A row without prices is
        // enabled.
        Need<Button>("State/GetBtn").Usable = _prices.TrueForAll(HasEnough);
    }

    protected override void OnInit() => BindButton(
        Need<Button>("State/GetBtn"), () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_ACTIVITY,
            CSMsgExchange.NET_MSG_CS_EXCHANGE_ITEM_REQ, _exchange.ID), coolTime: 0.5f);

    protected override void OnOpen(params object?[] args)
    {
        // Anything but a single ExchangeTpl leaves the row without new cells.
        if (args is not [ExchangeTpl exchange])
            return;
        _exchange = exchange;
        foreach (PackDataViewBaseItem price in AwardManager.ConvertToList(exchange.ExchangeItems, bSort: false))
        {
            var cell = UIManager.LoadCommonUIs<NormalItem>(PoolManagerUtils.PoolKey.Prefab_NormalItem);
            cell.OrNull()?.Open(
                new NormalItem.NormalItemParam { itemInfo = price.itemInfo, needCount = price.StackNumber, showLink = true });
            Add(_prices, cell, Need("Items"));
        }
        foreach (PackDataViewBaseItem award in AwardManager.ConvertToList(exchange.Awards, bSort: false))
            Add(_awards, UIManager.CreateNormalItem(award.itemInfo, award.StackNumber, tip: true), Need("Award"));
        // Has to follow the loops, because it works on the price cells that they added.
        RefreshItem(null, all: true);
    }

    protected override void OnClose()
    {
        NormalItem.Recycle(_prices);
        NormalItem.Recycle(_awards);
    }

    /// <summary>
    /// Needs a cell whose itemInfo is set.
    /// </summary>
    private static bool HasEnough(NormalItem price) =>
        Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(price.param.itemInfo!.strID) >= price.param.needCount;

    private static void Add(List<NormalItem> cells, NormalItem? cell, Node parent)
    {
        // A cell that could not be created is left out, so the lists contain no null and the other
        // methods need no check.
        if (cell == null)
            return;
        cell.AddTo(parent);
        cells.Add(cell);
    }
}
