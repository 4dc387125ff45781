/*
 * Turns changes of this object's properties into calls on the object and on whoever listens to it.
 * A change enters through OnPropValueChanged, which runs the object's own handler from the shared
 * table s_handlers and then raises the listeners kept per property in _changes. The first values
 * take another way: on_add_object calls RegistPropsChange between MakeBody and SetUpUnit, and that
 * runs the whole table once without raising listeners. A handler in the table therefore has to
 * work both for a first value and for a later change. Table events have empty methods here and
 * touch neither the handlers nor the listeners.
 */
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Objects;

/// <summary>Calls the handlers of properties when the server has changed them.</summary>
public partial class CGameObject
{
    /// <summary>
    /// One table serves all objects: the lambdas are static and capture nothing, so the object
    /// comes in as the first argument. Handlers get the property's name but not its new value,
    /// which they have to look up themselves. The constant decides which method runs, and the
    /// method names can mislead: PropMasterAprtcState leads to OnPropTeacherPupilTaskState, while
    /// OnPropMasterAprtcState belongs to PropMasterAprtc. An entry added here also runs when the
    /// object is created, through CallAll.
    /// </summary>
    private static readonly PropertyHandlers<CGameObject> s_handlers = new(
        (ObjPropDefine.PropServerID, static (it, name) => it.OnPropServerIDChange(name)),
        (ObjPropDefine.PropName, static (it, name) => it.OnPropNameChange(name)),
        (ObjPropDefine.PropCantMove, static (it, name) => it.OnPropCantMoveChange(name)),
        (ObjPropDefine.PropDead, static (it, name) => it.OnPropDeadChange(name)),
        (ObjPropDefine.PropCamp, static (it, name) => it.OnPropCampChange(name)),
        (ObjPropDefine.PropNationPost, static (it, name) => it.OnPropNationPostChange(name)),
        (ObjPropDefine.PropBuffDisplayID, static (it, name) => it.OnPropBuffDisplayIDChange(name)),
        (ObjPropDefine.PropActivatedRide, static (it, name) => it.OnPropActivatedRideChange(name)),
        (ObjPropDefine.PropActiveMarker, static (it, name) => it.OnPropActivatedMarkChange(name)),
        (ObjPropDefine.PropWeapon, static (it, name) => it.OnPropWeaponChange(name)),
        (ObjPropDefine.PropCloth, static (it, name) => it.OnPropClothChange(name)),
        (ObjPropDefine.PropTaskResource, static (it, name) => it.OnPropTaskResourceChange(name)),
        (ObjPropDefine.PropResource, static (it, name) => it.OnPropResourceChange(name)),
        (ObjPropDefine.PropNation, static (it, name) => it.OnPropNationChange(name)),
        (ObjPropDefine.PropType, static (it, name) => it.OnPropTypeChange(name)),
        (ObjPropDefine.PropHP, static (it, name) => it.OnPropHPChange(name)),
        (ObjPropDefine.PropMaxHP, static (it, name) => it.OnPropMaxHPChange(name)),
        (ObjPropDefine.PropShield, static (it, name) => it.OnPropShieldChange(name)),
        (ObjPropDefine.PropMaxShield, static (it, name) => it.OnPropMaxShieldChange(name)),
        (ObjPropDefine.PropMoveSpeed, static (it, name) => it.OnPropMoveSpeedChange(name)),
        (ObjPropDefine.PropConfig, static (it, name) => it.OnPropConfigChange(name)),
        (ObjPropDefine.PropCantAttack, static (it, name) => it.OnPropCantAttackChange(name)),
        (ObjPropDefine.PropCantUseSkill, static (it, name) => it.OnPropCantUseSkillChange(name)),
        (ObjPropDefine.PropLevel, static (it, name) => it.OnPropLevelChange(name)),
        (ObjPropDefine.PropCantBeAttack, static (it, name) => it.OnPropCantBeAttackChange(name)),
        (ObjPropDefine.PropPeerageLevel, static (it, name) => it.OnPropPublicOfficeCurrentLevelChange(name)),
        (ObjPropDefine.PropGuildName, static (it, name) => it.OnPropGuildNameChange(name)),
        (ObjPropDefine.PropGuildPosition, static (it, name) => it.OnPropGuildPositionChange(name)),
        (ObjPropDefine.PropGVGGuildRank, static (it, name) => it.OnPropGVGGuildRankChange(name)),
        (ObjPropDefine.PropPK, static (it, name) => it.OnPropPKChange(name)),
        (ObjPropDefine.PropSilent, static (it, name) => it.OnPropSilentChange(name)),
        (ObjPropDefine.PropScaleMode, static (it, name) => it.OnPropScaleModeChange(name)),
        (ObjPropDefine.PropGVGSkillEffect, static (it, name) => it.OnPropGVGSkillEffectChange(name)),
        (ObjPropDefine.PropMasterAprtcState, static (it, name) => it.OnPropTeacherPupilTaskState(name)),
        (ObjPropDefine.PropMasterAprtc, static (it, name) => it.OnPropMasterAprtcState(name)),
        (ObjPropDefine.PropShowTitle, static (it, name) => it.OnPropTitleTypeChange(name)),
        (ObjPropDefine.PropInvisible, static (it, name) => it.OnPropInvisible(name)),
        (ObjPropDefine.PropDailyGotExploit, static (it, name) => it.OnPropDailyGotExploitChange(name)),
        (ObjPropDefine.PropDailyWageID, static (it, name) => it.OnPropDailyWageIDChange(name)),
        (ObjPropDefine.PropTeamID, static (it, name) => it.OnPropTeamIDChange(name)),
        (ObjPropDefine.PropLinkNpc, static (it, name) => it.OnLinkNpc(name)),
        (ObjPropDefine.PropGaintVal, static (it, name) => it.OnGainBreakChange(name)),
        (ObjPropDefine.PropSoulWeapon, static (it, name) => it.OnPropSoulWeaponChange(name)),
        (ObjPropDefine.PropSoulCloth, static (it, name) => it.OnPropSoulClothChange(name)),
        (ObjPropDefine.PropAppearance, static (it, name) => it.OnPropAppearanceChange(name)),
        (ObjPropDefine.PropInccReward, static (it, name) => it.OnPropInccRewardChange(name)),
        (ObjPropDefine.PropMaxGaintVal, static (it, name) => it.OnMaxGaintValChanged(name)),
        (ObjPropDefine.PropMeridianLevel, static (it, name) => it.MeridianLevelChanged(name)),
        (ObjPropDefine.PropChangeSkin, static (it, name) => it.OnPropChangeSkinChange(name)),
        (ObjPropDefine.CrimeState, static (it, name) => it.OnCrimeStateUpdate(name)),
        (ObjPropDefine.CriminalValue, static (it, name) => it.OnCriminalUpdate(name)),
        (ObjPropDefine.ErrantryValue, static (it, name) => it.OnErrantryUpdate(name)),
        (ObjPropDefine.PKModel, static (it, name) => it.OnPKModelUpdate(name)),
        (ObjPropDefine.PropKidnap, static (it, name) => it.OnPropKidnapResChange(name)),
        (ObjPropDefine.MarkerSkinID, static (it, name) => it.OnPropMarkerSkinIDChange(name)),
        (ObjPropDefine.AvoidPVP, static (it, name) => it.OnAvoidPvPChanged(name)),
        (ObjPropDefine.PSAddEffect, static (it, name) => it.OnPropSoulAddEffectUpdate(name)),
        (ObjPropDefine.PropFrontierTransState, static (it, name) => it.OnPropFrontierTransState(name)),
        (ObjPropDefine.TopTeacherLv, static (it, name) => it.OnPropTopTeacherLv(name)),
        (ObjPropDefine.PropEnemyGuildName, static (it, name) => it.OnPropEnemyGuildNameChange(name)));

    /// <summary>
    /// Belongs to the single object, unlike s_handlers. A property gets an entry when Changes is
    /// first called for it, so a missing key just means that nobody has asked for it yet.
    /// </summary>
    private readonly Dictionary<string, Listeners<CGameObject>> _changes = [];

    /// <summary>
    /// Called on each change of a property, after the object itself has handled it, but not when the object first gets the property. For
    /// the player's role, also called once when it appears.
    /// </summary>
    public Listeners<CGameObject> Changes(string property)
    {
        // The first request for a property creates its entry and later ones find the same one, so
        // all who listen to a property share it. Even a call that adds no listener can thus grow
        // the dictionary, which would break a loop running over it at that moment.
        if (!_changes.TryGetValue(property, out var listeners))
            _changes.Add(property, listeners = new());
        // This is the stored instance and not a copy, so what the caller adds to it is reached by
        // the next Raise.
        return listeners;
    }

    /// <summary>Does nothing: if a property is added later, only its further changes are handled.</summary>
    public virtual void OnPropAdd(IGameObject obj, string strName, Value value) { }

    /// <summary>Calls the object's own handler, then the listeners.</summary>
    public virtual void OnPropValueChanged(IGameObject obj, string strName, Value value)
    {
        // Comes first so that listeners find the object already updated: for PropDead,
        // OnPropDeadChange and any handlers of a derived class have run before a listener looks at
        // the object. An exception in a handler keeps the listeners from being called for this
        // change.
        OnPropChangeCallBack(strName);
        // Without an entry the result is null and nothing is raised. The lookup happens after the
        // handlers, so an entry that a handler has just created for this property is already
        // found. Listeners receive the object, without the property's name or value.
        _changes.GetValueOrDefault(strName)?.Raise(this);
    }

    /// <summary>
    /// This and the other table methods are empty hooks for derived classes, so an override loses
    /// nothing if it doesn't call the base.
    /// </summary>
    public virtual void OnTableAdd(IGameObject obj, GameTable table) { }

    public virtual void OnTableNewRow(IGameObject obj, GameTable table, int nRow) { }

    public virtual void OnTableRemovRow(IGameObject obj, GameTable table, int nRow) { }

    /// <summary>
    /// A changed cell isn't forwarded to _changes, so code that only uses Changes doesn't hear of
    /// it from here.
    /// </summary>
    public virtual void OnTableValueChanged(IGameObject obj, GameTable table, int nRow, int nCol) { }

    public virtual void OnTableClear(IGameObject obj, GameTable table) { }

    /// <summary>
    /// Gets only the table's name, whereas the other table methods receive the table itself.
    /// </summary>
    public virtual void OnTableRemoved(IGameObject obj, string strName) { }

    /// <summary>Calls the handler of a property. Derived classes call this first, then their own handlers.</summary>
    protected virtual void OnPropChangeCallBack(string propName) => s_handlers.Call(this, propName);

    /// <summary>Calls all handlers once, after the body was made. Derived classes call this first, then their own handlers.</summary>
    protected virtual void RegistPropsChange()
    {
        // PropUid has no entry in s_handlers, so CallAll wouldn't fetch it. Reading it first means
        // that handlers which run below can already use mstrUid.
        Read(ObjPropDefine.PropUid, ref mstrUid);
        // Brings in the values that the object arrives with, since OnPropAdd ignores them: one
        // that is already dead gets its OnPropDeadChange here. At this point on_add_object has set
        // mDynamicUnit, but OnCreateIns, which sets mVisualTrans, is only attached afterwards in
        // SetUpUnit, so handlers can't count on a node for a new object.
        s_handlers.CallAll(this);
    }

    /// <summary>Calls all listeners, as if each property had changed.</summary>
    protected void RaiseAllChanges()
    {
        // A listener may start to listen to another property.
        foreach (var listeners in _changes.Values.ToArray())
            listeners.Raise(this);
    }

    /// <summary>Called when the level has risen. <see cref="mLevel"/> still has the old one.</summary>
    protected virtual void Upgrade() { }
}
