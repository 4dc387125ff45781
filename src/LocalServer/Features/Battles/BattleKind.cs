using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>How a battle stands, for those who could join it.</summary>
/// <param name="Number">How many of its kind there have been: by this clients know it.</param>
/// <param name="Left">Until the fight begins, or ends.</param>
/// <param name="IsNew">It has just been opened.</param>
internal readonly record struct BattleNews(int Number, BattleState Phase, TimeSpan Left, bool IsNew);

/// <summary>
/// A kind of battle, for everybody who is strong enough. All hear of it, also those who come later, and can join until it is over. When
/// guilds fight for several cities at the same time, each player hears of one battle: his guild's own, or else the last one. Who registers
/// a kind gets the console's commands with it.
/// </summary>
internal sealed class BattleKind
{
    /// <summary>It still belongs to an activity's hours, but no battle begins in it.</summary>
    private static readonly TimeSpan s_lastSecond = TimeSpan.FromSeconds(1);

    private readonly ActivityKind _activity;
    private readonly Func<GameWorld, IEnumerable<Battle>> _open;
    private readonly Action<Player, BattleNews> _tell;
    private Battle[] _latest = [];
    private int _opened;

    /// <summary>When another one begins, if that is known.</summary>
    private DateTimeOffset? _next;

    /// <param name="name">For the console: "battle border".</param>
    /// <param name="activity">Its row in the table of activities says from which level on one may fight; without a
    /// row everybody may.</param>
    /// <param name="open">Makes the next one, or several that go on side by side.</param>
    /// <param name="tell">Tells a player how it stands, in the words of this battle.</param>
    public BattleKind(FeatureTable features, string name, ActivityKind activity,
        Func<GameWorld, IEnumerable<Battle>> open, Action<Player, BattleNews> tell)
    {
        (_activity, _open, _tell) = (activity, open, tell);
        features.Battles.Add(name, this);

        // Clients forget it with each scene.
        features.OnReady(player => Tell(player, isNew: false));
        foreach (string news in (string[])[ObjPropDefine.PropLevel, ObjPropDefine.PropGuildName])
            features.OnChange(news, player => Tell(player, isNew: false));
    }

    /// <summary>Set for one whose time clients count by the calendar: the console moves the clock on to its hours.</summary>
    public ActivityKind? Hours { get; init; }

    /// <summary>Whether any goes on.</summary>
    public bool GoesOn => Array.Exists(_latest, static battle => !battle.IsOver);

    /// <summary>The one in which a player has a place; null between two.</summary>
    public Battle? Of(Player player) => Latest(player) is { IsOver: false } battle ? battle : null;

    /// <summary>Lets the next one begin, unless one goes on.</summary>
    public void Begin(GameWorld world)
    {
        if (GoesOn)
            return;
        _latest = [.. _open(world)];
        _opened += _latest.Length;
        foreach (Battle battle in _latest)
        {
            battle.Turned = () => TellAll(world, battle, isNew: false);
            battle.Door = (player, side) =>
            {
                if (Latest(player) == battle)
                    Join(player, side);
                else
                    Notices.Tell(player, "battle_guild");
            };
            TellAll(world, battle, isNew: true);
        }
    }

    /// <summary>Lets them begin again and again, at equal parts of the hour.</summary>
    /// <param name="during">As long as that activity has its hours; null for ever.</param>
    public void Repeat(GameWorld world, TimeSpan pause, ActivityKind? during = null)
    {
        TimeSpan wait = pause - TimeSpan.FromTicks(world.Now.Ticks % pause.Ticks);
        _next = during is { } activity && Shared.Hours.Left(world, activity) <= wait + s_lastSecond ? null : world.Now + wait;
        if (_next is { } time)
        {
            world.At(time, () =>
            {
                Repeat(world, pause, during);
                Begin(world);
            });
        }
    }

    /// <summary>Fills the hours of an activity: whoever comes late, or fights for two cities, finds another battle.</summary>
    public void Fill(FeatureTable features, ActivityKind hours) => features.OnOpens(hours, world =>
    {
        Begin(world);
        Repeat(world, TimeSpan.FromMinutes(15), hours);
    }, static _ => { });

    /// <summary>Brings in whoever asks for the one that he has heard of. The next one is another matter.</summary>
    public void Accept(Player player, int number)
    {
        if (Latest(player) is { } battle && number == NumberOf(battle))
            Join(player);
        else
            TellNext(player);
    }

    /// <summary>There is none for him now; who is too weak needn't wait for the next one.</summary>
    public void TellNext(Player player)
    {
        if (!Admits(player))
            return;
        if (_next is { } time)
            Notices.Tell(player, "battle_next", $"{time:HH:mm}");
        else
            Notices.Tell(player, "battle_over");
    }

    /// <summary>Brings in whoever asks for it, if he may.</summary>
    /// <param name="side">0 for the weaker one.</param>
    public void Join(Player player, int side = 0, bool isFetched = false)
    {
        if (Of(player) is not { } battle)
            TellNext(player);
        else if (!Admits(player))
            return;
        else if (battle.SideFor(player) is var own && own < 0)
            Notices.Tell(player, "battle_guild");
        else if (isFetched || Transfers.MayJoin(player, battle.Scene))
            battle.Join(player, side > 0 ? side : own);
    }

    /// <summary>Whether somebody is strong enough; if not, he is told so.</summary>
    public bool Admits(Player player)
    {
        int least = Days.LevelFor(player.World, _activity);
        if (player.Level < least)
            Notices.Tell(player, "battle_level", least);
        return player.Level >= least;
    }

    /// <summary>Leads somebody home who has had enough, or whose battle is over.</summary>
    public static void Leave(Player player)
    {
        if (player.Scene?.Run is Battle)
            player.GoBack();
    }

    /// <summary>What rows of the table "BattleReward" give together. An empty id gives nothing.</summary>
    public static string AwardsOf(GameWorld world, params string[] rewards) =>
        string.Join(',', rewards.Select(world.Tables.Get<BattleRewardData>().Find)
            .OfType<Reward>().SelectMany(static row => (string[])[row.Capitals, row.Items]).Where(static part => part.Length > 0));

    /// <summary>
    /// Gives a fighter what a battle has brought him, with a letter if he has left it. Says whether he is still there to hear of it.
    /// </summary>
    public static bool Pay(Player player, Battle battle, ActivityKind activity, string awards)
    {
        Days.Done(player, activity);
        if (player.Scene != battle.Scene)
        {
            Letters.Send(player, "letter_battle", awards: awards);
            return false;
        }
        Awards.Give(player, awards, "letter_battle");
        return true;
    }

    private Battle? Latest(Player player) => Array.Find(_latest, battle => battle.IsOwnOf(player)) ?? _latest.LastOrDefault();

    private int NumberOf(Battle battle) => _opened - _latest.Length + 1 + Array.IndexOf(_latest, battle);

    private void TellAll(GameWorld world, Battle battle, bool isNew)
    {
        foreach (Player player in world.Players.Where(player => Latest(player) == battle))
            Tell(player, isNew);
    }

    private void Tell(Player player, bool isNew)
    {
        if (Latest(player) is { } battle && player.Level >= Days.LevelFor(player.World, _activity)
            && (!battle.IsOver || battle.Phase == BattleState.BATTLE_STATE_END))
            _tell(player, new(NumberOf(battle), battle.Phase, battle.TimeLeft, isNew));
    }
}

/// <summary>Gates that are shut hold everybody back.</summary>
internal sealed class BattleGates : IFeature
{
    public void Register(FeatureTable features) => features.OnMoved(static player => (player.Scene?.Run as Battle)?.HoldBack(player));
}

/// <summary>Opens battles at any hour, and moves them on.</summary>
internal sealed class BattleConsole : IFeature
{
    public void Register(FeatureTable features) => features.OnCommand(
        "battle", "battle border     brings him into a battle of that kind; then: battle next, battle score, battle more 10, battle end 1",
        (player, words) => Execute(features, player, words));

    private static string Execute(FeatureTable features, Player player, string[] words)
    {
        if (words is [var name, ..] && features.Battles.TryGetValue(name, out BattleKind? kind))
        {
            if (kind.Hours is { } hours && !kind.GoesOn)
                Hours.MoveToNext(player.World, hours);
            kind.Begin(player.World);
            Battle opened = kind.Of(player)!;
            int side = words is [_, var number] ? int.Parse(number, CultureInfo.InvariantCulture) : opened.SideFor(player);
            if (side < 0)
                return $"{player.Name} needs a guild that fights there.";
            opened.Join(player, side);
            return $"{player.Name} fights for side {player.Get(ObjPropDefine.PropCamp, 0)}.";
        }

        Battle? battle = player.Scene?.Run as Battle
            ?? features.Battles.Values.Select(kind => kind.Of(player)).LastOrDefault(static one => one is not null);
        switch (words)
        {
            case ["next" or "score" or "end", ..] when battle is null:
                return "There is no battle.";
            case ["next"]:
                battle!.Next();
                return $"{battle.Phase}";
            case ["score"]:
                return string.Join('\n', battle!.Ranks.Select(
                    static one => $"side {one.Side}: {one.Fighter.Name} {one.Points} points, {one.Kills} kills, {one.Deaths} deaths"));
            case ["more", var soldiers]:
                battle?.Reinforce?.Invoke(int.Parse(soldiers, CultureInfo.InvariantCulture));
                return $"{soldiers} more on each side.";
            case ["end", var side]:
                battle!.Win(int.Parse(side, CultureInfo.InvariantCulture));
                return $"Side {side} has won.";
            default:
                return $"There are: {string.Join(", ", features.Battles.Keys)}.";
        }
    }
}
