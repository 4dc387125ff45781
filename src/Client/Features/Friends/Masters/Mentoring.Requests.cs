using Orrin.Client.Messages;
using Orrin.Framework.Values;
using static Orrin.Client.Messages.MessageDefine.CSMasterAprtcMsg;

namespace Orrin.Client.Features.Friends;

// Requests to the server about masters and apprentices.
public partial class Mentoring
{
    /// <summary>Asks another player to become the player's master or apprentice.</summary>
    /// <param name="flag">1 for a master, 0 for an apprentice.</param>
    public static bool OnLogicQueryAddMA(int flag, string uid) => uid.Length > 0 && Send(CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, uid, flag);

    /// <summary>Accepts or declines a request.</summary>
    public static bool OnLogicAgreeMAApply(string uid, MAApplyType type, bool agree) =>
        uid.Length > 0 && Send(CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, uid, (int)type, agree ? 0 : 1);

    /// <summary>Leaves a master or parts from an apprentice. Such an apprentice graduates if ready for it.</summary>
    public static bool OnLogicRemoveMA(string uid) => uid.Length > 0 && Send(CS_MASTERAPRTC_REQUEST_DELETE_MASTERAPRTC, uid);

    public static bool OnLogicFindMAByName(string name) => name.Length > 0 && Send(CS_MASTERAPRTC_NAME_FIND, WideStr.Make(name));

    public static bool OnLogicMAApplyList() => Send(CS_MASTERAPRTC_REQUEST_APPLY);

    /// <summary>Pays for a lesson of an apprentice, with copper or with gold.</summary>
    public static bool OnLogicMAReleaseTask(string uid, bool copper) =>
        uid.Length > 0 && Send(CS_MASTERAPRTC_RELEASE_TASK, uid, copper ? 0 : 1);

    /// <summary>Pays for lessons of all apprentices who can have one now.</summary>
    public static bool OnLogicMAOneKey(bool copper) => Send(CS_MASTERAPRTC_ONE_KEY_RELEASE_TASK, copper ? 0 : 1);

    /// <summary>Asks the master for the lesson with this quest.</summary>
    public static bool OnLogicMAApplyTask(int taskID) => Send(CS_MASTERAPRTC_APPLY_TASK, taskID);

    public static bool OnLogicMAAgreeTaskApply(string uid) => uid.Length > 0 && Send(CS_MASTERAPRTC_GET_APPLYTASK, uid);

    public static bool OnLogicMATaskApplyList() => Send(CS_MASTERAPRTC_REQUEST_APPLYTASK);

    public static bool OnLogicMAGiveUpTask(int taskID) => Send(CS_MASTERAPRTC_RELIEVE_TASK, taskID);

    /// <summary>Begins the trial of a graduate.</summary>
    public static bool OnLogicMARequestFight(string name) => Send(CS_MASTERAPRTC_FITHT_PRENCTICE, WideStr.Make(name));

    public static bool OnLogicMARequestGetAward(string name) => Send(CS_MASTERAPRTC_GET_FIGHT_AWARD, WideStr.Make(name));

    /// <param name="flag">1 for masters, 0 for apprentices.</param>
    public static bool OnLogicQueryMAList(int flag) => Send(CS_MASTERAPRTC_QUERY_RECRUIT, flag);

    /// <summary>Publishes that the player looks for a master or for apprentices.</summary>
    /// <param name="type">1 for a master, 0 for apprentices.</param>
    public static bool OnLogicMAComfirmRecurit(int type, string content) => Send(CS_MASTERAPRTC_ISSUE_RECRUIT, type, WideStr.Make(content));

    public static bool OnLogicMACancelRecurit() => Send(CS_MASTERAPRTC_CANCLE_RECRUIT);

    /// <summary>Asks the player's master to pay for a lesson.</summary>
    public static bool OnLogicAMRequestTask() => Send(CS_MASTERAPRTC_APPLAY_RELEASE_TASK);

    public static bool OnLogicGetMasterTaskAward() => Send(CS_GET_FINISH_APRTC_AWARD);

    /// <summary>Asks for the graduation progress of the player or of an apprentice.</summary>
    public static bool OnLogicMAProcess(string name) => Send(CS_GET_APRTC_PLAN, WideStr.Make(name));

    /// <param name="flag">1 lets an apprentice graduate; 0 asks the player's master for the player's own graduation.</param>
    public static bool OnLoginRequestAsMaster(string name, int flag) =>
        Send(flag == 1 ? CS_FINISH_APRTC_PLAN : CS_APRTC_APPLAY_FINISH_PLAN, WideStr.Make(name));

    private static bool Send(Enum request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE, [request, .. values]);
}
