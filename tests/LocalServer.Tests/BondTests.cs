using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>Red packets, oaths, and the statues of the best.</summary>
public sealed class BondTests : ServerFixture
{
    [Fact]
    public void ARedPacketGivesItsWholeSumAndEachHasOneShare()
    {
        ServerMessages packets = Receive(CallbackDefine.SERVER_CUSTOMMSG_RED_PACKET_MODULE);
        Execute("level 20");
        Execute("money Copper 10000");
        long copper = Copper();

        // Sums that nobody may put up, more than he has, one too many shares, another's guild.
        foreach ((int kind, int sum, int shares) in ((int, int, int)[])[(0, -2_000, 5), (0, int.MaxValue, 5), (0, 50_000, 5),
            (0, 2_000, 51), (0, 2_000, 0), (2, 2_000, 5), (7, 2_000, 5)])
            Packet(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, kind, sum, shares, "", "");
        Assert.Equal(copper, Copper());

        Packet(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, 0, 2_000, 5, "", "over the {0} bridge, friends");
        Assert.Equal(copper - 2_000, Copper());
        List();
        string uid = packets.Last<(int Count, string Uid)>(RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST).Uid;
        Packet(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "under the bridge");
        Assert.Equal(copper - 2_000, Copper());
        Packet(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "over the {0} bridge, friends");
        Packet(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, uid, "over the {0} bridge, friends");
        Packet(RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0, "12", "");
        long own = Copper() - copper + 2_000;
        Assert.InRange(own, 1, 1_996);
        Assert.Equal([4, 1, 0], packets.All<int>(RedPacketS2CMsg.RPSC_TAKE_RED_PACKET_FAILED));

        // The others take the rest, each once, and after a day it is gone.
        Change(player =>
        {
            foreach (Player other in player.World.Roles.Where(static role => role.Traveller is not null).Take(6).ToArray())
                other.Request(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_TAKE_RED_PACKET, 0,
                    uid, "over the {0} bridge, friends");
        });
        Packet(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_MEM_LIST, 0, uid, "");
        Read(static _ => true);
        var details = packets.Last<(string Sender, int Sum, string Wishes, string Phrase, int Shares, int Taken, string[] Takers)>(
            RedPacketS2CMsg.RPSC_REV_RED_PACKET_MEM_LIST);
        Assert.Equal(5, details.Taken);
        Assert.Equal(2_000,
            details.Takers.Skip(1).Chunk(2).Take(5).Sum(static taker => int.Parse(taker[1], CultureInfo.InvariantCulture)));
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(25)));
        Assert.DoesNotContain(uid, List());
        Assert.Equal(0, Read(static player => player.Record(TakeRedPacketRec).Count));

        string[] List()
        {
            Packet(RedPacketC2SMsg.RPCS_REQUST_RED_PACKET_LIST);
            Read(static _ => true);
            return packets.Last<string[]>(RedPacketS2CMsg.RPSC_REV_RED_PACKET_LIST);
        }
    }

    [Fact]
    public void WhatNobodyTakesComesBackByLetter()
    {
        Execute("level 20");
        Change(static player => player.World.Roles
            .Where(static role => role.Traveller is not null).ToList()
            .ForEach(static role => role.Set(ObjPropDefine.PropNation, 2)));
        Packet(RedPacketC2SMsg.RPCS_SEND_RED_PACKET, 1, 1_000, 3, "", "");
        Change(static player => player.World.AdvanceTo(player.World.Now.AddHours(25)));
        List<string> letters = [];
        OnMessage(CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL, letters.AddRange);
        Send(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MailMsg.MAIL_SUB_MSG_PICK_ALL);
        Read(static _ => true);
        Assert.Contains("CapitalCopper:1000", letters);
    }

    [Fact]
    public void AnOathTakesATokenAndLastsUntilItIsEnded()
    {
        Execute("like \"Tamsin Vale\" 14");
        Change(static player => Bag.Give(player, "Item8590001:1,Item8590002:1"));
        Oath(CSSwornMsg.CS_FRIEND_APPLAY_SWORN, Id());
        Execute("like \"Tamsin Vale\" 15");
        Assert.Equal((0, 2), Read(Bond));
        Oath(CSSwornMsg.CS_FRIEND_APPLAY_SWORN, Id());
        WaitUntil(() => Read(Bond) == (1, 1));
        Assert.Equal(1, Read(static player => player.World.Role("Tamsin Vale")!.Record(FriendMemRecordId).Get<int>(0, Friends.OathColumn)));

        foreach (string title in (string[])["Heron", "Herons", " "])
            Oath(CSSwornMsg.CS_FRIEND_CHANGE_FRIEND_TITILE, "Tamsin Vale", title);
        Assert.Equal("Heron", Read(static player => player.Record(FriendMemRecordId).Get<string>(0, 18)));

        // She comes, and then rests.
        Oath(CSSwornMsg.CS_FRIEND_SEEK_AID);
        WaitUntil(() => Read(static player => player.World.Role("Tamsin Vale")!.Position.DistanceTo(player.Position) < 15));
        long rests = Read(static player => player.Record(FriendMemRecordId).Get<long>(0, 19));
        Oath(CSSwornMsg.CS_FRIEND_SEEK_AID, "Tamsin Vale");
        Assert.Equal(rests, Read(static player => player.Record(FriendMemRecordId).Get<long>(0, 19)));
        Assert.True(rests > Read(static player => player.World.UnixTime + 500));

        // It also ends with somebody whose role is deleted, and who may come back.
        Player tamsin = Read(static player => player.World.Role("Tamsin Vale")!);
        Change(_ => tamsin.IsDeleted = true);
        Oath(CSSwornMsg.CS_FRIEND_DEL_SWORN, "Tamsin Vale");
        Assert.Equal((0, 1), Read(Bond));
        Assert.Equal(0, Read(_ => tamsin.Record(FriendMemRecordId).Get<int>(0, Friends.OathColumn)));
        Change(_ => tamsin.IsDeleted = false);

        // Nobody has asked: an answer alone binds nobody.
        Oath(CSSwornMsg.CS_FRIEND_APPLAY_SWORN_REPLY, "Tamsin Vale", 1);
        Assert.Equal((0, 1), Read(Bond));

        static (int, int) Bond(Player player) => (player.Record(FriendMemRecordId).Get<int>(0, Friends.OathColumn),
            Bag.CountOf(player, "Item8590001") + Bag.CountOf(player, "Item8590002"));
        string Id() => Read(static player => player.World.Role("Tamsin Vale")!.Uid.ToString(CultureInfo.InvariantCulture));
    }

    [Fact]
    public void StatuesAreHonouredThreeTimesADayFromNearby()
    {
        List<string> answers = ReceiveLastValues(CallbackDefine.SERVER_CUSTOMMSG_OFFICER_WORSHIP);
        Execute("level 30");
        Execute("go 12");
        EnterScene();
        Honour();
        Read(static _ => true);
        Execute("go 12 97 66");
        EnterScene();
        Change(static player => Purse.Change(player, Currency.TradeSilver, 60 - Purse.BalanceOf(player, Currency.TradeSilver)));
        Honour(1);
        Honour(1);
        Honour();
        Honour();
        Honour();
        Send(CustomHeader.CLIENT_CUSTOMMSG_OFFICER_WORSHIP, Read(static player => player.Id), 0);
        Assert.Equal((10, 3, 3), Read(static player => ((int)Purse.BalanceOf(player, Currency.TradeSilver),
            player.Get(ObjPropDefine.PropWorshipTimes, 0), Statue(player).Get(ObjPropDefine.PropWorshipValue, 0))));
        Assert.Equal(["6", "0", "5", "0", "0", "4", "2"], answers);

        void Honour(int kind = 0) => Send(CustomHeader.CLIENT_CUSTOMMSG_OFFICER_WORSHIP, Read(static player => Statue(player).Id), kind);

        static Entity Statue(Player player) =>
            player.Scene!.Entities.First(static entity => entity.Get(ObjPropDefine.PropScript, "") == ObjPropDefine.ScriptWorshipNpc);
    }

    private long Copper() => Read(static player => Purse.BalanceOf(player, Currency.Copper));

    private void Packet(RedPacketC2SMsg about, params object[] values) =>
        Send(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, [(int)about, .. values]);

    private void Oath(CSSwornMsg about, params object[] values) => Send(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, [(int)about, .. values]);
}
