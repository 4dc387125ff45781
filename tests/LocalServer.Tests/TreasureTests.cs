using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Treasure boxes that stand in the valley.</summary>
public sealed class TreasureTests : PlayedRole
{
    private const int Gone = 2;
    private const int Bag = 17;

    [Fact]
    public void ABoxBelongsToTheFirstWhoOpensIt()
    {
        var opened = new List<string[]>();
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, opened.Add);
        Entity near = Ask(static player => player.World.Spawn("treasure_box", player.Scene!, player.Position));
        Entity far = Ask(static player => player.World.Spawn("treasure_box", player.Scene!,
            player.Position with { X = player.Position.X + 40 }));
        long before = Ask(Copper);

        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, far.Id);
        Assert.Equal(before, Ask(Copper));

        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, near.Id);
        long after = Ask(Copper);
        Assert.True(after > before);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, near.Id);
        Assert.Equal(after, Ask(Copper));
        Assert.Single(opened, static news => news[0] == $"{Gone}");
        Until(() => Ask(_ => near.Scene is null));
    }

    [Fact]
    public void ABoxWaitsForRoomInTheBag()
    {
        List<string[]> notices = [];
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SYSINFO, notices.Add);
        Entity box = Ask(static player =>
        {
            // Money needs no room.
            player.World.Rules.Get<Features.Treasures>().Find(player.Scene!.Number)!.Awards = ["Item2010001:4"];
            foreach (Container bag in player.Containers
                .Where(static one => one.View is DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX or Bag))
                for (int slot = 1; slot <= bag.Capacity; slot++)
                    bag.Put(slot, Features.Shared.Bag.NewItemProperties("Item2040001", 999, 0));
            return player.World.Spawn("treasure_box", player.Scene!, player.Position);
        });
        Send(CustomHeader.CLIENT_CUSTOMMSG_SCENES_BOX, 1, box.Id);
        Assert.NotNull(Ask(_ => box.Scene));
        Assert.Contains(notices, static notice => notice.Contains("sys_bag_full"));
    }

    private static long Copper(Player player) => Features.Shared.Purse.BalanceOf(player, Currency.Copper);
}
