using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using Orrin.Framework;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Ui;

/// <summary>
/// Base class of all windows. The class, its layout and its row in <see cref="PanelTable"/>, if any, have the same name.
/// <see cref="UIManager"/> makes, opens and closes windows. Derived classes override the hooks, whose names begin with On. An exception in
/// a hook is logged, and the window goes on.
/// </summary>
public abstract class PanelLogic : UIBase
{
    /// <summary>
    /// For this many seconds after a window has opened, the player can't have read it yet. If Enter is pressed again in this time, it was
    /// meant for the previous window.
    /// </summary>
    private protected const double ReactionSeconds = 0.3;

    /// <summary>What has been open for this many seconds may stay open for long.</summary>
    private protected const double LongStaySeconds = 10;

    private int _uiFlag = 1;
    private double _openTime;

    public string panelName { get; private set; } = "";

    /// <summary>Whether <see cref="UIManager.HidePanel(PanelLogic)"/> destroys the window. Otherwise it calls <see cref="Hide"/>.</summary>
    [NotStored]
    public bool bDestoryOnHide { get; private set; }

    /// <summary>The position in the drawing order. Higher windows cover lower ones.</summary>
    [NotStored]
    public int UIFlag
    {
        get => _uiFlag;
        set
        {
            _uiFlag = value;
            if (Node != null && Node.GetComponent<Canvas>() is { } canvas)
                canvas.Order = value;
        }
    }

    internal bool isShowing { get; set; }

    /// <summary>Whether <see cref="Hide"/> has closed the window, and it hasn't opened again.</summary>
    internal bool IsKeptHidden { get; private set; }

    /// <summary>
    /// Whether cutscenes, dialogues, the guide and <see cref="UIManager.HideAllPanelAboveNormal"/> leave the window as it is, for
    /// example because the player must answer it.
    /// </summary>
    internal virtual bool MustStay => false;

    /// <summary>Whether the window may count as covering the world while it is open.</summary>
    internal virtual bool CoversWorld => UIFlag > 0;

    /// <summary>Whether the player may be waiting for other players in this window. Their questions may then be shown above it.</summary>
    internal virtual bool AwaitsOtherPlayers => false;

    /// <summary>
    /// Whether an open window was opened a while ago. The player may stay in it for long, so questions of other players may be shown above
    /// it. Windows above <see cref="UILayer.Top"/> don't count.
    /// </summary>
    internal bool IsOpenForLong => Layer <= UILayer.Top && World.Clock.RealTime >= _openTime + LongStaySeconds;

    /// <summary>The currency that the money bar shows for this window, in the field that otherwise shows copper.</summary>
    internal virtual CapitalType TitleCurrency => CapitalType.CAPITAL_COPPER;

    public UILayer Layer => UIManager.GetPanelLayer(panelName);

    /// <summary>Whether the window is open. It may be open and still hidden by a cutscene, for example.</summary>
    public bool IsShow() => isShowing;

    protected override bool CanPaint => isShowing;

    /// <summary>Called once, when <see cref="UIManager"/> has made the window.</summary>
    internal void Init(string name)
    {
        panelName = name;
        bDestoryOnHide = !UIManager.IsHideNoDestroyPanel(name) && (Layer != UILayer.Bottom || name == "DownloadPanel");
        if (Layer == UILayer.Top)
            UIManager.topPanels.Add(this);
        UpdateUIFlag();
        Run(OnInit, BindInputFields);
    }

    /// <summary>
    /// Shows the window. On <see cref="UILayer.Top"/>, it comes in front of the others of this layer, except for the money bar. If it is
    /// open already, it gets the new parameters.
    /// </summary>
    public virtual void Open(params object?[] showParams)
    {
        UIManager.PullHideNoDestroyPanel(this);
        IsKeptHidden = false;
        Node.Active = true;
        if (Layer == UILayer.Top)
            UIManager.RaiseTopPanel(this);
        UpdateUIFlag();

        if (isShowing)
        {
            Run(() => OnRefresh(showParams));
        }
        else
        {
            isShowing = true;
            _openTime = World.Clock.RealTime;
            if (UIManager.IsVisibleJoy(this))
                UIManager.HoldJoystick(this);
            PlayOpenAudio();
            Run(() => OnOpen(showParams));
            if (ObjectManager.mRole is { } role)
                SetRole(role);
        }

        // The window may have closed itself in the hook above or in the call.
        if (isShowing)
            RunCall(showParams);
        if (isShowing)
            Pages?.OpenDefault();
        if (isShowing)
            UIManager.OnPanelOpenFunc(this);
        UIManager.HideCoveredPages();
    }

    /// <summary>
    /// Makes the call that was passed to open the window. A window with an <see cref="OpenWithAttribute"/> needs one, which the compiler
    /// can't check if the window's name comes from a table.
    /// </summary>
    private void RunCall(object?[] showParams)
    {
        if (showParams is [UIManager.PanelCall call])
            Run(() => call(this));
        else if (Array.Exists(GetType().GetMethods(), static method => method.IsDefined(typeof(OpenWithAttribute), false)))
            Faults.Report($"window {panelName} was opened without anything to show");
    }

    /// <summary>Closes the window without destroying it.</summary>
    public virtual void Hide()
    {
        if (!isShowing)
            return;
        isShowing = false;
        IsKeptHidden = true;
        Run(OnHide);
        if (isShowing)
            return; // opened again by its own hook
        Pages?.Hide();

        UIManager.PushHideNoDestroyPanel(this);
        UIManager.HidePanelIns(Node);
        UIManager.FreeJoystick(this);
    }

    /// <summary>Ends the window before its node is destroyed. A hidden window only ends if this is forced.</summary>
    public virtual void Close(bool forceClose)
    {
        if (!isShowing && !forceClose)
            return;
        isShowing = false;
        UIManager.FreeJoystick(this);
        Run(() => OnClose(forceClose), ReleaseRows);
        Pages?.Close();
        DestoryImageMaterial();
    }

    /// <summary>Closes the window.</summary>
    public void HideSelf() => UIManager.HidePanel(this);

    /// <summary>Hides a window that stays loaded. <see cref="OnHide"/> isn't called.</summary>
    protected void HideAndStayLoaded()
    {
        isShowing = false;
        DestoryImageMaterial();
        UIManager.HidePanelIns(Node);
        UIManager.FreeJoystick(this);
    }

    internal void UpdateUIFlag() => UIFlag = (int)Layer + (Layer == UILayer.Top ? UIManager.GetTopPanelIndex(this) : 0);

    protected virtual void PlayOpenAudio() { }

    /// <summary>Called once, before the window first opens. Find nodes and bind buttons here.</summary>
    protected virtual void OnInit() { }

    protected virtual void OnOpen(params object?[] showParams) { }

    /// <summary>
    /// Called after <see cref="OnOpen"/> if there is a role, and for each new role while the window is open. Listen to its data here.
    /// </summary>
    protected virtual void OnRole(CRoleObject role) { }

    internal void SetRole(CRoleObject role)
    {
        Run(() => OnRole(role));
        Pages?.SetRole(role);
    }

    /// <summary>Called instead of <see cref="OnOpen"/> if the window is open already.</summary>
    protected virtual void OnRefresh(params object?[] showParams) { }

    /// <summary>Called when <see cref="Hide"/> closes the window.</summary>
    protected virtual void OnHide() { }

    /// <summary>
    /// Called before the window is destroyed, except by <see cref="UIManager.DestroyPanel{T}"/>. <paramref name="forceClose"/> is false if
    /// <see cref="UIManager.HidePanel(PanelLogic)"/> destroys it.
    /// </summary>
    protected virtual void OnClose(bool forceClose) { }

    /// <summary>Some windows bind their close buttons to this. By default, it closes the window.</summary>
    protected internal virtual void OnClickClose() => HideSelf();

    /// <summary>Plays the animation with which a box appears.</summary>
    protected static void PlayOpenAnimation(Node box)
    {
        Tween.Stop(box);
        new Sequence(box).Then(box.TweenScale(0.9f, 0.05))
            .Then(box.TweenScale(0.95f, 0.05))
            .Then(box.TweenScale(0.9f, 0.05))
            .Then(box.TweenScale(1, 0.1));
    }

    /// <summary>
    /// The button for Enter. By default the one that <see cref="FindPrimaryButton"/> finds in the uppermost box, but none if the window has
    /// opened without the player's request: the player might just be pressing Enter for the chat. Null leaves the key to the pages and then
    /// to other windows.
    /// </summary>
    protected virtual Button? FindEnterButton() => !Interruptions.IsSpeaking(this) && FindBox().OrNull() is { } box
        ? FindPrimaryButton(box) : null;

    /// <summary>
    /// The button for Escape. By default the one that closes the uppermost box, otherwise the last one whose name contains "close",
    /// otherwise a back or cancel button, otherwise the shade around the window.
    /// </summary>
    protected virtual Button? FindEscapeButton()
    {
        List<Button> buttons = FindButtons(Node);
        Node? box = FindBox();
        return buttons.Find(button => button.Node == box).OrNull()
            ?? buttons.FindLast(static button => button.Node.Name.Contains("close", StringComparison.OrdinalIgnoreCase)).OrNull()
            ?? buttons.FindLast(static button => button.Node.Name is "backBtn" or "Cancel" or "CancelBtn").OrNull()
            ?? buttons.Find(static button => button.Node.GetComponent<Image>() is { Style: "shade" });
    }

    /// <summary>
    /// The button for the key "Yes", which accepts an offer while the player goes on playing. Enter is for the chat then.
    /// </summary>
    protected virtual Button? FindYesButton() => null;

    /// <summary>Handles Enter. False leaves it to the window below.</summary>
    internal virtual bool TryClickEnter()
    {
        Node? box = FindBox().OrNull();
        Button? button = FindEnterButton();

        // If a box covers the button, the key is meant for the box.
        if (IsCovered(button))
            button = FindPrimaryButton(box!);
        if (button != null && box != null && World.Input.IsEnterAgain && World.Clock.RealTime < _openTime + ReactionSeconds)
            return true;
        return TryClick(button) || Pages?.FindEnterButtons().Any(page => !IsCovered(page) && TryClick(page)) == true;

        bool IsCovered(Button? button) => box != null && button != null && !button.Node.IsBelow(box);
    }

    internal bool TryClickYes() => TryClick(FindYesButton());

    /// <summary>Handles Escape. False leaves it to the window below.</summary>
    internal virtual bool TryClickClose() => TryClick(FindEscapeButton());

    /// <summary>Presses a button for a key, if <see cref="IsClickable"/> allows it.</summary>
    protected internal bool TryClick(Button? button)
    {
        if (button == null || !IsClickable(button))
            return false;
        button.Clicked.Raise(button.Node);
        return true;
    }

    /// <summary>
    /// Whether a key may press a button of this window. The button must be usable, and no other window may cover its centre, except for
    /// those with <see cref="AllowsPlaying"/>.
    /// </summary>
    protected virtual bool IsClickable(Button button)
    {
        if (!button.IsLive || !button.Usable)
            return false;
        var area = button.Node.Area!;
        var widgets = new List<Widget>();
        Canvas.FindAt(area.ToScreen(area.Rect.Centre), widgets);
        Widget? top = widgets.Find(
            widget => widget.Node.IsBelow(Node) || widget.Node.GetComponentAbove<PanelLogic>() is not { AllowsPlaying: true });
        return top != null && top.Node.IsBelow(Node);
    }

    /// <summary>
    /// Whether the player goes on playing beside this window. Keys then also press buttons that it covers, and Escape is for others first.
    /// </summary>
    internal virtual bool AllowsPlaying => false;

    /// <summary>Runs all steps in order. If one throws, this is logged and the others still run.</summary>
    protected void Run(params ReadOnlySpan<Action> steps)
    {
        foreach (var step in steps)
        {
            try
            {
                step();
            }
            catch (Exception error)
            {
                Faults.Report(error, $"window {panelName}");
            }
        }
    }

    /// <summary>All active and usable buttons on a node and below it.</summary>
    private static List<Button> FindButtons(Node node)
    {
        var buttons = new List<Button>();
        node.GetComponentsBelow(buttons);
        buttons.RemoveAll(static button => !button.Usable);
        return buttons;
    }

    /// <summary>
    /// The button for Enter in a box: the only primary one, unless it is marked with <see cref="ByHand"/>. A page that shows as a box
    /// chooses its button itself.
    /// </summary>
    private static Button? FindPrimaryButton(Node box)
    {
        if (box.GetComponent<Page>().OrNull() is { } page)
            return page.FindEnterButton();
        List<Button> primaryButtons = FindButtons(box);
        primaryButtons.RemoveAll(static button => button.Node.GetComponent<Image>() is not { Style: "primary" });
        return primaryButtons is [var only] && only.Node.GetComponent<ByHand>() == null ? only : null;
    }

    /// <summary>
    /// The uppermost box in this window, or null. A box is recognised by what is around it: a button that closes it, or a shade. Pictures
    /// with a shade and buttons with a speech bubble look similar, and must not be taken for boxes.
    /// </summary>
    private Node? FindBox()
    {
        var images = new List<Image>();
        Node.GetComponentsBelow(images);
        Node? box = null;
        foreach (Image image in images)
        {
            Node node = image.Node, parent = node.Parent.OrNull() ?? node;
            if (!image.Touchable)
                continue;
            if (image.Style == "shade")
                box = node.ChildCount > 0 ? node : parent;
            else if (image.Style is "frame" or "tip" && parent.GetComponent<Button>() != null
                && parent.Area!.Rect.Width >= node.Area!.Rect.Width)
                box = parent;
        }
        return box;
    }
}
