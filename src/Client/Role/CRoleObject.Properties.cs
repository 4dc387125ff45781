using Orrin.Framework.Tools;

namespace Orrin.Client.Role;

/// <summary>What the server says of the role, ready to read.</summary>
public partial class CRoleObject
{
    public int mContinueKillNum;
    public int mCurTitle;
    public int miGuildVoicePer;
    public int SkillPoint;
    public int dayChaseNum;
    public int mGuildLevel;
    public int HighestFloor;
    public int TowerResetNum;
    public int TowerSweepNum;

    /// <summary>The most battle ability that the role ever had; <see cref="power"/> is today's.</summary>
    public int maxPower;
    public int power;
    public int lastPower;

    public long mcurExp;
    public long mupgradeExp;
    public int DailyTeamSecretTimes;
    public int mcurFillCheck;
    public int sumFlower;
    public int weekFlower;
    public int offerScore;
    public int offerTakeTaskPro;
    public int smeltLevel;
    public int autoMatch;
    public int pleadNum;
    public int insultNum;

    /// <summary>Who shares it sees the same creatures; -1 for none.</summary>
    public int groupID = -1;
    public int lastQinggongEnergy;
    public int maxQinggongEnergy;
    public int mWorshipNum;
    public int mTeamScreteTimes;
    public int mTotalPay;
    public long BoughtVipItem;
    public int auctionStallNum;
    public int auctionProfit;
    public int CumulativeDay;
    public int CumulativeAwardsTimes;
    public int VipExp;

    /// <summary>A bit for each VIP level whose gift was taken.</summary>
    public long vipPickItem;
    public int vipPickFlag;
    public int SevenDayObjStarNum;
    public int SevenDayObjStarAward;
    public int SevenDayGiftAward;

    /// <summary>When the role was made, in seconds since 1970.</summary>
    public long OnLineDay;
    public int stiffState;
    public long limitGiftData;
    public long PlayerFundFlag;
    public int inJailTime;
    public int secretIndex;
    public int DailyDeadTimes;

    /// <summary>The player whom the role hunts.</summary>
    public string chaseName = "";
    public float totalWeeklyScore;
    public bool weeklyScoreSwitch;

    /// <summary>Above 0 while the role fights.</summary>
    public int fightState;

    /// <summary>Fired with true when a fight begins, with false when it ends.</summary>
    public readonly UserDelegate onFightStateChange = new();

    /// <summary>Every target in reach may be chosen.</summary>
    public bool mbCantAttackNpc = true;

    /// <summary>Whom the role selected last, by identity; empty for nobody.</summary>
    public string mstrSelectIdent = "";

    /// <summary>1 while the role attacks the flags of guilds.</summary>
    public int IsAttackGuildFlag;
    public int mFeedVal;
    public int WorldLevelAddExp;
    public int WorldLevelTotalExp;
    public int gaintDecHurtRate;

    public int rouletteFreeNum;
    public long rouletteLastTime;
    public int rouletteDayTotalNum;
    public int rouletteLevel;
    public readonly UserDelegate rouletteFreeCallback = new();
    public readonly UserDelegate rouletteCountDownCallback = new();
    public readonly UserDelegate rouletteTotalNumUpdateCallback = new();
    public readonly UserDelegate rouletteLevelUpdateCallback = new();

    public int EscortID;

    /// <summary>The model of the van that the role guards.</summary>
    public string lastVan = "";

    /// <summary>The handler of "FightState", which the model also calls when it comes to rest.</summary>
    public void OnPropFightStateChange(string propName) => Unbuilt.Here();

    public void OnPropEscortIDChange(string propName) => Unbuilt.Here();

    public void TotalPayChanged(string propName) => Unbuilt.Here();

    public void OnPlayerTotalPayReal(string propName) => Unbuilt.Here();

    /// <summary>Plays the music of the main quest's step, or else the scene's.</summary>
    public void OnPropMainStepUpdate(string propName, bool bStopBgSound) => Unbuilt.Here();
}
