using System.Runtime.ExceptionServices;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.LocalServer.Net;

/// <summary>The one thread on which everything in the server happens, in turn, so that nothing there needs a lock.</summary>
internal sealed class ServerLoop : IDisposable
{
    /// <summary>
    /// Also the lock for itself and <see cref="isEnding"/>. Whoever waits for it sleeps: most of the time nothing happens.
    /// </summary>
    private readonly Queue<Action> work = new();
    private readonly PriorityQueue<Action, TimeSpan> later = new();
    private readonly Thread thread;
    private readonly Action<string> log;
    private bool isEnding;

    public ServerLoop(Action<string> log)
    {
        this.log = log;
        thread = new Thread(Work) { IsBackground = true, Name = "Local server" };
        thread.Start();
    }

    /// <summary>Time since some moment in the past. It only moves forward.</summary>
    public static TimeSpan Now => SteadyClock.Now;

    /// <summary>Runs the action soon, on the server's thread. Any thread may call it. False when the server has ended.</summary>
    public bool Post(Action action)
    {
        lock (work)
        {
            if (isEnding)
                return false;
            work.Enqueue(action);
            Monitor.Pulse(work);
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
    public void After(TimeSpan delay, Action action) => later.Enqueue(action, Now + delay);

    /// <summary>Asks something on the server's thread and waits for the answer.</summary>
    public T Ask<T>(Func<T> question)
    {
        if (Thread.CurrentThread == thread)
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
            log($"Server error: {error}");
        }
    }

    public void Dispose()
    {
        lock (work)
        {
            isEnding = true;
            Monitor.Pulse(work);
        }
        if (Thread.CurrentThread != thread)
            thread.Join();
    }

    private void Work()
    {
        SynchronizationContext.SetSynchronizationContext(new Context(this));
        while (TakeNext(out Action? next))
        {
            if (next != null)
                Run(next);
            while (later.TryPeek(out Action? due, out TimeSpan time) && time <= Now)
            {
                later.Dequeue();
                Run(due);
            }
        }
    }

    /// <summary>Waits for work or the next timer, whose turn it is when there is none. False at the end, once everything is done.</summary>
    private bool TakeNext(out Action? next)
    {
        lock (work)
        {
            if (work.Count == 0 && !isEnding)
                Monitor.Wait(work, UntilNextTimer());
            return work.TryDequeue(out next) || !isEnding;
        }
    }

    /// <summary>Whoever has waited for something beside this thread goes on here.</summary>
    private sealed class Context(ServerLoop loop) : SynchronizationContext
    {
        public override void Post(SendOrPostCallback d, object? state) => loop.Post(() => d(state));
    }

    private int UntilNextTimer()
        => later.TryPeek(out _, out TimeSpan time) ? (int)Math.Clamp((time - Now).TotalMilliseconds + 1, 0, 60_000) : Timeout.Infinite;
}
