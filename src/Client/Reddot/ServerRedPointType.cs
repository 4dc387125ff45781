/*
 * Each value is both the number in the server's message and the dot's index in
 * ServerRedPointManager's array, which has one place per value, so the numbers must run from 0
 * without gaps.
 */
namespace Orrin.Client.Reddot;

/// <summary>The red dots that the server sets.</summary>
public enum ServerRedPointType
{
    NEW_NOTIFY_GUILD = 0,
    NEW_NOTIFY_BATTLE_SevenDay = 1,
    NEW_NOTIFY_DAILY_ACTIVITY = 2,
    NEW_NOTIFY_TREASURE = 3,
    NEW_NOTIFY_ACHIEVEMENT = 4,
    NEW_NOTIFY_MONTHSIGN = 5,
    NEW_NOTIFY_INVEST = 6,
    NEW_NOTIFY_ACTIVITY = 7,
    NEW_NOTIFY_CHIP_COMBINE = 8,
    NEW_NOTIFY_SHOP = 9,
    NEW_NOTIFY_SEVEN_DAYS = 10,
    NEW_NOTIFY_CHAT = 11,
    NEW_NOTIFY_Limit = 12,
    NEW_NOTIFY_PRINCESS_BLESS = 13,
    NEW_NOTIFY_CHARGE = 14,
    NEW_NOTIFY_Wonderful = 15,
}
