using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Which guild holds a city.</summary>
/// <param name="guildOwn">Its name; empty while nobody holds the city.</param>
public sealed record CCityGuildListData(int cityId, string guildOwn, int guildIcon, string guildShortName);

/// <summary>How the guild stands that holds a city.</summary>
public sealed record CCityGuildInfoData(
    int cityId, int cityLevel, string guildOwn, int guildLevel, long guildMoney, long guildRes, long guildHowRich)
{
    /// <summary>The city's treasure, as <see cref="Character.AwardManager.GetMiBaoPlunderAllInfo"/> reads it.</summary>
    public string idItem { get; init; } = "";
}

/// <summary>How the bidding for a city stands in the list of all.</summary>
/// <param name="isAuctionEnd">1 once somebody has bought it outright.</param>
/// <param name="guildAuction">Who leads; empty while nobody bids.</param>
public sealed record CCityOccupyAuction(
    int isAuctionEnd, string guildAuction, long numAuction, string guildOwn, E_TownStepStatus stateAuction, long timeLeft);

/// <summary>A city and the bidding for it, as far as both kinds of auctions have it in common.</summary>
public abstract class CityAuctionInfo
{
    public int cityId;
    public int cityLevel;
    public string guildOwn = "";
    public int guildIcon;
    public string guildShortName = "";

    /// <summary>The city's treasure; empty without one.</summary>
    public string idItem = "";
    public int isAuctionEnd;

    /// <summary>Who leads; empty while nobody bids.</summary>
    public string nameGuildAuctiton = "";
    public long priceAuctionNow;

    /// <summary>Seconds that are left.</summary>
    public long timeEnd;
}

/// <summary>A city that a guild of its own nation can win.</summary>
public sealed class CCityOccupyInfoData : CityAuctionInfo
{
    public int guildLevel;
    public long guildRich;
    public long guildStrength;
}

/// <summary>A city that a guild of the other nation can plunder.</summary>
public sealed class CCityPlunderData : CityAuctionInfo
{
    public int numRestCanPlunder;
    public int typeMoneyCanPlunder;
    public int typeResCanPlunder;
    public long numMoneyCanPlunder;
    public long numResCanPlunder;
}

/// <summary>How the bidding for a raid stands in the list of all.</summary>
public sealed record CCityPlunderStateData(
    int stateCity, string guildPlunder, string guildPlundered, E_TownStepStatus stateAuction, long timeRest);

/// <summary>A war for a city: one of today, or one of old.</summary>
public sealed class CCityPlunderHistoryData
{
    public int cityId;

    /// <summary>1 for plunder, 2 for the city itself.</summary>
    public int warType = 1;

    /// <summary>1 when it takes place.</summary>
    public int canPlunder;
    public string time_plunder = "";
    public string guildPlunder = "";
    public string guildPlundered = "";

    /// <summary>0 until it is decided; 1 to 3 when the attackers have won, 4 to 6 when they haven't.</summary>
    public int result_plunder;
    public long numMoneyCanPlunder;
    public string strMibao = "";
}
