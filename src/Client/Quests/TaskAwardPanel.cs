namespace Orrin.Client.Quests;

/// <summary>Shows an award: a list of items, its <see cref="AwardType"/>, and whether the items fly to the bag.</summary>
public sealed partial class TaskAwardPanel : PanelLogic
{
    public enum AwardType
    {
        taskAward = 0,
        escortSuccess = 1,
        escortOverTime = 2,
        escortBeDestory = 3,
        escortRub = 4,
        escortFree = 5,
        campBattle = 6,
        rank = 7,
        mailReward = 8,
        sign = 9,
        wanted = 10,
        borderShowAward = 11,
        activity = 12,
        getAward = 13,
        wantedCanReceive = 14,
        wantedCannotReceive = 15,
        Worship = 16,
        ZhuZhenSuccess = 17,
        ZhuZhenFale = 18,
        Tower = 19,
        TowerTomorrow = 20,
        Kidnap = 21,
        NightCity = 22,
        GuildTeach = 23,
        TeamSecretSweep = 24,
    }

    /// <summary>Shows another award in its place, by the same arguments as it opens with.</summary>
    public void RefreshAwardItems(params object?[] args) => Unbuilt.Here();
}
