/*
 * Runs the great fight as a cycle of timed stages, from enrolling to fighting and back to none.
 * Register connects timers, events and client requests to the methods, and each method that
 * changes a troop checks the stage itself. The stage, its end and the troops of all guilds are in
 * one Sheet in the world's notes, reached through Current. StartStage and EnterStage move the
 * cycle on; on entering the fight, OpenBattles creates a GreatFight from the grouped members, and
 * FetchMember brings the players in. GreatFight writes standings and scores, which are read here
 * for the overview and the ranks.
 */
using System.Linq;
using System.Text.Json.Serialization;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Battles;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>
/// The weekly great fight of guilds. Members sign up for groups, officers arrange these and call other members in. Then two guilds fight
/// each other, or a single one fights travellers of another server.
/// </summary>
public sealed class GreatFights : IFeature
{
    /// <summary>The client's GCFGameState.</summary>
    public enum Stage
    {
        /// <summary>
        /// NextStage adds one to get from stage to stage, so the numbers have to follow the order
        /// of the stages.
        /// </summary>
        None = 0,
        Enrolling = 1,
        Allocating = 2,
        Matching = 3,
        Fighting = 4,
    }

    /// <summary>Messages contain the same value.</summary>
    private const int NoGroup = -1;

    /// <summary>
    /// How often FetchMember tries again for a member who is busy or offline.
    /// </summary>
    private static readonly TimeSpan s_memberFetchInterval = TimeSpan.FromSeconds(5);

    /// <summary>
    /// None has no entry, so lookups give it a length of zero. The 12 minutes of the fight are
    /// longer than the 30 seconds and 11 minutes that GreatFight passes to Battle, so a battle can
    /// end before its stage does.
    /// </summary>
    private static readonly Dictionary<Stage, TimeSpan> s_stageDurations = new()
    {
        [Stage.Enrolling] = TimeSpan.FromMinutes(8),
        [Stage.Allocating] = TimeSpan.FromMinutes(5),
        [Stage.Matching] = TimeSpan.FromMinutes(2),
        [Stage.Fighting] = TimeSpan.FromMinutes(12),
    };

    /// <summary>
    /// Set when the world starts. Current can't be used before that.
    /// </summary>
    private GameWorld? _world;
    private BattleKind? _kind;

    /// <summary>The state of the current fight. It is saved, so that it continues after a restart of the server.</summary>
    private sealed class Sheet
    {
        public Stage Stage { get; set; }
        /// <summary>
        /// Together with the stage, it also identifies a run of a stage: timers compare it to
        /// notice that they are outdated.
        /// </summary>
        public DateTimeOffset Ends { get; set; }

        /// <summary>By the names of the guilds.</summary>
        public Dictionary<string, Troop> Troops { get; } = [];
    }

    /// <summary>The results of guilds, by their names.</summary>
    public sealed class Records
    {
        /// <summary>
        /// A guild without an entry hasn't fought yet, which RankOf reports as rank 0.
        /// </summary>
        public Dictionary<string, Standing> Guilds { get; } = [];
    }

    public sealed class Standing
    {
        public int Wins { get; set; }
        public int Losses { get; set; }
        public int Draws { get; set; }
        public int Score { get; set; }
    }

    /// <summary>A player's own results.</summary>
    public sealed class Own
    {
        /// <summary>
        /// The week to which Fights and Helps belong. ResultsOf resets these two when it differs
        /// from the current one; Score is kept.
        /// </summary>
        public int Week { get; set; }
        public int Fights { get; set; }
        public int Helps { get; set; }
        public int Score { get; set; }
    }

    /// <summary>
    /// A guild's sign-ups. Groups are numbered from 0 to Open - 1, and members without a place have
    /// NoGroup.
    /// </summary>
    private sealed class Troop
    {
        /// <summary>The number of open groups.</summary>
        public int Open { get; set; } = 1;

        /// <summary>The officer who is arranging the groups.</summary>
        [JsonIgnore]
        public Player? Lock { get; set; }

        /// <summary>By the ids of the roles.</summary>
        public Dictionary<long, Post> Members { get; } = [];

        public int SizeOf(int group) => Members.Values.Count(post => post.Group == group);

        /// <summary>
        /// Leaves out members whose role can't be found any more. Their posts stay in Members, so
        /// SizeOf still counts them.
        /// </summary>
        public IEnumerable<(Player Role, Post Post)> Roles(GameWorld world) =>
            Members.Select(pair => (Role: world.Role(pair.Key)!, pair.Value)).Where(static pair => pair.Role is not null);
    }

    /// <param name="Helps">The member was called in, and has no regular fights left this week.</param>
    private sealed record Post(int Group, bool Helps)
    {
        /// <summary>The fight is counted as one of the member's this week. After a restart of the server it isn't counted again.</summary>
        public bool IsCounted { get; init; }
    }

    public void Register(FeatureTable features)
    {
        _kind = new BattleKind(features, "guilds", ActivityKind.DAILY_ACTIVITY_TYPE_NON, OpenBattles, static (_, _) => { });
        features.OnStart(world =>
        {
            _world = world;
            // Remembered to see whether another stage was started before the deferred call below
            // runs. In that case the saved one is obsolete and nothing must be skipped.
            DateTimeOffset savedEnd = Current.Ends;
            world.After(TimeSpan.Zero, () =>
            {
                if (Current.Ends == savedEnd)
                    SkipPassedStages(world);
            });
            // The timer runs every day and the callback checks the weekday. The duration is that
            // of the whole cycle: 8 + 5 + 2 + 12 = 27 minutes. Without a row for this activity, no
            // fight is scheduled.
            foreach (WeekDayUnit day in world.Tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.GVG)?.Units ?? [])
                world.EveryDay(TimeOnly.FromTimeSpan(TimeSpan.FromSeconds(day.start)), () =>
                {
                    // DayOfWeek counts from Sunday as 0, so the table's weekdays are compared in
                    // that numbering.
                    if ((int)world.Now.DayOfWeek == day.Week)
                        StartStage(world, Stage.Enrolling);
                }, duration: s_stageDurations.Values.Aggregate(static (sum, length) => sum + length));
        });
        features.OnCommand("greatfight", "greatfight        goes on to the next stage of the great fight of guilds", (player, _) =>
        {
            // From None this leads to enrolling, and from the fight back to None.
            StartStage(player.World, NextStage(Current.Stage));
            return $"{Current.Stage}";
        });
        features.OnSceneLoaded(TellStage);
        features.OnChanged(ObjPropDefine.PropGuildName, RemoveFormerMember);
        // An officer who loses the rank needed for arranging must not keep the others locked out.
        features.OnChanged(ObjPropDefine.PropGuildPosition, player =>
        {
            if (!CanArrange(player))
                ReleaseLock(player);
        });
        features.OnLeaving(ReleaseLock);
        features.OnEntering(static player =>
        {
            // After a restart of the server during a fight, its auras are still set.
            if (player.LastScene?.Run is GreatFight || player.Get(ObjPropDefine.PropGVGGloryAura, "").Length == 0)
                return;
            player.Set(ObjPropDefine.PropGVGGloryAura, "");
            Attributes.Recalculate(player);
        });
        features.AddAttributes(GreatFight.AuraBonuses, isTemporary: true);

        On(GVGActivityC2SMessage.GVGA_C2S_REQUEST_MAIN_INFO, static (it, player, _) => it.TellOverview(player));
        On(GVGActivityC2SMessage.GVGA_C2S_REQUEST_SIGNUP_INFO, static (it, player, _) => it.TellGroups(player));
        On(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, static (it, player, request) => it.SignUp(player, request.Int()));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_EXIT, static (it, player, _) => it.Withdraw(player));
        On(GVGActivityC2SMessage.GVGA_C2S_IS_LOCK_ADJUST, static (it, player, request) => it.SetLock(player, request.Int() == 1));
        On(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP,
            static (it, player, request) => it.MoveMember(player, request.Text(), request.Int()));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_LIST, static (it, player, _) => it.TellCandidates(player));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_PLAYER, static (it, player, request) => it.CallMembers(player, request));
        On(GVGActivityC2SMessage.GVGA_C2S_CALL_RESULT, static (it, player, request) => it.AnswerCall(player, request.Int() == 1));

        // Messages of the battle go to the GreatFight that runs in the player's scene. Anywhere
        // else they are ignored.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC,
            static (player, request) => (player.Scene?.Run as GreatFight)?.Answer(player, request));

        // Requests of players without a guild are dropped here, so the handlers can use the
        // guild's name as a key without checking it.
        void On(GVGActivityC2SMessage type, Action<GreatFights, Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, type, (player, request) =>
            {
                if (player.Guild.Length > 0)
                    handler(this, player, request);
            });
    }

    private Sheet Current => _world!.Notes<Sheet>();

    /// <summary>The player's results, with the counters of this week.</summary>
    private static Own ResultsOf(Player player)
    {
        Own own = player.Notes<Own>();
        // The counters are reset when they are first needed in a new week, so no timer has to go
        // through all players. Every reader has to come through here, or it would see last week's
        // numbers.
        if (own.Week != player.World.Week)
            (own.Week, own.Fights, own.Helps) = (player.World.Week, 0, 0);
        return own;
    }

    /// <summary>
    /// Stays at 0 if the limit in the tables is lowered below the number of fights already counted.
    /// </summary>
    private static int FightsLeft(Player player) => Math.Max(0, player.World.Constant("GCFPlayNum") - ResultsOf(player).Fights);

    private static int HelpsLeft(Player player) => Math.Max(0, player.World.Constant("GCFHelpNum") - ResultsOf(player).Helps);

    /// <summary>
    /// A player without a position counts as 10. CanArrange accepts positions up to a limit, so
    /// smaller numbers rank higher.
    /// </summary>
    private static int PositionOf(Player player) => player.Get(ObjPropDefine.PropGuildPosition, 10);

    private static bool CanArrange(Player player) => PositionOf(player) <= player.World.Constant("GCFLockAdjustPos");

    private static void Send(Player player, GVGActivityS2CMessage message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, [message, .. values]);

    /// <summary>
    /// Reaches the guild's players whether they have signed up or not, including the member who
    /// caused the message.
    /// </summary>
    private static void SendAll(Player member, GVGActivityS2CMessage message, params object[] values)
    {
        foreach (Player other in member.World.Players.Where(other => other.Guild == member.Guild))
            Send(other, message, values);
    }

    /// <summary>
    /// Several messages end their entries with these five values in this order, so a change here
    /// affects all of them.
    /// </summary>
    private static object[] DescribePlayer(Player player) => [player.Sex, player.Career, PositionOf(player), player.Level, player.Power];

    /// <summary>
    /// Creates the troop at first use, even if the player only looks at the groups. OpenBattles
    /// leaves out guilds without grouped members.
    /// </summary>
    private Troop TroopOf(Player player) =>
        Current.Troops.TryGetValue(player.Guild, out Troop? existing) ? existing : Current.Troops[player.Guild] = new();

    private static Stage NextStage(Stage stage) => stage == Stage.Fighting ? Stage.None : stage + 1;

    private void StartStage(GameWorld world, Stage next)
    {
        if (next == Stage.Enrolling)
        {
            // Troops are emptied at the start of a new cycle and not at the end of the last, so
            // they remain readable in between.
            Current.Troops.Clear();
            // Travellers sign up by themselves after 10 to 119 seconds, well within the 8 minutes
            // of enrolling. The group 0 is only a placeholder, since SignUp picks one for them.
            foreach (Player role in world.Roles.Where(static role => role.Traveller is not null && role.Guild.Length > 0).ToArray())
                world.At(world.Now.AddSeconds(Random.Shared.Next(10, 120)), () => SignUp(role, 0));
        }
        EnterStage(world, next, world.Now + s_stageDurations.GetValueOrDefault(next));
    }

    /// <summary>Skips the stages that have passed while the server was off.</summary>
    private void SkipPassedStages(GameWorld world)
    {
        (Stage stage, DateTimeOffset end) = (Current.Stage, Current.Ends);
        // Each further stage is added to the end of the one before. If enrolling ended 6 minutes
        // ago, allocating with its 5 minutes ended 1 minute ago, and matching is entered with 1 of
        // its 2 minutes left. None ends the loop.
        while (stage != Stage.None && end <= world.Now)
        {
            stage = NextStage(stage);
            end += s_stageDurations.GetValueOrDefault(stage);
        }
        // Also needed if no stage was skipped, because entering sets up the timer of the stage
        // and, in a fight, the battle and the fetching again.
        if (Current.Stage != Stage.None)
            EnterStage(world, stage, end);
    }

    private void EnterStage(GameWorld world, Stage next, DateTimeOffset end)
    {
        (Current.Stage, Current.Ends) = (next, end);
        if (next == Stage.Fighting)
        {
            // The battles have to begin before members are fetched, since FetchMember gives up for
            // good when none is running.
            _kind!.Begin(world);
            var grouped = Current.Troops.Values.SelectMany(troop => troop.Roles(world)).Where(static entry => entry.Post.Group != NoGroup);
            // Travellers aren't fetched: GreatFight puts them among the soldiers of their side.
            foreach (Player fighter in grouped.Select(static entry => entry.Role).Where(static role => role.Traveller is null).ToArray())
                world.Every(s_memberFetchInterval, () => FetchMember(fighter));
        }
        if (next != Stage.None)
            world.At(end, () =>
            {
                // The stage may have been changed early, by the command or the end of the battle.
                // Comparing the end as well catches a timer from an earlier run of the same stage,
                // which would otherwise cut the new one short.
                if (Current.Stage == next && Current.Ends == end)
                    StartStage(world, NextStage(next));
            });
        foreach (Player player in world.Players)
            TellStage(player);
    }

    /// <summary>Opens a single battle, whatever the number of guilds.</summary>
    private IEnumerable<Battle> OpenBattles(GameWorld world)
    {
        // Members without a group don't fight, and a guild with nobody in a group isn't passed on.
        var guilds = Current.Troops
            .Select(troop => (troop.Key, Value: troop.Value.Roles(world)
                .Where(static entry => entry.Post.Group != NoGroup).Select(static entry => entry.Role).ToArray()))
            .Where(static guild => guild.Value.Length > 0)
            .ToDictionary(static guild => guild.Key, static guild => guild.Value);
        return [new GreatFight(world, world.OpenCopy(world.Constant("CrossGuildSceneID"))!, guilds, () =>
        {
            // The stage's own timer may have been faster. Then another stage is running, which
            // must not be ended.
            if (Current.Stage == Stage.Fighting)
                StartStage(world, Stage.None);
        })];
    }

    /// <summary>Brings a member to the battle.</summary>
    /// <returns>Whether to try again later, because the member is busy or offline.</returns>
    private bool FetchMember(Player fighter)
    {
        // Returning false stops the repetition for this member: the fight is over, or the member
        // is no longer in the troop of the present guild.
        if (Current.Stage != Stage.Fighting || !_kind!.IsRunning || !TroopOf(fighter).Members.TryGetValue(fighter.Uid, out Post? post))
            return false;
        if (!fighter.IsOnline || !Transfers.CanBeTakenToEvent(fighter))
            return true;
        _kind.Join(fighter, isFetched: true);
        // A fight is used up only if joining has really led to a great fight, and only once for
        // each post.
        if (fighter.LastScene?.Run is not GreatFight || post.IsCounted)
            return false;
        // The mark is stored in the troop, which is saved, so a member fetched again after a
        // restart doesn't pay twice.
        TroopOf(fighter).Members[fighter.Uid] = post with { IsCounted = true };
        if (post.Helps)
            ResultsOf(fighter).Helps++;
        else
            ResultsOf(fighter).Fights++;
        return false;
    }

    /// <summary>Removes a player from the troop of the former guild.</summary>
    private void RemoveFormerMember(Player former)
    {
        // The player's guild has already changed at this point, so the post is removed from every
        // troop but the new guild's. The message goes to the members of the guild that was left.
        foreach ((string guild, Troop troop) in Current.Troops.Where(troop => troop.Key != former.Guild))
            if (troop.Members.Remove(former.Uid, out Post? post))
                foreach (Player member in former.World.Players.Where(player => player.Guild == guild))
                    Send(member, GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, new WideStr(former.Name), post.Group);

        // A guild that no longer exists loses its results, so that a new guild of that name starts without any.
        GameWorld world = former.World;
        Dictionary<string, Standing> all = world.Notes<Records>().Guilds;
        // Deferred, so that the guilds are looked up after the current change is complete.
        world.After(TimeSpan.Zero, () =>
        {
            // The names are copied first, because entries are removed in the loop.
            foreach (string guild in all.Keys.Where(name => GuildBook.Find(world, name) is null).ToArray())
                all.Remove(guild);
        });
    }

    /// <summary>Lets other officers arrange the groups.</summary>
    private void ReleaseLock(Player holder)
    {
        // Searches by the holder and not by the guild's name, so it works even if the holder's
        // guild has changed meanwhile.
        foreach ((string guild, Troop troop) in Current.Troops.Where(troop => troop.Value.Lock == holder))
        {
            troop.Lock = null;
            foreach (Player member in holder.World.Players.Where(player => player.Guild == guild))
                Send(member, GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, 0);
        }
    }

    private void TellStage(Player player)
    {
        if (player.Guild.Length > 0)
            Send(player, GVGActivityS2CMessage.GVGA_S2C_GAME_STATE, Current.Stage, SecondsLeft(player.World));
    }

    /// <summary>
    /// Not below 0, even if the end has passed and its timer hasn't run yet.
    /// </summary>
    private int SecondsLeft(GameWorld world) => Current.Stage == Stage.None ? 0 : (int)Math.Max(0, (Current.Ends - world.Now).TotalSeconds);

    /// <summary>The id of a guild's rank, by its place among those that have fought; 0 before its first fight.</summary>
    private static int RankOf(GameWorld world, string guild)
    {
        Dictionary<string, Standing> all = world.Notes<Records>().Guilds;
        if (!all.TryGetValue(guild, out Standing? own))
            return 0;
        // Guilds with equal scores share a place: 90, 70, 70 and 40 give the places 1, 2, 2 and 4.
        int rank = 1 + all.Values.Count(other => other.Score > own.Score);
        // A place without a row in the table gives 0, just like a guild that hasn't fought.
        return world.Tables.Get<GVGGuildRankConfigData>().GetGuildRankConfigByNum(rank)?.ID ?? 0;
    }

    private void TellOverview(Player player)
    {
        // A guild without results is shown with zeros. The new standing isn't stored, or the guild
        // would count as having fought.
        Standing guild = player.World.Notes<Records>().Guilds.GetValueOrDefault(player.Guild) ?? new();
        player.Set(ObjPropDefine.PropGVGGuildRank, RankOf(player.World, player.Guild));
        Send(player, GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY, Current.Stage, SecondsLeft(player.World),
            guild.Wins + guild.Losses + guild.Draws, guild.Wins, guild.Losses, guild.Draws, guild.Score,
            FightsLeft(player), HelpsLeft(player), ResultsOf(player).Score);
    }

    private void TellGroups(Player player)
    {
        Troop troop = TroopOf(player);
        // Splits members into those with and without a group. Both lists are preceded by their
        // length, and only the first contains group numbers. A lookup gives an empty list for a
        // missing key, so either part may be empty.
        var byGroup = troop.Roles(player.World).ToLookup(static entry => entry.Post.Group != NoGroup);
        Send(player, GVGActivityS2CMessage.GVGA_S2C_SIGNUP_INFO_REPLY,
        [
            new WideStr(troop.Lock?.Name ?? ""), troop.Open,
            byGroup[true].Count(),
            .. byGroup[true].SelectMany(
                static entry =>
                    (object[])[new WideStr(entry.Role.Name), entry.Post.Group, EntryKind(entry.Post.Helps), .. DescribePlayer(entry.Role)]),
            byGroup[false].Count(),
            .. byGroup[false]
                .SelectMany(static entry =>
                    (object[])[new WideStr(entry.Role.Name), EntryKind(entry.Post.Helps), .. DescribePlayer(entry.Role)]),
        ]);
    }

    private static int EntryKind(bool helps) => helps ? 2 : 1;

    private void SignUp(Player player, int group)
    {
        Troop troop = TroopOf(player);
        // Travellers take the first group with room, whatever was passed. If there is none they
        // get NoGroup, which HasRoom refuses below.
        if (player.Traveller is not null)
            group = Enumerable.Range(0, troop.Open).FirstOrDefault(number => HasRoom(player, troop, number), NoGroup);
        if (Current.Stage != Stage.Enrolling || troop.Members.ContainsKey(player.Uid) || !HasRoom(player, troop, group))
            return;
        // Signing up takes a regular fight, so a member with only helps left has to be called by
        // an officer. Nothing is deducted yet; FetchMember does that when the member arrives.
        if (player.Level < player.World.Constant("GCFPlayerLevelLim") || FightsLeft(player) == 0)
            return;
        troop.Members[player.Uid] = new(group, Helps: false);
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP, [new WideStr(player.Name), group, .. DescribePlayer(player)]);
        OpenNextGroup(player, troop);
    }

    /// <summary>Opens another group if the last one is full and more are allowed.</summary>
    private static void OpenNextGroup(Player member, Troop troop)
    {
        // With two open groups, the last one is group 1. Once that is full, Open becomes 3 and
        // group 2 can be used. The new number is what clients are told.
        if (!HasRoom(member, troop, troop.Open - 1) && troop.Open < member.World.Constant("GCFMaxGroupNum"))
            SendAll(member, GVGActivityS2CMessage.GVGA_S2C_OPEN_NEW_GROUP, ++troop.Open);
    }

    /// <summary>
    /// The check of the range also refuses NoGroup and numbers that a client has made up.
    /// </summary>
    private static bool HasRoom(Player player, Troop troop, int group) =>
        group >= 0 && group < troop.Open && troop.SizeOf(group) < player.World.Constant("GCFGroupPlayerNum");

    private void Withdraw(Player player)
    {
        // Possible only while enrolling. Groups that have been opened stay open.
        if (Current.Stage == Stage.Enrolling && TroopOf(player).Members.Remove(player.Uid, out Post? post))
            SendAll(player, GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, new WideStr(player.Name), post.Group);
    }

    private void SetLock(Player player, bool isLocked)
    {
        Troop troop = TroopOf(player);
        // While one officer holds the lock, others can neither take nor release it. The holder may
        // repeat the request.
        if (Current.Stage != Stage.Allocating || !CanArrange(player) || (troop.Lock is { } holder && holder != player))
            return;
        troop.Lock = isLocked ? player : null;
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, isLocked ? [1, new WideStr(player.Name)] : [0]);
    }

    private void MoveMember(Player officer, string name, int group)
    {
        Troop troop = TroopOf(officer);
        // The lock keeps two officers from moving members at the same time. The rank is checked as
        // well, not only when the lock is taken.
        if (Current.Stage != Stage.Allocating || troop.Lock != officer || !CanArrange(officer))
            return;
        // The name is looked up in the whole world, but the member has to be in the officer's own
        // troop.
        if (officer.World.Role(name) is not { } member || !troop.Members.TryGetValue(member.Uid, out Post? post))
            return;
        // A move to the same group does nothing, and a full or closed group is refused. Taking a
        // member out of the groups needs no room.
        if (post.Group == group || (group != NoGroup && !HasRoom(officer, troop, group)))
            return;
        // Copying the post keeps whether the member is a helper and whether the fight was counted.
        troop.Members[member.Uid] = post with { Group = group };
        SendAll(officer, GVGActivityS2CMessage.GVGA_S2C_SNYC_ADJUST, new WideStr(member.Name), post.Group, group);
        OpenNextGroup(officer, troop);
    }

    /// <summary>Members who can be called: they have the level and fights left, and don't take part yet. Players must be online.</summary>
    private IEnumerable<Player> Candidates(Player officer) => officer.World.Roles
        .Where(player => player.Guild == officer.Guild && (player.IsOnline || player.Traveller is not null))
        .Where(player => player.Level >= officer.World.Constant("GCFPlayerLevelLim") && FightsLeft(player) + HelpsLeft(player) > 0)
        .Where(player => !TroopOf(officer).Members.ContainsKey(player.Uid));

    private void TellCandidates(Player officer)
    {
        // Others get an empty list instead of no answer.
        Player[] all = Current.Stage == Stage.Allocating && CanArrange(officer) ? [.. Candidates(officer)] : [];
        Send(officer, GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, [GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, all.Length,
            .. all.SelectMany(static player => (object[])
                [new WideStr(player.Name), FightsLeft(player), HelpsLeft(player), player.Sex, player.Career, player.Level,
                    PositionOf(player), player.Power])]);
    }

    private void CallMembers(Player officer, Request request)
    {
        if (Current.Stage != Stage.Allocating || !CanArrange(officer))
            return;
        HashSet<string> names = [];
        // The count comes from the client, so it is limited by what the request contains: an
        // announced 50 with 3 names left gives 3 passes.
        for (int left = Math.Min(request.Int(), request.RemainingCount); left > 0 && request.RemainingCount > 0; left--)
            names.Add(request.Text());
        // Names that aren't among the candidates are ignored, so nobody can be called past the
        // conditions for level, fights and guild.
        foreach (Player member in Candidates(officer).Where(member => names.Contains(member.Name)).ToArray())
        {
            member.State<CallState>().Until = officer.World.Now.AddMinutes(1);
            // Candidates who are offline can only be travellers. They accept after 2 seconds, well
            // before the call expires.
            if (member.IsOnline)
                Send(member, GVGActivityS2CMessage.GVGA_S2C_CALL_PLAYER);
            else
                officer.World.After(TimeSpan.FromSeconds(2), () => AnswerCall(member, accepts: true));
        }
    }

    /// <summary>Calls are valid for a minute.</summary>
    private sealed class CallState
    {
        public DateTimeOffset Until { get; set; }
    }

    private void AnswerCall(Player player, bool accepts)
    {
        Troop troop = TroopOf(player);
        // Read before the next line clears it. Any answer uses up the call, a refusal too, so it
        // can't be accepted later.
        bool isCalled = player.State<CallState>().Until > player.World.Now;
        player.State<CallState>().Until = default;
        // A refusal gets no reply, nor does an answer from someone who has joined the troop
        // already.
        if (!accepts || troop.Members.ContainsKey(player.Uid))
            return;
        // Checked again, because up to a minute has passed since the call: the stage may be over,
        // or the fights used up.
        if (!isCalled || Current.Stage != Stage.Allocating || FightsLeft(player) + HelpsLeft(player) == 0)
        {
            Send(player, GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT, 0);
            return;
        }
        // Unlike a sign-up, this succeeds without a free group. The member then has NoGroup and
        // fights only if an officer finds a place in time.
        int group = Enumerable.Range(0, troop.Open).FirstOrDefault(number => HasRoom(player, troop, number), NoGroup);
        // Regular fights are used first: with 1 fight and 2 helps left, the member joins as a
        // regular one, and with 0 and 2 as a helper.
        bool helps = FightsLeft(player) == 0;
        troop.Members[player.Uid] = new(group, helps);
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT,
            [1, 0, 0, new WideStr(player.Name), group, EntryKind(helps), .. DescribePlayer(player)]);
        OpenNextGroup(player, troop);
    }
}
