namespace Orrin.Client.Features.Battles;

/// <summary>The stages of a nation's supplies. Their names are keys of texts.</summary>
public enum AsuraCollectState
{
    NATION_COLLECT_START = 0,
    NATION_COLLECT_READY = 1,
    NATION_COLLECT_FIGHT = 2,
    MAX = 3,
}

/// <summary>The state of a nation in the asura battle.</summary>
/// <param name="collectProgress">In percent.</param>
/// <param name="x">With <paramref name="y"/>, the position at which maps show its best fighter.</param>
public sealed record AsuraBattleInfo(int nation, int totalScore, AsuraCollectState state, int collectProgress, float x, float y);

/// <summary>A fighter's results during the battle.</summary>
public sealed record AsuraRankDetailInfo(int rank, string playerName, int score, int killCount, int deadCount, int assCount);

/// <summary>The best fighters of both nations during the battle.</summary>
public sealed record AsuraRealTimeRankinfo(
    int myRank, int nation1Kill, List<AsuraRankDetailInfo> arrNation1, int nation2Kill, List<AsuraRankDetailInfo> arrNation2);

/// <summary>The result of the battle.</summary>
public sealed record AsuraSettlementInfo(int nationScore1, int nationScore2, int myRank, string rankAwards, string awards);
