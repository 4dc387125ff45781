using Orrin.Data.Protocol;
using Orrin.Data.Tables;

namespace Orrin.LocalServer.World;

/// <summary>
/// What a side holds: it stands fast and never strikes, and the other sides can strike it. Brought down, it is gone, or belongs
/// to those who have done it.
/// </summary>
public sealed class Building : Fighter
{
    private static readonly TimeSpan s_ruin = TimeSpan.FromSeconds(5);

    private readonly bool _changesHands;

    /// <param name="config">Its row in the game's table of NPCs.</param>
    internal Building(GameWorld world, string config, int health, bool changesHands) : base(world)
    {
        _changesHands = changesHands;
        Set(ObjPropDefine.PropType, BodyKind.Npc);
        Set(ObjPropDefine.PropName, "");
        Set(ObjPropDefine.PropConfig, config);
        NpcClientTpl? row = world.Tables.Get<NpcClientData>().Find(config);
        Walls = row?.CollideRadius ?? 0;
        Set(ObjPropDefine.PropScript, row?.Script ?? "");
        Set(ObjPropDefine.PropLevel, row?.Level ?? 1);
        Set(ObjPropDefine.PropMaxHP, (long)health);
        Set(ObjPropDefine.PropHP, (long)health);
        Set(ObjPropDefine.PropDead, 0);
        Belong(0, 0, "");
    }

    internal override float Walls { get; }

    /// <summary>What is left of it, in a hundred.</summary>
    public int Percent => (int)(HP * 100 / MaxHP);

    public override Might Might => default;

    /// <summary>Something else must fall before anybody gets at it.</summary>
    public bool IsShut { get; set; }

    public override bool CanBeStruck => !IsShut && base.CanBeStruck;

    /// <summary>Hears who strikes it.</summary>
    internal Action<Fighter>? Struck { get; set; }

    /// <summary>Hears that it has been brought down.</summary>
    internal Action? Fallen { get; set; }

    /// <summary>Gives it to a side, a nation or a guild; which of them counts is the scene's rule.</summary>
    public void Belong(int side = 0, int nation = 0, string guild = "")
    {
        Set(ObjPropDefine.PropCamp, side);
        Set(ObjPropDefine.PropNation, nation);
        Set(ObjPropDefine.PropGuildName, guild);
    }

    private protected override void OnStruck(Fighter by) => Struck?.Invoke(by);

    private protected override void OnDied(Fighter? by)
    {
        Fallen?.Invoke();
        if (!_changesHands || by?.Credited is not { } taker)
        {
            World.After(s_ruin, () => Scene?.Remove(this));
            return;
        }
        Belong(taker.Get(ObjPropDefine.PropCamp, 0), taker.Nation, taker.Guild);
        Rise();
    }
}
