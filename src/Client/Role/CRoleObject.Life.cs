using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Quests;
using Orrin.Client.Records;
using Orrin.Client.Reddot;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Weather;

namespace Orrin.Client.Role;

/// <summary>How the role comes into a scene and leaves it.</summary>
public partial class CRoleObject
{
    /// <summary>The skills of the role's job; null for an unknown model.</summary>
    public SkillBaseTemplate? currentData;

    /// <summary>How the role plays by itself, and how it does with a vehicle.</summary>
    public HangUpSkillSetting? hangUpSetting;
    public HangUpSkillSetting? carrierHangUpSetting;

    /// <summary>Whether the role rides a vehicle at the border.</summary>
    public bool GetCarrier() => GameSceneManager.GetSceneMode() == SceneMode.Border && IntOf(ObjPropDefine.PropFrontierTransState, 0) == 1;

    public HangUpSkillSetting? GetHangUpSetting() => GetCarrier() ? carrierHangUpSetting : hangUpSetting;

    /// <summary>The timers that belong to a role and so end with it.</summary>
    private static readonly string[] s_timers =
        [DelaySyncServerTime, QinggongTimer];

    private bool _hasLeft;

    /// <summary>What has to go when the role leaves, before its features.</summary>
    private Action[] LastSteps =>
    [
        StopListening,
        () => BreakOff(Interruption.Leaving),
        HideRoleArrow,
        ForgetWeather,
        RedPointTiperManager.Release,
        HideWindows,
        CheckPosManager.Clear,
        ReleaseYMoveControl,
        ForgetServerTime,
        EndTimers,
    ];

    /// <summary>Tells of each new role, once it hears the server.</summary>
    public static event Action<CRoleObject>? Entered;

    public override void on_add_object()
    {
        Run([ServerCustom.RegistRoleCallBack, .. _features.Values.Select(feature => (Action)feature.OnEnter)]);
        Run([InitLoadMainRoleCallBack, ForgetHiddenWindows]);
        base.on_add_object();
        Run([Instance.Get<ViewSystem>()!.CatchUp, LeadBody, HangUpManager.Init, ButtonCoolTimerManager.Init, UpdateSceneGrid]);
        Run([MeetAll, () => Entered?.Invoke(this)]);
    }

    public override void OnRemoveObjectBefore(bool bImmediatelyDelete)
    {
        _hasLeft = true;
        mRoleReady = false;
        Run(LastSteps);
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

    /// <summary>The server may have named others first.</summary>
    private void MeetAll()
    {
        foreach (var other in ObjectManager.mObjects.Values.ToArray())
            if (other != this)
                other.MeetRole(this);
    }

    /// <summary>A cutscene that the last role broke off never gave the windows back.</summary>
    private static void ForgetHiddenWindows()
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

    private static void ForgetWeather() => LoopWeather.SetTarget(null);

    private static void EndTimers() => Array.ForEach(s_timers, timer => TimerManager.Destroy(timer));

    /// <summary>Looks up what the role's job can do.</summary>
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

    private void LeadBody()
    {
        if (mDynamicUnit is not { } unit)
            return;
        unit.moveListener = MoveState;
        unit.AsMainUint();
    }
}
