using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// A player fights his way through a dungeon, stage after stage. In those of the day, each stage brings its part; in the others
/// only the last one counts.
/// </summary>
internal sealed class DungeonRun(Player player, SecretItemTpl row, DungeonRule rule, Scene scene)
    : Run(player.World, scene, TimeSpan.FromSeconds(row.LimitTime))
{
    private const int Won = 1;
    private const int Shown = 1;
    private const int StarsAtBest = 3;
    private const float Reached = 8;

    private static readonly TimeSpan s_lastBlow = TimeSpan.FromSeconds(3);
    private static readonly TimeSpan s_gathering = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan s_longestFilm = TimeSpan.FromSeconds(30);

    private readonly DateTimeOffset _began = player.World.Now;
    private Ward? _ward;
    private DateTimeOffset _stageEnds;
    private Action? _tellResult;
    private int _stagesInTime;
    private int _falls;
    private int _films;
    private bool _hasPaid;

    public SecretItemTpl Row => row;

    private bool IsDaily => Dungeons.IsDaily(row);

    private int StageSecondsLeft => (int)Math.Max(0, (_stageEnds - Now).TotalSeconds);

    /// <summary>Its stars are for one alone.</summary>
    protected internal override void Follow(Player follower, Player leader)
    {
    }

    /// <summary>The monsters leave him alone while he watches.</summary>
    public void ShowFilm(TimeSpan length)
    {
        // A client could ask for peace without end.
        if (_films++ > rule.Stages.Length * 2)
            return;
        int film = _films;
        player.WatchesFilm = true;
        World.After(length < s_longestFilm ? length : s_longestFilm, () =>
        {
            if (film == _films)
                EndFilm();
        });
    }

    public void EndFilm() => player.WatchesFilm = false;

    /// <summary>Doesn't wait for the result, or gives up.</summary>
    public void Hurry()
    {
        End(isWon: false);
        _tellResult?.Invoke();
    }

    protected override void OnEnter(Player player)
    {
        // The run before this one ends only now.
        player.Set(ObjPropDefine.PropAction, Stage + 1);
        player.Record(DataViewRecordNameDefine.SecretDailyDropRecordData).Clear();
    }

    protected internal override void OnReady(Player player)
    {
        if (!_hasPaid)
            Dungeons.TakeTurn(player, row);
        _hasPaid = true;
        if (!IsOver)
            TellTime();
    }

    protected internal override void OnLeave(Player player)
    {
        player.Set(ObjPropDefine.PropAction, 0);
        player.WatchesFilm = false;
    }

    protected override void OnStage(int stage)
    {
        if (stage > 0 && (rule.StageTime == 0 || StageSecondsLeft > 0))
            _stagesInTime++;
        if (stage > 0 && IsDaily)
            ShowDrops();
        player.Set(ObjPropDefine.PropAction, stage + 1);
        if (stage >= rule.Stages.Length)
            return;
        _stageEnds = Now.AddSeconds(rule.StageTime);
        foreach (Pack pack in rule.Stages[stage])
            Appear(pack);
        if (rule.Ward.Length > 0)
            Lead(PlaceOf(rule.Stages[stage][0].At));
        TellStage();
    }

    protected override void OnBeat()
    {
        if (rule.Goal.Length == 0 || player.Scene != Scene || player.IsDead)
            return;
        if (Scene.Bodies.OfType<Monster>().Any(static watch => watch.IsDead || watch.Get(ObjPropDefine.PropFightState, 0) != 0))
            BeginAnew();
        else if (player.Place.DistanceTo(World.PlaceOf(rule.Goal)) < Reached)
            End(isWon: true);
    }

    protected override void OnFall(Fighter who, Fighter? by)
    {
        if (who == player)
            _falls++;
        else if (who == _ward)
            End(isWon: false);
    }

    protected override void OnEnd(bool isWon)
    {
        foreach (Body left in Scene.Bodies.Where(static body => body is Monster { IsDead: false } or Ward).ToArray())
            Scene.Remove(left);
        if (!_hasPaid)
            return;

        // Whose connection was lost hasn't had his turn.
        bool counts = isWon || player.IsPlayed;
        Dungeons.EndTurn(player, row, counts);
        if (!counts)
            return;

        object[] result = IsDaily ? EndDaily() : EndChapter(isWon);
        bool isTold = false;
        _tellResult = () =>
        {
            if (!isTold && player.Scene == Scene)
                Tell(SecretSecondMsg.SECRET_SCENE_SCORE_INFO, result);
            isTold = true;
        };
        bool gathers = isWon && IsDaily;
        if (gathers)
            Tell(SecretSecondMsg.SECRET_SCENE_COUNT_DOWN, Won, (int)s_gathering.TotalSeconds);
        World.After(gathers ? s_gathering : isWon ? s_lastBlow : TimeSpan.Zero, () => _tellResult());
    }

    private object[] EndDaily()
    {
        string earned = Dungeons.Multiply(row.dropItems, _stagesInTime, rule.Stages.Length);
        Experience(_stagesInTime);
        Awards.Give(player, earned, "letter_award");
        Days.Done(player, Dungeons.Trials);
        var (money, things) = Awards.Sort(earned);
        return World.Tables.Get<SceneClientData>().Find(row.SceneID)?.script == Dungeons.MoneyScript
            ? [Won, (long)money.GetValueOrDefault(Dungeons.Copper), Parcel(things)]
            : [Won, 0, Parcel(earned)];
    }

    private object[] EndChapter(bool isWon)
    {
        string earned = isWon ? row.dropItems : "";
        int stars = isWon ? CountStars() : 0;
        long exp = isWon ? Experience(rule.Stages.Length) : 0;
        if (isWon)
        {
            Awards.Give(player, earned, "letter_award");
            Dungeons.Pass(player, row, stars);
        }
        var (money, things) = Awards.Sort(earned);
        return [isWon ? Won : 0, stars, 0, 0, 0, 0, 0, 0, (long)money.GetValueOrDefault(Dungeons.Copper), exp, 0, Parcel(things)];
    }

    /// <summary>One for the time, one for health, one for him who never fell. Whoever comes through has at least one.</summary>
    private int CountStars()
    {
        bool isFast = (Now - _began).TotalSeconds <= row.StarTime, isWell = player.HP >= player.MaxHP * row.StarHp;
        return Math.Clamp((isFast ? 1 : 0) + (isWell ? 1 : 0) + (_falls == 0 ? 1 : 0), 1, StarsAtBest);
    }

    private long Experience(int stages)
    {
        long exp = (long)rule.Exp * row.MinLevel * stages / rule.Stages.Length;
        Fights.Experience.Gain(player, exp);
        return exp;
    }

    private void ShowDrops()
    {
        Record drops = player.Record(DataViewRecordNameDefine.SecretDailyDropRecordData);
        foreach ((string item, int count) in TemplateUtilTools.FormatKeyNumber(
            Dungeons.Multiply(row.dropItems, _stagesInTime, rule.Stages.Length), [','], [':']))
            drops.Put(item, count);
    }

    /// <summary>The watch has seen the player, or he has struck one of them.</summary>
    private void BeginAnew()
    {
        foreach (Monster watch in Scene.Bodies.OfType<Monster>().ToArray())
            Scene.Remove(watch);
        Array.ForEach(rule.Stages[Stage], Appear);
        player.Stand(Scene.Start);
        Notices.Tell(player, "dungeon_seen");
    }

    private void Appear(Pack pack)
    {
        foreach ((Place place, Place? to) in pack.Ways())
        {
            Place at = place.Towards(Scene.Start);

            // Whoever has to get somewhere doesn't win by beating those on his way.
            if ((rule.Goal.Length > 0 ? World.Summon(pack.Config, Scene, at, to) : Summon(pack.Config, at, to)) is Monster monster)
                Grow(monster, row.MinLevel);
        }
    }

    private void Lead(Place goal)
    {
        if (_ward is null)
        {
            _ward = new Ward(player, rule.Ward, rule.WardHealth * FoesFor(row.MinLevel));

            // Beside whom he is with: before him, nobody would see him.
            Place start = Scene.Start.Ahead(3);
            _ward.SetOut(Scene, start with { X = start.X + 2.5f });
        }
        _ward.Goal = goal;
    }

    private void TellTime()
    {
        Tell(SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY, Shown, SecondsLeft);
        TellStage();
    }

    private void TellStage()
    {
        // Whoever only has to get somewhere waits for no waves.
        Tell(SecretSecondMsg.SECRET_SCENE_LIFE_STEP_TIMES, rule.Goal.Length > 0 ? 0 : rule.Stages.Length - Stage);
        if (rule.StageTime > 0)
            Tell(SecretSecondMsg.SECRET_SCENE_STEP_LIFE_TIME, StageSecondsLeft * 1000);
    }

    private void Tell(SecretSecondMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, [about, .. values]);

    /// <summary>As results list what they have brought.</summary>
    private static string Parcel(string awards) => awards.Replace(':', '|').Replace(',', '&');

    private static Place PlaceOf(float[] point) => new(point[0], 0, point[1], 0);
}
