/*
 * Lets a player challenge another in the same scene, and runs the duel if he agrees. Ask keeps one
 * open request in the asker's state. Answer looks it up by the asker's name, checks the conditions
 * again and creates a Duel, which both fighters then hold in their Duel property. From there,
 * timers of the world drive the countdown, the fight and a regular check of both fighters. Giving
 * up, leaving, the check and the time limit all lead to End, which takes effect only once.
 * Travellers, whom the server controls, send the same requests as clients.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.C2S_InformalPVP_SubMsg;
using static Orrin.Data.Protocol.MessageDefine.S2C_InformalPVP_SubMsg;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>
/// Duels between two players who agree on it. Neither of them dies or loses anything, and both get their health back afterwards.
/// </summary>
internal sealed class Duels : IFeature
{
    /// <summary>
    /// Sent to the asked player as his time to answer. The server itself accepts answers for 20 + 5
    /// = 25 seconds.
    /// </summary>
    private const int AnswerSeconds = 20;

    /// <summary>An answer that is given at the last moment may take this long to arrive.</summary>
    private const int GraceSeconds = 5;
    /// <summary>
    /// Less than twice FieldRadius: two players 30 apart start 15 from the centre, well inside the
    /// limit of 40.
    /// </summary>
    private const float MaxOpponentDistance = 30;

    /// <summary>The player's open request, and when it expires.</summary>
    private sealed class Question
    {
        /// <summary>
        /// Null once the request has been answered. A request to somebody else replaces it, so the
        /// first one asked can no longer accept.
        /// </summary>
        public Player? Asked { get; set; }

        public DateTimeOffset Ends { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(C2S_InformalPVP_SubMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, message, handler);

        On(C2S_INFORMAL_PVP_SUBMSG_REQUEST, Ask);
        On(C2S_INFORMAL_PVP_SUBMSG_RESPONSE, Answer);
        // Fights in the ring are also stored in player.Duel. The cast leaves them out, so this
        // ends only duels of this class.
        On(C2S_INFORMAL_PVP_SUBMSG_GIVEUP, static (player, _) => (player.Duel as Duel)?.Lose(player));
        features.OnLeaving(static player => (player.Duel as Duel)?.Lose(player));

        // After a restart of the server, the player may still be marked as fighting.
        features.OnEntering(static player => player.Set(ObjPropDefine.CurAction, 0));

        // The last argument limits whom a traveller challenges: neither level may be below three
        // quarters of the other. At level 40, that allows players from 30 (30 * 4 >= 40 * 3) to 53
        // (40 * 4 >= 53 * 3).
        features.Travellers.Add("duel", static (traveller, player) => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP,
            C2S_INFORMAL_PVP_SUBMSG_REQUEST, player.Name), Opponents.AreEquallyStrong);
        features.Travellers.On(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, S2C_INFORMAL_PVP_SUBMSG_REQUEST, static (traveller, request) =>
        {
            string name = request.Text();
            // Unlike for the traveller's own challenges, only his weakness counts here, so he
            // accepts much weaker players. If the name isn't found, he refuses.
            bool accepts = traveller.World.Role(name) is { } player && Opponents.AcceptsFight(traveller, player);
            // The name and then the response, in the order in which Answer reads them. Answer
            // checks the conditions again, as they may change during the delay.
            traveller.World.After(TimeSpan.FromSeconds(1.5),
                () => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, C2S_INFORMAL_PVP_SUBMSG_RESPONSE, name,
                    accepts ? InformalPVPResponse.INFORMAL_PVP_RESPONSE_AGREE : InformalPVPResponse.INFORMAL_PVP_RESPONSE_REFUSE));
        });
    }

    private static void Ask(Player player, Request request)
    {
        if (player.World.Role(request.Text()) is not { } other || other == player || Prison.JailTerms.Refuses(player))
            return;
        if (!CanFight(player, other))
        {
            Notices.Show(player, "duel_cant", other.Name);
            return;
        }
        if (Friends.HasBlocked(other, player))
        {
            Notices.Show(player, "duel_refused", other.Name);
            return;
        }

        Notices.Show(player, "friend_asked", other.Name);

        // A request that is still open isn't sent again.
        Question question = player.State<Question>();
        // The asker has still seen the notice above. After a refusal, Asked is null, so he can ask
        // the same player again at once.
        if (question.Asked == other && player.World.Now <= question.Ends)
            return;
        (question.Asked, question.Ends) = (other, player.World.Now.AddSeconds(AnswerSeconds + GraceSeconds));
        StopTraveller(player, other);
        StopTraveller(other, player);
        Send(other, S2C_INFORMAL_PVP_SUBMSG_REQUEST, player.Name, AnswerSeconds);
    }

    private static void Answer(Player player, Request request)
    {
        Player? other = player.World.Asker(request.Text());
        bool isAccepted = (InformalPVPResponse)request.Int() == InformalPVPResponse.INFORMAL_PVP_RESPONSE_AGREE;
        // Fails if the asker isn't found, has meanwhile asked somebody else, has already got an
        // answer, or if the time is over.
        if (other?.State<Question>() is not { } question || question.Asked != player || player.World.Now > question.Ends)
        {
            // Only somebody who wanted to fight needs to know that it's too late; a late refusal
            // changes nothing.
            if (isAccepted)
                Refusals.Note(player, Refusals.TooLate);
            return;
        }
        // Cleared before anything else, so a second answer to the same request finds nothing.
        question.Asked = null;
        if (isAccepted && CanFight(player, other))
        {
            new Duel(other, player).StartCountdown();
            return;
        }
        // The asker hears of either outcome. The one who answered gets a notice only if he agreed
        // and the duel still can't take place.
        Notices.Show(other, isAccepted ? "duel_cant" : "duel_refused", player.Name);
        if (isAccepted)
            Notices.Show(player, "duel_cant", other.Name);
        // Ends the pause from Ask early. If the duel starts instead, End does this.
        player.ReturnToRoute();
        other.ReturnToRoute();
    }

    /// <summary>Stops a traveller until the request is answered or the time to answer is over.</summary>
    private static void StopTraveller(Player player, Player other)
    {
        if (player.Traveller is null)
            return;
        // A new object marks this pause. If anything else has taken control by the time the timer
        // runs, the comparison fails and the traveller isn't disturbed.
        object pause = player.Controller = new object();
        player.SetPosition(player.Position.Towards(other.Position));
        player.World.After(TimeSpan.FromSeconds(AnswerSeconds + 1), () =>
        {
            if (player.Controller == pause && player.Duel is null)
                player.ReturnToRoute();
        });
    }

    /// <summary>
    /// Checked when asking and again when accepting, since either player may have moved or become
    /// busy in between. A player without a scene fails, which the Duel relies on when it stores the
    /// scene.
    /// </summary>
    private static bool CanFight(Player player, Player other)
    {
        int level = player.World.Constant("PVPOpenLevel");
        return player.Scene is { FightRule: FightRule.Open } && player.Scene == other.Scene
            && player.Position.DistanceTo(other.Position) <= MaxOpponentDistance
            && Opponents.IsFree(player) && Opponents.IsFree(other)
            && player.Level >= level && other.Level >= level && !Sides.AreInSameTeam(player, other);
    }

    private static void Send(Player player, S2C_InformalPVP_SubMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, [message, .. values]);

    private sealed class Duel(Player challenger, Player opponent) : IDuel
    {
        /// <summary>Clients treat this action as a duel, and refuse challenges meanwhile.</summary>
        private const int DuelAction = 12;
        private const int ReadySeconds = 5;
        private const int FightSeconds = 120;
        private const float FieldRadius = 40;

        private static readonly TimeSpan s_checkInterval = TimeSpan.FromSeconds(0.5);

        /// <summary>
        /// Fixed when the duel is created; it doesn't move with the fighters.
        /// </summary>
        private readonly Position _center = challenger.Position.Lerp(opponent.Position, 0.5f);
        private readonly Scene _scene = challenger.Scene!;
        /// <summary>
        /// Health from before the countdown, to which End returns both. The challenger comes first,
        /// which matters in CheckFighters.
        /// </summary>
        private readonly (Player Player, long Health)[] _fighters =
            [.. new[] { challenger, opponent }.Select(static player => (player, player.HP))];
        private bool _isOver;

        public bool HasBegun { get; private set; }

        public void StartCountdown()
        {
            foreach ((Player player, _) in _fighters)
            {
                // Set before the countdown, so that Opponents.IsFree already rules both out for
                // other duels.
                player.Duel = this;
                player.Set(ObjPropDefine.CurAction, DuelAction);
                Send(player, S2C_INFORMAL_PVP_SUBMSG_READY_TIME, ReadySeconds);
            }
            challenger.World.After(TimeSpan.FromSeconds(ReadySeconds), Begin);
            // Also runs during the countdown, so whoever walks away before the fight begins loses
            // too.
            challenger.World.Every(s_checkInterval, CheckFighters);
        }

        public void Lose(Fighter loser) => End(loser);

        private void Begin()
        {
            // The duel may have ended during the countdown, and this timer still runs.
            if (_isOver)
                return;
            HasBegun = true;

            // Clients allow attacks on the player with this name.
            challenger.Set(ObjPropDefine.PropChaseName, opponent.Name);
            opponent.Set(ObjPropDefine.PropChaseName, challenger.Name);
            foreach ((Player player, _) in _fighters)
            {
                Send(player, S2C_INFORMAL_PVP_SUBMSG_PVP_TIME, FightSeconds);
                if (player.Traveller is not null)
                    RivalController.TakeOver(player, player == challenger ? opponent : challenger);
            }
            // Does nothing if the duel was decided earlier, as End then returns at once.
            challenger.World.After(TimeSpan.FromSeconds(FightSeconds), () => End(null));
        }

        /// <summary>A player who leaves the area loses. The duel also ends if both join the same team.</summary>
        private bool CheckFighters()
        {
            if (Sides.AreInSameTeam(challenger, opponent))
                End(null);
            foreach ((Player player, _) in _fighters)
            {
                // Once one has lost, the other isn't checked. If both are out at the same check,
                // the challenger loses.
                if (!_isOver && (player.Scene != _scene || player.IsDead || player.Position.DistanceTo(_center) > FieldRadius))
                    End(player);
            }
            // False after the end, which stops the repeated check.
            return !_isOver;
        }

        /// <param name="loser">Null for a draw.</param>
        private void End(Fighter? loser)
        {
            if (_isOver)
                return;
            // Set before the steps below, so that a further call to End can't change the result or
            // restore health twice.
            _isOver = true;
            InformalPVPResult ResultOf(Player player) => loser is null ? InformalPVPResult.INFORMAL_PVP_RESULT_NONE
                : loser == player ? InformalPVPResult.INFORMAL_PVP_RESULT_LOSE : InformalPVPResult.INFORMAL_PVP_RESULT_WIN;
            foreach ((Player player, long health) in _fighters)
            {
                player.Duel = null;
                player.Set(ObjPropDefine.CurAction, 0);
                Bounties.ShowTarget(player);
                Buffs.RemoveForeign(player);
                // The difference to the stored health: with 800 at the start and 300 left, this
                // heals 500.
                player.Heal(health - player.HP);
                Send(player, S2C_INFORMAL_PVP_SUBMSG_PVP_RESULT, 2, challenger.Name, ResultOf(challenger), opponent.Name,
                    ResultOf(opponent));

                // Clients show the result only by the animations of the fighters who are still there.
                Notices.Show(player,
                    loser is null ? "duel_undecided" : loser == player ? "duel_lost" : "duel_won",
                    player == challenger ? opponent.Name : challenger.Name);
                player.ReturnToRoute();
            }
        }
    }
}
