using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Weather;

namespace Orrin.Client.Role;

/// <summary>What happens when the role enters a scene and when it leaves.</summary>
public partial class CRoleObject
{
    /// <summary>The skills of the role's career; null for an unknown model.</summary>
    public SkillBaseTemplate? currentData;

    /// <summary>The skill settings for auto combat, on foot and with a ram.</summary>
    public HangUpSkillSetting? hangUpSetting;
    public HangUpSkillSetting? carrierHangUpSetting;

    /// <summary>Whether the role drives a ram in the border battle.</summary>
    public bool GetCarrier() => GameSceneManager.GetSceneMode() == SceneMode.Border && IntOf(ObjPropDefine.PropFrontierTransState, 0) == 1;

    public HangUpSkillSetting? GetHangUpSetting() => GetCarrier() ? carrierHangUpSetting : hangUpSetting;

    /// <summary>Timers that must end with the role.</summary>
    private static readonly string[] s_timers =
        [DelaySyncServerTime, QinggongTimer];

    private bool _hasLeft;

    /// <summary>The steps when the role leaves, before <see cref="RoleFeature.OnLeave"/> is called.</summary>
    private Action[] LeaveSteps =>
    [
        RemoveAudioListener,
        () => StopActions(StopReason.Leaving),
        HideRoleArrow,
        ReleaseWeather,
        RedPointTiperManager.Release,
        HideWindows,
        CheckPosManager.Clear,
        ReleaseYMoveControl,
        StopWaitingForServerTime,
        EndTimers,
    ];

    /// <summary>Called with each new role, once it receives messages.</summary>
    public static event Action<CRoleObject>? Entered;

    public override void on_add_object()
    {
        Run([ServerCustom.RegistRoleCallBack, .. _features.Values.Select(feature => (Action)feature.OnEnter)]);
        Run([InitLoadMainRoleCallBack, RestoreHiddenWindows]);
        base.on_add_object();
        Run([Instance.Get<ViewSystem>()!.Synchronize, ConnectUnit, HangUpManager.Init, ButtonCoolTimerManager.Init, UpdateSceneGrid]);
        Run([NotifyObjects, () => Entered?.Invoke(this)]);
    }

    public override void OnRemoveObjectBefore(bool bImmediatelyDelete)
    {
        _hasLeft = true;
        mRoleReady = false;
        Run(LeaveSteps);
        Run([.. _features.Values.Reverse().Select(feature => (Action)feature.OnLeave)]);
        Run([Instance.Get<ViewSystem>()!.UnRegistAll, ForgetTables, ServerCustom.UnRegistRoleCallBack]);
        foreach (RoleFeature feature in _features.Values)
            feature.HasEnded = true;
        base.OnRemoveObjectBefore(bImmediatelyDelete);
    }

    public override void OnRemoveObject()
    {
        base.OnRemoveObject();
        _audioSource = null;
        mRoleControl = null;
        mSafeArea.Clear();
        SpecialCullingManager.RefreshWorshipNpc();
    }

    /// <summary>Notifies all objects that arrived before the role.</summary>
    private void NotifyObjects()
    {
        foreach (var other in ObjectManager.mObjects.Values.ToArray())
            if (other != this)
                other.MeetRole(this);
    }

    /// <summary>Shows the windows again if a cutscene or dialogue still hides them.</summary>
    private static void RestoreHiddenWindows()
    {
        if (UIManager.visibleCount == 0)
            return;
        UIManager.visibleCount = 1;
        UIManager.VisibleCG(false);
    }

    private static void HideWindows()
    {
        Interruptions.StepBack();
        UIManager.HideAllPanelAboveNormal(true);
    }

    private static void ReleaseWeather() => LoopWeather.SetTarget(null);

    private static void EndTimers() => Array.ForEach(s_timers, timer => TimerManager.Destroy(timer));

    /// <summary>Looks up the skills of the role's career.</summary>
    private void InitLoadMainRoleCallBack()
    {
        string model = TextOf(ObjPropDefine.PropResource);
        if (TemplateManager.GetTemplateData<RoleInfoData>()?.GetTemplate(model) is not { } info
            || TemplateManager.GetTemplateData<SkillBaseData>()?.GetTemplate(info.Job) is not { } skills)
        {
            LogSystem.LogError("No role or skills for the model ", model);
            return;
        }
        currentData = skills;
        var settings = TemplateManager.GetTemplateData<HangUpSkillSettingData>();
        hangUpSetting = settings?.GetTemplate(info.Job);
        carrierHangUpSetting = settings?.GetTemplate(CarrierJob);
    }

    private void ConnectUnit()
    {
        if (mDynamicUnit is not { } unit)
            return;
        unit.moveListener = MoveState;
        unit.AsMainUint();
    }
}
