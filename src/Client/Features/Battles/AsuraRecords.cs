namespace Orrin.Client.Features.Battles;

/// <summary>How far a nation has come with its supplies. The names are keys of texts.</summary>
public enum AsuraCollectState
{
    NATION_COLLECT_START = 0,
    NATION_COLLECT_READY = 1,
    NATION_COLLECT_FIGHT = 2,
    MAX = 3,
}

/// <summary>How a nation stands in the asura battle.</summary>
/// <param name="collectProgress">In a hundred.</param>
/// <param name="x">Where its best fighter is, with <paramref name="y"/>.</param>
public sealed record AsuraBattleInfo(int nation, int totalScore, AsuraCollectState state, int collectProgress, float x, float y);

/// <summary>A fighter, as long as it goes on.</summary>
public sealed record AsuraRankDetailInfo(int rank, string playerName, int score, int killCount, int deadCount, int assCount);

/// <summary>Who is the best now, in both nations.</summary>
public sealed record AsuraRealTimeRankinfo(
    int myRank, int nation1Kill, List<AsuraRankDetailInfo> arrNation1, int nation2Kill, List<AsuraRankDetailInfo> arrNation2);

/// <summary>How it has ended.</summary>
public sealed record AsuraSettlementInfo(int nationScore1, int nationScore2, int myRank, string rankAwards, string awards);
