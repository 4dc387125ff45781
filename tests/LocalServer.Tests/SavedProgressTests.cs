/*
 * Plays short sessions on servers that share a save folder, and checks what is left after a stop,
 * a new start or a jump of the clock. Most tests use the server in the field: Play lets a role
 * enter, changes it and waits until it has left, and Restart replaces the server but keeps its
 * time. Tests about a clock that is set back call Dispose and Start instead, which begins again at
 * the time in the options. Tests about weekdays use PlayAnHour, with a folder of their own and one
 * server per session. Some results are read directly from the database.
 */
using System.IO;
using System.Linq;
using System.Net.Http;
using System.Text.RegularExpressions;
using System.Threading.Tasks;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Developer;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Nations;
using Orrin.LocalServer.Features.Partners;
using Orrin.LocalServer.Features.Prison;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Features.Trade;
using Orrin.LocalServer.Web;
using Orrin.LocalServer.World;
using static Orrin.Data.Tables.GuildBuildingType;

namespace Orrin.LocalServer.Tests;

/// <summary>Saved progress survives problems with its files, restarts of the server, and changes of the clock.</summary>
public sealed class SavedProgressTests : IDisposable
{
    private const int Level = 9;

    /// <summary>
    /// Each test has its own folder, as xUnit creates a new instance of the class for each test.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("orrin").FullName;
    private readonly SavedDocuments _saved;
    /// <summary>
    /// Tests replace the server, and Dispose closes the one that is current at the end.
    /// </summary>
    private GameServer _server;

    /// <summary>
    /// Start reads the folder, which is already set, because field initializers run before the
    /// constructor.
    /// </summary>
    public SavedProgressTests() => (_saved, _server) = (new(_folder), Start());

    /// <summary>
    /// The server has to stop first, because it would still use files in the folder that is
    /// deleted.
    /// </summary>
    public void Dispose()
    {
        _server.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void ALockedDatabaseIsNotDamaged()
    {
        Play(_server, role => role.Set(ObjPropDefine.PropLevel, Level));
        _server.Dispose();
        // While the lock is held, the server must refuse to start, rather than begin with empty
        // progress that it would later save over the old one.
        using (_saved.Lock(isExclusive: true))
            Assert.Throws<IOException>(Start);
        _server = Start();
        Assert.Equal(Level, LevelOfRole());
    }

    /// <summary>The game server knows each account by its first token.</summary>
    [Fact]
    public async Task AccountsKeepTheirTokenWhileAnotherProgramReads()
    {
        // The lock below selects from the table of documents, which doesn't exist before the first
        // save. Stopping the first server creates it.
        Restart();
        string before = await SignIn(), after;
        // The reader's open transaction gets in the way of writing, so the second sign-in must
        // find the token without having to save a new one.
        using (_saved.Lock(isExclusive: false))
            after = await SignIn();
        Assert.Equal(before, after);
    }

    [Fact]
    public void ChangesOnAFullDiskAreSavedLater()
    {
        Play(_server, static _ => { });
        Restart();
        string obstacle = FillDisk();
        // The level changes while nothing can be saved, so for now it exists only in the server's
        // memory.
        Play(_server, static role => role.Set(ObjPropDefine.PropLevel, Level));
        _server.Read(static world => world.Players.Count);
        // The way must be free before the restart, since stopping the server is the last chance to
        // save the level.
        Directory.Delete(obstacle);
        Restart();
        Assert.Equal(Level, LevelOfRole());
    }

    [Fact]
    public void PlayersAreToldWhenTheDiskIsFull()
    {
        Play(_server, static _ => { });
        Restart();
        FillDisk();
        using GameClient client = Enter(_server);
        // Listening begins before the change, so that the notice can't come unheard.
        List<string> notices = client.ReceiveNotices();
        _server.Change(static world => world.Players.Single().Set(ObjPropDefine.PropLevel, Level));
        client.WaitUntil(() => notices.Contains("sys_not_saved"));
    }

    [Fact]
    public void TwoGamesCanShareASaveFolder()
    {
        Play(_server, static _ => { });
        Restart();
        // Asked while the first server is still the only one in the folder.
        Assert.Equal((_server.ListAddress, _server.GameAddress), GameServer.Find(_folder));
        // Each server changes something different in the same role. The second one stops at the
        // end of this block, the first one only in Restart, and the level set on the first must be
        // there afterwards.
        using (GameServer second = Start())
        {
            Play(_server, static role => role.Set(ObjPropDefine.PropLevel, Level));
            Play(second, static role => role.Set("Seen", 1));
        }
        Restart();
        Assert.Equal(Level, LevelOfRole());
    }

    /// <summary>A server that is starting is given ten seconds to write its addresses.</summary>
    [Fact]
    public async Task NobodyWaitsForAServerInAFolderThatCannotBeMade()
    {
        // A file stands where the parent folder should be, so the folder for the saves can't be
        // created.
        string file = Path.Combine(_folder, "file");
        await File.WriteAllTextAsync(file, "");
        // The limit is below the ten seconds that a starting server is given. If Find waited for
        // one, WaitAsync would throw. Find blocks its thread, so it runs in a task.
        Assert.Null(await Task.Run(() => GameServer.Find(Path.Combine(file, "saves"))).WaitAsync(TimeSpan.FromSeconds(8)));
    }

    [Fact]
    public void LeapEnergyRecoversAfterARestart()
    {
        // The energy is 0 when the server stops, so whatever is there later has been recovered by
        // the new server.
        Play(_server, static role => role.Set(ObjPropDefine.PropFlyEnergy, 0));
        Restart();
        using GameClient client = Enter(_server);
        client.WaitUntil(() => _server.Read(static world => world.Players.Single().Get(ObjPropDefine.PropFlyEnergy, 0)) > 0);
    }

    [Fact]
    public void ABeatenWorldBossStaysBeatenAfterARestart()
    {
        Play(_server, static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 30);
            // Five past nine in the evening is within the boss's evening hours, and five past
            // twelve, used below, within those at noon.
            role.World.AdvanceTo(role.World.NextTimeAt(new(21, 5)));
            Assert.True(EntersBossScene(role));
            role.Scene!.Run!.End(isWon: true);
        });
        Restart();
        // The clock goes on from the same evening, so a refusal can only come from the saved
        // victory.
        Play(_server, static role => Assert.False(EntersBossScene(role)));
        // Beats the boss once more, three days later. This leaves a victory in the saves that lies
        // in the future when the clock is set back.
        _server.Change(static world => world.AdvanceTo(world.NextTimeAt(new(12, 5)).AddDays(3)));
        Play(_server, static role =>
        {
            Assert.True(EntersBossScene(role));
            role.Scene!.Run!.End(isWon: true);
        });

        // The clock was days ahead. Once it is right again, the boss still comes at its next time.
        _server.Dispose();
        _server = Start();
        _server.Change(static world => world.AdvanceTo(world.NextTimeAt(new(12, 5))));
        Play(_server, static role => Assert.True(EntersBossScene(role)));

        // Tells success by the change of scene, since a refused request leaves the role where it
        // is.
        static bool EntersBossScene(Player role)
        {
            Scene? before = role.Scene;
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_WORLD_BOSS_ACTIVE, MessageDefine.CS_WORLD_BOSS_MSG.CS_WORLD_BOSS_ACTIVE_TRANSMIT);
            return role.Scene != before;
        }
    }

    /// <summary>The clock was days ahead when a partner's cooldown, the recovery of points and a sale began.</summary>
    [Fact]
    public void CooldownsEndInTimeAfterTheClockIsSetBack()
    {
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(3)));
        Play(_server, static role =>
        {
            Partners.GivePartner(role, "Pet001");
            // Calling the partner to fight and sending it to rest at once starts its cooldown,
            // whose end is then three days too late for the right clock.
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_PET, MessageDefine.CSPartnerMsg.PET_WORK_FIGHT, "Pet001");
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_PET, MessageDefine.CSPartnerMsg.PET_REST_FIGHT, "Pet001");
            Assert.True(PartnerOf(role).Get("WorkCD", 0L) > 0);
            role.Set(ObjPropDefine.PetSkillPoint, 0);
            role.Set(ObjPropDefine.CloneCoin, 0);
            // The recovery also counts from a time in the future. Without a correction, nothing
            // would come back for three days.
            role.Set(ObjPropDefine.CloneCoinRestoreTime, role.World.UnixTime);
            role.Set(ObjPropDefine.PropLevel, 11);
            Purse.Change(role, Currency.Gold, 1_000);
        });
        // Start without advancing the clock is what sets it back. Restart would carry the three
        // days over.
        _server.Dispose();
        _server = Start();
        // The cooldown must already be over for the right clock, not just shortened.
        Play(_server, static role => Assert.True(PartnerOf(role).Get("WorkCD", 0L) <= role.World.UnixTime));
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(1)));
        Play(_server, static role =>
        {
            Assert.True(role.Get(ObjPropDefine.PetSkillPoint, 0) > 0 && role.Get(ObjPropDefine.CloneCoin, 0) > 0);
            // The purchase shows that the sale is open, although it began at a time that is now in
            // the future. The gold from the first visit pays for it.
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_LIMIT_GIFT, 1, 2, 1);
            Assert.Equal(2, Bag.CountOf(role, "Item2040002"));
        });

        static Item PartnerOf(Player role) => role.Container(DataViewRecordNameDefine.VIEWPORT_PARTNER).Items.Single();
    }

    [Fact]
    public void AHigherLimitOfCoinsIsNotFilledAtOnce()
    {
        int coins = 0;
        Play(_server, role =>
        {
            coins = role.Get(ObjPropDefine.CloneCoin, 0);
            // Ten hours and ten seconds ago. One coin comes back per hour, so a careless count
            // would pay ten at once as soon as the limit allows it.
            role.Set(ObjPropDefine.CloneCoinRestoreTime, role.World.UnixTime - 36_010);
        });
        // The VIP level raises the limit. The next visit must still find the old number of coins,
        // and only one more after another hour.
        Play(_server, static role => role.Set(ObjPropDefine.PropVipLevel, 8));
        Play(_server, role => Assert.Equal(coins, role.Get(ObjPropDefine.CloneCoin, 0)));
        _server.Change(static world => world.AdvanceTo(world.Now.AddHours(1)));
        Play(_server, role => Assert.Equal(coins + 1, role.Get(ObjPropDefine.CloneCoin, 0)));
    }

    /// <summary>The clock was three days ahead when they began.</summary>
    [Fact]
    public void JailTermsAndBuildingsEndInTimeAfterTheClockIsSetBack()
    {
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(3)));
        // The client is closed at the end of this block, before the server stops.
        using (Enter(_server))
        {
            new DeveloperConsole(_server).Execute("jail 5");
            _server.Change(static world =>
            {
                // The date of leaving a guild and the start of a building's upgrade also get the
                // time that is three days ahead.
                world.Players.Single().Set(ObjPropDefine.QuitGuildDate, world.UnixTime);
                (AcademyOf(world).State, AcademyOf(world).Since) = (GuildBuildingState.GUILD_BUILDING_STATE_LEVELUPING, world.UnixTime);
            });
        }
        _server.Dispose();
        _server = Start();
        Play(_server, static role =>
        {
            // Five minutes are 300 seconds. If the end had stayed as saved, about 259,500 seconds
            // would be left, which is three days more.
            Assert.InRange(JailTerms.EndTimeOf(role) - role.World.UnixTime, 1, 300);
            Assert.True(role.Get(ObjPropDefine.QuitGuildDate, 0L) <= role.World.UnixTime);
        });
        using GameClient client = Enter(_server);
        // The building is corrected while the server runs, so the test waits for it instead of
        // checking once.
        client.WaitUntil(() => _server.Read(static world => AcademyOf(world).Since <= world.UnixTime));

        static GuildBuilding AcademyOf(GameWorld world) =>
            GuildBook.Find(world, "Nine Lanterns")!.Buildings[BUILD_BUILDING_TYPE_SHU_YUAN];
    }

    [Fact]
    public void UntakenSharesOfARedPacketComeBackAfterARestart()
    {
        Play(_server, static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 20);
            Purse.Change(role, Currency.Copper, 2_000);
            // Puts the whole 2,000 copper into a packet of five shares. The player leaves, and
            // what nobody takes has to be returned.
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_RED_PACKET_MODULE,
                MessageDefine.RedPacketC2SMsg.RPCS_SEND_RED_PACKET, 0, 2_000, 5, "", "");
        });
        Restart();
        // More than a day later, the packet has expired.
        _server.Change(static world => world.AdvanceTo(world.Now.AddHours(25)));
        // The second restart writes the letter to the database, where the next line looks for it.
        // The empty name matches any document.
        Restart();
        Assert.True(_saved.Contains("", "letter_red_packet"));
    }

    [Fact]
    public void OffersAndProfitsSurviveARestartEvenForOfflineSellers()
    {
        const string ore = "Item2020001";
        Play(_server, static role => Market.Add(role.World, role, 1, Market.RowOf(role.World, ore, 1)!, ore, "", 4));
        Restart();
        // Quill buys three of the four pieces while Wei is offline. Market.Buy returns 0 when the
        // purchase succeeds.
        Assert.True(_server.Read(static world => Market.Buy(world.Role("Quill")!, Market.Offers(world)
            .Single(offer => offer.Seller == world.Role("Wei")!.Uid), 3)) == 0);
        Restart();
        // One of four pieces is left, and the profit waits for the seller, who hasn't been online
        // since.
        Assert.Equal((1, true), _server.Read(static world =>
            (Market.Offers(world).Where(offer => offer.Seller == world.Role("Wei")!.Uid).Sum(static offer => offer.Total - offer.Sold),
                world.Role("Wei")!.Get(ObjPropDefine.PropAuctionProfit, 0) > 0)));
    }

    [Fact]
    public void PrisonersStayInJailAfterARestartUntilTheirTimeIsOver()
    {
        using (GameClient client = Enter(_server))
        {
            _server.Change(static world =>
            {
                Player role = world.Players.Single();
                role.GoTo(role.Scene!, role.Position);
                // Guilt and a death together lead to jail. The damage is far above any health
                // here, and has no attacker.
                Crimes.SetGuilt(role, 30);
                role.TakeDamage(1_000_000, null);
                role.Revive();
            });
            // The move to jail needn't happen at once, so the client stays until it is done.
            client.WaitUntil(() => _server.Read(static world => JailTerms.IsJailed(world.Players.Single())));
        }
        Restart();
        // The restart keeps the clock, so the term is neither over nor begun anew. Scene 450 is
        // the jail.
        Play(_server, static role => Assert.Equal((true, 450), (JailTerms.IsJailed(role), role.Scene!.Number)));
        // After four more minutes the term is over, and the role is back in scene 11.
        _server.Change(static world => world.AdvanceTo(world.Now.AddMinutes(4)));
        Play(_server, static role => Assert.Equal((false, 11), (JailTerms.IsJailed(role), role.Scene!.Number)));
    }

    /// <summary>The player must not keep the group of the fight.</summary>
    [Fact]
    public void TheFightAgainstThievesEndsWithTheServer()
    {
        using (GameClient client = Enter(_server))
        {
            var console = new DeveloperConsole(_server);
            console.Execute("time 19:11");
            console.Execute("guild");
            _server.Change(static world =>
            {
                Player role = world.Players.Single();
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_TEAM, TeamMessage.Create, 0);
                // The team is filled with two travellers of the same guild who are somewhere in
                // the world. Those whose scene is 0 are left out.
                foreach (Player member in world.Roles
                    .Where(member => member.Guild == role.Guild && member.Traveller is { Scene: not 0 }).Take(2))
                    role.Request(CustomHeader.CLIENT_CUSTOMMSG_REQUEST, TeamRequest.Invite, member.Name);
            });
            // The condition also sends the request. It is repeated at each check until the fight
            // has begun and has given the player a group.
            client.WaitUntil(() => _server.Read(static world =>
            {
                Player role = world.Players.Single();
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, MessageDefine.CS_GUILD_DINE.CS_GUILD_CHANGE_INBREAK);
                return role.Get(ObjPropDefine.PropGroupID, -1) > 0;
            }));
        }
        Restart();
        // The default is 0 here, unlike above, so a missing property fails too. The saved group
        // must really have been reset to -1.
        Play(_server, static role => Assert.Equal(-1, role.Get(ObjPropDefine.PropGroupID, 0)));
    }

    [Fact]
    public void OnlyNewRolesStartWithABuff()
    {
        Play(_server, static _ => { });
        Restart();
        using GameClient client = Enter(_server);
        // A role that returns must have an empty list of buffs, though it played only a moment
        // ago. The items are copied inside Read.
        Assert.Empty(
            _server.Read(static world => world.Players.Single().Container(DataViewRecordNameDefine.VIEWPORT_BUFFER).Items.ToArray()));
    }

    [Fact]
    public void ATravellerStaysThePlayersApprentice()
    {
        // Level 17 marks the traveller, so the check can tell that the same one comes back with
        // his level.
        Play(_server, static role => TakeApprentice(role).Set(ObjPropDefine.PropLevel, 17));
        Restart();
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(1)));
        Play(_server, static role =>
        {
            Assert.Equal([("Odo Marsh", 17)], Masters.ApprenticesOf(role).Select(static apprentice => (apprentice.Name, apprentice.Level)));
            Assert.Equal(1, role.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Get<int>(0, 13));
        });
    }

    /// <summary>The master has paid for the lesson, which takes less than a minute.</summary>
    [Fact]
    public void ATravellersLessonEndsAfterARestart()
    {
        Play(_server, static role =>
        {
            Purse.Change(role, Currency.Copper, 2_000);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
                MessageDefine.CSMasterAprtcMsg.CS_MASTERAPRTC_RELEASE_TASK, $"{TakeApprentice(role).Uid}", 0);
            // Makes sure that the lesson has begun. Otherwise the check after the restart would
            // prove nothing.
            Assert.True(IsInALesson(role));
        });
        Restart();
        Play(_server, static role => Assert.False(IsInALesson(role)));
        // Saves once more, so that the letter written at the end of the lesson can be found in the
        // database.
        Restart();
        Assert.True(_saved.Contains("", "letter_lesson"));

        // Looks at the first row only, as the master has a single apprentice. Any value but 0 in
        // this column means a lesson.
        static bool IsInALesson(Player master) =>
            master.Record(DataViewRecordNameDefine.MasterApprenticeReccord).Get<int>(0, Masters.LessonColumn) != 0;
    }

    [Fact]
    public void KingsKeepTheirOfficeAfterARestart()
    {
        Play(_server, static _ => { });
        Restart();
        // Asks each nation for its king, and then that role for its post. Both sides must agree
        // after the restart.
        Assert.All(
            _server.Read(static world => Nation.All(world).Select(nation => Nation.PostOf(nation.Holder(world, Nation.King)!)).ToArray()),
            static post => Assert.Equal(Nation.King, post));
    }

    [Fact]
    public void TravellersKeepTheirPowerAfterARestart()
    {
        string[] before = _server.Read(Powers);
        Restart();
        string[] after = _server.Read(Powers);
        // Pairs what is only in the old list with what is only in the new one. A failure then
        // shows names with both powers, and not two long lists.
        Assert.Equal("", string.Join("; ", before.Except(after).Zip(after.Except(before))));

        static string[] Powers(GameWorld world) => [.. world.Roles.Select(static role => $"{role.Name} {role.Power}").Order()];
    }

    /// <summary>In each nation, two guilds of travellers can bid. One of them changes each week.</summary>
    [Fact]
    public void ManyGuildsFightForCitiesOverTheWeeks()
    {
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(21)));
        // Stopping the server writes the world, which is then read from the database.
        _server.Dispose();
        // The pattern needs at least one character, so fights without an attacker don't count.
        // More than four different names show that the same guilds don't bid each week.
        Assert.True(Regex.Matches(Read(_folder, "world"), "\"Attacker\":\"([^\"]+)")
            .Select(static war => war.Groups[1].Value).Distinct().Count() > 4);
    }

    /// <summary>Guilds bid after noon, and the arena pays at nine in the evening.</summary>
    /// <param name="evenings">The evenings that are over at the end of the last session.</param>
    [Theory]
    [InlineData(20, 30, 7)]
    [InlineData(7, 0, 6)]
    public void AnHourOfPlayEachDayMissesNoEvents(int hour, int minute, int evenings)
    {
        var begins = new TimeOnly(hour, minute);
        // A start time has only a weekday and an hour. If today's hour is already over, the series
        // begins tomorrow. Otherwise the first session would fall a week later, after the six
        // others.
        DateTime first = DateTime.Now.TimeOfDay < begins.ToTimeSpan() ? DateTime.Now : DateTime.Now.AddDays(1);
        string saves = Path.Combine(_folder, "week");
        // Only the first session wins in the arena. The others just let an hour pass, so their
        // payments come from the server alone.
        for (int day = 0; day < 7; day++)
            PlayAnHour(saves, (first.AddDays(day).DayOfWeek, begins), day == 0 ? WinInTheArena : null);
        // A session from 20:30 to 21:30 includes the payment at nine, which makes seven. One from
        // 7:00 to 8:00 can only catch up on the evening before, so the seventh evening is still to
        // come.
        Assert.Equal(evenings, Regex.Count(Read(saves, "account-%"), "letter_arena_text"));
        // Takes the date of each saved fight that began between 20:00 and 21:59, and turns it into
        // a weekday.
        HashSet<DayOfWeek> wars = [.. Regex.Matches(Read(saves, "world"), "\"Time\":\"([0-9-]{10}) 2[01]:")
            .Select(static war => DateTime.Parse(war.Groups[1].Value, null).DayOfWeek)];
        // Expects a fight on those of the three weekdays that fall into the finished evenings.
        // Fights on other days are allowed.
        Assert.Superset(Enumerable.Range(0, evenings).Select(day => first.AddDays(day).DayOfWeek)
            .Intersect([DayOfWeek.Tuesday, DayOfWeek.Thursday, DayOfWeek.Friday]).ToHashSet(), wars);
    }

    /// <summary>
    /// Travellers bid for the cities after noon, while the server runs. At half past seven the attackers are chosen, and the fights begin
    /// at eight.
    /// </summary>
    /// <param name="seesAttackers">Whether the server also runs at half past seven, but not until eight.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void PlayersWhoAreOfflineInTheEveningKeepTheirCities(bool seesAttackers)
    {
        // Chief cities are fought for on Mondays, others on Tuesdays. That day's noon and the next morning must lie in the next seven days.
        bool isOfChief = DateTime.Now.AddHours(-12).DayOfWeek == DayOfWeek.Tuesday;
        // From Tuesday noon to Wednesday noon the chief city is used. On a Tuesday at 15:00, for
        // example, twelve hours earlier is still Tuesday. That day's noon is over, and Wednesday
        // morning would come before the next one.
        int[] cities = isOfChief ? [10] : [11, 12];
        DayOfWeek day = isOfChief ? DayOfWeek.Monday : DayOfWeek.Tuesday;
        string saves = Path.Combine(_folder, "cities");
        // Begins two minutes after noon and runs until 13:02, so the travellers have time to bid
        // for the cities.
        PlayAnHour(saves, (day, new(12, 2)), noon => Play(noon, role => GiveCities(noon, role, cities)));
        // A bidder with a name proves that a city is really in danger. Without it, keeping the
        // cities would mean nothing.
        Assert.Matches("\"Owner\":\"Late Lanterns\",\"Bidder\":\"\\w", Read(saves, "world"));
        // Runs from 18:45 to 19:45, so the attackers are chosen but the fights haven't begun.
        if (seesAttackers)
            PlayAnHour(saves, (day, new(18, 45)));
        // The evening is over when this server starts, and it has to decide what became of the
        // fights. The day is Monday or Tuesday, so adding one needs no wrap to Sunday.
        PlayAnHour(saves, (day + 1, new(9, 0)));
        Assert.Equal(cities.Length, Regex.Count(Read(saves, "world"), "\"Owner\":\"Late Lanterns\""));
    }

    /// <summary>Cities of the second nation are raided half an hour after those of the first. The server stops in between.</summary>
    [Fact]
    public void CitiesAreNotRaidedWhileTheirOwnerIsOffline()
    {
        // The day is neither today nor yesterday. Otherwise the evening or the next morning could come before the noon.
        DayOfWeek day = DateTime.Now.DayOfWeek is DayOfWeek.Thursday or DayOfWeek.Friday ? DayOfWeek.Saturday : DayOfWeek.Thursday;
        string saves = Path.Combine(_folder, "raids");
        PlayAnHour(saves, (day, new(12, 2)), noon => Play(noon, role =>
        {
            // The nation is set before the guild is founded, so that the guild belongs to the
            // second one, like the cities it gets.
            role.Set(ObjPropDefine.PropNation, 2);
            GiveCities(noon, role, 20, 21, 22);
        }));
        Assert.Matches("\"Owner\":\"Late Lanterns\",\"Bidder\":\"\\w", Read(saves, "world"));
        // Runs until 20:15, after the raids on the first nation's cities but before those on the
        // second's.
        PlayAnHour(saves, (day, new(19, 15)));
        // Saturday is 6, and the remainder of 7 by 7 makes it 0, which is Sunday.
        PlayAnHour(saves, ((DayOfWeek)(((int)day + 1) % 7), new(9, 0)));
        // No fight may be saved in which the absent guild had to defend itself.
        Assert.DoesNotContain("\"Defender\":\"Late Lanterns\"", Read(saves, "world"), StringComparison.Ordinal);
    }

    /// <summary>The first two sessions are on the same evening. Then the clock, which was three days ahead, is right again.</summary>
    [Fact]
    public void SettingTheClockBackNeitherRepeatsNorStopsPayments()
    {
        string saves = Path.Combine(_folder, "clock");
        DateTime tomorrow = DateTime.Now.AddDays(1);
        // The numbers are days after tomorrow. The sessions run one after another in this order,
        // because each uses the saves of the one before.
        int[] paid = [.. new[] { 3, 3, 0, 1 }.Select((day, turn) =>
        {
            PlayAnHour(saves, (tomorrow.AddDays(day).DayOfWeek, new(20, 30)), turn == 0 ? WinInTheArena : null);
            return Regex.Count(Read(saves, "account-%"), "letter_arena_text");
        })];
        // The letters add up over the sessions. The repeated evening brings none, so 1 stays 1.
        // After the clock is set back, each new evening brings one again.
        Assert.Equal([1, 1, 2, 3], paid);
    }

    /// <summary>Merchants offered their goods in the evening. Then the clock is set back to noon.</summary>
    [Fact]
    public void OffersStayAvailableWhenTheClockIsSetBack()
    {
        string saves = Path.Combine(_folder, "market");
        DayOfWeek tomorrow = DateTime.Now.AddDays(1).DayOfWeek;
        // Tomorrow is used for both sessions, so neither hour can already be over today.
        PlayAnHour(saves, (tomorrow, new(20, 0)));
        // Compares the start of each offer with the clock at noon. An offer from eight in the
        // evening would lie eight hours ahead, and more than one hour isn't allowed.
        PlayAnHour(saves, (tomorrow, new(12, 0)), static noon =>
            Assert.DoesNotContain(noon.Read(static world => Market.Offers(world).Select(offer => offer.From - world.UnixTime).ToArray()),
                static left => left > 3600));
    }

    /// <summary>The player has paid for the result, but hasn't decided yet whether to keep it.</summary>
    [Fact]
    public void ResultsOfRefiningSurviveARestart()
    {
        // Known attributes for the piece, in place of those that it would be created with, so that
        // a change can be recognized.
        const string before = "220:0,320:0,620:0";
        Play(_server, static role =>
        {
            role.Container(DataViewRecordNameDefine.RoleEquipDataViewId).Put(
                1, [.. Bag.NewItemProperties("Equip1120401", 1, 4)
                    .Select(static property => property.Property == "AddPackageModify" ? (property.Property, before) : property)]);
            Bag.Add(role, "Item2020003", 2);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_Click, 1, 1);
        });
        Restart();
        Play(_server, static role =>
        {
            Item piece = role.Container(DataViewRecordNameDefine.RoleEquipDataViewId)[1]!;
            // The unconfirmed result must not be applied by the restart itself.
            Assert.Equal(before, piece.Get("AddPackageModify", ""));
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_EQUIP_Refine_SAVE_Click, 1);
            // Nothing has been refined since the restart, so the new attributes can only come from
            // the saved result.
            Assert.NotEqual(before, piece.Get("AddPackageModify", ""));
        });
    }

    [Theory]
    [InlineData(19, 50, "Allocating")]
    [InlineData(20, 30, "Enrolling")]
    public void AServerThatStartsDuringTheGreatFightKnowsItsStage(int hour, int minute, string next)
    {
        // The server starts at this hour itself and isn't advanced to it. It has to work out the
        // stage from the clock, without having seen the earlier ones begin.
        using var late = new GameServer(TestServerOptions.MondayMorning with { StartTime = (DayOfWeek.Wednesday, new(hour, minute)) });
        using GameClient client = Enter(late);
        Assert.Equal(next, new DeveloperConsole(late).Execute("greatfight"));
    }

    [Fact]
    public void SignedUpPlayersAreTransferredToTheGreatFightAfterARestart()
    {
        Play(_server, role =>
        {
            role.Set(ObjPropDefine.PropLevel, 45);
            Purse.Change(role, Currency.Gold, 1_000);
            // Only a guild can sign up, so one is founded first. The level and the gold are there
            // for that.
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_CREATE,
                new WideStr("Late Lanterns"), 0, new WideStr("龍"));
            Assert.Equal("Enrolling", new DeveloperConsole(_server).Execute("greatfight"));
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, MessageDefine.GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, 0);
        });
        // Starts at the time in the options again, while the sign-up is still saved.
        _server.Dispose();
        _server = Start();
        using GameClient client = Enter(_server);
        _server.Change(static world => world.AdvanceTo(world.Now.AddMinutes(15)));
        // Scene 3007 is that of the fight. The client has to be online, as it is moved there
        // without a request of its own.
        client.WaitUntil(() => _server.Read(static world => world.Players.Single().Scene?.Number) == 3007);
    }

    [Fact]
    public void TravellersAcceptABountyAfterARestart()
    {
        Play(_server, static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 30);
            // Offers a reward for Quill, and then leaves. The hunter must therefore be found among
            // the travellers.
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, MessageDefine.WantedC2SMsg.OFFER_REWARD_CS_ISSUE_REWARD,
                $"{role.World.Role("Quill")!.Uid}", 50);
        });
        Restart();
        _server.Change(static world => world.AdvanceTo(world.Now.AddMinutes(2)));
        // Adds up the counters of the whole world, so it doesn't matter who accepts, but exactly
        // one must.
        Assert.Equal(1, _server.Read(static world => world.Roles.Sum(static role => role.Get(ObjPropDefine.PropDayChaseNum, 0))));
    }

    /// <summary>The guilds for the melee are chosen before the player comes.</summary>
    [Fact]
    public void PlayersCanJoinTheirGuildsMeleeLate()
    {
        string saves = Path.Combine(_folder, "melee");
        // The guild has to exist the day before, since Sunday's session begins when the guilds are
        // already chosen.
        PlayAnHour(saves, (DayOfWeek.Saturday, new(10, 0)), static server => Play(server, static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 45);
            Purse.Change(role, Currency.Gold, 1_000);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_CREATE,
                new WideStr("Late Lanterns"), 0, new WideStr("龍"));
        }));
        PlayAnHour(saves, (DayOfWeek.Sunday, new(20, 6)), static server => Play(server, static role =>
        {
            role.GoTo(role.Scene!, role.Position);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD_CHAOS_FIGHT, MessageDefine.MeleeBattleClient.CS_GUILD_CF_ENTER);
            // Types derived from Battle are accepted as well.
            Assert.IsType<Battle>(role.Scene!.Run, exactMatch: false);

            // The guards have come before the first player, but are as strong.
            Assert.All(role.Scene.Entities.OfType<Monster>(), guard => Assert.Equal(role.Level, guard.Level));

            // One of the three guilds has dropped out already.
            Assert.Equal(2, role.Scene.Entities.OfType<Player>().DistinctBy(static fighter => fighter.Guild).Count());
        }));
    }

    /// <summary>A server that runs within the game stops with it, and doesn't save running activities.</summary>
    [Fact]
    public void InterruptedActivitiesCostNothing()
    {
        const string token = "Item8020003", seal = "Item2080003";
        const int dungeon = 511, turnsColumn = 5;
        (string Name, Action<Player> Begin)[] all =
        [
            ("dungeon", static role =>
            {
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, MessageDefine.SecretSecondMsg.SECRET_SCENE_IN, dungeon);
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, MessageDefine.SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY);
            }),
            ("arena", Challenge),
            ("revenge", static role =>
            {
                // Raises Rook's level and lets him accept at once, as there is no client to answer
                // for him.
                role.World.Role("Rook")!.Set(ObjPropDefine.PropLevel, 40);
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_REQUEST_CHALLENGE, "Rook");
                role.World.Role("Rook")!.Request(
                    CustomHeader.CLIENT_CUSTOMMSG_REVENGE_RING, RevengeArenaC2SMsg.RRM_ARENA_ANSWER_CHALLENGE, 1);
            }),
            ("cart", static role =>
            {
                role.GoTo(role.World.Scene(11)!, role.World.PositionOf(Features.Escorts.Trip.Yard));
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, MessageDefine.C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, 2);
            }),
            ("bid", role =>
            {
                // The console opens the auction and moves it on, so that the player's bid of 400
                // falls into the right stage. This is why the action needs the server and can't be
                // static.
                new DeveloperConsole(_server).Execute("treasury");
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
                    MessageDefine.EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);
                new DeveloperConsole(_server).Execute("treasury next");
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY,
                    MessageDefine.EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, 0, 400);
            }),
        ];
        // One token and one seal are what an activity may use up. The amounts before and after are
        // compared.
        Play(_server, static role =>
        {
            role.Set(ObjPropDefine.PropLevel, 30);
            Bag.Add(role, token, 1);
            Bag.Add(role, seal, 1);
        });
        string before = BelongingsAfter(static _ => { });
        foreach ((string name, Action<Player> begin) in all)
        {
            // Shows first that the activity has a price. If it cost nothing, getting everything
            // back would prove nothing. The name is compared too, so that a failure tells which
            // activity it was.
            Assert.NotEqual((name, before), (name, BelongingsAfter(begin)));
            // Stops the server in the middle of the activity. The next visit must find the same
            // belongings as at the beginning.
            Restart();
            Assert.Equal((name, before), (name, BelongingsAfter(static _ => { })));
        }

        // What the player has after an action, with the content of the letters, and the counted arena fights and dungeon runs.
        string BelongingsAfter(Action<Player> act)
        {
            using GameClient client = Enter(_server);
            _server.Change(world =>
            {
                Player role = world.Players.Single();
                role.GoTo(role.Scene!, role.Position);
                // Letters are emptied before the action, so that what was returned by letter
                // counts as belongings.
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_SYSTEM_MAIL, MessageDefine.MailMsg.MAIL_SUB_MSG_PICK_ALL);
                act(role);
            });
            var arena = new ServerMessages(client, CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG);
            client.Requester.OnCustom(
                (int)CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)MessageDefine.ArenaC2SMsg.ARENA_C2S_QUERY_SELF_INFO);
            client.WaitUntil(() => arena.Has(MessageDefine.ArenaS2CMsg.ARENA_S2C_REV_SELF_INFO));
            // The number of fights comes from the server's answer to the client, so the wait above
            // is needed before it can be read.
            int fights = arena.Last<int>(MessageDefine.ArenaS2CMsg.ARENA_S2C_REV_SELF_INFO);
            // The pattern with var matches any value and only gives the role a name. The empty
            // text is never returned.
            return _server.Read(world => world.Players.Single() is var role
                ? $"{Purse.BalanceOf(role, Currency.Gold)} gold, {Purse.BalanceOf(role, Currency.Copper)} copper, "
                    + $"{Bag.CountOf(role, token)} tokens, {Bag.CountOf(role, seal)} seals, {fights} fights, "
                    + $"{role.Record(DataViewRecordNameDefine.CloneSceneRecordID).ValueOf(dungeon, turnsColumn, 0)} turns"
                : "");
        }
    }

    /// <summary>There are at most ten boxes a day. The player opens those of the first day while online.</summary>
    [Fact]
    public void AGuildsFlagAlsoGivesBoxesToOfflinePlayers()
    {
        Play(_server, static role =>
        {
            GameWorld world = role.World;
            role.Set(ObjPropDefine.PropLevel, 30);
            Purse.Change(role, Currency.Gold, 1_000);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_CREATE,
                new WideStr("Late Lanterns"), 0, new WideStr("龍"));
            // Takes each flag in the scene, going to its place first, because a flag is occupied
            // from nearby.
            foreach (Data.Tables.TplNightCityPoint place in world.Tables.Get<Data.Tables.NightCityPointData>().GetScenePointList(1010))
            {
                role.GoTo(world.Scene(1010)!, new Position(place.flagPos.X, 0, place.flagPos.Z, 0));
                role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, MessageDefine.GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, place.ID, 0);
            }
            // Lets boxes gather for twelve hours while the player is online, and opens them.
            world.AdvanceTo(world.Now.AddHours(12));
            Assert.True(OpenBoxes(role) > 0);
        });
        // Fourteen hours more make 26 in total, so a new day has begun while the player was away,
        // with a new limit of boxes.
        _server.Change(static world => world.AdvanceTo(world.Now.AddHours(14)));
        Play(_server, static role => Assert.True(OpenBoxes(role) > 0));

        // Measures the boxes by the copper they bring. A result of 0 means that there was nothing
        // to open.
        static long OpenBoxes(Player role)
        {
            long before = Purse.BalanceOf(role, Currency.Copper);
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, MessageDefine.GuildFlagC2SMsg.GF_C2S_MSG_TAKE_BOX_REWARD);
            return Purse.BalanceOf(role, Currency.Copper) - before;
        }
    }

    /// <summary>Also after midnight.</summary>
    [Fact]
    public void FreeSpinsAlsoAccumulateWhileNobodyPlays()
    {
        Play(_server, static role => role.Set(ObjPropDefine.PropLevel, 10));
        // First until eight in the evening, then until eight the next morning, which is past
        // midnight. The spins are set to 0 before each wait, so the three found afterwards are
        // new.
        foreach (int hour in (int[])[20, 8])
        {
            Play(_server, static role => role.Set(ObjPropDefine.RouletteNum, 0));
            _server.Change(world => world.AdvanceTo(world.NextTimeAt(new(hour, 0))));
            Play(_server, static role => Assert.Equal(3, role.Get(ObjPropDefine.RouletteNum, 0)));
        }
    }

    /// <summary>The older role hasn't been online since the new week began.</summary>
    [Fact]
    public void ANewRoleKeepsItsWeeklyPointsWhenAnOlderRoleReturns()
    {
        Play(_server, static role => role.Set(ObjPropDefine.PropLevel, 20));
        // A week later, the older role is offline and still has the values of the old week.
        _server.Change(static world => world.AdvanceTo(world.Now.AddDays(7)));
        using GameClient newcomer = Enter(_server, "Sera");
        float earned = _server.Read(static world =>
        {
            // Only Sera is online here. After the older role enters there are two, so she is then
            // looked up by name.
            Player role = world.Players.Single();
            role.Set(ObjPropDefine.PropLevel, 20);
            DailyProgress.CountActivity(role, Data.Tables.ActivityKind.DAILY_ACTIVITY_TYPE_TEAM_SECRET, 2);
            return role.Get(ObjPropDefine.PropTotalWeeklyScore, 0f);
        });
        Assert.True(earned > 0);
        using GameClient older = Enter(_server);
        // The older role's return must start the new week for that role alone. If it did so for
        // the whole world, the points just earned would be gone.
        Assert.Equal(earned, _server.Read(static world => world.Role("Sera")!.Get(ObjPropDefine.PropTotalWeeklyScore, 0f)));
    }

    /// <summary>Founds a guild for the player and gives it cities.</summary>
    private static void GiveCities(GameServer server, Player role, params int[] cities)
    {
        // The level and the gold are needed to found the guild.
        role.Set(ObjPropDefine.PropLevel, 45);
        Purse.Change(role, Currency.Gold, 1_000);
        role.Request(CustomHeader.CLIENT_CUSTOMMSG_GUILD, MessageDefine.CSGuildMsg.CS_GUILD_CREATE,
            new WideStr("Late Lanterns"), 0, new WideStr("龍"));
        // The command takes only the first word of the guild's name.
        foreach (int city in cities)
            new DeveloperConsole(server).Execute($"city {city} Late");
    }

    /// <summary>Makes a traveller the role's apprentice. Returns the traveller.</summary>
    private static Player TakeApprentice(Player role)
    {
        // Both sides must send the same kind of request, so the value is shared.
        const int asksForMaster = 1;
        role.Set(ObjPropDefine.PropLevel, 31);
        Player odo = role.World.Role("Odo Marsh")!;
        // The traveller asks and the role agrees, each naming the other by id. The order matters,
        // since only an open request can be confirmed.
        odo.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
            MessageDefine.CSMasterAprtcMsg.CS_MASTERAPRTC_REQUEST_ADD_MASTERAPRTC, $"{role.Uid}", asksForMaster);
        role.Request(CustomHeader.CLIENT_CUSTOMMSG_MASTER_APPRENTICE,
            MessageDefine.CSMasterAprtcMsg.CS_MASTERAPRTC_CONFIRM_ADD_MASTERAPRTC, $"{odo.Uid}", asksForMaster, 0);
        return odo;
    }

    /// <summary>
    /// The name is a LIKE pattern, such as "account-%", but only the first match is returned. A
    /// test therefore needs a folder with a single account.
    /// </summary>
    private static string Read(string saves, string name) =>
        (string)new SavedDocuments(saves).Execute($"SELECT content FROM documents WHERE name LIKE '{name}'")!;

    /// <summary>
    /// Runs one session in a folder. The action comes first, then the clock jumps an hour ahead,
    /// and the server saves when it is disposed. The next call continues from those saves at any
    /// time it likes.
    /// </summary>
    private static void PlayAnHour(string saves, (DayOfWeek, TimeOnly) begins, Action<GameServer>? play = null)
    {
        using var server = new GameServer(TestServerOptions.MondayMorning with { SaveFolder = saves, StartTime = begins });
        play?.Invoke(server);
        server.Change(static world => world.AdvanceTo(world.Now.AddHours(1)));
    }

    private static void Challenge(Player role)
    {
        role.Request(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, MessageDefine.ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE);
        // The candidates that the server chose aren't read here, so everyone is challenged by
        // name. The roles are copied first, since the requests act on the same world.
        foreach (Player other in role.World.Roles.ToArray())
            role.Request(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG,
                MessageDefine.ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, new WideStr(other.Name));
    }

    private static void WinInTheArena(GameServer server) => Play(server, static role =>
    {
        role.Set(ObjPropDefine.PropLevel, 30);
        role.GoTo(role.Scene!, role.Position);
        // The challenge must have started a fight by now, because the next line takes the scene's
        // run as a Battle and would throw otherwise.
        Challenge(role);
        ((Battle)role.Scene!.Run!).Win(1);
    });

    /// <summary>
    /// The caller has to dispose the client, which also ends the visit.
    /// </summary>
    private static GameClient Enter(GameServer server, string name = "Wei")
    {
        var client = new GameClient();
        client.Connect(server.ListAddress);
        client.Play(name);
        return client;
    }

    /// <summary>
    /// For one short visit. The change relies on nobody else being online, as Single throws if
    /// there are two players.
    /// </summary>
    private static void Play(GameServer server, Action<Player> change)
    {
        GameClient client = Enter(server);
        server.Change(world => change(world.Players.Single()));
        client.Dispose();
        // The server notices the departure a little later. Without this wait, the next visit could
        // still find the old player there.
        client.WaitUntil(() => server.Read(static world => world.Players.Count) == 0);
    }

    private GameServer Start() => new(TestServerOptions.MondayMorning with { SaveFolder = _folder });

    /// <summary>
    /// The time has to be read before the old server is disposed. Whoever wants the clock set back
    /// must not use this method.
    /// </summary>
    private void Restart()
    {
        // The new server's clock continues where the old one's has stopped.
        DateTimeOffset now = _server.Read(static world => world.Now);
        _server.Dispose();
        _server = Start();
        _server.Change(world => world.AdvanceTo(now));
    }

    /// <summary>Prevents all saves after the current one, as a full disk does. Returns the folder to delete afterwards.</summary>
    private string FillDisk()
    {
        // SQLite keeps its rollback journal under this name while it writes. A folder in its place
        // prevents the file, and with it the transaction.
        string obstacle = _saved.File + "-journal";
        // While a save is running, the journal exists as a file and the folder can't be created.
        // It is tried again for up to five seconds, until that save is done.
        Assert.True(System.Threading.SpinWait.SpinUntil(() =>
        {
            try
            {
                return Directory.CreateDirectory(obstacle).Exists;
            }
            catch (IOException)
            {
                return false;
            }
        }, TimeSpan.FromSeconds(5)));
        return obstacle;
    }

    /// <summary>
    /// Enters as the role and reads its level, so the value has gone through loading and not just
    /// through the saved text.
    /// </summary>
    private int LevelOfRole()
    {
        using GameClient client = Enter(_server);
        return _server.Read(static world => world.Players.Single().Get(ObjPropDefine.PropLevel, 0));
    }

    private async Task<string> SignIn()
    {
        // Starts a web server of its own for each sign-in. The token can't be remembered in memory
        // from one to the next, and must come from the folder.
        using var web = new WebServer(new WebOptions { SaveFolder = _folder });
        using var http = new HttpClient();
        using var form = new FormUrlEncodedContent([new("username", "Wei"), new("password", "secret")]);
        using HttpResponseMessage answer = await http.PostAsync(new Uri(new Uri(web.VersionAddress), "account/login"), form);
        // The whole answer is returned, so the test compares the token together with the rest of
        // the text.
        return await answer.Content.ReadAsStringAsync();
    }
}
