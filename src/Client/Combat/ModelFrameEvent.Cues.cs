using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Combat;

// Effects, sounds, movements and projectiles that an animation starts at a certain moment. Lasting effects are in
// ModelFrameEvent.Lasting.cs.
public sealed partial class ModelFrameEvent
{
    private const string CameraClipFolder = "Animation/CameraAnim/";
    private const float MarkAfterHitSeconds = 0.12f;

    private Node? _positionEffectNode;
    private bool _hasShownDodgeGuide;

    /// <summary>Sets the node at which <see cref="OnPlayPosEffect"/> shows its effects.</summary>
    public void SetListenTarget(Node? target) => _positionEffectNode = target;

    public void OnPlayEffect(ClipEvent clipEvent) => Play(clipEvent, _owner, _target);

    public void OnPlaySound(ClipEvent clipEvent) => Play(clipEvent, _owner, null);

    /// <summary>Moves the role quickly to the end of its dash.</summary>
    public void OnRushMoveAttack(ClipEvent clipEvent)
    {
        if (_isOwnRole)
            Play(clipEvent, _owner, null);
    }

    /// <summary>Moves the role a step forward with an attack or a dodge.</summary>
    public void OnMoveStart(ClipEvent clipEvent)
    {
        if (_isOwnRole && bAttackMove)
            Play(clipEvent, null, null);
    }

    public void OnCameraShake(ClipEvent clipEvent)
    {
        if (AffectsScreen)
            Play(clipEvent, null, null);
    }

    public void OnCameraZoom(ClipEvent clipEvent)
    {
        if (!_isOwnRole)
            return;
        Instance.Get<FirstPersonCameraControl>().OrNull()?.StopRoutines();
        Play(clipEvent, null, null);
    }

    public void OnSubordinatePlayEffect(ClipEvent clipEvent) => PlaySubordinate(clipEvent);

    public void OnSubordinatePlaySnd(ClipEvent clipEvent) => PlaySubordinate(clipEvent);

    public void OnPlayVoice(ClipEvent clipEvent)
    {
        if (_isOwnRole)
            PlayEffectContorl.PlaySound(_owner, clipEvent.Text, true);
    }

    public void OnPlaySndForCreateRole(ClipEvent clipEvent) => SoundControl.PlayObjectAudio(Node, clipEvent.Text, bCGAudio: false);

    /// <summary>Called by the pose at the end of a fight. The fitting room shows this pose without the sound.</summary>
    public void PlayerWinDefeatSound(ClipEvent clipEvent)
    {
        const int WonSound = 144, LostSound = 145;
        if (_isOwnRole && !UIManager.HasPanel<Features.Fashion.FashionPanel>())
            SoundControl.PlayUIAudio(clipEvent.Int == 1 ? WonSound : LostSound);
    }

    public void OnPlayPosEffect(ClipEvent clipEvent)
    {
        if (_positionEffectNode != null && GetEffectVO(clipEvent) is { } step)
            EffectControl.PlayPosEffect(step.id, default, GameLayer.Layer_UIModel, trans: _positionEffectNode);
    }

    /// <summary>Moves the camera along an animation.</summary>
    public void OnQingGongCameraPlay(ClipEvent clipEvent)
    {
        if (!_isOwnRole || !HasUnit || GetEffectVO(clipEvent) is not { } step || MainCamera is not { } camera)
            return;
        var player = camera.Node.GetOrAddComponent<ClipPlayer>();
        if (player.Play(step.id))
            return;
        Resources.ResourceManagerEx.LoadAnimationClip(CameraClipFolder, step.id, loaded =>
        {
            if (player == null || loaded[0] is not AnimationClip clip)
                return;
            player.Add(clip, step.id);
            if (!IsDestroyed)
                player.Play(step.id);
        });
    }

    public void OnScreenDistortion(ClipEvent clipEvent)
    {
        if (AffectsScreen)
            ScreenDistortion.GetInstance().OrNull()?.StartQGDistortion();
    }

    /// <summary>
    /// Warns of a strong attack. If the step's first value is set, the attack's area is marked on the ground. The mark is full after that
    /// many seconds.
    /// </summary>
    public void OnBossWarningEffect(ClipEvent clipEvent)
    {
        if (GetEffectVO(clipEvent) is not { } step)
            return;
        if (step.value1 > 0
            && GetEffectInfo(clipEvent)?.Effects.FirstOrDefault(static effect => effect.skillRange != null)?.skillRange is { } shape)
            EffectControl.PlayEffect(step.id, _owner, step.value1 + MarkAfterHitSeconds, 1, 0,
                mark => mark.GetComponent<GroundMark>().OrNull()?.Show(shape, step.value1));
        else
            EffectControl.PlayEffect(step.id, _owner, bIgnoreEvent ? step.value2 : 0, step.value3 == 0 ? 1 : step.value3, 0, null);
    }

    public void ShowShanBiGuide()
    {
        if (_hasShownDodgeGuide)
            return;
        _hasShownDodgeGuide = true;
        PlayerMainPanel.Get<TeachingBlock>()?.ShowShanbiBtn();
    }

    public void OnFloatStart()
    {
        if (HasUnit)
            _owner!.bFloat = true;
    }

    public void OnFloatEnd()
    {
        if (HasUnit)
            _owner!.bFloat = false;
    }

    /// <summary>Shoots the projectile that the event names.</summary>
    public void OnShootBullet(ClipEvent clipEvent)
    {
        if (_owner is not { } caster || !HasUnit)
            return;
        if (TemplateManager.GetTemplateData<SkillProjectileDict>()?.Find(clipEvent.Text) is not { } projectile)
        {
            LogSystem.LogError("Shoot Bullet Not Found Data Obj");
            return;
        }

        CurSkillRangeInfo = projectile.skillRange;
        _fsa.OrNull()?.ExecuteProjectile(projectile, caster, _target, _isOwnRole);
    }

    public void OnShootBulletByOrder(ClipEvent clipEvent) => _fsa.OrNull()?.ShootOrder();

    public void BreakShootBullet(ClipEvent clipEvent) => _fsa.OrNull()?.EndAll();

    [LiveResult]
    private static Camera? MainCamera => World.Current.FindByTag("MainCamera")?.GetComponent<Camera>();

    /// <summary>
    /// Only attacks of the player's role, elites and bosses shake the camera or cover the screen. Otherwise the camera would hardly stop
    /// shaking when many fight.
    /// </summary>
    private bool AffectsScreen => _owner is CRoleObject || CNpcObject.bCheckBoss(_owner) || CNpcObject.bCheckElite(_owner);

    private void Play(ClipEvent clipEvent, CGameObject? caster, CGameObject? target) =>
        PlayEffectContorl.OnPlayEffect(clipEvent.Int, GetEffectInfo(clipEvent), caster, target);

    private void PlaySubordinate(ClipEvent clipEvent)
    {
        if (HasUnit && FindSubordinate(clipEvent) is ({ } skill, var step))
            PlayEffectContorl.OnPlayEffect(step, PlayEffectContorl.GetEffectInfo(skill.Effect), _owner, _target);
    }
}
