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
/// The auction of treasures for the nation that has won the evening's border battle. A won piece is kept until the player picks it up.
/// </summary>
internal sealed class Treasury : IFeature
{
    private const int Scene = 609;
    private const int AllPieces = -1;

    /// <summary>The latest auction of each world.</summary>
    private static readonly ConditionalWeakTable<GameWorld, TreasurySale> s_sales = [];

    public void Register(FeatureTable features)
    {
        On(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ, static (player, _) =>
        {
            if (SaleOf(player.World) is not { } sale || !(sale.MayEnter(player) || sale.CanBeInvited(player)))
                Notices.Show(player, "treasury_closed");
            else if (Transfers.MayJoin(player, sale.Scene) && sale.UseInvitation(player))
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
                player.ReturnFromRun();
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
        features.OnSceneLoaded(static player => SaleOf(player.World)?.TellState(player));
        features.OnChanged(ObjPropDefine.PropNation, static player => SaleOf(player.World)?.TellState(player));

        // An auction doesn't survive a restart of the server, and neither do its bids.
        features.OnStart(static world =>
        {
            foreach (Player role in world.Roles)
                ReleaseGold(role);
        });
        features.OnCommand(
            "treasury", "treasury          opens the border's treasury to the player's nation; \"treasury next\" starts its next step",
            static (player, words) =>
            {
                if (words is ["next"])
                {
                    SaleOf(player.World)?.Next();
                    return "The next step has started.";
                }
                Open(player.World, player.Nation);
                return $"It is open to the nation of {player.Name}.";
            });

        void On(EmMsgFrontierTreasuryC2S type, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY, type, handler);
    }

    public static void Send(Player player, EmMsgFrontierTreasuryS2C message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY, [message, .. values]);

    /// <summary>Opens the auction to a nation, unless one is running.</summary>
    public static void Open(GameWorld world, int nation)
    {
        if (SaleOf(world) is { IsOver: false } || nation is not (1 or 2))
            return;
        var sale = new TreasurySale(world, world.OpenCopy(Scene)!, nation);
        s_sales.AddOrUpdate(world, sale);
        world.At(sale.EndTime, () =>
        {
            // The end moves when the first visitor comes.
            if (sale.EndTime <= world.Now)
                sale.End(isWon: false);
        });
        sale.TellAll();
    }

    /// <summary>Keeps a won piece until the player picks it up.</summary>
    public static void KeepPiece(Player player, Piece piece)
    {
        player.Notes<Won>().Pieces.Add(piece);
        TellWon(player);
    }

    /// <summary>Reserves gold for a bid. Gold that the player has reserved before counts towards the amount.</summary>
    public static bool ReserveGold(Player player, int amount)
    {
        Bids bids = player.Notes<Bids>();
        if (!Purse.Change(player, Currency.Gold, bids.Gold - (long)amount))
            return false;
        bids.Gold = amount;
        return true;
    }

    public static void ReleaseGold(Player player)
    {
        if (player.Notes<Bids>().Gold > 0)
            ReserveGold(player, 0);
    }

    public static void SpendReservedGold(Player player) => player.Notes<Bids>().Gold = 0;

    private static TreasurySale? SaleOf(GameWorld world) => s_sales.TryGetValue(world, out TreasurySale? sale) ? sale : null;

    private static void TellWon(Player player)
    {
        List<Piece> won = player.Notes<Won>().Pieces;
        Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_MY_LIST_RSP,
            [won.Count, .. won.SelectMany(static piece => (object[])[piece.Item, 0, piece.Package])]);
    }

    /// <summary>Pieces for which there is no room remain.</summary>
    private static void PickUp(Player player, int index)
    {
        List<Piece> won = player.Notes<Won>().Pieces;
        if (index != AllPieces && (index < 0 || index >= won.Count))
            return;
        Piece[] chosen = index == AllPieces ? [.. won] : [won[index]];
        bool isFull = false;
        foreach (Piece piece in chosen)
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

    /// <summary>Won pieces that the player hasn't picked up.</summary>
    private sealed class Won
    {
        public List<Piece> Pieces { get; set; } = [];
    }
}

/// <summary>A piece of the auction.</summary>
public sealed class Piece
{
    public string Item { get; set; } = "";

    /// <summary>Its own attributes, see <see cref="Parcel"/>.</summary>
    public string Package { get; set; } = "";
}

/// <summary>
/// The auction: four pieces, one after the other. Travellers bid, too. A roll decides between equal bids. Those who are there at the
/// end share the proceeds.
/// </summary>
internal sealed class TreasurySale : Run
{
    private const int PieceCount = 4;
    private const int MaxRoll = 100;

    /// <summary>The highest limit of a traveller's bids, in relation to the minimum price.</summary>
    private const float MaxTravellerBidFactor = 2.4f;

    private static readonly TimeSpan s_duration = TimeSpan.FromMinutes(8);
    private static readonly TimeSpan s_gatherTime = TimeSpan.FromMinutes(2);
    private static readonly string[] s_travellerNames = ["Old Qiao", "Iron Tong", "Lady Shan", "Fen the Younger"];

    private readonly (Piece Piece, int MinPrice)[] _pieces;
    private readonly List<Player> _travellers = [];

    /// <summary>Players of the other nation who have used an invitation.</summary>
    private readonly HashSet<long> _guests = [];

    /// <summary>The players with the best bid, and what each has rolled.</summary>
    private readonly Dictionary<Player, int> _leaders = [];

    private int _current = -1;
    private int _price;
    private int _proceeds;
    private EmFrontierTreasuryAuctionState _state = EM_FRONTIER_TREASURY_AUCTION_STATE_CLOSED;
    private DateTimeOffset _stepEnds;

    public TreasurySale(GameWorld world, Scene scene, int nation) : base(world, scene, s_duration)
    {
        Nation = nation;
        _pieces = [.. world.Tables.Get<AuctionPriceData>().GetAll().OrderBy(static _ => Random.Shared.Next()).Take(PieceCount)
            .Select(row => (new Piece { Item = row.ID, Package = RandomAttributes(world.Tables, row.ID) }, row.MinPrice))];
    }

    public int Nation { get; }

    protected override bool IsForAll => true;

    private bool HasStarted => _current >= 0;

    private string Invitation => World.Tables.Get<GameConfigData>().Find("EnterAuctionItem")!.Value;

    public void TellAll()
    {
        foreach (Player player in World.Players)
            TellState(player);
    }

    /// <summary>Only invited players may enter, and those of the winners' nation who have the level for the battle.</summary>
    public bool MayEnter(Player player) => !IsOver && (_guests.Contains(player.Uid) || (player.Nation == Nation
        && player.Level >= DailyProgress.RequiredLevel(World, ActivityKind.DAILY_ACTIVITY_TYPE_BORDER_DEFEND)));

    /// <summary>Until the first piece is up for sale, players of the other nation can come in with an invitation.</summary>
    public bool CanBeInvited(Player player) => !IsOver && !HasStarted && Bag.CountOf(player, Invitation) > 0;

    /// <summary>Uses up an invitation if the player needs one.</summary>
    /// <returns>Whether the player may come in.</returns>
    public bool UseInvitation(Player player)
    {
        if (MayEnter(player))
            return true;
        if (!CanBeInvited(player) || !Bag.TakeItems(player, Invitation, 1))
            return false;
        EntryCosts.Remember(player, $"{Invitation}:1");
        return _guests.Add(player.Uid);
    }

    /// <summary>Once invitations don't help any more, the auction looks closed to players outside who would need one.</summary>
    public void TellState(Player player)
    {
        var state = IsOver ? EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED
            : HasStarted ? EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_AUCTION
            : EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED;
        bool isWelcome = MayEnter(player), isOpen = !IsOver && !HasStarted;
        Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_STATE_PSH,
            isWelcome || isOpen || player.Scene == Scene ? state : EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_CLOSED,
            isWelcome ? 0 : isOpen ? 1 : 2, isWelcome ? 2 : 0);
    }

    public void TellPieces(Player player) => Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_LIST_RSP,
        [_pieces.Length, .. _pieces.SelectMany(static piece => (object[])[piece.Piece.Item, 0, piece.Piece.Package, piece.MinPrice * 2])]);

    /// <summary>A valid bid is at least as high as the best one and the minimum price.</summary>
    public void Bid(Player player, int index, int amount)
    {
        EmFrontierTreasuryOutBidResult result =
            index != _current || _state != EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING
                ? EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_STATE_ERROR
            : amount < Math.Max(_price, _pieces[_current].MinPrice)
                ? EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_LOWER
            : player.Traveller is null && !Treasury.ReserveGold(player, amount)
                ? EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_LACK_GOLD
            : EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_SUCCEED;
        if (result == EmFrontierTreasuryOutBidResult.EM_FRONTIER_TREASURY_OUTBID_SUCCEED)
        {
            if (amount > _price)
                ClearLeaders(player);
            _price = amount;
            _leaders[player] = 0;
            TellLeader();
        }
        Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_OUTBID_RSP, index, result);
    }

    /// <summary>Each player with an equal bid rolls once.</summary>
    public void Roll(Player player)
    {
        if (_state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL && !_leaders.ContainsKey(player))
            Notices.Show(player, "treasury_no_roll");
        if (_state != EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL || _leaders.GetValueOrDefault(player, -1) != 0)
            return;
        _leaders[player] = 1 + Random.Shared.Next(MaxRoll);
        Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_ROLL_RSP, _current, _leaders[player]);
        TellLeader();
    }

    /// <summary>Goes to the next step.</summary>
    public void Next()
    {
        if (IsOver)
            return;
        switch (_state)
        {
            case EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING when _leaders.Count > 1:
                StartStep(EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL, "AuctionRollTotalTime");
                break;
            case EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING or EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL:
                SellPiece();
                break;
            case var _ when _current + 1 < _pieces.Length:
                _current++;
                _price = 0;
                ClearLeaders(null);
                StartStep(EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING, "AuctionTotalTime");
                if (_current == 0)
                    TellAll();
                break;
            default:
                End(isWon: true);
                break;
        }
    }

    protected override void OnStageStart(int stage)
    {
        _stepEnds = World.Now + s_gatherTime;
        SetEndTime(World.Now + s_duration);
        foreach ((int index, string name) in s_travellerNames.Index())
        {
            Player traveller = new Traveller { Name = name, Job = 1 + (index % 3), Sex = 1 + (index % 2), Level = 30, Nation = Nation }
                .CreateRole(World);
            traveller.GoTo(Scene, World.PositionOf($"treasury_piece_{index + 1}"));
            _travellers.Add(traveller);
        }
    }

    protected internal override void OnSceneLoaded(Player player)
    {
        TellPieces(player);
        if (HasStarted)
        {
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_STATE_PSH, _current, _state);
            TellLeader();
        }
        TellProceeds();
    }

    /// <summary>Only players who may enter can follow their leader into the auction.</summary>
    protected internal override void JoinMember(Player player, Player leader)
    {
        if (MayEnter(player))
            Enter(player);
        else
            Notices.Show(player, "treasury_closed");
    }

    protected override void OnSecond()
    {
        if (World.Now >= _stepEnds)
            Next();
        else if (_state == EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING && Random.Shared.Next(4) == 0)
            BidForTraveller(_travellers[Random.Shared.Next(_travellers.Count)]);
        else if (_state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL
            && _travellers.Find(player => _leaders.GetValueOrDefault(player, -1) == 0) is { } waiting)
            Roll(waiting);
    }

    protected internal override void OnLeave(Player player) => EntryCosts.Clear(player);

    /// <summary>Sends the players who are still there their shares of the proceeds.</summary>
    protected override void OnEnd(bool isWon)
    {
        ClearLeaders(null);
        foreach (Player player in Members)
            EntryCosts.Clear(player);
        double rate = double.Parse(
            World.Tables.Get<GameConfigData>().GetTemplate("AuctionRate")?.Value ?? "1", CultureInfo.InvariantCulture);
        int visitors = Visitors().Length, share = visitors == 0 ? 0 : (int)(_proceeds * rate) / visitors;
        foreach (Player player in Visitors().Where(static player => player.Traveller is null && player.IsOnline))
        {
            if (share > 0)
                Letters.Send(player, "letter_treasury", awards: $"CapitalSilver:{share}");
        }
        TellAll();
    }

    /// <summary>Equipment gets random attributes, as pieces of orange quality do.</summary>
    private static string RandomAttributes(TableSource tables, string item) => tables.Get<EquipClientData>().KindOf(item) is { } piece
        ? Parcel.Pack(PieceAttributes.NewPieceProperties(tables, Random.Shared, piece, (int)ItemQuality.Orange))
        : "";

    private Player[] Visitors() => [.. Scene.Entities.OfType<Player>()];

    /// <summary>Each traveller has a different limit, and sometimes only equals the best bid.</summary>
    private void BidForTraveller(Player traveller)
    {
        int minPrice = _pieces[_current].MinPrice,
            limit = (int)(minPrice * (1 + ((MaxTravellerBidFactor - 1) * (_travellers.IndexOf(traveller) + 1) / _travellers.Count)));
        int bid = _price == 0 ? minPrice : Random.Shared.Next(4) == 0 ? _price : _price + Math.Max(1, _price / 10);
        if (bid <= limit && !_leaders.ContainsKey(traveller))
            Bid(traveller, _current, bid);
    }

    private void StartStep(EmFrontierTreasuryAuctionState next, string time)
    {
        (_state, _stepEnds) = (next, World.Now + TimeSpan.FromSeconds(World.Constant(time)));
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_STATE_PSH, _current, _state);
        TellLeader();
    }

    /// <summary>Removes the players with the best bid and releases their gold.</summary>
    /// <param name="except">This player's gold stays reserved.</param>
    private void ClearLeaders(Player? except)
    {
        foreach (Player leader in _leaders.Keys.Where(player => player != except))
            Treasury.ReleaseGold(leader);
        _leaders.Clear();
    }

    /// <summary>Sells the piece to the best bid or roll.</summary>
    private void SellPiece()
    {
        bool wasRolled = _state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL;
        Player? winner = _leaders.OrderByDescending(static leader => leader.Value).Select(static leader => leader.Key).FirstOrDefault();
        if (winner is not null)
        {
            _proceeds += _price;
            if (winner.Traveller is null)
            {
                Treasury.SpendReservedGold(winner);
                Treasury.KeepPiece(winner, _pieces[_current].Piece);
            }
        }
        foreach (Player leader in _leaders.Keys)
            Treasury.ReleaseGold(leader);
        EmFrontierTreasuryAuctionResult result = winner is null ? EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_NO_PAY
            : wasRolled ? EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_ROLL
            : EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_SUCCEED;
        StartStep(EM_FRONTIER_TREASURY_AUCTION_STATE_RESULT, "AuctionResultTotalTime");
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_RESULT_PSH, _current, result,
                new WideStr(winner?.Name ?? ""), _price, StepSecondsLeft());
        TellProceeds();
    }

    private int StepSecondsLeft() => Math.Max(0, (int)Math.Ceiling((_stepEnds - World.Now).TotalSeconds));

    /// <summary>
    /// Tells all visitors the best bid or roll, and whose it is. While bids are possible, each player with the best bid gets their own
    /// name. By that, the client knows that the reserved gold can be used for a higher bid.
    /// </summary>
    private void TellLeader()
    {
        bool canRaise = _state == EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING;
        (Player? best, int roll) = _leaders
            .OrderByDescending(static leader => leader.Value)
            .Select(static leader => ((Player?)leader.Key, leader.Value)).FirstOrDefault();
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUCTION_INFO_PSH, _current,
                new WideStr((canRaise && _leaders.ContainsKey(player) ? player : best)?.Name ?? ""),
                _state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL ? roll : _price, StepSecondsLeft());
    }

    private void TellProceeds()
    {
        foreach (Player player in Scene.Players)
            Treasury.Send(player, EM_MSG_FRONTIER_TREASURY_SC_AUTION_PROFIT_PSH, _proceeds, Visitors().Length);
    }
}
