/*
 * Keeps the red packets on a Board in the world's notes, from giving to expiry. SendPacket checks
 * and charges the giver; AddPacket divides the sum, puts the packet on the board, schedules its
 * end, tells the receivers and lets travellers join in. Take moves one amount from Left to Taken
 * and pays it out. ScheduleEnd removes the packet a day later, returns the rest by letter and
 * clears its uid from the records of the takers.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Red packets: a player gives money to all players, the nation or the guild. Those who open the packet first get a share each. What is
/// left after a day is returned.
/// </summary>
internal sealed class RedPackets : IFeature
{
    // What clients are told as the reason for a refusal.
    private const int Gone = 0;
    /// <summary>
    /// Also sent to a dead player, who gets the actual reason from Refusals.ShowDead.
    /// </summary>
    private const int AlreadyTaken = 1;
    private const int Empty = 3;
    private const int WrongPhrase = 4;

    /// <summary>
    /// Applies to the wishes and to the phrase, in UTF-16 code units.
    /// </summary>
    private const int MaxTextLength = 60;
    private const int MaxShownPackets = 100;

    // The packet that the market gives every evening.
    private const string MarketSender = "system_red_packet_4";
    private const int MarketGold = 300;
    private const int MarketShares = 20;

    /// <summary>Travellers leave at least this many shares, except of packets that a player has given.</summary>
    private const int SharesLeftToPlayers = 2;

    private static readonly TimeOnly s_noon = new(12, 0);
    private static readonly TimeOnly s_evening = new(20, 0);
    private static readonly TimeSpan s_lifetime = TimeSpan.FromDays(1);

    private sealed class Share
    {
        public long Uid { get; set; }
        public string Name { get; set; } = "";
        public int Amount { get; set; }
    }

    /// <summary>
    /// Left and Taken together always hold as many entries as the packet had shares, and their
    /// amounts add up to Sum.
    /// </summary>
    private sealed class Packet
    {
        public string Uid { get; set; } = "";
        public SendRPType Kind { get; set; }

        /// <summary>The sender's nation and guild.</summary>
        public int Nation { get; set; }
        public string Guild { get; set; } = "";

        /// <summary>0 for packets of the game itself.</summary>
        public long Owner { get; set; }
        public string Sender { get; set; } = "";
        public int Sum { get; set; }
        public string Wishes { get; set; } = "";
        public string Phrase { get; set; } = "";
        public DateTimeOffset Ends { get; set; }
        /// <summary>
        /// Amounts not yet taken, divided in advance by AddPacket. Take removes them from the end.
        /// </summary>
        public List<int> Left { get; } = [];
        public List<Share> Taken { get; } = [];

        /// <summary>
        /// The sender's name decides: the market's packet pays gold, the others copper.
        /// </summary>
        public Currency Currency => Sender == MarketSender ? Currency.Gold : Currency.Copper;

        /// <summary>
        /// Compares the player's present nation or guild with the sender's at the time of giving,
        /// so somebody who joins the guild later can still open the packet.
        /// </summary>
        public bool IsFor(Player player) => Kind switch
        {
            SendRPType.NATION_RED_PACKET => player.Nation == Nation,
            SendRPType.GUILD_RED_PACKET => player.Guild == Guild,
            _ => true,
        };
    }

    /// <summary>The packets of the last day, the latest last.</summary>
    private sealed class Board
    {
        public List<Packet> Packets { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        void On(RedPacketC2SMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, message, handler);

        On(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST, static (player, _) => ShowPackets(player));
        // The arguments are read from left to right: kind, sum, shares, wishes, phrase.
        On(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, static (player, request) => SendPacket(player, request.Int(), request.Int(), request.Int(),
            request.Text().Trim(), request.Text().Trim()));
        On(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, static (player, request) =>
        {
            // The kind of the packet, which is skipped because the uid is enough to find it.
            request.Int();
            Take(player, request.Text(), request.Text());
        });
        On(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_MEM_LIST, static (player, request) =>
        {
            request.Int();
            ShowPacket(player, request.Text());
        });
        features.OnEntering(ForgetClosedPackets);
        features.OnStart(static world =>
        {
            // Timers must be set anew for packets that are already on the board when the world
            // starts.
            foreach (Packet packet in world.Notes<Board>().Packets)
                ScheduleEnd(world, packet);
            world.EveryDay(s_noon, () => SendFromTraveller(world), duration: s_lifetime);
            // Goes straight to AddPacket, as nobody pays for this packet and the range rules for
            // players don't apply. Its Owner stays 0.
            world.EveryDay(s_evening, () => AddPacket(
                world, new Packet { Sender = MarketSender, Sum = MarketGold, Wishes = $"{MarketGold},red_packet_market" }, MarketShares),
                duration: s_lifetime);
        });
        // Takes the normal way, so the traveller must pass the checks and pay the 2,000 copper
        // himself.
        features.Travellers.Add("share", static (traveller, _) =>
            SendPacket(traveller, (int)SendRPType.WORLD_RED_PACKET, 2_000, 10, "", ""));
    }

    /// <summary>
    /// Listing, viewing and taking all start from here, so a packet meant for others is treated as
    /// if it didn't exist.
    /// </summary>
    private static List<Packet> PacketsFor(Player player) => player.World.Notes<Board>().Packets.FindAll(packet => packet.IsFor(player));

    private static void SendMessage(Player player, RedPacketS2CMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE, [message, .. values]);

    private static void ShowPackets(Player player)
    {
        // Reversed before the cut, so that the latest 100 remain and not the oldest.
        Packet[] shown = [.. Enumerable.Reverse(PacketsFor(player)).Take(MaxShownPackets)];
        SendMessage(player, RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST,
        [
            shown.Length,
            .. shown.SelectMany(static packet => (object[])
                [packet.Uid, packet.Kind, new WideStr(packet.Sender), packet.Left.Count,
                    new WideStr(packet.Wishes), new WideStr(packet.Phrase)]),
        ]);
    }

    private static void ShowPacket(Player player, string uid)
    {
        if (PacketsFor(player).Find(packet => packet.Uid == uid) is not { } packet)
        {
            SendMessage(player, RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_FAILED, Gone, uid);
            return;
        }

        // The smallest and the largest share taken so far. With fewer than two there is nothing to
        // compare, and the list is sent empty.
        Share[] extremes = packet.Taken.Count < 2 ? []
            : [packet.Taken.MinBy(static share => share.Amount)!, packet.Taken.MaxBy(static share => share.Amount)!];
        SendMessage(player, RedPacketS2CMsg.RPSC_REV_RED_PACKET_MEM_LIST,
        [
            new WideStr(packet.Sender), packet.Sum, new WideStr(packet.Wishes), new WideStr(packet.Phrase),
            packet.Left.Count + packet.Taken.Count, packet.Taken.Count,
            .. Describe(packet.Taken), .. Describe(extremes),
        ]);

        // Starts with the count, so an empty list is still sent as a 0.
        static object[] Describe(ICollection<Share> shares) =>
            [shares.Count, .. shares.SelectMany(static share => (object[])[new WideStr(share.Name), share.Amount])];
    }

    private static void SendPacket(Player player, int kind, int sum, int shares, string wishes, string phrase)
    {
        GameWorld world = player.World;
        // The kind is checked before it is cast, and because it also selects the rows of the rule
        // table below.
        if (kind is < 0 or >= (int)SendRPType.MAX_RED_PACKET_TYPE_NUM || player.IsDead
            || !Refusals.HasLevel(player, world.Constant("RedPacketLevelLimit"))
            || ((SendRPType)kind == SendRPType.NATION_RED_PACKET && player.Nation == 0))
            return;
        if ((SendRPType)kind == SendRPType.GUILD_RED_PACKET && player.Guild.Length == 0)
        {
            Refusals.Note(player, Guilds.GuildBook.NoGuild);
            return;
        }
        int price = phrase.Length > 0 ? world.Constant("PasswordRedPacketCost") : 0;
        // Each kind has two rules: row 2 * kind for the sum and the next one for the shares, so
        // kind 1 uses rows 2 and 3. More shares than money are refused, as Divide gives at least 1
        // to each. Wishes and phrase exclude one another.
        string? refusal = !IsInRange(world, 2 * kind, sum) || !IsInRange(world, (2 * kind) + 1, shares) || shares > sum ? "red_packet_range"
            : (wishes.Length > 0 && phrase.Length > 0) || wishes.Length > MaxTextLength || phrase.Length > MaxTextLength
                ? "red_packet_words"
            : Purse.BalanceOf(player, Currency.Gold) < price || !Purse.Change(player, Currency.Copper, -sum) ? "red_packet_poor"
            : null;
        if (refusal is not null)
        {
            Notices.Show(player, refusal);
            return;
        }

        // The balance was checked above. Without a phrase the price is 0.
        Purse.Change(player, Currency.Gold, -price);
        var packet = new Packet
        {
            Kind = (SendRPType)kind, Nation = player.Nation, Guild = player.Guild, Owner = player.Uid, Sender = player.Name, Sum = sum,
            Wishes = wishes, Phrase = phrase,
        };
        AddPacket(world, packet, shares);
        if (packet is { Kind: SendRPType.GUILD_RED_PACKET, Phrase.Length: > 0 })
        {
            // The notice goes to the whole nation, though IsFor still lets only the guild open the
            // packet.
            foreach (Player receiver in world.Players.Where(receiver => receiver.Nation == player.Nation))
                SendMessage(receiver, RedPacketS2CMsg.RPSC_GUILD_KEY_PACKET_REV, player.Nation, player.Get(ObjPropDefine.PropVipLevel, 0),
                    new WideStr(player.Name), new WideStr(player.Guild));
        }
    }

    /// <summary>
    /// A rule is text such as "10,100", with both ends allowed. A missing row or any other number
    /// of parts counts as out of range.
    /// </summary>
    private static bool IsInRange(GameWorld world, int rule, int value) =>
        world.Tables.Get<RedPacketRuleData>().Find(rule)?.NumList.Split(',') is [var min, var max]
        && value >= int.Parse(min, null) && value <= int.Parse(max, null);

    private static void AddPacket(GameWorld world, Packet packet, int shares)
    {
        // Uid, end and shares are set before the packet is put on the board and announced, since
        // clients and timers rely on them.
        packet.Uid = $"{Random.Shared.NextInt64(long.MaxValue)}";
        packet.Ends = world.Now + s_lifetime;
        packet.Left.AddRange(Divide(packet.Sum, shares));
        world.Notes<Board>().Packets.Add(packet);
        ScheduleEnd(world, packet);
        foreach (Player player in world.Players.Where(packet.IsFor))
            SendMessage(player, RedPacketS2CMsg.RPSC_NEW_RED_PACKET_TIPS, packet.Sender, packet.Kind, packet.Sum,
                packet.Owner == 0, new WideStr(packet.Wishes));
        LetTravellersTake(world, packet);
    }

    /// <summary>Divides the sum at random into whole shares of at least 1.</summary>
    private static IEnumerable<int> Divide(int sum, int shares)
    {
        // Cuts the sum at different random points: for 10 in 3 shares, cuts at 4 and 7 give 4, 3
        // and 3. Different cuts keep every share at 1 or more, which needs a sum of at least 1 and
        // no more shares than that.
        int[] cuts = [0, .. Enumerable.Range(1, sum - 1).Shuffle().Take(shares - 1).Order(), sum];
        return cuts.Zip(cuts.Skip(1), static (from, to) => to - from);
    }

    private static void LetTravellersTake(GameWorld world, Packet packet)
    {
        // Nothing is reserved if the giver is a player. For travellers and the game itself, two
        // shares are.
        int reserved = world.RoleOrDeleted(packet.Owner) is { Traveller: null } ? 0 : SharesLeftToPlayers;
        // At most one traveller for each share, chosen at random and never the giver.
        foreach (Player traveller in world.Roles
            .Where(role => role.Traveller is not null && role.Uid != packet.Owner && packet.IsFor(role)).Shuffle()
            .Take(packet.Left.Count))
        {
            world.After(TimeSpan.FromSeconds(Random.Shared.Next(8, 60)), () =>
            {
                // Counted when the delay is over, not when the packet is given, so that those who
                // came or took a share meanwhile are considered.
                int waiting = world.Roles.Count(
                    player => player.IsOnline && packet.IsFor(player) && !packet.Taken.Exists(share => share.Uid == player.Uid));
                // Takes only what exceeds both limits: with 5 left, 2 reserved and 4 waiting he
                // takes one, but with 4 left he doesn't. The request goes through Take, which
                // checks everything again.
                if (packet.Left.Count > Math.Max(reserved, waiting))
                    traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_TAKE_RED_PACKET,
                        packet.Kind, packet.Uid, packet.Phrase);
            });
        }
    }

    private static void Take(Player player, string uid, string phrase)
    {
        Packet? packet = PacketsFor(player).Find(packet => packet.Uid == uid);
        // The first matching reason wins, and the arms after the first rely on the packet being
        // found. The given phrase is trimmed, as the stored one was when sent, and must then match
        // exactly, including case.
        int? refusal = packet is null ? Gone
            : player.IsDead || packet.Taken.Exists(share => share.Uid == player.Uid) ? AlreadyTaken
            : packet.Left.Count == 0 ? Empty
            : packet.Phrase.Length > 0 && packet.Phrase != phrase.Trim() ? WrongPhrase
            : null;
        if (refusal is { } reason)
        {
            // Clients show nothing for this reason.
            if (reason == AlreadyTaken && player.IsDead)
                Refusals.ShowDead(player);
            SendMessage(player, RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_FAILED, reason, uid);
            return;
        }

        // The amounts are already random, so taking from the end is fair and shifts no other
        // entries.
        int amount = packet!.Left[^1];
        packet.Left.RemoveAt(packet.Left.Count - 1);
        packet.Taken.Add(new Share { Uid = player.Uid, Name = player.Name, Amount = amount });
        Purse.Change(player, packet.Currency, amount);
        // Remembers the taken packet in the player's record until ForgetClosedPackets finds it
        // gone from the board.
        player.Record(TakeRedPacketRec).Put(uid);
        SendMessage(player, RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_SUC, uid, packet.Sender, amount);
        if (packet.Phrase.Length > 0)
            ShowPhrase(player, packet);
    }

    /// <summary>
    /// Shows the phrase in the chat channel of the packet's receivers. A comma would separate arguments, so a similar character replaces
    /// it.
    /// </summary>
    private static void ShowPhrase(Player player, Packet packet)
    {
        ChatType channel = packet.Kind switch
        {
            SendRPType.NATION_RED_PACKET => ChatType.Country,
            SendRPType.GUILD_RED_PACKET => ChatType.Guild,
            _ => ChatType.World
        };
        // Uses the same test as for opening, so the phrase reaches exactly those players who may
        // use it.
        foreach (Player receiver in player.World.Players.Where(packet.IsFor))
            SendMessage(receiver, RedPacketS2CMsg.RPSC_SYSTEM_PACKET_KEY, channel,
                new WideStr($"{packet.Phrase.Replace(',', '\u201A')},red_packet_said"),
                new WideStr(player.Name), player.Level, player.Nation, player.Career, player.Get(ObjPropDefine.PropVipLevel, 0), player.Sex,
                player.Get(ObjPropDefine.PropNationPost, 0), new WideStr(player.Guild));
    }

    private static void SendFromTraveller(GameWorld world)
    {
        // Without a traveller of the required level, there is no packet that day.
        if (world.Roles.Where(role => role.Traveller is not null && role.Level >= world.Constant("RedPacketLevelLimit")).Shuffle()
            .FirstOrDefault() is not { } giver)
            return;
        // Given first, because SendPacket takes the same sum from the purse.
        Purse.Change(giver, Currency.Copper, 5_000);
        SendPacket(giver, (int)SendRPType.WORLD_RED_PACKET, 5_000, 15, giver.Traveller!.Says.FirstOrDefault("")!, "");
    }

    private static void ScheduleEnd(GameWorld world, Packet packet) => world.At(packet.Ends, () =>
    {
        // If the packet is no longer on the board, its end has been dealt with, and the rest must
        // not be returned twice.
        if (!world.Notes<Board>().Packets.Remove(packet))
            return;
        // Returns the sum of the unopened shares: with 4 and 3 left, the letter brings 7 copper.
        // Nothing is sent if all were taken or the owner can't be found.
        if (packet.Left.Count > 0 && world.RoleOrDeleted(packet.Owner) is { } owner)
            Letters.Send(owner, "letter_red_packet", awards: $"CapitalCopper:{packet.Left.Sum()}");
        // Must follow the removal above, as ForgetClosedPackets keeps whatever is still on the
        // board.
        foreach (Player role in world.Roles)
            ForgetClosedPackets(role);
    });

    /// <summary>Removes closed packets from the player's record.</summary>
    private static void ForgetClosedPackets(Player player)
    {
        Record taken = player.Record(TakeRedPacketRec);
        // Runs backwards, because removing a row shifts those behind it and a forward loop would
        // skip one.
        for (int row = taken.Count - 1; row >= 0; row--)
        {
            if (!player.World.Notes<Board>().Packets.Exists(packet => packet.Uid == taken.Get<string>(row, 0)))
                taken.RemoveAt(row);
        }
    }
}
