using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Dungeons;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.LocalServer.Features.Guilds.GuildEvening;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>
/// The hall of a guild while somebody is there. On evenings wine is poured, thieves climb over the wall, and a beast is let loose.
/// </summary>
internal sealed class Hall(GameWorld world, Scene scene, Guild guild) : Run(world, scene)
{
    private const string Host = "npc0003011";
    private const int MostGuests = 4;
    private const int SecondsForCup = 6;
    private const int BeastHealth = 8;
    private const int Listed = 10;
    private const int ThievesEach = 2;
    private const int Nobody = -1;

    /// <summary>Who has taken on thieves is known by such a number.</summary>
    private const int FirstGroup = 100_000;

    /// <summary>The last day on which somebody has driven out thieves.</summary>
    private sealed class ThiefHunt
    {
        public int Day { get; set; }
    }

    private readonly List<Player> _guests = [];
    private readonly HashSet<string> _drinkers = [];
    private readonly HashSet<Player> _fighters = [];
    private readonly Dictionary<int, List<Fighter>> _thieves = [];
    private readonly List<Body> _dancers = [];
    private Monster? _beast;
    private Body? _thief;
    private int _groups;
    private int _seconds;

    /// <summary>How many drink together tonight.</summary>
    public int Drinkers => _drinkers.Count;

    /// <summary>A beast that players have struck doesn't recover while they are out for a moment, and they have their part of it.</summary>
    protected override bool IsForAll => _beast is not null && Ranked.Any(static one => one.Traveller is null);

    private IEnumerable<Player> Ranked => _fighters.Where(one => _beast!.WoundsBy(one) > 0).OrderByDescending(one => _beast!.WoundsBy(one));

    /// <summary>Somebody has emptied a cup.</summary>
    public void Drink(Player who)
    {
        if (_drinkers.Add(who.Name))
            TellDrinkers();
    }

    /// <summary>A team of members takes on the thieves.</summary>
    public void TakeOn(Player leader)
    {
        if (_thief is null || GroupOf(leader) >= FirstGroup || leader.State<Membership>().Team is not { } team
            || team.Leader.Player != leader
            || team.Members.Count < World.Constant("GuildBreakTeamMateCount") || team.Players.Any(static one => one.Guild.Length == 0)
            || team.Players.Any(one => one.Guild != leader.Guild))
            return;
        if (leader.Notes<ThiefHunt>().Day == World.Today)
        {
            Notices.Tell(leader, "TeamPanel_TimesNotEoungh");
            return;
        }
        int group = FirstGroup + _groups++;
        Place place = World.PlaceOf("guild_store");
        _thieves[group] = [];
        foreach (Player member in team.Players.Where(member => member.Scene == Scene))
        {
            member.Set(ObjPropDefine.PropGroupID, group);
            for (int i = 0; i < ThievesEach; i++)
                _thieves[group].Add((Fighter)World.Summon("guild_thief", Scene,
                    place with { X = place.X + (_thieves[group].Count * 2) - 4 }));
        }
    }

    /// <summary>Somebody fights the thieves no more.</summary>
    public static void LetGo(Player player)
    {
        if (GroupOf(player) >= FirstGroup)
            player.Set(ObjPropDefine.PropGroupID, Nobody);
    }

    protected internal override void OnReady(Player player)
    {
        TellDrinkers();
        if (_beast is not null)
            TellBeast();
    }

    protected internal override void OnLeave(Player player) => LetGo(player);

    protected override void OnEnter(Player player) => _fighters.Add(player);

    protected override void OnBeat()
    {
        _seconds++;
        MakeRoomForCompanions();
        bool feasts = IsOn(World, GuildActivityMode.Dinner), thieving = IsOn(World, GuildActivityMode.Break);
        bool hunts = IsOn(World, GuildActivityMode.Boss) && guild.BeastDay != World.Today;
        if (feasts && _dancers.Count == 0)
            BeginFeast();
        else if (!feasts && _dancers.Count > 0)
            EndFeast();
        if (thieving && _thief is null)
            _thief = World.Summon("npc_thief", Scene, World.PlaceOf("guild_store"));
        else if (!thieving && _thief is not null)
            DriveOut();
        if (hunts && _beast is null)
            LetLoose();
        else if (!hunts && _beast is not null)
            Finish(isBeaten: false);
        if (feasts && _seconds % SecondsForCup == 0 && _guests.Find(guest => !_drinkers.Contains(guest.Name)) is { } thirsty)
            Drink(thirsty);
        if (_beast is not null && _seconds % 2 == 0)
            TellBeast();
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        if (who == _beast)
            Finish(isBeaten: true);
        foreach ((int group, List<Fighter> left) in _thieves.ToArray())
            if (left.Remove(who) && left.Count == 0)
                Win(group);
    }

    protected override void OnEnd(bool isWon)
    {
    }

    private static int GroupOf(Player player) => player.Get(ObjPropDefine.PropGroupID, Nobody);

    /// <summary>A guest who comes along with a player as well is there only once.</summary>
    private void MakeRoomForCompanions()
    {
        foreach (Player guest in _guests.Where(guest => IsHereToo(guest.Name, guest)).ToArray())
        {
            Scene.Remove(guest);
            _guests.Remove(guest);
        }
    }

    private bool IsHereToo(string name, Player? guest = null) => Scene.Bodies.OfType<Player>().Any(one => one != guest && one.Name == name);

    /// <summary>Some of the guild's travellers come home for the evening.</summary>
    private void CallGuests()
    {
        Place table = World.PlaceOf("guild_wine");
        foreach (Player member in guild.Roles(World)
            .Where(role => role.Traveller is not null && !IsHereToo(role.Name))
            .Take(MostGuests - _guests.Count).ToArray())
        {
            Player guest = member.Traveller!.CreateRole(World);
            guest.Set(ObjPropDefine.PropGuildName, guild.Name);
            _guests.Add(guest);
            guest.GoTo(Scene, (table with { X = table.X + 3 - (_guests.Count * 2), Z = table.Z + 4 }).Towards(table));
        }
    }

    private void BeginFeast()
    {
        CallGuests();
        Place stage = World.PlaceOf("guild_stage"), table = World.PlaceOf("guild_wine");
        for (int i = -1; i <= 1; i++)
            _dancers.Add(World.Summon("npc_dancer", Scene, (stage with { Z = stage.Z + (i * 3) }).Towards(table)));
    }

    private void EndFeast()
    {
        _dancers.ForEach(Scene.Remove);
        _dancers.Clear();
        _drinkers.Clear();
    }

    private void DriveOut()
    {
        Scene.Remove(_thief!);
        _thief = null;
        foreach (Fighter left in _thieves.Values.SelectMany(static group => group).Where(static one => !one.IsDead))
            Scene.Remove(left);
        _thieves.Clear();
        foreach (Player player in Scene.Players)
            LetGo(player);
    }

    private void Win(int group)
    {
        _thieves.Remove(group);
        foreach (Player player in Scene.Players.Where(player => GroupOf(player) == group))
        {
            const string money = "CapitalCopper:400", things = "Item2010001:3";
            LetGo(player);

            // Who has had his part today only helps.
            if (player.Notes<ThiefHunt>().Day == World.Today)
                continue;
            player.Notes<ThiefHunt>().Day = World.Today;
            Purse.Gain(player, 40, Currency.Guild);
            Awards.Give(player, $"{money},{things}", "guild_letter_evening");
            Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_BREAK);
            GuildEvening.Tell(player, SC_GUILD_DINE.SC_GUILD_DANCING_INBREAK_AWARD, money, things);
        }
    }

    private void LetLoose()
    {
        CallGuests();
        _beast = (Monster)World.Summon("guild_beast", Scene, World.PlaceOf("guild_court"));
        _beast.Grow(6 + (guild.Level * 6), BeastHealth);
        foreach (Player guest in _guests)
        {
            _fighters.Add(guest);
            Soldier.Begin(guest, () => _beast?.Place ?? World.PlaceOf("guild_wine"));
        }
        foreach (Player player in Scene.Players)
            TellBoss(player);
    }

    private void TellBeast()
    {
        Player[] ranked = [.. Ranked];
        foreach (Player player in Scene.Players)
        {
            GuildEvening.Tell(player, SC_GUILD_DINE.SC_GUILD_BOSS_HP_PERCENT, (int)(_beast!.HP * 100 / Math.Max(_beast.MaxHP, 1)));
            WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_HURT_RANK,
                [Math.Min(Listed, ranked.Length), .. ranked.Take(Listed).Index().SelectMany(
                    one => (object[])[one.Index + 1, new WideStr(one.Item.Name), (int)_beast.WoundsBy(one.Item), one.Item.Nation])]);
            if (Array.IndexOf(ranked, player) is >= 0 and var place)
                WorldBosses.Tell(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_SELF_HURT_INFO, place + 1, (int)_beast.WoundsBy(player));
        }
    }

    /// <summary>Whoever has struck it gets his part: the more, the harder he has.</summary>
    private void Finish(bool isBeaten)
    {
        TellBeast();
        foreach ((int place, Player player) in Ranked.Index().Where(static one => one.Item.Traveller is null).ToArray())
        {
            if (guild.Member(player) is null)
                continue;
            Purse.Gain(player, isBeaten ? Math.Max(60 - (place * 10), 20) : 10, Currency.Guild);
            Awards.Give(player,
                $"CapitalCopper:{(isBeaten ? 1500 : 500) / (place + 1)},Item2010001:{(isBeaten ? 6 : 2)}", "guild_letter_evening");
        }
        if (isBeaten)
            guild.Change(World, GuildNumType.GUILD_NUM_FANRONGDU, 10);
        else
            Scene.Remove(_beast!);
        guild.BeastDay = World.Today;
        _beast = null;
        foreach (Player player in Scene.Players)
            TellBoss(player);
    }

    private void TellDrinkers()
    {
        if (Drinkers > 0 && Scene.Bodies.FirstOrDefault(static body => body.Get(ObjPropDefine.PropConfig, "") == Host) is { } host)
            foreach (Player player in Scene.Players)
                GuildEvening.Tell(player, SC_GUILD_DINE.SC_GUILD_DINE_MAX_NUM, Drinkers, host.Id);
    }
}
