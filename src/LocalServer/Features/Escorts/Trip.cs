/*
 * Runs one escort from the spawning of its cart to the award. The constructor marks the owner and
 * the helpers with the trip and schedules Update, which twice a second ends a lost trip, carries
 * on a fight or follows the driver. A player who drives past a place in s_events meets an ambush,
 * a riddle or a plea, once per trip; answers, boarding and robberies come in through the public
 * methods. While _robbers has entries, the cart is under attack and nobody can board. Each outcome
 * goes through End, which pays before it clears the roles' state.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.S2C_Escort_Sub_Msg;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>
/// The trip of a cart. Players meet an ambush, a riddle and a prisoner who begs to be freed. A cart without a driver is lost after a
/// while.
/// </summary>
public sealed class Trip
{
    public const string Yard = "escort_yard", Goal = "escort_goal";

    private const float MaxYardDistance = 15;
    private const float MaxBoardingDistance = 14;
    private const float ArrivalRadius = 12;
    private const float RiddleBonus = 0.2f;
    private const float BonusPerHelper = 0.1f;
    private const int NoGroup = -1;

    private static readonly TimeSpan s_updateInterval = TimeSpan.FromSeconds(0.5);
    private static readonly TimeSpan s_timeLimit = TimeSpan.FromMinutes(10);
    /// <summary>
    /// The unattended time runs only without a driver and outside fights. The longer limit holds
    /// while the owner has no scene.
    /// </summary>
    private static readonly TimeSpan s_unattendedLimit = TimeSpan.FromMinutes(3), s_offlineLimit = TimeSpan.FromMinutes(5);
    private static readonly TimeSpan s_fightTimeLimit = TimeSpan.FromSeconds(90);
    private static readonly TimeSpan s_riddleTimeLimit = TimeSpan.FromSeconds(25);
    private static readonly TimeSpan s_pleaTimeLimit = TimeSpan.FromSeconds(40);
    private static readonly TimeSpan s_removalDelay = TimeSpan.FromSeconds(5);

    /// <summary>
    /// UpdateDriving tries these in order and starts at most one per update. _pastEvents goes by
    /// position ID, so of two entries with the same ID only the first would start.
    /// </summary>
    private static readonly (string PositionId, Action<Trip> Start)[] s_events =
        [("escort_bridge", static trip => trip.Ambush()), ("escort_riddle", static trip => trip.AskRiddle()),
            ("escort_plea", static trip => trip.StartPlea())];

    /// <summary>
    /// Shared by all trips, so that simultaneous fights get different group numbers.
    /// </summary>
    private static int s_attackCount;

    private readonly HashSet<string> _pastEvents = [];
    private readonly List<Player> _helpers;
    private readonly TimeSpan _end = ServerLoop.Now + s_timeLimit;
    /// <summary>
    /// Doubles as the flag for a fight: IsAttacked stays true until EndFight clears the list, even
    /// if all robbers in it are dead.
    /// </summary>
    private readonly List<Fighter> _robbers = [];

    /// <summary>Riders who have left the game. At their next login, they get back on if they can.</summary>
    private readonly HashSet<Player> _keptSeats = [];

    /// <summary>The deposit for the cart at the start. A riddle may have brought a better cart since.</summary>
    private readonly string _deposit;
    private TimeSpan _lastUpdate = ServerLoop.Now;
    /// <summary>
    /// Each update adds half a second, however long the pause before it.
    /// </summary>
    private TimeSpan _unattendedTime;
    private TimeSpan _fightEnds;
    /// <summary>
    /// Zero while no plea is open, so that AnswerPlea finds the deadline passed.
    /// </summary>
    private TimeSpan _pleaEnds;
    private TimeSpan _riddleEnds;

    /// <summary>
    /// The owner must be in a scene, since the cart is put there. The order of steps counts: World
    /// reads Owner, and setting Bonus writes to the cart.
    /// </summary>
    public Trip(Player owner, Escort row, IEnumerable<Player> helpers)
    {
        (Owner, Row, Day, _deposit, _helpers) = (owner, row, owner.World.Today, row.EscortDeposit, [.. helpers]);
        Scene scene = owner.Scene!;
        Position yard = World.PositionOf(Yard);
        Cart = new Cart(World, row.EscortNpc, scene, yard.Towards(World.PositionOf("escort_bridge")));
        Cart.Entity.Set(ObjPropDefine.PropNation, owner.Nation);
        Cart.Entity.Set(ObjPropDefine.PropConvoyPlayer, new WideStr(owner.Name));
        foreach (Player player in Party)
        {
            player.State<CurrentTrip>().Trip = this;
            player.Set(ObjPropDefine.EscortWork, player == owner ? Cart.Driving : Cart.Guarding);
            player.Set("EscortNpc", Cart.Entity.Id);
            player.Set(ObjPropDefine.PropEscortState, (int)EscortStates.ESCORT_STATE_DOING);
            player.Set(ObjPropDefine.PropEscortID, row.ID);
        }
        Bonus = BonusPerHelper * _helpers.Count;
        World.Every(s_updateInterval, Update);
    }

    public Player Owner { get; }

    public Escort Row { get; private set; }

    public Cart Cart { get; }

    public bool IsForTeam => Row.EscortColor == (int)EscortColors.ESCORT_COLOR_ORANGE;

    public bool IsOver { get; private set; }

    /// <summary>The machine has just woken from sleep. Connections may be about to end, and messages may not reach the players.</summary>
    public bool IsDisconnecting { get; private set; }

    /// <summary>The day of the start. The trip counts towards that day's limit.</summary>
    public int Day { get; }

    public bool IsAttacked => _robbers.Count > 0;

    /// <summary>The open riddle; 0 for none.</summary>
    public int Riddle { get; private set; }

    public IEnumerable<Player> Party => _helpers.Prepend(Owner);

    private GameWorld World => Owner.World;

    /// <summary>The bonus on the award, as a share. Clients also show it above the cart.</summary>
    private float Bonus
    {
        // Stored on the owner, not in the trip, until ClearState sets it to 0. End therefore takes
        // its rate before it dismisses the party.
        get => Owner.Get(ObjPropDefine.RewardInccRate, 0f);
        set
        {
            Owner.Set(ObjPropDefine.RewardInccRate, value);
            Cart.Entity.Set(ObjPropDefine.PropInccReward, value);
        }
    }

    public static Trip? Of(Player player) => player.State<CurrentTrip>().Trip;

    public static void Send(Player player, S2C_Escort_Sub_Msg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, [message, .. values]);

    public static bool IsInYard(Player player) => Quests.Quests.IsAt(player, Yard, MaxYardDistance);

    /// <summary>Tells a player how the trip stands.</summary>
    public void SendCart(Player player)
    {
        Cart.FollowDriver();
        // A returning rider can board only once the scene is loaded. Remove makes this a single
        // attempt: if GetOn refuses, the seat isn't kept any longer.
        if (player.HasLoadedScene && _keptSeats.Remove(player))
            GetOn(player);
        if (player == Owner)
            SendOwnerState();
        if (Cart.Carries(player))
        {
            Send(player, S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC_END);
            return;
        }
        if (!SendCartPosition(player))
            return;
        // StartFight calls this method for the whole party, so this branch announces a new fight
        // as well as telling a returning player how much of it remains.
        if (IsAttacked)
            Send(player, S2C_ESCORT_SUB_MSG_EVENT_START, EscortActivity.ESCORT_EVENT_TYPE_ATTACKED, MillisecondsLeft(_fightEnds), 0);
        else if (player.Scene != Cart.Entity.Scene && player == Owner)
            Send(player, S2C_ESCORT_SUB_MSG_SHOW_TRANSMIT);
    }

    /// <summary>Returns false for a player in a run, from which no path leads to the cart.</summary>
    private bool SendCartPosition(Player player)
    {
        if (player.Scene?.Run is not null)
            return false;
        Send(player, S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC, Cart.Entity.Scene?.Number ?? 0, Cart.Entity.Position.X, Cart.Entity.Position.Z);
        return true;
    }

    /// <summary>Sends the remaining time, and all open questions again.</summary>
    private void SendOwnerState()
    {
        Send(Owner, S2C_ESCORT_SUB_MSG_ESCORT_TIME, MillisecondsLeft(_end), TaskType.Type.QUEST_TYPE_ESCORT);
        if (Riddle != 0)
            SendRiddle();
        if (ServerLoop.Now < _pleaEnds)
            Send(Owner, S2C_ESCORT_SUB_MSG_EVENT_START, EscortActivity.ESCORT_EVENT_TYPE_RELEASE, MillisecondsLeft(_pleaEnds), 0);
    }

    public void GetOn(Player player)
    {
        if (IsOver || player.IsDead || player.Duel is not null || Cart.Carries(player))
            return;
        // The distance is compared only within one scene, because positions in different scenes
        // have no common origin.
        if (IsAttacked || player.Scene != Cart.Entity.Scene || player.Position.DistanceTo(Cart.Entity.Position) > MaxBoardingDistance)
        {
            // The cart may have moved since its position was sent, so the player gets the new one.
            if (IsAttacked || Cart.Driver is null || !SendCartPosition(player))
                Refusals.Note(player, IsAttacked ? "escort_attacked" : "escort_go_there");
            return;
        }
        bool isOwner = player == Owner;
        // A cart that isn't for a team uses seat 0. On a team cart, the owner takes seat 1 and
        // helpers get a free one.
        Cart.SeatRider(player, !IsForTeam ? 0 : isOwner ? 1 : Cart.FreeSeat, isOwner ? Cart.Driving : Cart.Guarding);
        Send(player, S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC_END);
        // SeatTravellers calls GetOn again, but for helpers only, so the recursion stops there.
        if (isOwner)
            SeatTravellers();
    }

    public void GetOff(Player player)
    {
        if (!Cart.Carries(player))
            return;
        Cart.RemoveRider(player);
        // Must follow the removal, since SendCart gives a seated player no position of the cart.
        if (player.Scene is not null)
            SendCart(player);
    }

    /// <summary>Removes a rider who leaves the game, and remembers who it was.</summary>
    public void KeepSeat(Player player)
    {
        // Carries must be asked before the removal. Unlike GetOff, this sends the player nothing.
        if (Cart.Carries(player))
            _keptSeats.Add(player);
        Cart.RemoveRider(player);
    }

    public void CallHelpers()
    {
        // Travellers are brought to the cart directly; the loop then calls the online helpers who
        // still aren't on it.
        SeatTravellers();
        foreach (Player helper in _helpers.Where(helper => helper.IsOnline && !Cart.Carries(helper)))
        {
            SendCartPosition(helper);
            Send(helper, S2C_ESCORT_SUB_MSG_CALL_RESPONSE);
        }
    }

    public void AnswerPlea(bool isFreed)
    {
        // This also drops a second answer, because the first one sets the deadline back to zero.
        if (ServerLoop.Now > _pleaEnds)
            return;
        _pleaEnds = default;
        if (isFreed)
            End(EscortStates.ESCORT_STATE_FREE);
    }

    /// <summary>A right answer brings a better cart or, from purple on, a bonus.</summary>
    public void AnswerRiddle(bool isRight)
    {
        // CancelRiddle comes here with a wrong answer, so a timeout, a fight and the end of the
        // trip close the question on the client in the same way.
        Riddle = 0;
        Owner.Send(CallbackDefine.SERVER_CUSTOMMSG_ANSWER, Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_STOP);
        if (!isRight)
            return;
        int color = Row.EscortColor;
        // Looks for the next colour with the same lowest level. If the table has no such row, the
        // bonus below is given instead.
        if (color < (int)EscortColors.ESCORT_COLOR_PURPLE
            && World.Tables.Get<EscortData>().GetAll()
                .FirstOrDefault(row => row.EscortColor == color + 1 && row.LowerLvl == Row.LowerLvl) is { } betterRow)
        {
            // Pay reads the award and the coins from Row at the end, so this changes the payment.
            // The spawned cart stays the same.
            Row = betterRow;
            Owner.Set(ObjPropDefine.PropEscortID, betterRow.ID);
            Send(Owner, S2C_ESCORT_SUB_MSG_COLOR_IMPROVE, color, betterRow.EscortColor);
        }
        else
        {
            // With one helper, the bonus grows from 0.1 to 0.3, and End passes on a rate of 1.3.
            Bonus += RiddleBonus;
            Notices.Show(Owner, "escort_riddle_right");
        }
    }

    /// <summary>Lets a traveller attack the owner to rob the cart.</summary>
    public void StartRobbery(Player robber)
    {
        // StartFight would add to _robbers and restart the time limit, so a second attack during a
        // fight is kept out here.
        if (IsAttacked || IsOver || Owner.Scene is not { Run: null } scene || scene.IsSafe(Owner.Position)
            || robber.Controller is CombatController || _helpers.Contains(robber))
            return;
        robber.GoTo(scene, Owner.Position.Ahead(8));
        robber.Set(ObjPropDefine.PropChaseName, Owner.Name);
        Owner.Set(ObjPropDefine.PropChaseName, robber.Name);
        RivalController.TakeOver(robber, Owner);
        StartFight([robber]);
    }

    /// <param name="robber">The role that has robbed the cart, if any.</param>
    public void End(EscortStates outcome, Player? robber = null)
    {
        // The first outcome wins. A later call, such as freeing the prisoner just after the cart
        // was lost, must not pay again.
        if (IsOver)
            return;
        IsOver = true;
        CancelRiddle();
        // Needs the complete party, since it takes each member out of the fight group.
        EndFight();
        Cart.RemoveRiders();
        Cart.Entity.SetPosition(Cart.Entity.Position);
        World.After(s_removalDelay, () => Cart.Entity.Scene?.Remove(Cart.Entity));
        float rate = 1 + Bonus;
        // The pattern binds before the &&, so an empty deposit is skipped for both outcomes. With
        // a robbed or lost cart, the deposit is gone.
        if (outcome is EscortStates.ESCORT_STATE_SUCCESS or EscortStates.ESCORT_STATE_FREE && _deposit.Length > 0)
            Awards.Give(Owner, _deposit, "letter_escort");
        if (robber is not null)
        {
            Social.Foes.AddEnemy(Owner, robber);
            // The robber gets half of the award, as the owner does in Pay for a robbed cart, but
            // no coins.
            Pay.GiveAward(robber, Row.SucceedReward, Pay.RobbedShare, 0);
            Send(robber, S2C_ESCORT_SUB_MSG_SHOW_REWARD_ROB, Pay.RobbedShare, Row.SucceedReward);
            DailyProgress.CountActivity(robber, ActivityKind.DAILY_ACTIVITY_TYPE_ESCORT_ROB);
        }
        if (Owner.Traveller is null)
            Pay.PayParty(this, outcome, rate, _helpers);
        // The copy is needed because Dismiss removes helpers from the list that Party reads.
        // PayParty needs that list in full and so comes first.
        foreach (Player player in Party.ToArray())
            Dismiss(player);
        // Twice the delay is ten seconds; the cart is removed after five.
        if (Owner.Traveller is not null)
            World.After(s_removalDelay * 2, Owner.ReturnToRoute);
    }

    /// <summary>Resets a role to the state without a trip.</summary>
    public static void ClearState(Player player)
    {
        player.State<CurrentTrip>().Trip = null;
        player.Notes<Contracts>().Paid = "";
        foreach (string property in (string[])[ObjPropDefine.PropEscortID, ObjPropDefine.PropEscortState, ObjPropDefine.EscortWork,
            ObjPropDefine.SeatOrder, ObjPropDefine.AutoGetOn, ObjPropDefine.CurAction])
            player.Set(property, 0);
        player.Set(ObjPropDefine.RewardInccRate, 0f);
        player.Set(ObjPropDefine.PropLinkNpc, ObjectID.zero);
        player.Set(ObjPropDefine.PropGroupID, NoGroup);
        // Update takes a missing quest as giving up, so the quest has to stay until the trip is
        // over.
        Quests.Quests.Remove(player, Escorts.Quest);
    }

    /// <summary>
    /// A deadline that has passed gives 0, not a negative time.
    /// </summary>
    private static int MillisecondsLeft(TimeSpan end) => (int)Math.Max(0, (end - ServerLoop.Now).TotalMilliseconds);

    private void Dismiss(Player player)
    {
        _helpers.Remove(player);
        ClearState(player);
    }

    private void SeatTravellers()
    {
        foreach (Player helper in _helpers
            .Where(helper => helper.Traveller is not null && !Cart.Carries(helper) && helper.Scene is not null))
        {
            // GetOn refuses the dead and those beyond the boarding distance, so a traveller is
            // moved and revived first.
            if (helper.Scene != Cart.Entity.Scene || helper.Position.DistanceTo(Cart.Entity.Position) > MaxBoardingDistance)
                helper.GoTo(Cart.Entity.Scene!, Cart.Entity.Position);
            helper.Revive();
            GetOn(helper);
        }
    }

    /// <summary>
    /// The gap since the last update also reveals a machine that has slept: if it exceeds the idle
    /// timeout, IsDisconnecting is set until the next update, and Pay can send the owner's award by
    /// letter.
    /// </summary>
    private bool Update()
    {
        if (IsOver)
            return false;
        (IsDisconnecting, _lastUpdate) = (ServerLoop.Now - _lastUpdate > ConnectionListener.IdleTimeout, ServerLoop.Now);
        bool isGivenUp = Owner.Traveller is null && Owner.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, Escorts.Quest) < 0;
        // Done before the driver is checked below, so that a dead driver counts as none in the
        // same update.
        foreach (Player dead in Party.Where(player => player.IsDead && Cart.Carries(player)).ToArray())
            GetOff(dead);
        // A driver or a fight resets the sum. The limit of 180 seconds is passed at the 361st
        // unattended update in a row, with 180.5.
        _unattendedTime = Cart.Driver is null && !IsAttacked ? _unattendedTime + s_updateInterval : TimeSpan.Zero;
        // These checks come first, so the time limit of the trip holds during a fight, too.
        if (isGivenUp || ServerLoop.Now > _end || _unattendedTime > (Owner.Scene is null ? s_offlineLimit : s_unattendedLimit))
            End(EscortStates.ESCORT_STATE_LOSE);
        else if (IsAttacked)
            UpdateFight();
        else if (Cart.Driver is { } driver)
            UpdateDriving(driver);
        return !IsOver;
    }

    private void UpdateDriving(Player driver)
    {
        Cart.FollowDriver();
        if (Quests.Quests.IsAt(driver, Goal, ArrivalRadius))
        {
            End(EscortStates.ESCORT_STATE_SUCCESS);
            return;
        }
        foreach ((string positionId, Action<Trip> start) in driver.Traveller is null ? s_events : [])
        {
            if (!_pastEvents.Contains(positionId) && Quests.Quests.IsAt(driver, positionId, ArrivalRadius))
            {
                // Noted before the start, because the cart may be within the radius for several
                // updates.
                _pastEvents.Add(positionId);
                start(this);
                return;
            }
        }
    }

    private void Ambush()
    {
        Position position = Cart.Entity.Position;
        // One helper makes three bandits, offset from the cart by (5, -3), (6, -0.5) and (7, 2) in
        // X and Z. The array matters: a lazy sequence would spawn new bandits on each pass.
        Fighter[] band = [.. Enumerable.Range(0, 2 + _helpers.Count)
            .Select(i => (Fighter)World.Spawn("bandit", Cart.Entity.Scene!,
                position with { X = position.X + 5 + i, Z = position.Z - 3 + (2.5f * i) }))];
        foreach (Monster robber in band.OfType<Monster>())
            robber.RaiseLevelFor(Owner);
        StartFight(band);
    }

    /// <summary>Makes all riders get off and fight. Clients start auto combat once a role has a group.</summary>
    private void StartFight(Fighter[] band)
    {
        // SendCart below announces the fight from _robbers and _fightEnds, so both are set first.
        // The riders must be off by then, or it would return before the announcement.
        _robbers.AddRange(band);
        _fightEnds = ServerLoop.Now + s_fightTimeLimit;
        CancelRiddle();
        Cart.RemoveRiders();
        // The first fight gets 2, the 99,999th gets 1.
        int group = (++s_attackCount % 99_999) + 1;
        foreach (Player player in Party)
        {
            player.Set(ObjPropDefine.PropGroupID, group);
            SendCart(player);
        }
        Position position = Cart.Entity.Position;
        foreach (Player other in Cart.Entity.Scene!.Players.Except(Party))
            Send(other, S2C_ESCORT_SUB_MSG_PROS_TIPS, Owner.Nation, Row.EscortColor, Cart.Entity.Scene.Number, position.X, position.Z);
    }

    private void UpdateFight()
    {
        // Checked before the robbers, so the owner's death loses the cart even if the last robber
        // has fallen, too. Running out of time counts as robbed.
        if (Owner.IsDead || ServerLoop.Now > _fightEnds)
        {
            End(EscortStates.ESCORT_STATE_ROB);
        }
        else if (_robbers.TrueForAll(robber => robber.IsDead || robber.Scene != Cart.Entity.Scene))
        {
            // Robbers who have left the cart's scene count as beaten, so the fight doesn't wait
            // for them.
            EndFight();
        }
    }

    private void EndFight()
    {
        if (!IsAttacked)
            return;
        foreach (Fighter robber in _robbers)
        {
            // A robbing traveller stays in the world and only loses its target; living bandits are
            // removed.
            if (robber is Player traveller)
                traveller.Set(ObjPropDefine.PropChaseName, "");
            else if (!robber.IsDead)
                robber.Scene?.Remove(robber);
        }
        // Lifts the attack but seats nobody, so the unattended time runs until someone drives
        // again.
        _robbers.Clear();
        Duels.Bounties.ShowTarget(Owner);
        foreach (Player player in Party)
        {
            player.Set(ObjPropDefine.PropGroupID, NoGroup);
            Send(player, S2C_ESCORT_SUB_MSG_EVENT_END, EscortActivity.ESCORT_EVENT_TYPE_ATTACKED);
        }
    }

    private void AskRiddle()
    {
        // Only questions with a rule are drawn, so mini-games don't come up here. The table needs
        // at least one rule, and an Id of 0 would read as no riddle.
        QuizRule[] riddles = [.. World.Rules.Get<QuizRules>().GetAll()];
        Riddle = riddles[Random.Shared.Next(riddles.Length)].Id;
        _riddleEnds = ServerLoop.Now + s_riddleTimeLimit;
        SendRiddle();
        // After an early answer, the timer finds Riddle at 0 and does nothing. Since a trip asks
        // one riddle, it can't close a later one.
        World.After(s_riddleTimeLimit, CancelRiddle);
    }

    /// <summary>
    /// Sends the time that remains in whole seconds, so a repeat doesn't restart the countdown.
    /// </summary>
    private void SendRiddle() => Owner.Send(
        CallbackDefine.SERVER_CUSTOMMSG_ANSWER, Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_RESOPND,
        Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT, Riddle, (int)(_riddleEnds - ServerLoop.Now).TotalSeconds);

    private void CancelRiddle()
    {
        if (Riddle != 0)
            AnswerRiddle(isRight: false);
    }

    private void StartPlea()
    {
        // This needs no timer: AnswerPlea checks the deadline, and without an answer the trip just
        // goes on.
        _pleaEnds = ServerLoop.Now + s_pleaTimeLimit;
        Send(Owner, S2C_ESCORT_SUB_MSG_EVENT_START, EscortActivity.ESCORT_EVENT_TYPE_RELEASE, MillisecondsLeft(_pleaEnds), 1);
    }

    private sealed class CurrentTrip
    {
        public Trip? Trip { get; set; }
    }
}
