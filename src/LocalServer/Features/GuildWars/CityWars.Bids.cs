using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

// How guilds bid for cities, and what they want to bid for.
public sealed partial class CityWars
{
    private const int BidsOfOne = 3;
    private const int MostWishes = 3;

    private static bool IsBidding(GameWorld world, PlunderRegionBound row)
    {
        if (Calendar(world) is not { } calendar || !IsAtStake(Kind(world), row, CityAt(world, row.ID)))
            return false;
        DateTime now = world.Now.DateTime;
        return IsRaid(world) ? calendar.IsPlunderAuction(now) : calendar.IsAuction(PricesOf(world, row.ID).auctionOrder, now);
    }

    private static long SecondsLeft(GameWorld world, PlunderRegionBound row) =>
        IsBidding(world, row) ? (long)(HoursToday(world).Closes.ToTimeSpan() - world.Now.TimeOfDay).TotalSeconds : 0;

    /// <summary>Players' guilds spend nothing by themselves, not even while they have no master.</summary>
    private static bool IsLedByTravellers(GameWorld world, Guild guild) =>
        guild.Strangers is not null || guild.Master(world) is { Traveller: not null };

    /// <summary>Guilds that travellers lead: of each nation the liveliest bids, and another one each week.</summary>
    private static IEnumerable<Guild> Bidders(GameWorld world)
    {
        foreach (IGrouping<int, Guild> nation in GuildBook.All(world)
            .Where(guild => IsLedByTravellers(world, guild))
            .GroupBy(static guild => guild.Nation))
        {
            Guild first = nation.MaxBy(static guild => (guild.Members.Count, guild.Of(GuildNumType.GUILD_NUM_CAPITAL)))!;
            yield return first;
            Guild[] others = [.. nation.Where(guild => guild != first).OrderBy(static guild => guild.Name, StringComparer.Ordinal)];
            if (others.Length > 0)
                yield return others[world.Week % others.Length];
        }
    }

    /// <summary>
    /// A guild of travellers bids for a city of its choice. It does so three times for each, and stops at half of what it has.
    /// </summary>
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
            if (bids >= BidsOfOne || price > guild.Of(GuildNumType.GUILD_NUM_CAPITAL) / 2 || IsSafe(world, row.ID))
                continue;
            if (TryBid(world, guild, row, price, isFixed: false) is not null)
                continue;
            city.Bids[guild.Name] = bids + 1;
            return;
        }
    }

    /// <summary>
    /// Nobody attacks what players hold on an evening on which the server was off when the fighting began: they couldn't have come.
    /// </summary>
    private static bool IsSafe(GameWorld world, int city) =>
        world.HasPassed(Calendar(world)!.BeginOf(Kind(world), RowOf(world, city)!.Nation).ToTimeSpan() - world.Now.TimeOfDay)
        && GuildBook.Find(world, CityAt(world, city).Owner)?.HasPlayers(world) == true;

    /// <summary>Whoever has bid for one of these cities, and it is safe, has his money back.</summary>
    private static void Spare(GameWorld world, IEnumerable<int> cities)
    {
        foreach (int id in cities)
        {
            if (CityAt(world, id) is not { Bidder.Length: > 0, Result: 0 } city || !IsSafe(world, id))
                continue;
            Refund(world, city);
            (city.Bidder, city.Price, city.IsSold, city.Attacker) = ("", 0, false, "");
        }
    }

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
        S2C_Battle_Sub_Msg answer = isPlunder
            ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION
            : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION;
        Tell(player, answer, hindrance is null, id, 0);
        if (hindrance is not null || isFixed)
            return;

        // Another guild wants it, too.
        string owner = CityAt(world, id).Owner;
        Guild[] rivals = [.. Bidders(world)
            .Where(other => (other.Nation == row.Nation) != isPlunder && other.Name != player.Guild && other.Name != owner)];
        if (rivals.Length > 0)
            world.After(TimeSpan.FromSeconds(Random.Shared.Next(25, 60)),
                () => LetBid(world, rivals[Random.Shared.Next(rivals.Length)], row.ID));
    }

    /// <summary>Takes a bid, and gives the one before back; else says why not.</summary>
    private static string? TryBid(GameWorld world, Guild guild, PlunderRegionBound row, long price, bool isFixed)
    {
        City city = CityAt(world, row.ID);
        bool isPlunder = IsRaid(world);
        GuildCityAuction prices = PricesOf(world, row.ID);
        GuildPlunder raid = Calendar(world)!.Plunder;
        int points = isPlunder ? raid.AuctionActionPoint : prices.auctionActionPoint;
        int sought = world.Notes<Page>().Cities.Values
            .Count(one => one != city && one.Bidder == guild.Name && (isPlunder || one.Owner != guild.Name));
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
        var paidFor = isPlunder
            ? GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_AUCTION_DEC
            : GuildLogNumType.GUILD_NUM_CHANGE_OCCUPY_AUCTION_DEC;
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
        var paidBack = IsRaid(world)
            ? GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_AUCTION_BACK
            : GuildLogNumType.GUILD_NUM_CHANGE_OCCUPY_AUCTION_BACK;
        WarLog.Pay(world, guild, paidBack, city.Price);
    }

    private static void Close(GameWorld world)
    {
        Spare(world, world.Notes<Page>().Cities.Keys);
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(static one => one.Value is { Bidder.Length: > 0, Attacker: "", Result: 0 }))
        {
            city.Attacker = city.Bidder;
            if (GuildBook.Find(world, city.Attacker) is { } attacker)
                WarLog.Decided(world, attacker, GuildBook.Find(world, city.Owner), id, IsRaid(world));
        }
        if (Kind(world) != WarKind.None)
            TellAllWars(world);
        TellHours(world);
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

    /// <summary>Where players lead a guild, some of its travellers ask them to bid.</summary>
    private static void LetWish(GameWorld world)
    {
        foreach (Player member in GuildBook.All(world).Where(guild => !IsLedByTravellers(world, guild))
            .SelectMany(guild => guild.Roles(world)
                .Where(role => role.Traveller is not null && !guild.Member(role)!.IsOfficer).Take(MostWishes))
            .ToArray())
            member.Ask(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_REQ);
    }

    private static void TellPetitions(Player player)
    {
        if (GuildBook.Of(player) is not { } guild || guild.Member(player) is not { IsOfficer: true })
            return;
        Player[] asking = [.. guild.Roles(player.World).Where(role => role.Notes<Wishes>().Day == player.World.Today)];
        Tell(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_LIST, [1, asking.Length, 0, .. asking.SelectMany(role =>
            (object[])[new WideStr(role.Name), role.Job, role.Sex, guild.Member(role)!.Post, role.Power,
                guild.Member(role)!.Contribution])]);
    }
}
