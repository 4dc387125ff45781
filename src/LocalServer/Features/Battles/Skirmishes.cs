/*
 * Runs a battle between two forts that is controlled by a console command. Execute keeps one
 * battle at a time in a field, creates it when a player joins and none is running, and passes the
 * other commands on to it. Skirmish fills in the hooks of Battle: it builds the banners and
 * musters soldiers, rewards the holder of the middle, and ends the battle when a fort's banner
 * falls.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>A battle at the pass, which the console opens at any hour: to try out what all battles share.</summary>
internal sealed class Skirmishes : IFeature
{
    private const int Pass = 701;

    private Skirmish? current;

    public void Register(FeatureTable features)
        => features.OnCommand("battle", "battle            brings him into a battle; then: battle next, battle score, battle end 1", Execute);

    private string Execute(Player player, string[] words)
    {
        // Any further word needs a running battle, so the cases below can rely on current being
        // set.
        if (words.Length > 0 && current is not { IsOver: false })
            return "There is no battle.";
        switch (words)
        {
            case ["next"]:
                current!.Begin();
                return "Every blow counts.";
            case ["score"]:
                return string.Join('\n', current!.Ranks.Select(static one => $"side {one.Side}: {one.Fighter.Name} {one.Points} points, {one.Kills} kills, {one.Deaths} deaths"));
            case ["end", var side]:
                current!.Win(int.Parse(side, CultureInfo.InvariantCulture));
                return $"Side {side} has won.";
        }
        // Reached without words, but also with words that match no case. A battle that is over is
        // replaced by a new one before the player joins.
        if (current is not { IsOver: false })
            current = new Skirmish(player.World, player.World.Open(Pass)!, player.Level);
        current.Join(player);
        return $"{player.Name} fights for side {player.Get(ObjPropDefine.PropCamp, 0)}.";
    }
}

/// <summary>Ten soldiers on each side go for the banner in the other one's fort. The one in the middle brings points to those who hold it.</summary>
internal sealed class Skirmish(GameWorld world, Scene scene, int level) : Battle(world, scene, TimeSpan.FromSeconds(20), TimeSpan.FromMinutes(10))
{
    private const int Soldiers = 10;
    private const string Banner = "battle_banner";

    private static readonly string[] forts = ["field_south", "field_north"];

    private readonly Building[] banners = new Building[2];
    private Building? middle;

    protected override Place StartOf(int side) => World.PlaceOf(forts[side - 1]).Towards(World.PlaceOf("field_ring"));

    protected override void OnStage(int stage)
    {
        foreach (int side in (int[])[1, 2])
        {
            banners[side - 1] = World.Build(Banner, Scene, World.PlaceOf($"{forts[side - 1]}_camp"), level * 2000);
            banners[side - 1].Belong(side);
        }
        middle = World.Build(Banner, Scene, World.PlaceOf("field_ring"), level * 200, changesHands: true);
        // The place is worked out whenever the function is called: side 1 gets its own start until
        // the battle has begun, and that of side 2 afterwards.
        Muster(1, Soldiers, level, _ => StartOf(HasBegun ? 2 : 1));
        Muster(2, Soldiers, level, _ => StartOf(HasBegun ? 1 : 2));
    }

    protected override void OnBeat()
    {
        // Nobody earns points before the banner is built or while its camp is 0; otherwise the
        // holding side gets 1 per beat.
        if (middle?.Get(ObjPropDefine.PropCamp, 0) is > 0 and var side)
            Reward(side, 1);
    }

    protected override void OnBuildingFell(Building building, Deeds? by)
    {
        // The other side wins: index 0 is the banner of side 1, so side 2 wins, and index 1 gives
        // side 1. The middle banner isn't in the array, so its fall yields -1 and decides nothing.
        if (Array.IndexOf(banners, building) is >= 0 and var fort)
            Win(2 - fort);
    }

    protected override void OnRanked(IReadOnlyList<Deeds> ranks)
    {
        // Travellers are filtered out before numbering, so they take up no place: a player ranked
        // behind two travellers is told place 1.
        foreach ((int place, Deeds one) in ranks.Where(static one => one.Fighter.Traveller is null).Index())
        {
            Awards.Give(one.Fighter, $"CapitalBattleHonor:{(one.Side == Winner ? 100 : 50)}", "letter_award");
            Notices.Tell(one.Fighter, "battle_rank", place + 1, one.Points);
        }
    }
}
