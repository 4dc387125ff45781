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
/// Moves the player's role and reports it to the server; a component of the role's node. This file steers the role; the others hold the
/// keys, the reports, the automatic walks and the sounds.
/// </summary>
public partial class RoleControl : Component
{
    public enum ControlMode
    {
        None = 0,
        Joy = 1,

        /// <summary>Keys.</summary>
        Input = 2,

        /// <summary>The role moves without input, as in some leaps.</summary>
        Auto = 3,
    }

    /// <summary>How far ahead of the steered role its destination is, in metres.</summary>
    private const float MoveLength = 1;

    /// <summary>The part of a turn that the role makes in each step during the leaps after a sprint.</summary>
    private const float TurnShareAfterSprint = 0.08f;

    /// <summary>After the player has steered for this many fixed steps, the role tries to mount.</summary>
    private const int StepsBeforeMounting = 100;

    private Joystick? _joystick;
    private Vector3 _direction;
    private int _steeredSteps;
    private bool _isForced;
    private bool _isSteered;

    /// <summary>What controlled the role in the last step.</summary>
    public ControlMode controlMode { get; private set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <summary>Sets the direction in which the role moves without input, until the player steers again.</summary>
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
            HandleKeys(role);
        var input = ReadInput(role);
        if (controlMode == ControlMode.None)
            HandleNoInput(role, unit);
        else
            Steer(role, unit, input);
        PlayMovementSounds(role, unit);
    }

    /// <summary>The wanted direction on the screen: x to the right, y away from the camera.</summary>
    private Vector2 ReadInput(CRoleObject role)
    {
        if (_joystick == null)
            _joystick = Joystick.Find("stick");
        var stick = _joystick.OrNull()?.Axes ?? Vector2.Zero;

        // No keys during a dialogue, nor behind a page that hides the world.
        var keys = UIManager.IsContainCloseCameraPanel() || UIManager.HasPanel<TaskDialoguePanel>() ? Vector2.Zero : KeyAxes;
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

    private void Steer(CRoleObject role, DynamicUnit unit, Vector2 input)
    {
        _isSteered |= !role.IsPlaySkill;
        if (mbAutoMove)
            BreakAutoMove();
        role.BreakFollowConvoy();
        FindRoadTool.BreakAutoMove();
        HangUpManager.ArtificialSleep();

        ChooseDirection(unit, input);
        var next = unit.TryMove(unit.position + _direction * MoveLength, out _, out unit.isFaceToWall, doneAvoid: true, isAttacked: false);
        if (!MathUtils.Distance2DLessEqual(next, unit.position, 0.03f))
        {
            Report(role, unit);
            unit.Move(next, role.mfMoveSpeed, bPlayMove: true, bRot: true);
            if (controlMode != ControlMode.Auto && !unit.underwater && !role.IsInAir)
                MountAfterSteering(role);
        }
        else if (!unit.moving && unit.yMoveControl?.CheckQingGonging() != true)
        {
            unit.SetRotation(Quaternion.Slerp(unit.rotation, Angles.LookAlong(_direction), unit.lerpRotation));
        }
        else if (controlMode == ControlMode.Auto && unit.yMoveControl?.curQinggongStage == QinggongStage.AutoJump)
        {
            // Between a fence and a wall the role would leap on the spot forever.
            ForceChangeMoveDir(-_direction);
        }
    }

    private void ChooseDirection(DynamicUnit unit, Vector2 input)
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
        _direction = Vector3.Normalize(right * input.X + ahead * input.Y);
        if (unit.yMoveControl is { } leaps && leaps.CheckQingGonging() && leaps.CheckInSpecQinggong())
            _direction = Vector3.Normalize(Vector3.Lerp(Node.Forward, _direction, TurnShareAfterSprint));
    }

    private void MountAfterSteering(CRoleObject role)
    {
        if (++_steeredSteps < StepsBeforeMounting)
            return;
        _steeredSteps = 0;
        role.Get<Mounts>().UpMount();
    }

    /// <summary>Without input, continues an automatic walk or ends the last move.</summary>
    private void HandleNoInput(CRoleObject role, DynamicUnit unit)
    {
        if (mbAutoMove || FindRoadTool.isSynServerPos)
        {
            ContinueWalk(role, unit);
            return;
        }

        if (_isSteered && role.RoleJoyControl)
        {
            unit.Stop();
            if (unit.yMoveControl?.CheckQingGonging() != true)
                ReportStop();
        }
        _isSteered = false;
        _steeredSteps = 0;
        ResetSection();
    }
}
