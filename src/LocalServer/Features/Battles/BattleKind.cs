using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>What players are told about a battle, even if they don't take part.</summary>
/// <param name="Number">Counts the battles of this kind, so that <see cref="BattleKind.Accept"/> recognises an old invitation.</param>
/// <param name="Left">Until the fight begins, or ends.</param>
/// <param name="IsNew">It has just been opened.</param>
internal readonly record struct BattleNews(int Number, BattleState Phase, TimeSpan Left, bool IsNew);

/// <summary>
/// A kind of battle. Opens the battles, sends news of them to players who have the minimum level, and lets players join. When guilds fight
/// for several cities at the same time, each player gets the news of one battle: that of the player's own guild, or else the last one. Each
/// kind can be opened from the console.
/// </summary>
internal sealed class BattleKind
{
    /// <summary>No battle starts this shortly before the end of an activity's hours.</summary>
    private static readonly TimeSpan s_lastSecond = TimeSpan.FromSeconds(1);

    private readonly ActivityKind _activity;
    private readonly Func<GameWorld, IEnumerable<Battle>> _open;
    private readonly Action<Player, BattleNews> _sendNews;
    private Battle[] _latest = [];
    private int _openedCount;

    /// <summary>Null unless <see cref="Repeat"/> has planned another battle.</summary>
    private DateTimeOffset? _nextStart;

    /// <param name="name">For the console: "battle border".</param>
    /// <param name="activity">Its row in the table of activities gives the minimum level of the fighters. Without a row there is
    /// none.</param>
    /// <param name="open">Makes the next battle, or several at the same time.</param>
    /// <param name="tell">Sends the news to a player in this kind's own message.</param>
    public BattleKind(FeatureTable features, string name, ActivityKind activity,
        Func<GameWorld, IEnumerable<Battle>> open, Action<Player, BattleNews> tell)
    {
        (_activity, _open, _sendNews) = (activity, open, tell);
        features.Battles.Add(name, this);

        // Clients forget the news when they load a scene.
        features.OnSceneLoaded(player => Tell(player, isNew: false));
        foreach (string property in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropGuildName])
            features.OnChanged(property, player => Tell(player, isNew: false));
    }

    /// <summary>
    /// Set if clients only expect the battle at these hours. Then the console moves the clock to them before it opens the battle.
    /// </summary>
    public ActivityKind? Hours { get; init; }

    public bool IsRunning => Array.Exists(_latest, static battle => !battle.IsOver);

    /// <summary>The running battle that concerns a player, or null.</summary>
    public Battle? Of(Player player) => Latest(player) is { IsOver: false } battle ? battle : null;

    /// <summary>Opens the next battle, or several at the same time, unless one is still running.</summary>
    public void Begin(GameWorld world)
    {
        if (IsRunning)
            return;
        _latest = [.. _open(world)];
        _openedCount += _latest.Length;
        foreach (Battle battle in _latest)
        {
            battle.PhaseChanged = () => TellAll(world, battle, isNew: false);
            battle.AdmitFollower = (player, side) =>
            {
                if (Latest(player) == battle)
                    Join(player, side);
                else
                    Notices.Show(player, "battle_guild");
            };
            TellAll(world, battle, isNew: true);
        }
    }

    /// <summary>
    /// Opens battles at regular times: with an interval of 15 minutes, at the full hour and 15, 30 and 45 minutes past it.
    /// </summary>
    /// <param name="during">Ends with the hours of this activity; null for never.</param>
    public void Repeat(GameWorld world, TimeSpan interval, ActivityKind? during = null)
    {
        TimeSpan wait = interval - TimeSpan.FromTicks(world.Now.Ticks % interval.Ticks);
        _nextStart = during is { } activity && Shared.ActivityHours.RemainingTime(world, activity) <= wait + s_lastSecond ? null
            : world.Now + wait;
        if (_nextStart is { } time)
        {
            world.At(time, () =>
            {
                Repeat(world, interval, during);
                Begin(world);
            });
        }
    }

    /// <summary>Opens one battle after the other during an activity's hours, for latecomers and for guilds with several wars.</summary>
    public void Fill(FeatureTable features, ActivityKind hours) => features.OnActivityHours(hours, world =>
    {
        Begin(world);
        Repeat(world, TimeSpan.FromMinutes(15), hours);
    }, static _ => { });

    /// <summary>Accepts the invitation to a battle, unless that battle is over.</summary>
    public void Accept(Player player, int number)
    {
        if (Latest(player) is { } battle && number == NumberOf(battle))
            Join(player);
        else
            TellNext(player);
    }

    /// <summary>Tells a player when the next battle starts, that the last one is over, or that the player's level is too low.</summary>
    public void TellNext(Player player)
    {
        if (!Admits(player))
            return;
        if (_nextStart is { } time)
            Notices.Show(player, "battle_next", $"{time:HH:mm}");
        else
            Notices.Show(player, "battle_over");
    }

    /// <summary>Brings a player into the running battle, if the rules allow it.</summary>
    /// <param name="side">0 for the side that the battle chooses.</param>
    public void Join(Player player, int side = 0, bool isFetched = false)
    {
        if (Of(player) is not { } battle)
            TellNext(player);
        else if (!Admits(player))
            return;
        else if (battle.SideFor(player) is var ownSide && ownSide < 0)
            Notices.Show(player, "battle_guild");
        else if (isFetched || Transfers.MayJoin(player, battle.Scene))
            battle.Join(player, side > 0 ? side : ownSide);
    }

    /// <summary>Whether a player has the level for it. Tells the player if not.</summary>
    public bool Admits(Player player)
    {
        int minLevel = DailyProgress.RequiredLevel(player.World, _activity);
        if (player.Level < minLevel)
            Notices.Show(player, "battle_level", minLevel);
        return player.Level >= minLevel;
    }

    public static void Leave(Player player)
    {
        if (player.Scene?.Run is Battle)
            player.ReturnFromRun();
    }

    /// <summary>The awards of some rows of the table "BattleReward". An empty id stands for no row.</summary>
    public static string AwardsOf(GameWorld world, params string[] awards) =>
        string.Join(',', awards.Select(world.Tables.Get<BattleRewardData>().Find)
            .OfType<Reward>().SelectMany(static row => (string[])[row.Capitals, row.Items]).Where(static part => part.Length > 0));

    /// <summary>Gives a fighter the awards of a battle, by letter if the player is no longer there.</summary>
    /// <returns>Whether the player is still there to see the result.</returns>
    public static bool Pay(Player player, Battle battle, ActivityKind activity, string awards)
    {
        DailyProgress.CountActivity(player, activity);
        if (player.Scene != battle.Scene)
        {
            Letters.Send(player, "letter_battle", awards: awards);
            return false;
        }
        Awards.Give(player, awards, "letter_battle");
        return true;
    }

    private Battle? Latest(Player player) => Array.Find(_latest, battle => battle.IsForGuildOf(player)) ?? _latest.LastOrDefault();

    private int NumberOf(Battle battle) => _openedCount - _latest.Length + 1 + Array.IndexOf(_latest, battle);

    private void TellAll(GameWorld world, Battle battle, bool isNew)
    {
        foreach (Player player in world.Players.Where(player => Latest(player) == battle))
            Tell(player, isNew);
    }

    private void Tell(Player player, bool isNew)
    {
        if (Latest(player) is { } battle && player.Level >= DailyProgress.RequiredLevel(player.World, _activity)
            && (!battle.IsOver || battle.Phase == BattleState.BATTLE_STATE_END))
            _sendNews(player, new(NumberOf(battle), battle.Phase, battle.RemainingTime, isNew));
    }
}

/// <summary>Keeps players behind gates that are shut.</summary>
internal sealed class BattleGates : IFeature
{
    public void Register(FeatureTable features) => features.OnMoved(static player =>
        (player.Scene?.Run as Battle)?.KeepBehindGates(player));
}

/// <summary>Console commands that open battles and change their state.</summary>
internal sealed class BattleConsole : IFeature
{
    public void Register(FeatureTable features) => features.OnCommand(
        "battle", "battle border     brings the player into such a battle; then: battle next, battle score, battle more 10, battle end 1",
        (player, words) => Execute(features, player, words));

    private static string Execute(FeatureTable features, Player player, string[] words)
    {
        if (words is [var name, ..] && features.Battles.TryGetValue(name, out BattleKind? kind))
        {
            if (kind.Hours is { } hours && !kind.IsRunning)
                ActivityHours.AdvanceToNext(player.World, hours);
            kind.Begin(player.World);
            Battle opened = kind.Of(player)!;
            int side = words is [_, var number] ? int.Parse(number, CultureInfo.InvariantCulture) : opened.SideFor(player);
            if (side < 0)
                return $"{player.Name} needs a guild that fights there.";
            opened.Join(player, side);
            return $"{player.Name} fights for side {player.Get(ObjPropDefine.PropCamp, 0)}.";
        }

        Battle? battle = player.Scene?.Run as Battle
            ?? features.Battles.Values.Select(kind => kind.Of(player)).LastOrDefault(static battle => battle is not null);
        switch (words)
        {
            case ["next" or "score" or "more" or "end", ..] when battle is null:
                return "There is no battle.";
            case ["next"]:
                battle!.StartNextPhase();
                return $"{battle.Phase}";
            case ["score"]:
                return string.Join('\n', battle!.Ranking.Select(
                    static row => $"side {row.Side}: {row.Player.Name} {row.Points} points, {row.Kills} kills, {row.Deaths} deaths"));
            case ["more", var soldiers]:
                battle!.Reinforce?.Invoke(int.Parse(soldiers, CultureInfo.InvariantCulture));
                return $"{soldiers} more on each side.";
            case ["end", var side]:
                battle!.Win(int.Parse(side, CultureInfo.InvariantCulture));
                return $"Side {side} has won.";
            default:
                return $"There are: {string.Join(", ", features.Battles.Keys)}.";
        }
    }
}
