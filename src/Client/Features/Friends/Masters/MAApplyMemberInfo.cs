/*
 * Carries a player from a server list or the member record to the request window and the player's
 * menu, which draw it through Card.
 */
using Orrin.Client.Features.Social;

namespace Orrin.Client.Features.Friends;

/// <summary>A player in a list about masters and apprentices.</summary>
public sealed class MAApplyMemberInfo
{
    public string uid = "";
    public string name = "";
    public int sex;
    public int job;
    public int lv;
    public string content = "";
    public int vipLevel;
    public int nation;
    public int fight;
    public string guildName = "";
    public MAApplyType applyType = MAApplyType.MAX;

    public Information Card => new(name, lv, guildName, sex, job) { Nation = nation, Vip = vipLevel, Power = fight };
}

/// <summary>
/// Sent as a number; APPLY_FOR_MASTER means that the sender wants the player as master.
/// </summary>
public enum MAApplyType
{
    RECRUIT_APPRENTICE = 0,
    APPLY_FOR_MASTER = 1,
    MAX = 2,
}
