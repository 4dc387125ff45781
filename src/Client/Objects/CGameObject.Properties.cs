/*
 * Keeps a local copy of the properties that the server's object holds, so that the rest of the
 * client can read plain fields. The handlers here ignore the name they are given: each asks
 * mDataObject for one fixed property and stores the answer in its field. Most do so through Read,
 * which leaves the field as it was if there is no data object or no such property. A few use
 * IntOf, which then returns a fallback, so the old value is lost. Fields therefore show the state
 * of the last handler run, while IntOf and its siblings query the data object anew.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Framework.Values;

namespace Orrin.Client.Objects;

/// <summary>The object's properties and their smaller handlers. The larger handlers are in CGameObject.Changes.cs.</summary>
public partial class CGameObject
{
    public string Name = "";
    public string mstrUid = "";
    /// <summary>
    /// AddMultiNpcObjs registers a flag under this number, so a later flag with the same number
    /// replaces the earlier one.
    /// </summary>
    public int serverID;
    public int mLevel;
    /// <summary>
    /// DressAtRandom draws 1 to 3 here and 1 or 2 for sex, because the upper bound of Random.Next
    /// is exclusive.
    /// </summary>
    public int job;
    public int sex;
    /// <summary>
    /// GetColor knows only 1 and 2 as nations; with any other value, such as the initial 0, a flag
    /// is shown as neutral.
    /// </summary>
    public int Nation;
    public int mCamp = -1;
    public int teamID;

    /// <summary>The id of its row in the tables. Only for NPCs.</summary>
    public string mConfig = "";

    // Its state. 1 means yes.
    public int mDead;
    /// <summary>
    /// CanMove demands exactly 0, so any other value blocks movement, whereas Dead is true only for
    /// 1.
    /// </summary>
    public int mCantMove;
    public int mCantAttack;
    /// <summary>
    /// While this is 1, CanUseSkill reads the property again before it answers, so a block that has
    /// ended is noticed even if no handler has run.
    /// </summary>
    public int mCantUseSkill;
    public int mCantBeAttack;
    public int miSilent = -1;

    /// <summary>−1 until it is known.</summary>
    public long mHp = -1;
    public long mMaxHP = -1;
    public int mShield = -1;
    public int mMaxShield = -1;
    public int gaintVal;
    public int maxGaintVal;
    /// <summary>
    /// SpeedOf falls back on this when the data object reports a move speed of 0 or less.
    /// </summary>
    public float mfMoveSpeed;

    /// <summary>The size of the model in percent.</summary>
    public int scale = 100;

    // Its looks.
    public string mstrModel = "";
    public string mstrTaskResource = "";
    public string? weaponIdForFashion;
    public string? bodyIdForFashion;
    public string activeMarkID = "";
    public string markSkinID = "";
    public int soulAddEffect;

    /// <summary>Whether it carries a hostage in a sack.</summary>
    public bool bKidnap;

    // Rank, guild and camp.
    public MessageDefine.ENationOfficialType mOfficial;
    public int mArmyRank;
    public int mTitleType;
    public int dailyRank;
    public int yesterdayRankLv;
    public string mstrGuildName = "";
    public int miGuildPosition = -1;
    public int mGuildRank;
    public string enemyGuildName = "";
    public int crossCamp = 1;

    // Masters and apprentices.
    public bool bSyncTask;
    public int mTopTeacherLv;
    public int MasterAprtc;

    public int meridianLevel;

    // Fights between players.
    public PKMode miPK;
    public int pkModel;
    public int avoidPvp;
    public int crimeState;
    public int criminalValue;
    public long errantryValue;

    /// <summary>
    /// The level as stored, without a limit. The property vipLevel cuts it to the highest level in
    /// the client's tables.
    /// </summary>
    protected int _vipLevel;

    /// <summary>
    /// OnPropPKChange casts the server's number to this type without a check, so the values must
    /// stay equal to the server's.
    /// </summary>
    public enum PKMode
    {
        PEACE = 0,
        PK = 1,
    }

    public int Camp => mCamp;

    public int CrossCamp => crossCamp;

    /// <summary>The level of the player's mark that was read last. It is the same for all objects.</summary>
    public int markLevel => Instance.Get<MarkDataView>()!.markLevel;

    /// <summary>The power that stones add to the player's role. It is the same for all objects.</summary>
    public int MeridianPower => (int)Instance.Get<MeridianDataView>()!.meridianPosItemDic.Values
        .SelectMany(AttributesOf)
        .Sum(attribute => UtilsProp.BaseCalcPower(attribute.ValueName, UtilTools.FloatParse(attribute.ValueNum)));

    /// <summary>
    /// Grey and red exclude each other, as both test the same field; with the initial 0 the name is
    /// neither.
    /// </summary>
    public bool IsGrayName => crimeState == 1;

    public bool IsRedName => crimeState == 2;

    protected virtual void OnPropActivatedMarkChange(string propName) => Read(ObjPropDefine.PropActiveMarker, ref activeMarkID);

    /// <summary>
    /// Without the property the post becomes -1, rather than keeping its last value.
    /// </summary>
    protected virtual void OnPropNationPostChange(string propName) =>
        mOfficial = (MessageDefine.ENationOfficialType)IntOf(ObjPropDefine.PropNationPost, -1);

    /// <summary>
    /// The type of the field picks the overload: a long is queried with QueryPropInt64, an int with
    /// QueryPropInt. Changing the field's type also changes the query.
    /// </summary>
    protected virtual void OnPropHPChange(string propName) => Read(ObjPropDefine.PropHP, ref mHp);

    protected virtual void OnPropMaxHPChange(string propName) => Read(ObjPropDefine.PropMaxHP, ref mMaxHP);

    protected virtual void OnPropShieldChange(string propName) => Read(ObjPropDefine.PropShield, ref mShield);

    protected virtual void OnPropMaxShieldChange(string propName) => Read(ObjPropDefine.PropMaxShield, ref mMaxShield);

    protected virtual void OnPropConfigChange(string propName) => Read(ObjPropDefine.PropConfig, ref mConfig);

    protected virtual void OnPropCantAttackChange(string propName) => Read(ObjPropDefine.PropCantAttack, ref mCantAttack);

    protected virtual void OnPropGuildNameChange(string propName) => Read(ObjPropDefine.PropGuildName, ref mstrGuildName);

    protected virtual void OnPropGuildPositionChange(string propName) => Read(ObjPropDefine.PropGuildPosition, ref miGuildPosition);

    protected virtual void OnPropGVGGuildRankChange(string propName) => Read(ObjPropDefine.PropGVGGuildRank, ref mGuildRank);

    /// <summary>
    /// Falls back to PEACE if the property is missing.
    /// </summary>
    protected virtual void OnPropPKChange(string propName) => miPK = (PKMode)IntOf(ObjPropDefine.PropPK, 0);

    protected virtual void OnPropSilentChange(string propName) => Read(ObjPropDefine.PropSilent, ref miSilent);

    /// <summary>
    /// Only 1 switches it on; any other value, or a missing property, switches it off.
    /// </summary>
    protected virtual void OnPropTeacherPupilTaskState(string propName) => bSyncTask = IntOf(ObjPropDefine.PropMasterAprtcState, 0) == 1;

    protected virtual void OnPropMasterAprtcState(string propName) => Read(ObjPropDefine.PropMasterAprtc, ref MasterAprtc);

    protected virtual void OnPropTitleTypeChange(string propName) => Read(ObjPropDefine.PropShowTitle, ref mTitleType);

    protected virtual void OnPropDailyGotExploitChange(string propName) => Read(ObjPropDefine.PropDailyGotExploit, ref dailyRank);

    protected virtual void OnPropDailyWageIDChange(string propName) => Read(ObjPropDefine.PropDailyWageID, ref yesterdayRankLv);

    protected virtual void OnPropTeamIDChange(string propName) => Read(ObjPropDefine.PropTeamID, ref teamID);

    protected virtual void OnMaxGaintValChanged(string propName) => Read(ObjPropDefine.PropMaxGaintVal, ref maxGaintVal);

    protected virtual void OnPKModelUpdate(string propName) => Read(ObjPropDefine.PKModel, ref pkModel);

    private void OnPropPublicOfficeCurrentLevelChange(string propName) => Read(ObjPropDefine.PropPeerageLevel, ref mArmyRank);

    private void MeridianLevelChanged(string propName) => Read(ObjPropDefine.PropMeridianLevel, ref meridianLevel);

    private void OnCrimeStateUpdate(string propName) => Read(ObjPropDefine.CrimeState, ref crimeState);

    private void OnCriminalUpdate(string propName) => Read(ObjPropDefine.CriminalValue, ref criminalValue);

    private void OnErrantryUpdate(string propName) => Read(ObjPropDefine.ErrantryValue, ref errantryValue);

    private void OnPropSoulAddEffectUpdate(string propName) => Read(ObjPropDefine.PSAddEffect, ref soulAddEffect);

    private void OnPropTopTeacherLv(string propName) => Read(ObjPropDefine.TopTeacherLv, ref mTopTeacherLv);

    private void OnPropServerIDChange(string propName) => Read(ObjPropDefine.PropServerID, ref serverID);

    /// <summary>
    /// Gathers what MeridianPower adds up for one stone. The pack number is the base plus the
    /// level: base 100 at level 3 gives pack 103. A base of 0 or less adds no pack, and ids of 0 or
    /// less in packageDic are skipped.
    /// </summary>
    private static IEnumerable<BasePackInfo> AttributesOf(MeridianItem stone) =>
    [
        .. stone.basePackage > 0 ? UtilsProp.GetPropList(PropManager.GetMeridianPack(stone.basePackage + stone.totalLevel)) : [],
        .. stone.packageDic.Values.SelectMany(ids => ids).Where(id => id > 0).Select(PropManager.GetBaseInfo),
    ];

    /// <summary>Reads a property. If there is none, the field stays the same.</summary>
    protected void Read(string property, ref int field)
    {
        // Without a data object the call yields null, which is not true, so the field is kept. The
        // separate local keeps a failed query from overwriting the field.
        if (mDataObject?.QueryPropInt(property, out int value) == true)
            field = value;
    }

    protected void Read(string property, ref long field)
    {
        if (mDataObject?.QueryPropInt64(property, out long value) == true)
            field = value;
    }

    protected void Read(string property, ref float field)
    {
        if (mDataObject?.QueryPropFloat(property, out float value) == true)
            field = value;
    }

    /// <summary>Reads a text in either encoding.</summary>
    protected void Read(string property, ref string field)
    {
        if (mDataObject?.QueryPropString(property, out string value) == true)
            field = value;
    }

    /// <summary>
    /// The caller picks the fallback, which should differ from real values if a missing property
    /// must be recognised.
    /// </summary>
    public int IntOf(string property, int missing) => mDataObject?.QueryPropInt(property, out int value) == true ? value : missing;

    /// <summary>
    /// A result of 0 can mean a stored zero, a missing property or no data object.
    /// </summary>
    public long LongOf(string property) => mDataObject?.QueryPropInt64(property, out long value) == true ? value : 0;

    public float FloatOf(string property) => mDataObject?.QueryPropFloat(property, out float value) == true ? value : 0;

    /// <summary>
    /// An empty result can have an effect of its own: BattleBuildingResChangeCallBack passes it to
    /// AttachBattleEff, which then removes the effects.
    /// </summary>
    public string TextOf(string property) => mDataObject?.QueryPropString(property, out string value) == true ? value : "";

    public ObjectID IdOf(string property) => mDataObject?.QueryPropObject(property, out var value) == true ? value : ObjectID.zero;
}
