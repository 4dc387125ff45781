/*
 * Keeps a record of each guild's flags in the world's notes and takes it through a cycle: planted,
 * giving boxes, removed, resting, planted again. Player requests, the start of the world and
 * timers all lead to the same steps, PlantFlag to set a point and RemoveFlag to clear it. The
 * record is what counts, while the building in _banners is made from it only when a scene needs
 * one. One time field serves both the next box and the end of the rest, so its meaning depends on
 * whether the flag has a point. Timers are not cancelled; they compare the record with what they
 * remember and stop if it has changed.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>
/// Each guild has two flags for the night cities. A planted flag gives the guild's members a hunting bonus and boxes, until enemies destroy
/// it or the master takes it back. Guilds of travellers hold up to half of the points, and raid some flags of players each evening.
/// </summary>
public sealed class GuildFlags : IFeature
{
    /// <summary>
    /// Slots run from 0 to one less than this, and requests with any other slot are dropped.
    /// </summary>
    private const int FlagsPerGuild = 2;
    private const float MaxPlantDistance = 8;
    private const int FlagHealthPerLevel = 4500;
    private const int RaidersPerFlag = 2;

    /// <summary>Players outside battles have side 0. Another side makes the raiders their enemies.</summary>
    private const int RaidersSide = 3;
    private const string BoxLetter = "letter_flag_box";

    /// <summary>
    /// Counts from the moment a flag is removed, whether it was destroyed or taken back.
    /// </summary>
    private static readonly TimeSpan s_replantDelay = TimeSpan.FromMinutes(10);
    private static readonly TimeSpan s_alarmInterval = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan s_raidDuration = TimeSpan.FromMinutes(4);
    private static readonly TimeOnly s_raidTime = new(18, 30);
    /// <summary>
    /// Falling below one of these percentages raises an alarm at once, even within s_alarmInterval
    /// of the last one.
    /// </summary>
    private static readonly int[] s_alarmHealthPercents = [10, 20];

    /// <summary>The buildings of planted flags. A flag in a scene without players may have none yet.</summary>
    private readonly Dictionary<Flag, Building> _banners = [];

    /// <summary>
    /// Holds a record for each slot that has been looked up, planted or not, so readers that want
    /// standing flags go through PlantedFlags.
    /// </summary>
    private sealed class Page
    {
        public List<Flag> Flags { get; } = [];
    }

    private sealed class Boxes
    {
        /// <summary>
        /// Unopened boxes. They carry over to the next day, but are lost when the player leaves the
        /// guild.
        /// </summary>
        public int Waiting { get; set; }

        /// <summary>The boxes that the player got on <see cref="Day"/>, opened or not.</summary>
        public int Count { get; set; }
        /// <summary>
        /// The day that Count belongs to. Count is out of date while this differs from the world's
        /// day, until GiveBox resets it.
        /// </summary>
        public int Day { get; set; }
    }

    /// <summary>
    /// Serves as the key of _banners by reference, so a record has to stay the same object for as
    /// long as it is planted.
    /// </summary>
    private sealed class Flag
    {
        public string Guild { get; set; } = "";
        public int Slot { get; set; }

        /// <summary>The id of the point where it is planted; 0 for none.</summary>
        public int Point { get; set; }

        /// <summary>When a planted flag gives the next box, or when the flag can be planted again, in seconds since 1970.</summary>
        public long Next { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(world =>
        {
            // Wait until the guilds of the tables have been created.
            world.After(TimeSpan.Zero, () =>
            {
                // The clock may have been moved back, or the server may have been off.
                foreach (Flag flag in world.Notes<Page>().Flags)
                {
                    // Next is a box time for a planted flag and a rest time for any other, so the
                    // limit differs: one box period or the replant delay.
                    flag.Next = world.ClampTime(
                        flag.Next, flag.Point > 0 ? world.Constant("NightCityBoxFlag") : (long)s_replantDelay.TotalSeconds);
                    if (flag.Point == 0)
                        continue;
                    // A box that fell due in the past moves up to now, so a long pause gives one
                    // box and not one for each missed period.
                    flag.Next = Math.Max(flag.Next, world.UnixTime);
                    ScheduleBox(world, flag);
                }
                PlantTravellerFlags(world, isFirst: true);
            });
            world.EveryDay(s_raidTime, () => StartRaid(world), duration: s_raidDuration);
        });
        features.OnSceneLoaded(player =>
        {
            // The point can't be null here, because PlantedFlags leaves out flags whose point
            // isn't in the table.
            foreach (Flag flag in PlantedFlags(player.World).Where(flag => PointOf(player.World, flag)!.SceneID == player.Scene!.Number))
                ShowFlag(player.World, flag);
        });
        // Lets the member ask the master again. Planting a flag clears the same mark for the whole
        // guild.
        features.OnNewDay(static player => player.Set(ObjPropDefine.IsTipGuildMaster, 0));
        features.OnChanged(ObjPropDefine.PropGuildName, player =>
        {
            if (player.Guild.Length > 0)
                return;
            // Count stays, so leaving and joining again doesn't raise the number of boxes for the
            // day.
            player.Notes<Boxes>().Waiting = 0;

            // The guild ends after this, if this was its last member.
            player.World.After(TimeSpan.Zero, () => RemoveOrphans(player.World));
        });
        features.OnCommand("raid", "raid              travellers come for the flags of the player's guild",
            (player, _) => $"{StartRaid(player.World)} flags are attacked.");

        On(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_SCENE_FLAG, static (player, _) => TellScene(player));
        On(GuildFlagC2SMsg.GF_C2S_MSG_QUERY_GUILD_FLAG, (player, _) => TellOwnFlags(player));
        On(GuildFlagC2SMsg.GF_C2S_MSG_OCCUPY_FLAG, (player, request) => PlantFlag(player, request.Int(), request.Int()));
        On(GuildFlagC2SMsg.GF_C2S_MSG_DESTORY_GUILD_FLAG, (player, request) => TakeBack(player, request.Int()));
        On(GuildFlagC2SMsg.GF_C2S_MSG_TAKE_BOX_REWARD, static (player, _) => OpenBoxes(player));
        On(GuildFlagC2SMsg.GF_C2S_MSG_TIP_PUT_FLAG, (player, _) => AskMasterForFlag(player));
        On(GuildFlagC2SMsg.GF_C2S_MSG_IS_ATTACK_FLAG, static (player, request) =>
        {
            if (Refusals.HasLevel(player, player.World.Constant("NightCityLevel")))
                player.Set(ObjPropDefine.IsAttackGuildFlag, request.Int() == 1 ? 1 : 0);
        });

        void On(GuildFlagC2SMsg type, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_FLAG, type, handler);
    }

    /// <summary>Whether the guild has a planted flag.</summary>
    public static bool HasAny(GameWorld world, string guild) => guild.Length > 0 && PlantedFlags(world).Any(flag => flag.Guild == guild);

    /// <summary>The number of planted flags, then the slot and the point of each.</summary>
    public static IEnumerable<object> PointsOf(GameWorld world, Guild guild)
    {
        Flag[] flags = [.. PlantedFlags(world).Where(flag => flag.Guild == guild.Name)];
        // Flags in slots 0 and 1 at points 7 and 9 give 2, 0, 7, 1, 9.
        return [flags.Length, .. flags.SelectMany(static flag => (object[])[flag.Slot, flag.Point])];
    }

    /// <summary>
    /// Returns a copy, so callers may plant or remove flags while they go through it. Flags whose
    /// point is no longer in the table keep their record but don't count as planted.
    /// </summary>
    private static IEnumerable<Flag> PlantedFlags(GameWorld world) =>
        [.. world.Notes<Page>().Flags.Where(flag => flag.Point > 0 && PointOf(world, flag) is not null)];

    private static TplNightCityPoint? PointOf(GameWorld world, Flag flag) => world.Tables.Get<NightCityPointData>().Find(flag.Point);

    /// <summary>
    /// Adds a missing record, so even a query creates one. A new record has no point and a Next of
    /// 0, which means that it can be planted at once.
    /// </summary>
    private static Flag FlagOf(GameWorld world, Guild guild, int slot)
    {
        List<Flag> flags = world.Notes<Page>().Flags;
        if (flags.Find(flag => flag.Guild == guild.Name && flag.Slot == slot) is not { } existing)
            flags.Add(existing = new Flag { Guild = guild.Name, Slot = slot });
        return existing;
    }

    private static void Send(Player player, GuildFlagS2CMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_FLAG, [message, .. values]);

    /// <summary>
    /// Nobody is told if the guild no longer exists.
    /// </summary>
    private static void SendToGuild(GameWorld world, Flag flag, GuildFlagS2CMsg message, params object[] values)
    {
        foreach (Player member in GuildBook.Find(world, flag.Guild)?.Roles(world) ?? [])
            Send(member, message, values);
    }

    /// <summary>
    /// Lists the planted flags of the whole world, not just those in the player's scene. Here the
    /// point comes first and the slot last, unlike in PointsOf.
    /// </summary>
    private static void TellScene(Player player)
    {
        Flag[] flags = [.. PlantedFlags(player.World)];
        Send(player, GuildFlagS2CMsg.GF_S2C_MSG_REV_SCENE_FLAG,
            [flags.Length, .. flags.SelectMany(static flag => (object[])[flag.Point, new WideStr(flag.Guild), flag.Slot])]);
    }

    /// <summary>
    /// Sends the unopened boxes, the number of flags, then six values for each slot, including
    /// empty ones. A player without a guild gets a flag count of 0.
    /// </summary>
    private void TellOwnFlags(Player player)
    {
        GameWorld world = player.World;
        Flag[] flags = GuildBook.Of(player) is { } guild
            ? [.. Enumerable.Range(0, FlagsPerGuild).Select(slot => FlagOf(world, guild, slot))]
            : [];
        Send(player, GuildFlagS2CMsg.GF_S2C_MSG_REV_GUILD_FLAG, [player.Notes<Boxes>().Waiting, flags.Length, .. flags.SelectMany(flag =>
        {
            // The same remaining time is sent as the rest time for an empty slot and as the box
            // time for a planted one; the other value is 0.
            int left = (int)Math.Clamp(flag.Next - world.UnixTime, 0, int.MaxValue);
            // Without a building the health is sent as 1 of 1, which reads as undamaged.
            Building? banner = _banners.GetValueOrDefault(flag);
            return (object[])[flag.Point, flag.Slot, flag.Point == 0 ? left : 0,
                banner?.MaxHP ?? 1L, banner?.HP ?? 1L, flag.Point == 0 ? 0 : SecondsToBox(player, left)];
        })]);
    }

    /// <summary>A player who has had all boxes of the day gets none until tomorrow.</summary>
    /// <param name="left">The seconds until the flag's next box.</param>
    private static int SecondsToBox(Player player, int left)
    {
        GameWorld world = player.World;
        Boxes boxes = player.Notes<Boxes>();
        // A count from an earlier day doesn't limit today, so the flag's own time applies.
        if (boxes.Day != world.Today || boxes.Count < world.Constant("NightCityMaxBox"))
            return left;
        int period = Math.Max(1, world.Constant("NightCityBoxFlag"));
        double restOfDay = (TimeSpan.FromDays(1) - world.Now.TimeOfDay).TotalSeconds - left;
        // Moves on by whole periods to the first box at or after midnight. At 22:00 with 600
        // seconds left and a period of 3600, 6600 seconds of the day remain after the next box;
        // that rounds up to 2 periods, so the result is 7800 seconds, or 00:10. If the next box is
        // already past midnight, nothing is added.
        return left + (period * (int)Math.Max(0, Math.Ceiling(restOfDay / period)));
    }

    private void PlantFlag(Player player, int id, int slot)
    {
        GameWorld world = player.World;
        // The numbers come from the client, so an unknown slot or point is dropped without an
        // answer.
        if (slot is < 0 or >= FlagsPerGuild || world.Tables.Get<NightCityPointData>().Find(id) is not { } point)
            return;
        Guild? guild = GuildBook.Of(player);
        // The first reason that applies is shown. The guild has to be tested first, since the
        // later tests use it, and the master has to stand in the point's own scene as well as near
        // it.
        string? refusal = guild is null ? GuildBook.NoGuild : guild.Member(player) is not { Post: GuildPosition.MASTER } ? "flag_master"
            : player.Scene?.Number != point.SceneID || player.Position.DistanceTo(PositionOf(point)) > MaxPlantDistance ? "flag_far"
            : PlantedFlags(world).Any(flag => flag.Point == id) ? "flag_taken"
            : FlagOf(world, guild, slot) is { Point: > 0 } ? "flag_stands"
            : FlagOf(world, guild, slot).Next > world.UnixTime ? "flag_rests"
            : null;
        if (refusal is null)
            PlantFlag(world, guild!, slot, point, player.Name);
        else
            Notices.Show(player, refusal);
    }

    /// <summary>
    /// Doesn't check anything: callers must have made sure that the point is free and that the slot
    /// is empty and rested.
    /// </summary>
    private void PlantFlag(GameWorld world, Guild guild, int slot, TplNightCityPoint point, string planter)
    {
        Flag flag = FlagOf(world, guild, slot);
        (flag.Point, flag.Next) = (point.ID, world.UnixTime + world.Constant("NightCityBoxFlag"));
        // Has to follow the new Next, which ScheduleBox remembers as the time of its box.
        ScheduleBox(world, flag);
        // Another flag's building in the scene means that the flags there have been shown already,
        // so this one is added now. Otherwise, with no players there, it waits for the scene to be
        // loaded.
        bool isKnown = _banners.Keys.Any(other => PointOf(world, other)?.SceneID == point.SceneID);
        if (isKnown || world.Players.Any(player => player.Scene!.Number == point.SceneID))
            ShowFlag(world, flag);
        foreach (Player member in guild.Roles(world))
            member.Set(ObjPropDefine.IsTipGuildMaster, 0);
        SendToGuild(world, flag, GuildFlagS2CMsg.GF_S2C_MSG_PUT_GUILD_FLAG_SUC, new WideStr(planter), point.ID);
    }

    private static Position PositionOf(TplNightCityPoint point) => new(point.flagPos.X, point.flagPos.Y, point.flagPos.Z, 0);

    /// <summary>Puts the flag into its scene, unless it is there.</summary>
    private void ShowFlag(GameWorld world, Flag flag)
    {
        // Does nothing for a flag that has a building, so scene loading, planting and raids can
        // all call it without making a second one.
        if (_banners.ContainsKey(flag) || PointOf(world, flag) is not { } point || world.Scene(point.SceneID) is not { } scene)
            return;
        int level = int.Parse(point.MonsterLevel, null);
        // Health grows with the point's level: level 60 gives 60 * 4500 = 270000.
        Building banner = world.AddBuilding("guild_flag", scene, PositionOf(point), level * FlagHealthPerLevel);
        banner.SetOwner(guild: flag.Guild);
        banner.Set(ObjPropDefine.PropLevel, level);
        _banners[flag] = banner;
        DateTimeOffset lastAlarm = default;
        int lastPercent = 100;
        banner.Attacked = _ =>
        {
            // Compares with the health at the last alarm sent, not at the last hit. After an alarm
            // at 25 percent, a drop to 18 passes the mark of 20 and is reported at once; a further
            // drop to 15 passes none and waits for the interval.
            bool isWorse = s_alarmHealthPercents.Any(alarm => banner.HealthPercent < alarm && lastPercent >= alarm);
            // The blow that destroys the flag raises no alarm, as Defeated sends its own message.
            if (banner.HP <= 0 || (!isWorse && world.Now < lastAlarm + s_alarmInterval))
                return;
            (lastAlarm, lastPercent) = (world.Now, banner.HealthPercent);
            SendToGuild(world, flag, GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_BE_DAMAGE, flag.Point, flag.Slot, banner.HP, banner.MaxHP);
        };
        banner.Defeated = () =>
        {
            // Kept for the message, because RemoveFlag sets the point to 0.
            int lost = flag.Point;
            RemoveFlag(world, flag);
            SendToGuild(world, flag, GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_DEAD, lost);
        };
    }

    private void RemoveFlag(GameWorld world, Flag flag)
    {
        (flag.Point, flag.Next) = (0, world.UnixTime + (long)s_replantDelay.TotalSeconds);
        // Only forgets the building. A caller that wants it out of the scene has to remove it
        // there first, as TakeBack does.
        _banners.Remove(flag);
        // Gives guilds of travellers a chance to fill the gap once the rest is over, with one flag
        // at most in each city.
        world.At(world.Now + s_replantDelay, () => PlantTravellerFlags(world, isFirst: false));
    }

    private void TakeBack(Player player, int slot)
    {
        if (GuildBook.Of(player) is not { } guild)
            Refusals.Note(player, GuildBook.NoGuild);
        else if (slot is >= 0 and < FlagsPerGuild)
            TakeBack(player, guild, slot);
    }

    private void TakeBack(Player player, Guild guild, int slot)
    {
        Flag flag = FlagOf(player.World, guild, slot);
        // The request handler has checked only the guild and the slot, so the rank is tested here.
        // A master whose slot is empty gets no answer.
        if (guild.Member(player) is not { Post: GuildPosition.MASTER })
            Notices.Show(player, "flag_master");
        else if (flag.Point > 0)
        {
            // There is no building if nobody has loaded the scene since the flag was planted.
            if (_banners.TryGetValue(flag, out Building? banner))
                banner.Scene?.Remove(banner);
            RemoveFlag(player.World, flag);
            SendToGuild(player.World, flag, GuildFlagS2CMsg.GF_S2C_MSG_GUILD_FLAG_TAKE_BACK, slot);
        }
    }

    /// <summary>
    /// Gives one box round and then schedules the next, so a planted flag has a single running
    /// chain. Whoever sets a new Next on a planted flag must call this again, or its boxes stop.
    /// </summary>
    private static void ScheduleBox(GameWorld world, Flag flag)
    {
        long due = flag.Next;
        world.At(DateTimeOffset.FromUnixTimeSeconds(due), () =>
        {
            // Ends the chain of an earlier planting. With a period of 3600, a flag planted at 1000
            // is due at 4600; if it is removed at 2000 and planted again at 2700, Next is 6300, so
            // the timer at 4600 stops here and only the new chain goes on.
            if (flag.Point == 0 || flag.Next != due)
                return;
            foreach (Player member in (GuildBook.Find(world, flag.Guild)?.Roles(world) ?? [])
                .Where(static member => member.Traveller is null))
                GiveBox(member);
            // Counts from the due time and not from now, so late timers don't shift the rhythm. At
            // least one second is added, so that the time moves forward.
            flag.Next = due + Math.Max(1, world.Constant("NightCityBoxFlag"));
            ScheduleBox(world, flag);
        });
    }

    /// <summary>Gives a member a box, also offline, up to the limits for a day and for unopened boxes.</summary>
    private static void GiveBox(Player member)
    {
        Boxes boxes = member.Notes<Boxes>();
        // The day's count is reset here, when the first box of a new day comes, so no timer at
        // midnight is needed. Waiting is kept.
        if (boxes.Day != member.World.Today)
            (boxes.Day, boxes.Count) = (member.World.Today, 0);
        int max = member.World.Constant("NightCityMaxBox");
        // Both limits use the same number. With a limit of 8, a member who still has 8 unopened
        // boxes from yesterday gets none today until they are opened.
        if (boxes.Count >= max || boxes.Waiting >= max)
            return;
        boxes.Count++;
        Send(member, GuildFlagS2CMsg.GF_S2C_MSG_ADD_FLAG_BOX_REWARD, ++boxes.Waiting, 1);
    }

    private static void OpenBoxes(Player player)
    {
        int count = player.Notes<Boxes>().Waiting;
        // Without a configured award the boxes stay unopened instead of being lost.
        if (count == 0 || player.World.Tables.Get<GameConfigData>().GetTemplate("NightCityAwardStr")?.Value is not { Length: > 0 } award)
            return;
        // All boxes are opened together. Count is not lowered, so this makes room for unopened
        // boxes but not for more boxes on the same day.
        player.Notes<Boxes>().Waiting = 0;
        Awards.Give(player, Awards.Multiply(award, count), BoxLetter);
        Send(player, GuildFlagS2CMsg.GF_S2C_MSG_TAKE_BOX_REWARD, award, count);
    }

    /// <summary>Asks the guild's master to plant a flag. A master who is a player gets a letter, any other one tries it soon.</summary>
    private void AskMasterForFlag(Player player)
    {
        GameWorld world = player.World;
        // Refuses players without a guild, the master, and members who have already asked. The
        // last two get the same notice.
        if (GuildBook.Of(player) is not { } guild
            || guild.Member(player) is not { Post: not GuildPosition.MASTER }
            || player.Get(ObjPropDefine.IsTipGuildMaster, 0) != 0)
        {
            Refusals.Note(player, player.Guild.Length == 0 ? GuildBook.NoGuild : "flag_asked");
            return;
        }
        player.Set(ObjPropDefine.IsTipGuildMaster, 1);
        // A missing master is handled like a traveller. The scene is chosen by the player's level
        // when the delay ends, and nothing is said if no flag can be planted.
        if (guild.Master(world) is { Traveller: null } master)
            Letters.Send(master, "letter_flag_asked", $"letter_flag_asked_text,{player.Name}");
        else
            world.After(TimeSpan.FromSeconds(20),
                () => PlantAtRandom(world, guild, world.Tables.Get<SceneClientData>().GetSuitScene(player.Level)));
    }

    private bool PlantAtRandom(GameWorld world, Guild guild, int scene)
    {
        int[] taken = [.. PlantedFlags(world).Select(static flag => flag.Point)];
        TplNightCityPoint? free = world.Tables.Get<NightCityPointData>().GetScenePointList(scene)
            .Where(point => !taken.Contains(point.ID))
            .OrderBy(static _ => Random.Shared.Next()).FirstOrDefault();
        // Takes the lowest slot that is empty and rested. The default has to be -1, because 0 is a
        // valid slot.
        int slot = Enumerable.Range(0, FlagsPerGuild)
            .FirstOrDefault(slot => FlagOf(world, guild, slot) is { Point: 0 } flag && flag.Next <= world.UnixTime, -1);
        if (free is null || slot < 0)
            return false;
        PlantFlag(world, guild, slot, free, guild.MasterName(world));
        return true;
    }

    /// <summary>Removes the flags of guilds that don't exist any more.</summary>
    private void RemoveOrphans(GameWorld world)
    {
        // The copy is needed because the loop removes records from the list that it searches.
        foreach (Flag orphan in world.Notes<Page>().Flags.Where(flag => GuildBook.Find(world, flag.Guild) is null).ToArray())
        {
            if (_banners.Remove(orphan, out Building? banner))
                banner.Scene?.Remove(banner);
            // A box timer may still hold this record, and a point of 0 makes it stop.
            orphan.Point = 0;
            world.Notes<Page>().Flags.Remove(orphan);
        }
    }

    /// <summary>Plants flags of guilds without players, on up to half of each city's points.</summary>
    private void PlantTravellerFlags(GameWorld world, bool isFirst)
    {
        RemoveOrphans(world);
        // The random order keeps the same guilds from being chosen first each time.
        Guild[] guilds = [.. GuildBook.All(world).Where(guild => !guild.HasPlayers(world)).OrderBy(static _ => Random.Shared.Next())];
        foreach ((int scene, List<TplNightCityPoint> points) in world.Tables.Get<NightCityPointData>().GetScenePointDic())
        {
            int planted = PlantedFlags(world)
                .Count(flag => PointOf(world, flag)!.SceneID == scene && guilds.Any(guild => guild.Name == flag.Guild));
            // With 9 points the limit is 4, so 3 planted flags leave 1 missing. The result can be
            // negative, in which case Take returns no guilds.
            int missing = (points.Count / 2) - planted;
            // Only guilds without any flag are taken, and this is tested again for each city, so a
            // guild that has just planted in one is passed over in the next. The first run fills
            // the cities; later ones add one flag each, so lost flags come back gradually.
            foreach (Guild guild in guilds
                .Where(guild => !HasAny(world, guild.Name))
                .Take(isFirst ? missing : Math.Min(missing, 1)).ToArray())
                PlantAtRandom(world, guild, scene);
        }
    }

    /// <summary>Sends raiders to one flag of each guild with players.</summary>
    /// <returns>The number of attacked flags.</returns>
    private int StartRaid(GameWorld world)
    {
        // A guild with two planted flags has only the first one raided.
        Flag[] targets = [.. PlantedFlags(world).GroupBy(static flag => flag.Guild)
            .Where(flags => GuildBook.Find(world, flags.Key)?.HasPlayers(world) == true).Select(static flags => flags.First())];
        foreach (Flag flag in targets)
        {
            // Nobody may have been in the scene yet, and the raiders need a building to attack.
            ShowFlag(world, flag);
            Building banner = _banners[flag];
            // The raiders carry the name of another guild without players, so they don't belong to
            // the flag's owners.
            string guild = GuildBook.All(world).First(guild => guild.Name != flag.Guild && !guild.HasPlayers(world)).Name;
            int level = int.Parse(PointOf(world, flag)!.MonsterLevel, null);
            for (int i = 0; i < RaidersPerFlag; i++)
            {
                Player raider = new Traveller { Name = $"Raider {i + 1}", Job = 1 + i, Sex = 1 + i, Level = level, Guild = guild }
                    .CreateRole(world);
                raider.Set(ObjPropDefine.PropCamp, RaidersSide);
                raider.Set(ObjPropDefine.IsAttackGuildFlag, 1);
                // Places the two raiders 6 and 8 units from the flag along X, so that they don't
                // stand on the same spot.
                raider.GoTo(banner.Scene!, banner.Position with { X = banner.Position.X + 6 + (i * 2), Z = banner.Position.Z + 6 });

                // The first raider prefers the flag, the second one its defenders.
                SoldierController.TakeOver(raider, () => banner.Position, prefersBuildings: i == 0, avoidsMonsters: true);
                DateTimeOffset ends = world.Now + s_raidDuration;
                world.Every(TimeSpan.FromSeconds(5), () =>
                {
                    // Checked every 5 seconds for each raider. The raid ends for it when it dies,
                    // the flag falls or is taken back, or the time is up; it then leaves the
                    // scene, and returning false ends the timer.
                    if (!raider.IsDead && !banner.IsDead && banner.Scene is not null && world.Now < ends)
                        return true;
                    raider.Scene?.Remove(raider);
                    return false;
                });
            }
        }
        return targets.Length;
    }
}
