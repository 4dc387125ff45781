/*
 * Runs a real game server on a temporary save folder, changes its world, and checks what is left
 * after the server has stopped and another has started on the same folder. Play connects a client
 * as "Wei" and runs an action inside the server's world, while _server.Change and _server.Read
 * reach the world without a client, so that roles can be changed while their players are away.
 * Restart replaces the server and carries its clock over. _saved looks straight into the database
 * that the server writes, so tests that edit or damage that file dispose of the server first. A
 * few tests start the web service instead, partly on the same folder.
 */
using System.IO;
using System.Linq;
using System.Net;
using System.Net.Http;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Threading;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Escorts;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Shops;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Web;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>Saved data outlasts the server.</summary>
public sealed class SavingTests : IDisposable
{
    private const int WrongPassword = 51002;
    private const int NameTaken = 21101;
    private const int RolesNotRead = 21124;
    /// <summary>
    /// Serves both as the number passed to Container and as the View of a container found by
    /// enumeration.
    /// </summary>
    private const int BagContainer = 17;

    /// <summary>
    /// xUnit creates a new instance of the class for each test, so no test finds data that another
    /// one has saved.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("orrin").FullName;
    /// <summary>
    /// Every game server of a test writes here, also those started later. An empty log at the end
    /// therefore speaks for the servers before and after the restart.
    /// </summary>
    private readonly List<string> _log = [];
    private readonly SavedDocuments _saved;
    /// <summary>
    /// Not readonly, because a test replaces it each time it starts another server on the folder.
    /// </summary>
    private GameServer _server;

    /// <summary>
    /// The field initializers have run by now, so the folder and the log that Start needs exist.
    /// </summary>
    public SavingTests() => (_saved, _server) = (new(_folder), Start());

    /// <summary>
    /// As a record it compares by value, so a Tie read back from the database equals a newly made
    /// one.
    /// </summary>
    public sealed record Tie(string Name, int Level);

    /// <summary>
    /// A sample of what a feature may keep as notes: a text with a default other than null, a date,
    /// and a list without a setter, whose entries must nevertheless come back.
    /// </summary>
    public sealed class Notebook
    {
        public string Motto { get; set; } = "none";

        public DateTimeOffset Since { get; set; }

        public List<Tie> Friends { get; } = [];
    }

    /// <summary>
    /// The server goes first, because it still uses the files in the folder that is deleted next.
    /// </summary>
    public void Dispose()
    {
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void OtherUsersCannotReadTheSaveFolder()
    {
        // File.SetUnixFileMode and File.GetUnixFileMode throw on Windows.
        if (OperatingSystem.IsWindows())
            return;
        const UnixFileMode ofOwner = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        // The temporary folder is created for its owner only, which would make the test pass by
        // itself. So the folder is opened to others while no server runs, and the next start has
        // to close it again.
        _server.Dispose();
        File.SetUnixFileMode(_folder, ofOwner | UnixFileMode.OtherRead | UnixFileMode.OtherExecute);
        _server = Start();
        Assert.Equal(ofOwner, File.GetUnixFileMode(_folder));
    }

    [Fact]
    public void ARoleKeepsItsDataAfterARestart()
    {
        Play(role =>
        {
            // The values cover an int, a long, a float and a WideStr with a letter outside ASCII,
            // since the type as well as the value must survive. The WideStr is read back as a
            // string.
            role.Set(ObjPropDefine.PropLevel, 7);
            role.Set(ObjPropDefine.PropHP, 123L);
            role.Set("Half", 0.5f);
            role.Set("Motto", new WideStr("Ohé"));
            role.Record("Friends").Add("Lan", new WideStr("Ohé"), 5L);
            role.Record("capital_rec").Set(0, 2, 77L);
            // Changes in both directions must last: slot 1 is emptied and must stay empty, and
            // slot 9 gets an item that has a record of its own, which checks nested data.
            role.Container(BagContainer).Remove(1);
            role.Container(BagContainer).Put(9, ("Config", "Sword")).Record("Gems").Add("Ruby");
            role.GoTo(role.World.Scene(12)!, new Position(3, 4, 5, 1));
        });
        Restart();
        Play(role =>
        {
            Assert.Equal((7, 123L, 0.5f, "Ohé"),
                (role.Get(ObjPropDefine.PropLevel, 0), role.Get(ObjPropDefine.PropHP, 0L), role.Get("Half", 0f), role.Get("Motto", "")));
            Assert.Equal(("Lan", "Ohé", 5L), (role.Record("Friends").Get<string>(0, 0), role.Record("Friends").Get<string>(0, 1),
                role.Record("Friends").Get<long>(0, 2)));
            Assert.Equal(77L, role.Record("capital_rec").Get<long>(0, 2));
            Assert.Null(role.Container(BagContainer)[1]);
            Assert.Equal("Ruby", role.Container(BagContainer)[9]!.Record("Gems").Get<string>(0, 0));
            Assert.Equal((12, new Position(3, 4, 5, 1)), (role.Scene!.Number, role.Position));
        });
        // Neither the server that saved nor the one that loaded had anything to report.
        Assert.Empty(_log);
    }

    [Fact]
    public void OfflineAwardsComeByLetterWhenTheBagsAreFull()
    {
        using (var first = new GameClient())
        {
            bool isThere = false;
            first.Connect(_server.ListAddress);
            // The handler is registered before Play, so that a message sent during the sign-in
            // isn't missed. The bags are filled only after it has arrived.
            first.OnMessage(CallbackDefine.SERVER_CUSTOMMSG_LIMIT_GIFT, _ => isThere = true);
            first.Play("Wei");
            first.WaitUntil(() => isThere);
            _server.Change(static world =>
            {
                // Each round puts an item into the slot that FreeSlot names. The loop ends when it
                // no longer returns a positive number, that is, when the container is full.
                foreach (int bag in (int[])[BagContainer, DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX])
                    while (world.Players.Single().Container(bag).FreeSlot() is > 0 and int slot)
                        world.Players.Single().Container(bag).Put(slot, Bag.NewItemProperties("Item1010002", 1, 0));
            });
        }
        Restart();
        // The clock moves on while nobody is connected, so Wei is offline for twelve minutes of
        // the world's time.
        _server.Change(static world => world.AdvanceTo(world.Now.AddMinutes(12)));

        // The player leaves while the scene loads, and comes back.
        using (var first = new GameClient())
        {
            // This visit must not use up the awards: the next client still has to get the offline
            // message and the letter.
            first.Connect(_server.ListAddress);
            first.Play("Wei", loadsScene: false);
        }
        using var client = new GameClient();
        int rewards = 0;
        client.Connect(_server.ListAddress);
        client.OnMessage(CallbackDefine.SERVER_CUSTOMMSG_OFFLINE_INFO, _ => rewards++);
        // Both listeners exist before Play, because the messages may come during the sign-in. Only
        // those sent to this second client are counted.
        var letters = new ServerMessages(client, CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        client.Play("Wei");
        client.WaitUntil(() => rewards == 1 && letters.Has(MessageDefine.MailMsg.MAIL_SUB_MSG_NEW_MAIL));
    }

    [Fact]
    public void AfterTwoMonthsOfflineLettersRemainAndEndedBenefitsAreReported()
    {
        // Filled by the world before Wei signs in again, so it shows the value that the absence
        // alone has led to.
        int honour = 0;
        Play(static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 30);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_SELECT_CAMP, 1);
            Purse.Gain(role, 900, Currency.Camp);
            // Ends 100 seconds from now, long before the 61 days are over.
            role.Set(ObjPropDefine.MonthCardEndDate, role.World.UnixTime + 100);
            Nation.Of(role).Appoint(role.World, Nation.King, role);
            Letters.Send(role, "letter_order", awards: "Item1010003:7");
        });
        Restart();
        _server.Change(world =>
        {
            // Two months pass in one step, with Wei offline throughout.
            world.AdvanceTo(world.Now.AddDays(61));
            // The fallback of -1 differs from the expected 0, so a missing property can't pass for
            // one that was reset. The end date of the card is read in the same way below.
            honour = world.Role("Wei")!.Get(ObjPropDefine.CurCampValue, -1);
        });
        Play(role =>
        {
            Assert.Equal((0, 0, 0L), (honour, Nation.PostOf(role), role.Get(ObjPropDefine.MonthCardEndDate, -1L)));
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
            Assert.Equal(7, Bag.CountOf(role, "Item1010003"));
        });

        // The letter shows its old date.
        using (var client = new GameClient())
        {
            var letters = new ServerMessages(client, CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
            client.Connect(_server.ListAddress);
            client.Play("Wei");
            // The server makes the request in the player's name, and the answer still goes to the
            // client, where it is awaited.
            _server.Change(static world => world.Players.Single().Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL,
                MessageDefine.MailMsg.MAIL_SUB_MSG_READ, "1"));
            client.WaitUntil(() => letters.Has(MessageDefine.MailMsg.MAIL_SUB_MSG_READ));
            long time = letters.Last<(int Result, string Index, string Sender, long Lifetime, long Time)>(
                MessageDefine.MailMsg.MAIL_SUB_MSG_READ).Time;
            // The letter was sent 61 days ago. A limit of 60 days, at 86,400 seconds each, leaves
            // a day to spare, and the lower limit of 1 rules out a time that was never set.
            Assert.InRange(time, 1, _server.Read(static world => world.UnixTime) - (60 * 86_400));
        }
        Restart();
        // Both letters are looked up in the saved account itself, after the restart has made the
        // server write it.
        Assert.All(["letter_card", "letter_no_office"], title => Assert.True(_saved.Contains("account-", title), title));
    }

    [Fact]
    public void AnInterruptedDungeonCostsNoRun()
    {
        const int dungeon = 511;
        int turns = 0;
        Play(role =>
        {
            role.Set(ObjPropDefine.PropLevel, 30);
            role.GoTo(role.Scene!, role.Position);
            // Taken before entering, as the number that must be back after the restart. Entering
            // lowers it by one at once, so the server has to undo that for a run it could not
            // finish.
            turns = RemainingRunsOf(role);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, MessageDefine.SecretSecondMsg.SECRET_SCENE_IN, dungeon);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, MessageDefine.SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY);
            Assert.Equal((dungeon, turns - 1), (role.Scene!.Number, RemainingRunsOf(role)));
        });
        Restart();
        Play(role => Assert.Equal(turns, RemainingRunsOf(role)));

        static int RemainingRunsOf(Player role) => role.Record(DataViewRecordNameDefine.CloneSceneRecordID).ValueOf(dungeon, 5, 0);
    }

    [Fact]
    public void AnInterruptedArenaFightDoesNotCount()
    {
        const int maxFightsPerDay = 5;
        Play(static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 30);
            // Four fights are finished and the fifth is only begun. After the restart one more
            // fight must be possible, because four count, and after that none, because five do.
            for (int i = 1; i < maxFightsPerDay; i++)
                Assert.True(TryFight(role, toTheEnd: true));
            Assert.True(TryFight(role, toTheEnd: false));
        });
        Restart();

        // The interrupted fight causes no cooldown either.
        Play(static role => Assert.True(TryFight(role, toTheEnd: true)));
        // This restart shows that the count of the finished fights is itself saved, as the refusal
        // comes from a new server.
        Restart();
        Play(static role => Assert.False(TryFight(role, toTheEnd: true)));

        // Returns whether a fight has begun. Challenges that are refused leave the role outside a
        // Battle, which is how reaching the daily limit shows. With toTheEnd false the fight is
        // left running, for the restart to interrupt.
        static bool TryFight(Player role, bool toTheEnd)
        {
            const int arenaCooldownId = 216;
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, MessageDefine.ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE);
            // The roles are copied to an array first, since a challenge may change the world while
            // the loop runs. Every traveller is challenged, so the test needn't know which of them
            // are candidates.
            foreach (Player other in role.World.Roles.Where(static traveller => traveller.Traveller is not null).ToArray())
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, MessageDefine.ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, other.Name);
            if (role.Scene?.Run is not Battle fight)
                return false;
            if (toTheEnd)
            {
                fight.Win(2);
                role.ReturnFromRun();
                // Without this, the cooldown rather than the daily limit could refuse the next
                // fight. An interrupted fight doesn't get here, so a cooldown left by it would be
                // noticed.
                Cooldowns.Clear(role, arenaCooldownId);
            }
            return true;
        }
    }

    [Fact]
    public void TheCostOfAnInterruptedEscortIsRefunded()
    {
        const string paid = "Item2080003", better = "Item2080001";
        Play(static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 30);
            role.GoTo(role.Scene!, role.World.PositionOf(Trip.Yard));
            Bag.Add(role, paid, 1);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, MessageDefine.C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 2);
            // The right answer moves the escort on to row 3, whereas the order was for 2. The
            // refund must follow what was paid: after the restart there is one item of the paid
            // kind and none of the better one.
            Trip.Of(role)!.AnswerRiddle(isRight: true);
            Assert.Equal((0, 3), (Bag.CountOf(role, paid), Trip.Of(role)!.Row.ID));
        });
        Restart();
        Play(static role =>
        {
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
            Assert.Equal((1, 0), (Bag.CountOf(role, paid), Bag.CountOf(role, better)));
        });
    }

    [Fact]
    public void HelpersOfAnInterruptedEscortGetNoRefund()
    {
        const int cartForTeams = 5;
        Play(static role =>
        {
            // Quill leads the trip and Wei only helps. The object isn't needed, since creating it
            // is enough to enter the escort in Wei's properties, as the next line checks.
            _ = new Trip(role.World.Role("Quill")!, role.World.Tables.Get<Data.Tables.EscortData>().Find(cartForTeams)!, [role]);
            Assert.Equal(cartForTeams, role.Get(ObjPropDefine.PropEscortID, 0));
        });
        Restart();
        // The fallback of -1 tells a property that was reset to 0 from one that is missing.
        Play(static role => Assert.Equal(0, role.Get(ObjPropDefine.PropEscortID, -1)));
        // Wei's account is written once more after the interrupted escort has been dealt with, so
        // a refund letter would be in the database by now.
        Restart();
        Assert.False(_saved.Contains("account-", "letter_escort_back"));
    }

    [Fact]
    public void AfterARestartPlayersAreOutsideTheirZone()
    {
        const int zone = 41;
        const string ticket = "Item8020001";
        var before = new Position(3, 4, 5, 1);
        Play(role =>
        {
            role.Set(ObjPropDefine.PropLevel, 50);
            // Each entry takes one ticket, so the two entries below leave none. After the restart
            // there is one: the entry that was cut short is refunded, the one before it is not.
            Bag.Add(role, ticket, 2);
            // The place to return to is this one, outside, although the second entry is made from
            // within the zone.
            role.GoTo(role.World.Scene(12)!, before);

            // A zone can also be entered from within a zone.
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, zone);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_ITEM_SCENE, TeamWorkMsg.TEAM_ACTIVITY_IN, zone);
            // The zone has number 41, but the scene in which it takes place has 502.
            Assert.Equal(502, role.Scene!.Number);
        });

        // After a lost connection, the player is still in the zone. After a restart, the player is back at the previous position
        // with the ticket, but without the aura and the ram.
        Play(role =>
        {
            Assert.Equal((502, 0), (role.Scene!.Number, Bag.CountOf(role, ticket)));
            role.Set(ObjPropDefine.PropGVGGloryAura, "aura_life_2");
            role.Set(ObjPropDefine.PropFrontierTransState, 1);
            // Speed is changed directly as well, so the return to SpeedOnFoot is checked
            // separately from the property for the ram.
            role.ChangeSpeed(4);
        });
        Restart();
        Play(role => Assert.Equal((12, before, "", 0, Player.SpeedOnFoot, 1),
            (role.Scene!.Number, role.Position,
                role.Get(ObjPropDefine.PropGVGGloryAura, ""), role.Get(ObjPropDefine.PropFrontierTransState, -1), role.Speed,
                Bag.CountOf(role, ticket))));
    }

    [Fact]
    public void NotesOfPlayersTravellersAndTheWorldAreSaved()
    {
        // An empty visit is enough to create Wei's account and role, which the world can then find
        // without a client.
        Play(_ => { });
        _server.Change(world =>
        {
            // Three owners are covered: the world, a player and a traveller. The lower-case "wei"
            // also shows that names are found regardless of case.
            foreach (Notebook notes in (Notebook[])[world.Notes<Notebook>(), world.Role("wei")!.Notes<Notebook>(),
                world.Role("Quill")!.Notes<Notebook>()])
            {
                (notes.Motto, notes.Since) = ("Ohé", world.Now);
                notes.Friends.Add(new Tie("Lan", 3));
            }
            Assert.Equal("Quill", world.Role(world.Role("Quill")!.Uid)!.Name);
            // From here on the name no longer finds the role that was changed, so the check after
            // the restart goes by the Uid, which must stay the same.
            world.Rename(world.Role("Wei")!, "Wu");
        });
        long uid = _server.Read(world => world.Role("Wu")!.Uid);

        // A property that is missing in the notes has its default. Unknown ones do no harm.
        _server.Dispose();
        // Renaming the property in the stored text makes Motto missing and adds an unknown Older
        // in one step. It is done with the server stopped, which could otherwise write its own
        // state over it.
        _saved.Execute("""UPDATE documents SET content = replace(content, '"Motto":', '"Older":')""");
        _server = Start();
        _server.Change(world =>
        {
            // Motto falls back to "none", while the other values are those saved. A lost date
            // would be the default one in the year 1 and fail the comparison.
            foreach (Notebook notes in (Notebook[])[world.Notes<Notebook>(), world.Role(uid)!.Notes<Notebook>(),
                world.Role("Quill")!.Notes<Notebook>()])
                Assert.Equal(("none", new Tie("Lan", 3), true),
                    (notes.Motto, notes.Friends.Single(), notes.Since > world.Now.AddMinutes(-1)));
        });
        Assert.Empty(_log);
    }

    [Fact]
    public async Task PaidProductsAreGivenOnceAlsoToOfflinePlayers()
    {
        const string daily = "orrin.daily.1";
        string page = "";
        using var browser = new HttpClient();
        using (var client = new GameClient())
        {
            var shop = new ServerMessages(client, CallbackDefine.SERVER_CUSTOMMSG_SHOP);
            client.Connect(_server.ListAddress);
            client.Play("Wei");
            long gold = Gold(Currency.Gold);
            Order("orrin.gold.60");
            Assert.Contains("Wei", await browser.GetStringAsync(page));
            // The same order is paid twice. Only the first payment may count, so the gold rises by
            // 120 once and the total stays at 6.
            foreach (int _ in (int[])[1, 2])
                await browser.PostAsync(page, null);
            Assert.Equal((gold + 120, 6f),
                (Gold(Currency.Gold), _server.Read(world => world.Role("Wei")!.Get(ObjPropDefine.PropTotalPay, 0f))));
            // This order is left unpaid. Its page stays in the variable, so that it can be paid
            // after the restart, when Wei is offline.
            Order(daily);

            // Orders a product as the client does and keeps the address of its payment page. Old
            // answers are cleared first, or the wait would end at once with the link of the
            // previous order.
            void Order(string product)
            {
                shop.Clear();
                client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_SHOP,
                    (int)MessageDefine.ActivitType.CS_SHOP_PAY_PRODUCT_ORDER_REQ, product, "", "IAP");
                client.WaitUntil(() => shop.Has(MessageDefine.ActivityMessage.SC_SHOP_PAY_PRODUCT_ORDER_RSP));
                string link = shop.Last<(int Result, string Order, string Product, string Link)>(
                    MessageDefine.ActivityMessage.SC_SHOP_PAY_PRODUCT_ORDER_RSP).Link;
                // The link is JSON followed by a comma and something else. It is cut at the last
                // comma, because the parser accepts nothing after the JSON value.
                page = JsonDocument.Parse(link[..link.LastIndexOf(',')]).RootElement.GetProperty("page").GetString()!;
            }
        }
        Restart();
        long bound = Gold(Currency.BindGold);
        // The last part of the page's address identifies the order. The two calls run from left to
        // right: the first grants it, the second finds it granted.
        Assert.Equal((true, false),
            _server.Read(world => (Orders.Grant(world, page.Split('/')[^1]), Orders.Grant(world, page.Split('/')[^1]))));
        // An offline player's balance doesn't change at once. The 20 arrive by letter and are
        // added when it is picked below.
        Assert.Equal(bound, Gold(Currency.BindGold));
        Play(role =>
        {
            // Null means that the daily product can't be ordered again, although it was granted
            // while the player was away.
            Assert.Null(Orders.Create(role, daily));
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
        });
        Assert.Equal(bound + 20, Gold(Currency.BindGold));

        long Gold(Currency kind) => _server.Read(world => Purse.BalanceOf(world.Role("Wei")!, kind));
    }

    [Fact]
    public void PaymentsOfOfflinePlayersCountForEvents()
    {
        const string gift = "Item1010003";
        const int sums = (int)MessageDefine.DynamicActType.DYNAMIC_ACT_TYPE_PAY_TOTAL, awardForThirty = 2;
        string order = "";
        // The order is made before the restart and paid after it, so the order itself has to be
        // saved too.
        Play(role => order = Orders.Create(role, "orrin.gold.300")!);
        Restart();
        _server.Change(world =>
        {
            Assert.True(Orders.Grant(world, order));
            // The payment must still count once the clock has moved on to nine, before the player
            // returns.
            world.AdvanceTo(world.NextTimeAt(new(9, 0)));
        });
        Play(role =>
        {
            (long gold, int gifts) = (Purse.BalanceOf(role, Currency.Gold), Bag.CountOf(role, gift));
            // The balances were read just before this, so the differences show what the two
            // requests bring: 600 gold from the letter, and ten gifts as the event's award for the
            // payment.
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY,
                (int)MessageDefine.CustomToServer.CS_DYNAMIC_ACT_GET_AWARD, sums, awardForThirty);
            Assert.Equal((gold + 600, gifts + 10), (Purse.BalanceOf(role, Currency.Gold), Bag.CountOf(role, gift)));
        });
    }

    [Fact]
    public void ALetterKeepsItsAttachmentsUntilThereIsRoom()
    {
        const int failed = 0, succeeded = 1;
        Play(_ => { });
        _server.Change(world => Letters.Send(world.Role("Wei")!, "greeting", awards: "Item3110001:5,CapitalCopper:7"));
        Restart();
        using var client = new GameClient();
        var letters = new ServerMessages(client, CallbackDefine.SERVER_CUSTOMMSG_SYSTEM_MAIL);
        client.Connect(_server.ListAddress);
        client.Play("Wei");
        // One letter is unread out of one in all, so it has survived the restart unopened.
        Assert.Equal((1, 1), Ask<(int Unread, int All)>(MessageDefine.MailMsg.MAIL_SUB_MSG_UNREAD_MAIL));

        long copper = Change(role => Purse.BalanceOf(role, Currency.Copper));
        Change(role =>
        {
            // The temporary box is filled as well, as it could otherwise take the attachments.
            foreach (int box in (int[])[BagContainer, DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX])
                while (role.Container(box).FreeSlot() is > 0 and var free)
                    role.Container(box).Put(free, ("Config", "Item9999999"));
            return 0;
        });
        // Nothing may be handed over in part: the copper would need no slot, yet it has to wait
        // with the items.
        Assert.Equal(("1", failed), TakeAttachment());
        Change(role =>
        {
            role.Container(BagContainer).Clear();
            return 0;
        });
        Assert.Equal(("1", succeeded), TakeAttachment());
        // The letter is still there but empty now, so a further attempt fails and the totals below
        // rise only once.
        Assert.Equal(("1", failed), TakeAttachment());
        Assert.Equal((5, copper + 7), Change(role => (Bag.CountOf(role, "Item3110001"), Purse.BalanceOf(role, Currency.Copper))));

        // Goes through Read although it changes the world, because Read hands back a result.
        T Change<T>(Func<Player, T> change) => _server.Read(world => change(world.Players.Single()));

        (string Index, int Result) TakeAttachment() => Ask<(string, int)>(MessageDefine.MailMsg.MAIL_SUB_MSG_PICK, "1");

        T Ask<T>(MessageDefine.MailMsg about, params object[] values)
        {
            // An answer to an earlier question of the same kind would otherwise end the wait too
            // soon and be returned as the new one.
            letters.Clear();
            client.Requester.OnCustom((int)CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, [(int)about, .. values]);
            client.WaitUntil(() => letters.Has(about));
            return letters.Last<T>(about);
        }
    }

    /// <summary>A server that is killed can't save anything later.</summary>
    [Fact]
    public void ChangesToOfflineRolesAreSavedAtOnce()
    {
        Play(_ => { });
        Await("account-", "Tea with Quill", static world => Letters.Send(world.Role("Wei")!, "Tea with Quill"));
        Await("account-", "Item3110003", static world => Bag.Add(world.Role("Wei")!, "Item3110003", 1));
        // Quill is a traveller without an account, so his data is in the document of the world.
        Await("world", "Debts", static world => world.Role("Quill")!.Record("Debts").Add("Wei", 5));

        // Looks into the database while the server is still running, and gives it a minute.
        // Restarting instead would prove nothing, since a server that stops in an orderly way
        // saves too.
        void Await(string name, string words, Action<GameWorld> change)
        {
            _server.Change(change);
            Assert.True(SpinWait.SpinUntil(() => _saved.Contains(name, words), TimeSpan.FromMinutes(1)), words);
        }
    }

    [Fact]
    public void ChangesToTwoRolesAreSavedTogether()
    {
        Play(static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 9);
            // One action changes two roles whose data is in two documents: Wei's account and the
            // world.
            role.World.Role("Quill")!.Record("Debts").Add("Wei", 5);
        });
        Assert.True(SpinWait.SpinUntil(() => _saved.Contains("account-", "\"Level\":9"), TimeSpan.FromMinutes(1)));
        // Deliberately checked without waiting. As soon as the account has the new level, the
        // world must have the debt as well, or a server killed in between would leave one change
        // without the other.
        Assert.True(_saved.Contains("world", "Debts"));
    }

    [Fact]
    public void LettersAreTakenCompletelyAsSoonAsThereIsRoom()
    {
        const int letters = 50, pieces = 3;
        const string piece = "Equip1105001";
        Play(_ => { });
        _server.Change(static world =>
        {
            Letters.Send(world.Role("Wei")!, "greeting", awards: "CapitalCopper:7");
            for (int i = 0; i < letters; i++)
                Letters.Send(world.Role("Wei")!, "greeting", awards: $"{piece}:{pieces}");
        });
        Restart();

        // The money is in the last letter, after those for which there is no room.
        long copper = _server.Read(static world => Purse.BalanceOf(world.Role("Wei")!, Currency.Copper));
        // There are 150 pieces in 50 letters. Each round signs in, picks everything there is room
        // for, counts it and empties the bags for the next. Since a round must take something, the
        // loop ends.
        for (int left = letters * pieces, rounds = 0; left > 0; rounds++)
        {
            int taken = 0;
            Play(role =>
            {
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, (int)MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
                // Holds in the first round, so letters that don't fit can't block those behind
                // them, and in the later ones, so the money is paid only once.
                Assert.Equal(copper + 7, Purse.BalanceOf(role, Currency.Copper));
                foreach (Container bag in role.Containers
                    .Where(static one => one.View is BagContainer or DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX))
                {
                    taken += bag.Items.Count(static item => Bag.IdOf(item).StartsWith(piece, StringComparison.Ordinal));
                    bag.Clear();
                }
            });
            // A multiple of three means that no letter was taken in part. The first round must
            // also leave something over, because otherwise the bags were never full and the test
            // would show nothing.
            Assert.True(taken > 0 && taken % pieces == 0 && (taken < left || rounds > 0), $"{taken} of {left}");
            left -= taken;
        }
    }

    [Fact]
    public async Task OnlyItsPasswordOpensAnAccount()
    {
        Play(_ => { });
        // The password is now checked against what was saved, not against what the first server
        // remembered.
        Restart();
        using var thief = new RawClient(_server.GameAddress);
        thief.SignIn("Wei", "guess");
        Assert.Equal(WrongPassword, await thief.ReceiveError());
        // A name that isn't known yet opens a new account, from which the thief then tries the
        // name of a player and that of a traveller.
        thief.SignIn("thief", "own");
        thief.CreateRole(0, "Wei");
        Assert.Equal(NameTaken, await thief.ReceiveError());
        thief.CreateRole(0, "Quill");
        Assert.Equal(NameTaken, await thief.ReceiveError());
        // The password may not appear as plain text in the saved documents.
        Assert.False(_saved.Contains("", "secret"));
    }

    /// <summary>
    /// Overwriting from 0 destroys the header of the database. From 5000 on, the first page of 4096
    /// bytes stays intact, so the file still looks like a database at first.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(5000)]
    public async Task ADamagedDatabaseIsSetAside(int where)
    {
        Play(_ => { });
        _server.Dispose();
        byte[] content = File.ReadAllBytes(_saved.File);
        content.AsSpan(where).Fill(7);
        File.WriteAllBytes(_saved.File, content);
        _server = Start();
        // The loss is reported at the first sign-in. After that the player can begin again, as the
        // next line shows.
        await AssertLostRolesAreReported();
        Play(_ => { });
        Restart();
        // The file that was set aside is the damaged one, byte for byte, so nothing in it is lost
        // to a later rescue.
        Assert.Equal(content, File.ReadAllBytes(Directory.GetFiles(_folder, "*damaged*").Single()));
        // One line for two starts: the second server finds a sound database and has nothing to
        // report.
        Assert.Single(_log);
    }

    /// <summary>The damaged file is only set aside after its replacement has been written, which a full disk may prevent.</summary>
    [Theory]
    [InlineData(4000)]
    [InlineData(30_000)]
    public void ATruncatedDatabaseCanStillBeRead(int missing)
    {
        Play(static role => role.Set(ObjPropDefine.PropLevel, 7));
        _server.Dispose();

        // The first row fills a page by itself. Otherwise the role's row may move to the end and be cut off.
        _saved.Execute("INSERT INTO documents VALUES ('full', hex(zeroblob(2000))), ('last', hex(zeroblob(20000)))");
        // Written as hex, the 20,000 bytes of the last row take 40,000 characters, more than
        // either cut, so the loss falls on this filler instead of the role.
        File.WriteAllBytes(_saved.File, File.ReadAllBytes(_saved.File)[..^missing]);
        // A directory of this name keeps the replacement from being written, as a full disk would.
        // The role must be readable all the same, and again once the obstacle is gone.
        DirectoryInfo obstacle = Directory.CreateDirectory(_saved.File + ".new");
        _server = Start();
        Play(static role => Assert.Equal(7, role.Level));
        _server.Dispose();
        obstacle.Delete();
        _server = Start();
        Play(static role => Assert.Equal(7, role.Level));
    }

    [Fact]
    public void RolesSurviveADamagedIndex()
    {
        const int pageBytes = 4096;
        Play(static role => role.Set(ObjPropDefine.PropLevel, 7));
        _server.Dispose();
        byte[] content = File.ReadAllBytes(_saved.File);
        // Clears bytes 11,288 to 12,287, the end of the third page. SQLite fills a page with
        // entries from its end, so this hits content and not free space.
        content.AsSpan((3 * pageBytes) - 1000, 1000).Clear();
        File.WriteAllBytes(_saved.File, content);
        _server = Start();
        Play(static role => Assert.Equal(7, role.Level));
        // The second start shows that what was rescued from the damaged file has also been saved
        // soundly.
        Restart();
        Play(static role => Assert.Equal(7, role.Level));
    }

    [Fact]
    public void FilesOfOlderServersAreImported()
    {
        Play(static role => role.Set(ObjPropDefine.PropLevel, 7));
        _server.Dispose();
        // Builds the older form from the newer one: the account's document becomes a JSON file of
        // the same name, and the database is deleted, so the file is the only source.
        string name = (string)_saved.Execute("SELECT name FROM documents WHERE name LIKE 'account-%'")!,
            content = (string)_saved.Execute($"SELECT content FROM documents WHERE name = '{name}'")!;
        File.Delete(_saved.File);
        string old = Path.Combine(_folder, name + ".json");
        File.WriteAllText(old, content);
        _server = Start();
        // Raises the level from 7 to 8. Were the file imported again at the next start, the level
        // would be back at 7; had it never been imported, a new role would start at 1.
        Play(static role => role.Set(ObjPropDefine.PropLevel, role.Level + 1));
        Restart();
        Play(static role => Assert.Equal(8, role.Level));
        // Importing leaves the old file as it was.
        Assert.Equal(content, File.ReadAllText(old));
    }

    [Fact]
    public async Task InvalidDocumentsAreIgnored()
    {
        Play(static role => role.Set(ObjPropDefine.PropLevel, 7));
        _server.Dispose();
        // Each document gets a copy under a name that doesn't fit its content, with level 5
        // instead of 7. The level read later shows which of the two was used.
        _saved.Execute("""INSERT INTO documents SELECT name || ' (copy)', replace(content, '"Level":7', '"Level":5') FROM documents""");
        // One text isn't complete JSON, and one name is a blob instead of a text.
        _saved.Execute("INSERT INTO documents VALUES ('account-0', '{'), (x'00', '{')");

        // No feature can read its notes about the world.
        JsonNode world = JsonNode.Parse((string)_saved.Execute("SELECT content FROM documents WHERE name = 'world'")!)!;
        // The keys are copied first, because the object is changed during the loop.
        foreach (string page in world["Notes"]!.AsObject().Select(static page => page.Key).ToArray())
            world["Notes"]![page] = 5;
        // The text can stand between single quotes, since ToJsonString by default writes an
        // apostrophe as an escape sequence.
        _saved.Execute($"UPDATE documents SET content = '{world.ToJsonString()}' WHERE name = 'world'");
        _server = Start();
        Play(static role => Assert.Equal(7, role.Level));

        // If nothing is valid, players start again, and the old documents are kept under other names.
        _server.Dispose();
        // Valid JSON of the wrong shape, so parsing succeeds and the reading of the content has to
        // fail.
        _saved.Execute("UPDATE documents SET content = '[7]'");
        _server = Start();
        await AssertLostRolesAreReported();
        Play(static role => Assert.Equal(1, role.Level));
        Restart();
        Play(static role => Assert.Equal(1, role.Level));
        // There is just one such copy after two starts, so the second one found valid documents
        // and set nothing aside. SQLite counts in 64 bits, hence 1L.
        Assert.Equal(1L, _saved.Execute("SELECT count(*) FROM documents WHERE name LIKE 'damaged-%-world' AND content = '[7]'"));
    }

    [Fact]
    public void ATitleExpiresInTimeAfterARestart()
    {
        // The title is given for two hours. It must outlast the restart, and be gone when the
        // clock has advanced by three.
        _server.Change(static world => Titles.Give(world.Role("Quill")!, 11, TimeSpan.FromHours(2)));
        Restart();
        Assert.True(Has());
        _server.Change(static world => world.AdvanceTo(world.Now.AddHours(3)));
        Assert.False(Has());

        bool Has() => _server.Read(static world => world.Role("Quill")!.Record(DataViewRecordNameDefine.TitleRecordName).Find(0, 11) >= 0);
    }

    [Fact]
    public void TheLeaderOfARankingWearsTheTitleOnAfterARestart()
    {
        Play(static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 200);
            // A day passes while Wei is at level 200, so that the ranking is drawn up before the
            // title is put on.
            role.World.AdvanceTo(role.World.Now.AddDays(1));
            role.Set(ObjPropDefine.PropCurTitle, 11);
        });
        Restart();
        // The ranking is renewed with Wei offline, which must not take the title away.
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(1)));
        Assert.Equal(11, _server.Read(static world => world.Role("Wei")!.Get(ObjPropDefine.PropCurTitle, 0)));
    }

    [Fact]
    public void ProgressIsSavedWhilePlaying()
    {
        using var client = new GameClient();
        client.Connect(_server.ListAddress);
        client.Play("Wei");
        _server.Change(world => world.Players.Single().Set(ObjPropDefine.PropLevel, 9));
        // The client is still connected and the server still running, so neither a departure nor a
        // shutdown can have caused the saving.
        client.WaitUntil(() => _saved.Contains("account-", "\"Level\":9"));
    }

    [Fact]
    public async Task GuestsKeepTheirAccountOnTheirDevice()
    {
        string guest = await Ask("guest", []);

        // Another game on this machine has begun before Wei signs in for the first time.
        using var other = new WebServer(new WebOptions { SaveFolder = _folder });
        Assert.Equal(guest, await Ask("guest", [], other));
        // The first sign-in creates the account, and the answer is the mark by which the later
        // ones are compared.
        string wei = await SignIn("secret");
        Assert.Equal(wei, await SignIn("secret"));
        Assert.NotEqual(wei, await SignIn("guess"));
        Assert.NotEqual(wei, await SignIn("guess", other));
        Assert.Contains("101001", await Ask("register", new() { ["account"] = "wei", ["password"] = "guess" }));

        // The game server would refuse such a long name with the message that the password is wrong.
        Assert.Contains("101009", await Ask("register", new() { ["account"] = new string('w', 197), ["password"] = "guess" }));

        Task<string> SignIn(string password, WebServer? game = null) =>
            Ask("login", new() { ["username"] = "wei", ["password"] = password }, game);

        // Without a given service, it starts one for this single question, so the answer depends
        // on what is in the folder and not on memory. A service that is passed in remains the
        // caller's to dispose of. The device header is the same each time, which is how a guest is
        // recognised again.
        async Task<string> Ask(string service, Dictionary<string, string> form, WebServer? game = null)
        {
            using WebServer? own = game is null ? new(new WebOptions { SaveFolder = _folder }) : null;
            WebServer web = game ?? own!;
            using var http = new HttpClient { DefaultRequestHeaders = { { "X-QV-Id", "device" } } };
            using var content = new FormUrlEncodedContent(form);
            using HttpResponseMessage answer = await http.PostAsync(new Uri(new Uri(web.VersionAddress), $"account/{service}"), content);
            return await answer.Content.ReadAsStringAsync();
        }
    }

    [Fact]
    public async Task AnUnreadableFileOfTheWebServiceIsLogged()
    {
        // The file has to exist so that the request gets as far as opening it, where OpenAsset
        // fails.
        File.WriteAllText(Path.Combine(_folder, "1.rvl"), "");
        using var web = new WebServer(new()
        {
            AssetFolder = _folder,
            OpenAsset = static _ => throw new IOException("locked"),
            Log = _log.Add,
        });
        using var http = new HttpClient();
        // GetAsync doesn't throw for an error status, so the exception means that the connection
        // broke off without a proper answer.
        await Assert.ThrowsAsync<HttpRequestException>(
            () => http.GetAsync(new Uri(web.VersionAddress.Replace("/version", "/ABVersions/1.rvl"))));
        Assert.Contains(_log, static line => line.Contains("locked"));
    }

    [Fact]
    public async Task TheWebServiceOnlyAnswersAtItsFullAddress()
    {
        using var web = new WebServer(new WebOptions());
        using var http = new HttpClient();
        var address = new Uri(web.VersionAddress);
        Assert.Equal(HttpStatusCode.OK, await Ask(address));
        // A path with a leading slash replaces the whole path of the address, so what stands in
        // front of "version" is missing here.
        Assert.Equal(HttpStatusCode.NotFound, await Ask(new Uri(address, "/version")));
        // The address is the full one again, but the request names another host, as happens when a
        // foreign name leads to this machine.
        http.DefaultRequestHeaders.Host = "a-page-elsewhere.example";
        Assert.Equal(HttpStatusCode.NotFound, await Ask(address));

        async Task<HttpStatusCode> Ask(Uri where)
        {
            using HttpResponseMessage answer = await http.GetAsync(where);
            return answer.StatusCode;
        }
    }

    /// <summary>
    /// The clock begins at the same Monday morning each time, whatever has been saved. A running
    /// server must be disposed of before, since both would use the same folder.
    /// </summary>
    private GameServer Start() => new(TestServerOptions.MondayMorning with { SaveFolder = _folder, Log = _log.Add });

    /// <summary>
    /// The time has to be read before the old server is gone, and disposing has to finish before
    /// the new one reads the folder. Clients don't survive this, so tests connect again afterwards.
    /// </summary>
    private void Restart()
    {
        // The new server's clock continues from the old one's.
        DateTimeOffset now = _server.Read(static world => world.Now);
        _server.Dispose();
        _server = Start();
        _server.Change(world => world.AdvanceTo(now));
    }

    /// <summary>
    /// Has to come before the first Play after the loss, because that would already begin a new
    /// role.
    /// </summary>
    private async Task AssertLostRolesAreReported()
    {
        using var client = new RawClient(_server.GameAddress);
        client.SignIn("Wei", "secret");
        Assert.Equal(RolesNotRead, await client.ReceiveError());
    }

    /// <summary>
    /// Signs in as Wei, creating the role on the first call, and leaves again on return, while the
    /// server runs on. Single demands that nobody else is connected, so it can't be called while
    /// another client is playing.
    /// </summary>
    private void Play(Action<Player> action)
    {
        using var client = new GameClient();
        client.Connect(_server.ListAddress);
        client.Play("Wei");
        _server.Change(world => action(world.Players.Single()));
    }
}
