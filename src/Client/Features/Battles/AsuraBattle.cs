using System.Numerics;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Quests.Links;
using Orrin.Client.Scene;
using Orrin.Framework.Values;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The battle in which both nations collect supplies, hunt a beast and fight each other. The time at which it ends is in the configuration,
/// not in its messages.
/// </summary>
public sealed class AsuraBattle : BattleFeature
{
    /// <summary>The link in the list of activities.</summary>
    public static readonly LinkTarget Links = new("Activity32", static _ => Send(CSAsuraBattle.CS_ASURA_BATTLE_ENTER));

    /// <summary>The beast leaves when the battle has this much time left.</summary>
    public const int BeastSeconds = 900;

    private const int RankListLength = 10;

    /// <summary>The configuration has an end time for each of them, such as "AsuraEndTime1".</summary>
    private const int MaxBattlesPerDay = 3;

    /// <summary>The number of the battle that is on while the role is elsewhere.</summary>
    private int _battleElsewhere;

    public readonly AsuraFightRecordData asuraFightRecordData = new();

    /// <summary>The state of each nation.</summary>
    public Dictionary<int, AsuraBattleInfo> dicAsuraBattle { get; } = [];

    public AsuraRealTimeRankinfo AsuraRankInfo { get; private set; } = new(0, 0, [], 0, []);

    public AsuraSettlementInfo? SettlementInfo { get; private set; }

    /// <summary>The role's own rank.</summary>
    public int Rank { get; private set; }

    /// <summary>
    /// The damage of both nations to the beast, and its remaining health in percent. Null until the server has sent them.
    /// </summary>
    public (int Nation1, int Nation2, int Health)? Beast { get; private set; }

    /// <summary>The server has reminded the player of the buffs for sale, and the player hasn't opened them since.</summary>
    public bool OffersBuffs { get; set; }

    /// <summary>Whether the role can collect supplies. Otherwise it has to hand in those that it carries.</summary>
    public bool bCanCollect => Role.IntOf(ObjPropDefine.AsuraCollectScore, 0) < 1;

    public Listeners<AsuraBattle> ScoreChanged { get; } = new();

    public override (int Own, int Other)? Scores => SettlementInfo is not { } end ? null
        : Role.Nation == 1 ? (end.nationScore1, end.nationScore2)
        : (end.nationScore2, end.nationScore1);

    public override int OwnRank => SettlementInfo?.myRank ?? Rank;

    public override (string Group, string Points) Titles => ("", "CampBattle_PointName");

    public override Action? RequestRanking => static () => Send(CSAsuraBattle.CS_ASURA_BATTLE_QUERY_RANK_LIST);

    protected override SceneMode Scene => SceneMode.AsuraBattle;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE;

    protected override bool ComesOnce => true;

    protected override IEnumerable<Vector3> Goals => [UtilTools.ParseVector3(GameConfigManager.GetStrVal($"AsuraBossPos{Role.Nation}"))];

    public override void OnEnter()
    {
        Mirror(asuraFightRecordData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, OnMsgAsuraBattle);
    }

    public override void OnReady()
    {
        UtilTools.CorrectionTime.Add(this, _ => BattleAsuraStart());
        if (!IsInside)
            return;
        BattleAsuraStart();
        Role.Get<MapMarks>().Show("supplies",
            (TemplateManager.GetTemplateData<BattleBuildingData>()?.GetBuildsByType(2) ?? []).Select(static row =>
                new MapMark(PositionOf(row), row.SpriteName,
                    TextManager.GetNameString($"PrefixFlagSprite{row.BuildingType}") ?? "", BattleBase.ColorOf(row.Nation))));
    }

    public override void Join() => Send(CSAsuraBattle.CS_ASURA_BATTLE_ENTER);

    public override void Leave() => Send(CSAsuraBattle.CS_ASURA_BATTLE_EXIT);

    /// <param name="uid">The id of the collected object.</param>
    public static void OnLogicAsuraCollect(string uid) => Send(CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION, ObjectID.FromString(uid));

    public static void OnLogicAsuraSubmit() => Send(CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT);

    public static void OnLogicAsuraBuyBuff(string buffID) => Send(CSAsuraBattle.CS_ASURA_BATTLE_BUY_BUFF, buffID);

    public AsuraBattleInfo? GetAsuraInfo(int nation) => dicAsuraBattle.GetValueOrDefault(nation);

    protected override void SetDoors(BattleState state) { }

    private static void Send(CSAsuraBattle message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, [message, .. values]);

    /// <summary>The seconds until today's battle with this number ends; 0 after its end.</summary>
    private static int SecondsUntilEnd(int battle) =>
        (int)Math.Max(0, GameConfigManager.GetIntVal($"AsuraEndTime{battle}") - UtilTools.GetLocalTotleSecond());

    private void BattleAsuraStart()
    {
        // The server doesn't report the end to players who are elsewhere, so this checks it whenever the server's time arrives.
        if (!IsInside)
        {
            if (battleState == BattleState.BATTLE_STATE_START && SecondsUntilEnd(_battleElsewhere) == 0)
                SetState(BattleState.BATTLE_STATE_END, 0);
            return;
        }
        int battle = 0;
        GameSceneManager.mScene?.QueryPropInt("AsuraBattleId", out battle);
        if (battle > 0)
            SetState(BattleState.BATTLE_STATE_START, SecondsUntilEnd(battle));
    }

    private void OnMsgAsuraBattle(MessageValues message)
    {
        switch ((SCAsuraBattle)message.Int())
        {
            case SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_INFO:
                Rank = message.Int();
                for (int i = 0; i < 2; i++)
                {
                    var info = new AsuraBattleInfo(message.Int(), message.Int(), (AsuraCollectState)message.Int(),
                        message.Int(), message.Float(), message.Float());
                    dicAsuraBattle[info.nation] = info;
                }
                Role.Get<BattleUnits>().SetRankUnits(
                    [.. dicAsuraBattle.OrderBy(static nation => nation.Key)
                        .Select(static nation => new Vector3(nation.Value.x, 0, nation.Value.y))]);
                ScoreChanged.Raise(this);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_SUC:
                ShowNotice("AsuraBuyBuffSuccess");
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_SETTLE_INFO when IsInside:
                OnSettlement(message);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_TIP:
                OffersBuffs = true;
                ScoreChanged.Raise(this);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_START:
                if (Role.Get<DailyActivities>().ActivityIsOpen((int)Activity) && !IsInside)
                {
                    _battleElsewhere = Enumerable.Range(1, MaxBattlesPerDay)
                        .FirstOrDefault(static battle => SecondsUntilEnd(battle) > 0, MaxBattlesPerDay);
                    SetState(BattleState.BATTLE_STATE_START, SecondsUntilEnd(_battleElsewhere), "AsuraStartTip");
                }
                SystemText.AddBroadcast(TextManager.GetSysString("sys_info_asura_battle_start_notice"));
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_FIGHTINT_RANK_INFO:
                OpenAsuraRank(message);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_BOSS_DATA:
                Beast = (message.Int(), message.Int(), message.Int());
                ScoreChanged.Raise(this);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_SUBMIT_MATERIAL:
                SystemText.ShowNoneSystemText(
                    UtilTools.FormatWith(TextManager.GetUIString("AsuraSubmitSuccess"), message.Int()), isSystem: true);
                ScoreChanged.Raise(this);
                break;
        }
    }

    private static void ShowNotice(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), isSystem: true);

    private void OpenAsuraRank(MessageValues message)
    {
        AsuraRankInfo = new(message.Int(), message.Int(), ReadFighters(message), message.Int(), ReadFighters(message));
        Fighters.Clear();
        Fighters.AddRange(
            new (int Nation, List<AsuraRankDetailInfo> Best)[] { (1, AsuraRankInfo.arrNation1), (2, AsuraRankInfo.arrNation2) }
                .SelectMany(static side => side.Best.Select(fighter => new CampBattleRank
                {
                    rank = fighter.rank, name = fighter.playerName, nation = side.Nation, orgName = Camps.GetCampName(side.Nation),
                    killNum = fighter.killCount, dieNum = fighter.deadCount, helpNum = fighter.assCount, point = fighter.score,
                }))
                .OrderBy(static fighter => fighter.rank));
        ScoreChanged.Raise(this);
        Ranked.Raise(this);
    }

    /// <summary>Reads the whole list and keeps the first ten.</summary>
    private static List<AsuraRankDetailInfo> ReadFighters(MessageValues message) =>
        [.. message.List(() => new AsuraRankDetailInfo(message.Int(), message.WideText(), message.Int(), message.Int(), message.Int(),
            message.Int())).Take(
            RankListLength)];

    private void OnSettlement(MessageValues message)
    {
        var (first, second, rank) = (message.Int(), message.Int(), message.Int());
        SettlementInfo = new(first, second, rank, message.Skip().Text(), message.Text());
        SetRanks(
            message.List(() => new CampBattleRank { rank = message.Int(), name = message.WideText(), point = message.Int(),
                nation = Role.Nation }));
        var (own, other) = Scores!.Value;
        ShowResult(new(CampBattleResult.BATTLE_RESULT_NONE,
            AwardManager.ConvertToList(SettlementInfo.rankAwards), AwardManager.ConvertToList(SettlementInfo.awards),
            own == other ? "CampBattle_Draw" : own > other ? "CampBattle_Win" : "CampBattle_Loss"));
    }
}
