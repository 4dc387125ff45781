/*
 * Checks who gets the content of a treasure box and when it stays closed. Boxes are spawned around
 * the player and opened with the client's request, and the result shows in the copper balance, the
 * messages and whether the box is still in a scene.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Treasure boxes that stand in the valley.</summary>
public sealed class TreasureTests : ServerFixture
{
    // The message that a box has been opened.
    private const string Opened = "2";
    /// <summary>
    /// One of the two containers that are filled up to make the bag full.
    /// </summary>
    private const int BagContainer = 17;

    [Fact]
    public void OnlyTheFirstPlayerGetsTheContentOfABox()
    {
        List<string> messages = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, values => messages.Add(values[0]));
        Entity near = Read(static player => player.World.Spawn("treasure_box", player.Scene!, player.Position));
        Entity far = Read(static player => player.World.Spawn("treasure_box", player.Scene!,
            player.Position with { X = player.Position.X + 40 }));
        long copper = Read(Copper);

        // A box 40 away is out of reach, so the balance must not change.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, far.Id);
        Assert.Equal(copper, Read(Copper));

        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, near.Id);
        long newCopper = Read(Copper);
        Assert.True(newCopper > copper);
        // The box is opened again while it may still stand there. The balance stays the same, and
        // just one message says that it was opened.
        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, near.Id);
        Assert.Equal(newCopper, Read(Copper));
        Assert.Single(messages, Opened);
        WaitUntil(() => Read(_ => near.Scene is null));
    }

    [Fact]
    public void ABoxStaysClosedWhileTheBagIsFull()
    {
        List<string> notices = ReceiveNotices();
        Entity box = Read(static player =>
        {
            // Without money, which needs no room.
            player.World.Rules.Get<Features.Treasures>().Find(player.Scene!.Number)!.Awards = ["Item2010001:4"];
            // Slots count from 1 up to and including the capacity. The filling is a different item
            // from the award, so the award can't join one of its stacks.
            foreach (Container bag in player.Containers
                .Where(static container => container.View is DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX or BagContainer))
                for (int slot = 1; slot <= bag.Capacity; slot++)
                    bag.Put(slot, Features.Shared.Bag.NewItemProperties("Item2040001", 999, 0));
            return player.World.Spawn("treasure_box", player.Scene!, player.Position);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, box.Id);
        // The refused box stays in the scene.
        Assert.NotNull(Read(_ => box.Scene));
        Assert.Contains("sys_bag_full", notices);
    }

    private static long Copper(Player player) => Features.Shared.Purse.BalanceOf(player, Currency.Copper);
}
