/*
 * Lets the player browse, search, favourite and buy other players' offers. Choosing a tree entry
 * requests counts or favourites, and choosing a kind or searching requests a page of offers; the
 * answers come back through the events of Auctions and refill one shared list. The current query
 * decides which answers may fill that list, so it is set before each request. Clicking an offer
 * opens a dialog that works on the selected offer.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features;

/// <summary>
/// The offers of players: by class, by name, or the player's favourites. A row is a kind of item with its number of offers, or a single
/// offer.
/// </summary>
[Page(typeof(AuctionPanel), AuctionPanel.AuctionTab.Buy, "Auction_Buy", Order = 1, NodePath = "BuyModule",
    RedDot = Kind.AuctionBuyRedPointTipper)]
public sealed class AuctionBuyPage : Page
{
    private const int MaxSearchResults = 8;

    /// <summary>Entries of the tree that aren't classes.</summary>
    private static readonly (int First, int Second) s_all = (-2, 0), s_favourites = (-1, 0);

    private FoldingList<(int First, int Second)>? _tree;
    private QuantityPicker? _quantity;
    private NodeCopies? _searchResults;
    private CRoleObject? _role;
    /// <summary>
    /// Set before the request is sent, because the handlers compare it with the kind of answer they
    /// receive.
    /// </summary>
    private Query _query;
    /// <summary>
    /// Set whenever the purchase dialog opens. The dialog's buttons rely on it being there.
    /// </summary>
    private AuctionItem? _selected;

    /// <summary>The item that was searched for. Its offers come first on each page.</summary>
    private ItemInfo? _searchedItem;

    /// <summary>What the list shows.</summary>
    private enum Query
    {
        Kinds,
        Offers,
        Favourites,
    }

    /// <summary>
    /// Can only be used once OnRole has stored the role.
    /// </summary>
    private Auctions House => _role!.Get<Auctions>();

    /// <summary>The items in the auction house's table whose names contain the text, ignoring case; none for a blank text.</summary>
    public static List<ItemInfo> GetSearchResult(string text)
    {
        text = text.Trim();
        return text.Length == 0 ? [] :
        [
            .. from row in TemplateManager.GetTemplateData<AuctionItemData>()?.GetAll() ?? []
               let item = UtilsProp.GetItemInfo(row.itemId, row.itemColor)
               where item is not null && (TextManager.GetNameString(row.itemId) ?? "").Contains(text, StringComparison.OrdinalIgnoreCase)
               select item,
        ];
    }

    /// <summary>Lists the offers of an item's kind. On each page, those of the item itself come first.</summary>
    public void Search(ItemInfo item)
    {
        if (TemplateManager.GetTemplateData<AuctionItemData>()?.GetAuctionItemTpl(item) is not { } row)
            return;
        // Marks the class in the tree without running Choose, which would request counts and
        // forget the searched item. The tab's positions count from 0 and the tree's numbers from
        // 1, so position (0, 2) becomes entry (1, 3).
        if (TemplateManager.GetTemplateData<AuctionClientData>()?.GetTabBySign(row.TradeCate) is { } tab)
            _tree!.ChooseSilently((tab.first + 1, tab.second + 1));
        _searchedItem = item;
        // The same code at both ends asks for this one kind, starting from its first offer.
        ListOffers(0, row.TradeCate, row.TradeCate);
    }

    public void ShowFavourites() => _tree!.Choose(s_favourites);

    protected override void OnInit()
    {
        CreateRowPool<AuctionRow>(Need("AuctionItem"));
        _searchResults = new(Need("SearchResultObj"), Need("SearchScroll"));
        _quantity = Need("Num").GetOrAddComponent<QuantityPicker>();
        _quantity.Init(_ => { });
        _tree = new(this, Need<ScrollView>("Tabs"), Choose);
        // A main class has 0 as its second number, and its groups have their own IDs there. The
        // two special entries use negative first numbers to stay apart from the classes.
        _tree.Show([
            new(s_all, TextManager.GetUIString("Auction_All")), new(s_favourites, TextManager.GetUIString("Auction_Favourites")),
            .. (TemplateManager.GetTemplateData<AuctionClientData>()?.GetAll() ?? [])
                .Select(static row => new FoldingEntry<(int, int)>((row.ID, 0), TextManager.GetNameString(row.name) ?? "",
                    [.. row.fClassifys
                        .Select(group => new FoldingEntry<(int, int)>((row.ID, group.ID), TextManager.GetNameString(group.name) ?? ""))])),
        ]);
        var input = Need<InputField>("InputItemName");
        input.Submitted.Add(SearchInput);
        BindButton("SerachConfirm", () => SearchInput(input.Text));
        // Choosing the current entry again replaces the search results with that entry's normal
        // list.
        BindButton("ClearBtn", () =>
        {
            input.Text = "";
            CloseSearchResults();
            _tree.Choose(_tree.Chosen);
        });
        BindButton("CloseFound", CloseSearchResults, ButtonAniType.none);
        // Moves by a page within the range that was last requested. ShowOffers hides this button
        // on the first page, so the start doesn't fall below 0.
        BindButton("Back", () => ListOffers(House.LastList.First - Auctions.PageSize, House.LastList.From, House.LastList.To));
        BindButton("On", () => ListOffers(House.LastList.First + Auctions.PageSize, House.LastList.From, House.LastList.To));
        BindButton("BuyConfirmPopup", CloseDialog, ButtonAniType.none);
        BindButton("BuyCancel", CloseDialog);
        BindButton("BuyConfirm", Buy, coolTime: 0.5f);
        BindButton("FavConfirm", () => House.Favorite(_selected!.auctionID));
        BindButton("DelFacConfirm", () => House.DelFavorite(_selected!.auctionID));
    }

    protected override void OnRole(CRoleObject role)
    {
        _role = role;
        // The handlers are added before the requests below, so that no answer is missed.
        House.OffersReceived.Add(this, OnOffers);
        House.CountsReceived.Add(this, OnKinds);
        House.FavouritesChanged.Add(this, OnFavourites);
        House.Done.Add(this, OnDone);
        (Need("BuyConfirmPopup").Active, Need("CloseFound").Active) = (false, false);
        House.GetFav();
        // (0, 0) means that nothing has been chosen yet, as no entry of the tree uses it for a
        // special list. Otherwise the earlier choice is loaded again.
        _tree!.Choose(_tree.Chosen == default ? s_all : _tree.Chosen);
    }

    protected override void OnClose() => AwardCells.Recycle(Need("ItemPoint"));

    /// <summary>
    /// Null if the entry doesn't name a group, as for the list of all items. Callers take null to
    /// mean no restriction.
    /// </summary>
    private FClassify? ClassOf((int First, int Second) entry) =>
        TemplateManager.GetTemplateData<AuctionClientData>()?.GetTpl(entry.First)?.fClassifys.Find(group => group.ID == entry.Second);

    private void Choose((int First, int Second) entry)
    {
        _query = entry == s_favourites ? Query.Favourites : Query.Kinds;
        _searchedItem = null;
        // Empties the list at once. The blank text keeps the "no item" note hidden while the
        // answer is on its way.
        ShowList(0, "", static (_, _) => { });
        if (entry == s_favourites)
            House.GetFav();
        else if (ClassOf(entry) is { } group && AuctionCodes.RangeOf(group) is var (from, to))
            House.GetSumNumber(from, to);
        else
            House.GetSumNumberAll();
    }

    private void ListOffers(int first, long from, long to)
    {
        _query = Query.Offers;
        House.RequestList(first, from, to);
    }

    /// <summary>Ignores an answer that arrives after the player has switched to offers or favourites.</summary>
    private void OnKinds(List<(long Code, int Count)> kinds)
    {
        if (_query != Query.Kinds)
            return;
        var chosen = ClassOf(_tree!.Chosen);
        // Kinds without a known item or class are dropped. With a group chosen, only its own kinds
        // remain; without one, the group's name is put in front to tell the kinds apart. The
        // result is made into a list because the rows are filled later, by index.
        var rows = (from kind in kinds
            let item = UtilsProp.GetItemInfoByTradeCate(kind.Code)
            let tab = TemplateManager.GetTemplateData<AuctionClientData>()?.GetTabBySign(kind.Code)
            where item is not null && tab is not null
            let branch = tab.auctionData.fClassifys[tab.second]
            where chosen is null || chosen == branch
            orderby item.FID, item.SID
            select (kind.Code, kind.Count, Item: item,
                Name: $"{(chosen is null ? $"{TextManager.GetNameString(branch.name)} – " : "")}{AuctionCodes.NameOf(branch, kind.Code)}")).ToList();
        ShowList(rows.Count, "AuctionPanelNull", (cell, index) =>
        {
            var row = rows[index];
            cell.ShowKind(row.Item, row.Name, row.Count, () => ListOffers(0, row.Code, row.Code));
        });
    }

    private void OnOffers(List<AuctionItem> offers)
    {
        // Offers of the searched item get 0, the same item in another colour 1, and the rest 2.
        // The sort is stable, so offers of equal rank keep the server's order; without a search
        // all get 2 and nothing moves. Only the received page is sorted, not the whole result.
        if (_query == Query.Offers)
            ShowOffers([.. offers.OrderBy(offer => _searchedItem is null || offer.itemInfo?.strID != _searchedItem.strID ? 2
                : offer.itemInfo.iColorLevel != _searchedItem.iColorLevel ? 1
                : 0)]);
    }

    private void OnFavourites(Dictionary<long, AuctionItem> favourites)
    {
        // The dot is updated whatever the list shows. Other lists are only redrawn, so that their
        // rows pick up the new favourite marks without a new request.
        _tree!.SetDot(s_favourites, House.IsFavouriteForSale);
        if (_query == Query.Favourites)
            ShowOffers([.. favourites.Values]);
        else
            LoopScrollManager.RefreshData(Need<RecyclingList>("ResultScroll"));
    }

    private void ShowOffers(List<AuctionItem> offers)
    {
        // An empty page after the first means that the offers have run out, which needs a
        // different text from a search without any offers.
        ShowList(offers.Count,
            _query == Query.Favourites ? "AuctionPanelFavNull" : House.LastList.First > 0 ? "AuctionPanelEnd" : "AuctionPanelNull",
            (cell, index) => cell.ShowOffer(offers[index], House.favAuctionItems.ContainsKey(offers[index].auctionID),
                () => ShowBuyConfirm(offers[index])),
            keepsScrollPosition: _query == Query.Favourites);
        // Has to follow ShowList, which hides both buttons.
        bool isPaged = _query == Query.Offers;
        Need("Back").Active = isPaged && House.LastList.First > 0;
        // A full page is the only sign that more may follow. If the last page happens to be full,
        // the next one is empty and shows the end text.
        Need("On").Active = isPaged && offers.Count == Auctions.PageSize;
    }

    /// <param name="keepsScrollPosition">For favourites, whose list is shown again whenever one of them becomes available.</param>
    private void ShowList(int count, string emptyText, Action<AuctionRow, int> fill, bool keepsScrollPosition = false)
    {
        (Need("Back").Active, Need("On").Active) = (false, false);
        Need("NoItem").Active = count == 0 && emptyText.Length > 0;
        BindText(Need<Text>("NoItem"), emptyText);
        if (keepsScrollPosition)
            ShowRows(Need<RecyclingList>("ResultScroll"), count, fill);
        else
            ShowRowsFromStart(Need<RecyclingList>("ResultScroll"), count, fill);
    }

    private void ShowBuyConfirm(AuctionItem item)
    {
        _selected = item;
        // An offer on display can't be bought yet, so the dialog has the favourite buttons then,
        // and the quantity and buy button otherwise.
        bool isOnDisplay = item.canBuyTime > UtilTools.tick, isFavourite = House.favAuctionItems.ContainsKey(item.auctionID);
        Need("BuyConfirmPopup").Active = true;
        // The cell of the offer shown before has to go first, or the two would share the same
        // place.
        AwardCells.Recycle(Need("ItemPoint"));
        UIManager.CreateNormalItem(item.itemInfo, item.Left, item.ShowTip).OrNull()?.AddTo(Need("ItemPoint"));
        (Need<Text>("BuyItemName").Content, Need<Text>("BuyItemLevel").Content) = (item.Name, item.LevelNote);
        // The range has to be set before the choice, which preselects everything that is left.
        _quantity!.SetRange(1, item.Left);
        _quantity.Choose(item.Left);
        _quantity.SetPrices(Need("Cost"), (CapitalType.CAPITAL_Gold, item.price));
        (_quantity.Node.Active, Need("BuyConfirm").Active) = (!isOnDisplay, !isOnDisplay);
        (Need("FavConfirm").Active, Need("DelFacConfirm").Active) = (isOnDisplay && !isFavourite, isOnDisplay && isFavourite);
    }

    private void Buy()
    {
        // The cast comes before the multiplication, because a total can exceed an int: 2,000,000 ×
        // 2,000 is 4,000,000,000. The dialog stays open until the server's answer reaches OnDone.
        if (_role!.Get<Purse>().HaveEnoughMoney(CapitalType.CAPITAL_Gold,
            (long)_selected!.price * _quantity!.Value, jumpTo: true, showTip: true))
            House.Buy(_selected.auctionID, _quantity.Value);
    }

    private void OnDone(MessageDefine.SC_AUCTION subMessage) => CloseDialog();

    private void CloseDialog() => Need("BuyConfirmPopup").Active = false;

    private void CloseSearchResults() => Need("CloseFound").Active = false;

    private void SearchInput(string text)
    {
        var found = GetSearchResult(text);
        // The choice of results is only offered for two or more matches. A single match is
        // searched for directly, and none gives a tip that depends on whether the text was blank.
        Need("CloseFound").Active = found.Count > 1;
        if (found.Count == 0)
            ShowTipText(text.Trim().Length == 0 ? "AuctionPanel_SearchTextIsEmpty" : "AuctionPanel_SearchTip");
        else if (found is [var only])
            Search(only);
        // Shows no more than the first eight matches, in the order of the auction table.
        _searchResults!.Show([.. found.Take(MaxSearchResults)], (node, item) =>
        {
            node.Find("PropName")!.GetComponent<Text>()!.Content = UtilsProp.GetColorName(item);
            BindButton(node.GetComponent<Button>(), () =>
            {
                CloseSearchResults();
                Search(item);
            });
        });
    }
}

/// <summary>A kind of item, or a single offer.</summary>
[Layout("AuctionBuyPage/AuctionItem")]
public sealed class AuctionRow : SubPanelLogic
{
    public void ShowKind(AuctionItemTpl kind, string name, int offers, Action choose)
    {
        // Has to come first, because Show hides the parts that ShowKind and ShowOffer then turn
        // on.
        Show(UtilsProp.GetItemInfo(kind.itemId, kind.itemColor), 0, name, null, choose);
        Need("Num").Active = true;
        BindTextFormat(Need<Text>("Num"), "Auction_Offers", offers);
    }

    public void ShowOffer(AuctionItem item, bool isFavourite, Action choose)
    {
        Show(item.itemInfo, item.Left, $"{item.Name}  <size=14>{item.LevelNote}</size>", item.ShowTip, choose);
        Need("Money").Active = true;
        Need<Text>("MoneyText").Content = $"{item.price:N0}";
        Need("HasCollectedTip").Active = isFavourite;
        // Counts down while the offer is on display. After that only a favourite gets the "can
        // buy" text, and other offers keep the blank that Show has set.
        if (item.canBuyTime > UtilTools.tick)
            CountDown.Until(Need<Text>("Timer"), item.canBuyTime, TimeText);
        else if (isFavourite)
            Need<Text>("Timer").Content = TimeText(0);
    }

    private static string TimeText(int left) => left > 0
        ? UtilTools.FormatWith(TextManager.GetUIString("AuctionPanelInShow"), UtilTools.TimeFormatWithoutHour(left))
        : TextManager.GetUIString("AuctionPanelCanBuy");

    /// <summary>
    /// Resets everything that an earlier use of the row may have left, since pooled rows are filled
    /// again with other entries.
    /// </summary>
    private void Show(ItemInfo? item, int count, string name, Action? tip, Action choose)
    {
        Open();
        AwardCells.Recycle(Need("NormalItemRoot"));
        UIManager.CreateNormalItem(item, count, tip).OrNull()?.AddTo(Need("NormalItemRoot"));
        Need<Text>("Name").Content = name;
        // Stopped before the text is cleared, or a countdown from the row's earlier offer would
        // write into it again.
        CountDown.Stop(Need<Text>("Timer"));
        Need<Text>("Timer").Content = "";
        (Need("Num").Active, Need("Money").Active, Need("HasCollectedTip").Active) = (false, false, false);
        BindButton(Node.GetComponent<Button>(), choose, ButtonAniType.none);
    }
}
