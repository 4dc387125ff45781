using System.Numerics;
using Orrin.Engine.Animation;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Tests.Animation;

public class AnimatorTests : EngineFixture
{
    private readonly List<string> _log = [];
    private readonly Node _model;
    private readonly Node _hand;
    private readonly Animator _animator;

    public AnimatorTests()
    {
        _model = new Node("model");
        _hand = new Node("hand", new Node("arm", _model));
        _model.AddComponent<Listener>().Log = _log;
        _animator = _model.AddComponent<Animator>();
        _animator.Controller = GeneratedController.From([
            Clip("IdleT0", height: 0, loop: true),
            Clip("RunT0", height: 10, loop: true, events: 0.5f),
            Clip("attack1", height: 20, loop: false, events: [0, 0.3f, 1]),
            Clip("Die", height: -1, loop: false),
        ]);
    }

    [Fact]
    public void ABoolSwitchesBetweenIdleAndRun()
    {
        _animator.SetBool(Animator.Hash("MoveState"), true);
        World.Step(0.01);
        Assert.True(_animator.IsBlending());
        World.Step(0.075);
        Assert.InRange(_hand.LocalPosition.Y, 4.5f, 5.5f);
        World.Step(0.2);
        Assert.Equal("MoveTag", _animator.GetState().Tag);
        Assert.Equal(10, _hand.LocalPosition.Y, 3);

        _animator.SetBool(Animator.Hash("MoveState"), false);
        World.Step(0.01);
        World.Step(0.2);
        Assert.Equal(("Idle", 0f), (_animator.GetState().Name, _hand.LocalPosition.Y));
    }

    [Theory]
    [InlineData(0.01)]
    [InlineData(0.4)]
    [InlineData(2.7)]
    public void EachEventIsRaisedOnceAtAnyFrameRate(double frameTime)
    {
        _animator.SetTrigger(Animator.Hash("attack1"));
        for (double time = 0; time < 3; time += frameTime)
            World.Step(frameTime);
        Assert.Equal(["attack1 0", "attack1 0.3", "attack1 1"], _log);
        World.Step(0.3);
        Assert.Equal("Idle", _animator.GetState().Name);

        _log.Clear();
        _animator.Play(Animator.Hash("Run"));
        _animator.SetBool(Animator.Hash("MoveState"), true);
        for (double time = 0; time < 5.4 - 1e-6; time += 2.7)
            World.Step(2.7);
        Assert.Equal(5, _log.Count);
    }

    [Fact]
    public void EventsAreNotRaisedLaterIfTheyWereOff()
    {
        _animator.TellsEvents = false;
        _animator.SetBool(Animator.Hash("MoveState"), true);
        World.Step(0.01);
        World.Step(2.8);
        _animator.TellsEvents = true;
        World.Step(0.1);
        Assert.Empty(_log);
        World.Step(0.8);
        Assert.Equal(["RunT0 0.5"], _log);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    public void AnEventThatStartsAnotherClipIsTheLastOfItsClip(float fadeSeconds)
    {
        _model.GetComponent<Listener>()!.Raised = () => _animator.Play(Animator.Hash("Idle"));
        _animator.CrossFade(Animator.Hash("attack1"), fadeSeconds);
        World.Step(2);
        Assert.Equal(["attack1 0"], _log);
    }

    [Fact]
    public void AReplacedClipContinuesAtTheSameTime()
    {
        World.Step(0.25);
        _animator.ReplaceClip("IdleT0", Clip("IdleT5", height: 7, loop: true));
        World.Step(0.25);
        Assert.Equal(7, _hand.LocalPosition.Y, 3);
        Assert.Equal(0.5, _animator.GetState().Time, 3);

        // Nodes that the new clip doesn't move return to their default positions.
        _animator.ReplaceClip("IdleT0", new AnimationClip { Name = "IdleT6", Length = 1, Loop = true });
        World.Step(0.1);
        Assert.Equal(0, _hand.LocalPosition.Y, 3);
    }

    [Fact]
    public void ALayerOnlyMovesItsOwnNodes()
    {
        var controller = _animator.Controller!;
        controller.Clips.Add(Clip("wave", height: 3, loop: true));
        controller.Layers.Add(new AnimatorLayer { Nodes = ["arm"], States = [new AnimatorState { Name = "Wave", Clip = "wave" }] });
        _animator.Controller = controller;
        World.Step(0.1);
        Assert.Equal(3, _hand.LocalPosition.Y, 3);
        Assert.Equal(0, _model.LocalPosition.Y);
    }

    [Fact]
    public void StateBehavioursCanQueryOtherLayersOnEnter()
    {
        var controller = GeneratedController.From(_animator.Controller!.Clips, static state => state.Behaviours.Add(nameof(TestBehaviour)));
        controller.Layers.Add(new AnimatorLayer { States = [new AnimatorState { Name = "Wave" }] });
        _animator.Controller = controller;
        Assert.True(_animator.GetBehaviour<TestBehaviour>()!.HasSeenSecondLayer);
    }

    [Fact]
    public void BehavioursAreCalledWhenTheirStateStartsAndEnds()
    {
        var controller = GeneratedController.From(_animator.Controller!.Clips, state =>
        {
            if (state.Name == "Die")
                state.Behaviours.Add(nameof(TestBehaviour));
        });
        _animator.Controller = controller;
        _animator.GetBehaviour<TestBehaviour>()!.Log = _log;
        _animator.SetTrigger(Animator.Hash("Die"));
        World.Step(0.01);
        World.Step(5);
        _animator.Play(Animator.Hash("Idle"));
        Assert.Equal(["enter", "update", "exit"], _log);

        _animator.Play(Animator.Hash("Die"));
        _log.Clear();
        _animator.Controller = GeneratedController.From(controller.Clips);
        Assert.Equal(["exit"], _log);
    }

    [Fact]
    public void NodesAddedDuringAClipAreAnimated()
    {
        _hand.Destroy();
        _animator.SetBool(Animator.Hash("MoveState"), true);
        World.Step(0.5);
        World.Step(0.5);
        var other = new Node("hand", _model.FindBelow("arm"));
        World.Step(0.01);
        Assert.Equal(10, other.LocalPosition.Y, 3);
    }

    [Fact]
    public void NodesThatLeaveTheModelAreNoLongerAnimated()
    {
        _animator.SetBool(Animator.Hash("MoveState"), true);
        World.Step(0.5);
        World.Step(0.5);
        _hand.SetParent(null, keepWorldPlacement: false);
        World.Step(0.01);
        Assert.Equal(0, _hand.LocalPosition.Y);
    }

    [Fact]
    public void InvisibleModelsRaiseEventsWithoutMovingBones()
    {
        _animator.AnimatesUnseen = false;
        _hand.AddComponent<MeshRenderer>();
        _animator.SetTrigger(Animator.Hash("attack1"));
        World.Step(0.01);
        World.Step(0.5);
        Assert.Equal(0, _hand.LocalPosition.Y);
        Assert.Equal(["attack1 0", "attack1 0.3"], _log);
    }

    [Fact]
    public void AClipPlayerEndsOnTheLastPose()
    {
        _animator.Enabled = false;
        var player = _model.AddComponent<ClipPlayer>();
        player.Add(Clip("DG", height: 4, loop: false), "DG");
        player.Ended += _ => _log.Add("ended");
        Assert.True(player.Play("DG"));
        Assert.False(player.Play("other"));
        World.Step(0.5);
        World.Step(0.6);
        World.Step(0.6);
        Assert.Equal(["ended"], _log);
        Assert.Equal(4, _hand.LocalPosition.Y);
    }

    private static AnimationClip Clip(string name, float height, bool loop, params float[] events) => new()
    {
        Name = name,
        Length = 1,
        Loop = loop,
        Tracks = [new ClipTrack { Node = "hand", Positions = [new Vector3(0, height, 0)] }],
        Events = [.. Array.ConvertAll(events,
            time => new ClipEvent { Time = time, Method = nameof(Listener.OnClip), Text = $"{name} {time}" })],
    };

    private sealed class Listener : Component
    {
        public List<string> Log { get; set; } = [];

        public Action? Raised { get; set; }

        public void OnClip(ClipEvent clipEvent)
        {
            Log.Add(clipEvent.Text);
            Raised?.Invoke();
        }
    }

    private sealed class TestBehaviour : StateBehaviour
    {
        public List<string> Log { get; set; } = [];

        public bool HasSeenSecondLayer { get; private set; }

        public override void OnEnter(Animator animator, in StateInfo state, int layer)
        {
            Log.Add("enter");
            HasSeenSecondLayer |= animator.IsInitialized && animator.HasState(Animator.Hash("Wave"), 1);
        }

        public override void OnUpdate(Animator animator, in StateInfo state, int layer)
        {
            if (Log[^1] != "update")
                Log.Add("update");
        }

        public override void OnExit(Animator animator, in StateInfo state, int layer) => Log.Add("exit");
    }
}
