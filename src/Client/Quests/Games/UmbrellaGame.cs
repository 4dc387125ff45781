/*
 * Turns the front picture from 180 degrees back to upright. Pointer drags and held keys both end
 * in Turn, which counts down one remaining angle and ignores input until the opening animation has
 * finished. Within 8 degrees of upright it locks the controls, finishes the turn by itself and
 * then wins.
 */
using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Quests.Games;

/// <summary>
/// The middle of a painted umbrella is upside down. The player turns it back with counterclockwise circles or with the movement keys.
/// </summary>
[Layout("TaskGamePanel/Umbrella")]
public sealed class UmbrellaGame : TaskGame
{
    private const float StartAngle = 180;
    private const float SnapAngle = 8;
    private const double TurnSeconds = 0.5;

    /// <summary>Degrees per unit that the pointer moves around the centre.</summary>
    private const float DragSpeed = 0.12f;

    /// <summary>Degrees per second for the keys.</summary>
    private const float KeySpeed = 60;

    private float _remainingAngle = StartAngle;
    private bool _canControl;
    private Vector2 _lastPosition;

    private Area Front => Need("UmbrellaFront").Area!;

    public override void OnPointerDown(PointerEvent pointer) => _lastPosition = PositionOf(pointer);

    public override void OnDrag(PointerEvent pointer)
    {
        var position = PositionOf(pointer);
        // The cross product divided by the last radius gives the movement around the centre,
        // positive for counterclockwise. From (100, 0) to (100, 10) it is 1000 / 100 = 10 units,
        // which turns 1.2 degrees. The minimum of 1 avoids dividing by zero at the centre.
        float distance = ((_lastPosition.X * position.Y) - (_lastPosition.Y * position.X)) / Math.Max(1, _lastPosition.Length());
        _lastPosition = position;
        Turn(distance * DragSpeed);
    }

    protected override void OnFrame()
    {
        if (RoleControl.KeyAxes != Vector2.Zero)
            Turn(KeySpeed * (float)World.Clock.FrameTime);
    }

    private void Turn(float degrees)
    {
        // Clockwise drags give negative degrees and are dropped, so progress is never lost.
        if (!_canControl || degrees <= 0)
            return;
        _remainingAngle -= degrees;
        if (_remainingAngle > SnapAngle)
        {
            Front.Node.LocalEulerAngles = new(0, 0, -_remainingAngle);
            return;
        }

        // Locked first, so that further input can't disturb the closing animation, whose end calls
        // Win.
        _canControl = false;
        Need("Tip").Active = false;
        Front.Node.TweenRotation(Vector3.Zero, TurnSeconds).OnEnd(Win);
    }

    protected override void OnOpen(params object?[] args)
    {
        BindImage(Need<Image>("UmbrellaFront"), ResourceDefine.UITexPath + "SmallGame/Umbrella_02");
        BindImage(Need<Image>("UmbrellaBG"), ResourceDefine.UITexPath + "SmallGame/Umbrella_01");
        Front.Node.TweenRotation(new(0, 0, -StartAngle), TurnSeconds).WithDelay(1).OnEnd(() =>
        {
            Need("Tip").Active = true;
            _canControl = true;
        });
    }

    protected override void OnClose() => DestoryImageMaterial();

    private Vector2 PositionOf(PointerEvent pointer) => Node.Area!.ToLocal(pointer.Position) - Node.Area.Rect.Centre;
}
