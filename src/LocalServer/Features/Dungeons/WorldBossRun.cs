/*
 * Runs one shared fight against the boss, which starts behind a wall. The first stage spawns the
 * boss and the elites and sets two timers, one for the cutscene and one that drops the wall and
 * brings in the travellers. _fighters gathers everyone who takes part, and Ranked sorts them by
 * the damage that _boss has counted, both for the rankings sent during the fight and for the
 * awards. OnEnd clears the monsters, pays the awards by rank and lastly has WorldBosses close the
 * event, whether the boss was beaten or not.
 */
using System.Linq;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>The world boss and four elites, against all players who come and some travellers.</summary>
internal sealed class WorldBossRun(GameWorld world, Scene scene, TimeSpan duration) : Run(world, scene, duration)
{
    private const string WallProperty = "WorldBossVisitFlag";
    private const int WallStands = 2, WallFalls = 3;
    private const int EliteCount = 4;
    private const int TravellerCount = 5;
    private const int RanksShown = 10;
    private const int BossHealthFactor = 20;

    private static readonly TimeSpan s_gatherTime = TimeSpan.FromSeconds(20);

    /// <summary>The boss's cutscene comes before the wall falls.</summary>
    private static readonly TimeSpan s_cutsceneDuration = TimeSpan.FromSeconds(6);

    /// <summary>
    /// The elite at index i has the number i + 1 in messages, templates and places.
    /// </summary>
    private readonly Monster?[] _elites = new Monster?[EliteCount];
    /// <summary>
    /// Nobody is taken out on leaving, which keeps their rank, and a second entry adds nothing.
    /// </summary>
    private readonly HashSet<Player> _fighters = [];
    private Monster? _boss;

    /// <summary>Whether the wall still separates the players from the boss.</summary>
    public bool IsBehindWall => !IsOver && Scene.Get(WallProperty, 0) == WallStands;

    /// <summary>The run goes on even if all players have left.</summary>
    protected override bool IsForAll => true;

    /// <summary>All roles that have damaged the boss, by damage. Players who have left get an award, too.</summary>
    private IEnumerable<Player> Ranked => _fighters.Where(player => _boss!.DamageFrom(player) > 0)
        .OrderByDescending(player => _boss!.DamageFrom(player));

    protected override void OnStageStart(int stage)
    {
        // Later stages must not spawn a second boss or restart the timers.
        if (stage > 0)
            return;
        Scene.Set(WallProperty, WallStands);
        _boss = (Monster)SpawnEnemy("world_boss", PlaceOf(0));
        ScaleToPlayers(_boss, level: 24, BossHealthFactor);
        for (int i = 0; i < EliteCount; i++)
        {
            _elites[i] = (Monster)World.Spawn($"WorldBossMonster_{i + 1}", Scene, PlaceOf(i + 1));
            ScaleToPlayers(_elites[i]!, level: 20);
        }
        // 20 - 6 = 14 seconds after the start, so that the cutscene is over just as the wall
        // falls.
        World.After(s_gatherTime - s_cutsceneDuration, () =>
        {
            if (IsOver)
                return;
            foreach (Player player in Scene.Players)
                WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_START_PLAY_CG);
        });
        World.After(s_gatherTime, () =>
        {
            if (IsOver)
                return;
            // Set before the states are sent, because SendState derives them from the wall; the
            // other way round, clients would still be told that they wait at it.
            Scene.Set(WallProperty, WallFalls);
            foreach (Player player in Scene.Players)
                WorldBosses.SendState(player);
            // The first five rows of level 10 or more, in table order. They arrive only now, so
            // they don't wait at the wall.
            foreach (Traveller row in World.Rules.Get<Travellers>().GetAll().Where(static row => row.Level >= 10).Take(TravellerCount))
                AddTraveller(row.CreateRole(World));
        });
    }

    /// <summary>Players who follow a friend need the same level as all others.</summary>
    protected internal override void JoinMember(Player player, Player leader)
    {
        // Travellers skip the check. For players, CanFight also fails once the boss is gone.
        if (player.Traveller is not null || WorldBosses.CanFight(player))
            Enter(player);
        else
            Notices.Show(player, "world_boss_away");
    }

    protected override void OnEnter(Player player) => _fighters.Add(player);

    protected internal override void OnSceneLoaded(Player player)
    {
        WorldBosses.SendState(player);
        SendRanks(player);
    }

    /// <summary>Tells a client which elites are dead.</summary>
    public void SendElites(Player player)
    {
        // If elites 2 and 4 are dead, the message carries 2, 2, 4: the count, then their numbers.
        int[] dead = [.. Enumerable.Range(1, EliteCount).Where(number => _elites[number - 1] is { IsDead: true })];
        WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_LIVE_ELITE_NPC, [dead.Length, .. dead.Cast<object>()]);
    }

    protected override void OnSecond()
    {
        // Sends the ranking every other second.
        if (RemainingSeconds % 2 == 0)
            Array.ForEach([.. Scene.Players], SendRanks);
    }

    protected override void OnDeath(Fighter victim, Fighter? killer)
    {
        // IndexOf gives -1 for the boss and for players, which becomes 0 and ends the method.
        int number = Array.IndexOf(_elites, victim) + 1;
        if (number == 0)
            return;
        foreach (Player player in Scene.Players)
            WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ELITE_NPC_DEAD, number);
    }

    protected override void OnEnd(bool isWon)
    {
        // Copied to an array first, because removing monsters changes the scene's entities. The
        // boss's damage counts are still read below through _boss.
        foreach (Entity monster in Scene.Entities.Where(static entity => entity is Monster { IsDead: false }).ToArray())
            Scene.Remove(monster);
        // The name goes to whoever did the most damage, not to the one with the last hit, and can
        // be a traveller's.
        if (isWon && Ranked.FirstOrDefault() is { } best)
            World.Notes<WorldBosses.Fame>().Killer = best.Name;
        string full = World.Tables.Get<BossClientData>().GetWorldBossList()[0].AwardID;
        // Ranks are numbered before the travellers are filtered out, so a player behind two
        // travellers is still third.
        foreach ((int index, Player player) in Ranked.Index().Where(static entry => entry.Item.Traveller is null).ToArray())
        {
            // After a victory, indexes 0 to 2 get the full amount, 3 to 5 half, 6 to 8 a third: 12
            // of an item become 6 at index 4. Otherwise everyone gets a third, here 4, and items
            // with nothing left are dropped.
            string awards = ShareOf(full, index, isWon);
            DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS);
            // Players who are elsewhere by now get the award by letter, without the result
            // message.
            if (player.Scene != Scene)
            {
                Letters.Send(player, "letter_award", awards: awards);
                continue;
            }
            Awards.Give(player, awards, "letter_award");
            WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD, index + 1,
                (int)Math.Min(int.MaxValue, _boss!.DamageFrom(player)), awards);
        }
        // Those who are here but did no damage get a notice instead of an award.
        foreach (Player late in Scene.Players.Except(Ranked).ToArray())
            Notices.Show(late, "world_boss_gone");
        WorldBosses.Finish(World);
    }

    /// <summary>After a victory, every player in the ranking gets at least one of each item.</summary>
    private static string ShareOf(string awards, int rank, bool isWon) => string.Join(',',
        from award in TemplateUtilTools.FormatKeyNumber(awards, [','], [':'])
        let count = award.Value / (isWon ? 1 + (rank / 3) : 3)
        where isWon || count > 0
        select $"{award.Key}:{Math.Max(1, count)}");

    private Position PlaceOf(int number)
    {
        // Needs a template for each number from 0, the boss, to 4. Only the first and third parts
        // are used, as X and Z.
        string[] place = World.Tables.Get<GameConfigData>().GetTemplate($"WorldBossMonsterPostion{number}")!.Value.Split(',');
        return new Position(TemplateUtilTools.FloatParse(place[0]), 0, TemplateUtilTools.FloatParse(place[2]), 0).Towards(Scene.Start);
    }

    private void AddTraveller(Player helper)
    {
        // Added first, because the place depends on the count, players included: with five
        // fighters before, the first traveller gets X = (6 - 3) * 3 = 9 and the next 12, so they
        // stand side by side.
        _fighters.Add(helper);
        helper.GoTo(Scene, Scene.Start with { X = (_fighters.Count - 3) * 3 });
        // Passed as a function, so that the boss's position is read when it is needed rather than
        // fixed now.
        SoldierController.TakeOver(helper, () => _boss!.Position);
    }

    private void SendRanks(Player player)
    {
        // Sorted once, so that both messages agree on the player's rank.
        Player[] ranked = [.. Ranked];
        // The count comes first, then four values for each role: with 12 in the ranking, 10 and 40
        // values.
        WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_HURT_RANK,
            [Math.Min(RanksShown, ranked.Length), .. ranked.Take(RanksShown).Index()
                .SelectMany(entry =>
                    (object[])[entry.Index + 1, new WideStr(entry.Item.Name), (int)_boss!.DamageFrom(entry.Item), entry.Item.Nation])]);
        // Players below the tenth place learn their own rank here. Those without damage aren't in
        // the ranking and get no such message.
        if (Array.IndexOf(ranked, player) is >= 0 and var rank)
            WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_SELF_HURT_INFO, rank + 1, (int)_boss!.DamageFrom(player));
    }
}
