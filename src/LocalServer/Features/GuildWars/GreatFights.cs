using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Battles;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

/// <summary>
/// The great fight of guilds: on Wednesdays their members sign up for groups, officers sort these and call others in, and at eight the groups are brought to
/// the field, against another guild or one of another server.
/// </summary>
internal sealed class GreatFights : IFeature
{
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

    private static readonly TimeOnly begins = new(19, 45);
    private static readonly TimeSpan untilCarried = TimeSpan.FromSeconds(5);

    private static readonly Dictionary<Stage, TimeSpan> lengths = new()
    {
        [Stage.Enrolling] = TimeSpan.FromMinutes(8),
        [Stage.Allocating] = TimeSpan.FromMinutes(5),
        [Stage.Matching] = TimeSpan.FromMinutes(2),
        [Stage.Fighting] = TimeSpan.FromMinutes(12),
    };

    /// <summary>The guilds that have signed up, by their names.</summary>
    private readonly Dictionary<string, Troop> troops = [];

    private Stage stage;
    private DateTimeOffset ends;
    private BattleKind? kind;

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
        public Player? Lock { get; set; }
        public Dictionary<Player, (int Group, bool Helps)> Members { get; } = [];

        public int SizeOf(int group) => Members.Values.Count(one => one.Group == group);
    }

    public void Register(FeatureTable features)
    {
        kind = new BattleKind(features, "guilds", ActivityKind.DAILY_ACTIVITY_TYPE_NON, Open, static (_, _) => { });
        features.OnStart(world => world.EveryDay(begins, () => Call(world), lasts: lengths.Values.Aggregate(static (all, one) => all + one)));
        features.OnCommand("greatfight", "greatfight        goes on to the next stage of the great fight of guilds", (player, _) =>
        {
            Turn(player.World, stage == Stage.Fighting ? Stage.None : stage + 1);
            return $"{stage}";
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
        On(GVGActivityC2SMessage.GVGA_C2S_ADJUST_CHANGE_GROUP, static (it, player, request) => it.Move(player, request.Text(), request.Int()));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_LIST, static (it, player, _) => it.TellCandidates(player));
        On(GVGActivityC2SMessage.GVGA_C2S_REQ_CALL_PLAYER, static (it, player, request) => it.Call(player, request));
        On(GVGActivityC2SMessage.GVGA_C2S_CALL_RESULT, static (it, player, request) => it.AnswerCall(player, request.Int() == 1));

        features.On(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_GVG_LOGIC, static (player, request) => (player.Scene?.Run as GreatFight)?.Answer(player, request));

        void On(GVGActivityC2SMessage what, Action<GreatFights, Player, Request> answer) => features.On(CustomHeader.CLIENT_CUSTOMMSG_GVG_BATTLE, what, (player, request) =>
        {
            if (player.Guild.Length > 0)
                answer(this, player, request);
        });
    }

    private void Call(GameWorld world)
    {
        if (world.Now.DayOfWeek == DayOfWeek.Wednesday)
            Turn(world, Stage.Enrolling);
    }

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

    private static void Send(Player player, GVGActivityS2CMessage what, params object[] values) => player.Send(CallbackDefine.SERVER_CUSTOMMSG_GVG_BATTLE, [what, .. values]);

    private static void SendAll(Player member, GVGActivityS2CMessage what, params object[] values)
    {
        foreach (Player one in member.World.Players.Where(one => one.Guild == member.Guild))
            Send(one, what, values);
    }

    private static object[] Describe(Player one) => [one.Sex, one.Job, PostOf(one), one.Level, one.Power];

    private Troop TroopOf(Player player) => troops.TryGetValue(player.Guild, out Troop? known) ? known : troops[player.Guild] = new();

    private void Turn(GameWorld world, Stage next)
    {
        stage = next;
        DateTimeOffset end = ends = world.Now + lengths.GetValueOrDefault(next);
        switch (next)
        {
            case Stage.Enrolling:
                troops.Clear();
                foreach (Player role in world.Roles.Where(static role => role.Traveller is not null && role.Guild.Length > 0).ToArray())
                    world.At(world.Now.AddSeconds(Random.Shared.Next(10, 120)), () => SignUp(role, 0));
                break;
            case Stage.Fighting:
                kind!.Begin(world);
                foreach (Player fighter in troops.Values.SelectMany(static troop => troop.Members).Where(static one => one.Value.Group != NoGroup && one.Key.Traveller is null).Select(static one => one.Key).ToArray())
                    world.Every(untilCarried, () => Bring(fighter));
                break;
        }
        if (next != Stage.None)
            world.At(ends, () =>
            {
                if (stage == next && ends == end)
                    Turn(world, next == Stage.Fighting ? Stage.None : next + 1);
            });
        foreach (Player player in world.Players)
            TellStage(player);
    }

    /// <summary>The field for the guilds that have anybody in a group.</summary>
    private IEnumerable<Battle> Open(GameWorld world)
    {
        string[] guilds = [.. troops.Where(static troop => troop.Value.Members.Values.Any(static one => one.Group != NoGroup)).Select(static troop => troop.Key)];
        return [new GreatFight(world, world.Open(world.Constant("CrossGuildSceneID"))!, guilds, () =>
        {
            if (stage == Stage.Fighting)
                Turn(world, Stage.None);
        })];
    }

    /// <summary>Whoever is busy or away at that moment follows as soon as he can.</summary>
    /// <returns>Whether to try again.</returns>
    private bool Bring(Player fighter)
    {
        if (stage != Stage.Fighting || !kind!.GoesOn || !TroopOf(fighter).Members.TryGetValue(fighter, out (int Group, bool Helps) place))
            return false;
        if (!fighter.IsPlayed || !Transfers.CanLeave(fighter))
            return true;
        kind.Join(fighter);
        if (fighter.Home?.Run is not GreatFight)
            return false;
        if (place.Helps)
            OwnOf(fighter).Helps++;
        else
            OwnOf(fighter).Fights++;
        return false;
    }

    /// <summary>He fights for his guild only as long as he belongs to it.</summary>
    private void Forget(Player former)
    {
        foreach ((string guild, Troop troop) in troops.Where(troop => troop.Key != former.Guild))
            if (troop.Members.Remove(former, out (int Group, bool Helps) place))
                foreach (Player member in former.World.Players.Where(one => one.Guild == guild))
                    Send(member, GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, new WideStr(former.Name), place.Group);
    }

    /// <summary>Others may sort the groups again.</summary>
    private void Unlock(Player holder)
    {
        foreach ((string guild, Troop troop) in troops.Where(troop => troop.Value.Lock == holder))
        {
            troop.Lock = null;
            foreach (Player member in holder.World.Players.Where(one => one.Guild == guild))
                Send(member, GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, 0);
        }
    }

    private void TellStage(Player player)
    {
        if (player.Guild.Length > 0)
            Send(player, GVGActivityS2CMessage.GVGA_S2C_GAME_STATE, stage, Left(player.World));
    }

    private int Left(GameWorld world) => stage == Stage.None ? 0 : (int)Math.Max(0, (ends - world.Now).TotalSeconds);

    /// <summary>The group in which a guild is by its score; 0 before its first fight.</summary>
    private static int RankOf(GameWorld world, string guild)
    {
        Dictionary<string, Standing> all = world.Notes<Records>().Guilds;
        return all.TryGetValue(guild, out Standing? own)
            ? world.Tables.Get<GVGGuildRankConfigData>().GetGuildRankConfigByNum(1 + all.Values.Count(other => other.Score > own.Score))?.ID ?? 0 : 0;
    }

    private void TellMain(Player player)
    {
        Standing guild = player.World.Notes<Records>().Guilds.GetValueOrDefault(player.Guild) ?? new();
        player.Set(ObjPropDefine.PropGVGGuildRank, RankOf(player.World, player.Guild));
        Send(player, GVGActivityS2CMessage.GVGA_S2C_MAIN_INFO_REPLY, stage, Left(player.World), guild.Wins + guild.Losses + guild.Draws, guild.Wins, guild.Losses, guild.Draws, guild.Score,
            FightsLeft(player), HelpsLeft(player), OwnOf(player).Score);
    }

    private void TellGroups(Player player)
    {
        Troop troop = TroopOf(player);
        var placed = troop.Members.ToLookup(static one => one.Value.Group != NoGroup);
        Send(player, GVGActivityS2CMessage.GVGA_S2C_SIGNUP_INFO_REPLY,
            [new WideStr(troop.Lock?.Name ?? ""), troop.Open, placed[true].Count(), .. placed[true].SelectMany(static one => (object[])[new WideStr(one.Key.Name), one.Value.Group, KindOf(one.Value.Helps), .. Describe(one.Key)]),
                placed[false].Count(), .. placed[false].SelectMany(static one => (object[])[new WideStr(one.Key.Name), KindOf(one.Value.Helps), .. Describe(one.Key)])]);
    }

    private static int KindOf(bool helps) => helps ? 2 : 1;

    private void SignUp(Player player, int group)
    {
        Troop troop = TroopOf(player);
        if (player.Traveller is not null)
            group = Enumerable.Range(0, troop.Open).FirstOrDefault(one => HasRoom(player, troop, one), NoGroup);
        if (stage != Stage.Enrolling || player.Level < player.World.Constant("GCFPlayerLevelLim") || FightsLeft(player) == 0 || troop.Members.ContainsKey(player) || !HasRoom(player, troop, group))
            return;
        troop.Members[player] = (group, false);
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_SNYC_SIGH_UP, [new WideStr(player.Name), group, .. Describe(player)]);
        if (group == troop.Open - 1 && !HasRoom(player, troop, group) && troop.Open < player.World.Constant("GCFMaxGroupNum"))
            SendAll(player, GVGActivityS2CMessage.GVGA_S2C_OPEN_NEW_GROUP, ++troop.Open);
    }

    private static bool HasRoom(Player player, Troop troop, int group) => group >= 0 && group < troop.Open && troop.SizeOf(group) < player.World.Constant("GCFGroupPlayerNum");

    private void Withdraw(Player player)
    {
        if (stage == Stage.Enrolling && TroopOf(player).Members.Remove(player, out var place))
            SendAll(player, GVGActivityS2CMessage.GVGA_S2C_EXIT_REPLY, new WideStr(player.Name), place.Group);
    }

    private void LockOrder(Player player, bool locks)
    {
        Troop troop = TroopOf(player);
        if (stage != Stage.Allocating || !Sorts(player) || (troop.Lock is { } holder && holder != player))
            return;
        troop.Lock = locks ? player : null;
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_IS_LOCK_ADJUST, locks ? [1, new WideStr(player.Name)] : [0]);
    }

    private void Move(Player officer, string name, int group)
    {
        Troop troop = TroopOf(officer);
        Player? member = troop.Members.Keys.FirstOrDefault(one => one.Name == name);
        if (stage != Stage.Allocating || troop.Lock != officer || !Sorts(officer) || member is null || (group != NoGroup && !HasRoom(officer, troop, group)))
            return;
        (int from, bool helps) = troop.Members[member];
        if (from == group)
            return;
        troop.Members[member] = (group, helps);
        SendAll(officer, GVGActivityS2CMessage.GVGA_S2C_SNYC_ADJUST, new WideStr(name), from, group);
    }

    private IEnumerable<Player> Candidates(Player officer) => officer.World.Roles.Where(one => one.Guild == officer.Guild && (one.IsPlayed || one.Traveller is not null)
        && one.Level >= officer.World.Constant("GCFPlayerLevelLim") && FightsLeft(one) + HelpsLeft(one) > 0 && !TroopOf(officer).Members.ContainsKey(one));

    private void TellCandidates(Player officer)
    {
        Player[] all = stage == Stage.Allocating && Sorts(officer) ? [.. Candidates(officer)] : [];
        Send(officer, GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, [GVGActivityS2CMessage.GVGA_S2C_CALL_LIST_REPLY, all.Length,
            .. all.SelectMany(static one => (object[])[new WideStr(one.Name), FightsLeft(one), HelpsLeft(one), one.Sex, one.Job, one.Level, PostOf(one), one.Power])]);
    }

    private void Call(Player officer, Request request)
    {
        if (stage != Stage.Allocating || !Sorts(officer))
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
        if (!accepts || troop.Members.ContainsKey(player))
            return;
        if (!isCalled || stage != Stage.Allocating || FightsLeft(player) + HelpsLeft(player) == 0)
        {
            Send(player, GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT, 0);
            return;
        }
        int group = Enumerable.Range(0, troop.Open).FirstOrDefault(one => HasRoom(player, troop, one), NoGroup);
        bool helps = FightsLeft(player) == 0;
        troop.Members[player] = (group, helps);
        SendAll(player, GVGActivityS2CMessage.GVGA_S2C_CALL_RESULT, [1, 0, 0, new WideStr(player.Name), group, KindOf(helps), .. Describe(player)]);
    }
}
