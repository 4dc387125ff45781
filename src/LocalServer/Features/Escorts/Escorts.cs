using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Teams;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.C2S_Escort_Sub_Msg;
using static Orrin.Data.Protocol.MessageDefine.S2C_Escort_Sub_Msg;

namespace Orrin.LocalServer.Features.Escorts;

/// <summary>
/// Carts that players bring from Willow Ford to Herongate, a few a day: alone, or the best ones with their team. Travellers do the same,
/// rob players, and are robbed.
/// </summary>
internal sealed class Escorts : IFeature
{
    /// <summary>Lets the tracker lead to Herongate.</summary>
    public const int Quest = 601;

    private const int Orange = (int)EscortColors.ESCORT_COLOR_ORANGE;
    private const int Agrees = 1, Refuses = 2;
    private const int IsFar = 1, IsAway = 2;
    private const int CarterLevel = 10;
    private const float Near = 30;

    private static readonly TimeSpan s_haste = TimeSpan.FromSeconds(8), s_betweenHastes = TimeSpan.FromSeconds(25);
    private static readonly TimeSpan s_patience = TimeSpan.FromMinutes(3);
    private static readonly TimeSpan s_betweenCalls = TimeSpan.FromSeconds(20), s_betweenScans = TimeSpan.FromSeconds(30);

    /// <summary>When somebody can do it again.</summary>
    private sealed class Rests
    {
        public Dictionary<S2C_Escort_Sub_Msg, TimeSpan> Ends { get; } = [];
    }

    /// <summary>The cart that a leader has chosen, and for which he waits for the others.</summary>
    private sealed class Plan
    {
        public int Row { get; set; }

        /// <summary>So long the others' answers count.</summary>
        public TimeSpan Ends { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(C2S_Escort_Sub_Msg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, about, answer);
        void OnTrip(C2S_Escort_Sub_Msg about, Action<Player, Trip, Request> answer) => On(about, (player, request) =>
        {
            if (Trip.Of(player) is { } trip)
                answer(player, trip, request);
            else
                Refusals.Note(player, "escort_none");
        });

        features.OnNewRole(static player =>
        {
            Trip.Forget(player);
            player.Set("EscortNpc", ObjectID.zero);
            player.Set(ObjPropDefine.UnSubmitEscort, 0);
        });
        features.OnNewDay(static player =>
        {
            (player.Notes<Contracts>().Done, player.Notes<Contracts>().Helped) = (0, 0);
            if (player.SeesOthers)
                TellChoice(player);
        });
        features.OnArriving(Return);
        features.OnLeaving(static player => Trip.Of(player)?.Leave(player));
        features.OnReady(static player => Trip.Of(player)?.Show(player));
        features.OnMoved(static player => Trip.Of(player)?.Cart.Follow());
        features.OnFall(static (fallen, killer) =>
        {
            if (Trip.Of(fallen) is { } trip && trip.Owner == fallen)
                trip.End(EscortStates.ESCORT_STATE_ROB, killer);
        });

        On(C2S_ESCORT_SUB_MSG_REQ_ESCORT, static (player, _) => TellChoice(player));
        On(C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, static (player, request) =>
        {
            if (Choose(player, request.Int()) is { EscortColor: not Orange } row && TakePrice(player, row))
                Begin(player, row, []);
        });
        OnTrip(C2S_ESCORT_SUB_MSG_EVENT_RESPOND,
            static (player, trip, request) => Respond(player, trip, request.Int(), (EscortActivity)request.Int()));
        OnTrip(C2S_ESCORT_SUB_MSG_GET_ON, static (player, trip, _) => trip.GetOn(player));
        OnTrip(C2S_ESCORT_SUB_MSG_GET_OFF, static (player, trip, _) => trip.GetOff(player));
        OnTrip(C2S_ESCORT_SUB_MSG_SPEED_UP, static (player, trip, _) =>
        {
            if (trip.Cart.Driver != player)
                Refusals.Note(player, "escort_driver");
            else if (Rest(player, S2C_ESCORT_SUB_MSG_SPEED_UP_CD, s_betweenHastes))
                trip.Cart.Hasten(s_haste);
        });
        OnTrip(C2S_ESCORT_SUB_MSG_CALL, static (player, trip, _) =>
        {
            if (trip.Owner != player)
                Refusals.Note(player, "escort_driver");
            else if (Rest(player, S2C_ESCORT_SUB_MSG_CALL_CD, s_betweenCalls))
                trip.Call();
        });
        OnTrip(C2S_ESCORT_SUB_MSG_TRANSMIT, static (player, trip, _) =>
        {
            if (trip.Cart.Body.Scene is { } scene && scene != player.Scene && Transfers.MayTravel(player, scene))
                player.GoTo(scene, trip.Cart.Body.Place);
        });
        On(C2S_ESCORT_SUB_MSG_CANCE_AUTO_GETON, static (player, _) => player.Set(ObjPropDefine.AutoGetOn, 0));
        On(C2S_ESCORT_SUB_MSG_SCAN, static (player, _) => Scan(player));
        On(C2S_ESCORT_SUB_MSG_SCAN_CD, static (player, _) => Trip.Tell(player, S2C_ESCORT_SUB_MSG_SCAN_CD,
            (int)RestOf(player, S2C_ESCORT_SUB_MSG_SCAN_CD).TotalMilliseconds));
        On(C2S_ESCORT_SUB_MSG_SHOW_ESCORT, static (player, request) =>
        {
            ObjectID id = request.Id();
            if (CartsIn(player.Scene).FirstOrDefault(trip => trip.Cart.Body.Id.Equals(id)) is { } trip)
                Trip.Tell(player, S2C_ESCORT_SUB_MSG_SHOW_ESCORT, PlaceOf(trip));
        });

        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_INVITE,
            static (player, _) => Trip.Tell(player, S2C_ESCORT_SUB_MSG_TEAM_ESCORT_INVITE, player.Name));
        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, static (player, request) => CallTeam(player, request.Int()));
        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES, static (player, request) => Reply(player, request.Int()));
        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT,
            static (player, request) => Pay.PayDue(player, byLetter: request.Int() != Agrees));
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ANSWER,
            static (player, request) => AnswerRiddle(player, (Answer_S2C_SubMsg)request.Int(), request));

        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, S2C_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM, static (traveller, _) =>
            traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES,
                traveller.Level >= CarterLevel ? Agrees : Refuses));
        features.Habits.Add("rob", static (traveller, player) => Trip.Of(player)?.Raid(traveller));
        features.Habits.Add("haul", static (traveller, player) =>
        {
            if (traveller is { Scene.Run: null, Mind: not Warrior } && traveller.Scene.Number == SceneOf(traveller.World, Trip.Yard))
                Carter.Begin(traveller);
        });
    }

    private static int SceneOf(GameWorld world, string place) =>
        int.Parse(world.Tables.Get<TargetPositionData>().Find(place)!.SceneID, CultureInfo.InvariantCulture);

    private static Escort[] RowsFor(Player player) =>
        [.. player.World.Tables.Get<EscortData>().GetAll()
            .Where(row => row.LowerLvl <= player.Level && player.Level <= row.UpperLvl)
            .OrderBy(static row => row.EscortColor)];

    private static void TellChoice(Player player)
    {
        Contracts contracts = player.Notes<Contracts>();
        Escort[] rows = RowsFor(player);
        Trip.Tell(player, S2C_ESCORT_SUB_MSG_SELECT_ESCORT,
            [contracts.Left, Contracts.OfDay, contracts.HelpsLeft, Contracts.HelpsOfDay, rows.Length,
                .. rows.Select(static row => (object)row.ID)]);
    }

    /// <summary>The cart, if he can have it now; otherwise he hears why not.</summary>
    private static Escort? Choose(Player player, int id)
    {
        if (!Functions.IsOpen(player, "Escort") || Array.Find(RowsFor(player), row => row.ID == id) is not { } row)
            return null;
        string? reason =
            Trip.Of(player) is not null ? "escort_one"
            : !Trip.IsInYard(player) ? "escort_far"
            : !Duels.Opponents.IsFree(player) ? Refusals.Busy
            : player.Notes<Contracts>().Left < 1 ? "str_escort_sysinfo_num_not_enough"
            : null;
        if (reason is null)
            return row;
        Notices.Tell(player, reason);
        return null;
    }

    /// <summary>Takes the token and the deposit, or neither.</summary>
    private static bool TakePrice(Player player, Escort row)
    {
        (string token, int tokens) = TemplateUtilTools.FormatKeyNumber(row.EscortToken, [','], [':']).FirstOrDefault();
        (string money, int deposit) = TemplateUtilTools.FormatKeyNumber(row.EscortDeposit, [','], [':']).FirstOrDefault();
        Currency currency = Purse.Named(money ?? "") ?? Currency.Copper;
        if ((token is not null && Bag.CountOf(player, token) < tokens) || Purse.Of(player, currency) < deposit)
        {
            Notices.Tell(player, "str_escort_sysinfo_token_not_enough");
            return false;
        }
        if (token is not null)
            Bag.TakeKind(player, token, tokens);
        Purse.Change(player, currency, -deposit);
        player.Notes<Contracts>().Paid = string.Join(',',
            ((string[])[row.EscortToken, row.EscortDeposit]).Where(static part => part.Length > 0));
        return true;
    }

    private static void Begin(Player owner, Escort row, IEnumerable<Player> helpers)
    {
        Quests.Quests.Give(owner, Quest);
        var trip = new Trip(owner, row, helpers);
        foreach (Player player in trip.Party)
            trip.Show(player);
        if (row.EscortColor != Orange)
            return;
        Place place = trip.Cart.Body.Place;
        foreach (Player other in owner.World.Players.Except(trip.Party))
            Trip.Tell(other, S2C_ESCORT_SUB_MSG_NOTICE, new WideStr(owner.Name), owner.Nation, row.EscortColor, owner.Scene!.Number,
                place.X, place.Z, trip.Cart.Body.Id);
    }

    private static void Respond(Player player, Trip trip, int answer, EscortActivity kind)
    {
        if (trip.Owner != player)
            return;
        if (kind == EscortActivity.ESCORT_EVENT_TYPE_RELEASE)
            trip.AnswerPlea(isFreed: answer == 0);
        else if (kind == EscortActivity.ESCORT_EVENT_TYPE_ATTACKED && trip.IsAttacked)
            trip.End(EscortStates.ESCORT_STATE_ROB);
    }

    private static void AnswerRiddle(Player player, Answer_S2C_SubMsg what, Request request)
    {
        if ((Answer_FunctionTypes)request.Int() != Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT
            || Trip.Of(player) is not { Riddle: not 0 } trip || trip.Owner != player)
            return;
        bool isAnswered = what == Answer_S2C_SubMsg.ANSWER_C2S_SUBMSG_START;
        bool isRight = isAnswered && request.Int() == trip.Riddle && QuizRules.IsRight(player.World, trip.Riddle, request.Text());
        if (isAnswered && !isRight)
            Notices.Tell(player, "quiz_wrong");
        trip.AnswerRiddle(isRight);
    }

    /// <summary>The server has forgotten his cart since: what he had paid for it comes back.</summary>
    private static void Return(Player player)
    {
        Pay.PayDue(player, byLetter: true);
        if (Trip.Of(player) is not null || player.Get(ObjPropDefine.PropEscortID, 0) == 0)
            return;
        Social.Letters.Send(player, "letter_escort_back", awards: player.Notes<Contracts>().Paid);
        Trip.Forget(player);
    }

    private static TimeSpan RestOf(Player player, S2C_Escort_Sub_Msg what)
    {
        TimeSpan left = player.State<Rests>().Ends.GetValueOrDefault(what) - Net.ServerLoop.Now;
        return left > TimeSpan.Zero ? left : TimeSpan.Zero;
    }

    /// <summary>False while he still rests from the last time.</summary>
    private static bool Rest(Player player, S2C_Escort_Sub_Msg what, TimeSpan time)
    {
        if (CoolDowns.Refuses(player, RestOf(player, what)))
            return false;
        player.State<Rests>().Ends[what] = Net.ServerLoop.Now + time;
        Trip.Tell(player, what, (int)time.TotalMilliseconds);
        return true;
    }

    private static IEnumerable<Trip> CartsIn(Scene? scene) => scene?.Bodies.OfType<Player>().Concat(scene.Players).Select(Trip.Of)
        .OfType<Trip>().Where(trip => trip.Cart.Body.Scene == scene).Distinct() ?? [];

    private static object[] PlaceOf(Trip trip) => [trip.Owner.Nation, trip.Cart.Body.Place.X, trip.Cart.Body.Place.Z];

    private static void Scan(Player player)
    {
        if (!Rest(player, S2C_ESCORT_SUB_MSG_SCAN_CD, s_betweenScans))
            return;
        Trip[] found = [.. CartsIn(player.Scene)];
        Trip.Tell(player, S2C_ESCORT_SUB_MSG_SCAN, [found.Length, .. found.SelectMany(PlaceOf)]);
    }

    /// <summary>The leader wants to set out with the best cart. All who haven't agreed yet are asked.</summary>
    private static void CallTeam(Player leader, int id)
    {
        if (Choose(leader, id) is not { EscortColor: Orange } row)
            return;
        if (Teams.Teams.Of(leader) is not { } team)
        {
            Notices.Tell(leader, "escort_alone");
            return;
        }
        if (team.Leader.Player != leader)
        {
            Notices.Tell(leader, "TeamConvene");
            return;
        }
        if (team.Members.Count < 2)
        {
            Notices.Tell(leader, "escort_alone");
            return;
        }
        Plan plan = leader.State<Plan>();
        if (Net.ServerLoop.Now > plan.Ends)
            leader.Record(GroupEscortTeamRecordName).Clear();
        (plan.Row, plan.Ends) = (row.ID, Net.ServerLoop.Now + s_patience);
        foreach (Member member in team.Members.Where(member => member.Player != leader))
        {
            int state = !member.IsHere ? IsAway
                : member.Player.Scene == leader.Scene && member.Player.Place.DistanceTo(leader.Place) < Near ? 0
                : IsFar;
            int reply = leader.Record(GroupEscortTeamRecordName).Of(member.Name, 1, 0);
            Note(team, member.Name, reply == Agrees ? Agrees : 0, state);
            if (reply != Agrees && member.IsHere)
                Trip.Tell(member.Player, S2C_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM);
        }
        MaySetOut(leader, team);
    }

    private static void Note(Team team, string name, int reply, int state)
    {
        foreach (Player player in team.Players)
            player.Record(GroupEscortTeamRecordName).Put(name, reply, state);
    }

    private static void Reply(Player player, int reply)
    {
        if (reply is not (Agrees or Refuses) || Teams.Teams.Of(player) is not { } team || team.Leader.Player is not { } leader
            || leader == player || leader.State<Plan>().Row == 0)
            return;
        Note(team, player.Name, reply, 0);
        if (reply == Refuses)
            Trip.Tell(leader, S2C_ESCORT_SUB_MSG_TEAM_KICK, player.Name);
        else
            MaySetOut(leader, team);
    }

    /// <summary>Once all have agreed, the cart is paid, and they go.</summary>
    private static void MaySetOut(Player leader, Team team)
    {
        Record replies = leader.Record(GroupEscortTeamRecordName);
        Player[] others = [.. team.Players.Where(one => one != leader)];
        if (others.Length == 0 || others.Any(one => replies.Of(one.Name, 1, 0) != Agrees || one.Scene is null || Trip.Of(one) is not null)
            || Choose(leader, leader.State<Plan>().Row) is not { } row || !TakePrice(leader, row))
            return;
        leader.State<Plan>().Row = 0;
        foreach (Player player in team.Players)
            player.Record(GroupEscortTeamRecordName).Clear();
        Begin(leader, row, others);
    }
}
