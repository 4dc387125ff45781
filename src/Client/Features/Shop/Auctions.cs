/*
 * Reads the auction stall number and profit from the role's properties at each access, so neither
 * is stored here, and starts listening to the server's auction messages when the role enters.
 */
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Shop;

/// <summary>What the player offers and bids in the auction.</summary>
public sealed class Auctions : RoleFeature
{
    public int auctionStallNum => Role.IntOf(ObjPropDefine.PropAuctionStallNum, 0);

    public int auctionProfit => Role.IntOf(ObjPropDefine.PropAuctionProfit, 0);

    public override void OnEnter() => Hear(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, OnAuctionMsgReceive);

    public override void OnReady() => InitAuction();

    private void InitAuction() => Unbuilt.Here();

    private void OnAuctionMsgReceive(MessageValues read) => Unbuilt.Here();
}
