using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.CampWar;

/// <summary>What the border's treasury holds for the auction of the battle, and what the player has won of it. The battle fills both lists.</summary>
public sealed class TreasuryGoods : RoleFeature
{
    private const int PickUp = 6;
    private const int All = -1;

    public List<PackDataViewBaseItem> curAuctionDic { get; private set; } = [];

    public List<PackDataViewBaseItem> curAuctionAwardItems { get; private set; } = [];

    public Listeners<TreasuryGoods> Changed { get; } = new();

    public void SetGoods(List<PackDataViewBaseItem> goods)
    {
        curAuctionDic = goods;
        Changed.Raise(this);
    }

    public void SetAwards(List<PackDataViewBaseItem> awards)
    {
        curAuctionAwardItems = awards;
        Changed.Raise(this);
    }

    /// <param name="index">Its place in the list; without one, all of it.</param>
    public static void OnLogicGetSelfAuction(int index = All) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY, PickUp, index);
}
