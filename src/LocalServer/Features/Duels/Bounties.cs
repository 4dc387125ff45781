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
/// Prices on heads. Who sets one pays at once; who takes it up has two hours to find and kill the wanted one, and gets the price. What
/// nobody has earned goes back. The board always has orders of travellers, on travellers, and they take up those of players.
/// </summary>
internal sealed class Bounties : IFeature
{
    private const int OnBoard = 6;
    private const int OrdersOfOne = 3;
    private const int HuntsAtOnce = 3;
    private const int MostListed = 50;
    private const int Away = -1;
    private const float Near = 25;
    private const float AtHisHeels = 5;

    /// <summary>The number of its cool-down.</summary>
    private const int FireworkRest = 224;

    private static readonly TimeSpan s_beat = TimeSpan.FromSeconds(1);

    private enum State
    {
        Open = 1,
        Done = 2,
        Expired = 3,
    }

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
        public long Start { get; set; }
        public State State { get; set; } = State.Open;
        public List<Hunt> Hunts { get; } = [];

        /// <summary>Who is after the target, or was until this moment.</summary>
        public HashSet<long> Takers { get; } = [];
    }

    private sealed class Board
    {
        public int Written { get; set; }
        public List<Order> Orders { get; } = [];
    }

    /// <summary>With whom he fights because of an order.</summary>
    private sealed class Quarrel
    {
        public Player? With { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(WantedC2SMsg about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, about, answer);
        void OnOne(WantedC2SMsg about, Action<Player, Order, Request> answer) => On(about, (player, request) =>
        {
            string id = request.Text();
            if (OrdersOf(player.World).Find(order => order.Id == id) is { } order)
                answer(player, order, request);
            else if (about == OFFER_REWARD_CS_ACCEPT_TASK)
                TellBoard(player);
        });

        On(OFFER_REWARD_CS_ISSUE_REWARD, static (player, request) => Publish(player, request.Text(), request.Int()));
        On(OFFER_REWARD_CS_REQUEST_LIST, static (player, _) => TellBoard(player));
        On(OFFER_REWARD_CS_REQUEST_OFFER_INFO, static (player, _) => TellOwn(player));
        On(OFFER_REWARD_CS_REQUEST_SEIZE_INFO, static (player, _) => TellHunts(player));
        On(OFFER_REWARD_CS_TRACK_TARGET, static (player, _) => TellTrack(player));
        OnOne(OFFER_REWARD_CS_ACCEPT_TASK, static (player, order, _) => Accept(player, order));
        OnOne(OFFER_REWARD_CS_RECEIPT_REWARD, static (player, order, _) => Collect(player, order));
        OnOne(OFFER_REWARD_CS_ADD_REWARD, static (player, order, request) => Raise(player, order, request.Int()));
        OnOne(OFFER_REWARD_CS_REQUEST_ACCEPT_LIST, static (player, order, _) => TellHunters(player, order));
        OnOne(OFFER_REWARD_CS_GIVE_UP_TASK, static (player, order, _) =>
        {
            if (order.Hunts.Exists(hunt => hunt.Hunter == player.Uid))
            {
                Forget(player, order);
                order.Takers.Remove(player.Uid);
                Tell(player, OFFER_REWARD_SC_GIVE_UP_TASK_SUC, order.Id);
            }
        });

        features.OnFall(Fell);
        features.OnNewDay(static player => player.Set(ObjPropDefine.PropDayChaseNum, 0), isForAll: true);
        features.OnArriving(static player => ShowPrice(player.World, player.Uid));
        features.OnReady(static player => SetHunted(player));
        features.OnStart(static world =>
        {
            Fill(world);
            world.Every(s_beat, () => Watch(world));

            // Who was after somebody has forgotten it with the server.
            foreach (Order order in OrdersOf(world).Where(order => world.RoleOrDeleted(order.Publisher) is { Traveller: null }))
                AwaitTraveller(world, order);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_REQUEST_CALLHELP, CallTypeDefine.CALL_TYPE_ITEM,
            static (player, _) => CallWithFirework(player));
    }

    /// <summary>Whether one of them hunts the other for a price.</summary>
    public static bool AreAtOdds(Player one, Player other) => OrdersOf(one.World).Exists(order => order.State != State.Expired
        && ((order.Target == one.Uid && order.Takers.Contains(other.Uid))
            || (order.Target == other.Uid && order.Takers.Contains(one.Uid))));

    private static List<Order> OrdersOf(GameWorld world) => world.Notes<Board>().Orders;

    private static int Term(GameWorld world, string name) => world.Tables.Get<WantedConfigData>().GetIntConfig(name, 0);

    private static void Publish(Player player, string target, int reward)
    {
        GameWorld world = player.World;
        if (!long.TryParse(target, out long uid) || world.Role(uid) is not { } wanted || wanted == player || !MayTakePart(player)
            || reward < Term(world, "MinReward") || reward > Term(world, "MaxReward"))
            return;
        if (OrdersOf(world).Count(order => order.Publisher == player.Uid) >= OrdersOfOne)
        {
            Notices.Tell(player, "bounty_many", OrdersOfOne);
            return;
        }
        if (!Purse.Change(player, Currency.Gold, -reward))
            return;
        Order order = Write(world, player, wanted, reward);
        Tell(player, OFFER_REWARD_SC_ISSUE_TASK_SUC, order.Id);
        AwaitTraveller(world, order);
    }

    private static bool MayTakePart(Player player) => player.Traveller is not null || Functions.IsOpen(player, "Wanted");

    private static Order Write(GameWorld world, Player publisher, Player wanted, int reward)
    {
        Board board = world.Notes<Board>();
        var order =
            new Order { Id = $"{++board.Written}", Publisher = publisher.Uid, Target = wanted.Uid, Reward = reward, Start = world.Seconds };
        board.Orders.Add(order);
        ShowPrice(world, wanted.Uid);
        return order;
    }

    /// <summary>Everybody sees on whose head there is a price.</summary>
    private static void ShowPrice(GameWorld world, long target) =>
        world.Role(target)?.Set(ObjPropDefine.WantedTarget,
            OrdersOf(world).Exists(order => order.State == State.Open && order.Target == target) ? 1 : 0);

    private static void Accept(Player player, Order order)
    {
        GameWorld world = player.World;
        int today = player.Get(ObjPropDefine.PropDayChaseNum, 0);
        if (order.State != State.Open || order.Publisher == player.Uid || order.Target == player.Uid
            || order.Hunts.Exists(hunt => hunt.Hunter == player.Uid)
            || !MayTakePart(player) || today >= Term(world, "WantedMaxTime"))
        {
            // His board is old.
            TellBoard(player);
            return;
        }
        if (HuntsOf(player).Count() >= HuntsAtOnce)
        {
            Notices.Tell(player, "bounty_busy", HuntsAtOnce);
            return;
        }
        order.Takers.Add(player.Uid);
        order.Hunts.Add(new Hunt { Hunter = player.Uid, Start = world.Seconds });
        player.Set(ObjPropDefine.PropDayChaseNum, today + 1);
        player.Record(WantedTrackRecordId).Put(order.Id);
        SetHunted(player);
        Tell(player, OFFER_REWARD_SC_TAKE_TASK_SUC, order.Id);
        if (world.Role(order.Publisher) is { } publisher)
            Tell(publisher, OFFER_REWARD_SC_NOTICE_ISSUER_TASK_ACEEPT, new WideStr(player.Name));
    }

    private static IEnumerable<Order> HuntsOf(Player player) =>
        OrdersOf(player.World).Where(order => order.State == State.Open && order.Hunts.Exists(hunt => hunt.Hunter == player.Uid));

    /// <summary>Whom he follows: of all whom he hunts, the one beside whom he stands, or else the latest.</summary>
    private static Player? QuarryOf(Player player)
    {
        float Distance(Player target) =>
            target.Scene == player.Scene && target.Place.DistanceTo(player.Place) is <= Near and var way ? way : Near;
        return HuntsOf(player).OrderByDescending(order => order.Hunts.Find(hunt => hunt.Hunter == player.Uid)!.Start)
            .Select(order => player.World.Role(order.Target)).OfType<Player>().MinBy(Distance);
    }

    private static void Forget(Player player, Order order)
    {
        order.Hunts.RemoveAll(hunt => hunt.Hunter == player.Uid);
        Record tracked = player.Record(WantedTrackRecordId);
        if (tracked.Find(0, order.Id) is >= 0 and var row)
            tracked.RemoveAt(row);
        SetHunted(player);
    }

    /// <summary>What nobody has earned goes back to him who has set it, once.</summary>
    private static void Collect(Player player, Order order)
    {
        if (order.Publisher != player.Uid || order.State == State.Open)
            return;
        OrdersOf(player.World).Remove(order);
        if (order.State == State.Expired)
            Purse.Change(player, Currency.Gold, order.Reward);
        Tell(player, OFFER_REWARD_SC_TAKE_REWARD_SUC, order.Id);
    }

    private static void Raise(Player player, Order order, int amount)
    {
        if (order.Publisher != player.Uid || order.State != State.Open || amount < Term(player.World, "MinAddReward")
            || !Purse.Change(player, Currency.Gold, -amount))
            return;
        order.Reward += amount;
        Tell(player, OFFER_REWARD_SC_ADD_TASK_REWARD_SUC, order.Id, amount);
    }

    /// <summary>Who has killed somebody on whom he had an order gets its price; all others are too late.</summary>
    private static void Fell(Player fallen, Player killer)
    {
        GameWorld world = fallen.World;
        foreach (Order order in HuntsOf(killer).Where(order => order.Target == fallen.Uid).ToArray())
        {
            order.State = State.Done;
            foreach (Player hunter in HuntersOf(world, order))
            {
                Forget(hunter, order);
                if (hunter != killer)
                    Tell(hunter, OFFER_REWARD_SC_TASK_COMPLETE, ORTaskResult.OFFER_REWARD_OTHER_COMPLETE);
            }
            Purse.Change(killer, Currency.Gold, order.Reward);
            Days.Done(killer, ActivityKind.DAILY_ACTIVITY_TYPE_OUTDOOR_OFFER);
            Prison.Yard.Deliver(fallen, killer);
            Tell(killer, OFFER_REWARD_SC_TASK_COMPLETE, ORTaskResult.OFFER_REWARD_TASK_COMPLETE, order.Reward);
            if (world.Role(order.Publisher) is { } publisher)
                Tell(publisher, OFFER_REWARD_SC_NOTICE_ISSUER_TASK_SUC, new WideStr(fallen.Name));
            foreach (Player one in world.Players)
                Tell(one, OFFER_REWARD_SC_SUCCEED_BROADCAST, $"{killer.Uid}", new WideStr(killer.Name),
                    killer.Get(ObjPropDefine.PropVipLevel, 0), order.Reward,
                    $"{fallen.Uid}", fallen.Get(ObjPropDefine.PropVipLevel, 0), new WideStr(fallen.Name));
        }
        ShowPrice(world, fallen.Uid);
        Fill(world);
    }

    private static Player[] HuntersOf(GameWorld world, Order order) =>
        [.. order.Hunts.Select(hunt => world.RoleOrDeleted(hunt.Hunter)).OfType<Player>()];

    /// <summary>Each second: whose time is over, and who has met whom.</summary>
    private static bool Watch(GameWorld world)
    {
        long now = world.Seconds;
        const int hour = 3600;
        foreach (Order order in OrdersOf(world).ToArray())
        {
            if (order.State != State.Open)
            {
                order.Takers.Clear();
                continue;
            }
            bool isOver = order.Start + (Term(world, "WantedRemainTime") * hour) <= now;
            foreach (Hunt hunt in order.Hunts
                .Where(hunt => isOver || hunt.Start + (Term(world, "RewardRemainTime") * hour) <= now).ToArray())
            {
                order.Hunts.Remove(hunt);
                order.Takers.Remove(hunt.Hunter);
                if (world.RoleOrDeleted(hunt.Hunter) is not { } hunter)
                    continue;
                Forget(hunter, order);
                Tell(hunter, OFFER_REWARD_SC_TASK_COMPLETE,
                    isOver ? ORTaskResult.OFFER_REWARD_ISSUE_EXPIRE : ORTaskResult.OFFER_REWARD_ACCEPT_EXPIRE);
            }
            if (!isOver)
                continue;
            order.State = State.Expired;
            ShowPrice(world, order.Target);
            if (world.RoleOrDeleted(order.Publisher) is { Traveller: null } publisher)
                Letters.Send(publisher, "letter_bounty_over", $"letter_bounty_over_text,{world.Role(order.Target)?.Name}");
        }
        Fill(world);
        foreach (Player player in world.Players)
            Meet(player);
        return true;
    }

    /// <summary>
    /// Nobody walks on with his hunter at his heels. Once the fight begins, the hunter may call for help, and the hunted
    /// one sees who is after him.
    /// </summary>
    private static void Meet(Player player)
    {
        if (player.Bout is not null)
            return;
        if (QuarryOf(player) is { Mind: Walker walker } caught && caught.Scene == player.Scene
            && caught.Place.DistanceTo(player.Place) < AtHisHeels)
            walker.HoldUp(player, AtHisHeels);
        Quarrel quarrel = player.State<Quarrel>();
        if (quarrel.With is { } old
            && (old.Scene != player.Scene || old.IsDead || player.IsDead || old.Place.DistanceTo(player.Place) > Near))
        {
            quarrel.With = null;
            SetHunted(player);
        }
        if (quarrel.With is null && QuarryOf(player) is { } quarry && quarry.Name != player.Get(ObjPropDefine.PropChaseName, ""))
        {
            SetHunted(player);
            TellTrack(player);
        }
        if (quarrel.With is not null || player.IsDead || player.Foe?.Credited is not { IsDead: false } other || other.Scene != player.Scene
            || other.Place.DistanceTo(player.Place) > Near)
            return;
        if (HuntsOf(player).Any(order => order.Target == other.Uid))
        {
            quarrel.With = other;
            Tell(player, OFFER_REWARD_SC_OPEN_HELP_FUNC);
        }
        else if (HuntsOf(other).Any(order => order.Target == player.Uid))
        {
            quarrel.With = other;
            player.Set(ObjPropDefine.PropChaseName, other.Name);
        }
    }

    /// <summary>Clients let a player strike him whom he hunts, and show his name in red.</summary>
    public static void SetHunted(Player player)
    {
        if (player.Bout is null)
            player.Set(ObjPropDefine.PropChaseName, QuarryOf(player)?.Name ?? "");
    }

    /// <summary>Travellers are always after somebody. What is over and belonged to one of them is taken down.</summary>
    private static void Fill(GameWorld world)
    {
        List<Order> orders = OrdersOf(world);
        foreach (Order order in orders
            .Where(order => world.Role(order.Target) is null || world.RoleOrDeleted(order.Publisher) is null).ToArray())
            Withdraw(world, order);
        orders.RemoveAll(order => order.State != State.Open && world.RoleOrDeleted(order.Publisher) is not { Traveller: null });
        int missing = OnBoard - orders.Count(order => order.State == State.Open && world.Role(order.Publisher)?.Traveller is not null);
        if (missing <= 0)
            return;
        Player[] roaming =
            [.. world.Roles.Where(role => role.Traveller is { Way.Length: > 1 } && !orders.Exists(order => order.Target == role.Uid))];
        Random.Shared.Shuffle(roaming);
        foreach ((Player wanted, Player publisher) in roaming
            .Zip(roaming.Reverse())
            .Where(static pair => pair.First != pair.Second).Take(missing).ToArray())
            Write(world, publisher, wanted, 10 + (wanted.Level / 2 * 2));
    }

    /// <summary>One of the two is no more: the hunt ends, and whoever has paid for it gets the price back.</summary>
    private static void Withdraw(GameWorld world, Order order)
    {
        OrdersOf(world).Remove(order);
        ShowPrice(world, order.Target);
        foreach (Player hunter in HuntersOf(world, order))
            Forget(hunter, order);
        if (order.State != State.Done && world.RoleOrDeleted(order.Publisher) is { Traveller: null } publisher)
            Letters.Send(publisher, "letter_bounty_back", awards: $"CapitalSilver:{order.Reward}");
    }

    /// <summary>Nobody takes one up at once.</summary>
    private static void AwaitTraveller(GameWorld world, Order order) =>
        world.At(world.Now.AddSeconds(Random.Shared.Next(40, 90)), () => SendTraveller(world, order));

    /// <summary>A traveller takes up a player's order, goes there and fights.</summary>
    private static void SendTraveller(GameWorld world, Order order)
    {
        if (order.State != State.Open || world.Role(order.Target) is not { } wanted
            || world.Roles
                .Where(role => role.Traveller is { Way.Length: > 1 } && role != wanted
                    && role.Mind is not Warrior && role.Level >= wanted.Level)
                .MinBy(static role => role.Level) is not { } hunter)
            return;
        hunter.Ask(CustomHeader.CLIENT_CUSTOMMSG_OFFER_REWARD, OFFER_REWARD_CS_ACCEPT_TASK, order.Id);
        world.After(TimeSpan.FromSeconds(30), () =>
        {
            if (wanted.Traveller is { } row)
                world.Scene(row.Scene);

            // He leaves it to a player who is after him.
            if (order.State != State.Open || order.Hunts.Exists(hunt => world.Role(hunt.Hunter) is { Traveller: null })
                || !Company.IsFree(wanted) || wanted.Scene!.Rule != FightRule.Open || hunter.Mind is Warrior)
                return;
            hunter.Follow(wanted);
            Rival.Begin(hunter, wanted);
        });
    }

    private static void TellBoard(Player player)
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
        open = [.. open.Take(MostListed)];
        Tell(player, OFFER_REWARD_SC_OR_LIST, [open.Length, .. open.SelectMany(static one => (object[])
            [one.Order.Id, new WideStr(one.Target.Name), one.Order.Reward, one.Order.Start, one.Target.Job, 1, one.Target.Sex,
                new WideStr(one.Publisher.Name)])]);
    }

    private static void TellOwn(Player player)
    {
        Order[] own = [.. OrdersOf(player.World).Where(order => order.Publisher == player.Uid)];
        Tell(player, OFFER_REWARD_SC_OFFER_INFO,
            [own.Length, .. own.SelectMany(order => player.World.Role(order.Target) is not { } target ? [] : (object[])
                [order.Id, new WideStr(target.Name), order.Hunts.Count, order.Reward, order.Start, order.State, target.Job, target.Sex])]);
    }

    /// <summary>The time runs from when he took each of them up.</summary>
    private static void TellHunts(Player player)
    {
        Order[] hunts = [.. HuntsOf(player)];
        Tell(player, OFFER_REWARD_SC_SEIZE_INFO, [hunts.Length, .. hunts.SelectMany(order =>
        {
            (Player? target, Player? publisher) = (player.World.Role(order.Target), player.World.Role(order.Publisher));
            return (object[])
            [
                order.Id, new WideStr(publisher?.Name ?? ""), new WideStr(target?.Name ?? ""), order.Reward,
                order.Hunts.Find(hunt => hunt.Hunter == player.Uid)!.Start,
                target?.Job ?? 1, 1, publisher?.Job ?? 1, order.Hunts.Count, publisher?.Level ?? 1, publisher?.Sex ?? 1, target?.Sex ?? 1,
            ];
        })]);
    }

    private static void TellHunters(Player player, Order order)
    {
        if (order.Publisher != player.Uid)
            return;
        (Player Hunter, long Start)[] hunters = [.. order.Hunts
            .Select(hunt => (player.World.Role(hunt.Hunter)!, hunt.Start))
            .Where(static one => one.Item1 is not null)];
        Tell(player, OFFER_REWARD_SC_ACCEPT_LIST, [hunters.Length, .. hunters.SelectMany(static one => (object[])
            [new WideStr(one.Hunter.Name), one.Hunter.Level, one.Hunter.Power, one.Start, one.Hunter.Job])]);
    }

    /// <summary>Where the hunted one is at this moment.</summary>
    private static void TellTrack(Player player)
    {
        if (QuarryOf(player) is not { } target)
            return;
        if (target.Traveller is { } row)
            player.World.Scene(row.Scene);
        int scene = target.Scene is { Run: null } here ? here.Number : Away;
        Tell(player, OFFER_REWARD_SC_REV_TRACK_INFO, scene, new WideStr(target.Name), target.Place.X, target.Place.Z);
    }

    /// <summary>A firework over the hunt: friends see it, and whoever travels nearby.</summary>
    private static void CallWithFirework(Player player)
    {
        string firework = player.World.Tables.Get<GameConfigData>().Find("FireworksID")?.Value ?? "";
        if (player.Scene is not { Run: null } scene)
        {
            Refusals.Note(player, Refusals.Busy);
            return;
        }
        if (CoolDowns.Refuses(player, FireworkRest) || !Bag.TakeKind(player, firework, 1))
            return;
        CoolDowns.Start(player, FireworkRest, TimeSpan.FromSeconds(60));
        scene.Tell(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_EFFECT, [player.Id, "yanhua"]));
        Calls.Send(player, CallTypeDefine.CALL_TYPE_ITEM, Friends.Of(player)
            .Concat(scene.RolesBeside(player).Where(static one => one.Traveller is not null))
            .Where(one => one != player.State<Quarrel>().With));
    }

    private static void Tell(Player player, OfferRewardS2CMsg about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_OFFER_REWARD, [about, .. values]);
}
