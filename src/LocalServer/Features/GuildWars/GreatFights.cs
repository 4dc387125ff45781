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
/// The great fight of guilds: once a week their members sign up for groups, officers sort these and call others in, and then the groups
/// are brought to the field, against another guild or one of another server.
/// </summary>
public sealed class GreatFights : IFeature
{
    /// <summary>Clients call it GCFGameState.</summary>
    public enum Stage
    {
        None = 0,
        Enrolling = 1,
        Allocating = 2,
        Matching = 3,
        Fighting = 4,
    }

    /// <summary>On the wire, and here: in no group.</summary>
    private const int NoGroup = -1;

    private static readonly TimeSpan s_untilCarried = TimeSpan.FromSeconds(5);

    private static readonly Dictionary<Stage, TimeSpan> s_lengths = new()
    {
        [Stage.Enrolling] = TimeSpan.FromMinutes(8),
        [Stage.Allocating] = TimeSpan.FromMinutes(5),
        [Stage.Matching] = TimeSpan.FromMinutes(2),
        [Stage.Fighting] = TimeSpan.FromMinutes(12),
    };

    private GameWorld? _home;
    private BattleKind? _kind;

    /// <summary>How far the fight is, and who has signed up. It is saved, so that a server that starts again goes on with it.</summary>
    private sealed class Sheet
    {
        public Stage Stage { get; set; }
        public DateTimeOffset Ends { get; set; }

        /// <summary>The guilds that have signed up, by their names.</summary>
        public Dictionary<string, Troop> Troops { get; } = [];
    }

    /// <summary>How guilds and their members have fared. It is saved.</summary>
    public sealed class Records
    {
        public Dictionary<string, Standing> Guilds { get; } = [];
    }

    public sealed class Standing
    {
        public int Wins { get; set; }
        public int Losses { get; set; }
        public int Draws { get; set; }
        public int Score { get; set; }
    }

    /// <summary>What a role has done of it.</summary>
    public sealed class Own
    {
        public int Week { get; set; }
        public int Fights { get; set; }
        public int Helps { get; set; }
        public int Score { get; set; }
    }

    private sealed class Troop
    {
        public int Open { get; set; } = 1;

        /// <summary>The officer who sorts the groups now.</summary>
        [JsonIgnore]
        public Player? Lock { get; set; }

        /// <summary>By the numbers of their roles.</summary>
        public Dictionary<long, Post> Members { get; } = [];

        public int SizeOf(int group) => Members.Values.Count(one => one.Group == group);

        public IEnumerable<(Player Role, Post Post)> Roles(GameWorld world) =>
            Members.Select(one => (Role: world.Role(one.Key)!, one.Value)).Where(static one => one.Role is not null);
    }

    /// <param name="Helps">He has fought often enough this week, and was called in.</param>
    private sealed record Post(int Group, bool Helps)
    {
        /// <summary>It is among his fights of the week. A server that starts again brings him to the field once more.</summary>
        public bool IsCounted { get; init; }
    }

    public void Register(FeatureTable features)
    {
        _kind = new BattleKind(features, "guilds", ActivityKind.DAILY_ACTIVITY_TYPE_NON, Open, static (_, _) => { });
        features.OnStart(world =>
        {
            _home = world;
            DateTimeOffset left = Current.Ends;
            world.After(TimeSpan.Zero, () =>
            {
                if (Current.Ends == left)
                    GoOn(world);
            });
            foreach (WeekDayUnit day in world.Tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.GVG)?.Units ?? [])
                world.EveryDay(TimeOnly.FromTimeSpan(TimeSpan.FromSeconds(day.start)), () =>
                {
                    if ((int)world.Now.DayOfWeek == day.Week)
                        Turn(world, Stage.Enrolling);
                }, lasts: s_lengths.Values.Aggregate(static (all, one) => all + one));
        });
        features.OnCommand("greatfight", "greatfight        goes on to the next stage of the great fight of guilds", (player, _) =>
        {
            Turn(player.World, After(Current.Stage));
            return $"{Current.Stage}";
        });
        features.OnReady(TellStage);
        features.OnChange(ObjPropDefine.PropGuildName, Forget);
        features.OnChange(ObjPropDefine.PropGuildPosition, player =>
        {
            if (!Sorts(player))
                Unlock(player);
        });
        features.OnLeaving(Unlock);
        features.OnArriving(static player =>
        {
            // A server that was stopped during the fight has seen nobody leave it.
            if (player.Home?.Run is GreatFight || player.Get(ObjPropDefine.PropGVGGloryAura, "").Length == 0)
                return;
            player.Set(ObjPropDefine.PropGVGGloryAura, "");
            Attributes.Count(player);
        });
        features.OnCount(GreatFight.AurasOf, isBrief: true);

        On(GVGActivityC2SMessage.GVGA_C2S_REQUEST_MAIN_INFO, static (it, player, _) => it.TellMain(player));
        On(GVGActivityC2SMessage.GVGA_C2S_REQUEST_SIGNUP_INFO, static (it, player, _) => it.TellGroups(player));
        On(GVGActivityC2SMessage.GVGA_C2S_SIGN_UP, static (it, player, request) => it.SignUp(player, request.Int()));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_EXIT, static (it, player, _) => it.Withdraw(player));
        On(GVGActivityC2SMessage.GVGA_C2S_IS_LOCK_ADJUST, static (it, player, request) => it.LockOrder(player, request.Int() == 1));
        On(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP,
            static (it, player, request) => it.Move(player, request.Text(), request.Int()));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_LIST, static (it, player, _) => it.TellCandidates(player));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_PLAYER, static (it, player, request) => it.Call(player, request));
        On(GVGActivityC2SMessage.GVGA_C2S_CALL_RESULT, static (it, player, request) => it.AnswerCall(player, request.Int() == 1));

        features.On(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC,
            static (player, request) => (player.Scene?.Run as GreatFight)?.Answer(player, request));

        void On(GVGActivityC2SMessage what, Action<GreatFights, Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, what, (player, request) =>
            {
                if (player.Guild.Length > 0)
                    answer(this, player, request);
            });
    }

    private Sheet Current => _home!.Notes<Sheet>();

    /// <summary>What he has done this week.</summary>
    private static Own OwnOf(Player player)
    {
        Own own = player.Notes<Own>();
        if (own.Week != player.World.Week)
            (own.Week, own.Fights, own.Helps) = (player.World.Week, 0, 0);
        return own;
    }

    private static int FightsLeft(Player player) => Math.Max(0, player.World.Constant("GCFPlayNum") - OwnOf(player).Fights);

    private static int HelpsLeft(Player player) => Math.Max(0, player.World.Constant("GCFHelpNum") - OwnOf(player).Helps);

    private static int PostOf(Player player) => player.Get(ObjPropDefine.PropGuildPosition, 10);

    private static bool Sorts(Player player) => PostOf(player) <= player.World.Constant("GCFLockAdjustPos");

    private static void Send(Player player, GVGActivityS2CMessage what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, [what, .. values]);

    private static void SendAll(Player member, GVGActivityS2CMessage what, params object[] values)
    {
        foreach (Player one in member.World.Players.Where(one => one.Guild == member.Guild))
            Send(one, what, values);
    }

    private static object[] Describe(Player one) => [one.Sex, one.Job, PostOf(one), one.Level, one.Power];

    private Troop TroopOf(Player player) =>
        Current.Troops.TryGetValue(player.Guild, out Troop? known) ? known : Current.Troops[player.Guild] = new();

    private static Stage After(Stage stage) => stage == Stage.Fighting ? Stage.None : stage + 1;

    private void Turn(GameWorld world, Stage next)
    {
        if (next == Stage.Enrolling)
        {
            Current.Troops.Clear();
            foreach (Player role in world.Roles.Where(static role => role.Traveller is not null && role.Guild.Length > 0).ToArray())
                world.At(world.Now.AddSeconds(Random.Shared.Next(10, 120)), () => SignUp(role, 0));
        }
        Enter(world, next, world.Now + s_lengths.GetValueOrDefault(next));
    }

    /// <summary>After a start of the server: the fight is as far as it would be without it.</summary>
    private void GoOn(GameWorld world)
    {
        (Stage stage, DateTimeOffset end) = (Current.Stage, Current.Ends);
        while (stage != Stage.None && end <= world.Now)
        {
            stage = After(stage);
            end += s_lengths.GetValueOrDefault(stage);
        }
        if (Current.Stage != Stage.None)
            Enter(world, stage, end);
    }

    private void Enter(GameWorld world, Stage next, DateTimeOffset end)
    {
        (Current.Stage, Current.Ends) = (next, end);
        if (next == Stage.Fighting)
        {
            _kind!.Begin(world);
            var grouped = Current.Troops.Values.SelectMany(troop => troop.Roles(world)).Where(static one => one.Post.Group != NoGroup);
            foreach (Player fighter in grouped.Select(static one => one.Role).Where(static role => role.Traveller is null).ToArray())
                world.Every(s_untilCarried, () => Bring(fighter));
        }
        if (next != Stage.None)
            world.At(end, () =>
            {
                if (Current.Stage == next && Current.Ends == end)
                    Turn(world, After(next));
            });
        foreach (Player player in world.Players)
            TellStage(player);
    }

    /// <summary>The field for the guilds that have anybody in a group.</summary>
    private IEnumerable<Battle> Open(GameWorld world)
    {
        var guilds = Current.Troops
            .Select(troop => (troop.Key, Value: troop.Value.Roles(world)
                .Where(static one => one.Post.Group != NoGroup).Select(static one => one.Role).ToArray()))
            .Where(static guild => guild.Value.Length > 0)
            .ToDictionary(static guild => guild.Key, static guild => guild.Value);
        return [new GreatFight(world, world.Open(world.Constant("CrossGuildSceneID"))!, guilds, () =>
        {
            if (Current.Stage == Stage.Fighting)
                Turn(world, Stage.None);
        })];
    }

    /// <summary>Whoever is busy or away at that moment follows as soon as he can.</summary>
    /// <returns>Whether to try again.</returns>
    private bool Bring(Player fighter)
    {
        if (Current.Stage != Stage.Fighting || !_kind!.GoesOn || !TroopOf(fighter).Members.TryGetValue(fighter.Uid, out Post? post))
            return false;
        if (!fighter.IsPlayed || !Transfers.CanBeFetched(fighter))
            return true;
        _kind.Join(fighter, isFetched: true);
        if (fighter.Home?.Run is not GreatFight || post.IsCounted)
            return false;
        TroopOf(fighter).Members[fighter.Uid] = post with { IsCounted = true };
        if (post.Helps)
            OwnOf(fighter).Helps++;
        else
            OwnOf(fighter).Fights++;
        return false;
    }

    /// <summary>He fights for his guild only as long as he belongs to it.</summary>
    private void Forget(Player former)
    {
        foreach ((string guild, Troop troop) in Current.Troops.Where(troop => troop.Key != former.Guild))
            if (troop.Members.Remove(former.Uid, out Post? post))
                foreach (Player member in former.World.Players.Where(one => one.Guild == guild))
                    Send(member, GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, new WideStr(former.Name), post.Group);

        // A guild that ends with him takes its victories along: the next one of its name has none.
        GameWorld world = former.World;
        Dictionary<string, Standing> all = world.Notes<Records>().Guilds;
        world.After(TimeSpan.Zero, () =>
        {
            foreach (string guild in all.Keys.Where(name => GuildBook.Find(world, name) is null).ToArray())
                all.Remove(guild);
        });
    }

    /// <summary>Others may sort the groups again.</summary>
    private void Unlock(Player holder)
    {
        foreach ((string guild, Troop troop) in Current.Troops.Where(troop => troop.Value.Lock == holder))
        {
            troop.Lock = null;
            foreach (Player member in holder.World.Players.Where(one => one.Guild == guild))
                Send(member, GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, 0);
        }
    }

    private void TellStage(Player player)
    {
        if (player.Guild.Length > 0)
            Send(player, GVGActivityS2CMessage.GVGA_S2C_GAME_STATE, Current.Stage, Left(player.World));
    }

    private int Left(GameWorld world) => Current.Stage == Stage.None ? 0 : (int)Math.Max(0, (Current.Ends - world.Now).TotalSeconds);

    /// <summary>The group in which a guild is by its score; 0 before its first fight.</summary>
    private static int RankOf(GameWorld world, string guild)
    {
        Dictionary<string, Standing> all = world.Notes<Records>().Guilds;
        if (!all.TryGetValue(guild, out Standing? own))
            return 0;
        int place = 1 + all.Values.Count(other => other.Score > own.Score);
        return world.Tables.Get<GVGGuildRankConfigData>().GetGuildRankConfigByNum(place)?.ID ?? 0;
    }

    private void TellMain(Player player)
    {
        Standing guild = player.World.Notes<Records>().Guilds.GetValueOrDefault(player.Guild) ?? new();
        player.Set(ObjPropDefine.PropGVGGuildRank, RankOf(player.World, player.Guild));
        Send(player, GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY, Current.Stage, Left(player.World),
            guild.Wins + guild.Losses + guild.Draws, guild.Wins, guild.Losses, guild.Draws, guild.Score,
            FightsLeft(player), HelpsLeft(player), OwnOf(player).Score);
    }

    private void TellGroups(Player player)
    {
        Troop troop = TroopOf(player);
        var placed = troop.Roles(player.World).ToLookup(static one => one.Post.Group != NoGroup);
        Send(player, GVGActivityS2CMessage.GVGA_S2C_SIGNUP_INFO_REPLY,
        [
            new WideStr(troop.Lock?.Name ?? ""), troop.Open,
            placed[true].Count(),
            .. placed[true].SelectMany(
                static one => (object[])[new WideStr(one.Role.Name), one.Post.Group, KindOf(one.Post.Helps), .. Describe(one.Role)]),
            placed[false].Count(),
            .. placed[false]
                .SelectMany(static one => (object[])[new WideStr(one.Role.Name), KindOf(one.Post.Helps), .. Describe(one.Role)]),
        ]);
    }

    private static int KindOf(bool helps) => helps ? 2 : 1;

    private void SignUp(Player player, int group)
    {
        Troop troop = TroopOf(player);
        if (player.Traveller is not null)
            group = Enumerable.Range(0, troop.Open).FirstOrDefault(one => HasRoom(player, troop, one), NoGroup);
        if (Current.Stage != Stage.Enrolling || troop.Members.ContainsKey(player.Uid) || !HasRoom(player, troop, group))
            return;
        if (player.Level < player.World.Constant("GCFPlayerLevelLim") || FightsLeft(player) == 0)
            return;
        troop.Members[player.Uid] = new(group, Helps: false);
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP, [new WideStr(player.Name), group, .. Describe(player)]);
        OpenNext(player, troop);
    }

    /// <summary>Once the last group is full there is another one, however it became full.</summary>
    private static void OpenNext(Player member, Troop troop)
    {
        if (!HasRoom(member, troop, troop.Open - 1) && troop.Open < member.World.Constant("GCFMaxGroupNum"))
            SendAll(member, GVGActivityS2CMessage.GVGA_S2C_OPEN_NEW_GROUP, ++troop.Open);
    }

    private static bool HasRoom(Player player, Troop troop, int group) =>
        group >= 0 && group < troop.Open && troop.SizeOf(group) < player.World.Constant("GCFGroupPlayerNum");

    private void Withdraw(Player player)
    {
        if (Current.Stage == Stage.Enrolling && TroopOf(player).Members.Remove(player.Uid, out Post? post))
            SendAll(player, GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, new WideStr(player.Name), post.Group);
    }

    private void LockOrder(Player player, bool locks)
    {
        Troop troop = TroopOf(player);
        if (Current.Stage != Stage.Allocating || !Sorts(player) || (troop.Lock is { } holder && holder != player))
            return;
        troop.Lock = locks ? player : null;
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, locks ? [1, new WideStr(player.Name)] : [0]);
    }

    private void Move(Player officer, string name, int group)
    {
        Troop troop = TroopOf(officer);
        if (Current.Stage != Stage.Allocating || troop.Lock != officer || !Sorts(officer))
            return;
        if (officer.World.Role(name) is not { } member || !troop.Members.TryGetValue(member.Uid, out Post? post))
            return;
        if (post.Group == group || (group != NoGroup && !HasRoom(officer, troop, group)))
            return;
        troop.Members[member.Uid] = post with { Group = group };
        SendAll(officer, GVGActivityS2CMessage.GVGA_S2C_SNYC_ADJUST, new WideStr(member.Name), post.Group, group);
        OpenNext(officer, troop);
    }

    /// <summary>Who belongs to the guild, is there, and may still fight.</summary>
    private IEnumerable<Player> Candidates(Player officer) => officer.World.Roles
        .Where(one => one.Guild == officer.Guild && (one.IsPlayed || one.Traveller is not null))
        .Where(one => one.Level >= officer.World.Constant("GCFPlayerLevelLim") && FightsLeft(one) + HelpsLeft(one) > 0)
        .Where(one => !TroopOf(officer).Members.ContainsKey(one.Uid));

    private void TellCandidates(Player officer)
    {
        Player[] all = Current.Stage == Stage.Allocating && Sorts(officer) ? [.. Candidates(officer)] : [];
        Send(officer, GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, [GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, all.Length,
            .. all.SelectMany(static one => (object[])
                [new WideStr(one.Name), FightsLeft(one), HelpsLeft(one), one.Sex, one.Job, one.Level, PostOf(one), one.Power])]);
    }

    private void Call(Player officer, Request request)
    {
        if (Current.Stage != Stage.Allocating || !Sorts(officer))
            return;
        HashSet<string> names = [];
        for (int left = Math.Min(request.Int(), request.Left); left > 0 && request.Left > 0; left--)
            names.Add(request.Text());
        foreach (Player one in Candidates(officer).Where(one => names.Contains(one.Name)).ToArray())
        {
            one.State<Called>().Until = officer.World.Now.AddMinutes(1);
            if (one.IsPlayed)
                Send(one, GVGActivityS2CMessage.GVGA_S2C_CALL_PLAYER);
            else
                officer.World.After(TimeSpan.FromSeconds(2), () => AnswerCall(one, accepts: true));
        }
    }

    /// <summary>Only somebody who was called, and only for a minute.</summary>
    private sealed class Called
    {
        public DateTimeOffset Until { get; set; }
    }

    private void AnswerCall(Player player, bool accepts)
    {
        Troop troop = TroopOf(player);
        bool isCalled = player.State<Called>().Until > player.World.Now;
        player.State<Called>().Until = default;
        if (!accepts || troop.Members.ContainsKey(player.Uid))
            return;
        if (!isCalled || Current.Stage != Stage.Allocating || FightsLeft(player) + HelpsLeft(player) == 0)
        {
            Send(player, GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT, 0);
            return;
        }
        int group = Enumerable.Range(0, troop.Open).FirstOrDefault(one => HasRoom(player, troop, one), NoGroup);
        bool helps = FightsLeft(player) == 0;
        troop.Members[player.Uid] = new(group, helps);
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT,
            [1, 0, 0, new WideStr(player.Name), group, KindOf(helps), .. Describe(player)]);
        OpenNext(player, troop);
    }
}
