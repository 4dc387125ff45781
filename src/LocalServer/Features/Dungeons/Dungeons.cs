using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// The dungeons that a player enters alone: those of the chapters, and those of the day. Each opens with a level, a quest or another one.
/// </summary>
internal sealed class Dungeons : IFeature
{
    public const string MoneyScript = "MoneySecretScene";
    public const string Copper = "CapitalCopper";

    public const ActivityKind Trials = ActivityKind.DAILY_ACTIVITY_TYPE_TRIALS;
    private const ActivityKind Chapters = ActivityKind.DAILY_ACTIVITY_TYPE_CHAPTERS;

    // Columns of the dungeons that are open.
    private const int Stars = 2;
    private const int Waits = 3;
    private const int Left = 5;
    private const int Most = 6;

    private const int AllStars = 3;

    /// <summary>The dungeon for which he has given one of today's turns, as long as he is in it; 0 for none.</summary>
    private sealed class Turn
    {
        public int Dungeon { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnNewRole(static player =>
        {
            player.Set(ObjPropDefine.PropAction, 0);
            Open(player);
        });
        features.OnArriving(static player =>
        {
            if (player.Home?.Run is not DungeonRun)
            {
                player.Set(ObjPropDefine.PropAction, 0);

                // The server has forgotten it since, as one's own does with each end of the game.
                if (player.World.Tables.Get<SecretItemData>().Find(player.Notes<Turn>().Dungeon) is { } forgotten)
                    EndTurn(player, forgotten, counts: false);
            }
            Open(player);
        });
        features.OnChange(ObjPropDefine.PropLevel, Open);
        features.OnChange(TaskCompleteRecordId, Open);
        features.OnChange(TaskRecordId, Open);
        features.OnNewDay(static player =>
        {
            Record open = player.Record(CloneSceneRecordID);
            for (int row = 0; row < open.Count; row++)
                open.Set(row, Left, open.Get<int>(row, Most));
        });

        features.OnCommand("dungeon", "dungeon 511       leads him into it, open or not; \"dungeon next\" beats all who are there",
            static (player, words) =>
            {
                if (words is ["next"])
                    BeatAll(player);
                else if (words is [var number] && int.TryParse(number, out int id))
                    Begin(player, id, isForced: true);
                return RunOf(player) is { } run ? $"Dungeon {run.Row.ID}, stage {run.Stage + 1}." : "No dungeon.";
            });

        On(SecretSecondMsg.SECRET_SCENE_IN, static (player, request) => Enter(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_IN_AGAIN, static (player, request) => EnterAgain(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_OUT, static (player, _) => LeaveRun(player));
        On(SecretSecondMsg.SECRET_SCENE_SHOW_RESULT, static (player, _) => RunOf(player)?.Hurry());
        On(SecretSecondMsg.SECRET_SCENE_END_NOW, static (player, _) =>
        {
            if (RunOf(player) is { IsOver: true } run)
                run.Hurry();
        });
        On(SecretSecondMsg.SECRET_SCENE_NPC_QUANTITY, static (player, _) => RunOf(player)?.OnReady(player));
        On(SecretSecondMsg.SECRET_SCENE_SET_PLAY_CG_TIME,
            static (player, request) => RunOf(player)?.ShowFilm(TimeSpan.FromMilliseconds(Math.Max(0, request.Int()))));
        On(SecretSecondMsg.SECRET_SCENE_PLAY_CG_JUMP, static (player, _) => RunOf(player)?.EndFilm());
        On(SecretSecondMsg.SECRET_SCENE_GET_AWARD, static (player, request) => GiveFirstAward(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_SWEEP, static (player, request) => Sweep(player, request.Int()));
        On(SecretSecondMsg.SECRET_SCENE_SWEEP_DAILY, static (player, request) => SweepDaily(player, request.Int(), isForAll: false));
        On(SecretSecondMsg.SECRET_SCENE_SWEEP_ALL_DAILY, static (player, request) =>
        {
            while (request.Left > 0)
                SweepDaily(player, request.Int(), isForAll: true);
        });

        void On(SecretSecondMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_QUERY_SCENE, about, answer);
    }

    public static bool IsDaily(SecretItemTpl row) => row.CloneCatalog == (int)CloneCatalog.INDEPENDENT;

    /// <summary>Gives turns for today back, or takes them. All levels of a daily dungeon share theirs.</summary>
    private static void AddTimes(Player player, SecretItemTpl row, int times)
    {
        Record open = player.Record(CloneSceneRecordID);
        int left = Math.Clamp(open.Of(row.ID, Left, 0) + times, 0, open.Of(row.ID, Most, 0));
        foreach (SecretItemTpl one in player.World.Tables.Get<SecretItemData>().GetAll().Where(one => one.SceneID == row.SceneID))
        {
            if (open.Find(0, one.ID) is >= 0 and var place)
                open.Set(place, Left, left);
        }
    }

    public static void TakeTurn(Player player, SecretItemTpl row)
    {
        AddTimes(player, row, -1);
        player.Notes<Turn>().Dungeon = row.ID;
    }

    /// <param name="counts">Who couldn't play it to its end gets his turn back.</param>
    public static void EndTurn(Player player, SecretItemTpl row, bool counts)
    {
        player.Notes<Turn>().Dungeon = 0;
        if (!counts)
            AddTimes(player, row, 1);
    }

    /// <summary>He has come through, which may open the next one.</summary>
    public static void Pass(Player player, SecretItemTpl row, int stars)
    {
        Record open = player.Record(CloneSceneRecordID);
        if (open.Find(0, row.ID) is >= 0 and var place && open.Get<int>(place, Stars) < stars)
            open.Set(place, Stars, stars);
        Days.Done(player, Chapters);
        Open(player);
    }

    public static bool HasPassed(Player player, int dungeon) => player.Record(CloneSceneRecordID).Of(dungeon, Stars, 0) > 0;

    /// <summary>A list of awards so many times, or a part of it.</summary>
    public static string Multiply(string awards, int times, int parts = 1) => string.Join(',',
        from award in TemplateUtilTools.FormatKeyNumber(awards, [','], [':'])
        let count = (long)award.Value * times / parts
        where count > 0
        select $"{award.Key}:{count}");

    private static DungeonRun? RunOf(Player player) => player.Scene?.Run as DungeonRun;

    private static void LeaveRun(Player player)
    {
        if (RunOf(player) is not null)
            player.GoBack();
    }

    private static void Open(Player player)
    {
        Record open = player.Record(CloneSceneRecordID);
        TableSource tables = player.World.Tables;
        foreach (SecretItemTpl row in tables.Get<SecretItemData>().GetAll())
        {
            if (RuleOf(player, row) is not { } rule || open.Find(0, row.ID) >= 0 || !IsOpen(player, row))
                continue;
            int left = tables.Get<SecretItemData>().GetAll()
                .Where(one => one.SceneID == row.SceneID)
                .Select(one => open.Of(one.ID, Left, rule.Times)).Min();
            open.Add(row.ID, (int)row.Type, 0, row.FirstStarPass.Length > 0 ? 1 : 0, 0, left, rule.Times, 0);
        }
    }

    private static DungeonRule? RuleOf(Player player, SecretItemTpl row) => player.World.Rules.Get<DungeonRules>().Find(row.SceneID);

    /// <summary>A quest that leads there opens it, too: whoever came so far another way may have missed those before.</summary>
    private static bool IsOpen(Player player, SecretItemTpl row)
    {
        if (Quests.Quests.Running(player).Any(quest =>
            quest.CriteriaType == TaskType.SubType.CRITERIA_TYPE_PASS_SECRET && quest.QuestItem == $"{row.ID}"))
            return true;
        int quest = player.Nation == 1 ? row.NeedTask_JH : row.NeedTask_CT;
        return player.Level >= row.MinLevel
            && (row.NeedScene == 0 || HasPassed(player, row.NeedScene))
            && (quest < 0 || player.Record(TaskCompleteRecordId).Find(0, quest) >= 0);
    }

    /// <summary>One that is open to him, and has a turn left today.</summary>
    private static SecretItemTpl? Find(Player player, int id)
    {
        Record open = player.Record(CloneSceneRecordID);
        if (open.Of(id, Left, 0) > 0)
            return player.World.Tables.Get<SecretItemData>().Find(id);
        if (open.Find(0, id) >= 0)
            Refusals.Note(player, Refusals.EnoughToday);
        return null;
    }

    private static void Enter(Player player, int id)
    {
        if (Transfers.MayLeave(player))
            Begin(player, id);
    }

    private static void EnterAgain(Player player, int id)
    {
        if (RunOf(player) is { IsOver: true } run && run.Row.SceneID == player.World.Tables.Get<SecretItemData>().Find(id)?.SceneID)
            Begin(player, id);
    }

    private static void BeatAll(Player player)
    {
        foreach (Monster monster in player.Scene?.Bodies.OfType<Monster>().ToArray() ?? [])
            monster.Hurt(monster.HP, player);
    }

    private static void Begin(Player player, int id, bool isForced = false)
    {
        if ((isForced ? player.World.Tables.Get<SecretItemData>().Find(id) : Find(player, id)) is { } row && RuleOf(player, row) is { } rule
            && player.World.Open(row.SceneID) is { } scene)
            new DungeonRun(player, row, rule, scene).Enter(player);
    }

    private static void GiveFirstAward(Player player, int id)
    {
        const int Given = 0, Refused = 1;
        Record open = player.Record(CloneSceneRecordID);
        SecretItemTpl? row = player.World.Tables.Get<SecretItemData>().Find(id);
        bool isEarned = row is not null && open.Of(id, Stars, 0) >= AllStars && open.Of(id, Waits, 0) == 1;
        if (isEarned)
        {
            open.Set(open.Find(0, id), Waits, 0);
            Awards.Give(player, row!.FirstStarPass.Replace(';', ','), "letter_award");
        }
        Tell(player, SecretSecondMsg.SECRET_SCENE_GET_AWARD, isEarned ? Given : Refused, row?.SceneID ?? 0);
    }

    /// <summary>Whoever has all stars in one needn't go in again. It takes a coin, which is bought where there is none.</summary>
    private static void Sweep(Player player, int id)
    {
        if (Find(player, id) is { } row && !IsDaily(row)
            && player.Record(CloneSceneRecordID).Of(id, Stars, 0) >= AllStars && DungeonCoins.Take(player))
            Reap(player, row, 1);
    }

    private static void SweepDaily(Player player, int id, bool isForAll)
    {
        if (Find(player, id) is not { } row || !IsDaily(row))
            return;
        int times = isForAll ? player.Record(CloneSceneRecordID).Of(id, Left, 0) : 1;
        long price = player.Get(ObjPropDefine.ForeverCardState, 0) > 0 ? 0 : (long)player.World.Constant("DailyZoneSweep") * times;
        if (Purse.Change(player, Currency.TradeSilver, -price))
            Reap(player, row, times);
    }

    private static void Reap(Player player, SecretItemTpl row, int times)
    {
        string awards = Multiply(row.dropItems, times);
        long exp = (long)RuleOf(player, row)!.Exp * row.MinLevel * times;
        AddTimes(player, row, -times);
        Awards.Give(player, awards, "letter_award");
        Experience.Gain(player, exp);
        Days.Done(player, IsDaily(row) ? Trials : Chapters, times);
        var (money, things) = Awards.Sort(awards);
        Dictionary<string, int> items = TemplateUtilTools.FormatKeyNumber(things, [','], [':']);
        Tell(player, SecretSecondMsg.SECRET_SCENE_SWEEP,
            [row.ID, (long)money.GetValueOrDefault(Copper), exp, 0, 0, items.Count * 2,
                .. items.SelectMany(static item => (object[])[item.Key, item.Value])]);
    }

    private static void Tell(Player player, SecretSecondMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_SECRET_SCENE, [about, .. values]);
}
