/*
 * Shows the honour ranking in three tabs. Opening for a role and pressing a tab both end in
 * SelectRank, which stores the choice, marks the tab and asks RankLists for rows. The replies come
 * through callbacks, and IfStillChosen compares the camp they were asked for with _chosen before
 * anything is drawn. The row pool made in OnInit has to exist before the first reply fills the
 * list.
 */
using Orrin.Client.Features.Rankings;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Battles;

/// <summary>The ranking by honour at the border, for both nations or for one.</summary>
public sealed class BorderRankPanel : PanelLogic
{
    private static readonly (string Button, CampType Camp)[] s_tabs =
        [("RankAll", CampType.None), ("RankJiangHu", CampType.JIANG), ("RankChaoTing", CampType.CHAO)];

    private CampType _chosen;

    protected override void OnInit()
    {
        CreateRowPool<BorderRankRow>(Need("RankItem"));
        BindButton("CloseRank", HideSelf);
        foreach (var (button, camp) in s_tabs)
            BindButton(Need<Button>(button), () => SelectRank(camp), ButtonAniType.none, soundIndex: TabSound);
    }

    protected override void OnRole(CRoleObject role) => SelectRank(_chosen);

    private void SelectRank(CampType camp)
    {
        _chosen = camp;
        foreach (var (button, tabCamp) in s_tabs)
            Need<Button>(button).IsChosen = tabCamp == camp;
        // The tab is already marked here, so without a role or a list the choice is kept but
        // nothing is requested.
        if (ObjectManager.mRole?.Get<RankLists>() is not { } ranks || BorderPlaces.Honours is not { } list)
            return;
        ranks.QueryRankProp(
            list.RankName, list.Index + 1, list.Count,
            rows => IfStillChosen(camp, () =>
            {
                Need("Nobody").Active = rows.Count == 0;
                ShowRowsFromStart<BorderRankRow>(Need<RecyclingList>("RankLoopGroup"), rows.Count, (cell, index) => cell.Show(rows[index]));
            }),
            camp == CampType.None ? [] : ["player_nation", (int)camp]);
        // The player's own place is requested only for both nations together; the nation tabs
        // leave these two texts as they were.
        if (camp == CampType.None)
            ranks.QueryOwnRank(list.RankName, own => IfStillChosen(camp, () =>
            {
                Need<Text>("MyRank/Num").Content = own is [var row, ..] ? $"{row.localNum}" : TextManager.GetUIString("RankPanel_NoRank")!;
                Need<Text>("MyHoner/Num").Content = own is [var mine, ..] ? $"{mine.score:N0}" : "0";
            }));
    }

    /// <summary>Ignores a reply that comes after the player has selected another nation, or after the window was destroyed.</summary>
    private void IfStillChosen(CampType camp, Action show)
    {
        // After a quick change from JIANG to CHAO, the late JIANG reply carries a camp that
        // differs from _chosen and is dropped.
        if (this != null && _chosen == camp)
            show();
    }
}

/// <summary>A player in the ranking.</summary>
[Layout("BorderRankPanel/RankItem")]
public sealed class BorderRankRow : SubPanelLogic
{
    public void Show(RankRow row)
    {
        Open();
        Need<Text>("RankText").Content = $"{row.localNum}";
        Need<Text>("PlayerName").Content = Text.Escape(row.roleName);
        Need<Text>("Info").Content = $"{row.score:N0}";
        Need("Nation1").Active = row.nation == 1;
        Need("Nation2").Active = row.nation == 2;
    }
}
