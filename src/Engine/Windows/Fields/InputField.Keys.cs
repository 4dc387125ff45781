using System.Text;
using Orrin.Engine.Platform;
using InputKind = Orrin.Engine.Platform.InputKind;

namespace Orrin.Engine.Windows;

/// <summary>What keyboard and input method do to the text.</summary>
public partial class InputField
{
    private const KeyModifiers Command = KeyModifiers.Control | KeyModifiers.Command;

    /// <summary>Takes something typed; false leaves it to others.</summary>
    internal bool Take(in InputEvent input)
    {
        switch (input.Kind)
        {
            case InputKind.Text:
                Compose("", 0);
                Insert(input.Text ?? "");
                return true;
            case InputKind.Composition:
                Compose(IsReadOnly ? "" : input.Text ?? "", input.Cursor);
                return true;
            case InputKind.KeyDown when input is { IsRepeat: true, Letter: Key.Enter or Key.PadEnter } && !HasManyLines:
                // It has sent what stood here before, or has opened the field.
                return true;
            case InputKind.KeyDown when input.Letter == Key.Escape && _composition.Length == 0 && (IsDraft || _text == _before):
                // There is nothing to take back, so the key means the window.
                EndEditing();
                return false;
            case InputKind.KeyDown when _composition.Length == 0:
                Strike(input.Letter, (input.Modifiers & Command) != 0, (input.Modifiers & KeyModifiers.Shift) != 0);
                return true;
            default:
                return input.Kind == InputKind.KeyDown;
        }
    }

    private void Strike(Key key, bool command, bool shift)
    {
        switch (key)
        {
            case Key.Left:
                Go(_selection.IsEmpty || shift ? Selection.Before(_text, _selection.Caret, command) : _selection.Start, shift);
                break;
            case Key.Right:
                Go(_selection.IsEmpty || shift ? Selection.After(_text, _selection.Caret, command) : _selection.End, shift);
                break;
            case Key.Up or Key.Down when HasManyLines:
                Go(_shown!.PlaceInNextLine(_selection.Caret, key == Key.Up ? -1 : 1), shift);
                break;
            case Key.Home or Key.Up:
                Go(HasManyLines && !command ? _shown!.StartOfLine(_selection.Caret) : 0, shift);
                break;
            case Key.End or Key.Down:
                Go(HasManyLines && !command ? _shown!.EndOfLine(_selection.Caret) : _text.Length, shift);
                break;
            case Key.Backspace:
                Delete(Selection.Before(_text, _selection.Caret, command));
                break;
            case Key.Delete:
                Delete(Selection.After(_text, _selection.Caret, command));
                break;
            case Key.A when command:
                Mark(new(0, _text.Length));
                break;
            case Key.C when command:
                Copy();
                break;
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
                Submitted.Raise(_text);
                break;
            case Key.Tab when Tabbed.Count > 0:
                Tabbed.Raise(shift);
                break;
            case Key.Tab:
                World.Pointers.FocusNext(this, shift);
                break;
            case Key.Escape:
                Put(_before, new(_before.Length));
                EndEditing();
                break;
        }
    }

    private void Go(int place, bool marks) => Mark(_selection.MoveTo(place, marks));

    /// <summary>Deletes what is marked, else up to the place.</summary>
    private void Delete(int place)
    {
        if (IsReadOnly)
            return;
        var gone = _selection.IsEmpty ? _selection with { Caret = place } : _selection;
        Put(_text.Remove(gone.Start, gone.End - gone.Start), new(gone.Start));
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
        added = Fit(Clean(added, rest), Limit > 0 ? Math.Max(0, Limit - rest.Length) : int.MaxValue);
        if (added.Length > 0 || rest.Length < _text.Length)
            Put(rest.Insert(_selection.Start, added), new(_selection.Start + added.Length));
    }

    /// <summary>What the field's kind allows of a text that comes to the caret.</summary>
    private string Clean(string added, string rest)
    {
        var clean = new StringBuilder(added.Length);
        bool hasPoint = rest.Contains('.');
        foreach (char letter in added.ReplaceLineEndings("\n"))
        {
            bool isFirst = _selection.Start + clean.Length == 0 && !rest.StartsWith('-');
            bool fits = Kind switch
            {
                FieldKind.Integer => char.IsAsciiDigit(letter) || (letter == '-' && isFirst),
                FieldKind.Decimal => char.IsAsciiDigit(letter) || (letter == '-' && isFirst) || (letter == '.' && !hasPoint),
                FieldKind.Name => !char.IsWhiteSpace(letter) && !char.IsControl(letter) && letter is not ('<' or '>' or '[' or ']'),
                _ => !char.IsControl(letter) || (letter == '\n' && HasManyLines),
            };
            hasPoint |= letter == '.';
            if (fits)
                clean.Append(letter);
            else if (letter is '\n' or '\t' && Kind == FieldKind.Text)
                clean.Append(' ');
        }

        return clean.ToString();
    }
}
