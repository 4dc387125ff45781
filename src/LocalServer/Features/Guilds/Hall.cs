/*
 * Runs a guild hall's evening from a one-second tick. OnSecond compares the activities that are on
 * with what stands in the hall, and starts or ends the feast, the thieves' raid or the beast when
 * the two differ; _dancers, _thief and _beast double as the signs that an event has begun. Guests,
 * which are roles created for travellers of the guild, are shared by the feast and the beast.
 * Player actions arrive through AddDrinker and FightThieves, and deaths through OnDeath, which
 * leads to the awards. The group id set on a player is the key into _thieves, so both must be
 * cleared together.
 */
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

/// <summary>The hall of a guild. The evening events are a feast with wine, a fight against thieves, and a beast.</summary>
internal sealed class Hall(GameWorld world, Scene scene, Guild guild) : Run(world, scene)
{
    private const string HostId = "npc0003011";
    private const int MaxTravellerGuests = 4;
    private const int SecondsBetweenCups = 6;
    private const int BeastHealthFactor = 8;
    private const int RankListLength = 10;
    private const int ThievesPerMember = 2;
    private const int NoGroup = -1;

    /// <summary>Groups that fight thieves have ids from here on.</summary>
    private const int FirstGroupId = 100_000;

    /// <summary>The last day on which the player got the award for thieves.</summary>
    private sealed class ThiefHunt
    {
        public int Day { get; set; }
    }

    /// <summary>
    /// Neither EndFeast nor EndBeast empties this list, so guests from the feast are still there
    /// for the beast and BringGuests only fills the places left.
    /// </summary>
    private readonly List<Player> _guests = [];
    /// <summary>
    /// Holds names, not players, so a traveller who replaces a guest of the same name isn't counted
    /// twice.
    /// </summary>
    private readonly HashSet<string> _drinkers = [];
    /// <summary>
    /// Everyone who has entered, and the guests. Nobody is taken out on leaving, so a player who
    /// goes away keeps their rank; FightersByDamage passes over those who did no damage.
    /// </summary>
    private readonly HashSet<Player> _fighters = [];
    /// <summary>
    /// The living thieves of each group. An entry goes when its last thief dies or when the
    /// activity ends.
    /// </summary>
    private readonly Dictionary<int, List<Fighter>> _thieves = [];
    private readonly List<Entity> _dancers = [];
    private Monster? _beast;
    private Entity? _thief;
    private int _groupCount;
    private int _seconds;

    /// <summary>How many have drunk at the current feast. The count starts again if the hall has closed meanwhile.</summary>
    public int Drinkers => _drinkers.Count;

    /// <summary>The run doesn't end while players may come back to a beast that they have wounded.</summary>
    protected override bool IsForAll => _beast is not null && FightersByDamage.Any(static fighter => fighter.Traveller is null);

    /// <summary>
    /// Needs a beast, and is evaluated only when enumerated: finish reading it before _beast is set
    /// to null.
    /// </summary>
    private IEnumerable<Player> FightersByDamage =>
        _fighters.Where(fighter => _beast!.DamageFrom(fighter) > 0).OrderByDescending(fighter => _beast!.DamageFrom(fighter));

    /// <summary>Counts a player among those who have drunk.</summary>
    public void AddDrinker(Player player)
    {
        if (_drinkers.Add(player.Name))
            TellDrinkers();
    }

    /// <summary>Summons thieves for a team of guild members.</summary>
    public void FightThieves(Player leader)
    {
        if (_thief is null || GroupOf(leader) >= FirstGroupId || leader.State<Membership>().Team is not { } team
            || team.Leader.Player != leader
            || team.Members.Count < World.Constant("GuildBreakTeamMateCount") || team.Players.Any(static member => member.Guild.Length == 0)
            || team.Players.Any(member => member.Guild != leader.Guild))
            return;
        // This looks at the leader's day alone. A member who already has today's award may still
        // fight, and GiveAwardsToGroup passes over them.
        if (leader.Notes<ThiefHunt>().Day == World.Today)
        {
            Notices.Show(leader, "TeamPanel_TimesNotEoungh");
            return;
        }
        int group = FirstGroupId + _groupCount++;
        Position position = World.PositionOf("guild_store");
        _thieves[group] = [];
        // Team members in other scenes get no group id and add no thieves, so the size of the
        // fight follows those who are here.
        foreach (Player member in team.Players.Where(member => member.Scene == Scene))
        {
            member.Set(ObjPropDefine.PropGroupID, group);
            // The growing count spaces the thieves 2 apart: the first member's stand at X - 4 and
            // X - 2, the second's at X and X + 2.
            for (int i = 0; i < ThievesPerMember; i++)
                _thieves[group].Add((Fighter)World.Spawn("guild_thief", Scene,
                    position with { X = position.X + (_thieves[group].Count * 2) - 4 }));
        }
    }

    /// <summary>Removes the player from a group that fights thieves.</summary>
    public static void LeaveGroup(Player player)
    {
        // Lower ids belong to other uses of the property and are left alone.
        if (GroupOf(player) >= FirstGroupId)
            player.Set(ObjPropDefine.PropGroupID, NoGroup);
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        // Both messages go to all players in the scene, so an arrival also refreshes the display
        // of those already here.
        TellDrinkers();
        if (_beast is not null)
            TellBeast();
    }

    /// <summary>
    /// Without the group id, a player who leaves no longer matches in GiveAwardsToGroup and gets
    /// nothing for that fight.
    /// </summary>
    protected internal override void OnLeave(Player player) => LeaveGroup(player);

    protected override void OnEnter(Player player) => _fighters.Add(player);

    protected override void OnSecond()
    {
        _seconds++;
        RemoveDuplicates();
        bool isFeast = IsOn(World, GuildActivityMode.Dinner), isThiefTime = IsOn(World, GuildActivityMode.Break);
        // EndBeast sets BeastDay to today, which makes this false and keeps the next tick from
        // summoning a second beast.
        bool isBeastTime = IsOn(World, GuildActivityMode.Boss) && guild.BeastDay != World.Today;
        if (isFeast && _dancers.Count == 0)
            BeginFeast();
        else if (!isFeast && _dancers.Count > 0)
            EndFeast();
        if (isThiefTime && _thief is null)
            _thief = World.Spawn("npc_thief", Scene, World.PositionOf("guild_store"));
        else if (!isThiefTime && _thief is not null)
            RemoveThieves();
        if (isBeastTime && _beast is null)
            SummonBeast();
        else if (!isBeastTime && _beast is not null)
            EndBeast(isBeaten: false);
        // Guests drink by themselves, one every 6 seconds, so four guests need 24 seconds.
        if (isFeast && _seconds % SecondsBetweenCups == 0 && _guests.Find(guest => !_drinkers.Contains(guest.Name)) is { } drinker)
            AddDrinker(drinker);
        if (_beast is not null && _seconds % 2 == 0)
            TellBeast();
    }

    protected override void OnDeath(Fighter victim, Fighter? killer)
    {
        if (victim == _beast)
            EndBeast(isBeaten: true);
        // Loops over a copy, because GiveAwardsToGroup removes the finished group from _thieves.
        foreach ((int group, List<Fighter> thieves) in _thieves.ToArray())
            if (thieves.Remove(victim) && thieves.Count == 0)
                GiveAwardsToGroup(group);
    }

    protected override void OnEnd(bool isWon)
    {
    }

    private static int GroupOf(Player player) => player.Get(ObjPropDefine.PropGroupID, NoGroup);

    /// <summary>Removes guests whose traveller has also come, for example with a team.</summary>
    private void RemoveDuplicates()
    {
        // The guest is passed as the exception; otherwise it would match its own name and be
        // removed each time. The copy is needed because the loop shortens _guests.
        foreach (Player guest in _guests.Where(guest => IsPresent(guest.Name, guest)).ToArray())
        {
            Scene.Remove(guest);
            _guests.Remove(guest);
        }
    }

    private bool IsPresent(string name, Player? guest = null) =>
        Scene.Entities.OfType<Player>().Any(other => other != guest && other.Name == name);

    /// <summary>Brings some of the guild's travellers into the hall.</summary>
    private void BringGuests()
    {
        Position table = World.PositionOf("guild_wine");
        // Takes nobody when the hall already has its four guests; with three left from the feast,
        // one more may come. The choice is fixed by ToArray before GoTo changes who is in the
        // scene.
        foreach (Player member in guild.Roles(World)
            .Where(role => role.Traveller is not null && !IsPresent(role.Name))
            .Take(MaxTravellerGuests - _guests.Count).ToArray())
        {
            Player guest = member.Traveller!.CreateRole(World);
            guest.Set(ObjPropDefine.PropGuildName, guild.Name);
            // Added before the place is calculated, so the count starts at 1: the four guests
            // stand at X + 1, X - 1, X - 3 and X - 5 from the table.
            _guests.Add(guest);
            guest.GoTo(Scene, (table with { X = table.X + 3 - (_guests.Count * 2), Z = table.Z + 4 }).Towards(table));
        }
    }

    private void BeginFeast()
    {
        BringGuests();
        Position stage = World.PositionOf("guild_stage"), table = World.PositionOf("guild_wine");
        for (int i = -1; i <= 1; i++)
            _dancers.Add(World.Spawn("npc_dancer", Scene, (stage with { Z = stage.Z + (i * 3) }).Towards(table)));
    }

    private void EndFeast()
    {
        _dancers.ForEach(Scene.Remove);
        _dancers.Clear();
        // The names must go, or the next feast in this hall would start with the old count and
        // those players couldn't be counted again.
        _drinkers.Clear();
    }

    private void RemoveThieves()
    {
        Scene.Remove(_thief!);
        _thief = null;
        foreach (Fighter left in _thieves.Values.SelectMany(static group => group).Where(static thief => !thief.IsDead))
            Scene.Remove(left);
        // Cleared after the loop, which reads the groups lazily. Groups that haven't finished get
        // no award, and their members lose the id below.
        _thieves.Clear();
        foreach (Player player in Scene.Players)
            LeaveGroup(player);
    }

    private void GiveAwardsToGroup(int group)
    {
        _thieves.Remove(group);
        foreach (Player player in Scene.Players.Where(player => GroupOf(player) == group))
        {
            const string money = "CapitalCopper:400", things = "Item2010001:3";
            // Comes before the check of the day, so that players without a new award are also
            // released from the group.
            LeaveGroup(player);

            // There is one award a day.
            if (player.Notes<ThiefHunt>().Day == World.Today)
                continue;
            player.Notes<ThiefHunt>().Day = World.Today;
            Purse.Gain(player, 40, Currency.Guild);
            Awards.Give(player, $"{money},{things}", "guild_letter_evening");
            DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_BREAK);
            GuildEvening.Send(player, SC_GUILD_DINE.SC_GUILD_DANCING_INBREAK_AWARD, money, things);
        }
    }

    private void SummonBeast()
    {
        BringGuests();
        _beast = (Monster)World.Spawn("guild_beast", Scene, World.PositionOf("guild_court"));
        // A guild of level 1 meets a beast of level 12, one of level 5 a beast of level 36.
        _beast.SetLevel(6 + (guild.Level * 6), BeastHealthFactor);
        foreach (Player guest in _guests)
        {
            _fighters.Add(guest);
            // The function reads _beast each time it is called, so the guests' target becomes the
            // wine table once the beast is gone.
            SoldierController.TakeOver(guest, () => _beast?.Position ?? World.PositionOf("guild_wine"));
        }
        foreach (Player player in Scene.Players)
            TellBoss(player);
    }

    private void TellBeast()
    {
        Player[] ranked = [.. FightersByDamage];
        foreach (Player player in Scene.Players)
        {
            // Whole percent, rounded down: 9 of 1000 is sent as 0 although the beast lives. The
            // maximum of at least 1 prevents a division by zero.
            GuildEvening.Send(player, SC_GUILD_DINE.SC_GUILD_BOSS_HP_PERCENT, (int)(_beast!.HP * 100 / Math.Max(_beast.MaxHP, 1)));
            // The number of entries comes first, then four values for each: rank from 1, name,
            // damage and nation. Twelve fighters give 10 and forty values.
            WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_ACTIVE_HURT_RANK,
                [Math.Min(RankListLength, ranked.Length), .. ranked.Take(RankListLength).Index().SelectMany(
                    entry => (object[])[entry.Index + 1, new WideStr(entry.Item.Name), (int)_beast.DamageFrom(entry.Item),
                        entry.Item.Nation])]);
            // IndexOf gives -1 for a player who hasn't wounded the beast. Others learn their own
            // rank even when it is below the list.
            if (Array.IndexOf(ranked, player) is >= 0 and var rank)
                WorldBosses.Send(player, SC_WORLD_BOSS_MSG.SC_WORLD_BOSS_SELF_HURT_INFO, rank + 1, (int)_beast.DamageFrom(player));
        }
    }

    /// <summary>The guild's players who have wounded the beast get an award by their rank.</summary>
    private void EndBeast(bool isBeaten)
    {
        TellBeast();
        // Ranks are numbered before the guests are filtered out, so a player behind one guest has
        // rank 1, not 0.
        foreach ((int rank, Player player) in FightersByDamage.Index().Where(static entry => entry.Item.Traveller is null).ToArray())
        {
            if (guild.Member(player) is null)
                continue;
            // For a beaten beast the ranks from 0 on get 60, 50, 40, 30 and then 20 each. The
            // copper below is divided by the place: 1500, 750, 500.
            Purse.Gain(player, isBeaten ? Math.Max(60 - (rank * 10), 20) : 10, Currency.Guild);
            Awards.Give(player,
                $"CapitalCopper:{(isBeaten ? 1500 : 500) / (rank + 1)},Item2010001:{(isBeaten ? 6 : 2)}", "guild_letter_evening");
        }
        if (isBeaten)
            guild.Change(World, GuildNumType.GUILD_NUM_FANRONGDU, 10);
        else
            Scene.Remove(_beast!);
        guild.BeastDay = World.Today;
        // Only now, since TellBeast and the ranking above read the beast's damage.
        _beast = null;
        foreach (Player player in Scene.Players)
            TellBoss(player);
    }

    private void TellDrinkers()
    {
        if (Drinkers > 0 && Scene.Entities.FirstOrDefault(static entity => entity.Get(ObjPropDefine.PropConfig, "") == HostId) is { } host)
            foreach (Player player in Scene.Players)
                GuildEvening.Send(player, SC_GUILD_DINE.SC_GUILD_DINE_MAX_NUM, Drinkers, host.Id);
    }
}
