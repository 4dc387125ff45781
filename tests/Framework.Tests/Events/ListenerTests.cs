using System.Threading;
using Orrin.Framework.Events;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Events;

/// <summary>What happens to lists of listeners that change, or fail, while they are called.</summary>
public class ListenerTests
{
    private readonly List<string> _heard = [];

    private sealed class News : BaseEvent;

    [Fact]
    public void EventListenersMayChangeDuringAFiring()
    {
        Events<News>.AddListener(Leaver);
        Events<News>.AddListener(Joiner);
        Events<News>.AddListener(Stayer);

        Events<News>.Fire(new News());
        Events<News>.Fire(new News());

        Assert.Equal(["leaver", "joiner", "stayer", "late", "joiner", "stayer", "late"], _heard);
        foreach (Action<News> listener in (Action<News>[])[Joiner, Stayer, Late])
            Events<News>.RemoveListener(listener);

        void Leaver(News news)
        {
            _heard.Add("leaver");
            Events<News>.RemoveListener(Leaver);
        }

        void Joiner(News news)
        {
            _heard.Add("joiner");
            Events<News>.RemoveListener(Late);
            Events<News>.AddListener(Late);
        }

        void Stayer(News news) => _heard.Add("stayer");

        void Late(News news) => _heard.Add("late");
    }

    [Fact]
    public void AFailingEventListenerIsLoggedAndTheOthersHear()
    {
        using var log = new LogCapture();
        Events<News>.AddListener(Fail);
        Events<News>.AddListener(Hear);

        Events<News>.FireAsync(new News());
        Assert.Empty(_heard);
        EventAsyncHelper.OnUpdate();

        Assert.Equal(["heard"], _heard);
        Assert.Contains("broken", Assert.Single(log.Errors));
        Events<News>.RemoveListener(Fail);
        Events<News>.RemoveListener(Hear);

        void Fail(News news) => throw new InvalidOperationException("broken");

        void Hear(News news) => _heard.Add("heard");
    }

    [Fact]
    public void MessageListenersMayLeaveDuringADispatch()
    {
        var callbacks = new TIntCallback<string>();
        callbacks.RegistListener(5, Once, "first");
        callbacks.RegistListener(5, Hear, "second");

        Assert.False(callbacks.Dispatch(4, "x"));
        Assert.True(callbacks.Dispatch(5, "a"));
        Assert.True(callbacks.Dispatch(5, "b"));
        callbacks.RemoveListener(5, Hear);
        Assert.True(callbacks.Dispatch(5, "c"));

        Assert.Equal(["first 5 a", "second 5 a", "second 5 b"], _heard);

        void Once(int id, string arg, object? context)
        {
            Hear(id, arg, context);
            callbacks.RemoveListener(id, Once);
        }

        void Hear(int id, string arg, object? context) => _heard.Add($"{context} {id} {arg}");
    }

    [Fact]
    public void ADelegatePassKeepsToThoseWhoHadJoined()
    {
        var calls = new UserDelegate();
        calls.AppendCalls(First);
        calls.AppendCalls(Second);
        calls.AppendCalls(Second);

        calls.ExecuteCalls(1);
        calls.ExecuteCalls(2);

        Assert.Equal(["first 1", "second 1", "third 2"], _heard);

        void First(object?[] args)
        {
            _heard.Add($"first {args[0]}");
            calls.ClearCalls();
            calls.AppendCalls(Third);
        }

        void Second(object?[] args) => _heard.Add($"second {args[0]}");

        void Third(object?[] args) => _heard.Add($"third {args[0]}");
    }

    [Fact]
    public void WorkFromOtherThreadsIsNeverLost()
    {
        const int Threads = 4;
        const int Each = 5000;
        int done = 0;
        var threads = new Thread[Threads];
        for (int i = 0; i < Threads; i++)
        {
            threads[i] = new Thread(() =>
            {
                for (int n = 0; n < Each; n++)
                    EventAsyncHelper.Push(() => done++);
            });
            threads[i].Start();
        }

        while (Array.Exists(threads, thread => thread.IsAlive))
            EventAsyncHelper.OnUpdate();
        EventAsyncHelper.OnUpdate();

        Assert.Equal(Threads * Each, done);
    }
}
