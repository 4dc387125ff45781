using System.Collections.Concurrent;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Framework.Tools;

namespace Orrin.LocalServer.Net;

/// <summary>The one thread on which everything in the server happens, in turn, so that nothing there needs a lock.</summary>
internal sealed class ServerLoop : IDisposable
{
    private readonly BlockingCollection<Action> work = [];
    private readonly PriorityQueue<Action, TimeSpan> later = new();
    private readonly Thread thread;
    private readonly Action<string> log;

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
        try
        {
            return work.TryAdd(action);
        }
        catch (InvalidOperationException)
        {
            return false;
        }
    }

    /// <summary>Runs the action on the server's thread after a while. Only for that thread itself.</summary>
    public void After(TimeSpan delay, Action action) => later.Enqueue(action, Now + delay);

    /// <summary>Asks something on the server's thread and waits for the answer.</summary>
    public T Ask<T>(Func<T> question)
    {
        if (Thread.CurrentThread == thread)
            return question();

        var answer = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        bool willAnswer = Post(() =>
        {
            try
            {
                answer.SetResult(question());
            }
            catch (Exception error)
            {
                answer.SetException(error);
            }
        });
        ObjectDisposedException.ThrowIf(!willAnswer, this);
        return answer.Task.GetAwaiter().GetResult();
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
        work.CompleteAdding();
        if (Thread.CurrentThread != thread)
            thread.Join();
    }

    private void Work()
    {
        while (!work.IsCompleted)
        {
            if (work.TryTake(out Action? next, UntilNextTimer()))
                Run(next);
            while (later.TryPeek(out Action? due, out TimeSpan time) && time <= Now)
            {
                later.Dequeue();
                Run(due);
            }
        }
    }

    private int UntilNextTimer()
        => later.TryPeek(out _, out TimeSpan time) ? (int)Math.Clamp((time - Now).TotalMilliseconds + 1, 0, 60_000) : Timeout.Infinite;
}
