namespace Orrin.Engine.Windows;

public enum InputKind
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

    public string Text
    {
        get => _text;
        set
        {
            _text = value;
            Redraw();
        }
    }

    public InputKind Kind { get; set; }

    /// <summary>Most characters; 0 is no limit.</summary>
    public int Limit { get; set; }

    public bool HasManyLines { get; set; }

    public bool IsReadOnly { get; set; }

    /// <summary>Shown while the field is empty.</summary>
    public string Hint { get; set; } = "";

    public Listeners<string> Changed { get; } = new();

    public Listeners<string> Ended { get; } = new();
}
