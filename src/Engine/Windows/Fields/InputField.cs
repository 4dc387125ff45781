using Orrin.Engine.Input;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>A line or block of text that players edit: by keys, mouse, clipboard, and the input method of their language.</summary>
public partial class InputField : Control
{
    private string _text = "";
    private string _hint = "";
    private string _originalText = "";
    private FieldKind _kind;
    private Selection _selection;
    private string _composition = "";
    private int _compositionCursor;
    private FieldText? _fieldText;
    private bool _isJustEnabled;

    /// <summary>A change raises <see cref="Changed"/>. Text beyond the <see cref="Limit"/> is cut.</summary>
    public string Text
    {
        get => _text;
        set => SetText(Truncate(value ?? "", Limit > 0 ? Limit : int.MaxValue), _selection);
    }

    public FieldKind Kind
    {
        get => _kind;
        set
        {
            _kind = value;
            UpdateFieldText();
        }
    }

    /// <summary>The maximum number of characters. 0 for no limit.</summary>
    public int Limit { get; set; }

    /// <summary>Whether lines wrap, and Enter begins a new one.</summary>
    public bool HasManyLines { get; set; }

    /// <summary>Whether the text can only be selected and copied.</summary>
    public bool IsReadOnly { get; set; }

    /// <summary>Whether Escape keeps the text instead of restoring the original, because it is a draft.</summary>
    public bool IsDraft { get; set; }

    /// <summary>
    /// Whether the text is only a suggestion, as in number fields. The first click then selects all of it, so that typing replaces it.
    /// </summary>
    public bool IsProposal { get; set; }

    /// <summary>Whether the field takes the keyboard focus when it appears.</summary>
    public bool StartsEditing { get; set; }

    /// <summary>Shown while the field is empty.</summary>
    public string Hint
    {
        get => _hint;
        set
        {
            _hint = value;
            UpdateFieldText();
        }
    }

    /// <summary>Whether the field has the keyboard focus.</summary>
    public bool IsEditing { get; private set; }

    /// <summary>Raised after every change of the text, by the player or by code.</summary>
    public Listeners<string> Changed { get; } = new();

    /// <summary>Raised when the field loses the keyboard focus. If a click elsewhere is the reason, this comes before the click.</summary>
    public Listeners<string> Ended { get; } = new();

    /// <summary>
    /// Raised after <see cref="Ended"/> if the player has pressed Enter, or Control and Enter in a field with many lines.
    /// </summary>
    public Listeners<string> Submitted { get; } = new();

    /// <summary>
    /// Raised when the player presses Tab, with the state of Shift. Without a listener the focus moves to another field.
    /// </summary>
    public Listeners<bool> Tabbed { get; } = new();

    internal override bool IsActive => IsEditing;

    internal Selection Selection => _selection;

    /// <summary>The index of the caret in the displayed text.</summary>
    internal int ShownCaret => _composition.Length > 0 ? _selection.Start + _compositionCursor : _selection.Caret;

    /// <summary>The part of the displayed text that the input method is composing.</summary>
    internal (int Start, int End) ShownComposition => (_selection.Start, _selection.Start + _composition.Length);

    /// <summary>Focuses the field and selects its text. In a field with many lines, the caret goes to the end instead.</summary>
    public void Focus() => TakeFocus(HasManyLines ? new(_text.Length) : new(0, _text.Length));

    /// <summary>Focuses the field, with the caret at the end of the text.</summary>
    public void FocusAtEnd() => TakeFocus(new(_text.Length));

    /// <summary>Removes the focus and raises <see cref="Ended"/>.</summary>
    public void EndEditing()
    {
        if (!IsEditing)
            return;
        IsEditing = false;
        SetComposition("", 0);
        Device.StopTextInput();
        SetSelection(new(_selection.Caret));
        Ended.Raise(_text);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!Usable)
            return;
        bool selectsAll = (IsProposal || Kind is FieldKind.Integer or FieldKind.Decimal) && !IsEditing;
        BeginEditing();
        int index = IndexAt(pointer);
        SetSelection(pointer.Clicks switch
        {
            1 when !selectsAll => new(index),
            2 when Kind != FieldKind.Password => Selection.WordAt(_text, index),
            _ => new(0, _text.Length),
        });
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (IsEditing)
            SetSelection(_selection.MoveTo(IndexAt(pointer), extends: true));
    }

    public override void OnDeselect(PointerEvent pointer) => EndEditing();

    protected internal override void OnCreated()
    {
        _fieldText = Node.GetComponent<FieldText>() ?? Node.AddComponent<FieldText>();
        _fieldText.Owner = this;
        UpdateFieldText();
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        _isJustEnabled = true;
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        if (IsEditing)
            World.Pointers.IgnoreRemainingKeys();
        EndEditing();
    }

    protected internal override void OnLateFrame()
    {
        // By now the code that opened the window has set the text.
        if (_isJustEnabled && StartsEditing)
            Focus();
        _isJustEnabled = false;
        if (IsEditing)
            _fieldText!.FollowCaret();
    }

    protected override void ShowState()
    {
        base.ShowState();
        if (!Usable)
            EndEditing();
    }

    private IInputDevice Device => World.Input.Device;

    private void TakeFocus(Selection selection)
    {
        if (!Usable || !IsLive)
            return;
        World.Pointers.Select(Node);
        BeginEditing();
        SetSelection(selection);
    }

    private static string Truncate(string text, int length)
    {
        if (text.Length <= length)
            return text;
        return text[..(length > 0 && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length)];
    }

    private void BeginEditing()
    {
        if (IsEditing)
            return;
        IsEditing = true;
        _originalText = _text;
        _fieldText!.BeginEditing();
        Redraw();
    }

    private int IndexAt(PointerEvent pointer) => Math.Clamp(_fieldText!.FindIndex(Node.Area!.ToLocal(pointer.Position)), 0, _text.Length);

    private void SetSelection(Selection selection)
    {
        _selection = selection;
        _fieldText.OrNull()?.RestartBlinking();
        Redraw();
    }

    private void SetComposition(string text, int cursor)
    {
        (_composition, _compositionCursor) = (text, Math.Clamp(cursor, 0, text.Length));
        UpdateFieldText();
    }

    private void SetText(string text, Selection selection)
    {
        bool isNew = text != _text;
        _text = text;
        SetSelection(new(Math.Min(selection.Anchor, text.Length), Math.Min(selection.Caret, text.Length)));
        UpdateFieldText();
        if (isNew)
            Changed.Raise(text);
    }

    private void UpdateFieldText()
    {
        if (_fieldText == null)
            return;
        string text = _kind == FieldKind.Password ? new string('●', _text.Length) : _text;
        if (_composition.Length > 0)
            text = text[.._selection.Start] + _composition + text[_selection.End..];
        _fieldText.Show(text.Length > 0 ? text : _hint, isHint: text.Length == 0);
    }
}
