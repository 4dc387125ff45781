using System.Linq;
using Orrin.Data.Protocol;

namespace Orrin.LocalServer.World;

/// <summary>Somebody whom a player has to escort through a dungeon. Monsters attack him, and he doesn't fight back.</summary>
internal sealed class EscortedNpc : Fighter
{
    private const float Threat = 16;
    private const float FallsBehind = 24;

    /// <summary>A little slower than the player, so that he doesn't run out of sight.</summary>
    private const float Pace = Player.SpeedOnFoot * 0.85f;

    private static readonly TimeSpan s_step = TimeSpan.FromSeconds(0.5);

    private readonly Player _guard;

    public EscortedNpc(Player guard, string config, int health) : base(guard.World)
    {
        _guard = guard;
        Set(ObjPropDefine.PropType, EntityKind.Npc);
        Set(ObjPropDefine.PropName, "");
        Set(ObjPropDefine.PropConfig, config);
        Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptConvoyNpc);
        Set(ObjPropDefine.PropLevel, guard.Level);
        Set(ObjPropDefine.PropNation, guard.Nation);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, (long)health);
        Set(ObjPropDefine.PropDead, 0);
        Set(ObjPropDefine.PropMoveSpeed, Pace);
    }

    /// <summary>Where he wants to go. He stops on the way during fights, and when the player is too far away.</summary>
    public Position Goal { get; set; }

    public override CombatStats Stats => default;

    public void StartEscort(Scene scene, Position position)
    {
        Goal = position;
        scene.Add(this, position);
        World.Every(s_step, FollowPath);
    }

    private protected override void OnDied(Fighter? by)
    {
    }

    private bool FollowPath()
    {
        if (Scene is not { } scene || IsDead)
            return false;
        bool waits = _guard.Scene != scene || _guard.Position.DistanceTo(Position) > FallsBehind
            || scene.Entities.Any(entity => entity is Monster { IsDead: false } && entity.Position.DistanceTo(Position) < Threat);
        Position next = waits ? Position : Goal;
        if (Destination.DistanceTo(next) > 0.5f)
            WalkTo(next);
        _guard.Send(CallbackDefine.SERVER_CUSTOMMSG_LOCATION_CONVOY, 0, Position.X, Position.Z);
        return true;
    }
}
