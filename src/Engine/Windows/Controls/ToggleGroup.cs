namespace Orrin.Engine.Windows;

/// <summary>A group of toggles. Switching one on switches the others off.</summary>
public sealed class ToggleGroup : Component
{
    private readonly List<Toggle> _toggles = [];

    /// <summary>Whether the active toggle can be switched off without switching another one on.</summary>
    public bool MayAllBeOff { get; set; }

    /// <summary>The toggle that is on, or null.</summary>
    [LiveResult]
    public Toggle? Active
    {
        get
        {
            foreach (var toggle in _toggles)
                if (toggle != null && toggle.IsOn)
                    return toggle;
            return null;
        }
    }

    internal void Add(Toggle toggle) => _toggles.Add(toggle);

    internal void Remove(Toggle toggle) => _toggles.Remove(toggle);

    internal bool MayGoOff(Toggle toggle)
    {
        if (MayAllBeOff)
            return true;
        foreach (var other in _toggles)
            if (other != null && other != toggle && other.IsOn)
                return true;
        return false;
    }

    internal void SwitchOthersOff(Toggle active, bool isSilent)
    {
        using var toggles = Snapshot<Toggle>.Of(_toggles);
        foreach (var toggle in toggles.Items)
            if (toggle != null && toggle != active)
                toggle.Set(false, isSilent);
    }
}
