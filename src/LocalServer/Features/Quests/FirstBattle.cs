using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Quests;

/// <summary>
/// The evening on which Willow Ford burned, as Old Wei tells it: there a new role learns to fight, with all the skills of its career.
/// Nobody falls in it, and however it ends, it ends in the valley.
/// </summary>
/// <param name="isKnown">The player has been through it with another role.</param>
internal sealed class FirstBattle(GameWorld world, Scene scene, Player hero, bool isKnown) : Run(world, scene), IBout
{
    private const string Bandit = "tale_bandit", Captain = "tale_captain", Tiger = "tale_tiger";

    /// <summary>The captain stops in the middle of it, until the player has dodged.</summary>
    private const string SlowBlow = "60306";

    private const string Tea = "Item1010001";
    private const int Storm = 3;

    private static readonly Place s_bridge = new(84, 0, 84, 0);

    /// <summary>On the road, where the flight over the bridge begins: from elsewhere, houses and stalls stand in its way.</summary>
    private static readonly Place s_takeoff = new Place(118, 0, 84, 0).Towards(s_bridge);

    /// <summary>Who comes in the first lessons, from the road and from both sides of it.</summary>
    private static readonly Dictionary<Lesson, Place[]> s_bandits = new()
    {
        [Lesson.Strokes] = [new(105, 0, 84.5f, 0), new(106.5f, 0, 81.5f, 0)],
        [Lesson.Skill] = [new(101, 0, 84, 0), new(103, 0, 87, 0), new(102, 0, 81.5f, 0)],
        [Lesson.AllSkills] = [new(102, 0, 83, 0), new(103, 0, 87, 0), new(136, 0, 80, 0), new(137, 0, 84, 0), new(122, 0, 100, 0)],
    };

    /// <summary>In which the enemies of one must be beaten before the next begins.</summary>
    private static readonly Lesson[] s_fought = [Lesson.Strokes, Lesson.Skill, Lesson.AllSkills, Lesson.Dodge, Lesson.Tiger];

    private static readonly TimeSpan s_look = TimeSpan.FromSeconds(8), s_patience = TimeSpan.FromSeconds(25),
        s_sip = TimeSpan.FromSeconds(3), s_flight = TimeSpan.FromMinutes(1), s_lastWords = TimeSpan.FromSeconds(5);

    private Lesson _lesson = Lesson.None;
    private Monster[] _foes = [];

    /// <summary>They come for the player, wherever he goes and as often as he comes back.</summary>
    private bool _areRoused;

    /// <summary>Each is a quest, by which clients know what to show, and which holds its words.</summary>
    public enum Lesson
    {
        None = 0,
        Dodge = 1009,
        Tiger = 1010,
        Strokes = 309004,
        Skill = 309005,
        AllSkills = 309006,
        Potion = 309007,
        Leap = 309015,

        /// <summary>The story itself: who has this quest is in it. Its words are the last ones.</summary>
        Story = 309016,
    }

    private enum Order
    {
        ShowDodge = 0,
        ShowPotion = 2,
        AskToSkip = 3,
    }

    /// <summary>What a role's player thinks of the story.</summary>
    public sealed class Tale
    {
        public bool IsUnwanted { get; set; }

        /// <summary>
        /// He has left the game in the middle of it, and it didn't wait for him, or its server was stopped, as it is with each game that
        /// has its own: it begins anew.
        /// </summary>
        public bool WasCutShort { get; set; }
    }

    public bool HasBegun => true;

    public bool IsTale => true;

    /// <summary>The player has seen how it begins, and now has his hands free.</summary>
    public void Begin() => GoOn(Lesson.None, Lesson.Strokes);

    /// <summary>The player doesn't want to hear it, and won't with his next roles.</summary>
    public void Skip()
    {
        hero.Notes<Tale>().IsUnwanted = true;
        End(isWon: false);
    }

    /// <summary>The player has done what a lesson waits for.</summary>
    public void Do(Lesson done)
    {
        if (_lesson != done || IsOver)
            return;
        if (done is Lesson.Dodge or Lesson.Tiger)
            Rouse(done);
        else if (done == Lesson.Potion)
            World.After(s_sip, () => GoOn(Lesson.Potion, Lesson.Leap));
        else if (done == Lesson.Leap)
            End(isWon: true);
    }

    /// <summary>Nobody falls in a story that somebody tells who was there.</summary>
    public void Lose(Fighter loser)
    {
        loser.Heal(loser.MaxHP);
        Fighting.Spare(hero);
        Notices.Tell(hero, "tale_no_fall");
    }

    /// <summary>What a role has only in the story ends with it, also when that ended with its server. False if it had nothing.</summary>
    public static bool Forget(Player player)
    {
        Task[] lessons = [.. Quests.Running(player).Where(static quest => quest.Type == TaskType.Type.QUEST_TYPE_GUIDE)];
        if (lessons.Length == 0)
            return false;
        foreach (Task one in lessons)
            Quests.Withdraw(player, one.ID);
        player.Bout = null;
        Skills.Learn(player);
        Guides.Welcome(player);
        return true;
    }

    protected override void OnEnter(Player player)
    {
        player.Bout = this;
        Skills.Learn(player);
        Guides.Clear(player);
        Quests.Give(player, (int)Lesson.Story);
        if (isKnown)
            Films.Remember(player, Scene.Number);
    }

    protected internal override void OnReady(Player player)
    {
        if (_lesson == Lesson.None && isKnown)
            Tell(Order.AskToSkip);
        if (Films.HasSeen(player, Scene.Number))
            Begin();
        if (_lesson == Lesson.Dodge)
            Tell(Order.ShowDodge, $"{_foes[0].Id}", SlowBlow);
        else if (_lesson == Lesson.Potion)
            Tell(Order.ShowPotion, $"{_foes[0].Id}");
    }

    protected internal override void OnLeave(Player player)
    {
        Forget(player);
        player.Heal(player.MaxHP);
    }

    protected override void OnStage(int stage)
    {
        if (stage > 0)
            GoOn(_lesson, s_fought[stage]);
    }

    protected override void OnBeat()
    {
        foreach (Monster one in _areRoused ? _foes : [])
            one.Struck?.Invoke(hero);
        if (_lesson == Lesson.Tiger && hero.HP * 10 < hero.MaxHP * 6)
            GoOn(Lesson.Tiger, Lesson.Potion);
    }

    protected override void OnEnd(bool isWon)
    {
        hero.Notes<Tale>().WasCutShort = !isWon && hero.Scene is null;
        if (isWon)
        {
            Quests.Finish(hero, (int)_lesson);
            Say(Lesson.Story);
        }
        World.After(isWon ? s_lastWords : TimeSpan.Zero, () =>
        {
            if (hero.Home == Scene)
                hero.GoBack();
        });
    }

    private void GoOn(Lesson from, Lesson to)
    {
        if (_lesson != from || IsOver)
            return;
        if (from != Lesson.None)
            Quests.Finish(hero, (int)from);
        _lesson = to;
        if (to != Lesson.Potion)
            hero.Heal(hero.MaxHP);

        // Nobody leaps in a fight.
        if (to == Lesson.Leap)
            Fighting.Spare(hero);
        Quests.Give(hero, (int)_lesson);
        Teach(to);
    }

    private void Teach(Lesson next)
    {
        Say(next);
        switch (next)
        {
            case Lesson.Dodge:
                // Down the road, where nothing stands between the two.
                Meet(Captain, hero.Place.Towards(s_bridge).Ahead(4.5f));
                _foes[0].Set(ObjPropDefine.PropCantBeAttack, 1);
                Tell(Order.ShowDodge, $"{_foes[0].Id}", SlowBlow);
                World.After(s_patience, () => Rouse(next));
                break;
            case Lesson.Tiger:
                Scene.Set(ObjPropDefine.PropWeather, Storm);
                Meet(Tiger, hero.Place.Towards(s_bridge).Ahead(12));
                QuestFilms.Show(hero, (int)next);
                World.After(s_patience, () => Rouse(next));
                World.After(s_patience * 2, () => GoOn(next, Lesson.Potion));
                break;
            case Lesson.Potion:
                Bag.Add(hero, Tea, 1);
                Tell(Order.ShowPotion, $"{_foes[0].Id}");
                World.After(s_patience, () => GoOn(next, Lesson.Leap));
                break;
            case Lesson.Leap:
                _areRoused = false;
                hero.Stand(s_takeoff);
                hero.WatchesFilm = true;
                World.After(s_flight, () => Do(next));
                break;
            default:
                Meet(Bandit, s_bandits[next]);
                World.After(next == Lesson.Strokes ? Lull : TimeSpan.Zero, () => Rouse(next));
                break;
        }
    }

    /// <summary>Whoever knows it is asked first whether he wants to fight at all.</summary>
    private TimeSpan Lull => isKnown ? s_patience : s_look;

    private void Meet(string config, params Place[] places)
    {
        _areRoused = false;
        _foes = [.. places.Select(place => (Monster)Summon(config, place.Towards(hero.Place)))];
    }

    private void Rouse(Lesson about)
    {
        if (_lesson != about)
            return;
        _areRoused = true;
        foreach (Monster one in _foes)
            one.Set(ObjPropDefine.PropCantBeAttack, 0);
    }

    private void Say(Lesson about) =>
        hero.Send(CallbackDefine.SERVER_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_SERVER_SECOND.SERVER_QUEST_SUB_SHOW_TASKTIP, (int)about);

    private void Tell(Order order, params object[] values) => hero.Send(CallbackDefine.SERVER_CUSTOMMSG_START_SCENE, [order, .. values]);
}

/// <summary>Leads new roles into the first battle, and hears what they do there.</summary>
internal sealed class FirstBattles : IFeature
{
    public void Register(FeatureTable features)
    {
        features.Prologue = Begin;
        features.OnArriving(static player =>
        {
            if (player.Bout is not FirstBattle && FirstBattle.Forget(player))
                player.Notes<FirstBattle.Tale>().WasCutShort = true;
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE, static (player, _) => Of(player)?.Begin());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUEST_MSG, MessageDefine.TASK_CLIENT_SECOND.CLIENT_QUEST_SUB_CG_DONE,
            static (player, _) => Of(player)?.Do(FirstBattle.Lesson.Tiger));
        On(StartSceneMsg.START_SCENE_CANCEL_WARING_SKILL_STOP, static battle => battle.Do(FirstBattle.Lesson.Dodge));
        On(StartSceneMsg.START_SCENE_CANCEL_CONTROL_HP_STOP, static battle => battle.Do(FirstBattle.Lesson.Potion));
        On(StartSceneMsg.START_SCENE_FORCE_LOCATE_POS, static battle => battle.Do(FirstBattle.Lesson.Leap));
        On(StartSceneMsg.START_SCENE_SKIP_START_SCENE, static battle => battle.Skip());

        void On(StartSceneMsg what, Action<FirstBattle> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_STARTSCENE, what, (player, _) =>
            {
                if (Of(player) is { } battle)
                    answer(battle);
            });
    }

    /// <summary>Begins it for a role that has never been anywhere, or only in the middle of it. False for all others.</summary>
    /// <param name="roles">All that its player has.</param>
    private static bool Begin(Player player, IReadOnlyCollection<Player> roles)
    {
        FirstBattle.Tale tale = player.Notes<FirstBattle.Tale>();
        bool isDue = player.Home is null || tale.WasCutShort;
        tale.WasCutShort = false;
        if (!isDue || !player.World.BeginsInBattle || roles.Any(static role => role.Notes<FirstBattle.Tale>().IsUnwanted)
            || player.World.Open(player.World.Constant("BattleGuideScene")) is not { } scene)
            return false;
        new FirstBattle(player.World, scene, player, isKnown: roles.Any(role => role != player && role.Home is not null)).Enter(player);
        return true;
    }

    private static FirstBattle? Of(Player player) => player.Scene?.Run as FirstBattle;
}
