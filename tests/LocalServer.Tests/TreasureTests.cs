using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Treasure boxes that stand in the valley.</summary>
public sealed class TreasureTests : PlayedRole
{
    private const int Gone = 2;

    [Fact]
    public void ABoxBelongsToTheFirstWhoOpensIt()
    {
        var opened = new List<string[]>();
        Hear(CallbackDefine.SERVER_CUSTOMMSG_SCENES_BOX, opened.Add);
        Body near = Ask(static player => player.World.Summon("treasure_box", player.Scene!, player.Place));
        Body far = Ask(static player => player.World.Summon("treasure_box", player.Scene!, player.Place with { X = player.Place.X + 40 }));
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

    private static long Copper(Player player) => Features.Purse.Of(player, Features.Currency.Copper);
}
