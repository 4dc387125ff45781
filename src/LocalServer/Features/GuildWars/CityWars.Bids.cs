/*
 * Runs the bidding that decides which guild attacks a city, for raids and for occupations. Bids of
 * officers (Bid) and of traveller guilds (BidForTravellers) both end in TryBid, which checks the
 * rules, moves the money and stores the new leader in the City. The price is paid with the bid, so
 * Refund must run before City.Bidder or City.Price changes. CloseAuctions turns the leaders into
 * attackers, after ProtectCities has taken out the protected cities. Petitions are only wishes of
 * members, but they can make a traveller guild bid.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

// The auctions for attacks on cities.
public sealed partial class CityWars
{
    /// <summary>How often a guild of travellers bids for the same city in a day.</summary>
    private const int MaxTravellerBids = 3;

    /// <summary>
    /// Counts for each guild in one call of PetitionForTravellers.
    /// </summary>
    private const int MaxTravellerPetitions = 3;

    private static bool IsAuctionOpen(GameWorld world, PlunderRegionBound row)
    {
        // Without a calendar, or if today's kind of war doesn't concern the city, there is no
        // auction at all.
        if (Calendar(world) is not { } calendar || !IsAtStake(KindToday(world), row, CityAt(world, row.ID)))
            return false;
        DateTime now = world.Now.DateTime;
        // Raids share one auction period for all cities, while for occupations it depends on the
        // city's auctionOrder.
        return IsRaid(world) ? calendar.IsPlunderAuction(now) : calendar.IsAuction(PricesOf(world, row.ID).auctionOrder, now);
    }

    /// <summary>
    /// Cut to whole seconds, and 0 while the auction is closed.
    /// </summary>
    private static long AuctionSecondsLeft(GameWorld world, PlunderRegionBound row) =>
        IsAuctionOpen(world, row) ? (long)(HoursToday(world).Closes.ToTimeSpan() - world.Now.TimeOfDay).TotalSeconds : 0;

    /// <summary>False for a guild without a master: it spends nothing by itself.</summary>
    private static bool IsLedByTravellers(GameWorld world, Guild guild) =>
        guild.Strangers is not null || guild.Master(world) is { Traveller: not null };

    /// <summary>The traveller guilds that bid without a request: at most two of each nation. The second one depends on the week.</summary>
    private static IEnumerable<Guild> TravellerBidders(GameWorld world)
    {
        foreach (IGrouping<int, Guild> nation in GuildBook.All(world)
            .Where(guild => IsLedByTravellers(world, guild))
            .GroupBy(static guild => guild.Nation))
        {
            // The guild with the most members comes first, and the treasury decides between
            // equals. A group has at least one guild, so there is always a result.
            Guild first = nation.MaxBy(static guild => (guild.Members.Count, guild.Of(GuildNumType.GUILD_NUM_CAPITAL)))!;
            yield return first;
            // Sorting by name keeps the choice the same all week while the guilds stay the same.
            // With three others, week 7 gives index 7 % 3 = 1.
            Guild[] others = [.. nation.Where(guild => guild != first).OrderBy(static guild => guild.Name, StringComparer.Ordinal)];
            if (others.Length > 0)
                yield return others[world.Week % others.Length];
        }
    }

    /// <summary>
    /// Lets a traveller guild bid for a random city, or for the given one. It spends at most half of its money on the bid.
    /// </summary>
    private static void BidForTravellers(GameWorld world, Guild? guild, int cityId = 0)
    {
        if (guild is null)
            return;
        // A cityId of 0 stands for all cities. The shuffle makes the first affordable one random.
        PlunderRegionBound[] rows = [.. world.Tables.Get<PlunderRegionBoundData>().GetAll().Where(row => cityId == 0 || row.ID == cityId)];
        Random.Shared.Shuffle(rows);
        foreach (PlunderRegionBound row in rows)
        {
            City city = CityAt(world, row.ID);
            int bids = city.Bids.GetValueOrDefault(guild.Name);
            long price = MinBid(world, row, city);
            // With 5000 in the treasury, a minimum bid of 2500 is still accepted and 2501 is not.
            if (bids >= MaxTravellerBids || price > guild.Of(GuildNumType.GUILD_NUM_CAPITAL) / 2 || IsProtected(world, row.ID))
                continue;
            // A refusal, for example because the guild already leads here, moves on to the next
            // city. The first accepted bid ends the search, so a call places one bid at most.
            if (TryBid(world, guild, row, price, isFixed: false) is not null)
                continue;
            city.Bids[guild.Name] = bids + 1;
            return;
        }
    }

    /// <summary>Cities of players are protected if the server was off at the beginning of the war: they couldn't defend them.</summary>
    private static bool IsProtected(GameWorld world, int city) =>
        world.WasMissed(Calendar(world)!.BeginOf(KindToday(world), RowOf(world, city)!.Nation).ToTimeSpan() - world.Now.TimeOfDay)
        && GuildBook.Find(world, CityAt(world, city).Owner)?.HasPlayers(world) == true;

    /// <summary>Refunds the bids for protected cities.</summary>
    private static void ProtectCities(GameWorld world, IEnumerable<int> cities)
    {
        foreach (int id in cities)
        {
            // Cities without a bidder, or with a result already, have nothing to give back.
            if (CityAt(world, id) is not { Bidder.Length: > 0, Result: 0 } city || !IsProtected(world, id))
                continue;
            // Refund reads the bidder and the price from the city, so they are cleared only
            // afterwards.
            Refund(world, city);
            (city.Bidder, city.Price, city.IsSold, city.Attacker) = ("", 0, false, "");
        }
    }

    /// <summary>
    /// Needs a calendar. If the first price is 1000 and the step 100, the first bid must be at
    /// least 1000 and the one after it at least 1100.
    /// </summary>
    private static long MinBid(GameWorld world, PlunderRegionBound row, City city)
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
        // The checks run in order, and TryBid comes last because it doesn't only test the bid but
        // also carries it out. A request for the wrong kind of war ends before it.
        string? refusal = GuildBook.Of(player) is not { } guild || guild.Member(player) is not { IsOfficer: true } ? "city_officers"
            : isPlunder != IsRaid(world) ? "city_closed"
            : TryBid(world, guild, row, price, isFixed);
        if (refusal is not null)
            Notices.Show(player, refusal);
        S2C_Battle_Sub_Msg message = isPlunder
            ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION
            : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION;
        // The client gets this answer after a refusal too, with the flag set to false.
        Send(player, message, refusal is null, id, 0);
        // A fixed price sells the city, so no rival could answer it.
        if (refusal is not null || isFixed)
            return;

        // A rival guild tries to bid more.
        string owner = CityAt(world, id).Owner;
        // The same nation rule as in TryBid: rivals for a raid come from other nations, those for
        // an occupation from the city's own.
        Guild[] rivals = [.. TravellerBidders(world)
            .Where(other => (other.Nation == row.Nation) != isPlunder && other.Name != player.Guild && other.Name != owner)];
        // The delay is 25 to 59 seconds. The rival is drawn when it ends, and its bid is checked
        // against the state at that time.
        if (rivals.Length > 0)
            world.After(TimeSpan.FromSeconds(Random.Shared.Next(25, 60)),
                () => BidForTravellers(world, rivals[Random.Shared.Next(rivals.Length)], row.ID));
    }

    /// <summary>Accepts a bid and refunds the previous one.</summary>
    /// <returns>Null, or the notice that tells the player why not.</returns>
    private static string? TryBid(GameWorld world, Guild guild, PlunderRegionBound row, long price, bool isFixed)
    {
        City city = CityAt(world, row.ID);
        bool isPlunder = IsRaid(world);
        GuildCityAuction prices = PricesOf(world, row.ID);
        GuildPlunder raid = Calendar(world)!.Plunder;
        int points = isPlunder ? raid.AuctionActionPoint : prices.auctionActionPoint;
        // Counts the other cities where this guild leads. For occupations, those it already owns
        // are left out, since CitiesOf is added to the number below.
        int otherBids = world.Notes<Page>().Cities.Values
            .Count(other => other != city && other.Bidder == guild.Name && (isPlunder || other.Owner != guild.Name));
        if (isFixed)
            price = isPlunder ? row.FixPrice : prices.auctionOneoff;
        if (!IsAuctionOpen(world, row) || city.IsSold)
            return "city_closed";
        // Raids must go against another nation and occupations against a city of the guild's own.
        // In a raid on its own nation both sides are true, so the bid is refused.
        if ((guild.Nation == row.Nation) == isPlunder)
            return "city_nation";
        int minLevel = isPlunder ? raid.AuctionGuildLvLimit : Calendar(world)!.Cities.guildLevel;
        if (guild.Level < minLevel)
            return "city_level";
        if (city.Owner == guild.Name)
            return "city_own";
        // A leader can't raise its own bid, but may still end the auction with the fixed price.
        if (city.Bidder == guild.Name && !isFixed)
            return "city_leads";
        if (isPlunder && otherBids >= MaxCities)
            return "city_raids";
        if (!isPlunder && otherBids + CitiesOf(world, guild).Length >= MaxCities)
            return "city_enough";
        if (isPlunder && RaidsLeft(world, city) == 0)
            return "city_raided";
        if (HasPeace(world, city))
            return "city_peace";
        int maxBidForFixedPrice = isPlunder ? raid.valueGateFix : prices.valueGateFix;
        // The fixed price is available until the current bid exceeds the gate. Other bids must fit
        // into an int, because the treasury is charged with a cast.
        if (isFixed ? city.Price > maxBidForFixedPrice : price < MinBid(world, row, city) || price > int.MaxValue)
            return "city_price";

        // The highest bidder only pays the difference to the fixed price.
        long paid = city.Bidder == guild.Name ? city.Price : 0;
        if (guild.Of(GuildNumType.GUILD_NUM_XINGDONGLI) < points)
            return "city_points";
        // The guild's own earlier bid counts as money, since it is refunded first. With 300 left
        // and a bid of 200, a fixed price of 450 is possible and leaves 50.
        if (guild.Of(GuildNumType.GUILD_NUM_CAPITAL) + paid < price)
            return "city_capital";
        // Nothing has changed up to here, so a refusal costs nothing. The name is kept because the
        // city is about to get its new bidder.
        string previous = city.Bidder;
        if (isPlunder && previous.Length == 0)
            WarLog.RaidPlanned(world, GuildBook.Find(world, city.Owner), row.ID, guild);
        Refund(world, city);
        guild.Numbers[GuildNumType.GUILD_NUM_CAPITAL] -= (int)price;
        guild.Change(world, GuildNumType.GUILD_NUM_XINGDONGLI, -points);
        var reason = isPlunder
            ? GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_AUCTION_DEC
            : GuildLogNumType.GUILD_NUM_CHANGE_OCCUPY_AUCTION_DEC;
        WarLog.MoneyChanged(world, guild, reason, -price);
        (city.Bidder, city.Price, city.IsSold) = (guild.Name, price, isFixed);
        // A guild that replaces its own bid with the fixed price isn't told that it was outbid.
        if (previous.Length > 0 && previous != guild.Name && GuildBook.Find(world, previous) is { } loser)
        {
            foreach (Player member in loser.Roles(world))
                Send(member, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT,
                    isPlunder ? 2 : 3, "GuildAuctionBeyond", 3, row.Name, new WideStr(guild.Name), $"{price:N0}");
        }
        return null;
    }

    /// <summary>A refund may exceed the capacity of the treasury.</summary>
    private static void Refund(GameWorld world, City city)
    {
        // If no guild is found under the bidder's name, nothing is paid or logged.
        if (GuildBook.Find(world, city.Bidder) is not { } guild)
            return;
        guild.AddBeyondLimit(world, GuildNumType.GUILD_NUM_CAPITAL, (int)city.Price);
        var reason = IsRaid(world)
            ? GuildLogNumType.GUILD_NUM_CHANGE_PLUNDER_AUCTION_BACK
            : GuildLogNumType.GUILD_NUM_CHANGE_OCCUPY_AUCTION_BACK;
        WarLog.MoneyChanged(world, guild, reason, city.Price);
    }

    private static void CloseAuctions(GameWorld world)
    {
        // Must come first, or the loop below would make the bidders for protected cities
        // attackers.
        ProtectCities(world, world.Notes<Page>().Cities.Keys);
        // Only cities without an attacker are taken, so another call doesn't decide or log them
        // again.
        foreach ((int id, City city) in world.Notes<Page>().Cities
            .Where(static pair => pair.Value is { Bidder.Length: > 0, Attacker: "", Result: 0 }))
        {
            city.Attacker = city.Bidder;
            if (GuildBook.Find(world, city.Attacker) is { } attacker)
                WarLog.Decided(world, attacker, GuildBook.Find(world, city.Owner), id, IsRaid(world));
        }
        // The wars are only told on days that have one, the hours on each call.
        if (KindToday(world) != WarKind.None)
            TellAllWars(world);
        TellHours(world);
    }

    /// <summary>Passes a member's request to bid to the officers. A guild that travellers lead soon tries to bid.</summary>
    private static void Petition(Player player)
    {
        GameWorld world = player.World;
        // Officers can bid themselves, so only other members can petition.
        if (GuildBook.Of(player) is not { } guild || guild.Member(player) is not { IsOfficer: false })
            return;
        // The day is the whole petition: repeating it changes nothing, and TellPetitions passes
        // over those of earlier days.
        player.Notes<Wishes>().Day = world.Today;
        Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_REQ);
        foreach (Player officer in guild.Roles(world).Where(role => guild.Member(role)!.IsOfficer))
            Send(officer, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_NOTE_EVENT, 1);
        // No city is given, so the guild tries them all in random order.
        if (IsLedByTravellers(world, guild))
            world.After(TimeSpan.FromSeconds(30), () => BidForTravellers(world, guild));
    }

    /// <summary>Some travellers ask their guild for a bid, unless travellers lead it.</summary>
    private static void PetitionForTravellers(GameWorld world)
    {
        // The array is complete before the first request is sent, so the requests can't disturb
        // the query over guilds and roles.
        foreach (Player member in GuildBook.All(world).Where(guild => !IsLedByTravellers(world, guild))
            .SelectMany(guild => guild.Roles(world)
                .Where(role => role.Traveller is not null && !guild.Member(role)!.IsOfficer).Take(MaxTravellerPetitions))
            .ToArray())
            member.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILDWAR, C2S_Battle_Sub_Msg.MSG2_CS_GUILD_PETITION_AUCTION_REQ);
    }

    private static void TellPetitions(Player player)
    {
        if (GuildBook.Of(player) is not { } guild || guild.Member(player) is not { IsOfficer: true })
            return;
        Player[] petitioners = [.. guild.Roles(player.World).Where(role => role.Notes<Wishes>().Day == player.World.Today)];
        // Three leading values, then six for each petitioner: two petitioners make 3 + 2 * 6 = 15
        // values. Clients read them by position, so the order must stay.
        Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_PETITION_AUCTION_LIST, [1, petitioners.Length, 0, .. petitioners.SelectMany(role =>
            (object[])[new WideStr(role.Name), role.Career, role.Sex, guild.Member(role)!.Post, role.Power,
                guild.Member(role)!.Contribution])]);
    }
}
