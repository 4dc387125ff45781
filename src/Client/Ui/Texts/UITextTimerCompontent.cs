/*
 * Shows a number in a text and changes it by one per tick of the game's shared TimerCounter. The
 * component registers itself on its first frame, or earlier through ResetValue, and leaves the
 * counter when it is destroyed. The derived classes replace OnTick to count down to 0 or up to a
 * limit, and deregister themselves there.
 */
using Orrin.Client.Login;
using Orrin.Framework;

namespace Orrin.Client.Ui;

/// <summary>A text that counts up without end.</summary>
public class UITextTimerCompontent : Component, ICounter
{
    [NotStored]
    public UITextFormater? m_pFormater { get; set; }

    /// <summary>By default the text on the same node.</summary>
    public Text? m_pText { get; set; }

    /// <summary>Milliseconds from one value to the next.</summary>
    public long InterVal { get; set; } = 1000;

    public Action? BeginEvent { get; set; }

    public Action? EndEvent { get; set; }

    public long Value => m_nValue;

    protected long m_nValue { get; set; }

    private bool m_bInQueue { get; set; }

    private static TimerCounter Counter => Instance.Get<Game>()!.PerTimerCounter;

    /// <summary>Goes on counting from another value.</summary>
    public void ResetValue(long nValue)
    {
        // Only the number changes here; the text follows at the next tick. A timer that has
        // stopped at its end is registered again.
        m_nValue = nValue;
        InnerAddToCounter(false);
    }

    /// <summary>
    /// If the flag is already set, AddCounter isn't called, so the component isn't registered twice
    /// and a changed InterVal isn't passed on until it has been removed and added again.
    /// </summary>
    public void InnerAddToCounter(bool bInmmed) => m_bInQueue = m_bInQueue || Counter.AddCounter(this, InterVal, bInmmed);

    public void InnerRemoveCounter()
    {
        if (!m_bInQueue)
            return;
        // Cleared before the call, so that a nested call from RemoveCounter would return at once.
        m_bInQueue = false;
        Counter.RemoveCounter(this);
    }

    public virtual void OnBegin() => BeginEvent?.Invoke();

    public virtual void OnTick(int count)
    {
        m_nValue++;
        ShowValue();
    }

    public virtual void OnEnd() => EndEvent?.Invoke();

    protected override void OnFirstFrame()
    {
        m_pFormater ??= new();
        m_pText = m_pText.OrNull() ?? Node.GetComponent<Text>();
        InnerAddToCounter(false);
    }

    protected override void OnDestroyed() => InnerRemoveCounter();

    protected void ShowValue()
    {
        if (m_pText != null)
            m_pText.Content = (m_pFormater ??= new()).FormatString(m_nValue);
    }
}

/// <summary>A text that counts down to 0.</summary>
public class UITextSurplusTimerCompontent : UITextTimerCompontent
{
    public override void OnTick(int count)
    {
        // From 2, the ticks show 1 and then 0, and the second one deregisters. A start at 0 shows
        // 0 once.
        m_nValue = Math.Max(0, m_nValue - 1);
        ShowValue();
        if (m_nValue == 0)
            InnerRemoveCounter();
    }
}

/// <summary>A text that counts up to a limit.</summary>
public class UITextRangeTimerCompontent : UITextTimerCompontent
{
    public int MaxValue { get; set; } = int.MaxValue;

    public override void OnTick(int count)
    {
        // The base counts and shows first, so the limit itself is still displayed: with a MaxValue
        // of 10, the tick from 9 writes 10 and then stops.
        base.OnTick(count);
        if (m_nValue >= MaxValue)
            InnerRemoveCounter();
    }
}
