namespace Orrin.Client.Ui;

/// <summary>
/// Redraws windows. Changes often come in large numbers, so <see cref="Repaint{T}"/> paints a window at most once a frame.
/// </summary>
public abstract partial class UIBase
{
    private Routine? _repaintRoutine;

    /// <summary>
    /// Whether the window can be painted now. If not, the change is ignored, since a window shows everything when it opens.
    /// </summary>
    protected virtual bool CanPaint => true;

    /// <summary>Shows the current state of everything. Override this and listen to changes with <see cref="Repaint{T}"/>.</summary>
    public virtual void Paint() { }

    /// <summary>Calls <see cref="Paint"/> once, after all frame hooks. A hidden window is painted when it is visible again.</summary>
    protected void Repaint()
    {
        if (_repaintRoutine is not { IsDone: false })
            _repaintRoutine = StartRoutine(PaintOnce());
    }

    /// <summary>The same with the signature of a listener: <c>role.Changes(ObjPropDefine.PropLevel).Add(this, Repaint);</c></summary>
    protected void Repaint<T>(T change) => Repaint();

    private IEnumerator<Wait?> PaintOnce()
    {
        yield return Wait.Until(() => IsLive);
        if (CanPaint)
            Paint();
    }
}
