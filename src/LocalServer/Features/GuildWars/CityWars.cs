using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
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
/// The week's wars for cities. By day guilds bid for the right to attack; in the evening whoever has won it fights the owner. Wars in which players have a
/// part are fought in the battles of that evening, all others by the guilds' strength. Travellers' guilds bid as well.
/// </summary>
public sealed class CityWars : IFeature
{
    /// <summary>A guild holds no more, nor does it raid more in one evening: there are battles for so many.</summary>
    private const int MostCities = 2;
    private const int Income = 5000;
    private const int PlunderShare = 10;
    private const int MostWars = 5;
    private const int BidsOfOne = 3;

    /// <summary>How many guilds of travellers bid by themselves.</summary>
    private const int Bidding = 4;

    private const int AttackersHaveWon = 1;
    private const int DefendersHaveWon = 4;

    /// <summary>The first second doesn't belong to the bidding.</summary>
    private static readonly TimeOnly opening = new(12, 0, 1);
    private static readonly TimeOnly closing = new(19, 30);
    private static readonly TimeOnly fighting = new(20, 0);
    private static readonly TimeOnly secondHalf = new(20, 30);
    private static readonly TimeOnly evening = new(21, 0);
    private static readonly TimeSpan betweenBidders = TimeSpan.FromMinutes(20);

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
            world.EveryDay(opening, () =>
            {
                TellAllWars(world);
                TellHours(world);
                if (IsRaid(world))
                    return;
                foreach ((int id, City city) in world.Notes<Page>().Cities.Where(city => IsAtStake(Kind(world), RowOf(world, city.Key)!, city.Value)))
                    WarLog.Auctioned(world, GuildBook.Find(world, city.Owner), id);
            });
            foreach (int place in Enumerable.Range(0, Bidding))
                world.EveryDay(opening.Add((place + 1) * betweenBidders), () => LetBid(world, Bidders(world).ElementAtOrDefault(place)));
            world.EveryDay(closing, () => Close(world));
            world.EveryDay(fighting, () => TakeFree(world));
            world.EveryDay(evening, () => SettleAll(features, world));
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
                .FirstOrDefault(guild => begins.Length > 0 && guild.Name.StartsWith(begins, StringComparison.OrdinalIgnoreCase))?.Name ?? "";
            return $"City {number} belongs to {CityAt(player.World, number).Owner}.";
        });

        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_SUMMARY, static (player, request) => TellTown(player, request.Int()));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_LIST, static (player, _) => TellTowns(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY, static (player, _) => TellDates(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_TOWN_ACTIVITY_TODAY, static (player, _) => Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION, static (player, request) => Bid(player, isPlunder: true, request));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION, static (player, request) => Bid(player, isPlunder: false, request));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY, static (player, request) => TellPlunder(player, request.Int()));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY, static (player, request) => TellOccupation(player, request.Int()));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_AUCTION_LIST, static (player, _) => TellAuctions(player, isPlunder: true));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_AUCTION_LIST, static (player, _) => TellAuctions(player, isPlunder: false));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_LIST, static (player, _) => TellWars(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_LIST, static (player, _) => TellWars(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST, static (player, request) => TellHistory(player, request.Int(), isPlunder: true));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST, static (player, request) => TellHistory(player, request.Int(), isPlunder: false));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_REQ, static (player, _) => Petition(player));
        On(C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_LIST, static (player, _) => TellPetitions(player));

        void On(C2S_Battle_Sub_Msg what, Action<Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, what, answer);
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
        // Raids have a half of the evening for each nation's cities.
        int nation = !IsRaid(world) ? 0 : TimeOnly.FromDateTime(world.Now.DateTime) < secondHalf ? 1 : 2;
        foreach ((int id, City city) in world.Notes<Page>().Cities)
        {
            PlunderRegionBound row = RowOf(world, id)!;
            if (city.Result != 0 || (nation != 0 && row.Nation != nation))
                continue;
            if (GuildBook.Find(world, city.Attacker) is not { } attacker || GuildBook.Find(world, city.Owner) is not { } owner)
                continue;
            if (attacker.HasPlayers(world) || owner.HasPlayers(world))
                yield return new(id, attacker, owner, StakeOf(owner, row), TreasureOf(row));
        }
    }

    private static WarCalendar? Calendar(GameWorld world) => WarCalendar.Of(world.Tables.Get<CityAuctionData>(), world.Tables.Get<GuildPlunderData>());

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

    private static bool IsBidding(GameWorld world, PlunderRegionBound row)
    {
        if (Calendar(world) is not { } calendar || !IsAtStake(Kind(world), row, CityAt(world, row.ID)))
            return false;
        DateTime now = world.Now.DateTime;
        return IsRaid(world) ? calendar.IsPlunderAuction(now) : calendar.IsAuction(PricesOf(world, row.ID).auctionOrder, now);
    }

    private static E_TownStepStatus StepOf(GameWorld world, PlunderRegionBound row, City city) =>
        !IsAtStake(Kind(world), row, city) ? E_TownStepStatus.E_TownStep_Close
        : IsBidding(world, row) ? E_TownStepStatus.E_TownStep_Work
        : TimeOnly.FromDateTime(world.Now.DateTime) <= opening ? E_TownStepStatus.E_TownStep_Ready : E_TownStepStatus.E_TownStep_End;

    private static long SecondsLeft(GameWorld world, PlunderRegionBound row) =>
        IsBidding(world, row) ? (long)(closing.ToTimeSpan() - world.Now.TimeOfDay).TotalSeconds : 0;

    /// <summary>The treasure that a city brings: chief cities have flags of truce, the others levers.</summary>
    private static GuildRareTreasureType TreasureOf(PlunderRegionBound row) =>
        row.IsChief == 1 ? GuildRareTreasureType.GUILD_RARE_TREASURE_STOPPING_WAR : GuildRareTreasureType.GUILD_RARE_TREASURE_WELKIN;

    private static Booty StakeOf(Guild owner, PlunderRegionBound row) =>
        new(owner.Of(GuildNumType.GUILD_NUM_CAPITAL) / PlunderShare, Math.Min(1, owner.Treasures.GetValueOrDefault(TreasureOf(row))));

    private static string TreasuresIn(GameWorld world, PlunderRegionBound row, City city)
    {
        if (GuildBook.Find(world, city.Owner) is not { } owner)
            return "";
        GuildRareTreasureType treasure = TreasureOf(row);
        return $"item_type:{(int)treasure},item_count:{owner.Treasures.GetValueOrDefault(treasure)},item_sum:{owner.TreasurePlaces},item_output:1";
    }

    /// <summary>Each midnight yesterday's bids are forgotten, and cities pay their guilds. At the very first, some guilds hold one already.</summary>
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

    /// <summary>Players' guilds spend nothing by themselves, not even while they have no master.</summary>
    private static bool IsLedByTravellers(GameWorld world, Guild guild) =>
        guild.Strangers is not null || guild.Master(world) is { Traveller: not null };

    /// <summary>Guilds that travellers lead: of each nation the liveliest bids, and another one each week.</summary>
    private static IEnumerable<Guild> Bidders(GameWorld world)
    {
        foreach (IGrouping<int, Guild> nation in GuildBook.All(world).Where(guild => IsLedByTravellers(world, guild)).GroupBy(static guild => guild.Nation))
        {
            Guild first = nation.MaxBy(static guild => (guild.Members.Count, guild.Of(GuildNumType.GUILD_NUM_CAPITAL)))!;
            yield return first;
            Guild[] others = [.. nation.Where(guild => guild != first).OrderBy(static guild => guild.Name, StringComparer.Ordinal)];
            if (others.Length > 0)
                yield return others[world.Week % others.Length];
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
            if (IsLost(city.Bidder, isPlunder))
            {
                Refund(world, city);
                (city.Bidder, city.Price, city.IsSold, hasChanged) = ("", 0, false, true);
            }
            if (IsLost(city.Attacker, isPlunder))
                (city.Attacker, hasChanged) = ("", true);
        }
        if (!hasChanged)
            return;
        foreach (Player player in world.Players)
            TellTowns(player);
        TellAllWars(world);
    }

    /// <summary>A guild of travellers bids for a city of its choice. It does so three times for each, and stops at half of what it has.</summary>
    private static void LetBid(GameWorld world, Guild? guild, int wanted = 0)
    {
        if (guild is null)
            return;
        PlunderRegionBound[] rows = [.. world.Tables.Get<PlunderRegionBoundData>().GetAll().Where(row => wanted == 0 || row.ID == wanted)];
        Random.Shared.Shuffle(rows);
        foreach (PlunderRegionBound row in rows)
        {
            City city = CityAt(world, row.ID);
            int bids = city.Bids.GetValueOrDefault(guild.Name);
            long price = LeastBid(world, row, city);
            if (bids >= BidsOfOne || price > guild.Of(GuildNumType.GUILD_NUM_CAPITAL) / 2 || IsSafe(world, city))
                continue;
            if (TryBid(world, guild, row, price, isFixed: false) is not null)
                continue;
            city.Bids[guild.Name] = bids + 1;
            return;
        }
    }

    /// <summary>Nobody attacks what players hold on an evening on which the server was off when the fighting began: they couldn't have come.</summary>
    private static bool IsSafe(GameWorld world, City city) =>
        world.HasPassed(fighting - TimeOnly.FromDateTime(world.Now.DateTime)) && GuildBook.Find(world, city.Owner)?.HasPlayers(world) == true;

    private static long LeastBid(GameWorld world, PlunderRegionBound row, City city)
    {
        GuildPlunder raid = Calendar(world)!.Plunder;
        GuildCityAuction prices = PricesOf(world, row.ID);
        (int first, int step) = IsRaid(world) ? (raid.AuctionBase, raid.auctionPriceAdd) : (prices.startPrice, prices.minAddPrice);
        return city.Bidder.Length == 0 ? first : city.Price + step;
    }

    private static void Bid(Player player, bool isPlunder, Request request)
    {
        (int id, bool isFixed, long price) = (request.Int(), request.Int() == 1, request.Long());
        GameWorld world = player.World;
        if (RowOf(world, id) is not { } row)
            return;
        string? hindrance = GuildBook.Of(player) is not { } guild || guild.Member(player) is not { IsOfficer: true } ? "city_officers"
            : isPlunder != IsRaid(world) ? "city_closed"
            : TryBid(world, guild, row, price, isFixed);
        if (hindrance is not null)
            Notices.Tell(player, hindrance);
        S2C_Battle_Sub_Msg answer = isPlunder ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION;
        Tell(player, answer, hindrance is null, id, 0);
        if (hindrance is not null || isFixed)
            return;

        // Another guild wants it, too.
        string owner = CityAt(world, id).Owner;
        Guild[] rivals = [.. Bidders(world).Where(other => (other.Nation == row.Nation) != isPlunder && other.Name != player.Guild && other.Name != owner)];
        if (rivals.Length > 0)
            world.After(TimeSpan.FromSeconds(Random.Shared.Next(25, 60)), () => LetBid(world, rivals[Random.Shared.Next(rivals.Length)], row.ID));
    }

    /// <summary>Takes a bid, and gives the one before back; else says why not.</summary>
    private static string? TryBid(GameWorld world, Guild guild, PlunderRegionBound row, long price, bool isFixed)
    {
        City city = CityAt(world, row.ID);
        bool isPlunder = IsRaid(world);
        GuildCityAuction prices = PricesOf(world, row.ID);
        GuildPlunder raid = Calendar(world)!.Plunder;
        int points = isPlunder ? raid.AuctionActionPoint : prices.auctionActionPoint;
        int sought = world.Notes<Page>().Cities.Values.Count(one => one != city && one.Bidder == guild.Name && (isPlunder || one.Owner != guild.Name));
        if (isFixed)
            price = isPlunder ? row.FixPrice : prices.auctionOneoff;
        string? hindrance = !IsBidding(world, row) || city.IsSold ? "city_closed"
            : (guild.Nation == row.Nation) == isPlunder ? "city_nation"
            : guild.Level < (isPlunder ? raid.AuctionGuildLvLimit : Calendar(world)!.Cities.guildLevel) ? "city_level"
            : city.Owner == guild.Name ? "city_own"
            : city.Bidder == guild.Name && !isFixed ? "city_leads"
            : sought + (isPlunder ? 0 : CitiesOf(world, guild).Length) >= MostCities ? (isPlunder ? "city_raids" : "city_enough")
            : isPlunder && RaidsLeft(world, city) == 0 ? "city_raided"
            : HasPeace(world, city) ? "city_peace"
            : isFixed ? city.Price > (isPlunder ? raid.valueGateFix : prices.valueGateFix) ? "city_price" : null
            : price < LeastBid(world, row, city) || price > int.MaxValue ? "city_price"
            : null;
        if (hindrance is not null)
            return hindrance;

        // Whoever leads already pays only what is missing.
        long paid = city.Bidder == guild.Name ? city.Price : 0;
        if (guild.Of(GuildNumType.GUILD_NUM_XINGDONGLI) < points)
            return "city_points";
        if (guild.Of(GuildNumType.GUILD_NUM_CAPITAL) + paid < price)
            return "city_capital";
        string beaten = city.Bidder;
        if (isPlunder && beaten.Length == 0)
            WarLog.RaidPlanned(world, GuildBook.Find(world, city.Owner), row.ID, guild);
        Refund(world, city);
        guild.Numbers[GuildNumType.GUILD_NUM_CAPITAL] -= (int)price;
        guild.Change(world, GuildNumType.GUILD_NUM_XINGDONGLI, -points);
        var paidFor = isPlunder ? GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_AUCTION_DEC : GuildLogNumType.GUILD_NUM_CHANGE_OCCUPY_AUCTION_DEC;
        WarLog.Pay(world, guild, paidFor, -price);
        (city.Bidder, city.Price, city.IsSold) = (guild.Name, price, isFixed);
        if (beaten.Length > 0 && beaten != guild.Name && GuildBook.Find(world, beaten) is { } former)
        {
            foreach (Player member in former.Roles(world))
                Tell(member, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT,
                    isPlunder ? 2 : 3, "GuildAuctionBeyond", 3, row.Name, new WideStr(guild.Name), $"{price:N0}");
        }
        return null;
    }

    /// <summary>What comes back is not lost, even if the treasury is full by now.</summary>
    private static void Refund(GameWorld world, City city)
    {
        if (GuildBook.Find(world, city.Bidder) is not { } guild)
            return;
        guild.TakeAll(world, GuildNumType.GUILD_NUM_CAPITAL, (int)city.Price);
        var paidBack = IsRaid(world) ? GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_AUCTION_BACK : GuildLogNumType.GUILD_NUM_CHANGE_OCCUPY_AUCTION_BACK;
        WarLog.Pay(world, guild, paidBack, city.Price);
    }

    /// <summary>Raises the flag of truce over a guild: whoever wanted to attack it has his bid back. False when the enemy is at the gate already.</summary>
    public static bool MakePeace(GameWorld world, Guild guild)
    {
        City[] sought = [.. world.Notes<Page>().Cities.Values.Where(city => city.Owner == guild.Name && city is { Bidder.Length: > 0, Result: 0 })];
        if (TimeOnly.FromDateTime(world.Now.DateTime) >= fighting && Array.Exists(sought, static city => city.Attacker.Length > 0))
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

    private static void Close(GameWorld world)
    {
        foreach ((int id, City city) in world.Notes<Page>().Cities.Where(static one => one.Value is { Bidder.Length: > 0, Attacker: "", Result: 0 }))
        {
            if (IsSafe(world, city))
            {
                Refund(world, city);
                (city.Bidder, city.Price, city.IsSold) = ("", 0, false);
                continue;
            }
            city.Attacker = city.Bidder;
            if (GuildBook.Find(world, city.Attacker) is { } attacker)
                WarLog.Decided(world, attacker, GuildBook.Find(world, city.Owner), id, IsRaid(world));
        }
        if (Kind(world) != WarKind.None)
            TellAllWars(world);
        TellHours(world);
    }

    /// <summary>Nobody defends a city that belongs to nobody.</summary>
    private static void TakeFree(GameWorld world)
    {
        foreach ((int id, City city) in world.Notes<Page>().Cities.Where(static one => one.Value is { Attacker.Length: > 0, Owner.Length: 0, Result: 0 }).ToArray())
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
        foreach ((int id, City city) in world.Notes<Page>().Cities.Where(static one => one.Value is { Attacker.Length: > 0, Result: 0 }).ToArray())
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
        }
        if (!war.IsPlunder)
        {
            WarLog.Fought(world, attacker, owner, id, isTaken);
            TellEnd(attacker, isTaken);
            TellEnd(owner, !isTaken);
        }
        city.Wars.Insert(0, war);
        if (city.Wars.Count > MostWars * 2)
            city.Wars.RemoveAt(city.Wars.Count - 1);
        foreach (Player player in world.Players)
            TellTowns(player);
        TellAllWars(world);

        void TellEnd(Guild? guild, bool isWon)
        {
            foreach (Player member in guild?.Roles(world) ?? [])
                Notices.Tell(member, isWon ? "guild_war_won" : "guild_war_lost", row.Name);
        }
    }

    private static void Tell(Player player, S2C_Battle_Sub_Msg what, params object[] values) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, [what, .. values]);

    private static (int Icon, string ShortName) SignOf(GameWorld world, string guild) =>
        GuildBook.Find(world, guild) is { } known ? (known.Icon, known.ShortName) : (0, "");

    /// <summary>What is known of a city; null for a number that none has.</summary>
    private static (PlunderRegionBound Row, City City, Guild? Owner)? Look(GameWorld world, int id) =>
        RowOf(world, id) is { } row && CityAt(world, id) is var city ? (row, city, GuildBook.Find(world, city.Owner)) : null;

    /// <summary>What each summary of a city begins with.</summary>
    private static object[] HeadOf(GameWorld world, PlunderRegionBound row, City city)
    {
        (int icon, string sign) = SignOf(world, city.Owner);
        return [1, row.ID, LevelOf(row), new WideStr(city.Owner), icon, new WideStr(sign)];
    }

    private static void TellTown(Player player, int id)
    {
        GameWorld world = player.World;
        if (Look(world, id) is not var (row, city, owner))
            return;
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_SUMMARY,
        [
            .. HeadOf(world, row, city), 1, owner is null ? 0 : 1, TreasuresIn(world, row, city), owner?.Level ?? 0,
            (long)(owner?.Of(GuildNumType.GUILD_NUM_CAPITAL) ?? 0),
            (long)(owner?.Of(GuildNumType.GUILD_NUM_XINGDONGLI) ?? 0),
            (long)(owner?.Of(GuildNumType.GUILD_NUM_FANRONGDU) ?? 0),
            (long)(owner?.Power(world) ?? 0),
        ]);
    }

    private static int LevelOf(PlunderRegionBound row) => row.IsChief == 1 ? 3 : 1;

    private static void TellTowns(Player player)
    {
        GameWorld world = player.World;
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_LIST, [1, .. world.Tables.Get<PlunderRegionBoundData>().GetAll().SelectMany(row =>
        {
            string owner = CityAt(world, row.ID).Owner;
            return (object[])[row.ID, new WideStr(owner), SignOf(world, owner).Icon, new WideStr(SignOf(world, owner).ShortName)];
        })]);
    }

    /// <summary>From Sunday on it is the next week's.</summary>
    private static void TellDates(Player player)
    {
        DateTime monday = player.World.Now.Date.AddDays(1);
        monday = monday.AddDays(-(((int)monday.DayOfWeek + 6) % 7));
        static string Write(DateTime day) => $"{day.Year}-{day.Month}-{day.Day}";
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY, 0, Write(monday), Write(monday.AddDays(3)));
    }

    private static void TellOccupation(Player player, int id)
    {
        GameWorld world = player.World;
        if (Look(world, id) is not var (row, city, owner))
            return;
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY,
        [
            .. HeadOf(world, row, city), TreasuresIn(world, row, city),
            city.IsSold || !IsBidding(world, row), new WideStr(city.Bidder), city.Price, city.IsSold ? 0L : SecondsLeft(world, row),
            owner?.Level ?? 0, (long)(owner?.Of(GuildNumType.GUILD_NUM_CAPITAL) ?? 0), (long)(owner?.Power(world) ?? 0),
        ]);
    }

    /// <summary>How often a city can still be plundered this week.</summary>
    private static int RaidsLeft(GameWorld world, City city)
    {
        string before = $"{world.Now.AddDays(-4):yyyy-MM-dd}";
        int raids = city.Wars.Count(war => war.IsPlunder && string.CompareOrdinal(war.Time, before) > 0);
        return Math.Max(0, Calendar(world)!.Plunder.AuctionCountWeek - raids);
    }

    private static void TellPlunder(Player player, int id)
    {
        GameWorld world = player.World;
        if (Look(world, id) is not var (row, city, owner))
            return;
        Booty stake = owner is null ? default : StakeOf(owner, row);
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY,
        [
            .. HeadOf(world, row, city), RaidsLeft(world, city), city.IsSold || !IsBidding(world, row), 1, 1,
            (long)stake.Money, (long)stake.Treasures, stake.Treasures > 0 ? $"{(int)TreasureOf(row)}:{stake.Treasures}" : "",
            new WideStr(city.Bidder), city.Price, city.IsSold ? 0L : SecondsLeft(world, row),
        ]);
    }

    private static void TellAuctions(Player player, bool isPlunder)
    {
        GameWorld world = player.World;
        Tell(player, isPlunder ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_LIST : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_LIST,
            [1, .. world.Tables.Get<PlunderRegionBoundData>().GetAll().SelectMany(row =>
            {
                City city = CityAt(world, row.ID);
                string defender = city.Result == AttackersHaveWon && !isPlunder ? city.Wars[0].Defender : city.Owner;
                return isPlunder
                    ? (object[])[row.ID, 0, new WideStr(city.Bidder), new WideStr(city.Owner), StepOf(world, row, city), SecondsLeft(world, row)]
                    : [row.ID, city.IsSold, new WideStr(city.Bidder), city.Price, new WideStr(defender), StepOf(world, row, city), SecondsLeft(world, row)];
            })]);
    }

    /// <summary>Whoever looks at the map of the war sees at once that bidding has begun or ended, and how a war went.</summary>
    private static void TellAllWars(GameWorld world)
    {
        foreach (Player player in world.Players)
        {
            TellAuctions(player, IsRaid(world));
            TellWars(player);
        }
    }

    /// <summary>The bidding has begun or ended.</summary>
    private static void TellHours(GameWorld world)
    {
        foreach (Player player in world.Players)
            Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY_CHANGE);
    }

    private static void TellWars(Player player)
    {
        GameWorld world = player.World;
        Tell(player, IsRaid(world) ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_LIST : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_LIST,
            [1, .. world.Notes<Page>().Cities.Where(static one => one.Value.Attacker.Length > 0).SelectMany(static one =>
            {
                City city = one.Value;
                string defender = city.Result == AttackersHaveWon ? city.Wars[0].Defender : city.Owner;
                return (object[])[one.Key, 1, new WideStr(city.Attacker), new WideStr(defender), city.Result];
            })]);
    }

    private static void TellHistory(Player player, int id, bool isPlunder)
    {
        if (RowOf(player.World, id) is not { } row)
            return;
        Tell(player, isPlunder ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST,
            [1, id, .. CityAt(player.World, id).Wars.Where(war => war.IsPlunder == isPlunder).Take(MostWars).SelectMany(war =>
            {
                object[] fought = [war.Time, new WideStr(war.Attacker), new WideStr(war.Defender), war.Result];
                string treasures = war.Treasures > 0 ? $"item_type:{(int)TreasureOf(row)},item_count:{war.Treasures}" : "";
                return isPlunder ? [.. fought, war.Money, treasures] : fought;
            })]);
    }

    /// <summary>A member wants his guild to bid. Travellers who lead one follow soon, players hear of it.</summary>
    private static void Petition(Player player)
    {
        GameWorld world = player.World;
        if (GuildBook.Of(player) is not { } guild || guild.Member(player) is not { IsOfficer: false })
            return;
        player.Notes<Wishes>().Day = world.Today;
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_REQ);
        foreach (Player officer in guild.Roles(world).Where(role => guild.Member(role)!.IsOfficer))
            Tell(officer, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT, 1);
        if (IsLedByTravellers(world, guild))
            world.After(TimeSpan.FromSeconds(30), () => LetBid(world, guild));
    }

    private static void TellPetitions(Player player)
    {
        if (GuildBook.Of(player) is not { } guild || guild.Member(player) is not { IsOfficer: true })
            return;
        Player[] asking = [.. guild.Roles(player.World).Where(role => role.Notes<Wishes>().Day == player.World.Today)];
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_LIST, [1, asking.Length, 0, .. asking.SelectMany(role =>
            (object[])[new WideStr(role.Name), role.Job, role.Sex, guild.Member(role)!.Post, role.Power, guild.Member(role)!.Contribution])]);
    }
}
