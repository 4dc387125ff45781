/*
 * Connects client messages and player events to trips, and keeps the rules for choosing, paying
 * for and starting a cart. A single player's request runs through ChooseCart, TryPay and
 * StartTrip. An orange cart goes through InviteTeam and Reply first, and StartIfAllAgreed then
 * makes the same three calls. Trip holds the running escort, while the team plan, the replies and
 * the cooldowns are kept with the players. TryPay notes what was paid, so that RefundLostCart can
 * return it when a player enters with an escort but no trip.
 */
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
/// Escorts: players bring carts from Willow Ford to Herongate, a few a day, alone or with their team for the best carts. Travellers escort
/// carts, too, and rob those of players.
/// </summary>
internal sealed class Escorts : IFeature
{
    /// <summary>The quest that leads to Herongate in the quest tracker.</summary>
    public const int Quest = 601;

    /// <summary>
    /// The colour that needs a team: a direct confirmation turns it down, and InviteTeam accepts no
    /// other.
    /// </summary>
    private const int Orange = (int)EscortColors.ESCORT_COLOR_ORANGE;
    /// <summary>
    /// Replies in the team record. 0 stands for a member who hasn't replied.
    /// </summary>
    private const int Agreed = 1, Refused = 2;
    /// <summary>
    /// States in the team record. 0 stands for a member near the leader.
    /// </summary>
    private const int TooFar = 1, Offline = 2;
    private const int MinTravellerLevel = 10;
    private const float MaxTeamDistance = 30;

    /// <summary>
    /// The cooldown starts together with the boost, so a cart has 8 fast seconds and then at least
    /// 17 at normal speed.
    /// </summary>
    private static readonly TimeSpan s_speedUpDuration = TimeSpan.FromSeconds(8), s_speedUpCooldown = TimeSpan.FromSeconds(25);
    private static readonly TimeSpan s_askAgainAfter = TimeSpan.FromMinutes(3);
    private static readonly TimeSpan s_callCooldown = TimeSpan.FromSeconds(20), s_scanCooldown = TimeSpan.FromSeconds(30);

    /// <summary>The end of each cooldown, by the message that reports it.</summary>
    private sealed class CooldownEnds
    {
        /// <summary>
        /// Times are on the clock of Net.ServerLoop.Now. A message without an entry counts as an
        /// end at zero, which CooldownOf turns into no wait.
        /// </summary>
        public Dictionary<S2C_Escort_Sub_Msg, TimeSpan> Ends { get; } = [];
    }

    /// <summary>The cart that a leader has chosen for the team, until the trip starts.</summary>
    private sealed class TeamPlan
    {
        /// <summary>
        /// 0 means that no plan is open: Reply then ignores answers. StartIfAllAgreed sets it back
        /// to 0 when the trip starts.
        /// </summary>
        public int Row { get; set; }

        /// <summary>After this time, nobody can agree any more, and a new invitation asks all members again.</summary>
        public DateTimeOffset Ends { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(C2S_Escort_Sub_Msg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, message, handler);
        // Wraps handlers that need a running trip, so they get it as an argument and needn't check
        // for null. Players without a trip get a refusal instead.
        void OnTrip(C2S_Escort_Sub_Msg message, Action<Player, Trip, Request> handler) => On(message, (player, request) =>
        {
            if (Trip.Of(player) is { } trip)
                handler(player, trip, request);
            else
                Refusals.Note(player, "escort_none");
        });

        features.OnNewRole(static player =>
        {
            Trip.ClearState(player);
            player.Set("EscortNpc", ObjectID.zero);
            player.Set(ObjPropDefine.UnSubmitEscort, 0);
        });
        features.OnNewDay(static player =>
        {
            (player.Notes<Contracts>().Done, player.Notes<Contracts>().Helped) = (0, 0);
            // The counters are reset for each player the event reaches, but the new numbers go
            // only to clients that have loaded a scene.
            if (player.HasLoadedScene)
                SendChoice(player);
        });
        features.OnEntering(RefundLostCart);
        features.OnLeaving(static player => Trip.Of(player)?.KeepSeat(player));
        features.OnSceneLoaded(static player => Trip.Of(player)?.SendCart(player));
        features.OnMoved(static player => Trip.Of(player)?.Cart.FollowDriver());
        features.OnPlayerKilled(static (fallen, killer) =>
        {
            // The death of a helper doesn't end the trip, only that of the owner.
            if (Trip.Of(fallen) is { } trip && trip.Owner == fallen)
                trip.End(EscortStates.ESCORT_STATE_ROB, killer);
        });

        On(C2S_ESCORT_SUB_MSG_REQ_ESCORT, static (player, _) => SendChoice(player));
        On(C2S_ESCORT_SUB_MSG_CONFIRM_ESCORT, static (player, request) =>
        {
            // The colour is tested before TryPay runs, so a request for an orange cart takes
            // nothing from the player.
            if (ChooseCart(player, request.Int()) is { EscortColor: not Orange } row && TryPay(player, row))
                StartTrip(player, row, []);
        });
        // Arguments are evaluated from left to right, so the first number in the request is the
        // answer and the second the kind of event. Swapping them would swap the values.
        OnTrip(C2S_ESCORT_SUB_MSG_EVENT_RESPOND,
            static (player, trip, request) => RespondToEvent(player, trip, request.Int(), (EscortActivity)request.Int()));
        OnTrip(C2S_ESCORT_SUB_MSG_GET_ON, static (player, trip, _) => trip.GetOn(player));
        OnTrip(C2S_ESCORT_SUB_MSG_GET_OFF, static (player, trip, _) => trip.GetOff(player));
        OnTrip(C2S_ESCORT_SUB_MSG_SPEED_UP, static (player, trip, _) =>
        {
            // The driver is checked first, so a guard's request doesn't start a cooldown.
            if (trip.Cart.Driver != player)
                Refusals.Note(player, "escort_driver");
            else if (TryStartCooldown(player, S2C_ESCORT_SUB_MSG_SPEED_UP_CD, s_speedUpCooldown))
                trip.Cart.SpeedUp(s_speedUpDuration);
        });
        OnTrip(C2S_ESCORT_SUB_MSG_CALL, static (player, trip, _) =>
        {
            if (trip.Owner != player)
                Refusals.Note(player, "escort_driver");
            else if (TryStartCooldown(player, S2C_ESCORT_SUB_MSG_CALL_CD, s_callCooldown))
                trip.CallHelpers();
        });
        OnTrip(C2S_ESCORT_SUB_MSG_TRANSMIT, static (player, trip, _) =>
        {
            // Works only from another scene. Within the cart's scene the request does nothing.
            if (trip.Cart.Entity.Scene is { } scene && scene != player.Scene && Transfers.MayTravel(player, scene))
                player.GoTo(scene, trip.Cart.Entity.Position);
        });
        On(C2S_ESCORT_SUB_MSG_CANCE_AUTO_GETON, static (player, _) => player.Set(ObjPropDefine.AutoGetOn, 0));
        On(C2S_ESCORT_SUB_MSG_SCAN, static (player, _) => Scan(player));
        // Only reports the time left, 0 if there is none. It doesn't start a cooldown, unlike a
        // scan.
        On(C2S_ESCORT_SUB_MSG_SCAN_CD, static (player, _) => Trip.Send(player, S2C_ESCORT_SUB_MSG_SCAN_CD,
            (int)CooldownOf(player, S2C_ESCORT_SUB_MSG_SCAN_CD).TotalMilliseconds));
        On(C2S_ESCORT_SUB_MSG_SHOW_ESCORT, static (player, request) =>
        {
            ObjectID id = request.Id();
            if (TripsIn(player.Scene).FirstOrDefault(trip => trip.Cart.Entity.Id.Equals(id)) is { } trip)
                Trip.Send(player, S2C_ESCORT_SUB_MSG_SHOW_ESCORT, PositionOf(trip));
        });

        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_INVITE,
            static (player, _) => Trip.Send(player, S2C_ESCORT_SUB_MSG_TEAM_ESCORT_INVITE, player.Name));
        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_START, static (player, request) => InviteTeam(player, request.Int()));
        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES, static (player, request) => Reply(player, request.Int()));
        // Any answer but Agreed still pays the award, only by letter.
        On(C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_SUBMIT,
            static (player, request) => Pay.PayPending(player, byLetter: request.Int() != Agreed));
        // The message number is read here, and AnswerRiddle reads the rest of the request in
        // order.
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ANSWER,
            static (player, request) => AnswerRiddle(player, (Answer_S2C_SubMsg)request.Int(), request));

        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_ESCORT, S2C_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM, static (traveller, _) =>
            traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_ESCORT, C2S_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM_RES,
                traveller.Level >= MinTravellerLevel ? Agreed : Refused));
        features.Travellers.Add("rob", static (traveller, player) => Trip.Of(player)?.StartRobbery(traveller));
        features.Travellers.Add("haul", static (traveller, player) =>
        {
            // The pattern also rules out a null scene, so the next line can read its number. A
            // traveller already steered by a CombatController, such as one with a cart, is left
            // alone.
            if (traveller is { Scene.Run: null, Controller: not CombatController }
                && traveller.Scene.Number == SceneOf(traveller.World, Trip.Yard))
                CartDriverController.TakeOver(traveller);
        });
    }

    private static int SceneOf(GameWorld world, string positionId) =>
        int.Parse(world.Tables.Get<TargetPositionData>().Find(positionId)!.SceneID, CultureInfo.InvariantCulture);

    /// <summary>
    /// Both level limits are inclusive: a row for 10 to 19 fits levels 10 and 19, but not 20.
    /// </summary>
    private static Escort[] RowsFor(Player player) =>
        [.. player.World.Tables.Get<EscortData>().GetAll()
            .Where(row => row.LowerLvl <= player.Level && player.Level <= row.UpperLvl)
            .OrderBy(static row => row.EscortColor)];

    private static void SendChoice(Player player)
    {
        Contracts contracts = player.Notes<Contracts>();
        Escort[] rows = RowsFor(player);
        // Clients get four counters, the number of rows and then the row IDs. With rows 3 and 7,
        // the message ends in 2, 3, 7.
        Trip.Send(player, S2C_ESCORT_SUB_MSG_SELECT_ESCORT,
            [contracts.Left, Contracts.MaxPerDay, contracts.HelpsLeft, Contracts.MaxHelpsPerDay, rows.Length,
                .. rows.Select(static row => (object)row.ID)]);
    }

    /// <summary>
    /// The cart, or null if the player can't have it now. A notice gives the reason, except for carts that the window doesn't offer.
    /// </summary>
    private static Escort? ChooseCart(Player player, int id)
    {
        // Looks only among the rows for the player's level, so an ID outside them gives null
        // without a notice.
        if (!Functions.IsUnlocked(player, "Escort") || Array.Find(RowsFor(player), row => row.ID == id) is not { } row)
            return null;
        // The first reason that applies wins, so a player who has a trip and is also far from the
        // yard reads only "escort_one".
        string? reason =
            Trip.Of(player) is not null ? "escort_one"
            : !Trip.IsInYard(player) ? "escort_far"
            : !Duels.Opponents.IsFree(player) ? Refusals.Busy
            : player.Notes<Contracts>().Left < 1 ? "str_escort_sysinfo_num_not_enough"
            : null;
        if (reason is null)
            return row;
        Notices.Show(player, reason);
        return null;
    }

    /// <summary>Takes the token and the deposit, or neither.</summary>
    private static bool TryPay(Player player, Escort row)
    {
        (string token, int tokens) = TemplateUtilTools.FormatKeyNumber(row.EscortToken, [','], [':']).FirstOrDefault();
        (string money, int deposit) = TemplateUtilTools.FormatKeyNumber(row.EscortDeposit, [','], [':']).FirstOrDefault();
        // An empty deposit gives no name and an amount of 0, so the currency falls back to copper
        // and the change below is 0.
        Currency currency = Purse.CurrencyNamed(money ?? "") ?? Currency.Copper;
        // Both balances are checked before anything is taken. Taking the token first could leave a
        // player without it and without a cart.
        if ((token is not null && Bag.CountOf(player, token) < tokens) || Purse.BalanceOf(player, currency) < deposit)
        {
            Notices.Show(player, "str_escort_sysinfo_token_not_enough");
            return false;
        }
        if (token is not null)
            Bag.TakeItems(player, token, tokens);
        Purse.Change(player, currency, -deposit);
        // Keeps the price as text for the letter of RefundLostCart. "A:1" and "B:200" become
        // "A:1,B:200", and an empty part is left out so that no stray comma remains.
        player.Notes<Contracts>().Paid = string.Join(',',
            ((string[])[row.EscortToken, row.EscortDeposit]).Where(static part => part.Length > 0));
        return true;
    }

    /// <summary>
    /// Expects the price to be paid already. The quest given here marks the owner, and
    /// RefundLostCart later looks for it to decide who gets the price back.
    /// </summary>
    private static void StartTrip(Player owner, Escort row, IEnumerable<Player> helpers)
    {
        Quests.Quests.Give(owner, Quest);
        var trip = new Trip(owner, row, helpers);
        foreach (Player player in trip.Party)
            trip.SendCart(player);
        if (row.EscortColor != Orange)
            return;
        Position position = trip.Cart.Entity.Position;
        // Only orange carts are announced, to players outside the party. The cart's ID goes last,
        // and clients can send it back with C2S_ESCORT_SUB_MSG_SHOW_ESCORT to get the position.
        foreach (Player other in owner.World.Players.Except(trip.Party))
            Trip.Send(other, S2C_ESCORT_SUB_MSG_NOTICE, new WideStr(owner.Name), owner.Nation, row.EscortColor, owner.Scene!.Number,
                position.X, position.Z, trip.Cart.Entity.Id);
    }

    private static void RespondToEvent(Player player, Trip trip, int answer, EscortActivity kind)
    {
        if (trip.Owner != player)
            return;
        // Answer 0 frees the prisoner, any other number doesn't. Giving up the cart counts only
        // while the trip is under attack, so a stray message can't end it.
        if (kind == EscortActivity.ESCORT_EVENT_TYPE_RELEASE)
            trip.AnswerPlea(isFreed: answer == 0);
        else if (kind == EscortActivity.ESCORT_EVENT_TYPE_ATTACKED && trip.IsAttacked)
            trip.End(EscortStates.ESCORT_STATE_ROB);
    }

    private static void AnswerRiddle(Player player, Answer_S2C_SubMsg message, Request request)
    {
        // Reads the function type first. The riddle number and the text follow only in a START
        // message, so the order of reads must stay as it is.
        if ((Answer_FunctionTypes)request.Int() != Answer_FunctionTypes.ANSWER_FUNCTION_TPYE_ESCORT
            || Trip.Of(player) is not { Riddle: not 0 } trip || trip.Owner != player)
            return;
        bool isAnswered = message == Answer_S2C_SubMsg.ANSWER_C2S_SUBMSG_START;
        // The number must match the trip's current riddle, so an answer to an earlier one counts
        // as wrong. Any other message also counts as wrong, but without the notice.
        bool isRight = isAnswered && request.Int() == trip.Riddle && QuizRules.IsRight(player.World, trip.Riddle, request.Text());
        if (isAnswered && !isRight)
            Notices.Show(player, "quiz_wrong");
        trip.AnswerRiddle(isRight);
    }

    /// <summary>
    /// Sends a pending award by letter, and refunds a cart that was lost with a restart of the server. Only its owner has the quest.
    /// </summary>
    private static void RefundLostCart(Player player)
    {
        // Comes before the return below, so players whose trip still runs get a pending award,
        // too.
        Pay.PayPending(player, byLetter: true);
        if (Trip.Of(player) is not null || player.Get(ObjPropDefine.PropEscortID, 0) == 0)
            return;
        // Helpers also reach this point. They have no quest, so their state is cleared without a
        // letter.
        if (player.Record(TaskRecordId).Find(0, Quest) >= 0)
            Social.Letters.Send(player, "letter_escort_back", awards: player.Notes<Contracts>().Paid);
        Trip.ClearState(player);
    }

    private static TimeSpan CooldownOf(Player player, S2C_Escort_Sub_Msg message)
    {
        TimeSpan remaining = player.State<CooldownEnds>().Ends.GetValueOrDefault(message) - Net.ServerLoop.Now;
        return remaining > TimeSpan.Zero ? remaining : TimeSpan.Zero;
    }

    /// <summary>Starts a cooldown and sends it. False while the previous one still runs.</summary>
    private static bool TryStartCooldown(Player player, S2C_Escort_Sub_Msg message, TimeSpan duration)
    {
        if (Cooldowns.Refuses(player, CooldownOf(player, message)))
            return false;
        // Stores the end rather than the start, so CooldownOf needs no duration. At 100 s, a scan
        // stores 130 s, and at 110 s there are 20 s left.
        player.State<CooldownEnds>().Ends[message] = Net.ServerLoop.Now + duration;
        Trip.Send(player, message, (int)duration.TotalMilliseconds);
        return true;
    }

    /// <summary>
    /// Finds trips through the players in the scene, then keeps those whose cart is there, too.
    /// Distinct is needed because riders share a trip and both player lists can name the same
    /// player. A null scene gives an empty result.
    /// </summary>
    private static IEnumerable<Trip> TripsIn(Scene? scene) => scene?.Entities.OfType<Player>().Concat(scene.Players).Select(Trip.Of)
        .OfType<Trip>().Where(trip => trip.Cart.Entity.Scene == scene).Distinct() ?? [];

    private static object[] PositionOf(Trip trip) => [trip.Owner.Nation, trip.Cart.Entity.Position.X, trip.Cart.Entity.Position.Z];

    private static void Scan(Player player)
    {
        if (!TryStartCooldown(player, S2C_ESCORT_SUB_MSG_SCAN_CD, s_scanCooldown))
            return;
        Trip[] found = [.. TripsIn(player.Scene)];
        // Each cart adds three values, so two carts give 2 and then six values. The cooldown has
        // started even if none is found.
        Trip.Send(player, S2C_ESCORT_SUB_MSG_SCAN, [found.Length, .. found.SelectMany(PositionOf)]);
    }

    /// <summary>Asks the members who haven't agreed to a team cart yet.</summary>
    private static void InviteTeam(Player leader, int id)
    {
        if (ChooseCart(leader, id) is not { EscortColor: Orange } row)
            return;
        if (Teams.Teams.Of(leader) is not { } team)
        {
            Notices.Show(leader, "escort_alone");
            return;
        }
        if (team.Leader.Player != leader)
        {
            Notices.Show(leader, "TeamConvene");
            return;
        }
        // Members include the leader, so 2 is the smallest team that can go.
        if (team.Members.Count < 2)
        {
            Notices.Show(leader, "escort_alone");
            return;
        }
        TeamPlan plan = leader.State<TeamPlan>();
        // Must run before Ends is moved on, or old replies would never expire. The first
        // invitation also clears the record, since Ends starts at the earliest possible time.
        if (leader.World.Now > plan.Ends)
            leader.Record(GroupEscortTeamRecordName).Clear();
        (plan.Row, plan.Ends) = (row.ID, leader.World.Now + s_askAgainAfter);
        foreach (Member member in team.Members.Where(member => member.Player != leader))
        {
            // The state is only shown to the team: members who are too far away are asked all the
            // same. A distance of exactly 30 is too far.
            int state = !member.IsHere ? Offline
                : member.Player.Scene == leader.Scene && member.Player.Position.DistanceTo(leader.Position) < MaxTeamDistance ? 0
                : TooFar;
            int reply = leader.Record(GroupEscortTeamRecordName).ValueOf(member.Name, 1, 0);
            // Keeps an agreement and resets a refusal to 0, so whoever refused is asked again.
            SetReply(team, member.Name, reply == Agreed ? Agreed : 0, state);
            if (reply != Agreed && member.IsHere)
                Trip.Send(member.Player, S2C_ESCORT_SUB_MSG_TEAM_ESCORT_CONFIRM);
        }
        // Needed when all had agreed but the start failed, for example for lack of money: nobody
        // is asked again then, so no reply would start the trip.
        StartIfAllAgreed(leader, team);
    }

    private static void SetReply(Team team, string name, int reply, int state)
    {
        // Each member gets a copy, but decisions read only the leader's.
        foreach (Player player in team.Players)
            player.Record(GroupEscortTeamRecordName).Put(name, reply, state);
    }

    private static void Reply(Player player, int reply)
    {
        if (reply is not (Agreed or Refused) || Teams.Teams.Of(player) is not { } team || team.Leader.Player is not { } leader
            || leader == player || leader.State<TeamPlan>() is not { Row: not 0 } plan)
            return;
        // Only an agreement can come too late. A refusal is still recorded after the end.
        if (reply == Agreed && player.World.Now > plan.Ends)
        {
            Refusals.Note(player, Refusals.TooLate);
            return;
        }
        SetReply(team, player.Name, reply, 0);
        // A refusal leaves the plan open, but blocks the start until the member agrees or a new
        // invitation resets the reply.
        if (reply == Refused)
            Trip.Send(leader, S2C_ESCORT_SUB_MSG_TEAM_KICK, player.Name);
        else
            StartIfAllAgreed(leader, team);
    }

    /// <summary>Takes the price and starts the trip, once all members have agreed.</summary>
    private static void StartIfAllAgreed(Player leader, Team team)
    {
        Record replies = leader.Record(GroupEscortTeamRecordName);
        Player[] others = [.. team.Players.Where(member => member != leader)];
        // Without the length check, a leader with no others would pass, since Any is false for an
        // empty list. The leader's own conditions are checked again because time has passed since
        // the invitation, and TryPay comes last so that nothing is taken if another check fails.
        if (others.Length == 0
            || others.Any(member => replies.ValueOf(member.Name, 1, 0) != Agreed || member.Scene is null || Trip.Of(member) is not null)
            || ChooseCart(leader, leader.State<TeamPlan>().Row) is not { } row || !TryPay(leader, row))
            return;
        // Closes the plan before the trip starts, so that further replies find no row and can't
        // start or charge for a second cart.
        leader.State<TeamPlan>().Row = 0;
        foreach (Player player in team.Players)
            player.Record(GroupEscortTeamRecordName).Clear();
        StartTrip(leader, row, others);
    }
}
