/*
 * Queues raw input events, through a Hand or directly with World.Input.Add, and then checks what
 * the game reads after World.Step. Events have no effect until a frame runs, so the order of
 * queued events and steps decides the result. A watcher component reads the input from inside its
 * frame or fixed-step hook, where game code would read it, while some tests read World.Input
 * between frames.
 */
using System.Linq;
using System.Numerics;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Tests.Input;

public class PlayerInputTests : EngineFixture
{
    private readonly List<string> _log = [];
    private readonly Hand _hand;
    private readonly FrameListener _watcher;

    public PlayerInputTests()
    {
        _hand = new(World);
        // Start of the X values in the expected lines: 10, then 15 after a move by 5.
        _hand.MoveTo(new Vector2(10, 10));
        _watcher = new Node("watcher").AddComponent<FrameListener>();
    }

    [Fact]
    public void TheLeftButtonIsTouchZeroAndQuickTapsHaveAllPhases()
    {
        _watcher.Frame = () => _log.Add(Describe());
        _hand.Press();
        _hand.MoveBy(5, 0);
        _hand.Release();
        _hand.Press();
        _hand.Release();
        // All five events are queued before the first frame. Press and move share a frame, but
        // each release waits for the next one, so no phase is lost: four frames report the two
        // taps and the fifth has no touch.
        Step(0.01, 5);
        Assert.Equal(["0 Began 15", "0 Ended 15", "0 Began 15", "0 Ended 15", ""], _log);
    }

    [Fact]
    public void FixedStepsSeeEachKeyPressOnceAndTouchPhasesInAllStepsOfAFrame()
    {
        _watcher.Step = () => _log.Add($"{Describe()}, {World.Input.Read(Axis.MouseWheel)}, {World.Input.WasPressed(Key.F)}");
        _hand.Press();
        _hand.TurnWheel(2);
        _hand.PressKey(Key.F);
        // Three frames of 0.005 s make 0.015 s, less than a fixed step of 0.02 s, so no step has
        // seen the input yet. The next frame brings the total to 0.06 s and runs three steps:
        // wheel and key reach only the first, Began reaches all three.
        Step(0.005, 3);
        Assert.Empty(_log);
        Step(0.045);
        Assert.Equal(["0 Began 10, 2, True", "0 Began 10, 0, False", "0 Began 10, 0, False"], _log);
        _hand.MoveBy(3, 0);
        Step(0.02);
        Assert.Equal("0 Moved 13, 0, False", _log[^1]);
        Step(0.02);
        Assert.Equal("0 Still 13, 0, False", _log[^1]);
    }

    /// <summary>While the mouse turns the camera, the pointer stays where it is.</summary>
    [Fact]
    public void ReportsTheMovementOfACapturedMouse()
    {
        _hand.Press();
        Step(0.01);
        // Position repeats the old value, so Movement can only come from Delta.
        World.Input.Add(new(InputKind.MouseMove) { Position = _hand.Position, Delta = new(7, 0) });
        Step(0.01);
        Assert.Equal((new Vector2(7, 0), _hand.Position), (World.Input.Touches[0].Movement, World.Input.Touches[0].Position));
    }

    [Fact]
    public void FingersKeepTheirNumbersUntilReleased()
    {
        Touch(InputKind.TouchDown, 71);
        Touch(InputKind.TouchDown, 72);
        Step(0.01);
        Touch(InputKind.TouchUp, 71);
        Step(0.01);
        // A finger that was lifted is still listed in the frame in which it ends. Its number 0 is
        // then free, and finger 73 takes it while finger 72 keeps 1.
        Assert.Equal("0 Ended 1, 1 Still 1", Describe());
        Touch(InputKind.TouchDown, 73);
        Step(0.01);
        Assert.Equal("1 Still 1, 0 Began 1", Describe());
    }

    [Fact]
    public void KeysControlAxesAndAreReleasedWhenTheWindowLosesFocus()
    {
        World.Input.Add(new(InputKind.KeyDown) { Key = Key.D });
        World.Input.Add(new(InputKind.KeyDown) { Key = Key.Down });
        _hand.Press();
        Step(0.01);
        Assert.Equal((1, -1), (World.Input.Read(Axis.Horizontal), World.Input.Read(Axis.Vertical)));
        World.Input.Add(new(InputKind.FocusLost));
        // Two frames, since a touch that ends is still listed for one frame.
        Step(0.01, 2);
        Assert.Equal(0, World.Input.Read(Axis.Horizontal));
        Assert.Equal(0, World.Input.TouchCount);
        Assert.False(World.Input.IsButtonHeld(0));
    }

    private void Touch(InputKind kind, long finger) => World.Input.Add(new(kind) { Finger = finger, Position = new(1, 1) });

    /// <summary>
    /// Gives finger number, phase and X of the touches in their listed order, or an empty string
    /// without touches.
    /// </summary>
    private string Describe() =>
        string.Join(", ", World.Input.Touches.ToArray().Select(touch => $"{touch.Finger} {touch.Phase} {touch.Position.X}"));

    private void Step(double seconds, int frames = 1)
    {
        for (int i = 0; i < frames; i++)
            World.Step(seconds);
    }

    /// <summary>
    /// Hands the protected hooks to the test as delegates; an unset one is skipped.
    /// </summary>
    private sealed class FrameListener : Component
    {
        public Action? Frame { get; set; }

        public Action? Step { get; set; }

        protected override void OnFrame() => Frame?.Invoke();

        protected override void OnFixedStep() => Step?.Invoke();
    }
}
