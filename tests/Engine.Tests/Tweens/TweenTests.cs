/*
 * Checks tweens, sequences and eases by moving the time by hand. Step runs one World step for each
 * number given, and _log collects what the callbacks report, in order. Most tests use a linear
 * ease, so that the expected value follows directly from the elapsed share of the duration. The
 * tweens act on _node, which the constructor creates anew for each test.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Tweens;
using Orrin.Engine.Windows;

namespace Orrin.Engine.Tests.Tweens;

public class TweenTests : EngineFixture
{
    private readonly List<string> _log = [];
    private readonly Node _node;

    public TweenTests() => _node = new("n");

    [Fact]
    public void EasesStartAtZeroAndEndAtOne()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, ease.At(0), 3);
            Assert.Equal(1, ease.At(1), 3);
        }

        // Slows down towards the end: 1 - (1 - 0.5)² = 0.75. BackOut overshoots its target before
        // it settles, hence the value above 1.
        Assert.Equal(0.75f, Ease.QuadOut.At(0.5f));
        Assert.True(Ease.BackOut.At(0.7f) > 1);
    }

    [Fact]
    public void CallsBackAtTheStartAtEachStepAndAtTheEnd()
    {
        _node.TweenLocalX(10, 1).WithEase(Ease.Linear).WithDelay(0.5)
            .OnStart(() => _log.Add("start")).OnStep(() => _log.Add($"{_node.LocalPosition.X:0.##}")).OnEnd(() => _log.Add("end"));
        // The times reached are 0.25, 0.75, 1.25 and 1.75. The first lies within the delay and
        // logs nothing; the others are 0.25, 0.75 and 1.25 into the tween, where the last is held
        // at the end value 10.
        Step(0.25, 0.5, 0.5, 0.5);
        Assert.Equal(["start", "2.5", "7.5", "10", "end"], _log);
        Assert.False(Tween.IsRunningOn(_node));
    }

    [Fact]
    public void StoppingKeepsTheValueAndCallsNothing()
    {
        var tween = _node.TweenLocalX(10, 1).WithEase(Ease.Linear).OnEnd(() => _log.Add("end"));
        // A value tween moves no node by itself; the last argument ties it to _node, so that
        // stopping the node's tweens ends it too.
        Tween.Value(0f, 1, 1, _ => { }, _node).OnEnd(() => _log.Add("value"));
        new Sequence().Then(_node.TweenScale(2, 0.1)).Then(() => _log.Add("call"));
        Step(0.05);
        Assert.True(Tween.IsRunningOn(_node));
        Tween.Stop(_node);
        Step(2);
        Assert.False(tween.IsRunning || Tween.IsRunningOn(_node));
        // 0.05 of the way from 0 to 10, the value at the moment of stopping.
        Assert.Equal(0.5f, _node.LocalPosition.X, 3);
        Assert.Empty(_log);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TweensContinueOnInactiveNodesAndEndWithTheirTarget(bool isChild)
    {
        var target = isChild ? new Node("child", _node) : _node;
        target.AddComponent<Area>().TweenSize(new(10), 1).OnEnd(() => _log.Add("end"));
        new Sequence().Then(target.TweenScale(2, 0.1)).Then(() => _log.Add("call"));
        _node.Active = false;
        Step(0.05);
        Assert.True(target.LocalScale.X > 1);
        // Destroying the parent must end the child's tweens as well, without calling their end or
        // the rest of the sequence.
        _node.Destroy();
        Step(2);
        Assert.Empty(_log);
    }

    [Fact]
    public void LoopsRestartOrReverse()
    {
        _node.TweenLocalX(10, 1).WithEase(Ease.Linear).Loop();
        _node.TweenLocalY(10, 1).WithEase(Ease.Linear).Loop(2, backAndForth: true).OnEnd(() => _log.Add("end"));
        Step(0.75, 0.5);
        // After 1.25 seconds, X is a quarter into its second run, at 2.5, and Y a quarter into its
        // way back, at 10 - 2.5 = 7.5. A second later X stands at 2.5 again, while Y finished its
        // two runs at 0.
        Assert.Equal(new Vector3(2.5f, 7.5f, 0), _node.LocalPosition);
        Step(1);
        Assert.Equal(new Vector3(2.5f, 0, 0), _node.LocalPosition);
        Assert.Equal(["end"], _log);
    }

    [Fact]
    public void FromStartsAtTheGivenValueAndReturns()
    {
        _node.LocalPosition = new(4, 0, 0);
        // The given value becomes the start and the node's present one, 4, the end. The start
        // applies at once, before the first step.
        _node.TweenLocalX(0, 1).From();
        Assert.Equal(0, _node.LocalPosition.X);
        Step(1);
        Assert.Equal(4, _node.LocalPosition.X);
    }

    [Fact]
    public void SequencesRunInOrderEvenInALongFrame()
    {
        new Sequence().Then(_node.TweenLocalX(1, 1)).With(_node.TweenLocalY(1, 0.5)).Then(() => _log.Add($"{_node.LocalPosition.X}"))
            .Wait(1)
            .Then(Tween.Value(0L, 5_000_000_000L, 1, value => _log.Add($"{value}")).WithEase(Ease.Linear)).Loop(2).OnEnd(
                () => _log.Add("end"));
        // One round takes 3 seconds: 1 for the moves, 1 of waiting and 1 for the value. The times
        // reached are 0.5, 2.5 and 5.25, so the last step finishes the first round, passes the
        // call at 4 and ends a quarter into the second value, at 1250000000.
        Step(0.5);
        Assert.Equal(1, _node.LocalPosition.Y);
        Step(2, 2.75);
        // Leaves out the zeros, so it stays open whether a value's start is reported.
        Assert.Equal(["1", "2500000000", "5000000000", "1", "1250000000"], _log.Where(line => line != "0"));
        Step(10);
        Assert.Equal(["5000000000", "end"], _log[^2..]);
    }

    [Fact]
    public void FollowsTheTimeScaleUnlessInRealTime()
    {
        World.Clock.Scale = 0;
        _node.TweenLocalX(1, 1);
        _node.TweenLocalY(1, 1).InRealTime();
        Step(1);
        Assert.Equal(new Vector3(0, 1, 0), _node.LocalPosition);
    }

    [Fact]
    public void RotatesFullCirclesAndFollowsPathsAtConstantSpeed()
    {
        // A full circle ends in the orientation where it began, so blending between the two
        // orientations wouldn't turn at all; the angle itself has to grow, to 90 after a quarter.
        _node.TweenTurn(new(0, 360, 0), 1).WithEase(Ease.Linear);
        Step(0.25);
        Assert.Equal(90, _node.LocalEulerAngles.Y, 2);
        Step(1);

        _node.TweenPath([new(1, 0, 0), new(1, 0, 9)], 1, facesForward: true).WithEase(Ease.Linear);
        Step(0.1, 0.4);
        // The path leads from the origin over (1, 0, 0) to (1, 0, 9) and is 10 long. Half the time
        // covers 5 units: 1 to the corner and 4 beyond it. Equal time for each section would only
        // reach the corner.
        Assert.Equal(new Vector3(1, 0, 4), _node.Position);
        Assert.Equal(0, _node.EulerAngles.Y);
    }

    [Fact]
    public void ShortShakesMoveTheNodeAndReturnIt()
    {
        _node.TweenShake(0.25, Vector3.One, swings: 2);
        Step(0.1);
        Assert.NotEqual(Vector3.Zero, _node.LocalPosition);
        // Passes the end at 0.25, where no remainder of the shake may be left.
        Step(0.2);
        Assert.Equal(Vector3.Zero, _node.LocalPosition);
    }

    [Fact]
    public void AFailingCallbackDoesNotStopTheTween()
    {
        _node.TweenLocalX(1, 1).OnStep(() => throw new InvalidOperationException("oops"));
        Step(1);
        Assert.Equal(1, _node.LocalPosition.X);
        ExpectFaults("oops");
    }

    private void Step(params double[] seconds)
    {
        foreach (double time in seconds)
            World.Step(time);
    }
}
