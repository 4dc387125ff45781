using Orrin.Client.Messages;
using Orrin.Framework.Values;
using static Orrin.Client.Messages.MessageDefine.CSSwornMsg;
using static Orrin.Data.Protocol.FriendMsg;

namespace Orrin.Client.Features.Friends;

// Requests to the server.
public partial class Friendships
{
    /// <summary>Sends a friend request.</summary>
    public void AddFriend(string name) => Send(CH_AddFriend, WideStr.Make(name), 0);

    /// <summary>Puts a player on the black list, after a confirmation.</summary>
    public void AddBlackList(string name) =>
        Confirm("FriendPanel_Title_ConfirmMoveToBlackList", name, () => Send(CH_AddBlackList, WideStr.Make(name)));

    /// <summary>Accepts or declines a friend request.</summary>
    public static void Answer(FriendRecordItem sender, bool isAccepted) =>
        Send(isAccepted ? CH_ConfirmAddFriend : CH_FriendIgnore, sender.id, 0);

    public static void AnswerAll(bool isAccepted) => Send(CH_OneKeyConfirmAddFriend, isAccepted ? 1 : 0);

    /// <summary>Ends a friendship, after a confirmation.</summary>
    public static void DeleteFriend(string name) =>
        Confirm("FriendPanel_Title_ConfirmDeleteFriend", name, () => Send(CH_DelFriend, WideStr.Make(name)));

    /// <summary>Removes an enemy from the list, after a confirmation.</summary>
    public static void DeleteEnemy(string name) =>
        Confirm("FriendPanel_Title_ConfirmDeleteEnemy", name, () => Send(CH_DelEnemy, WideStr.Make(name)));

    /// <summary>Removes a player from the black list, after a confirmation.</summary>
    public static void Unblock(FriendRecordItem blocked) => Confirm(
        "FriendPanel_Title_ConfirmMoveOutBlackList", blocked.name, () => Send(CH_DelBlackList, WideStr.Make(blocked.name), blocked.id));

    public static void RequestRecommended() => Send(CH_FriendGetCm, 0, WideStr.Make(""));

    public static void RequestNearby() => Send(CH_FriendNearby);

    /// <param name="gift">1 to 3 are the gifts for men, 4 to 6 those for women.</param>
    public static void SendGift(string uid, int gift) => Send(CH_SendGift, uid, gift);

    /// <summary>Asks a friend to swear an oath.</summary>
    public static void OnLogicRequestSworn(string targetUid) => Send(CS_FRIEND_APPLAY_SWORN, targetUid);

    /// <param name="result">1 accepts the oath.</param>
    public static void OnClientReplySwornResult(string name, int result) => Send(CS_FRIEND_APPLAY_SWORN_REPLY, WideStr.Make(name), result);

    /// <summary>Calls a sworn friend for help, or without a name all who can be called.</summary>
    public static void OnClientFindHelper(string name = "")
    {
        if (name.Length > 0)
            Send(CS_FRIEND_SEEK_AID, WideStr.Make(name));
        else
            Send(CS_FRIEND_SEEK_AID);
    }

    /// <summary>Gives a sworn friend a title.</summary>
    public static void OnSwornModifyAppellation(string name, string newName) =>
        Send(CS_FRIEND_CHANGE_FRIEND_TITILE, WideStr.Make(name), WideStr.Make(newName));

    public static void OnLogicRemoveSworn(string name) => Send(CS_FRIEND_DEL_SWORN, WideStr.Make(name));

    /// <summary>Accepts a sworn friend's call for help.</summary>
    public static void OnClientAgreeHelp(string name) => Send(CS_FRIEND_AID, WideStr.Make(name));

    /// <summary>Takes the daily award for the closest friend.</summary>
    public static bool OnLogicIntimacyGetAward() => Send(CS_FRIEND_INTIMACY_AWARD);

    /// <summary>Sends several friend requests.</summary>
    public static bool OnLogicOneKeAdd(IEnumerable<string> names) => Send(CS_FRIEND_ADD_FRIEND_BY_ONE_KEY, [.. names.Select(WideStr.Make)]);

    private static bool Send(Enum request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, [request, .. values]);

    private static void Confirm(string question, string name, Action action) => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(TextManager.GetUIString(question), Text.Escape(name)), PromptType.Style.CANCEL_OK, _ => action());
}
