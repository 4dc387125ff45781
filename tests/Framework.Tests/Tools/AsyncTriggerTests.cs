using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Tools;

public class AsyncTriggerTests
{
    private readonly List<string> _calls = [];

    public AsyncTriggerTests() => TimerManager.ClearTimer();

    private void Note(params object?[] args) => _calls.Add(string.Concat(args));

    private string Frame()
    {
        _calls.Clear();
        AsyncTrigger.UpdateFrameTrigger();
        return string.Join(' ', _calls);
    }

    [Fact]
    public void FramesAreCounted()
    {
        AsyncTrigger.CreateFrameTrigger(0, Note, "a", 0);
        AsyncTrigger.CreateFrameTrigger(4, Note, "d");
        AsyncTrigger.CreateFrameTrigger(2, _ => throw new InvalidOperationException("expected"));
        AsyncTrigger.CreateFrameTrigger(2, Note, "b");
        AsyncTrigger.CreateFrameTrigger(3, Note, "c");
        Assert.Equal(["a0 b", "c", "d", ""], [Frame(), Frame(), Frame(), Frame()]);
    }

    [Fact]
    public void TriggerThatRenewsItselfRunsOnceAFrame()
    {
        int rounds = 3;
        AsyncTrigger.CreateFrameTrigger(1, Again);
        Assert.Equal(["3", "2", "1", ""], [Frame(), Frame(), Frame(), Frame()]);

        void Again(params object?[] args)
        {
            Note(rounds);
            if (--rounds > 0)
                AsyncTrigger.CreateFrameTrigger(1, Again);
        }
    }

    [Fact]
    public void NamedTriggersRunByTime()
    {
        TimerManager.Update(0);
        Assert.True(AsyncTrigger.CreateTimeTrigger("once", 1, Note, "unused"));
        Assert.True(AsyncTrigger.CreateCountTrigger("thrice", 1, 3, Note));
        Assert.False(AsyncTrigger.CreateTimeTrigger("once", 1, Note));
        Assert.False(AsyncTrigger.CreateCountTrigger("late", -1, 3, Note));

        for (int second = 0; second < 9; second++)
            TimerManager.Update(second);

        Assert.Equal("once thrice thrice thrice", string.Join(' ', _calls));
        Assert.False(TimerManager.IsHaveTimer("thrice"));
        Assert.True(AsyncTrigger.CreateTrigger("once", 1));
        AsyncTrigger.Trigger("once", null);
    }

    [Fact]
    public void NamedTriggersRunByCount()
    {
        Assert.True(AsyncTrigger.CreateTrigger("loads", 2));
        AsyncTrigger.Trigger("loads", Note, "first");
        AsyncTrigger.Trigger("loads", Note, "second");
        AsyncTrigger.Trigger("loads", Note, "third");
        Assert.Equal(["second"], _calls);
    }

    [Fact]
    public void WorkersTakeSomeTasksEachFrame()
    {
        var machine = new WorkerMachine<string>();
        machine.Init(2);
        foreach (string task in "a b gone c d e".Split(' '))
            machine.AddTask(task, Note);
        machine.AddTask(null, Note);
        machine.DeleteTask("gone");

        var frames = new List<string>();
        for (int i = 0; i < 5; i++)
        {
            _calls.Clear();
            machine.UpdateWork();
            frames.Add(string.Concat(_calls));
        }
        Assert.Equal(["", "ab", "cd", "e", ""], frames);
    }

    [Fact]
    public void PacketBeginsWithItsLength()
    {
        var packet = new ByteArray();
        packet.WriteInt(1);
        packet.WriteInt(2);
        Assert.True(packet.WriteEnd());
        Assert.Equal("08000000" + "01000000" + "02000000", Convert.ToHexString(packet.m_pData, 0, packet.m_nCurPosi));

        var full = new ByteArray();
        for (int i = 0; i < 256; i++)
            full.WriteInt(i);
        Assert.False(full.WriteEnd());
        Assert.ThrowsAny<ArgumentException>(() => full.WriteInt(0));
        Assert.Equal(1024, full.m_nCurPosi);
    }
}
