using Orrin.Client.MainView;
using Orrin.Client.Role;

namespace Orrin.Client.Quests.Guides;

/// <summary>Asks for a click in a window, or only explains something there.</summary>
internal sealed class PressStep(GuideStep step, CRoleObject role) : GuideStepContainer(step, role)
{
    private readonly string[] _path = step.Type == (int)GuideType.StaticUIGuide ? [] : step.CallbackArgs.Split(',');
    private readonly List<string> _guideNotClosePanel = [];

    /// <summary>The portrait, which opens and closes the menu of the main window.</summary>
    private const string Portrait = "headbg";

    /// <summary>A text that has been visible this long counts as read.</summary>
    private const double ReadSeconds = 1.5;

    /// <summary>The target. Its window may create it again at any time.</summary>
    private Node? _targetUI;

    /// <summary>
    /// Whether the target's window was closed and destroyed, or the menu was closed if the target is in the main window. The guide may then
    /// have to restart. This is checked a moment later, since the click that the step asks for may have closed it.
    /// </summary>
    private bool _wasClosed;

    /// <summary>Since when the text has been visible, and whether it counts as read.</summary>
    private double? _visibleSince;
    private bool _isRead;

    /// <summary>The button that was added to a target without one.</summary>
    private Button? _tempAddBtn;

    protected override void OnBegin()
    {
        UIManager.OnPanelClose.Add(OnPanelClosed);
        if (Step.PanelName == nameof(PlayerMainPanel) && UIManager.GetPanelScript<PlayerMainPanel>() is { } main)
        {
            // Only a forced step closes the menu, where the player may be choosing something.
            if (Step.ComponentPath == Portrait && Step.Force == 1)
                main.SetFunctionState(false);
            main.onHideFucPanel.Add(this, _ => _wasClosed = true);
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
        UnbindTarget();
    }

    protected override bool CheckDone(GuidePanel panel)
    {
        if (_wasClosed && Step.DontReset.Length == 0 && Step.Step != 1 && Completed == null)
            Guide.Send(Guide.GuideMsg.GUIDE_RESET, GuideId);
        _wasClosed = false;

        var found = FindTarget();
        if (found != _targetUI)
        {
            UnbindTarget();
            _targetUI = found;
        }

        panel.SetTarget(found);
        if (found != null && Step.IsIntroduce.Length == 0)
            BindTarget(found);
        return IsReadAndClosed(panel);
    }

    /// <summary>
    /// Whether the step is done because the player has read the explanation of a window and closed that window. If it went on, the text
    /// would come back each time the window opens, and the next guides would have to wait.
    /// </summary>
    private bool IsReadAndClosed(GuidePanel panel)
    {
        double now = World.Current.Clock.RealTime;
        _visibleSince = panel.Words == null ? null : _visibleSince ?? now;
        _isRead |= now >= _visibleSince + ReadSeconds;
        return _isRead && Step is { IsIntroduce.Length: > 0, DontReset.Length: > 0, PanelName: not nameof(PlayerMainPanel) }
            && UIManager.GetPanelScript(Step.PanelName)?.IsShow() != true;
    }

    /// <summary>
    /// Finds the target. In a list, <see cref="_path"/> leads to it: the index of a child, the path of a node below that child, and so on.
    /// </summary>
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

    /// <summary>Called at each check, since windows remove the listeners of buttons that they bind again.</summary>
    private void BindTarget(Node target)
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

    private void UnbindTarget()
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

    private void OnPanelClosed(string panel) => _wasClosed |= panel == Step.PanelName;
}
