using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Role;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Wars between guilds, and the auctions about them.</summary>
public sealed class GuildWars : RoleFeature
{
    public bool isRequestWarStateFirst;
    public bool IsRequestWarState;
    public bool IsRequestAuctionState;

    /// <summary>Somebody has bid more than the player's guild.</summary>
    public bool isAuctionBeyond;
    public string txtAuctionBeyondTitle = "";
    public string txtAuctionBeyond = "";

    public override void OnEnter()
    {
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, OnPlunderServerMsgReceive);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, OnMsgGuildCrossDataCallBack);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_GVG_LOGIC, OnMsgGuildCrossSceneDataCallBack);
    }

    /// <summary>Asks when the guilds' war begins.</summary>
    public static void OnLogicQueryWarStartDate() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY);

    /// <summary>Asks what today's war brings, once the server's day has begun.</summary>
    public static void RequireWarStateToday(int hour)
    {
        if (UtilTools.IsAfterDayTime(hour, 0))
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY_TODAY);
    }

    /// <summary>Asks who has asked for an auction.</summary>
    public static void OnLogicQueryAuctionPetitionList() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, MessageDefine.C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_LIST, 0, 0);

    /// <summary>Those who lead the guild see who has asked for an auction while one is on.</summary>
    public void AuctionRequestList()
    {
        if (Role.miGuildPosition is 0 or 1 && (IsInPlunderAuctionTime() || IsInCityAuctionTime()))
            OnLogicQueryAuctionPetitionList();
    }

    /// <summary>The server's time is known: asks what its day brings.</summary>
    public void RequestWarState()
    {
        OnLogicQueryWarStartDate();
        isRequestWarStateFirst = IsRequestAuctionState = true;
        if (Role.mPlayerMainPanel != null)
        {
            PlayerMainPanel.Get<GuildWarTips>()?.ShowAuctionTip(false);
            PlayerMainPanel.Get<GuildWarTips>()?.ShowGuildWarTip(false);
        }
        RequireWarStateToday(Role.server_fresh_time);
        AuctionRequestList();
    }

    public bool IsInPlunderAuctionTime() => Unbuilt.Here(false);

    public bool IsInCityAuctionTime() => Unbuilt.Here(false);

    private void OnPlunderServerMsgReceive(MessageValues read) => Unbuilt.Here();

    private void OnMsgGuildCrossDataCallBack(MessageValues read) => Unbuilt.Here();

    private void OnMsgGuildCrossSceneDataCallBack(MessageValues read) => Unbuilt.Here();
}
