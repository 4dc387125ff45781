/*
 * Keeps a row of NPC figures in one town scene in step with two kinds of prisoners: captives drawn
 * at random from roles with a Traveller, and other roles whose term in JailTerms still runs.
 * ChoosePrisoners replaces the captives in the world's notes. Shown merges both kinds anew at each
 * call, so the figures, the client's list and the choice of a target follow the same rule.
 * UpdateFigures runs once a second and changes only what differs, so a plea just moves an end time
 * and leaves the figure to the next update.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Prison;

/// <summary>
/// A square in Herongate shows players who are in jail and, for half an hour after the evening's battle at the border, its prisoners.
/// Players of their nation can plead for them, others can insult them, a few times a day.
/// </summary>
public sealed class Prisoners : IFeature
{
    private const string FigureConfig = "nation_prisoner";
    private const string SquarePosition = "pillory";
    private const int TownScene = 12;
    private const int PrisonersPerNation = 2;
    /// <summary>
    /// Limits the roles in Shown and also the slots in the row. UpdateFigures relies on both being
    /// the same number, or it could run out of slots.
    /// </summary>
    private const int MaxShown = 8;
    private const int SecondsPerPlea = 60;
    private const int InsultCopperPerLevel = 20;
    /// <summary>
    /// The distance is measured from the first slot, so Find adds the length of the row to it.
    /// </summary>
    private const float InteractionDistance = 15, Spacing = 2.2f;

    private static readonly TimeSpan s_captivityDuration = TimeSpan.FromMinutes(30);

    private sealed class Captive
    {
        public long Uid { get; set; }
        /// <summary>
        /// The end in seconds since 1970. Each plea moves it closer, and Shown drops the captive
        /// once it is reached.
        /// </summary>
        public long Until { get; set; }
    }

    private sealed class Square
    {
        public List<Captive> Captives { get; } = [];
    }

    /// <summary>The figures on the square, by the <see cref="Player.Uid"/> of the role.</summary>
    private readonly Dictionary<long, Entity> _figures = [];

    public void Register(FeatureTable features)
    {
        features.OnStart(world => world.Every(TimeSpan.FromSeconds(1), () =>
        {
            UpdateFigures(world);
            // True keeps the timer running.
            return true;
        }));
        // Nothing happens in the first callback; the draw belongs to the second, after the battle.
        features.OnActivityHours(ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND, static _ => { }, static world => ChoosePrisoners(world));
        features.OnNewDay(static player =>
        {
            // CountUse compares these two counters with the daily limits, so clearing them gives
            // the player all uses back.
            player.Set(ObjPropDefine.PropPleadNum, 0);
            player.Set(ObjPropDefine.PropInsultNum, 0);
        });
        features.OnCommand("prisoners", "prisoners         chooses new prisoners and shows them in Herongate", static (player, _) =>
        {
            ChoosePrisoners(player.World);
            return "New prisoners are shown in Herongate.";
        });
        On(PrisonerC2SMsg.PRISONER_ARENA_REQUEST_LIST, static (player, _) => SendList(player));
        On(PrisonerC2SMsg.PRISONER_ARENA_PLEAD, (player, request) => Plead(player, request.Text()));
        On(PrisonerC2SMsg.PRISONER_ARENA_INSULT, (player, request) => Insult(player, request.Text()));

        void On(PrisonerC2SMsg subMessage, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_PRISONER, subMessage, handler);
    }

    /// <summary>
    /// Callers change this list in place, which is how a new draw or a plea is stored.
    /// </summary>
    private static List<Captive> Of(GameWorld world) => world.Notes<Square>().Captives;

    /// <summary>When a prisoner is released, in seconds since 1970. For players in jail, this is the end of their time there.</summary>
    private static long EndTimeOf(Player role, GameWorld world) =>
        JailTerms.IsJailed(role) ? JailTerms.EndTimeOf(role) : Of(world).Find(captive => captive.Uid == role.Uid)?.Until ?? 0;

    /// <summary>
    /// Draws up to two roles for each of the nations 1 and 2, and fewer if not enough have the
    /// required level. The captives of the last draw are dropped, even if their time isn't over.
    /// </summary>
    private static void ChoosePrisoners(GameWorld world)
    {
        List<Captive> captives = Of(world);
        captives.Clear();
        foreach (int nation in (ReadOnlySpan<int>)[1, 2])
        {
            Player[] candidates = [.. world.Roles
                .Where(role => role.Traveller is not null && role.Nation == nation && role.Level >= world.Constant("CampLevel"))];
            // Shuffling first makes taking the first two a random choice without repeats.
            Random.Shared.Shuffle(candidates);
            captives.AddRange(candidates.Take(PrisonersPerNation)
                .Select(role => new Captive { Uid = role.Uid, Until = world.UnixTime + (long)s_captivityDuration.TotalSeconds }));
        }
    }

    /// <summary>The roles that are shown: first the prisoners of the battle, then players in jail.</summary>
    private static Player[] Shown(GameWorld world) =>
    [
        .. Of(world).Where(captive => captive.Until > world.UnixTime).Select(captive => world.Role(captive.Uid)).OfType<Player>()
            .Concat(world.Roles.Where(role => role.Traveller is null && JailTerms.EndTimeOf(role) > world.UnixTime)).Take(MaxShown),
    ];

    /// <summary>Adds and removes figures, so that there is one for each role of <see cref="Shown"/>.</summary>
    private void UpdateFigures(GameWorld world)
    {
        Player[] shown = Shown(world);
        // Existing figures must still be removed when nobody is shown any more, so both have to be
        // empty to stop here.
        if (shown.Length == 0 && _figures.Count == 0)
            return;
        Scene town = world.Scene(TownScene)!;
        // Old figures go first, because their slots are needed below. The keys are copied, as the
        // loop removes entries from the dictionary.
        foreach (long uid in _figures.Keys.Except(shown.Select(static role => role.Uid)).ToArray())
        {
            town.Remove(_figures[uid]);
            _figures.Remove(uid);
        }
        foreach (Player role in shown.Where(role => !_figures.ContainsKey(role.Uid)))
        {
            Position first = world.PositionOf(SquarePosition);
            // Takes the first slot without a figure less than 1 away in X. Slots are 2.2 apart, so
            // a figure blocks only its own: with slots 0 and 2 taken, the new one gets slot 1. One
            // is always free, since the figures that remain and the new one together are at most
            // MaxShown.
            int freeSlot = Enumerable.Range(0, MaxShown)
                .First(i => !_figures.Values.Any(figure => MathF.Abs(figure.Position.X - (first.X + (i * Spacing))) < 1));
            Entity figure = MakeFigure(world, role);
            _figures.Add(role.Uid, figure);
            town.Add(figure, first with { X = first.X + (freeSlot * Spacing), Facing = MathF.PI });
        }
    }

    /// <summary>
    /// Copies the role's looks and values once. Later changes of the role don't reach a figure that
    /// already stands there.
    /// </summary>
    private static Entity MakeFigure(GameWorld world, Player role)
    {
        Entity figure = world.CreateEntity(EntityKind.Npc);
        figure.Set(ObjPropDefine.PropName, role.Name);
        figure.Set(ObjPropDefine.PropConfig, FigureConfig);
        figure.Set(ObjPropDefine.PropScript, ObjPropDefine.ScriptBattleNpc);
        foreach (string look in (ReadOnlySpan<string>)[ObjPropDefine.PropResource, ObjPropDefine.PropCloth])
            figure.Set(look, role.Get(look, ""));
        figure.Set(ObjPropDefine.PropWeapon, "");
        figure.Set(ObjPropDefine.PropNation, role.Nation);
        figure.Set(ObjPropDefine.PropLevel, role.Level);
        figure.Set(ObjPropDefine.PropMaxHP, role.MaxHP);
        // The figure has full health, whatever the role's current health is.
        figure.Set(ObjPropDefine.PropHP, role.MaxHP);
        return figure;
    }

    private static void Send(Player player, PrisonerS2CMsg subMessage, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_PRISONER, [subMessage, .. values]);

    private static void SendList(Player player)
    {
        // The player gets only prisoners of the own nation, although others can be insulted.
        Player[] own = [.. Shown(player.World).Where(role => role.Nation == player.Nation)];
        // A flat list: the count, then seven values for each prisoner, the last being the end time
        // in seconds since 1970. The client has to read them in this order.
        Send(player, PrisonerS2CMsg.PRISONER_REV_PRISONER_LIST, [own.Length, .. own.SelectMany(role => (object[])
            [new WideStr(role.Name), role.Career, role.Sex, role.Level, role.Get(ObjPropDefine.PropNationPost, 0),
                Crimes.GuiltOf(role) / 10, EndTimeOf(role, player.World)])]);
    }

    /// <summary>
    /// Finds a shown prisoner by name, or null if the player isn't in the town or is more than 15 +
    /// 8 * 2.2 = 32.6 from the first slot. Prisoners can't choose themselves. The last condition
    /// compares "same nation" with isOwn, so false finds only prisoners of another nation.
    /// </summary>
    private static Player? Find(Player player, string name, bool isOwn) =>
        player.Scene?.Number == TownScene && player.World.PositionOf(SquarePosition).DistanceTo(player.Position)
            <= InteractionDistance + (MaxShown * Spacing)
            ? Shown(player.World).FirstOrDefault(role => role.Name == name && role != player && role.Nation == player.Nation == isOwn)
            : null;

    /// <summary>Counts a use for today. False if the limit is reached.</summary>
    private static bool CountUse(Player player, string property, string limit)
    {
        int done = player.Get(property, 0);
        if (done >= player.World.Constant(limit))
            return false;
        // The use is counted here, so callers must check everything else before.
        player.Set(property, done + 1);
        return true;
    }

    private static void Plead(Player player, string name)
    {
        if (Find(player, name, isOwn: true) is not { } role)
        {
            // The prisoner may have been released in the meantime.
            SendList(player);
            return;
        }
        // Comes after the search, so that a plea for a prisoner who is gone doesn't use up an
        // attempt.
        if (!CountUse(player, ObjPropDefine.PropPleadNum, "PleadNumMax"))
            return;
        // Jail time belongs to JailTerms, which also updates the time shown to the prisoner. The
        // end of a captive is changed directly below.
        if (JailTerms.IsJailed(role))
            JailTerms.Shorten(role, SecondsPerPlea);
        if (Of(player.World).Find(captive => captive.Uid == role.Uid) is { } captive)
            captive.Until -= SecondsPerPlea;
        Send(player, PrisonerS2CMsg.PRISONER_PLEAD_SUC_REV, new WideStr(name), SecondsPerPlea);
    }

    private static void Insult(Player player, string name)
    {
        // The search comes first, so a failed one costs no attempt.
        if (Find(player, name, isOwn: false) is not { } role || !CountUse(player, ObjPropDefine.PropInsultNum, "PleadInsultNumMax"))
            return;
        // At level 30, an insult earns 30 * 20 = 600.
        Purse.Gain(player, player.Level * InsultCopperPerLevel);
        Send(player, PrisonerS2CMsg.PRISONER_INSULT_SUC_REV, new WideStr(role.Name));
    }
}
