using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Engine.Animation;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Combat;

/// <summary>Plays the effects of skills. If one has an animation, the animation's events start its steps.</summary>
public static class PlayEffectContorl
{
    /// <summary>
    /// Effects and sounds with these suffixes show an awake soul: the first in addition to the usual ones, the second in their place.
    /// </summary>
    private const string AdditionSuffix = "+SpecAdd";
    private const string ReplacementSuffix = "+SpecRpl";

    private const float MinTargetDistance = 1.3f;

    /// <summary>Null for an unknown name.</summary>
    public static PlayEffectInfo? GetEffectInfo(string? strEffect)
    {
        if (string.IsNullOrEmpty(strEffect) || TemplateManager.GetTemplateData<PlayEffectInfoDict>()?.Find(strEffect) is not { } info)
            return null;
        if (info.AnimHash == 0 && info.AnimCondition.Length > 0)
            info.AnimHash = Animator.Hash(info.AnimCondition);
        return info;
    }

    /// <summary>How long the player must wait for the next skill, in seconds.</summary>
    public static float GetEffectPublicCD(string strEffect) => GetEffectInfo(strEffect)?.PublicCD ?? 0;

    public static void PlayEffect(string effectID, CGameObject obj, CGameObject? target, Vector3 dest, SkillInfo? skillInfo)
    {
        if (GetEffectInfo(effectID) is not { } info)
        {
            if (skillInfo != null)
                MissingSkill.Log(skillInfo.ID, $"has nothing to show (\"{effectID}\")");
            return;
        }

        obj.PlayEffectInfo = info;
        obj.frameEvt.OrNull()?.PlayEffectForObject(obj, target, dest, skillInfo);
        if (info.AnimHash != 0)
        {
            obj.DoAction(info.AnimHash, skillInfo?.playSpeed ?? 1);
            return;
        }

        // Without an animation, no events start the steps, so all start now.
        obj.AnimatorStateChange((int)IdleType.NormalIdle, (int)RunType.NormalRun);
        for (int step = 0; step < info.Effects.Length; step++)
            OnPlayEffect(step, info, obj, target);
    }

    /// <summary>Plays one step.</summary>
    public static void OnPlayEffect(int index, PlayEffectInfo? effectInfo, CGameObject? cObj, CGameObject? cTargetObj)
    {
        if (effectInfo == null || index < 0 || index >= effectInfo.Effects.Length)
            return;
        EffectVo step = effectInfo.Effects[index];
        if (FindStepName(step.id, cObj) is not { } name)
            return;
        switch (step.type)
        {
            case EffectT.PointEffect when cObj != null:
                EffectControl.PlayEffect(name, cObj, step.value2, step.value3 == 0 ? 1 : step.value3, 0, null);
                break;
            case EffectT.PlaySound when cObj != null:
                // If there is no sound of its own for the awake soul, the usual one is played.
                PlaySound(cObj, TemplateManager.GetTemplateData<SoundsData>()?.HasTemplate(name) == true ? name : step.id, true);
                break;
            case EffectT.TeleportLocation when cObj != null:
                TeleportLocation(cObj, step.value1);
                break;
            case EffectT.SkillDisplacement:
                MoveToPos(LimitToTarget(step.value1), step.value2, dodge: true);
                break;
            case EffectT.CameraShake:
                ShakeCamera(step);
                break;
            case EffectT.ZoomCamera:
                AutoZoomInAndZoomOutCamera(step.value1, step.value2, step.value3, step.value4, step.value5);
                break;
        }
    }

    public static void PlaySound(CGameObject? cobj, string soundId, bool bSoundFlag)
    {
        if (bSoundFlag && cobj?.mVisualTrans.OrNull() is { } body)
            SoundControl.PlayObjectAudio(body, soundId, bCGAudio: false);
    }

    public static void AutoZoomInAndZoomOutCamera(float zoomInTime, float zoomWaitTime, float zoomOutTime, float zoomDist, float angle) =>
        Camera?.AutoZoomInAndZoomOutCamera(zoomInTime, zoomWaitTime, zoomOutTime, zoomDist, angle);

    [LiveResult]
    private static FirstPersonCameraControl? Camera => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <summary>Null for an additional step while the soul isn't awake.</summary>
    private static string? FindStepName(string name, CGameObject? caster)
    {
        bool isAddition = name.Contains(AdditionSuffix);
        if (name.Length == 0 || caster?.GetIsEnchantEff(name) != true)
            return isAddition ? null : name;
        return isAddition ? name : name + ReplacementSuffix;
    }

    /// <summary>Shortens a move forward so that it ends in front of the target, not behind it.</summary>
    private static float LimitToTarget(float distance)
    {
        if (distance <= 0 || SkillControl.mLastSkillInfo is not { TargetType: EnumTargetType.Enemy }
            || SkillControl.CurrentLock is not { } target || ObjectManager.mRole is not { } role)
            return distance;
        return Math.Clamp(MathUtils.Distance2D(role.Position, target.Position) - MinTargetDistance, 0, distance);
    }

    private static void ShakeCamera(EffectVo step) => Camera?.StartShakeCamera(
        step.numberOfShakes, step.shakeAmount, step.rotationAmount, step.value1, step.value2, step.value3, step.shakeUI,
        guiShakeModifier: 1, multiplyByTimeScale: false);

    /// <summary>Moves the role quickly to the end of its dash.</summary>
    private static void TeleportLocation(CGameObject caster, float speed)
    {
        if (caster is CRoleObject { CanMove: true } role)
            MoveToPos(MathUtils.Distance2D(role.telporationPos, role.Position), speed, dodge: false);
    }

    private static void MoveToPos(float dist, float speed, bool dodge) => ObjectManager.mRole?.mDynamicUnit?.MoveToPos(dist, speed, dodge);
}
