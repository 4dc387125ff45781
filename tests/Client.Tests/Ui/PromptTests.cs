/*
 * Checks the smaller input windows: the number pad, the typed number, the prompt with a countdown,
 * and the loading spinner with the joystick that it hides. The callbacks of the pad and the
 * prompts append to _values, so a test sees both what was reported and how often. Frames must run
 * between opening a window and using it, which OpenPad does for the pad. The tests of the spinner
 * leave them out on purpose where a window is to be hidden before it has loaded.
 */
using Orrin.Client.Ui;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Client.Tests.Ui;

public sealed class PromptTests : PanelFixture
{
    private readonly List<int> _values = [];

    [Fact]
    public void TheNumberPadReportsEachValueUpToItsMaximum()
    {
        OpenPad(1, 99);
        // Eight keys give six values: 5, 53, then 537 limited to 99, then 9 and 0. The third "Del"
        // finds 0 and reports nothing, "Max" gives 99, and "Commit" closes the pad without
        // reporting 99 again.
        foreach (string key in (string[])["5", "3", "7", "Del", "Del", "Del", "Max", "Commit"])
            Click(nameof(NumInputPanel), key);
        Assert.Equal([5, 53, 99, 9, 0, 99], _values);
        Assert.False(UIManager.HasPanel<NumInputPanel>());
    }

    [Fact]
    public void TheNumberPadSupportsTheKeyboard()
    {
        OpenPad(10, 99);
        // Enter without a digit closes the pad and reports nothing, not even the minimum of 10.
        // The values below all come from the second pad.
        PressKey(Key.Enter);
        Assert.False(UIManager.HasPanel<NumInputPanel>());
        OpenPad(1, 99);
        foreach (Key key in (Key[])[Key.D2, Key.Pad5, Key.Backspace, Key.Pad0, Key.Enter])
            PressKey(key);
        Assert.Equal([2, 25, 2, 20], _values);
        Assert.False(UIManager.HasPanel<NumInputPanel>());
    }

    [Fact]
    public void TheNumberPadSupportsLargeNumbersAndAppliesItsMinimumAtTheEnd()
    {
        OpenPad(0, int.MaxValue);
        Click(nameof(NumInputPanel), "Max");
        // Another digit would make 21474836479, which doesn't fit into an int. The value must stay
        // at the maximum instead of overflowing, and it is reported again.
        Click(nameof(NumInputPanel), "9");
        Assert.Equal([int.MaxValue, int.MaxValue], _values);

        // Another caller opens the pad.
        OpenPad(7, 8);
        // The pad starts afresh for its new caller, so this gives 2 and doesn't extend the old
        // number. While typing, 2 is reported although it is below the minimum; "Commit" then
        // raises it to 7 and reports that.
        Click(nameof(NumInputPanel), "2");
        Click(nameof(NumInputPanel), "Commit");
        Assert.Equal([int.MaxValue, int.MaxValue, 2, 7], _values);
    }

    /// <summary>
    /// Numbers outside the range move to its nearer end, and an empty field counts as the minimum.
    /// Enter must do the same as the button.
    /// </summary>
    [Theory]
    [InlineData("5", 10)]
    [InlineData("70", 50)]
    [InlineData("", 10)]
    [InlineData("33", 33)]
    [InlineData("34", 34, true)]
    public void TypedNumbersAreLimitedToTheirRange(string typed, int expected, bool byKey = false)
    {
        SystemInputPrompt.ShowIntInput("title", "from 10 to 50", okCallback: _values.Add, minNum: 10, maxNum: 50);
        FinishLoading();
        Wait(0.3);
        Click(nameof(SystemInputPrompt), "Root/Input");
        NodeOf(nameof(SystemInputPrompt))!.FindBelow("Input")!.GetComponent<InputField>()!.Text = typed;
        if (byKey)
            PressKey(Key.Enter);
        else
            Click(nameof(SystemInputPrompt), "sure");
        Assert.Equal([expected], _values);
    }

    [Fact]
    public void AClickBesideTheWindowCancels()
    {
        SystemInputPrompt.ShowIntInput("title", "number", okCallback: _values.Add);
        FinishLoading();
        Wait(0.3);
        ClickAt(new(40, 40));
        Assert.False(UIManager.HasPanel<SystemInputPrompt>());
        Assert.Empty(_values);
    }

    [Fact]
    public void ACountdownCancelsAtItsEnd()
    {
        CountDownPrompt.ShowMsgBox("title", "question", 2, style: PromptType.Style.CANCEL_OK,
            funOk: _ => _values.Add(1), funCancel: _ => _values.Add(2));
        FinishLoading();
        // One second more than the countdown. The 2 comes from funCancel; funOk would have added
        // 1.
        Wait(3);
        Assert.Equal([2], _values);
        Assert.False(UIManager.HasPanel<CountDownPrompt>());
    }

    [Fact]
    public void TheSpinnerEndsAfterItsTimeoutAndCanBeCancelledBeforeItIsShown()
    {
        UIManager.OpenUILoadingPanel("text", 2);
        // The spinner is still loading here. It must not appear when that is done.
        UIManager.HideUILoadingPanel();
        FinishLoading();
        Assert.False(UIManager.HasPanel(nameof(UILoadingPanel)));

        UIManager.OpenUILoadingPanel("text", 2);
        FinishLoading();
        Assert.True(UIManager.HasPanel<UILoadingPanel>());
        Wait(2.5);
        Assert.False(UIManager.HasPanel<UILoadingPanel>());
        // This time the spinner is there at once, without a frame in between.
        UIManager.OpenUILoadingPanel("again");
        Assert.True(UIManager.HasPanel<UILoadingPanel>());

        UIManager.ShowLoadingPanel(true);
        UIManager.ShowLoadingPanel(false);
        FinishLoading();
        Assert.Null(UIManager.GetPanelScript<LoadingPanel>());
    }

    /// <summary>The owners wait for different things. The joystick stays hidden until the last of them has ended.</summary>
    [Fact]
    public void TheSpinnerAndTheHiddenJoystickHaveOwners()
    {
        UIManager.m_joystick = new Node("stick");
        UIManager.OpenUILoadingPanel("one", owner: 1);
        // The latest text is shown. After its timeout of one second, the spinner goes back to the
        // text of owner 1 instead of closing.
        UIManager.OpenUILoadingPanel("two", 1, owner: 2);
        FinishLoading();
        Assert.Equal("two", Text());
        Wait(1.5);
        Assert.Equal("one", Text());
        // Neither call names owner 1, so the spinner stays and the joystick remains hidden. It
        // returns when owner 1 ends, without another call of SetJoyStickState.
        UIManager.HideUILoadingPanel();
        UIManager.SetJoyStickState(true);
        Assert.True(UIManager.HasPanel<UILoadingPanel>());
        Assert.False(UIManager.GetJoyStickState());
        UIManager.HideUILoadingPanel(owner: 1);
        Assert.False(UIManager.HasPanel<UILoadingPanel>());
        Assert.True(UIManager.GetJoyStickState());

        static string Text() => NodeOf(nameof(UILoadingPanel))!.Find("Root/Text")!.GetComponent<Text>()!.Content;
    }

    private void OpenPad(int min, int max)
    {
        NumInputPanel.ShowInputPanel(min, max, _values.Add);
        FinishLoading();
    }
}
