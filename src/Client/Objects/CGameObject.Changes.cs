/*
 * Keeps an object in step with its properties. A handler typically reads the new value from the
 * object's data into a field, then adjusts what depends on it: the model, the name plate,
 * movement, collision or effects. Several end in shared helpers, such as RefreshPlate,
 * RebuildModel, LoadFashion and UpdateAttackable. Where the step from old to new matters, as with
 * death, level or transformation, the old value must be taken before the field is overwritten.
 * Many steps need mDynamicUnit or the model and are passed over without it, while the field still
 * keeps the value.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Battles;
using Orrin.Client.Features.Fashion;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Team;
using Orrin.Client.MainView;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Objects;

/// <summary>Handlers of properties.</summary>
public partial class CGameObject
{
    private const string ReviveEffect = "EModel_Revive";
    private const string TransformEffect = "EModel_ChangeRole";
    private const string SkinEffect = "bianshen";
    private const string InvincibleEffect = "EBuff_Buff03";
    private const string ArmourBrokenEffect = "EBUff_Broken";
    private const string ArmourRestoredEffect = "EBUff_Armor";

    /// <summary>The opacity of the model, by the value of the property "Invisible".</summary>
    private static readonly float[] s_opacity = [1, 0.5f, 0];

    /// <summary>
    /// The camp for which the plate was last refreshed. It starts at 0, so a first camp of 0 causes
    /// no refresh.
    /// </summary>
    private int _lastCamp;
    private string _lastEnemyGuildName = "";

    protected bool IsPlayerKind => this is CRoleObject or CPlayerObject;

    protected virtual void OnPropNameChange(string propName)
    {
        Read(ObjPropDefine.PropName, ref Name);
        mPlayerHeadPanel?.RefreshName(mstrIdent);
    }

    protected virtual void OnPropCantMoveChange(string propName)
    {
        Read(ObjPropDefine.PropCantMove, ref mCantMove);
        // Only the value 1 halts a unit that is already under way; other values are just stored.
        if (mCantMove == 1)
            mDynamicUnit?.Stop();
    }

    protected virtual void OnPropDeadChange(string propName)
    {
        // Taken before Read overwrites mDead, because SetAlive must tell a revival from an object
        // that was alive all along.
        bool wasDead = Dead;
        Read(ObjPropDefine.PropDead, ref mDead);
        if (Dead)
            Die();
        else
            SetAlive(wasDead);
        // Runs last because it depends on the new state of Dead.
        UpdateAttackable();
    }

    protected virtual void OnPropCampChange(string propName)
    {
        Read(ObjPropDefine.PropCamp, ref mCamp);
        // The property may be reported again with the same camp, and then the plate is left as it
        // is.
        if (mCamp == _lastCamp)
            return;
        _lastCamp = mCamp;
        RefreshPlate();
    }

    protected virtual void OnPropNationChange(string propName)
    {
        Read(ObjPropDefine.PropNation, ref Nation);
        RefreshPlate();
    }

    protected virtual void OnPropBuffDisplayIDChange(string propName)
    {
        if (this is not CRoleObject)
            SetBuffID();
    }

    protected virtual void OnPropActivatedRideChange(string propName)
    {
        // Any text that isn't empty means riding; the text itself isn't used here.
        bool rides = TextOf(ObjPropDefine.PropActivatedRide).Length > 0;
        if (mDynamicUnit is not { } unit)
            return;

        // Dismounting is always possible. A role that can't mount must tell the server, which otherwise believes that it rides.
        if (rides && (unit.underwater || bKidnap || Dead))
        {
            if (this is CRoleObject)
                Mounts.OnMountRideUPDown(1);
            return;
        }
        // The flag is set in every remaining case, but LoadMount is skipped when the player's role
        // mounts while the FashionPanel is open. Dismounting and the mounts of other objects
        // always reach it.
        unit.isRideMount = rides;
        if (!unit.isRideMount || this is not CRoleObject || !UIManager.HasPanel<FashionPanel>())
            LoadMount(false);
    }

    /// <summary>
    /// The id field is passed by reference, so that UpdateFashion can compare it with the new value
    /// and replace it.
    /// </summary>
    protected virtual void OnPropWeaponChange(string propName) => UpdateFashion(ObjPropDefine.PropWeapon, ref weaponIdForFashion);

    protected virtual void OnPropClothChange(string propName) => UpdateFashion(ObjPropDefine.PropCloth, ref bodyIdForFashion);

    protected virtual void OnPropTaskResourceChange(string propName)
    {
        // Needed after Read to notice the end of a transformation. From "a" to "" isTransformed is
        // false, yet the model must still change back; from "" to "" there is nothing to do.
        string before = mstrTaskResource;
        Read(ObjPropDefine.PropTaskResource, ref mstrTaskResource);
        bool isTransformed = mstrTaskResource.Length > 0;
        if (!isTransformed && before.Length == 0)
            return;

        // The old model goes first, because RebuildModel does nothing for an object that already
        // has its model. The effect is bound to a position, so it can play while there is no
        // model.
        DeleteObjModel();
        EffectControl.PlayPosEffect(TransformEffect, Position);
        RebuildModel();
        if (this is not CRoleObject role)
            return;
        role.PlayFootSound();
        // The skill buttons are off for as long as the role is transformed, and on again when the
        // resource is empty.
        UIManager.CallPanelFunc<PlayerMainPanel>((_, _) => PlayerMainPanel.Get<SkillBar>()?.SetSkillBtnState(!isTransformed));
        if (isTransformed)
            role.Get<QuestLog>().GoOnDoTransformResourceTask(mstrTaskResource);
    }

    protected virtual void OnPropResourceChange(string propName)
    {
        // Job and sex follow the template of the new model. If there is no template for it, they
        // keep their former values.
        Read(ObjPropDefine.PropResource, ref mstrModel);
        if (TemplateManager.GetTemplateData<RoleInfoData>() is { } roles && roles.HasTemplate(mstrModel)
            && roles.GetTemplate(mstrModel) is { } row)
            (job, sex) = (row.Job, row.Sex);
        (this as CNpcObject)?.ChooseModel();
        // Comes after ChooseModel, so that an NPC has made its choice before the fashion is
        // loaded.
        LoadFashion();
    }

    protected virtual void OnPropTypeChange(string propName)
    {
        // A missing property gives -1 instead of 0, so it isn't mistaken for the type with the
        // value 0.
        miType = (OBJECT_TYPES_ENUM)IntOf(ObjPropDefine.PropType, -1);
        ObjectManager.AddOrRemoveObjForAttack(this, true);
    }

    protected virtual void OnPropMoveSpeedChange(string propName)
    {
        Read(ObjPropDefine.PropMoveSpeed, ref mfMoveSpeed);
        // A unit at rest isn't touched; the new speed waits in mfMoveSpeed.
        if (mMoveState && mDynamicUnit is { moving: true } unit)
            unit.speed = mfMoveSpeed;
    }

    protected virtual void OnPropCantUseSkillChange(string propName)
    {
        Read(ObjPropDefine.PropCantUseSkill, ref mCantUseSkill);
        if (mCantUseSkill == 1)
            BreakEffect();
    }

    protected virtual void OnPropLevelChange(string propName)
    {
        // Held in a local until it has been compared with mLevel. From 0 to 5 nothing is played,
        // from 5 to 6 Upgrade runs, and from 6 to 5 the level is only stored.
        int level = IntOf(ObjPropDefine.PropLevel, 0);
        // An object that has just appeared hasn't gained a level.
        if (mLevel > 0 && level > mLevel)
            Upgrade();
        mLevel = level;
    }

    protected virtual void OnPropCantBeAttackChange(string propName)
    {
        Read(ObjPropDefine.PropCantBeAttack, ref mCantBeAttack);
        UpdateAttackable();
        if (!IsPlayerKind || GameSceneManager.mode != SceneMode.CrossBattle)
            return;
        // In a cross battle 1 shows the effect and 0 removes it. Other values leave it as it is.
        if (mCantBeAttack == 1)
            Play(InvincibleEffect);
        else if (mCantBeAttack == 0)
            EffectControl.RemoveEffectGo(this, InvincibleEffect, destroy: true);
    }

    protected virtual void OnPropScaleModeChange(string propName)
    {
        Read(ObjPropDefine.PropScaleMode, ref scale);
        // The scale is a percentage. 0 counts as unset and becomes 100, a negative value becomes
        // 0, and 150 gives a local scale of 1.5.
        scale = scale == 0 ? 100 : Math.Max(scale, 0);
        // A hidden unit isn't resized here, but the field has the new value.
        if (mVisualTrans != null && mDynamicUnit is { visible: true })
            mVisualTrans.LocalScale = new(scale / 100f);
    }

    protected virtual void OnPropGVGSkillEffectChange(string propName) => CheckGVG_SkillEffect(true);

    protected virtual void OnPropInvisible(string propName)
    {
        int value = IntOf(ObjPropDefine.PropInvisible, 0);
        // The value is an index into s_opacity: 0 is opaque, 1 half transparent and 2 invisible.
        // Anything else would fall outside the array and is ignored.
        if (value < 0 || value >= s_opacity.Length)
            return;
        var skin = mFBX.OrNull()?.GetComponent<CharacterCombineCustom>().OrNull()?.ChangeToFadeMat(value > 0);
        skin.OrNull()?.Set("_Alpha", s_opacity[value]);
    }

    protected virtual void OnLinkNpc(string propName)
    {
        var cart = IdOf(ObjPropDefine.PropLinkNpc);
        if (!cart.IsNull() && this is CRoleObject)
            PlayerMainPanel.Get<TeamBlock>()?.SetFollowState(false);
        // Called for a null id as well, since that is how the object gets off its cart.
        GoUpEscortBefore(cart);
    }

    protected virtual void OnGainBreakChange(string propName)
    {
        // Read before the checks below, so the field is right even when no effect may play. With a
        // maximum of 100, 0 plays the broken effect, 100 the restored one and 40 none. A maximum
        // of 0 has to be excluded, because 0 would then match both.
        Read(ObjPropDefine.PropGaintVal, ref gaintVal);

        // An object that has just appeared has neither lost its armour nor got it back.
        if (!IsPlayerKind || propName.Length == 0 || maxGaintVal == 0)
            return;
        if (gaintVal == 0)
            Play(ArmourBrokenEffect);
        if (gaintVal == maxGaintVal)
            Play(ArmourRestoredEffect);
    }

    protected virtual void OnPropSoulWeaponChange(string propName) => PlaySoulWeaponEffect();

    protected virtual void OnPropSoulClothChange(string propName) => PlaySoulClothEffect();

    protected virtual void OnPropAppearanceChange(string propName)
    {
        PlaySoulWeaponEffect();
        PlaySoulClothEffect();
    }

    protected virtual void OnPropInccRewardChange(string propName) => CheckQCEffect();

    protected virtual void OnPropKidnapResChange(string propName)
    {
        // The old state decides whether there is something to take down. Without a model only the
        // flag changes.
        bool wasCarrying = bKidnap;
        bKidnap = IntOf(ObjPropDefine.PropKidnap, 0) > 0;
        if (bKidnap && mFBX != null)
            ModelLoader.AssembleKidnap(mFBX, this);
        else if (wasCarrying && !bKidnap)
            ModelLoader.DestroyAssembleKidnap(mFBX, this);
    }

    private void OnPropChangeSkinChange(string propName)
    {
        int skin = IntOf(ObjPropDefine.PropChangeSkin, 0);
        // 1 deletes the model and plays the effect before rebuilding, 0 only rebuilds, and other
        // values change nothing.
        if (skin == 1)
        {
            DeleteObjModel();
            PlayEffectContorl.PlayEffect(SkinEffect, this, null, default, null);
        }
        if (skin is 0 or 1)
            RebuildModel();
    }

    private void OnPropMarkerSkinIDChange(string propName)
    {
        Read(ObjPropDefine.MarkerSkinID, ref markSkinID);
        // An emptied id still reaches the loader while mstrAssembleMark holds something.
        if (mDynamicUnit is { } unit && (markSkinID.Length > 0 || mstrAssembleMark.Length > 0))
            ModelLoader.AssembleMarker(unit.ins, this, mDataObject);
    }

    /// <summary>A role that must not fight other players switches to the peaceful mode.</summary>
    private void OnAvoidPvPChanged(string propName)
    {
        Read(ObjPropDefine.AvoidPVP, ref avoidPvp);
        if (this is not CRoleObject || avoidPvp != 1)
            return;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PK_MODEL, 0, 0);
        GuildFlags.SetAttackMode(0);
    }

    private void OnPropFrontierTransState(string propName) => HangUpManager.Skill?.Reset(true);

    private void OnPropEnemyGuildNameChange(string propName)
    {
        Read(ObjPropDefine.PropEnemyGuildName, ref enemyGuildName);
        // The plate is rebuilt only for a name that differs from the last one shown.
        if (enemyGuildName == _lastEnemyGuildName)
            return;
        _lastEnemyGuildName = enemyGuildName;
        RefreshPlate();
    }

    protected void RefreshPlate()
    {
        if (mPlayerHeadPanel is not { } plates)
            return;
        plates.RefreshName(mstrIdent);
        plates.RefreshSlider(mstrIdent);
    }

    /// <summary>Loads the model that fits the current properties, unless the object already has it.</summary>
    protected void RebuildModel()
    {
        if (mDynamicUnit is { } unit)
            ModelLoader.LoadModel(unit.ins, this, mDataObject);
    }

    /// <summary>In scenes with this kind of fight, makes the object an obstacle if it is an enemy of the player's role.</summary>
    protected void BlockEnemies(CampManager.SceneAttackType fight)
    {
        if (mDynamicUnit is not { } unit || ObjectManager.mRole is not { } role || CampManager.GetSceneType() != (int)fight)
            return;
        // Fights between nations compare Nation, the other kinds compare mCamp. The result is
        // assigned either way, so an ally also loses a collider it had.
        unit.isCollider = fight == CampManager.SceneAttackType.SCENE_ATTACK_NATION ? role.Nation != Nation : role.mCamp != mCamp;
    }

    private void Die()
    {
        BreakEffect();
        if (mDynamicUnit is { } unit)
        {
            // The flag tells whether the map holds a collision for this unit, so it must be read
            // before it is cleared below. Otherwise the dead unit would go on blocking the way.
            if (unit.isCollider)
                Scene.GameScene.mapPath?.SetDynamicCollisionForDynamic(unit, isRemove: true);
            unit.isCollider = false;
            unit.Stop();
            unit.Dead = true;
        }
        DoAction(ActionName.AC_DIE, 1);
        // Cleared before the mark is removed, so that a mark still being loaded is dropped when it
        // arrives.
        _bLoadTaskGuideEffect = false;
        RemoveTaskGuide();
        RemoveName();
    }

    /// <summary>
    /// Runs for each report that the object isn't dead. The revival part needs wasDead, so an
    /// object that appears alive just gets its name.
    /// </summary>
    private void SetAlive(bool wasDead)
    {
        if (mDynamicUnit is { } unit)
        {
            unit.Dead = false;
            // Another player blocks the way only if the nations differ. While the player's role is
            // unknown, nobody does.
            if (this is CPlayerObject)
                unit.isCollider = ObjectManager.mRole is { } role && role.Nation != Nation;
        }
        if (wasDead)
        {
            // Dead objects ignore that they have stopped. One that died while running would now run on the spot.
            SetMoving(mDynamicUnit is { moving: true });
            if (this is CPlayerObject)
                Play(ReviveEffect);
            DoAction(ActionName.AC_REVIVE, 1);
        }
        // Restores the name that Die removed.
        AddObjName();
    }

    private void UpdateAttackable() => ObjectManager.AddOrRemoveObjForAttack(this, !Dead && CantBeAttack);

    private void UpdateFashion(string property, ref string? currentId)
    {
        string newId = TextOf(property);
        // Without a unit the id isn't stored, so the same value still counts as new when it is
        // reported later.
        if (mDynamicUnit == null || newId == currentId)
            return;
        currentId = newId;
        LoadFashion();
    }

    private void LoadFashion()
    {
        if (mDynamicUnit is { } unit)
            ModelLoader.LoadFashion(unit.ins, this, mDataObject, null);
    }
}
