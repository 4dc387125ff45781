using Orrin.Client.Movement.Leaps;
using Orrin.Client.Presentation;
using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Movement;

/// <summary>
/// What is heard when the role leaves the ground or comes back, gets into water or on its mount. Its steps change with each.
/// </summary>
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

    private void MakeSounds(CRoleObject role, DynamicUnit unit)
    {
        var stage = role.QingGongState;
        var footing = role.IsInAir ? Footing.Air : unit.underwater ? Footing.Water : role.isOnMount ? Footing.Saddle : Footing.Ground;
        if (stage != _lastStage && footing == Footing.Air)
            Sound(unit.yMoveControl?.YMoveUpType == QinggongYMoveUpType.Fly ? "glide" : "leap");
        if (footing != _lastFooting)
        {
            Sound(footing switch
            {
                Footing.Water => "splash",
                Footing.Ground when _lastFooting == Footing.Air => "land",
                _ => "",
            });
            role.PlayFootSound();
        }
        (_lastStage, _lastFooting) = (stage, footing);
    }

    private void Sound(string id) => SoundControl.PlayObjectAudio(Node, id, bCGAudio: false);
}
