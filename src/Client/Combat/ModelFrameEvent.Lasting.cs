/*
 * Handles animation events that switch something on for a while, such as slow motion,
 * after-images, a hidden model, weapon trails, camera effects or passing through strong enemies. A
 * start handler checks whether the effect applies to this unit, makes the change and gives _cues a
 * name together with the action that undoes it. The matching end handler only closes that name, so
 * the undo is written once, beside the change. Where one event both starts and ends an effect, the
 * number 1 starts it and any other number ends it. The picture of a strong skill has no cue.
 */
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Combat;

// Effects that an animation starts and ends. Most also end when the skill is interrupted or another one begins.
public sealed partial class ModelFrameEvent
{
    /// <summary>
    /// The keys under which effects are opened and closed. A start and its end must use the same
    /// key, and effects that can overlap need different ones. SlowCue serves both slowing and
    /// stopping, so OnAnimSlowEnd also ends a stop.
    /// </summary>
    private const string SlowCue = "slow", AfterImageCue = "after-images", InvisibleCue = "invisible", TrailCue = "trail",
        MotionBlurCue = "motion blur", RadialBlurCue = "radial blur", BlackoutCue = "blackout",
        ScreenEffectCue = "screen effect", NoCollisionCue = "no collision", InteractionCue = "interaction";

    public void OnAnimSlow(ClipEvent clipEvent) => SlowDown(clipEvent.Float);

    public void OnAnimSlowEnd() => _cues.Close(SlowCue);

    /// <summary>Stops the animation until the skill is interrupted or other code continues it.</summary>
    public void OnAnimatorStop(ClipEvent clipEvent)
    {
        if (!bIgnoreEvent)
            SlowDown(0);
    }

    /// <summary>From now on the model leaves after-images.</summary>
    public void OnFBXBlurOpen(ClipEvent clipEvent)
    {
        if (!HasUnit || GetEffectVO(clipEvent) is not { } step)
            return;
        var images = Node.GetOrAddComponent<ModelBlurEffect>();
        var tint = new Color(step.color.X, step.color.Y, step.color.Z, step.color.W);
        // value2 is a switch here: any number but 0 counts as true. The other values are passed on
        // as they are.
        images.Enable(_owner!, tint, step.value1, step.value2 != 0, step.value3, step.value4);
        images.SampleAuto();
        // Closing only disables the component. It stays on the node, where the next
        // GetOrAddComponent finds it again.
        _cues.Open(AfterImageCue, images, static images => ((ModelBlurEffect)images).Disable());
    }

    public void OnFBXBlurClose() => _cues.Close(AfterImageCue);

    public void OnFBXBlurSample() => Node.GetComponent<ModelBlurEffect>()?.SampleImmediately();

    /// <summary>1 hides the model and its name.</summary>
    public void OnFBXInvisible(ClipEvent clipEvent)
    {
        // Closing before the test makes any number but 1 the end of the effect. If 1 comes while
        // the model is already hidden, the first hiding is undone before the next begins, so
        // SkillHideName and SkillShowName stay in pairs.
        _cues.Close(InvisibleCue);
        if (clipEvent.Int != 1 || !HasUnit || _owner is not { } owner)
            return;
        owner.SkillHideName();
        Node.SetLayerRecursively(GameLayer.Layer_Invisible);
        // The undo keeps the owner it began with, even if _owner changes meanwhile. The layer
        // isn't remembered but asked for at the end, so it fits the owner's state at that time.
        _cues.Open(InvisibleCue, () =>
        {
            owner.SkillShowName();
            Node.SetLayerRecursively(CGameObject.GetLayer(owner));
        });
    }

    public void OnOpenTrailRender()
    {
        if (!HasUnit || _owner is not { } owner)
            return;
        WeaponTrails.Switch(owner, true);
        _cues.Open(TrailCue, owner, static owner => WeaponTrails.Switch((CGameObject)owner, false));
    }

    public void OnCloseTrailRender() => _cues.Close(TrailCue);

    public void OnEnableMotionBlur() => StartCameraEffect<MotionBlur>(MotionBlurCue);

    public void OnDisableMotionBlur() => _cues.Close(MotionBlurCue);

    /// <summary>1 starts the blur.</summary>
    public void OnRadialBlur(ClipEvent clipEvent)
    {
        if (clipEvent.Int == 1)
            StartCameraEffect<RadialBlur>(RadialBlurCue);
        else
            _cues.Close(RadialBlurCue);
    }

    /// <summary>Hides the main window and shows the picture of a strong skill.</summary>
    public void OnHideAllMainUI(ClipEvent clipEvent)
    {
        if (!HasUnit || !_isOwnRole || UIManager.IsContainCloseCameraPanel() || UIManager.HasPanel("TaskDialoguePanel"))
            return;
        UIManager.CreatePanel<SkillBlackEffect>(panel => panel.Show(clipEvent.Int));
    }

    /// <summary>Does nothing: the picture ends by itself.</summary>
    public void OnOpenAllMainUI()
    {
    }

    /// <summary>Shows only players, NPCs, monsters and effects, before a black background.</summary>
    public void OnFullScreenBlackStart()
    {
        if (!_isOwnRole || MainCamera is not { } camera)
            return;
        // An earlier blackout must end before the next line reads the camera. Otherwise black
        // would be remembered as the normal background and would remain after the end.
        _cues.Close(BlackoutCue);
        var (sky, background) = (camera.Clear, camera.Background);
        (camera.Clear, camera.Background) = (CameraClear.Color, Color.Black);
        camera.Override(this, MaskRule.Only, GameLayer.Mask_Player | GameLayer.Mask_NPC | GameLayer.Mask_Monster | GameLayer.Mask_Effect);
        _cues.Open(BlackoutCue, () =>
        {
            // The camera may have been destroyed while the screen was black, and then there is
            // nothing to restore.
            if (camera == null)
                return;
            camera.EndOverride(this);
            (camera.Clear, camera.Background) = (sky, background);
        });
    }

    public void OnFullScreenBlackEnd() => _cues.Close(BlackoutCue);

    /// <summary>Plays an effect over the whole screen.</summary>
    public void OnPlayUIEffect(ClipEvent clipEvent)
    {
        if (!AffectsScreen || GetEffectVO(clipEvent) is not { } step)
            return;
        UIManager.CreatePanel<SkillUIEffectPanel>(panel => panel.PlayerEff(step.id));
        // The panel is looked up again at the end, so nothing happens if it has gone by then.
        _cues.Open(ScreenEffectCue, static () => UIManager.GetPanelScript<SkillUIEffectPanel>()?.HideEffect());
    }

    public void OnPlayUIEffectEnd() => _cues.Close(ScreenEffectCue);

    /// <summary>1 lets the role pass through elites and bosses.</summary>
    public void OnIgnoreCollision(ClipEvent clipEvent)
    {
        _cues.Close(NoCollisionCue);
        if (clipEvent.Int != 1 || !HasUnit)
            return;
        SetPassable(true);
        _cues.Open(NoCollisionCue, static () => SetPassable(false));
    }

    /// <summary>Shows the icon of a gesture above the head, if the player has chosen to see these.</summary>
    public void OnInteractiveActionStart()
    {
        // The setting is stored under the name of the player's role, so each name has its own
        // choice, whoever makes the gesture.
        if (!HasUnit || _owner is not { } owner || _skill is not { } skill || NamePlateOf(owner) is not { } plate
            || Preferences.GetInt(ObjectManager.mRole?.Name + "ShowHeadInteractiveIcon") != 1)
            return;
        plate.InteractiveActionShow(skill.ID, true);
        // Finds the name plate anew, because the one from the start may no longer exist when the
        // gesture ends.
        _cues.Open(InteractionCue, () => NamePlateOf(owner)?.InteractiveActionShow("", false));
    }

    public void OnInteractiveActionEnd() => _cues.Close(InteractionCue);

    [LiveResult]
    private static PlayerHeadInfoItem? NamePlateOf(CGameObject owner) =>
        owner.mPlayerHeadPanel?.heroInfos.GetValueOrDefault(owner.mstrIdent).OrNull();

    /// <summary>
    /// Goes through the objects present at the time of the call, so the end can meet other enemies
    /// than the start did. Living bosses and elites with a unit count. The collider and the path
    /// map must agree: for true, isCollider becomes false and the unit's dynamic collision is
    /// removed from the map.
    /// </summary>
    private static void SetPassable(bool isPassable)
    {
        foreach (var enemy in ObjectManager.mObjects.Values)
        {
            if (!(CNpcObject.bBossNpc(enemy) || CNpcObject.bCheckElite(enemy)) || enemy is not { Dead: false, mDynamicUnit: { } unit })
                continue;
            unit.isCollider = !isPassable;
            Scene.GameScene.mapPath?.SetDynamicCollisionForDynamic(unit, isRemove: isPassable);
        }
    }

    private void SlowDown(float speed)
    {
        if (FindAnimator() is not { IsInitialized: true } animator)
            return;
        // The speed is set after Open, so that a reset to 1 while the cue is being opened can't
        // overwrite it. A speed of 0.5 then lasts until the cue is closed.
        _cues.Open(SlowCue, animator, static animator => ((Animator)animator).Speed = 1);
        animator.Speed = speed;
    }

    private void StartCameraEffect<T>(string cue) where T : MomentaryEffect, new()
    {
        if (!_isOwnRole || !HasUnit || MainCamera is not { } camera)
            return;
        // Ends a running effect of this name first, so that Begin and End stay in pairs. Both get
        // this component as the key.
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
