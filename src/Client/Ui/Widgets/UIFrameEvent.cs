namespace Orrin.Client.Ui;

/// <summary>Tells a window that an animation of its node has ended.</summary>
public sealed class UIFrameEvent : Component
{
    public Action? UIAniOverAntion { get; set; }

    /// <summary>To be called by the last event of the animation.</summary>
    public void OnUIAniOver() => UIAniOverAntion?.Invoke();
}
