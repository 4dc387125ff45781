/*
 * Lists the awards for ranges of ranks, with the player's own range first and marked. Show hands
 * the type, the rank and an optional action to OnOpen, which sets up the texts, the button and the
 * weekly tabs, and ShowRewards then fills the list from the table. The tabs call ShowRewards again
 * with another type and a newly read rank.
 */
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Rankings;

/// <summary>The kinds of awards in this window. Keys of texts end in these names.</summary>
public enum RankRewardType
{
    /// <summary>
    /// The numbers select rows of the table in ShowRewards and the names end the text keys, as in
    /// RankRewardDescArena, so changing either affects data elsewhere.
    /// </summary>
    Arena = 0,
    FriendShip = 1,
    Asura = 2,
    WeeklyScore = 3,
    GuildWeeklyScore = 4,
    None = 5,
}

/// <summary>The awards for ranks, or for the levels of a friendship. The player's own comes first.</summary>
public sealed class RankRewardPanel : PanelLogic
{
    private Action? _collect;

    /// <param name="rank">The player's rank, or the level of a friendship; 0 for none.</param>
    /// <param name="collect">Collects today's award; null if the player can't collect one.</param>
    public static void Show(RankRewardType type, int rank, Action? collect = null) =>
        UIManager.CreatePanel<RankRewardPanel>(true, (int)type, rank, collect);

    /// <summary>The awards in the order of the table, but the one for this rank first.</summary>
    public static List<RankRewardTpl> SortOwnFirst(IEnumerable<RankRewardTpl> rewards, int rank) =>
        [.. rewards.OrderBy(reward => !Includes(reward, rank))];

    protected override void OnInit()
    {
        CreateRowPool<RankRewardRow>(Need("RankPrefab"));
        BindButton("CloseButton", HideSelf);
        BindButton("FuncBtn", () =>
        {
            _collect?.Invoke();
            HideSelf();
        });
    }

    protected override void OnOpen(params object?[] showParams)
    {
        // At least a kind and an int rank are required. The action is optional and read
        // separately.
        if (showParams is not [var kind, int rank, ..])
        {
            LogSystem.LogError("RankRewardPanel OpenParam Error");
            HideSelf();
            return;
        }

        var type = (RankRewardType)Convert.ToInt32(kind);
        _collect = showParams.ElementAtOrDefault(2) as Action;
        Need("FuncBtn").Active = _collect is not null;
        BindText("Title", $"RankRewarTitle{type}");
        BindText("Desc01", $"RankRewardDesc{type}");
        Need("Desc03").Active = type == RankRewardType.Arena;
        bool isWeekly = type is RankRewardType.WeeklyScore or RankRewardType.GuildWeeklyScore;
        Need("RightTab").Active = isWeekly;
        if (isWeekly)
        {
            BindButton(Need<Button>("Tab01"), () => ShowRewards(RankRewardType.WeeklyScore, WeeklyRank(isGuild: false)));
            BindButton(Need<Button>("Tab02"), () => ShowRewards(RankRewardType.GuildWeeklyScore, WeeklyRank(isGuild: true)));
            // Both weekly types start on the player's own tab with the rank from WeeklyScore, in
            // place of the rank that was passed.
            rank = WeeklyRank(isGuild: false);
            type = RankRewardType.WeeklyScore;
        }
        ShowRewards(type, rank);
    }

    /// <summary>
    /// Both ends belong to the range: 4-10 includes 4 and 10. Rank 0 means none and matches no
    /// range.
    /// </summary>
    private static bool Includes(RankRewardTpl reward, int rank) => rank > 0 && reward.LowerRank <= rank && rank <= reward.UpperRank;

    private static int WeeklyRank(bool isGuild) =>
        ObjectManager.mRole?.Get<WeeklyScore>() is { } week ? isGuild ? week.wsGuildRank : week.wsRank : 0;

    private void ShowRewards(RankRewardType type, int rank)
    {
        (Need<Button>("Tab01").IsChosen, Need<Button>("Tab02").IsChosen) =
            (type == RankRewardType.WeeklyScore, type == RankRewardType.GuildWeeklyScore);
        // False sorts before true, and OrderBy keeps equal rows in order. For rank 5, the ranges
        // 1, 2-3, 4-10 become 4-10, 1, 2-3.
        var rewards = SortOwnFirst(TemplateManager.GetTemplateData<RankRewardData>()?.GetRankArrayByType((int)type) ?? [], rank);
        ShowRowsFromStart<RankRewardRow>(Need<RecyclingList>("ScrollView"), rewards.Count,
            (row, index) => row.Show(rewards[index], Includes(rewards[index], rank)));
    }
}

[Layout("RankRewardPanel/RankPrefab")]
public sealed class RankRewardRow : SubPanelLogic
{
    public void Show(RankRewardTpl reward, bool isOwn)
    {
        Open();
        Need("SelectImg").Active = isOwn;
        Need<Text>("RankNameLab").Content = reward.LowerRank == reward.UpperRank
            ? $"{reward.LowerRank}"
            : $"{reward.LowerRank}-{reward.UpperRank}";
        // Joins the two arrays to text such as "A:2,B:1" for ConvertToList. Zip stops at the
        // shorter array, so an item without a count is left out.
        AwardCells.Show(Need("Scroll"),
            AwardManager.ConvertToList(string.Join(',', reward.itemIDs.Zip(reward.itemCnt, static (id, count) => $"{id}:{count}"))));
    }
}

public sealed class RankRewardPanelStage : PanelStage
{
    protected override void Open()
    {
        Role.Stages.SampleRole.Enter();
        RankRewardPanel.Show(RankRewardType.WeeklyScore, 2);
    }
}
