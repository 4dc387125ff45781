/*
 * Fills in the property set of a newly created role in one pass, run by the handler that is
 * registered for new roles. The attributes that depend on level come from a table row and are
 * written unconditionally. Three static lists then supply numbers that start at 0, texts that
 * start empty and numbers with another start value, but only where the role has no such property
 * yet. The creation time is written last, again unconditionally. The lists are shared by all roles
 * and only read, so a new property usually just needs an entry in the list that fits its type and
 * start value.
 */
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// Gives each role its first properties. Clients notice when a property changes, but not when it is added, so a new role needs all of them,
/// even if they are 0.
/// </summary>
internal sealed class RoleProperties : IFeature
{
    /// <summary>
    /// Used for both the maximum and the current fly energy, so that a new role starts with a full
    /// bar: 100 of 100.
    /// </summary>
    private const int StartEnergy = 100;

    /// <summary>
    /// Start values other than 0. Pairs of a maximum and a current value, or of a highest and a
    /// current one, have to agree, as with 860 for both battle abilities. The number of nation
    /// calls comes from the constant of the calls feature, so it follows when that limit changes.
    /// </summary>
    private static readonly (string Name, int Value)[] s_numbers =
    [
        (ObjPropDefine.PropMaxFlyEnergy, StartEnergy), (ObjPropDefine.PropFlyEnergy, StartEnergy),
        (ObjPropDefine.PropBattleAbility, 860), (ObjPropDefine.PropHighestBattleAbility, 860),
        (ObjPropDefine.PropMinAttack, 45), (ObjPropDefine.PropMaxAttack, 60), (ObjPropDefine.PropDefend, 30),
        (ObjPropDefine.PropHit, 95), (ObjPropDefine.PropMiss, 5), (ObjPropDefine.PropCrit, 5), (ObjPropDefine.PropToug, 5),
        (ObjPropDefine.PropPlayerUpgradeExp, 400), (ObjPropDefine.PropMaxGaintVal, 100), (ObjPropDefine.PropGaintVal, 100),
        (ObjPropDefine.RouletteLevel, 1), (ObjPropDefine.NationCallLeftNum, Social.Calls.OfficialCallsPerDay),
        (ObjPropDefine.PropGroupID, -1),
    ];

    /// <summary>
    /// These are stored as the integer 0. A property that holds text belongs in s_texts instead,
    /// because the value's type is stored along with it. A name should be in only one of the three
    /// lists: the first list applied wins, and this one comes first.
    /// </summary>
    private static readonly string[] s_zeros =
    [
        ObjPropDefine.PropDead, ObjPropDefine.PropCantMove, ObjPropDefine.PropCantAttack, ObjPropDefine.PropCantUseSkill,
        ObjPropDefine.PropCantBeAttack, ObjPropDefine.PropSilent, ObjPropDefine.PropCamp, ObjPropDefine.PropTeamID,
        ObjPropDefine.PropNationPost, ObjPropDefine.PropInvisible, ObjPropDefine.PropShield, ObjPropDefine.PropMaxShield,
        ObjPropDefine.SuckBlood, ObjPropDefine.IncreaseInjure, ObjPropDefine.ReduceInjure, ObjPropDefine.CritBaseHarm,
        ObjPropDefine.IncreaseSkillLevel,
        ObjPropDefine.VersoInjure, ObjPropDefine.IncreaseBlood, ObjPropDefine.ReduceCold,
        ObjPropDefine.PropGaintDecHurtRate, ObjPropDefine.PSAddEffect, ObjPropDefine.PropGVGGuildRank, ObjPropDefine.PropKidnap,
        ObjPropDefine.PropPK, ObjPropDefine.PKModel, ObjPropDefine.AvoidPVP, ObjPropDefine.CrimeState, ObjPropDefine.CriminalValue,
        ObjPropDefine.ErrantryValue, ObjPropDefine.PropShowTitle, ObjPropDefine.PropChangeSkin, ObjPropDefine.PropMeridianLevel,
        ObjPropDefine.MeridianExp, ObjPropDefine.PropMasterAprtc, ObjPropDefine.PropMasterAprtcState, ObjPropDefine.PropJumpSec,
        ObjPropDefine.PropCantAttackNpc, ObjPropDefine.PropContinueKillNum, ObjPropDefine.PropVipLevel, ObjPropDefine.PropCurTitle,
        ObjPropDefine.GuildVoicePer, ObjPropDefine.PropSkillPoint, ObjPropDefine.PropDayChaseNum, ObjPropDefine.PropFightState,
        ObjPropDefine.PropFunctionState, ObjPropDefine.FuncActivityAwardState, ObjPropDefine.PropEscortID, ObjPropDefine.PropEscortState,
        ObjPropDefine.CurAction, ObjPropDefine.PropHighestFloor, ObjPropDefine.PropTowerResetNum, ObjPropDefine.PropTowerSweepNum,
        ObjPropDefine.PropPlayerExp, ObjPropDefine.PropDailyTeamSecretTimes, ObjPropDefine.PropFillCheckTimes, ObjPropDefine.PropCurFeeding,
        ObjPropDefine.DailyIntimacyAward, ObjPropDefine.SendBlessingTimes, ObjPropDefine.GetBlessingTimes, ObjPropDefine.PropSumFlower,
        ObjPropDefine.PropWeekFlower, ObjPropDefine.PropOfferTakeTaskPro, ObjPropDefine.PropOfferScore, ObjPropDefine.PropSmeltLevel,
        ObjPropDefine.PropAutoMatch, ObjPropDefine.WantedTarget, ObjPropDefine.PropPleadNum, ObjPropDefine.PropInsultNum,
        ObjPropDefine.PropWorshipTimes, ObjPropDefine.PropTeamSecretTimes, ObjPropDefine.PropTotalPay, ObjPropDefine.PropBoughtVipItem,
        ObjPropDefine.PropAuctionStallNum, ObjPropDefine.PropAuctionProfit, ObjPropDefine.PropPlayerGlobalFlag,
        ObjPropDefine.PropCumulativeDay, ObjPropDefine.PropCumulativeAwardsTimes, ObjPropDefine.PropVipExp, ObjPropDefine.PropPickedVipItem,
        ObjPropDefine.PropVipPickedFlag, ObjPropDefine.SevenDayObjStarNum, ObjPropDefine.SevenDayObjStarAward,
        ObjPropDefine.SevenDayGiftAward, ObjPropDefine.WorldLevelAddExp, ObjPropDefine.WorldLevelTotalExp, ObjPropDefine.RouletteNum,
        ObjPropDefine.RouletteLastTime, ObjPropDefine.RouletteDayMax, ObjPropDefine.StiffState, ObjPropDefine.LimitGiftData,
        ObjPropDefine.IsAttackGuildFlag, ObjPropDefine.IsTipGuildMaster, ObjPropDefine.PlayerFundFlag, ObjPropDefine.InJailTime,
        ObjPropDefine.MainStepID, ObjPropDefine.SecretIndex, ObjPropDefine.PropFrontierTransState, ObjPropDefine.UseVehicleSource,
        ObjPropDefine.AsuraCollectScore, ObjPropDefine.AsuraScore, ObjPropDefine.DailyDeadTimes, ObjPropDefine.PropTotalWeeklyScore,
        ObjPropDefine.PropWeeklyScoreSwitch, ObjPropDefine.PropGVGSkillEffect,
    ];

    /// <summary>
    /// Properties that hold text and start as an empty string, such as the weapon and cloth that
    /// ranking rows read as text.
    /// </summary>
    private static readonly string[] s_texts =
    [
        ObjPropDefine.PropWeapon, ObjPropDefine.PropCloth, ObjPropDefine.PropTaskResource, ObjPropDefine.PropActivatedRide,
        ObjPropDefine.PropActiveMarker, ObjPropDefine.MarkerSkinID, ObjPropDefine.PropSoulWeapon, ObjPropDefine.PropSoulCloth,
        ObjPropDefine.PropBuffDisplayID, ObjPropDefine.PropCurHateTarget, ObjPropDefine.GroupSound, ObjPropDefine.PropChaseName,
        ObjPropDefine.PropGVGGloryAura,
    ];

    /// <summary>
    /// Only new roles pass through here. A property added to the lists later isn't given to
    /// existing roles by this handler.
    /// </summary>
    public void Register(FeatureTable features) => features.OnNewRole(SetStartValues);

    private static void SetStartValues(Player role)
    {
        // A role without a level is looked up as level 1; the level itself isn't written here. If
        // the table has no row for the level, the three attributes are left as they are, and none
        // of the lists supplies them.
        if (role.World.Tables.Get<LevelPropData>().GetTemplate(role.Get(ObjPropDefine.PropLevel, 1)) is { } level)
        {
            // Set directly rather than with SetIfMissing, so the table's values replace any that
            // the role already has.
            role.Set(ObjPropDefine.PropStr, level.Strength);
            role.Set(ObjPropDefine.PropDex, level.Dex);
            role.Set(ObjPropDefine.PropSta, level.Sta);
        }
        foreach (string name in s_zeros)
            SetIfMissing(role, name, 0);
        foreach (string name in s_texts)
            SetIfMissing(role, name, "");
        // Runs after the zeros, so it can't raise a property that they have just added: a name in
        // both lists would stay at 0.
        foreach ((string name, int value) in s_numbers)
            SetIfMissing(role, name, value);

        // Clients count the days of a role from this time. It is midnight, so that each day begins at midnight.
        role.Set(ObjPropDefine.RoleCreateTime, (long)(role.World.Now.Date - DateTime.UnixEpoch).TotalSeconds);
    }

    /// <summary>Keeps the value if another feature has set the property already.</summary>
    private static void SetIfMissing(Player role, string name, object value)
    {
        // What counts is whether the property exists, not what it holds. A role that already has a
        // VIP level of 3 keeps it, although s_zeros names that property.
        if (!role.Has(name))
            role.Set(name, value);
    }
}
