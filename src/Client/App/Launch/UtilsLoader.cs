namespace Orrin.Client.App;

/// <summary>Starts the steps of a start, one a frame. They need not wait for each other; the end comes when all have reported.</summary>
public sealed class UtilsLoader
{
    private const string Timer = "UtilsLoader";

    private static readonly List<(OnWaitFrame Call, object?[] Args)> s_ansycCalls = [];

    private readonly List<CallItem> _items = [];
    private readonly Queue<CallItem> _unstarted = [];
    private Action? _onCompleted;

    /// <summary>A step. It calls the action when it is done.</summary>
    public delegate void CallBack(Action done);

    public delegate void OnWaitFrame(object?[] args);

    private sealed class CallItem(string key, CallBack call)
    {
        public string Key => key;

        public CallBack Call => call;

        public bool IsDone { get; set; }
    }

    /// <summary>Keeps a call for later.</summary>
    public static void AddAnsycCall(OnWaitFrame onWaitFrame, params object?[] args) => s_ansycCalls.Add((onWaitFrame, args));

    /// <summary>Runs the kept calls. They stay.</summary>
    public static void AnsycCall() => s_ansycCalls.ForEach(kept => kept.Call(kept.Args));

    /// <summary>Drops the kept calls.</summary>
    public static void ClearAnsycCalls() => s_ansycCalls.Clear();

    public void Clear()
    {
        _items.Clear();
        _unstarted.Clear();
        _onCompleted = null;
    }

    /// <summary>Adds a step; the first one of a name stays.</summary>
    public void AddCall(string strKey, CallBack call)
    {
        if (_items.Exists(item => item.Key == strKey))
            return;
        var added = new CallItem(strKey, call);
        _items.Add(added);
        _unstarted.Enqueue(added);
    }

    /// <summary>Begins; <paramref name="completed"/> is called once.</summary>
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
