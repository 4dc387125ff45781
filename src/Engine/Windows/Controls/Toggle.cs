namespace Orrin.Engine.Windows;

/// <summary>Is on or off, and changes when it is pressed.</summary>
public class Toggle : Control
{
    private bool _isOn;

    /// <summary>Tells the listeners of a change.</summary>
    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value)
                return;
            _isOn = value;
            Redraw();
            Changed.Raise(value);
        }
    }

    public ToggleGroup? Group { get; set; }

    public Listeners<bool> Changed { get; } = new();

    /// <summary>Changes the state without telling anybody.</summary>
    public void SetSilently(bool isOn)
    {
        _isOn = isOn;
        Redraw();
    }
}
