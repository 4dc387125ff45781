/*
 * Maps property names to the code that takes their values over into the role. RegistPropsChange
 * runs the whole table once through CallAll, and OnPropChangeCallBack later hands it the name of a
 * changed property; both let the base class go first. Entries made by Store only copy the value
 * into a field, while the others call a method of the role. The table is static, so its handlers
 * get the role as an argument and must not capture one.
 */
namespace Orrin.Client.Role;

/// <summary>Further properties of the player's own role. Those that other objects have too are mostly in the base class.</summary>
public partial class CRoleObject
{
    public int mContinueKillNum;

    public string mCurHateTarget = "";

    public long mcurExp;
    public long mupgradeExp;

    /// <summary>Roles that fight together as a group have the same number; -1 for none.</summary>
    public int groupID = -1;

    /// <summary>The day the role was created, in seconds since 1970.</summary>
    public long OnLineDay;
    public int stiffState;
    public int DailyDeadTimes;

    /// <summary>When the role appears, these handlers all run once, in this order.</summary>
    private static readonly PropertyHandlers<CRoleObject> s_handlers = new(
        (ObjPropDefine.PropLastObject, static (role, _) => role.OnPropLastObjectChange()),
        (ObjPropDefine.PropCantAttackNpc, static (role, _) => role.OnPropCantAttackNpcChange()),
        Store(ObjPropDefine.RoleCreateTime, static role => ref role.OnLineDay),
        Store(ObjPropDefine.PropCurHateTarget, static role => ref role.mCurHateTarget),
        Store(ObjPropDefine.PropContinueKillNum, static role => ref role.mContinueKillNum),
        (ObjPropDefine.PropVipLevel, static (role, _) => role.OnPropVipLevelChange()),
        (ObjPropDefine.PropFightState, static (role, _) => role.OnPropFightStateChange()),
        (ObjPropDefine.PropBattleAbility, static (role, _) => role.OnBattleAbiliChanged()),
        Store(ObjPropDefine.PropHighestBattleAbility, static role => ref role.maxPower),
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
        Store(ObjPropDefine.PropPlayerExp, static role => ref role.mcurExp),
        Store(ObjPropDefine.PropPlayerUpgradeExp, static role => ref role.mupgradeExp),
        Store(ObjPropDefine.PropGroupID, static role => ref role.groupID),
        (ObjPropDefine.PropFlyEnergy, static (role, _) => role.OnQinggongEnergyChange()),
        Store(ObjPropDefine.PropMaxFlyEnergy, static role => ref role.maxQinggongEnergy),
        Store(ObjPropDefine.StiffState, static role => ref role.stiffState),
        (ObjPropDefine.GroupSound, static (role, _) => role.OnPropGroupSoundUpdate()),
        (ObjPropDefine.MainStepID, static (role, _) => role.OnPropMainStepUpdate()),
        (ObjPropDefine.PropGaintDecHurtRate, static (role, _) => role.OnGaintDecHurtRateChanged()),
        Store(ObjPropDefine.DailyDeadTimes, static role => ref role.DailyDeadTimes));

    /// <summary>
    /// Returns a reference to the field, not its value, so that Read can write into the field of
    /// whichever role is passed in. An ordinary Func would hand over a copy and leave the field
    /// unchanged.
    /// </summary>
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
        // Comes after CallAll, when the fields of the table have been read. Raised earlier, it
        // would announce changes while groupID, for example, could still be -1.
        RaiseAllChanges();
    }

    // For properties that are only stored in a field.
    private static (string, Action<CRoleObject, string>) Store(string property, Field<int> field) =>
        (property, (role, _) => role.Read(property, ref field(role)));

    /// <summary>
    /// Each field type needs its own overload, since a ref must match the type of the field
    /// exactly: a ref int can't point to the long mcurExp. The compiler picks the overload by the
    /// field that the lambda returns.
    /// </summary>
    private static (string, Action<CRoleObject, string>) Store(string property, Field<long> field) =>
        (property, (role, _) => role.Read(property, ref field(role)));

    private static (string, Action<CRoleObject, string>) Store(string property, Field<string> field) =>
        (property, (role, _) => role.Read(property, ref field(role)));
}
