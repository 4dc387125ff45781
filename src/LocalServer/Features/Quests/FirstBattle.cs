using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// The first battle, on the evening when Willow Ford burned, as Old Wei tells it. A new role learns to fight there, with all skills of
/// its career. The player can't die, and comes to the valley afterwards.
/// </summary>
/// <param name="isKnown">Whether the player has already played another role.</param>
internal sealed class FirstBattle(GameWorld world, Scene scene, Player hero, bool isKnown) : Run(world, scene), IDuel
{
    private const string Bandit = "tale_bandit", Captain = "tale_captain", Tiger = "tale_tiger";

    /// <summary>The captain's skill, which the player has to dodge.</summary>
    private const string DodgeSkill = "60306";

    private const string PotionItem = "Item1010001";
    private const int StormWeather = 3;

    private static readonly Position s_bridge = new(84, 0, 84, 0);

    /// <summary>Where the leap over the bridge starts: on the road, so that no houses or stalls are in the way.</summary>
    private static readonly Position s_leapStart = new Position(118, 0, 84, 0).Towards(s_bridge);

    /// <summary>Where the bandits of the first lessons appear.</summary>
    private static readonly Dictionary<Lesson, Position[]> s_bandits = new()
    {
        [Lesson.BasicAttack] = [new(105, 0, 84.5f, 0), new(106.5f, 0, 81.5f, 0)],
        [Lesson.Skill] = [new(101, 0, 84, 0), new(103, 0, 87, 0), new(102, 0, 81.5f, 0)],
        [Lesson.AllSkills] = [new(102, 0, 83, 0), new(103, 0, 87, 0), new(136, 0, 80, 0), new(137, 0, 84, 0), new(122, 0, 100, 0)],
    };

    /// <summary>The lessons that bring new enemies. Each but the first starts when the enemies of the previous one are beaten.</summary>
    private static readonly Lesson[] s_fightLessons = [Lesson.BasicAttack, Lesson.Skill, Lesson.AllSkills, Lesson.Dodge, Lesson.Tiger];

    private static readonly TimeSpan s_firstAttackDelay = TimeSpan.FromSeconds(8), s_lessonTimeout = TimeSpan.FromSeconds(25),
        s_potionDuration = TimeSpan.FromSeconds(3), s_leapTimeout = TimeSpan.FromMinutes(1), s_endDelay = TimeSpan.FromSeconds(5);

    private Lesson _lesson = Lesson.None;
    private Monster[] _enemies = [];

    /// <summary>Whether the enemies attack the player at any distance, also after a return to the scene.</summary>
    private bool _areAggressive;

    /// <summary>Each lesson is a quest, whose id tells clients what to show.</summary>
    public enum Lesson
    {
        None = 0,
        Dodge = 1009,
        Tiger = 1010,
        BasicAttack = 309004,
        Skill = 309005,
        AllSkills = 309006,
        Potion = 309007,
        Leap = 309015,

        /// <summary>The battle as a whole. Players have this quest while they are in it. Its text comes last.</summary>
        Story = 309016,
    }

    private enum Command
    {
        ShowDodge = 0,
        ShowPotion = 2,
        AskToSkip = 3,
    }

    /// <summary>What is stored about the battle for a role.</summary>
    public sealed class Tale
    {
        public bool IsUnwanted { get; set; }

        /// <summary>
        /// The player left in the middle of it and didn't return in time, or the server stopped, as it does at the end of each
        /// single-player game. The battle starts again.
        /// </summary>
        public bool WasCutShort { get; set; }
    }

    public bool HasBegun => true;

    public bool IsStory => true;

    public void Begin() => SwitchLesson(Lesson.None, Lesson.BasicAttack);

    /// <summary>Ends the battle, and skips it for the player's next roles.</summary>
    public void Skip()
    {
        hero.Notes<Tale>().IsUnwanted = true;
        End(isWon: false);
    }

    /// <summary>Ends a lesson, or the first part of one, and starts what follows. Does nothing if another lesson is running.</summary>
    public void Complete(Lesson lesson)
    {
        if (_lesson != lesson || IsOver)
            return;
        if (lesson is Lesson.Dodge or Lesson.Tiger)
            StartAttack(lesson);
        else if (lesson == Lesson.Potion)
            World.After(s_potionDuration, () => SwitchLesson(Lesson.Potion, Lesson.Leap));
        else if (lesson == Lesson.Leap)
            End(isWon: true);
    }

    /// <summary>Heals the player instead: the player can't be defeated in this battle.</summary>
    public void Lose(Fighter loser)
    {
        loser.Heal(loser.MaxHP);
        Fighting.ProtectRevived(hero);
        Notices.Show(hero, "tale_no_fall");
    }

    /// <summary>
    /// Removes the quests and skills that a role only has in this battle. If the server stopped during the battle, the role may still have
    /// them at the next login. False if there were none.
    /// </summary>
    public static bool RemoveLessons(Player player)
    {
        Task[] lessons = [.. Quests.Running(player).Where(static quest => quest.Type == TaskType.Type.QUEST_TYPE_GUIDE)];
        if (lessons.Length == 0)
            return false;
        foreach (Task lesson in lessons)
            Quests.Remove(player, lesson.ID);
        player.Duel = null;
        Skills.UpdateUnlocked(player);
        Guides.StartFirstGuides(player);
        return true;
    }

    protected override void OnEnter(Player player)
    {
        player.Duel = this;
        Skills.UpdateUnlocked(player);
        Guides.Clear(player);
        Quests.Give(player, (int)Lesson.Story);
        if (isKnown)
            Cutscenes.Remember(player, Scene.Number);
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        if (_lesson == Lesson.None && isKnown)
            Send(Command.AskToSkip);
        if (Cutscenes.HasSeen(player, Scene.Number))
            Begin();
        if (_lesson == Lesson.Dodge)
            Send(Command.ShowDodge, $"{_enemies[0].Id}", DodgeSkill);
        else if (_lesson == Lesson.Potion)
            Send(Command.ShowPotion, $"{_enemies[0].Id}");
    }

    protected internal override void OnLeave(Player player)
    {
        RemoveLessons(player);
        player.Heal(player.MaxHP);
    }

    protected override void OnStageStart(int stage)
    {
        // A player who kills the tiger has won, and needs no other lesson.
        if (stage > 0 && stage < s_fightLessons.Length)
            SwitchLesson(_lesson, s_fightLessons[stage]);
    }

    protected override void OnSecond()
    {
        foreach (Monster enemy in _areAggressive ? _enemies : [])
            enemy.Attacked?.Invoke(hero);
        if (_lesson == Lesson.Tiger && hero.HP * 10 < hero.MaxHP * 6)
            SwitchLesson(Lesson.Tiger, Lesson.Potion);
    }

    protected override void OnEnd(bool isWon)
    {
        hero.Notes<Tale>().WasCutShort = !isWon && hero.Scene is null;
        if (isWon)
        {
            Quests.Finish(hero, (int)_lesson);
            ShowText(Lesson.Story);
        }
        World.After(isWon ? s_endDelay : TimeSpan.Zero, () =>
        {
            if (hero.LastScene == Scene)
                hero.ReturnFromRun();
        });
    }

    private void SwitchLesson(Lesson from, Lesson to)
    {
        if (_lesson != from || IsOver)
            return;
        if (from != Lesson.None)
            Quests.Finish(hero, (int)from);
        _lesson = to;
        if (to != Lesson.Potion)
            hero.Heal(hero.MaxHP);

        // Players can't leap during a fight.
        if (to == Lesson.Leap)
            Fighting.ProtectRevived(hero);
        Quests.Give(hero, (int)_lesson);
        StartLesson(to);
    }

    private void StartLesson(Lesson lesson)
    {
        ShowText(lesson);
        switch (lesson)
        {
            case Lesson.Dodge:
                // Obstacles are rare on the side of the bridge.
                SpawnEnemies(Captain, hero.Position.Towards(s_bridge).Ahead(4.5f));
                _enemies[0].Set(ObjPropDefine.PropCantBeAttack, 1);
                Send(Command.ShowDodge, $"{_enemies[0].Id}", DodgeSkill);
                World.After(s_lessonTimeout, () => StartAttack(lesson));
                break;
            case Lesson.Tiger:
                Scene.Set(ObjPropDefine.PropWeather, StormWeather);
                SpawnEnemies(Tiger, hero.Position.Towards(s_bridge).Ahead(12));
                QuestCutscenes.Show(hero, (int)lesson);
                World.After(s_lessonTimeout, () => StartAttack(lesson));
                World.After(s_lessonTimeout * 2, () => SwitchLesson(lesson, Lesson.Potion));
                break;
            case Lesson.Potion:
                Bag.Add(hero, PotionItem, 1);
                Send(Command.ShowPotion, $"{_enemies[0].Id}");
                World.After(s_lessonTimeout, () => SwitchLesson(lesson, Lesson.Leap));
                break;
            case Lesson.Leap:
                _areAggressive = false;
                hero.SetPosition(s_leapStart);
                hero.WatchesCutscene = true;
                World.After(s_leapTimeout, () => Complete(lesson));
                break;
            default:
                SpawnEnemies(Bandit, s_bandits[lesson]);
                World.After(lesson == Lesson.BasicAttack ? FirstAttackDelay : TimeSpan.Zero, () => StartAttack(lesson));
                break;
        }
    }

    /// <summary>Players who know the battle are asked first whether they want to skip it.</summary>
    private TimeSpan FirstAttackDelay => isKnown ? s_lessonTimeout : s_firstAttackDelay;

    private void SpawnEnemies(string config, params Position[] positions)
    {
        _areAggressive = false;
        _enemies = [.. positions.Select(position => (Monster)SpawnEnemy(config, position.Towards(hero.Position)))];
    }

    private void StartAttack(Lesson lesson)
    {
        if (_lesson != lesson)
            return;
        _areAggressive = true;
        foreach (Monster enemy in _enemies)
            enemy.Set(ObjPropDefine.PropCantBeAttack, 0);
    }

    private void ShowText(Lesson lesson) =>
        hero.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_SHOW_TASKTIP, (int)lesson);

    private void Send(Command command, params object[] values) =>
        hero.Send(CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, [command, .. values]);
}

/// <summary>Decides who fights the first battle, and handles the requests of clients about it.</summary>
internal sealed class FirstBattles : IFeature
{
    public void Register(FeatureTable features)
    {
        features.TryStartFirstBattle = Begin;
        features.OnEntering(static player =>
        {
            if (player.Duel is not FirstBattle && FirstBattle.RemoveLessons(player))
                player.Notes<FirstBattle.Tale>().WasCutShort = true;
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE, static (player, _) => Of(player)?.Begin());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE,
            static (player, _) => Of(player)?.Complete(FirstBattle.Lesson.Tiger));
        On(StartSceneMsg.START_SCENE_CANCEL_WARING_SKILL_STOP, static battle => battle.Complete(FirstBattle.Lesson.Dodge));
        On(StartSceneMsg.START_SCENE_CANCEL_CONTROL_HP_STOP, static battle => battle.Complete(FirstBattle.Lesson.Potion));
        On(StartSceneMsg.START_SCENE_FORCE_LOCATE_POS, static battle => battle.Complete(FirstBattle.Lesson.Leap));
        On(StartSceneMsg.START_SCENE_SKIP_START_SCENE, static battle => battle.Skip());

        void On(StartSceneMsg message, Action<FirstBattle> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, message, (player, _) =>
            {
                if (Of(player) is { } battle)
                    handler(battle);
            });
    }

    /// <summary>Starts the battle if the role still has to fight it. Otherwise returns false.</summary>
    /// <param name="roles">All roles of the player.</param>
    private static bool Begin(Player player, IReadOnlyCollection<Player> roles)
    {
        FirstBattle.Tale tale = player.Notes<FirstBattle.Tale>();
        bool isDue = player.LastScene is null || tale.WasCutShort;
        tale.WasCutShort = false;
        if (!isDue || !player.World.StartsInFirstBattle || roles.Any(static role => role.Notes<FirstBattle.Tale>().IsUnwanted)
            || player.World.OpenCopy(player.World.Constant("BattleGuideScene")) is not { } scene)
            return false;
        new FirstBattle(player.World, scene, player,
            isKnown: roles.Any(role => role != player && role.LastScene is not null)).Enter(player);
        return true;
    }

    private static FirstBattle? Of(Player player) => player.Scene?.Run as FirstBattle;
}
