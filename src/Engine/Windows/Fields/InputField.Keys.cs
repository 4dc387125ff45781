/*
 * Turns keyboard and input-method events into changes of the field's text, selection and focus.
 * HandleInput sorts the events and, while nothing is being composed, passes key presses to
 * HandleKey, which works out a caret index for MoveCaret or Delete. Typed and pasted text goes
 * through Insert, where Filter applies the rules of the kind before Truncate applies the limit.
 * Edits end in SetText, which clamps the selection, refreshes the display and raises Changed.
 */
using System.Text;
using Orrin.Engine.Platform;
using InputKind = Orrin.Engine.Platform.InputKind;

namespace Orrin.Engine.Windows;

/// <summary>Input from the keyboard and the input method.</summary>
public partial class InputField
{
    private const KeyModifiers Command = KeyModifiers.Control | KeyModifiers.Command;

    /// <summary>Handles keyboard input. False leaves it to the game.</summary>
    internal bool HandleInput(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.Text:
                // Insert may accept nothing and then leaves the display alone, so the composition
                // has to be cleared first or it would stay visible and keep blocking keys.
                SetComposition("", 0);
                Insert(input.Text ?? "");
                return true;
            case InputKind.Composition:
                // A composition is only displayed: _text, the filter and the limit come into play
                // when the finished text arrives.
                SetComposition(IsReadOnly ? "" : input.Text ?? "", input.Cursor);
                return true;
            case InputKind.KeyDown when input is { IsRepeat: true, Letter: Key.Enter or Key.PadEnter } && !HasManyLines:
                // The key is still held after it has sent the previous text or opened the field.
                return true;
            // With original "5" and text "57", Escape goes to HandleKey instead, which restores
            // "5", and the window doesn't get the key.
            case InputKind.KeyDown when input.Letter == Key.Escape && _composition.Length == 0 && (IsDraft || _text == _originalText):
                // The text stays as it is, so the key is for the window.
                EndEditing();
                return false;
            case InputKind.KeyDown when _composition.Length == 0:
                HandleKey(input.Letter, (input.Modifiers & Command) != 0, (input.Modifiers & KeyModifiers.Shift) != 0);
                return true;
            default:
                // Keys pressed during a composition count as handled but do nothing here, so
                // Backspace can't delete from _text meanwhile.
                return input.Kind == InputKind.KeyDown;
        }
    }

    private void HandleKey(Key key, bool command, bool shift)
    {
        switch (key)
        {
            case Key.Left:
                // Without Shift, a selection from 2 to 5 collapses to 2 and the caret goes no
                // further.
                MoveCaret(_selection.IsEmpty || shift ? Selection.PreviousIndex(_text, _selection.Caret, command) : _selection.Start,
                    shift);
                break;
            case Key.Right:
                MoveCaret(_selection.IsEmpty || shift ? Selection.NextIndex(_text, _selection.Caret, command) : _selection.End, shift);
                break;
            // Has to come before the next two cases, where Up and Down act as Home and End for a
            // single line.
            case Key.Up or Key.Down when HasManyLines:
                MoveCaret(_fieldText!.IndexInNextLine(_selection.Caret, key == Key.Up ? -1 : 1), shift);
                break;
            case Key.Home or Key.Up:
                MoveCaret(HasManyLines && !command ? _fieldText!.StartOfLine(_selection.Caret) : 0, shift);
                break;
            case Key.End or Key.Down:
                MoveCaret(HasManyLines && !command ? _fieldText!.EndOfLine(_selection.Caret) : _text.Length, shift);
                break;
            case Key.Backspace:
                Delete(Selection.PreviousIndex(_text, _selection.Caret, command));
                break;
            case Key.Delete:
                Delete(Selection.NextIndex(_text, _selection.Caret, command));
                break;
            case Key.A when command:
                SetSelection(new(0, _text.Length));
                break;
            case Key.C when command:
                Copy();
                break;
            // Copy runs in the condition, so a cut that copied nothing, as in a password field,
            // deletes nothing.
            case Key.X when command && Copy():
                Delete(_selection.Caret);
                break;
            case Key.V when command:
                Insert(Device.Clipboard);
                break;
            case Key.Enter or Key.PadEnter when HasManyLines && !command:
                Insert("\n");
                break;
            case Key.Enter or Key.PadEnter:
                EndEditing();
                // Reads _text only now, so a change made by a listener of Ended is submitted too.
                Submitted.Raise(_text);
                break;
            case Key.Tab when Tabbed.Count > 0:
                Tabbed.Raise(shift);
                break;
            case Key.Tab:
                World.Pointers.FocusNext(this, shift);
                break;
            case Key.Escape:
                SetText(_originalText, new(_originalText.Length));
                EndEditing();
                break;
        }
    }

    private void MoveCaret(int index, bool extends) => SetSelection(_selection.MoveTo(index, extends));

    /// <summary>Deletes the selection or, without one, the text up to an index.</summary>
    private void Delete(int index)
    {
        if (IsReadOnly)
            return;
        // The anchor stays at the old caret, so one path serves both directions: Backspace at 3
        // gives anchor 3 and caret 2, and removes the character from 2 to 3.
        var deleted = _selection.IsEmpty ? _selection with { Caret = index } : _selection;
        SetText(_text.Remove(deleted.Start, deleted.End - deleted.Start), new(deleted.Start));
    }

    private bool Copy()
    {
        if (_selection.IsEmpty || Kind == FieldKind.Password)
            return false;
        Device.Clipboard = _text[_selection.Start.._selection.End];
        return true;
    }

    private void Insert(string added)
    {
        if (IsReadOnly)
            return;
        string rest = _text.Remove(_selection.Start, _selection.End - _selection.Start);
        // Replaced text frees its room: with limit 5 and "el" selected in "hello", two characters
        // fit. The maximum guards against a limit below the present length.
        added = Truncate(Filter(added, rest), Limit > 0 ? Math.Max(0, Limit - rest.Length) : int.MaxValue);
        // A selection is removed even if nothing of the added text is accepted.
        if (added.Length > 0 || rest.Length < _text.Length)
            SetText(rest.Insert(_selection.Start, added), new(_selection.Start + added.Length));
    }

    /// <summary>Removes or replaces the characters that the field's kind doesn't allow.</summary>
    private string Filter(string added, string rest)
    {
        // Nothing fits before the minus of a number.
        if (Kind is FieldKind.Integer or FieldKind.Decimal && _selection.Start == 0 && rest.StartsWith('-'))
            return "";
        var clean = new StringBuilder(added.Length);
        bool hasPoint = rest.Contains('.');
        foreach (char letter in added.ReplaceLineEndings("\n"))
        {
            // Counts accepted characters only, so "x-5" pasted at the start of an integer becomes
            // "-5".
            bool isFirst = _selection.Start + clean.Length == 0;
            bool fits = Kind switch
            {
                FieldKind.Integer => char.IsAsciiDigit(letter) || (letter == '-' && isFirst),
                FieldKind.Decimal => char.IsAsciiDigit(letter) || (letter == '-' && isFirst) || (letter == '.' && !hasPoint),
                FieldKind.Name => !char.IsWhiteSpace(letter) && !char.IsControl(letter) && letter is not ('<' or '>' or '[' or ']'),
                _ => !char.IsControl(letter) || (letter == '\n' && HasManyLines),
            };
            // Set after the test, or the first point would be refused. "1.2.3" pasted into an
            // empty decimal field becomes "1.23".
            hasPoint |= letter == '.';
            if (fits)
                clean.Append(letter);
            else if (letter is '\n' or '\t' && Kind == FieldKind.Text)
                clean.Append(' ');
        }

        return clean.ToString();
    }
}
