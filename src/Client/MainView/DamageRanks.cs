/*
 * Shows the ranks that the server sends in a recycling list, with the player's own result in
 * separate labels. InitBossRankInfo prepares the panel for a scene: it sets titles and
 * placeholders, empties the list and folds it without animation. After that, ShowBossRank and
 * OpenRankPanelCallBack fill in data independently, while the toggle only moves the panel
 * sideways.
 */
using Orrin.Client.Features.CampWar;
using Orrin.Client.Scene;
using Orrin.Engine.Tweens;

namespace Orrin.Client.MainView;

/// <summary>Who has done a boss most damage. The scenes of bosses show it, and fold it away at the edge.</summary>
public sealed class DamageRanks : MainBlock
{
    /// <summary>
    /// Both are anchored X positions of the panel, which therefore travels 396 units.
    /// </summary>
    private const float Shown = 18;
    private const float Folded = -378;
    private const double Seconds = 0.5;

    /// <summary>
    /// Rows read this by index whenever they are shown, so it must be the list whose count was
    /// given to the scroll list.
    /// </summary>
    private List<MessageDefine.BossRankInfo> rankBossList = [];

    public bool IsOpen { get; private set; }

    protected internal override void OnInit() => UIManager.CreateUIPrefabPool<DamageRankRow>(DamageRankRow.Pool, Need("rankPrefab"));

    protected internal override void OnLeave() => Fold(0);

    /// <summary>Shows the list, empty and folded, until the server tells more.</summary>
    public void InitBossRankInfo(SceneMode mode)
    {
        // Only a melee battle ranks guilds; every other mode gets the texts for single players.
        bool isOfGuilds = mode == SceneMode.MeleeBattle;
        BindText(Need<Text>("My/My"), isOfGuilds ? "WorldBossPanel_OrgrankDesc" : "WorldBossPanel_MyrankDesc");
        BindText(Need<Text>("My/Hit"), isOfGuilds ? "WorldBossPanel_OrghitDesc" : "WorldBossPanel_MyhitDesc");
        BindText(Need<Text>("Rank/RankName"), isOfGuilds ? "WorldBossPanel_RankTitle6" : "WorldBossPanel_RankTitle5");
        BindText(Need<Text>("Rank/RankCamp"), isOfGuilds ? "WorldBossPanel_RankTitle2" : "CampBattle_RankCamp");
        BindText(Need<Text>("My/MyRank"), "NoData");
        BindText(Need<Text>("My/MyHit"), "NoData");
        OpenRankPanelCallBack([]);
        Fold(0);
        Need("BossRankPanel").Active = true;
    }

    /// <summary>What the player has done himself.</summary>
    public void ShowBossRank(int rank, long hit)
    {
        Need<Text>("My/MyRank").Content = $"{rank}";
        Need<Text>("My/MyHit").Content = UtilTools.ConvertNumber(hit);
    }

    /// <summary>The server has sent the best, in their order.</summary>
    public void OpenRankPanelCallBack(List<MessageDefine.BossRankInfo> ranks)
    {
        // Replaced before the scroll list starts, because the callback reads the field and would
        // otherwise show old ranks or run past their end.
        rankBossList = ranks;
        LoopScrollManager.Start<DamageRankRow>(Need<RecyclingList>("BossRankScroll"), ranks.Count, DamageRankRow.Pool, (row, index) => row.Show(rankBossList[index]));
    }

    /// <summary>Folds the list away, or brings it back.</summary>
    public void OnClickDemageRankToggle()
    {
        if (IsOpen)
            Fold(Seconds);
        else
            Slide(true, Seconds);
    }

    private void Fold(double seconds) => Slide(false, seconds);

    private void Slide(bool isOpen, double seconds)
    {
        // Set when the slide begins, so a click during the animation turns the panel round.
        IsOpen = isOpen;
        var panel = Need("BossRankPanel");
        // A slide still running would go on moving the panel away from the new position.
        Tween.Stop(panel.Area!);
        if (seconds > 0)
            panel.Area!.TweenAnchoredX(isOpen ? Shown : Folded, seconds).WithEase(Ease.QuadOut);
        else
            panel.Area!.AnchoredPosition = panel.Area.AnchoredPosition with { X = isOpen ? Shown : Folded };
    }
}

/// <summary>A player or a guild in that list.</summary>
[Layout("PlayerMainPanel/rankPrefab")]
public sealed class DamageRankRow : SubPanelLogic
{
    internal const string Pool = Resources.PoolManagerUtils.PoolKey.Prefab_WorldBoss_RankInfo;

    public void Show(MessageDefine.BossRankInfo one)
    {
        Open();
        // A nation of -1 is replaced by the player's own, or by 0 while there is no role, before
        // the camp's name is looked up.
        if (one.nation == -1)
            one.nation = ObjectManager.mRole?.Nation ?? 0;
        Need<Text>("worldBossRank").Content = $"{one.rank}";
        Need<Text>("name").Content = Text.Escape(one.name);
        Need<Text>("camp").Content = Camps.GetCampName(one.nation);
        Need<Text>("hit").Content = UtilTools.ConvertNumber(one.hitNum);
    }
}
