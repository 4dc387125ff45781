using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>A war for a city that players have a part in: a battle of that evening decides it.</summary>
/// <param name="Stake">What raiders can carry away.</param>
/// <param name="Treasure">The kind of treasure that lies there.</param>
public sealed record CityWar(int City, Guild Attacks, Guild Defends, Booty Stake, GuildRareTreasureType Treasure)
{
    /// <summary>The side on which a player's guild fights, 1 for the attackers; 0 for whoever belongs to neither.</summary>
    public int SideOf(Player player) => player.Guild.Length == 0 ? 0
        : player.Guild == Attacks.Name ? 1
        : player.Guild == Defends.Name ? 2
        : 0;

    internal bool Has(Guild guild) => Attacks == guild || Defends == guild;
}

/// <summary>What one guild takes from another.</summary>
public readonly record struct Booty(int Money, int Treasures);

/// <summary>
/// The week's wars for cities. By day guilds bid for the right to attack; in the evening whoever has won it fights the owner. Wars in which
/// players have a part are fought in the battles of that evening, all others by the guilds' strength. Travellers' guilds bid as well.
/// </summary>
public sealed partial class CityWars : IFeature
{
    /// <summary>A guild holds no more, nor does it raid more in one evening: there are battles for so many.</summary>
    private const int MostCities = 2;
    private const int Income = 5000;
    private const int PlunderShare = 10;
    private const int MostWars = 5;

    /// <summary>How many guilds of travellers bid by themselves.</summary>
    private const int Bidding = 4;

    private const int AttackersHaveWon = 1;
    private const int DefendersHaveWon = 4;

    private static readonly TimeSpan s_betweenBidders = TimeSpan.FromMinutes(20);
    private static readonly TimeSpan s_untilWishes = TimeSpan.FromMinutes(5);

    private sealed class Page
    {
        public Dictionary<int, City> Cities { get; } = [];

        /// <summary>The last day for which the cities have paid.</summary>
        public int Day { get; set; }
    }

    private sealed class City
    {
        public string Owner { get; set; } = "";

        /// <summary>Who leads the bidding, and with how much.</summary>
        public string Bidder { get; set; } = "";
        public long Price { get; set; }

        /// <summary>Somebody has paid the fixed price.</summary>
        public bool IsSold { get; set; }

        /// <summary>The guild that attacks it today, and how that went; 0 for not yet.</summary>
        public string Attacker { get; set; } = "";
        public int Result { get; set; }

        /// <summary>How often guilds of travellers have bid today.</summary>
        public Dictionary<string, int> Bids { get; } = [];

        /// <summary>The latest comes first.</summary>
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
        /// <summary>The day on which a member asked his masters to bid.</summary>
        public int Day { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(world =>
        {
            world.EveryDay(TimeOnly.MinValue, () => Reckon(world));
            if (Calendar(world) is not { } calendar)
                return;
            foreach (WarKind kind in (WarKind[])[WarKind.ChiefCities, WarKind.OtherCities, WarKind.Plunder])
            {
                WarHours hours = calendar.HoursOf(kind);
                OnItsDays(hours.Opens, () => OpenAuctions(world));
                OnItsDays(hours.Opens.Add(s_untilWishes), () => LetWish(world));
                foreach (int place in Enumerable.Range(0, Bidding))
                    OnItsDays(hours.Opens.Add((place + 1) * s_betweenBidders),
                        () => LetBid(world, Bidders(world).ElementAtOrDefault(place)));
                OnItsDays(hours.Closes, () => Close(world));

                // The server may have been there until now.
                foreach (var cities in world.Tables.Get<PlunderRegionBoundData>().GetAll()
                    .GroupBy(row => calendar.BeginOf(kind, row.Nation), static row => row.ID))
                    OnItsDays(cities.Key, () => Spare(world, [.. cities]));
                OnItsDays(hours.Begins, () => TakeFree(world));
                OnItsDays(hours.Ends, () => SettleAll(features, world));

                void OnItsDays(TimeOnly hour, Action act) => world.EveryDay(hour, () =>
                {
                    if (Kind(world) == kind)
                        act();
                });
            }
        });
        features.OnChange(ObjPropDefine.PropGuildName, static player =>
        {
            if (player.Guild.Length == 0)
                player.World.After(TimeSpan.Zero, () => Free(player.World));
        });
        features.OnChange(ObjPropDefine.PropNation, static player => Free(player.World));
        features.OnCommand("city", "city 11 Nine       gives a city to the guild whose name begins so", static (player, words) =>
        {
            if (words is not [var id, .. var name] || !int.TryParse(id, out int number) || RowOf(player.World, number) is null)
                return "There are the cities 10, 11, 12, 20, 21 and 22.";
            string begins = string.Join(' ', name);
            CityAt(player.World, number).Owner = GuildBook.All(player.World)
                .FirstOrDefault(guild => begins.Length > 0 && guild.Name.StartsWith(begins, StringComparison.OrdinalIgnoreCase))?.Name
                ?? "";
            return $"City {number} belongs to {CityAt(player.World, number).Owner}.";
        });

        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_SUMMARY, static (player, request) => TellTown(player, request.Int()));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_LIST, static (player, _) => TellTowns(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY, static (player, _) => TellDates(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY_TODAY,
            static (player, _) => Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY));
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

        void On(C2S_Battle_Sub_Msg what, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, what, answer);
    }

    /// <summary>The first city of a guild; 0 for none.</summary>
    public static int CityOf(GameWorld world, Guild guild) => CitiesOf(world, guild).FirstOrDefault();

    public static int[] CitiesOf(GameWorld world, Guild guild)
        => [.. world.Notes<Page>().Cities.Where(one => one.Value.Owner == guild.Name).Select(static one => one.Key).Order()];

    /// <summary>The wars that are fought next, at the same time: those in which players have a part, and no guild in two of them.</summary>
    public static IReadOnlyList<CityWar> Next(GameWorld world)
    {
        CityWar[] open = [.. Open(world)];
        int WarsOf(Guild guild) => open.Count(war => war.Has(guild));

        // Whoever has several begins first, so that there is time for all of them.
        List<CityWar> next = [];
        foreach (CityWar war in open.OrderByDescending(war => WarsOf(war.Attacks) + WarsOf(war.Defends)))
        {
            if (!next.Exists(other => other.Has(war.Attacks) || other.Has(war.Defends)))
                next.Add(war);
        }
        return next;
    }

    /// <summary>The first fighters have come.</summary>
    public static void Begin(GameWorld world, CityWar? war)
    {
        if (war is not null)
            WarLog.Begun(world, war, IsRaid(world));
    }

    /// <summary>A battle is over, and with it the war that was fought there.</summary>
    /// <param name="winner">1 for the attackers; everybody else has held the city.</param>
    /// <param name="loot">What raiders have carried away. Without it, winners take all that they can.</param>
    public static void Settle(GameWorld world, CityWar? war, int winner, Booty? loot = null)
    {
        if (war is not null && CityAt(world, war.City) is { Result: 0 } city && city.Attacker == war.Attacks.Name)
            End(world, war.City, city, winner == 1, loot);
    }

    /// <summary>The wars of this hour that aren't decided yet, and in which players have a part.</summary>
    private static IEnumerable<CityWar> Open(GameWorld world)
    {
        // Raids have hours for each nation's cities, whose first second doesn't belong to them.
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

    /// <summary>Today's hours; on a day without wars, those of raids.</summary>
    private static WarHours HoursToday(GameWorld world) => Calendar(world)!.HoursOf(Kind(world));

    private static WarKind Kind(GameWorld world) => Calendar(world)?.KindOf(world.Now.DateTime) ?? WarKind.None;

    private static bool IsRaid(GameWorld world) => Kind(world) == WarKind.Plunder;

    private static PlunderRegionBound? RowOf(GameWorld world, int city) => world.Tables.Get<PlunderRegionBoundData>().Find(city);

    private static GuildCityAuction PricesOf(GameWorld world, int city) => world.Tables.Get<GuildCityAuctionData>().Find(city)!;

    private static City CityAt(GameWorld world, int id)
    {
        Dictionary<int, City> cities = world.Notes<Page>().Cities;
        if (!cities.TryGetValue(id, out City? city))
            cities.Add(id, city = new City());
        return city;
    }

    /// <summary>Which cities are at stake today.</summary>
    private static bool IsAtStake(WarKind kind, PlunderRegionBound row, City city) => kind switch
    {
        WarKind.ChiefCities => row.IsChief == 1,
        WarKind.OtherCities => row.IsChief == 0,
        WarKind.Plunder => city.Owner.Length > 0,
        _ => false,
    };

    /// <summary>The treasure that a city brings: chief cities have flags of truce, the others levers.</summary>
    private static GuildRareTreasureType TreasureOf(PlunderRegionBound row) =>
        row.IsChief == 1 ? GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR : GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN;

    private static Booty StakeOf(Guild owner, PlunderRegionBound row) =>
        new(owner.Of(GuildNumType.GUILD_NUM_CAPITAL) / PlunderShare, Math.Min(1, owner.Treasures.GetValueOrDefault(TreasureOf(row))));

    /// <summary>
    /// Each midnight yesterday's bids are forgotten, and cities pay their guilds. At the very first, some guilds hold one already.
    /// </summary>
    private static void Reckon(GameWorld world)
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
                city.Owner = Bidders(world).Where(guild => guild.Nation == row.Nation).ElementAtOrDefault(row.ID % 10)?.Name ?? "";

            // Whoever has paid for a war that was never fought, since nobody ran the server that evening, has his money back, too.
            if (city.Result == 0)
                Refund(world, city);
            (city.Bidder, city.Price, city.IsSold, city.Attacker, city.Result) = ("", 0, false, "", 0);
            city.Bids.Clear();
            if (GuildBook.Find(world, city.Owner) is not { } owner)
            {
                city.Owner = "";
                continue;
            }
            int had = owner.Of(GuildNumType.GUILD_NUM_CAPITAL);
            owner.Change(world, GuildNumType.GUILD_NUM_CAPITAL, Income);
            WarLog.Pay(world, owner, GuildLogNumType.GUILD_NUM_CHANGE_DAILY_GET, owner.Of(GuildNumType.GUILD_NUM_CAPITAL) - had);
            owner.Store(TreasureOf(row), 1);
        }
    }

    /// <summary>A guild that is no more, or belongs to the other nation now, holds nothing, and neither bids nor fights.</summary>
    private static void Free(GameWorld world)
    {
        bool isPlunder = IsRaid(world), hasChanged = false;
        foreach ((int id, City city) in world.Notes<Page>().Cities)
        {
            int nation = RowOf(world, id)!.Nation;
            bool IsLost(string name, bool ofOthers) =>
                name.Length > 0 && !(GuildBook.Find(world, name) is { } guild && guild.Nation == nation != ofOthers);

            if (IsLost(city.Owner, ofOthers: false))
                (city.Owner, hasChanged) = ("", true);
            if (city.Result != 0)
                continue;

            // Whoever wanted to plunder a guild that is no more finds nothing there.
            bool isVain = isPlunder && city.Owner.Length == 0;
            if (IsLost(city.Bidder, isPlunder) || (isVain && city.Bidder.Length > 0))
            {
                Refund(world, city);
                (city.Bidder, city.Price, city.IsSold, hasChanged) = ("", 0, false, true);
            }
            if (IsLost(city.Attacker, isPlunder) || (isVain && city.Attacker.Length > 0))
                (city.Attacker, hasChanged) = ("", true);
        }
        if (!hasChanged)
            return;
        foreach (Player player in world.Players)
            TellTowns(player);
        TellAllWars(world);
    }

    /// <summary>
    /// Raises the flag of truce over a guild: whoever wanted to attack it has his bid back. False when the enemy is at the gate already.
    /// </summary>
    public static bool MakePeace(GameWorld world, Guild guild)
    {
        City[] sought =
            [.. world.Notes<Page>().Cities.Values.Where(city => city.Owner == guild.Name && city is { Bidder.Length: > 0, Result: 0 })];
        if (TimeOnly.FromDateTime(world.Now.DateTime) >= HoursToday(world).Begins
            && Array.Exists(sought, static city => city.Attacker.Length > 0))
            return false;
        foreach (City city in sought)
        {
            Refund(world, city);
            (city.Bidder, city.Price, city.IsSold, city.Attacker) = ("", 0, false, "");
        }
        if (sought.Length > 0)
            TellAllWars(world);
        return true;
    }

    private static bool HasPeace(GameWorld world, City city) => GuildBook.Find(world, city.Owner)?.PeaceUntil > world.Seconds;

    private static void OpenAuctions(GameWorld world)
    {
        TellAllWars(world);
        TellHours(world);
        if (IsRaid(world))
            return;
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(city => IsAtStake(Kind(world), RowOf(world, city.Key)!, city.Value)))
            WarLog.Auctioned(world, GuildBook.Find(world, city.Owner), id);
    }

    /// <summary>Nobody defends a city that belongs to nobody.</summary>
    private static void TakeFree(GameWorld world)
    {
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(static one => one.Value is { Attacker.Length: > 0, Owner.Length: 0, Result: 0 }).ToArray())
            End(world, id, city, isTaken: true);
    }

    /// <summary>The guilds' strength decides wherever nobody has come, once no battle goes on any more.</summary>
    private static void SettleAll(FeatureTable features, GameWorld world)
    {
        if (features.Battles["area"].GoesOn || features.Battles["plunder"].GoesOn)
        {
            world.At(world.Now.AddMinutes(1), () => SettleAll(features, world));
            return;
        }
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(static one => one.Value is { Attacker.Length: > 0, Result: 0 }).ToArray())
        {
            double attack = GuildBook.Find(world, city.Attacker)?.Power(world) ?? 0;
            double defence = GuildBook.Find(world, city.Owner)?.Power(world) ?? 0;
            End(world, id, city, Random.Shared.NextDouble() * (attack + defence) < attack);
        }
    }

    private static void End(GameWorld world, int id, City city, bool isTaken, Booty? loot = null)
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
            // They may have spent some of it since the battle began.
            Booty most = StakeOf(owner, row), taken = loot ?? (isTaken ? most : default);
            GuildRareTreasureType treasure = TreasureOf(row);
            war.Money = Math.Min(taken.Money, owner.Of(GuildNumType.GUILD_NUM_CAPITAL));
            war.Treasures = Math.Min(taken.Treasures, most.Treasures);

            // Whoever has fought for it finds a place for it, also in a full treasury and a full storehouse.
            attacker.Treasures[treasure] = attacker.Treasures.GetValueOrDefault(treasure) + war.Treasures;
            owner.Change(world, GuildNumType.GUILD_NUM_CAPITAL, -(int)war.Money);
            attacker.TakeAll(world, GuildNumType.GUILD_NUM_CAPITAL, (int)war.Money);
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
        if (city.Wars.Count > MostWars * 2)
            city.Wars.RemoveAt(city.Wars.Count - 1);
        foreach (Player player in world.Players)
            TellTowns(player);
        TellAllWars(world);

        void TellEnd(Guild? guild, string news)
        {
            foreach (Player member in guild?.Roles(world) ?? [])
                Notices.Proclaim(member, news, row.Name, $"{war.Money:N0}");
        }
    }
}
