using System.Linq;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>The boss of the world and his four companions, against all who come, travellers among them.</summary>
internal sealed class WorldBossRun(GameWorld world, Scene scene, TimeSpan lasts) : Run(world, scene, lasts)
{
    private const string Wall = "WorldBossVisitFlag";
    private const int WallStands = 2, WallFalls = 3;
    private const int Companions = 4;
    private const int Helpers = 5;
    private const int Listed = 10;
    private const int BossHealth = 20;

    private static readonly TimeSpan s_gathering = TimeSpan.FromSeconds(20);

    /// <summary>He shows himself before the wall falls.</summary>
    private static readonly TimeSpan s_film = TimeSpan.FromSeconds(6);

    private readonly Monster?[] _elites = new Monster?[Companions];
    private readonly HashSet<Player> _fighters = [];
    private Monster? _boss;

    /// <summary>Nobody gets to him yet.</summary>
    public bool IsWalled => !IsOver && Scene.Get(Wall, 0) == WallStands;

    /// <summary>Nobody ends the hour of all by leaving.</summary>
    protected override bool IsForAll => true;

    /// <summary>The others may have left, and still have their part.</summary>
    private IEnumerable<Player> Ranked => _fighters.Where(one => _boss!.WoundsBy(one) > 0).OrderByDescending(one => _boss!.WoundsBy(one));

    protected override void OnStage(int stage)
    {
        if (stage > 0)
            return;
        Scene.Set(Wall, WallStands);
        _boss = (Monster)Summon("world_boss", PlaceOf(0));
        Grow(_boss, 24, BossHealth);
        for (int i = 0; i < Companions; i++)
        {
            _elites[i] = (Monster)World.Summon($"WorldBossMonster_{i + 1}", Scene, PlaceOf(i + 1));
            Grow(_elites[i]!, 20);
        }
        World.After(s_gathering - s_film, () =>
        {
            foreach (Player player in Scene.Players)
                WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_START_PLAY_CG);
        });
        World.After(s_gathering, () =>
        {
            if (IsOver)
                return;
            Scene.Set(Wall, WallFalls);
            foreach (Player player in Scene.Players)
                WorldBosses.TellBase(player);
            foreach (Traveller row in World.Rules.Get<Travellers>().GetAll().Where(static row => row.Level >= 10).Take(Helpers))
                Join(row.CreateRole(World));
        });
    }

    /// <summary>Friends open no other way to him.</summary>
    protected internal override void Follow(Player player, Player leader)
    {
        if (player.Traveller is not null || WorldBosses.Admits(player))
            Enter(player);
        else
            Notices.Tell(player, "world_boss_away");
    }

    protected override void OnEnter(Player player) => _fighters.Add(player);

    protected internal override void OnReady(Player player)
    {
        int[] dead = [.. Enumerable.Range(1, Companions).Where(number => _elites[number - 1] is { IsDead: true })];
        WorldBosses.TellBase(player);
        WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_LIVE_ELITE_NPC, [dead.Length, .. dead.Cast<object>()]);
        TellRanks(player);
    }

    protected override void OnBeat()
    {
        if (SecondsLeft % 2 == 0)
            Array.ForEach([.. Scene.Players], TellRanks);
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        int number = Array.IndexOf(_elites, who) + 1;
        if (number == 0)
            return;
        foreach (Player player in Scene.Players)
            WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ELITE_NPC_DEAD, number);
    }

    protected override void OnEnd(bool isWon)
    {
        foreach (Body left in Scene.Bodies.Where(static body => body is Monster { IsDead: false }).ToArray())
            Scene.Remove(left);
        if (isWon && Ranked.FirstOrDefault() is { } best)
            World.Notes<WorldBosses.Fame>().Killer = best.Name;
        string full = World.Tables.Get<BossClientData>().GetWorldBossList()[0].AwardID;
        foreach ((int index, Player player) in Ranked.Index().Where(static one => one.Item.Traveller is null).ToArray())
        {
            string awards = ShareOf(full, index, isWon);
            Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_WORLDBOSS);
            if (player.Scene != Scene)
            {
                Letters.Send(player, "letter_award", awards: awards);
                continue;
            }
            Awards.Give(player, awards, "letter_award");
            WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_ACTOR_AWARD, index + 1,
                (int)Math.Min(int.MaxValue, _boss!.WoundsBy(player)), awards);
        }
        foreach (Player late in Scene.Players.Except(Ranked).ToArray())
            Notices.Tell(late, "world_boss_gone");
        WorldBosses.Finish(World);
    }

    /// <summary>Winners get some of everything.</summary>
    private static string ShareOf(string awards, int place, bool isWon) => string.Join(',',
        from award in TemplateUtilTools.FormatKeyNumber(awards, [','], [':'])
        let count = award.Value / (isWon ? 1 + (place / 3) : 3)
        where isWon || count > 0
        select $"{award.Key}:{Math.Max(1, count)}");

    private Place PlaceOf(int number)
    {
        string[] place = World.Tables.Get<GameConfigData>().GetTemplate($"WorldBossMonsterPostion{number}")!.Value.Split(',');
        return new Place(TemplateUtilTools.FloatParse(place[0]), 0, TemplateUtilTools.FloatParse(place[2]), 0).Towards(Scene.Start);
    }

    private void Join(Player helper)
    {
        _fighters.Add(helper);
        helper.GoTo(Scene, Scene.Start with { X = (_fighters.Count - 3) * 3 });
        Soldier.Begin(helper, () => _boss!.Place);
    }

    private void TellRanks(Player player)
    {
        Player[] ranked = [.. Ranked];
        WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_HURT_RANK,
            [Math.Min(Listed, ranked.Length), .. ranked.Take(Listed).Index()
                .SelectMany(one =>
                    (object[])[one.Index + 1, new WideStr(one.Item.Name), (int)_boss!.WoundsBy(one.Item), one.Item.Nation])]);
        if (Array.IndexOf(ranked, player) is >= 0 and var place)
            WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_SELF_HURT_INFO, place + 1, (int)_boss!.WoundsBy(player));
    }
}
