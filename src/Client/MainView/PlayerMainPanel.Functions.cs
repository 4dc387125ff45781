using Orrin.Client.Features.Partners;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

// The drawer with buttons of functions.
public partial class PlayerMainPanel
{
    /// <summary>The height above the drawer that is reserved for the portrait, which opens it.</summary>
    private const int PortraitHeight = 100;
    private const double SlideSeconds = 0.5;

    /// <summary>The drawer gets higher as the player unlocks more functions.</summary>
    private const int MenuHeaderHeight = 116, MenuRowHeight = 76;
    private const string GuideWindow = "GuidePanel";

    [NodeName]
    private static readonly string[] s_groups = ["Yourself", "People", "Ventures", "Trade", "Game"];

    /// <summary>Raised when the drawer is closed, even if it wasn't open.</summary>
    public readonly Listeners<PlayerMainPanel> onHideFucPanel = new();

    /// <summary>The buttons of functions, by their paths in the window.</summary>
    private readonly Dictionary<string, Node> _functionButtons = [];

    internal bool showingFunction { get; private set; }

    /// <summary>Whether the player has just opened the drawer.</summary>
    internal bool HasJustOpenedDrawer => showingFunction && World.Clock.RealTime < _drawerOpenTime + LongStaySeconds;

    private double _drawerOpenTime;
    private bool _animationEnd = true;

    /// <summary>
    /// Whether the role was walking or fighting at the last check, whether a quest was shown, and whether the drawer has to close because
    /// one of these has begun.
    /// </summary>
    private bool _wasBusy, _wasQuestShown, _mustClose;

    private static bool HasPartner => Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject.Count > 0;

    /// <summary>Whether a node belongs to the drawer or to the portrait that opens it.</summary>
    internal bool IsInDrawer(Node node) => node.IsBelow(Need("FunctionPanel")) || node == Need("headbg") || node.IsBelow(Need("headbg"));

    /// <summary>Opens or closes the drawer. Does nothing while it is moving.</summary>
    public void SetFunctionState(bool flag)
    {
        if (!_animationEnd)
            return;
        bool isMoving = flag != showingFunction;
        (_animationEnd, showingFunction) = (!isMoving, flag);
        if (isMoving)
            _drawerOpenTime = World.Clock.RealTime;
        if (GameSceneManager.IsSecretScene())
            SetSecretTimePartActive(!flag);
        if (!flag)
            onHideFucPanel.Raise(this);
        if (!isMoving)
            return;

        var drawer = Need("FunctionPanel/Mid");
        drawer.Active = true;
        if (flag)
            drawer.Area!.Height = DrawerHeight;
        float height = drawer.Area!.Height;
        drawer.Area.TweenAnchoredY(flag ? -PortraitHeight - height : PortraitHeight, SlideSeconds)
            .WithEase(Ease.CubicOut).InRealTime().OnEnd(() =>
            {
                _animationEnd = true;
                drawer.Active = flag;
            });
    }

    private int DrawerHeight => MenuHeaderHeight + (s_groups.Max(RowsOf) * MenuRowHeight);

    /// <summary>Functions can be unlocked while the drawer is open, so its size is updated.</summary>
    private void UpdateDrawerHeight()
    {
        var menu = Need("FunctionPanel/Mid").Area!;
        int height = DrawerHeight;
        if (menu.Height == height)
            return;
        menu.Height = height;
        menu.AnchoredPosition = menu.AnchoredPosition with { Y = -PortraitHeight - height };
    }

    private int RowsOf([NodeName] string group)
    {
        var grid = Need($"FunctionPanel/Mid/{group}").GetComponent<Grid>()!;
        int buttons = 0;
        foreach (Node child in grid.Node.Children)
            buttons += child.Active && child.GetComponent<Button>() != null ? 1 : 0;
        return (buttons + grid.Columns - 1) / grid.Columns;
    }

    /// <summary>Shows the buttons of the unlocked functions that are available in this scene.</summary>
    public void UpdateFunctionPanel()
    {
        foreach (var (type, function) in Role?.Get<Functions>().allFuncActivityMap ?? [])
            if (function.bUnlock)
                SetFuncBtnState(type, function, IsAvailableHere(type));
        foreach (string name in s_groups)
        {
            Node group = Need($"FunctionPanel/Mid/{name}");
            bool hasButton = false;
            foreach (Node child in group.Children)
                hasButton |= child.Active && child.GetComponent<Button>() != null;
            group.Active = hasButton;
        }
    }

    public void SetFuncBtnState(FuncType key, FuncActivityTpl tpl, bool b)
    {
        if (!_functionButtons.TryGetValue(ButtonPath(tpl), out var button))
            return;
        if (key == FuncType.ActivitySet)
            Need("zhouhuodongBtn").Active = true;
        if (key == FuncType.Team)
            Need("GroupTab").Active = true;
        button.Active = b && Functions.HasWindow(tpl);
    }

    /// <summary>
    /// Handles Escape. It ends photo mode or closes, in this order, the gestures, what a block has opened, or the drawer.
    /// </summary>
    internal override bool TryClickClose()
    {
        if (Get<PhotoMode>() is { IsOn: true } photos)
            photos.CloseTakePhotoPanel();
        else if (_gesturePanel.OrNull() is { IsOpened: true } gestures)
            gestures.Hide();
        else if (Array.Exists(_blocks, static block => block.TryClose()))
            return true;
        else if (showingFunction)
            CloseDrawer();
        else
            return false;
        return true;
    }

    /// <summary>
    /// While a block has opened something above the world, such as the help of a battle, keys can't press the buttons that it covers.
    /// </summary>
    protected override bool IsClickable(Button button)
    {
        if (!base.IsClickable(button))
            return false;
        var images = new List<Image>();
        Node.GetComponentsBelow(images);
        return !images.Exists(image => image.Style == "shade" && !button.Node.IsBelow(image.Node));
    }

    /// <summary>Opens the settings, unless the role is dead or something covers the main window.</summary>
    internal void OpenSettings()
    {
        if (IsShow() && ObjectManager.mRole is { Dead: false } && IsClickable(Need<Button>("headbg")))
            UIManager.CreatePanel<PlayerSettingPanel>();
    }

    /// <summary>
    /// Presses a button, even if it is in the closed drawer. Does nothing if the player hasn't unlocked it, or a window covers the world.
    /// </summary>
    internal void PressFromWorld(string button)
    {
        UpdateFunctionPanel();
        var pressed = Need<Button>(button);
        if (pressed.Usable && pressed.Node.Active && IsClickable(Need<Button>("headbg")))
            pressed.Clicked.Raise(pressed.Node);
    }

    private static bool IsAvailableHere(FuncType type)
    {
        var available = GameSceneManager.IsSecretScene() ? GameConfigManager.needFuncBtnsForSecret
            : GameSceneManager.IsBattleScene() || GameSceneManager.IsArenaScene() || GameSceneManager.IsEnemyChallengeScene()
                ? GameConfigManager.defaultOpenFuncBtns
            : null;
        return available == null || available.Contains((int)type);
    }

    private void UpdateDrawer()
    {
        if (showingFunction && _animationEnd)
            UpdateDrawerHeight();
        bool isBusy = FindRoadTool.isAutoMoving || UIManager.IsPlayerFighting;
        bool isQuestShown = UIManager.HasPanel<TaskStagePanel>();
        _mustClose = showingFunction && (_mustClose || (isBusy && !_wasBusy) || (isQuestShown && !_wasQuestShown));
        (_wasBusy, _wasQuestShown) = (isBusy, isQuestShown);
        if (_mustClose)
            CloseDrawer();
        if (showingFunction && World.Input.PointerPressed && !IsUnderPointer(Need("FunctionPanel/Mid")) && !IsUnderPointer(Need("headbg")))
            CloseDrawer();
    }

    private bool IsUnderPointer(Node node) => node.Area!.Rect.Contains(node.Area.ToLocal(World.Input.PointerPosition));

    /// <summary>The drawer stays open while the guide needs it.</summary>
    private void CloseDrawer()
    {
        if (!UIManager.HasPanel(GuideWindow) || !GuidePanel.isInForceGuide)
            SetFunctionState(false);
    }
}
