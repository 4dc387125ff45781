/*
 * Checks toggles, buttons, sliders, scrollbars and joysticks by working them with a simulated
 * hand. A test adds controls to Window, clicks or drags with Hand, lets Step pass and then
 * compares the control's values or the shared Log. Listeners write to Log as they are called, so
 * its content shows both which events were raised and in which order.
 */
using System.Numerics;
using Orrin.Engine.Windows;

namespace Orrin.Engine.Tests.Windows;

public class ControlTests : WindowFixture
{
    [Fact]
    public void OneToggleOfAGroupIsOnAndTheOtherReportsFirst()
    {
        var group = Window.AddComponent<ToggleGroup>();
        var (first, second) = (AddToggle("one", 0, group), AddToggle("two", 150, group));
        Click(first.Node);
        Click(second.Node);
        // Clicking the toggle that is on leaves it on and reports nothing, because the group must
        // keep one on until MayAllBeOff is set.
        Click(second.Node);
        Assert.Equal(["one True", "one False", "two True"], Log);
        Assert.Same(second, group.Active);

        group.MayAllBeOff = true;
        Click(second.Node);
        Assert.Equal("two False", Log[^1]);
        Assert.Null(group.Active);

        Log.Clear();
        first.SetSilently(true);
        // Turning the second on silently also turns the first off silently. Setting IsOn to the
        // value it already has is no change, so the log stays empty there too.
        second.SetSilently(true);
        Assert.Empty(Log);
        Assert.False(first.IsOn);
        second.IsOn = true;
        Assert.Empty(Log);
    }

    [Fact]
    public void StoredListenersAreCalledFirstAndCanBeCleared()
    {
        var button = Add<Button>(Window, "button");
        button.Node.AddComponent<StoredListener>().Log = Log;
        // The call is stored as a node and a method name. After copying it must lead to the copy's
        // own node, hence the expected "button(Clone)".
        button.Calls = [new StoredCall { Target = button.Node, Method = nameof(StoredListener.Press) }];
        var copy = button.Node.Copy(Window).GetComponent<Button>()!;
        copy.Node.GetComponent<StoredListener>()!.Log = Log;
        copy.Clicked.Add(node => Log.Add("added"));
        Click(copy.Node);
        Assert.Equal(["stored button(Clone)", "added"], Log);
        // Clear drops the stored call as well as the added listener, so the next click adds
        // nothing to the two entries.
        copy.Clicked.Clear();
        Click(copy.Node);
        Assert.Equal(2, Log.Count);
    }

    [Fact]
    public void SlidersFollowTheMouseInTheirRangeAndReportOnlyChanges()
    {
        // The handle travels 200 for 10 whole steps, so 20 per step. A click in the centre gives
        // 6, moving by 42 adds 2.1 and rounds to 8, and moving far beyond the end stops at 11.
        var slider = Add<Slider>(Window, "slider", 0, 0, 200 + 22);
        (slider.Least, slider.Most, slider.IsWhole) = (1, 11, true);
        slider.Changed.Add(value => Log.Add($"{value}"));
        Click(slider.Node);
        Hand.Press();
        Hand.MoveBy(42, 60);
        Hand.MoveBy(500, 0);
        Hand.Release();
        Step();
        Assert.Equal(["6", "8", "11"], Log);
        // 99 is limited to 11, which the slider already has, so nothing is reported.
        slider.Value = 99;
        slider.SetSilently(3);
        Assert.Equal(3, Log.Count);
        Assert.Equal(3, slider.Value);
        slider.Usable = false;
        Click(slider.Node);
        Assert.Equal(3, slider.Value);
    }

    [Fact]
    public void ScrollbarsCanBeDragged()
    {
        var bar = Add<Scrollbar>(Window, "bar", 0, 0, 10, 200);
        bar.Size = 0.5f;
        Step(1);
        // With a size of 0.5 the handle covers the lower 100 of 200 and can travel 100, so
        // dragging it up by 50 gives 0.5.
        Hand.MoveTo(bar.Node.Area!.ToScreen(new(0, -90)));
        Hand.Press();
        Hand.MoveBy(0, 50);
        Step(1);
        Assert.Equal(0.5f, bar.Value, 3);
        Hand.Release();
        Hand.MoveTo(bar.Node.Area!.ToScreen(new(0, 99)));
        Hand.Press();
        Step();
        Assert.Equal(1, bar.Value);
    }

    [Fact]
    public void TheJoystickIsFoundByNameAndLimitsItsAxes()
    {
        var stick = Add<Joystick>(Window, "stick", 0, 0, 100, 100);
        Step(1);
        Hand.MoveTo(stick.Node);
        Hand.Press();
        Hand.MoveBy(0, 300);
        Step(1);
        Assert.Same(stick, Joystick.Find("stick"));
        Assert.Equal((0, new Vector2(0, 1)), (stick.Finger, stick.Axes));
        // Pushing straight up counts as 270 degrees, and the axes stay within length 1 although
        // the hand moved 300.
        Assert.Equal(270, stick.AngleDegrees, 3);
        stick.Stop();
        Hand.MoveBy(0, 10);
        Step(1);
        Assert.Equal((-1, Vector2.Zero), (stick.Finger, stick.Axes));
        // The hand is now 310 above the centre of a stick that is 100 high, so this press doesn't
        // take hold of it.
        Hand.Release();
        Hand.Press();
        Step();
        Assert.Equal(-1, stick.Finger);
    }

    private Toggle AddToggle(string name, float x, ToggleGroup group)
    {
        var toggle = Add<Toggle>(Window, name, x);
        toggle.Group = group;
        toggle.Changed.Add(isOn => Log.Add($"{name} {isOn}"));
        return toggle;
    }

    private sealed class StoredListener : Component
    {
        public List<string>? Log { get; set; }

        /// <summary>
        /// Called by its name through StoredCall. Log must be set before, on the copy too.
        /// </summary>
        public void Press() => Log!.Add($"stored {Node.Name}");
    }
}
