using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// The rams and kegs of a border battle. Each player has a limited amount of supplies for them. A ram slows its user down, a keg explodes
/// once.
/// </summary>
internal sealed class SiegeWeapons(Battle battle)
{
    private const string Ram = "border_ram";
    private const string RamSkill = "Border_S1";
    private const string KegSkill = "Border_S2";
    private const int SuppliesPerPlayer = 100;
    private const int RamState = 1;
    private const int KegState = 2;
    private const float MaxDistanceToStock = 9;
    private const float RamSpeed = 4.5f;

    private readonly Dictionary<Player, Entity> _rams = [];

    /// <summary>Kept for players who leave the battle and come back.</summary>
    private readonly Dictionary<Player, int> _usedSupplies = [];

    /// <summary>The skill of the player's ram or keg, or an empty text.</summary>
    public static string SkillOf(Player player) =>
        player.Get(ObjPropDefine.PropFrontierTransState, 0) switch { RamState => RamSkill, KegState => KegSkill, _ => "" };

    public static bool IsAtRam(Player player) => player.Get(ObjPropDefine.PropFrontierTransState, 0) == RamState;

    /// <summary>Adds the stocks of rams and kegs to the scene.</summary>
    public void SummonStocks()
    {
        GameWorld world = battle.World;
        foreach (int side in (int[])[1, 2])
        {
            world.Spawn("border_rams", battle.Scene, world.PositionOf($"{Battle.FortNameOf(side)}_rams"));
            world.Spawn("border_kegs", battle.Scene, world.PositionOf($"{Battle.FortNameOf(side)}_kegs"));
        }
    }

    public void SyncUsedSupplies(Player player) => player.Set(ObjPropDefine.UseVehicleSource, _usedSupplies.GetValueOrDefault(player));

    /// <summary>
    /// Gives a ram or keg to a player who stands at the stock and has none yet. The player's supplies are limited, and so is the number of
    /// rams of each nation.
    /// </summary>
    public void TakeWeapon(Player player, VehicleType kind)
    {
        GameWorld world = battle.World;
        bool isRam = kind == VehicleType.VEHICLE_TYPE_CAR;
        int price = world.Constant(isRam ? "BorderVehicleRes" : "BorderBoomRes");
        Position stand = world.PositionOf($"{Battle.FortNameOf(player.Nation)}_{(isRam ? "rams" : "kegs")}");
        if (player.IsDead || battle.IsOver || SkillOf(player).Length > 0 || player.Position.DistanceTo(stand) > MaxDistanceToStock)
            return;
        if (_usedSupplies.GetValueOrDefault(player) + price > SuppliesPerPlayer
            || (isRam && CountRams(player.Nation) >= world.Constant("BorderVehicleMaxNum")))
        {
            Notices.Show(player, "border_no_supplies");
            return;
        }
        _usedSupplies[player] = _usedSupplies.GetValueOrDefault(player) + price;
        SyncUsedSupplies(player);
        if (isRam)
            AttachRam(player);
        player.Set(ObjPropDefine.PropFrontierTransState, isRam ? RamState : KegState);
    }

    /// <summary>Takes away a player's ram or keg.</summary>
    public void DropWeapon(Player player)
    {
        if (SkillOf(player).Length == 0)
            return;
        player.Set(ObjPropDefine.PropFrontierTransState, 0);
        if (!_rams.Remove(player, out Entity? ram))
            return;
        battle.Scene.Broadcast(ServerMessages.Unlinked(ram));
        battle.Scene.Remove(ram);
        player.ChangeSpeed(Player.SpeedOnFoot);
        SyncRamCount(player.Nation);
    }

    /// <summary>Links all rams to their users for a client that has just entered.</summary>
    public void LinkRams(Player player)
    {
        foreach ((Player driver, Entity ram) in _rams)
            player.SendToClient(ServerMessages.Linked(ram, driver));
    }

    private void AttachRam(Player player)
    {
        Entity ram = battle.World.Spawn(Ram, battle.Scene, player.Position);
        _rams.Add(player, ram);
        player.Set(ObjPropDefine.PropActivatedRide, "");
        player.ChangeSpeed(RamSpeed);
        battle.Scene.Broadcast(ServerMessages.Linked(ram, player));
        SyncRamCount(player.Nation);
    }

    private int CountRams(int nation)
    {
        int count = 0;
        foreach (Player driver in _rams.Keys)
            count += driver.Nation == nation ? 1 : 0;
        return count;
    }

    private void SyncRamCount(int nation) =>
        battle.Scene.Set(nation == 1 ? ObjPropDefine.VehicleJHNum : ObjPropDefine.VehicleCTNum, CountRams(nation));
}

/// <summary>The blows of rams and kegs, aimed at all enemies within a radius.</summary>
internal sealed class SiegeBlows : IFeature
{
    private static readonly TimeSpan s_hitDelay = TimeSpan.FromSeconds(0.5);

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, static (player, request) =>
    {
        string skill = request.Text();
        SkillRule rule = player.World.Rules.Get<SkillRules>().Of(skill);
        if (player.Scene?.Run is not BorderBattle { HasBegun: true } battle || skill.Length == 0 || skill != SiegeWeapons.SkillOf(player)
            || player.State<SkillCooldown>().Until > ServerLoop.Now)
            return;
        player.State<SkillCooldown>().Until = ServerLoop.Now + TimeSpan.FromSeconds(rule.CoolDown - 0.2);
        player.World.After(s_hitDelay, () =>
        {
            if (player.Scene != battle.Scene || skill != SiegeWeapons.SkillOf(player))
                return;
            foreach (Fighter target in battle.Scene.Entities.OfType<Fighter>().Where(
                enemy => enemy.CanBeAttacked && Sides.AreEnemies(player, enemy)
                    && enemy.Position.DistanceTo(player.Position) <= rule.Radius)
                .ToArray())
                CombatActions.Hit(player, target, rule, 0, 0);
            if (!SiegeWeapons.IsAtRam(player))
                battle.Siege.DropWeapon(player);
        });
    });

    private sealed class SkillCooldown
    {
        public TimeSpan Until { get; set; }
    }
}
