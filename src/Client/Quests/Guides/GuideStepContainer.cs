using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Quests.Guides;

/// <summary>Runs one step of a guide.</summary>
internal abstract class GuideStepContainer(GuideStep step, CRoleObject role) : IListener
{
    private const double CheckIntervalSeconds = 0.2;

    private bool _hasStarted;
    private bool _holdsJoystick;

    /// <summary>The values of <see cref="GuideStep.Type"/>.</summary>
    public enum GuideType
    {
        None = -1,
        StaticUIGuide = 0,
        DynamicStaticUIGuide = 1,
        UseStick = 2,
        Move = 3,
        RotateCamera = 4,
        ScaleCamera = 5,
        ImageGuide = 6,
    }

    public bool HasEnded { get; private set; }

    /// <summary>Whether the step is done. The server may not have set the next one yet.</summary>
    public bool IsDone { get; private set; }

    public int GuideId => step.GuideID;

    /// <summary>Set for a step that the client itself has started. Called when it is done, instead of telling the server.</summary>
    public Action<GuideStepContainer>? Completed { get; set; }

    protected GuideStep Step => step;

    protected CRoleObject Role => role;

    private string Timer => $"Guide_{GuideId}";

    private string HintTimer => $"RepeatGuide_{GuideId}";

    private string JoystickTimer => $"JoyHide_{GuideId}";

    public static GuideStepContainer Of(GuideStep step, CRoleObject role) => (GuideType)step.Type switch
    {
        GuideType.StaticUIGuide or GuideType.DynamicStaticUIGuide => new PressStep(step, role),
        GuideType.UseStick => new StickStep(step, role),
        GuideType.Move => new PlaceStep(step, role),
        GuideType.RotateCamera or GuideType.ScaleCamera => new ViewStep(step, role),
        _ => new ReadStep(step, role),
    };

    /// <summary>Starts the step when the role is ready and the step's delay is over.</summary>
    public void Start() => TimerManager.AddTimerRepeat(Timer, CheckIntervalSeconds, _ =>
    {
        if (role.IsRoleReady)
            TimerManager.AddDelayTimer(Timer, Math.Max(step.Delay, CheckIntervalSeconds), _ => Begin());
    });

    /// <summary>Called when the player has done the step, or has dismissed a step that the client itself has started.</summary>
    public void OnStepOver()
    {
        if (IsDone || HasEnded)
            return;
        IsDone = true;
        GuideMsgNext();
    }

    /// <summary>Ends the step, whether it is done or not.</summary>
    public void OnRemove()
    {
        HasEnded = true;
        TimerManager.Destroy(Timer);
        TimerManager.Destroy(HintTimer);
        TimerManager.Destroy(JoystickTimer);
        ReleaseJoystick();
        if (_hasStarted)
            OnEnd();
        UIManager.GetPanelScript<GuidePanel>()?.End(this);
    }

    /// <summary>Called at intervals. Returning true has the same effect as <see cref="OnStepOver"/>.</summary>
    /// <param name="panel">The window that shows the step.</param>
    protected abstract bool CheckDone(GuidePanel panel);

    protected virtual void OnBegin() { }

    protected virtual void OnEnd() { }

    private void GuideMsgNext()
    {
        if (Completed is { } completed)
            completed(this);
        else
            Guide.Send(Guide.GuideMsg.GUIDE_NEXT, GuideId);
    }

    private void Begin()
    {
        if (step.Sound.Length > 0)
            SoundControl.PlayUIAudio_TaskDialogue(step.Sound);
        if (step.JoyHide != 0)
        {
            _holdsJoystick = true;
            UIManager.HoldJoystick(this);
            TimerManager.AddDelayTimer(JoystickTimer, step.JoyHide, _ => ReleaseJoystick());
        }

        _hasStarted = true;
        OnBegin();
        Show();
        TimerManager.AddTimerRepeat(Timer, CheckIntervalSeconds, _ => Update());
        if (step.RepeatGuide != 0)
            TimerManager.AddTimerRepeat(HintTimer, step.RepeatGuide,
                static _ => UIManager.GetPanelScript<GuidePanel>()?.ShowForceTargetEff());
    }

    private void Show() => UIManager.CreatePanel<GuidePanel>(panel => panel.Begin(this, step));

    private void Update()
    {
        if (IsDone)
            return;

        // Other code may have closed the window, for example at the role's death.
        if (!role.Dead && !UIManager.HasPanel<GuidePanel>() && !UIManager.IsPending<GuidePanel>())
            Show();
        else if (UIManager.GetPanelScript<GuidePanel>() is { } panel && panel.Shows(this) && CheckDone(panel))
            OnStepOver();
    }

    private void ReleaseJoystick()
    {
        if (_holdsJoystick)
            UIManager.FreeJoystick(this);
        _holdsJoystick = false;
    }
}
