/*
 * Follows the battle for an area on the client: its state, the two sides, the beasts and the
 * role's own results. OnEnter registers a handler for the battle's state, which also brings the id
 * that Join sends, and another for the messages during the battle. The latter, OnMsgInAreaBattle,
 * stores what it reads and then raises a listener, marks the map or shows a text. SetState,
 * SetFighters, SetRanks and ShowResult come from the base class. Orders go out through
 * OnLogicAreaCommand, and orders from the server arrive in OnMsgCommandCallBack.
 */
using System.Numerics;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Links;
using Orrin.Client.Scene;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The battle for an area, in which two sides fight each other and the beasts that live there. The protocol calls it "power".
/// </summary>
public sealed class AreaBattle : BattleFeature
{
    private const string PeopleMarks = "people";

    /// <summary>The link in the list of activities.</summary>
    public static readonly LinkTarget Links = new("Activity29", static _ => ObjectManager.mRole?.Get<GuildWars>().RequestOccupyWar());

    /// <summary>
    /// Null until the message with the final points arrives, which also raises Settled.
    /// </summary>
    private (int Own, int Other)? _scores;

    /// <summary>Both sides, by their names.</summary>
    public Dictionary<string, CampBattleRank> areaBattleOrgsDic { get; } = [];

    public int areaAtkNum { get; private set; }

    public int areaDefNum { get; private set; }

    /// <summary>The state of each beast, by its id in the table "AreaBattle".</summary>
    public Dictionary<string, AreaBattleBossInfo> AreaBossInfos { get; } = [];

    public int Kills { get; private set; }

    public int Score { get; private set; }

    /// <summary>The role's kills in quick succession, and the real time until which another kill is added to them.</summary>
    public (int Count, double End) Combo { get; private set; }

    /// <summary>Raised when the current scores, the numbers of fighters or the role's own results have changed.</summary>
    public Listeners<AreaBattle> ScoreChanged { get; } = new();

    /// <summary>
    /// Raised for each beast in a message, after its state is stored but before the marks on the
    /// map are redrawn.
    /// </summary>
    public Listeners<AreaBattleBossInfo> BossChanged { get; } = new();

    /// <summary>Raised with the player's rank by damage to a beast; 0 for none.</summary>
    public Listeners<(string Boss, int Rank)> BossRanked { get; } = new();

    public override (int Own, int Other)? Scores => _scores;

    public override Action? RequestRanking => static () => Send(C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_RANK);

    public override byte KingsBuildings => 2;

    protected override SceneMode Scene => SceneMode.AreaBattle;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_AREA_BATTLE;

    protected override int Doors => 2;

    /// <summary>The places of the living beasts, or of all beasts if none is alive.</summary>
    protected override IEnumerable<Vector3> Goals
    {
        get
        {
            // A beast whose state hasn't been received counts as not alive, so before the first
            // message the places of all beasts are returned. If one of three is alive, just its
            // place is. Without the table the result is empty.
            BattleBuilding[] rows = [.. TemplateManager.GetTemplateData<AreaBattleData>()?.GetAll() ?? []],
                alive = [.. rows.Where(row => AreaBossInfos.GetValueOrDefault(row.ID)?.bRefresh == true)];
            return (alive.Length > 0 ? alive : rows).Select(PositionOf);
        }
    }

    public override void OnEnter()
    {
        // This handler is registered for one kind of message, so its first read is already the
        // battle's id. The handler below gets the whole channel and reads the kind itself.
        Handle(CallbackDefine.SERVER_CUSTOMMSG_POWER, S2C_Power_SubMsg.S2C_POWER_SUMMSG_STATE, OnMsgAreaBattleStart);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_POWER_LOGIC, OnMsgInAreaBattle);
    }

    /// <summary>
    /// campBattleId comes from the last state message, so one must have arrived before the role can
    /// join.
    /// </summary>
    public override void Join() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_POWER, C2S_Power_SubMsg.C2S_POWER_SUBMSG_JOIN, campBattleId);

    public override void Leave() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_POWER, C2S_Power_SubMsg.C2S_POWER_SUBMSG_LEAVE);

    /// <summary>Gives an order to the whole side. The server only accepts it from masters of guilds.</summary>
    /// <param name="boss">The beast, for the order to attack one.</param>
    public static void OnLogicAreaCommand(PowerOrderTypes order, string boss = "")
    {
        // The beast's id is sent with this order alone. OnMsgCommandCallBack makes the same
        // distinction when it reads an order.
        if (order == PowerOrderTypes.POWER_ORDER_TYPE_BOSS)
            Send(C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_ORDER, order, boss);
        else
            Send(C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_SUBMSG_ORDER, order);
    }

    public static void OnLogicQueryAreaBossRank(string boss) => Send(C2S_Power_Logic_SubMsg.C2S_POWER_LOGIC_BOSS_DAMAGE_RANK, boss);

    private static void Send(params object[] values) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_POWER_LOGIC, values);

    private static BattleBuilding? RowOf(string boss) => TemplateManager.GetTemplateData<AreaBattleData>()?.Find(boss);

    private static void Broadcast(string key, params object?[] values) => SystemText.ShowBattleSystemText(
        (int)TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE, UtilTools.FormatWith(TextManager.GetUIString(key), values), bAddChat: true);

    private void OnMsgAreaBattleStart(MessageValues message)
    {
        campBattleId = message.Int();
        bool asks = message.Int() == 1;
        // The state is read before the time. The whole-number division drops the remainder, so
        // 90,500 becomes 90. The text stays empty unless the flag read above is 1.
        SetState((BattleState)message.Int(), message.Int() / 1000, asks ? Role.Get<GuildWars>().CallFor("CampBattle_AreaStartTip") : "");
    }

    private void OnMsgInAreaBattle(MessageValues message)
    {
        switch ((S2C_Power_Logic_SubMsg)message.Int())
        {
            // The message tells how long the combo lasts, and adding the clock's time gives its
            // end: at 200, a value of 10 gives 210.
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_DATA:
                (Kills, Combo) = (message.Int(), (message.Int(), World.Current.Clock.RealTime + message.Int()));
                ScoreChanged.Raise(this);
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_ALARM:
                SystemText.ShowNoneSystemText(
                    UtilTools.FormatWith(TextManager.GetUIString("CampBattle_AreaBossTip"), TextManager.GetNameString(message.Text())),
                    isSystem: true);
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_BEKILLED:
                string beast = TextManager.GetNameString(message.Text())!;
                // Passes over a value that isn't shown. Without this, the two names below would be
                // read from the wrong place.
                message.Skip();
                Broadcast("CampBattle_AreaBossKillTip", beast, Text.Escape(message.WideText()), Text.Escape(message.WideText()),
                    TextManager.GetUIString(message.Text()));
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DATA:
                foreach (var boss in message.List(() => new AreaBattleBossInfo
                {
                    bossId = message.Text(),
                    bRefresh = message.Int() == 1,
                    camp = (EnumCamp)message.Int(),
                    time = message.Int()
                }))
                {
                    // States are stored by beast, so those that the message leaves out keep their
                    // earlier state.
                    AreaBossInfos[boss.bossId] = boss;
                    BossChanged.Raise(boss);
                }
                // Called once after the loop, because it redraws the marks of all beasts.
                ShowBosses();
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_DATA:
                var sides = message.List(() => new CampBattleRank
                {
                    camp = (EnumCamp)message.Int(),
                    orgIcon = message.Int(),
                    orgShortName = message.WideText(),
                    point = message.Int()
                });
                // The message replaces the earlier sides, so a name that it no longer contains
                // must not stay behind.
                areaBattleOrgsDic.Clear();
                foreach (var side in sides)
                    areaBattleOrgsDic[side.orgShortName] = side;
                ScoreChanged.Raise(this);
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_PERSONAL_POWER_VALUE:
                Score = message.Int();
                ScoreChanged.Raise(this);
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_CAMP_PEOPLE_NUM:
                (areaAtkNum, areaDefNum) = (message.Int(), message.Int());
                ScoreChanged.Raise(this);
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_KILL_RANK:
                SetFighters(message.List(() =>
                    new CampBattleRank { rank = message.Int(), name = message.WideText(), orgName = message.WideText(),
                        killNum = message.Int() }));
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_LOCATION_DATA:
                // The attackers come first in the message, so the order of the two calls matters.
                // ReadPeople reads the role's own entry as well and drops it afterwards, since
                // leaving it unread would shift the entries that follow.
                MapMark[] people = [.. ReadPeople(message, EnumCamp.Attack), .. ReadPeople(message, EnumCamp.Defend)];
                Role.Get<MapMarks>().Show(PeopleMarks, people);
                break;
            // A result that arrives while the role isn't inside matches no case and is ignored.
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_DATA when IsInside:
                ShowResult(new((CampBattleResult)message.Int(), AwardsOf(message.Text()), AwardsOf(message.Text())));
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_RANK:
                SetRanks(message.List(
                    () => new CampBattleRank { rank = message.Int(), name = message.WideText(), orgName = message.WideText(),
                        point = message.Int() }));
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_RESULT_POWER_VALUE:
                // Two values lie between a side's camp and its points. The element Unused is there
                // to move the reader past them.
                var scores = message.List(() => (Camp: message.Int(), Unused: message.Skip().Skip(), Points: message.Int()));
                // For a role of camp 1, the entries (1, 300) and (2, 250) give 300 for its own
                // side and 250 for the other. A side that isn't found gets 0, the default of the
                // tuple.
                _scores = (scores.Find(side => side.Camp == Role.mCamp).Points, scores.Find(side => side.Camp != Role.mCamp).Points);
                Settled.Raise(this);
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_ORDER:
                OnMsgCommandCallBack(message);
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_BOSS_DAMAGE_RANK:
                BossRanked.Raise((message.Text(), message.Int()));
                break;
            case S2C_Power_Logic_SubMsg.S2C_POWER_LOGIC_SUMMSG_REFRESH_PROMPT:
                if (RowOf(message.Text()) is { } beastRow)
                    Broadcast("CampBattle_AreaBossTip", TextManager.GetNameString(beastRow.Name));
                break;
        }
    }

    /// <summary>The marks for the fighters of a side, except the role itself.</summary>
    private IEnumerable<MapMark> ReadPeople(MessageValues message, EnumCamp camp) =>
        message.List(() => (Name: message.WideText(), Job: message.Int(), Position: BattleUnits.Unpack(message.Int())))
            .Where(fighter => fighter.Name != Role.Name)
            .Select(fighter => new MapMark(fighter.Position, (int)camp == Role.mCamp ? "teampoint" : "unit_red", Text.Escape(fighter.Name)))
            .ToList();

    private void OnMsgCommandCallBack(MessageValues message)
    {
        var order = (PowerOrderTypes)message.Int();
        // An order about a beast carries its id, the others two coordinates on the ground. Just
        // the chosen branch runs, so nothing is read that the message doesn't contain. An unknown
        // beast gives the zero position.
        Vector3 position = order == PowerOrderTypes.POWER_ORDER_TYPE_BOSS
            ? RowOf(message.Text()) is { } boss ? PositionOf(boss) : default
            : new(message.Float(), 0, message.Float());
        BattleBase.ShowCommandPos(Role, position);
        // The text is chosen by the order's number: 2 gives the key "CampBattle_AreaCommand2".
        Broadcast($"CampBattle_AreaCommand{(int)order}");
    }

    /// <summary>
    /// Goes through the table rather than the received states, so beasts without a state get a mark
    /// too. Living beasts have the brighter gold.
    /// </summary>
    private void ShowBosses() =>
        Role.Get<MapMarks>().Show("bosses", (TemplateManager.GetTemplateData<AreaBattleData>()?.GetAll() ?? []).Select(row =>
            new MapMark(PositionOf(row), row.SpriteName,
                IsAwaited(row.ID) ? TextManager.GetNameString(row.Name)! : StateOf(row.ID),
                AreaBossInfos.GetValueOrDefault(row.ID)?.bRefresh == true
                    ? Engine.Windows.Styles.Palette.Gold
                    : Engine.Windows.Styles.Palette.GoldDark)));

    /// <summary>Whether the beast hasn't appeared yet. The map has no room for the text about that, and shows the beast's name.</summary>
    private bool IsAwaited(string boss) =>
        AreaBossInfos.GetValueOrDefault(boss) is null or { bRefresh: false, camp: EnumCamp.None, time: 0 };

    /// <summary>
    /// The first pattern that fits decides, so a living beast counts as such whatever its camp and
    /// time. A beast that isn't alive and has no camp still waits if its time is 0, and has another
    /// text if its time is, say, 30. Those left belong to a camp, which is compared with the role's
    /// to tell which side killed them.
    /// </summary>
    public string StateOf(string boss) => AreaBossInfos.GetValueOrDefault(boss) switch
    {
        null => TextManager.GetUIString("CampBattle_AreaWaitRefresh")!,
        { bRefresh: true } => TextManager.GetUIString("CampBattle_AreaHasRefresh")!,
        { camp: EnumCamp.None, time: 0 } => TextManager.GetUIString("CampBattle_AreaWaitRefresh")!,
        { camp: EnumCamp.None } => TextManager.GetUIString("CampBattle_AreaNoRefresh")!,
        var dead => TextManager.GetUIString((int)dead.camp == Role.mCamp ? "CampBattle_AreaSelfKill" : "CampBattle_AreaOtherKill")!,
    };
}
