/*
 * Follows a battle for a fort from the first call to the rewards. OnMsgBattleStart takes the
 * battle's id and state, and OnMsgInBattle reads all that happens in the fight, stores it and
 * raises the listeners. The buildings are central: ReadFlag unpacks them, and their health and
 * owners then decide the doors, the goal of walks, the marks on the map and which orders are
 * allowed. Names and icons of buildings also depend on which nation defends, so they need the
 * guilds in battleOrgsDic.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Money;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Links;
using Orrin.Client.Scene;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The battle in which one guild defends a fort and another one plunders it. The protocol calls it the battle of the camps.
/// </summary>
public sealed class PlunderBattle : BattleFeature
{
    /// <summary>The link in the list of activities.</summary>
    public static readonly LinkTarget Links = new("Activity2", static _ => ObjectManager.mRole?.Get<GuildWars>().RequestPlunderWar());

    /// <summary>
    /// These are the ids of rows in PlunderBattlePassData. SetDoors uses the first during the
    /// preparation and the second in any other state.
    /// </summary>
    private const int GatheringStage = 1;
    private const int StormingStage = 2;

    /// <summary>
    /// Null until S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RES has arrived; Loot hands it out.
    /// </summary>
    private BattleResResult? _battleScoreResult;
    /// <summary>
    /// A moment on the clock's RealTime, in seconds, and not a duration. curPlunderOverTime
    /// subtracts the present from it and rounds up, so 9.2 seconds left show as 10, and 0 appears
    /// only when the time is over.
    /// </summary>
    private double _returnTime;

    /// <summary>Both sides, by their names.</summary>
    public Dictionary<string, CampBattleRank> battleOrgsDic { get; } = [];

    public int selfScore { get; private set; }

    /// <summary>
    /// Arrives together with selfScore in one message, so both always belong to the same moment.
    /// </summary>
    public int selfRank { get; private set; }

    /// <summary>The goods that the role's own guild has taken or kept so far.</summary>
    public BorderBattleInfo? curBorderBattleInfo { get; private set; }

    public PlunderEndReason curPlunderReason { get; private set; }

    /// <summary>The seconds until the server sends the players home.</summary>
    public int curPlunderOverTime => Math.Max(0, (int)Math.Ceiling(_returnTime - World.Current.Clock.RealTime));

    /// <summary>Raised when the scores, the guilds, their goods or the reason for the end have changed.</summary>
    public Listeners<PlunderBattle> ScoreChanged { get; } = new();

    /// <summary>Raised with an order of the leader: the building, and the text.</summary>
    public Listeners<(string Building, string Words)> Ordered { get; } = new();

    public override int OwnRank => selfRank;

    public override BattleResResult? Loot => _battleScoreResult;

    public override bool OffersFriends => true;

    public override Action? RequestRanking => static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC,
        C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING);

    public override byte KingsBuildings => 1;

    protected override SceneMode Scene => SceneMode.PlunderBattle;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_CAMP_BATTLE;

    /// <summary>The first building that still stands, counted from the gate.</summary>
    protected override IEnumerable<Vector3> Goals =>
        battleFlagInfo.Values.Where(static flag => flag.Hp > 0).MaxBy(static flag => flag.FlagIndex) is { } first
            && RowOf(first.FlagIndex) is { } row
            ? [PositionOf(row)]
            : [];

    /// <summary>The id of the building before the gate.</summary>
    public static string Tower => $"{PassOf(StormingStage)?.BuildingIDs}";

    private static PlunderBattlePassTpl? PassOf(int stage) => TemplateManager.GetTemplateData<PlunderBattlePassData>()?.Find(stage);

    /// <summary>
    /// The first handler is bound to one kind of message, so OnMsgBattleStart begins with the
    /// battle's id. The second gets all kinds of its channel, and OnMsgInBattle reads the kind
    /// itself.
    /// </summary>
    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE, S2C_Bat_Sub_Msg.S2C_BAT_SUB_MSG_STATE, OnMsgBattleStart);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_CAMP_BATTLE_LOGIC, OnMsgInBattle);
    }

    /// <summary>
    /// Sends the id that the last state message brought, so OnMsgBattleStart must have run before.
    /// </summary>
    public override void Join() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE, C2S_Bat_Sub_Msg.C2S_BAT_SUB_MSG_JOIN, campBattleId);

    public override void Leave() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE, C2S_Bat_Sub_Msg.C2S_BAT_SUB_MSG_LEAVE);

    /// <summary>Orders the role's side to a building, or shows a notice why that is impossible.</summary>
    public void OnLogicCommand(string building)
    {
        // An id that the server hasn't reported as a building is ignored without a notice.
        if (!battleFlagInfo.TryGetValue(building, out var flag))
            return;
        // A fallen building is checked first, since its state no longer matters. Of the rest only
        // Cannot is refused, with a text for the attackers and one for the defenders. No reason
        // means that the order goes out.
        string reason = flag.Hp == 0 ? "CampBattle_CommandWarnTip3"
            : flag.State != EnumBattleFlagState.Cannot ? ""
            : Role.mCamp == (int)EnumCamp.Attack ? "CampBattle_CommandWarnTip1" : "CampBattle_CommandWarnTip2";
        if (reason.Length > 0)
            SystemText.ShowNoneSystemText(TextManager.GetUIString(reason), isSystem: true);
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_CAMP_BATTLE_LOGIC,
                C2S_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_SEND_ORDER, flag.FlagIndex, Role.mCamp);
    }

    /// <summary>Whether the Rivers defend the fort, judged by the side of the role's own guild. True if it doesn't take part.</summary>
    public bool IsBattleJCamp() =>
        !battleOrgsDic.TryGetValue(Role.mstrGuildName, out var own) || Role.Nation == (own.camp == EnumCamp.Defend ? 1 : 2);

    /// <summary>The tables have two values for a building: one for when the Rivers defend it, and one for the Court.</summary>
    public string GetBattleNpcStr(string npcIdStr) =>
        npcIdStr.Split(',') is [var first, var second] ? IsBattleJCamp() ? first : second : "";

    /// <summary>
    /// The table's name is a pair such as "first,second", and GetBattleNpcStr picks the half for
    /// the defending nation. The result can change when the guilds arrive, so it shouldn't be kept.
    /// </summary>
    public string NameOf(BattleBuilding row) => TextManager.GetNameString(GetBattleNpcStr(row.Name)) ?? "";

    /// <summary>The icon of a treasure, by its type.</summary>
    public static string OnGetTreasureIcon(string idText) =>
        idText.Length == 0 || TreasureOf(UtilTools.IntParse(idText)) is not { } item ? "" : UtilsProp.GetItemIconPath(item);

    /// <summary>
    /// Goes by the type of treasure and not by an item's id: TreasureOf takes RareItem_1 for 1 and
    /// RareItem_2 for any other number.
    /// </summary>
    public static string OnGetTreasureName(int id) => TreasureOf(id) is { } item ? UtilsProp.GetColorName(item) : "";

    /// <summary>
    /// Every state but the preparation uses the row for the storming, the end included.
    /// </summary>
    protected override void SetDoors(BattleState state) =>
        SetPlunderDoor(state == BattleState.BATTLE_STATE_PREPARE ? GatheringStage : StormingStage);

    /// <summary>The treasure of a city, by its type.</summary>
    public static ItemInfo? TreasureOf(int id) =>
        TemplateManager.GetTemplateData<GuildItemsData>()?.GetAll().FirstOrDefault() is { } row
            ? UtilsProp.GetItemInfo(id == 1 ? row.RareItem_1 : row.RareItem_2, 0)
            : null;

    /// <summary>
    /// The table's keys are text, so the number is formatted first. Unknown buildings give null,
    /// which the callers use to drop a message.
    /// </summary>
    private static BattleBuilding? RowOf(int building) => TemplateManager.GetTemplateData<BattleBuildingData>()?.Find($"{building}");

    private static string Format(string key, params object?[] values) => UtilTools.FormatWith(TextManager.GetUIString(key), values);

    /// <summary>
    /// For news without a place. Messages about a certain building call ShowBattleSystemText
    /// themselves and add its position.
    /// </summary>
    private static void Broadcast(TIPSTYPE kind, string text) => SystemText.ShowBattleSystemText((int)kind, text, bAddChat: true);

    private void OnMsgBattleStart(MessageValues message)
    {
        // Stored first, because Join sends this id back.
        campBattleId = message.Int();
        // The number is read before && can stop, so the fields after it are read correctly even if
        // the function isn't open to the player.
        bool asks = message.Int() == 1 && Role.Get<Functions>().CheckFuncActivity(FuncType.CampBattleInfo, false);
        // The time comes in milliseconds and is cut to whole seconds. If the server doesn't ask,
        // or the function is closed, no call to the battle is passed on.
        SetState((BattleState)message.Int(), message.Int() / 1000, asks ? Role.Get<GuildWars>().CallFor("CampBattle_CampStartTip") : "");
    }

    private void OnMsgInBattle(MessageValues message)
    {
        // The first number selects the kind. Fields must be read in the order in which they were
        // sent, and Skip passes over one that isn't used.
        switch ((S2C_Bat_Logic_Sub_Msg)message.Int())
        {
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_OPEN:
                BattleDoors.OnMsgOpenDeadPromptPanel(message);
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_REVIVE_PANEL_CLOSE:
                Role.Get<BattleDoors>().OnMsgCloseDeadPromptPanel();
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING:
                OnMsgCatchFlagTip(message);
                break;
            // The condition itself reads the building's id, so an alarm for an unknown building is
            // dropped here.
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM when RowOf(message.Int()) is { } attacked:
                SystemText.ShowBattleSystemText((int)TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE,
                    Format("CampBattle_FlagWarning", TextManager.GetUIString($"CampBattle_{attacked.ID}")), PositionOf(attacked));
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING:
                OnMsgSyncMapInfo(message);
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA:
                var guilds = message.List(() => new CampBattleRank { camp = (EnumCamp)message.Int(), orgName = message.WideText(),
                    orgIcon = message.Int(), orgShortName = message.WideText(), point = message.Int() });
                // The list is complete each time, so guilds from an earlier battle must go.
                battleOrgsDic.Clear();
                // The indexer overwrites where Add would throw, so if a name came twice, the later
                // entry would stay. IsBattleJCamp looks up the role's guild by this name.
                foreach (var guild in guilds)
                    battleOrgsDic[guild.orgName] = guild;
                ScoreChanged.Raise(this);
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RANKING:
                Fighters.Clear();
                Fighters.AddRange(message.List(() => new CampBattleRank
                {
                    rank = message.Int(), name = message.WideText(), orgIcon = message.Int(), orgShortName = message.WideText(),
                    killNum = message.Int(), dieNum = message.Int(), helpNum = message.Int(), point = message.Int(),
                }));
                // This ranking has only the guilds' short names. They are copied to orgName, which
                // the final ranking fills with a name of its own, before Ranked is raised.
                Fighters.ForEach(static entry => entry.orgName = entry.orgShortName);
                Ranked.Raise(this);
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_PERSONAL_DATA:
                (selfScore, selfRank) = (message.Int(), message.Int());
                ScoreChanged.Raise(this);
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT when IsInside:
                // The number becomes part of a key: 2 gives PlunderBattle_FinishReason2. It must
                // be read before the awards, which follow it in the message.
                string reason = $"PlunderBattle_FinishReason{message.Int()}";
                // After one skipped field come the awards for the score, then those for the
                // result.
                var (score, result) = (AwardsOf(message.Skip().Text()), AwardsOf(message.Text()));
                ShowResult(new(CampBattleResult.BATTLE_RESULT_NONE, score, result, reason));
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RANKING:
                // Unlike the ranking during the fight, this one has the guild's name itself but no
                // kills, deaths or assists.
                SetRanks(message.List(
                    () => new CampBattleRank { rank = message.Int(), name = message.WideText(), orgName = message.WideText(),
                        point = message.Int() }));
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_RESULT_RES:
                // The initializers run from top to bottom and so follow the order of the fields.
                // Settled is raised afterwards, when Loot already gives the new value.
                _battleScoreResult = new()
                {
                    capitalType = (MoneyRecordData.CapitalType)message.Int(),
                    capitalNum = message.Int(),
                    treasureId = message.Text(),
                    treasureNum = message.Int()
                };
                Settled.Raise(this);
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_ORDER:
                OnMsgBattleCommand(message.Int(), message.Int());
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_RESOURCE_DATA:
                var all = message.List(() => (Camp: (EnumCamp)message.Int(), Guild: message.WideText(), Money: message.Skip().Int(),
                    Treasure: message.Text(), Count: message.Int()));
                // Find returns a default tuple when nothing fits, and its Guild is null. The check
                // of the length catches that, and the last known goods stay.
                if (all.Find(entry => entry.Guild == Role.mstrGuildName) is { Guild.Length: > 0 } own)
                    curBorderBattleInfo = new() { camp = own.Camp, moneyNum = own.Money, treId = own.Treasure, treNum = own.Count };
                ScoreChanged.Raise(this);
                break;
            // The remaining milliseconds are turned into a fixed moment, so the countdown needs no
            // more messages: 15,500 gives RealTime + 15.
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_END_REASON:
                (curPlunderReason, _returnTime) = ((PlunderEndReason)message.Int(), World.Current.Clock.RealTime + (message.Int() / 1000));
                // Only an early end is announced. A normal one just updates the listeners.
                if (curPlunderReason != PlunderEndReason.PLUNDER_END_REASON_NORMAL)
                    Broadcast(TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE, TextManager.GetUIString(
                        curPlunderReason == PlunderEndReason.PLUNDER_END_REASON_ATTACK
                            ? "CampBattle_PlunderOverReasonAtk"
                            : "CampBattle_PlunderOverReasonDef")!);
                ScoreChanged.Raise(this);
                break;
            // The configuration names the building where the chest stands. If the table has no
            // such row, nothing is shown.
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_BOX_APPEAR
                when RowOf(GameConfigManager.GetIntVal("PlunderBoxID")) is { } chest:
                SystemText.ShowBattleSystemText((int)TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE,
                    TextManager.GetUIString("CampBattle_PlunderTreShow")!, PositionOf(chest));
                break;
            case S2C_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_ALARM_SCORE:
                // After a skipped field, the next two numbers fill the text in the order in which
                // they arrive.
                Broadcast(TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE,
                    Format("PlunderBattle_PlunderScoreTip", message.Skip().Int(), message.Int()));
                break;
        }
    }

    private void OnMsgSyncMapInfo(MessageValues message)
    {
        foreach (var flag in message.List(() => ReadFlag(message)))
        {
            // Must come before the doors are set, because SetPlunderDoor looks up the building's
            // health in battleFlagInfo.
            SetFlag(flag);
            // Only the building before the gate affects the doors. During the preparation its
            // health doesn't count, as the forts are shut anyway.
            if (IsInside && battleState != BattleState.BATTLE_STATE_PREPARE && flag.buildingId == Tower)
                SetPlunderDoor(StormingStage);
        }
        // Once after the loop is enough, since the marks are built from all buildings.
        ShowOnMaps();
    }

    private CampBattleMapInfo ReadFlag(MessageValues message)
    {
        bool isOpen = message.Int() == 1;
        // Four signed bytes share this number. From the top they are index, OwnCampType, CampType
        // and health: 0x03010264 gives 3, 1, 2 and 100. Each cast to sbyte drops the higher bytes,
        // so a field can't exceed 127.
        int packed = message.Int();
        var flag = new CampBattleMapInfo
        {
            FlagIndex = (sbyte)(packed >> 24), OwnCampType = (CampType)(sbyte)(packed >> 16), CampType = (EnumCamp)(sbyte)(packed >> 8),
            Hp = (sbyte)packed,
            money = message.Skip().Int(), treId = message.Text(), treNum = message.Int(),
        };
        // Kept as text to match Tower and the keys of the tables.
        flag.buildingId = $"{flag.FlagIndex}";
        // The order counts: a building without a side is neutral whatever its nation, and one of
        // the role's own nation is Already even if it is open. Only for the others does isOpen
        // decide between Can and Cannot.
        flag.State = flag.CampType == EnumCamp.None ? EnumBattleFlagState.Neutral
            : Role.Nation == (int)flag.OwnCampType ? EnumBattleFlagState.Already
            : isOpen ? EnumBattleFlagState.Can : EnumBattleFlagState.Cannot;
        return flag;
    }

    /// <summary>
    /// Both forts are shut while the sides gather. After that, the defenders' fort is shut as long as the building before its gate stands.
    /// </summary>
    private void SetPlunderDoor(int stage)
    {
        var doors = Role.Get<BattleDoors>();
        // While the sides gather, the row must have -1 to shut the forts. Later the building must
        // be known and have health left; if it hasn't been reported, the comparison with null is
        // false and the fort counts as open.
        bool isShut = PassOf(stage) is { } pass
            && (stage == GatheringStage ? pass.BuildingIDs == -1 : battleFlagInfo.GetValueOrDefault($"{pass.BuildingIDs}")?.Hp > 0);
        if (!isShut)
        {
            doors.OverDoor();
            return;
        }
        // The barriers of the gathering end before those of the storming begin, so that the two
        // sets don't stand together.
        if (stage != GatheringStage)
            doors.OverDoor(GatheringStage);
        // isShut is true only if PassOf found the row, so it can't be null here. Without the table
        // of barriers the list is empty.
        doors.StartDoor(TemplateManager.GetTemplateData<CampBattlePassData>()?.GetDataByIdStr(PassOf(stage)!.PassIDs) ?? []);
    }

    private void OnMsgCatchFlagTip(MessageValues message)
    {
        // Names of players and guilds are free text, so they are escaped before they go into a
        // message.
        var (building, player, guild) = (RowOf(message.Int()), Text.Escape(message.WideText()), Text.Escape(message.WideText()));
        var (money, treasure, count) = (message.Skip().Skip().Int(), message.Text(), message.Int());
        if (building == null)
            return;
        string name = NameOf(building);
        // The first case that fits wins. The building before the gate has its own text whatever it
        // held, and if a building gave both money and treasure, only the money is named.
        Broadcast(TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE,
            building.ID == Tower ? Format("CampBattle_CatchFlagSpecial", name, guild, player)
            : money != 0 ? Format("CampBattle_CatchMoneyFlag", name, guild, player, $"{money:N0}")
            : count != 0 ? Format("CampBattle_CatchTreFlag", name, guild, player, OnGetTreasureName(UtilTools.IntParse(treasure)), count)
            : Format("CampBattle_CatchFlag", name, guild, player));
    }

    /// <summary>
    /// Announces the leader's order, points the role to the building and passes the order on to
    /// listeners.
    /// </summary>
    private void OnMsgBattleCommand(int building, int order)
    {
        if (RowOf(building) is not { } row)
            return;
        string name = NameOf(row);
        SystemText.ShowBattleSystemText((int)TIPSTYPE.TIPSTYPE_GREAT_EVENT_BROAD_MESSAGE,
            Format($"CampBattle_PlunderCommand{order}", name), PositionOf(row));
        BattleBase.ShowCommandPos(Role, PositionOf(row));
        // Only orders 1 and 2 have a short text. Any other is still raised, but without words.
        Ordered.Raise((row.ID, order is 1 or 2 ? Format($"CampBattle_CommandTip{order}", name) : ""));
    }

    /// <summary>
    /// Fallen buildings and those without a row in the table get no mark. Health is a percentage,
    /// so 50 becomes 0.5 for the mark.
    /// </summary>
    private void ShowOnMaps() => Role.Get<MapMarks>().Show("buildings", battleFlagInfo.Values
        .Where(static flag => flag.Hp > 0)
        .Select(static flag => (Flag: flag, Row: RowOf(flag.FlagIndex)))
        .Where(static entry => entry.Row != null)
        .Select(entry => new MapMark(PositionOf(entry.Row!), GetBattleNpcStr(entry.Row!.SpriteName), NameOf(entry.Row),
            BattleBase.ColorOf((int)entry.Flag.CampType), entry.Flag.Hp / 100f)));
}
