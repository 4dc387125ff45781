/*
 * Checks how players are attached to carts and rams, and how they come off again. SampleServer
 * plays the server: objects are added and changed by their properties, and Show loads their
 * models, so a test can choose the order of both. Carts take riders through the LinkNpc property,
 * rams take a user through OnLinkTo, and Advance gives the objects time to follow.
 */
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Tests.Util;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using static Orrin.Client.Objects.Stages.SampleServer;

namespace Orrin.Client.Tests.Objects;

/// <summary>Carts and rams, and the players on them.</summary>
public sealed class EscortTests : SceneFixture
{
    /// <summary>
    /// Fixed in advance, so that a guard can be linked to a cart that hasn't been added yet, and a
    /// cart added anew is the same one to its riders.
    /// </summary>
    private readonly ObjectID _cartId = NewId();

    [Theory]
    [InlineData("rider add cart")]
    [InlineData("add cart rider")]
    [InlineData("add rider cart")]
    public void RidersSitOnTheCartInAnyOrderOfLoading(string order)
    {
        var rider = AddGuard();
        CGameObject cart = null!;
        // "add" creates the cart, and the other words load the model of the cart or the rider. In
        // the first order the rider is complete before its cart exists.
        foreach (string step in order.Split(' '))
        {
            if (step == "add")
                cart = AddCart();
            else
                Show(step == "cart" ? cart : rider);
        }
        // The cart needs a second for this way. The rider isn't moved by the test, so it can only
        // be at its seat if it goes along.
        Move(cart, new(3, 0, 0), speed: 3);
        Advance(2);
        Assert.True(IsSittingOn(rider, cart));
        Assert.Equal(IdleType.SitMumber, rider.idleT);

        Set(rider, "LinkNpc", ObjectID.zero);
        Advance(0.1);
        Assert.Equal((Vector3.Zero, IdleType.NormalIdle, false), (rider.mFBX!.LocalPosition, rider.idleT, rider.isOnMount));
    }

    /// <summary>
    /// The cage is looked up before the removal, since its node is checked afterwards. The other
    /// cart has a new id and must not attract the rider, while one with the old id must.
    /// </summary>
    [Fact]
    public void ARemovedCartKeepsNeitherRidersNorPrisoner()
    {
        var (rider, cart) = (Show(AddGuard()), Show(AddCart(("TruePrisoner", 1), ("PrisJob", 1), ("PrisSex", 1))));
        Advance(2);
        var cage = cart.mFBX!.FindBelow("PrisonerPoint")!;
        Assert.Equal(1, cage.ChildCount);

        Remove(cart);
        Advance(0.1);
        Assert.Equal((RideState.Normal, 0), (rider.rideT, cage.ChildCount));
        var otherCart = Show(AddNpc("EscortNpc", "escort_cart"));
        Advance(2);
        Assert.False(IsSittingOn(rider, otherCart));

        // The server still links the rider to this cart.
        cart = Show(AddCart());
        Advance(2);
        Assert.True(IsSittingOn(rider, cart));
    }

    /// <summary>
    /// While linked, the player has the ram's model and animator as its own, and its real model is
    /// hidden. Either way of release must undo this: the player then walks 5 away, and a ram still
    /// attached would leave x 0 with it.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARamReplacesTheModelOfItsUserUntilReleased(bool isDestroyed)
    {
        using var npcs = new TestTable<NpcClientData>(
            new NpcClientTpl { ID = "bow", Script = "BallisterNpc", Resource = "Prefabs/Npc/ox" });
        var (player, ram) = (Show(AddPlayer()), Show(AddNpc("BallisterNpc", "bow", ("Dead", 0))));
        var ownModel = player.mFBX!;
        ram.OnLinkTo(player.mstrIdent, default);
        Assert.Equal((ram.mFBX, false), (player.mFBX, ownModel.Active));
        Assert.Same(ram.mAnimator, player.mAnimator);

        if (isDestroyed)
            Set(ram, "Dead", 1);
        else
            ram.UnLink();
        Move(player, new(5, 0, 0), speed: 8);
        Advance(1);
        Assert.Equal((ownModel, true, 0f), (player.mFBX, ownModel.Active, ram.Position.X));
    }

    /// <summary>
    /// The player dies while the ram's model stands in for its own, so the death has to be played
    /// on its own model once that is back.
    /// </summary>
    [Fact]
    public void DyingAtARamIsShownAfterTheRelease()
    {
        using var npcs = new TestTable<NpcClientData>(
            new NpcClientTpl { ID = "bow", Script = "BallisterNpc", Resource = "Prefabs/Npc/ox" });
        var (player, ram) = (Show(AddPlayer(("Dead", 0))), Show(AddNpc("BallisterNpc", "bow", ("Dead", 0))));
        ram.OnLinkTo(player.mstrIdent, default);
        Set(player, "Dead", 1);
        ram.UnLink();
        Advance(1);
        Assert.True(player.IsPlayingAnimState("Die"));
    }

    private static bool IsSittingOn(CGameObject rider, CGameObject cart) =>
        Vector3.Distance(rider.mFBX!.Position, cart.mFBX!.FindBelow("RidePoint2")!.Position) < 0.01f;

    /// <summary>
    /// SeatOrder 2 belongs to RidePoint2, the seat that IsSittingOn measures from.
    /// </summary>
    private CPlayerObject AddGuard() => AddPlayer(("LinkNpc", _cartId), ("EscortWork", 2), ("SeatOrder", 2));

    private CGameObject AddCart(params (string Name, object Value)[] properties) =>
        Add(_cartId, CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC, default, [("Script", "EscortNpc"), ("Config", "escort_cart"), .. properties])!;
}
