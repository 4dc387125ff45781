using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>An NPC whom a player has to escort through a dungeon. Monsters attack it, and it doesn't fight back.</summary>
internal sealed class EscortedNpc : Fighter
{
    private const float ThreatDistance = 16;
    private const float MaxGuardDistance = 24;

    /// <summary>A little slower than the player, so that it doesn't run out of sight.</summary>
    private const float WalkSpeed = Player.SpeedOnFoot * 0.85f;

    private static readonly TimeSpan s_updateInterval = TimeSpan.FromSeconds(0.5);

    private readonly Player _player;

    public EscortedNpc(Player player, string config, int health) : base(player.World)
    {
        _player = player;
        Set(ObjPropDefine.PropType, EntityKind.Npc);
        Set(ObjPropDefine.PropName, "");
        Set(ObjPropDefine.PropConfig, config);
        Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptConvoyNpc);
        Set(ObjPropDefine.PropLevel, player.Level);
        Set(ObjPropDefine.PropNation, player.Nation);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, (long)health);
        Set(ObjPropDefine.PropDead, 0);
        Set(ObjPropDefine.PropMoveSpeed, WalkSpeed);
    }

    /// <summary>The destination. The NPC stops on the way while monsters are near, and while the player is too far away.</summary>
    public Position Goal { get; set; }

    public override CombatStats Stats => default;

    public void StartEscort(Scene scene, Position position)
    {
        Goal = position;
        scene.Add(this, position);
        World.Every(s_updateInterval, FollowPath);
    }

    private protected override void OnDied(Fighter? attacker)
    {
    }

    private bool FollowPath()
    {
        if (Scene is not { } scene || IsDead)
            return false;
        bool isWaiting = _player.Scene != scene || _player.Position.DistanceTo(Position) > MaxGuardDistance
            || scene.Entities.Any(entity => entity is Monster { IsDead: false } && entity.Position.DistanceTo(Position) < ThreatDistance);
        Position next = isWaiting ? Position : Goal;
        if (Destination.DistanceTo(next) > 0.5f)
            WalkTo(next);
        _player.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, 0, Position.X, Position.Z);
        return true;
    }
}
