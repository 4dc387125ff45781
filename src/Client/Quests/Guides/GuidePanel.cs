using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Buffs;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Guides;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>Shows a step of a guide, with a frame around the target if there is one. One of its buttons ends the guide.</summary>
public sealed class GuidePanel : PanelLogic
{
    private const float FrameMargin = 5;
    private const float BoxMargin = 8;

    /// <summary>By how many units the frame grows on each side.</summary>
    private const float PulseSize = 3;
    private const double PulseSeconds = 0.55;
    private const double FlashSeconds = 0.5;
    private const int WrongClicksForHint = 3;

    /// <summary>The size of a target that the glow fits without scaling.</summary>
    private const float GlowSize = 60;
    private const double MaxIgnoredSeconds = 40;

    private static readonly string[] s_masks = ["Mask1", "Mask2", "Mask3", "Mask4"];

    private GuideStepContainer? _shown;
    private GuideStep _step = new();
    private Node? _targetTransform;

    /// <summary>The glow around the target, if the step has one.</summary>
    private Node? _glow;
    private int _errorClickCount;

    private Interruptions.Request? _request;

    /// <summary>On which side of its target a step's text stands.</summary>
    public enum GuideDirection
    {
        TopLeft = 0,
        TopRight = 1,
        MidLeft = 2,
        MidRight = 3,
        ButtomLeft = 4,
        ButtomRight = 5,
        Middle = 6,
    }

    /// <summary>Whether a step runs that lets the player click only its target.</summary>
    public static bool isInForceGuide => UIManager.GetPanelScript<GuidePanel>() is { _shown: not null, _step.Force: 1 };

    internal override bool CoversWorld => false;

    private static Progress Shown => Session.Get<Progress>();

    private Area Screen => Node.Area!;

    private bool HasTarget => _step.PanelName.Length > 0;

    /// <summary>
    /// Whether the step is shown at once: it is forced, it is about another window than the main window, it belongs to the first battle, or
    /// the client itself has started it.
    /// </summary>
    private bool CantWait => _step.Force == 1 || Scene.GameSceneManager.bInBattleGuideScene() || _shown?.Completed != null
        || _step.PanelName is not ("" or nameof(PlayerMainPanel));

    /// <summary>Whether the step is hidden because the player has opened the menu or the list of buffs.</summary>
    private bool IsBehindMenu => _step.Force != 1 && _step.PanelName is "" or nameof(PlayerMainPanel)
        && UIManager.GetPanelScript<PlayerMainPanel>() is { } main
        && (main.showingFunction || PlayerMainPanel.Get<BuffStrip>()?.IsListOpen == true)
        && (_targetTransform == null || !main.IsInDrawer(_targetTransform));

    private bool IsTargetThere => _targetTransform != null && _targetTransform.ActiveInTree && _targetTransform.Area != null;

    /// <summary>The box with the step's text; null while it is hidden.</summary>
    internal Area? Words => IsShow() && Need("Stage").Active && Need("Box").Active ? Need("Box").Area : null;

    internal bool Shows(GuideStepContainer step) => _shown == step;

    /// <summary>Shows a step instead of the current one.</summary>
    internal void Begin(GuideStepContainer shown, GuideStep step)
    {
        // The step may have ended while the window was loading.
        if (shown.HasEnded)
        {
            if (_shown is null)
                HideSelf();
            return;
        }
        _request?.End();
        _glow.OrNull()?.Destroy();
        (_shown, _step, _targetTransform, _glow, _request, _errorClickCount) = (shown, step, null, null, null, 0);
        Need<Text>("Words").Content = TextManager.GetString(step.Contant.Length > 0 ? step.Contant : step.GirlText) ?? "";
        bool isRead = step.IsIntroduce.Length > 0 || step.Type == (int)GuideStepContainer.GuideType.ImageGuide;
        Need("StepOverButton").Active = isRead;
        Need("GuideImage").Active = step.Type == (int)GuideStepContainer.GuideType.ImageGuide;
        if (Need("GuideImage").Active)
            BindImage(Need<Image>("GuideImage"), step.CallbackArgs);
        if (isInForceGuide)
            FindRoadTool.BreakAutoMove();
        UpdateLayout();
    }

    internal void End(GuideStepContainer step)
    {
        if (_shown != step)
            return;
        _shown = null;
        Need("Stage").Active = false;
        HideSelf();
    }

    /// <summary>Sets the node that the step is about; null while it isn't there.</summary>
    internal void SetTarget(Node? target)
    {
        _targetTransform = target;
        UpdateLayout();
    }

    /// <summary>Flashes the place to click.</summary>
    internal void ShowForceTargetEff()
    {
        if (_targetTransform == null || Tween.IsRunningOn(Need("ClickEff")))
            return;
        Need("ClickEff").Active = true;
        Need("ClickEff").LocalScale = new(3);
        Need("ClickEff").TweenScale(1, FlashSeconds).OnEnd(() => Need("ClickEff").Active = false);
    }

    protected override void OnInit()
    {
        foreach (string mask in s_masks)
            BindButton(Need<Button>(mask), OnMaskPressed, ButtonAniType.none);
        BindButton("StepOverButton", () => _shown?.OnStepOver());
        BindButton("LeaveButton", LeaveGuide);
        var frame = Need("ClickTarget/Frame").Area!;
        Tween.Value(0, PulseSize, PulseSeconds, swell => frame.Stretch(-swell, -swell, -swell, -swell), frame).Loop(backAndForth: true);
    }

    protected override void OnFrame() => UpdateLayout();

    protected override void OnClose(bool forceClose)
    {
        _request?.End();
        _request = null;
    }

    protected override Button? FindEnterButton() => Need("StepOverButton").ActiveInTree ? Need<Button>("StepOverButton") : null;

    /// <summary>In the world, Escape dismisses the guide. Above a window, it closes that window instead.</summary>
    protected override Button? FindEscapeButton() =>
        !UIManager.IsWorldCovered && Need("LeaveButton").ActiveInTree ? Need<Button>("LeaveButton") : null;

    private void LeaveGuide()
    {
        // The server knows only its own guides.
        if (_shown is { Completed: not null } lone)
            lone.OnStepOver();
        else if (_shown is { } step)
            Guide.Send(Guide.GuideMsg.GUIDE_SUCCESS, step.GuideId);
    }

    private void OnMaskPressed()
    {
        if (Scene.GameSceneManager.bInBattleGuideScene() || ++_errorClickCount < WrongClicksForHint)
        {
            ShowForceTargetEff();
        }
        else if (_errorClickCount == WrongClicksForHint)
        {
            ShowForceTargetEff();
            SystemText.ShowNoneSystemText(TextManager.GetString("GuideSkip") ?? "", isSystem: true);
        }
        else
        {
            LeaveGuide();
        }
    }

    /// <summary>Called in every frame, since the target moves when its window moves, scrolls or changes its size.</summary>
    private void UpdateLayout()
    {
        bool isThere = IsTargetThere;
        if (_shown is null || (HasTarget && !isThere) || IsBehindMenu)
        {
            _request?.End();
            _request = null;
        }
        else
        {
            _request ??= Interruptions.Ask(CantWait ? Speech.Must : Speech.Lesson, () => Shown.StartedGuide = _step.GuideID,
                static () => { }, own: this, isResumed: Shown.StartedGuide == _step.GuideID);
        }

        bool isShown = _request is { IsShown: true };
        Need("Stage").Active = isShown;
        if (!isShown)
            return;
        if (!CantWait)
            CountIgnoredTime();
        Need("ClickTarget").Active = isThere;

        // Hidden while another text box is shown.
        Need("Box").Active = _step.Contant.Length + _step.GirlText.Length > 0 && !UIManager.HasPanel<TaskTipPanel>();
        foreach (string mask in s_masks)
            Need(mask).Active = isThere && _step.Force == 1;
        var box = Need("Box").Area!;
        var position = new Vector2(0, Screen.Rect.Height * 0.24f);
        if (isThere)
        {
            var hole = RectWithLabels(_targetTransform!);
            SetRect("ClickTarget", hole);
            SetRect("ClickEff", hole);
            if (_step.BtnEffect.Length > 0)
                UpdateGlow(hole.Size);
            if (_step.Force == 1)
                MaskAround(hole);
            position = PositionBeside(hole, box.Rect.Size);
        }
        box.AnchoredPosition = WithinScreen(CustomPosition() ?? position, box.Rect.Size);
    }

    private void UpdateGlow(Vector2 size)
    {
        if (_glow == null)
        {
            _glow = Need("Glow").Copy(Need("ClickTarget"));
            _glow.Active = true;
            EffectControl.PlayUIEffect(_step.BtnEffect, _glow);
        }
        _glow.LocalScale = _step.NeedAdapt.Length > 0 ? new(size / GlowSize, 1) : Vector3.One;
    }

    /// <summary>
    /// The position of the text box from the step's row, relative to the centre of the screen. Null if the row has none, or has
    /// <see cref="GuideStep.Contant"/>.
    /// </summary>
    private Vector2? CustomPosition()
    {
        if (_step.Contant.Length > 0 || _step.Anchors.Length + _step.TextPosi.Length == 0)
            return null;
        float[] anchors = [.. _step.Anchors.Split(',').Select(static part => UtilTools.FloatParse(part))];
        var anchor = anchors is [var left, var bottom, var right, var top]
            ? new Vector2(left + right - 1, bottom + top - 1) / 2 : Vector2.Zero;
        var offset = UtilTools.ParseVector3(_step.TextPosi);
        return (Screen.Rect.Size * anchor) + new Vector2(offset.X, offset.Y);
    }

    /// <summary>Ends a guide after one of its steps has been visible for too long.</summary>
    private void CountIgnoredTime()
    {
        var (step, seconds) = Shown.Ignored;
        Shown.Ignored = (_step.ID, (step == _step.ID ? seconds : 0) + World.Clock.FrameTime);
        if (Shown.Ignored.Seconds < MaxIgnoredSeconds)
            return;
        Shown.Ignored = default;
        LeaveGuide();
    }

    /// <summary>The rectangle of a target, together with the labels for its name and key.</summary>
    private Rect RectWithLabels(Node target)
    {
        var rect = RectOf(target.Area!);
        Include(target.Find("Text"));
        Include(target.FindChild("Key"));
        return rect;

        void Include(Node? label)
        {
            if (label.OrNull() is not { ActiveInTree: true } shown)
                return;
            var name = RectOf(shown.Area!);
            rect = Rect.FromEdges(MathF.Min(rect.X, name.X), MathF.Min(rect.Y, name.Y),
                MathF.Max(rect.Right, name.Right), MathF.Max(rect.Top, name.Top));
        }
    }

    /// <summary>The rectangle of a target with the frame's margin, relative to the centre of the screen.</summary>
    private Rect RectOf(Area target)
    {
        var rect = target.Rect;
        Vector2 from = Screen.ToLocal(target.ToScreen(new(rect.X, rect.Y))),
            to = Screen.ToLocal(target.ToScreen(new(rect.X + rect.Width, rect.Y + rect.Height)));
        var corner = Vector2.Min(from, to) - Screen.Rect.Centre;
        var size = Vector2.Abs(to - from);
        return new(corner.X - FrameMargin, corner.Y - FrameMargin, size.X + (2 * FrameMargin), size.Y + (2 * FrameMargin));
    }

    private void SetRect([NodeName] string name, Rect rect) =>
        (Need(name).Area!.AnchoredPosition, Need(name).Area!.Size) = (rect.Centre, rect.Size);

    /// <summary>
    /// Covers everything but the target with four masks. Their edges lie on whole pixels, or lines would be visible between them.
    /// </summary>
    private void MaskAround(Rect hole)
    {
        var all = Screen.Rect.Size;
        Vector2 low = SnapToPixels(new(hole.X, hole.Y)), high = SnapToPixels(new(hole.Right, hole.Top));
        float left = low.X, bottom = low.Y, right = all.X - high.X, top = all.Y - high.Y;
        Need("Mask1").Area!.Stretch(0, 0, all.X - left, 0);
        Need("Mask2").Area!.Stretch(all.X - right, 0, 0, 0);
        Need("Mask3").Area!.Stretch(left, 0, right, all.Y - bottom);
        Need("Mask4").Area!.Stretch(left, all.Y - top, right, 0);

        Vector2 SnapToPixels(Vector2 corner) =>
            Screen.ToLocal(Vector2.Round(Screen.ToScreen(corner + Screen.Rect.Centre))) - new Vector2(Screen.Rect.X, Screen.Rect.Y);
    }

    /// <summary>
    /// The position of the text box on the side that the step asks for. Above and below, it is aligned with an edge of the target.
    /// </summary>
    private Vector2 PositionBeside(Rect hole, Vector2 size)
    {
        Vector2 beside = ((hole.Size + size) / 2) + new Vector2(BoxMargin), aligned = (hole.Size - size) / 2;
        return hole.Centre + ((GuideDirection)_step.Direction switch
        {
            GuideDirection.TopLeft => new(aligned.X, beside.Y),
            GuideDirection.TopRight => new(-aligned.X, beside.Y),
            GuideDirection.MidLeft => new(-beside.X, 0),
            GuideDirection.MidRight => new(beside.X, 0),
            GuideDirection.ButtomLeft => new(aligned.X, -beside.Y),
            GuideDirection.ButtomRight => new(-aligned.X, -beside.Y),
            _ => Vector2.Zero,
        });
    }

    private Vector2 WithinScreen(Vector2 position, Vector2 size)
    {
        var max = (Screen.Rect.Size - size) / 2 - new Vector2(BoxMargin);
        return Vector2.Clamp(position, -max, max);
    }

    private sealed class Progress
    {
        /// <summary>The last guide of which a step was shown. Its next steps don't wait for a pause.</summary>
        public int StartedGuide { get; set; }

        /// <summary>The last step that the player could ignore, and for how long it has been visible.</summary>
        public (int Step, double Seconds) Ignored { get; set; }
    }
}
