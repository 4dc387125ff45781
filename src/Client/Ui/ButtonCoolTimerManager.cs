namespace Orrin.Client.Ui;

/// <summary>Buttons that can't be pressed again for a while.</summary>
public static partial class ButtonCoolTimerManager
{
    /// <summary>Lets all of them be pressed.</summary>
    public static void Clear() => Unbuilt.Here();
}
