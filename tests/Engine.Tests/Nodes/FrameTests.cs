/*
 * Checks what World.Step does within a frame: the order of stages and hooks, the number of fixed
 * steps, the progress of routines and the blending of movement between fixed steps. Two further
 * tests cover the rotation and parenting of nodes. Recorder writes its hooks to a shared static
 * log, while Mover moves by one unit per fixed step and notes the position seen in its late hook.
 * The expected numbers rest on a fixed step of 0.02 s, with time left over carried into the next
 * frame.
 */
using System.Numerics;

namespace Orrin.Engine.Tests.Nodes;

public class FrameTests : EngineFixture
{
    /// <summary>
    /// The log is static and would otherwise keep lines from earlier tests.
    /// </summary>
    public FrameTests() => Recorder.Log.Clear();

    [Fact]
    public void RunsTheStagesOfAFrameInOrder()
    {
        var log = Recorder.Log;
        foreach (var stage in Enum.GetValues<FrameStage>())
            World.At(stage, () => log.Add(stage.ToString()));
        var recorder = new Node("n").AddComponent<Recorder>();
        // Drops the created and enabled lines of the recorder, so that the log starts with the
        // routine.
        log.Clear();
        recorder.StartRoutine(Steps());
        // 0.05 s holds two fixed steps. The routine ran to its first yield inside StartRoutine,
        // resumes after the first of the two steps, and ends after the End stage.
        World.Step(0.05);

        Assert.Equal(
            ["routine start", "Input", "Answers", "n first", "n step", "routine step", "n step", "n frame", "Tweens", "Animation", "n late",
             "Layout", "Drawing", "End", "routine end"],
            log);

        IEnumerator<Wait?> Steps()
        {
            log.Add("routine start");
            yield return Wait.FixedStep;
            log.Add("routine step");
            yield return Wait.EndOfFrame;
            log.Add("routine end");
        }
    }

    /// <summary>
    /// The scale applies before the steps are counted: 0.05 s at 0.2 is 0.01 s, too short for a
    /// step. Three seconds would need 150 steps and are cut to five.
    /// </summary>
    [Theory]
    [InlineData(0.019, 1, 0)]
    [InlineData(0.05, 1, 2)]
    [InlineData(0.05, 0.2, 0)]
    [InlineData(3, 1, 5)]
    public void RunsUpToFiveFixedStepsPerFrame(double seconds, double scale, int steps)
    {
        new Node("n").AddComponent<Recorder>();
        World.Clock.Scale = scale;
        World.Step(seconds);
        Assert.Equal(steps, Recorder.Log.FindAll(line => line == "n step").Count);
    }

    [Fact]
    public void RoutinesWaitForFramesSecondsAndOtherRoutines()
    {
        var owner = new Node("n").AddComponent<Recorder>();
        var log = new List<string>();
        owner.StartRoutine(Outer());
        Assert.Empty(log);
        // Outer resumes and starts Inner, which logs at once and then waits 0.5 s from here.
        World.Step(0.5);
        Assert.Equal(["inner"], log);
        // Routines go on while their node is inactive. The wait ends in the second frame, at 0.6
        // s, and Outer continues in that same frame.
        owner.Node.Active = false;
        World.Step(0.3);
        World.Step(0.3);
        Assert.Equal(["inner", "inner done", "outer"], log);

        owner.StartRoutine(Forever());
        // Finds the routine by the name of its iterator function.
        owner.StopRoutine("Forever");
        World.Step(0.1);
        owner.StartRoutine(Forever());
        owner.Destroy();
        World.Step(0.1);
        // One "ended" comes from StopRoutine and one from Destroy. Both must dispose the
        // enumerator, or its finally block would not run.
        Assert.Equal(["inner", "inner done", "outer", "ended", "ended"], log);

        IEnumerator<Wait?> Outer()
        {
            yield return null;
            yield return owner.StartRoutine(Inner());
            log.Add("outer");
        }

        IEnumerator<Wait?> Inner()
        {
            log.Add("inner");
            yield return Wait.Seconds(0.5);
            log.Add("inner done");
        }

        IEnumerator<Wait?> Forever()
        {
            try
            {
                while (true)
                    yield return null;
            }
            finally
            {
                log.Add("ended");
            }
        }
    }

    [Fact]
    public void ARoutineEndsWithItsOwner()
    {
        var owner = new Node("n").AddComponent<Recorder>();
        bool hasContinued = false;
        owner.StartRoutine(DestroyOwner());
        World.Step(0.1);
        Assert.False(hasContinued);

        IEnumerator<Wait?> DestroyOwner()
        {
            // The owner is destroyed while its own routine is running, before the first yield, so
            // the routine must be dropped when it returns control.
            owner.Destroy();
            yield return owner.StartRoutine(More());
            hasContinued = true;
        }

        static IEnumerator<Wait?> More()
        {
            yield return null;
        }
    }

    [Fact]
    public void InterpolatesMovementsBetweenFixedSteps()
    {
        var mover = new Node("mover").AddComponent<Mover>();
        // One fixed step moves the node from 0 to 1 and leaves 0.01 s, half a step, so it is drawn
        // at 0.5. After the frame the node is back at its simulated position 1. Another 0.004 s
        // leaves 0.014 s, which is 0.7 of a step.
        World.Step(0.03);
        Assert.Equal(0.5f, mover.DrawnX, 3);
        Assert.Equal(1, mover.Node.LocalPosition.X);
        World.Step(0.004);
        Assert.Equal(0.7f, mover.DrawnX, 3);

        // A position set from outside a fixed step is a jump: it is shown at once and not blended
        // with the old one.
        mover.Node.LocalPosition = new Vector3(9, 0, 0);
        World.Step(0.001);
        Assert.Equal(9, mover.DrawnX);
        Assert.Equal(9, mover.Node.LocalPosition.X);

        // A late hook can override the interpolated position and rotation.
        mover.Late = static node => (node.LocalPosition, node.LocalRotation) = (new(0, 5, 0), Quaternion.CreateFromYawPitchRoll(1, 0, 0));
        // Two fixed steps run here, yet the placement from the late hook stays after the frame
        // instead of giving way to the simulated position.
        World.Step(0.03);
        Assert.Equal(new(0, 5, 0), mover.Node.LocalPosition);
    }

    [Fact]
    public void ReturnsTheEulerAnglesThatWereSet()
    {
        var node = new Node("n");
        // Includes angles above 180 degrees and a pitch of 90, where yaw and roll turn about the
        // same axis and cannot be told apart from the rotation alone.
        foreach (var angles in new Vector3[] { new(0, 90, 0), new(30, 200, 10), new(350, 0, 359), new(90, 45, 0) })
        {
            node.LocalEulerAngles = angles;
            Assert.True(Vector3.Distance(angles, node.LocalEulerAngles) < 0.05f, $"{angles} came back as {node.LocalEulerAngles}");
        }

        node.LocalEulerAngles = new Vector3(0, 90, 0);
        Assert.True(Vector3.Distance(Vector3.UnitX, node.Forward) < 1e-5f);
        node.LocalEulerAngles = new Vector3(45, 0, 0);
        Assert.True(node.Forward.Y < 0, "positive pitch looks down");
    }

    [Fact]
    public void ANewParentKeepsTheWorldPosition()
    {
        var parent = new Node("parent")
        {
            LocalPosition = new Vector3(5, 0, 0),
            LocalScale = new Vector3(2),
            LocalEulerAngles = new Vector3(0, 90, 0)
        };
        var child = new Node("child") { LocalPosition = new Vector3(1, 2, 3) };
        // The parent is moved, turned and scaled by 2, so the child's local values must change for
        // its world position and scale to stay.
        child.Parent = parent;
        Assert.True(Vector3.Distance(new Vector3(1, 2, 3), child.Position) < 1e-4f);
        Assert.True(Vector3.Distance(Vector3.One, child.WorldScale) < 1e-4f);
        // Without keeping the world placement, the local position is reset to zero rather than
        // carried over.
        child.SetParent(null, keepWorldPlacement: false);
        Assert.Equal(Vector3.Zero, child.LocalPosition);
    }

    private sealed class Mover : Component
    {
        public float DrawnX { get; private set; }

        protected override void OnFixedStep() => Node.LocalPosition += Vector3.UnitX;

        public Action<Node>? Late { get; set; }

        protected override void OnLateFrame()
        {
            // Read here because the blended position is only in place during the frame.
            DrawnX = Node.Position.X;
            Late?.Invoke(Node);
        }
    }
}
