using System.Numerics;
using Orrin.Client.Messages;
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Movement;

/// <summary>
/// Moves are reported to the server in sections: where the role is, and where it will be some steps later. There, the next section begins.
/// Outside of fights, a section ends sooner if the role turns near its start.
/// </summary>
public partial class RoleControl
{
    private const float SectionLength = 6;
    private const float MinSectionLength = 2;

    private Vector3 _sectionStart;
    private Vector3? _sectionEnd;
    private Vector3? _sectionDirection;
    private bool _hasTurned;

    private void Report(CRoleObject role, DynamicUnit unit)
    {
        bool isFighting = role.mDataObject?.QueryPropInt("FightState", out int state) == true && state == 1;
        float walked = MathUtils.Distance2D(_sectionStart, Node.Position);
        if (isFighting || walked > MinSectionLength)
        {
            if (_hasTurned || _sectionEnd is not { } end || walked >= MathUtils.Distance2D(_sectionStart, end))
                ReportSection(unit);
        }
        else if (_sectionEnd is not null)
        {
            _sectionDirection ??= _direction;
            _hasTurned |= _sectionDirection != _direction;
        }
    }

    private void ReportSection(DynamicUnit unit)
    {
        var from = Node.Position;
        var to = unit.TryMove(from + _direction * SectionLength, out _, out _, doneAvoid: false, isAttacked: false);
        bool isLeaping = unit.yMoveControl?.CheckQingGonging() == true;
        int model = unit.yMoveControl?.YMoveUpType switch
        {
            QinggongYMoveUpType.Jump or QinggongYMoveUpType.WallUp when isLeaping => 3,
            QinggongYMoveUpType.Fly when isLeaping => 4,
            _ => 1,
        };
        GameCommand.RequstMove(
            model, from.X, from.Z, to.X, to.Z, from.Y,
            isLeaping ? unit.speed : 0, isLeaping ? FastMotionType.FLY_SKILL_MODE : FastMotionType.NONE_MOTION_MODE);
        (_sectionStart, _sectionEnd, _sectionDirection, _hasTurned) = (from, to, _direction, false);
    }

    private void ReportStop()
    {
        var position = Node.Position;
        GameCommand.RequstStop(position.X, position.Y, position.Z, MathUtils.Rad3Deg(Node.EulerAngles.Y));
    }

    /// <summary>The next reported move starts a new section.</summary>
    private void ResetSection() => (_sectionEnd, _sectionDirection) = (null, null);
}
