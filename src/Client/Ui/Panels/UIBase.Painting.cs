namespace Orrin.Client.Ui;

/// <summary>
/// News tend to come in dozens: a window that joins them with <see cref="Repaint{T}"/> paints itself once for all of them.
/// </summary>
public abstract partial class UIBase
{
    private Routine? _repaint;

    /// <summary>Whether there is something to paint. If not, the news are forgotten: what opens shows everything anyway.</summary>
    protected virtual bool CanPaint => true;

    /// <summary>Shows everything as it is now.</summary>
    public virtual void Paint() { }

    /// <summary>Has <see cref="Paint"/> run once, after all frame hooks; as long as the window is out of sight, it waits.</summary>
    protected void Repaint()
    {
        if (_repaint is not { IsDone: false })
            _repaint = StartRoutine(PaintOnce());
    }

    /// <summary>The same as a listener: <c>role.Changes(ObjPropDefine.PropLevel).Add(this, Repaint);</c></summary>
    protected void Repaint<T>(T news) => Repaint();

    private IEnumerator<Wait?> PaintOnce()
    {
        yield return Wait.Until(() => IsLive);
        if (CanPaint)
            Paint();
    }
}
