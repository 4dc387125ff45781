namespace Orrin.Engine.Assets;

/// <summary>
/// A load in progress. It always finishes on the main thread, with null if it failed, and never inside the call that started it.
/// </summary>
public sealed class LoadRequest<T> : Wait where T : class
{
    private Action<T?>? _callbacks;

    public bool IsDone { get; private set; }

    public T? Result { get; private set; }

    protected internal override bool IsOver => IsDone;

    /// <summary>Calls back with the result, at once if the load has already finished.</summary>
    public void Then(Action<T?> callback)
    {
        if (IsDone)
            callback(Result);
        else
            _callbacks += callback;
    }

    internal void Finish(T? result)
    {
        Result = result;
        IsDone = true;
        foreach (var callback in Delegate.EnumerateInvocationList(_callbacks))
        {
            try
            {
                callback(result);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"the receiver of {result}");
            }
        }

        _callbacks = null;
    }
}
