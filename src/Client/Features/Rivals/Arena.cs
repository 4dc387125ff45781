using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Rivals;

/// <summary>The player's rank in the arena, the opponents to choose from, and past fights.</summary>
public sealed class Arena : RoleFeature
{
    /// <summary>The cooldown between two fights.</summary>
    public const int FightCooldownId = 216;

    private const int Won = 0;

    /// <summary>Null until the server has sent it.</summary>
    public ArenaInfo? arenaInfo { get; private set; }

    public List<ArenaChallengeObjInfo> challengeObjs { get; private set; } = [];

    public List<FightResultData> fightResultDatas { get; private set; } = [];

    /// <summary>True if there are results that the player hasn't seen.</summary>
    public bool fightResultTip { get; private set; }

    public Listeners<ArenaInfo> getArenaInfoCallback { get; } = new();

    public Listeners<List<ArenaChallengeObjInfo>> getChallengeObjInfoCallback { get; } = new();

    /// <summary>Raised with the seconds until the fight begins.</summary>
    public Listeners<int> arenaFightReadyCallback { get; } = new();

    /// <summary>Raised with the seconds until the fight ends.</summary>
    public Listeners<int> arenaFightStartCallback { get; } = new();

    public Listeners<ArenaEndInfo> arenaFightEndCallback { get; } = new();

    public Listeners<List<FightResultData>> getFightResultDataCallback { get; } = new();

    public Listeners<Arena> arenaFightResultDataChangeCallback { get; } = new();

    public override void OnEnter() => Handle(CallbackDefine.SERVER_CUSTOMMSG_ARENA_MSG, OnReceiveArenaMsg);

    public static void GetArenaInfo() => Send(ArenaC2SMsg.ARENA_C2S_QUERY_SELF_INFO);

    public static void GetChallengeObjInfos() => Send(ArenaC2SMsg.ARENA_C2S_GET_CANDIDATE);

    /// <summary>Gives up the fight, or leaves the arena after it.</summary>
    public static void GiveUpArena() => Send(ArenaC2SMsg.ARENA_C2S_GIVE_UP);

    public static void ClearArenaCD() => Send(ArenaC2SMsg.ARENA_C2S_CHALLENGE_CLEAR_CD);

    public static void BuyChance() =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_BUY_INFO, (int)ShopBuyCountType.VIP_BUY_CHALLENGE);

    /// <summary>Requests the latest fights, and clears their red dot.</summary>
    public void GetFightResultData()
    {
        Send(ArenaC2SMsg.ARENA_C2S_REQUEST_FIGHT_RESULT);
        fightResultTip = false;
        arenaFightResultDataChangeCallback.Raise(this);
    }

    public int GetLeftArenaChance() => arenaInfo is { } info ? info.challengeNumTotel - info.challengeNumUsed : 0;

    public ArenaErrorType CheckCanChallenge() => Role.Get<Skills>().skillCDData.GetSkillCd(FightCooldownId) > 0 ? ArenaErrorType.InCD
        : GetLeftArenaChance() < 1 ? ArenaErrorType.NoChallengeNum : ArenaErrorType.Success;

    /// <summary>Challenges one of the offered opponents, or shows why that isn't possible.</summary>
    public void ChallengeSomeone(string objName)
    {
        string? refusal = CheckCanChallenge() switch
        {
            ArenaErrorType.InCD => "sys_info_arena_109",
            ArenaErrorType.NoChallengeNum => "sys_info_arena_110",
            _ => null,
        };
        if (refusal != null)
            SystemText.ShowNoneSystemText(TextManager.GetSysString(refusal), true);
        else
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG,
                (int)ArenaC2SMsg.ARENA_C2S_CHALLENGE_SOMEONE, WideStr.Make(objName));
    }

    /// <summary>Requests the day's used fights and their total, and reports them each time that the server sends them.</summary>
    public void WatchFightCount(IListener owner, Action<int, int> onCount)
    {
        getArenaInfoCallback.Add(owner, info => onCount(info.challengeNumUsed, info.challengeNumTotel));
        GetArenaInfo();
    }

    private static void Send(ArenaC2SMsg message) => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_ARENA_MSG, (int)message);

    private void OnReceiveArenaMsg(MessageValues message)
    {
        switch ((ArenaS2CMsg)message.Int())
        {
            case ArenaS2CMsg.ARENA_S2C_REV_SELF_INFO:
                arenaInfo = new(message.Int(), message.Int(), message.Int(), message.Int(), message.Long(), message.Text());
                getArenaInfoCallback.Raise(arenaInfo);
                break;
            case ArenaS2CMsg.ARENA_S2C_REV_CANDIDATE_INFO:
                int count = Math.Max(0, message.Int());
                message.Skip();
                challengeObjs = [.. Enumerable.Range(0, count).TakeWhile(_ => message.HasMore).Select(_ => ReadCandidate(message))];
                getChallengeObjInfoCallback.Raise(challengeObjs);
                break;
            case ArenaS2CMsg.ARENA_S2C_COUNTDOWN_BEFORE_FIGHT:
                arenaFightReadyCallback.Raise(message.Int());
                break;
            case ArenaS2CMsg.ARENA_S2C_FIGHT:
                arenaFightStartCallback.Raise(message.Int());
                break;
            case ArenaS2CMsg.ARENA_S2C_CHALLENGE_END:
                arenaFightEndCallback.Raise(new(
                    message.Int() == Won, message.Int(), TemplateUtilTools.FormatKeyNumber(message.Text(), [','], [':']),
                    message.Int(), message.Int(), message.Int(), message.Text(), message.Text()));
                break;
            case ArenaS2CMsg.ARENA_S2C_BUY_CHANCE_SUCCESS when arenaInfo is { } info:
                arenaInfo = info with { challengeNumTotel = message.Int() };
                getArenaInfoCallback.Raise(arenaInfo);
                break;
            case ArenaS2CMsg.ARENA_S2C_REV_FIGHT_RESULT_DATA:
                fightResultDatas = message.List(
                    () => new FightResultData(message.Int() == Won, message.WideText(), message.Int(), message.Int(), message.Long()));
                getFightResultDataCallback.Raise(fightResultDatas);
                break;
            case ArenaS2CMsg.ARENA_S2C_FIGHT_RESULT_CHANGE_TIP:
                fightResultTip = true;
                arenaFightResultDataChangeCallback.Raise(this);
                break;
        }
    }

    private static ArenaChallengeObjInfo ReadCandidate(MessageValues message)
    {
        var (ranking, id, name) = (message.Int(), message.Text(), message.Skip().Text());
        var (career, sex, nation, power, level, state) = (message.Int(), message.Int(), message.Int(), message.Int(), message.Int(),
            message.Int());
        RoleModel model = new() { name = name, gender = sex, clothModel = message.Text(), weapenModel = message.Text() };
        model.modelId = message.Skip().Text();
        message.Skip().Skip().Skip();
        return new(id, name, career, sex, nation, power, level, ranking, state, model);
    }
}

/// <summary>The player's own rank and number of fights.</summary>
/// <param name="challengeNumTotel">Including those bought today.</param>
/// <param name="ranking">0 for none.</param>
public sealed record ArenaInfo(
    int challengeNumUsed, int challengeNumTotel, int ranking, int fightPower, long fightSoul, string rankingListName);

/// <summary>A role in the list of opponents.</summary>
public sealed record ArenaChallengeObjInfo(
    string ID, string name, int career, int sex, int nation, int fightPower, int level, int ranking, int arenaState, RoleModel modelInfo);

/// <summary>The result of a fight.</summary>
/// <param name="fightValue">Whether the player has won.</param>
/// <param name="bestRanking">The best rank before the fight; 0 for none.</param>
/// <param name="capital">With <paramref name="items"/>, the award for a new best rank.</param>
public sealed record ArenaEndInfo(
    bool fightValue, int exp, Dictionary<string, int> moneyRewards, int oriRanking, int newRanking,
    int bestRanking, string capital, string items);

/// <summary>A past fight.</summary>
public sealed record FightResultData(bool fightValue, string enemyName, int oldRanking, int newRanking, long fightTime);
