using Orrin.Client.Presentation;
using Orrin.Client.Role;

namespace Orrin.Client.Quests.Guides;

/// <summary>
/// One step of a guide, from its beginning until the server goes on. It looks several times a second whether what it speaks of is there and
/// whether the player has done it: windows come and go meanwhile.
/// </summary>
internal abstract class GuideStepContainer(GuideStep step, CRoleObject role) : IListener
{
    private const double Period = 0.2;

    private bool _hasBegun;
    private bool _holdsStick;

    /// <summary>What <see cref="GuideStep.Type"/> says.</summary>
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

    /// <summary>The player has done it, and the server has yet to go on.</summary>
    public bool IsOver { get; private set; }

    public int GuideId => step.GuideID;

    /// <summary>Told in place of the server, for a step that isn't part of one of its guides.</summary>
    public Action<GuideStepContainer>? Over { get; set; }

    protected GuideStep Step => step;

    protected CRoleObject Role => role;

    private string Timer => $"Guide_{GuideId}";

    private string Hint => $"RepeatGuide_{GuideId}";

    private string StickTimer => $"JoyHide_{GuideId}";

    public static GuideStepContainer Of(GuideStep step, CRoleObject role) => (GuideType)step.Type switch
    {
        GuideType.StaticUIGuide or GuideType.DynamicStaticUIGuide => new PressStep(step, role),
        GuideType.UseStick => new StickStep(step, role),
        GuideType.Move => new PlaceStep(step, role),
        GuideType.RotateCamera or GuideType.ScaleCamera => new ViewStep(step, role),
        _ => new ReadStep(step, role),
    };

    /// <summary>Begins as soon as the role can act.</summary>
    public void Start() => TimerManager.AddTimerRepeat(Timer, Period, _ =>
    {
        if (role.IsRoleReady)
            TimerManager.AddDelayTimer(Timer, Math.Max(step.Delay, Period), _ => Begin());
    });

    /// <summary>The player has done it.</summary>
    public void OnStepOver()
    {
        if (IsOver || HasEnded)
            return;
        IsOver = true;
        GuideMsgNext();
    }

    /// <summary>Takes all back that the step has done.</summary>
    public void OnRemove()
    {
        HasEnded = true;
        TimerManager.Destroy(Timer);
        TimerManager.Destroy(Hint);
        TimerManager.Destroy(StickTimer);
        FreeStick();
        if (_hasBegun)
            OnEnd();
        UIManager.GetPanelScript<GuidePanel>()?.End(this);
    }

    /// <summary>Called again and again. True when the player has done what the step asks.</summary>
    /// <param name="panel">Shows the step.</param>
    protected abstract bool Look(GuidePanel panel);

    protected virtual void OnBegin() { }

    protected virtual void OnEnd() { }

    private void GuideMsgNext()
    {
        if (Over is { } over)
            over(this);
        else
            Guide.Send(Guide.GuideMsg.GUIDE_NEXT, GuideId);
    }

    private void Begin()
    {
        if (step.Sound.Length > 0)
            SoundControl.PlayUIAudio_TaskDialogue(step.Sound);
        if (step.JoyHide != 0)
        {
            _holdsStick = true;
            UIManager.HoldJoystick(this);
            TimerManager.AddDelayTimer(StickTimer, step.JoyHide, _ => FreeStick());
        }

        _hasBegun = true;
        OnBegin();
        Show();
        TimerManager.AddTimerRepeat(Timer, Period, _ => Watch());
        if (step.RepeatGuide != 0)
            TimerManager.AddTimerRepeat(Hint, step.RepeatGuide, static _ => UIManager.GetPanelScript<GuidePanel>()?.ShowForceTargetEff());
    }

    private void Show() => UIManager.CreatePanel<GuidePanel>(panel => panel.Begin(this, step));

    private void Watch()
    {
        if (IsOver)
            return;

        // A death closes all windows, and so do some links.
        if (!role.Dead && !UIManager.HasPanel<GuidePanel>() && !UIManager.IsAwaited<GuidePanel>())
            Show();
        else if (UIManager.GetPanelScript<GuidePanel>() is { } panel && panel.Shows(this) && Look(panel))
            OnStepOver();
    }

    private void FreeStick()
    {
        if (_holdsStick)
            UIManager.FreeJoystick(this);
        _holdsStick = false;
    }
}
