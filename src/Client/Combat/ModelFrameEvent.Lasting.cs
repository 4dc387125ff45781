using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Combat;

// Effects that an animation starts and ends. They also end with the skill.
public sealed partial class ModelFrameEvent
{
    private const string Slow = "slow", Images = "images", Unseen = "unseen", Trail = "trail", Smear = "smear", Art = "art",
        Night = "night", Rush = "rush",
        Screen = "screen", Passage = "passage", Gesture = "gesture";

    public void OnAnimSlow(ClipEvent news) => SlowDown(news.Float);

    public void OnAnimSlowEnd() => _cues.Close(Slow);

    /// <summary>The model waits, until somebody else lets it go on.</summary>
    public void OnAnimatorStop(ClipEvent news)
    {
        if (!bIgnoreEvent)
            SlowDown(0);
    }

    /// <summary>From now on the body leaves pictures of itself behind.</summary>
    public void OnFBXBlurOpen(ClipEvent news)
    {
        if (!HasUnit || GetEffectVO(news) is not { } step)
            return;
        var images = Node.GetOrAddComponent<ModelBlurEffect>();
        var tint = new Color(step.color.X, step.color.Y, step.color.Z, step.color.W);
        images.Enable(_cObj!, tint, step.value1, step.value2 != 0, step.value3, step.value4);
        images.SampleAuto();
        _cues.Open(Images, images, static images => ((ModelBlurEffect)images).Disable());
    }

    public void OnFBXBlurClose() => _cues.Close(Images);

    public void OnFBXBlurSample() => Node.GetComponent<ModelBlurEffect>()?.SampleImmediately();

    /// <summary>1 hides the body and the name above it.</summary>
    public void OnFBXInvisible(ClipEvent news)
    {
        _cues.Close(Unseen);
        if (news.Int != 1 || !HasUnit || _cObj is not { } owner)
            return;
        owner.SkillHideName();
        Node.SetLayerRecursively(GameLayer.Layer_Invisible);
        _cues.Open(Unseen, () =>
        {
            owner.SkillShowName();
            Node.SetLayerRecursively(CGameObject.GetLayer(owner));
        });
    }

    public void OnOpenTrailRender()
    {
        if (!HasUnit || _cObj is not { } owner)
            return;
        WeaponTrails.Switch(owner, true);
        _cues.Open(Trail, owner, static owner => WeaponTrails.Switch((CGameObject)owner, false));
    }

    public void OnCloseTrailRender() => _cues.Close(Trail);

    public void OnEnableMotionBlur() => SwitchOn<MotionBlur>(Smear);

    public void OnDisableMotionBlur() => _cues.Close(Smear);

    /// <summary>1 starts the blur.</summary>
    public void OnRadialBlur(ClipEvent news)
    {
        if (news.Int == 1)
            SwitchOn<RadialBlur>(Rush);
        else
            _cues.Close(Rush);
    }

    /// <summary>Hides the main window and shows the picture of a great skill.</summary>
    public void OnHideAllMainUI(ClipEvent news)
    {
        if (!HasUnit || !_bMyRole || UIManager.IsContainCloseCameraPanel() || UIManager.HasPanel("TaskDialoguePanel"))
            return;
        _cues.Open(Art, static () => { });
        UIManager.CreatePanel<SkillBlackEffect>(art => art.Show(news.Int));
    }

    public void OnOpenAllMainUI() => _cues.Close(Art);

    /// <summary>Hides everybody who doesn't take part in the fight.</summary>
    public void OnFullScreenBlackStart()
    {
        if (!_bMyRole || MainCamera is not { } camera)
            return;
        _cues.Close(Night);
        var (sky, background) = (camera.Clear, camera.Background);
        (camera.Clear, camera.Background) = (CameraClear.Color, Color.Black);
        camera.Override(this, MaskRule.Only, GameLayer.Mask_Player | GameLayer.Mask_NPC | GameLayer.Mask_Monster | GameLayer.Mask_Effect);
        _cues.Open(Night, () =>
        {
            if (camera == null)
                return;
            camera.EndOverride(this);
            (camera.Clear, camera.Background) = (sky, background);
        });
    }

    public void OnFullScreenBlackEnd() => _cues.Close(Night);

    /// <summary>Plays an effect over the whole screen.</summary>
    public void OnPlayUIEffect(ClipEvent news)
    {
        if (!IsFelt || GetEffectVO(news) is not { } step)
            return;
        UIManager.CreatePanel<SkillUIEffectPanel>(screen => screen.PlayerEff(step.id));
        _cues.Open(Screen, static () => UIManager.GetPanelScript<SkillUIEffectPanel>()?.HideEffect());
    }

    public void OnPlayUIEffectEnd() => _cues.Close(Screen);

    /// <summary>1 lets the role pass through great enemies.</summary>
    public void OnIgnoreCollision(ClipEvent news)
    {
        _cues.Close(Passage);
        if (news.Int != 1 || !HasUnit)
            return;
        LetPass(true);
        _cues.Open(Passage, static () => LetPass(false));
    }

    /// <summary>Shows the text for an action that two bodies do together.</summary>
    public void OnInteractiveActionStart()
    {
        if (!HasUnit || _cObj is not { } owner || _curSkillInfo is not { } skill || PlateOf(owner) is not { } plate
            || Preferences.GetInt(ObjectManager.mRole?.Name + "ShowHeadInteractiveIcon") != 1)
            return;
        plate.InteractiveActionShow(skill.ID, true);
        _cues.Open(Gesture, () => PlateOf(owner)?.InteractiveActionShow("", false));
    }

    public void OnInteractiveActionEnd() => _cues.Close(Gesture);

    [LiveResult]
    private static PlayerHeadInfoItem? PlateOf(CGameObject owner) =>
        owner.mPlayerHeadPanel?.heroInfos.GetValueOrDefault(owner.mstrIdent).OrNull();

    private static void LetPass(bool isPassed)
    {
        foreach (var enemy in ObjectManager.mObjects.Values)
        {
            if (!(CNpcObject.bBossNpc(enemy) || CNpcObject.bCheckElite(enemy)) || enemy is not { Dead: false, mDynamicUnit: { } unit })
                continue;
            unit.isCollider = !isPassed;
            Scene.GameScene.mapPath?.SetDynamicCollisionForDynamic(unit, isRemove: isPassed);
        }
    }

    private void SlowDown(float speed)
    {
        if (FindAnimator() is not { IsInitialized: true } animator)
            return;
        _cues.Open(Slow, animator, static animator => ((Animator)animator).Speed = 1);
        animator.Speed = speed;
    }

    private void SwitchOn<T>(string cue) where T : MomentaryEffect, new()
    {
        if (!_bMyRole || !HasUnit || MainCamera is not { } camera)
            return;
        _cues.Close(cue);
        var effect = camera.Node.GetOrAddComponent<T>();
        effect.Begin(this);
        _cues.Open(cue, () =>
        {
            if (effect != null)
                effect.End(this);
        });
    }
}
