using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Activities;

/// <summary>Activities that give rewards, as the operator sets them up.</summary>
public sealed class Welfare : RoleFeature
{
    public static int activityState;
    public static BelongType curRequestType = BelongType.BELONG_TYPE_ALL;
    public static int CycleAwardID = -1;
    public static bool ActivityNoticed;
    public static Action? GetActivityListCallBack;
    public static Action<WelfareInfo>? ShowActivityAwardCallBack;
    public static Action<int, bool>? ShowActivity;

    /// <summary>The welfare activities, by the number of their <see cref="BelongType"/>.</summary>
    public static Dictionary<int, List<WelfareInfo>> welfareDic { get; } = [];

    /// <summary>Activities of which the player will be told.</summary>
    public static Queue<WelfareInfo> NoticeActivities { get; } = [];

    public readonly DynamicActivityRecordData dynamicActivityRecordData = new();
    public readonly EventBuffRecordData eventBuffData = new();

    /// <summary>The mirrors of the tables that some activities bring along.</summary>
    public readonly OpActivityCompleteRecordData opActivityCompleteRecordData = new();
    public readonly OpActivityDoingRecordData opActivityDoingRecordData = new();

    public override void OnEnter()
    {
        Mirror(dynamicActivityRecordData);
        Mirror(eventBuffData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustomInfo);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, OnMsgOperateActivityCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ACT_WISH, OnResceiveWishMsg);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ACT_PRINCESS_BLESS, OnPrincessBless);
    }

    public override void OnReady()
    {
        const int AllGroups = 4;
        OnLogicRequestWelfareList(AllGroups);
    }

    /// <summary>Asks for the activities that give rewards.</summary>
    /// <param name="type">One of their groups; 4 stands for all.</param>
    public static void OnLogicRequestWelfareList(int type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, MessageDefine.CustomToServer.CS_DYNAMIC_ACT_LIST, type);

    public static WelfareInfo? GetWelfareInfoByID(int id) => Unbuilt.Here<WelfareInfo?>(null);

    private void ServerToCustomInfo(MessageValues read) => Unbuilt.Here();

    private void OnMsgOperateActivityCallBack(MessageValues read) => Unbuilt.Here();

    private void OnResceiveWishMsg(MessageValues read) => Unbuilt.Here();

    private void OnPrincessBless(MessageValues read) => Unbuilt.Here();
}
