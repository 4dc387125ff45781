using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The state of one kind of battle. Outside its scene, only its phase is known, and how to join it. Inside, the buildings and the result
/// are known, too. The next scene begins without any of this.
/// </summary>
public abstract class BattleFeature : RoleFeature
{
    private const string ResultTimer = "CampOver";
    private const double SecondsUntilResult = 3.5;

    private double _end;

    public BattleState battleState { get; private set; }

    /// <summary>The server's id for the battle, in battles that need it for the request to join.</summary>
    public int campBattleId { get; protected set; }

    /// <summary>The seconds until the fight begins or ends.</summary>
    public int SecondsLeft => Math.Max(0, (int)Math.Ceiling(_end - World.Current.Clock.RealTime));

    /// <summary>The buildings for which the sides fight, by their ids in the table of buildings.</summary>
    public Dictionary<string, CampBattleMapInfo> battleFlagInfo { get; } = [];

    /// <summary>The final ranking, by rank.</summary>
    public SortedDictionary<int, CampBattleRank> battleRankDic { get; } = [];

    /// <summary>The current ranking. Empty until the server has sent it.</summary>
    public List<CampBattleRank> Fighters { get; } = [];

    /// <summary>Raised when the phase or its end is set.</summary>
    public Listeners<BattleFeature> StateChanged { get; } = new();

    /// <summary>Raised with the new state of a building.</summary>
    public Listeners<CampBattleMapInfo> FlagChanged { get; } = new();

    /// <summary>Raised when the current ranking of fighters or guilds has arrived.</summary>
    public Listeners<BattleFeature> Ranked { get; } = new();

    /// <summary>Raised for the window with the final result, parts of which may arrive while it is open.</summary>
    public Listeners<BattleFeature> Settled { get; } = new();

    /// <summary>
    /// The final points of the role's own side and of the other one. Null until they are known, and in battles that don't show them.
    /// </summary>
    public virtual (int Own, int Other)? Scores => null;

    /// <summary>The role's own rank, for rankings that don't contain it. 0 if the server hasn't sent it.</summary>
    public virtual int OwnRank => 0;

    /// <summary>Whether an entry of the ranking is the role itself.</summary>
    public virtual bool IsOwn(CampBattleRank entry) => entry.name == Role.Name;

    /// <summary>The loot of the role's own side, if the battle has any.</summary>
    public virtual BattleResResult? Loot => null;

    /// <summary>The ranking of guilds, in battles between several of them.</summary>
    public List<CampBattleRank> Groups { get; } = [];

    /// <summary>The text keys of two columns in the final ranking: the fighter's group, and the points.</summary>
    public virtual (string Group, string Points) Titles => ("CampBattle_OrgName", "CampBattle_PointName");

    /// <summary>The text key of the ranking's column after kills and deaths.</summary>
    public virtual string HelpTitle => "CampBattle_Help";

    /// <summary>
    /// The destination of a role in auto combat that sees no enemy. Null while nobody fights, and if there is nothing left to fight for.
    /// </summary>
    public Vector3? Front =>
        battleState is BattleState.BATTLE_STATE_START or BattleState.BATTLE_STATE_COUNTDOWN && Goals.ToArray() is [_, ..] goals
        ? goals.MinBy(position => Vector3.DistanceSquared(position, Role.Position)) : null;

    /// <summary>The positions to which <see cref="Front"/> may lead.</summary>
    protected abstract IEnumerable<Vector3> Goals { get; }

    public virtual bool IsInside => GameSceneManager.GetSceneMode() == Scene;

    protected abstract SceneMode Scene { get; }

    protected abstract ActivityKind Activity { get; }

    /// <summary>The type of its barriers in the table "CampBattlePass", or 0.</summary>
    protected virtual int Doors => 0;

    /// <summary>The type of its buildings in the table "BattleBuilding" that a king can choose for a skill, or 0.</summary>
    public virtual byte KingsBuildings => 0;

    /// <summary>Whether the activity is over after one battle. Otherwise another battle may follow in the same hours.</summary>
    protected virtual bool ComesOnce => false;

    /// <summary>Whether the player may use every function of the menu there.</summary>
    public virtual bool KeepsAllFunctions => false;

    public abstract void Join();

    public abstract void Leave();

    /// <summary>Requests the current ranking. If it is null, there is no button for it.</summary>
    public virtual Action? RequestRanking => null;

    /// <summary>Whether the ranking has buttons that add friends.</summary>
    public virtual bool OffersFriends => false;

    /// <summary>Requests the ranking of guilds. If it is null, there is no such ranking.</summary>
    public virtual Action? RequestGroups => null;

    /// <summary>The next scene must not show the result.</summary>
    public override void OnLeave() => TimerManager.Destroy(ResultTimer);

    /// <summary>Sets the phase and the remaining seconds.</summary>
    /// <param name="question">The text key of the question whether to join, for a role that is elsewhere. Empty asks nothing.</param>
    protected void SetState(BattleState state, int seconds, string question = "")
    {
        (battleState, _end) = (state, World.Current.Clock.RealTime + seconds);
        if (IsInside)
            SetDoors(state);
        else
            UpdateActivity(state, seconds, question);
        StateChanged.Raise(this);
    }

    /// <summary>Closes or opens the barriers between the sides.</summary>
    protected virtual void SetDoors(BattleState state)
    {
        if (state == BattleState.BATTLE_STATE_PREPARE)
            Role.Get<BattleDoors>().StartDoor(Doors);
        else
            Role.Get<BattleDoors>().OverDoor();
    }

    protected static Vector3 PositionOf(BattleBuilding row) => new(row.PosX, 0, row.PosZ);

    protected void SetFlag(CampBattleMapInfo flag)
    {
        battleFlagInfo[flag.buildingId] = flag;
        FlagChanged.Raise(flag);
    }

    /// <summary>Sets the current ranking.</summary>
    protected void SetFighters(IEnumerable<CampBattleRank> fighters)
    {
        Fighters.Clear();
        Fighters.AddRange(fighters);
        Ranked.Raise(this);
    }

    /// <summary>Sets the final ranking.</summary>
    protected void SetRanks(IEnumerable<CampBattleRank> ranks)
    {
        battleRankDic.Clear();
        foreach (var fighter in ranks)
            battleRankDic[fighter.rank] = fighter;
        Settled.Raise(this);
    }

    /// <summary>Shows the result after a moment, if the role is still there.</summary>
    protected void ShowResult(BattleOutcome outcome) => TimerManager.AddDelayTimer(ResultTimer, SecondsUntilResult, _ =>
    {
        if (IsInside)
            UIManager.CreatePanel<CampBattleOverPanel>(window => window.Show(this, outcome));
    });

    /// <summary>The items of a row in the table "BattleReward". Empty if there is no such row.</summary>
    public List<PackDataViewBaseItem> AwardsOf(string reward) =>
        TemplateManager.GetTemplateData<BattleRewardData>()?.Find(reward) is { } row
            ? AwardManager.ConvertToList(Role.Get<Gains>().GetReward(row))
            : [];

    private void UpdateActivity(BattleState state, int seconds, string question)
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

/// <summary>The result of a battle for the player.</summary>
/// <param name="ScoreAwards">The awards for the player's own score or rank.</param>
/// <param name="ResultAwards">The awards for the result of the player's side.</param>
/// <param name="Text">Shown for a result of <see cref="CampBattleResult.BATTLE_RESULT_NONE"/>.</param>
public sealed record BattleOutcome(
    CampBattleResult Result, List<PackDataViewBaseItem> ScoreAwards, List<PackDataViewBaseItem> ResultAwards, string Text = "");
