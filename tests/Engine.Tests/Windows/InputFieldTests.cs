/*
 * Checks text fields: focus, typing, keys, selection, filtering, the clipboard, input methods and
 * the events they raise. The constructor adds one field, and the tests focus it by a click or by
 * Focus, queue input with Hand and let a step handle it. They then compare the field's text, what
 * it shows, or Log, to which AddField connects the Changed and Ended events. Some also check
 * World.Input, since keys used for writing must not reach the game.
 */
using System.Linq;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using Orrin.Engine.Windows;

namespace Orrin.Engine.Tests.Windows;

public class InputFieldTests : WindowFixture
{
    private readonly InputField _field;

    /// <summary>
    /// The test framework creates an instance for each test, so each starts with a fresh field that
    /// isn't being edited.
    /// </summary>
    public InputFieldTests() => _field = AddField("field");

    [Fact]
    public void EditingEndsBeforeTheClickElsewhereIsHandled()
    {
        var button = Add<Button>(Window, "button", 0, -100);
        button.Clicked.Add(_ => Log.Add($"click, {World.Pointers.Selected?.Name}"));
        Click(_field.Node);
        Assert.True(World.Input.IsTyping);
        Hand.Type("hi");
        Hand.Click(button.Node);
        Step();
        // The field ends its editing first, so a button such as one that sends the text finds it
        // finished. By then the button is already the selected node.
        Assert.Equal(["field: hi", "field ended: hi", "click, button"], Log);
        Assert.False(World.Input.IsTyping);
    }

    [Fact]
    public void EnterEndsEditingAndIsNotSeenByTheGame()
    {
        // Collected over several steps, because a key that was merely delayed would otherwise go
        // unnoticed.
        bool wasSeen = false;
        Click(_field.Node);
        Hand.PressKey(Key.W);
        Hand.PressKey(Key.Enter);
        for (int i = 0; i < 3; i++)
        {
            Step(1);
            wasSeen |= World.Input.WasPressed(Key.Enter) || World.Input.WasPressed(Key.W);
        }

        Assert.False(wasSeen);
        Assert.Equal(["field ended: "], Log);
        Click(_field.Node);
        Assert.True(_field.IsEditing);
        // Hiding a field while it is edited ends the editing properly: Ended is raised a second
        // time, and typing no longer blocks the game's keys.
        _field.Node.Active = false;
        Assert.Equal(2, Log.Count);
        Assert.False(World.Input.IsTyping);
    }

    /// <summary>Otherwise, when a window closes while the player is writing in it, the remaining keys could open others.</summary>
    [Fact]
    public void IgnoresKeysForAMomentAfterAFieldIsClosedWhileTyping()
    {
        Click(_field.Node);
        Hand.Type("hel");
        Step(1);
        _field.Node.Active = false;
        // The order matters, since the elements are evaluated one after the other and each presses
        // a key and takes a step. The first two keys are swallowed, the third arrives.
        Assert.Equal([false, false, true], [IsSeenByTheGame(Key.P), IsSeenByTheGame(Key.Enter), IsSeenByTheGame(Key.Enter)]);

        _field.Node.Active = true;
        Click(_field.Node);
        _field.Node.Active = false;
        // Once enough time has passed since the field was hidden, even the first key arrives.
        World.Step(2);
        Assert.True(IsSeenByTheGame(Key.P));

        // If the player hasn't typed for a while, keys work at once.
        _field.Node.Active = true;
        Click(_field.Node);
        World.Step(2);
        _field.Node.Active = false;
        Assert.True(IsSeenByTheGame(Key.W));

        bool IsSeenByTheGame(Key key)
        {
            Hand.PressKey(key);
            Step(1);
            return World.Input.WasPressed(key);
        }
    }

    /// <summary>If nothing was typed, a single Escape closes a box whose field has the focus from the start.</summary>
    [Fact]
    public void EscapeRevertsTheTextOrIsLeftToTheWindow()
    {
        // StartsEditing acts when the field becomes active, so the field has to be hidden while it
        // is set and then shown again.
        _field.Node.Active = false;
        _field.StartsEditing = true;
        _field.Node.Active = true;
        _field.Text = "before";
        Step(1);
        Assert.True(_field.IsEditing);
        Hand.Type("after");
        // The first Escape is used up by restoring the text from before the editing. After
        // focusing again nothing has been typed, so the second one ends the editing and also
        // reaches the window.
        Assert.False(ReachesTheWindow());
        Assert.Equal(("before", false), (_field.Text, _field.IsEditing));
        _field.Focus();
        Assert.True(ReachesTheWindow());
        Assert.False(_field.IsEditing);

        bool ReachesTheWindow()
        {
            Hand.PressKey(Key.Escape);
            Step(1);
            return World.Input.WasPressed(Key.Escape);
        }
    }

    /// <summary>As in the chat, where the field stays focused for the next line.</summary>
    [Fact]
    public void AHeldEnterSubmitsOnce()
    {
        // Emptying the field raises Changed, and focusing it again lets it receive the repeated
        // Enter that must not submit an empty line.
        _field.Submitted.Add(text =>
        {
            Log.Add($"sent {text}");
            _field.Text = "";
            _field.Focus();
        });
        Click(_field.Node);
        Hand.Type("hi");
        Hand.HoldKey(Key.Enter);
        Step(1);
        // Drops what the first Enter logged, so that anything found below comes from the repeated
        // key.
        Log.Clear();
        World.Input.Add(new(Platform.InputKind.KeyDown) { Key = Key.Enter, IsRepeat = true });
        Step(1);
        Assert.Empty(Log);
        Assert.True(_field.IsEditing);
    }

    [Fact]
    public void TabMovesBetweenFieldsInTheOrderOfTheirNodes()
    {
        // The order follows the creation of the nodes and not their height: "last" is placed below
        // "second" and the first field. The unusable, hidden and covered fields are skipped, the
        // latter because the box added after it lies on top.
        var second = AddField("second", 60);
        AddField("unusable", 120).Usable = false;
        AddField("hidden", 180).Node.Active = false;
        AddField("covered", -120);
        Add(Window, "box", 0, -120, 100, 40).AddComponent<Image>();
        var last = AddField("last", -60);
        Step(1);
        _field.Focus();
        var seen = new List<string>();
        // Three Tabs go to "second", to "last" and around to "field". Shift and Tab then go
        // backwards, around to "last" again.
        foreach (var modifiers in new[] { KeyModifiers.None, KeyModifiers.None, KeyModifiers.None, KeyModifiers.Shift })
        {
            Hand.PressKey(Key.Tab, modifiers);
            Step(1);
            seen.Add(World.Pointers.Field!.Node.Name);
        }

        Assert.Equal(["second", "last", "field", "last"], seen);
        last.Text = "old";
        // The focus has to leave "last" and return, because gaining it selects the whole text.
        // That is why "new" replaces "old" instead of being added to it.
        second.Focus();
        last.Focus();
        Hand.Type("new");
        Step(1);
        Assert.Equal("new", last.Text);
    }

    [Fact]
    public void TextSetByCodeRaisesChangedButNotEnded()
    {
        // This listener changes the text while it is being reported. AddField's listener was added
        // earlier and logs "a b c", the nested change logs "abc", and setting "abc" once more
        // changes nothing, which ends the recursion.
        _field.Changed.Add(text => _field.Text = text.Replace(" ", ""));
        _field.Text = "a b c";
        _field.Text = "abc";
        Assert.Equal(["field: a b c", "field: abc"], Log);
        _field.Limit = 2;
        // The limit also holds for text set by code, which is cut to its first two characters.
        _field.Text = "long";
        Assert.Equal("lo", _field.Text);
    }

    [Fact]
    public void ComposedTextIsShownButOnlyAddedWhenConfirmed()
    {
        _field.Text = "ab";
        Click(_field.Node);
        // End and Left put the caret between "a" and "b", which is where the composed text is
        // shown and later inserted.
        Hand.PressKey(Key.End);
        Hand.PressKey(Key.Left);
        Hand.Compose("jiang hu");
        Step(1);
        Assert.Equal("ajiang hub", ShownText);
        Assert.Equal("ab", _field.Text);

        // Meanwhile the input method handles all keys.
        Hand.PressKey(Key.Enter);
        Hand.PressKey(Key.Backspace);
        Step(1);
        Assert.True(_field.IsEditing);
        // An empty composition ends it. The confirmed characters then arrive as ordinary typed
        // text.
        Hand.Compose("");
        Hand.Type("江湖");
        Step(1);
        Assert.Equal("a江湖b", _field.Text);
        Hand.Compose("x");
        // Ending the editing discards a composition that wasn't confirmed, so "x" vanishes from
        // the shown text.
        _field.EndEditing();
        Step(1);
        Assert.Equal("a江湖b", ShownText);
    }

    /// <summary>
    /// A limit of 0 means none. Tabs and line breaks become spaces, with "\r\n" giving a single
    /// one. The emoji takes two chars, so with "a" it exceeds a limit of 2 and is left out whole
    /// instead of being split. Numbers keep a minus at the start and, if decimal, the first point.
    /// Names lose spaces and angle brackets, so "Li &lt;b&gt;Bai" keeps the letter b.
    /// </summary>
    [Theory]
    [InlineData(FieldKind.Text, 0, "a\tb\r\nc", "a b c")]
    [InlineData(FieldKind.Text, 3, "一二三四", "一二三")]
    [InlineData(FieldKind.Text, 2, "a😀", "a")]
    [InlineData(FieldKind.Integer, 0, "-1x2-3.4", "-1234")]
    [InlineData(FieldKind.Decimal, 0, "-1.2.3", "-1.23")]
    [InlineData(FieldKind.Name, 0, "Li <b>Bai", "LibBai")]
    public void FieldsFilterTextByTheirKind(FieldKind kind, int limit, string pasted, string text)
    {
        (_field.Kind, _field.Limit) = (kind, limit);
        Click(_field.Node);
        World.Input.Device.Clipboard = pasted;
        Hand.PressKey(Key.V, KeyModifiers.Control);
        Step(1);
        Assert.Equal(text, _field.Text);
    }

    /// <summary>
    /// With the caret before the minus, a digit, a point or a second minus would make the number
    /// invalid, so each is refused and "-5" stays.
    /// </summary>
    [Theory]
    [InlineData("3", "-5")]
    [InlineData(".", "-5")]
    [InlineData("-", "-5")]
    public void NothingFitsBeforeAMinus(string typed, string text)
    {
        (_field.Kind, _field.Text) = (FieldKind.Decimal, "-5");
        Click(_field.Node);
        Hand.PressKey(Key.Home);
        Hand.Type(typed);
        Step(1);
        Assert.Equal(text, _field.Text);
    }

    /// <summary>
    /// Keys are separated by spaces, with ^ for Control and ! for Shift. In the fourth case the
    /// caret goes from 13 to 8 and to 4, then "two " is selected and deleted. In the fifth "one two
    /// " is cut and pasted behind "three". In the last, Left without Shift moves to the start of
    /// the selected "ee", so Delete removes one letter and not two.
    /// </summary>
    [Theory]
    [InlineData("Left Backspace", "one two thre")]
    [InlineData("Home Delete", "ne two three")]
    [InlineData("^Backspace", "one two ")]
    [InlineData("^Left ^Left !^Right Delete", "one three")]
    [InlineData("^Left !Home ^X End ^V", "threeone two ")]
    [InlineData("^A Delete Escape", "one two three")]
    [InlineData("!Left !Left Left Delete", "one two thre")]
    public void KeysMoveSelectAndDelete(string keys, string text)
    {
        _field.Text = "one two three";
        _field.Focus();
        // Focusing selects the whole text. End removes that selection, so each case starts with
        // just a caret behind the last letter.
        Hand.PressKey(Key.End);
        foreach (string key in keys.Split(' '))
        {
            var modifiers = (key.Contains('!') ? KeyModifiers.Shift : 0) | (key.Contains('^') ? KeyModifiers.Control : 0);
            Hand.PressKey(Enum.Parse<Key>(key.Trim('!', '^')), modifiers);
        }

        Step(1);
        Assert.Equal(text, _field.Text);
    }

    [Fact]
    public void PasswordsAreHiddenAndCannotBeCopied()
    {
        _field.Kind = FieldKind.Password;
        _field.Text = "secret";
        // The focus selects the whole text, so copying and cutting do have something to act on and
        // are refused because of the kind. Cutting must not delete the text either.
        _field.Focus();
        Hand.PressKey(Key.C, KeyModifiers.Control);
        Hand.PressKey(Key.X, KeyModifiers.Control);
        Step(1);
        Assert.Equal(("●●●●●●", "secret", ""), (ShownText, _field.Text, World.Input.Device.Clipboard));
    }

    [Fact]
    public void TheInputMethodIsOnWhileAFieldIsFocusedExceptForPasswords()
    {
        var device = new TestDevice();
        // Set before the field is focused, so that the device sees the first StartTextInput.
        World.Input.Device = device;
        AddField("password").Kind = FieldKind.Password;
        _field.Focus();
        Step(1);
        Assert.Equal("on", device.InputMethod);
        // Moving to the password must leave its own StartTextInput as the last call. If the first
        // field stopped the input afterwards, the state would be "off".
        Hand.PressKey(Key.Tab);
        Step(1);
        Assert.Equal("bypassed", device.InputMethod);
        Hand.PressKey(Key.Enter);
        Step(1);
        Assert.Equal("off", device.InputMethod);
    }

    [Fact]
    public void TheMouseSelectsCharactersWordsOrEverything()
    {
        _field.Text = "one two three";
        Click(_field.Node);
        var text = _field.Node.GetComponent<FieldText>()!;
        // Index 5 lies inside "two", which spans 4 to 7, so a double click here selects that word.
        Hand.MoveTo(_field.Node.Area!.ToScreen(text.CaretAt(5).Centre));
        Select(1, 30);
        // How many characters a drag of 30 covers depends on their widths, so it is enough that
        // some were selected.
        Assert.NotEqual("", Copied());
        Select(2, 0);
        Assert.Equal("two", Copied());
        Select(3, 0);
        Assert.Equal("one two three", Copied());

        // Editing must end first, because the next click is to start it anew. For proposals and
        // numbers that one click selects the whole text. Each part uses a different text, so an
        // old clipboard can't pass for a new copy.
        _field.EndEditing();
        _field.Text = "a proposal";
        _field.IsProposal = true;
        Select(1, 0);
        Assert.Equal("a proposal", Copied());

        _field.EndEditing();
        (_field.IsProposal, _field.Kind, _field.Text) = (false, FieldKind.Integer, "20");
        Select(1, 0);
        Assert.Equal("20", Copied());

        void Select(int clicks, float distance)
        {
            Hand.Press(clicks);
            Hand.MoveBy(distance, 0);
            Hand.Release();
            // Returns to the starting point, so the next selection begins at the same character.
            Hand.MoveBy(-distance, 0);
            Step();
        }

        string Copied()
        {
            Hand.PressKey(Key.C, KeyModifiers.Control);
            Step(1);
            return World.Input.Device.Clipboard;
        }
    }

    [Fact]
    public void FieldsWithSeveralLinesSupportEnterUpAndDown()
    {
        _field.HasManyLines = true;
        _field.Node.Area!.Size = new(300, 200);
        _field.Text = "first line\nsecond line";
        _field.Focus();
        // Home goes to the start of the second line and Up to the start of the first, where "A" is
        // typed. Enter then adds a line instead of ending the editing, and "B" is typed at the
        // start of the middle line.
        Hand.PressKey(Key.Home);
        Hand.PressKey(Key.Up);
        Hand.Type("A");
        Hand.PressKey(Key.Down);
        Hand.PressKey(Key.End);
        Hand.PressKey(Key.Enter);
        Hand.Type("third");
        Hand.PressKey(Key.Up);
        Hand.PressKey(Key.Home);
        Hand.Type("B");
        Step(1);
        Assert.Equal("Afirst line\nBsecond line\nthird", _field.Text);

        // Without line breaks this text is wrapped to the width of the field. End therefore stops
        // at the end of the first shown row, and "A" lands between two whole emojis.
        _field.Text = string.Concat(Enumerable.Repeat("😀", 100));
        Hand.PressKey(Key.Home, KeyModifiers.Control);
        Hand.PressKey(Key.End);
        Hand.Type("A");
        Step(1);
        Assert.Contains("😀A😀", _field.Text);
    }

    /// <summary>
    /// Differs from the field's Text while text is composed and for passwords.
    /// </summary>
    private string ShownText => _field.Node.GetComponent<FieldText>()!.Content;

    private InputField AddField(string name, float y = 0)
    {
        var field = Add<InputField>(Window, name, 0, y, 300);
        field.Changed.Add(text => Log.Add($"{name}: {text}"));
        field.Ended.Add(text => Log.Add($"{name} ended: {text}"));
        return field;
    }

    /// <summary>
    /// Remembers the last call about text input as a word, so a test can tell a normal field, a
    /// password and no field apart.
    /// </summary>
    private sealed class TestDevice : IInputDevice
    {
        public string InputMethod { get; private set; } = "off";

        public Queue<InputEvent> Events { get; } = new();

        public string Clipboard { get; set; } = "";

        public bool IsOverText { get; set; }

        public bool CapturesMouse { get; set; }

        public void StartTextInput(Rect caret, bool isSecret) => InputMethod = isSecret ? "bypassed" : "on";

        public void StopTextInput() => InputMethod = "off";
    }
}
