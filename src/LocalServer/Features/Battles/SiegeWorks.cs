using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// The rams and kegs of a border battle. Each fighter has a hundred supplies for them; a ram makes him slow, a keg blows up once.
/// </summary>
internal sealed class SiegeWorks(Battle battle)
{
    private const string Ram = "border_ram";
    private const string RamSkill = "Border_S1";
    private const string KegSkill = "Border_S2";
    private const int Supplies = 100;
    private const int AtRam = 1;
    private const int WithKeg = 2;
    private const float Reach = 9;
    private const float SpeedOfRam = 4.5f;

    private readonly Dictionary<Player, Body> _rams = [];

    /// <summary>What each has used of his supplies. Who leaves and comes back has no new ones.</summary>
    private readonly Dictionary<Player, int> _used = [];

    /// <summary>What somebody can do with the thing that he has; empty for those who have none.</summary>
    public static string SkillOf(Player player) =>
        player.Get(ObjPropDefine.PropFrontierTransState, 0) switch { AtRam => RamSkill, WithKeg => KegSkill, _ => "" };

    public static bool IsAtRam(Player player) => player.Get(ObjPropDefine.PropFrontierTransState, 0) == AtRam;

    /// <summary>Puts rams and kegs beside the gates, to be seen there.</summary>
    public void Stand()
    {
        GameWorld world = battle.World;
        foreach (int side in (int[])[1, 2])
        {
            world.Summon("border_rams", battle.Scene, world.PlaceOf($"{Battle.FortOf(side)}_rams"));
            world.Summon("border_kegs", battle.Scene, world.PlaceOf($"{Battle.FortOf(side)}_kegs"));
        }
    }

    /// <summary>Shows somebody who comes in what he has used before.</summary>
    public void Supply(Player player) => player.Set(ObjPropDefine.UseVehicleSource, _used.GetValueOrDefault(player));

    /// <summary>Gives one to somebody who stands there, is free, and has the supplies.</summary>
    public void Take(Player player, VehicleType kind)
    {
        GameWorld world = battle.World;
        bool isRam = kind == VehicleType.VEHICLE_TYPE_CAR;
        int price = world.Constant(isRam ? "BorderVehicleRes" : "BorderBoomRes");
        Place stand = world.PlaceOf($"{Battle.FortOf(player.Nation)}_{(isRam ? "rams" : "kegs")}");
        if (player.IsDead || battle.IsOver || SkillOf(player).Length > 0 || player.Place.DistanceTo(stand) > Reach)
            return;
        if (_used.GetValueOrDefault(player) + price > Supplies
            || (isRam && CountOf(player.Nation) >= world.Constant("BorderVehicleMaxNum")))
        {
            Notices.Tell(player, "border_no_supplies");
            return;
        }
        _used[player] = _used.GetValueOrDefault(player) + price;
        Supply(player);
        if (isRam)
            Drive(player);
        player.Set(ObjPropDefine.PropFrontierTransState, isRam ? AtRam : WithKeg);
    }

    /// <summary>He has it no more.</summary>
    public void LetGo(Player player)
    {
        if (SkillOf(player).Length == 0)
            return;
        player.Set(ObjPropDefine.PropFrontierTransState, 0);
        if (!_rams.Remove(player, out Body? ram))
            return;
        battle.Scene.Tell(ServerMessages.Unlinked(ram));
        battle.Scene.Remove(ram);
        player.ChangeSpeed(Player.SpeedOnFoot);
        Count(player.Nation);
    }

    /// <summary>Tells a client that has just come who works what.</summary>
    public void Show(Player player)
    {
        foreach ((Player driver, Body ram) in _rams)
            player.TellSelf(ServerMessages.Linked(ram, driver));
    }

    private void Drive(Player player)
    {
        Body ram = battle.World.Summon(Ram, battle.Scene, player.Place);
        _rams.Add(player, ram);
        player.Set(ObjPropDefine.PropActivatedRide, "");
        player.ChangeSpeed(SpeedOfRam);
        battle.Scene.Tell(ServerMessages.Linked(ram, player));
        Count(player.Nation);
    }

    private int CountOf(int nation)
    {
        int count = 0;
        foreach (Player driver in _rams.Keys)
            count += driver.Nation == nation ? 1 : 0;
        return count;
    }

    private void Count(int nation) =>
        battle.Scene.Set(nation == 1 ? ObjPropDefine.VehicleJHNum : ObjPropDefine.VehicleCTNum, CountOf(nation));
}

/// <summary>What rams and kegs do to all who are near. A keg is gone after that.</summary>
internal sealed class SiegeBlows : IFeature
{
    private static readonly TimeSpan s_swing = TimeSpan.FromSeconds(0.5);

    public void Register(FeatureTable features) => features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, static (player, request) =>
    {
        string skill = request.Text();
        SkillRule rule = player.World.Rules.Get<SkillRules>().Of(skill);
        if (player.Scene?.Run is not BorderBattle { HasBegun: true } battle || skill.Length == 0 || skill != SiegeWorks.SkillOf(player)
            || player.State<Rest>().Until > ServerLoop.Now)
            return;
        player.State<Rest>().Until = ServerLoop.Now + TimeSpan.FromSeconds(rule.CoolDown - 0.2);
        player.World.After(s_swing, () =>
        {
            if (player.Scene != battle.Scene || skill != SiegeWorks.SkillOf(player))
                return;
            foreach (Fighter target in battle.Scene.Bodies.OfType<Fighter>().Where(
                one => one.CanBeStruck && Sides.AreEnemies(player, one) && one.Place.DistanceTo(player.Place) <= rule.Radius).ToArray())
                Blows.Strike(player, target, rule, 0, 0);
            if (!SiegeWorks.IsAtRam(player))
                battle.Siege.LetGo(player);
        });
    });

    private sealed class Rest
    {
        public TimeSpan Until { get; set; }
    }
}
