namespace Orrin.Engine.Assets;

/// <summary>
/// Something that is on its way. It always ends, with null where it failed, on the main thread and never inside the call that asked.
/// </summary>
public sealed class LoadRequest<T> : Wait where T : class
{
    private Action<T?>? _waiting;

    public bool IsDone { get; private set; }

    public T? Result { get; private set; }

    protected internal override bool IsOver => IsDone;

    /// <summary>Calls back with the result, at once when it is there already.</summary>
    public void Then(Action<T?> answer)
    {
        if (IsDone)
            answer(Result);
        else
            _waiting += answer;
    }

    internal void Finish(T? result)
    {
        Result = result;
        IsDone = true;
        foreach (var answer in Delegate.EnumerateInvocationList(_waiting))
        {
            try
            {
                answer(result);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"the receiver of {result}");
            }
        }

        _waiting = null;
    }
}
