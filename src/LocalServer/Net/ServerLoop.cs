using System.Runtime.ExceptionServices;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.LocalServer.Net;

/// <summary>The only thread that works with the world. All actions run one after the other, so the world needs no lock.</summary>
internal sealed class ServerLoop : IDisposable
{
    /// <summary>Also used as the lock for itself and <see cref="_isEnding"/>.</summary>
    private readonly Queue<Action> _actions = new();
    private readonly PriorityQueue<Action, TimeSpan> _timers = new();
    private readonly Thread _thread;
    private readonly Action<string> _log;
    private bool _isEnding;

    public ServerLoop(Action<string> log)
    {
        _log = log;
        _thread = new Thread(Work) { IsBackground = true, Name = "Local server" };
        _thread.Start();
    }

    /// <summary>The time since a fixed moment in the past. Unlike the calendar, it never jumps.</summary>
    public static TimeSpan Now => SteadyClock.Now;

    /// <summary>
    /// Runs the action on the server's thread as soon as possible. Can be called from any thread. False if the server has ended.
    /// </summary>
    public bool Post(Action action)
    {
        lock (_actions)
        {
            if (_isEnding)
                return false;
            _actions.Enqueue(action);
            Monitor.Pulse(_actions);
            return true;
        }
    }

    /// <summary>Runs the action on the server's thread. The task is done when the action and everything that it awaits are done.</summary>
    public Task InvokeAsync(Func<Task> action)
    {
        var started = new TaskCompletionSource<Task>(TaskCreationOptions.RunContinuationsAsynchronously);
        bool isPosted = Post(() =>
        {
            Task task = Task.CompletedTask;
            try
            {
                task = action();
            }
            finally
            {
                started.SetResult(task);
            }
        });
        return isPosted ? started.Task.Unwrap() : Task.CompletedTask;
    }

    /// <summary>Runs the action after a delay. May only be called on the server's thread.</summary>
    public void After(TimeSpan delay, Action action) => _timers.Enqueue(action, Now + delay);

    /// <summary>Runs a function on the server's thread, and waits for its result.</summary>
    public T Invoke<T>(Func<T> function)
    {
        if (Thread.CurrentThread == _thread)
            return function();

        T result = default!;
        ExceptionDispatchInfo? exception = null;
        var isDone = new ManualResetEventSlim(false, spinCount: 0);
        bool isPosted = Post(() =>
        {
            try
            {
                result = function();
            }
            catch (Exception error)
            {
                exception = ExceptionDispatchInfo.Capture(error);
            }
            isDone.Set();
        });
        ObjectDisposedException.ThrowIf(!isPosted, this);
        isDone.Wait();
        exception?.Throw();
        return result;
    }

    /// <summary>Runs the action now. Exceptions are logged.</summary>
    public void Run(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            _log($"Server error: {error}");
        }
    }

    public void Dispose()
    {
        lock (_actions)
        {
            _isEnding = true;
            Monitor.Pulse(_actions);
        }
        if (Thread.CurrentThread != _thread)
            _thread.Join();
    }

    private void Work()
    {
        SynchronizationContext.SetSynchronizationContext(new Context(this));
        while (TakeNext(out Action? next))
        {
            if (next != null)
                Run(next);
            while (_timers.TryPeek(out Action? due, out TimeSpan time) && time <= Now)
            {
                _timers.Dequeue();
                Run(due);
            }
        }
    }

    /// <summary>
    /// Waits for the next action or timer. Without an action, <paramref name="next"/> is null. False when the server has ended and no
    /// action is left.
    /// </summary>
    private bool TakeNext(out Action? next)
    {
        lock (_actions)
        {
            if (_actions.Count == 0 && !_isEnding)
                Monitor.Wait(_actions, UntilNextTimer());
            return _actions.TryDequeue(out next) || !_isEnding;
        }
    }

    /// <summary>Continues awaited code on the server's thread.</summary>
    private sealed class Context(ServerLoop loop) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback d, object? state) => loop.Post(() => d(state));
    }

    private int UntilNextTimer()
        => _timers.TryPeek(out _, out TimeSpan time) ? (int)Math.Clamp((time - Now).TotalMilliseconds + 1, 0, 60_000) : Timeout.Infinite;
}
