namespace Orrin.Client.Ui;

/// <summary>Tells a window that the animation of a node has ended.</summary>
public sealed class UIFrameEvent : Component
{
    public Action? UIAniOverAntion { get; set; }

    /// <summary>Called by the clip's last event.</summary>
    public void OnUIAniOver() => UIAniOverAntion?.Invoke();
}
