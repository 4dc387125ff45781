namespace Orrin.Client.Role;

/// <summary>What the server says of the role alone, ready to read. What it says of everybody is in the base.</summary>
public partial class CRoleObject
{
    public int mContinueKillNum;
    public int mCurTitle;
    public int miGuildVoicePer;
    public int dayChaseNum;
    public int mGuildLevel;
    public int HighestFloor;
    public int TowerResetNum;
    public int TowerSweepNum;

    /// <summary>Whom the role hates most, by identity; empty for nobody.</summary>
    public string mCurHateTarget = "";

    public long mcurExp;
    public long mupgradeExp;
    public int DailyTeamSecretTimes;
    public int mcurFillCheck;
    public int weekFlower;
    public int offerScore;
    public int smeltLevel;
    public int autoMatch;
    public int pleadNum;
    public int insultNum;

    /// <summary>Who shares it sees the same creatures; -1 for none.</summary>
    public int groupID = -1;
    public int mWorshipNum;
    public int mTeamScreteTimes;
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

    /// <summary>What becomes of each property. When the role comes, all are read once, in this order.</summary>
    private static readonly PropertyHandlers<CRoleObject> s_handlers = new(
        (ObjPropDefine.PropLastObject, static (role, _) => role.OnPropLastObjectChange()),
        (ObjPropDefine.PropCantAttackNpc, static (role, _) => role.OnPropCantAttackNpcChange()),
        Keep(ObjPropDefine.SevenDayObjStarAward, static role => ref role.SevenDayObjStarAward),
        Keep(ObjPropDefine.SevenDayObjStarNum, static role => ref role.SevenDayObjStarNum),
        Keep(ObjPropDefine.RoleCreateTime, static role => ref role.OnLineDay),
        Keep(ObjPropDefine.PropCurHateTarget, static role => ref role.mCurHateTarget),
        Keep(ObjPropDefine.PropContinueKillNum, static role => ref role.mContinueKillNum),
        (ObjPropDefine.PropVipLevel, static (role, _) => role.OnPropVipLevelChange()),
        Keep(ObjPropDefine.PropCurTitle, static role => ref role.mCurTitle),
        Keep(ObjPropDefine.GuildVoicePer, static role => ref role.miGuildVoicePer),
        Keep(ObjPropDefine.PropDayChaseNum, static role => ref role.dayChaseNum),
        Keep(ObjPropDefine.PropGuildLevel, static role => ref role.mGuildLevel),
        (ObjPropDefine.PropFightState, static (role, _) => role.OnPropFightStateChange()),
        (ObjPropDefine.PropEscortID, static (role, _) => role.OnPropEscortIDChange()),
        (ObjPropDefine.PropEscortState, static (role, _) => role.OnPropEscortStateChange()),
        Keep(ObjPropDefine.PropHighestFloor, static role => ref role.HighestFloor),
        Keep(ObjPropDefine.PropTowerResetNum, static role => ref role.TowerResetNum),
        Keep(ObjPropDefine.PropTowerSweepNum, static role => ref role.TowerSweepNum),
        (ObjPropDefine.PropBattleAbility, static (role, _) => role.OnBattleAbiliChanged()),
        Keep(ObjPropDefine.PropHighestBattleAbility, static role => ref role.maxPower),
        (ObjPropDefine.PropStr, static (role, _) => role.OnSTRChanged()),
        (ObjPropDefine.PropDex, static (role, _) => role.OnAGLChanged()),
        (ObjPropDefine.PropSta, static (role, _) => role.OnSTAChanged()),
        (ObjPropDefine.PropMinAttack, static (role, _) => role.OnATKChanged()),
        (ObjPropDefine.PropMaxAttack, static (role, _) => role.OnATKChanged()),
        (ObjPropDefine.PropDefend, static (role, _) => role.OnDEFChanged()),
        (ObjPropDefine.PropHit, static (role, _) => role.OnHitChanged()),
        (ObjPropDefine.PropMiss, static (role, _) => role.OnDODGEChanged()),
        (ObjPropDefine.PropCrit, static (role, _) => role.OnCritChanged()),
        (ObjPropDefine.PropToug, static (role, _) => role.OnCRITRChanged()),
        Keep(ObjPropDefine.PropPlayerExp, static role => ref role.mcurExp),
        Keep(ObjPropDefine.PropPlayerUpgradeExp, static role => ref role.mupgradeExp),
        Keep(ObjPropDefine.PropDailyTeamSecretTimes, static role => ref role.DailyTeamSecretTimes),
        Keep(ObjPropDefine.PropFillCheckTimes, static role => ref role.mcurFillCheck),
        (ObjPropDefine.PropSumFlower, static (role, _) => role.SumFlowerChanged()),
        Keep(ObjPropDefine.PropWeekFlower, static role => ref role.weekFlower),
        (ObjPropDefine.PropOfferTakeTaskPro, static (role, _) => role.OnOfferTakeTaskProChange()),
        Keep(ObjPropDefine.PropOfferScore, static role => ref role.offerScore),
        Keep(ObjPropDefine.PropSmeltLevel, static role => ref role.smeltLevel),
        Keep(ObjPropDefine.PropAutoMatch, static role => ref role.autoMatch),
        Keep(ObjPropDefine.PropPleadNum, static role => ref role.pleadNum),
        Keep(ObjPropDefine.PropInsultNum, static role => ref role.insultNum),
        Keep(ObjPropDefine.PropGroupID, static role => ref role.groupID),
        (ObjPropDefine.PropFlyEnergy, static (role, _) => role.OnQinggongEnergyChange()),
        Keep(ObjPropDefine.PropMaxFlyEnergy, static role => ref role.maxQinggongEnergy),
        Keep(ObjPropDefine.PropWorshipTimes, static role => ref role.mWorshipNum),
        Keep(ObjPropDefine.PropTeamSecretTimes, static role => ref role.mTeamScreteTimes),
        (ObjPropDefine.PropTotalPay, static (role, _) => role.TotalPayChanged()),
        Keep(ObjPropDefine.PropBoughtVipItem, static role => ref role.BoughtVipItem),
        Keep(ObjPropDefine.PropAuctionStallNum, static role => ref role.auctionStallNum),
        Keep(ObjPropDefine.PropAuctionProfit, static role => ref role.auctionProfit),
        (ObjPropDefine.PropPlayerGlobalFlag, static (role, _) => role.OnPlayerTotalPayReal()),
        Keep(ObjPropDefine.PropCumulativeDay, static role => ref role.CumulativeDay),
        Keep(ObjPropDefine.PropCumulativeAwardsTimes, static role => ref role.CumulativeAwardsTimes),
        Keep(ObjPropDefine.PropVipExp, static role => ref role.VipExp),
        Keep(ObjPropDefine.PropPickedVipItem, static role => ref role.vipPickItem),
        Keep(ObjPropDefine.PropVipPickedFlag, static role => ref role.vipPickFlag),
        (ObjPropDefine.WorldLevelAddExp, static (role, _) => role.OnPropWorldLevelAddExpChange()),
        (ObjPropDefine.WorldLevelTotalExp, static (role, _) => role.OnPropWorldLevelTotalExpChange()),
        (ObjPropDefine.RouletteNum, static (role, _) => role.OnRouletteNumUpdate()),
        (ObjPropDefine.RouletteLastTime, static (role, _) => role.OnRouletteLastTimeUpdate()),
        (ObjPropDefine.RouletteDayMax, static (role, _) => role.OnRouletteDayMaxUpdate()),
        (ObjPropDefine.RouletteLevel, static (role, _) => role.OnRouletteLevelUpdate()),
        (ObjPropDefine.IsAttackGuildFlag, static (role, _) => role.OnIsAttackGuildFlagUpdate()),
        Keep(ObjPropDefine.StiffState, static role => ref role.stiffState),
        Keep(ObjPropDefine.LimitGiftData, static role => ref role.limitGiftData),
        Keep(ObjPropDefine.PlayerFundFlag, static role => ref role.PlayerFundFlag),
        Keep(ObjPropDefine.SevenDayGiftAward, static role => ref role.SevenDayGiftAward),
        Keep(ObjPropDefine.InJailTime, static role => ref role.inJailTime),
        (ObjPropDefine.GroupSound, static (role, _) => role.OnPropGroupSoundUpdate()),
        (ObjPropDefine.MainStepID, static (role, _) => role.OnPropMainStepUpdate()),
        Keep(ObjPropDefine.SecretIndex, static role => ref role.secretIndex),
        (ObjPropDefine.PropGaintDecHurtRate, static (role, _) => role.OnGaintDecHurtRateChanged()),
        Keep(ObjPropDefine.DailyDeadTimes, static role => ref role.DailyDeadTimes),
        Keep(ObjPropDefine.PropChaseName, static role => ref role.chaseName));

    private delegate ref T Field<T>(CRoleObject role);

    protected override void OnPropChangeCallBack(string propName)
    {
        base.OnPropChangeCallBack(propName);
        s_handlers.Call(this, propName);
    }

    protected override void RegistPropsChange()
    {
        base.RegistPropsChange();
        s_handlers.CallAll(this);
        TellAllChanges();
    }

    // Properties that are only kept.
    private static (string, Action<CRoleObject, string>) Keep(string property, Field<int> field) =>
        (property, (role, _) => role.Read(property, ref field(role)));

    private static (string, Action<CRoleObject, string>) Keep(string property, Field<long> field) =>
        (property, (role, _) => role.Read(property, ref field(role)));

    private static (string, Action<CRoleObject, string>) Keep(string property, Field<string> field) =>
        (property, (role, _) => role.Read(property, ref field(role)));
}
