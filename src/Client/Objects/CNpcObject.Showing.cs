/*
 * Governs what the player sees of an NPC, from its activation to its death. OnActive records in
 * mbCanActive whether the scene shows the unit and passes the request to the base class, except
 * that a trap goes through PlayTrapNpc and may have to wait for its master. BornAction then poses
 * the NPC and either plays its spawning or fades it in, while OnAssembleReady repeats the steps
 * that need a finished model. Handlers for birth, fighting and death call into the same helpers,
 * so these must bear repeated calls and missing units, animators or rows.
 */
using Orrin.Client.Combat;
using Orrin.Client.Features.Guild;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Animation;

namespace Orrin.Client.Objects;

/// <summary>How NPCs appear, pose and die.</summary>
public partial class CNpcObject
{
    /// <summary>
    /// The animation tag during which MoveState ignores changes of movement.
    /// </summary>
    private const string HurtTag = "HurtTag";
    private const float TrapCullingDistance = 18;

    /// <summary>
    /// Hashed once for all NPCs, since PlaySpawn looks the state up by number.
    /// </summary>
    private static readonly int s_born = Animator.Hash("Born");

    /// <summary>
    /// The speed and length of the slow motion in SlowDown. The length is fixed, whatever
    /// NpcDeadTime says.
    /// </summary>
    private const float SlowMotionSpeed = 0.3f;
    private const float SlowSeconds = 2;

    /// <summary>Whether the scene shows its unit, with or without a model.</summary>
    public bool mbCanActive;

    /// <summary>
    /// Null until IsHiddenByStory first needs it, then kept, because the answer requires a search
    /// through all quests. OnAssembleReady reads it without working it out, so null counts as no
    /// there.
    /// </summary>
    private bool? _isStoryObject;
    /// <summary>
    /// Stays null for rows whose WarningAreaAngle is 0, and switching the area then does nothing.
    /// </summary>
    private MonsterWarningArea? _npcWarningArea;

    /// <summary>Whether it fades out after its death, as common monsters do.</summary>
    internal bool FadesAfterDeath => mNpcInfo is { Script: not ObjPropDefine.ScriptBattleNpc } row
        && (NpcType)row.NpcType is NpcType.NOMAL or NpcType.Elite or NpcType.MirrorNpc;

    /// <summary>A trap is hidden until its owner is known. Objects of the story are hidden unless a quest wants them gathered.</summary>
    protected override bool IsHidden => mstrMaster.Length == 0 && bTrapNpc(this) || IsHiddenByStory;

    /// <summary>
    /// Only the story flag is cached; the quest log is asked every time, so the object can appear
    /// as soon as its id enters collectItem. Without a role the comparison with true fails, and a
    /// story object stays hidden.
    /// </summary>
    private bool IsHiddenByStory => mNpcInfo is { } row && (_isStoryObject ??= IsStoryObject(row))
        && ObjectManager.mRole?.Get<QuestLog>().collectItem.Contains(row.ID) != true;

    /// <summary>Whether only main quests want it gathered.</summary>
    private static bool IsStoryObject(NpcClientTpl row) => row.NpcType == (int)NpcType.CollectedNPC
        && TemplateManager.GetTemplateData<TaskData>()?.GetAll()
            .Where(quest => quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_GATHER && quest.QuestItem.Split(',').Contains(row.ID))
            .Select(static quest => quest.Type).Distinct().ToArray() is [TaskType.Type.QUEST_TYPE_MAIN];

    public override void CreateState(bool flag)
    {
        if (flag && mNpcInfo is { WarningAreaAngle: not 0 })
        {
            _npcWarningArea = mVisualTrans!.GetOrAddComponent<MonsterWarningArea>();
            // The new area hasn't heard of the fighting state yet, so it is set by hand instead of
            // waiting for the next change.
            OnPropIsFightingChange();
        }
        base.CreateState(flag);
    }

    public override void OnActive(bool flag)
    {
        // Without a visual the call has no effect, and mbCanActive keeps its former value.
        if (mVisualTrans == null)
            return;
        // Set before the branches because PlayTrapNpc gives up while it is false.
        mbCanActive = flag;
        if (!flag)
        {
            OnCollectOver(false);
            base.OnActive(false);
            cNpcTalk?.OnHide();
            return;
        }

        SetCollectEff();
        // Traps skip the direct call of base.OnActive(true). PlayTrapNpc makes it only if the
        // master and a model name are known; otherwise OnPropMasterChange tries again later.
        if (bTrapNpc(this))
        {
            PlayTrapNpc();
            mDynamicUnit?.SetCullingDistance(TrapCullingDistance);
        }
        else
        {
            base.OnActive(true);
        }
        cNpcTalk?.OnShow();
        PlayPose();
        if (bConvoyNpc(this))
        {
            _convoyPrisoner.OrNull()?.GetComponent<AnimatorProxy>().OrNull()?.PlayAnim(ActionName.Kneel, ParameterKind.Trigger, null);
            CheckQCEffect();
        }
    }

    public override void OnAssembleReady()
    {
        base.OnAssembleReady();
        // Repeated here because the prisoner depends on a model, and Strip releases him whenever
        // the model is taken off.
        if (bConvoyNpc(this))
            OnPropTruePrisonerChange();
        // State 0 needs no replay. A worker whose state arrived before its model gets its
        // animation now.
        if (bWorkNpc(this) && workState != 0)
            WhenAnimated(_ => OnWorkStateChanged(""));
        if (bFlagNpc(this))
            ShowFlag();
        // The object may have been hidden when OnActive ran, so its gathering effect and name are
        // brought up to date once its model is there.
        if (_isStoryObject == true && mbCanActive)
        {
            SetCollectEff();
            AddObjName();
        }
    }

    /// <summary>Shows how it appears.</summary>
    public override void BornAction()
    {
        PlayPose();
        if (bGuildDrinkNpc(this) && ObjectManager.mRole is { } role)
            SetDrinkNpcState(role.Get<GuildLife>().curDrinkNpcUid, role.Get<GuildLife>().curDrinkLevel);
        // Spawning and fading in are alternatives: state 1 plays the animation and the row's
        // effect, if it names one, and other states fade.
        if (miBornState == 1)
        {
            PlaySpawn();
            if (mNpcInfo is { BornEffect.Length: > 0 } row)
                Play(row.BornEffect);
        }
        else
        {
            TweenAlpha(SetAlpha.FadeType.FadeIn, null);
        }
        SetCantBeAtkEffect();
    }

    public override void AddBoxCollider()
    {
        // Battle NPCs count as people. People can be clicked and get a collider that isn't fitted
        // to the model; other NPCs take clicks only if TakesClicks agrees.
        bool isPerson = bBattleNpc(this) || People.IsPerson(this);
        SetClickable(isPerson || People.TakesClicks(this), fitsModel: !isPerson);
    }

    public override void MoveState(bool flag)
    {
        // Keeps walking or standing from cutting off the hurt animation. The carriers aren't told
        // of the change either.
        if (IsPlayingAnimTag(HurtTag))
            return;
        base.MoveState(flag);
        ShowCarriersMove();
    }

    /// <summary>Only changes the animations of workers and of NPCs that are dressed at random.</summary>
    public override void AnimatorStateChange(int idleT, int runT)
    {
        if (bCustomNpc(this) || bWorkNpc(this))
            base.AnimatorStateChange(idleT, runT);
    }

    public override void AddObjName()
    {
        if (ObjectManager.mRole == null || mNpcInfo is not { } row)
            return;
        var type = (NpcType)row.NpcType;
        // In a melee battle, NPCs of every type count as having health; elsewhere only the listed
        // types do.
        bool hasHealth = GameSceneManager.mode == SceneMode.MeleeBattle
            || type is NpcType.NOMAL or NpcType.MirrorNpc or NpcType.Elite or NpcType.BOSS or NpcType.ConvoyNpc or NpcType.WorldBOSS;
        if (hasHealth || bBattleNpc(this) || bConvoyNpc(this) || type is NpcType.SceneNPC or NpcType.PartnerNPC || row.NpcType >= NPC_FUNC)
            ShowObjName();
        // A common monster of nation 99 gets a name but no health here, while one of nation 1 gets
        // both. A SceneNPC outside a melee gets only the name.
        if (hasHealth && Nation != NPC_HASNOT_NATION)
            mPlayerHeadPanel?.OfferHP(this);
    }

    /// <summary>Fades the model in or out. If it can't fade, the callback is called at once.</summary>
    public void TweenAlpha(SetAlpha.FadeType type, Action? cb)
    {
        if (mNpcInfo == null || mFBX == null)
            LogSystem.LogErrorFormat("Npc createId {0} tween alpha faild ! mNpcInfo {1} null, mFBX {2} null !",
                miCreateID, mNpcInfo == null ? "is" : "isn't", mFBX == null ? "is" : "isn't");
        // Without a row CanFade is false, so both cases logged above end in an immediate callback.
        // Callers that finish their work in the callback therefore aren't left waiting for a fade
        // that never starts.
        if (mFBX == null || !CanFade)
            cb?.Invoke();
        else
            mFBX.GetOrAddComponent<SetAlpha>().StartAlphaTween(type, [.. skinnedMeshRenderers], needOverlay: false, cb);
    }

    /// <summary>Updates the effect for NPCs that can't be attacked, if their kind has one.</summary>
    public void SetCantBeAtkEffect()
    {
        Read(ObjPropDefine.PropCantBeAttack, ref mCantBeAttack);
        // The first arm is a guard, as bReviveNpc covers two scripts. Kinds without a key leave
        // the method before any effect is touched.
        string? key = mNpcInfo?.Script switch
        {
            _ when bReviveNpc(this) => "ReviveNpcCantBeAttackEffect",
            ObjPropDefine.ScriptBIStageNpc => "BIStageNpcCantBeAttackEffect",
            ObjPropDefine.ScriptProtectBossNpc => "ProtectBossNpcCantBeAttackEffect",
            _ => null,
        };
        if (key == null)
            return;
        string effect = GameConfigManager.GetConfigDataById(key);
        // Removed before it may be played again, so that repeated calls, from BornAction and from
        // each change of the property, don't pile up copies.
        EffectControl.RemoveEffectGo(this, effect, destroy: true);
        if (!CantBeAttack && mVisualTrans != null)
            Play(effect);
    }

    /// <summary>Plays an attack from which the player learns to dodge.</summary>
    public void PlayBossWarningSkill(string skill)
    {
        // Plays the animation only, without the skill's effect. An unknown skill, or one whose
        // effect has no data, is ignored.
        if (SkillControl.GetSkillInfo(skill) is { } info && PlayEffectContorl.GetEffectInfo(info.Effect) is { } shown)
            DoAction(shown.AnimHash, 1);
    }

    protected override void OnPropDeadChange(string propName)
    {
        base.OnPropDeadChange(propName);
        // The warning area depends on Dead as well as on fighting, so a death must refresh it.
        OnPropIsFightingChange();
        if (Dead && bBallisterNpc(this))
            UnLink();
        // An NPC that was already dead when it appeared doesn't die again.
        if (Dead && propName.Length > 0)
            ShowDeath();
    }

    protected override void OnPropCantBeAttackChange(string propName)
    {
        base.OnPropCantBeAttackChange(propName);
        SetCantBeAtkEffect();
    }

    protected override void Strip(Node model)
    {
        // The prisoner and the rod come off while the model is still complete, hence base.Strip is
        // last.
        ReleasePrisoner();
        RemoveRod();
        base.Strip(model);
    }

    /// <summary>
    /// A missing row counts as unable to fade. A missing mFBX passes the baker test, since null
    /// equals null, so TweenAlpha checks for it separately.
    /// </summary>
    private bool CanFade => mNpcInfo?.Script is not (null or ObjPropDefine.ScriptBuildingNpc or ObjPropDefine.ScriptAltarNpcBoss
        or ObjPropDefine.ScriptBattleNpc or ObjPropDefine.ScriptCustomNpc or ObjPropDefine.ScriptPuppetNpc or ObjPropDefine.ScriptEscortNpc)
        && mFBX.OrNull()?.GetComponent<MeshBakerBehavior>() == null;

    /// <summary>
    /// The three tests compare one NpcType with different values, so at most one pose is chosen.
    /// </summary>
    private void PlayPose()
    {
        if (bOutBossNpc(this))
            Pose(ActionName.Idle2);
        if (bCheckKneelNPC(this))
            Pose(ActionName.Kneel);
        if (bCheckShowStreet(this))
            Pose(ActionName.Showstreets);
    }

    private void Pose(int action) => ap?.RegisterAnimatorCall(() => DoAction(action, 1));

    private void OnPropBornStateChange()
    {
        Read(ObjPropDefine.PropBornState, ref miBornState);
        // Activates the NPC for any birth state, not only for 1.
        OnActive(true);
        if (miBornState == 1)
            PlaySpawn();
    }

    private void PlaySpawn() => WhenAnimated(static animator =>
    {
        // Models without this state keep their current animation.
        if (animator.HasState(s_born))
            animator.Play(s_born);
    });

    private void PlayTrapNpc()
    {
        // Runs from OnActive and from OnPropMasterChange. Whichever comes last finds both
        // mbCanActive and the master set and shows the trap.
        if (!mbCanActive || IsHidden || !bTrapNpc(this))
            return;
        if (TextOf(ObjPropDefine.PropResource) is { Length: > 0 } model)
        {
            mstrModel = model;
            // Calls the base method on purpose: this class's OnActive would call PlayTrapNpc again
            // without end.
            base.OnActive(true);
        }
    }

    private void OnPropIsFightingChange()
    {
        // The area shows while the NPC is alive and not fighting; an absent property counts as not
        // fighting. NPCs of type GuildBreakNpc are left as they are.
        if (mNpcInfo is { NpcType: not (int)NpcType.GuildBreakNpc })
            _npcWarningArea.OrNull()?.SetWarningArea(IntOf(ObjPropDefine.PropIsFighting, 0) != 1 && !Dead);
    }

    private void ShowDeath()
    {
        Impact.ShowDeath(this);
        // NpcDeadTime serves only as a switch: 1 and 100 slow the game equally.
        if (IntOf(ObjPropDefine.NpcDeadTime, 0) > 0)
            SlowDown();
        if (bPuppetNpc(this))
            Explode();
        else if (mNpcInfo?.NpcType == (int)NpcType.BombNpc)
            EffectControl.PlayPosEffect("EModel_Boom01", Position);
    }

    /// <summary>
    /// Acts on the clock of the whole world, not just on this NPC.
    /// </summary>
    private static void SlowDown() => World.Current.Clock.SlowFor(SlowSeconds, SlowMotionSpeed);

    private void Explode()
    {
        const string blast = "EM1020104_Skill3_03";
        // If the blast is enchanted, the effect's name gets the suffix "+SpecRpl"; the second
        // effect has no such variant.
        EffectControl.PlayPosEffect(GetIsEnchantEff(blast) ? blast + "+SpecRpl" : blast, Position);
        EffectControl.PlayPosEffect("EM1020104_Skill3_04", Position);
        if (ObjectManager.mRole is { } role)
            PlayEffectContorl.PlaySound(role, "Snd_Fan01_S3_03", true);
        // Reports a hit with a clip event made by hand, so the explosion goes through the same
        // handler as hits raised by animations.
        frameEvt?.OnSkillHit(new ClipEvent { Text = "10313", Int = 3 });
    }
}
