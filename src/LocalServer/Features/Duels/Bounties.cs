/*
 * Runs a bounty board per game world: orders name a target and a reward, hunters accept them, and
 * a kill pays out. Register routes client messages to handlers, and a check every second
 * (UpdateHunts) ends what has expired, refills the board and tracks fights. The orders live in the
 * Board kept in the world's notes; each hunter also has the order ids in a record, and HuntFight
 * holds the current opponent. An order starts as Open and becomes Done in RewardKiller or Expired
 * in UpdateHunts; a player's finished order then stays until its publisher collects it. Travellers
 * accept through the same request as clients, so AcceptOrder's rules bind them too.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.OfferRewardS2CMsg;
using static Orrin.Data.Protocol.MessageDefine.WantedC2SMsg;

namespace Orrin.LocalServer.Features.Duels;

/// <summary>
/// Bounties: players pay at once for the death of another, and get the money back if no hunter succeeds. Travellers publish bounties on
/// one another, too, and hunt the targets of players.
/// </summary>
internal sealed class Bounties : IFeature
{
    /// <summary>
    /// FillBoard tops up the open orders of travellers to this number, as far as enough roaming
    /// travellers are without an order on them.
    /// </summary>
    private const int MinTravellerOrders = 6;
    /// <summary>
    /// Counts orders in every state, so a finished order takes up a place until its publisher
    /// collects it.
    /// </summary>
    private const int MaxOrdersPerPlayer = 3;
    private const int MaxHuntsPerPlayer = 3;
    private const int MaxListed = 50;
    /// <summary>
    /// Sent by SendTrack in place of a scene number when the target is in no scene or in the scene
    /// of a run.
    /// </summary>
    private const int UnknownScene = -1;
    /// <summary>
    /// Beyond this distance a fight counts as ended, and TargetOf no longer prefers a target for
    /// being near.
    /// </summary>
    private const float FightDistance = 25;
    private const float StopDistance = 5;

    private const int FireworkCooldownId = 224;

    private static readonly TimeSpan s_checkInterval = TimeSpan.FromSeconds(1);

    /// <summary>
    /// An order leaves Open once and never returns to it. SendPublished passes the state to the
    /// client, so a change of these values also changes that message.
    /// </summary>
    private enum State
    {
        Open = 1,
        Done = 2,
        Expired = 3,
    }

    /// <summary>
    /// One hunter's acceptance of an order. It has its own start time because a hunt can run out
    /// while the order stays open.
    /// </summary>
    private sealed class Hunt
    {
        public long Hunter { get; set; }
        public long Start { get; set; }
    }

    private sealed class Order
    {
        public string Id { get; set; } = "";
        public long Publisher { get; set; }
        public long Target { get; set; }
        public int Reward { get; set; }
        /// <summary>
        /// Unix time in seconds, like Hunt.Start; UpdateHunts adds the allowed hours to it.
        /// </summary>
        public long Start { get; set; }
        public State State { get; set; } = State.Open;
        /// <summary>
        /// The running hunts, which decide who is paid, who is notified and what the client lists.
        /// Takers is kept apart because it may outlast them.
        /// </summary>
        public List<Hunt> Hunts { get; } = [];

        /// <summary>
        /// The hunters, for <see cref="IsHuntBetween"/>. They may stay here for a moment after a successful hunt, so that the kill is no
        /// crime.
        /// </summary>
        public HashSet<long> Takers { get; } = [];
    }

    private sealed class Board
    {
        /// <summary>
        /// The number of orders ever added to this board. It only grows, so the id of a removed
        /// order isn't given out again.
        /// </summary>
        public int Written { get; set; }
        public List<Order> Orders { get; } = [];
    }

    /// <summary>The opponent in a fight between a hunter and a target.</summary>
    private sealed class HuntFight
    {
        public Player? Opponent { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(WantedC2SMsg message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, message, handler);
        // Wraps handlers whose message begins with an order id. The id is read here, so a
        // handler's next read gets the value after it. An id that isn't on the board is ignored,
        // except on accepting, where the client gets a current board instead.
        void OnOne(WantedC2SMsg message, Action<Player, Order, Request> handler) => On(message, (player, request) =>
        {
            string id = request.Text();
            if (OrdersOf(player.World).Find(order => order.Id == id) is { } order)
                handler(player, order, request);
            else if (message == OFFER_REWARD_CS_ACCEPT_TASK)
                SendBoard(player);
        });

        // C# evaluates arguments from left to right, so the message must hold the target first and
        // the reward second.
        On(OFFER_REWARD_CS_ISSUE_REWARD, static (player, request) => PublishOrder(player, request.Text(), request.Int()));
        On(OFFER_REWARD_CS_REQUEST_LIST, static (player, _) => SendBoard(player));
        On(OFFER_REWARD_CS_REQUEST_OFFER_INFO, static (player, _) => SendPublished(player));
        On(OFFER_REWARD_CS_REQUEST_SEIZE_INFO, static (player, _) => SendHunts(player));
        On(OFFER_REWARD_CS_TRACK_TARGET, static (player, _) => SendTrack(player));
        OnOne(OFFER_REWARD_CS_ACCEPT_TASK, static (player, order, _) => AcceptOrder(player, order));
        OnOne(OFFER_REWARD_CS_RECEIPT_REWARD, static (player, order, _) => CollectOrder(player, order));
        OnOne(OFFER_REWARD_CS_ADD_REWARD, static (player, order, request) => RaiseReward(player, order, request.Int()));
        OnOne(OFFER_REWARD_CS_REQUEST_ACCEPT_LIST, static (player, order, _) => SendHunters(player, order));
        OnOne(OFFER_REWARD_CS_GIVE_UP_TASK, static (player, order, _) =>
        {
            // Without this check, a player who isn't hunting would still get a confirmation.
            if (order.Hunts.Exists(hunt => hunt.Hunter == player.Uid))
            {
                EndHunt(player, order);
                // EndHunt leaves Takers alone, so the hunter has to be removed here, or
                // IsHuntBetween would still treat the two as hunter and target.
                order.Takers.Remove(player.Uid);
                Send(player, OFFER_REWARD_SC_GIVE_UP_TASK_SUC, order.Id);
            }
        });

        features.OnPlayerKilled(RewardKiller);
        // Travellers are included because AcceptOrder counts their daily hunts against the same
        // limit.
        features.OnNewDay(static player => player.Set(ObjPropDefine.PropDayChaseNum, 0), includesTravellers: true);
        // The mark is worked out again from the board on entering, since orders on the player may
        // have come or gone in the meantime.
        features.OnEntering(static player => ShowBounty(player.World, player.Uid));
        features.OnSceneLoaded(static player => ShowTarget(player));
        features.OnStart(static world =>
        {
            // The board is filled before the timer starts. The loop below then picks only players'
            // orders; finished ones among them do no harm, as SendTraveller ignores them.
            FillBoard(world);
            world.Every(s_checkInterval, () => UpdateHunts(world));

            // A restart of the server has cancelled the planned hunts of travellers.
            foreach (Order order in OrdersOf(world).Where(order => world.RoleOrDeleted(order.Publisher) is { Traveller: null }))
                ScheduleTraveller(world, order);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, CallTypeDefine.CALL_TYPE_ITEM,
            static (player, _) => CallWithFirework(player));
    }

    /// <summary>Whether one of the two roles hunts the other.</summary>
    public static bool IsHuntBetween(Player player, Player other) => OrdersOf(player.World).Exists(order => order.State != State.Expired
        && ((order.Target == player.Uid && order.Takers.Contains(other.Uid))
            || (order.Target == other.Uid && order.Takers.Contains(player.Uid))));

    /// <summary>
    /// Gives the live list, not a copy. Callers that remove orders while going through it must take
    /// an array first.
    /// </summary>
    private static List<Order> OrdersOf(GameWorld world) => world.Notes<Board>().Orders;

    private static int Setting(GameWorld world, string name) => world.Tables.Get<WantedConfigData>().GetIntConfig(name, 0);

    /// <summary>
    /// The target arrives as a role id in text form. Requests that fail the first checks are
    /// dropped without a reply; only a full quota is explained to the player.
    /// </summary>
    private static void PublishOrder(Player player, string target, int reward)
    {
        GameWorld world = player.World;
        if (!long.TryParse(target, out long uid) || world.Role(uid) is not { } wanted || wanted == player || !CanTakePart(player)
            || reward < Setting(world, "MinReward") || reward > Setting(world, "MaxReward"))
            return;
        // With two open orders and one expired, uncollected one the count is 3, so a fourth order
        // is refused until the expired one is collected.
        if (OrdersOf(world).Count(order => order.Publisher == player.Uid) >= MaxOrdersPerPlayer)
        {
            Notices.Show(player, "bounty_many", MaxOrdersPerPlayer);
            return;
        }
        // Payment is the last check, so no later refusal has to give gold back.
        if (!Purse.Change(player, Currency.Gold, -reward))
            return;
        Order order = AddOrder(world, player, wanted, reward);
        Send(player, OFFER_REWARD_SC_ISSUE_TASK_SUC, order.Id);
        ScheduleTraveller(world, order);
    }

    /// <summary>
    /// Travellers have no functions to unlock here; for them the answer is always yes.
    /// </summary>
    private static bool CanTakePart(Player player) => player.Traveller is not null || Functions.IsUnlocked(player, "Wanted");

    /// <summary>
    /// Puts an order on the board without charging anyone. PublishOrder takes the gold beforehand,
    /// while FillBoard adds travellers' orders without payment.
    /// </summary>
    private static Order AddOrder(GameWorld world, Player publisher, Player wanted, int reward)
    {
        Board board = world.Notes<Board>();
        // The counter goes up before it is used, so the first order on a new board has the id 1.
        var order =
            new Order { Id = $"{++board.Written}", Publisher = publisher.Uid, Target = wanted.Uid, Reward = reward,
                Start = world.UnixTime };
        board.Orders.Add(order);
        // Must follow the adding of the order, because ShowBounty looks for open orders on the
        // board.
        ShowBounty(world, wanted.Uid);
        return order;
    }

    /// <summary>Shows on the target whether there is a bounty.</summary>
    private static void ShowBounty(GameWorld world, long target) =>
        world.Role(target)?.Set(ObjPropDefine.WantedTarget,
            OrdersOf(world).Exists(order => order.State == State.Open && order.Target == target) ? 1 : 0);

    private static void AcceptOrder(Player player, Order order)
    {
        GameWorld world = player.World;
        int today = player.Get(ObjPropDefine.PropDayChaseNum, 0);
        // Publisher and target can't hunt on their own order, and nobody can hunt twice on the
        // same one. The daily limit counts acceptances: with a setting of 5, a player who has
        // accepted 5 today is refused.
        if (order.State != State.Open || order.Publisher == player.Uid || order.Target == player.Uid
            || order.Hunts.Exists(hunt => hunt.Hunter == player.Uid)
            || !CanTakePart(player) || today >= Setting(world, "WantedMaxTime"))
        {
            // The client's board may be out of date.
            SendBoard(player);
            return;
        }
        // Only hunts on open orders count, so a completed or expired one frees its place at once.
        if (HuntsOf(player).Count() >= MaxHuntsPerPlayer)
        {
            Notices.Show(player, "bounty_busy", MaxHuntsPerPlayer);
            return;
        }
        // Both collections need the hunter: Takers makes the fight a lawful hunt in IsHuntBetween,
        // while Hunts carries the reward, the time limit and the target display.
        order.Takers.Add(player.Uid);
        order.Hunts.Add(new Hunt { Hunter = player.Uid, Start = world.UnixTime });
        // Giving up doesn't lower this count, so a player can't get around the daily limit by
        // dropping hunts.
        player.Set(ObjPropDefine.PropDayChaseNum, today + 1);
        player.Record(WantedTrackRecordId).Put(order.Id);
        // Comes after the hunt is stored, because TargetOf prefers the latest hunt and may now
        // pick this target.
        ShowTarget(player);
        Send(player, OFFER_REWARD_SC_TAKE_TASK_SUC, order.Id);
        if (world.Role(order.Publisher) is { } publisher)
            Send(publisher, OFFER_REWARD_SC_NOTICE_ISSUER_TASK_ACEEPT, new WideStr(player.Name));
    }

    /// <summary>
    /// Evaluated lazily against the live board. A caller that changes states or hunts while looping
    /// needs an array, as in RewardKiller.
    /// </summary>
    private static IEnumerable<Order> HuntsOf(Player player) =>
        OrdersOf(player.World).Where(order => order.State == State.Open && order.Hunts.Exists(hunt => hunt.Hunter == player.Uid));

    /// <summary>
    /// The target that the hunter follows: the nearest one within <see cref="FightDistance"/>, or else that of the latest hunt.
    /// </summary>
    private static Player? TargetOf(Player player)
    {
        // Targets elsewhere or out of range all score 25 and so tie with each other. MinBy keeps
        // the first of equal entries, and the sort puts the latest hunt first. With the latest
        // target in another scene and an older one 10 away, the older one wins; with both out of
        // range, the latest does.
        float Distance(Player target) =>
            target.Scene == player.Scene && target.Position.DistanceTo(player.Position) is <= FightDistance and var distance
                ? distance
                : FightDistance;
        return HuntsOf(player).OrderByDescending(order => order.Hunts.Find(hunt => hunt.Hunter == player.Uid)!.Start)
            .Select(order => player.World.Role(order.Target)).OfType<Player>().MinBy(Distance);
    }

    /// <summary>
    /// Takes the hunt off the order and out of the hunter's record, then shows the next target.
    /// Takers stays unchanged, so callers that want the protection to end must remove the hunter
    /// there themselves.
    /// </summary>
    private static void EndHunt(Player player, Order order)
    {
        order.Hunts.RemoveAll(hunt => hunt.Hunter == player.Uid);
        Record tracked = player.Record(WantedTrackRecordId);
        // Column 0 holds the order id that AcceptOrder put there. The row may be missing, in which
        // case there is nothing to remove.
        if (tracked.Find(0, order.Id) is >= 0 and var row)
            tracked.RemoveAt(row);
        ShowTarget(player);
    }

    /// <summary>Removes a finished order, and refunds an expired one.</summary>
    private static void CollectOrder(Player player, Order order)
    {
        // Only the publisher can collect, and only once the order is finished.
        if (order.Publisher != player.Uid || order.State == State.Open)
            return;
        // The order leaves the board before any gold is returned, so a repeated request no longer
        // finds it and can't refund twice.
        OrdersOf(player.World).Remove(order);
        // The reward of a Done order has already gone to the killer, so collecting it only clears
        // the place.
        if (order.State == State.Expired)
            Purse.Change(player, Currency.Gold, order.Reward);
        Send(player, OFFER_REWARD_SC_TAKE_REWARD_SUC, order.Id);
    }

    private static void RaiseReward(Player player, Order order, int amount)
    {
        // The conditions run from left to right with the payment last, so gold is taken only when
        // the raise goes ahead.
        if (order.Publisher != player.Uid || order.State != State.Open || amount < Setting(player.World, "MinAddReward")
            || !Purse.Change(player, Currency.Gold, -amount))
            return;
        // Both the payout and any refund read this total, so they include later additions.
        order.Reward += amount;
        Send(player, OFFER_REWARD_SC_ADD_TASK_REWARD_SUC, order.Id, amount);
    }

    /// <summary>If the killer was hunting the victim, the killer gets the order's reward, and the order's other hunts end.</summary>
    private static void RewardKiller(Player victim, Player killer)
    {
        GameWorld world = victim.World;
        // Several publishers may have orders on the same victim; the killer is paid for each one
        // being hunted. The array fixes the list before the loop changes states and hunts, on
        // which HuntsOf depends.
        foreach (Order order in HuntsOf(killer).Where(order => order.Target == victim.Uid).ToArray())
        {
            // Done is set first, so HuntsOf no longer returns this order when EndHunt works out
            // each hunter's next target. Takers is left filled on purpose: IsHuntBetween accepts
            // Done orders until the next check clears it.
            order.State = State.Done;
            foreach (Player hunter in HuntersOf(world, order))
            {
                EndHunt(hunter, order);
                if (hunter != killer)
                    Send(hunter, OFFER_REWARD_SC_TASK_COMPLETE, ORTaskResult.OFFER_REWARD_OTHER_COMPLETE);
            }
            Purse.Change(killer, Currency.Gold, order.Reward);
            DailyProgress.CountActivity(killer, ActivityKind.DAILY_ACTIVITY_TYPE_OUTDOOR_OFFER);
            Prison.JailTerms.SentenceHunted(victim, killer);
            Send(killer, OFFER_REWARD_SC_TASK_COMPLETE, ORTaskResult.OFFER_REWARD_TASK_COMPLETE, order.Reward);
            if (world.Role(order.Publisher) is { } publisher)
                Send(publisher, OFFER_REWARD_SC_NOTICE_ISSUER_TASK_SUC, new WideStr(victim.Name));
            foreach (Player player in world.Players)
                Send(player, OFFER_REWARD_SC_SUCCEED_BROADCAST, $"{killer.Uid}", new WideStr(killer.Name),
                    killer.Get(ObjPropDefine.PropVipLevel, 0), order.Reward,
                    $"{victim.Uid}", victim.Get(ObjPropDefine.PropVipLevel, 0), new WideStr(victim.Name));
        }
        // The mark stays on the victim if another open order remains, since killing completes only
        // the orders that this killer had accepted.
        ShowBounty(world, victim.Uid);
        // Drops travellers' orders that have just been completed and puts new ones up without
        // waiting for the next check.
        FillBoard(world);
    }

    /// <summary>
    /// Returns an array because callers remove entries from order.Hunts while looping. Deleted
    /// roles are included, so their records are tidied too.
    /// </summary>
    private static Player[] HuntersOf(GameWorld world, Order order) =>
        [.. order.Hunts.Select(hunt => world.RoleOrDeleted(hunt.Hunter)).OfType<Player>()];

    /// <summary>Ends what has expired, and checks whether players have met their targets or hunters.</summary>
    private static bool UpdateHunts(GameWorld world)
    {
        long now = world.UnixTime;
        const int hour = 3600;
        foreach (Order order in OrdersOf(world).ToArray())
        {
            if (order.State != State.Open)
            {
                // This ends the short protection after a successful hunt, at the first check that
                // finds the order finished.
                order.Takers.Clear();
                continue;
            }
            // The setting is in hours and the times are in seconds. An order started at 1000 with
            // a setting of 2 is over once the clock reaches 1000 + 7200 = 8200.
            bool isOver = order.Start + (Setting(world, "WantedRemainTime") * hour) <= now;
            // A hunt ends when its own time or the whole order's time is up. The array is needed
            // because the loop removes from order.Hunts.
            foreach (Hunt hunt in order.Hunts
                .Where(hunt => isOver || hunt.Start + (Setting(world, "RewardRemainTime") * hour) <= now).ToArray())
            {
                // Removed here and not only by EndHunt, because EndHunt needs the role, and a
                // hunter who no longer exists would otherwise remain in the order.
                order.Hunts.Remove(hunt);
                order.Takers.Remove(hunt.Hunter);
                if (world.RoleOrDeleted(hunt.Hunter) is not { } hunter)
                    continue;
                EndHunt(hunter, order);
                Send(hunter, OFFER_REWARD_SC_TASK_COMPLETE,
                    isOver ? ORTaskResult.OFFER_REWARD_ISSUE_EXPIRE : ORTaskResult.OFFER_REWARD_ACCEPT_EXPIRE);
            }
            if (!isOver)
                continue;
            order.State = State.Expired;
            // Must follow the change of state, because ShowBounty counts only open orders.
            ShowBounty(world, order.Target);
            // Only players get the letter. No gold moves here: the refund waits until the
            // publisher collects the order.
            if (world.RoleOrDeleted(order.Publisher) is { Traveller: null } publisher)
                Letters.Send(publisher, "letter_bounty_over", $"letter_bounty_over_text,{world.Role(order.Target)?.Name}");
        }
        // Runs after the expiry above, so travellers' expired orders are dropped and replaced
        // within the same check.
        FillBoard(world);
        foreach (Player player in world.Players)
            UpdateFight(player);
        return true;
    }

    /// <summary>
    /// Stops a walking traveller while the hunter is close. When a fight begins, the hunter can call for help, and the target sees the
    /// hunter's name.
    /// </summary>
    private static void UpdateFight(Player player)
    {
        if (HasOtherOpponent(player))
            return;
        // TargetOf may return a target in another scene, where comparing positions would mean
        // nothing, so the scene is checked first.
        if (TargetOf(player) is { Controller: Walker walker } caught && caught.Scene == player.Scene
            && caught.Position.DistanceTo(player.Position) < StopDistance)
            walker.StopWhileNear(player, StopDistance);
        HuntFight fight = player.State<HuntFight>();
        // A fight ends when the two are in different scenes, when either is dead, or when they are
        // more than 25 apart.
        if (fight.Opponent is { } current
            && (current.Scene != player.Scene || current.IsDead || player.IsDead
                || current.Position.DistanceTo(player.Position) > FightDistance))
        {
            fight.Opponent = null;
            // Replaces the former opponent's name with that of the player's own target, or with
            // nothing if the player hunts nobody.
            ShowTarget(player);
        }
        // Outside a fight, the target can change by movement alone. A hunter who follows A but
        // comes within range of B gets B from TargetOf; the names differ, so both the name and the
        // track are sent again.
        if (fight.Opponent is null && TargetOf(player) is { } target && target.Name != player.Get(ObjPropDefine.PropChaseName, ""))
        {
            ShowTarget(player);
            SendTrack(player);
        }
        // A new fight needs a living last opponent in the same scene and within range, and no
        // fight already recorded. So the notices below go out once per fight and not every second.
        if (fight.Opponent is not null || player.IsDead || player.LastOpponent?.CreditedPlayer is not { IsDead: false } opponent
            || opponent.Scene != player.Scene || opponent.Position.DistanceTo(player.Position) > FightDistance)
            return;
        // The player is the hunter here. The reverse case below marks the player as the target,
        // who sees the hunter's name instead of getting the help function.
        if (HuntsOf(player).Any(order => order.Target == opponent.Uid))
        {
            fight.Opponent = opponent;
            Send(player, OFFER_REWARD_SC_OPEN_HELP_FUNC);
        }
        else if (HuntsOf(opponent).Any(order => order.Target == player.Uid))
        {
            fight.Opponent = opponent;
            player.Set(ObjPropDefine.PropChaseName, opponent.Name);
        }
    }

    /// <summary>Tells the client the name of the current target, which it shows in red and allows to attack.</summary>
    public static void ShowTarget(Player player)
    {
        // During a duel or an attack on the player's cart the name is left alone, so a hunt can't
        // overwrite the opponent of that fight. UpdateFight stops early for the same reason.
        if (!HasOtherOpponent(player))
            player.Set(ObjPropDefine.PropChaseName, TargetOf(player)?.Name ?? "");
    }

    /// <summary>Whether the player is in a duel, or owns a cart that is under attack. Such a fight takes precedence over a hunt.</summary>
    private static bool HasOtherOpponent(Player player) =>
        player.Duel is not null || (Escorts.Trip.Of(player) is { IsAttacked: true } trip && trip.Owner == player);

    /// <summary>
    /// Cancels orders whose target was deleted or whose publisher no longer exists, removes the finished orders of travellers, and adds new
    /// ones of theirs.
    /// </summary>
    private static void FillBoard(GameWorld world)
    {
        List<Order> orders = OrdersOf(world);
        // A target counts as gone as soon as it is deleted, a publisher only when even
        // RoleOrDeleted finds nothing. The array is needed because CancelOrder removes from this
        // list.
        foreach (Order order in orders
            .Where(order => world.Role(order.Target) is null || world.RoleOrDeleted(order.Publisher) is null).ToArray())
            CancelOrder(world, order);
        // The pattern matches travellers and missing publishers. Players' finished orders stay,
        // because their publishers still have to collect them.
        orders.RemoveAll(order => order.State != State.Open && world.RoleOrDeleted(order.Publisher) is not { Traveller: null });
        int missing =
            MinTravellerOrders - orders.Count(order => order.State == State.Open && world.Role(order.Publisher)?.Traveller is not null);
        if (missing <= 0)
            return;
        // Only travellers with a route of several stops qualify, and only if no order in any state
        // names them, which keeps a traveller from becoming a target twice.
        Player[] roaming =
            [.. world.Roles.Where(role => role.Traveller is { Route.Length: > 1 } && !orders.Exists(order => order.Target == role.Uid))];
        Random.Shared.Shuffle(roaming);
        // Pairs the shuffled list with its own reverse. A, B, C gives A-C, B-B and C-A; the middle
        // pair is dropped, as nobody may publish on themselves. The reward follows the target's
        // level in steps of two: level 7 gives 10 + 7 / 2 * 2 = 16, because the division drops the
        // remainder.
        foreach ((Player wanted, Player publisher) in roaming
            .Zip(roaming.Reverse())
            .Where(static pair => pair.First != pair.Second).Take(missing).ToArray())
            AddOrder(world, publisher, wanted, 10 + (wanted.Level / 2 * 2));
    }

    /// <summary>Cancels an order. A player gets the reward back, unless a hunter has earned it.</summary>
    private static void CancelOrder(GameWorld world, Order order)
    {
        // Removed first, so that the target's mark and the hunters' next targets are worked out
        // without this order.
        OrdersOf(world).Remove(order);
        ShowBounty(world, order.Target);
        foreach (Player hunter in HuntersOf(world, order))
            EndHunt(hunter, order);
        // An expired order that hasn't been collected is refunded here too. The letter goes to
        // players only, since travellers never paid.
        if (order.State != State.Done && world.RoleOrDeleted(order.Publisher) is { Traveller: null } publisher)
            Letters.Send(publisher, "letter_bounty_back", awards: $"CapitalSilver:{order.Reward}");
    }

    /// <summary>
    /// The upper bound is exclusive, so the wait is 40 to 89 seconds.
    /// </summary>
    private static void ScheduleTraveller(GameWorld world, Order order) =>
        world.At(world.Now.AddSeconds(Random.Shared.Next(40, 90)), () => SendTraveller(world, order));

    /// <summary>Sends a suitable traveller, if there is one, to hunt the target of a player's order.</summary>
    private static void SendTraveller(GameWorld world, Order order)
    {
        // Picks the weakest roaming traveller that is at least the target's level and isn't
        // already in combat. For a target of level 20 and travellers of 18, 22 and 30, that is the
        // one of level 22. If nobody fits, the order is left to players.
        if (order.State != State.Open || world.Role(order.Target) is not { } wanted
            || world.Roles
                .Where(role => role.Traveller is { Route.Length: > 1 } && role != wanted
                    && role.Controller is not CombatController && role.Level >= wanted.Level)
                .MinBy(static role => role.Level) is not { } hunter)
            return;
        hunter.Request(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, OFFER_REWARD_CS_ACCEPT_TASK, order.Id);
        // Much can change in these 30 seconds, so the order, rival hunters, the target and the
        // traveller are all checked again before the attack.
        world.After(TimeSpan.FromSeconds(30), () =>
        {
            // Asks for the scene of a wanted traveller before the checks below, which read
            // wanted.Scene without a null check.
            if (wanted.Traveller is { } row)
                world.Scene(row.Scene);

            // Players who have accepted the same order take precedence.
            if (order.State != State.Open || order.Hunts.Exists(hunt => world.Role(hunt.Hunter) is { Traveller: null })
                || !Opponents.IsFree(wanted) || wanted.Scene!.FightRule != FightRule.Open || hunter.Controller is CombatController)
                return;
            hunter.GoToPlayer(wanted);
            RivalController.TakeOver(hunter, wanted);
        });
    }

    private static void SendBoard(Player player)
    {
        (Order Order, Player Target, Player Publisher)[] open =
        [
            .. from order in OrdersOf(player.World)
               where order.State == State.Open && order.Target != player.Uid
               let target = player.World.Role(order.Target)
               let publisher = player.World.Role(order.Publisher)
               where target is not null && publisher is not null
               orderby order.Reward descending
               select (order, target, publisher),
        ];
        // Cut only after sorting by reward, so the lowest rewards are the ones left out.
        open = [.. open.Take(MaxListed)];
        // The client gets the number of orders and then eight values for each. Number and order of
        // the values are part of the protocol and must change on both sides together.
        Send(player, OFFER_REWARD_SC_OR_LIST, [open.Length, .. open.SelectMany(static entry => (object[])
            [entry.Order.Id, new WideStr(entry.Target.Name), entry.Order.Reward, entry.Order.Start, entry.Target.Career, 1,
                entry.Target.Sex, new WideStr(entry.Publisher.Name)])]);
    }

    private static void SendPublished(Player player)
    {
        // Includes finished orders, since this list shows the publisher what can be collected.
        Order[] own = [.. OrdersOf(player.World).Where(order => order.Publisher == player.Uid)];
        Send(player, OFFER_REWARD_SC_OFFER_INFO,
            [own.Length, .. own.SelectMany(order => player.World.Role(order.Target) is not { } target ? [] : (object[])
                [order.Id, new WideStr(target.Name), order.Hunts.Count, order.Reward, order.Start, order.State,
                    target.Career, target.Sex])]);
    }

    /// <summary>Sends the player's hunts, each with the time at which the player accepted it.</summary>
    private static void SendHunts(Player player)
    {
        Order[] hunts = [.. HuntsOf(player)];
        Send(player, OFFER_REWARD_SC_SEIZE_INFO, [hunts.Length, .. hunts.SelectMany(order =>
        {
            (Player? target, Player? publisher) = (player.World.Role(order.Target), player.World.Role(order.Publisher));
            // Every hunt yields twelve values even if a role is gone, with empty names and 1 as
            // fallbacks, so the rows match the count sent in front. Find can't fail here, because
            // HuntsOf returns only orders with a hunt by this player.
            return (object[])
            [
                order.Id, new WideStr(publisher?.Name ?? ""), new WideStr(target?.Name ?? ""), order.Reward,
                order.Hunts.Find(hunt => hunt.Hunter == player.Uid)!.Start,
                target?.Career ?? 1, 1, publisher?.Career ?? 1, order.Hunts.Count, publisher?.Level ?? 1,
                publisher?.Sex ?? 1, target?.Sex ?? 1,
            ];
        })]);
    }

    private static void SendHunters(Player player, Order order)
    {
        // Only the publisher may learn who is hunting.
        if (order.Publisher != player.Uid)
            return;
        (Player Hunter, long Start)[] hunters = [.. order.Hunts
            .Select(hunt => (player.World.Role(hunt.Hunter)!, hunt.Start))
            .Where(static entry => entry.Item1 is not null)];
        // Hunters whose role is gone were filtered out above, so the count matches the rows of
        // five values.
        Send(player, OFFER_REWARD_SC_ACCEPT_LIST, [hunters.Length, .. hunters.SelectMany(static entry => (object[])
            [new WideStr(entry.Hunter.Name), entry.Hunter.Level, entry.Hunter.Power, entry.Start, entry.Hunter.Career])]);
    }

    /// <summary>Shows the hunter where the target is.</summary>
    private static void SendTrack(Player player)
    {
        if (TargetOf(player) is not { } target)
            return;
        if (target.Traveller is { } row)
            player.World.Scene(row.Scene);
        // The scenes of runs have no number that the client could track to, so they are reported
        // as unknown; the coordinates are sent either way.
        int scene = target.Scene is { Run: null } targetScene ? targetScene.Number : UnknownScene;
        Send(player, OFFER_REWARD_SC_REV_TRACK_INFO, scene, new WideStr(target.Name), target.Position.X, target.Position.Z);
    }

    /// <summary>Launches a firework that calls friends, and travellers in the scene, to the player.</summary>
    private static void CallWithFirework(Player player)
    {
        string firework = player.World.Tables.Get<GameConfigData>().Find("FireworksID")?.Value ?? "";
        if (player.Scene is not { Run: null } scene)
        {
            Refusals.Note(player, Refusals.Busy);
            return;
        }
        // The cooldown is checked before the item is taken, so a refused call costs nothing. It
        // starts only once the item has been paid.
        if (Cooldowns.Refuses(player, FireworkCooldownId) || !Bag.TakeItems(player, firework, 1))
            return;
        Cooldowns.Start(player, FireworkCooldownId, TimeSpan.FromSeconds(60));
        scene.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_EFFECT, [player.Id, "yanhua"]));
        // The current hunt opponent is left out, as it may be a friend or a traveller in the same
        // scene. Without a fight the opponent is null and nobody is excluded.
        Calls.Send(player, CallTypeDefine.CALL_TYPE_ITEM, Friends.Of(player)
            .Concat(scene.OtherRoles(player).Where(static helper => helper.Traveller is not null))
            .Where(helper => helper != player.State<HuntFight>().Opponent));
    }

    private static void Send(Player player, OfferRewardS2CMsg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD, [message, .. values]);
}
