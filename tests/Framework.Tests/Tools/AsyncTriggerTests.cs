/*
 * Tests work that is put off: triggers that run after a number of frames, seconds or calls, and
 * tasks spread over frames by WorkerMachine, along with the packet buffer ByteArray. Callbacks go
 * to Record, which joins their arguments into one text per call, and the tests compare these texts
 * frame by frame. Frames and time pass only when a test calls the update methods. Triggers and
 * timers are static, so each test has to use up or clear what it creates.
 */
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Tools;

public class AsyncTriggerTests
{
    private readonly List<string> _calls = [];

    public AsyncTriggerTests() => TimerManager.ClearTimer();

    private void Record(params object?[] args) => _calls.Add(string.Concat(args));

    private string RunFrame()
    {
        _calls.Clear();
        AsyncTrigger.UpdateFrameTrigger();
        return string.Join(' ', _calls);
    }

    [Fact]
    public void FrameTriggersRunAfterTheirNumberOfFrames()
    {
        // A count n runs in frame n - 1, but not before the first: 0 and 2 both run in frame 1, 3
        // in frame 2, 4 in frame 3. The order of creation doesn't matter across frames, and the
        // trigger that throws must not keep "b" from running.
        AsyncTrigger.CreateFrameTrigger(0, Record, "a", 0);
        AsyncTrigger.CreateFrameTrigger(4, Record, "d");
        AsyncTrigger.CreateFrameTrigger(2, _ => throw new InvalidOperationException("expected"));
        AsyncTrigger.CreateFrameTrigger(2, Record, "b");
        AsyncTrigger.CreateFrameTrigger(3, Record, "c");
        Assert.Equal(["a0 b", "c", "d", ""], [RunFrame(), RunFrame(), RunFrame(), RunFrame()]);
    }

    [Fact]
    public void ATriggerThatRestartsItselfRunsOncePerFrame()
    {
        int rounds = 3;
        AsyncTrigger.CreateFrameTrigger(1, Again);
        Assert.Equal(["3", "2", "1", ""], [RunFrame(), RunFrame(), RunFrame(), RunFrame()]);

        void Again(params object?[] args)
        {
            Record(rounds);
            // The new trigger is created while the frame's triggers are running; it must wait for
            // the next frame, or the first text would be "3 2 1".
            if (--rounds > 0)
                AsyncTrigger.CreateFrameTrigger(1, Again);
        }
    }

    [Fact]
    public void NamedTriggersRunAfterTheirTime()
    {
        // Sets the current time to 0 before the timers are created, so their seconds count from
        // there.
        TimerManager.Update(0);
        // The expected text is "once", so the callback gets the trigger's name and not the
        // argument "unused".
        Assert.True(AsyncTrigger.CreateTimeTrigger("once", 1, Record, "unused"));
        Assert.True(AsyncTrigger.CreateCountTrigger("thrice", 1, 3, Record));
        // A name in use is refused, and so is a negative interval.
        Assert.False(AsyncTrigger.CreateTimeTrigger("once", 1, Record));
        Assert.False(AsyncTrigger.CreateCountTrigger("late", -1, 3, Record));

        for (int second = 0; second < 9; second++)
            TimerManager.Update(second);

        Assert.Equal("once thrice thrice thrice", string.Join(' ', _calls));
        Assert.False(TimerManager.IsHaveTimer("thrice"));
        // The finished time trigger has freed its name. Reaching the count with a null callback
        // must not throw.
        Assert.True(AsyncTrigger.CreateTrigger("once", 1));
        AsyncTrigger.Trigger("once", null);
    }

    [Fact]
    public void NamedTriggersRunAfterTheirNumberOfCalls()
    {
        Assert.True(AsyncTrigger.CreateTrigger("loads", 2));
        // The first call only counts; the second reaches 2 and runs with its own arguments; the
        // third finds nothing to run.
        AsyncTrigger.Trigger("loads", Record, "first");
        AsyncTrigger.Trigger("loads", Record, "second");
        AsyncTrigger.Trigger("loads", Record, "third");
        Assert.Equal(["second"], _calls);
    }

    [Fact]
    public void WorkersRunALimitedNumberOfTasksPerFrame()
    {
        var machine = new WorkerMachine<string>();
        machine.Init(2);
        foreach (string task in "a b gone c d e".Split(' '))
            machine.AddTask(task, Record);
        machine.AddTask(null, Record);
        machine.DeleteTask("gone");

        var frames = new List<string>();
        for (int i = 0; i < 5; i++)
        {
            _calls.Clear();
            machine.UpdateWork();
            frames.Add(string.Concat(_calls));
        }
        // The first update runs nothing, then two tasks run per frame. The deleted task takes no
        // place, so "c" and "d" share a frame, and the null task leaves no trace.
        Assert.Equal(["", "ab", "cd", "e", ""], frames);
    }

    [Fact]
    public void PacketBeginsWithItsLength()
    {
        var packet = new ByteArray();
        packet.WriteInt(1);
        packet.WriteInt(2);
        Assert.True(packet.WriteEnd());
        // The length, 8, covers the two numbers but not its own four bytes, while the position
        // afterwards is 12.
        Assert.Equal("08000000" + "01000000" + "02000000", Convert.ToHexString(packet.m_pData, 0, packet.m_nCurPosi));

        var full = new ByteArray();
        // 256 numbers take all 1024 bytes, which leaves no room for the length that WriteEnd puts
        // in front. Neither the failed end nor the rejected write moves the position.
        for (int i = 0; i < 256; i++)
            full.WriteInt(i);
        Assert.False(full.WriteEnd());
        Assert.ThrowsAny<ArgumentException>(() => full.WriteInt(0));
        Assert.Equal(1024, full.m_nCurPosi);
    }
}
