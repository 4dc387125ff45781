using Orrin.Engine.Platform;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

public enum FieldKind
{
    Text,
    Integer,
    Decimal,
    Name,
    Password,
}

/// <summary>A line or block of text that players edit.</summary>
public class InputField : Control
{
    private string _text = "";

    /// <summary>Tells the listeners of a change, whoever made it.</summary>
    public string Text
    {
        get => _text;
        set
        {
            value ??= "";
            if (_text == value)
                return;
            _text = value;
            Redraw();
            Changed.Raise(value);
        }
    }

    public FieldKind Kind { get; set; }

    /// <summary>Most characters; 0 is no limit.</summary>
    public int Limit { get; set; }

    public bool HasManyLines { get; set; }

    public bool IsReadOnly { get; set; }

    /// <summary>Shown while the field is empty.</summary>
    public string Hint { get; set; } = "";

    /// <summary>Takes what is typed.</summary>
    [NotStored]
    public bool IsEditing { get; private set; }

    public Listeners<string> Changed { get; } = new();

    /// <summary>The player finished typing: by Enter, or by turning to something else.</summary>
    public Listeners<string> Ended { get; } = new();

    internal bool Take(in InputEvent input) => false;
}
