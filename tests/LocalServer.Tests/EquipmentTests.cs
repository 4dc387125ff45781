using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>How equipment gets better: what it costs, how far it goes, and who may.</summary>
public sealed class EquipmentTests : PlayedRole
{
    private const int Worn = 1;
    private const string Stone = "Item2010001";

    public EquipmentTests() => Wear(1, "Equip1120201", 2);

    [Fact]
    public void StrengtheningCostsStonesAndCopperUpToTheCap()
    {
        int attack = Ask(player => player.Get(ObjPropDefine.PropMinAttack, 0));
        (int stones, long copper) = (Ask(player => Bag.CountOf(player, Stone)), Copper());
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, 0, 1);
        Assert.InRange(Level(1), 1, 2);
        Assert.Equal((stones - 1, copper - 100), (Ask(player => Bag.CountOf(player, Stone)), Copper()));
        Assert.True(Ask(player => player.Get(ObjPropDefine.PropMinAttack, 0)) > attack);

        Change(player => Purse.Change(player, Currency.Copper, -Copper(player) + 1_000));
        Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, 1, 1);
        Assert.InRange(Copper(), 0, 999);

        Change(player =>
        {
            Purse.Change(player, Currency.Copper, 1_000_000);
            Bag.Add(player, Stone, 300);
        });
        for (int i = 0; i < 10; i++)
            Send(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_STRENGTHEN, 1, 1);
        Assert.Equal(15, Level(1));
    }

    private static long Copper(Player player) => player.Record(DataViewRecordNameDefine.MoneyDataRecordId).Get<long>(0, 2);

    private long Copper() => Ask(Copper);

    private int Level(int slot) => Ask(player => player.Record(DataViewRecordNameDefine.EquStrengthenRecordId) is var slots ? slots.Get<int>(slots.Find(0, slot), 1) : 0);

    /// <summary>Puts a piece on, with attributes that are always the same.</summary>
    private void Wear(int slot, string id, int quality, string refined = "") => Change(player => player.Container(Worn).Put(slot,
        [.. Bag.Describe(id, 1, quality).Select(property => property.Property == "AddPackageModify" ? (property.Property, refined) : property)]));
}
