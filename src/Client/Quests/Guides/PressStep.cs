using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Quests.Guides;

/// <summary>Asks for a press on something in a window, or only speaks of it.</summary>
internal sealed class PressStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private readonly string[] _path = step.Type == (int)GuideType.StaticUIGuide ? [] : step.CallbackArgs.Split(',');
    private readonly List<string> _guideNotClosePanel = [];

    /// <summary>Opens the drawer of the main window, and closes it again.</summary>
    private const string Portrait = "headbg";

    /// <summary>What was said for so many seconds counts as read.</summary>
    private const double Reading = 1.5;

    /// <summary>What is pointed at; the window may make it anew at any time.</summary>
    private Node? _targetUI;

    /// <summary>
    /// Its window or the drawer has closed, without which a later step can't go on: the guide begins anew. Unless it was the very press
    /// that the step has asked for, so this is looked at a moment later.
    /// </summary>
    private bool _isCut;

    /// <summary>Since when the player sees what the step says, and whether he has read it.</summary>
    private double? _seenSince;
    private bool _isRead;

    /// <summary>For what isn't a button itself.</summary>
    private Button? _tempAddBtn;

    protected override void OnBegin()
    {
        UIManager.OnPanelClose.Add(OnPanelClosed);
        if (Step.PanelName == nameof(PlayerMainPanel) && UIManager.GetPanelScript<PlayerMainPanel>() is { } main)
        {
            // A mere hint takes nothing from who is choosing there.
            if (Step.ComponentPath == Portrait && Step.Force == 1)
                main.SetFunctionState(false);
            main.onHideFucPanel.Add(this, _ => _isCut = true);
        }
        if (Step.Force != 1)
            return;
        UIManager.AddGuidePanel();
        foreach (string panel in (string[])[Step.PanelName, Step.NotLimitPanel])
            if (UIManager.AddGuideNotHidePanel(panel) is { Length: > 0 } added)
                _guideNotClosePanel.Add(added);
        UIManager.HidePanelByGuide();
    }

    protected override void OnEnd()
    {
        UIManager.OnPanelClose.Remove(OnPanelClosed);
        if (Step.Force == 1)
            UIManager.DelGuidePanel();
        _guideNotClosePanel.ForEach(UIManager.DelGuideNotHidePanel);
        Leave();
    }

    protected override bool Look(GuidePanel panel)
    {
        if (_isCut && Step.DontReset.Length == 0 && Step.Step != 1 && Over == null)
            Guide.Send(Guide.GuideMsg.GUIDE_RESET, GuideId);
        _isCut = false;

        var found = FindTarget();
        if (found != _targetUI)
        {
            Leave();
            _targetUI = found;
        }

        panel.Point(found);
        if (found != null && Step.IsIntroduce.Length == 0)
            Listen(found);
        return IsClosedAgain(panel);
    }

    /// <summary>
    /// The step only speaks of a window, which the player has closed after he could read it. The words would come again each time, and the
    /// next guides would wait.
    /// </summary>
    private bool IsClosedAgain(GuidePanel panel)
    {
        double now = World.Current.Clock.RealTime;
        _seenSince = panel.Words == null ? null : _seenSince ?? now;
        _isRead |= now >= _seenSince + Reading;
        return _isRead && Step is { IsIntroduce.Length: > 0, DontReset.Length: > 0, PanelName: not nameof(PlayerMainPanel) }
            && UIManager.GetPanelScript(Step.PanelName)?.IsShow() != true;
    }

    /// <summary>In lists: the child of that number, in it the node of a path, and perhaps the same once more.</summary>
    [LiveResult]
    private Node? FindTarget()
    {
        if (UIManager.GetPanelScript(Step.PanelName) is not { } window || !window.IsShow() || UIManager.IsCovered(window.Node))
            return null;
        var node = window.Node.FindChild(Step.ComponentPath);
        for (int i = 0; i + 1 < _path.Length && node != null; i += 2)
        {
            int index = UtilTools.IntParse(_path[i]);
            node = index < node.ChildCount ? node.GetChild(index) : null;
            if (node != null && _path[i + 1].Length > 0)
                node = node.FindChild(_path[i + 1]);
        }
        return node != null && node.ActiveInTree ? node : null;
    }

    /// <summary>Windows clear the buttons that they bind anew, so this is said again each time; twice counts once.</summary>
    private void Listen(Node target)
    {
        if (target.GetComponentBelow<Toggle>() is { } toggle && target.GetComponentBelow<Button>() == null)
        {
            toggle.Changed.Remove(OnToggled);
            toggle.Changed.Add(OnToggled);
            return;
        }

        var button = target.GetComponentBelow<Button>().OrNull() ?? (_tempAddBtn = target.AddComponent<Button>());
        button.Clicked.Remove(OnPressed);
        button.Clicked.Add(OnPressed);
    }

    private void Leave()
    {
        if (_targetUI != null)
        {
            _targetUI.GetComponentBelow<Button>().OrNull()?.Clicked.Remove(OnPressed);
            _targetUI.GetComponentBelow<Toggle>().OrNull()?.Changed.Remove(OnToggled);
        }
        if (_tempAddBtn != null)
            _tempAddBtn.Destroy();
        (_targetUI, _tempAddBtn) = (null, null);
    }

    private void OnPressed(Node button) => OnStepOver();

    private void OnToggled(bool isOn) => OnStepOver();

    private void OnPanelClosed(string panel) => _isCut |= panel == Step.PanelName;
}
