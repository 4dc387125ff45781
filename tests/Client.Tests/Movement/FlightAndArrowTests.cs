/*
 * Checks flights whose stages come from a table, and the arrows in the world and in windows that
 * point at a target. A flight needs InitQGShow on the role first, which provides the
 * QinggongShowControl; then SetDatas picks the row, and Showtime starts it with a callback that
 * counts the ends in _endCount. The role and the table outlive a test unless they are removed,
 * which Dispose does.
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

/// <summary>Flights along a fixed path, and the arrows that point at a target.</summary>
public sealed class FlightAndArrowTests : SceneFixture
{
    /// <summary>
    /// TimeList holds the seconds of the stages. A negative time ends the flight, so 0.2,-1,9,9
    /// lasts 0.2 seconds, and a zero takes no time, so 0.2,0,0.2,0.2 lasts 0.6.
    /// </summary>
    private readonly TestTable<QingGongConfigData> _flights = new(
        Flight("four", "0.2,0.2,0.2,0.2"), Flight("cut short", "0.2,-1,9,9"), Flight("no pause", "0.2,0,0.2,0.2"),
        Flight("by hand", "0.2,0.2", isAuto: 0));

    private readonly Node _controls;
    private readonly CRoleObject _role;
    private int _endCount;

    public FlightAndArrowTests() => (_controls, _role) = (new("GameControl"), SampleRole.Enter());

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
    public void AFlightEndsOnceAfterItsStages(string id, double seconds)
    {
        StartFlight(id);
        Advance(seconds - 0.1);
        Assert.Equal((true, 0), (_role.isQinggongShowtime, _endCount));
        Advance(0.4);
        Assert.Equal((false, 1), (_role.isQinggongShowtime, _endCount));
    }

    [Fact]
    public void AManualFlightWaitsForEachStage()
    {
        var flight = StartFlight("by hand");
        var requestedStages = new List<int>();
        flight.CanChangeStageCallback = requestedStages.Add;
        for (int stage = 1; stage <= 3; stage++)
        {
            // A finished stage only asks for the next one. Stage 1 asks for 2 and stage 2 for 3,
            // which lies past the two times in the table, so the flight ends there without another
            // request.
            flight.GotoNextStage(stage);
            Advance(1);
        }
        Assert.Equal([2, 3], requestedStages);
        Assert.Equal(1, _endCount);
    }

    [Fact]
    public void AFlightDoesNotContinueForTheNextRole()
    {
        var flight = StartFlight("four");
        // The new role takes the place of the one in flight. 1.5 seconds exceed the 0.8 of the
        // whole flight, so one that went on would have ended and been counted.
        var next = SampleRole.Enter();
        Advance(1.5);
        Assert.Equal(0, _endCount);
        next.Get<FirstBattle>().InitQGShow();
        Assert.Same(flight, Instance.Get<QinggongShowControl>());
    }

    [Fact]
    public void TheArrowIsHiddenNearAndFarFromItsTarget()
    {
        var control = _controls.AddComponent<DirectionArrowForWorld>();
        control.Init();
        control.Init();
        FinishLoading();
        Assert.Equal(1, _controls.ChildCount);
        var arrow = _controls.GetChild(0);
        var target = new Node("target");
        DirectionArrowForWorld.SetTarget(DirectionArrowForWorld.ArrowTargetType.Transform, default, target);
        // The arrow shows at a distance of 10 but not at 2 or 30. The visible case comes last
        // because the arrow's direction is checked after the loop.
        foreach (var (x, isShown) in ((float, bool)[])[(2, false), (30, false), (10, true)])
        {
            target.Position = new(x, 1, 0);
            Advance(0.4);
            Assert.Equal(isShown, arrow.Active);
        }
        Assert.Equal(1, arrow.Forward.X, 0.001f);
        control.SetArrowState(false);
    }

    [Fact]
    public void ADestroyedArrowLeavesNoEffect()
    {
        _controls.AddComponent<DirectionArrowForWorld>().Init();
        // Destroyed before FinishLoading, so an effect that arrives late finds no arrow to belong
        // to and must not stay.
        _controls.DestroyNow();
        FinishLoading();
        Assert.Null(EffectControl.GetEffectObj("EModel_Guide"));
    }

    [Theory]
    [InlineData(10, 0, 0)]
    [InlineData(0, 10, 90)]
    [InlineData(-10, 0, 180)]
    [InlineData(0, -10, 270)]
    public void ArrowsInWindowsPointRelativeToTheCamera(float x, float z, float degrees)
    {
        // The camera is tilted by 45 degrees but not turned, so +X points right and +Z up in the
        // window. The tilt must not change these directions.
        MainCamera.Node.EulerAngles = new(45, 0, 0);
        var arrow = new Node("arrow");
        new DirectionArrowForUI(MainCamera, new Node("target") { Position = new(x, 0, z) }, _controls, arrow).CaculateDirection();
        var (sine, cosine) = MathF.SinCos(float.DegreesToRadians(degrees));
        Assert.Equal(0, Vector3.Distance(new(cosine, sine, 0), arrow.Right), 0.001f);
    }

    private static QingGongConfigTpl Flight(string id, string times, int isAuto = 1) =>
        new() { Id = id, IsAuto = isAuto, TimeList = times, StartPos = "0,0,0", EndPos = "9,0,0" };

    private QinggongShowControl StartFlight(string id)
    {
        _role.Get<FirstBattle>().InitQGShow();
        var flight = Instance.Get<QinggongShowControl>()!;
        flight.SetDatas(id, QinggongShowControl.QingGongMode.None);
        flight.Showtime(() => _endCount++);
        return flight;
    }
}
