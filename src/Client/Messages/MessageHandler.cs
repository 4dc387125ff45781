using System.Numerics;
using Orrin.Client.Features.Activities;

namespace Orrin.Client.Messages;

/// <summary>Requests to the server and its answers. Each feature has its part in its own folder; what several of them share is here.</summary>
public static partial class MessageHandler
{
    public const string CONNECTFIGHTSERVERTIMEKEY = "ConnectFightServerTimeKey";
    public const string ENTERNORMALWORLD = "enternormalworld";
    public const string SYSTEMREDPACKET = "system_red_packet";
    public const string SYSTEMREDPACKET0 = "system_red_packet_0";
    public const string SYSTEMREDPACKET1 = "system_red_packet_1";
    public const string SYSTEMREDPACKET2 = "system_red_packet_2";
    public const string SYSTEMREDPACKET3 = "system_red_packet_3";
    public const string SYSTEMREDPACKET4 = "system_red_packet_4";

    // Payments.
    public static int backGoldNums;
    public static PayRebateType payRebateType;
    public static string mCurChargeOrder = "";
    public static string mCurOrderId = "";
    public static Action<int, int>? buySuccessCallBack;

    // The flags of guilds.
    public static Action? SceneFlagCallBack;
    public static Action<int>? RetreatFlagCallBack;

    // Activities.
    public static int activityState;
    public static BelongType curRequestType = BelongType.BELONG_TYPE_ALL;
    public static int CycleAwardID = -1;
    public static bool ActivityNoticed;
    public static Action? GetActivityListCallBack;
    public static Action<WelfareInfo>? ShowActivityAwardCallBack;
    public static Action<int, bool>? ShowActivity;

    /// <summary>The task that was handed in last.</summary>
    public static int submitTaskID;

    /// <summary>The skill that somebody is about to use.</summary>
    public static CastSkillInfo? cast_skill_info_;

    public enum PayRebateType
    {
        NONE = 0,
        OLD = 1,
        NEW = 2,
    }

    public static UserDelegate onExchangeSuccess { get; } = new();

    public static Dictionary<int, SceneFlagInfo> sceneFlagDic { get; } = [];

    /// <summary>Skills that were announced and have not begun.</summary>
    public static Dictionary<long, CastSkillInfo> mCastSkillDic { get; } = [];

    /// <summary>The welfare activities, by the number of their <see cref="BelongType"/>.</summary>
    public static Dictionary<int, List<WelfareInfo>> welfareDic { get; } = [];

    /// <summary>Activities of which the player will be told.</summary>
    public static Queue<WelfareInfo> NoticeActivities { get; } = [];

    /// <summary>A guild's flag in the scene.</summary>
    public sealed class SceneFlagInfo
    {
        public int id;
        public string guildName = "";
        public int flagType;
    }

    /// <summary>A skill that somebody uses.</summary>
    public sealed class CastSkillInfo
    {
        public long Uid;
        public string SkillID = "";
        public string StrIdent = "";
        public Vector3 TarPos;
        public float Deg;
        public int iSprint;
    }
}
