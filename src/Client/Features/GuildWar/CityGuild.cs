using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

/// <summary>The guild that holds a city.</summary>
/// <param name="guildOwn">Its name, or empty if no guild holds the city.</param>
public sealed record CCityGuildListData(int cityId, string guildOwn, int guildIcon, string guildShortName);

/// <summary>A city and the state of the guild that holds it.</summary>
public sealed record CCityGuildInfoData(
    int cityId, int cityLevel, string guildOwn, int guildLevel, long guildMoney, long guildRes, long guildHowRich)
{
    /// <summary>The city's treasure, as <see cref="Character.AwardManager.GetMiBaoPlunderAllInfo"/> reads it.</summary>
    public string idItem { get; init; } = "";
}

/// <summary>A city's entry in the list of auctions.</summary>
/// <param name="isAuctionEnd">1 once a guild has paid the fixed price.</param>
/// <param name="guildAuction">The highest bidder, or empty.</param>
public sealed record CCityOccupyAuction(
    int isAuctionEnd, string guildAuction, long numAuction, string guildOwn, E_TownStepStatus stateAuction, long timeLeft);

/// <summary>The data of a city and its auction that both kinds of auctions have.</summary>
public abstract class CityAuctionInfo
{
    public int cityId;
    public int cityLevel;
    public string guildOwn = "";
    public int guildIcon;
    public string guildShortName = "";

    /// <summary>The city's treasure, or empty.</summary>
    public string idItem = "";
    public int isAuctionEnd;

    /// <summary>The highest bidder, or empty.</summary>
    public string nameGuildAuctiton = "";
    public long priceAuctionNow;

    /// <summary>The remaining seconds.</summary>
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

/// <summary>A city's entry in the list of auctions for raids.</summary>
public sealed record CCityPlunderStateData(
    int stateCity, string guildPlunder, string guildPlundered, E_TownStepStatus stateAuction, long timeRest);

/// <summary>A raid on a city or a war for it, of today or earlier.</summary>
public sealed class CCityPlunderHistoryData
{
    public int cityId;

    /// <summary>1 for a raid, 2 for a war for the city.</summary>
    public int warType = 1;

    /// <summary>Only known for wars of today: 1 if it takes place.</summary>
    public int canPlunder;
    public string time_plunder = "";
    public string guildPlunder = "";
    public string guildPlundered = "";

    /// <summary>0 until it is decided, then 1 to 3 if the attackers have won, or else 4 to 6.</summary>
    public int result_plunder;
    public long numMoneyCanPlunder;
    public string strMibao = "";
}
