/*
 * Covers the small helpers of the framework: an ordered dictionary, the registry of single
 * instances, the log, pooled triggers and the task queues. Several of them keep static state, so a
 * test has to put back what it changes or rely on what it has just put there. The task queues move
 * on only when the test calls Process, which stands for one frame.
 */
using System.Threading;
using Orrin.Framework.Tools;

namespace Orrin.Framework.Tests.Tools;

public class ToolTests
{
    private class Part;

    private sealed class SpecialPart : Part;

    private sealed class Manager;

    [Fact]
    public void KeepsTheOrderOfKeys()
    {
        var map = new DictionaryEx<string, int> { ["a"] = 1, ["b"] = 2, ["c"] = 3 };

        // Overwriting a key keeps its place, while removing and adding it again moves it to the
        // end. The refused Add must not leave a second "c" in mList.
        map["b"] = 5;
        map.Remove("a");
        map["a"] = 4;
        Assert.Throws<ArgumentException>(() => map.Add("c", 0));

        Assert.Equal(["b", "c", "a"], map.mList);
        Assert.Equal((5, 3), (map["b"], map.Count));
        Assert.False(map.ContainsKey(null));
        map.Clear();
        Assert.Empty(map.mList);
    }

    [Fact]
    public void ComponentsAreNotCreatedAutomatically()
    {
        Func<Type, bool> before = Instance.IsComponent;
        // Get creates a missing instance by itself unless this predicate accepts its type; then it
        // returns null until Set provides one. CleanLogic drops the manager but spares the
        // component. The predicate is static, so the finally block restores it for other tests.
        Instance.IsComponent = typeof(Part).IsAssignableFrom;
        try
        {
            Assert.Null(Instance.Get<SpecialPart>());
            Assert.False(Instance.Contains<SpecialPart>());
            Instance.Set(new SpecialPart());
            Manager manager = Instance.Get<Manager>()!;
            Assert.Same(manager, Instance.Get<Manager>());

            Instance.CleanLogic();

            Assert.NotNull(Instance.Get<SpecialPart>());
            Assert.NotSame(manager, Instance.Get<Manager>());
        }
        finally
        {
            Instance.IsComponent = before;
            Instance.Clean<SpecialPart>();
            Instance.Clean<Manager>();
        }
    }

    [Fact]
    public void RepeatedMessagesAreLoggedOnce()
    {
        using var log = new LogCapture();

        // The parts are joined into "a5", with null adding nothing. Of three "a5" in a row only
        // two are kept, but after "b!" the text is logged again. "quiet" is dropped because a
        // warning ranks below the level Error.
        LogSystem.LogError("a", null, 5);
        LogSystem.LogWarning("a5");
        LogSystem.Log("a5");
        LogSystem.LogErrorFormat("{0}!", "b");
        LogSystem.LogWarning("a5");
        LogSystem.mDebugLevel = EnumLogLevel.Error;
        LogSystem.LogWarning("quiet");

        Assert.Equal(["a5", "a5", "b!", "a5"], log.Texts);
    }

    [Fact]
    public void ATriggerThatCompletesItsLinkerIsReleasedOnce()
    {
        // The handler completes the linker while its own trigger is still running, so two places
        // could release the trigger. Had it entered the pool twice, both calls of GetTriggle below
        // would return the same object.
        var first = UserDelegateTriggle.GetTriggle((trigger, _) => trigger.GetTriggleLinker()!.SetLinkerArgs(0, "done"));
        UserDelegateTriggleLinker.SetTriggleLinker([first]).SetLinker(1, null);
        UserDelegateTriggle.Triggle(first);

        Assert.Same(first, UserDelegateTriggle.GetTriggle(null));
        Assert.NotSame(first, UserDelegateTriggle.GetTriggle(null));
    }

    [Fact]
    public void MainThreadTasksRunOncePerFrame()
    {
        using var log = new LogCapture();
        var pool = new ThreadPoolHelper();
        var calls = new List<string>();
        int runs = 0;
        pool.RunInMainThread(() => throw new InvalidOperationException("broken"));
        // A task that returns false runs again in the next frame, and one that returns true is
        // finished. "later" is queued during the first run, so it comes before "run 2" in the
        // second frame.
        pool.RunInMainThread(() =>
        {
            calls.Add($"run {++runs}");
            pool.RunInMainThread(() =>
            {
                calls.Add("later");
                return true;
            });
            return runs == 2;
        });

        pool.Process();
        Assert.Equal(["run 1"], calls);
        pool.Process();
        pool.Process();
        pool.Process();

        Assert.Equal(["run 1", "later", "run 2", "later"], calls);
        // The throwing task is logged once in four frames, so it isn't tried again.
        Assert.Single(log.Errors);
    }

    [Fact]
    public void WorkersCanBeRestarted()
    {
        using var log = new LogCapture();
        var pool = new ThreadPoolHelper();
        // The second round shows that Initialize succeeds again after Release, whereas a second
        // call on a running pool returns false.
        for (int round = 0; round < 2; round++)
        {
            using var done = new ManualResetEventSlim();
            int runs = 0;
            Assert.True(pool.Initialize(2));
            Assert.False(pool.Initialize(2));

            pool.RunInWorkThread(() => throw new InvalidOperationException("broken"), bNextFrame: false);
            pool.RunInWorkThread(() =>
            {
                if (++runs == 3)
                    done.Set();
                return runs == 3;
            }, bNextFrame: true);
            // A task with bNextFrame needs Process to be run again, so the wait itself has to keep
            // calling it. The time limit turns a hang into a failure.
            Assert.True(SpinWait.SpinUntil(() =>
            {
                pool.Process();
                return done.IsSet;
            }, TimeSpan.FromSeconds(20)));

            pool.Release(bIsGrace: true);
        }
    }
}
