using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>Moving to a point, and turning. The unit's node follows in the next step.</summary>
public partial class DynamicUnit
{
    /// <summary>Shorter pushes, dodges and scripted moves are ignored.</summary>
    private const float MinPushDistance = 0.5f;

    private const float ArrivalDistance = 0.1f;
    private const float ResumeSeconds = 0.5f;

    /// <summary>A mount leans towards the ground at this distance ahead.</summary>
    private const float SlopeLookahead = 5;

    /// <summary>Above the water's surface, so that waves don't hide the rings.</summary>
    private const float RippleHeight = 0.04f;

    private Vector3 _start;
    private float _distance;
    private bool _playsWalk;

    /// <summary>The rotation towards which it turns while it moves.</summary>
    private Quaternion _heading = Quaternion.Identity;
    private int _stepsInWater;

    /// <summary>
    /// Called in every step of a move, and whenever else the owner may have to change the animation. The argument says whether to play the
    /// walk animation.
    /// </summary>
    public Action<bool>? moveListener;

    /// <summary>Whether it is moving, straight to a point or along a path.</summary>
    public bool moving { get; private set; }

    /// <summary>The distance per second. It stays set after a move.</summary>
    public float speed;

    public Vector3 target;

    /// <summary>The horizontal direction of the current move.</summary>
    public Vector3 normalStep { get; private set; }

    /// <summary>The part of the remaining turn that it makes in each step.</summary>
    public float lerpRotation = 0.1f;

    /// <summary>Turns in the direction of the move.</summary>
    public bool bExecuteRot = true;

    public bool startMove => moving;

    public bool endMove => !moving;

    /// <summary>Moves straight to a point.</summary>
    /// <param name="bPlayMove">Plays the walk animation.</param>
    /// <param name="bRot">Turns in the direction of the move.</param>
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
        _playsWalk = bPlayMove;
        normalStep = MathUtils.ComputerDirection(target, position);
        moving = true;
        bExecuteRot = bRot;
        if (bRot)
            _heading = normalStep == Vector3.Zero ? rotation : Angles.LookAlong(normalStep);
        moveListener?.Invoke(bPlayMove);
    }

    /// <summary>Ends the current move and path.</summary>
    public void Stop()
    {
        ClearPath();
        EndMove();
    }

    /// <summary>Moves the unit towards a point, up to the first obstacle.</summary>
    public void MoveToPos(Vector3 pos, float tSpeed)
    {
        var end = TryMove(pos with { Y = position.Y }, out _, out _, doneAvoid: false, isAttacked: true);
        if (!MathUtils.Distance2DLessEqual(end, position, MinPushDistance))
            Move(end, tSpeed, bPlayMove: false, bRot: false);
    }

    /// <summary>Moves the player's role forward or, with a negative distance, back.</summary>
    public void MoveToPos(float dist, float tSpeed, bool dodge) =>
        MoveAndReport(position + Vector3.Transform(Vector3.UnitZ, ins.OrNull()?.Rotation ?? rotation) * dist, tSpeed,
            FastMotionType.MISS_SKILL_MODE, dist >= 0);

    /// <summary>Stops, and moves on to a point half a second later.</summary>
    public void MoveToPosByPos(Vector3 pos)
    {
        Stop();
        TimerManager.AddDelayTimer("DelayToMoveToPos", ResumeSeconds,
            _ => MoveAndReport(pos, speed, FastMotionType.NONE_MOTION_MODE, faceDirection: true));
    }

    /// <summary>Puts the unit at a position that the server has given.</summary>
    /// <param name="orient">In radians.</param>
    public void OnLocation(Vector3 target, float orient)
    {
        if (scene is null)
            return;
        this.target = target;
        position = target with { Y = position.Y };
        // The height is set here and not in the next step: a flight that begins before would keep the wrong height.
        if (yMoveControl is { moveStage: YMoveStage.Normal })
            position.Y = GroundAt(position);
        RotaionY(orient, immediately: false);
    }

    /// <summary>Leans a mount with the slope. With <paramref name="immediately"/>, puts the unit upright again, as after a ride.</summary>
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
        var ahead = position + normalStep * SlopeLookahead;
        var slope = Vector3.Normalize(ahead with { Y = GroundAt(ahead) } - position);
        if (MathF.Abs(Vector3.Dot(ins.Forward, slope)) >= 0.8f)
            _heading = Angles.LookAlong(slope);
    }

    /// <summary>Moves the unit. Call it in every fixed step.</summary>
    public void MoveEngine()
    {
        UpdateNode();
        if (moving)
            MoveStep();
        if (yMoveControl is not null)
            position = yMoveControl.MineFixedUpdate(position);
    }

    private static Quaternion Upright(Quaternion rotation) => Angles.FromEuler(Angles.ToEuler(rotation) with { X = 0, Z = 0 });

    private void UpdateNode()
    {
        // Also before it is visible, or it would appear below the bridge that it crosses.
        if (!canQinggong && (ins == null ? moving : !MathUtils.Distance2DLessEqual(ins.Position, position, 0.01f)))
            position.Y = GroundAt(position);
        if (ins == null)
            return;
        bool wasUnderwater = underwater;
        // A unit that was moved out of the water must stop the swimming animation at once.
        if (canSwim && OnWater() != wasUnderwater && !moving)
            moveListener?.Invoke(false);
        UpdateRipple();
        UpdateRotationX(immediately: false);
        // Writing a transform notifies everything below the node, and most units stand still.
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
            Ripple.CreateRippleGameObject(position with { Y = surface + RippleHeight });
    }

    private void MoveStep()
    {
        moveListener?.Invoke(_playsWalk);
        if (bExecuteRot)
            rotation = Quaternion.Slerp(rotation, _heading, lerpRotation);

        var step = normalStep * ((float)Clock.StepLength * speed);
        float remaining = _distance - MathUtils.Distance2D(_start, position);
        if (_path == PathState.Following)
        {
            if (remaining < ArrivalDistance + (Paths.Count == 0 ? Math.Max(pathFindOffset, 0) : 0))
                OnPathPointReached();
            else
                position += step;
        }
        else if (remaining < ArrivalDistance)
        {
            position = target with { Y = position.Y };
            EndMove();
        }
        else if (!dontComputeCollision && !CanMoveTo(position + step, out _))
        {
            EndMove();
        }
        else
        {
            position += step;
        }
    }

    /// <summary>Ends the current move. A path that is being searched will still be followed.</summary>
    private void EndMove()
    {
        moving = false;
        target = position;
        moveListener?.Invoke(false);
    }

    /// <summary>Moves as far as possible, and reports that as a move of the player's role.</summary>
    private void MoveAndReport(Vector3 pos, float speed, FastMotionType type, bool faceDirection)
    {
        var end = TryMove(pos with { Y = position.Y }, out _, out _, doneAvoid: false, isAttacked: false);
        if (MathUtils.Distance2DLessEqual(end, position, MinPushDistance))
            return;
        GameCommand.RequstMove(1, position.X, position.Z, end.X, end.Z, position.Y, speed, type);
        Move(end, speed, bPlayMove: false, faceDirection);
    }

    private float GroundAt(Vector3 point) => scene?.SampleHeight(point, out _, CanMoveHeight, interpolation: true) ?? point.Y;
}
