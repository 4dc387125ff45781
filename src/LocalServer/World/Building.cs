using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>
/// A building or banner that a side can hold. It doesn't move or attack, but other sides can attack it. When it has no health left, it is
/// destroyed, or the attacker's side captures it.
/// </summary>
public sealed class Building : Fighter
{
    private static readonly TimeSpan s_removalDelay = TimeSpan.FromSeconds(5);

    private readonly bool _isCapturable;

    /// <param name="config">Its row in the game's table of NPCs.</param>
    internal Building(GameWorld world, string config, int health, bool isCapturable) : base(world)
    {
        _isCapturable = isCapturable;
        Set(ObjPropDefine.PropType, EntityKind.Npc);
        Set(ObjPropDefine.PropName, "");
        Set(ObjPropDefine.PropConfig, config);
        NpcClientTpl? row = world.Tables.Get<NpcClientData>().Find(config);
        WallRadius = row?.CollideRadius ?? 0;
        Set(ObjPropDefine.PropScript, row?.Script ?? "");
        Set(ObjPropDefine.PropLevel, row?.Level ?? 1);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, (long)health);
        Set(ObjPropDefine.PropDead, 0);
        SetOwner(0, 0, "");
    }

    internal override float WallRadius { get; }

    public int HealthPercent => (int)(HP * 100 / MaxHP);

    public override CombatStats Stats => default;

    /// <summary>Whether it can't be attacked yet, because another building must be destroyed first.</summary>
    public bool IsProtected { get; set; }

    public override bool CanBeAttacked => !IsProtected && base.CanBeAttacked;

    /// <summary>Called each time an attacker damages it.</summary>
    internal Action<Fighter>? Attacked { get; set; }

    /// <summary>Called when its health has run out.</summary>
    internal Action? Defeated { get; set; }

    /// <summary>Gives it to a side, a nation or a guild. The rule of the scene decides which of them matters.</summary>
    public void SetOwner(int side = 0, int nation = 0, string guild = "")
    {
        Set(ObjPropDefine.PropCamp, side);
        Set(ObjPropDefine.PropNation, nation);
        Set(ObjPropDefine.PropGuildName, guild);
    }

    private protected override void OnAttacked(Fighter attacker) => Attacked?.Invoke(attacker);

    private protected override void OnDied(Fighter? attacker)
    {
        Defeated?.Invoke();
        if (!_isCapturable || attacker?.CreditedPlayer is not { } conqueror)
        {
            World.After(s_removalDelay, () => Scene?.Remove(this));
            return;
        }
        SetOwner(conqueror.Get(ObjPropDefine.PropCamp, 0), conqueror.Nation, conqueror.Guild);
        Revive();
    }
}
