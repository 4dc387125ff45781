/*
 * Decides which dungeons a player may enter, keeps count of the turns left today, and pays out
 * awards without a run. Everything hangs on one record per player, with a row for each unlocked
 * dungeon that holds its stars, first award and turns. Unlock adds rows, and requests from the
 * client are checked against them before StartRun opens a copy of the scene and hands over to a
 * DungeonRun. The run calls back: TakeTurn once the scene has loaded, EndTurn when it is over, and
 * Pass for a chapter that was won. Sweeps skip the run and change turns and awards directly.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// Dungeons for a single player: those of the chapters, and daily ones. The level, quests and other dungeons unlock them.
/// </summary>
internal sealed class Dungeons : IFeature
{
    /// <summary>
    /// The script of scenes whose results show copper apart from the other awards; DungeonRun
    /// compares it when a daily run ends.
    /// </summary>
    public const string MoneyScript = "MoneySecretScene";
    public const string Copper = "CapitalCopper";

    public const ActivityKind Trials = ActivityKind.DAILY_ACTIVITY_TYPE_TRIALS;
    private const ActivityKind Chapters = ActivityKind.DAILY_ACTIVITY_TYPE_CHAPTERS;

    // Columns of the record of unlocked dungeons.
    private const int StarsColumn = 2;
    /// <summary>
    /// 1 while the award for all stars waits to be claimed; 0 once it is given, or if the dungeon
    /// has none.
    /// </summary>
    private const int FirstAwardColumn = 3;
    /// <summary>
    /// Turns left today, kept equal in all unlocked rows of the same scene by AddTurns.
    /// </summary>
    private const int TurnsColumn = 5;
    private const int MaxTurnsColumn = 6;

    private const int MaxStars = 3;

    /// <summary>The dungeon for which the player has used one of today's turns, while the run lasts; 0 for none.</summary>
    private sealed class Turn
    {
        public int Dungeon { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropAction, 0);
            Unlock(player);
        });
        features.OnEntering(static player =>
        {
            // A player who comes out of a run is skipped, as the run resets the stage in OnLeave
            // and settles its turn in OnEnd.
            if (player.LastScene?.Run is not DungeonRun)
            {
                player.Set(ObjPropDefine.PropAction, 0);

                // The server stopped during the run, so the player gets the turn back. A server that was started by a game stops with that
                // game.
                if (player.World.Tables.Get<SecretItemData>().Find(player.Notes<Turn>().Dungeon) is { } forgotten)
                    EndTurn(player, forgotten, counts: false);
            }
            Unlock(player);
        });
        // Level, finished quests and running quests are what IsUnlocked reads, apart from stars,
        // after which Pass calls Unlock itself.
        features.OnChanged(ObjPropDefine.PropLevel, Unlock);
        features.OnChanged(TaskCompleteRecordId, Unlock);
        features.OnChanged(TaskRecordId, Unlock);
        features.OnNewDay(static player =>
        {
            Record unlocked = player.Record(CloneSceneRecordID);
            for (int row = 0; row < unlocked.Count; row++)
                unlocked.Set(row, TurnsColumn, unlocked.Get<int>(row, MaxTurnsColumn));
        });

        features.OnCommand("dungeon", "dungeon 511       enters this dungeon, unlocked or not; \"dungeon next\" kills all monsters in it",
            static (player, words) =>
            {
                if (words is ["next"])
                    KillAll(player);
                else if (words is [var number] && int.TryParse(number, out int id))
                    StartRun(player, id, isForced: true);
                // Stages count from 0 inside a run, but are shown from 1.
                return RunOf(player) is { } run ? $"Dungeon {run.Row.ID}, stage {run.Stage + 1}." : "No dungeon.";
            });

        On(SecretSecondMsg.SECRET_SCENE_IN, static (player, request) => Enter(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_IN_AGAIN, static (player, request) => EnterAgain(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_OUT, static (player, _) => LeaveRun(player));
        // During a run this gives up, since EndNow ends it as lost; after a run it only shows the
        // result sooner.
        On(SecretSecondMsg.SECRET_SCENE_SHOW_RESULT, static (player, _) => RunOf(player)?.EndNow());
        On(SecretSecondMsg.SECRET_SCENE_END_NOW, static (player, _) =>
        {
            // Unlike the request above, this one must not give up a run that is still going on.
            if (RunOf(player) is { IsOver: true } run)
                run.EndNow();
        });
        // Only the first call in a run takes a turn. Later ones just send the remaining time
        // again.
        On(SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY, static (player, _) => RunOf(player)?.OnSceneLoaded(player));
        On(SecretSecondMsg.SECRET_SCENE_SET_PLAY_CG_TIME,
            static (player, request) => RunOf(player)?.StartCutscene(TimeSpan.FromMilliseconds(Math.Max(0, request.Int()))));
        On(SecretSecondMsg.SECRET_SCENE_PLAY_CG_JUMP, static (player, _) => RunOf(player)?.EndCutscene());
        On(SecretSecondMsg.SECRET_SCENE_GET_AWARD, static (player, request) => GiveFirstAward(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_SWEEP, static (player, request) => Sweep(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_SWEEP_DAILY, static (player, request) => SweepDaily(player, request.Int(), isForAll: false));
        On(SecretSecondMsg.SECRET_SCENE_SWEEP_ALL_DAILY, static (player, request) =>
        {
            // The request holds any number of dungeon ids, and each sweep uses up all turns left
            // for its scene. A second level of a scene that was just swept finds no turns.
            while (request.RemainingCount > 0)
                SweepDaily(player, request.Int(), isForAll: true);
        });

        void On(SecretSecondMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, message, handler);
    }

    public static bool IsDaily(SecretItemTpl row) => row.CloneCatalog == (int)CloneCatalog.INDEPENDENT;

    /// <summary>Gives back turns of today, or takes them. All levels of a daily dungeon share their turns.</summary>
    private static void AddTurns(Player player, SecretItemTpl row, int turns)
    {
        Record unlocked = player.Record(CloneSceneRecordID);
        // Stays between 0 and the daily maximum: with 3 of 3 turns left, giving one back still
        // leaves 3, so a turn returned after a new day has refilled them adds nothing.
        int remaining = Math.Clamp(unlocked.ValueOf(row.ID, TurnsColumn, 0) + turns, 0, unlocked.ValueOf(row.ID, MaxTurnsColumn, 0));
        foreach (SecretItemTpl other in player.World.Tables.Get<SecretItemData>().GetAll().Where(other => other.SceneID == row.SceneID))
        {
            if (unlocked.Find(0, other.ID) is >= 0 and var index)
                unlocked.Set(index, TurnsColumn, remaining);
        }
    }

    public static void TakeTurn(Player player, SecretItemTpl row)
    {
        AddTurns(player, row, -1);
        // Remembered outside the run, so that the turn can be given back on entering if the run
        // never got to its end.
        player.Notes<Turn>().Dungeon = row.ID;
    }

    /// <param name="counts">False gives the turn back, to a player who couldn't finish the run.</param>
    public static void EndTurn(Player player, SecretItemTpl row, bool counts)
    {
        // Must be cleared even if the turn counts, or the next time the player enters would give
        // it back.
        player.Notes<Turn>().Dungeon = 0;
        if (!counts)
            AddTurns(player, row, 1);
    }

    /// <summary>Records a completed dungeon, which may unlock the next one.</summary>
    public static void Pass(Player player, SecretItemTpl row, int stars)
    {
        Record unlocked = player.Record(CloneSceneRecordID);
        // Stars only ever rise, so a worse result later doesn't lock the dungeons that depend on
        // this one. A dungeon entered by command may have no row, and then no stars are kept.
        if (unlocked.Find(0, row.ID) is >= 0 and var index && unlocked.Get<int>(index, StarsColumn) < stars)
            unlocked.Set(index, StarsColumn, stars);
        DailyProgress.CountActivity(player, Chapters);
        // Has to follow the change of stars, which HasPassed reads for the dungeons that need this
        // one.
        Unlock(player);
    }

    /// <summary>
    /// One star is enough, because a chapter that is won gives at least one.
    /// </summary>
    public static bool HasPassed(Player player, int dungeon) => player.Record(CloneSceneRecordID).ValueOf(dungeon, StarsColumn, 0) > 0;

    /// <summary>Multiplies a list of awards by a number of times, and divides it by a number of parts.</summary>
    public static string Multiply(string awards, int times, int parts = 1) => string.Join(',',
        from award in TemplateUtilTools.FormatKeyNumber(awards, [','], [':'])
        let count = (long)award.Value * times / parts
        where count > 0
        select $"{award.Key}:{count}");

    private static DungeonRun? RunOf(Player player) => player.Scene?.Run as DungeonRun;

    private static void LeaveRun(Player player)
    {
        if (RunOf(player) is not null)
            player.ReturnFromRun();
    }

    /// <summary>
    /// Adds a row for each dungeon that has become available. Rows are never removed, and existing
    /// ones stay as they are, so it can be called at any time.
    /// </summary>
    private static void Unlock(Player player)
    {
        Record unlocked = player.Record(CloneSceneRecordID);
        TableSource tables = player.World.Tables;
        foreach (SecretItemTpl row in tables.Get<SecretItemData>().GetAll())
        {
            if (RuleOf(player, row) is not { } rule || unlocked.Find(0, row.ID) >= 0 || !IsUnlocked(player, row))
                continue;
            // A new level starts with the turns that its scene has left, not with a full day's. If
            // a scene allows 3 and an unlocked level has 1 left, the new level gets 1; levels
            // without a row count as 3.
            int remaining = tables.Get<SecretItemData>().GetAll()
                .Where(other => other.SceneID == row.SceneID)
                .Select(other => unlocked.ValueOf(other.ID, TurnsColumn, rule.Times)).Min();
            // The order must match the column constants: id first, then type, stars, first award,
            // an unused 0, turns left and maximum.
            unlocked.Add(row.ID, (int)row.Type, 0, row.FirstStarPass.Length > 0 ? 1 : 0, 0, remaining, rule.Times, 0);
        }
    }

    private static DungeonRule? RuleOf(Player player, SecretItemTpl row) => player.World.Rules.Get<DungeonRules>().Find(row.SceneID);

    /// <summary>A quest that leads to a dungeon also unlocks it, as the player may have skipped the dungeons before it.</summary>
    private static bool IsUnlocked(Player player, SecretItemTpl row)
    {
        if (Quests.Quests.Running(player).Any(quest =>
            quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_PASS_SECRET && quest.QuestItem == $"{row.ID}"))
            return true;
        // Each nation has its own required quest; a negative number means that none is needed.
        int quest = player.Nation == 1 ? row.NeedTask_JH : row.NeedTask_CT;
        return player.Level >= row.MinLevel
            && (row.NeedScene == 0 || HasPassed(player, row.NeedScene))
            && (quest < 0 || player.Record(TaskCompleteRecordId).Find(0, quest) >= 0);
    }

    /// <summary>The dungeon, if it is unlocked and has a turn left today.</summary>
    private static SecretItemTpl? FindAvailable(Player player, int id)
    {
        Record unlocked = player.Record(CloneSceneRecordID);
        // A dungeon that isn't unlocked has no row and so counts as 0 turns.
        if (unlocked.ValueOf(id, TurnsColumn, 0) > 0)
            return player.World.Tables.Get<SecretItemData>().Find(id);
        // Only a dungeon without turns is explained to the player; a locked one is refused
        // silently.
        if (unlocked.Find(0, id) >= 0)
            Refusals.Note(player, Refusals.EnoughToday);
        return null;
    }

    private static void Enter(Player player, int id)
    {
        if (Transfers.MayLeave(player))
            StartRun(player, id);
    }

    private static void EnterAgain(Player player, int id)
    {
        // Goes straight from a finished run to another in the same scene, though maybe at another
        // level. An unknown id has no scene and never matches.
        if (RunOf(player) is { IsOver: true } run && run.Row.SceneID == player.World.Tables.Get<SecretItemData>().Find(id)?.SceneID)
            StartRun(player, id);
    }

    private static void KillAll(Player player)
    {
        // Loops over a copy, as deaths can change the entities of the scene.
        foreach (Monster monster in player.Scene?.Entities.OfType<Monster>().ToArray() ?? [])
            monster.TakeDamage(monster.HP, player);
    }

    private static void StartRun(Player player, int id, bool isForced = false)
    {
        // The copy of the scene is opened last, so none is made for a dungeon that is unavailable
        // or has no rule. No turn is taken yet; that waits until the client has loaded the scene.
        if ((isForced ? player.World.Tables.Get<SecretItemData>().Find(id) : FindAvailable(player, id)) is { } row
            && RuleOf(player, row) is { } rule
            && player.World.OpenCopy(row.SceneID) is { } scene)
            new DungeonRun(player, row, rule, scene).Enter(player);
    }

    private static void GiveFirstAward(Player player, int id)
    {
        const int Given = 0, Refused = 1;
        Record unlocked = player.Record(CloneSceneRecordID);
        SecretItemTpl? row = player.World.Tables.Get<SecretItemData>().Find(id);
        bool isEarned = row is not null && unlocked.ValueOf(id, StarsColumn, 0) >= MaxStars
            && unlocked.ValueOf(id, FirstAwardColumn, 0) == 1;
        if (isEarned)
        {
            // Marks the award as given, so that a repeated request is refused.
            unlocked.Set(unlocked.Find(0, id), FirstAwardColumn, 0);
            // These awards are separated by semicolons in the table, while Awards.Give gets lists
            // with commas.
            Awards.Give(player, row!.FirstStarPass.Replace(';', ','), "letter_award");
        }
        Send(player, SecretSecondMsg.SECRET_SCENE_GET_AWARD, isEarned ? Given : Refused, row?.SceneID ?? 0);
    }

    /// <summary>
    /// Gives the awards of a dungeon in which the player has all stars, without a run. It costs a coin, or the price of one.
    /// </summary>
    private static void Sweep(Player player, int id)
    {
        // The coin is taken last, so a player who fails another condition doesn't pay.
        if (FindAvailable(player, id) is { } row && !IsDaily(row)
            && player.Record(CloneSceneRecordID).ValueOf(id, StarsColumn, 0) >= MaxStars && DungeonCoins.Take(player))
            GiveSweepAwards(player, row, 1);
    }

    private static void SweepDaily(Player player, int id, bool isForAll)
    {
        if (FindAvailable(player, id) is not { } row || !IsDaily(row))
            return;
        int times = isForAll ? player.Record(CloneSceneRecordID).ValueOf(id, TurnsColumn, 0) : 1;
        // Free while the player has this card; otherwise the price is per turn, so 3 turns cost
        // three times the constant.
        long price = player.Get(ObjPropDefine.ForeverCardState, 0) > 0 ? 0 : (long)player.World.Constant("DailyZoneSweep") * times;
        // Awards and turns change only if the payment succeeds.
        if (Purse.Change(player, Currency.TradeSilver, -price))
            GiveSweepAwards(player, row, times);
    }

    private static void GiveSweepAwards(Player player, SecretItemTpl row, int times)
    {
        string awards = Multiply(row.dropItems, times);
        // Per level and turn: an Exp of 10 at level 20 gives 600 for 3 turns. The rule exists
        // because Unlock only adds dungeons that have one.
        long exp = (long)RuleOf(player, row)!.Exp * row.MinLevel * times;
        AddTurns(player, row, -times);
        Awards.Give(player, awards, "letter_award");
        Experience.Gain(player, exp);
        DailyProgress.CountActivity(player, IsDaily(row) ? Trials : Chapters, times);

        // Clients show copper by itself, and other currencies among the items.
        Dictionary<string, int> items = TemplateUtilTools.FormatKeyNumber(awards, [','], [':']);
        // Leaves copper at 0 if the awards have none.
        items.Remove(Copper, out int copper);
        // The count before the items is that of the values that follow, two for each item: 3 items
        // give 6.
        Send(player, SecretSecondMsg.SECRET_SCENE_SWEEP,
            [row.ID, (long)copper, exp, 0, 0, items.Count * 2,
                .. items.SelectMany(static item => (object[])[item.Key, item.Value])]);
    }

    private static void Send(Player player, SecretSecondMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, [message, .. values]);
}
