using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// What the role knows of one kind of battle. Outside of it: that it goes on, and how to get there. In it: its phase, who holds what, and
/// what came of it. The server says all of it anew in each scene.
/// </summary>
public abstract class BattleFeature : RoleFeature
{
    private const string CampOver = nameof(CampOver);
    private const double SecondsUntilResult = 3.5;

    private double _end;

    public BattleState battleState { get; private set; }

    /// <summary>By which the server knows it. Whoever wants to join sends it back.</summary>
    public int campBattleId { get; protected set; }

    /// <summary>Until the phase ends.</summary>
    public int SecondsLeft => Math.Max(0, (int)Math.Ceiling(_end - World.Current.Clock.RealTime));

    /// <summary>What the sides hold, by its row in the table of buildings.</summary>
    public Dictionary<string, CampBattleMapInfo> battleFlagInfo { get; } = [];

    /// <summary>The best at the end, by their places.</summary>
    public SortedDictionary<int, CampBattleRank> battleRankDic { get; } = [];

    /// <summary>The best now, as far as the player has asked.</summary>
    public List<CampBattleRank> Fighters { get; } = [];

    /// <summary>Another phase has begun.</summary>
    public Listeners<BattleFeature> StateChanged { get; } = new();

    /// <summary>Another one holds something, or it has been struck.</summary>
    public Listeners<CampBattleMapInfo> FlagChanged { get; } = new();

    /// <summary>The server has answered who is the best now.</summary>
    public Listeners<BattleFeature> Ranked { get; } = new();

    /// <summary>More is known of how it ended.</summary>
    public Listeners<BattleFeature> Settled { get; } = new();

    /// <summary>Points of the role's own side and of the other one, where they decide; null otherwise.</summary>
    public virtual (int Own, int Other)? Scores => null;

    /// <summary>The role's own place, which also counts when it isn't among the best; 0 where nobody says it.</summary>
    public virtual int OwnPlace => 0;

    /// <summary>Whether a line among the best speaks of the role itself.</summary>
    public virtual bool IsOwn(CampBattleRank one) => one.name == Role.Name;

    /// <summary>What the role's own side has taken, where there is something to take.</summary>
    public virtual BattleResResult? Loot => null;

    /// <summary>How guilds have done, where several fight; at the end by their places.</summary>
    public List<CampBattleRank> Groups { get; } = [];

    /// <summary>Which column says to whom somebody belongs, and which for what he is ranked: keys of texts.</summary>
    public virtual (string Group, string Points) Titles => ("CampBattle_OrgName", "CampBattle_PointName");

    /// <summary>What the ranking counts beside kills and falls: the key of a text.</summary>
    public virtual string HelpTitle => "CampBattle_Help";

    /// <summary>
    /// Whoever fights by himself and sees no enemy goes there; null until the gates open, and where nothing is left to fight for.
    /// </summary>
    public Vector3? Front => battleState == BattleState.BATTLE_STATE_START && Goals.ToArray() is [_, ..] goals
        ? goals.MinBy(place => Vector3.DistanceSquared(place, Role.Position)) : null;

    /// <summary>The places for which both sides fight now.</summary>
    protected abstract IEnumerable<Vector3> Goals { get; }

    public virtual bool IsInside => GameSceneManager.GetSceneMode() == Scene;

    protected abstract SceneMode Scene { get; }

    protected abstract ActivityKind Activity { get; }

    /// <summary>The kind of its barriers in the table "CampBattlePass"; 0 without any.</summary>
    protected virtual int Doors => 0;

    /// <summary>The kind of its buildings, in the table "BattleBuilding", at which a king's skill works; 0 for none.</summary>
    public virtual byte KingsBuildings => 0;

    /// <summary>When it is over, so is its activity: no other one follows in the same hours.</summary>
    protected virtual bool ComesOnce => false;

    /// <summary>Whether the player may use every function of the menu there.</summary>
    public virtual bool KeepsAllFunctions => false;

    /// <summary>Asks the server to let the role in.</summary>
    public abstract void Join();

    public abstract void Leave();

    /// <summary>Asks who is the best; a battle without an answer has no button for it.</summary>
    public virtual Action? AskRanking => null;

    /// <summary>Whether one can make friends in its ranking.</summary>
    public virtual bool OffersFriends => false;

    /// <summary>Asks which guild is the best; a battle without an answer ranks fighters alone.</summary>
    public virtual Action? AskGroups => null;

    /// <summary>A battle that ends is no reason for anything in the next scene.</summary>
    public override void OnLeave() => TimerManager.Destroy(CampOver);

    /// <summary>The server says which phase it is, and how long that lasts.</summary>
    /// <param name="question">The key of what the player is asked who isn't there yet; empty asks nothing.</param>
    protected void TakeState(BattleState state, int seconds, string question = "")
    {
        (battleState, _end) = (state, World.Current.Clock.RealTime + seconds);
        if (IsInside)
            SetDoors(state);
        else
            Announce(state, seconds, question);
        StateChanged.Raise(this);
    }

    /// <summary>Shuts and opens what lies between the sides.</summary>
    protected virtual void SetDoors(BattleState state)
    {
        if (state == BattleState.BATTLE_STATE_PREPARE)
            Role.Get<BattleDoors>().StartDoor(Doors);
        else
            Role.Get<BattleDoors>().OverDoor();
    }

    protected static Vector3 PlaceOf(BattleBuilding row) => new(row.PosX, 0, row.PosZ);

    protected void TakeFlag(CampBattleMapInfo flag)
    {
        battleFlagInfo[flag.buildingId] = flag;
        FlagChanged.Raise(flag);
    }

    /// <summary>The server has answered who is the best now.</summary>
    protected void TakeFighters(IEnumerable<CampBattleRank> fighters)
    {
        Fighters.Clear();
        Fighters.AddRange(fighters);
        Ranked.Raise(this);
    }

    /// <summary>The server says who was the best at the end.</summary>
    protected void TakeRanks(IEnumerable<CampBattleRank> ranks)
    {
        battleRankDic.Clear();
        foreach (var one in ranks)
            battleRankDic[one.rank] = one;
        Settled.Raise(this);
    }

    /// <summary>Shows a moment later how it ended, if the role is still there.</summary>
    protected void ShowResult(BattleOutcome outcome) => TimerManager.AddDelayTimer(CampOver, SecondsUntilResult, _ =>
    {
        if (IsInside)
            UIManager.CreatePanel<CampBattleOverPanel>(window => window.Show(this, outcome));
    });

    /// <summary>A row of the table "BattleReward" as things; nothing for an unknown one.</summary>
    public List<PackDataViewBaseItem> AwardsOf(string reward) =>
        TemplateManager.GetTemplateData<BattleRewardData>()?.Find(reward) is { } row
            ? AwardManager.ConvertToList(Role.Get<Gains>().GetReward(row))
            : [];

    private void Announce(BattleState state, int seconds, string question)
    {
        bool isOn = state is BattleState.BATTLE_STATE_PREPARE or BattleState.BATTLE_STATE_START && seconds > 0;
        if (!isOn && state is not (BattleState.BATTLE_STATE_PREPARE or BattleState.BATTLE_STATE_START or BattleState.BATTLE_STATE_END))
            return;
        if (!isOn)
        {
            if (ComesOnce && state == BattleState.BATTLE_STATE_END)
                Role.Get<TimedActivities>().ForceUpdateTimedActivity(Activity, 0, TAState.Close);
            else
                Role.Get<TimedActivities>().Release(Activity);
            TimedActivities.CancelInvitation(Activity);
            return;
        }

        Role.Get<TimedActivities>().ForceUpdateTimedActivity(Activity, seconds, TAState.Open, onClick: Join);
        if (question.Length > 0)
            Role.Get<TimedActivities>().Invite(Activity, TextManager.GetString(question), Join, "CampBattle_Join", "CampBattle_Leave");
    }
}

/// <summary>How a battle ended for the player.</summary>
/// <param name="ScoreAwards">For what he has done himself.</param>
/// <param name="ResultAwards">For how his side has fared.</param>
/// <param name="Words">What is to be said of it where nobody has simply won or lost.</param>
public sealed record BattleOutcome(
    CampBattleResult Result, List<PackDataViewBaseItem> ScoreAwards, List<PackDataViewBaseItem> ResultAwards, string Words = "");
