/*
 * Checks how the server changes a player's bag and equipment when items are added, sorted, worn,
 * sold or used, and which requests it refuses. A test prepares the state directly with Change,
 * plays the client through Send or a small helper such as Wear, Sell or Use, and looks at the
 * result with Read. The constructor empties the bag, so items land in slots 1, 2, 3 in the order
 * in which a test adds them, and the slot numbers in the requests depend on that order. The bag
 * has 40 slots, and Bag.Give puts what doesn't fit into the temporary bag, container 13.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using static Orrin.Data.Protocol.MessageDefine.PackageUpdateType;

namespace Orrin.LocalServer.Tests;

/// <summary>Requests that change the bag, and what the server refuses.</summary>
public sealed class BagTests : ServerFixture
{
    private const int EquipmentContainer = 1;
    private const int BagContainer = 17;
    /// <summary>
    /// A stack of this item holds 99, so 99 * 40 = 3960 pieces fill the whole bag.
    /// </summary>
    private const string Tea = "Item1010001";

    /// <summary>
    /// xUnit creates the class anew for each test, so the bag is emptied before each one. ToArray
    /// copies the slot numbers first, because Remove changes the collection that the loop would
    /// otherwise still be reading.
    /// </summary>
    public BagTests() => Change(player =>
    {
        foreach (int slot in player.Container(BagContainer).Items.Select(item => item.Slot).ToArray())
            player.Container(BagContainer).Remove(slot);
    });

    [Fact]
    public void StacksAreFilledBeforeNewSlotsAreUsed()
    {
        Change(player =>
        {
            // 150 pieces become 99 and 51. Of the next 60, 48 complete the second stack and the
            // other 12 open a third slot.
            Assert.True(Bag.Add(player, Tea, 150));
            Assert.True(Bag.Add(player, Tea, 60));
        });
        Assert.Equal("99 99 12", Amounts());
        // Of the 210 pieces, 110 are taken: the whole first stack and 11 of the second, which
        // leaves 88 and 12. The request for 101 exceeds the remaining 100 and must take nothing.
        Change(player => Assert.True(Bag.TakeItems(player, Tea, 110) && !Bag.TakeItems(player, Tea, 101)));
        Assert.Equal("88 12", Amounts());
        Change(player =>
        {
            // Add is all or nothing, so it refuses an amount that fits only in part. Give moves
            // the same amount as a whole to container 13 and doesn't top up the two stacks.
            Assert.False(Bag.Add(player, Tea, 99 * 40));
            Bag.Give(player, Tea, 99 * 40);
        });
        Assert.Equal("88 12", Amounts());
        Assert.Equal(99 * 40, Read(player => player.Container(13).Items.Where(item => Bag.IdOf(item) == Tea).Sum(Bag.AmountOf)));

        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_ARRANGE, BagContainer);
        Assert.Equal("99 1", Amounts());
    }

    /// <summary>Clients use other messages for these two items.</summary>
    [Fact]
    public void AllUsableItemsHaveAnEffect() => Assert.Equal("Item8010002 Item8020002", Read(static player => string.Join(' ',
        from item in player.World.Tables.Get<ItemClientData>().GetAll()
        where item.BtnList.Split(',').Contains("1") && player.World.Rules.Get<UseRules>().Find(item.strID) is null
        select item.strID)));

    [Fact]
    public void StonesFromTheTemporaryBagGetTheirAttributes()
    {
        const string stone = "BianStone01";
        Change(player =>
        {
            player.Container(13).Clear();
            // The full bag forces the stone into the temporary bag. Slot 5 is emptied only
            // afterwards, so it is the one free place where the pickup can put the stone.
            Bag.Add(player, Tea, 99 * 40);
            Bag.Give(player, stone, 1);
            player.Container(BagContainer).Remove(5);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, 1);

        // Stones get their attributes when they are put into the bag.
        Assert.Equal((stone, true),
            Read(player => (Bag.IdOf(player.Container(BagContainer)[5]!),
                player.Container(BagContainer)[5]!.Record("random_pak_rec").Count > 0)));
    }

    [Fact]
    public void ItemsFromTheTemporaryBagFillTheStacksOfAFullBag()
    {
        Change(player =>
        {
            player.Container(13).Clear();
            // 3955 pieces occupy all 40 slots, 39 with 99 and one with 94. Without a free slot,
            // the last five only fit by completing that stack.
            Bag.Add(player, Tea, (99 * 40) - 5);
            Bag.GiveToTemporaryBag(player, $"{Tea}:5");
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, 1);
        Assert.Equal((99 * 40, 0), Read(static player => (Bag.CountOf(player, Tea), player.Container(13).Items.Count)));
    }

    [Fact]
    public void OnlySuitableEquipmentCanBeWorn()
    {
        Change(player =>
        {
            // The 4 reappears in the id of the worn item, Equip1105401. The three pieces take
            // slots 1 to 3, on which the requests below rely.
            Bag.Add(player, "Equip1105001", 1, 4);
            Bag.Add(player, "Equip2101001", 1, 1);
            Bag.Add(player, "Equip1601001", 1, 1);
        });
        // Refused at the starting level. The same request succeeds further down, after the level
        // is set to 5.
        Wear(1, 1);
        Assert.Equal("Equip1101001", ItemIn(EquipmentContainer, 1));
        Change(player => player.Set(ObjPropDefine.PropLevel, 5));
        Wear(2, 1);
        Wear(3, 1);
        Assert.Equal("Equip1101001", ItemIn(EquipmentContainer, 1));

        // Now the pieces change places: the old one lands in the slot that the new one leaves, and
        // the new one has the BindStatus 1.
        Wear(1, 1);
        Assert.Equal(("Equip1105401", "Equip1101001", 1),
            (ItemIn(EquipmentContainer, 1), ItemIn(BagContainer, 1),
                Read(player => player.Container(EquipmentContainer)[1]!.Get("BindStatus", 0))));
        // Slot 3 holds a piece that was refused above, and slot 90 is beyond the end of the bag,
        // so neither move may take the equipment off.
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, EquipmentContainer, 1, BagContainer, 3);
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, EquipmentContainer, 1, BagContainer, 90);
        Assert.Equal("Equip1105401", ItemIn(EquipmentContainer, 1));
        // With target slot 0 the server picks the place. That is slot 4, because 1 to 3 are still
        // occupied.
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, EquipmentContainer, 1, BagContainer, 0);
        Assert.Equal(("", "Equip1105401"), (ItemIn(EquipmentContainer, 1), ItemIn(BagContainer, 4)));
    }

    [Fact]
    public void TakingEquipmentOffAndOnDoesntHeal()
    {
        Change(static player => player.Set(ObjPropDefine.PropHP, 10L));
        long maxHealth = Read(static player => player.MaxHP);
        for (int slot = 1; slot <= 9; slot++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, EquipmentContainer, slot, BagContainer, slot);
        // Proves that undressing lowers the maximum by more than 10. Otherwise the check of the
        // health at the end would say little.
        Assert.True(Read(static player => player.MaxHP) < maxHealth - 10);
        for (int slot = 1; slot <= 9; slot++)
            Wear(slot, slot);
        Assert.Equal(maxHealth, Read(static player => player.MaxHP));
        Assert.InRange(Read(static player => player.HP), 1, 10);
    }

    [Fact]
    public void OnlyOwnedSellableItemsCanBeSold()
    {
        Change(player =>
        {
            Bag.Add(player, Tea, 10);
            Bag.Add(player, "Item8010001", 1);
        });
        long copper = Copper();
        // A negative count, zero and one more than the ten owned must change neither the money nor
        // the stack.
        foreach (int count in (int[])[-3, 0, 11])
            Sell(1, count);
        Sell(2, 1);
        Assert.Equal((copper, "10 1"), (Copper(), Amounts()));
        // Four pieces at 5 copper each bring 20.
        Sell(1, 4);
        Assert.Equal((copper + 20, "6 1"), (Copper(), Amounts()));
    }

    [Fact]
    public void ItemsWithoutEffectAreNotConsumed()
    {
        Change(player =>
        {
            Bag.Add(player, Tea, 10);
            Bag.Add(player, "Item1010002", 3);
            Bag.Add(player, "Item2010001", 3);
            Bag.Add(player, "Item6010001", 2);
        });
        List<string> shownItems = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM);
        // Before the damage there is nothing to heal, so the tea must not be used up.
        Use(1, 1);
        // The 600 points leave room for the full 500 that one tea restores.
        Change(player => player.TakeDamage(600, null));
        long health = Read(player => player.HP);
        Use(2, 1);
        Use(3, 1);
        Use(1, 11);
        Assert.Equal((health, "10 3 3 2"), (Read(player => player.HP), Amounts()));
        Use(1, 1);
        Assert.Equal(health + 500, Read(player => player.HP));
        Use(4, 2);
        // Three other kinds of items remain, so at least four occupied slots prove that the
        // content of the boxes arrived. Both boxes together cause just one message.
        Assert.True(Read(player => player.Container(BagContainer).Items.Count >= 4 && Bag.CountOf(player, "Item6010001") == 0));
        Assert.Single(shownItems);
    }

    [Fact]
    public void NothingIsConsumedWhenTheBagsAreFull()
    {
        const string box = "Item6010001", coin = "Item2080002";
        Change(player =>
        {
            // Boxes and coins take slots 1 and 2, and the tea takes the other 38. The 50 stacks
            // given afterwards fill the temporary bag.
            Bag.Add(player, box, 2);
            Bag.Add(player, coin, 20);
            Bag.Add(player, Tea, 99 * 38);
            player.Container(13).Clear();
            Bag.Give(player, Tea, 99 * 50);
            player.Set(ObjPropDefine.FuncActivityAwardState, 1L << 5);
        });
        // Tries three sources of items: boxes, an exchange of coins and the reward of bit 5. The
        // second run finds the boxes in slot 1 only because the first one consumed nothing.
        void UseAll()
        {
            Use(1, 2);
            Send(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_ACTIVITY, 1, 6);
            Send(CustomHeader.CLIENT_CUSTOMMSG_ACTIVATE_FUNC, 0, 5);
        }
        (int, int, long) Remaining() =>
            Read(player => (Bag.CountOf(player, box), Bag.CountOf(player, coin), player.Get(ObjPropDefine.FuncActivityAwardState, 0L)));

        UseAll();
        Assert.Equal((2, 20, 1L << 5), Remaining());
        // Room in the temporary bag is enough for all three. The exchange costs 8 coins, so 12 of
        // 20 remain, and collecting the reward clears its bit.
        Change(player => player.Container(13).Clear());
        UseAll();
        Assert.Equal((0, 12, 0L), Remaining());
    }

    [Fact]
    public void TheContentOfABoxCanTakeItsSlot()
    {
        Change(player =>
        {
            // The box and 39 stacks leave no free slot. The count stays at 40 only if the used box
            // makes room for its content.
            Bag.Add(player, "Item6010001", 1);
            Bag.Add(player, Tea, 99 * 39);
        });
        Use(1, 1);

        // Some boxes contain two kinds of items. The second one goes to the temporary bag.
        Assert.Equal(40, Read(static player => player.Container(BagContainer).Items.Count));
    }

    [Fact]
    public void ChangingTheNameCostsAnItemAndNamesAreUnique()
    {
        // Without the item the request is refused, and the name stays available for the last
        // change.
        Rename("Lan");
        Change(player => Bag.Add(player, "Item8010001", 2));
        Rename("Wei");
        Rename("a,b");
        Rename("System");
        Assert.Equal("Wei", Read(player => player.Name));
        // Differs from the current name only in case and must be refused. If it cost the second
        // item, the change to Lan would fail.
        Rename("WEI");
        Rename("Lan");
        Assert.Equal(("Lan", 0), Read(player => (player.Get(ObjPropDefine.PropName, ""), Bag.CountOf(player, "Item8010001"))));
    }

    private void Wear(int slot, int equipmentSlot) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, BagContainer, slot, EquipmentContainer, equipmentSlot);

    private void Sell(int slot, int count) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_SELL, UniqueIdIn(slot), count, BagContainer);

    private void Use(int slot, int count) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_USE_ITEM, UniqueIdIn(slot), count, BagContainer);

    private void Rename(string name) => Send(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, 1, new WideStr(name));

    /// <summary>
    /// The slot must be occupied, as an empty one has no item to read the id from. Sell and Use
    /// therefore need a filled slot even for requests that are to be refused.
    /// </summary>
    private string UniqueIdIn(int slot) => Read(player => player.Container(BagContainer)[slot]!.Get("UniqueID", ""));

    private string ItemIn(int container, int slot) => Read(player => player.Container(container)[slot] is { } item ? Bag.IdOf(item) : "");

    private string Amounts() => Read(player => string.Join(' ', player.Container(BagContainer).Items.Select(Bag.AmountOf)));

    private long Copper() => Read(player => player.Record("capital_rec").Get<long>(0, 2));
}
