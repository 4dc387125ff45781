namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Says whether the role attacks the flags of other guilds.</summary>
    public static void SetAttackMode(int flag) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, (int)MessageDefine.GuildFlagC2SMsg.GF_C2S_MSG_IS_ATTACK_FLAG, flag);
}
