using Orrin.Client.Features.Social;

namespace Orrin.Client.Features.Friends;

/// <summary>Another player in a list, such as that of friends or of enemies.</summary>
public sealed class FriendRecordItem
{
    public string id = "";
    public string name = "";
    public int country;
    public int level;
    public int _vipLevel;
    public int job;
    public int sex;
    public int power;
    public int type;

    /// <summary>For friends and enemies: 1 while online.</summary>
    public int online;
    public long lastTime;

    /// <summary>When the player can call this sworn friend for help again.</summary>
    public long sowrnAisTime;
    public int intimacyLevel;
    public int intimacyExp;
    public int sumFlower;
    public int weekFlower;
    public int sendFlower;
    public int receiveFlower;
    public int teamID;

    /// <summary>1 for sworn brothers and sisters.</summary>
    public int relation;
    public string appellation = "";
    public int hatred;
    public long time;
    public string guildname = "";

    /// <summary>Limited to the highest level in the table.</summary>
    public int vipLevel => CGameObject.GetClientVip(_vipLevel);

    public Information Card => new(name, level, guildname, sex, job) { Nation = country, Vip = vipLevel, Power = power };
}
