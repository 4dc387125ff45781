using System.Numerics;
using Orrin.Client.App;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement;

/// <summary>How the role walks to a place by itself. The player's hand ends it.</summary>
public partial class RoleControl
{
    /// <summary>Nearer places count as reached.</summary>
    private const float Reached = 1.4142135f;

    private Action? _whenThere;
    private float _offset;
    private bool _knowsNoWay;

    /// <summary>Walks to a place by itself.</summary>
    public bool mbAutoMove { get; private set; }

    /// <summary>Where it walks; Config.Vector3NULL for nowhere.</summary>
    public Vector3 mbAutoTargetPos { get; private set; } = Config.Vector3NULL;

    /// <summary>Ends a walk to a place.</summary>
    public void BreakAutoMove()
    {
        Role?.ChangeFindRoadState(0);
        Role?.mDynamicUnit?.Stop();
        ReportStop();
        _isSteered = false;
        ForgetWalk();
    }

    /// <summary>Walks to a place, or as near as one can stand. Where no path leads there, the player is told.</summary>
    /// <param name="bReSearchRoad">Also when it is on its way there already.</param>
    /// <param name="offset">How much earlier than at the place it stops.</param>
    public void AutoFindPath(Vector3 dest, Action? callbackFun, bool bReSearchRoad, float offset = 0)
    {
        if (Role is not { mDynamicUnit: { } unit } role || !IsFree(role) || !bReSearchRoad && dest == mbAutoTargetPos)
            return;
        if (MathUtils.Distance2DLessEqual(Node.Position, dest, Math.Max(Reached, offset))
            && GameScene.mapPath?.IsCaught(Node.Position) != true)
        {
            ForgetWalk();
            callbackFun?.Invoke();
            return;
        }

        if (GameScene.mapPath is not { } finder)
            return;
        (mbAutoMove, mbAutoTargetPos, _whenThere, _offset) = (true, dest, callbackFun, offset);
        finder.pathFindFaildBack = GiveUp;

        // Whom the server has put into a fence can be reached from beside it.
        var place = finder.NearestFreePlace(dest, Node.Position);
        unit.pathFindOffset = offset - GameScene.FlatDistance(place, dest);
        unit.FindPathMove(place, role.mfMoveSpeed, continuWithInterr: true, delayTick: 30, sysInvoke: false);
        if (!finder.pathFindResult)
            GiveUp();
        if (!mbAutoMove)
            return;
        unit.pathNextPointListener = ReportLeg;
        unit.pathInterruptedListener = _ => ReportStop();
        unit.pathEndListener = Arrive;
        role.ChangeFindRoadState(1);
    }

    /// <summary>Walks to a place that may lie in another scene.</summary>
    /// <param name="distance">The square of how near to the place is near enough.</param>
    public void AutoFindCrossSencePath(string scenceID, Vector3 dest, float distance, Action? callbackFun) =>
        FindRoadTool.FindPath(scenceID, dest, MathF.Sqrt(distance), callbackFun, null, 0, false);

    /// <summary>Tells how a walk goes on. One that a blow or a fetter has stopped begins again as soon as the role is free.</summary>
    private void KeepWalking(CRoleObject role, DynamicUnit unit)
    {
        if (unit.moving)
        {
            _direction = unit.normalStep;
            Report(role, unit);
        }
        else if (!unit.IsFindPath())
        {
            ForgetReport();
            if (mbAutoMove && IsFree(role))
                AutoFindPath(mbAutoTargetPos, _whenThere, bReSearchRoad: true, _offset);
            else
                FindRoadTool.GoOn();
        }
    }

    private static bool IsFree(CRoleObject role) => !role.Dead && role.CanMove && role.JoyControl && !role.IsPlaySkill;

    private void GiveUp()
    {
        if (!mbAutoMove)
            return;
        BreakAutoMove();
        if (!_knowsNoWay)
            FindRoadTool.TellNoWay();

        // A role that fights by itself tries again and again, until somebody else comes or a gate opens.
        _knowsNoWay = HangUpManager.Hangup;
    }

    private void ReportLeg(Vector3 next)
    {
        var place = Node.Position;
        GameCommand.RequstMove(1, place.X, place.Z, next.X, next.Z, place.Y, 0, FastMotionType.NONE_MOTION_MODE);
    }

    private void Arrive()
    {
        ReportStop();
        var whenThere = _whenThere;
        ForgetWalk();
        _knowsNoWay = false;
        Role?.ChangeFindRoadState(0);
        // Last, for it may set out again.
        whenThere?.Invoke();
    }

    private void ForgetWalk() => (mbAutoMove, mbAutoTargetPos, _whenThere) = (false, Config.Vector3NULL, null);
}
