/*
 * Tests the auction house mostly from the client's side: a request is sent, and the answer is
 * picked from the messages recorded in _auction. Where a test needs a situation that requests
 * can't bring about quickly, Change and Read work on the server's own player, and Market is called
 * directly. Time is moved by the "time" command or AdvanceTo, because travellers and the house act
 * as the day goes on. Quill and Rook are other roles of the world who sell or buy.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Trade;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmAuctionResult;
using static Orrin.Data.Protocol.MessageDefine.SC_AUCTION;

namespace Orrin.LocalServer.Tests;

/// <summary>The auction house: offers, purchases, profits, and unsold items.</summary>
public sealed class AuctionTests : ServerFixture
{
    private const string Ore = "Item2020001";

    private readonly ServerMessages _auction;

    public AuctionTests()
    {
        // Recording begins before any request, so no answer is missed.
        _auction = Receive(CallbackDefine.SERVER_CUSTOMMSG_AUCTION);
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            // Enough for offers of up to ten pieces. Tests that sell more add their own.
            Bag.Add(player, Ore, 10);
        });
    }

    [Fact]
    public void SellersGetNineTenthsOfThePrice()
    {
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, PutOn(1, 5));
        // One stall holds one offer, so the second is refused although ore is left.
        Assert.Equal(EM_AUCTION_RESULT_STALL_USED, PutOn(1, 1));
        Offer offer = Read(static player => Market.Offers(player.World).Single(offer => offer.Seller == player.Uid));

        // Players can't buy their own offers.
        Assert.Equal(EM_AUCTION_RESULT_ITEM_CANT_TRANS, GetResult(CS_AUCTION.SM_CS_AUCTION_BUY, offer.Id, 1));
        int profit = Read(static player => player.Get(ObjPropDefine.PropAuctionProfit, 0));
        // Quill buys the whole offer, which the expected profit of all five pieces below relies
        // on.
        Execute("ask \"Quill\" buy");
        // Multiplied before it is divided, so that only the total is rounded down and not the
        // share of each piece.
        Assert.Equal(profit + (offer.Price * 5 * 9 / 10), Read(static player => player.Get(ObjPropDefine.PropAuctionProfit, 0)));

        // Clients show the payout themselves. A notice of the server would show it twice.
        List<string> notices = ReceiveNotices();
        SendRequest(CS_AUCTION.SM_CS_AUCTION_PICK_UP_PROFIT);

        // The stall is free again.
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, PutOn(1, 1));
        // SendRequest doesn't wait for the pick-up, but PutOn waits for its own answer. Reading
        // the profit only after that gives the server time to pay out.
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.PropAuctionProfit, 0)));
        Assert.DoesNotContain("sys_add_silver", notices);
    }

    /// <summary>The fee of a single piece isn't a whole number. VIPs pay a smaller fee.</summary>
    [Theory]
    [InlineData(0, 5 * 7 * 90 / 100)]
    [InlineData(4, 5 * 7 * 94 / 100)]
    public void SellingOneByOneBringsAsMuchAsAllAtOnce(int vip, int share)
    {
        const string jewel = "Jewel20101";
        Change(player =>
        {
            // Set before the sale: the expected share rises from 90 to 94 percent for level 4.
            player.Set(ObjPropDefine.PropVipLevel, vip);
            Offer offer = Market.Add(player.World, player, 1, Market.RowOf(player.World, jewel, 1)!, jewel, "", 5);
            // Five pieces at 7 make 35, and 90 percent of that is 31 after rounding down. Rounding
            // each sale on its own would give 5 * 6 = 30, so the market has to work from the total
            // sold so far.
            for (int sold = 0; sold < 5; sold++)
                Market.Buy(player.World.Role("Quill")!, offer, 1);
        });
        Assert.Equal(share, Read(static player => player.Get(ObjPropDefine.PropAuctionProfit, 0)));
    }

    [Fact]
    public void TravellersBuyRemainingItemsTheNextMorning()
    {
        // With the ten from the constructor there are 40 pieces, enough for both offers of 16.
        Change(static player => Bag.Add(player, Ore, 30));
        Execute("time 1:00");
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, PutOn(1, 16));
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, PutOn(2, 16));
        Execute("time 23:59");
        // By the end of the day the travellers have bought one offer completely but not the other.
        // The rest is bought early on the following day.
        Assert.Single(UnsoldOffers());
        Execute("time 0:59");
        Assert.Empty(UnsoldOffers());
        // This profit is what the house pays for unsold items. Zero shows that the travellers
        // bought everything before the house stepped in.
        Assert.Equal(0, Read(static player => player.Get(ObjPropDefine.PropAuctionBingdingProfit, 0)));

        Offer[] UnsoldOffers() => Read(static player => Market.Offers(player.World)
            .Where(offer => offer.Seller == player.Uid && offer.Sold < offer.Total).ToArray());
    }

    /// <summary>The ore uses up the sum that travellers spend per day. Of the four spears, the player has forged two.</summary>
    [Fact]
    public void TravellersAlsoBuyAsManyRarePiecesAsThePlayerHasForged()
    {
        const string drawing = "Item2030130", spear = "Equip1130001";
        Execute("level 20");
        Execute("time 1:00");
        Change(static player =>
        {
            // Material for two spears, together with the currency Smelt that forging uses up.
            foreach (string item in (string[])[drawing, Ore, "Item2020002"])
                Bag.Add(player, item, 100);
            Purse.Gain(player, 1000, Currency.Smelt);
            for (int found = 0; found < 2; found++)
                Bag.Add(player, spear, 1, 4);
        });
        for (int forged = 0; forged < 2; forged++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_FORGING, 1, drawing);
        // Placed first and in a quantity that takes the travellers' whole daily sum, so spears
        // sold later can't come from that sum.
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, PutOn(1, 20));
        Execute("time 2:00");
        string[] spears = Read(static player => player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
            .Where(static item => EquipClientData.WithoutQuality(Bag.IdOf(item)) == spear)
            .Select(static item => item.Get("UniqueID", "")).ToArray());
        // Two found and two forged. This also catches a forging that failed, which would otherwise
        // show up only as a wrong number of sales.
        Assert.Equal(4, spears.Length);
        foreach (var (index, piece) in spears.Index())
            Assert.Equal(EM_AUCTION_RESULT_SUCCEED, GetResult(CS_AUCTION.SM_CS_AUCTION_PUTON, index + 2, piece, 70, 1));
        Execute("time 23:00");
        // Two of four spears are left, as many as were found. The ore must be sold too, or its
        // price would be a third entry.
        Assert.Equal([70, 70], Read(static player => Market.Offers(player.World)
            .Where(offer => offer.Seller == player.Uid && offer.Sold < offer.Total).Select(static offer => offer.Price).ToArray()));
    }

    [Fact]
    public void EndingAnOfferReturnsTheRemainingItems()
    {
        int ore = Read(static player => Bag.CountOf(player, Ore));
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, PutOn(1, 5));
        // Quill takes two of the five directly from the market. The other three have to return,
        // which leaves the bag two short of where it began.
        Change(static player => Market.Buy(
            player.World.Role("Quill")!, Market.Offers(player.World).Single(offer => offer.Seller == player.Uid), 2));
        // The 1 is the stall, not the id of the offer.
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, GetResult(CS_AUCTION.SM_CS_AUCTION_PUTOUT, 1));
        Assert.Equal(ore - 2, Read(static player => Bag.CountOf(player, Ore)));
    }

    [Fact]
    public void BoughtItemsGoToTheTemporaryBagWhenTheBagIsFull()
    {
        const string pearl = "Item2020003";
        Offer offer = Read(static player =>
        {
            // Plenty of gold, so the purchase can't fail for lack of money.
            Purse.Change(player, Currency.Gold, 100_000);
            // Adds weapons until the bag refuses one. The body is empty because the condition does
            // the work.
            while (Bag.Add(player, "Equip1120001", 1))
            {
            }
            return Market.Add(player.World, player.World.Role("Quill")!, 2, Market.RowOf(player.World, pearl, 2)!, pearl, "", 2);
        });
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, GetResult(CS_AUCTION.SM_CS_AUCTION_BUY, offer.Id, 2));
        Assert.Equal(2, Read(static player =>
            player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX).Items
                .Where(static item => Bag.IdOf(item) == pearl).Sum(Bag.AmountOf)));
    }

    [Fact]
    public void OffersOfDeletedRolesAreKeptButNotSold()
    {
        Offer offer = Read(static player =>
        {
            Offer offer = Market.Add(player.World, player.World.Role("Quill")!, 2, Market.RowOf(player.World, Ore, 1)!, Ore, "", 4);
            // Deleted after the offer was made: the offer itself is in order, and only its seller
            // is gone.
            player.World.Role("Quill")!.IsDeleted = true;
            // With this gold the refusal can only be due to the deleted seller, not to the price.
            Purse.Change(player, Currency.Gold, 100_000);
            return offer;
        });
        Assert.Equal(EM_AUCTION_RESULT_LACK_ITEM, GetResult(CS_AUCTION.SM_CS_AUCTION_BUY, offer.Id, 1));
        // Two days are enough for an ordinary offer to end, as other tests show, but this one must
        // remain in the market.
        Change(static player => player.World.AdvanceTo(player.World.Now.AddDays(2)));
        Assert.True(Read(player => Market.Offers(player.World).Contains(offer)));
    }

    /// <summary>
    /// The first three cases have a stall that doesn't exist, the next two a price other than that
    /// of the market's row, even by 1, and the last three a count of zero, below zero or far beyond
    /// what the bag holds.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(-1, 0, 1)]
    [InlineData(2_000_000_000, 0, 1)]
    [InlineData(1, 1, 1)]
    [InlineData(1, -5, 1)]
    [InlineData(1, 0, 0)]
    [InlineData(1, 0, -1)]
    [InlineData(1, 0, 2_000_000_000)]
    public void InvalidOffersAreRefused(int stall, int morePrice, int count)
    {
        int ore = Read(static player => Bag.CountOf(player, Ore));
        Assert.NotEqual(EM_AUCTION_RESULT_SUCCEED, PutOn(stall, count, morePrice));
        // Besides the refusal itself, nothing may be left behind: no offer on a stall, and no ore
        // taken from the bag.
        Assert.Empty(Read(static player => Market.Offers(player.World).Where(offer => offer.Seller == player.Uid).ToArray()));
        Assert.Equal(ore, Read(static player => Bag.CountOf(player, Ore)));
    }

    [Fact]
    public void TheHouseBuysUnsoldCommonItemsForHalfThePrice()
    {
        Change(static player =>
        {
            var row = Market.RowOf(player.World, Ore, 1)!;
            Market.Add(player.World, player, 3, row, Ore, "", 4);
            // Goes past the end of the offer, which is when the house settles what wasn't sold.
            player.World.AdvanceTo(player.World.Now.AddDays(2));
        });
        // Half of the full price of the four pieces, credited to a profit separate from that of
        // sales to players.
        Assert.Equal(Read(static player => Market.RowOf(player.World, Ore, 1)!.Price * 4 / 2),
            Read(static player => player.Get(ObjPropDefine.PropAuctionBingdingProfit, 0)));
        long gold = Read(static player => Purse.BalanceOf(player, Currency.BindGold));
        SendRequest(CS_AUCTION.SM_CS_AUCTION_PICK_UP_PROFIT);
        SendRequest(CS_AUCTION.SM_CS_AUCTION_PICK_UP_PROFIT);
        // The requests above aren't waited for, so this waits until the credit is used up before
        // the balance is compared. It is paid in BindGold.
        WaitUntil(() => Read(static player => player.Get(ObjPropDefine.PropAuctionBingdingProfit, 0)) == 0);
        Assert.True(Read(static player => Purse.BalanceOf(player, Currency.BindGold)) > gold);
    }

    [Fact]
    public void UnsoldRareItemsWaitForTheirOwner()
    {
        Offer offer = Read(static player =>
        {
            // The row is looked up by the plain id and quality 4, while the offered id carries
            // that quality in its third digit from the end.
            Offer offer = Market.Add(player.World, player, 1, Market.RowOf(player.World, "Equip1120001", 4)!, "Equip1120401", "", 1);
            player.World.AdvanceTo(player.World.Now.AddDays(2));
            return offer;
        });
        long silver = Read(static player => Purse.BalanceOf(player, Currency.TradeSilver));
        // An offer of this quality stays on its stall after it ends and can be put on again. The
        // second try is refused, because the offer is running by then.
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, GetResult(CS_AUCTION.SM_CS_AUCTION_REPUTON, 1));
        Assert.NotEqual(EM_AUCTION_RESULT_SUCCEED, GetResult(CS_AUCTION.SM_CS_AUCTION_REPUTON, 1));
        // The fee of 20 is taken once, so the refused request costs nothing.
        Assert.Equal(silver - 20, Read(static player => Purse.BalanceOf(player, Currency.TradeSilver)));
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, GetResult(CS_AUCTION.SM_CS_AUCTION_PUTOUT, 1));
        // The weapon is back in the bag and the house has paid nothing for it, unlike for common
        // items.
        Assert.Equal((1, 0), Read(player => (Bag.CountOf(player, offer.Item), player.Get(ObjPropDefine.PropAuctionBingdingProfit, 0))));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void FavouritesThatAreSoldOrEndDisappear(bool isSold)
    {
        Offer offer = Read(static player => Market.Add(player.World, player.World.Role("Quill")!, 2,
            Market.RowOf(player.World, "Equip1120001", 4)!, "Equip1120401", "", 1));
        SendRequest(CS_AUCTION.SM_CS_AUCTION_FAVORITE, offer.Id);
        // Moves the clock to the beginning of the offer, as the list of favourites should count it
        // from then on.
        Change(player => player.World.AdvanceTo(DateTimeOffset.FromUnixTimeSeconds(offer.From)));
        WaitUntil(() => CountFavourites() == 1);
        Change(player =>
        {
            // Both ways out of the market are covered: Rook buys the only piece, or the time of
            // the offer runs out.
            if (isSold)
                Market.Buy(player.World.Role("Rook")!, offer, 1);
            else
                player.World.AdvanceTo(DateTimeOffset.FromUnixTimeSeconds(offer.Until));
        });
        WaitUntil(() => CountFavourites() == 0);

        // Yields -1 as long as no count has arrived. With 0 instead, the wait for an empty list
        // couldn't tell missing news from an emptied list.
        int CountFavourites() =>
            _auction.Has(SM_SC_AUCTION_PRE_FAVORITE_DATA) ? _auction.Last<int>(SM_SC_AUCTION_PRE_FAVORITE_DATA) : -1;
    }

    [Fact]
    public void EquipmentKeepsItsAttributesWhenSent()
    {
        string[] differences = Read(static player =>
        {
            Bag.Add(player, "Equip1120001", 1, 4);
            // Quality changes the id, so the piece is found by the first nine characters,
            // "Equip1120", and its colour level.
            Item piece = player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items.Single(static item =>
                Bag.IdOf(item).StartsWith("Equip1120001"[..9], System.StringComparison.Ordinal) && item.Get("ColorLevel", 0) == 4);
            piece.Set("EquipStarLevel", 3);
            string package = Parcel.Pack(piece), id = Bag.IdOf(piece);
            // The original has to go before the package is opened. Otherwise the search below
            // could find it instead of the unpacked piece, and Single would fail on two.
            Bag.TakeFromStack(piece, 1);
            Parcel.Unpack(player, id, 1, package);
            Item received = player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
                .Single(item => Bag.IdOf(item) == id && item.Get("EquipStarLevel", 0) == 3);
            // Packing again compares all packed attributes at once. If they differ, both packages
            // are returned, so that the failed assertion prints them.
            return Parcel.Pack(received) == package ? [] : new[] { package, Parcel.Pack(received) };
        });
        Assert.Empty(differences);
    }

    [Fact]
    public void EquipmentKeepsItsAttributesInLetters()
    {
        Change(static player =>
        {
            // The package gives the offered piece its own attributes. Three stars let it be
            // recognised later.
            Market.Add(player.World, player, 1, Market.RowOf(player.World, "Equip1120001", 4)!,
                "Equip1120401", "{\"props\":{\"ColorLevel\":4,\"AddPackageModify\":\"220:61\",\"EquipStarLevel\":3}}", 1);
            // Fills the bag, and the loop below does the same with the temporary one, so that a
            // returned item fits into neither.
            while (Parcel.Unpack(player, "Equip1120001", 1, ""))
            {
            }
            Container temporaryBag = player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX);
            while (temporaryBag.FreeSlot() > 0)
                temporaryBag.Put(temporaryBag.FreeSlot(), Bag.NewItemProperties("Item2040001", 999, 0));
        });
        // Ending the offer succeeds even without room. The stars are in neither bag, as the piece
        // now waits in a letter.
        Assert.Equal(EM_AUCTION_RESULT_SUCCEED, GetResult(CS_AUCTION.SM_CS_AUCTION_PUTOUT, 1));
        Assert.Equal(0, Stars());
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        // Picking up with full bags must leave the piece in its letter and not lose it.
        Assert.Equal(0, Stars());

        // The player's first letters contain a weapon, which needs room, too.
        Change(static player =>
        {
            // Copied to an array first, because taking items out changes the collection that is
            // being read.
            foreach (Item item in player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
                .Where(static item => Bag.IdOf(item) == "Equip1120001").Take(3).ToArray())
                Bag.TakeFromStack(item, 1);
        });
        // Begins to record only now, so the last answer belongs to the second pick-up and not to
        // the one that found no room.
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        Assert.Equal(3, Stars());
        // The entry carries the id, colour level, modifier and stars from the package, so clients
        // can show the piece as it is.
        Assert.Contains("Equip1120401|4|220:61||3", letters.Last<string[]>(MailMsg.MAIL_SUB_MSG_PICK_ALL));

        // Adds up the stars in both bags. The filling has none, so the sum is 3 if the piece has
        // arrived and 0 if not.
        int Stars() =>
            Read(static player => new[] { DataViewRecordNameDefine.VIEWPORT_ITEM_BOX, DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX }
                .SelectMany(view => player.Container(view).Items).Sum(static item => item.Get("EquipStarLevel", 0)));
    }

    /// <summary>
    /// Offers ore from the first stack in the bag, at the market's price unless morePrice shifts
    /// it, and returns the server's answer. The bag must contain ore, or First throws.
    /// </summary>
    private EmAuctionResult PutOn(int stall, int count, int morePrice = 0)
    {
        var (uid, price) = Read(static player => (player.Container(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX).Items
            .First(static item => Bag.IdOf(item) == Ore).Get("UniqueID", ""), Market.RowOf(player.World, Ore, 1)!.Price));
        return GetResult(CS_AUCTION.SM_CS_AUCTION_PUTON, stall, uid, price + morePrice, count);
    }

    /// <summary>
    /// The number of the request comes first, followed by its values in the order the server reads
    /// them.
    /// </summary>
    private void SendRequest(CS_AUCTION request, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_AUCTION, [(int)request, .. values]);

    /// <summary>
    /// Sends a request and waits for the kind of answer that belongs to it. Putting on and putting
    /// on again share one kind, which is the default; a request with another answer needs its own
    /// case, or the wait is in vain.
    /// </summary>
    private EmAuctionResult GetResult(CS_AUCTION request, params object[] values)
    {
        SC_AUCTION answer = request switch
        {
            CS_AUCTION.SM_CS_AUCTION_BUY => SM_SC_AUCTION_BUY_RESULT,
            CS_AUCTION.SM_CS_AUCTION_PUTOUT => SM_SC_AUCTION_PUTOUT_RESULT,
            _ => SM_SC_AUCTION_PUTON_RESULT
        };
        // Cleared before sending. An older answer of the same kind would end the wait at once, and
        // clearing afterwards could remove the new one.
        _auction.Clear();
        SendRequest(request, values);
        WaitUntil(() => _auction.Has(answer));
        return _auction.Last<EmAuctionResult>(answer);
    }
}
