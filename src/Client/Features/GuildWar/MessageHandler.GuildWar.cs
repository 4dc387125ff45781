namespace Orrin.Client.Messages;

public static partial class MessageHandler
{
    /// <summary>Asks when the guilds' war begins.</summary>
    public static void OnLogicQueryWarStartDate() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY);

    /// <summary>Asks what today's war brings, once the server's day has begun.</summary>
    public static void RequireWarStateToday(int hour)
    {
        if (UtilTools.IsAfterDayTime(hour, 0))
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY_TODAY);
    }

    /// <summary>Asks who has asked for an auction.</summary>
    public static void OnLogicQueryAuctionPetitionList() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, (int)MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_LIST, 0, 0);
}
