using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>Whom the player knows: friends, enemies, and those whom he blocks.</summary>
public sealed class Friendships : RoleFeature
{
    public readonly FriendRecordData friendRecord = new();
    public readonly FriendApplyRecordData applyRecord = new();
    public readonly FriendBaseRecordData friendRecommendRecord = new(DataViewRecordNameDefine.FriendRecommendRecordId);
    public readonly FriendBaseRecordData nearRecommendRecord = new(DataViewRecordNameDefine.NearbyRecommendRecordId);
    public readonly NearbyRecomRecordData nearbyRecomRecordData = new();
    public readonly EnemyRecordData enemyRecord = new();
    public readonly RevengePlayerRecordData revengeRecordData = new();
    public readonly BlackListRecordData blackListRecord = new();

    public override void OnEnter()
    {
        Mirror(friendRecord);
        Mirror(applyRecord);
        Mirror(friendRecommendRecord);
        Mirror(nearRecommendRecord);
        Mirror(nearbyRecomRecordData);
        Mirror(enemyRecord);
        Mirror(revengeRecordData);
        Mirror(blackListRecord);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, OnReceiveSwornMsg);
    }

    public override void OnReady() => RegistPlayerOnlineChange();

    /// <summary>Asks a player to be a friend.</summary>
    public void AddFriend(string name) => Unbuilt.Here();

    /// <summary>Puts a player on the black list, after a question.</summary>
    public void AddBlackList(string name) => Unbuilt.Here();

    /// <summary>Shows or hides one of the two notices of the main window that somebody took revenge.</summary>
    /// <param name="index">1 or 2.</param>
    public void SetMainpanelTip(int index, bool shown) => Unbuilt.Here();

    private void RegistPlayerOnlineChange() => Unbuilt.Here();

    private void OnReceiveSwornMsg(MessageValues read) => Unbuilt.Here();
}
