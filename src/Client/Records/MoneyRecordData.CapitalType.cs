/*
 * Gives each currency a fixed number from 0 to 11, written out so that moving a name does not
 * change its value.
 */
namespace Orrin.Client.Records;

/// <summary>What the player owns of each currency.</summary>
public partial class MoneyRecordData
{
    public enum CapitalType
    {
        CAPITAL_COPPER = 0,
        CAPITAL_Gold = 1,
        CAPITAL_SMELT = 2,
        CAPITAL_PUBLIC_OFFICE = 3,
        CAPITAL_BATTLE_SOUL = 4,
        CAPITAL_HONOR = 5,
        CAPITAL_CHIVALRY = 6,
        CAPITAL_TRADE_SILVER = 7,
        CAPITAL_CAMPVALUE = 8,
        CAPITAL_WISH = 9,
        CAPITAL_GUILD_CURRENCY = 10,
        CAPITAL_BIND_GOLD = 11,
    }
}
