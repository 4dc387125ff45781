namespace Orrin.Client.Features.Character;

/// <summary>The data of a role that windows show.</summary>
public sealed class RoleInfo
{
    public string name = "";
    public int job;
    public int level;
    public int power;
    public int nation;
    public string guildName = "";
    public int vip;

    public string mstrPlayerSign = "";
    public long HP;
    public long maxHP;
    public long EXP;
    public long upLevelEXP;
    public int STR;
    public int INT;
    public int AGL;
    public int STA;
    public int minATK;
    public int maxATK;
    public int DEF;

    // In percent.
    public int HIT;
    public int DODGE;
    public int CRIT;
    public int CRITR;

    public int gaint;

    /// <summary>In hundredths of a percent.</summary>
    public int GaintDecHurtRate;

    // In percent.
    public int SuckBlood;
    public int VersoInjure;
    public int IncreaseInjure;
    public int ReduceInjure;
    public int IncreaseBlood;
    public int ReduceCold;
    public int CritBaseHarm;

    public int IncreaseSkillLevel;

    /// <summary>Replaces an unknown career with the recluse's.</summary>
    public static int Convert(int job) => job is 1 or 3 ? job : 2;
}
