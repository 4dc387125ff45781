using Orrin.Engine.Input;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>A line or block of text that players edit: by keys, mouse, clipboard, and the input method of their language.</summary>
public partial class InputField : Control
{
    private string _text = "";
    private string _hint = "";
    private string _before = "";
    private FieldKind _kind;
    private Selection _selection;
    private string _composition = "";
    private int _compositionCursor;
    private FieldText? _shown;
    private bool _hasJustCome;

    /// <summary>Tells the listeners of a change, whoever made it. What is longer than <see cref="Limit"/> is cut.</summary>
    public string Text
    {
        get => _text;
        set => Put(Fit(value ?? "", Limit > 0 ? Limit : int.MaxValue), _selection);
    }

    public FieldKind Kind
    {
        get => _kind;
        set
        {
            _kind = value;
            Show();
        }
    }

    /// <summary>Most characters; 0 is no limit.</summary>
    public int Limit { get; set; }

    /// <summary>Wraps lines, and Enter begins a new one.</summary>
    public bool HasManyLines { get; set; }

    /// <summary>Can be marked and copied only.</summary>
    public bool IsReadOnly { get; set; }

    /// <summary>What stands here is kept until it is sent: Escape takes nothing back.</summary>
    public bool IsDraft { get; set; }

    /// <summary>
    /// What stands there is only proposed, as numbers always are: the press that begins to edit marks all of it, and typing replaces it.
    /// </summary>
    public bool IsProposal { get; set; }

    /// <summary>Takes the keyboard as soon as it shows: whoever opens the box around it does so to type.</summary>
    public bool StartsEditing { get; set; }

    /// <summary>Shown while the field is empty.</summary>
    public string Hint
    {
        get => _hint;
        set
        {
            _hint = value;
            Show();
        }
    }

    /// <summary>The field has the keyboard.</summary>
    public bool IsEditing { get; private set; }

    /// <summary>After every change of the text, by typing or by code.</summary>
    public Listeners<string> Changed { get; } = new();

    /// <summary>
    /// The player finished: by Enter, or by turning to something else. It comes before the click that took the field's place.
    /// </summary>
    public Listeners<string> Ended { get; } = new();

    /// <summary>The player pressed Enter; it comes after <see cref="Ended"/>.</summary>
    public Listeners<string> Submitted { get; } = new();

    /// <summary>What Tab does here, with Shift held or not. Without a listener it goes on to the next field.</summary>
    public Listeners<bool> Tabbed { get; } = new();

    internal override bool IsActive => IsEditing;

    internal Selection Selection => _selection;

    /// <summary>Where the caret stands in what the field shows.</summary>
    internal int ShownCaret => _composition.Length > 0 ? _selection.Start + _compositionCursor : _selection.Caret;

    /// <summary>The part of what is shown that the input method still works on.</summary>
    internal (int Start, int End) ShownComposition => (_selection.Start, _selection.Start + _composition.Length);

    /// <summary>Gives the keyboard to the field, with everything marked. Several lines go on at their end.</summary>
    public void Focus() => Take(HasManyLines ? new(_text.Length) : new(0, _text.Length));

    /// <summary>Gives the keyboard to the field, at the end of what stands there, for whoever is still writing it.</summary>
    public void GoOn() => Take(new(_text.Length));

    /// <summary>Takes the keyboard away and tells that the player finished.</summary>
    public void EndEditing()
    {
        if (!IsEditing)
            return;
        IsEditing = false;
        Compose("", 0);
        Device.StopTextInput();
        Mark(new(_selection.Caret));
        Ended.Raise(_text);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!Usable)
            return;
        bool marksAll = (IsProposal || Kind is FieldKind.Integer or FieldKind.Decimal) && !IsEditing;
        Begin();
        int place = PlaceAt(pointer);
        Mark(pointer.Clicks switch
        {
            1 when !marksAll => new(place),
            2 when Kind != FieldKind.Password => Selection.WordAt(_text, place),
            _ => new(0, _text.Length),
        });
    }

    public override void OnDrag(PointerEvent pointer)
    {
        if (IsEditing)
            Mark(_selection.MoveTo(PlaceAt(pointer), marks: true));
    }

    public override void OnDeselect(PointerEvent pointer) => EndEditing();

    protected internal override void OnCreated()
    {
        _shown = Node.GetComponent<FieldText>() ?? Node.AddComponent<FieldText>();
        _shown.Owner = this;
        Show();
    }

    protected internal override void OnEnabled()
    {
        base.OnEnabled();
        _hasJustCome = true;
    }

    protected internal override void OnDisabled()
    {
        base.OnDisabled();
        if (IsEditing)
            World.Pointers.LoseField();
        EndEditing();
    }

    protected internal override void OnLateFrame()
    {
        // By now whoever has opened the box has written into it what stood there before.
        if (_hasJustCome && StartsEditing)
            Focus();
        _hasJustCome = false;
        if (IsEditing)
            _shown!.FollowCaret();
    }

    protected override void ShowState()
    {
        base.ShowState();
        if (!Usable)
            EndEditing();
    }

    private IInputDevice Device => World.Input.Device;

    private void Take(Selection marked)
    {
        if (!Usable || !IsLive)
            return;
        World.Pointers.Select(Node);
        Begin();
        Mark(marked);
    }

    private static string Fit(string text, int length)
    {
        if (text.Length <= length)
            return text;
        return text[..(length > 0 && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length)];
    }

    private void Begin()
    {
        if (IsEditing)
            return;
        IsEditing = true;
        _before = _text;
        _shown!.BeginEditing();
        Redraw();
    }

    private int PlaceAt(PointerEvent pointer) => Math.Clamp(_shown!.FindPlace(Node.Area!.ToLocal(pointer.Position)), 0, _text.Length);

    private void Mark(Selection selection)
    {
        _selection = selection;
        _shown.OrNull()?.RestartBlinking();
        Redraw();
    }

    private void Compose(string text, int cursor)
    {
        (_composition, _compositionCursor) = (text, Math.Clamp(cursor, 0, text.Length));
        Show();
    }

    private void Put(string text, Selection selection)
    {
        bool isNew = text != _text;
        _text = text;
        Mark(new(Math.Min(selection.Anchor, text.Length), Math.Min(selection.Caret, text.Length)));
        Show();
        if (isNew)
            Changed.Raise(text);
    }

    private void Show()
    {
        if (_shown == null)
            return;
        string text = _kind == FieldKind.Password ? new string('●', _text.Length) : _text;
        if (_composition.Length > 0)
            text = text[.._selection.Start] + _composition + text[_selection.End..];
        _shown.Show(text.Length > 0 ? text : _hint, isHint: text.Length == 0);
    }
}
