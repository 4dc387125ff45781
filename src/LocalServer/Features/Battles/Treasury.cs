using System.Globalization;
using System.Linq;
using System.Runtime.CompilerServices;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.Features.Trade;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmFrontierTreasuryAuctionState;
using static Orrin.Data.Protocol.MessageDefine.EmMsgFrontierTreasuryS2C;

namespace Orrin.LocalServer.Features.Battles;

/// <summary>
/// After the evening's battle at the border its winners auction what they have found. What somebody has won waits
/// for him until he takes it.
/// </summary>
internal sealed class Treasury : IFeature
{
    private const int Scene = 609;
    private const int All = -1;

    /// <summary>The last one of each world.</summary>
    private static readonly ConditionalWeakTable<GameWorld, TreasurySale> s_sales = [];

    public void Register(FeatureTable features)
    {
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ, static (player, _) =>
        {
            if (SaleOf(player.World) is not { } sale || !(sale.IsWelcome(player) || sale.CanBeInvited(player)))
                Notices.Tell(player, "treasury_closed");
            else if (Transfers.MayJoin(player, sale.Scene) && sale.Invite(player))
                sale.Enter(player);
        });
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_OPEN_SCENE_REQ,
            static (player, _) => Send(player, EM_MSG_FRONTIER_TREASURY_SC_OPEN_SCENE_RSP,
                SaleOf(player.World) is { IsOver: false }
                    ? EmFrontierTreasuryOpenResult.EM_FRONTIER_TREASURY_OPEN_RESULT_OPENED
                    : EmFrontierTreasuryOpenResult.EM_FRONTIER_TREASURY_OPEN_RESULT_TIME_LIMIT));
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_EXIT_SCENE_REQ, static (player, _) =>
        {
            if (player.Scene?.Run is TreasurySale)
                player.GoBack();
        });
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_LIST_REQ,
            static (player, _) => (player.Scene?.Run as TreasurySale)?.TellPieces(player));
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ,
            static (player, request) => (player.Scene?.Run as TreasurySale)?.Bid(player, request.Int(), request.Int()));
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ROLL_REQ,
            static (player, _) => (player.Scene?.Run as TreasurySale)?.Roll(player));
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_MY_LIST_REQ, static (player, _) => TellWon(player));
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_PICKUP_ITEM_REQ,
            static (player, request) => PickUp(player, request.Int()));
        features.OnReady(static player => SaleOf(player.World)?.TellState(player));
        features.OnChange(ObjPropDefine.PropNation, static player => SaleOf(player.World)?.TellState(player));

        // A sale ends with its server, and with it all that was bid.
        features.OnStart(static world =>
        {
            foreach (Player role in world.Roles)
                Release(role);
        });
        features.OnCommand(
            "treasury", "treasury          opens the border's treasury to his nation; \"treasury next\" goes on to what comes next",
            static (player, words) =>
            {
                if (words is ["next"])
                {
                    SaleOf(player.World)?.Next();
                    return "On it goes.";
                }
                Open(player.World, player.Nation);
                return $"It is open to {player.Name}.";
            });

        void On(EmMsgFrontierTreasuryC2S about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY, about, answer);
    }

    public static void Send(Player player, EmMsgFrontierTreasuryS2C what, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY, [what, .. values]);

    /// <summary>Opens it to a nation, unless it is open.</summary>
    public static void Open(GameWorld world, int nation)
    {
        if (SaleOf(world) is { IsOver: false } || nation is not (1 or 2))
            return;
        var sale = new TreasurySale(world, world.Open(Scene)!, nation);
        s_sales.AddOrUpdate(world, sale);
        world.At(sale.Ends, () =>
        {
            // Its time begins anew with the first visitor.
            if (sale.Ends <= world.Now)
                sale.End(isWon: false);
        });
        sale.TellAll();
    }

    /// <summary>Puts something by for somebody who has won it.</summary>
    public static void Keep(Player player, Piece piece)
    {
        player.Notes<Won>().Pieces.Add(piece);
        TellWon(player);
    }

    /// <summary>Takes the gold for a bid, until somebody bids more. What an earlier one has taken counts.</summary>
    public static bool Pledge(Player player, int amount)
    {
        Bids bids = player.Notes<Bids>();
        if (!Purse.Change(player, Currency.Gold, bids.Gold - (long)amount))
            return false;
        bids.Gold = amount;
        return true;
    }

    /// <summary>Gives back what a bid has taken.</summary>
    public static void Release(Player player)
    {
        if (player.Notes<Bids>().Gold > 0)
            Pledge(player, 0);
    }

    /// <summary>What a bid has taken is spent.</summary>
    public static void Spend(Player player) => player.Notes<Bids>().Gold = 0;

    private static TreasurySale? SaleOf(GameWorld world) => s_sales.TryGetValue(world, out TreasurySale? sale) ? sale : null;

    private static void TellWon(Player player)
    {
        List<Piece> won = player.Notes<Won>().Pieces;
        Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_MY_LIST_RSP,
            [won.Count, .. won.SelectMany(static piece => (object[])[piece.Item, 0, piece.Package])]);
    }

    /// <summary>Whatever finds no room goes on waiting.</summary>
    private static void PickUp(Player player, int index)
    {
        List<Piece> won = player.Notes<Won>().Pieces;
        if (index != All && (index < 0 || index >= won.Count))
            return;
        Piece[] wanted = index == All ? [.. won] : [won[index]];
        bool isFull = false;
        foreach (Piece piece in wanted)
        {
            if (Parcel.Unpack(player, piece.Item, 1, piece.Package))
                won.Remove(piece);
            else
                isFull = true;
        }
        Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_PICKUP_ITEM_RSP,
            isFull
                ? EmFrontierTreasuryPickupResult.EM_FRONTIER_TREASURY_PICKUP_BAG_FULL
                : EmFrontierTreasuryPickupResult.EM_FRONTIER_TREASURY_PICKUP_SUCCEED, index);
        if (isFull)
            TellWon(player);
    }

    private sealed class Bids
    {
        public int Gold { get; set; }
    }

    /// <summary>What a role has won and not taken.</summary>
    private sealed class Won
    {
        public List<Piece> Pieces { get; set; } = [];
    }
}

/// <summary>Something from the treasury.</summary>
public sealed class Piece
{
    public string Item { get; set; } = "";

    /// <summary>What is special about it, see <see cref="Parcel"/>.</summary>
    public string Package { get; set; } = "";
}

/// <summary>
/// The hall, where four pieces are sold one after the other. Travellers bid, too. Equal bids are settled by a roll, and all who are there
/// share what it has brought.
/// </summary>
internal sealed class TreasurySale : Run
{
    private const int Pieces = 4;
    private const int LongestRoll = 100;
    private const float MostForTravellers = 2.4f;

    private static readonly TimeSpan s_lasts = TimeSpan.FromMinutes(8);
    private static readonly TimeSpan s_gathers = TimeSpan.FromMinutes(2);
    private static readonly string[] s_names = ["Old Qiao", "Iron Tong", "Lady Shan", "Fen the Younger"];

    private readonly (Piece Piece, int Least)[] _pieces;
    private readonly List<Player> _travellers = [];

    /// <summary>Who is of the other nation, and has shown an invitation.</summary>
    private readonly HashSet<long> _guests = [];

    /// <summary>Who has bid as much as the best, and, in a roll, who has rolled what.</summary>
    private readonly Dictionary<Player, int> _leaders = [];

    private int _current = -1;
    private int _price;
    private int _profit;
    private EmFrontierTreasuryAuctionState _state = EM_FRONTIER_TREASURY_AUCTION_STATE_CLOSED;
    private DateTimeOffset _ends;

    public TreasurySale(GameWorld world, Scene scene, int nation) : base(world, scene, s_lasts)
    {
        Nation = nation;
        _pieces = [.. world.Tables.Get<AuctionPriceData>().GetAll().OrderBy(static _ => Random.Shared.Next()).Take(Pieces)
            .Select(row => (new Piece { Item = row.ID, Package = Describe(world.Tables, row.ID) }, row.MinPrice))];
    }

    public int Nation { get; }

    protected override bool IsForAll => true;

    private bool Sells => _current >= 0;

    private string Invitation => World.Tables.Get<GameConfigData>().Find("EnterAuctionItem")!.Value;

    public void TellAll()
    {
        foreach (Player player in World.Players)
            TellState(player);
    }

    /// <summary>The winners, and whom their invitation has let in.</summary>
    public bool IsWelcome(Player player) => !IsOver && (player.Nation == Nation || _guests.Contains(player.Uid));

    /// <summary>Until the first piece is sold, somebody of the other nation can come in with an invitation.</summary>
    public bool CanBeInvited(Player player) => !IsOver && !Sells && Bag.CountOf(player, Invitation) > 0;

    /// <summary>Takes the invitation of somebody who needs one.</summary>
    public bool Invite(Player player)
    {
        if (IsWelcome(player))
            return true;
        if (!CanBeInvited(player) || !Bag.TakeKind(player, Invitation, 1))
            return false;
        Fares.Note(player, $"{Invitation}:1");
        return _guests.Add(player.Uid);
    }

    /// <summary>Clients of the other nation look for an invitation as long as one helps; then it stays closed to them.</summary>
    public void TellState(Player player)
    {
        var state = IsOver ? EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED
            : Sells ? EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_AUCTION
            : EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED;
        bool isWelcome = IsWelcome(player), isOpen = !IsOver && !Sells;
        Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_STATE_PSH,
            isWelcome || isOpen || player.Scene == Scene ? state : EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED,
            isWelcome ? 0 : isOpen ? 1 : 2, isWelcome ? 2 : 0);
    }

    public void TellPieces(Player player) => Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_LIST_RSP,
        [_pieces.Length, .. _pieces.SelectMany(static one => (object[])[one.Piece.Item, 0, one.Piece.Package, one.Least * 2])]);

    /// <summary>Bids as much as the best or more.</summary>
    public void Bid(Player player, int index, int amount)
    {
        EmFrontierTreasuryOutBidResult result =
            index != _current || _state != EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING
                ? EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_STATE_ERROR
            : amount < Math.Max(_price, _pieces[_current].Least)
                ? EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_LOWER
            : player.Traveller is null && !Treasury.Pledge(player, amount)
                ? EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_LACK_GOLD
            : EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_SUCCEED;
        if (result == EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_SUCCEED)
        {
            if (amount > _price)
                Dismiss(player);
            _price = amount;
            _leaders[player] = 0;
            TellBest();
        }
        Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_OUTBID_RSP, index, result);
    }

    /// <summary>Once each, and only those whose bids were equal.</summary>
    public void Roll(Player player)
    {
        if (_state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL && !_leaders.ContainsKey(player))
            Notices.Tell(player, "treasury_no_roll");
        if (_state != EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL || _leaders.GetValueOrDefault(player, -1) != 0)
            return;
        _leaders[player] = 1 + Random.Shared.Next(LongestRoll);
        Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_ROLL_RSP, _current, _leaders[player]);
        TellBest();
    }

    /// <summary>Goes on at once to what comes next.</summary>
    public void Next()
    {
        if (IsOver)
            return;
        switch (_state)
        {
            case EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING when _leaders.Count > 1:
                Turn(EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL, "AuctionRollTotalTime");
                break;
            case EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING or EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL:
                Settle();
                break;
            case var _ when _current + 1 < _pieces.Length:
                _current++;
                _price = 0;
                Dismiss(null);
                Turn(EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING, "AuctionTotalTime");
                if (_current == 0)
                    TellAll();
                break;
            default:
                End(isWon: true);
                break;
        }
    }

    protected override void OnStage(int stage)
    {
        _ends = World.Now + s_gathers;
        LastUntil(World.Now + s_lasts);
        foreach ((int index, string name) in s_names.Index())
        {
            Player one = new Traveller { Name = name, Job = 1 + (index % 3), Sex = 1 + (index % 2), Level = 30, Nation = Nation }
                .CreateRole(World);
            one.GoTo(Scene, World.PlaceOf($"treasury_piece_{index + 1}"));
            _travellers.Add(one);
        }
    }

    protected internal override void OnReady(Player player)
    {
        TellPieces(player);
        if (Sells)
        {
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_STATE_PSH, _current, _state);
            TellBest();
        }
        TellProfit();
    }

    /// <summary>Nor does a friend open it to the other nation.</summary>
    protected internal override void Follow(Player player, Player leader)
    {
        if (IsWelcome(player))
            Enter(player);
        else
            Notices.Tell(player, "treasury_closed");
    }

    protected override void OnBeat()
    {
        if (World.Now >= _ends)
            Next();
        else if (_state == EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING && Random.Shared.Next(4) == 0)
            LetBid(_travellers[Random.Shared.Next(_travellers.Count)]);
        else if (_state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL
            && _travellers.Find(one => _leaders.GetValueOrDefault(one, -1) == 0) is { } waiting)
            Roll(waiting);
    }

    protected internal override void OnLeave(Player player) => Fares.Count(player);

    /// <summary>Those who are there share what it has brought, less what the nation keeps.</summary>
    protected override void OnEnd(bool isWon)
    {
        Dismiss(null);
        foreach (Player player in Members)
            Fares.Count(player);
        double rate = double.Parse(
            World.Tables.Get<GameConfigData>().GetTemplate("AuctionRate")?.Value ?? "1", CultureInfo.InvariantCulture);
        int persons = Present().Length, share = persons == 0 ? 0 : (int)(_profit * rate) / persons;
        foreach (Player player in Present().Where(static one => one.Traveller is null && one.IsPlayed))
        {
            if (share > 0)
                Letters.Send(player, "letter_treasury", awards: $"CapitalSilver:{share}");
        }
        TellAll();
    }

    /// <summary>Its equipment is of a good quality, and each piece has attributes of its own.</summary>
    private static string Describe(TableSource tables, string item) => tables.Get<EquipClientData>().KindOf(item) is { } piece
        ? Parcel.Pack(PieceAttributes.Describe(tables, Random.Shared, piece, (int)ItemQuality.Orange))
        : "";

    private Player[] Present() => [.. Scene.Bodies.OfType<Player>()];

    /// <summary>Each traveller has a limit of his own. Now and then he only bids as much as the best.</summary>
    private void LetBid(Player traveller)
    {
        int least = _pieces[_current].Least,
            most = (int)(least * (1 + ((MostForTravellers - 1) * (_travellers.IndexOf(traveller) + 1) / _travellers.Count)));
        int bid = _price == 0 ? least : Random.Shared.Next(4) == 0 ? _price : _price + Math.Max(1, _price / 10);
        if (bid <= most && !_leaders.ContainsKey(traveller))
            Bid(traveller, _current, bid);
    }

    private void Turn(EmFrontierTreasuryAuctionState next, string time)
    {
        (_state, _ends) = (next, World.Now + TimeSpan.FromSeconds(World.Constant(time)));
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_STATE_PSH, _current, _state);
        TellBest();
    }

    /// <summary>Forgets who has led until now. All but one get their gold back.</summary>
    private void Dismiss(Player? butNot)
    {
        foreach (Player leader in _leaders.Keys.Where(one => one != butNot))
            Treasury.Release(leader);
        _leaders.Clear();
    }

    /// <summary>The best bid, or the best roll, decides.</summary>
    private void Settle()
    {
        bool wasRolled = _state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL;
        Player? winner = _leaders.OrderByDescending(static one => one.Value).Select(static one => one.Key).FirstOrDefault();
        if (winner is not null)
        {
            _profit += _price;
            if (winner.Traveller is null)
            {
                Treasury.Spend(winner);
                Treasury.Keep(winner, _pieces[_current].Piece);
            }
        }
        foreach (Player leader in _leaders.Keys)
            Treasury.Release(leader);
        EmFrontierTreasuryAuctionResult result = winner is null ? EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_NO_PAY
            : wasRolled ? EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_ROLL
            : EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_SUCCEED;
        Turn(EM_FRONTIER_TREASURY_AUCTION_STATE_RESULT, "AuctionResultTotalTime");
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_RESULT_PSH, _current, result,
                new WideStr(winner?.Name ?? ""), _price, SecondsOfState());
        TellProfit();
    }

    private int SecondsOfState() => Math.Max(0, (int)Math.Ceiling((_ends - World.Now).TotalSeconds));

    private void TellBest()
    {
        (Player? best, int roll) = _leaders
            .OrderByDescending(static one => one.Value)
            .Select(static one => ((Player?)one.Key, one.Value)).FirstOrDefault();
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_INFO_PSH, _current, new WideStr(best?.Name ?? ""),
                _state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL ? roll : _price, SecondsOfState());
    }

    private void TellProfit()
    {
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUTION_PROFIT_PSH, _profit, Present().Length);
    }
}
