namespace Orrin.Framework.Tools;

/// <summary>
/// Callbacks that features fire and windows join and leave. A running pass keeps to those that had joined when it began,
/// whoever comes or goes meanwhile.
/// </summary>
public class UserDelegate
{
    public delegate void OnCallBack(params object?[] args);

    // Combining delegates makes a new one, so a pass never sees a change.
    private OnCallBack? _calls;

    /// <summary>Adds a callback at the end, unless it has joined already.</summary>
    public void AppendCalls(OnCallBack? callback)
    {
        if (callback != null && !_calls.Holds(callback))
            _calls += callback;
    }

    public void RemoveCalls(OnCallBack? callback) => _calls -= callback;

    /// <summary>Calls everybody in joining order. One that fails is logged, and the others still hear.</summary>
    public void ExecuteCalls(params object?[] args)
    {
        foreach (OnCallBack callback in Delegate.EnumerateInvocationList(_calls))
        {
            try
            {
                callback(args);
            }
            catch (Exception exception)
            {
                LogSystem.LogError(exception);
            }
        }
    }

    public void ClearCalls() => _calls = null;
}
