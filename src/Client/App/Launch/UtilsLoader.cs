namespace Orrin.Client.App;

/// <summary>
/// Starts the steps of the launch, one per frame. They don't wait for each other; the callback comes when all of them are done.
/// </summary>
public sealed class UtilsLoader
{
    private const string Timer = "UtilsLoader";

    private static readonly List<(OnWaitFrame Call, object?[] Args)> s_ansycCalls = [];

    private readonly List<CallItem> _items = [];
    private readonly Queue<CallItem> _unstarted = [];
    private Action? _onCompleted;

    /// <summary>A step, which calls the action when it is done.</summary>
    public delegate void CallBack(Action done);

    public delegate void OnWaitFrame(object?[] args);

    private sealed class CallItem(string key, CallBack call)
    {
        public string Key => key;

        public CallBack Call => call;

        public bool IsDone { get; set; }
    }

    /// <summary>Stores a call for later.</summary>
    public static void AddAnsycCall(OnWaitFrame onWaitFrame, params object?[] args) => s_ansycCalls.Add((onWaitFrame, args));

    /// <summary>Runs the stored calls without removing them.</summary>
    public static void AnsycCall() => s_ansycCalls.ForEach(stored => stored.Call(stored.Args));

    /// <summary>Removes the stored calls.</summary>
    public static void ClearAnsycCalls() => s_ansycCalls.Clear();

    public void Clear()
    {
        _items.Clear();
        _unstarted.Clear();
        _onCompleted = null;
    }

    /// <summary>Adds a step, unless there is one of that name.</summary>
    public void AddCall(string strKey, CallBack call)
    {
        if (_items.Exists(item => item.Key == strKey))
            return;
        var added = new CallItem(strKey, call);
        _items.Add(added);
        _unstarted.Enqueue(added);
    }

    /// <summary>Starts the steps. Without any, <paramref name="completed"/> is never called.</summary>
    public void Call(Action? completed)
    {
        _onCompleted = completed;
        TimerManager.AddTimerRepeat(Timer, 0, _ => StartNext());
    }

    private void StartNext()
    {
        if (!_unstarted.TryDequeue(out var item))
        {
            TimerManager.Destroy(Timer);
            return;
        }

        try
        {
            item.Call(() => Finish(item));
        }
        catch (Exception error)
        {
            LogSystem.LogError("step ", item.Key, " failed: ", error);
            Finish(item);
        }
    }

    private void Finish(CallItem item)
    {
        item.IsDone = true;
        if (!_items.All(other => other.IsDone))
            return;
        var completed = _onCompleted;
        _onCompleted = null;
        completed?.Invoke();
    }
}
