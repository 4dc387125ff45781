/*
 * Keeps the role's social tables and reacts to what the server says about them. OnEnter mirrors
 * the records, then registers OnReceiveSwornMsg for custom messages and one listener each for
 * friends and enemies coming or going. Messages about aid, oaths, recommendations and intimacy
 * awards end in a prompt or a window; online changes end in ShowNotice. The list checks look up
 * the same records by name or id, so they reflect what has been mirrored so far.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Team;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's friends, enemies and blocked players.</summary>
public sealed partial class Friendships : RoleFeature
{
    public readonly FriendRecordData friendRecord = new();
    public readonly FriendApplyRecordData applyRecord = new();
    /// <summary>
    /// Shares its class with nearRecommendRecord, and the table name is what tells the two apart.
    /// The window for adding friends quickly reads neither of them but nearbyRecomRecordData.
    /// </summary>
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
        Handle(CallbackDefine.SERVER_CUSTOMMSG_FRIEND, OnReceiveSwornMsg);
        friendRecord.OnlineChange.Add(this, FriendOnlineChange);
        enemyRecord.OnlineChange.Add(this, EnemyOnlineChange);
    }

    /// <summary>
    /// The player's own name gives false before the record is looked up.
    /// </summary>
    public bool IsInFriendList(string name) => name != Role.Name && friendRecord.IsMyFriend(name);

    public bool IsInBlackList(string name) => blackListRecord.HasKey(name);

    /// <summary>Unlike names, ids are unique across servers.</summary>
    public bool IsInBlackByUID(string uid) => uid.Length > 0 && blackListRecord.GetAllData().Values.Any(blocked => blocked.id == uid);

    /// <summary>Shows players whom the server recommends as friends.</summary>
    public void SystemRecommandCallBack()
    {
        // Copied, since the window may open only in the next scene, where the role has new tables.
        List<FastAddFriendUnit> people = [.. nearbyRecomRecordData.GetAllData().Values.Select(FastAddFriendUnit.Of)];
        // An empty list or a locked friends feature ends the recommendation silently. The check is
        // made when the message comes, not when the window opens.
        if (IsUnlocked && people.Count > 0)
            FastAddFriendPanel.Show(people, TextManager.GetUIString("FriendPanel_FastAddFriend"));
    }

    /// <summary>Offers the leader of the player's team as a friend. Not used.</summary>
    public void FastAddFriendWithTeamLeader()
    {
        if (Role.Get<Teams>().GetTeamLeader() is { } leader && !IsInFriendList(leader.memName) && !IsInBlackList(leader.memName))
            FastAddFriendPanel.Show([FastAddFriendUnit.Of(leader)]);
    }

    private bool IsUnlocked => Role.Get<Functions>().CheckFuncActivity(FuncType.Friends, false);

    /// <summary>
    /// A friend who leaves gives no notice, whereas EnemyOnlineChange reports both directions.
    /// </summary>
    private static void FriendOnlineChange(FriendRecordItem friend)
    {
        if (friend.online == 1)
            ShowNotice("FriendPanel_FriendOnline", friend);
    }

    private static void EnemyOnlineChange(FriendRecordItem enemy) =>
        ShowNotice(enemy.online == 1 ? "FriendPanel_EnemyOnline" : "FriendPanel_EnemyOffline", enemy);

    /// <summary>
    /// The name is escaped because players choose it: markup in it is to appear as text and not to
    /// style the notice.
    /// </summary>
    private static void ShowNotice(string key, FriendRecordItem player) =>
        SystemText.ShowMsgTips(UtilTools.FormatWith(TextManager.GetUIString(key), Text.Escape(player.name)));

    /// <summary>
    /// The first value names the kind of message, and the texts are read after it, so the order of
    /// the reads has to follow the message. Kinds without a case are ignored.
    /// </summary>
    private void OnReceiveSwornMsg(MessageValues message)
    {
        switch ((MessageDefine.SCSwornMsg)message.Int())
        {
            case MessageDefine.SCSwornMsg.S2C_SEEK_AID:
                string caller = message.Text();
                // No refusal is passed, so declining to help sends no answer. An oath request
                // below does answer both ways: 1 to accept, 0 to refuse.
                ShowRequest("aid", caller, "SwornPanel_SwornHelper", "SwornPanel_Helper", () => OnClientAgreeHelp(caller));
                break;
            case MessageDefine.SCSwornMsg.S2C_APPLAY_SWORN:
                string friend = message.Text();
                ShowRequest("oath", friend, "SwornPanel_ApplyContent", "SwornPanel_Apply",
                    () => OnClientReplySwornResult(friend, 1), () => OnClientReplySwornResult(friend, 0));
                break;
            case MessageDefine.SCSwornMsg.S2C_FRIEND_SYSTEM_RECOMMEND:
                SystemRecommandCallBack();
                break;
            case MessageDefine.SCSwornMsg.S2C_FRIEND_INTIMACY_AWARD:
                TaskAwardPanel.Show(AwardManager.ConvertToList(message.Text()), TaskAwardPanel.AwardType.getAward);
                break;
        }
    }

    /// <summary>
    /// The first argument joins kind and name, such as "aid Mei Lan" and "oath Mei Lan", so two
    /// kinds of request from one person stay distinct. A null refuse means that nothing is to be
    /// done on refusal.
    /// </summary>
    private static void ShowRequest(string kind, string name, string content, string title, Action accept, Action? refuse = null) =>
        SystemPrompt.ShowPlayerQuestion(
            $"{kind} {name}", UtilTools.FormatWith(TextManager.GetUIString(content), Text.Escape(name)),
            accept, refuse, title, "SwornAccept", "SwornRefuse");
}
