/*
 * Checks how FirstPersonCameraControl turns, tilts and zooms around its target, by touch, by mouse
 * and on its own. The constructor sets up a free view with a distance of 10, a tilt of 20 and a
 * rotation of 0, and the tests measure against these. Touch and Drag feed input to the world and
 * step it so that the camera can react. View setting, scene and lock target are static, so they
 * are set anew by the constructor or put back by the test that changes them.
 */
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Presentation;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene.Walking;
using Orrin.Client.Tables;
using Orrin.Client.Tests.Ui;
using Orrin.Engine;
using Orrin.Engine.Drawing;
using Orrin.Engine.Input;
using Orrin.Engine.Platform;
using GameLayer = Orrin.Client.Scene.GameLayer;
using GameScene = Orrin.Client.Scene.GameScene;

namespace Orrin.Client.Tests.Movement;

public sealed class CameraTests : PanelFixture
{
    private static readonly Vector2 s_pressPosition = new(560, 320);

    private readonly FirstPersonCameraControl _camera;
    private readonly Hand _hand;

    public CameraTests()
    {
        TemplateManager.Init(null);
        FinishLoading();
        SystemSetting.LoadDefaultConfig();
        // Set after LoadDefaultConfig, so that the defaults can't replace the free view.
        SystemSetting.CameraView = EnumView.Free;
        _hand = new(World);
        _camera = MainCamera.Node.AddComponent<FirstPersonCameraControl>();
        _camera.target = new Node("role");
        _camera.SetCameraOffSet("0,3,-10", "20,0,0");
    }

    /// <summary>
    /// A small share of sideways movement is ignored: 10 by 1 only turns and 1 by 10 only tilts,
    /// while a diagonal movement does both.
    /// </summary>
    [Theory]
    [InlineData(10, 1, true, false)]
    [InlineData(1, 10, false, true)]
    [InlineData(10, 10, true, true)]
    public void AFingerTurnsOrTiltsTheCameraByItsDirection(float x, float y, bool turns, bool tilts)
    {
        Touch(InputKind.TouchDown, 1, s_pressPosition);
        for (int i = 1; i <= 5; i++)
            Touch(InputKind.TouchMove, 1, s_pressPosition + (new Vector2(x, y) * i));
        Assert.Equal((turns, tilts), (_camera.Rotation > 0, _camera.Tilt < 20));
    }

    [Fact]
    public void SpreadingTwoFingersZoomsInWithoutTurning()
    {
        Touch(InputKind.TouchDown, 1, s_pressPosition);
        Touch(InputKind.TouchDown, 2, s_pressPosition + new Vector2(20, 0));
        // The gap grows from 20 to 80 while only the second finger moves. The same movement by a
        // single finger would turn the camera.
        for (int i = 2; i <= 4; i++)
            Touch(InputKind.TouchMove, 2, s_pressPosition + new Vector2(20 * i, 0));
        Assert.Equal((true, 0), (_camera.Distance < 10, _camera.Rotation));
    }

    [Fact]
    public void TheSubjectFollowsTheTarget()
    {
        _camera.target!.Position = new(30, 2, 40);
        Wait(0.1);
        Assert.Equal(_camera.target.Position, MainCamera.Subject);
    }

    [Fact]
    public void MovingTheMouseBeforeAPressDoesNotTurn()
    {
        // The mouse jumps to the press position before the button goes down and then stays there,
        // so neither angle may change.
        Drag(Vector2.Zero);
        Assert.Equal((0, 20), (_camera.Rotation, _camera.Tilt));
    }

    [Fact]
    public void TheFixedViewCannotZoomOrTilt()
    {
        SystemSetting.CameraView = EnumView.Fixed;
        // Gives the fixed view time to set its own distance and tilt before they are recorded.
        Wait(0.1);
        var before = (_camera.Distance, _camera.Tilt);
        _hand.TurnWheel(3);
        Drag(new(20, 20));
        Assert.Equal(before, (_camera.Distance, _camera.Tilt));
        Assert.True(_camera.Rotation > 0);
    }

    [Fact]
    public void ComesCloserAndTurnsInFightsUntilThePlayerTurnsIt()
    {
        var role = SampleRole.Enter();
        role.fightState = 1;
        var enemy = SampleServer.AddNpc("MonsterNpc", "bandit", default);
        _camera.target!.Position = new(-4, 0, 0);
        SkillControl.FindLockTarget(role, enemy, usePriority: false);
        Wait(3);
        // Seen from the role, the enemy at the origin lies along +X, which is a rotation of 90.
        // The camera turns toward it but stops short.
        Assert.InRange(_camera.Rotation, 45, 80);
        float fightDistance = Vector3.Distance(_camera.View.Position, _camera.target.Position);
        Assert.True(fightDistance < 9);
        Drag(new(-40, 0));
        float chosenRotation = _camera.Rotation;
        Wait(1);
        Assert.Equal(chosenRotation, _camera.Rotation);

        role.fightState = 0;
        Wait(3);
        // Distance keeps its value of 10 through the fight. Only the actual position came closer,
        // and it has to move out again.
        Assert.Equal((10, true), (_camera.Distance, Vector3.Distance(_camera.View.Position, _camera.target!.Position) > fightDistance + 1));
        SkillControl.CancelLockTarget();
        SampleRole.Leave();
    }

    [Fact]
    public void ZoomsInBelowTheLowestTiltAndBackOutFirst()
    {
        // A drag by 400 reaches the lowest tilt, and what is left of it zooms in. On the way back
        // the first 20 only zoom out, and the tilt rises again after the distance is restored.
        Drag(new(0, 40));
        var (lowestTilt, closeDistance) = (_camera.Tilt, _camera.Distance);
        Assert.True(closeDistance < 10);
        Drag(new(0, -2));
        Assert.Equal((lowestTilt, true), (_camera.Tilt, _camera.Distance > closeDistance));
        Drag(new(0, -60));
        Assert.True(_camera.Distance >= 10 && _camera.Tilt > lowestTilt);
    }

    [Fact]
    public void TurnsBehindAWalkingTargetUntilThePlayerTurnsIt()
    {
        _camera.target!.EulerAngles = new(0, 270, 0);
        _camera.bEnableRotateFollow = true;
        // Following starts after a pause of between 1.5 and 2.5 seconds. From 0 to 270 it is 90
        // degrees down through 359, but 270 degrees the other way.
        Wait(1.5);
        Assert.Equal(0, _camera.Rotation);
        Wait(1);
        Assert.InRange(_camera.Node.EulerAngles.Y, 271, 359); // the shorter direction
        Drag(new(5, 0));
        Assert.False(_camera.bEnableRotateFollow);
    }

    [Fact]
    public void AnInterruptedZoomEffectRestoresTheFieldOfView()
    {
        _camera.ViewField = 50;
        _camera.AutoZoomInAndZoomOutCamera(1, 60, 0.5f, 20, 0);
        Wait(0.5);
        Assert.True(MainCamera.FieldOfView > 55);
        _camera.mbInterruption = true;
        Wait(0.7);
        Assert.Equal(50, MainCamera.FieldOfView);
    }

    [Fact]
    public void KeepsTheRoleInViewInFrontOfAHill()
    {
        float before = AngleBelowCenter();
        // The ground rises toward the lower rows: 0 from row 39 on, 9 at row 30 and 39 at row 0.
        GameScene.mainScene = new GameScene(false)
        {
            terrainWalkableData = TerrainWalkableData.Build(80, 80, 1,
                static (_, row, _) => TerrainWalkableData.CombineData(0, Math.Max(0, 39 - row), 100)),
        };
        Wait(1);
        Assert.True(_camera.View.Position.Y > 8);
        Assert.InRange(AngleBelowCenter(), 0, before);
        GameScene.mainScene = null;

        // In degrees.
        float AngleBelowCenter()
        {
            // In the camera's own axes the angle is 0 for a target in the middle of the view and
            // positive for one below it.
            var direction = Vector3.Transform(_camera.target!.Position - _camera.View.Position, Quaternion.Inverse(_camera.View.Rotation));
            return MathF.Atan2(-direction.Y, direction.Z) * 180 / MathF.PI;
        }
    }

    [Fact]
    public void PresentsANodeFromWhereNothingHidesIt()
    {
        var star = new Node("star");
        var openPosition = Show();
        // The star is at the origin, so half of the camera's position puts the post midway between
        // the two, where it blocks the first view.
        var post = new Node("post") { Layer = GameLayer.Layer_Builder, Position = openPosition / 2, LocalScale = new(0.3f, 9, 0.3f) }
            .AddComponent<MeshRenderer>();
        post.Mesh = MeshShapes.Cube;
        Assert.True(Vector3.Distance(openPosition, Show()) > 3);

        Vector3 Show()
        {
            _camera.Present(star);
            Wait(2);
            var cameraPosition = _camera.View.Position;
            _camera.Present(null);
            Wait(2);
            return cameraPosition;
        }
    }

    private void Touch(InputKind kind, long finger, Vector2 position)
    {
        World.Input.Add(new(kind) { Finger = finger, Position = position });
        World.Step(Clock.StepLength);
    }

    /// <summary>Drags by ten times this offset with the right button.</summary>
    private void Drag(Vector2 offset)
    {
        _hand.MoveTo(s_pressPosition);
        _hand.Press(button: 1);
        Wait(0.1);
        for (int i = 0; i < 10; i++)
        {
            _hand.MoveBy(offset.X, offset.Y);
            World.Step(Clock.StepLength);
        }
        Wait(0.1);
        _hand.Release(1);
        Wait(0.1);
    }
}
