/*
 * Holds bounties and the rows of their rankings, together with the ways to sort them and to work
 * out how long they still run. The three kinds of bounty store only a start time. Their
 * GetRemainTime methods pass it with the current time to RemainingSeconds, which adds a duration
 * in hours from the configuration. Nothing is cached, so each call gives a fresh result. The sort
 * directions differ: the static comparisons of WantedItemData sort upwards, while its CompareTo
 * and those of the rankings sort downwards.
 */
namespace Orrin.Client.Messages;

// Data of bounties.
public abstract partial class MessageDefine
{
    /// <summary>
    /// Being a long, it makes the multiplication in RemainingSeconds run in 64 bits, so a large
    /// number of hours can't overflow an int.
    /// </summary>
    private const long SecondsPerHour = 3600;

    /// <summary>An open bounty.</summary>
    public class WantedItemData : IComparable
    {
        public string uID = "";
        public int award;
        public long startTime;
        public int colorLevel;
        public string pulisherName = "";
        public string targetName = "";
        public int targetJob;
        /// <summary>
        /// Starts at 1, not at the usual 0, so a bounty whose state was never set reads as 1.
        /// </summary>
        public int localState = 1;
        public int sex;

        /// <summary>
        /// Sorts the earliest start first.
        /// </summary>
        public static int CompareToByTime(WantedItemData a, WantedItemData b) => a.startTime.CompareTo(b.startTime);

        /// <summary>
        /// Sorts the lowest award first, the opposite of CompareTo. Awards of 50 and 200 come out
        /// as 50, 200 here, but as 200, 50 when a list is sorted without a comparison.
        /// </summary>
        public static int ComPareToByAwardNum(WantedItemData a, WantedItemData b) => a.award.CompareTo(b.award);

        public static int CompareToByColorLevel(WantedItemData a, WantedItemData b) => a.colorLevel.CompareTo(b.colorLevel);

        /// <summary>Sorts the highest award first.</summary>
        public int CompareTo(object? item) => ((WantedItemData)item!).award.CompareTo(award);

        /// <summary>
        /// Counts from startTime with the hours under WantedRemainTime. The start must be in
        /// seconds and on the same time base as the current time it is compared with.
        /// </summary>
        public long GetRemainTime() => RemainingSeconds("WantedRemainTime", startTime, (long)UtilTools.GetTotleSeconds());
    }

    /// <summary>A bounty that the player has set.</summary>
    public class MyWantedItemData
    {
        public string uID = "";
        public string targetName = "";
        public int receiveNum;
        public int awardNum;
        public long startTime;
        public int state;
        public int job;
        public int sex;

        public long GetRemainTime() => RemainingSeconds("WantedRemainTime", startTime, (long)UtilTools.GetSconds());
    }

    /// <summary>A bounty that the player hunts for.</summary>
    public class MyRewardItemData
    {
        public string uid = "";
        public string publisherName = "";
        public int publisherJob;
        public int reciveNum;
        public int award;
        public string targetName = "";
        public int targetJob;
        public int publisherLevel;
        public long startTime;
        public int colorLevel;
        public int publisherSex;
        public int targetSex;

        /// <summary>
        /// Uses the hours under RewardRemainTime, so a hunt can have another time limit than the
        /// bounty itself.
        /// </summary>
        public long GetRemainTime() => RemainingSeconds("RewardRemainTime", startTime, (long)UtilTools.GetSconds());
    }

    /// <summary>A row in the list of the best hunters.</summary>
    public class RewardRankItemData
    {
        public string name = "";
        public int rewardTimesAmount;
        public int awardAmount;
        public int job;
        public int sex;

        /// <summary>
        /// The operands are swapped to put the highest count first: 3 against 8 gives a positive
        /// result, which moves the 8 ahead.
        /// </summary>
        public static int ConpareToByWantedAmount(RewardRankItemData a, RewardRankItemData b) =>
            b.rewardTimesAmount.CompareTo(a.rewardTimesAmount);

        public static int ConpareToByAwardAmount(RewardRankItemData a, RewardRankItemData b) => b.awardAmount.CompareTo(a.awardAmount);
    }

    /// <summary>A row in the list of the most wanted players.</summary>
    public class WantedRankItemData
    {
        public string name = "";
        public int wantedTimesAmount;
        public int awardAmount;
        public int job;
        public int sex;

        public static int ConpareToByWantedAmount(WantedRankItemData a, WantedRankItemData b) =>
            b.wantedTimesAmount.CompareTo(a.wantedTimesAmount);

        public static int ConpareToByAwardAmount(WantedRankItemData a, WantedRankItemData b) => b.awardAmount.CompareTo(a.awardAmount);
    }

    /// <summary>The remaining seconds; below 0 if the time is over.</summary>
    private static long RemainingSeconds(string hoursKey, long start, long now) =>
        start + (TemplateManager.GetTemplateData<WantedConfigData>()?.GetIntConfig(hoursKey, 0) ?? 0) * SecondsPerHour - now;
}
