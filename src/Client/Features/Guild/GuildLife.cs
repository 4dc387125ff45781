using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Guild;

/// <summary>The player's guild: its members, its skills and its feast.</summary>
public sealed class GuildLife : RoleFeature
{
    private const int GiftMessageLength = 6;

    public readonly GuildMutualRecordData guildMutualRecordData = new();

    // The feast: the identity of the one who pours, how merry it is, and how many drink.
    public string curDrinkNpcUid = "";
    public int curDrinkLevel;
    public int curDrinkPlayerCount;

    public int mGuildLevel => Role.IntOf(ObjPropDefine.PropGuildLevel, 0);

    public int miGuildVoicePer => Role.IntOf(ObjPropDefine.GuildVoicePer, 0);

    public override void OnEnter()
    {
        Mirror(guildMutualRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_VIRTUALREC_ADD, OnMsgGuildListCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD, OnMsgGuildInfoCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_ACTIVITY, OnMsgGuildActivityCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE, OnMsgGuildDineCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS, OnGuildBoss);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_PRESENT, OnShowGift);
    }

    public override void OnReady()
    {
        InitGuild();
        OnLogicQueryGuildInfo();
        OnLogicRequestGuildSkills();
    }

    public static void OnLogicQueryGuildInfo() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_GUILD_INFO);

    /// <summary>Asks who is in the guild.</summary>
    public static void OnLogicQueryGuildMember() => Unbuilt.Here();

    public static void OnLogicInviteGuild(string name) => Unbuilt.HereForPress();

    public static void OnLogicApplyGuildByName(string guild) => Unbuilt.HereForPress();

    public static void OnLogicRequestGuildSkills() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_GET_SKILL_LIST);

    /// <summary>Goes back to where the player was before he went to his guild.</summary>
    public static void OnLogicLeaveGuildStation() => Unbuilt.HereForPress();

    /// <summary>Goes home to the player's guild.</summary>
    public static void OnLogicEnterGuildStation() => Unbuilt.HereForPress();

    /// <summary>Walks to whom the guild wants caught.</summary>
    public void FindRoadGuildKidnapper() => Unbuilt.Here();

    private void InitGuild() => Unbuilt.Here();

    private static void OnShowGift(MessageValues read)
    {
        if (read.All.GetCount() == GiftMessageLength)
            FastFunctionManager.SetFunctionOpenOrClose(FastFunctionManager.FunctionType.GIFT, read.All.GetInt32(0) == 1 ? 0 : -1);
    }

    private void OnMsgGuildListCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgGuildInfoCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgGuildActivityCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgGuildDineCallBack(MessageValues read) => Unbuilt.Here();

    private void OnGuildBoss(MessageValues read) => Unbuilt.Here();
}
