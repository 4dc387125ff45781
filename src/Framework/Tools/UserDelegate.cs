namespace Orrin.Framework.Tools;

/// <summary>A list of callbacks. A running call uses those that were registered when it began.</summary>
public class UserDelegate
{
    public delegate void OnCallBack(params object?[] args);

    // Delegates are immutable, so a running call never sees a change.
    private OnCallBack? _calls;

    /// <summary>Adds a callback at the end, unless it is registered already.</summary>
    public void AppendCalls(OnCallBack? callback)
    {
        if (callback != null && !_calls.Contains(callback))
            _calls += callback;
    }

    public void RemoveCalls(OnCallBack? callback) => _calls -= callback;

    /// <summary>
    /// Calls the callbacks in the order in which they were added. An exception in one is logged and doesn't stop the others.
    /// </summary>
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
