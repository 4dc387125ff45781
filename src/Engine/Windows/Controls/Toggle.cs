using Orrin.Engine.Windows.Pointers;

namespace Orrin.Engine.Windows;

/// <summary>A control that players switch on and off.</summary>
public class Toggle : Control
{
    private bool _isOn;
    private ToggleGroup? _group;

    /// <summary>A change raises <see cref="Changed"/>. In a group, the toggle that goes off raises it first.</summary>
    public bool IsOn
    {
        get => _isOn;
        set => Set(value, isSilent: false);
    }

    public ToggleGroup? Group
    {
        get => _group;
        set
        {
            _group.OrNull()?.Remove(this);
            _group = value;
            _group.OrNull()?.Add(this);
        }
    }

    internal override bool IsActive => _isOn;

    public Listeners<bool> Changed { get; } = new();

    /// <summary>Changes the state without raising any event, not even for the toggle that goes off.</summary>
    public void SetSilently(bool isOn) => Set(isOn, isSilent: true);

    public override void OnPointerClick(PointerEvent pointer)
    {
        if (Usable)
            IsOn = !IsOn;
    }

    protected internal override void OnDestroyed() => _group.OrNull()?.Remove(this);

    internal void Set(bool isOn, bool isSilent)
    {
        if (_isOn == isOn || (!isOn && _group.OrNull()?.MayGoOff(this) == false))
            return;
        _isOn = isOn;
        Redraw();
        if (isOn)
            _group.OrNull()?.SwitchOthersOff(this, isSilent);
        if (!isSilent)
            Changed.Raise(isOn);
    }
}
