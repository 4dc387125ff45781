using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Resources;
using Orrin.Engine.Tweens;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Quests.Games;

/// <summary>
/// The middle of a painted umbrella is turned the wrong way. Circles against the clock put it right, and so do the keys for walking.
/// </summary>
[Layout("TaskGamePanel/Umbrella")]
public sealed class UmbrellaGame : TaskGame
{
    private const float HalfTurn = 180;
    private const float Near = 8;
    private const double Turning = 0.5;

    /// <summary>Degrees for each unit that the pointer moves around the middle.</summary>
    private const float Speed = 0.12f;

    /// <summary>Degrees that the keys turn it in a second.</summary>
    private const float Pace = 60;

    private float _left = HalfTurn;
    private bool _canControl;
    private Vector2 _last;

    private Area Front => Need("UmbrellaFront").Area!;

    public override void OnPointerDown(PointerEvent pointer) => _last = PlaceOf(pointer);

    public override void OnDrag(PointerEvent pointer)
    {
        var place = PlaceOf(pointer);
        float way = ((_last.X * place.Y) - (_last.Y * place.X)) / Math.Max(1, _last.Length());
        _last = place;
        Turn(way * Speed);
    }

    protected override void OnFrame()
    {
        if (RoleControl.KeyAxes != Vector2.Zero)
            Turn(Pace * (float)World.Clock.FrameTime);
    }

    private void Turn(float degrees)
    {
        if (!_canControl || degrees <= 0)
            return;
        _left -= degrees;
        if (_left > Near)
        {
            Front.Node.LocalEulerAngles = new(0, 0, -_left);
            return;
        }

        _canControl = false;
        Need("Tip").Active = false;
        Front.Node.TweenRotation(Vector3.Zero, Turning).OnEnd(Win);
    }

    protected override void OnOpen(params object?[] args)
    {
        BindImage(Need<Image>("UmbrellaFront"), ResourceDefine.UITexPath + "SmallGame/Umbrella_02");
        BindImage(Need<Image>("UmbrellaBG"), ResourceDefine.UITexPath + "SmallGame/Umbrella_01");
        Front.Node.TweenRotation(new(0, 0, -HalfTurn), Turning).WithDelay(1).OnEnd(() =>
        {
            Need("Tip").Active = true;
            _canControl = true;
        });
    }

    protected override void OnClose() => DestoryImageMaterial();

    private Vector2 PlaceOf(PointerEvent pointer) => Node.Area!.ToLocal(pointer.Position) - Node.Area.Rect.Centre;
}
