using System.Runtime.ExceptionServices;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.LocalServer.Net;

/// <summary>The one thread on which everything in the server happens, in turn, so that nothing there needs a lock.</summary>
internal sealed class ServerLoop : IDisposable
{
    /// <summary>
    /// Also the lock for itself and <see cref="_isEnding"/>. Whoever waits for it sleeps: most of the time nothing happens.
    /// </summary>
    private readonly Queue<Action> _work = new();
    private readonly PriorityQueue<Action, TimeSpan> _later = new();
    private readonly Thread _thread;
    private readonly Action<string> _log;
    private bool _isEnding;

    public ServerLoop(Action<string> log)
    {
        _log = log;
        _thread = new Thread(Work) { IsBackground = true, Name = "Local server" };
        _thread.Start();
    }

    /// <summary>Time since some moment in the past. It only moves forward.</summary>
    public static TimeSpan Now => SteadyClock.Now;

    /// <summary>Runs the action soon, on the server's thread. Any thread may call it. False when the server has ended.</summary>
    public bool Post(Action action)
    {
        lock (_work)
        {
            if (_isEnding)
                return false;
            _work.Enqueue(action);
            Monitor.Pulse(_work);
            return true;
        }
    }

    /// <summary>Runs the action soon, on the server's thread, and is done when all is that it has begun.</summary>
    public Task Do(Func<Task> action)
    {
        var begun = new TaskCompletionSource<Task>(TaskCreationOptions.RunContinuationsAsynchronously);
        bool willBegin = Post(() =>
        {
            Task rest = Task.CompletedTask;
            try
            {
                rest = action();
            }
            finally
            {
                begun.SetResult(rest);
            }
        });
        return willBegin ? begun.Task.Unwrap() : Task.CompletedTask;
    }

    /// <summary>Runs the action on the server's thread after a while. Only for that thread itself.</summary>
    public void After(TimeSpan delay, Action action) => _later.Enqueue(action, Now + delay);

    /// <summary>Asks something on the server's thread and waits for the answer.</summary>
    public T Ask<T>(Func<T> question)
    {
        if (Thread.CurrentThread == _thread)
            return question();

        T answer = default!;
        ExceptionDispatchInfo? fault = null;
        var isDone = new ManualResetEventSlim(false, spinCount: 0);
        bool willAnswer = Post(() =>
        {
            try
            {
                answer = question();
            }
            catch (Exception error)
            {
                fault = ExceptionDispatchInfo.Capture(error);
            }
            isDone.Set();
        });
        ObjectDisposedException.ThrowIf(!willAnswer, this);
        isDone.Wait();
        fault?.Throw();
        return answer;
    }

    /// <summary>Runs the action now. What goes wrong in it is logged, and concerns nobody else.</summary>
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
        lock (_work)
        {
            _isEnding = true;
            Monitor.Pulse(_work);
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
            while (_later.TryPeek(out Action? due, out TimeSpan time) && time <= Now)
            {
                _later.Dequeue();
                Run(due);
            }
        }
    }

    /// <summary>Waits for work or the next timer, whose turn it is when there is none. False at the end, once everything is done.</summary>
    private bool TakeNext(out Action? next)
    {
        lock (_work)
        {
            if (_work.Count == 0 && !_isEnding)
                Monitor.Wait(_work, UntilNextTimer());
            return _work.TryDequeue(out next) || !_isEnding;
        }
    }

    /// <summary>Whoever has waited for something beside this thread goes on here.</summary>
    private sealed class Context(ServerLoop loop) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback d, object? state) => loop.Post(() => d(state));
    }

    private int UntilNextTimer()
        => _later.TryPeek(out _, out TimeSpan time) ? (int)Math.Clamp((time - Now).TotalMilliseconds + 1, 0, 60_000) : Timeout.Infinite;
}
