/*
 * Exercises timed flights of the role and the arrows that point at a target. The flight tests go
 * through Begin, which starts a row of _flights and counts its endings in _endings, and then let
 * time pass with Advance. The arrow tests build arrows on _controls and read their nodes. Dispose
 * leaves the role before the flight table and the scene go.
 */
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Client.Tests.Objects;
using Orrin.Client.Tests.Util;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.Tests.Movement;

/// <summary>The flights that carry the role somewhere, and the arrows that show it a way.</summary>
public sealed class GuidingTests : SceneFixture
{
    /// <summary>
    /// The lists hold seconds per stage: four times 0.2 make 0.8, a negative time ends the flight
    /// so that the 9s don't count, and a zero takes no time, which leaves 0.6.
    /// </summary>
    private readonly TestTable<QingGongConfigData> _flights = new(
        Flight("four", "0.2,0.2,0.2,0.2"), Flight("cut short", "0.2,-1,9,9"), Flight("no pause", "0.2,0,0.2,0.2"),
        Flight("by hand", "0.2,0.2", isAuto: 0));

    private readonly Node _controls;
    private readonly CRoleObject _role;
    private int _endings;

    public GuidingTests() => (_controls, _role) = (new("GameControl"), SampleRole.Enter());

    public override void Dispose()
    {
        SampleRole.Leave();
        _flights.Dispose();
        base.Dispose();
    }

    [Theory]
    [InlineData("four", 0.8)]
    [InlineData("cut short", 0.2)]
    [InlineData("no pause", 0.6)]
    public void AFlightEndsOnceWhenItsTimesAreOver(string id, double seconds)
    {
        Begin(id);
        Advance(seconds - 0.1);
        Assert.Equal((true, 0), (_role.isQinggongShowtime, _endings));
        Advance(0.4);
        Assert.Equal((false, 1), (_role.isQinggongShowtime, _endings));
    }

    /// <summary>
    /// Each second outlasts a stage of 0.2, yet the show asks for the next stage and waits for
    /// GotoNextStage. Two times make two stages, so after the third call the flight has ended once.
    /// </summary>
    [Fact]
    public void AFlightByHandWaitsForEachLeap()
    {
        var show = Begin("by hand");
        var asked = new List<int>();
        show.CanChangeStageCallback = asked.Add;
        for (int stage = 1; stage <= 3; stage++)
        {
            show.GotoNextStage(stage);
            Advance(1);
        }
        Assert.Equal([2, 3], asked);
        Assert.Equal(1, _endings);
    }

    /// <summary>
    /// 1.5 seconds are well past the flight's 0.8, so an ending would have been counted had the new
    /// role not stopped it. The show object itself is used again.
    /// </summary>
    [Fact]
    public void AFlightDoesNotGoOnWithTheNextRole()
    {
        var show = Begin("four");
        var next = SampleRole.Enter();
        Advance(1.5);
        Assert.Equal(0, _endings);
        next.Get<FirstBattle>().InitQGShow();
        Assert.Same(show, Instance.Get<QinggongShowControl>());
    }

    /// <summary>
    /// The second Init must not add a second arrow. Distance 10 comes last so that the arrow is
    /// shown when its direction is checked.
    /// </summary>
    [Fact]
    public void OneArrowPointsAtWhatIsNeitherNearNorFar()
    {
        var guide = _controls.AddComponent<DirectionArrowForWorld>();
        guide.Init();
        guide.Init();
        FinishLoading();
        Assert.Equal(1, _controls.ChildCount);
        var arrow = _controls.GetChild(0);
        var target = new Node("target");
        DirectionArrowForWorld.SetTarget(DirectionArrowForWorld.ArrowTargetType.Transform, default, target);
        foreach (var (x, isShown) in ((float, bool)[])[(2, false), (30, false), (10, true)])
        {
            target.Position = new(x, 1, 0);
            Advance(0.4);
            Assert.Equal(isShown, arrow.Active);
        }
        Assert.Equal(1, arrow.Forward.X, 0.001f);
        guide.SetArrowState(false);
    }

    [Fact]
    public void AnArrowThatGoesEarlyLeavesNoMarks()
    {
        _controls.AddComponent<DirectionArrowForWorld>().Init();
        _controls.DestroyNow();
        FinishLoading();
        Assert.Null(EffectControl.GetEffectObj("EModel_Guide"));
    }

    /// <summary>
    /// The camera's pitch of 45 degrees must not bend the result: the arrow's right axis is (1, 0,
    /// 0) for a target at x 10 and (0, 1, 0) for one at z 10.
    /// </summary>
    [Theory]
    [InlineData(10, 0, 0)]
    [InlineData(0, 10, 90)]
    [InlineData(-10, 0, 180)]
    [InlineData(0, -10, 270)]
    public void AnArrowOfAWindowPointsAsTheCameraSeesIt(float x, float z, float degrees)
    {
        MainCamera.Node.EulerAngles = new(45, 0, 0);
        var arrow = new Node("arrow");
        new DirectionArrowForUI(MainCamera, new Node("target") { Position = new(x, 0, z) }, _controls, arrow).CaculateDirection();
        var (sine, cosine) = MathF.SinCos(float.DegreesToRadians(degrees));
        Assert.Equal(0, Vector3.Distance(new(cosine, sine, 0), arrow.Right), 0.001f);
    }

    private static QingGongConfigTpl Flight(string id, string times, int isAuto = 1) =>
        new() { Id = id, IsAuto = isAuto, TimeList = times, StartPos = "0,0,0", EndPos = "9,0,0" };

    private QinggongShowControl Begin(string id)
    {
        _role.Get<FirstBattle>().InitQGShow();
        var show = Instance.Get<QinggongShowControl>()!;
        show.SetDatas(id, QinggongShowControl.QingGongMode.None);
        show.Showtime(() => _endings++);
        return show;
    }
}
