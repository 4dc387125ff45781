/*
 * Keeps the state of the battle between servers and turns the server's messages into it. Messages
 * about getting in and out arrive in OnMsgOutCrossBattle and drive FightServer; those of the
 * running battle arrive in OnMsgInCrossBattle and update flags, kills, ranks and time. Changes to
 * flags and kills raise ScoreChanged, on which CrossBattlePanel redraws, and flag changes also
 * redraw the map marks. Fields are read from a message one after another, so the order of the
 * reads is part of the protocol.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Login;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Links;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// A battle for five flags against players of other servers, on a server of its own. See <see cref="FightServer"/> for the way there and
/// back.
/// </summary>
public sealed class CrossBattle : BattleFeature
{
    /// <summary>The link in the list of activities.</summary>
    public static readonly LinkTarget Links = new("Activity53", static _ => UIManager.CreatePanel<CrossBattleActivityPanel>());

    /// <summary>
    /// Separates a known total of 0 from no total at all, which Kills alone can't do.
    /// </summary>
    private bool _knowsKills;

    /// <summary>The flags by their numbers.</summary>
    public SortedDictionary<int, CrossBattleMapInfo> campBattleFlagInfo { get; } = [];

    public int Kills { get; private set; }

    /// <summary>The role's most kills without a death.</summary>
    public int BestStreak { get; private set; }

    /// <summary>The role's kills in quick succession, and the real time until which another kill is added to them.</summary>
    public (int Count, double End) Combo { get; private set; }

    /// <summary>The kills of both sides. The attackers are side 1.</summary>
    public (int Attack, int Defend) SideKills { get; private set; }

    public override (string Group, string Points) Titles => ("CampBattle_Server", "CampBattle_PointName");

    public override string HelpTitle => "CrossBattle_InARow";

    /// <summary>
    /// The answer comes back as the kill ranking message, which fills the fighters through
    /// ReadRanks.
    /// </summary>
    public override Action? RequestRanking => static () => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PVP_WAR,
        C2S_Cross_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_KILL_RANKING);

    public Listeners<CrossBattle> ScoreChanged { get; } = new();

    protected override SceneMode Scene => SceneMode.CrossBattle;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_CROSS_BATTLE;

    /// <summary>
    /// Neutral flags count as goals too, since their camp differs from the role's. Flags without a
    /// template row drop out, because OfType skips null.
    /// </summary>
    protected override IEnumerable<Vector3> Goals => campBattleFlagInfo.Values
        .Where(flag => flag.CampType != Role.mCamp)
        .Select(static flag => RowOf(flag.FlagIndex)).OfType<BattleBuilding>().Select(PositionOf);

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_BATTLE_WAR, OnMsgOutCrossBattle);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_PVP_WAR, OnMsgInCrossBattle);
    }

    public override void Join() => OnLogicJoinCrossBattle();

    /// <summary>
    /// Only asks to leave. The way back starts when the server answers with
    /// SC_CROSS_BATTLE_LEAVE_ROOM.
    /// </summary>
    public override void Leave() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_LEAVE);

    /// <summary>A player of the other server may have the same name.</summary>
    public override bool IsOwn(CampBattleRank entry) => base.IsOwn(entry) && (int)entry.camp == Role.mCamp;

    public static void OnLogicJoinCrossBattle() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BATTLE_WAR, C2S_Cross_Bat_Sub_Msg.C2S_SUB_CROSS_BATTLE_JOIN, 3);

    /// <summary>Requests the whole state of the battle.</summary>
    public static void OnLogicCrossBattleSynInfo() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_PVP_WAR, C2S_Cross_Bat_Logic_Sub_Msg.C2S_BAT_LOGIC_SUB_MSG_READY);

    /// <summary>
    /// Null when the table isn't there or has no row for the number, so callers skip such flags.
    /// </summary>
    public static BattleBuilding? RowOf(int flag) => TemplateManager.GetTemplateData<BattleBuildingData>()?.Find($"{flag}");

    protected override void SetDoors(BattleState state) { }

    private void OnMsgOutCrossBattle(MessageValues message)
    {
        switch ((S2C_Cross_Bat_Sub_Msg)message.Int())
        {
            // The guards drop an order to enter while connected and an order to leave while not.
            // The two texts are read from left to right, so the arguments have to stay in the
            // order in which they are sent.
            case S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_ENTER_ROOM when !FightServer.IsConnected:
                FightServer.Enter(message.Text(), message.Text());
                break;
            case S2C_Cross_Bat_Sub_Msg.SC_CROSS_BATTLE_LEAVE_ROOM when FightServer.IsConnected:
                FightServer.Return(Role.Name);
                break;
        }
    }

    private void OnMsgInCrossBattle(MessageValues message)
    {
        // A guard that reads from the message runs only after its own label has matched, so it
        // takes no value away from another case.
        switch ((S2C_Cross_Bat_Logic_Sub_Msg)message.Int())
        {
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_CAPTURE_BUILDING:
                MathUtils.SplitShort((uint)message.Int(), out short flag, out short nation);
                SystemText.ShowNoneSystemText(UtilTools.FormatWith(
                    TextManager.GetUIString("CrossBattle_Taken"), TextManager.GetUIString($"CampBattle_{flag}"),
                    TextManager.GetUIString(nation == Role.Nation ? "CampBattle_Own" : "CampBattle_Enemy")), isSystem: true);
                // The flag shows as fallen at once, but keeps its side until the next list of
                // flags arrives. A flag that isn't known yet is left out.
                if (campBattleFlagInfo.TryGetValue(flag, out var fallen))
                    fallen.Hp = 0;
                ShowOnMaps();
                ScoreChanged.Raise(this);
                break;
            // An alarm for a flag without a row is ignored, as there would be no position to point
            // to.
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BUILDING_ALARM when RowOf(message.Int()) is { } attacked:
                string name = TextManager.GetUIString($"CampBattle_{attacked.ID}")!;
                SystemText.ShowBattleSystemText((int)TIPSTYPE.TIPSTYPE_IMPORTANT_EVENT_BROAD_MESSAGE,
                    UtilTools.FormatWith(TextManager.GetUIString("CampBattle_FlagWarning"), name), PositionOf(attacked));
                BattleBase.ShowCommandPos(Role, PositionOf(attacked));
                break;
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_BUILDING:
                // Each flag is packed into one number, from the top byte down: health, side, flag
                // number and a lock. (72 << 24) | (1 << 16) | (62 << 8) gives health 72, side 1
                // and flag 62, as each cast keeps just the lowest byte after the shift.
                foreach (int packed in message.List(message.Int))
                {
                    var info = new CrossBattleMapInfo
                    {
                        Hp = (sbyte)(packed >> 24),
                        CampType = (sbyte)(packed >> 16),
                        FlagIndex = (sbyte)(packed >> 8)
                    };
                    // The lowest byte matters only for a flag of the other side: 0 means it can be
                    // taken, anything else that it can't.
                    info.State = info.CampType == 0 ? EnumCrossBattleFlagState.Neutral
                        : info.CampType == Role.mCamp ? EnumCrossBattleFlagState.Already
                            : (packed & 0xFF) != 0 ? EnumCrossBattleFlagState.Cannot : EnumCrossBattleFlagState.Can;
                    // Replaces entries by number; a flag absent from this message keeps its
                    // earlier entry.
                    campBattleFlagInfo[info.FlagIndex] = info;
                }
                ShowOnMaps();
                ScoreChanged.Raise(this);
                break;
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_MAP_CAMP_DATA:
                // Each side takes four values, and the last two have to be skipped or the next
                // side would be read from the wrong place. The sides 1, 17, 0, 0 and 2, 12, 0, 0
                // give (17, 12). A side that is missing counts 0, the default of the tuple.
                var sides = message.List(() => (Side: message.Int(), Kills: message.Int(), Unused: message.Skip().Skip()));
                SideKills = (sides.Find(static side => side.Side == 1).Kills, sides.Find(static side => side.Side == 2).Kills);
                ScoreChanged.Raise(this);
                break;
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_PERSONAL_DATA:
                SetKills(message.Int());
                BestStreak = message.Int();
                ScoreChanged.Raise(this);
                break;
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_STAT_KILL_RANKING:
                SetFighters(ReadRanks(message));
                break;
            // A result that arrives outside the battle opens no window.
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_BATTLE_RESULT when IsInside:
                OnMsgCrossBattleResult(message);
                break;
            // Whole thousands are counted: 3500 starts a countdown of 3, and less than 1000 starts
            // none, as it would come to 0.
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_DEATH when message.Int() is >= 1000 and var wait:
                CountDownPanel.Start(wait / 1000, CountDownPanel.CountDownType.dead);
                break;
            // Small differences don't restart the clock. With 412 seconds left, a message of 410
            // changes nothing, while 409 sets the state again.
            case S2C_Cross_Bat_Logic_Sub_Msg.S2C_BAT_LOGIC_SUB_MSG_LEFTTIME when message.Int() is var seconds
                && (battleState != BattleState.BATTLE_STATE_START || Math.Abs(seconds - SecondsLeft) > 2):
                SetState(BattleState.BATTLE_STATE_START, seconds);
                break;
        }
    }

    /// <summary>The server only sends the total. The first total, such as after a lost connection, doesn't count as new kills.</summary>
    private void SetKills(int kills)
    {
        double now = World.Current.Clock.RealTime;
        // With totals of 4 and then 6 the combo is 2. A total of 7 before End makes it 3, after
        // End it starts again at 1. Each new kill moves End forward. This has to run before Kills
        // is overwritten, because the difference is taken from the old total.
        if (_knowsKills && kills > Kills)
            Combo = ((now < Combo.End ? Combo.Count : 0) + kills - Kills, now + GameConfigManager.GetIntVal("AreaBattleComboTime"));
        (_knowsKills, Kills) = (true, kills);
    }

    /// <summary>The ranking by score.</summary>
    private static List<CampBattleRank> ReadRanks(MessageValues message)
    {
        // The initializers run in the order written, which is the order of the fields in the
        // message, so they can't be rearranged.
        var all = message.List(() => new CrossBattleRank { name = message.WideText(), serverID = message.Int(), camp = message.Int(),
            kills = message.Int(), combo = message.Int(), score = message.Int() });
        // The ranks are made here from the sorted position. The sort is stable, so equal scores
        // keep the server's order but get different ranks: 50, 80, 50 become ranks 2, 1, 3. The
        // field helpNum carries the combo.
        return [.. all.OrderByDescending(static fighter => fighter.score).Select(static (fighter, index) => new CampBattleRank
        {
            rank = index + 1, name = fighter.name, orgName = NameOf(fighter.serverID),
            camp = (EnumCamp)fighter.camp, killNum = fighter.kills, helpNum = fighter.combo, point = fighter.score,
        })];
    }

    /// <summary>The name in the list of servers. The opponent of the local server isn't in that list.</summary>
    private static string NameOf(int server)
    {
        // The name counts as unknown when it is just the number; the text is then used if there is
        // one, otherwise the number stays.
        string key = $"CrossBattle_Server{server}", name = ServerStateManager.GetServerNameByID(server);
        return name == $"{server}" && TextManager.HasUIString(key) ? TextManager.GetUIString(key)! : name;
    }

    /// <summary>
    /// The winner comes before the ranking in the message, and SetRanks has to run before
    /// battleRankDic is searched for the role's own rank.
    /// </summary>
    private void OnMsgCrossBattleResult(MessageValues message)
    {
        int winner = message.Int();
        SetRanks(ReadRanks(message));

        // A rank without points doesn't count.
        int own = battleRankDic.Values.FirstOrDefault(fighter => IsOwn(fighter) && fighter.point > 0)?.rank ?? 0;
        bool hasWon = winner == Role.mCamp;
        // The awards of type 1 go by the role's own rank, with 0 for no valid rank; those of type
        // 2 go by 1 for a win and 0 for anything else.
        ShowResult(new(
            hasWon ? CampBattleResult.BATTLE_RESULT_MAJOR_VICTORY
                : winner == 0 ? CampBattleResult.BATTLE_RESULT_PING
                : CampBattleResult.BATTLE_RESULT_MAJOR_FAILUER,
            AwardOf(1, own), AwardOf(2, hasWon ? 1 : 0)));
    }

    /// <summary>
    /// A missing table or row gives an empty list, not null, so the result window can count it.
    /// </summary>
    private static List<PackDataViewBaseItem> AwardOf(int type, int rank) =>
        TemplateManager.GetTemplateData<CrossBattleAwardData>()?.GetCrossBattleAward(type, rank) is { } row
            ? AwardManager.ConvertToList(row.Awards)
            : [];

    /// <summary>
    /// Health is turned into a fraction for the mark, so 72 becomes 0.72. Flags without a row get
    /// no mark, as they have no position.
    /// </summary>
    private void ShowOnMaps() => Role.Get<MapMarks>().Show("flags", campBattleFlagInfo.Values
        .Select(static flag => (Flag: flag, Row: RowOf(flag.FlagIndex)))
        .Where(static entry => entry.Row != null)
        .Select(static entry => new MapMark(PositionOf(entry.Row!), entry.Row!.SpriteName,
            TextManager.GetUIString($"CampBattle_{entry.Flag.FlagIndex}")!, BattleBase.ColorOf(entry.Flag.CampType),
            entry.Flag.Hp / 100f)));
}
