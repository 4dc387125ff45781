/*
 * Fills the border page and wires its buttons. OnInit binds the ones that need no role, while
 * OnReady reads the target of each place from the configuration, decides whether its button shows,
 * and binds the walk to it. The quest button follows the role's level through UpdateBorderlimit.
 * The honour list found by Honours is shared with BorderRankPanel, so the award shown here and the
 * ranking there come from the same list.
 */
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Nations;
using Orrin.Client.Features.Rankings;
using Orrin.Client.MainView;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The second page at the border: the nation's quests, buttons that lead to towers, altars and the other nation's boss, the honour list
/// with its awards, and the help. The buttons of missing places are hidden.
/// </summary>
public sealed class BorderPlaces : MainBlock
{
    private const string HonourListId = "1008";

    /// <summary>The buttons with the configuration keys of their places.</summary>
    private static readonly (string Button, string Place)[] s_places =
    [
        ("JHTower1", "BorderJHTower1"), ("JHTower2", "BorderJHTower2"), ("JHTower3", "BorderJHTower3"),
        ("CTTower1", "BorderCTTower1"), ("CTTower2", "BorderCTTower2"), ("CTTower3", "BorderCTTower3"),
        ("DFJT", "DFJT"), ("SHJT", "SHJT"), ("JHBoss", "BorderBossJH"), ("CTBoss", "BorderBossCT"),
    ];

    /// <summary>
    /// Looks the row up on each read and is null when the table or the row is missing, so callers
    /// test it before they use it.
    /// </summary>
    internal static RankInfo? Honours => TemplateManager.GetTemplateData<RankInfoData>()?.Find(HonourListId);

    protected internal override void OnInit()
    {
        BindButton(Need<Button>("TowerInfo"), () => Need("TowerGoTo").Active = !Need("TowerGoTo").Active);
        BindButton(Need<Button>("OpenBorderHelp"), static () => UIManager.CreatePanel<BorderHelpPanel>());
        BindButton(Need<Button>("BorderTask"), static () => UIManager.CreatePanel<CampPanel>());
        BindButton(Need<Button>("ShowAllRank"), static () => UIManager.CreatePanel<BorderRankPanel>());
        BindButton(Need<Button>("CheckMyReaward"), ShowMyReaward);
    }

    protected internal override void OnReady(CRoleObject role)
    {
        foreach (var (button, key) in s_places)
        {
            string target = GameConfigManager.GetStrVal(key);
            // Nation 1 loses the JHBoss button and any other value loses CTBoss, so a role is
            // never sent to its own boss.
            bool isOwnBoss = button == (role.Nation == 1 ? "JHBoss" : "CTBoss");
            // A missing table gives null, which isn't true, so the button is hidden then too.
            Need(button).Active = !isOwnBoss && TemplateManager.GetTemplateData<TargetPositionData>()?.HasTemplate(target) == true;
            BindButton(Need<Button>(button), () =>
            {
                Movement.Walks.PathFinding(target);
                if (button is "JHBoss" or "CTBoss")
                    UIManager.CreatePanel<BossPopPanel>(window => window.RequestBoss(target));
            });
        }
        Need("BorderTask").Active = true;
        Observe(role, ObjPropDefine.PropLevel, UpdateBorderlimit);
    }

    /// <summary>Shows the award for the player's rank in the honour list.</summary>
    private static void ShowMyReaward()
    {
        if (Honours is { } list)
            Role?.Get<RankLists>().QueryOwnRank(list.RankName, static own =>
            {
                // An empty or null reply doesn't match the pattern and leads to the tip.
                if (own is [var row, ..])
                    UIManager.CreatePanel<BorderAwardPanel>(window => window.ShowRank(row.totleNum));
                else
                    ShowTipText("PlayerMainPanel_Border_NoRank");
            });
    }

    private void UpdateBorderlimit()
    {
        int minLevel = GameConfigManager.GetIntVal("BorderTaskMinLevel");
        // Without a role the comparison with null is false, so the branch below that reads Role!
        // runs only when a role exists.
        bool isOpen = Role?.mLevel >= minLevel;
        Need<Button>("BorderTask").Usable = isOpen;
        Need<Text>("BorderTask/Desc").Content = isOpen
            ? TextManager.GetString(Role!.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_CAMP).Count > 0
                ? "BorderTaskDescAccepted"
                : "BorderTaskDescUnAccepted")!
            : TextManager.GetString("TaskPanel_BorderTaskLimit", minLevel)!;
    }
}
