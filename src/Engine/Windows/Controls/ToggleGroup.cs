namespace Orrin.Engine.Windows;

/// <summary>Of the toggles that name it, at most one is on.</summary>
public sealed class ToggleGroup : Component
{
    public bool MayAllBeOff { get; set; }
}
