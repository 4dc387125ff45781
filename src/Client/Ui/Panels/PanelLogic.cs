using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Engine.Tweens;
using Orrin.Framework;
using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Ui;

/// <summary>
/// A window: the class, its layout and its entry in the manager's tables all have one name. <see cref="UIManager"/> makes it, opens it and
/// takes it away again; a window only says what happens then, in the hooks whose names begin with On. An error in a hook is logged, and the
/// window goes on.
/// </summary>
public abstract class PanelLogic : UIBase
{
    /// <summary>For so many seconds nobody has read what has come: a press was for what lay there before.</summary>
    private protected const double Glance = 0.3;

    /// <summary>Whoever only looks something up has done so after so many seconds.</summary>
    private protected const double Visit = 10;

    private int _uiFlag = 1;
    private double _opened;

    public string panelName { get; private set; } = "";

    /// <summary>Whether hiding ends the window; otherwise it waits, hidden, to be opened again.</summary>
    [NotStored]
    public bool bDestoryOnHide { get; private set; }

    /// <summary>The window's place in the sequence of drawing.</summary>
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

    /// <summary>It was open, and waits hidden to be opened again.</summary>
    internal bool IsPutAway { get; private set; }

    /// <summary>The player has to deal with it first: the game neither closes it nor has it step aside.</summary>
    internal virtual bool MustStay => false;

    /// <summary>It lies between the player and the world while it is open.</summary>
    internal virtual bool CoversWorld => UIFlag > 0;

    /// <summary>Whoever looks at it waits for others, so what they ask comes over it.</summary>
    internal virtual bool AwaitsOthers => false;

    /// <summary>The player has been at it for a while, and may be for long: nobody who asks him something waits until he is done.</summary>
    internal bool IsStayedIn => Layer <= UILayer.Top && World.Clock.RealTime >= _opened + Visit;

    /// <summary>What the title bar with the player's money shows in the place of copper while this window is the uppermost.</summary>
    internal virtual CapitalType TitleCurrency => CapitalType.CAPITAL_COPPER;

    public UILayer Layer => UIManager.GetPanelLayer(panelName);

    /// <summary>Whether the window is open, even while something else keeps its node out of sight.</summary>
    public bool IsShow() => isShowing;

    protected override bool CanPaint => isShowing;

    /// <summary>Once, when the manager has made the window.</summary>
    internal void Init(string name)
    {
        panelName = name;
        bDestoryOnHide = !UIManager.IsHideNoDestroyPanel(name) && (Layer != UILayer.Bottom || name == "DownloadPanel");
        if (Layer == UILayer.Top)
            UIManager.topPanels.Add(this);
        UpdateUIFlag();
        Run(OnInit, BindFields);
    }

    /// <summary>Shows the window in front of the others of its layer. One that shows already takes the new parameters over.</summary>
    public virtual void Open(params object?[] showParams)
    {
        UIManager.PullHideNoDestroyPanel(this);
        IsPutAway = false;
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
            _opened = World.Clock.RealTime;
            if (UIManager.IsVisibleJoy(this))
                UIManager.HoldJoystick(this);
            PlayOpenAudio();
            Run(() => OnOpen(showParams));
            if (ObjectManager.mRole is { } role)
                Meet(role);
        }

        // Its own hook may have closed it, or the call.
        if (isShowing)
            Answer(showParams);
        if (isShowing)
            Pages?.ShowAny();
        if (isShowing)
            UIManager.OnPanelOpenFunc(this);
        UIManager.HideCoveredPages();
    }

    /// <summary>Runs the opener's call. A window that needs one may have been opened without, by a name out of a table.</summary>
    private void Answer(object?[] showParams)
    {
        if (showParams is [UIManager.PanelCall call])
            Run(() => call(this));
        else if (Array.Exists(GetType().GetMethods(), static method => method.IsDefined(typeof(OpenWithAttribute), false)))
            Faults.Report($"window {panelName} was opened without anything to show");
    }

    /// <summary>Hides the window and keeps it.</summary>
    public virtual void Hide()
    {
        if (!isShowing)
            return;
        isShowing = false;
        IsPutAway = true;
        Run(OnHide);
        if (isShowing)
            return; // opened again by its own hook
        Pages?.Hide();

        UIManager.PushHideNoDestroyPanel(this);
        UIManager.HidePanelIns(Node);
        UIManager.FreeJoystick(this);
    }

    /// <summary>Ends the window's work, before its node goes.</summary>
    public virtual void Close(bool forceClose)
    {
        if (!isShowing && !forceClose)
            return;
        isShowing = false;
        UIManager.FreeJoystick(this);
        Run(() => OnClose(forceClose), DropRows);
        Pages?.Close();
        DestoryImageMaterial();
    }

    /// <summary>Closes the window, as its close button does.</summary>
    public void HideSelf() => UIManager.HidePanel(this);

    /// <summary>Hides a window that only its manager opens and hides, and which stays ready.</summary>
    protected void StepAside()
    {
        isShowing = false;
        DestoryImageMaterial();
        UIManager.HidePanelIns(Node);
        UIManager.FreeJoystick(this);
    }

    internal void UpdateUIFlag() => UIFlag = (int)Layer + (Layer == UILayer.Top ? UIManager.GetTopPanelIndex(this) : 0);

    protected virtual void PlayOpenAudio() { }

    /// <summary>Once, before the window shows for the first time: the place to find its nodes and bind its buttons.</summary>
    protected virtual void OnInit() { }

    protected virtual void OnOpen(params object?[] showParams) { }

    /// <summary>
    /// The player has a role: the one that is there when the window opens, after <see cref="OnOpen"/>, and each later one while the window
    /// stays. What belongs to the role is joined here.
    /// </summary>
    protected virtual void OnRole(CRoleObject role) { }

    internal void Meet(CRoleObject role)
    {
        Run(() => OnRole(role));
        Pages?.Meet(role);
    }

    /// <summary>Opened again while it shows.</summary>
    protected virtual void OnRefresh(params object?[] showParams) { }

    /// <summary>Hidden, to be opened again later.</summary>
    protected virtual void OnHide() { }

    /// <summary>The window ends. <paramref name="forceClose"/> tells that nobody asked: the game clears its windows.</summary>
    protected virtual void OnClose(bool forceClose) { }

    /// <summary>The player wants the window gone.</summary>
    protected internal virtual void OnClickClose() => HideSelf();

    /// <summary>Lets a box pop up.</summary>
    protected static void Pop(Node box)
    {
        Tween.Stop(box);
        new Sequence(box).Then(box.TweenScale(0.9f, 0.05))
            .Then(box.TweenScale(0.95f, 0.05))
            .Then(box.TweenScale(0.9f, 0.05))
            .Then(box.TweenScale(1, 0.1));
    }

    /// <summary>
    /// The button that Enter presses: the only primary one of a box that lies over all else, but none that is <see cref="ByHand"/>. What
    /// has come by itself must learn it, as the key may have been meant for the chat. Null leaves the key to the pages, then to other
    /// windows.
    /// </summary>
    protected virtual Button? FindEnterButton() => !Interruptions.IsSpeaking(this) && FindBox().OrNull() is { } box ? FindOffer(box) : null;

    /// <summary>
    /// The button that Escape presses: the one on which a box lies over the page, else the uppermost one whose name speaks of closing, or
    /// one that leads back, or the shade around the window.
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

    /// <summary>The button that accepts what is offered while one plays on beside it, where Enter writes into the chat.</summary>
    protected virtual Button? FindYesButton() => null;

    /// <summary>Takes Enter; false leaves it to the window below.</summary>
    internal virtual bool TryClickEnter()
    {
        Node? box = FindBox().OrNull();
        Button? button = FindEnterButton();

        // What lies over the page, such as its explanation, comes first.
        if (IsCovered(button))
            button = FindOffer(box!);
        if (button != null && box != null && World.Input.IsEnterAgain && World.Clock.RealTime < _opened + Glance)
            return true;
        return TryClick(button) || Pages?.FindEnterButtons().Any(page => !IsCovered(page) && TryClick(page)) == true;

        bool IsCovered(Button? button) => box != null && button != null && !button.Node.IsBelow(box);
    }

    internal bool TryClickYes() => TryClick(FindYesButton());

    /// <summary>Takes Escape; false leaves it to the window below.</summary>
    internal virtual bool TryClickClose() => TryClick(FindEscapeButton());

    /// <summary>Presses a button if the player could, which he can't while another window lies above it.</summary>
    protected internal bool TryClick(Button? button)
    {
        if (button == null || !IsInReach(button))
            return false;
        button.Clicked.Raise(button.Node);
        return true;
    }

    /// <summary>Whether the player could press a button of this window.</summary>
    protected virtual bool IsInReach(Button button)
    {
        if (!button.IsLive || !button.Usable)
            return false;
        var area = button.Node.Area!;
        var under = new List<Widget>();
        Canvas.FindAt(area.ToScreen(area.Rect.Centre), under);
        Widget? top = under.Find(
            widget => widget.Node.IsBelow(Node) || widget.Node.GetComponentAbove<PanelLogic>() is not { LetsPlay: true });
        return top != null && top.Node.IsBelow(Node);
    }

    /// <summary>Whether the player goes on playing beside this window. Then keys press what it covers, too.</summary>
    protected virtual bool LetsPlay => false;

    /// <summary>Runs steps in order. One that fails is reported, and the others still run.</summary>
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

    /// <summary>All below a node that can be pressed now.</summary>
    private static List<Button> FindButtons(Node node)
    {
        var buttons = new List<Button>();
        node.GetComponentsBelow(buttons);
        buttons.RemoveAll(static button => !button.Usable);
        return buttons;
    }

    /// <summary>A page that lies over others isn't a question, and names its button itself.</summary>
    private static Button? FindOffer(Node box)
    {
        if (box.GetComponent<Page>().OrNull() is { } page)
            return page.FindEnterButton();
        List<Button> offered = FindButtons(box);
        offered.RemoveAll(static button => button.Node.GetComponent<Image>() is not { Style: "primary" });
        return offered is [var only] && only.Node.GetComponent<ByHand>() == null ? only : null;
    }

    /// <summary>
    /// The uppermost box in this window, together with what lies around it: it stands in a button that closes it, or in or beside a shade.
    /// Pictures have shades and buttons have bubbles, too.
    /// </summary>
    private Node? FindBox()
    {
        var images = new List<Image>();
        Node.GetComponentsBelow(images);
        Node? box = null;
        foreach (Image image in images)
        {
            Node node = image.Node, around = node.Parent.OrNull() ?? node;
            if (!image.Touchable)
                continue;
            if (image.Style == "shade")
                box = node.ChildCount > 0 ? node : around;
            else if (image.Style is "frame" or "tip" && around.GetComponent<Button>() != null
                && around.Area!.Rect.Width >= node.Area!.Rect.Width)
                box = around;
        }
        return box;
    }
}
