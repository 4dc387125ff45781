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
/// Two who meet agree on a fight. Nobody dies of it, nobody loses anything, and both are as well afterwards as they were before.
/// </summary>
internal sealed class Duels : IFeature
{
    private const int AnswerSeconds = 20;

    /// <summary>Clients refuse when the time is over, and that takes a moment to come.</summary>
    private const int OnTheWay = 5;
    private const float Earshot = 30;

    /// <summary>Who has asked whom, and until when that holds.</summary>
    private sealed class Question
    {
        public Player? Asked { get; set; }

        public DateTimeOffset Ends { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(C2S_InformalPVP_SubMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, about, answer);

        On(C2S_INFORMAL_PVP_SUBMSG_REQUEST, Ask);
        On(C2S_INFORMAL_PVP_SUBMSG_RESPONSE, Answer);
        On(C2S_INFORMAL_PVP_SUBMSG_GIVEUP, static (player, _) => (player.Bout as Duel)?.Lose(player));
        features.OnLeaving(static player => (player.Bout as Duel)?.Lose(player));

        // Nobody comes back into a duel.
        features.OnArriving(static player => player.Set(ObjPropDefine.CurAction, 0));

        features.Habits.Add("duel", static (traveller, player) => traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP,
            C2S_INFORMAL_PVP_SUBMSG_REQUEST, player.Name), Company.AreMatched);
        features.Habits.On(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, S2C_INFORMAL_PVP_SUBMSG_REQUEST, static (traveller, request) =>
        {
            string name = request.Text();
            bool dares = traveller.World.Role(name) is { } player && Company.Dares(traveller, player);
            traveller.World.After(TimeSpan.FromSeconds(1.5),
                () => traveller.Ask(CustomHeader.CLIENT_CUSTOMMSG_INFORMAL_PVP, C2S_INFORMAL_PVP_SUBMSG_RESPONSE, name,
                    dares ? InformalPVPResponse.INFORMAL_PVP_RESPONSE_AGREE : InformalPVPResponse.INFORMAL_PVP_RESPONSE_REFUSE));
        });
    }

    private static void Ask(Player player, Request request)
    {
        if (player.World.Role(request.Text()) is not { } other || other == player || Prison.Yard.Refuses(player))
            return;
        if (!CanFight(player, other))
        {
            Notices.Tell(player, "duel_cant", other.Name);
            return;
        }
        if (Friends.HasBlocked(other, player))
        {
            Notices.Tell(player, "duel_refused", other.Name);
            return;
        }

        Notices.Tell(player, "friend_asked", other.Name);

        // He thinks about it already.
        Question question = player.State<Question>();
        if (question.Asked == other && player.World.Now <= question.Ends)
            return;
        (question.Asked, question.Ends) = (other, player.World.Now.AddSeconds(AnswerSeconds + OnTheWay));
        Pause(player, other);
        Pause(other, player);
        Tell(other, S2C_INFORMAL_PVP_SUBMSG_REQUEST, player.Name, AnswerSeconds);
    }

    private static void Answer(Player player, Request request)
    {
        Player? other = player.World.Role(request.Text());
        bool agrees = (InformalPVPResponse)request.Int() == InformalPVPResponse.INFORMAL_PVP_RESPONSE_AGREE;
        if (other?.State<Question>() is not { } question || question.Asked != player || player.World.Now > question.Ends)
        {
            if (agrees)
                Refusals.Note(player, Refusals.TooLate);
            return;
        }
        question.Asked = null;
        if (agrees && CanFight(player, other))
        {
            new Duel(other, player).Count();
            return;
        }
        Notices.Tell(other, agrees ? "duel_cant" : "duel_refused", player.Name);
        if (agrees)
            Notices.Tell(player, "duel_cant", other.Name);
        player.Wander();
        other.Wander();
    }

    /// <summary>Travellers stop to ask and to listen, until there is an answer.</summary>
    private static void Pause(Player one, Player other)
    {
        if (one.Traveller is null)
            return;
        object mind = one.Mind = new object();
        one.Stand(one.Place.Towards(other.Place));
        one.World.After(TimeSpan.FromSeconds(AnswerSeconds + 1), () =>
        {
            if (one.Mind == mind && one.Bout is null)
                one.Wander();
        });
    }

    private static bool CanFight(Player one, Player other)
    {
        int level = one.World.Constant("PVPOpenLevel");
        return one.Scene is { Rule: FightRule.Open } && one.Scene == other.Scene && one.Place.DistanceTo(other.Place) <= Earshot
            && Company.IsFree(one) && Company.IsFree(other)
            && one.Level >= level && other.Level >= level && !Sides.AreOfOneTeam(one, other);
    }

    private static void Tell(Player player, S2C_InformalPVP_SubMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_INFORMAL_PVP, [about, .. values]);

    private sealed class Duel(Player one, Player other) : IBout
    {
        /// <summary>What clients know of it: they ask nobody else for a fight meanwhile.</summary>
        private const int Fights = 12;
        private const int ReadySeconds = 5;
        private const int Seconds = 120;
        private const float Field = 40;

        private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(0.5);

        private readonly Place _middle = one.Place.Between(other.Place, 0.5f);
        private readonly Scene _scene = one.Scene!;
        private readonly (Player Player, long Health)[] _fighters = [.. new[] { one, other }.Select(static player => (player, player.HP))];
        private bool _isOver;

        public bool HasBegun { get; private set; }

        public void Count()
        {
            foreach ((Player player, _) in _fighters)
            {
                player.Bout = this;
                player.Set(ObjPropDefine.CurAction, Fights);
                Tell(player, S2C_INFORMAL_PVP_SUBMSG_READY_TIME, ReadySeconds);
            }
            one.World.After(TimeSpan.FromSeconds(ReadySeconds), Begin);
            one.World.Every(s_beat, Watch);
        }

        public void Lose(Fighter loser) => End(loser);

        private void Begin()
        {
            if (_isOver)
                return;
            HasBegun = true;

            // Clients let a player strike those whom he hunts.
            one.Set(ObjPropDefine.PropChaseName, other.Name);
            other.Set(ObjPropDefine.PropChaseName, one.Name);
            foreach ((Player player, _) in _fighters)
            {
                Tell(player, S2C_INFORMAL_PVP_SUBMSG_PVP_TIME, Seconds);
                if (player.Traveller is not null)
                    Rival.Begin(player, player == one ? other : one);
            }
            one.World.After(TimeSpan.FromSeconds(Seconds), () => End(null));
        }

        /// <summary>Who goes away has given up. Nobody fights those of his team.</summary>
        private bool Watch()
        {
            if (Sides.AreOfOneTeam(one, other))
                End(null);
            foreach ((Player player, _) in _fighters)
            {
                if (!_isOver && (player.Scene != _scene || player.IsDead || player.Place.DistanceTo(_middle) > Field))
                    End(player);
            }
            return !_isOver;
        }

        /// <param name="loser">Null when time has decided nothing.</param>
        private void End(Fighter? loser)
        {
            if (_isOver)
                return;
            _isOver = true;
            InformalPVPResult ResultOf(Player player) => loser is null ? InformalPVPResult.INFORMAL_PVP_RESULT_NONE
                : loser == player ? InformalPVPResult.INFORMAL_PVP_RESULT_LOSE : InformalPVPResult.INFORMAL_PVP_RESULT_WIN;
            foreach ((Player player, long health) in _fighters)
            {
                player.Bout = null;
                player.Set(ObjPropDefine.CurAction, 0);
                Bounties.SetHunted(player);
                Buffs.EndCurses(player);
                player.Heal(health - player.HP);
                Tell(player, S2C_INFORMAL_PVP_SUBMSG_PVP_RESULT, 2, one.Name, ResultOf(one), other.Name, ResultOf(other));

                // Clients show who has won by their bearing alone, and not when one of them has gone.
                Notices.Tell(player,
                    loser is null ? "duel_undecided" : loser == player ? "duel_lost" : "duel_won", player == one ? other.Name : one.Name);
                player.Wander();
            }
        }
    }
}
