using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement;

/// <summary>Automatic walks of the role. The player's input ends them.</summary>
public partial class RoleControl
{
    /// <summary>A role this near to its destination has arrived and doesn't set out, unless it is inside a wall.</summary>
    private const float ArrivalDistance = 1.4142135f;

    private Action? _onArrival;
    private float _stopDistance;
    private bool _hasReportedNoPath;

    /// <summary>Whether a walk of <see cref="AutoFindPath"/> is on.</summary>
    public bool mbAutoMove { get; private set; }

    /// <summary>The destination of that walk, or Config.Vector3NULL.</summary>
    public Vector3 mbAutoTargetPos { get; private set; } = Config.Vector3NULL;

    /// <summary>Ends a walk of <see cref="AutoFindPath"/>.</summary>
    public void BreakAutoMove()
    {
        Role?.ChangeFindRoadState(0);
        Role?.mDynamicUnit?.Stop();
        ReportStop();
        _isSteered = false;
        ClearWalk();
    }

    /// <summary>Walks to a position, or as near to it as the role can stand.</summary>
    /// <param name="bReSearchRoad">Searches again even if the role is already on its way there.</param>
    /// <param name="offset">How far before the destination the role stops.</param>
    public void AutoFindPath(Vector3 dest, Action? callbackFun, bool bReSearchRoad, float offset = 0)
    {
        if (Role is not { mDynamicUnit: { } unit } role || !CanWalk(role) || !bReSearchRoad && dest == mbAutoTargetPos)
            return;
        if (MathUtils.Distance2DLessEqual(Node.Position, dest, Math.Max(ArrivalDistance, offset))
            && GameScene.mapPath?.IsInsideWall(Node.Position) != true)
        {
            ClearWalk();
            callbackFun?.Invoke();
            return;
        }

        if (GameScene.mapPath is not { } pathfinder)
            return;
        (mbAutoMove, mbAutoTargetPos, _onArrival, _stopDistance) = (true, dest, callbackFun, offset);
        pathfinder.pathFindFaildBack = GiveUp;

        // The server may have put the target inside a fence: then the role stops beside it.
        var position = pathfinder.NearestFreePosition(dest, Node.Position);
        unit.pathFindOffset = offset - GameScene.FlatDistance(position, dest);
        unit.FindPathMove(position, role.mfMoveSpeed, continuWithInterr: true, delayTick: 30, sysInvoke: false);
        if (!pathfinder.pathFindResult)
            GiveUp();
        if (!mbAutoMove)
            return;
        unit.pathNextPointListener = ReportLeg;
        unit.pathInterruptedListener = _ => ReportStop();
        unit.pathEndListener = Arrive;
        role.ChangeFindRoadState(1);
    }

    /// <summary>Walks to a position that may lie in another scene.</summary>
    /// <param name="distance">The square of the distance that counts as arrived.</param>
    public void AutoFindCrossSencePath(string scenceID, Vector3 dest, float distance, Action? callbackFun) =>
        FindRoadTool.FindPath(scenceID, dest, MathF.Sqrt(distance), callbackFun, null, 0, false);

    /// <summary>
    /// Reports the progress of a walk. If a blow or a root effect has stopped it, it starts again as soon as the role is free.
    /// </summary>
    private void ContinueWalk(CRoleObject role, DynamicUnit unit)
    {
        if (unit.moving)
        {
            _direction = unit.normalStep;
            Report(role, unit);
        }
        else if (!unit.IsFindPath())
        {
            ResetSection();
            if (mbAutoMove && CanWalk(role))
                AutoFindPath(mbAutoTargetPos, _onArrival, bReSearchRoad: true, _stopDistance);
            else
                FindRoadTool.Resume();
        }
    }

    private static bool CanWalk(CRoleObject role) => !role.Dead && role.CanMove && role.JoyControl && !role.IsPlaySkill;

    private void GiveUp()
    {
        if (!mbAutoMove)
            return;
        BreakAutoMove();
        if (!_hasReportedNoPath)
            FindRoadTool.ShowNoPath();

        // Auto combat tries again and again, until another target appears or a gate opens: one notice is enough.
        _hasReportedNoPath = HangUpManager.Hangup;
    }

    private void ReportLeg(Vector3 next)
    {
        var position = Node.Position;
        GameCommand.RequstMove(1, position.X, position.Z, next.X, next.Z, position.Y, 0, FastMotionType.NONE_MOTION_MODE);
    }

    private void Arrive()
    {
        ReportStop();
        var onArrival = _onArrival;
        ClearWalk();
        _hasReportedNoPath = false;
        Role?.ChangeFindRoadState(0);
        // Last, because it may start another walk.
        onArrival?.Invoke();
    }

    private void ClearWalk() => (mbAutoMove, mbAutoTargetPos, _onArrival) = (false, Config.Vector3NULL, null);
}
