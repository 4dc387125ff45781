using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Framework.Values;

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

    public bool IsInFriendList(string name) => friendRecord.IsMyFriend(name);

    public bool IsInBlackList(string name) => blackListRecord.HasKey(name);

    /// <summary>Players of other servers may share their names.</summary>
    public bool IsInBlackByUID(string uid) => uid.Length > 0 && blackListRecord.GetAllData().Values.Any(blocked => blocked.id == uid);

    /// <summary>Asks a player to be a friend.</summary>
    public void AddFriend(string name) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, WideStr.Make(name), 0);

    /// <summary>Puts a player on the black list, after a question.</summary>
    public void AddBlackList(string name) => SystemPrompt.ShowMsgBox(
        "", TextManager.GetString("FriendPanel_Title_ConfirmMoveToBlackList", Text.Escape(name)), PromptType.Style.CANCEL_OK,
        _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddBlackList, WideStr.Make(name)));

    /// <summary>Shows or hides one of the two notices of the main window that somebody took revenge.</summary>
    /// <param name="index">1 or 2.</param>
    public void SetMainpanelTip(int index, bool shown) => Unbuilt.Here();

    private void RegistPlayerOnlineChange() => Unbuilt.Here();

    private void OnReceiveSwornMsg(MessageValues read) => Unbuilt.Here();
}
