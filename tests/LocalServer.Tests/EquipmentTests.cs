/*
 * Sends the requests of a client that improves, forges, smelts and buys equipment, and compares
 * the player's bag, purse and worn weapon before and after. Every test starts with the weapon that
 * the constructor puts into slot 1, and tests that need other attributes replace it with Wear.
 * Change prepares levels, money and materials directly, Send makes the request, and small readers
 * such as Count, Column and Refined fetch the result. Many requests are meant to be refused, which
 * shows in counts that stay the same. Where chance decides, the tests repeat the request or accept
 * a range.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Shops;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Equipment is improved, forged and smelted. Also the shops that sell materials for it.</summary>
public sealed class EquipmentTests : ServerFixture
{
    private const int EquipmentContainer = DataViewRecordNameDefine.RoleEquipDataViewId;
    private const int BagContainer = DataViewRecordNameDefine.VIEWPORT_ITEM_BOX;
    private const string Stone = "Item2010001";

    /// <summary>
    /// xUnit creates a new instance for each test, so they all begin with this weapon. Wear writes
    /// straight into the container, so the attributes are recalculated to include the weapon before
    /// a test compares them.
    /// </summary>
    public EquipmentTests()
    {
        Wear(1, "Equip1120201", 2);
        RecalculateAttributes();
    }

    [Fact]
    public void StrengtheningCostsStonesAndCopperUpToItsLimit()
    {
        int attack = Attack();
        (int stones, long copper) = (Read(player => Bag.CountOf(player, Stone)), Copper());
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, 0, 1);
        // One attempt gives one or two levels, depending on luck, but the price below is the same
        // for both.
        Assert.InRange(Level(1), 1, 2);
        Assert.Equal((stones - 1, copper - 100), (Read(player => Bag.CountOf(player, Stone)), Copper()));
        Assert.True(Attack() > attack);

        // Leaves exactly 1,000 copper for a request of several steps. It has to spend some of it
        // but must not push the balance below 0, hence the range up to 999.
        Change(player => Purse.Change(player, Currency.Copper, -Copper(player) + 1_000));
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, 1, 1);
        Assert.InRange(Copper(), 0, 999);

        // Supplies plenty of stones and copper, so that only the limit of the level can stop the
        // ten requests.
        Change(player =>
        {
            Purse.Change(player, Currency.Copper, 1_000_000);
            Bag.Add(player, Stone, 300);
        });
        for (int i = 0; i < 10; i++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, 1, 1);
        // The level ends at exactly 15, although luck can add more than one level per step.
        Assert.Equal(15, Level(1));
    }

    /// <summary>With luck, the player gains more than five levels for this price.</summary>
    [Fact]
    public void FiveStepsAtOnceCostTheShownPrice()
    {
        Change(static player =>
        {
            Purse.Change(player, Currency.Copper, 1_000_000);
            Bag.Add(player, Stone, 900);
        });
        // The shown price is the sum for the steps from level 1 to 5, so each round has to start
        // at level 0.
        long shownPrice = Read(
            static player => Enumerable.Range(1, 5).Sum(level => (long)player.World.Tables.Get<EquipStrengthenData>().Find(level)!.Money));
        int maxLevel = 0;
        // The gain is random. Forty rounds make it very likely that at least one exceeds five
        // levels, while the price is checked in every round.
        for (int i = 0; i < 40; i++)
        {
            // Sets the level in column 1 of the weapon's row back to 0. Otherwise the next five
            // steps would have other prices.
            Change(static player => player.Record(DataViewRecordNameDefine.EquStrengthenRecordId).Set(0, 1, 0));
            long copper = Copper();
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, 1, 1);
            Assert.Equal(shownPrice, copper - Copper());
            maxLevel = Math.Max(maxLevel, Level(1));
        }
        Assert.True(maxLevel > 5);
    }

    [Fact]
    public void GemsFitTheirSlotsAndAreReturned()
    {
        int gem = SlotOf("Jewel20101");
        // Refused at the starting level: the gem stays in the bag, so its slot number is still
        // valid for the requests below.
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 1, gem, 1, 1);
        Assert.Equal("", Column<string>(4));
        Change(player => player.Set(ObjPropDefine.PropLevel, 20));
        // The second hole is tried first and has to stay empty, because this gem doesn't fit
        // there. Columns 4 and 5 hold the gems of the two holes.
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 1, gem, 1, 2);
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 1, gem, 1, 1);
        Assert.Equal(("Jewel20101", "", 5), (Column<string>(4), Column<string>(5), Count("Jewel20101")));

        // Three gems are combined into one of the next level, which then replaces the gem in the slot.
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 3, 12, 1, 1, 11, 2, 0);
        // Two gems are too few, and nothing is made of them.
        Assert.Equal(0, Count("Jewel20102"));
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 3, 12, 1, 1, 11, 3, 0);
        // Three of the five gems became one, so two are left.
        Assert.Equal((1, 2), (Count("Jewel20102"), Count("Jewel20101")));
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 1, SlotOf("Jewel20102"), 1, 1);
        // The replaced gem goes back to the bag and raises the count from two to three.
        Assert.Equal(("Jewel20102", 3), (Column<string>(4), Count("Jewel20101")));
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 2, 1, 1);
        Assert.Equal(("", 1), (Column<string>(4), Count("Jewel20102")));
    }

    [Fact]
    public void SoulsAbsorbOthersRiseAndLearnSkills()
    {
        // Sent before the level is raised. The empty column after the change shows that this
        // request was refused.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 1, SlotOf("Soul1101"), 1);
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            Purse.Change(player, Currency.Copper, 1_000_000);
            Bag.Add(player, "Soul1101", 60);
            Bag.Add(player, "Item2040001", 20);
            Bag.Add(player, "Item2040002", 1);
            player.Record(DataViewRecordNameDefine.EquStrengthenRecordId).Set(0, 1, 5);
        });
        Assert.Equal("", Column<string>(2));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 1, SlotOf("Soul1101"), 1);
        // The bag held two souls before the 60 were added. One of the 62 is now in the weapon.
        Assert.Equal(("Soul1101", 61), (Column<string>(2), Count("Soul1101")));

        // The soul rises after 50 points, and again after 100 more: 15 souls of 10 points. The others aren't absorbed.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 3, 1, "Soul1101", 60);
        // Sixty souls are offered, but only 15 are taken: 61 - 15 = 46. The points in column 3 are
        // 0, because 150 points are exactly enough for both rises.
        Assert.Equal(("Soul1103", 0, 46), (Column<string>(2), Column<int>(3), Count("Soul1101")));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 6, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 5, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SOUL_INLAY, 6, 1);
        // Find gives a negative number if there is no such row. The skill is turned into 1 or 0 to
        // fit into the tuple.
        Assert.Equal(("Soul1201", "soul_weapon_2", 1, 0),
            (Column<string>(2), Read(player => player.Get(ObjPropDefine.PropSoulWeapon, "")),
                Read(player => player.Record("passive_skill_rec").Find(0, 2011) >= 0 ? 1 : 0), Count("Item2040002")));

        // Another slot is strengthened while the weapon isn't worn.
        const int freeSlot = 30;
        // The weapon is moved by messages and not by Wear, so that the server itself has to handle
        // taking it off and putting it on.
        int move = (int)MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM;
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, move, EquipmentContainer, 1, BagContainer, freeSlot);
        Change(player => player.Record(DataViewRecordNameDefine.EquStrengthenRecordId).Set(1, 1, 1));
        // The change to the other slot must not bring the property back, as it depends on the
        // weapon being worn.
        Assert.Equal("", Read(player => player.Get(ObjPropDefine.PropSoulWeapon, "")));
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, move, BagContainer, freeSlot, EquipmentContainer, 1);
        // The soul is stored with the slot, so it takes effect again as soon as the weapon
        // returns.
        Assert.Equal("soul_weapon_2", Read(player => player.Get(ObjPropDefine.PropSoulWeapon, "")));
    }

    [Fact]
    public void RefiningCostsNothingWhenItCannotImproveAnything()
    {
        const string pearl = "Item2020003";
        // The text lists the attributes as number and value, here three of them, so that the loop
        // below can lock every one.
        Wear(1, "Equip1120401", 4, "220:20,320:20,620:10");
        Change(static player =>
        {
            player.Set(ObjPropDefine.PropVipLevel, 8);
            Bag.Add(player, pearl, 90);
        });
        for (int property = 1; property <= 3; property++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_LOCK_Click, 1, property, 1);
        // Counted after the locks are set, so that only the refining itself can change the number.
        int pearls = Count(pearl);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, 1, 1);
        Assert.Equal(pearls, Count(pearl));
        // With the third attribute unlocked there is something to improve, and the same request
        // now costs pearls.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_LOCK_Click, 1, 3, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, 1, 1);
        Assert.True(Count(pearl) < pearls);

        // The only unlocked attribute can't rise any more.
        pearls = Count(pearl);
        Wear(1, "Equip1120401", 4, "220:20,320:20,620:9999");
        // The locks on the first two attributes outlast the change of the weapon, so only 620 is
        // free, and its value of 9999 is too high to rise.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, 1, 1);
        Assert.Equal(pearls, Count(pearl));
    }

    [Fact]
    public void RefiningCanImproveSmallAttributes()
    {
        const string originalAttributes = "901:1";
        Wear(1, "Equip1110001", 4, originalAttributes);
        Change(static player =>
        {
            Purse.Change(player, Currency.Copper, 10_000_000);
            Bag.Add(player, "Item2020003", 600);
        });
        // Results are random, so it tries until a saved one differs, at most 200 times. Each
        // result has to be saved, because Refined only shows what is in effect.
        for (int i = 0; i < 200 && Refined() == originalAttributes; i++)
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, 1, 1);
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_SAVE_Click, 1);
        }
        Assert.NotEqual(originalAttributes, Refined());
    }

    [Fact]
    public void RefiningTakesEffectWhenSaved()
    {
        const string originalAttributes = "220:20,320:20,620:10";
        Wear(1, "Equip1120401", 4, originalAttributes);
        Change(player =>
        {
            Purse.Change(player, Currency.Copper, 1_000_000);
            Bag.Add(player, "Item2020003", 90);
            Bag.Add(player, "Item2020004", 90);
        });
        // Asks for locks on the second and third attributes. The pattern below only insists on the
        // second, so the test doesn't depend on the other lock being granted.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_LOCK_Click, 1, 2, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_LOCK_Click, 1, 3, 1);
        for (int i = 0; i < 5; i++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, 1, 1);
        // Five results were rolled, but none is in effect before the save.
        Assert.Equal(originalAttributes, Refined());
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_SAVE_Click, 1);
        // The identities and order of the attributes are kept, and the locked value is still 20.
        Assert.Matches(@"^220:\d+,320:20,620:\d+$", Refined());

        // The attributes were updated at once: a recalculation changes nothing.
        int attack = Attack();
        RecalculateAttributes();
        // If saving had only stored the new values, the recalculation would change the attack
        // here.
        Assert.Equal(attack, Attack());

        string refined = Refined();
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, 3, 1, 1, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, 1, 1);
        // A recast, too, has no effect until it is saved with request 2.
        Assert.Equal(refined, Refined());

        // Saving one of two results discards the other, which is based on the old attributes.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, 1, 1);
        // Both results are pending now, and the recast is saved first.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, 2, 1);
        string recast = Refined();
        // Must do nothing: the refining was rolled from values that the recast has replaced since.
        // Applying it would undo the recast.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_SAVE_Click, 1);
        // Makes sure that the recast did change something, as the next check would otherwise prove
        // little.
        Assert.NotEqual(refined, recast);
        Assert.Equal(recast, Refined());

        // A result belongs to the piece of equipment, not to its slot.
        Wear(1, "Equip1120401", 4, originalAttributes);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, 1, 1);
        // Replaces the weapon with an equal one while a result is pending. Only the identity of
        // the piece differs, so saving must leave the new one as it is.
        Wear(1, "Equip1120401", 4, originalAttributes);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, 2, 1);
        Assert.Equal(originalAttributes, Refined());
        // The same two requests work if the piece stays in place, which shows that the refusal
        // above was due to the exchange.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, 1, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_RECAST, 2, 1);
        // The first attribute keeps its value, because it was locked for recasting by request 3
        // above and the lock belongs to the slot.
        Assert.StartsWith("220:20,", Refined());
        Assert.NotEqual(originalAttributes, Refined());
    }

    [Fact]
    public void RedEquipmentCanBeForgedAndGainsStars()
    {
        Change(player =>
        {
            Purse.Change(player, Currency.Smelt, 500);
            Purse.Change(player, Currency.Copper, 100_000);
            // The drawing depends on the career, while the request names Item2030001. The test
            // therefore needs a player of career 1.
            Bag.Add(player, $"Item203000{player.Career}", 1);
            Bag.Add(player, "Item2020001", 15);
            Bag.Add(player, "Item2020002", 5);
            Bag.Add(player, "Item2020005", 2);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_FORGING, 1, "Item2030001");
        Assert.Equal((1, 0), (Count("Equip1120501"), Count("Item2030001")));
        // Wears a second copy. The forged piece stays in the bag, where it is smelted at the end.
        Wear(1, "Equip1120501", 5);
        for (int i = 0; i < 3; i++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STARUPGRADE, 1);
        // Three requests give a single star and use one of the two pieces of Item2020005. The
        // others change nothing.
        Assert.Equal((1, 1), (Read(player => player.Container(EquipmentContainer)[1]!.Get("EquipStarLevel", 0)), Count("Item2020005")));

        string uniqueId = Read(
            player => player.Container(BagContainer).Items.First(item => Bag.IdOf(item) == "Equip1120501").Get("UniqueID", ""));
        // Names the same piece twice, and one that doesn't exist. The piece may only count once,
        // and the unknown ID must not stop the request.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_SMELT, 1, uniqueId, uniqueId, "nothing");
        Assert.Equal((0, 1), (Count("Equip1120501"), Read(player => player.Get("SmeltLevel", 0))));
    }

    [Fact]
    public void ComposingUsesTheChosenBoundAndUnboundItems()
    {
        const string material = "Item2020001";
        Change(static player =>
        {
            // Marks the stack that is already there as bound, so the six that are added next form
            // an unbound stack of their own.
            player.Container(BagContainer).Items.First(static item => Bag.IdOf(item) == material).Set("BindStatus", 1);
            Bag.Add(player, material, 6);
        });
        // Takes four of the six unbound items and leaves the ten bound ones alone.
        Assert.Equal("10 2", Compose(0, 4));
        // Only two unbound items are left. The request is refused, and bound ones don't fill the
        // gap.
        Assert.Equal("10 2", Compose(0, 4));
        // Three bound and one unbound item make up the four that are needed.
        Assert.Equal("7 1", Compose(3, 1));
        Assert.Equal(4, Count("Item2020002"));

        // Returns the amounts of the stacks in the order of the bag, so the bound stack comes
        // first: "10 2" means 10 bound and 2 unbound.
        string Compose(int bound, int unbound)
        {
            Send(CustomHeader.CLIENT_CUSTOMMSG_COMPOSE_ITEM, material, bound, unbound);
            return Read(static player => string.Join(' ',
                player.Container(BagContainer).Items.Where(static item => Bag.IdOf(item) == material).Select(Bag.AmountOf)));
        }
    }

    [Theory]
    [InlineData(0, 150)]
    [InlineData(8, 210)]
    public void SmeltingGivesMoreToVips(int vip, long silver)
    {
        string uniqueId = Read(player =>
        {
            player.Set(ObjPropDefine.PropVipLevel, vip);
            // Empties the balance, so that what it shows later is the yield alone: 150 without VIP
            // level, and 210, which is 40 percent more, at level 8.
            Purse.Change(player, Currency.Smelt, -Purse.BalanceOf(player, Currency.Smelt));
            Bag.Add(player, "Equip1120501", 1, 5);
            return player.Container(BagContainer).Items.First(static item => Bag.IdOf(item) == "Equip1120501").Get("UniqueID", "");
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_SMELT, 1, uniqueId);
        Assert.Equal(silver, Read(static player => Purse.BalanceOf(player, Currency.Smelt)));
    }

    /// <summary>Red pieces give drawings and materials.</summary>
    [Fact]
    public void ProductsOfSmeltingHaveTheirOwnQuality()
    {
        string[] products = [];
        // Keeps only the values of the last message. The array stays empty until then, which is
        // what WaitUntil looks at below.
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_EQUIP_SMELT, values => products = values);
        string[] pieces = Read(static player =>
        {
            Bag.Add(player, "Equip1120501", Limits.SmeltCount, 5);
            return player.Container(BagContainer).Items.Where(static item => Bag.IdOf(item) == "Equip1120501")
                .Select(static item => item.Get("UniqueID", "")).ToArray();
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_SMELT, [1, .. pieces]);
        WaitUntil(() => products.Length > 0);
        // After two leading values, each product takes three: its ID, its quality and one that
        // isn't checked. The quality has to match the table, so products must not inherit that of
        // the smelted pieces.
        Assert.All(products[2..].Chunk(3), product =>
            Assert.Equal(Read(player => $"{Bag.FindRow(player, product[0])!.iColorLevel}"), product[1]));
    }

    [Fact]
    public void RequestsAreRefusedWithANoticeWhenTheBagIsFull()
    {
        Change(player =>
        {
            player.Set(ObjPropDefine.PropLevel, 20);
            // Starts from an empty bag, so that its contents are known exactly when it is filled
            // up below.
            player.Container(BagContainer).Clear();
            Purse.Change(player, Currency.Smelt, 500);
            Purse.Change(player, Currency.Copper, 100_000);
            Bag.Add(player, "Jewel20101", 2);
            Bag.Add(player, "Jewel20102", 1);
        });
        // Has to happen before the bag is full: the later request to remove this gem needs one in
        // the weapon that has nowhere to go.
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 1, SlotOf("Jewel20102"), 1, 1);
        Change(player =>
        {
            Bag.Add(player, "Item2030001", 2);
            Bag.Add(player, "Item2020001", 20);
            Bag.Add(player, "Item2020002", 6);
            // Add returns false once nothing more fits, which ends the loop. The materials are
            // added before, as there would be no room for them afterwards.
            while (Bag.Add(player, "BianStone01", 1))
            {
            }
        });
        // Begins to listen after the preparations, so that only the requests below are counted.
        List<string> notices = ReceiveNotices();

        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)MessageDefine.PackageUpdateType.TOOL_BOX_SUBMSG_MOVEITEM, EquipmentContainer, 1,
            BagContainer, 0);
        Send(CustomHeader.CLIENT_CUSTOMMSG_JEWELINLAY, 2, 1, 1);
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_FORGING, 1, "Item2030001");
        // A refused request must not lose anything: the gem is still in the weapon, and no drawing
        // was used up.
        Assert.Equal(("Jewel20102", 2), (Column<string>(4), Count("Item2030001")));
        // One notice for each of the three requests.
        Assert.Equal(3, notices.Count(static text => text == "sys_bag_full"));

        // The last drawing makes room for the piece that is forged from it.
        Change(player => Bag.TakeItems(player, "Item2030001", 1));
        // With two drawings, using one would not have emptied their slot. Now the only one left is
        // used up, and the piece can take its place.
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_FORGING, 1, "Item2030001");
        Assert.Equal((1, 0), (Count("Equip1120501"), Count("Item2030001")));
        Assert.Equal(3, notices.Count);
    }

    [Fact]
    public void ShopsOnlySellWhatPlayersCanPay()
    {
        // The price of 40 stones, and 200 silver more.
        Change(static player => Purse.Change(
            player, Currency.TradeSilver,
            (40 * player.World.Tables.Get<CommerceItemData>().Find(Stone)!.PriceAt(Trading.RateOf(player.World, Stone))) + 200
                - Purse.BalanceOf(player, Currency.TradeSilver)));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 12, Stone, 40);
        // Fourteen stones cost more than the 200 silver that are left, so nothing is bought.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 12, Stone, 14);
        // The player began with 60 stones, and only the first purchase of 40 succeeded.
        Assert.Equal((100, 200L), (Count(Stone), Money(Currency.TradeSilver)));
        Send(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_CAPITAL, 1, 99);
        // Each unit gives 10 silver: 200 + 99 * 10 = 1,190. Bound gold is spent first and falls
        // from 100 to 1, so the 500 gold aren't touched.
        Assert.Equal((1190L, 1L, 500L), (Money(Currency.TradeSilver), Money(Currency.BindGold), Money(Currency.Gold)));
        Change(static player => Purse.Change(player, Currency.TradeSilver, 9_000));
        // Together with the 40 from before, these 59 reach the limit of 99 for the day. The single
        // stone after them is refused although there is enough silver.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 12, Stone, 59);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 12, Stone, 1);
        Assert.Equal(159, Count(Stone));
        // At 10 gold each, 51 pieces cost 510, but the player has only 1 + 500. Two pieces cost
        // 20: the last bound gold and 19 of the other, which leaves 481.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 3, "Item2020004", 51);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 3, "Item2020004", 2);
        Assert.Equal((2, 0L, 481L), (Count("Item2020004"), Money(Currency.BindGold), Money(Currency.Gold)));
    }

    [Fact]
    public void TheTradingShopIsRestockedDaily()
    {
        Change(player => Purse.Change(player, Currency.TradeSilver, 10_000));
        int stones = Count(Stone);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 12, Stone, 99);
        // The 99 stones before were the whole supply of the day, so this one is refused and adds
        // nothing.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 12, Stone, 1);
        Assert.Equal(stones + 99, Count(Stone));
        // Moves the clock of the world, not only the player's data, so the server itself has to
        // notice the new day.
        Change(player => player.World.AdvanceTo(player.World.Now.AddDays(1)));
        Send(CustomHeader.CLIENT_CUSTOMMSG_SHOP, 12, Stone, 1);
        Assert.Equal(stones + 100, Count(Stone));
    }

    /// <summary>A change of the level recalculates all attributes.</summary>
    private void RecalculateAttributes()
    {
        // Goes one level up and back down, so both changes trigger the recalculation and the level
        // ends as it was.
        foreach (int step in (int[])[1, -1])
            Change(player => player.Set(ObjPropDefine.PropLevel, player.Level + step));
    }

    private int Attack() => Read(static player => player.Get(ObjPropDefine.PropMinAttack, 0));

    /// <summary>
    /// Shows the attributes in effect on the piece in slot 1, without pending results. A piece must
    /// be worn there.
    /// </summary>
    private string Refined() => Read(player => player.Container(EquipmentContainer)[1]!.Get("AddPackageModify", ""));

    private int Count(string id) => Read(player => Bag.CountOf(player, id));

    private long Money(Currency currency) => Read(player => Purse.BalanceOf(player, currency));

    /// <summary>
    /// Takes the first stack of this item and throws if there is none. Slots can change with the
    /// bag, so ask again after each change.
    /// </summary>
    private int SlotOf(string id) => Read(player => player.Container(BagContainer).Items.First(item => Bag.IdOf(item) == id).Slot);

    /// <summary>A value of the weapon's slot.</summary>
    private T Column<T>(int column) => Read(player => player.Record(DataViewRecordNameDefine.EquStrengthenRecordId).Get<T>(0, column));

    /// <summary>
    /// Reads the record directly, so that the price of a request is compared with what is stored
    /// there.
    /// </summary>
    private static long Copper(Player player) => player.Record(DataViewRecordNameDefine.MoneyDataRecordId).Get<long>(0, 2);

    private long Copper() => Read(Copper);

    /// <summary>
    /// Searches the row by the number of the slot, which must exist. The pattern only gives the
    /// record a name within the expression and always matches, so the 0 is never returned.
    /// </summary>
    private int Level(int slot) => Read(
        player => player.Record(DataViewRecordNameDefine.EquStrengthenRecordId) is var slots ? slots.Get<int>(slots.Find(0, slot), 1) : 0);

    /// <summary>Puts a piece of equipment on, with the given extra attributes in place of random ones.</summary>
    private void Wear(int slot, string id, int quality, string refined = "") =>
        Change(player => player.Container(EquipmentContainer).Put(slot,
        [.. Bag.NewItemProperties(id, 1, quality)
            .Select(property => property.Property == "AddPackageModify" ? (property.Property, refined) : property)]));
}
