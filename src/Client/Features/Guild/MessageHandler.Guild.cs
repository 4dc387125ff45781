/*
 * Sends the two guild queries that need no arguments, each just a message id under the guild
 * header.
 */
namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    public static void OnLogicQueryGuildInfo() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)MessageDefine.CSGuildMsg.CS_GUILD_GUILD_INFO);

    public static void OnLogicRequestGuildSkills() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILD, (int)MessageDefine.CSGuildMsg.CS_GUILD_GET_SKILL_LIST);
}
