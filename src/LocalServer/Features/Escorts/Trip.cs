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
/// The way of a cart from Willow Ford to Herongate. On it robbers wait, somebody asks a riddle, and the prisoner begs to be let go. Whoever
/// has the cart may get off and on; left alone for too long, it is lost.
/// </summary>
public sealed class Trip
{
    public const string Yard = "escort_yard", Goal = "escort_goal";

    private const float ByTheYard = 15;
    private const float ByTheCart = 14;
    private const float AtThePlace = 12;
    private const float WonderRate = 0.2f;
    private const float RateOfEachFriend = 0.1f;
    private const int Nobody = -1;

    private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(0.5);
    private static readonly TimeSpan s_lasts = TimeSpan.FromMinutes(10);
    private static readonly TimeSpan s_offIt = TimeSpan.FromMinutes(3), s_away = TimeSpan.FromMinutes(5);
    private static readonly TimeSpan s_fightLasts = TimeSpan.FromSeconds(90);
    private static readonly TimeSpan s_riddleLasts = TimeSpan.FromSeconds(25);
    private static readonly TimeSpan s_pleaLasts = TimeSpan.FromSeconds(40);
    private static readonly TimeSpan s_fades = TimeSpan.FromSeconds(5);

    private static readonly (string Place, Action<Trip> Happens)[] s_events =
        [("escort_bridge", static trip => trip.Ambush()), ("escort_riddle", static trip => trip.AskRiddle()),
            ("escort_plea", static trip => trip.Plead())];

    private static int s_attacks;

    private readonly HashSet<string> _had = [];
    private readonly List<Player> _helpers;
    private readonly TimeSpan _end = ServerLoop.Now + s_lasts;
    private readonly List<Fighter> _robbers = [];

    /// <summary>Who lost his connection while he sat there.</summary>
    private readonly HashSet<Player> _keptSeats = [];

    /// <summary>What the owner has left for the cart with which he set out, even if it is a better one now.</summary>
    private readonly string _deposit;
    private TimeSpan _beat = ServerLoop.Now;
    private TimeSpan _idle;
    private TimeSpan _fightEnds;
    private TimeSpan _pleaEnds;
    private TimeSpan _riddleEnds;

    public Trip(Player owner, Escort row, IEnumerable<Player> helpers)
    {
        (Owner, Row, Day, _deposit, _helpers) = (owner, row, owner.World.Today, row.EscortDeposit, [.. helpers]);
        Scene scene = owner.Scene!;
        Place yard = World.PlaceOf(Yard);
        Cart = new Cart(World, row.EscortNpc, scene, yard.Towards(World.PlaceOf("escort_bridge")));
        Cart.Body.Set(ObjPropDefine.PropNation, owner.Nation);
        Cart.Body.Set(ObjPropDefine.PropConvoyPlayer, new WideStr(owner.Name));
        foreach (Player player in Party)
        {
            player.State<OnTrip>().Trip = this;
            player.Set(ObjPropDefine.EscortWork, player == owner ? Cart.Drives : Cart.Guards);
            player.Set("EscortNpc", Cart.Body.Id);
            player.Set(ObjPropDefine.PropEscortState, (int)EscortStates.ESCORT_STATE_DOING);
            player.Set(ObjPropDefine.PropEscortID, row.ID);
        }
        Extra = RateOfEachFriend * _helpers.Count;
        World.Every(s_beat, GoOn);
    }

    public Player Owner { get; }

    public Escort Row { get; private set; }

    public Cart Cart { get; }

    public bool IsForTeam => Row.EscortColor == (int)EscortColors.ESCORT_COLOR_ORANGE;

    public bool IsOver { get; private set; }

    /// <summary>The machine has slept until now, and all connections are about to end: what players are told doesn't reach them.</summary>
    public bool IsUnheard { get; private set; }

    /// <summary>The day on which it has set out, of whose carts it is one.</summary>
    public int Day { get; }

    public bool IsAttacked => _robbers.Count > 0;

    /// <summary>The riddle that is open; 0 for none.</summary>
    public int Riddle { get; private set; }

    public IEnumerable<Player> Party => _helpers.Prepend(Owner);

    private GameWorld World => Owner.World;

    /// <summary>By which share it brings more than usual. That stands above the cart, too.</summary>
    private float Extra
    {
        get => Owner.Get(ObjPropDefine.RewardInccRate, 0f);
        set
        {
            Owner.Set(ObjPropDefine.RewardInccRate, value);
            Cart.Body.Set(ObjPropDefine.PropInccReward, value);
        }
    }

    public static Trip? Of(Player player) => player.State<OnTrip>().Trip;

    public static void Tell(Player player, S2C_Escort_Sub_Msg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, [about, .. values]);

    public static bool IsInYard(Player player) => Quests.Quests.IsAt(player, Yard, ByTheYard);

    /// <summary>Tells a client that has forgotten it, as in each scene, where the cart is.</summary>
    public void Show(Player player)
    {
        Cart.Follow();
        if (_keptSeats.Remove(player))
            GetOn(player);
        if (player == Owner)
            ShowOwner();
        if (Cart.Carries(player))
        {
            Tell(player, S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC_END);
            return;
        }
        if (!ShowWay(player))
            return;
        if (IsAttacked)
            Tell(player, S2C_ESCORT_SUB_MSG_EVENT_START, EscortActivity.ESCORT_EVENT_TYPE_ATTACKED, Left(_fightEnds), 0);
        else if (player.Scene != Cart.Body.Scene && player == Owner)
            Tell(player, S2C_ESCORT_SUB_MSG_SHOW_TRANSMIT);
    }

    /// <summary>False in a battle or a dungeon, out of which nothing leads there.</summary>
    private bool ShowWay(Player player)
    {
        if (player.Scene?.Run is not null)
            return false;
        Tell(player, S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC, Cart.Body.Scene?.Number ?? 0, Cart.Body.Place.X, Cart.Body.Place.Z);
        return true;
    }

    /// <summary>Whatever he was asked, he is asked again.</summary>
    private void ShowOwner()
    {
        Tell(Owner, S2C_ESCORT_SUB_MSG_ESCORT_TIME, Left(_end), TaskType.Type.QUEST_TYPE_ESCORT);
        if (Riddle != 0)
            TellRiddle();
        if (ServerLoop.Now < _pleaEnds)
            Tell(Owner, S2C_ESCORT_SUB_MSG_EVENT_START, EscortActivity.ESCORT_EVENT_TYPE_RELEASE, Left(_pleaEnds), 0);
    }

    /// <summary>Gets on, if the cart is at hand and nobody fights for it.</summary>
    public void GetOn(Player player)
    {
        if (player.IsDead || player.Bout is not null || Cart.Carries(player))
            return;
        if (IsAttacked || player.Scene != Cart.Body.Scene || player.Place.DistanceTo(Cart.Body.Place) > ByTheCart)
        {
            // It has driven on since he was told where it is: he goes after it.
            if (IsAttacked || Cart.Driver is null || !ShowWay(player))
                Refusals.Note(player, IsAttacked ? "escort_attacked" : "escort_go_there");
            return;
        }
        bool isOwner = player == Owner;
        Cart.Seat(player, !IsForTeam ? 0 : isOwner ? 1 : Cart.FreeSeat, isOwner ? Cart.Drives : Cart.Guards);
        Tell(player, S2C_ESCORT_SUB_MSG_FIND_ESCORT_NPC_END);
        if (isOwner)
            CallTravellers();
    }

    public void GetOff(Player player)
    {
        if (!Cart.Carries(player))
            return;
        Cart.Unseat(player);
        if (player.Scene is not null)
            Show(player);
    }

    /// <summary>
    /// Somebody stops playing. He finds his seat when he comes back, and if the cart is home by then, what it has brought him.
    /// </summary>
    public void Leave(Player player)
    {
        if (Cart.Carries(player))
            _keptSeats.Add(player);
        Cart.Unseat(player);
    }

    /// <summary>Those who went along get on again by themselves, and players are asked.</summary>
    public void Call()
    {
        CallTravellers();
        foreach (Player helper in _helpers.Where(helper => helper.IsPlayed && !Cart.Carries(helper)))
        {
            ShowWay(helper);
            Tell(helper, S2C_ESCORT_SUB_MSG_CALL_RESPONSE);
        }
    }

    public void AnswerPlea(bool isFreed)
    {
        if (ServerLoop.Now > _pleaEnds)
            return;
        _pleaEnds = default;
        if (isFreed)
            End(EscortStates.ESCORT_STATE_FREE);
    }

    /// <summary>Whoever knows the answer gets a better cart, or the best of it.</summary>
    public void AnswerRiddle(bool isRight)
    {
        Riddle = 0;
        Owner.Send(CallbackDefine.SERVER_CUSTOMMSG_ANSWER, Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_STOP);
        if (!isRight)
            return;
        int old = Row.EscortColor;
        if (old < (int)EscortColors.ESCORT_COLOR_PURPLE
            && World.Tables.Get<EscortData>().GetAll()
                .FirstOrDefault(row => row.EscortColor == old + 1 && row.LowerLvl == Row.LowerLvl) is { } better)
        {
            Row = better;
            Owner.Set(ObjPropDefine.PropEscortID, better.ID);
            Tell(Owner, S2C_ESCORT_SUB_MSG_COLOR_IMPROVE, old, better.EscortColor);
        }
        else
        {
            Extra += WonderRate;
            Notices.Tell(Owner, "escort_riddle_right");
        }
    }

    /// <summary>A traveller wants the cart.</summary>
    public void Raid(Player robber)
    {
        if (IsAttacked || IsOver || Owner.Scene is not { Run: null } scene || scene.IsSafe(Owner.Place)
            || robber.Mind is Warrior || _helpers.Contains(robber))
            return;
        robber.GoTo(scene, Owner.Place.Ahead(8));
        robber.Set(ObjPropDefine.PropChaseName, Owner.Name);
        Owner.Set(ObjPropDefine.PropChaseName, robber.Name);
        Rival.Begin(robber, Owner);
        Attack([robber]);
    }

    /// <param name="robber">Who has taken it from him, if it was one.</param>
    public void End(EscortStates how, Player? robber = null)
    {
        if (IsOver)
            return;
        IsOver = true;
        ForgetRiddle();
        Calm();
        Cart.Empty();
        Cart.Body.Stand(Cart.Body.Place);
        World.After(s_fades, () => Cart.Body.Scene?.Remove(Cart.Body));
        float rate = 1 + Extra;
        if (how is EscortStates.ESCORT_STATE_SUCCESS or EscortStates.ESCORT_STATE_FREE && _deposit.Length > 0)
            Awards.Give(Owner, _deposit, "letter_escort");
        if (robber is not null)
        {
            Social.Foes.Remember(Owner, robber);
            Pay.Give(robber, Row.SucceedReward, Pay.Half, 0);
            Tell(robber, S2C_ESCORT_SUB_MSG_SHOW_REWARD_ROB, Pay.Half, Row.SucceedReward);
            Days.Done(robber, ActivityKind.DAILY_ACTIVITY_TYPE_ESCORT_ROB);
        }
        if (Owner.Traveller is null)
            Pay.Settle(this, how, rate, _helpers);
        foreach (Player player in Party.ToArray())
            Dismiss(player);
        if (Owner.Traveller is not null)
            World.After(s_fades * 2, Owner.Wander);
    }

    /// <summary>He has nothing to do with any cart.</summary>
    public static void Forget(Player player)
    {
        player.State<OnTrip>().Trip = null;
        player.Notes<Contracts>().Paid = "";
        foreach (string number in (string[])[ObjPropDefine.PropEscortID, ObjPropDefine.PropEscortState, ObjPropDefine.EscortWork,
            ObjPropDefine.SeatOrder, ObjPropDefine.AutoGetOn, ObjPropDefine.CurAction])
            player.Set(number, 0);
        player.Set(ObjPropDefine.RewardInccRate, 0f);
        player.Set(ObjPropDefine.PropLinkNpc, ObjectID.zero);
        player.Set(ObjPropDefine.PropGroupID, Nobody);
        Quests.Quests.Withdraw(player, Escorts.Quest);
    }

    private static int Left(TimeSpan end) => (int)Math.Max(0, (end - ServerLoop.Now).TotalMilliseconds);

    private void Dismiss(Player player)
    {
        _helpers.Remove(player);
        Forget(player);
    }

    private void CallTravellers()
    {
        foreach (Player helper in _helpers
            .Where(helper => helper.Traveller is not null && !Cart.Carries(helper) && helper.Scene is not null))
        {
            if (helper.Scene != Cart.Body.Scene || helper.Place.DistanceTo(Cart.Body.Place) > ByTheCart)
                helper.GoTo(Cart.Body.Scene!, Cart.Body.Place);
            helper.Rise();
            GetOn(helper);
        }
    }

    private bool GoOn()
    {
        if (IsOver)
            return false;
        (IsUnheard, _beat) = (ServerLoop.Now - _beat > Doorkeeper.LongestSilence, ServerLoop.Now);
        bool isGivenUp = Owner.Traveller is null && Owner.Record(DataViewRecordNameDefine.TaskRecordId).Find(0, Escorts.Quest) < 0;
        foreach (Player dead in Party.Where(one => one.IsDead && Cart.Carries(one)).ToArray())
            GetOff(dead);
        _idle = Cart.Driver is null && !IsAttacked ? _idle + s_beat : TimeSpan.Zero;
        if (isGivenUp || ServerLoop.Now > _end || _idle > (Owner.Scene is null ? s_away : s_offIt))
            End(EscortStates.ESCORT_STATE_LOSE);
        else if (IsAttacked)
            WatchFight();
        else if (Cart.Driver is { } driver)
            Drive(driver);
        return !IsOver;
    }

    private void Drive(Player driver)
    {
        Cart.Follow();
        if (Quests.Quests.IsAt(driver, Goal, AtThePlace))
        {
            End(EscortStates.ESCORT_STATE_SUCCESS);
            return;
        }
        foreach ((string place, Action<Trip> happens) in driver.Traveller is null ? s_events : [])
        {
            if (!_had.Contains(place) && Quests.Quests.IsAt(driver, place, AtThePlace))
            {
                _had.Add(place);
                happens(this);
                return;
            }
        }
    }

    private void Ambush()
    {
        Place cart = Cart.Body.Place;
        Fighter[] band = [.. Enumerable.Range(0, 2 + _helpers.Count)
            .Select(i => (Fighter)World.Summon("bandit", Cart.Body.Scene!, cart with { X = cart.X + 5 + i, Z = cart.Z - 3 + (2.5f * i) }))];
        foreach (Monster robber in band.OfType<Monster>())
            robber.LieInWaitFor(Owner);
        Attack(band);
    }

    /// <summary>All get off and fight. Clients let a role fight by itself once it has a group.</summary>
    private void Attack(Fighter[] band)
    {
        _robbers.AddRange(band);
        _fightEnds = ServerLoop.Now + s_fightLasts;
        ForgetRiddle();
        Cart.Empty();
        int group = (++s_attacks % 99_999) + 1;
        foreach (Player player in Party)
        {
            player.Set(ObjPropDefine.PropGroupID, group);
            Show(player);
        }
        Place place = Cart.Body.Place;
        foreach (Player other in Cart.Body.Scene!.Players.Except(Party))
            Tell(other, S2C_ESCORT_SUB_MSG_PROS_TIPS, Owner.Nation, Row.EscortColor, Cart.Body.Scene.Number, place.X, place.Z);
    }

    private void WatchFight()
    {
        if (Owner.IsDead || ServerLoop.Now > _fightEnds)
        {
            End(EscortStates.ESCORT_STATE_ROB);
        }
        else if (_robbers.TrueForAll(robber => robber.IsDead || robber.Scene != Cart.Body.Scene))
        {
            Calm();
        }
    }

    private void Calm()
    {
        if (!IsAttacked)
            return;
        foreach (Fighter robber in _robbers)
        {
            if (robber is Player traveller)
                traveller.Set(ObjPropDefine.PropChaseName, "");
            else if (!robber.IsDead)
                robber.Scene?.Remove(robber);
        }
        _robbers.Clear();
        Duels.Bounties.ShowTarget(Owner);
        foreach (Player player in Party)
        {
            player.Set(ObjPropDefine.PropGroupID, Nobody);
            Tell(player, S2C_ESCORT_SUB_MSG_EVENT_END, EscortActivity.ESCORT_EVENT_TYPE_ATTACKED);
        }
    }

    private void AskRiddle()
    {
        QuizRule[] riddles = [.. World.Rules.Get<QuizRules>().GetAll()];
        Riddle = riddles[Random.Shared.Next(riddles.Length)].Id;
        _riddleEnds = ServerLoop.Now + s_riddleLasts;
        TellRiddle();
        World.After(s_riddleLasts, ForgetRiddle);
    }

    private void TellRiddle() => Owner.Send(
        CallbackDefine.SERVER_CUSTOMMSG_ANSWER, Answer_C2S_SubMsg.ANSWER_S2C_SUBMSG_RESOPND,
        Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT, Riddle, (int)(_riddleEnds - ServerLoop.Now).TotalSeconds);

    private void ForgetRiddle()
    {
        if (Riddle != 0)
            AnswerRiddle(isRight: false);
    }

    private void Plead()
    {
        _pleaEnds = ServerLoop.Now + s_pleaLasts;
        Tell(Owner, S2C_ESCORT_SUB_MSG_EVENT_START, EscortActivity.ESCORT_EVENT_TYPE_RELEASE, Left(_pleaEnds), 1);
    }

    private sealed class OnTrip
    {
        public Trip? Trip { get; set; }
    }
}
