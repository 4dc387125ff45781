/*
 * Checks which node receives clicks, taps, drags and links, above all when nodes appear, move or
 * vanish between press and release. A test adds buttons or a PointerRecorder, moves and presses
 * with Hand or adds touch events, and lets steps handle them. Buttons log their name when clicked,
 * and recorders log their name with each event they get. The order in Log is thus the order of
 * delivery, and a missing entry shows that an event was withheld.
 */
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Tests.Windows;

public class PointerTests : WindowFixture
{
    [Fact]
    public void TheInnermostButtonIsClickedAlsoThroughItsLabel()
    {
        var outer = AddButton("outer", 0, 300, 200);
        var inner = AddButton("inner", 0, 100, 40, outer.Node);
        var label = Add<Text>(inner.Node, "label");
        // The label itself can now be hit, so the click has to find its way up to the nearest
        // button.
        label.Touchable = true;
        Click(label.Node);
        Assert.Equal(["inner"], Log);
        Assert.Equal("inner", World.Pointers.Selected!.Name);
        inner.Usable = false;
        // The unusable button still catches the click: it neither reacts nor passes it on to the
        // outer one, and nothing stays selected.
        Click(inner.Node);
        Assert.Equal(["inner"], Log);
        Assert.Null(World.Pointers.Selected);

        // A button around a window is clicked beside the window, but not through it.
        var body = Add(outer.Node, "body", 100);
        body.AddComponent<Image>().Style = "frame";
        Click(body);
        Assert.Equal(["inner"], Log);
    }

    [Fact]
    public void AReleaseOutsideIsNoClick()
    {
        var button = AddButton("button");
        Step(1);
        Hand.MoveTo(button.Node);
        Step(1);
        Assert.Equal(ControlState.Highlighted, button.State);
        Hand.Press();
        Step(1);
        Assert.Equal(ControlState.Pressed, button.State);
        // While the button is held, leaving it changes its state to Highlighted and not yet to
        // Normal, because the press still belongs to it.
        Hand.MoveBy(0, 300);
        Step(1);
        Assert.Equal(ControlState.Highlighted, button.State);
        Hand.Release();
        Step(1);
        Assert.Equal(ControlState.Normal, button.State);
        Assert.Empty(Log);
    }

    [Fact]
    public void AClickCountsEvenIfSomethingCoversTheButtonMeanwhile()
    {
        var button = AddButton("button");
        Step(1);
        Hand.MoveTo(button.Node);
        Hand.Press();
        Step(1);
        // Added later and larger, so it lies above the button when the mouse is released. The
        // click still goes to the node that was pressed.
        AddButton("window", 0, 500, 500);
        Step(1);
        Hand.Release();
        Step();
        Assert.Equal(["button"], Log);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void ADoubleClickDoesNotClickWhatAppearsInBetween(bool hasOwnCanvas, bool replacesButton)
    {
        // AddButton's listener logs the name first, then the one below puts a sheet over the
        // button. Click 2 belongs to the same quick series and must not hit the sheet, which
        // appeared after click 1. Click 3 reaches it.
        var button = AddButton("button");
        button.Clicked.Add(_ =>
        {
            if (replacesButton)
                button.Node.Destroy();
            var sheet = AddButton("sheet", 0, 500, 500);
            if (hasOwnCanvas)
                sheet.Node.AddComponent<Canvas>();
        });
        Step(1);
        Hand.MoveTo(button.Node);
        foreach (int click in (int[])[1, 2, 3])
        {
            Hand.Press(click);
            Hand.Release();
            Step();
            Assert.Equal(click < 3 ? ["button"] : ["button", "sheet"], Log);
        }
    }

    /// <summary>The operating system counts quick clicks, but not quick taps.</summary>
    [Fact]
    public void ADoubleTapDoesNotTapWhatAppearsInBetween()
    {
        var button = AddButton("button");
        button.Clicked.Add(_ => AddButton("sheet", 0, 500, 500));
        Step(1);
        // Touches carry no click count, so the time between them decides. The second tap follows
        // at once and is ignored, the third comes after 60 more steps and counts.
        foreach (int pause in (int[])[0, 0, 60])
        {
            Step(pause);
            foreach (var kind in (InputKind[])[InputKind.TouchDown, InputKind.TouchUp])
                World.Input.Add(new(kind) { Finger = 7, Position = button.Node.Area!.ToScreen(button.Node.Area!.Rect.Centre) });
            Step();
            Assert.Equal(pause == 0 ? ["button"] : ["button", "sheet"], Log);
        }
    }

    /// <summary>The lower button was there before the click, like the next row of a list or the next window.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void QuickClicksReachWhatWasBelowBefore(bool hasOwnCanvas)
    {
        var list = Add(Window, "list");
        AddButton("lower", 0, 100, 40, list);
        // Added after the lower one at the same place, so it lies on top until its own click hides
        // it. Unlike a sheet that has just appeared, the lower button may take the second click of
        // the series.
        var upper = AddButton("upper", 0, 100, 40, list);
        if (hasOwnCanvas)
            upper.Node.AddComponent<Canvas>().Order = 1;
        upper.Clicked.Add(_ => upper.Node.Active = false);
        Step(1);
        Hand.MoveTo(upper.Node);
        foreach (int click in (int[])[1, 2])
        {
            Hand.Press(click);
            Hand.Release();
            Step();
        }

        Assert.Equal(["upper", "lower"], Log);
    }

    [Fact]
    public void DragEventsStayWithTheirNode()
    {
        var recorder = AddRecorder(Window, "piece");
        // Moves the node to another parent during the press, under a button that was added later.
        // The drag must still go to the piece, and "target" must log nothing.
        recorder.Down = () => recorder.Node.Parent = Add(Window, "elsewhere", 200);
        AddButton("target", 200);
        Step(1);
        Hand.MoveTo(recorder.Node);
        Hand.Press();
        Hand.MoveBy(200, 0);
        Hand.Release();
        Step();
        // Up comes before the end of the drag, and there is no click, because the press has turned
        // into a drag.
        Assert.Equal(["piece enter", "piece down", "piece begin", "piece drag", "piece up", "piece end"], Log);
    }

    [Fact]
    public void HidingAPressedNodeCancelsThePress()
    {
        var recorder = AddRecorder(Window, "piece");
        var button = AddButton("button", 200);
        Step(1);
        Hand.MoveTo(recorder.Node);
        Hand.Press();
        Step(1);
        // Hiding the node ends the press with a cancel. Shown again it gets a new enter, but the
        // release brings neither up nor click, as the press no longer belongs to it.
        recorder.Node.Active = false;
        Step(1);
        recorder.Node.Active = true;
        Step(1);
        Hand.Release();
        Step();
        Assert.Equal(["piece enter", "piece down", "piece cancel", "piece enter"], Log);
        // The cancelled press must not block the pointer for other nodes.
        Click(button.Node);
        Assert.Equal("button", Log[^1]);
    }

    [Fact]
    public void ClickedLinksReportTheirValue()
    {
        var button = AddButton("row", 0, 300, 60);
        var text = Add<Text>(button.Node, "text", 0, 0, 300, 60);
        text.Content = "<url=npc 7>the old smith</url>";
        text.LinkClicked.Add(Log.Add);
        Step(1);
        // The text spans -150 to 150 and -30 to 30 around its centre, so this point is 10 inside
        // its top left corner, on the first letters of the link. The link takes the click, and the
        // button around it logs nothing.
        Hand.MoveTo(text.Node.Area!.ToScreen(new(-140, 20)));
        Hand.Press();
        Hand.Release();
        Step();
        Assert.Equal(["npc 7"], Log);
    }

    [Fact]
    public void ADoubleClickDoesNotFollowALinkThatAppearsInBetween()
    {
        var button = AddButton("button", 0, 300, 60);
        button.Clicked.Add(_ =>
        {
            var text = Add<Text>(Window, "text", 0, 0, 300, 60);
            text.Content = "<url=npc 7>the old smith</url>";
            text.LinkClicked.Add(Log.Add);
        });
        Step(1);
        Hand.MoveTo(button.Node.Area!.ToScreen(new(-140, 20)));
        // The first click brings up the text, the second belongs to the same series and is
        // ignored, and the third starts a new series and follows the link.
        foreach (int click in (int[])[1, 2, 1])
        {
            Hand.Press(click);
            Hand.Release();
            Step();
            Log.Add($"after {click}");
        }
        Assert.Equal(["button", "after 1", "after 2", "npc 7", "after 1"], Log);
    }

    [Fact]
    public void DistinguishesTouchesOnWindowsAndOnTheWorld()
    {
        AddButton("button");
        Step(1);
        var centre = Canvas.ReferenceSize / 2;
        Assert.True(World.Pointers.IsOverWindow(new Touch(0, centre, default, TouchPhase.Began)));
        // The button is 40 high, so a point 200 above its centre is outside it and belongs to the
        // world.
        Assert.False(World.Pointers.IsOverWindow(new Touch(0, centre + new System.Numerics.Vector2(0, 200), default, TouchPhase.Began)));
    }

    [Fact]
    public void AFailingTargetDoesNotAffectOthers()
    {
        var recorder = AddRecorder(Window, "piece");
        recorder.Down = () => throw new InvalidOperationException("oops");
        // Button and recorder sit on the same node, so both receive the press. The exception from
        // one must be reported as a fault and not keep the other from being clicked.
        recorder.Node.AddComponent<Button>().Clicked.Add(node => Log.Add(node.Name));
        Click(recorder.Node);
        // Contains compares whole entries, so "piece down" from the recorder doesn't satisfy it.
        Assert.Contains("piece", Log);
        ExpectFaults("oops");
    }

    private Button AddButton(string name, float x = 0, float width = 100, float height = 40, Node? parent = null)
    {
        var button = Add<Button>(parent ?? Window, name, x, 0, width, height);
        // Added before the listeners of the tests, so the name is in the log before they change
        // anything.
        button.Clicked.Add(node => Log.Add(node.Name));
        return button;
    }

    private PointerRecorder AddRecorder(Node parent, string name)
    {
        var recorder = Add<PointerRecorder>(parent, name);
        recorder.Log = Log;
        return recorder;
    }

    private sealed class PointerRecorder : PointerTarget
    {
        public List<string>? Log { get; set; }

        public Action? Down { get; set; }

        public override void OnPointerDown(PointerEvent pointer)
        {
            // Recorded before Down runs, so the entry is there even if Down throws or moves the
            // node.
            Record("down");
            Down?.Invoke();
        }

        public override void OnPointerUp(PointerEvent pointer) => Record("up");

        public override void OnPointerClick(PointerEvent pointer) => Record("click");

        public override void OnPointerEnter(PointerEvent pointer) => Record("enter");

        public override void OnBeginDrag(PointerEvent pointer) => Record("begin");

        public override void OnDrag(PointerEvent pointer) => Record("drag");

        public override void OnEndDrag(PointerEvent pointer) => Record("end");

        public override void OnCancel(PointerEvent pointer) => Record("cancel");

        /// <summary>
        /// Reads the name at the time of the event. AddRecorder sets Log, without which this would
        /// throw.
        /// </summary>
        private void Record(string call) => Log!.Add($"{Node.Name} {call}");
    }
}
