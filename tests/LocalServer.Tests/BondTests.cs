/*
 * Plays a client against a game server and checks what red packets, oaths and honours for statues
 * do to money, items and records. A test prepares its state with console commands (Execute) or
 * direct edits (Change), sends requests as custom messages, then compares the collected answers
 * and the state on the server (Read). Collectors such as Receive are set up before the requests
 * whose answers they gather. Where a check depends on a message or a later reaction, WaitForServer
 * or WaitUntil comes first.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Red packets, oaths between friends, and the honouring of statues.</summary>
public sealed class BondTests : ServerFixture
{
    [Fact]
    public void ARedPacketIsSharedCompletelyWithOneSharePerPlayer()
    {
        // These are the codes in RPSC_TAKE_RED_PACKET_FAILED, which the list of refusals below is
        // compared with.
        const int gone = 0, alreadyTaken = 1, wrongPhrase = 4;
        ServerMessages packets = Receive(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE);
        Execute("level 20");
        Execute("money Copper 10000");
        long copper = Copper();

        // Invalid sums, more than the player has, too many shares or none, no guild, an unknown kind.
        foreach ((int kind, int sum, int shares) in ((int, int, int)[])[(0, -2_000, 5), (0, int.MaxValue, 5), (0, 50_000, 5),
            (0, 2_000, 51), (0, 2_000, 0), (2, 2_000, 5), (7, 2_000, 5)])
            SendRedPacket(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, kind, sum, shares, "", "");
        // One comparison covers all seven refused packets, because a single accepted one would
        // already have taken copper.
        Assert.Equal(copper, Copper());

        // The phrase contains "{0}" on purpose: it must come through as plain text, or taking with
        // the same phrase fails below.
        SendRedPacket(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, 0, 2_000, 5, "", "over the {0} bridge, friends");
        Assert.Equal(copper - 2_000, Copper());
        // Called for its effect only: it makes the server send the list from which the next line
        // reads the packet's id.
        ListPackets();
        string uid = packets.Last<(int Count, string Uid)>(RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST).Uid;

        // Clients show no refusal to dead players, so the server does.
        List<string> notices = ReceiveNotices();
        Execute("hurt 100000");
        SendRedPacket(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "over the {0} bridge, friends");
        WaitForServer();
        Assert.Equal(["sys_dead"], notices);
        Execute("heal");
        // A wrong phrase must not use up the player's one share, since the next request with the
        // right phrase has to succeed.
        SendRedPacket(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "under the bridge");
        Assert.Equal(copper - 2_000, Copper());
        SendRedPacket(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "over the {0} bridge, friends");
        SendRedPacket(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "over the {0} bridge, friends");
        SendRedPacket(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, "12", "");
        // The balance was copper - 2,000 after sending, so the difference is the share. With a
        // share of 300, it is (copper - 1,700) - copper + 2,000 = 300.
        long ownShare = Copper() - copper + 2_000;
        // The other four shares hold at least 1 each, so a single share can be at most 2,000 - 4 =
        // 1,996.
        Assert.InRange(ownShare, 1, 1_996);
        // Five requests give four refusals, in order: the dead player's (also code 1), the wrong
        // phrase, the second attempt after a success, and the unknown id "12". The success itself
        // adds no entry.
        Assert.Equal([alreadyTaken, wrongPhrase, alreadyTaken, gone], packets.All<int>(RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_FAILED));

        // Others take the rest, one share each. After a day the packet is gone.
        Change(player =>
        {
            // Six travellers ask for the four shares that are left, so two must go away empty. The
            // array fixes the selection before the requests change anything.
            foreach (Player other in player.World.Roles.Where(static role => role.Traveller is not null).Take(6).ToArray())
                other.Request(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0,
                    uid, "over the {0} bridge, friends");
        });
        SendRedPacket(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_MEM_LIST, 0, uid, "");
        WaitForServer();
        var details = packets.Last<(string Sender, int Sum, string Wishes, string Phrase, int Shares, int Taken, string[] Takers)>(
            RedPacketS2CMsg.RPSC_REV_RED_PACKET_MEM_LIST);
        Assert.Equal(5, details.Taken);
        // The remaining values start with one that is skipped, followed by pairs whose second part
        // is the amount. Only five pairs are read, and together they must give the whole sum, with
        // nothing lost to rounding.
        Assert.Equal(2_000,
            details.Takers.Skip(1).Chunk(2).Take(5).Sum(static taker => int.Parse(taker[1], CultureInfo.InvariantCulture)));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(25)));
        Assert.DoesNotContain(uid, ListPackets());
        // The player's own note of having taken a share goes with the packet, so the record
        // doesn't grow with every day.
        Assert.Equal(0, Read(static player => player.Record(TakeRedPacketRec).Count));

        string[] ListPackets()
        {
            // The wait is needed because Last returns the newest list received, which could
            // otherwise be one from an earlier call.
            SendRedPacket(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST);
            WaitForServer();
            return packets.Last<string[]>(RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST);
        }
    }

    [Fact]
    public void UntakenSharesComeBackByLetter()
    {
        Execute("level 20");
        // With every traveller in nation 2, nobody is expected to take from this packet of kind 1,
        // so the whole sum has to come back.
        Change(static player => player.World.Roles
            .Where(static role => role.Traveller is not null).ToList()
            .ForEach(static role => role.Set(ObjPropDefine.PropNation, 2)));
        SendRedPacket(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, 1, 1_000, 3, "", "");
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(25)));
        ServerMessages letters = Receive(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        WaitForServer();
        // The three shares come back as one sum of 1,000, not as three amounts.
        Assert.Contains("CapitalCopper:1000", letters.Last<string[]>(MailMsg.MAIL_SUB_MSG_PICK_ALL));
    }

    [Fact]
    public void AnOathCostsATokenAndLastsUntilItIsEnded()
    {
        const int titleColumn = 18, cooldownColumn = 19;
        Execute("like \"Tamsin Vale\" 14");
        // One of each of the two token items is given, and OathAndTokens adds them up. The count
        // therefore falls from 2 to 1, whichever of them the server takes.
        Change(static player => Bag.Give(player, "Item8590001:1,Item8590002:1"));
        SendOath(CSSwornMsg.CS_FRIEND_APPLAY_SWORN, UidOfTamsin());
        Execute("like \"Tamsin Vale\" 15");
        // The request made at 14 has left no oath and cost nothing, and reaching 15 doesn't start
        // an oath by itself.
        Assert.Equal((0, 2), Read(OathAndTokens));
        SendOath(CSSwornMsg.CS_FRIEND_APPLAY_SWORN, UidOfTamsin());
        // The oath is waited for, not read at once, because it doesn't have to exist as soon as
        // the request is sent.
        WaitUntil(() => Read(OathAndTokens) == (1, 1));
        // Both friends keep a record of the oath, so the friend's side has to be checked as well.
        Assert.Equal(1, Read(static player => player.World.Role("Tamsin Vale")!.Record(FriendMemRecordId).Get<int>(0, Friends.OathColumn)));

        // The first title is accepted. The longer one and the blank one must leave it in place, so
        // "Heron" is still there after all three.
        foreach (string title in (string[])["Heron", "Herons", " "])
            SendOath(CSSwornMsg.CS_FRIEND_CHANGE_FRIEND_TITILE, "Tamsin Vale", title);
        Assert.Equal("Heron", Read(static player => player.Record(FriendMemRecordId).Get<string>(0, titleColumn)));

        // Tamsin comes to help, which has a cooldown.
        SendOath(CSSwornMsg.CS_FRIEND_SEEK_AID);
        WaitUntil(() => Read(static player => player.World.Role("Tamsin Vale")!.Position.DistanceTo(player.Position) < 15));
        long cooldownEnd = Read(static player => player.Record(FriendMemRecordId).Get<long>(0, cooldownColumn));
        SendOath(CSSwornMsg.CS_FRIEND_SEEK_AID, "Tamsin Vale");
        // A second call during the cooldown must not extend it, so the stored end stays exactly
        // the same.
        Assert.Equal(cooldownEnd, Read(static player => player.Record(FriendMemRecordId).Get<long>(0, cooldownColumn)));
        Assert.True(cooldownEnd > Read(static player => player.World.UnixTime + 500));

        // An oath can also be ended while the friend's role is deleted. It stays ended if the role is restored.
        Player tamsin = Read(static player => player.World.Role("Tamsin Vale")!);
        // The role is held in a variable from before, so the steps below don't have to find it by
        // name while it is marked as deleted.
        Change(_ => tamsin.IsDeleted = true);
        SendOath(CSSwornMsg.CS_FRIEND_DEL_SWORN, "Tamsin Vale");
        // The token count stays at 1: ending an oath neither returns the token nor costs another.
        Assert.Equal((0, 1), Read(OathAndTokens));
        Assert.Equal(0, Read(_ => tamsin.Record(FriendMemRecordId).Get<int>(0, Friends.OathColumn)));
        Change(_ => tamsin.IsDeleted = false);

        // An answer without a request has no effect.
        SendOath(CSSwornMsg.CS_FRIEND_APPLAY_SWORN_REPLY, "Tamsin Vale", 1);
        Assert.Equal((0, 1), Read(OathAndTokens));

        static (int, int) OathAndTokens(Player player) => (player.Record(FriendMemRecordId).Get<int>(0, Friends.OathColumn),
            Bag.CountOf(player, "Item8590001") + Bag.CountOf(player, "Item8590002"));
        string UidOfTamsin() => Read(static player => player.World.Role("Tamsin Vale")!.Uid.ToString(CultureInfo.InvariantCulture));
    }

    [Fact]
    public void StatuesAreHonouredThreeTimesADayFromNearby()
    {
        List<EmResult> results = [];
        // The first value of each answer is the result. The list keeps the order of arrival, which
        // is compared at the end.
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_OFFICER_WORSHIP, values => results.Add(Enum.Parse<EmResult>(values[0])));
        Execute("level 30");
        Execute("go 12");
        EnterScene();
        Honour();
        // The first request has to be answered from the distant place, before the player moves
        // next to the statue.
        WaitForServer();
        Execute("go 12 97 66");
        EnterScene();
        // Changing by the difference leaves exactly 60, whatever the player had before.
        Change(static player => Purse.Change(player, Currency.TradeSilver, 60 - Purse.BalanceOf(player, Currency.TradeSilver)));
        Honour(1);
        Honour(1);
        Honour();
        Honour();
        Honour();
        Send(CustomHeader.CLIENT_CUSTOMMSG_OFFICER_WORSHIP, Read(static player => player.Id), 0);
        // An honour of kind 1 costs 50 silver, so 60 becomes 10 and the second one fails. Kind 0
        // costs no silver. One honour of kind 1 and two of kind 0 make three, for the player and
        // for the statue.
        Assert.Equal((10, 3, 3), Read(static player => ((int)Purse.BalanceOf(player, Currency.TradeSilver),
            player.Get(ObjPropDefine.PropWorshipTimes, 0), Statue(player).Get(ObjPropDefine.PropWorshipValue, 0))));
        // The last request names the player instead of a statue. It is answered with "not found"
        // although the day's honours are used up, so the target is checked before the limit.
        Assert.Equal(
        [
            EmResult.EM_WORSHIP_RESULT_DIS_TO_FAR, EmResult.EM_WORSHIP_RESULT_SUCCEED, EmResult.EM_WORSHIP_RESULT_LACK_RESOURCE,
            EmResult.EM_WORSHIP_RESULT_SUCCEED, EmResult.EM_WORSHIP_RESULT_SUCCEED, EmResult.EM_WORSHIP_RESULT_TIMES_LIMIT,
            EmResult.EM_WORSHIP_RESULT_TARGET_NOT_FOUND,
        ], results);

        void Honour(int kind = 0) => Send(CustomHeader.CLIENT_CUSTOMMSG_OFFICER_WORSHIP, Read(static player => Statue(player).Id), kind);

        // A statue is recognised by its script property. First throws if the scene has none, so
        // the player must be in the right scene before calling this.
        static Entity Statue(Player player) =>
            player.Scene!.Entities.First(static entity => entity.Get(ObjPropDefine.PropScript, "") == ObjPropDefine.ScriptWorshipNpc);
    }

    private long Copper() => Read(static player => Purse.BalanceOf(player, Currency.Copper));

    /// <summary>
    /// The message number goes first and the values follow as separate entries, not as a nested
    /// array.
    /// </summary>
    private void SendRedPacket(RedPacketC2SMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, [(int)message, .. values]);

    private void SendOath(CSSwornMsg message, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, [(int)message, .. values]);
}
