using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>
/// A war for a city in which a player's guild takes part. One of the evening's battles decides it, if anybody fights there.
/// </summary>
/// <param name="Stake">The most that raiders can take.</param>
/// <param name="Treasure">The kind of the city's treasures.</param>
public sealed record CityWar(int City, Guild Attacker, Guild Defender, Booty Stake, GuildRareTreasureType Treasure)
{
    /// <summary>The side of a player's guild: 1 for the attackers, 2 for the defenders, 0 for other guilds.</summary>
    public int SideOf(Player player) => player.Guild.Length == 0 ? 0
        : player.Guild == Attacker.Name ? 1
        : player.Guild == Defender.Name ? 2
        : 0;

    internal bool Involves(Guild guild) => Attacker == guild || Defender == guild;
}

/// <summary>The loot of a raid.</summary>
public readonly record struct Booty(int Money, int Treasures);

/// <summary>
/// The week's wars for cities. By day guilds bid for the right to attack. In the evening the highest bidder fights the owner. If one of
/// them has players, a battle can decide the war. Otherwise chance does, and the stronger guild is more likely to win. Guilds of travellers
/// bid as well.
/// </summary>
public sealed partial class CityWars : IFeature
{
    /// <summary>The most cities that a guild can own, or raid in one evening: there are only so many battles.</summary>
    private const int MaxCities = 2;
    private const int DailyIncome = 5000;
    private const int PlunderDivisor = 10;
    private const int WarsPerHistory = 5;

    /// <summary>How many guilds of travellers bid without a request.</summary>
    private const int BidderCount = 4;

    private const int AttackersHaveWon = 1;
    private const int DefendersHaveWon = 4;

    private static readonly TimeSpan s_bidInterval = TimeSpan.FromMinutes(20);
    private static readonly TimeSpan s_petitionDelay = TimeSpan.FromMinutes(5);

    private sealed class Page
    {
        public Dictionary<int, City> Cities { get; } = [];

        /// <summary>The last day on which the cities paid their owners.</summary>
        public int Day { get; set; }
    }

    private sealed class City
    {
        public string Owner { get; set; } = "";

        /// <summary>The guild with the highest bid, and the bid.</summary>
        public string Bidder { get; set; } = "";
        public long Price { get; set; }

        /// <summary>A guild has paid the fixed price, which ends the auction.</summary>
        public bool IsSold { get; set; }

        /// <summary>The guild that attacks the city today, and the result of the war; 0 if it isn't decided.</summary>
        public string Attacker { get; set; } = "";
        public int Result { get; set; }

        /// <summary>Today's number of bids of each traveller guild.</summary>
        public Dictionary<string, int> Bids { get; } = [];

        /// <summary>The latest first.</summary>
        public List<War> Wars { get; } = [];
    }

    private sealed class War
    {
        public bool IsPlunder { get; set; }
        public string Time { get; set; } = "";
        public string Attacker { get; set; } = "";
        public string Defender { get; set; } = "";
        public int Result { get; set; }
        public long Money { get; set; }
        public int Treasures { get; set; }
    }

    private sealed class Wishes
    {
        /// <summary>The last day on which the member asked the guild's officers to bid.</summary>
        public int Day { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(world =>
        {
            world.EveryDay(TimeOnly.MinValue, () => StartDay(world));
            if (Calendar(world) is not { } calendar)
                return;
            foreach (WarKind kind in (WarKind[])[WarKind.ChiefCities, WarKind.OtherCities, WarKind.Plunder])
            {
                WarHours hours = calendar.HoursOf(kind);
                OnItsDays(hours.Opens, () => OpenAuctions(world));
                OnItsDays(hours.Opens.Add(s_petitionDelay), () => PetitionForTravellers(world));
                foreach (int index in Enumerable.Range(0, BidderCount))
                    OnItsDays(hours.Opens.Add((index + 1) * s_bidInterval),
                        () => BidForTravellers(world, TravellerBidders(world).ElementAtOrDefault(index)));
                OnItsDays(hours.Closes, () => CloseAuctions(world));

                // Players couldn't defend their cities if the server was off at this hour.
                foreach (var cities in world.Tables.Get<PlunderRegionBoundData>().GetAll()
                    .GroupBy(row => calendar.BeginOf(kind, row.Nation), static row => row.ID))
                    OnItsDays(cities.Key, () => ProtectCities(world, [.. cities]));
                OnItsDays(hours.Begins, () => TakeUnownedCities(world));
                OnItsDays(hours.Ends, () => DecideRemainingWars(features, world));

                void OnItsDays(TimeOnly time, Action action) => world.EveryDay(time, () =>
                {
                    if (KindToday(world) == kind)
                        action();
                });
            }
        });
        features.OnChanged(ObjPropDefine.PropGuildName, static player =>
        {
            if (player.Guild.Length == 0)
                player.World.After(TimeSpan.Zero, () => RemoveInvalidGuilds(player.World));
        });
        features.OnChanged(ObjPropDefine.PropNation, static player => RemoveInvalidGuilds(player.World));
        features.OnCommand("city", "city 11 Nine       gives a city to the guild whose name begins so", static (player, words) =>
        {
            if (words is not [var id, .. var name] || !int.TryParse(id, out int number) || RowOf(player.World, number) is null)
                return "There are the cities 10, 11, 12, 20, 21 and 22.";
            string start = string.Join(' ', name);
            CityAt(player.World, number).Owner = GuildBook.All(player.World)
                .FirstOrDefault(guild => start.Length > 0 && guild.Name.StartsWith(start, StringComparison.OrdinalIgnoreCase))?.Name
                ?? "";
            return $"City {number} belongs to {CityAt(player.World, number).Owner}.";
        });

        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_SUMMARY, static (player, request) => TellTown(player, request.Int()));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_LIST, static (player, _) => TellTowns(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY, static (player, _) => TellDates(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY_TODAY,
            static (player, _) => Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION, static (player, request) => Bid(player, isPlunder: true, request));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION, static (player, request) => Bid(player, isPlunder: false, request));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, static (player, request) => TellPlunder(player, request.Int()));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY,
            static (player, request) => TellOccupation(player, request.Int()));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_LIST, static (player, _) => TellAuctions(player, isPlunder: true));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_LIST, static (player, _) => TellAuctions(player, isPlunder: false));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_LIST, static (player, _) => TellWars(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_LIST, static (player, _) => TellWars(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST,
            static (player, request) => TellHistory(player, request.Int(), isPlunder: true));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST,
            static (player, request) => TellHistory(player, request.Int(), isPlunder: false));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_REQ, static (player, _) => Petition(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_LIST, static (player, _) => TellPetitions(player));

        void On(C2S_Battle_Sub_Msg type, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, type, handler);
    }

    /// <summary>A guild's first city, or 0.</summary>
    public static int CityOf(GameWorld world, Guild guild) => CitiesOf(world, guild).FirstOrDefault();

    public static int[] CitiesOf(GameWorld world, Guild guild)
        => [.. world.Notes<Page>().Cities.Where(pair => pair.Value.Owner == guild.Name).Select(static pair => pair.Key).Order()];

    /// <summary>The next wars with players. They take place at the same time, so no guild is in two of them.</summary>
    public static IReadOnlyList<CityWar> NextWars(GameWorld world)
    {
        CityWar[] open = [.. OpenWars(world)];
        int WarsOf(Guild guild) => open.Count(war => war.Involves(guild));

        // The guilds with the most wars start first, so that there is time for all of them.
        List<CityWar> next = [];
        foreach (CityWar war in open.OrderByDescending(war => WarsOf(war.Attacker) + WarsOf(war.Defender)))
        {
            if (!next.Exists(other => other.Involves(war.Attacker) || other.Involves(war.Defender)))
                next.Add(war);
        }
        return next;
    }

    /// <summary>Logs that the first fighters have arrived.</summary>
    public static void LogBegin(GameWorld world, CityWar? war)
    {
        if (war is not null)
            WarLog.Begun(world, war, IsRaid(world));
    }

    /// <summary>Applies the result of a battle to the war that it decides.</summary>
    /// <param name="winner">1 for the attackers. Any other number counts as a victory of the defenders.</param>
    /// <param name="loot">What the raiders have taken. If null, winners take the maximum.</param>
    public static void ApplyResult(GameWorld world, CityWar? war, int winner, Booty? loot = null)
    {
        if (war is not null && CityAt(world, war.City) is { Result: 0 } city && city.Attacker == war.Attacker.Name)
            EndWar(world, war.City, city, winner == 1, loot);
    }

    /// <summary>The undecided wars of guilds that have players. Of the raids, only those of this hour.</summary>
    private static IEnumerable<CityWar> OpenWars(GameWorld world)
    {
        // Raids start at different hours for the cities of each nation. IsPlunder is still false at the exact start, so a second is added.
        WarCalendar? raids = IsRaid(world) ? Calendar(world) : null;
        DateTime now = world.Now.DateTime.AddSeconds(1);
        foreach ((int id, City city) in world.Notes<Page>().Cities)
        {
            PlunderRegionBound row = RowOf(world, id)!;
            if (city.Result != 0 || raids?.IsPlunder(row.Nation, now) == false)
                continue;
            if (GuildBook.Find(world, city.Attacker) is not { } attacker || GuildBook.Find(world, city.Owner) is not { } owner)
                continue;
            if (attacker.HasPlayers(world) || owner.HasPlayers(world))
                yield return new(id, attacker, owner, StakeOf(owner, row), TreasureOf(row));
        }
    }

    private static WarCalendar? Calendar(GameWorld world) =>
        WarCalendar.Of(world.Tables.Get<CityAuctionData>(), world.Tables.Get<GuildPlunderData>());

    /// <summary>The hours of today's bids and wars. On a day without wars, those of a day with raids.</summary>
    private static WarHours HoursToday(GameWorld world) => Calendar(world)!.HoursOf(KindToday(world));

    private static WarKind KindToday(GameWorld world) => Calendar(world)?.KindOf(world.Now.DateTime) ?? WarKind.None;

    private static bool IsRaid(GameWorld world) => KindToday(world) == WarKind.Plunder;

    private static PlunderRegionBound? RowOf(GameWorld world, int city) => world.Tables.Get<PlunderRegionBoundData>().Find(city);

    private static GuildCityAuction PricesOf(GameWorld world, int city) => world.Tables.Get<GuildCityAuctionData>().Find(city)!;

    private static City CityAt(GameWorld world, int id)
    {
        Dictionary<int, City> cities = world.Notes<Page>().Cities;
        if (!cities.TryGetValue(id, out City? city))
            cities.Add(id, city = new City());
        return city;
    }

    /// <summary>Whether guilds can bid for a city today.</summary>
    private static bool IsAtStake(WarKind kind, PlunderRegionBound row, City city) => kind switch
    {
        WarKind.ChiefCities => row.IsChief == 1,
        WarKind.OtherCities => row.IsChief == 0,
        WarKind.Plunder => city.Owner.Length > 0,
        _ => false,
    };

    /// <summary>Chief cities produce flags of truce, the others levers.</summary>
    private static GuildRareTreasureType TreasureOf(PlunderRegionBound row) =>
        row.IsChief == 1 ? GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR : GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN;

    private static Booty StakeOf(Guild owner, PlunderRegionBound row) =>
        new(owner.Of(GuildNumType.GUILD_NUM_CAPITAL) / PlunderDivisor, Math.Min(1, owner.Treasures.GetValueOrDefault(TreasureOf(row))));

    /// <summary>Resets yesterday's auctions at midnight. Each city pays its owner. On a new server, some guilds get a city.</summary>
    private static void StartDay(GameWorld world)
    {
        Page page = world.Notes<Page>();
        bool isFirst = page.Day == 0;
        if (page.Day == world.Today)
            return;
        page.Day = world.Today;
        foreach (PlunderRegionBound row in world.Tables.Get<PlunderRegionBoundData>().GetAll())
        {
            City city = CityAt(world, row.ID);
            if (isFirst && row.ID % 10 < 2 && city.Owner.Length == 0)
                city.Owner = TravellerBidders(world).Where(guild => guild.Nation == row.Nation).ElementAtOrDefault(row.ID % 10)?.Name ?? "";

            // An undecided war costs nothing.
            if (city.Result == 0)
                Refund(world, city);
            (city.Bidder, city.Price, city.IsSold, city.Attacker, city.Result) = ("", 0, false, "", 0);
            city.Bids.Clear();
            if (GuildBook.Find(world, city.Owner) is not { } owner)
            {
                city.Owner = "";
                continue;
            }
            int before = owner.Of(GuildNumType.GUILD_NUM_CAPITAL);
            owner.Change(world, GuildNumType.GUILD_NUM_CAPITAL, DailyIncome);
            WarLog.MoneyChanged(
                world, owner, GuildLogNumType.GUILD_NUM_CHANGE_DAILY_GET, owner.Of(GuildNumType.GUILD_NUM_CAPITAL) - before);
            owner.Store(TreasureOf(row), 1);
        }
    }

    /// <summary>Removes guilds that don't exist any more, or belong to the other nation now, from cities, auctions and wars.</summary>
    private static void RemoveInvalidGuilds(GameWorld world)
    {
        bool isPlunder = IsRaid(world), hasChanged = false;
        foreach ((int id, City city) in world.Notes<Page>().Cities)
        {
            int nation = RowOf(world, id)!.Nation;
            bool IsLost(string name, bool isEnemy) =>
                name.Length > 0 && !(GuildBook.Find(world, name) is { } guild && guild.Nation == nation != isEnemy);

            if (IsLost(city.Owner, isEnemy: false))
                (city.Owner, hasChanged) = ("", true);
            if (city.Result != 0)
                continue;

            // There is nothing to plunder in a city without an owner.
            bool isPointless = isPlunder && city.Owner.Length == 0;
            if (IsLost(city.Bidder, isPlunder) || (isPointless && city.Bidder.Length > 0))
            {
                Refund(world, city);
                (city.Bidder, city.Price, city.IsSold, hasChanged) = ("", 0, false, true);
            }
            if (IsLost(city.Attacker, isPlunder) || (isPointless && city.Attacker.Length > 0))
                (city.Attacker, hasChanged) = ("", true);
        }
        if (!hasChanged)
            return;
        foreach (Player player in world.Players)
            TellTowns(player);
        TellAllWars(world);
    }

    /// <summary>
    /// Cancels the auctions and planned attacks on a guild's cities, and refunds the bids. Fails if one of them is to be attacked and the
    /// evening's wars have begun.
    /// </summary>
    public static bool MakePeace(GameWorld world, Guild guild)
    {
        City[] contested =
            [.. world.Notes<Page>().Cities.Values.Where(city => city.Owner == guild.Name && city is { Bidder.Length: > 0, Result: 0 })];
        if (TimeOnly.FromDateTime(world.Now.DateTime) >= HoursToday(world).Begins
            && Array.Exists(contested, static city => city.Attacker.Length > 0))
            return false;
        foreach (City city in contested)
        {
            Refund(world, city);
            (city.Bidder, city.Price, city.IsSold, city.Attacker) = ("", 0, false, "");
        }
        if (contested.Length > 0)
            TellAllWars(world);
        return true;
    }

    private static bool HasPeace(GameWorld world, City city) => GuildBook.Find(world, city.Owner)?.PeaceUntil > world.UnixTime;

    private static void OpenAuctions(GameWorld world)
    {
        TellAllWars(world);
        TellHours(world);
        if (IsRaid(world))
            return;
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(city => IsAtStake(KindToday(world), RowOf(world, city.Key)!, city.Value)))
            WarLog.Auctioned(world, GuildBook.Find(world, city.Owner), id);
    }

    /// <summary>Attackers take a city without an owner.</summary>
    private static void TakeUnownedCities(GameWorld world)
    {
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(static pair => pair.Value is { Attacker.Length: > 0, Owner.Length: 0, Result: 0 }).ToArray())
            EndWar(world, id, city, isTaken: true);
    }

    /// <summary>
    /// Decides at random the wars that no battle has decided, once the battles for cities are over. Stronger guilds have better chances.
    /// </summary>
    private static void DecideRemainingWars(FeatureTable features, GameWorld world)
    {
        if (features.Battles["area"].IsRunning || features.Battles["plunder"].IsRunning)
        {
            world.At(world.Now.AddMinutes(1), () => DecideRemainingWars(features, world));
            return;
        }
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(static pair => pair.Value is { Attacker.Length: > 0, Result: 0 }).ToArray())
        {
            double attack = GuildBook.Find(world, city.Attacker)?.Power(world) ?? 0;
            double defence = GuildBook.Find(world, city.Owner)?.Power(world) ?? 0;
            EndWar(world, id, city, Random.Shared.NextDouble() * (attack + defence) < attack);
        }
    }

    private static void EndWar(GameWorld world, int id, City city, bool isTaken, Booty? loot = null)
    {
        PlunderRegionBound row = RowOf(world, id)!;
        Guild? attacker = GuildBook.Find(world, city.Attacker), owner = GuildBook.Find(world, city.Owner);
        var war = new War
        {
            IsPlunder = IsRaid(world), Time = $"{world.Now:yyyy-MM-dd HH:mm}", Attacker = city.Attacker, Defender = city.Owner,
            Result = isTaken ? AttackersHaveWon : DefendersHaveWon,
        };
        city.Result = war.Result;
        if (isTaken && attacker is not null && !war.IsPlunder)
        {
            city.Owner = attacker.Name;
        }
        else if (war.IsPlunder && attacker is not null && owner is not null)
        {
            // The owner may have spent some money since the battle began.
            Booty max = StakeOf(owner, row), taken = loot ?? (isTaken ? max : default);
            GuildRareTreasureType treasure = TreasureOf(row);
            war.Money = Math.Min(taken.Money, owner.Of(GuildNumType.GUILD_NUM_CAPITAL));
            war.Treasures = Math.Min(taken.Treasures, max.Treasures);

            // War loot may exceed the capacity of the treasury and the storehouse.
            attacker.Treasures[treasure] = attacker.Treasures.GetValueOrDefault(treasure) + war.Treasures;
            owner.Change(world, GuildNumType.GUILD_NUM_CAPITAL, -(int)war.Money);
            attacker.AddBeyondLimit(world, GuildNumType.GUILD_NUM_CAPITAL, (int)war.Money);
            attacker.Gained += (int)war.Money;
            owner.Treasures[treasure] = owner.Treasures.GetValueOrDefault(treasure) - war.Treasures;
            WarLog.Raided(world, attacker, owner, id, new((int)war.Money, war.Treasures), treasure);
            TellEnd(attacker, "guild_raid_won");
            TellEnd(owner, "guild_raid_lost");
        }
        if (!war.IsPlunder)
        {
            WarLog.Fought(world, attacker, owner, id, isTaken);
            TellEnd(attacker, isTaken ? "guild_war_won" : "guild_war_lost");
            TellEnd(owner, isTaken ? "guild_war_lost" : "guild_war_won");
        }
        city.Wars.Insert(0, war);
        if (city.Wars.Count > WarsPerHistory * 2)
            city.Wars.RemoveAt(city.Wars.Count - 1);
        foreach (Player player in world.Players)
            TellTowns(player);
        TellAllWars(world);

        void TellEnd(Guild? guild, string notice)
        {
            foreach (Player member in guild?.Roles(world) ?? [])
                Notices.Announce(member, notice, row.Name, $"{war.Money:N0}");
        }
    }
}
