using Orrin.Client.Messages;
using Orrin.Framework.Values;
using static Orrin.Client.Messages.MessageDefine.CSSwornMsg;
using static Orrin.Data.Protocol.FriendMsg;

namespace Orrin.Client.Features.Friends;

// What the player asks the server about other people. Its answers are changes of the tables.
public partial class Friendships
{
    /// <summary>Asks a player to be a friend.</summary>
    public void AddFriend(string name) => Send(CH_AddFriend, WideStr.Make(name), 0);

    /// <summary>Puts a player on the black list, after a question.</summary>
    public void AddBlackList(string name) =>
        AskBefore("FriendPanel_Title_ConfirmMoveToBlackList", name, () => Send(CH_AddBlackList, WideStr.Make(name)));

    /// <summary>Answers somebody who has asked.</summary>
    public static void Answer(FriendRecordItem asked, bool isWelcome) =>
        Send(isWelcome ? CH_ConfirmAddFriend : CH_FriendIgnore, asked.id, 0);

    public static void AnswerAll(bool isWelcome) => Send(CH_OneKeyConfirmAddFriend, isWelcome ? 1 : 0);

    /// <summary>Ends a friendship, after a question.</summary>
    public static void DeleteFriend(string name) =>
        AskBefore("FriendPanel_Title_ConfirmDeleteFriend", name, () => Send(CH_DelFriend, WideStr.Make(name)));

    /// <summary>Forgets a foe, after a question.</summary>
    public static void DeleteEnemy(string name) =>
        AskBefore("FriendPanel_Title_ConfirmDeleteEnemy", name, () => Send(CH_DelEnemy, WideStr.Make(name)));

    /// <summary>Takes somebody from the black list, after a question.</summary>
    public static void Unblock(FriendRecordItem blocked) => AskBefore(
        "FriendPanel_Title_ConfirmMoveOutBlackList", blocked.name, () => Send(CH_DelBlackList, WideStr.Make(blocked.name), blocked.id));

    public static void AskForRecommended() => Send(CH_FriendGetCm, 0, WideStr.Make(""));

    public static void AskForNearby() => Send(CH_FriendNearby);

    /// <param name="gift">1 to 3 are the gifts for men, 4 to 6 those for women.</param>
    public static void SendGift(string uid, int gift) => Send(CH_SendGift, uid, gift);

    /// <summary>Asks a friend to swear an oath.</summary>
    public static void OnLogicRequestSworn(string targetUid) => Send(CS_FRIEND_APPLAY_SWORN, targetUid);

    /// <param name="result">1 accepts the oath.</param>
    public static void OnClientReplySwornResult(string name, int result) => Send(CS_FRIEND_APPLAY_SWORN_REPLY, WideStr.Make(name), result);

    /// <summary>Calls a sworn friend for help, or without a name all of them.</summary>
    public static void OnClientFindHelper(string name = "")
    {
        if (name.Length > 0)
            Send(CS_FRIEND_SEEK_AID, WideStr.Make(name));
        else
            Send(CS_FRIEND_SEEK_AID);
    }

    /// <summary>Gives a sworn friend another title.</summary>
    public static void OnSwornModifyAppellation(string name, string newName) =>
        Send(CS_FRIEND_CHANGE_FRIEND_TITILE, WideStr.Make(name), WideStr.Make(newName));

    public static void OnLogicRemoveSworn(string name) => Send(CS_FRIEND_DEL_SWORN, WideStr.Make(name));

    /// <summary>Goes to a sworn friend who has called.</summary>
    public static void OnClientAgreeHelp(string name) => Send(CS_FRIEND_AID, WideStr.Make(name));

    /// <summary>Takes the day's award for the dearest friend.</summary>
    public static bool OnLogicIntimacyGetAward() => Send(CS_FRIEND_INTIMACY_AWARD);

    /// <summary>Asks several players to be friends.</summary>
    public static bool OnLogicOneKeAdd(IEnumerable<string> names) => Send(CS_FRIEND_ADD_FRIEND_BY_ONE_KEY, [.. names.Select(WideStr.Make)]);

    private static bool Send(Enum about, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, [about, .. values]);

    private static void AskBefore(string question, string name, Action agreed) => SystemPrompt.ShowMsgBox(
        "", UtilTools.FormatWith(TextManager.GetUIString(question), Text.Escape(name)), PromptType.Style.CANCEL_OK, _ => agreed());
}
