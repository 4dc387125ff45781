using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Combat;

// Effects and sounds that an animation starts at a certain moment. Lasting ones are in ModelFrameEvent.Lasting.cs.
public sealed partial class ModelFrameEvent
{
    private const string CameraClips = "Animation/CameraAnim/";
    private const float Afterglow = 0.12f;

    private Node? _role;
    private bool _haveDoShanbiGuide;

    /// <summary>The node at which effects for places appear.</summary>
    public void SetListenTarget(Node? target) => _role = target;

    public void OnPlayEffect(ClipEvent news) => Play(news, _cObj, _targetObj);

    public void OnPlaySound(ClipEvent news) => Play(news, _cObj, null);

    /// <summary>Moves the caster quickly to his target.</summary>
    public void OnRushMoveAttack(ClipEvent news)
    {
        if (_bMyRole)
            Play(news, _cObj, null);
    }

    /// <summary>Moves the caster a step forward with his blow.</summary>
    public void OnMoveStart(ClipEvent news)
    {
        if (_bMyRole && bAttackMove)
            Play(news, null, null);
    }

    public void OnCameraShake(ClipEvent news)
    {
        if (IsFelt)
            Play(news, null, null);
    }

    public void OnCameraZoom(ClipEvent news)
    {
        if (!_bMyRole)
            return;
        Instance.Get<FirstPersonCameraControl>().OrNull()?.StopRoutines();
        Play(news, null, null);
    }

    public void OnSubordinatePlayEffect(ClipEvent news) => PlaySubordinate(news);

    public void OnSubordinatePlaySnd(ClipEvent news) => PlaySubordinate(news);

    public void OnPlayVoice(ClipEvent news)
    {
        if (_bMyRole)
            PlayEffectContorl.PlaySound(_cObj, news.Text, true);
    }

    public void OnPlaySndForCreateRole(ClipEvent news) => SoundControl.PlayObjectAudio(Node, news.Text, bCGAudio: false);

    /// <summary>The pose at the end of a fight. The fitting room uses it too.</summary>
    public void PlayerWinDefeatSound(ClipEvent news)
    {
        const int Won = 144, Lost = 145;
        if (_bMyRole && !UIManager.HasPanel<Features.Fashion.FashionPanel>())
            SoundControl.PlayUIAudio(news.Int == 1 ? Won : Lost);
    }

    public void OnPlayPosEffect(ClipEvent news)
    {
        if (_role != null && GetEffectVO(news) is { } step)
            EffectControl.PlayPosEffect(step.id, default, GameLayer.Layer_UIModel, trans: _role);
    }

    /// <summary>Moves the camera along an animation.</summary>
    public void OnQingGongCameraPlay(ClipEvent news)
    {
        if (!_bMyRole || !HasUnit || GetEffectVO(news) is not { } step || MainCamera is not { } camera)
            return;
        var player = camera.Node.GetOrAddComponent<ClipPlayer>();
        if (player.Play(step.id))
            return;
        Resources.ResourceManagerEx.LoadAnimationClip(CameraClips, step.id, loaded =>
        {
            if (player == null || loaded[0] is not AnimationClip clip)
                return;
            player.Add(clip, step.id);
            if (!IsDestroyed)
                player.Play(step.id);
        });
    }

    public void OnScreenDistortion(ClipEvent news)
    {
        if (IsFelt)
            ScreenDistortion.GetInstance().OrNull()?.StartQGDistortion();
    }

    /// <summary>Announces a strong blow. A step with a shape marks the ground for so many seconds as its first value says.</summary>
    public void OnBossWarningEffect(ClipEvent news)
    {
        if (GetEffectVO(news) is not { } step)
            return;
        if (step.value1 > 0 && GetEffectInfo(news)?.Effects.FirstOrDefault(static blow => blow.skillRange != null)?.skillRange is { } shape)
            EffectControl.PlayEffect(step.id, _cObj, step.value1 + Afterglow, 1, 0,
                mark => mark.GetComponent<GroundMark>().OrNull()?.Show(shape, step.value1));
        else
            EffectControl.PlayEffect(step.id, _cObj, bIgnoreEvent ? step.value2 : 0, step.value3 == 0 ? 1 : step.value3, 0, null);
    }

    public void ShowShanBiGuide()
    {
        if (_haveDoShanbiGuide)
            return;
        _haveDoShanbiGuide = true;
        PlayerMainPanel.Get<TeachingBlock>()?.ShowShanbiBtn();
    }

    public void OnFloatStart()
    {
        if (HasUnit)
            _cObj!.bFloat = true;
    }

    public void OnFloatEnd()
    {
        if (HasUnit)
            _cObj!.bFloat = false;
    }

    /// <summary>Shoots the projectile that the event names.</summary>
    public void OnShootBullet(ClipEvent news)
    {
        if (_cObj is not { } caster || !HasUnit)
            return;
        if (TemplateManager.GetTemplateData<SkillProjectileDict>()?.Find(news.Text) is not { } projectile)
        {
            LogSystem.LogError("Shoot Bullet Not Found Data Obj");
            return;
        }

        CurSkillRangeInfo = projectile.skillRange;
        _fsa.OrNull()?.ExecuteProjectile(projectile, caster, _targetObj, _bMyRole);
    }

    public void OnShootBulletByOrder(ClipEvent news) => _fsa.OrNull()?.ShootOrder();

    public void BreakShootBullet(ClipEvent news) => _fsa.OrNull()?.EndAll();

    [LiveResult]
    private static Camera? MainCamera => World.Current.FindByTag("MainCamera")?.GetComponent<Camera>();

    /// <summary>
    /// Only the player's blows and those of great enemies shake the camera. Otherwise it would never stop when many fight.
    /// </summary>
    private bool IsFelt => _cObj is CRoleObject || CNpcObject.bCheckBoss(_cObj) || CNpcObject.bCheckElite(_cObj);

    private void Play(ClipEvent news, CGameObject? caster, CGameObject? target) =>
        PlayEffectContorl.OnPlayEffect(news.Int, GetEffectInfo(news), caster, target);

    private void PlaySubordinate(ClipEvent news)
    {
        if (HasUnit && FindSubordinate(news) is ({ } skill, var step))
            PlayEffectContorl.OnPlayEffect(step, PlayEffectContorl.GetEffectInfo(skill.Effect), _cObj, _targetObj);
    }
}
