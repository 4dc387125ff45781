/*
 * Holds what the friend offer needs to know about a player, whichever table the player comes from.
 * The Of methods copy a nearby or recommended player, or a team member, into the same fields, and
 * Card turns these into what a row displays.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.Features.Team;

namespace Orrin.Client.Features.Friends;

/// <summary>A player who is offered as a friend.</summary>
public sealed class FastAddFriendUnit
{
    public string uid = "";
    public int level;
    public int sex;
    public int job;
    public int nation;
    public string roleName = "";
    public int vipLevel;
    public int powerValue;

    /// <summary>A remark to show beside the player. It is never set.</summary>
    public string extraInfo = "";

    /// <summary>
    /// The unit has no guild field, so the guild argument stays empty.
    /// </summary>
    public Information Card => new(roleName, level, "", sex, job) { Nation = nation, Vip = vipLevel, Power = powerValue };

    public static FastAddFriendUnit Of(NearbyRecomRecordItem player) => new()
    {
        uid = player.UID,
        roleName = player.PlayerName,
        level = player.Level,
        nation = player.Nation,
        job = player.Job,
        sex = player.Sex,
        powerValue = player.Power,
        vipLevel = player.VipLevel,
    };

    /// <summary>
    /// Sets no VIP level, so a team member's stays 0.
    /// </summary>
    public static FastAddFriendUnit Of(TeamMemeberRecordItem member) => new()
    {
        uid = member.uid,
        roleName = member.memName,
        level = member.level,
        nation = member.country,
        job = member.job,
        sex = member.sex,
        powerValue = member.battleAbility,
    };
}
