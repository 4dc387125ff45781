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

    /// <summary>The timers that belong to a role and so end with it.</summary>
    private static readonly string[] Timers =
        [SceneCGOver, DelaySyncServerTime, ReadyToClimbEscortTimer, QinggongTimer];

    private bool _hasLeft;

    /// <summary>
    /// What the role hears while it is in the world. It begins to hear in this order, and stops in the opposite one.
    /// </summary>
    private (Action Begin, Action End)[] Registrations =>
    [
        (ServerCustom.RegistRoleCallBack, ServerCustom.UnRegistRoleCallBack),
        (RegistTableChange, UnRegistTableChange),
        (RegistViewListeners, UnRegistViewListeners),
        (RegistPlayerOnlineChange, UnRegistPlayerOnlineChange),
        .. _features.Values.Select(feature => ((Action)feature.OnEnter, (Action)feature.OnLeave)),
    ];

    /// <summary>What else has to go when the role leaves.</summary>
    private Action[] LastSteps =>
    [
        StopListening,
        HideTalk,
        HideRoleArrow,
        ForgetWeather,
        RedPointTiperManager.Release,
        ClearGuild,
        RoleClear,
        ClearTimedActivities,
        OverDoor,
        ClearGCFData,
        HideWindows,
        ClearMasterAndApperntice,
        CheckPosManager.Clear,
        ReleaseYMoveControl,
        ForgetServerTime,
        EndTimers,
    ];

    public override void on_add_object()
    {
        Run([.. Registrations.Select(registration => registration.Begin)]);
        Run([InitLoadMainRoleCallBack, ForgetHiddenWindows]);
        base.on_add_object();
        Run([Instance.Get<ViewSystem>()!.CatchUp, LeadBody, HangUpManager.Init, ServerRedPointManager.Init, ButtonCoolTimerManager.Init, UpdateSceneGrid]);
    }

    public override void OnRemoveObjectBefore(bool bImmediatelyDelete)
    {
        _hasLeft = true;
        mRoleReady = false;
        Run(LastSteps);
        Run([.. Registrations.Reverse().Select(registration => registration.End)]);
        foreach (RoleFeature feature in _features.Values)
            feature.HasEnded = true;
        base.OnRemoveObjectBefore(bImmediatelyDelete);
    }

    public override void OnRemoveObject()
    {
        base.OnRemoveObject();
        mAudioSource = null;
        mRoleControl = null;
        mSafeArea.Clear();
        SpecialCullingManager.RefreshWorshipNpc();
    }

    private static void ForgetHiddenWindows() => UIManager.visibleCount = 0;

    private static void HideTalk() => HidePanel("TaskDialoguePanel");

    private static void HideWindows() => UIManager.HideAllPanelAboveNormal(true);

    private static void ForgetWeather() => LoopWeather.SetTarget(null);

    private static void EndTimers() => Array.ForEach(Timers, timer => TimerManager.Destroy(timer));

    private void RegistTableChange()
    {
        foreach (IRecordView view in RecordViews)
            RegistTableListener(view.TableName, view);
    }

    /// <summary>Activities of the server register further tables while the role plays: those go too.</summary>
    private void UnRegistTableChange()
    {
        foreach (IRecordView view in RecordViews.Reverse())
            UnRegistTableListener(view.TableName, view);
        m_dictTableListeners.Clear();
    }

    private void RegistViewListeners()
    {
        foreach (DataViewListener view in ContainerViews)
            view.RegistViewCallback();
    }

    private void UnRegistViewListeners() => Instance.Get<ViewSystem>()!.UnRegistAll();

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
