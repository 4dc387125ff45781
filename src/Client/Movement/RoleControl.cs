using System.Numerics;
using Orrin.Client.Features;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Quests.Talk;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement;

/// <summary>
/// Steers the player's role and tells the server; sits on the role's node. This file holds how joystick and keys lead it; those beside it
/// hold what the server hears, walks to a place, the other keys, and the sounds.
/// </summary>
public partial class RoleControl : Component
{
    public enum ControlMode
    {
        None = 0,
        Joy = 1,

        /// <summary>Keys.</summary>
        Input = 2,

        /// <summary>The role goes ahead by itself, as in some leaps.</summary>
        Auto = 3,
    }

    /// <summary>The length of a move that is renewed in every step.</summary>
    private const float MoveAhead = 1;

    /// <summary>How much of the way to its new direction the role turns in a step while it flies.</summary>
    private const float FlightTurn = 0.08f;

    /// <summary>The role offers to ride after so many steps.</summary>
    private const int StepsOnFoot = 100;

    private Joystick? _joystick;
    private Vector3 _direction;
    private int _stepsOnFoot;
    private bool _isForced;
    private bool _isSteered;

    /// <summary>What led the role in the last step.</summary>
    public ControlMode controlMode { get; private set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <summary>Turns the role into a direction until the player steers again.</summary>
    public void ForceChangeMoveDir(Vector3 dir)
    {
        _direction = dir;
        _isForced = true;
    }

    protected override void OnFixedStep()
    {
        if (Role is not { mDynamicUnit: { } unit } role)
            return;
        if (role.Dead)
        {
            if (unit.moving)
                unit.Stop();
            return;
        }

        if (!SequenceControl.isTotlePlaying)
            TakeKeys(role);
        var wish = ReadWish(role);
        if (controlMode == ControlMode.None)
            Rest(role, unit);
        else
            Steer(role, unit, wish);
        MakeSounds(role, unit);
    }

    /// <summary>Where the player wants to go, as he sees it: x to the right, y away from him.</summary>
    private Vector2 ReadWish(CRoleObject role)
    {
        if (_joystick == null)
            _joystick = Joystick.Find("stick");
        var stick = _joystick.OrNull()?.Axes ?? Vector2.Zero;

        // In a talk he stays with whom he talks to, and behind a full page he doesn't see where he goes.
        var keys = UIManager.IsContainCloseCameraPanel() || UIManager.HasPanel<TaskDialoguePanel>() ? Vector2.Zero : Pull;
        bool isFree = (stick != Vector2.Zero || keys != Vector2.Zero) && role.CheckRoleJoyControl();
        controlMode = isFree ? stick != Vector2.Zero ? ControlMode.Joy : ControlMode.Input
            : role.autoControl ? ControlMode.Auto
            : ControlMode.None;
        return controlMode switch
        {
            ControlMode.Joy => stick,
            ControlMode.Input => keys,
            _ => Vector2.Zero,
        };
    }

    private void Steer(CRoleObject role, DynamicUnit unit, Vector2 wish)
    {
        _isSteered |= !role.IsPlaySkill;
        if (mbAutoMove)
            BreakAutoMove();
        role.BreakFollowConvoy();
        FindRoadTool.BreakAutoMove();
        HangUpManager.ArtificialSleep();

        ChooseDirection(unit, wish);
        var next = unit.TryMove(unit.position + _direction * MoveAhead, out _, out unit.isFaceToWall, doneAvoid: true, isAttacked: false);
        if (!MathUtils.Distance2DLessEqual(next, unit.position, 0.03f))
        {
            Report(role, unit);
            unit.Move(next, role.mfMoveSpeed, bPlayMove: true, bRot: true);
            if (controlMode != ControlMode.Auto && !unit.underwater && !role.IsInAir)
                GetTired(role);
        }
        else if (!unit.moving && unit.yMoveControl?.CheckQingGonging() != true)
        {
            unit.SetRotation(Quaternion.Slerp(unit.rotation, Angles.LookAlong(_direction), unit.lerpRotation));
        }
        else if (controlMode == ControlMode.Auto && unit.yMoveControl?.curQinggongStage == QinggongStage.AutoJump)
        {
            // Between a fence and a wall he would leap on the spot for ever.
            ForceChangeMoveDir(-_direction);
        }
    }

    private void ChooseDirection(DynamicUnit unit, Vector2 wish)
    {
        if (controlMode == ControlMode.Auto)
        {
            if (!_isForced)
                _direction = MathUtils.ComputerDirection(Node.Forward, Vector3.Zero);
            return;
        }

        _isForced = false;
        var right = Follower?.Node.Right ?? Vector3.UnitX;
        var ahead = Vector3.Cross(right, Vector3.UnitY);
        _direction = Vector3.Normalize(right * wish.X + ahead * wish.Y);
        if (unit.yMoveControl is { } leaps && leaps.CheckQingGonging() && leaps.CheckInSpecQinggong())
            _direction = Vector3.Normalize(Vector3.Lerp(Node.Forward, _direction, FlightTurn));
    }

    /// <summary>After a long way on foot the role gets on its mount, unless the player has sent it away.</summary>
    private void GetTired(CRoleObject role)
    {
        if (++_stepsOnFoot < StepsOnFoot)
            return;
        _stepsOnFoot = 0;
        role.Get<Mounts>().UpMount();
    }

    /// <summary>Nobody steers: what remains is to end the last move, or to tell how a walk to a place goes on.</summary>
    private void Rest(CRoleObject role, DynamicUnit unit)
    {
        if (mbAutoMove || FindRoadTool.isSynServerPos)
        {
            KeepWalking(role, unit);
            return;
        }

        if (_isSteered && role.RoleJoyControl)
        {
            unit.Stop();
            if (unit.yMoveControl?.CheckQingGonging() != true)
                ReportStop();
        }
        _isSteered = false;
        _stepsOnFoot = 0;
        ForgetReport();
    }
}
