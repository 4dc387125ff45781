using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>How a body goes to a point, and how it turns. Its node follows at the next step.</summary>
public partial class DynamicUnit
{
    /// <summary>Shorter pushes and dodges are left out.</summary>
    private const float ShortestPush = 0.5f;

    private const float Arrival = 0.1f;
    private const float ResumeDelay = 0.5f;

    /// <summary>A mount leans towards the ground so far ahead.</summary>
    private const float SlopeProbe = 5;

    /// <summary>Rings lie on the waves.</summary>
    private const float RippleLift = 0.04f;

    private Vector3 _start;
    private float _distance;
    private bool _showsWalk;

    /// <summary>To where it turns while it moves.</summary>
    private Quaternion _heading = Quaternion.Identity;
    private int _stepsInWater;

    /// <summary>Tells the owner to play the walk, or to end it. Called in every step of a move.</summary>
    public Action<bool>? moveListener;

    /// <summary>A straight move is on.</summary>
    public bool moving { get; private set; }

    /// <summary>Of the move that is on.</summary>
    public float speed;

    public Vector3 target;

    /// <summary>The direction of the move on the ground.</summary>
    public Vector3 normalStep { get; private set; }

    /// <summary>How much of the way to its new direction it turns in a step.</summary>
    public float lerpRotation = 0.1f;

    /// <summary>Turns to where it goes.</summary>
    public bool bExecuteRot = true;

    public bool startMove => moving;

    public bool endMove => !moving;

    /// <summary>Goes straight to a point.</summary>
    /// <param name="bPlayMove">Shows the walk.</param>
    /// <param name="bRot">Turns to where it goes.</param>
    public void Move(Vector3 target, float speed, bool bPlayMove, bool bRot)
    {
        if (scene is null)
        {
            LogSystem.Log("Dynamic Unit: Destroyed");
            return;
        }

        this.target = target;
        this.speed = speed;
        _start = position;
        _distance = MathUtils.Distance2D(position, target);
        _showsWalk = bPlayMove;
        normalStep = MathUtils.ComputerDirection(target, position);
        moving = true;
        bExecuteRot = bRot;
        if (bRot)
            _heading = normalStep == Vector3.Zero ? rotation : Angles.LookAlong(normalStep);
        moveListener?.Invoke(bPlayMove);
    }

    /// <summary>Ends a move and a path.</summary>
    public void Stop()
    {
        moving = false;
        target = position;
        ForgetPath();
        moveListener?.Invoke(false);
    }

    /// <summary>Is pushed or led to a point by the server or a blow, as far as nothing stands in the way.</summary>
    public void MoveToPos(Vector3 pos, float tSpeed)
    {
        var end = TryMove(pos with { Y = position.Y }, out _, out _, doneAvoid: false, isAttacked: true);
        if (!MathUtils.Distance2DLessEqual(end, position, ShortestPush))
            Move(end, tSpeed, bPlayMove: false, bRot: false);
    }

    /// <summary>Dodges forward or, with a distance below 0, back.</summary>
    public void MoveToPos(float dist, float tSpeed, bool dodge) =>
        MoveAndTell(position + Vector3.Transform(Vector3.UnitZ, ins.OrNull()?.Rotation ?? rotation) * dist, tSpeed,
            FastMotionType.MISS_SKILL_MODE, dist >= 0);

    /// <summary>Stops, and goes on to a point half a second later.</summary>
    public void MoveToPosByPos(Vector3 pos)
    {
        Stop();
        TimerManager.AddDelayTimer("DelayToMoveToPos", ResumeDelay,
            _ => MoveAndTell(pos, speed, FastMotionType.NONE_MOTION_MODE, turns: true));
    }

    /// <summary>Stands at a place where the server has put it.</summary>
    /// <param name="orient">In radians.</param>
    public void OnLocation(Vector3 target, float orient)
    {
        if (scene is null)
            return;
        this.target = target;
        position = target with { Y = position.Y };
        // At once: a flight may hold him already, and he would hover there or lie below the ground.
        if (yMoveControl is { moveStage: YMoveStage.Normal })
            position.Y = GroundAt(position);
        RotaionY(orient, immediately: false);
    }

    /// <summary>Leans with the slope. At once: stands upright again, as after a ride.</summary>
    public void UpdateRotationX(bool immediately)
    {
        if (immediately)
        {
            rotation = Upright(rotation);
            _heading = moving ? Upright(_heading) : rotation;
            if (ins != null)
                ins.Rotation = rotation;
            return;
        }

        if (!isRideMount || !moving || !bExecuteRot || ins == null)
            return;
        var ahead = position + normalStep * SlopeProbe;
        var way = Vector3.Normalize(ahead with { Y = GroundAt(ahead) } - position);
        if (MathF.Abs(Vector3.Dot(ins.Forward, way)) >= 0.8f)
            _heading = Angles.LookAlong(way);
    }

    /// <summary>Moves the body. In every fixed step.</summary>
    public void MoveEngine()
    {
        PlaceNode();
        if (moving)
            Advance();
        if (yMoveControl is not null)
            position = yMoveControl.MineFixedUpdate(position);
    }

    private static Quaternion Upright(Quaternion rotation) => Angles.FromEuler(Angles.ToEuler(rotation) with { X = 0, Z = 0 });

    private void PlaceNode()
    {
        // Also before it is seen, or it would appear below the bridge over which it goes.
        if (!canQinggong && (ins == null ? moving : !MathUtils.Distance2DLessEqual(ins.Position, position, 0.01f)))
            position.Y = GroundAt(position);
        if (ins == null)
            return;
        bool swam = underwater;
        // Who was carried out of the water stands, and doesn't swim on until his next step.
        if (canSwim && OnWater() != swam && !moving)
            moveListener?.Invoke(false);
        UpdateRipple();
        UpdateRotationX(immediately: false);
        // Everything that hangs on a body hears of what is written, and most bodies stand still.
        if (ins.Position != position)
            ins.Position = position;
        if (ins.Rotation != rotation)
            ins.Rotation = rotation;
    }

    private void UpdateRipple()
    {
        if (!genRipple || !underwater || ++_stepsInWater % genRippleDelayTick != 0 || yMoveControl?.CheckQingGonging() == true)
            return;
        if (WaterScript.Surface is { } surface)
            Ripple.CreateRippleGameObject(position with { Y = surface + RippleLift });
    }

    /// <summary>One step of a move.</summary>
    private void Advance()
    {
        moveListener?.Invoke(_showsWalk);
        if (bExecuteRot)
            rotation = Quaternion.Slerp(rotation, _heading, lerpRotation);

        var step = normalStep * ((float)Clock.StepLength * speed);
        float left = _distance - MathUtils.Distance2D(_start, position);
        if (_path == PathState.Followed)
        {
            if (left < Arrival + (Paths.Count == 0 ? Math.Max(pathFindOffset, 0) : 0))
                ReachPathPoint();
            else
                position += step;
        }
        else if (left < Arrival)
        {
            position = target with { Y = position.Y };
            Stop();
        }
        else if (!dontComputeCollision && !CanGo(position + step, out _))
        {
            Stop();
        }
        else
        {
            position += step;
        }
    }

    /// <summary>Goes as far as it can, and reports that as a move of the player's role.</summary>
    private void MoveAndTell(Vector3 pos, float speed, FastMotionType type, bool turns)
    {
        var end = TryMove(pos with { Y = position.Y }, out _, out _, doneAvoid: false, isAttacked: false);
        if (MathUtils.Distance2DLessEqual(end, position, ShortestPush))
            return;
        GameCommand.RequstMove(1, position.X, position.Z, end.X, end.Z, position.Y, speed, type);
        Move(end, speed, bPlayMove: false, turns);
    }

    private float GroundAt(Vector3 place) => scene?.SampleHeight(place, out _, CanMoveHeight, interpolation: true) ?? place.Y;
}
