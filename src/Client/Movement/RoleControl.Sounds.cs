/*
 * Compares the role's leap stage and footing with those kept from the previous call and plays
 * sounds only on a change; OnFixedStep calls it last, but not for a dead role.
 */
using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Movement;

/// <summary>The sounds of leaps, landings and water, and the footsteps on foot and on a mount.</summary>
public partial class RoleControl
{
    private QinggongStage _lastStage;
    private Footing _lastFooting;

    private enum Footing
    {
        Ground,
        Air,
        Water,
        Saddle,
    }

    private void PlayMovementSounds(CRoleObject role, DynamicUnit unit)
    {
        var stage = role.QingGongState;
        // The order decides: a mounted role counts as Air during a leap and as Water while
        // underwater.
        var footing = role.IsInAir ? Footing.Air : unit.underwater ? Footing.Water : role.isOnMount ? Footing.Saddle : Footing.Ground;
        if (stage != _lastStage && footing == Footing.Air)
            PlaySound(unit.yMoveControl?.YMoveUpType == QinggongYMoveUpType.Fly ? "glide" : "leap");
        if (footing != _lastFooting)
        {
            // Needs the old footing, so the fields are updated last: Air to Ground plays "land",
            // Water to Ground doesn't.
            PlaySound(footing switch
            {
                Footing.Water => "splash",
                Footing.Ground when _lastFooting == Footing.Air => "land",
                _ => "",
            });
            role.PlayFootSound();
        }
        (_lastStage, _lastFooting) = (stage, footing);
    }

    private void PlaySound(string id) => SoundControl.PlayObjectAudio(Node, id, bCGAudio: false);
}
