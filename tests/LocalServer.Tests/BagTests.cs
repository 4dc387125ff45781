using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Shared;
using static Orrin.Data.Protocol.MessageDefine.PackageUpdateType;

namespace Orrin.LocalServer.Tests;

/// <summary>What a client asks for its bag is a wish: the server looks after what is there, what it costs and who may.</summary>
public sealed class BagTests : ServerFixture
{
    private const int Worn = 1;
    private const int InBag = 17;
    private const string Tea = "Item1010001";

    public BagTests() => Change(player =>
    {
        foreach (int slot in player.Container(InBag).Items.Select(item => item.Slot).ToArray())
            player.Container(InBag).Remove(slot);
    });

    [Fact]
    public void StacksFillUpBeforePlacesDo()
    {
        Change(player =>
        {
            Assert.True(Bag.Add(player, Tea, 150));
            Assert.True(Bag.Add(player, Tea, 60));
        });
        Assert.Equal("99 99 12", Amounts());
        Change(player => Assert.True(Bag.TakeItems(player, Tea, 110) && !Bag.TakeItems(player, Tea, 101)));
        Assert.Equal("88 12", Amounts());
        Change(player =>
        {
            Assert.False(Bag.Add(player, Tea, 99 * 40));
            Bag.Give(player, Tea, 99 * 40);
        });
        Assert.Equal("88 12", Amounts());
        Assert.Equal(99 * 40, Read(player => player.Container(13).Items.Where(item => Bag.IdOf(item) == Tea).Sum(Bag.AmountOf)));

        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_ARRANGE, InBag);
        Assert.Equal("99 1", Amounts());
    }

    /// <summary>Clients ask for the camp, and for the zones that a ticket opens, in other ways.</summary>
    [Fact]
    public void WhatCanBeUsedDoesSomething() => Assert.Equal("Item8010002 Item8020002", Read(static player => string.Join(' ',
        from item in player.World.Tables.Get<ItemClientData>().GetAll()
        where item.BtnList.Split(',').Contains("1") && player.World.Rules.Get<UseRules>().Find(item.strID) is null
        select item.strID)));

    [Fact]
    public void WhatHasWaitedCountsOnceItIsTakenOut()
    {
        const string stone = "BianStone01";
        Change(player =>
        {
            player.Container(13).Clear();
            Bag.Add(player, Tea, 99 * 40);
            Bag.Give(player, stone, 1);
            player.Container(InBag).Remove(5);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, 1);

        // Stones get their attributes when they come into the bag.
        Assert.Equal((stone, true),
            Read(player => (Bag.IdOf(player.Container(InBag)[5]!), player.Container(InBag)[5]!.Record("random_pak_rec").Count > 0)));
    }

    [Fact]
    public void WhatHasWaitedFillsTheStacksOfAFullBag()
    {
        Change(player =>
        {
            player.Container(13).Clear();
            Bag.Add(player, Tea, (99 * 40) - 5);
            Bag.GiveToTemporaryBag(player, $"{Tea}:5");
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_PICKUP_TEMPORAR_BOX, 1);
        Assert.Equal((99 * 40, 0), Read(static player => (Bag.CountOf(player, Tea), player.Container(13).Items.Count)));
    }

    [Fact]
    public void OnlyWhatFitsIsPutOn()
    {
        Change(player =>
        {
            Bag.Add(player, "Equip1105001", 1, 4);
            Bag.Add(player, "Equip2101001", 1, 1);
            Bag.Add(player, "Equip1601001", 1, 1);
        });
        Wear(1, 1);
        Assert.Equal("Equip1101001", InSlot(Worn, 1));
        Change(player => player.Set(ObjPropDefine.PropLevel, 5));
        Wear(2, 1);
        Wear(3, 1);
        Assert.Equal("Equip1101001", InSlot(Worn, 1));

        Wear(1, 1);
        Assert.Equal(("Equip1105401", "Equip1101001", 1),
            (InSlot(Worn, 1), InSlot(InBag, 1), Read(player => player.Container(Worn)[1]!.Get("BindStatus", 0))));
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, Worn, 1, InBag, 3);
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, Worn, 1, InBag, 90);
        Assert.Equal("Equip1105401", InSlot(Worn, 1));
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, Worn, 1, InBag, 0);
        Assert.Equal(("", "Equip1105401"), (InSlot(Worn, 1), InSlot(InBag, 4)));
    }

    [Fact]
    public void SellingPaysForWhatIsThere()
    {
        Change(player =>
        {
            Bag.Add(player, Tea, 10);
            Bag.Add(player, "Item8010001", 1);
        });
        long copper = Copper();
        foreach (int count in (int[])[-3, 0, 11])
            Sell(1, count);
        Sell(2, 1);
        Assert.Equal((copper, "10 1"), (Copper(), Amounts()));
        Sell(1, 4);
        Assert.Equal((copper + 20, "6 1"), (Copper(), Amounts()));
    }

    [Fact]
    public void UsingDoesWhatTheRuleSays()
    {
        Change(player =>
        {
            Bag.Add(player, Tea, 10);
            Bag.Add(player, "Item1010002", 3);
            Bag.Add(player, "Item2010001", 3);
            Bag.Add(player, "Item6010001", 2);
        });
        List<string> shown = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM);
        Use(1, 1);
        Change(player => player.TakeDamage(600, null));
        long hurt = Read(player => player.HP);
        Use(2, 1);
        Use(3, 1);
        Use(1, 11);
        Assert.Equal((hurt, "10 3 3 2"), (Read(player => player.HP), Amounts()));
        Use(1, 1);
        Assert.Equal(hurt + 500, Read(player => player.HP));
        Use(4, 2);
        Assert.True(Read(player => player.Container(InBag).Items.Count >= 4 && Bag.CountOf(player, "Item6010001") == 0));
        Assert.Single(shown);
    }

    [Fact]
    public void NothingIsSpentOnWhatFindsNoRoom()
    {
        const string box = "Item6010001", coin = "Item2080002";
        Change(player =>
        {
            Bag.Add(player, box, 2);
            Bag.Add(player, coin, 20);
            Bag.Add(player, Tea, 99 * 38);
            player.Container(13).Clear();
            Bag.Give(player, Tea, 99 * 50);
            player.Set(ObjPropDefine.FuncActivityAwardState, 1L << 5);
        });
        void Try()
        {
            Use(1, 2);
            Send(CustomHeader.CLIENT_CUSTOMMSG_EXCHANGE_ACTIVITY, 1, 6);
            Send(CustomHeader.CLIENT_CUSTOMMSG_ACTIVATE_FUNC, 0, 5);
        }
        (int, int, long) Left() =>
            Read(player => (Bag.CountOf(player, box), Bag.CountOf(player, coin), player.Get(ObjPropDefine.FuncActivityAwardState, 0L)));

        Try();
        Assert.Equal((2, 20, 1L << 5), Left());
        Change(player => player.Container(13).Clear());
        Try();
        Assert.Equal((0, 12, 0L), Left());
    }

    [Fact]
    public void WhatComesOutOfABoxTakesItsPlace()
    {
        Change(player =>
        {
            Bag.Add(player, "Item6010001", 1);
            Bag.Add(player, Tea, 99 * 39);
        });
        Use(1, 1);

        // Some boxes hold two kinds of things, and the second one waits.
        Assert.Equal(40, Read(static player => player.Container(InBag).Items.Count));
    }

    [Fact]
    public void ANameCostsAnItemAndBelongsToOne()
    {
        Rename("Lan");
        Change(player => Bag.Add(player, "Item8010001", 1));
        Rename("Wei");
        Rename("a,b");
        Rename("System");
        Assert.Equal("Wei", Read(player => player.Name));
        Rename("Lan");
        Assert.Equal(("Lan", 0), Read(player => (player.Get(ObjPropDefine.PropName, ""), Bag.CountOf(player, "Item8010001"))));
    }

    private void Wear(int slot, int place) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_CONTAINER, (int)TOOL_BOX_SUBMSG_MOVEITEM, InBag, slot, Worn, place);

    private void Sell(int slot, int count) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_SELL, IdIn(slot), count, InBag);

    private void Use(int slot, int count) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_TOOL_BOX, (int)TOOL_BOX_SUBMSG_USE_ITEM, IdIn(slot), count, InBag);

    private void Rename(string name) => Send(CustomHeader.CLIENT_CUSTOMSG_CHANGE_NAME, 1, new WideStr(name));

    private string IdIn(int slot) => Read(player => player.Container(InBag)[slot]!.Get("UniqueID", ""));

    private string InSlot(int view, int slot) => Read(player => player.Container(view)[slot] is { } item ? Bag.IdOf(item) : "");

    private string Amounts() => Read(player => string.Join(' ', player.Container(InBag).Items.Select(Bag.AmountOf)));

    private long Copper() => Read(player => player.Record("capital_rec").Get<long>(0, 2));
}
