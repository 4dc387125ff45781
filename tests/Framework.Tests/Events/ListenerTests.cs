/*
 * Checks what happens when listeners and queued calls change, fail or arrive from other threads
 * while they are being run. The local functions of each test write to _calls, and the order of its
 * entries is the result. Events and EventAsyncHelper are static, so listeners outlive a test
 * unless it removes them, while TIntCallback and UserDelegate are created per test.
 */
using System.Threading;
using Orrin.Framework.Events;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Events;

public class ListenerTests
{
    private readonly List<string> _calls = [];

    private sealed class TestEvent : BaseEvent;

    [Fact]
    public void EventListenersCanChangeWhileAnEventIsRaised()
    {
        Events<TestEvent>.AddListener(RemovesItself);
        Events<TestEvent>.AddListener(AddsAnother);
        Events<TestEvent>.AddListener(Stays);

        Events<TestEvent>.Fire(new TestEvent());
        Events<TestEvent>.Fire(new TestEvent());

        // The listener that leaves does not make the next one get skipped, and the one added
        // during the first event already hears that event. In the second event it is removed and
        // added again, but still called just once.
        Assert.Equal(["leaver", "joiner", "stayer", "late", "joiner", "stayer", "late"], _calls);
        // RemovesItself is already gone. The others would otherwise hear events of later tests.
        foreach (Action<TestEvent> listener in (Action<TestEvent>[])[AddsAnother, Stays, AddedLater])
            Events<TestEvent>.RemoveListener(listener);

        void RemovesItself(TestEvent news)
        {
            _calls.Add("leaver");
            Events<TestEvent>.RemoveListener(RemovesItself);
        }

        void AddsAnother(TestEvent news)
        {
            _calls.Add("joiner");
            // Removing first keeps the listener from being registered twice. In the first event it
            // is not registered yet, and the removal has no effect.
            Events<TestEvent>.RemoveListener(AddedLater);
            Events<TestEvent>.AddListener(AddedLater);
        }

        void Stays(TestEvent news) => _calls.Add("stayer");

        void AddedLater(TestEvent news) => _calls.Add("late");
    }

    [Fact]
    public void AFailingEventListenerIsLoggedAndTheOthersAreCalled()
    {
        using var log = new LogCapture();
        Events<TestEvent>.AddListener(Fail);
        Events<TestEvent>.AddListener(Record);

        // Only queues the event. The listeners run in OnUpdate, on the thread that calls it.
        Events<TestEvent>.FireAsync(new TestEvent());
        Assert.Empty(_calls);
        EventAsyncHelper.OnUpdate();

        Assert.Equal(["heard"], _calls);
        Assert.Contains("broken", Assert.Single(log.Errors));
        Events<TestEvent>.RemoveListener(Fail);
        Events<TestEvent>.RemoveListener(Record);

        void Fail(TestEvent news) => throw new InvalidOperationException("broken");

        void Record(TestEvent news) => _calls.Add("heard");
    }

    [Fact]
    public void MessageListenersCanBeRemovedDuringADispatch()
    {
        var callbacks = new TIntCallback<string>();
        callbacks.RegistListener(5, RecordOnce, "first");
        callbacks.RegistListener(5, Record, "second");

        Assert.False(callbacks.Dispatch(4, "x"));
        Assert.True(callbacks.Dispatch(5, "a"));
        Assert.True(callbacks.Dispatch(5, "b"));
        callbacks.RemoveListener(5, Record);
        // The result tells whether the id is known, not whether anyone was called: it stays true
        // after the last listener has gone, but was false for 4, which never had one.
        Assert.True(callbacks.Dispatch(5, "c"));

        Assert.Equal(["first 5 a", "second 5 a", "second 5 b"], _calls);

        void RecordOnce(int id, string arg, object? context)
        {
            Record(id, arg, context);
            callbacks.RemoveListener(id, RecordOnce);
        }

        void Record(int id, string arg, object? context) => _calls.Add($"{context} {id} {arg}");
    }

    [Fact]
    public void CallsAddedDuringAPassRunInTheNextOne()
    {
        var calls = new UserDelegate();
        calls.AppendCalls(First);
        calls.AppendCalls(Second);
        calls.AppendCalls(Second);

        calls.ExecuteCalls(1);
        calls.ExecuteCalls(2);

        // Second was appended twice but runs once. It also runs although First clears the calls
        // before its turn, because the pass has already begun.
        Assert.Equal(["first 1", "second 1", "third 2"], _calls);

        void First(object?[] args)
        {
            _calls.Add($"first {args[0]}");
            calls.ClearCalls();
            calls.AppendCalls(Third);
        }

        void Second(object?[] args) => _calls.Add($"second {args[0]}");

        void Third(object?[] args) => _calls.Add($"third {args[0]}");
    }

    [Fact]
    public void CallsFromOtherThreadsAreNotLost()
    {
        const int ThreadCount = 4;
        const int CallsPerThread = 5000;
        int callCount = 0;
        var threads = new Thread[ThreadCount];
        for (int i = 0; i < ThreadCount; i++)
        {
            threads[i] = new Thread(() =>
            {
                for (int n = 0; n < CallsPerThread; n++)
                    EventAsyncHelper.Push(() => callCount++);
            });
            threads[i].Start();
        }

        // Updating while the threads still push makes adding and running overlap. The plain
        // increment of callCount is enough, since the calls run only here, on one thread.
        while (Array.Exists(threads, thread => thread.IsAlive))
            EventAsyncHelper.OnUpdate();
        // Runs calls that were pushed after the last update in the loop but before the threads
        // ended.
        EventAsyncHelper.OnUpdate();

        Assert.Equal(ThreadCount * CallsPerThread, callCount);
    }
}
