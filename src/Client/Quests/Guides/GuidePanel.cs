using System.Numerics;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Buffs;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Guides;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>Shows the player how things are done: a frame around what to press and a word beside it. He can always leave it.</summary>
public sealed class GuidePanel : PanelLogic
{
    private const float Rim = 5;
    private const float Gap = 8;

    /// <summary>So many pixels the frame swells and shrinks again, also around something large.</summary>
    private const float Swell = 3;
    private const double Pulse = 0.55;
    private const double Flash = 0.5;
    private const int PatientPresses = 3;

    /// <summary>So large is a target that a glow fits as it is.</summary>
    private const float GlowSize = 60;
    private const double Patience = 40;

    private static readonly string[] s_masks = ["Mask1", "Mask2", "Mask3", "Mask4"];

    private GuideStepContainer? _shown;
    private GuideStep _step = new();
    private Node? _targetTransform;

    /// <summary>Holds the glow of a step that has one.</summary>
    private Node? _btnEffect;
    private int _errorClickCount;

    private Interruptions.Turn? _turn;

    /// <summary>The guide whose beginning the player has seen: it goes on without a pause.</summary>
    private static int s_begun;

    /// <summary>For how long he has had it before his eyes and done something else.</summary>
    private static (int Guide, double Seconds) s_ignored;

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

    /// <summary>The player can do nothing but what is shown.</summary>
    public static bool isInForceGuide => UIManager.GetPanelScript<GuidePanel>() is { _shown: not null, _step.Force: 1 };

    internal override bool CoversWorld => false;

    private Area Screen => Node.Area!;

    private bool Points => _step.PanelName.Length > 0;

    /// <summary>
    /// It speaks of what lies in another window, which the player has opened, or belongs to a battle that is a lesson itself.
    /// </summary>
    private bool IsDue => _step.Force == 1 || Scene.GameSceneManager.bInBattleGuideScene() || _shown?.Over != null
        || _step.PanelName is not ("" or nameof(PlayerMainPanel));

    /// <summary>
    /// The player has opened the menu or the list of his buffs, and the step speaks of something else beside it. Windows that he opens from
    /// there lie above it.
    /// </summary>
    private bool IsBehindMenu => _step.Force != 1 && _step.PanelName is "" or nameof(PlayerMainPanel)
        && UIManager.GetPanelScript<PlayerMainPanel>() is { } main
        && (main.showingFunction || PlayerMainPanel.Get<BuffStrip>()?.IsOpen == true)
        && (_targetTransform == null || !main.IsOfMenu(_targetTransform));

    private bool IsTargetThere => _targetTransform != null && _targetTransform.ActiveInTree && _targetTransform.Area != null;

    /// <summary>Where it says something now.</summary>
    internal Area? Words => IsShow() && Need("Stage").Active && Need("Box").Active ? Need("Box").Area : null;

    internal bool Shows(GuideStepContainer step) => _shown == step;

    /// <summary>Shows a step in place of the one that is there.</summary>
    internal void Begin(GuideStepContainer shown, GuideStep step)
    {
        // It may have ended while the window was on its way.
        if (shown.HasEnded)
        {
            if (_shown is null)
                HideSelf();
            return;
        }
        _turn?.End();
        _btnEffect.OrNull()?.Destroy();
        (_shown, _step, _targetTransform, _btnEffect, _turn, _errorClickCount) = (shown, step, null, null, null, 0);
        Need<Text>("Words").Content = TextManager.GetString(step.Contant.Length > 0 ? step.Contant : step.GirlText) ?? "";
        bool isRead = step.IsIntroduce.Length > 0 || step.Type == (int)GuideStepContainer.GuideType.ImageGuide;
        Need("StepOverButton").Active = isRead;
        Need("GuideImage").Active = step.Type == (int)GuideStepContainer.GuideType.ImageGuide;
        if (Need("GuideImage").Active)
            BindImage(Need<Image>("GuideImage"), step.CallbackArgs);
        if (isInForceGuide)
            FindRoadTool.BreakAutoMove();
        Place();
    }

    internal void End(GuideStepContainer step)
    {
        if (_shown != step)
            return;
        _shown = null;
        Need("Stage").Active = false;
        HideSelf();
    }

    /// <summary>Says what the step speaks of; null while that isn't there.</summary>
    internal void Point(Node? target)
    {
        _targetTransform = target;
        Place();
    }

    /// <summary>Shows where to press. Whoever presses elsewhere again and again wants to be left alone.</summary>
    internal void ShowForceTargetEff()
    {
        if (_targetTransform == null || Tween.IsRunningOn(Need("ClickEff")))
            return;
        Need("ClickEff").Active = true;
        Need("ClickEff").LocalScale = new(3);
        Need("ClickEff").TweenScale(1, Flash).OnEnd(() => Need("ClickEff").Active = false);
    }

    protected override void OnInit()
    {
        foreach (string mask in s_masks)
            BindButton(Need<Button>(mask), OnMaskPressed, ButtonAniType.none);
        BindButton("StepOverButton", () => _shown?.OnStepOver());
        BindButton("LeaveButton", LeaveGuide);
        var frame = Need("ClickTarget/Frame").Area!;
        Tween.Value(0, Swell, Pulse, swell => frame.Stretch(-swell, -swell, -swell, -swell), frame).Loop(backAndForth: true);
    }

    protected override void OnFrame() => Place();

    protected override void OnClose(bool forceClose)
    {
        _turn?.End();
        _turn = null;
    }

    protected override Button? FindEnterButton() => Need("StepOverButton").ActiveInTree ? Need<Button>("StepOverButton") : null;

    /// <summary>Beside the world, Escape declines a hint like any offer; over a window it is for that.</summary>
    protected override Button? FindEscapeButton() =>
        !UIManager.IsWorldCovered && Need("LeaveButton").ActiveInTree ? Need<Button>("LeaveButton") : null;

    private void LeaveGuide()
    {
        // The server knows only its own guides.
        if (_shown is { Over: not null } lone)
            lone.OnStepOver();
        else if (_shown is { } step)
            Guide.Send(Guide.GuideMsg.GUIDE_SUCCESS, step.GuideId);
    }

    private void OnMaskPressed()
    {
        if (Scene.GameSceneManager.bInBattleGuideScene() || ++_errorClickCount < PatientPresses)
        {
            ShowForceTargetEff();
        }
        else if (_errorClickCount == PatientPresses)
        {
            ShowForceTargetEff();
            SystemText.ShowNoneSystemText(TextManager.GetString("GuideSkip") ?? "", isSystem: true);
        }
        else
        {
            LeaveGuide();
        }
    }

    /// <summary>Windows move, scroll and change their size: the frame stays on its target all the time.</summary>
    private void Place()
    {
        bool isThere = IsTargetThere;
        if (_shown is null || (Points && !isThere) || IsBehindMenu)
        {
            _turn?.End();
            _turn = null;
        }
        else
        {
            _turn ??= Interruptions.Ask(IsDue ? Speech.Must : Speech.Lesson, () => s_begun = _step.GuideID, static () => { },
                own: this, goesOn: s_begun == _step.GuideID);
        }

        bool isShown = _turn is { IsShown: true };
        Need("Stage").Active = isShown;
        if (!isShown)
            return;
        if (!IsDue)
            CountPatience();
        Need("ClickTarget").Active = isThere;

        // Two boxes at once are read by nobody.
        Need("Box").Active = _step.Contant.Length + _step.GirlText.Length > 0 && !UIManager.HasPanel<TaskTipPanel>();
        foreach (string mask in s_masks)
            Need(mask).Active = isThere && _step.Force == 1;
        var box = Need("Box").Area!;
        var place = new Vector2(0, Screen.Rect.Height * 0.24f);
        if (isThere)
        {
            var hole = WithNames(_targetTransform!);
            Put("ClickTarget", hole);
            Put("ClickEff", hole);
            if (_step.BtnEffect.Length > 0)
                Glow(hole.Size);
            if (_step.Force == 1)
                Surround(hole);
            place = Beside(hole, box.Rect.Size);
        }
        box.AnchoredPosition = WithinScreen(WrittenPlace() ?? place, box.Rect.Size);
    }

    private void Glow(Vector2 size)
    {
        if (_btnEffect == null)
        {
            _btnEffect = Need("Glow").Copy(Need("ClickTarget"));
            _btnEffect.Active = true;
            EffectControl.PlayUIEffect(_step.BtnEffect, _btnEffect);
        }
        _btnEffect.LocalScale = _step.NeedAdapt.Length > 0 ? new(size / GlowSize, 1) : Vector3.One;
    }

    /// <summary>Where the step itself puts what the guide says, from the middle of the screen; null where it leaves that to us.</summary>
    private Vector2? WrittenPlace()
    {
        if (_step.Contant.Length > 0 || _step.Anchors.Length + _step.TextPosi.Length == 0)
            return null;
        float[] anchors = [.. _step.Anchors.Split(',').Select(static part => UtilTools.FloatParse(part))];
        var anchor = anchors is [var left, var bottom, var right, var top]
            ? new Vector2(left + right - 1, bottom + top - 1) / 2 : Vector2.Zero;
        var way = UtilTools.ParseVector3(_step.TextPosi);
        return (Screen.Rect.Size * anchor) + new Vector2(way.X, way.Y);
    }

    /// <summary>Whoever doesn't want to know isn't asked for ever.</summary>
    private void CountPatience()
    {
        s_ignored = (_step.GuideID, (s_ignored.Guide == _step.GuideID ? s_ignored.Seconds : 0) + World.Clock.FrameTime);
        if (s_ignored.Seconds < Patience)
            return;
        s_ignored = default;
        LeaveGuide();
    }

    /// <summary>The frame goes around its name, and around that of the key, too: this is what there is to learn.</summary>
    private Rect WithNames(Node target)
    {
        var whole = RectOf(target.Area!);
        Include(target.Find("Text"));
        Include(target.FindChild("Key"));
        return whole;

        void Include(Node? label)
        {
            if (label.OrNull() is not { ActiveInTree: true } shown)
                return;
            var name = RectOf(shown.Area!);
            whole = Rect.FromEdges(MathF.Min(whole.X, name.X), MathF.Min(whole.Y, name.Y),
                MathF.Max(whole.Right, name.Right), MathF.Max(whole.Top, name.Top));
        }
    }

    /// <summary>Where it is on the screen, from the middle of that.</summary>
    private Rect RectOf(Area target)
    {
        var rect = target.Rect;
        Vector2 from = Screen.ToLocal(target.ToScreen(new(rect.X, rect.Y))),
            to = Screen.ToLocal(target.ToScreen(new(rect.X + rect.Width, rect.Y + rect.Height)));
        var corner = Vector2.Min(from, to) - Screen.Rect.Centre;
        var size = Vector2.Abs(to - from);
        return new(corner.X - Rim, corner.Y - Rim, size.X + (2 * Rim), size.Y + (2 * Rim));
    }

    private void Put([NodeName] string name, Rect place) =>
        (Need(name).Area!.AnchoredPosition, Need(name).Area!.Size) = (place.Centre, place.Size);

    /// <summary>Four shades, and the target between them. They meet on whole pixels, or a line would shine through.</summary>
    private void Surround(Rect hole)
    {
        var all = Screen.Rect.Size;
        Vector2 low = Whole(new(hole.X, hole.Y)), high = Whole(new(hole.Right, hole.Top));
        float left = low.X, bottom = low.Y, right = all.X - high.X, top = all.Y - high.Y;
        Need("Mask1").Area!.Stretch(0, 0, all.X - left, 0);
        Need("Mask2").Area!.Stretch(all.X - right, 0, 0, 0);
        Need("Mask3").Area!.Stretch(left, 0, right, all.Y - bottom);
        Need("Mask4").Area!.Stretch(left, all.Y - top, right, 0);

        Vector2 Whole(Vector2 corner) =>
            Screen.ToLocal(Vector2.Round(Screen.ToScreen(corner + Screen.Rect.Centre))) - new Vector2(Screen.Rect.X, Screen.Rect.Y);
    }

    /// <summary>On the side that the step asks for. Above and below, it ends where its target does: the neighbours stay free.</summary>
    private Vector2 Beside(Rect hole, Vector2 size)
    {
        Vector2 beside = ((hole.Size + size) / 2) + new Vector2(Gap), inLine = (hole.Size - size) / 2;
        return hole.Centre + ((GuideDirection)_step.Direction switch
        {
            GuideDirection.TopLeft => new(inLine.X, beside.Y),
            GuideDirection.TopRight => new(-inLine.X, beside.Y),
            GuideDirection.MidLeft => new(-beside.X, 0),
            GuideDirection.MidRight => new(beside.X, 0),
            GuideDirection.ButtomLeft => new(inLine.X, -beside.Y),
            GuideDirection.ButtomRight => new(-inLine.X, -beside.Y),
            _ => Vector2.Zero,
        });
    }

    private Vector2 WithinScreen(Vector2 place, Vector2 size)
    {
        var most = (Screen.Rect.Size - size) / 2 - new Vector2(Gap);
        return Vector2.Clamp(place, -most, most);
    }
}
