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
/// Both nations carry supplies home, hunt a beast and fight each other. How long it goes on stands in the calendar, not in its messages.
/// </summary>
public sealed class AsuraBattle : BattleFeature
{
    /// <summary>The list of activities leads there.</summary>
    public static readonly LinkTarget Links = new("Activity32", static _ => Ask(CSAsuraBattle.CS_ASURA_BATTLE_ENTER));

    public const int BeastSeconds = 900;

    private const int Longest = 10;

    /// <summary>So many battles a day can have, each with a constant for its end.</summary>
    private const int Battles = 3;

    /// <summary>The battle that goes on while the role is elsewhere.</summary>
    private int _called;

    public readonly AsuraFightRecordData asuraFightRecordData = new();

    /// <summary>How both nations stand.</summary>
    public Dictionary<int, AsuraBattleInfo> dicAsuraBattle { get; } = [];

    public AsuraRealTimeRankinfo AsuraRankInfo { get; private set; } = new(0, 0, [], 0, []);

    public AsuraSettlementInfo? SettlementInfo { get; private set; }

    /// <summary>The role's own place.</summary>
    public int Rank { get; private set; }

    /// <summary>What both nations have done to the beast, and what is left of it in a hundred; null before it has been told.</summary>
    public (int Nation1, int Nation2, int Health)? Beast { get; private set; }

    /// <summary>The server reminds of what is for sale.</summary>
    public bool OffersBuffs { get; set; }

    /// <summary>The role may gather; otherwise it has to hand in first.</summary>
    public bool bCanCollect => Role.IntOf(ObjPropDefine.AsuraCollectScore, 0) < 1;

    public Listeners<AsuraBattle> Counted { get; } = new();

    public override (int Own, int Other)? Scores => SettlementInfo is not { } end ? null
        : Role.Nation == 1 ? (end.nationScore1, end.nationScore2)
        : (end.nationScore2, end.nationScore1);

    public override int OwnPlace => SettlementInfo?.myRank ?? Rank;

    public override (string Group, string Points) Titles => ("", "CampBattle_PointName");

    public override Action? AskRanking => static () => Ask(CSAsuraBattle.CS_ASURA_BATTLE_QUERY_RANK_LIST);

    protected override SceneMode Scene => SceneMode.AsuraBattle;

    protected override ActivityKind Activity => ActivityKind.DAILY_ACTIVITY_TYPE_ASURA_BATTLE;

    protected override bool ComesOnce => true;

    protected override IEnumerable<Vector3> Goals => [UtilTools.ParseVector3(GameConfigManager.GetStrVal($"AsuraBossPos{Role.Nation}"))];

    public override void OnEnter()
    {
        Mirror(asuraFightRecordData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_ASURA_BATTLE, OnMsgAsuraBattle);
    }

    public override void OnReady()
    {
        UtilTools.CorrectionTime.Add(this, _ => BattleAsuraStart());
        if (!IsInside)
            return;
        BattleAsuraStart();
        Role.Get<MapMarks>().Show("supplies",
            (TemplateManager.GetTemplateData<BattleBuildingData>()?.GetBuildsByType(2) ?? []).Select(static row =>
                new MapMark(PlaceOf(row), row.SpriteName,
                    TextManager.GetNameString($"PrefixFlagSprite{row.BuildingType}") ?? "", BattleBase.ColorOf(row.Nation))));
    }

    public override void Join() => Ask(CSAsuraBattle.CS_ASURA_BATTLE_ENTER);

    public override void Leave() => Ask(CSAsuraBattle.CS_ASURA_BATTLE_EXIT);

    /// <param name="uid">The identity of what the role has gathered.</param>
    public static void OnLogicAsuraCollect(string uid) => Ask(CSAsuraBattle.CS_ASURA_BATTLE_COLLECTION, ObjectID.FromString(uid));

    public static void OnLogicAsuraSubmit() => Ask(CSAsuraBattle.CS_ASURA_BATTLE_SUBMIT);

    public static void OnLogicAsuraBuyBuff(string buffID) => Ask(CSAsuraBattle.CS_ASURA_BATTLE_BUY_BUFF, buffID);

    public AsuraBattleInfo? GetAsuraInfo(int nation) => dicAsuraBattle.GetValueOrDefault(nation);

    protected override void SetDoors(BattleState state) { }

    private static void Ask(CSAsuraBattle what, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ASURA_BATTLE, [what, .. values]);

    /// <summary>Seconds until today's battle ends, by the constant that belongs to it.</summary>
    private static int SecondsUntilEnd(int battle) =>
        (int)Math.Max(0, GameConfigManager.GetIntVal($"AsuraEndTime{battle}") - UtilTools.GetLocalTotleSecond());

    private void BattleAsuraStart()
    {
        // The clock may have leapt over the end.
        if (!IsInside)
        {
            if (battleState == BattleState.BATTLE_STATE_START && SecondsUntilEnd(_called) == 0)
                TakeState(BattleState.BATTLE_STATE_END, 0);
            return;
        }
        int battle = 0;
        GameSceneManager.mScene?.QueryPropInt("AsuraBattleId", out battle);
        if (battle > 0)
            TakeState(BattleState.BATTLE_STATE_START, SecondsUntilEnd(battle));
    }

    private void OnMsgAsuraBattle(MessageValues read)
    {
        switch ((SCAsuraBattle)read.Int())
        {
            case SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_INFO:
                Rank = read.Int();
                for (int i = 0; i < 2; i++)
                {
                    var info = new AsuraBattleInfo(read.Int(), read.Int(), (AsuraCollectState)read.Int(),
                        read.Int(), read.Float(), read.Float());
                    dicAsuraBattle[info.nation] = info;
                }
                Role.Get<BattleUnits>().SetRankUnits(
                    [.. dicAsuraBattle.OrderBy(static one => one.Key).Select(static one => new Vector3(one.Value.x, 0, one.Value.y))]);
                Counted.Raise(this);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_SUC:
                Tell("AsuraBuyBuffSuccess");
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_SETTLE_INFO when IsInside:
                Settle(read);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_BUY_BUFF_TIP:
                OffersBuffs = true;
                Counted.Raise(this);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_START:
                if (Role.Get<DailyActivities>().ActivityIsOpen((int)Activity) && !IsInside)
                {
                    _called = Enumerable.Range(1, Battles).FirstOrDefault(static battle => SecondsUntilEnd(battle) > 0, Battles);
                    TakeState(BattleState.BATTLE_STATE_START, SecondsUntilEnd(_called), "AsuraStartTip");
                }
                SystemText.AddBroadcast(TextManager.GetSysString("sys_info_asura_battle_start_notice"));
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_FIGHTINT_RANK_INFO:
                OpenAsuraRank(read);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_FIGHT_BOSS_DATA:
                Beast = (read.Int(), read.Int(), read.Int());
                Counted.Raise(this);
                break;
            case SCAsuraBattle.SC_ASURA_BATTLE_SUBMIT_MATERIAL:
                SystemText.ShowNoneSystemText(
                    UtilTools.FormatWith(TextManager.GetUIString("AsuraSubmitSuccess"), read.Int()), isSystem: true);
                Counted.Raise(this);
                break;
        }
    }

    private static void Tell(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), isSystem: true);

    private void OpenAsuraRank(MessageValues read)
    {
        AsuraRankInfo = new(read.Int(), read.Int(), ReadFighters(read), read.Int(), ReadFighters(read));
        Fighters.Clear();
        Fighters.AddRange(
            new (int Nation, List<AsuraRankDetailInfo> Best)[] { (1, AsuraRankInfo.arrNation1), (2, AsuraRankInfo.arrNation2) }
                .SelectMany(static side => side.Best.Select(one => new CampBattleRank
                {
                    rank = one.rank, name = one.playerName, nation = side.Nation, orgName = Camps.GetCampName(side.Nation),
                    killNum = one.killCount, dieNum = one.deadCount, helpNum = one.assCount, point = one.score,
                }))
                .OrderBy(static one => one.rank));
        Counted.Raise(this);
        Ranked.Raise(this);
    }

    /// <summary>All that were sent are read, and ten are kept.</summary>
    private static List<AsuraRankDetailInfo> ReadFighters(MessageValues read) =>
        [.. read.List(() => new AsuraRankDetailInfo(read.Int(), read.WideText(), read.Int(), read.Int(), read.Int(), read.Int())).Take(
            Longest)];

    private void Settle(MessageValues read)
    {
        var (first, second, rank) = (read.Int(), read.Int(), read.Int());
        SettlementInfo = new(first, second, rank, read.Skip().Text(), read.Text());
        TakeRanks(
            read.List(() => new CampBattleRank { rank = read.Int(), name = read.WideText(), point = read.Int(), nation = Role.Nation }));
        var (own, other) = Scores!.Value;
        ShowResult(new(CampBattleResult.BATTLE_RESULT_NONE,
            AwardManager.ConvertToList(SettlementInfo.rankAwards), AwardManager.ConvertToList(SettlementInfo.awards),
            own == other ? "CampBattle_Draw" : own > other ? "CampBattle_Win" : "CampBattle_Loss"));
    }
}
