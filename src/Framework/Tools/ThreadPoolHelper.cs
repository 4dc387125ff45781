using System.Collections.Concurrent;
using System.Threading;

namespace Orrin.Framework.Tools;

/// <summary>
/// Runs work on a few background threads, or on the main thread once per frame. Work that returns false runs again in the next frame. Work
/// that throws is logged and dropped.
/// </summary>
public class ThreadPoolHelper
{
    private const int MaxGracePolls = 300;
    private const int PollMilliseconds = 100;

    private static readonly ThreadPoolHelper s_pInstance = new();

    private readonly TLockQueue<WorkItem> _mainQueue = new();
    private readonly TLockQueue<WorkItem> _nextFrameQueue = new();
    private readonly BlockingCollection<WorkItem> _workerQueue = [];

    private CancellationTokenSource? _running;
    private Thread[] _pThreads = [];

    /// <summary>True when the work is done, false to be called again later.</summary>
    public delegate bool WorkItem();

    public static ThreadPoolHelper GetInstance() => s_pInstance;

    /// <summary>Starts the background threads; false when they run already or none are asked for.</summary>
    public bool Initialize(int nThreadCount)
    {
        if (nThreadCount < 1 || _running != null)
            return false;

        _running = new CancellationTokenSource();
        CancellationToken stop = _running.Token;
        _pThreads = new Thread[nThreadCount];
        for (int i = 0; i < nThreadCount; i++)
        {
            _pThreads[i] = new Thread(() => RunWorker(stop)) { IsBackground = true, Name = $"Worker {i + 1}" };
            _pThreads[i].Start();
        }
        return true;
    }

    /// <summary>
    /// Stops the background threads. A graceful stop first gives queued work up to 30 seconds to begin, except work for the next frame.
    /// </summary>
    public void Release(bool bIsGrace)
    {
        if (_running == null)
            return;

        for (int i = 0; bIsGrace && i < MaxGracePolls && _workerQueue.Count > 0; i++)
            Thread.Sleep(PollMilliseconds);

        _running.Cancel();
        foreach (Thread thread in _pThreads)
            thread.Join(PollMilliseconds);
        _pThreads = [];
        _running = null;
    }

    /// <summary>Runs the work in the next <see cref="Process"/>. Any thread may call it.</summary>
    public void RunInMainThread(WorkItem item) => _mainQueue.Enqueue(item);

    /// <summary>Queues the work for the background threads, at once or in the next <see cref="Process"/>.</summary>
    public void RunInWorkThread(WorkItem item, bool bNextFrame)
    {
        if (bNextFrame)
            _nextFrameQueue.Enqueue(item);
        else
            _workerQueue.Add(item);
    }

    /// <summary>Runs the main thread's work that was queued before this call. Call it once per frame.</summary>
    public void Process()
    {
        for (int due = _mainQueue.Size(); due > 0 && _mainQueue.Dequeue(out WorkItem? item); due--)
        {
            if (!IsDone(item))
                RunInMainThread(item);
        }
        while (_nextFrameQueue.Dequeue(out WorkItem? item))
            _workerQueue.Add(item);
    }

    private static bool IsDone(WorkItem item)
    {
        try
        {
            return item();
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, exception.ToString());
            return true;
        }
    }

    private void RunWorker(CancellationToken stop)
    {
        try
        {
            while (true)
            {
                WorkItem item = _workerQueue.Take(stop);
                if (!IsDone(item))
                    RunInWorkThread(item, bNextFrame: true);
            }
        }
        catch (OperationCanceledException)
        {
            // Released.
        }
    }
}
