/*
 * Plays through the deletion of the role Tian while it has some relation to the role Wei, and
 * checks both sides afterwards. Each entry of s_cases describes one relation by three steps, which
 * the theory runs in a fixed order: Begin with both roles in the world, IsFree for Wei two days
 * after the deletion, and IsRestored for Tian if the role was revived. Cases multiplies the
 * relations by what happens to the free slot. A separate test covers a new role with the old name
 * while Wei stays in the world. Changes go through the server's world or a player's requests,
 * whereas deleting, creating and reviving go through the client, so the tests wait for their
 * effect.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Features.Trade;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Tests;

/// <summary>A deleted role leaves nothing behind that blocks others. When it is restored, its belongings are still there.</summary>
public sealed class DeletedRoleTests : IDisposable
{
    private const string Ore = "Item2020001";
    /// <summary>
    /// Number of the office that the nation case fills. PostOf gives 0 for a role without an
    /// office.
    /// </summary>
    private const int Steward = 2;

    /// <summary>
    /// For each relation of the two players: how it begins, what Wei finds two days after Tian's deletion, and what Tian finds after the
    /// restoration.
    /// </summary>
    private static readonly Dictionary<string, Case> s_cases = new()
    {
        ["master of a guild"] = new(
            static (wei, tian) => FoundGuild(tian, wei),
            static (wei, _) => (GuildBook.Of(wei)!.MasterName(wei.World), GuildBook.Of(wei)!.Members.Count) == ("Wei", 1),
            static tian => tian.Guild.Length == 0),
        ["deputy in a guild"] = new(
            static (wei, tian) =>
            {
                FoundGuild(wei, tian);
                RequestGuild(wei, CSGuildMsg.CS_GUILD_PROMOTION, new WideStr(tian.Name), GuildPosition.VICE_MASTER);
                // Makes sure that the promotion took effect. Otherwise the case would only test an
                // ordinary member.
                Assert.Equal(GuildPosition.VICE_MASTER, GuildBook.Of(tian)!.Member(tian)!.Post);
            },
            static (wei, _) => GuildBook.Of(wei)!.Members.Count == 1,
            static tian => tian.Guild.Length == 0),
        ["wants to join a guild"] = new(
            static (wei, tian) =>
            {
                FoundGuild(wei);
                RequestGuild(tian, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(wei.Guild));
                // The application must be pending before the deletion, or the check for leftover
                // applicants would pass without proving anything.
                Assert.Contains(tian.Uid, GuildBook.Of(wei)!.Applicants.Keys);
            },
            static (wei, _) => GuildBook.Of(wei)!.Applicants.Keys.All(uid => wei.World.Role(uid) is not null),
            static tian =>
            {
                // A restored role must be able to apply, whether or not its old application was
                // dropped.
                RequestGuild(tian, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr("Herons"));
                return GuildBook.Find(tian.World, "Herons")!.Applicants.ContainsKey(tian.Uid);
            }),
        ["office of the nation"] = new(
            static (wei, tian) => Nation.Of(tian).Appoint(tian.World, Steward, tian),
            static (wei, _) =>
            {
                // Read before Wei is appointed, as that fills the office. The case asks for both:
                // the office is vacant, and someone else can take it.
                bool isFree = Nation.Of(wei).Holder(wei.World, Steward) is null;
                Nation.Of(wei).Appoint(wei.World, Steward, wei);
                return isFree && Nation.PostOf(wei) == Steward;
            },
            static tian => Nation.PostOf(tian) == 0),
        ["red packet"] = new(
            static (wei, tian) =>
            {
                // The case expects the whole sum back, so nobody may take a share of the packet.
                // The travellers are all moved to a single nation before it is sent.
                foreach (Player traveller in wei.World.Roles.Where(static role => role.Traveller is not null))
                    traveller.Set(ObjPropDefine.PropNation, Nation.Last);
                tian.Request(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE, RedPacketC2SMsg.RPCS_SEND_RED_PACKET, 1, 1_000, 3, "", "");
                // The role has 20,000 copper at this point, and 1,000 of it goes into the packet.
                Assert.Equal(19_000, Purse.BalanceOf(tian, Currency.Copper));
            },
            static (_, _) => true,
            static tian =>
            {
                // What was left in the packet comes back by letter and has to be picked up before
                // the balance is compared: 19,000 + 1,000 = 20,000.
                tian.Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MailMsg.MAIL_SUB_MSG_PICK_ALL);
                return Purse.BalanceOf(tian, Currency.Copper) >= 20_000;
            }),
        ["stall"] = new(
            static (wei, tian) => Market.Add(tian.World, tian, 1, Market.RowOf(tian.World, Ore, 1)!, Ore, "", 4),
            static (wei, _) =>
                Market.Buy(wei, Market.Offers(wei.World).Find(static offer => offer.Total == 4 && offer.Item == Ore && offer.Stall == 1), 1)
                    == EmAuctionResult.EM_AUCTION_RESULT_LACK_ITEM,
            static tian =>
            {
                // The four pieces of ore were out of reach for Wei while Tian was deleted. Taking
                // the offer down must put exactly these four back into the bag, on top of what is
                // there.
                int had = Bag.CountOf(tian, Ore);
                tian.Request(CustomHeader.CLIENT_CUSTOMMSG_AUCTION, CS_AUCTION.SM_CS_AUCTION_PUTOUT, 1);
                return Bag.CountOf(tian, Ore) == had + 4;
            }),
        ["friend"] = new(
            static (wei, tian) =>
            {
                // Friendship takes a request from each side. While Tian can be restored, Wei keeps
                // the one entry in the record, but Friends.Of must not list it. Without a way
                // back, the entry has to be gone.
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, tian.Name, 0);
                tian.Request(CustomHeader.CLIENT_CUSTOMMSG_FRIEND, FriendMsg.CH_AddFriend, wei.Name, 0);
                Assert.True(Friends.AreFriends(wei, tian));
            },
            static (wei, canBeRestored) => wei.Record(FriendMemRecordId).Count == (canBeRestored ? 1 : 0) && !Friends.Of(wei).Any(),
            static tian => Friends.Of(tian).Any()),
        ["apprentice"] = new(
            Teach,
            static (wei, _) => wei.Record(MasterApprenticeReccord).Count == 0,
            static tian => Masters.MasterOf(tian) is null && tian.Record(MasterApprenticeReccord).Count == 0),
        ["master"] = new(
            static (wei, tian) => Teach(tian, wei),
            static (wei, _) => Masters.MasterOf(wei) is null && wei.Record(MasterApprenticeReccord).Count == 0,
            static tian => tian.Record(MasterApprenticeReccord).Count == 0),
        ["lesson"] = new(
            static (wei, tian) =>
            {
                Teach(wei, tian);
                // Wei, as the master, starts a lesson with Tian and gets a quest for it. After the
                // deletion nobody could finish that quest with Wei, so it must disappear.
                wei.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
                    CSMasterAprtcMsg.CS_MASTERAPRTC_RELEASE_TASK, $"{tian.Uid}", 1);
                Assert.True(HasGuideQuest(wei));
            },
            static (wei, _) => !HasGuideQuest(wei),
            static _ => true),
    };

    /// <summary>
    /// xUnit creates a new instance of the class for each run, so each relation starts with its own
    /// server and two clients, and nothing carries over between cases.
    /// </summary>
    private readonly GameServer _server = new(TestServerOptions.MondayMorning);
    private readonly GameClient _wei = new();
    private readonly GameClient _tian = new();

    /// <summary>
    /// Each relation with the name of a new role that takes the slot of the deleted one; null if the deleted role is restored.
    /// </summary>
    public static TheoryData<string, string?> Cases
    {
        // Three runs for each of the ten relations make 30. Only the name of the relation is
        // handed to the test, which looks up the steps in s_cases.
        get
        {
            var cases = new TheoryData<string, string?>();
            foreach (string relation in s_cases.Keys)
            {
                cases.Add(relation, null);
                cases.Add(relation, "Young");
                // The new role has the name of the deleted one. This catches relations that are
                // looked up by name and would pass to the wrong role.
                cases.Add(relation, "Tian");
            }
            return cases;
        }
    }

    /// <summary>
    /// The flag given to IsFree is true while the deleted role can still be restored. IsRestored is
    /// asked only in that case, so it may rely on the old role being back.
    /// </summary>
    private sealed record Case(Action<Player, Player> Begin, Func<Player, bool, bool> IsFree, Func<Player, bool> IsRestored);

    /// <summary>
    /// The clients are closed first, while the server they are connected to still exists.
    /// </summary>
    public void Dispose()
    {
        _wei.Dispose();
        _tian.Dispose();
        _server.Dispose();
    }

    [Theory]
    [MemberData(nameof(Cases))]
    public void DeletedRolesDoNotBlockOthersAndKeepWhatIsTheirs(string relation, string? newRole)
    {
        // Without a new role the slot stays free, and the deleted role is revived at the end.
        bool isRestored = newRole is null;
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_tian, "Tian")])
        {
            client.Connect(_server.ListAddress);
            client.Play(name);
        }
        _server.Change(world =>
        {
            foreach (Player player in world.Players)
            {
                player.Set(ObjPropDefine.PropLevel, 30);
                Purse.Change(player, Currency.Gold, 10_000);
            }
            // Both roles have to be in the world here, as most relations need requests from each
            // side. Afterwards both go back to the role list, where Tian can be deleted.
            s_cases[relation].Begin(world.Role("Wei")!, world.Role("Tian")!);
            world.Role("Wei")!.ReturnToRoleList();
            world.Role("Tian")!.ReturnToRoleList();
        });

        // The id is kept because the name is no proof: after the deletion, "Tian" may already be
        // the new role.
        long uid = _server.Read(static world => world.Role("Tian")!.Uid);
        _tian.Requester.OnDeleteRole("Tian");
        if (newRole is not null)
            _tian.Requester.OnCreateRole(0, newRole, 1, 2, 0);
        _tian.WaitUntil(() => _server.Read(world => world.Role(uid) is null && (newRole is null || world.Role(newRole) is not null)));
        // Two days pass, so that what needs a change of day has happened before Wei looks.
        // Restoring the role must still be possible after that time.
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(2)));
        EnterWorld(_wei, "Wei");
        Assert.True(_server.Read(world => s_cases[relation].IsFree(world.Role("Wei")!, isRestored)));
        // The slot is taken by the new role, so there is nothing to restore, and the test ends
        // with Wei's view.
        if (!isRestored)
            return;
        _tian.Requester.ReviveRole("Tian");
        EnterWorld(_tian, "Tian");
        Assert.True(_server.Read(world => s_cases[relation].IsRestored(world.Role("Tian")!)));
    }

    [Fact]
    public void ANewRoleOfTheSameNameInheritsNeitherApprenticesNorBounties()
    {
        foreach ((GameClient client, string name) in ((GameClient, string)[])[(_wei, "Wei"), (_tian, "Tian")])
        {
            client.Connect(_server.ListAddress);
            client.Play(name);
        }
        _server.Change(static world =>
        {
            (Player wei, Player tian) = (world.Role("Wei")!, world.Role("Tian")!);
            // Tian must outrank Wei to be the master: Teach sets the apprentice to level 20.
            tian.Set(ObjPropDefine.PropLevel, 40);
            Teach(tian, wei);
            Purse.Change(tian, Currency.Gold, 100);
            // Tian pays 50 of the 100 gold for a bounty on Wei, which the assertion below confirms
            // by Wei's mark.
            tian.Request(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD, $"{wei.Uid}", 50);
            Assert.Equal(1, wei.Get(ObjPropDefine.WantedTarget, 0));
            tian.ReturnToRoleList();
        });
        long uid = _server.Read(static world => world.Role("Tian")!.Uid);
        _tian.Requester.OnDeleteRole("Tian");
        _tian.Requester.OnCreateRole(0, "Tian", 1, 2, 0);
        // The name alone would also match the old role, so the wait is for a role with the same
        // name and another id.
        _tian.WaitUntil(() => _server.Read(world => world.Role("Tian") is { } other && other.Uid != uid));
        Assert.Null(_server.Read(static world => Masters.MasterOf(world.Role("Wei")!)));
        // The end of the apprenticeship is checked at once, while the mark of the bounty is given
        // time to disappear.
        _wei.WaitUntil(() => _server.Read(static world => world.Role("Wei")!.Get(ObjPropDefine.WantedTarget, 0)) == 0);
    }

    /// <summary>
    /// Choosing a role is only a request, so the method waits until the server reports the role as
    /// online. A role that doesn't exist yet counts as not online and keeps the wait going.
    /// </summary>
    private void EnterWorld(GameClient client, string role)
    {
        client.Requester.OnChooseRole(role);
        client.WaitUntil(() => _server.Read(world => world.Role(role)?.IsOnline == true));
    }

    /// <summary>
    /// Takes both steps of the agreement: the apprentice asks, then the master consents. Who is the
    /// master depends only on the order of the arguments, which is why the cases "apprentice" and
    /// "master" can share this method. It replaces the level that the apprentice had before.
    /// </summary>
    private static void Teach(Player master, Player apprentice)
    {
        // Note that 0 stands for consent here.
        const int toMaster = 1, accepts = 0;
        apprentice.Set(ObjPropDefine.PropLevel, 20);
        apprentice.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
            CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, $"{master.Uid}", toMaster);
        master.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
            CSMasterAprtcMsg.CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, $"{apprentice.Uid}", toMaster, accepts);
        Assert.Equal(master, Masters.MasterOf(apprentice));
    }

    /// <summary>Whether a master has the quest to guide an apprentice.</summary>
    private static bool HasGuideQuest(Player master) => master.Record(TaskRecordId).Find(0, 1220031) >= 0;

    /// <summary>
    /// The spread puts the message and its values side by side in one list. Passed as it is, the
    /// array would arrive as a single value.
    /// </summary>
    private static void RequestGuild(Player player, CSGuildMsg message, params object[] values) =>
        player.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, [message, .. values]);

    private static void FoundGuild(Player master, Player? member = null)
    {
        // The case of the applicant looks this guild up by name later, so "Herons" has to be the
        // same in both places.
        RequestGuild(master, CSGuildMsg.CS_GUILD_CREATE, new WideStr("Herons"), 0, new WideStr("H"));
        if (member is null)
            return;
        // The master can only accept someone who has applied, so the order of these requests
        // matters. The count of two, master and member, shows that both went through.
        RequestGuild(member, CSGuildMsg.CS_GUILD_APPLY_JOIN, new WideStr(master.Guild));
        RequestGuild(master, CSGuildMsg.CS_GUILD_ACCEPT_APPLY, new WideStr(member.Name));
        Assert.Equal(2, GuildBook.Of(master)!.Members.Count);
    }
}
