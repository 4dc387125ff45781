using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// A player's run through the stages of a dungeon. In a daily dungeon, each stage that is beaten in time gives a part of the award. In
/// others, only the last one counts.
/// </summary>
internal sealed class DungeonRun(Player player, SecretItemTpl row, DungeonRule rule, Scene scene)
    : Run(player.World, scene, TimeSpan.FromSeconds(row.LimitTime))
{
    private const int Won = 1;
    private const int ShowsTime = 1;
    private const int MaxStars = 3;
    private const float GoalDistance = 8;

    private static readonly TimeSpan s_resultDelay = TimeSpan.FromSeconds(3);
    private static readonly TimeSpan s_lootTime = TimeSpan.FromSeconds(10);
    private static readonly TimeSpan s_maxCutsceneDuration = TimeSpan.FromSeconds(30);

    private readonly DateTimeOffset _startTime = player.World.Now;
    private EscortedNpc? _ward;
    private DateTimeOffset _stageEndTime;
    private Action? _sendResult;
    private int _stagesInTime;
    private int _deaths;
    private int _cutscenes;
    private bool _hasTakenTurn;

    public SecretItemTpl Row => row;

    private bool IsDaily => Dungeons.IsDaily(row);

    private int RemainingStageSeconds => (int)Math.Max(0, (_stageEndTime - Now).TotalSeconds);

    /// <summary>No other player can join, as the stars are for a single player.</summary>
    protected internal override void JoinMember(Player follower, Player leader)
    {
    }

    /// <summary>Protects the player from monsters during a cutscene, for a limited time.</summary>
    public void StartCutscene(TimeSpan duration)
    {
        // Without this limit, a client could protect its player forever.
        if (_cutscenes > rule.Stages.Length * 2)
            return;
        int number = ++_cutscenes;
        player.WatchesCutscene = true;
        World.After(duration < s_maxCutsceneDuration ? duration : s_maxCutsceneDuration, () =>
        {
            if (number == _cutscenes)
                EndCutscene();
        });
    }

    public void EndCutscene() => player.WatchesCutscene = false;

    /// <summary>Shows the result at once, or gives up a run that isn't over.</summary>
    public void EndNow()
    {
        End(isWon: false);
        _sendResult?.Invoke();
    }

    protected override void OnEnter(Player player)
    {
        // If the player comes from another run, leaving it has just reset the stage.
        player.Set(ObjPropDefine.PropAction, Stage + 1);
        player.Record(DataViewRecordNameDefine.SecretDailyDropRecordData).Clear();
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        if (!_hasTakenTurn)
            Dungeons.TakeTurn(player, row);
        _hasTakenTurn = true;
        if (!IsOver)
            SendTime();
    }

    protected internal override void OnLeave(Player player)
    {
        player.Set(ObjPropDefine.PropAction, 0);
        player.WatchesCutscene = false;
    }

    protected override void OnStageStart(int stage)
    {
        if (stage > 0 && (rule.StageTime == 0 || RemainingStageSeconds > 0))
            _stagesInTime++;
        if (stage > 0 && IsDaily)
            ShowDrops();
        player.Set(ObjPropDefine.PropAction, stage + 1);
        if (stage >= rule.Stages.Length)
            return;
        _stageEndTime = Now.AddSeconds(rule.StageTime);
        foreach (Pack pack in rule.Stages[stage])
            SpawnPack(pack);
        if (rule.Ward.Length > 0)
            LeadWard(PlaceOf(rule.Stages[stage][0].At));
        SendStage();
    }

    protected override void OnSecond()
    {
        if (rule.Goal.Length == 0 || player.Scene != Scene || player.IsDead)
            return;
        if (Scene.Entities.OfType<Monster>().Any(static guard => guard.IsDead || guard.Get(ObjPropDefine.PropFightState, 0) != 0))
            RestartStage();
        else if (player.Position.DistanceTo(World.PositionOf(rule.Goal)) < GoalDistance)
            End(isWon: true);
    }

    protected override void OnDeath(Fighter victim, Fighter? killer)
    {
        if (victim == player)
            _deaths++;
        else if (victim == _ward)
            End(isWon: false);
    }

    protected override void OnEnd(bool isWon)
    {
        foreach (Entity remaining in Scene.Entities.Where(static entity => entity is Monster { IsDead: false } or EscortedNpc).ToArray())
            Scene.Remove(remaining);
        if (!_hasTakenTurn)
            return;

        // A player who has lost the connection gets the turn back.
        bool counts = isWon || player.IsOnline;
        Dungeons.EndTurn(player, row, counts);
        if (!counts)
            return;

        object[] result = IsDaily ? EndDaily() : EndChapter(isWon);
        bool isSent = false;
        _sendResult = () =>
        {
            if (!isSent && player.Scene == Scene)
                Send(SecretSecondMsg.SECRET_SCENE_SCORE_INFO, result);
            isSent = true;
        };
        bool hasLootTime = isWon && IsDaily;
        if (hasLootTime)
            Send(SecretSecondMsg.SECRET_SCENE_COUNT_DOWN, Won, (int)s_lootTime.TotalSeconds);
        World.After(hasLootTime ? s_lootTime : isWon ? s_resultDelay : TimeSpan.Zero, () => _sendResult());
    }

    private object[] EndDaily()
    {
        string earned = Dungeons.Multiply(row.dropItems, _stagesInTime, rule.Stages.Length);
        GiveExperience(_stagesInTime);
        Awards.Give(player, earned, "letter_award");
        DailyProgress.CountActivity(player, Dungeons.Trials);
        var (money, items) = Awards.Split(earned);
        return World.Tables.Get<SceneClientData>().Find(row.SceneID)?.script == Dungeons.MoneyScript
            ? [Won, (long)money.GetValueOrDefault(Dungeons.Copper), FormatAwards(items)]
            : [Won, 0, FormatAwards(earned)];
    }

    private object[] EndChapter(bool isWon)
    {
        string earned = isWon ? row.dropItems : "";
        int stars = isWon ? CountStars() : 0;
        long exp = isWon ? GiveExperience(rule.Stages.Length) : 0;
        if (isWon)
        {
            Awards.Give(player, earned, "letter_award");
            Dungeons.Pass(player, row, stars);
        }
        var (money, items) = Awards.Split(earned);
        return [isWon ? Won : 0, stars, 0, 0, 0, 0, 0, 0, (long)money.GetValueOrDefault(Dungeons.Copper), exp, 0, FormatAwards(items)];
    }

    /// <summary>One star for the time, one for health and one for not having died. There is at least one.</summary>
    private int CountStars()
    {
        bool isFast = (Now - _startTime).TotalSeconds <= row.StarTime, isHealthy = player.HP >= player.MaxHP * row.StarHp;
        return Math.Clamp((isFast ? 1 : 0) + (isHealthy ? 1 : 0) + (_deaths == 0 ? 1 : 0), 1, MaxStars);
    }

    private long GiveExperience(int stages)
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

    private void RestartStage()
    {
        foreach (Monster guard in Scene.Entities.OfType<Monster>().ToArray())
            Scene.Remove(guard);
        Array.ForEach(rule.Stages[Stage], SpawnPack);
        player.SetPosition(Scene.Start);
        Notices.Show(player, "dungeon_seen");
    }

    private void SpawnPack(Pack pack)
    {
        foreach ((Position position, Position? to) in pack.Patrols())
        {
            Position at = position.Towards(Scene.Start);

            // Where the player has to reach a goal, killing the monsters doesn't end the stage.
            if ((rule.Goal.Length > 0 ? World.Spawn(pack.Config, Scene, at, to) : SpawnEnemy(pack.Config, at, to)) is Monster monster)
                ScaleToPlayers(monster, row.MinLevel);
        }
    }

    private void LeadWard(Position goal)
    {
        if (_ward is null)
        {
            _ward = new EscortedNpc(player, rule.Ward, rule.WardHealth * MonsterLevelFor(row.MinLevel));

            // Beside the player, who would hide the ward if it walked in front.
            Position start = Scene.Start.Ahead(3);
            _ward.StartEscort(Scene, start with { X = start.X + 2.5f });
        }
        _ward.Goal = goal;
    }

    private void SendTime()
    {
        Send(SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY, ShowsTime, RemainingSeconds);
        SendStage();
    }

    private void SendStage()
    {
        // Where the player has to reach a goal, there are no waves to count.
        Send(SecretSecondMsg.SECRET_SCENE_LIFE_STEP_TIMES, rule.Goal.Length > 0 ? 0 : rule.Stages.Length - Stage);
        if (rule.StageTime > 0)
            Send(SecretSecondMsg.SECRET_SCENE_STEP_LIFE_TIME, RemainingStageSeconds * 1000);
    }

    private void Send(SecretSecondMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, [message, .. values]);

    /// <summary>The format of awards in results.</summary>
    private static string FormatAwards(string awards) => awards.Replace(':', '|').Replace(',', '&');

    private static Position PlaceOf(float[] point) => new(point[0], 0, point[1], 0);
}
